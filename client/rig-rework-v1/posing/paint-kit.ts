import type { Direction } from '../../renderer/directions.ts';
import { generatedUnarmedPose } from '../held/unarmed-pose.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import { expansionItem } from '../expansion-items.ts';
import type { Drawn, Easel } from '../native/easel.ts';
import type { RigPaintMeta } from '../native/meta.ts';
import type { NativeRig } from '../native/model.ts';
import { paintNativePieces } from '../native/paint-native.ts';
import type { Piece } from '../native/piece.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import { grounded, onEasel, type Shadow } from '../kit/posed.ts';
import { linear, pinned, STILL } from '../pixels/affine.ts';
import type { RigPoseState } from '../policy.ts';
import { busyHands } from './busy-hands.ts';
import { drawFacingRig, type FacingPose, projectPose } from './facing-painter.ts';
import { kitPose, type KitPose, type PosedLook } from './kit-pose.ts';
import { type DrawnLook, paintSouth, shifted } from './south-painter.ts';
import type { Vec2 } from '../curve.ts';

/** Draws one moment of a look, by whichever way of posing knows it. */

/** What is kept of a look to pose it. */
export interface PosableKit {
  direction: Direction;
  rig: NativeRig;
  look: PosedLook;
  prop: Piece;
  tip: Vec2;
  auraHead?: Vec2;
  /** The parts themselves, where they are drawn one by one. */
  parts?: DrawnLook & { narrow: boolean };
  /** Is fitted by hand: every change to a part must be seen. */
  tuned: boolean;
}

export interface PaintedMoment {
  drawn: Drawn;
  meta: RigPaintMeta;
}

export function paintMoment(easel: Easel, kit: PosableKit, state: RigPoseState): PaintedMoment {
  const { rig, look, parts, tuned } = kit;
  if (parts && (tuned || state.sit > 0 || state.special)) return paintParts(easel, kit, parts, state);
  const meta = paintNativePieces(easel, rig, state, handsOf(kit, state));
  const aura = !rig.generated && kit.auraHead && look.weapon ? auraOf(kit) : undefined;
  return { drawn: easel.finish(), meta: { ...meta, ...aura } };
}

function handsOf(kit: PosableKit, state: RigPoseState): NativeWeaponPose | undefined {
  const { rig, look } = kit;
  if (state.sit > 0 && rig.generated) return undefined;
  if (state.special) return busyHands(rig, look, state);
  if (rig.generatedWeapon) return generatedWeaponPose(rig, rig.generatedWeapon, state);
  if (rig.generated) return generatedUnarmedPose(rig, state);
  return look.weapon || state.attackMs !== undefined ? heldBySprites(kit, state) : undefined;
}

/** A body that was cut from a picture holds its weapon as the sprites do. */
function heldBySprites({ direction, look, prop, tip }: PosableKit, state: RigPoseState): NativeWeaponPose {
  const pose = kitPose(look, state, direction);
  const { arms, projection, angle } = seenFrom(pose, direction, Boolean(pose.motion?.ranged));
  const [l, r] = arms;
  return {
    type: look.weapon || undefined,
    expansion: expansionItem(look.weapon),
    ranged: pose.motion?.ranged,
    gripSide: look.weapon === 'sakuraKatana' ? 'l' : 'r',
    twoHand: pose.twoHand,
    arms: { l: l!, r: r! },
    projection,
    image: prop,
    pivot: look.grip,
    tip,
    angle,
  };
}

interface Seen {
  arms: readonly { H: Vec2; E: Vec2 }[];
  projection: FacingPose['propProjection'];
  angle: number;
}

function seenFrom(pose: KitPose, direction: Direction, ranged: boolean): Seen {
  const { cut, center, arms, angle } = pose;
  if (direction === 'south') return { arms, projection: cut ?? { grip: center, a: 1, b: 0 }, angle };
  const { projectedArms, propProjection, propAngle } = projectPose(pose, direction, ranged);
  return { arms: projectedArms, projection: propProjection, angle: propAngle };
}

const auraOf = ({ prop, auraHead, look }: PosableKit): Partial<RigPaintMeta> => ({
  weaponAuraImage: prop,
  weaponAuraSource: auraHead,
  weaponAuraGrip: look.grip,
});

/** Puts the figure together part by part. */
function paintParts(
  easel: Easel,
  { direction, look, tip }: PosableKit,
  parts: NonNullable<PosableKit['parts']>,
  state: RigPoseState,
): PaintedMoment {
  const shadows: Shadow[] = [];
  const narrow = parts.narrow ? pinned([96, 184], [96, 184], linear(0.96, 0, 0, 1)) : STILL;
  const canvas = shifted(onEasel(easel, shadows), narrow);
  const pose = kitPose(look, state, direction);
  if (direction === 'south') paintSouth(canvas, parts, pose, state.joints);
  else drawFacingRig(canvas, parts, pose, direction, state.joints);
  const { projection, angle } = seenFrom(pose, direction, Boolean(parts.kit.expansionRanged));
  return {
    drawn: grounded(easel.finish(), shadows),
    meta: {
      sourceHeight: 175,
      groundContacts: pose.legs.map(({ side, step }) => ({ side, planted: step.planted, lift: step.lift })),
      weaponGrip: look.grip,
      weaponTipSource: tip,
      propAngle: angle,
      propProjection: projection,
      pistolShot: pose.shot,
    },
  };
}
