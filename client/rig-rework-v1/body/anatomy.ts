import type { Vec2 } from '../../pixels/curve.ts';
import type { LimbPose } from '../limb.ts';
import { tidily } from '../../pixels/frames.ts';
import type { Layer } from '../../pixels/layer.ts';

export type Gender = 'male' | 'female';
export const GENDERS: readonly Gender[] = ['male', 'female'];
export const genderOf = (skinId: string): Gender => (skinId === 'female-01' ? 'female' : 'male');

/** Arms by the side of the picture on which they hang. */
export type ArmKey = 'la' | 'ra';
/** Legs by the side on which they stand when the body faces the viewer. */
export type LegKey = 'll' | 'rl';
export const ARMS: readonly ArmKey[] = ['la', 'ra'];

export const ofArms = <T>(make: (key: ArmKey) => T): Record<ArmKey, T> => ({
  la: tidily(() => make('la')),
  ra: tidily(() => make('ra')),
});
export const ofLegs = <T>(make: (key: LegKey) => T): Record<LegKey, T> => ({
  ll: tidily(() => make('ll')),
  rl: tidily(() => make('rl')),
});

/** Upper arm, forearm and hand, or thigh, calf and foot. */
export type Segments = readonly [upper: Layer, lower: Layer, end: Layer];

/** A worn item whose art was drawn for this body. */
export interface Selection {
  id: string;
  newArt: true;
}

/** A bare body seen from one side, standing at rest, with every limb cut where it bends. */
export interface GeneratedAnatomy {
  generated: true;
  /** Trunk, hips and head. */
  body: Layer;
  arms: Record<ArmKey, Layer>;
  armParts: Record<ArmKey, Segments>;
  relaxedHands: Record<ArmKey, Layer>;
  wristAnchors: Record<ArmKey, Vec2>;
  armBindings: Record<ArmKey, LimbPose>;
  legParts: Record<LegKey, Layer>;
  legSegments: Record<LegKey, Segments>;
  legBindings: Record<LegKey, LimbPose>;
  hairSelection?: { id: string; colour: string };
  /** Seen half from behind, trunk and head are one piece. */
  upperBodyArt: 'rear-connected-v6' | 'separate-v2';
}

/** A body and what it wears. Putting something on returns a new record, which shares everything unchanged. */
export interface RegisteredBody extends GeneratedAnatomy {
  pantsSelection?: Selection;
  torsoSelection?: Selection;
  headgearSelection?: Selection;
  footwearSelection?: Selection;
}
