/*
 * Makes the walls, fences, hedges and loose goods of a plot as ground marks. Loose goods go
 * through `thing`, which builds one `Site` and stands it up; walls go through `bothWays`, whose
 * callback draws the same piece along x or along y. Most fences only paint a panel of one tile and
 * leave the rest to `walled` and `wall`. Random details are seeded from the mark's name, so a mark
 * looks the same in each run. Some marks call `thing` while the module loads, so it has to be
 * defined above them.
 */
import { mix, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { chance } from '../kit/chance.ts';
import { corrugated, planks, plaster } from '../places/facade.ts';
import { barrel, bush, crate, rubble, tree } from '../places/fittings.ts';
import { Panel } from '../places/panel.ts';
import { container, wreck } from '../places/props.ts';
import { Site, TILE } from '../places/site.ts';
import { bothWays, standing, type GroundMark, type Marks, type Way } from './mark.ts';

/** Fences, hedges and goods at the edges of a plot, all lower than a person. */

type Build = (site: Site) => void;

/**
 * Takes the ground size in tiles, fractions included, but the height in the units of the shapes.
 * The result is a function that starts with an empty site on each call, so two calls share no
 * shapes.
 */
export const thing = (across: number, down: number, height: number, build: Build) => (): GroundMark => {
  const site = new Site(across * TILE, down * TILE, height);
  build(site);
  return standing(site);
};

/** A wall that looks the same in both directions. */
export const walled = (name: string, height: number, thick: number, tone: Ramp, panel: () => Panel): Marks =>
  bothWays(name, thick, height + 6, (site, way) => wall(site, way, 0, thick, height, tone, panel()), { inset: thick });

/**
 * The painted panel goes on the long face: the left one for a wall along x, the right one for a
 * wall along y. The end and the top get the plain tone. The panel is TILE wide in both cases, so
 * one painter serves both ways.
 */
const wall = (site: Site, way: Way, z: number, thick: number, height: number, tone: Ramp, panel: Panel): void => {
  if (way === 'x') site.box(0, 0, z, TILE, thick, height, { left: panel, right: tone, top: tone });
  else site.box(0, 0, z, thick, TILE, height, { right: panel, left: tone, top: tone });
};

/** Wire between posts: what lies behind can be seen. `torn` leaves a hole. */
export const wire = (name: string, height: number, tone: Ramp, torn = false): Marks =>
  walled(name, height, 2, tone, () => {
    const panel = new Panel(TILE, height, tone);
    const random = chance(name);
    const hole = 8 + random() * 10;
    // The loop stops two rows below the top, which leaves a solid rail there. Columns 0 and 1 stay
    // solid as the post.
    for (let u = 0; u < TILE; u++)
      for (let v = 0; v < height - 2; v++) {
        const post = u < 2;
        // Two sets of diagonals, 5 apart, cross to form the mesh. Column 7 has wire in row 3 (7 +
        // 3 = 10) and in row 2 (7 - 2 + 60 = 65). As 60 is a multiple of 5, it shifts no wire.
        const mesh = (u + v) % 5 === 0 || (u - v + 60) % 5 === 0;
        // The hole is an ellipse with its middle at 0.35 of the height and a half height of 0.45.
        // It therefore reaches from below the ground to 0.8 of the height, and the fence is open
        // at its foot.
        const gone = torn && Math.hypot((u - hole - 6) / 9, (v - height * 0.35) / (height * 0.45)) < 1;
        // Painting with `undefined` clears a point. Posts are exempt, so they stand even where the
        // hole crosses them.
        if (!post && (!mesh || gone)) panel.dot(u, v, undefined);
        else if (mesh && !post) panel.dot(u, v, tone, -1);
      }
    return panel;
  });

export const tinFence = (name: string, height: number, tone: Ramp, seed = 1): Marks =>
  walled(name, height, 2, tone, () => corrugated(TILE, height, tone, 0.9, seed));

export const boardFence = (name: string, height: number, tone: Ramp, gaps = 0): Marks =>
  walled(name, height, 2, tone, () => {
    const panel = planks(TILE, height, tone, true);
    const random = chance(name);
    // Each board is 6 wide and loses 0 to 4 rows at its top. Both random numbers are drawn for
    // each board, even when `gaps` is 0, so a change of `gaps` removes boards without changing the
    // heights of the others.
    for (let u = 0; u < TILE; u += 6) {
      const short = Math.floor(random() * 5);
      panel.rect(u, height - short, 6, short, undefined);
      if (random() < gaps) panel.rect(u, 0, 6, height, undefined);
    }
    return panel;
  });

export const stoneWall = (name: string, height: number, tone: Ramp, stripe?: Ramp): Marks =>
  walled(name, height, 5, tone, () => {
    // The length of the name is the seed: names of equal length get the same one.
    const panel = plaster(TILE, height, tone, name.length);
    panel.rect(0, height - 3, TILE, 3, tone, 1);
    // Fills the six rows under the coping with slanted bands, 6 wide. Where u + v is 17 the
    // remainder is 5 and the stripe shows; at 18 it is 6 and the point is coal.
    if (stripe)
      for (let u = 0; u < TILE; u++)
        for (let v = height - 9; v < height - 3; v++) panel.dot(u, v, (u + v) % 12 < 6 ? stripe : of.coal);
    return panel;
  });

export const hedge = (name: string, height: number, tone: Ramp, blooms?: Ramp): Marks =>
  bothWays(
    name,
    12,
    height + 34,
    (site, way) => {
      // The direction is part of the seed, so the two ways of a hedge grow different twigs.
      const random = chance(name + way);
      const ball = (along: number, off: number, up: number, r: number, leaves: Ramp, high = r): void =>
        site.ball(way === 'x' ? [along, off, up] : [off, along, up], r, leaves, high);
      const dead = 6 + random() * 24;
      // Six overlapping balls form the body, from just under the ground to 0.72 of the height. The
      // twigs reach above it.
      for (let i = 0; i < 6; i++) ball(3 + i * 6, 6, height * 0.34, 5.5, tone, height * 0.38);
      // Unclipped twigs, and a dry part.
      for (let i = 0; i < 26; i++) {
        // Squaring the second number makes small values more frequent, so few twigs stick out far
        // at the top.
        const [along, rise] = [random() * 36, random() ** 2];
        // Twigs less than 5 from `dead` are dry. The others take the hedge's own tone twice in
        // four.
        const leaves = Math.abs(along - dead) < 5 ? of.khaki : [tone, tone, of.olive, of.leaf][i % 4]!;
        ball(along, 3 + random() * 8, height * (0.3 + 0.5 * random() + 0.3 * rise), 1.8 + random() * 1.8, leaves);
      }
      // Without `blooms` the loop does not run. The flowers draw their random numbers last, so
      // adding them leaves the leaves as they were.
      for (let i = 0; blooms && i < 4; i++) ball(random() * 36, 11, height * (0.5 + random() * 0.4), 1.5, blooms);
    },
    { inset: 12 },
  );

/** A low edge for the far sides of a plot. */
export const kerbstone = (name: string, tone: Ramp, height = 5): Marks =>
  bothWays(name, 5, height + 4, (site, way) =>
    wall(site, way, 0, 5, height, tone, new Panel(TILE, height, tone).rect(0, 0, 1, height, tone, -1)),
  );

/** The wall of a quay: its top is level with the land, its foot green from the water. */
export const quay = (name: string, tone: Ramp, fall = 15, more?: (site: Site, way: Way) => void): Marks =>
  bothWays(
    name,
    5,
    fall + 16,
    (site, way) => {
      const face = plaster(TILE, fall, tone, name.length + 3);
      face
        .rect(0, 0, TILE, 2, of.sky, -1)
        .rect(0, 2, TILE, 4, of.moss, -1)
        .rect(0, fall - 3, TILE, 1, tone, -1);
      // Moss climbs from the band below, which ends at row 5. The heights at columns 0, 5, 10 and
      // 15 are 0, 3, 2 and 1.
      for (let u = 0; u < TILE; u += 5) face.rect(u, 6, 2, (u * 7) % 4, of.moss, -1);
      wall(site, way, 0, 5, fall, tone, face);
      more?.(site, way);
    },
    { inset: 4, up: fall },
  );

/** The side of a bridge as it is seen from the water, with a rail on it; and the rail of the far side. */
export const parapet = (name: string, tone: Ramp, rail: Ramp): Marks => ({
  ...bothWays(
    name,
    4,
    34,
    (site, way) => {
      // The last rectangle clears the opening under the bridge. What remains is a pillar 5 wide
      // and a beam from row 9 up.
      const side = plaster(TILE, 20, tone, 9)
        .rect(0, 11, TILE, 2, tone, -1)
        .rect(0, 0, 5, 11, tone, -1)
        .rect(5, 0, TILE, 9, undefined);
      wall(site, way, 0, 4, 20, tone, side);
      for (const u of [4, 22])
        site.pole(way === 'x' ? [u, 2, 20] : [2, u, 20], way === 'x' ? [u, 2, 27] : [2, u, 27], 1.2, rail);
      // The rail spans the whole tile, so that it meets the rail of the next one. It lies at 27,
      // where the posts end.
      site.pole(way === 'x' ? [0, 2, 27] : [2, 0, 27], way === 'x' ? [TILE, 2, 27] : [2, TILE, 27], 1.2, rail);
    },
    { inset: 0, up: 18 },
  ),
  ...bothWays(
    `${name}-far`,
    4,
    24,
    (site, way) => {
      wall(site, way, 0, 4, 7, tone, plaster(TILE, 7, tone, 4));
      for (const u of [4, 22])
        site.pole(way === 'x' ? [u, 2, 7] : [2, u, 7], way === 'x' ? [u, 2, 15] : [2, u, 15], 1.2, rail);
      site.pole(way === 'x' ? [0, 2, 15] : [2, 0, 15], way === 'x' ? [TILE, 2, 15] : [2, TILE, 15], 1.2, rail);
    },
    { inset: 4 },
  ),
});

/**
 * Unlike `drums` or `heap`, this calls the builder at once and returns the mark. With its default
 * tone it can thus serve as a builder itself.
 */
export const crates = (tone: Ramp = of.wood): GroundMark =>
  thing(1, 1, 44, (site) => {
    crate(site, 2, 4, 0, 17, tone);
    crate(site, 18, 14, 0, 16, tone);
    crate(site, 7, 9, 17, 14, tone);
  })();

/**
 * Each layer takes 5: a deck of 1.6 and beams of 3, which leaves a gap of 0.4. Odd decks are
 * shifted by 1 so that the stack looks uneven.
 */
export const pallets = thing(1, 1, 30, (site) => {
  for (let i = 0; i < 4; i++) {
    site.box(3 + (i % 2), 4, i * 5, 28, 28, 1.6, { left: of.wood, right: of.wood, top: planks(28, 28, of.wood) });
    for (const y of [5, 17, 29]) site.box(4, y, i * 5 + 1.6, 26, 2, 3, of.umber);
  }
});

export const drums = (a: Ramp, b: Ramp) =>
  thing(1, 1, 30, (site) => {
    barrel(site, 10, 10, 0, a);
    barrel(site, 25, 12, 0, b);
    barrel(site, 13, 26, 0, b);
  });

export const tyres = thing(1, 1, 30, (site) => {
  for (const [x, y, n] of [
    [11, 12, 3],
    [25, 24, 2],
  ] as const)
    for (let i = 0; i < n; i++) site.drum(x, y, i * 5, 8.5, 4.6, of.coal, of.slate);
});

/**
 * The length runs along x when `turned`, so the ribbed long side has to be the left face.
 */
export const box20 = (tone: Ramp, turned = false) =>
  turned
    ? thing(3, 1, 56, (site) => {
        const side = corrugated(104, 34, tone, 0.5, 7).frame(0, 0, 104, 34, tone, -1);
        site.box(2, 2, 0, 104, 31, 34, { left: side, right: tone, top: corrugated(104, 31, tone, 0.3, 9) });
      })
    : thing(1, 3, 56, (site) => container(site, 2, 2, 0, tone, 104, 31, 34));

export const wreckage = (tone: Ramp) => thing(1.5, 2.7, 50, (site) => wreck(site, 3, 4, tone));

/**
 * The smaller pile shares the middle of the larger one, at 18, and takes the next seed so that it
 * does not repeat its pattern.
 */
export const heap = (seed: number, amount = 16) =>
  thing(1, 1, 24, (site) => {
    rubble(site, 2, 2, 32, 32, amount, seed);
    rubble(site, 9, 9, 18, 18, amount / 2, seed + 1);
  });

export const shrub = (tone: Ramp) => thing(1, 1, 30, (site) => bush(site, 15, 15, 10, tone));
export const treeOf = (h: number, tone: Ramp) => thing(1, 1, h + 20, (site) => tree(site, 18, 18, h, tone));

/**
 * Four flattened sacks lie at the corners and sink 1.5 into the ground (3 - 4.5); the fifth fills
 * the dip between them.
 */
export const bags = thing(1, 1, 30, (site) => {
  const sack: Ramp = [mix(of.sand[2], 0, 0.7), of.sand[1], mix(of.sand[2], of.sand[1], 0.4), of.sand[2]];
  for (const [x, y, z] of [
    [9, 9, 3],
    [25, 9, 3],
    [9, 25, 3],
    [25, 25, 3],
    [17, 17, 9],
  ] as const)
    site.ball([x, y, z], 9, sack, 4.5);
});

/** Three traffic cones. */
export const cones = thing(1, 1, 24, (site) => {
  for (const [x, y] of [
    [8, 10],
    [24, 18],
    [10, 27],
  ] as const) {
    site.box(x - 4, y - 4, 0, 8, 8, 1, of.coal);
    // Six discs, each 0.5 narrower than the one below, go from 3.4 to 0.9. The third and fourth
    // form the pale band.
    for (let i = 0; i < 6; i++) site.drum(x, y, 1 + i * 2, 3.4 - i * 0.5, 2, i === 2 || i === 3 ? of.paper : of.orange);
  }
});
