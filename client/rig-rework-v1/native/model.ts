import type { Direction } from '../../renderer/directions.ts';
import type { ArmKey, LegKey, Selection } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { LimbPose } from '../limb.ts';
import type { Box } from '../../pixels/layer.ts';
import type { ArmView } from './arm-view.ts';
import type { Piece } from './piece.ts';

/**
 * A dressed body that can be posed. While it is built, its pictures are whole frames (`NativeRig<Layer>`); afterwards
 * they are cropped (`NativeRig`).
 */

interface Limb<Art> extends LimbPose {
  /** Upper part, lower part, and hand or foot. */
  layers: readonly [Art, Art, Art];
  /** Bends smoothly, row by row, instead of in two stiff pieces. */
  continuous: boolean;
  /** The hand or foot is drawn below the limb. */
  generated: boolean;
}

export interface NativeArmModel<Art = Piece> extends Limb<Art> {
  /** Number of visible pixels. */
  count: number;
  /** Pictures of the hand when empty, and when it grips or strikes. */
  relaxedHand?: Art;
  holdingHand?: Art;
}

export interface Sole {
  left: number;
  right: number;
  y: number;
}

export interface NativeLegModel<Art = Piece> extends Limb<Art> {
  /** Patches that cover the gaps between stiff pieces at knee and ankle. */
  jointPatches: readonly [knee: Art, ankle: Art];
  sole: Sole;
}

export interface NativeRig<Art = Piece> {
  direction: Direction;
  /** The figure's height in the frame, for scaling it on screen. */
  sourceHeight: number;
  profile: boolean;
  /** Made of separately drawn parts with known joints. */
  generated: boolean;
  /** Has separate parts, which needn't be cut out of a picture. */
  explicit: boolean;
  separateLegs: boolean;
  /** Legs are named by their side of the picture, not by the character's own. */
  legLabelsScreen: boolean;
  /** Wears shoes that were fitted to its ankles. */
  feetNormalized: boolean;
  parts: Record<'body' | ArmKey | LegKey, Art>;
  /** The trunk as it is visible when the arms have moved away. */
  socketBody: Art;
  armView: ArmView;
  armModels: Record<ArmKey, NativeArmModel<Art>>;
  legModels: Record<LegKey, NativeLegModel<Art>> & { far?: NativeLegModel<Art> };
  pivots: Record<ArmKey, Vec2>;
  /** Free arms bend at the elbow while walking, instead of swinging as one piece. */
  walkReference: boolean;

  /** The part of the bag behind the body, and the bag or its straps in front of it. */
  bagRear?: Art;
  bagOverlay?: Art;
  attachments?: Art;
  expansionBag?: boolean;
  expansionBagFront?: Art;
  expansionShield?: { image: Art; bounds: Box };
  generatedWeapon?: GeneratedWeapon<Art>;

  /** Which art, drawn for this body, is worn. */
  pantsSelection?: Selection;
  torsoSelection?: Selection;
  headgearSelection?: Selection;
  footwearSelection?: Selection;
  generatedBagSelection?: Selection & { view: Direction };
  hairSelection?: { id: string; colour: string };
  upperBodyArt?: string;
}

export interface GeneratedWeapon<Art = Piece> {
  id: string;
  /** Melee weapons point up, ranged weapons to the right. The grip is at the pivot. */
  image: Art;
  pivot: Vec2;
  tip: Vec2;
  family: string;
  twoHand: boolean;
  /** The direction from which it was drawn. */
  view: string;
  newArt: true;
  /** Whether it comes from the outer districts. */
  expansion: boolean;
  /** The picture of a gun or bow that is aimed at the viewer. */
  endOn?: { image: Art; tip: Vec2 };
  /** Where the second hand holds. */
  supportPoint?: Vec2;
  /** The fraction of an attack at which the blow lands. */
  contact: number;
}
