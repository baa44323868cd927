import { INK, glow, mix, type Ramp } from '../../kit/color.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { add, scale, type Stage, type Vec } from '../../kit/solid.ts';
import { block } from '../doings/carried.ts';
import type { BackKind, FaceMark, HatKind, Layer, Look } from '../look.ts';
import { BODIES } from '../player.ts';

/** Describes what gear looks like, and draws parts of it without a body. */

/** A band around a limb, between two positions from 0 (shoulder, hip) over 0.5 (elbow, knee) to 1 (wrist, ankle). */
export type Band = readonly [from: number, to: number, tone: Tone, side?: 'front' | 'back' | 'out'];

export interface Wear {
  /** Painted on the trunk. */
  trunk?: readonly Layer[];
  /** A coat's skirt. */
  hem?: readonly [reach: number, flare: number, tone: Tone];
  arm?: readonly Band[];
  /** A plate on each shoulder, and its rim. */
  shoulder?: readonly ['slab' | 'dome' | 'board', Tone, Tone];
  hand?: Tone;
  leg?: readonly Band[];
  foot?: Tone;
  /** How much thicker than the body it is. */
  bulk?: number;
  hat?: readonly [HatKind, Tone, Tone?];
  face?: readonly FaceMark[];
  back?: readonly [BackKind | 'case' | 'banner' | 'shield', Tone, Tone?];
  /** Items on the belt: their position around the hips, from 0 (front) to 1, their colour and their size. */
  hip?: readonly (readonly [turn: number, tone: Tone, wide: number, high: number, low?: number])[];
}

/** The colour of areas that become transparent, where the body shows. */
const HOLE = 0xff00fe;
const hole = glow(HOLE);
/** Shades of it that occur in the lines of a bald face and in the brows. */
const lines = [0.55, 0.25].map((dark) => mix(HOLE, INK, dark));
export const HOLES = new Set([HOLE, hole[0], ...lines, ...lines.map((line) => glow(line)[0])]);
export const BARE: Look = {
  ...BODIES['male-02']!.look,
  skin: [HOLE, HOLE, HOLE, HOLE],
  hair: { style: 'none', ramp: hole },
  eyes: [HOLE, HOLE, HOLE, HOLE],
  top: [HOLE, HOLE, HOLE, HOLE],
  bottom: [HOLE, HOLE, HOLE, HOLE],
  layers: [],
  face: [],
  player: undefined,
};

export const banded =
  (bands: readonly Band[]) =>
  (along: number, front: number): Ramp | undefined => {
    const band = bands.findLast(
      ([from, to, , side]) =>
        along >= from &&
        along <= to &&
        (!side || (side === 'front' ? front > 0.25 : side === 'back' ? front < -0.25 : Math.abs(front) < 0.35)),
    );
    return band && of[band[2]];
  };

/** A shield slung over the back, with a star on it. */
export function drawShield(
  stage: Stage,
  at: (side: number, front: number, up: number) => Vec,
  body: Ramp,
  rim: Ramp,
): void {
  const axis = (side: number, front: number, up: number): Vec => add(at(side, front, up), scale(at(0, 0, 0), -1));
  const plate = (back: number, wide: number, high: number, ramp: Ramp): void => {
    const skin = { ramp, part: 63 };
    block(stage, at(0, -back, 20), axis(wide, 0, 0), axis(0, 1, 0), axis(0, 0, high), skin);
    stage.ball(at(0, -back, 20 - high), axis(wide, 0, 0), axis(0, 1.2, 0), axis(0, 0, high * 0.7), skin);
  };
  plate(9, 8.4, 10, rim);
  plate(10, 6.8, 8.6, body);
  stage.ball(at(0, -11, 18), axis(3, 0, 0), axis(0, 1, 0), axis(0, 0, 3), { ramp: of.amber, part: 64 });
}

/** A flag on a pole that stands up from a case. */
export function drawBanner(
  stage: Stage,
  at: (side: number, front: number, up: number) => Vec,
  pole: Ramp,
  flag: Ramp,
): void {
  const axis = (side: number, front: number, up: number): Vec => add(at(side, front, up), scale(at(0, 0, 0), -1));
  /** Far enough out to be clear of the helmet's horns. */
  stage.limb(at(9, -13, 4), at(18, -17, 53), 1.1, 1.1, { ramp: pole, part: 61 });
  block(stage, at(23, -21, 43), axis(5, -4, 0), axis(0.6, 0.8, 0), axis(0, 0, 9), { ramp: flag, part: 62 });
  stage.ball(at(23, -21, 44), axis(2.2, -1.8, 0), axis(1.2, 1.6, 0), axis(0, 0, 2.8), {
    ramp: of.bone,
    part: 62,
    flat: true,
  });
}

/** A plate on a shoulder. `axis` converts lengths in the body's own axes; `out` is the side away from it. */
export function drawShoulder(
  stage: Stage,
  [shape, main, rim]: NonNullable<Wear['shoulder']>,
  at: Vec,
  axis: (side: number, front: number, up: number) => Vec,
  out: 1 | -1,
  part = 88,
): void {
  /** Drawn in front of the sleeve, however thick that is. */
  const skin = { ramp: of[main], part, lift: 3 };
  const edge = { ramp: of[rim], part, lift: 3 };
  const up = (far: number): Vec => add(at, axis(0, 0, far));
  if (shape === 'board') block(stage, up(1.6), axis(3.4, 0, 0), axis(0, 3.4, 0), axis(0, 0, 1), skin);
  else if (shape === 'slab') {
    block(stage, up(0.4), axis(4.8, 0, 0), axis(0, 5, 0), axis(0, 0, 3.4), skin);
    block(stage, up(-3.4), axis(5, 0, 0), axis(0, 5.2, 0), axis(0, 0, 0.8), edge);
  } else {
    const middle = add(up(-1), axis(out * 0.4, 0, 0));
    stage.ball(middle, axis(5.2, 0, 0), axis(0, 5.4, 0), axis(0, 0, 5.6), {
      ...skin,
      paint: (_side, _front, high) => (high < -0.5 ? undefined : high < -0.16 ? of[rim] : of[main]),
    });
  }
}

/** A flat case with a lid and a clasp, close to the back. */
export function drawCase(
  stage: Stage,
  at: (side: number, front: number, up: number) => Vec,
  body: Ramp,
  lid: Ramp,
): void {
  const from = at(0, 0, 0);
  const axis = (side: number, front: number, up: number): Vec => add(at(side, front, up), scale(from, -1));
  const box = (up: number, front: number, wide: number, deep: number, high: number, ramp: Ramp): void =>
    block(stage, at(0, front, up), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), { ramp, part: 60 });
  box(12, -9.6, 6.8, 3.2, 6.6, body);
  box(20.6, -9.6, 7.2, 3.6, 2.4, lid);
  box(17, -13, 1.4, 0.6, 1.6, lid);
}
