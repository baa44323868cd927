/*
 * Builds the things that stand in front of houses out of boxes, balls, drums, poles and limbs.
 * Pieces for a spot of their own go through `thing`, which hands them a site to build on; rows
 * that continue from tile to tile go through `bothWays`, which runs the same builder once for x
 * and once for y. Such builders must swap their coordinates by `way`. Goods pass through
 * `withered` first, so callers give fresh colours.
 */
import { chance } from '../kit/chance.ts';
import { mix, ramp, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { planks } from '../places/facade.ts';
import type { Site } from '../places/site.ts';
import { TILE } from '../places/site.ts';
import { bothWays, type Marks } from './mark.ts';
import { thing } from './yard.ts';

/** Stalls, plants and other things in front of houses. */

/** The colours of a withered thing. */
const withered = ([, , mid]: Ramp): Ramp => ramp(mix(mid, 0x4a3a2a, 0.55));

/** Cloth of which some strips are gone. */
const CLOTH =
  (a: Ramp, b: Ramp) =>
  (u: number, v: number): readonly [Ramp, number] | undefined => {
    // The gaps follow from the strip number alone, so every stall is torn alike. Strip 2 gives 14
    // % 11 = 3, which is below 4, and ends after v = 10; strip 3 gives 10 and stays whole.
    const strip = Math.floor(u / 6);
    if ((strip * 7) % 11 < 4 && v > (strip * 5) % 17) return undefined;
    return [strip % 2 ? a : b, -1];
  };

/** An abandoned stall with withered goods. */
export const stall = (a: Ramp, b: Ramp, wares: readonly Ramp[]) =>
  thing(2, 1, 60, (site) => {
    site.box(4, 8, 0, 62, 20, 15, { left: planks(62, 15, of.wood), right: planks(20, 15, of.wood), top: of.umber });
    wares.forEach((ware, i) => {
      // The first ware gets three balls, the second two and the third one. A fourth would get
      // none.
      for (let k = 0; k < 3 - i; k++)
        site.ball([12 + i * 23 + k * 5, 13 + ((k * 7 + i) % 11), 16], 3, withered(ware), 2);
    });
    for (const x of [4, 66]) site.pole([x, 28, 0], [x, 28, 34], 1.1, of.umber);
    site.awning(0, 4, 44, 70, 28, 9, CLOTH(a, b));
  });

/** One tile of a long row of market tables, with few goods left. */
export const counters = (name: string, a: Ramp, wares: readonly Ramp[]): Marks =>
  bothWays(
    name,
    13,
    30,
    (site, way) => {
      // Name and direction make the seed, so the two directions differ. The goods use the same
      // sequence as the dark gap in the front, so one more draw before them would move them all.
      const random = chance(name + way);
      const front = planks(TILE, 14, a);
      front.rect(random() * 24, 0, 8, 12, of.coal);
      // The planked front belongs on the long side, which is `left` along x and `right` along y.
      if (way === 'x') site.box(0, 0, 0, TILE, 13, 14, { left: front, right: a, top: of.wood });
      else site.box(0, 0, 0, 13, TILE, 14, { right: front, left: a, top: of.wood });
      for (const ware of wares) {
        const [along, off] = [4 + random() * 28, 3 + random() * 7];
        site.ball(way === 'x' ? [along, off, 15.5] : [off, along, 15.5], 2.4 + random(), withered(ware), 1.8);
      }
    },
    { inset: 13 },
  );

export const basket = (ware: Ramp) =>
  thing(1, 1, 24, (site) => {
    for (const [x, y] of [
      [10, 10],
      [25, 14],
      [12, 26],
    ] as const) {
      site.drum(x, y, 0, 6.5, 7, of.ochre);
      // The second basket stays empty. It is recognised by its x of 25, so moving it means
      // changing this test too.
      if (x !== 25) site.ball([x, y, 6], 5, withered(ware), 2);
    }
  });

/** Jars for rainwater. */
export const jars = thing(1, 1, 34, (site: Site) => {
  for (const [x, y, r] of [
    [11, 11, 9],
    [27, 20, 7],
  ] as const) {
    site.ball([x, y, r], r, of.rust, r * 1.05);
    // The neck starts below the top of the ball, so no gap shows: with r = 9 at 16.2, while the
    // ball is about 18 high.
    site.drum(x, y, r * 1.8, r * 0.62, 3, of.brick, of.coal);
  }
});

export const banana = thing(1, 1, 60, (site: Site) => {
  site.stage.limb([16, 16, 0], [17, 15, 24], 3.4, 2.6, { ramp: of.olive, part: 420 });
  for (let i = 0; i < 7; i++) {
    const turn = (i / 7) * Math.PI * 2;
    const [a, b] = [Math.cos(turn), Math.sin(turn)];
    site.stage.limb([17, 15, 24], [17 + a * 9, 15 + b * 9, 33], 2, 4, {
      ramp: i % 2 ? of.leaf : of.moss,
      part: 421 + (i % 3),
    });
    // Each leaf is two limbs. This one starts at the point and thickness where the first ended, 9
    // out and 33 up, and droops back to 24, the height of the stem's top.
    site.stage.limb([17 + a * 9, 15 + b * 9, 33], [17 + a * 17, 15 + b * 17, 24], 4, 1.2, {
      ramp: i % 2 ? of.leaf : of.moss,
      part: 421 + (i % 3),
    });
  }
});

export const bench = thing(1, 1, 20, (site: Site) => {
  // Heights build on each other: feet from 0 to 6, seat from 6 to 8, back from 8 to 16.
  site.box(3, 10, 6, 30, 9, 2, of.wood);
  site.box(3, 8, 8, 30, 2, 8, of.wood);
  for (const x of [6, 28]) site.box(x, 11, 0, 3, 7, 6, of.iron);
});

export const planter = (bloom: Ramp) =>
  thing(1, 1, 28, (site: Site) => {
    site.box(4, 4, 0, 28, 28, 9, of.concrete);
    for (const [x, y] of [
      [11, 11],
      [24, 13],
      [13, 25],
      [25, 25],
    ] as const)
      site.ball([x, y, 11], 7, (x + y) % 2 ? of.moss : of.olive, 6);
    site.ball([24, 24, 17], 2, bloom);
  });

/** Pipes on low feet that run from hall to hall. */
export const pipeline = (name: string, tone: Ramp): Marks =>
  bothWays(
    name,
    14,
    26,
    (site, way) => {
      for (const off of [4, 10]) {
        const end = (along: number): [number, number, number] => (way === 'x' ? [along, off, 9] : [off, along, 9]);
        // The pipes run the full tile, so that neighbouring pieces join. Only the one at 10 takes
        // the given tone.
        site.stage.limb(end(0), end(TILE), 3.4, 3.4, { ramp: off > 6 ? tone : of.steel, part: 430 + off });
        site.stage.limb(end(30), end(33), 4.6, 4.6, { ramp: of.iron, part: 440 + off });
      }
      if (way === 'x') site.box(14, 0, 0, 4, 14, 6, of.concrete);
      else site.box(0, 14, 0, 14, 4, 6, of.concrete);
    },
    { inset: 14 },
  );

/** Concrete barriers with paint on them. */
export const barrier = (name: string, a: Ramp, b: Ramp): Marks =>
  bothWays(
    name,
    9,
    28,
    (site, way) => {
      const draw = (z: number, thick: number, h: number, tone: Ramp): void => {
        // Centres a layer on the 9 deep foot: a thickness of 5 starts at 2. Each layer's `z` is
        // the top of the one below, so a new height moves those above it.
        const at = (9 - thick) / 2;
        if (way === 'x') site.box(1, at, z, TILE - 2, thick, h, tone);
        else site.box(at, 1, z, thick, TILE - 2, h, tone);
      };
      draw(0, 9, 6, of.concrete);
      draw(6, 5, 7, a);
      draw(13, 5, 5, b);
    },
    { inset: 9 },
  );

/** A hospital bed in the open. */
export const stretcher = thing(1, 2, 24, (site: Site) => {
  for (const x of [6, 26]) for (const y of [6, 56]) site.pole([x, y, 0], [x, y, 9], 1, of.steel);
  site.box(4, 4, 9, 24, 56, 3, { left: of.paper, right: of.paper, top: of.paper });
  site.box(6, 6, 12, 20, 11, 3, of.sky);
  site.box(5, 26, 12, 22, 32, 1.5, { left: of.jade, right: of.jade, top: of.teal });
});

export const tent = thing(2, 2, 50, (site: Site) => {
  for (const [x, y] of [
    [4, 66],
    [66, 66],
    [66, 4],
  ] as const)
    site.pole([x, y, 0], [x, y, 26], 1.2, of.steel);
  // One slanting band in three is shaded differently. At v = 0 that is u from 0 to 12, then from
  // 36 to 48.
  site.hip(0, 0, 26, 70, 70, 18, (u, v) => [of.paper, Math.floor(u / 12 + v / 30) % 3 === 0 ? -1 : 0]);
  site.box(14, 20, 0, 24, 40, 9, { left: of.steel, right: of.steel, top: of.teal });
});
