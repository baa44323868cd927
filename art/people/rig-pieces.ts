import { INK, glow, mix, type Ramp } from '../kit/color.ts';
import { of, type Tone } from '../kit/palette.ts';
import { add, scale, type Stage, type Vec } from '../kit/solid.ts';
import { block } from './carried.ts';
import type { BackKind, FaceMark, HatKind, Layer, Look } from './look.ts';
import { BODIES } from './player.ts';

/** What gear is made of, and how it is drawn without the body that wears it. */

/** A stretch of a limb, from 0 (shoulder, hip) over 0.5 (elbow, knee) to 1 (wrist, ankle). */
export type Band = readonly [from: number, to: number, tone: Tone, side?: 'front' | 'back' | 'out'];

export interface Wear {
  /** Painted on the trunk. */
  trunk?: readonly Layer[];
  /** A coat's skirt. */
  hem?: readonly [reach: number, flare: number, tone: Tone];
  arm?: readonly Band[];
  hand?: Tone;
  leg?: readonly Band[];
  foot?: Tone;
  /** How much thicker than the body it is. */
  bulk?: number;
  hat?: readonly [HatKind, Tone, Tone?];
  face?: readonly FaceMark[];
  back?: readonly [BackKind | 'case', Tone, Tone?];
  /** Things that hang from the belt: where round the hips, from 0 (front) to 1, and their size. */
  hip?: readonly (readonly [turn: number, tone: Tone, wide: number, high: number, low?: number])[];
}

/** What a sheet leaves free: the body shows there. */
const HOLE = 0xff00fe;
const hole = glow(HOLE);
/** The lines of a bald face, and the brows under hair. */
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
