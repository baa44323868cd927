import { alphaOf, type Layer } from '../../pixels/layer.ts';
import type { ArmBones } from '../sakura/native-catalog.ts';
import { eachPlace, groupsOf, isBareSkin, isNoLine, largestOf } from '../sakura/samurai-pixels.ts';
import { nearest } from '../wearables/pixels.ts';
import { CHIN_ROW, type Dot, type FrameAnatomy, mean } from './frame-anatomy.ts';

/** Fits what is worn on hanging arms to arms in any pose. */

/** The rows between which a hanging hand ends. Skin that ends higher up is a neckline. */
export const HANDS = { from: 96, to: 126 };
/** From the wrist to the fingertips, in pixels. */
const HAND = 11;
/** From a bone to the edge of its limb, in pixels. */
const THICK = 8;
/** Width of the art's own pixels in a frame. */
export const GRAIN = 2;

/** A bare arm that hangs down: rows of its joints, and its columns in each row. */
export interface HangingArm {
  shoulder: number;
  wrist: number;
  end: number;
  middle: number;
  rows: ReadonlyMap<number, readonly number[]>;
}

export function hangingArms(person: Layer): HangingArm[] {
  const { width } = person;
  const limbs = groupsOf(person, { from: CHIN_ROW, to: HANDS.to, corners: false, counts: isBareSkin });
  const least = (largestOf(limbs)?.length ?? 0) / 2;
  return limbs.flatMap((limb) => {
    const rows = new Map<number, number[]>();
    for (const i of limb.sort((a, b) => a - b)) {
      const y = Math.floor(i / width);
      if (!rows.has(y)) rows.set(y, []);
      rows.get(y)!.push(i % width);
    }
    const [top, end] = [Math.min(...rows.keys()), Math.max(...rows.keys())];
    if (limb.length < least || end < HANDS.from) return [];
    return [{ shoulder: top + THICK / 2, wrist: end - HAND, end, middle: mean(limb.map((i) => i % width)), rows }];
  });
}

/** A position relative to the arms. */
interface ArmPlace {
  arm: number;
  /** Distance from the bone. */
  away: number;
  /** From the shoulder (0) over the wrist (1) to the fingertips (2). */
  down: number;
  /** From the lit side (0) to the other (1). */
  across: number;
}

/** Copies what is worn on `hanging` arms to the samurai's arms, inside the body's outlines. */
export function poseOnArms(
  worn: Layer,
  input: Layer,
  hanging: readonly HangingArm[],
  body: Layer,
  { arms, bones }: FrameAnatomy,
  end: 'wrists' | 'fingertips',
): Layer {
  const { width } = body;
  const lenders = bones.map(([[x]]) => [...hanging].sort((a, b) => Math.abs(a.middle - x) - Math.abs(b.middle - x))[0]);
  eachPlace(arms, (i) => {
    if (!isNoLine(body.pixels[i]!)) return;
    const place = placeOnArms(bones, i % width, Math.floor(i / width));
    const lender = lenders[place.arm];
    if (!lender || (place.down > 1 && end === 'wrists')) return;
    const { shoulder, wrist, rows } = lender;
    const y = nearest(place.down > 1 ? wrist + (place.down - 1) * HAND : shoulder + place.down * (wrist - shoulder));
    const columns = rows.get(y) ?? [];
    const cloth = columns.map((x) => input.pixels[y * width + x]!).filter(alphaOf);
    if (cloth.length > columns.length / 2) worn.pixels[i] = cloth[nearest(place.across * (cloth.length - 1))]!;
  });
  return worn;
}

/** Where a pixel of the art lies on the nearer arm. */
function placeOnArms(bones: FrameAnatomy['bones'], x: number, y: number): ArmPlace {
  const at: Dot = [x - (x % GRAIN) + (GRAIN - 1) / 2, y - (y % GRAIN) + (GRAIN - 1) / 2];
  const [sword, other] = [placeOn(bones[0], at), placeOn(bones[1], at)];
  return other.away < sword.away ? { arm: 1, ...other } : { arm: 0, ...sword };
}

function placeOn([shoulder, elbow, wrist]: ArmBones, at: Dot): Omit<ArmPlace, 'arm'> {
  const [upper, lower] = [besideBone(shoulder, elbow, at), besideBone(elbow, wrist, at, HAND - THICK)];
  const { away, aside } = lower.away < upper.away ? lower : upper;
  const along = lower.away < upper.away ? upper.length + lower.far : Math.min(upper.far, upper.length);
  const length = upper.length + lower.length;
  return {
    away,
    down: along > length ? 1 + (along - length) / HAND : Math.max(0, along) / Math.max(1, length),
    across: Math.min(1, Math.max(0, 0.5 + aside / (2 * THICK))),
  };
}

interface Beside {
  length: number;
  far: number;
  away: number;
  aside: number;
}

/** A point's position relative to a bone. Flesh continues `past` its end. `aside` grows away from the light. */
function besideBone(from: Dot, to: Dot, [x, y]: Dot, past = 0): Beside {
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const [ax, ay] = length ? [(to[0] - from[0]) / length, (to[1] - from[1]) / length] : [0, 1];
  const [px, py] = [x - from[0], y - from[1]];
  const far = px * ax + py * ay;
  const aside = px * ay - py * ax;
  const beyond = far - Math.min(length + past, Math.max(0, far));
  return { length, far, away: Math.hypot(aside, beyond), aside: ay < ax ? -aside : aside };
}
