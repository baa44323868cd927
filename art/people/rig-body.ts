import type { Gender } from '../../client/rig-rework-v1/body/anatomy.ts';
import type { Ramp } from '../kit/color.ts';
import { colorAt, put, type Raster } from '../kit/raster.ts';
import type { Paint, Stage } from '../kit/solid.ts';
import { drawHead, type Frame } from './head.ts';
import type { Look } from './look.ts';
import { BODIES } from './player.ts';
import { part, rows, turned, type Ring } from './rig-cells.ts';
import type { Axes, Direction } from './skeleton.ts';

export { GENDERS, type Gender } from '../../client/rig-rework-v1/body/anatomy.ts';

/** The bare body of the live character in an undershirt and shorts, part by part. One pixel is two of the page's frame. */

export const bareLook = (gender: Gender): Look => Object.values(BODIES).find((body) => body.gender === gender)!.look;

/** How large the skull is drawn; hair is cut to the same measure. */
export const SKULL = 0.86;

/** Trunks from the crotch up to the neck. */
export const TRUNK: Record<Gender, readonly Ring[]> = {
  male: [
    [0, 7, 5],
    [3, 9.6, 6.2],
    [12, 9, 5.6],
    [24, 10.6, 6.4],
    [29.5, 10.8, 6],
    [32.5, 8.4, 5],
    [34, 4.6, 4.2],
    [38, 3.6, 3.6],
  ],
  female: [
    [0, 7, 5],
    [3, 9.6, 6.2],
    [12.5, 7.8, 5.2],
    [20, 8.8, 5.7, 0.5],
    [25, 9.6, 5.9, 1],
    [30, 9.6, 5.3, 0.3],
    [32.5, 7.2, 4.6],
    [34, 4.2, 3.8],
    [38, 3.2, 3.2],
  ],
};

export const WAIST = 12;

/** An undershirt with straps over shorts. */
const undressed =
  ({ skin, top, bottom }: { skin: Ramp; top: Ramp; bottom: Ramp }): Paint =>
  (up, side, front) => {
    if (up < WAIST) return bottom;
    const neckline = front > 0 ? 27.5 : 30;
    if (up > 33) return skin;
    if (up > neckline && Math.abs(side) < 0.42) return skin;
    return up > 23 && Math.abs(side) > 0.98 - (up - 23) * 0.03 ? skin : top;
  };

/** How far down a trunk the page takes the shirt to reach. */
const HEM = 51 / 76;

export function trunk(gender: Gender, view: Direction): Raster {
  const look = bareLook(gender);
  const picture = part(view, (stage, at) => turned(stage, at, TRUNK[gender], look.top, undressed(look)));
  const hem = Math.round(HEM * picture.height);
  for (let y = 0; y < picture.height; y++) {
    const [wrong, right] = y < hem ? [look.bottom, look.top] : [look.top, look.bottom];
    for (let x = 0; x < picture.width; x++) {
      const tone = wrong.indexOf(colorAt(picture, x, y));
      if (tone > 0) put(picture, x, y, right[tone]!);
    }
  }
  return picture;
}

/** People are seen a little from above; the live character looks up as much, so that the face is seen full. */
const GAZE = 0.24;
const EARS = 10;

/** The axes of a head on a neck that ends `up` above the middle. */
export const skullAxes =
  (at: Axes, up = 0): Frame =>
  (side, front, high) => {
    const [ahead, over] = [front, high - EARS];
    return at(
      side * SKULL,
      (ahead * Math.cos(GAZE) - over * Math.sin(GAZE)) * SKULL,
      up + (EARS + over * Math.cos(GAZE) + ahead * Math.sin(GAZE)) * SKULL,
    );
  };

export const putSkull = (stage: Stage, at: Axes, look: Look, up = 0): void =>
  drawHead(stage, look, skullAxes(at, up), SKULL);

const bald = (look: Look): Look => ({ ...look, hair: { ...look.hair, style: 'none' } });

export const head = (gender: Gender, view: Direction): Raster =>
  part(view, (stage, at) => {
    const look = bareLook(gender);
    putSkull(stage, at, bald(look));
    turned(
      stage,
      at,
      [
        [-4, 3.4, 3.4],
        [1, 3.4, 3.4],
      ],
      look.skin,
      undefined,
      40,
    );
  });

/** Down to here the page takes head and trunk in one piece from who is seen half from behind. */
const CHEST = 39;

export const rear = (gender: Gender, view: Direction): Raster => {
  const whole = part(view, (stage, at) => {
    const look = bareLook(gender);
    turned(stage, at, TRUNK[gender], look.top, undressed(look));
    putSkull(stage, at, bald(look), 37);
  });
  return rows(whole, 0, CHEST);
};

