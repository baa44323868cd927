/*
 * Dresses a body in garments taken from the kit parts of another figure, and returns a new
 * registered body. Hips and belt are fitted into the trunk, while each sleeve and trouser leg is
 * assembled from its pieces, measured at its joints and passed through `warp`, which redraws it
 * along this body's joints. The result is laid over a copy of the bare limb and cut into
 * overlapping segments, from which whole arms and legs are stacked again. Without trousers the leg
 * segments of the base are kept.
 */
import { clamp, mix, type Vec2 } from '../../pixels/curve.ts';
import type { PartName, RigPartKit } from '../kit/part-kit.ts';
import {
  blank,
  type Box,
  clearBox,
  copyOf,
  FRAME,
  lay,
  type Layer,
  repaint,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { fitInto, isSolid, meanColumn, middleOf, redrawRows, solidBox, stacked } from '../../pixels/rows.ts';
import { isWearerSkin } from '../../pixels/tones.ts';
import {
  type ArmKey,
  type GeneratedAnatomy,
  type LegKey,
  ofArms,
  ofLegs,
  type RegisteredBody,
  type Segments,
} from './anatomy.ts';
import { legSegmentsOf } from './legs.ts';
import type { Choices } from '../equipment-art.ts';

/**
 * Transfers the clothes of the cut figure to this body. Sleeves and trouser legs are moved row by row, from the joints
 * of that figure to those of this body, which keeps its own collar and chest.
 */

type GarmentKit = Pick<RigPartKit, PartName>;

/**
 * The copy is needed because `repaint` changes the layer it is given, and kit parts are used
 * again.
 */
export const withoutSkin = (layer: Layer): Layer =>
  repaint(copyOf(layer), (color) => (isWearerSkin(color) ? 0 : color));

/** An arm without the pixels of undershirt and trousers that were cut out with it. */
const alone = (arm: Layer, inTrousers: Layer | undefined): Layer =>
  repaint(copyOf(arm), (color, x, y) =>
    color === inTrousers?.pixels[y * FRAME + x] && !isWearerSkin(color) ? 0 : color,
  );

const axisAt = (layer: Layer, y: number): number | undefined => meanColumn(layer, y - 1, y + 2);

type Line = readonly Vec2[];

/**
 * Index of the segment that contains a row; the points must run from top to bottom. Rows outside
 * the line use its first or last segment: with joints at 55, 83, 111 and 127, row 83 gives 0, row
 * 84 gives 1 and row 130 gives 2.
 */
const segmentAt = (line: Line, y: number): number => {
  const found = line.findIndex((_, i) => i + 1 < line.length && y <= line[i + 1]![1]);
  return found < 0 ? line.length - 2 : found;
};

function columnAt(line: Line, y: number): number {
  const i = segmentAt(line, y);
  const [[x0, y0], [x1, y1]] = [line[i]!, line[i + 1]!];
  return mix(x0, x1, (y - y0) / Math.max(1, y1 - y0));
}

/** Moves the rows of a limb from one line of joints onto another. */
export function warp(source: Layer, from: Line, to: Line, width = 1): Layer {
  // Goes through the rows of the target and looks up the source row at the same share of the same
  // segment, so both lines need equally many points. For trousers, row 133 lies halfway between
  // 118 and 148 and takes row 138, halfway between 118 and 158.
  return redrawRows(source, Math.floor(to[0]![1]), Math.ceil(to.at(-1)![1]), (y) => {
    const i = segmentAt(to, y);
    const share = (y - to[i]![1]) / Math.max(1, to[i + 1]![1] - to[i]![1]);
    const row = Math.round(mix(from[i]![1], from[i + 1]![1], share));
    // Scaling also moves the axis, which the shift makes up for. An axis at 90, widened by 1.1,
    // lands on 99 and needs a shift of -4 to reach 95.
    return [Math.round(columnAt(to, y) - columnAt(from, row) * width), width, row];
  });
}

/** `inTrousers` is the figure from which the arms were cut, wearing only trousers. */
export function generatedOutfit(
  base: GeneratedAnatomy,
  kit: GarmentKit,
  choices: Choices,
  inTrousers?: Layer,
): RegisteredBody {
  const body = copyOf(base.body);
  if (choices.pants)
    fitInto(body, clearBox(withoutSkin(kit.pelvis), [0, 124, FRAME, FRAME]), solidBox(base.body, 100, 124));
  // Measured on `base.body`, as the trousers may already have changed `body`.
  if (choices.belt) fitInto(body, withoutSkin(rowsOf(kit.pelvis, 99, 113)), solidBox(base.body, 99, 111));

  const armParts = ofArms((key) => sleeved(base, kit, choices, key, inTrousers));
  const legSegments = choices.pants ? ofLegs((key) => trousered(base, kit, key)) : base.legSegments;
  return {
    ...base,
    body,
    armParts,
    arms: ofArms((key) => stacked(...armParts[key])),
    legSegments,
    legParts: ofLegs((key) => stacked(...legSegments[key])),
    relaxedHands: choices.hands ? ofArms((key) => armParts[key][2]) : base.relaxedHands,
  };
}

/** Width of a sleeve, compared with the arm in it. */
const SLEEVE = 1.1;

function sleeved(
  base: GeneratedAnatomy,
  kit: GarmentKit,
  choices: Choices,
  key: ArmKey,
  inTrousers: Layer | undefined,
): Segments {
  const side = key === 'la' ? 'l' : 'r';
  const { E, H } = base.armBindings[key];
  const end = H[1] + 16;
  const arm = copyOf(base.arms[key]);
  if (choices.armor || choices.arms || choices.hands) {
    const [upper, fore, hand] = [
      alone(kit[`${side}u`], inTrousers),
      alone(kit[`${side}f`], inTrousers),
      alone(kit[`${side}h`], inTrousers),
    ];
    const sleeve = blank();
    if (choices.armor) lay(sleeve, withoutSkin(upper));
    if (choices.arms || choices.armor) lay(sleeve, withoutSkin(fore));
    if (choices.hands) lay(sleeve, hand);
    // Joints are measured on the whole arm, even if only some of its pieces are worn, so the
    // choice of pieces doesn't shift the sleeve. A joint without pixels takes the column of the
    // one above.
    const whole = stacked(upper, fore, hand);
    const box = solidBox(whole);
    const shoulder = axisAt(whole, 55) ?? (box ? middleOf(box) : 96);
    const elbow = axisAt(whole, 83) ?? shoulder;
    const wrist = axisAt(whole, 111) ?? elbow;
    /** Gloves reach equally far down on the hands of both bodies. */
    const tips = solidBox(hand);
    const fingertips = tips ? Math.min(127, tips[1] + tips[3]) : 127;
    const from: Line = [
      [shoulder, 55],
      [elbow, 83],
      [wrist, 111],
      [wrist, fingertips],
    ];
    const to: Line = [[axisAt(base.armParts[key][0], 59) ?? E[0], 58], E, H, [H[0], end]];
    lay(arm, warp(sleeve, from, to, SLEEVE));
    if (choices.hands) fillGlove(arm, warp(hand, from, to, SLEEVE), base.arms[key]);
  }
  // Neighbouring segments share six rows at the elbow and seven at the wrist.
  return [rowsOf(arm, 58, E[1] + 3), rowsOf(arm, E[1] - 3, H[1] + 3), rowsOf(arm, H[1] - 4, end)];
}

/** Gloves were cut for smaller hands than these. Replaces the skin that is left around them by their colours. */
function fillGlove(arm: Layer, glove: Layer, bare: Layer): void {
  // A glove without solid pixels gives a height of 0, which skips the loop.
  const [, top = 0, , height = 0] = solidBox(glove) ?? [];
  for (let y = top; height && y < FRAME; y++) {
    // Rows below the glove repeat its last one: if it covers rows 100 to 119, row 125 takes its
    // colours from row 119.
    const from = Math.min(y, top + height - 1) * FRAME;
    const row = glove.pixels.subarray(from, from + FRAME);
    const [left, right] = [row.findIndex(isSolid), row.findLastIndex(isSolid)];
    for (let x = 0; left >= 0 && x < FRAME; x++) {
      const i = y * FRAME + x;
      // A pixel that still equals the bare arm was not covered. It takes the glove's colour in its
      // column, or at the nearest edge, and gaps within the row take that of the left edge.
      if (bare.pixels[i] && arm.pixels[i] === bare.pixels[i]) arm.pixels[i] = row[clamp(x, left, right)] || row[left]!;
    }
  }
}

const TROUSER = 1.05;

function trousered(base: GeneratedAnatomy, kit: GarmentKit, key: LegKey): Segments {
  const side = key === 'll' ? 'l' : 'r';
  const [thigh, shin] = [kit[`${side}t`], kit[`${side}s`]];
  const box = solidBox(thigh);
  const root = box ? middleOf(box) : side === 'l' ? 87 : 106;
  // The top of the leg is drawn on the pelvis, so 20 columns of it around the thigh's middle are
  // copied beneath the thigh.
  const hips: Box = [Math.max(0, Math.round(root) - 10), 116, 20, 24];
  const leg = lay(lay(stretch(blank(), kit.pelvis, hips, hips), thigh), shin);
  const knee = axisAt(leg, 158) ?? root;
  const ankle = axisAt(leg, 174) ?? knee;

  const [ownThigh, ownCalf, foot] = base.legSegments[key];
  const ownRoot = axisAt(ownThigh, 118) ?? (side === 'l' ? 86 : 106);
  const ownKnee = axisAt(ownThigh, 148) ?? ownRoot;
  const ownAnkle = foot.rigAnkleX ?? axisAt(ownCalf, 174) ?? ownKnee;
  // The knee is at row 158 in the source but at 148 here, so the thigh shrinks from 40 rows to 30
  // and the shin grows from 16 to 26.
  const cloth = warp(
    withoutSkin(leg),
    [
      [root, 115],
      [root, 118],
      [knee, 158],
      [ankle, 174],
      [ankle, 186],
    ],
    [
      [ownRoot, 115],
      [ownRoot, 118],
      [ownKnee, 148],
      [ownAnkle, 174],
      [ownAnkle, 186],
    ],
    TROUSER,
  );
  return legSegmentsOf(lay(copyOf(base.legParts[key]), cloth), ownAnkle);
}
