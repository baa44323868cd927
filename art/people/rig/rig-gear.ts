import { REST, legAxis } from '../../../client/rig-rework-v1/kit/part-kit.ts';
import type { Ramp } from '../../kit/color.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { blit, bounds, crop, type Raster } from '../../kit/raster.ts';
import { Stage, type Paint, type Vec } from '../../kit/solid.ts';
import { stitched } from '../../kit/stitches.ts';
import { block, drawBack } from '../doings/carried.ts';
import { VIEW } from '../figure.ts';
import type { Layer } from '../look.ts';
import { TRUNK, type Gender } from './rig-body.ts';
import { HOLE, part, rows, toeSink, turned, unlined, type Ring } from './rig-cells.ts';
import { banded, drawCase, drawShoulder, type Band, type Wear } from './rig-pieces.ts';
import { facing, type Axes, type Direction } from '../skeleton.ts';

/** Worn items in the pieces that the page fits to the parts of the rig. One pixel is two of its frame. */

const HALF = 2;
/** The factor by which the view from above shortens vertical lengths. */
const UPRIGHT = -VIEW.down[2];

/** A drawing of a standing body. `at` converts positions in the page's frame. */
function standing(
  view: Direction,
  draw: (stage: Stage, at: (x: number, y: number) => Vec, axes: Axes) => void,
): Raster {
  const stage = new Stage(96, 96, VIEW, 0, 0);
  draw(stage, (x, y) => [x / HALF, 0, -y / HALF / UPRIGHT], facing(view));
  return unlined(stage);
}

/** Cuts a box out of a picture. The box is in pixels of the page's frame. */
export const within = (picture: Raster, [x, y, width, height]: readonly [number, number, number, number]): Raster => {
  const at = (value: number): number => Math.round(value / HALF);
  return crop(picture, { left: at(x), top: at(y), right: at(x + width), bottom: at(y + height) });
};

export const tight = (picture: Raster): Raster => crop(picture, bounds(picture));

type Point = readonly [x: number, y: number];

/** Half a limb from one joint to the next, with the bands that a garment has there. */
function limb(
  view: Direction,
  [from, to]: readonly [Point, Point],
  [thick, thin]: readonly [number, number],
  bands: readonly Band[],
  half: 0 | 1,
): Raster {
  return standing(view, (stage, at, axes) => {
    const ahead = axes(0, 1, 0);
    const ramp = banded(bands);
    const paint: Paint = (along, x, y) => ramp((half + along) / 2, x * ahead[0] + y * ahead[1]);
    stage.limb(at(...from), at(...to), thick, thin, { ramp: HOLE, part: 1, paint });
  });
}

/** Arms hang straight, slightly away from the body. */
const WRIST: Record<'l' | 'r', Point> = { l: [73, 110], r: [119, 110] };
const ARM = [3.9, 3.6, 3] as const;
const LEG = [4.7, 3.9, 2.9] as const;

export const upperArm = (view: Direction, side: 'l' | 'r', { arm = [], bulk = 0.5, shoulder }: Wear): Raster => {
  const [x] = REST[side].shoulder;
  const sleeve = limb(view, [[x, 61], REST[side].elbow], [ARM[0] + bulk * 0.6, ARM[1] + bulk * 0.6], arm, 0);
  if (!shoulder) return sleeve;
  const plate = standing(view, (stage, at, axes) =>
    drawShoulder(stage, shoulder, at(x, 62), axes, side === 'r' ? 1 : -1),
  );
  blit(sleeve, plate, 0, 0);
  return sleeve;
};

export const forearm = (view: Direction, side: 'l' | 'r', { arm = [], bulk = 0.5 }: Wear): Raster =>
  limb(view, [REST[side].elbow, WRIST[side]], [ARM[1] + bulk * 0.6, ARM[2] + bulk * 0.6], arm, 1);

