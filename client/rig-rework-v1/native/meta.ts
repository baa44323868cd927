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

/** Where the page's own posing puts everything, before it is turned to a side. */
export interface PosedMeta {
  seated: boolean;
  /** How far somebody sits, and the force of their blow. */
  q: number;
  u: number;
  /** What the weapon does, in words, and where it is held. */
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

/** What somebody who was drawn shows of themselves. Points are those of the 192 × 192 frame, feet at (96, 184). */
export interface RigPaintMeta extends Partial<PosedMeta> {
  pose?: RigPoseState['pose'];
  groundContacts: GroundContact[];
  sourceHeight: number;

  /** Arms and feet as they are seen from the side to which they were turned. */
  projectedArms?: readonly (LimbPose & { side: Side })[];
  projectedFeet?: readonly Vec2[];
  depth?: 'far-hands-behind-back' | 'near-arm-front';
  sourceDirection?: Direction;
  authoredFacingParts?: boolean;
  bag?: { anchor: Vec2; opaque: number; strapPixels: number };

  /** When in an attack the gun in hand fires. */
  shotMs?: number;

  /** The weapon's grip and tip in its own picture, how it is turned, and how the view maps what lies between them. */
  weaponGrip?: Vec2;
  weaponTipSource?: Vec2;
  propAngle?: number;
  propProjection?: Projection;
  /** What is seen of a bent weapon, in the drawn picture's own pixels from the ground point: its glow follows them. */
  weaponAuraImage?: Piece;
  /** The head that glows of a weapon posed part by part, in the picture of the weapon, and the grip there. */
  weaponAuraSource?: Vec2;
  weaponAuraGrip?: Vec2;
  /** The hands strike; or the art of what they hold. */
  nativeUnarmedAttack?: boolean;
  nativeGeneratedWeapon?: { id: string; newArt: true; view: string };
  nativeWeaponRanged?: boolean;
  nativeWeaponContact?: number;
  nativeWeaponImage?: Piece;
  nativeWeaponGrip?: Vec2;
  nativeWeaponGripSide?: Side;
  nativeWeaponSupportTarget?: Vec2;
  nativeWeaponSupportSide?: Side;

  /** The end of a fishing rod. */
  heldTip?: Vec2;

  /** Drawn by the limbs' own painter, and sitting. */
  nativeRegistration?: boolean;
  nativeSeatedRig?: boolean;
  /** How high somebody sits, of their standing height. */
  nativeSeatedRatio?: number;

  nativeBodyShift?: { x: number; y: number };
  nativeTorsoBones?: Record<'hips' | 'waist' | 'chest' | 'neck', Vec2>;
  nativeArmPoses?: (LimbPose & { side: string })[];
  nativeLegPoses?: (LimbPose & { side: Side })[];
  nativeArmBindings?: (LimbPose & { count: number })[];
  nativeBindPose?: { legs: (LimbPose & { sole: Sole })[] };
  armDepth?: ArmView;
  /** The picture is the one that the body was cut from. */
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

/** The art that somebody wears, as a record of what was drawn. */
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
