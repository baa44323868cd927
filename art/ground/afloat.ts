/*
 * Builds vessels, a jetty, water plants and deck boards as ground marks. The solid ones place
 * boxes, balls and poles on a Site, which standing or low turns into a mark; hyacinth and planking
 * instead colour a flat picture point by point, with random values drawn from the seed. Functions
 * that take a colour or size return a maker, so a table can hold them and draw later.
 */
import { chance } from '../kit/chance.ts';
import { mix, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import type { Vec } from '../kit/solid.ts';
import { corrugated, plaster } from '../places/facade.ts';
import { sign } from '../places/fittings.ts';

import { Site, TILE } from '../places/site.ts';
import { low } from './lying.ts';
import { blot, decal, standing, type GroundMark, type Way } from './mark.ts';

/** Things in the water. They are lower than the land behind them, so that they hide nobody there. */

/** A hull whose bow points along x. */
function hull(site: Site, x: number, y: number, w: number, d: number, h: number, tone: Ramp, line: Ramp): void {
  const middle = y + d / 2;
  const bow = d * 0.75;
  // The unit normal of one side of the bow, which narrows to the tip over 0.75 of the hull's
  // width. For d = 40 the half width is 20 and the bow 30, so the normal is about (0.55, 0.83).
  // The other side mirrors it in y. reach and back are the distances of the two planes along their
  // normals, taken at the tip, where both meet.
  const slope: Vec = [d / 2 / Math.hypot(d / 2, bow), bow / Math.hypot(d / 2, bow), 0];
  const tip: Vec = [x + w, middle, 0];
  const reach = tip[0] * slope[0] + tip[1] * slope[1];
  const back = tip[0] * slope[0] - tip[1] * slope[1];
  // Bands go by height before anything else: moss below 4, the line colour in the top 5, and the
  // hull between them. Rust falls in slanting patches, since a and c are added before rounding,
  // and a darker seam comes every 46 along the hull.
  const side = (a: number, _b: number, c: number): readonly [Ramp, number] => {
    if (c < 4) return [of.moss, -1];
    if (c > h - 5) return [line, 0];
    return [Math.floor(a / 23 + c / 9) % 7 === 0 ? of.rust : tone, Math.floor(a) % 46 === 0 ? -1 : 0];
  };
  // Each plane is an outward normal and its distance, and the hull is what lies behind all of
  // them; hence the minus signs for the low sides. The points after them are the eight corners of
  // the box around it.
  site.hull(
    [
      [slope, reach],
      [[slope[0], -slope[1], 0], back],
      [[0, 1, 0], y + d],
      [[0, -1, 0], -y],
      [[-1, 0, 0], -x],
      [[0, 0, 1], h],
      [[0, 0, -1], 0],
    ],
    [x, x + w].flatMap((a) => [y, y + d].flatMap((b) => [0, h].map((c): Vec => [a, b, c]))),
    {
      ramp: tone,
      part: 400,
      // Face 5 is the sixth plane above, the top, which gets deck boards. Reordering the planes
      // means changing this number too.
      paint: (a, b, c, face) => (face === 5 ? [of.slate, Math.floor(a) % 12 === 0 ? -1 : 0] : side(a, b, c)),
    },
  );
}

/** A freighter with containers. */
export function ship(): GroundMark {
  const [w, d] = [15 * TILE, 3 * TILE];
  const site = new Site(w, d, 110);
  hull(site, 0, 4, w - 10, d - 8, 28, of.brick, of.paper);
  const box = (x: number, y: number, z: number, tone: Ramp, seed: number): void => {
    const side = corrugated(70, 26, tone, 0.5, seed).frame(0, 0, 70, 26, tone, -1);
    site.box(x, y, z, 70, 26, 26, { left: side, right: tone, top: corrugated(70, 26, tone, 0.3, seed) });
  };
  const tones = [of.teal, of.ochre, of.denim, of.rust, of.steel];
  // Containers are 70 long and 74 apart, which leaves gaps of 4. The second row takes its colour
  // two places further on, so none matches its neighbour: i = 3 is rust, and beside it (3 + 2) % 5
  // gives teal.
  for (let i = 0; i < 4; i++) {
    box(128 + i * 74, 40, 28, tones[i]!, i);
    if (i !== 2) box(128 + i * 74, 69, 28, tones[(i + 2) % 5]!, i + 5);
  }
  box(276, 69, 54, of.olive, 11);
  const cabin = plaster(70, 40, of.paper, 4);
  for (const u of [5, 21, 37, 53]) cabin.rect(u, 24, 11, 9, of.navy).rect(u, 7, 11, 9, of.navy, -1);
  site.box(26, 66, 28, 70, 32, 40, { left: cabin, right: plaster(32, 40, of.paper, 5), top: of.paper });
  // 68 is the deck at 28 plus the 40 of the cabin, so the funnel stands on the roof.
  site.drum(48, 82, 68, 8, 18, of.coral, of.coal);
  sign(site, 'บางกอก 9', 'left', 392, d - 5, 10, 64, 13, of.brick, of.paper);
  return standing(site);
}

/** A long wooden boat; if it is sunk, only the bow is above the water. */
export const boat =
  (tone: Ramp, length = 96, { sunk = false, way = 'x' as Way } = {}) =>
  (): GroundMark => {
    const site = way === 'x' ? new Site(length, 30, 26) : new Site(30, length, 26);
    // Works along the boat and across it, and swaps the two for a boat along y, so that the shape
    // below is written once.
    const put = (along: number, off: number, z: number, long: number, wide: number, h: number, top: Ramp): void => {
      const faces = { left: tone, right: tone, top };
      if (way === 'x') site.box(along, off, z, long, wide, h, faces, { part: 410 });
      else site.box(off, along, z, wide, long, h, faces, { part: 410 });
    };
    for (let at = 0; at < length; at += 4) {
      const share = at / length;
      // The sine makes the ends narrow and the middle wide: about 9.6 at the start and the full 26
      // just before the middle.
      const wide = Math.max(3, 26 * Math.sin(Math.PI * (0.12 + share * 0.8)));
      // Afloat, the sides rise from 5 in the middle to 9 at the end where share is 0. Sunk, the
      // boat tilts: that end lies at -2 and the middle at 1. Slices below 1 are left out, so about
      // half of the boat shows.
      const rise = (sunk ? -6 + share * 14 : 5) + Math.abs(share - 0.5) ** 2 * 16;
      if (rise >= 1) put(at, 15 - wide / 2, 0, 4, wide, rise, of.umber);
    }
    if (!sunk) for (const share of [0.3, 0.55]) put(length * share, 5, 5, 5, 20, 2, of.wood);
    return standing(site);
  };

/** A boat in the mud of a dry canal, low enough to walk over. */
export const aground = (tone: Ramp, way: Way, length = 92) =>
  low(way === 'x' ? length : 28, way === 'x' ? 28 : length, 14, (site) => {
    for (let at = 0; at < length; at += 4) {
      const wide = Math.max(4, 25 * Math.sin(Math.PI * (0.1 + (at / length) * 0.82)));
      const high = 2.5 + Math.abs(at / length - 0.5) ** 2 * 12;
      // Each slice is centred on 14, half the site's width. at grows by 4, so every sixth slice
      // has a top in the boat's own colour, like a rib.
      const [from, faces] = [14 - wide / 2, { left: tone, right: tone, top: at % 24 ? of.umber : tone }];
      if (way === 'x') site.box(at, from, 0, 4, wide, high, faces, { part: 411 });
      else site.box(from, at, 0, wide, 4, high, faces, { part: 411 });
    }
  });

/** Water hyacinth, which covers canals. */
export const hyacinth =
  (size: number) =>
  (seed: string): GroundMark => {
    const random = chance(`${seed}leaf`);
    // One random value for each leaf, in 40 rows of 40. Rows are 4 high, so v must stay below 160
    // to find a row here.
    const leaves = Array.from({ length: 40 * 40 }, () => random());
    return blot(size, seed, (level, u, v) => {
      if (level < 0.14) return [0x16303a, 120];
      // Rows of leaves are offset against each other.
      const row = Math.floor(v / 4);
      // The shift goes 0, 2, 4, 1, 3 and then repeats. The same shift must serve the leaf's edge
      // and its index, or the outlines would cut through the colours.
      const [along, leaf] = [u + ((row * 7) % 5), leaves[row * 40 + Math.floor((u + ((row * 7) % 5)) / 5)]!];
      if (leaf < 0.035) return [0x9a86b4, 255];
      if (along % 5 < 1 || v % 4 < 1) return [0x355539, 255];
      return [leaf < 0.35 ? 0x41653f : leaf < 0.8 ? 0x4c7445 : 0x5b874d, 255];
    });
  };

/** A barge with a rusty load. */
export function barge(): GroundMark {
  const site = new Site(3 * TILE, 7 * TILE, 40);
  const [wide, long] = [84, 236];
  const side = corrugated(long, 15, of.rust, 0.2, 4).rect(0, 0, long, 4, of.moss, -1).rect(0, 11, long, 2, of.khaki);
  site.box(8, 4, 0, wide, long, 15, { right: side, left: of.rust, top: of.iron });
  site.box(14, 12, 15, wide - 12, long - 70, 3, { left: of.brick, right: of.brick, top: of.coal });
  // The centres lie just under the top of the load at 18, so only the upper part of each ball
  // shows, as a heap.
  for (const [x, y, r] of [
    [34, 40, 17],
    [60, 74, 20],
    [40, 112, 18],
    [62, 138, 13],
  ] as const)
    site.ball([x, y, 17], r, of.umber, 8);
  const cabin = plaster(48, 20, of.silver, 6).rect(5, 8, 10, 7, of.navy).rect(22, 8, 10, 7, of.navy, -1);
  site.box(24, 190, 15, 48, 30, 20, { left: cabin, right: of.silver, top: of.teal });
  return standing(site);
}

export const jetty =
  (tone: Ramp): (() => GroundMark) =>
  () => {
    const site = new Site(3 * TILE, 2 * TILE, 20);
    for (const x of [6, 54, 100]) for (const y of [30, 66]) site.pole([x, y, 0], [x, y, 16], 2, of.umber);
    // The boards at 12 and 42 are left out as gaps, and every third place has a darker board. The
    // poles reach 16, above the boards at 8 to 10.
    for (let y = 0; y < 70; y += 6) if (y % 30 !== 12) site.box(0, y, 8, 106, 5, 2, y % 18 ? tone : of.umber);
    return standing(site);
  };

/** A tile of a wooden deck; water shows where boards are missing. */
export const planking =
  ([, dark, mid, light]: Ramp) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const boards = Array.from({ length: 6 }, () => random());
    return decal(37, 37, (u, v) => {
      // The picture is 37 wide and a board 6, so u = 36 would ask for a seventh board; it is held
      // to the last.
      const board = boards[Math.min(5, Math.floor(u / 6))]!;
      if (u % 6 < 1 || (board < 0.12 && v > 8 && v < 28)) return [0x1b2c38, 255];
      return [mix(u % 6 < 2 ? light : board < 0.5 ? mid : mix(mid, dark, 0.5), 0x3c3a3c, 0.35), 255];
    });
  };
