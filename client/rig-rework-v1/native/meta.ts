import type { Direction } from '../../renderer/directions.ts';
import type { Selection } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import type { RigPoseState } from '../policy.ts';
import type { ArmView } from './arm-view.ts';
import type { NativeRig, Sole } from './model.ts';
import type { Piece } from './piece.ts';
import type { Projection } from './weapon-record.ts';

export interface GroundContact {
  side: Side;
  planted: boolean;
  lift: number;
}

/** Positions from `kitPose`, before the figure is turned to its direction. */
export interface PosedMeta {
  seated: boolean;
  /** How far somebody sits, and the force of their blow, both from 0 to 1. */
  q: number;
  u: number;
  /** The phase of the weapon's movement in Thai, and the position of its grip. */
  stage: string;
  center: Vec2;
  angle: number;
  pistolPhase: string;
  pistolRecoil: number;
  /** The gun fires right now. */
  pistolShot: boolean;
  arms: readonly (LimbPose & { side: Side; free: boolean; walkDepth: number })[];
  feet: readonly Vec2[];
  groundContacts: GroundContact[];
  samuraiPose?: { sourceIndex: number; sourceAction: 'attack' | 'idle'; forward: Vec2 };
}

/** Information about a drawn figure. Points are in the 192 × 192 frame, with the feet at (96, 184). */
export interface RigPaintMeta extends Partial<PosedMeta> {
  pose?: RigPoseState['pose'];
  groundContacts: GroundContact[];
  sourceHeight: number;

  /** Arms and feet as seen from the figure's direction. */
  projectedArms?: readonly (LimbPose & { side: Side })[];
  projectedFeet?: readonly Vec2[];
  depth?: 'far-hands-behind-back' | 'near-arm-front';
  sourceDirection?: Direction;
  authoredFacingParts?: boolean;
  bag?: { anchor: Vec2; opaque: number; strapPixels: number };

  /** When the held gun fires, in milliseconds from the start of an attack. */
  shotMs?: number;

  /** The weapon's grip and tip in its own picture, its rotation, and how the view transforms it. */
  weaponGrip?: Vec2;
  weaponTipSource?: Vec2;
  propAngle?: number;
  propProjection?: Projection;
  /** The visible pixels of a bent weapon, which its glow follows, in drawn pixels from the ground point. */
  weaponAuraImage?: Piece;
  /** For weapons of looks with separate parts: the head that glows and the grip, both in the weapon's picture. */
  weaponAuraSource?: Vec2;
  weaponAuraGrip?: Vec2;
  /** Whether the bare hands strike, and otherwise the art of the held weapon. */
  nativeUnarmedAttack?: boolean;
  nativeGeneratedWeapon?: { id: string; newArt: true; view: string };
  nativeWeaponRanged?: boolean;
  nativeWeaponContact?: number;
  nativeWeaponImage?: Piece;
  nativeWeaponGrip?: Vec2;
  nativeWeaponGripSide?: Side;
  nativeWeaponSupportTarget?: Vec2;
  nativeWeaponSupportSide?: Side;

  /** The tip of a fishing rod. */
  heldTip?: Vec2;

  /** Whether the figure was drawn with limbs that bend, and whether it sits. */
  nativeRegistration?: boolean;
  nativeSeatedRig?: boolean;
  /** Height of a seated figure, as a share of its standing height. */
  nativeSeatedRatio?: number;

  nativeBodyShift?: { x: number; y: number };
  nativeTorsoBones?: Record<'hips' | 'waist' | 'chest' | 'neck', Vec2>;
  nativeArmPoses?: (LimbPose & { side: string })[];
  nativeLegPoses?: (LimbPose & { side: Side })[];
  nativeArmBindings?: (LimbPose & { count: number })[];
  nativeBindPose?: { legs: (LimbPose & { sole: Sole })[] };
  armDepth?: ArmView;
  /** Whether the figure looks exactly like the picture from which it was cut. */
  sourceExact?: boolean;
  walkBlend?: number;

  nativePantsSelection?: Selection;
  nativeTorsoSelection?: Selection;
  nativeHeadgearSelection?: Selection;
  nativeFootwearSelection?: Selection;
  nativeGeneratedBagSelection?: Selection;
  nativeHairSelection?: { id: string; colour: string };
  nativeUpperBodyArt?: string;
}

/** The art of all worn items, for the record of a drawn figure. */
export const selectionsOf = (rig: NativeRig): Partial<RigPaintMeta> => ({
  nativePantsSelection: rig.pantsSelection,
  nativeTorsoSelection: rig.torsoSelection,
  nativeHeadgearSelection: rig.headgearSelection,
  nativeFootwearSelection: rig.footwearSelection,
  nativeGeneratedBagSelection: rig.generatedBagSelection,
  nativeHairSelection: rig.hairSelection,
  nativeUpperBodyArt: rig.upperBodyArt,
});

const SPINE = { hips: [96, 118], waist: [96, 102], chest: [96, 62], neck: [96, 52] } as const;

export const torsoBones = (move: (point: Vec2) => Vec2): RigPaintMeta['nativeTorsoBones'] => ({
  hips: move(SPINE.hips),
  waist: move(SPINE.waist),
  chest: move(SPINE.chest),
  neck: move(SPINE.neck),
});