export const thigh = (view: Direction, side: 'l' | 'r', { leg = [], bulk = 0.5 }: Wear): Raster =>
  limb(view, [[legAxis(side), 126], REST[side].knee], [LEG[0] + bulk * 0.5, LEG[1] + bulk * 0.5], leg, 0);

export const shin = (view: Direction, side: 'l' | 'r', { leg = [], bulk = 0.5 }: Wear): Raster =>
  limb(view, [REST[side].knee, REST[side].ankle], [LEG[1] + bulk * 0.5, LEG[2] + bulk * 0.5], leg, 1);

export const glove = (view: Direction, side: 'l' | 'r', { hand = 'coal', arm = [], bulk = 0.4 }: Wear): Raster =>
  standing(view, (stage, at, axes) => {
    const [x, y] = WRIST[side];
    const r = 2.5 + bulk * 0.5;
    const skin = { ramp: of[hand], part: 1 };
    stage.ball(at(x, y + 3), axes(r * 0.9, 0, 0), axes(0, r, 0), [0, 0, r + 0.5], skin);
    stage.limb(at(x, y + 4), at(x, y + 9), r * 0.75, r * 0.6, skin);
    const cuff = arm.at(-1)?.[2];
    if (cuff) stage.limb(at(x, y - 4), at(x, y - 1), r * 0.95, r * 0.95, { ramp: of[cuff], part: 1 });
  });

/** From the shaft to the toe, with a level sole. */
export const boot = (view: Direction, { foot = 'coal', leg = [], bulk = 0.7 }: Wear): Raster =>
  part(view, (stage, at) => {
    const skin = { ramp: of[foot], part: 1 };
    const [from = 0.7] = leg[0] ?? [];
    const trim = leg[1]?.[2] ?? foot;
    const shaft = 4 + (1 - from) * 18;
    stage.limb(at(0, 0, 0), at(0, 0, shaft), 2.4 + bulk * 0.4, 2.7 + bulk * 0.5, skin);
    stage.limb(at(0, 0, shaft - 0.6), at(0, 0, shaft + 0.4), 2.9 + bulk * 0.5, 2.9 + bulk * 0.5, {
      ramp: of[trim],
      part: 1,
    });
    for (const side of [-0.8, 0.8]) {
      stage.limb(at(side, -0.6, -1), at(side, 5, -1.6 - toeSink(view)), 2.2 + bulk * 0.3, 1.9 + bulk * 0.3, skin);
      /** The heel, which makes the sole flat. */
      stage.limb(at(side, -1, -1), at(side, -1, -2.6), 2, 2, skin);
    }
  });

const BELT = 12;
const NECK = 34;
/** Converts a height above the crotch to that of garments, which is 0 at the hips and 1 at the neck. */
const heightAt = (up: number): number => 0.08 + ((up - BELT) / (NECK - BELT)) * 0.92;

const onTrunk =
  (layers: readonly Layer[]): Paint =>
  (up, side, front) => {
    for (let i = layers.length - 1; i >= 0; i--) {
      const painted = layers[i]!(heightAt(up), side, front);
      if (painted) return painted;
    }
    return undefined;
  };

const thicker = (rings: readonly Ring[], by: number): Ring[] =>
  rings.map(([up, wide, deep, ahead]) => [up, wide + by, deep + by, ahead]);

/** What is worn on the trunk between two heights, which run from the crotch (0) to the neck (34). */
export function onBody(
  gender: Gender,
  view: Direction,
  [low, high]: readonly [number, number],
  { trunk = [], hip = [], bulk = 0.4 }: Wear,
  ground?: Ramp,
): Raster {
  return part(view, (stage, at) => {
    const rings = thicker(TRUNK[gender], bulk * 0.45);
    const cloth = onTrunk(trunk);
    turned(stage, at, rings, HOLE, (up, side, front, over) =>
      up < low || up > high ? undefined : (cloth(up, side, front, over) ?? ground),
    );
    for (const [turn, tone, wide, tall, under = 2] of hip) {
      const angle = turn * Math.PI * 2;
      const [side, front] = [Math.sin(angle), Math.cos(angle)];
      block(
        stage,
        at(side * 10, front * 7, BELT - under),
        at(front * wide, -side * wide, 0),
        at(side * 1.4, front * 1.4, 0),
        [0, 0, tall],
        { ramp: of[tone], part: 2 },
      );
    }
  });
}