interface Measures {
  arm: readonly [shoulder: number, elbow: number, wrist: number, hand: number];
  leg: readonly [hip: number, knee: number, calf: number, ankle: number];
}
const MEASURES: Record<Gender, Measures> = {
  male: { arm: [3.3, 2.7, 1.9, 2.5], leg: [4, 3, 3, 2.1] },
  female: { arm: [3, 2.4, 1.7, 2.2], leg: [4, 2.8, 2.7, 1.9] },
};

/** The palm hangs below a wrist at `up`; thumbs point ahead, away from the fingers. */
function putHand(stage: Stage, at: Axes, gender: Gender, up: number, out: 1 | -1): void {
  const of = { ramp: bareLook(gender).skin, part: 1 };
  const palm = MEASURES[gender].arm[3];
  stage.ball(at(0, 0, up - 3), at(palm * 0.9, 0, 0), at(0, palm, 0), [0, 0, 3.2], of);
  stage.limb(at(0, 0.2, up - 4), at(0, 0.4, up - 6.4), palm * 0.72, palm * 0.6, of);
  stage.limb(at(-out * 0.6, palm * 0.8, up - 2), at(-out * 0.9, palm * 1.1, up - 4.4), 0.9, 0.8, of);
}

export const hand = (gender: Gender, view: Direction): Raster =>
  part(view, (stage, at) => putHand(stage, at, gender, 0, 1));

/** From the shoulder to the fingertips; `out` tells on which side of the body it hangs. */
export const arm = (gender: Gender, view: Direction, out: 1 | -1): Raster =>
  part(view, (stage, at) => {
    const { skin } = bareLook(gender);
    const [shoulder, elbow, wrist] = MEASURES[gender].arm;
    const of = { ramp: skin, part: 1 };
    stage.limb(at(0, 0, 0), at(0, 0, -12.5), shoulder, elbow, of);
    stage.limb(at(0, 0, -12.5), at(0, 0, -23), elbow, wrist, of);
    putHand(stage, at, gender, -23, out);
  });

/** Where two pieces of a leg meet they are cut straight, so that a hem is a line. */
export const thigh = (gender: Gender, view: Direction): Raster => {
  const { bottom } = bareLook(gender);
  const [hip, knee] = MEASURES[gender].leg;
  const whole = part(view, (stage, at) => {
    stage.limb(at(0, 0, 0), at(0, 0, -13), hip, knee, { ramp: bottom, part: 1 });
    /** Below the hem, behind the calf. */
    stage.limb(at(0, 0, -13), at(0, 0, -19), knee - 1, knee - 1, { ramp: bottom, part: 1 });
  });
  return rows(whole, 0, 20);
};

export const calf = (gender: Gender, view: Direction): Raster => {
  const { skin } = bareLook(gender);
  const [, knee, thick, ankle] = MEASURES[gender].leg;
  const whole = part(view, (stage, at) => {
    stage.limb(at(0, 0, 4), at(0, 0, -5), knee, thick, { ramp: skin, part: 1 });
    stage.limb(at(0, 0, -5), at(0, 0, -14), thick, ankle, { ramp: skin, part: 1 });
  });
  return rows(whole, 4, 17);
};

export const foot = (gender: Gender, view: Direction): Raster =>
  part(view, (stage, at) => {
    const { skin } = bareLook(gender);
    const ankle = MEASURES[gender].leg[3];
    const of = { ramp: skin, part: 1 };
    stage.limb(at(0, 0, 3), at(0, 0, 0), ankle, ankle + 0.2, of);
    for (const side of [-1, 1]) {
      stage.limb(at(side * 0.5, -0.6, 0.2), at(side * 1.1, 5.6, -0.6), 1.9, 1.7, of);
      stage.limb(at(side * 0.6, -0.8, 0), at(side * 0.6, -0.8, -1.4), 1.6, 1.6, of);
    }
  });

export const upperArm = (gender: Gender, view: Direction): Raster => limbOf(gender, view, 0, -12.5, 0, 1);
export const forearm = (gender: Gender, view: Direction): Raster => limbOf(gender, view, 0, -10.5, 1, 2);

const limbOf = (gender: Gender, view: Direction, from: number, to: number, a: 0 | 1, b: 1 | 2): Raster =>
  part(view, (stage, at) => {
    const { arm: radii } = MEASURES[gender];
    stage.limb(at(0, 0, from), at(0, 0, to), radii[a], radii[b], { ramp: bareLook(gender).skin, part: 1 });
  });
