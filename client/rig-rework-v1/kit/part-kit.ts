import type { Direction } from '../../renderer/directions.ts';
import { blank, type Box, type Layer } from '../../pixels/layer.ts';
import { peel } from '../../pixels/outline.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { ExpansionPiece, ExpansionWeaponArt } from '../equipment-art.ts';
import type { ExpansionShield } from '../equipment/expansion-drawing.ts';
import type { Side } from '../../renderer/facing.ts';

/**
 * A dressed figure, cut into the parts that move. "l" and "r" are the left and right of the picture when it faces the
 * viewer. Each part is a whole frame that contains only its own pixels.
 */

export const PART_NAMES = [
  'head',
  'torso',
  'pelvis',
  'lu',
  'lf',
  'lh',
  'ru',
  'rf',
  'rh',
  'lt',
  'ls',
  'lp',
  'rt',
  'rs',
  'rp',
] as const;

/** The second letter means upper arm, forearm, hand, thigh, shin or foot (`p`). */
export type PartName = (typeof PART_NAMES)[number];

export interface RigPartKit extends Record<PartName, Layer> {
  /** Everything worn on the head. */
  nativeHeadMask: Layer;
  /** Items around the belt, neck and wrists. */
  directionalAttachments: Layer;
  /** Small items that hang freely. */
  trinkets?: Layer;
  bareFeet?: boolean;
  bareHands?: boolean;

  /** Shin and foot in one piece, for legs that don't bend at the ankle. */
  llower?: Layer;
  rlower?: Layer;
  rigidLowerLegs?: boolean;
  /** The trunk is shorter and the legs begin higher, for armour that reaches far down. */
  balancedProportions?: boolean;
  straightAnkles?: boolean;

  /** The figure as it is dressed in this direction. */
  nativeReference?: Layer;
  nativeBag?: Layer;
  sourceDirection?: Direction;
  headShift?: number;
  authoredFacingParts?: boolean;
  directionalBag?: Layer;

  /** 1 where the face is, which helmets must not cover. */
  expansionFaceCoverage?: Uint8Array;
  /** Pieces of the outer districts' equipment, at their place on the body. */
  expansionLayers?: Readonly<Record<string, Layer>>;
  expansionShield?: ExpansionShield;
  expansionBagStraps?: Layer;
  expansionWeaponMetadata?: ExpansionWeaponArt;
  expansionRanged?: boolean;
  expansionJointCovers?: boolean;
}

/** Where the joints of the standing figure lie. */
export const REST: Readonly<
  Record<Side, Record<'shoulder' | 'elbow' | 'wrist' | 'hand' | 'hip' | 'knee' | 'ankle', Vec2>>
> = {
  l: {
    shoulder: [77, 55],
    elbow: [74, 82],
    wrist: [75, 110],
    hand: [75, 111],
    hip: [87, 137],
    knee: [87, 156],
    ankle: [87, 175],
  },
  r: {
    shoulder: [115, 55],
    elbow: [119, 82],
    wrist: [117, 110],
    hand: [117, 111],
    hip: [106, 137],
    knee: [106, 156],
    ankle: [106, 175],
  },
};

/** The column on which a leg stands. */
export const legAxis = (side: Side): number => REST[side].ankle[0];

/** First and last row, and first and last column of each part. */
const REGIONS: readonly (readonly [PartName, rows: readonly [number, number], columns: readonly [number, number]])[] = [
  ['head', [0, 48], [0, 191]],
  ['lu', [49, 81], [0, 80]],
  ['lf', [82, 105], [0, 80]],
  ['lh', [106, 125], [0, 80]],
  ['ru', [49, 81], [112, 191]],
  ['rf', [82, 105], [112, 191]],
  ['rh', [106, 125], [112, 191]],
  ['torso', [49, 98], [81, 111]],
  ['pelvis', [99, 125], [81, 111]],
  ['pelvis', [126, 136], [0, 191]],
  ['lt', [137, 155], [0, 97]],
  ['ls', [156, 173], [0, 97]],
  ['lp', [174, 191], [0, 97]],
  ['rt', [137, 155], [98, 191]],
  ['rs', [156, 173], [98, 191]],
  ['rp', [174, 191], [98, 191]],
];

/** Cuts a standing figure that faces the viewer into its parts, without the lines between them. */
export function split(figure: Layer): Record<PartName, Layer> {
  const parts = Object.fromEntries(PART_NAMES.map((name) => [name, blank()])) as Record<PartName, Layer>;
  for (const [name, [top, bottom], [left, right]] of REGIONS)
    for (let y = top; y <= bottom; y++) {
      const row = y * figure.width;
      parts[name].pixels.set(figure.pixels.subarray(row + left, row + right + 1), row + left);
    }
  for (const name of PART_NAMES) peel(parts[name]);
  return parts;
}

/** Converts the edges of a piece, which catalogues contain, to a box. */
export const boxOf = ([left, top, right, bottom]: ExpansionPiece['bounds']): Box => [
  left,
  top,
  right - left,
  bottom - top,
];
