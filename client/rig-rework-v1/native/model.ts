import type { Direction } from '../../renderer/directions.ts';
import type { ArmKey, LegKey, Selection } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { LimbPose } from '../limb.ts';
import type { Box } from '../../pixels/layer.ts';
import type { ArmView } from './arm-view.ts';
import type { Piece } from './piece.ts';

/**
 * A dressed body that can be posed. It is built of whole frames (`NativeRig<Layer>`) and kept as what they show
 * (`NativeRig`).
 */

interface Limb<Art> extends LimbPose {
  /** Upper part, lower part, and hand or foot. */
  layers: readonly [Art, Art, Art];
  /** Bends like a hose, instead of in two stiff pieces. */
  continuous: boolean;
  /** The hand or foot lies under the limb. */
  generated: boolean;
}

export interface NativeArmModel<Art = Piece> extends Limb<Art> {
  /** How many pixels the arm shows. */
  count: number;
  /** While the hand carries nothing, and while it grips or strikes. */
  relaxedHand?: Art;
  holdingHand?: Art;
}

export interface Sole {
  left: number;
  right: number;
  y: number;
}

export interface NativeLegModel<Art = Piece> extends Limb<Art> {
  /** What covers the gap where stiff pieces turn at knee and ankle. */
  jointPatches: readonly [knee: Art, ankle: Art];
  sole: Sole;
}

export interface NativeRig<Art = Piece> {
  direction: Direction;
  /** The figure's height in the frame, from which its size on screen is reckoned. */
  sourceHeight: number;
  profile: boolean;
  /** Made of parts that were drawn for it, with their joints. */
  generated: boolean;
  /** Comes with parts of its own, which need not be cut out of a picture. */
  explicit: boolean;
  separateLegs: boolean;
  /** Legs are named by the side of the picture. */
  legLabelsScreen: boolean;
  /** Stands in footwear that was fitted under its ankles. */
  feetNormalized: boolean;
  parts: Record<'body' | ArmKey | LegKey, Art>;
  /** The trunk as it is seen once the arms have left their places. */
  socketBody: Art;
  armView: ArmView;
  armModels: Record<ArmKey, NativeArmModel<Art>>;
  legModels: Record<LegKey, NativeLegModel<Art>> & { far?: NativeLegModel<Art> };
  pivots: Record<ArmKey, Vec2>;
  /** Free arms swing from shoulder and elbow instead of as one piece, as those of the sprites do. */
  walkReference: boolean;

  /** The bag behind the body, and the bag or its straps before it. */
  bagRear?: Art;
  bagOverlay?: Art;
  attachments?: Art;
  expansionBag?: boolean;
  expansionBagFront?: Art;
  expansionShield?: { image: Art; bounds: Box };
  generatedWeapon?: GeneratedWeapon<Art>;

  /** What is worn of the art that was drawn for this body. */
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
  /** Melee weapons point up, whatever shoots points to the right; the grip lies on the pivot. */
  image: Art;
  pivot: Vec2;
  tip: Vec2;
  family: string;
  twoHand: boolean;
  /** The side from which it was drawn. */
  view: string;
  newArt: true;
  /** Found in the outer districts. */
  expansion: boolean;
  /** What is seen of a gun or a bow that is aimed at the viewer. */
  endOn?: { image: Art; tip: Vec2 };
  /** Where the second hand holds. */
  supportPoint?: Vec2;
  /** The fraction of an attack at which the blow lands. */
  contact: number;
}
