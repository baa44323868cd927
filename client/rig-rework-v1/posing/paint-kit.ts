import type { Direction } from '../../renderer/directions.ts';
import { generatedUnarmedPose } from '../held/unarmed-pose.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import { expansionItem } from '../expansion-items.ts';
import { type Drawn, Easel, PART } from '../native/easel.ts';
import type { PosedMeta, RigPaintMeta } from '../native/meta.ts';
import type { NativeRig } from '../native/model.ts';
import { paintNativePieces } from '../native/paint-native.ts';
import type { Piece } from '../native/piece.ts';
import { postureOf } from '../native/postures.ts';
import { paintSettled } from '../native/settled.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import { grounded, onEasel, type Shadow } from '../kit/posed.ts';
import { linear, pinned, STILL } from '../../pixels/affine.ts';
import type { RigPoseState } from '../policy.ts';
import { busyHands } from './busy-hands.ts';
import { isCrowbar } from './weapon-swing.ts';
import { drawFacingRig, type FacingPose, projectPose } from './facing-painter.ts';
import { kitPose, type KitPose, type PosedLook } from './kit-pose.ts';
import { type DrawnLook, paintSouth, shifted } from './south-painter.ts';
import type { Vec2 } from '../../pixels/curve.ts';

/** Draws one pose of a look, with the painter that supports it. */

/** What is kept of a look to draw it in any pose. */
export interface PosableKit {
  direction: Direction;
  rig: NativeRig;
  look: PosedLook;
  /** Only for looks that are drawn part by part, or hold weapons as the sprites do. */
  parts?: PosedParts;
  /** Made for the editor: always drawn part by part, so that every adjustment is visible. */
  tuned: boolean;
}

export interface PosedParts extends DrawnLook {
  narrow: boolean;
  /** The weapon as the sprites' body holds it, its tip, and the point of a crowbar that glows. */
  held: Piece;
  tip: Vec2;
  auraHead?: Vec2;
}

export interface PaintedMoment {
  drawn: Drawn;
  meta: RigPaintMeta;
}

/** The pose in which most people are seen first. */
export const STANDING: RigPoseState = { pose: 'idle', sit: 0, motionMs: 0, walkBlend: 0 };

let easel: Easel | undefined;

/** Draws that pose and copies its pixels, as the easel reuses them. */
export function paintStanding(kit: PosableKit): PaintedMoment {
  const { drawn, meta } = paintMoment((easel ??= new Easel()), kit, STANDING);
  return { drawn: { ...drawn, pixels: drawn.pixels.slice() }, meta };
}

export function paintMoment(easel: Easel, kit: PosableKit, state: RigPoseState): PaintedMoment {
  const { rig, parts, tuned } = kit;
  const posture = rig.generated && postureOf(state, rig.direction);
  if (posture) {
    const meta = paintSettled(easel, rig, posture);
    return { drawn: easel.finish(), meta };
  }
  if (parts && (tuned || state.sit > 0 || state.special)) return paintParts(easel, kit, parts, state);
  const meta = paintNativePieces(easel, rig, state, handsOf(kit, state));
  const weaponAuraImage = rig.generatedWeapon && isBent(rig.generatedWeapon) ? easel.seen(PART.held) : undefined;
  return { drawn: easel.finish(), meta: { ...meta, pose: state.pose, weaponAuraImage, ...armsMeta(kit, state) } };
}

/** Weapons that aren't straight from the hand to the tip, so that their glow must follow the picture. */
const isBent = ({ id, family }: { id: string; family: string }): boolean => family === 'hook' || isCrowbar(id);

function armsMeta({ rig, look, parts }: PosableKit, { attackMs }: RigPoseState): Partial<RigPaintMeta> {
  if (rig.generatedWeapon) {
    const { id, newArt, view } = rig.generatedWeapon;
    return { nativeGeneratedWeapon: { id, newArt, view } };
  }
  if (!look.weapon) return { nativeUnarmedAttack: attackMs !== undefined };
  if (!parts?.auraHead) return {};
  return { weaponAuraSource: parts.auraHead, weaponAuraGrip: look.grip };
}

function handsOf(kit: PosableKit, state: RigPoseState): NativeWeaponPose | undefined {
  const { rig, look, parts } = kit;
  if (state.sit > 0 && rig.generated) return undefined;
  if (state.special) return busyHands(rig, state);
  if (rig.generatedWeapon) return generatedWeaponPose(rig, rig.generatedWeapon, state);
  if (rig.generated) return generatedUnarmedPose(rig, state);
  const holds = look.weapon || state.attackMs !== undefined;
  return holds && parts ? heldBySprites(kit, parts, state) : undefined;
}

/** Bodies that were cut out of a picture hold their weapon as the sprites do. */
function heldBySprites(
  { direction, look }: PosableKit,
  { held, tip }: PosedParts,
  state: RigPoseState,
): NativeWeaponPose {
  const pose = kitPose(look, state, direction);
  const ranged = Boolean(pose.motion?.ranged);
  const seen: Seen = direction === 'south' ? fromTheFront(pose) : projectPose(pose, direction, ranged);
  const [l, r] = seen.projectedArms ?? pose.arms;
  return {
    type: look.weapon || undefined,
    expansion: expansionItem(look.weapon),
    ranged,
    gripSide: look.weapon === 'sakuraKatana' ? 'l' : 'r',
    twoHand: pose.twoHand,
    arms: { l: l!, r: r! },
    projection: seen.propProjection,
    image: held,
    pivot: look.grip,
    tip,
    angle: seen.propAngle,
  };
}

type Seen = Pick<FacingPose, 'propProjection' | 'propAngle'> & Partial<FacingPose>;

const fromTheFront = ({ cut, center, angle }: KitPose): Seen => ({
  propProjection: cut ?? { grip: center, a: 1, b: 0 },
  propAngle: angle,
});

function paintParts(
  easel: Easel,
  { direction, look }: PosableKit,
  parts: PosedParts,
  state: RigPoseState,
): PaintedMoment {
  const { kit, bag, narrow, tip } = parts;
  const shadows: Shadow[] = [];
  const slim = narrow ? pinned([96, 184], [96, 184], linear(0.96, 0, 0, 1)) : STILL;
  const canvas = shifted(onEasel(easel, shadows), slim);
  const pose = kitPose(look, state, direction);
  const facing = direction === 'south' ? undefined : drawFacingRig(canvas, parts, pose, direction, state.joints);
  if (!facing) paintSouth(canvas, parts, pose, state.joints);
  return {
    drawn: grounded(easel.finish(), shadows),
    meta: {
      sourceHeight: 175,
      pose: state.pose,
      ...posedMeta(pose),
      ...(facing ?? fromTheFront(pose)),
      sourceDirection: kit.sourceDirection,
      authoredFacingParts: Boolean(kit.authoredFacingParts),
      weaponGrip: look.grip,
      weaponTipSource: tip,
      bag: { anchor: [96, bag.anchor[1] - pose.bob], opaque: bag.opaque, strapPixels: bag.strapPixels },
    },
  };
}

function posedMeta(pose: KitPose): PosedMeta {
  const { seated, q, u, stage, center, angle, pistolPhase, recoil, shot, arms, legs, samuraiPose } = pose;
  return {
    seated,
    q,
    u,
    stage,
    center,
    angle,
    pistolPhase,
    pistolRecoil: recoil,
    pistolShot: shot,
    arms,
    feet: legs.map(({ ankle }) => ankle),
    groundContacts: legs.map(({ side, step }) => ({ side, planted: step.planted, lift: step.lift })),
    samuraiPose,
  };
}
