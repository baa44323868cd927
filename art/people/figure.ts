import type { Ramp } from '../kit/color.ts';
import { Stage, add, between, scale, sub, unit, type Paint, type Vec, type View } from '../kit/solid.ts';
import { drawBack, drawHeld } from './doings/carried.ts';
import { bitten, frayed, ripped } from './cast/decay.ts';
import { grow } from './cast/growth.ts';
import { drawHead } from './heads/head.ts';
import type { Look } from './look.ts';
import { drawPlayerHead } from './heads/player-head.ts';
import type { Pose } from './pose.ts';
import { TRUNK, skeleton, type Direction, type Skeleton } from './skeleton.ts';

const TILT = 0.22;

const seen = (tilt: number): View => ({
  right: [1, 0, 0],
  down: [0, Math.sin(tilt), -Math.cos(tilt)],
  near: [0, Math.cos(tilt), Math.sin(tilt)],
  light: unit([-0.55, 0.5, 0.75]),
});

/** People are seen slightly from above, with the light at the upper left. */
export const VIEW = seen(TILT);

export const FRAME = { width: 132, height: 150, footX: 66, footY: 122 };

/** Height of a standing person of average build at size 1, in pixels. */
export const HEIGHT = 94;

const PART = { legR: 1, legL: 2, trunk: 3, armR: 4, armL: 5, hem: 11, foot: 20 };

/**
 * Draws one person in one pose, with the feet at `FRAME.footX`, `FRAME.footY` (times `size`). People who lie need a
 * larger `tilt`, as the ground is seen from higher up.
 */
export function figure(look: Look, pose: Pose, direction: Direction, size = 1, tilt = TILT, seat?: Vec): Stage {
  const stage = new Stage(
    FRAME.width * size,
    FRAME.height * size,
    tilt === TILT ? VIEW : seen(tilt),
    FRAME.footX * size,
    FRAME.footY * size,
  );
  drawPerson(stage, look, pose, direction, size, seat);
  return stage;
}

/** Draws a person into a picture: on the ground, or with the hips at `seat`. */
export function drawPerson(stage: Stage, look: Look, pose: Pose, direction: Direction, size = 1, seat?: Vec): void {
  const s = size * look.build.height;
  const bones = skeleton(pose, look.build, direction, s, seat);
  drawLegs(stage, look, bones, s);
  drawTrunk(stage, look, bones, pose.lean, s);
  if (look.hem) drawHem(stage, look, look.hem, bones, s);
  drawArms(stage, look, bones, s);

  const ahead = bones.chest(0, 1, 0);
  [look.right, look.left].forEach((held, i) => {
    const arm = bones.arms[i as 0 | 1];
    if (held) drawHeld(stage, held.kind, held.ramp, arm.hand, arm.along, ahead, s);
  });
  if (look.back)
    drawBack(stage, look.back.kind, look.back.ramp, (side, front, up) => bones.spine(up * s, front * s, side * s), s);

  drawSkull(stage, look, bones, pose, s);
  if (look.growths) grow(stage, look.growths, bones, pose, s);
}

/** Beyond this pitch players lie, and their hand-drawn head, which is always upright, doesn't fit. */
const UPRIGHT = 0.5;

export function drawSkull(stage: Stage, look: Look, bones: Skeleton, pose: Pose, s: number): void {
  const skull = look.build.head * s;
  const neck = bones.spine((TRUNK + 1.5) * s);
  const [nod, tilt] = [pose.nod + pose.lean * 0.5, pose.tilt];
  const tipped = (side: number, front: number, up: number): Vec => {
    const far = front * Math.cos(nod) + up * Math.sin(nod);
    const high = up * Math.cos(nod) - front * Math.sin(nod);
    const out = side * Math.cos(tilt) + high * Math.sin(tilt);
    return add(neck, bones.gaze(out * skull, far * skull, (high * Math.cos(tilt) - side * Math.sin(tilt)) * skull));
  };
  if (look.player && look.hair.style !== 'none' && Math.abs(pose.pitch) < UPRIGHT)
    drawPlayerHead(stage, look, tipped, bones.hips);
  else drawHead(stage, look, tipped, skull);
}

/**
 * Paints a limb with cloth up to `reach` and with skin beyond. Clothes of the infected are frayed and have holes from
 * bites. Arms are limbs 0 and 1, legs 2 and 3.
 */
const clothed =
  ({ skin, undead }: Look, cloth: Ramp, reach: number, from: number, limb: number): Paint =>
  (along, a, b) => {
    const at = from + along * 0.5;
    if (!undead) return at <= reach ? cloth : skin;
    const torn = (limb < 2 ? undead.sleeves[limb]! : undead.trousers[limb - 2]!) * reach;
    return bitten(undead, limb, at, Math.atan2(a, b)) ?? (at <= reach - torn - frayed(a * 2 + b) ? cloth : skin);
  };

export function drawLegs(stage: Stage, look: Look, { legs }: Skeleton, s: number): void {
  const thick = look.build.limbs * s;
  const { bottom, trousers } = look;
  legs.forEach(({ hip, knee, ankle, heel, toe }, i) => {
    const part = i === 0 ? PART.legR : PART.legL;
    stage.limb(hip, knee, 5.1 * thick, 4 * thick, {
      ramp: bottom,
      part,
      paint: clothed(look, bottom, trousers, 0, 2 + i),
    });
    stage.limb(knee, ankle, 3.9 * thick, 3.1 * thick, {
      ramp: bottom,
      part,
      paint: clothed(look, bottom, trousers, 0.5, 2 + i),
    });
    if (look.player) stage.limb(heel, between(heel, toe, 0.86), 2.6 * s, 2.9 * s, { ramp: look.skin, part });
    else stage.limb(heel, toe, 2.9 * s, 2.5 * s, { ramp: look.shoes, part: part + PART.foot });
  });
}