/** Rows to cut off where both legs end round, so that the thighs follow without a gap. */
const HIPS_CUT = 4;

/** Hips and the tops of both legs. */
export function hips(gender: Gender, view: Direction, wear: Wear, tone: Tone): Raster {
  const whole = part(view, (stage, at) => {
    const rings = thicker(TRUNK[gender], (wear.bulk ?? 0.4) * 0.45).filter(([up]) => up <= 13);
    turned(stage, at, rings, of[tone]);
    const ramp = banded(wear.leg ?? []);
    const ahead = at(0, 1, 0);
    for (const side of [-1, 1])
      stage.limb(at(side * 4.6, 0, 3), at(side * 4.8, 0, -4), 4.6, 4.6, {
        ramp: of[tone],
        part: 1,
        paint: (along, x, y) => ramp(along * 0.2, x * ahead[0] + y * ahead[1]) ?? of[tone],
      });
  });
  return rows(whole, 0, whole.height - HIPS_CUT);
}

/** A bag as it hangs on a back. */
export const bag = (view: Direction, { back }: Wear): Raster =>
  part(view, (stage, at) => {
    const [kind, tone, trim = tone] = back!;
    if (kind === 'case' || kind === 'banner' || kind === 'shield') drawCase(stage, at, of[tone], of[trim]);
    else drawBack(stage, kind, of[tone], at, 1, of[trim]);
  });

/** A shield as tall as an arm, with a window. */
const SHIELD = [
  '..rrrrrrrrrr..',
  '.rrccccccbbrr.',
  'rrccbbbbbbbbrr',
  'rcbggggggggbar',
  'rcbgwwvvvvgbar',
  'rcbgwvvvvvgbar',
  'rcbgvvvvvwgbar',
  'rcbggggggggbar',
  'rcbbbbbbbbbbar',
  'rcbbbbyybbbbar',
  'rcbbbbyybbbbar',
  'rcbyyyyyyyybar',
  'rcbbyyyyyybbar',
  'rcbbbyyyybbbar',
  'rcbbyyyyyybbar',
  'rcbbyybbyybbar',
  'rcbbbbbbbbbbar',
  'rcbbbbbbbbbbar',
  'rccbbbbbbbbaar',
  '.rcbbbbbbbbar.',
  '.rrcbbbbbbarr.',
  '..rrcbbbbarr..',
  '...rrcbbarr...',
  '....rrrrrr....',
  '......rr......',
];

function shield(): Raster {
  const [, a, b, c] = of.violet;
  return stitched(SHIELD, { a, b, c, r: of.silver[2], g: of.coal[2], v: of.sky[2], w: of.paper[3], y: of.amber[2] });
}

/** Small items that hang in view, as seen from the front. */
export const EXTRAS: Record<string, () => Raster> = {
  'gear-civicShield': shield,
  'gear-riverCharm': () =>
    part('south', (stage, at) => {
      stage.limb(at(0, 0, 6), at(0, 0, 2), 0.6, 0.6, { ramp: of.bone, part: 1 });
      stage.ball(at(0, 0, 0), at(1.5, 0, 0), at(0, 1.5, 0), at(0, 0, 2), { ramp: of.teal, part: 1 });
    }),
  'gear-metroManual': () =>
    part('south', (stage, at) => {
      block(stage, at(0, 0, 0), at(3, 0, 0), at(0, 0.8, 0), at(0, 0, 4.6), { ramp: of.violet, part: 1 });
      block(stage, at(0, 0.6, 1), at(1.8, 0, 0), at(0, 0.5, 0), at(0, 0, 1.2), { ramp: of.bone, part: 1 });
    }),
};