/** The material at a point of the trunk: the shirt down to the belt, and trousers below it. */
function worn(look: Look, height: number, side: number, front: number): ReturnType<Paint> {
  const rip = look.undead && height > 0 && ripped(look.undead, look.skin, height, side, front);
  if (rip) return rip;
  for (let i = look.layers.length - 1; i >= 0; i--) {
    const layer = look.layers[i]!(height, side, front);
    if (layer) return layer;
  }
  if (look.player) return singlet(look, height, side, front);
  /** The shirt of the infected hangs out on one side. */
  const belt = look.undead ? 0.16 - 0.22 * Math.abs(side + 0.4) : 0.08;
  return height < belt && !look.hem ? look.bottom : look.top;
}

/** A player's singlet, which hangs over the shorts and leaves neck and shoulders bare. */
function singlet({ skin, top, bottom }: Look, height: number, side: number, front: number): Ramp {
  if (height < 0.2) return bottom;
  const out = Math.abs(side);
  const neckline = front > 0 ? 0.72 + out * out : 0.9;
  return (height > neckline && out < 0.4) || (height > 0.62 && height < 0.86 && out > 0.84) ? skin : top;
}

export function drawTrunk(stage: Stage, look: Look, { chest, spine }: Skeleton, lean: number, s: number): void {
  const { build } = look;
  const height = TRUNK * s;
  const wide = (share: number): number => {
    const waist = 8.6 * build.hips * (1 - share) + 8.2 * build.belly * share;
    return share < 0.5 ? waist : waist + (11 * build.shoulders - waist) * Math.min(1, (share - 0.5) * 2.4);
  };
  const deep = (share: number): number =>
    6 + (build.belly - 1) * 9 * Math.max(0, Math.sin(Math.min(1, share * 1.35) * Math.PI)) + 0.6 * share;
  const grain = chest(0, Math.sin(lean), Math.cos(lean));
  const slices = Math.ceil(height / 1.5);
  const thickness = 4.2 * s;
  for (let i = 0; i <= slices; i++) {
    const share = i / slices;
    const shoulder = 1 - Math.max(0, share - 0.86) * 2.6;
    const paint: Paint = (side, front, up) => worn(look, share + (up * thickness) / height, side, front);
    stage.ball(
      spine(share * height, (build.belly - 1) * 6 * s * Math.sin(share * Math.PI)),
      chest(wide(share) * s * shoulder, 0, 0),
      chest(0, deep(share) * s, 0),
      chest(0, 0, thickness),
      { ramp: look.top, part: PART.trunk, paint, ...(share < 0.9 ? { grain } : {}) },
    );
  }
}

/** Draws a skirt or coat from the belt down. It moves with the knees. */
export function drawHem(stage: Stage, look: Look, hem: NonNullable<Look['hem']>, bones: Skeleton, s: number): void {
  const { reach, flare, ramp } = hem;
  const { hips, legs, low } = bones;
  const length = reach * 38 * s;
  const knees = sub(between(legs[0].knee, legs[1].knee, 0.5), low(0, 0, 0));
  const drift: Vec = [knees[0], knees[1], 0];
  const apart = Math.hypot(...sub(legs[0].knee, legs[1].knee));
  const steps = Math.ceil(length / 1.5);
  for (let i = 0; i <= steps; i++) {
    const share = i / steps;
    const w = (9.6 * look.build.hips + flare * share * reach * 5) * s;
    const d = (7 + flare * share * reach * 4) * s + Math.max(0, apart - 11 * s) * 0.3 * share;
    const paint: Paint = (side, front) => {
      if (look.undead && share > 0.78 + frayed(Math.atan2(side, front) * 3) * 4) return undefined;
      const layer = worn(look, -share * reach, side, front);
      return layer === look.top ? ramp : layer;
    };
    const centre = add(low(0, 0, 3 * s - share * length), scale(drift, share * reach));
    stage.ball(centre, hips(w, 0, 0), hips(0, d, 0), [0, 0, 2.5 * s], {
      ramp,
      part: PART.hem,
      paint,
      grain: [0, 0, 1],
    });
  }
}

export function drawArms(stage: Stage, look: Look, { arms }: Skeleton, s: number): void {
  const thick = look.build.limbs * s;
  const { top, skin, sleeves } = look;
  arms.forEach(({ shoulder, elbow, wrist, hand }, i) => {
    const part = i === 0 ? PART.armR : PART.armL;
    stage.limb(shoulder, elbow, 3.9 * thick, 3.2 * thick, {
      ramp: top,
      part,
      paint: clothed(look, top, sleeves, 0, i),
    });
    stage.limb(elbow, wrist, 3.2 * thick, 2.6 * thick, { ramp: top, part, paint: clothed(look, top, sleeves, 0.5, i) });
    stage.ball(hand, [3 * thick, 0, 0], [0, 3 * thick, 0], [0, 0, 3.3 * thick], {
      ramp: look.gloves ?? skin,
      part: part + PART.foot,
    });
  });
}
