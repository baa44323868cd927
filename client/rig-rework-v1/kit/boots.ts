// Only for the rig editor, and while the generated body is switched off.
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS, isEastward, isWestward, rigProjection, SIDES } from '../../renderer/facing.ts';
import {
  alphaOf,
  blank,
  type Box,
  bounds,
  FRAME,
  largestGroup,
  type Layer,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { legAxis, type RigPartKit } from './part-kit.ts';

/** Places shoes under the legs. They are searched for in the dressed figure, as their position varies. */

const TOP = 173;
const SOLE = 181;
const FEMALE = 1.06;

export interface Footwear {
  female?: boolean;
  /** The picture shows only shoes, which reach above the ankle. */
  shoeOnly?: boolean;
  barefoot?: boolean;
}

function widthOf(direction: Direction, { female, barefoot }: Footwear): number {
  const { profile, rear } = FACINGS[direction];
  const width = (profile ? 20 : rear ? 15 : 18) - (barefoot ? (rear ? 3 : 4) : 0);
  return female ? Math.round(width * FEMALE) : width;
}

/** The mean column of visible pixels in some rows of a box, counted from its left edge. */
function meanColumn(
  { pixels }: Layer,
  [left, top, width]: Box,
  from: number,
  to: number,
  alpha: number,
): number | undefined {
  let [sum, count] = [0, 0];
  for (let y = top + from; y < top + to; y++)
    for (let x = 0; x < width; x++)
      if (alphaOf(pixels[y * FRAME + left + x]!) > alpha) {
        sum += x + 0.5;
        count++;
      }
  return count ? sum / count : undefined;
}

/** The ankle's column in profile, from the leg that is nearest to `centre` in each row. */
export function profileAnkleX({ pixels }: Layer, centre: number): number | undefined {
  const [from, to] = [Math.max(0, Math.floor(centre - 30)), Math.min(FRAME - 1, Math.ceil(centre + 30))];
  const markers: number[] = [];
  for (let y = 162; y <= 169; y++) {
    const middles: number[] = [];
    let start = -1;
    for (let x = from; x <= to; x++) {
      const painted = alphaOf(pixels[y * FRAME + x]!) > 128;
      if (painted && start < 0) start = x;
      const end = !painted ? x - 1 : x === FRAME - 1 ? x : undefined;
      if (start < 0 || end === undefined) continue;
      if (end - start >= 2) middles.push((start + end) / 2);
      start = -1;
    }
    const [nearest] = middles.toSorted((a, b) => Math.abs(a - centre) - Math.abs(b - centre));
    if (nearest !== undefined) markers.push(nearest);
  }
  return markers.length ? markers.reduce((sum, x) => sum + x, 0) / markers.length : undefined;
}

/** The largest group of pixels in the first box that contains a wide enough one. */
function findShoe(source: Layer, boxes: readonly Box[]): { shoe: Layer; box: Box } | undefined {
  for (const [i, search] of boxes.entries()) {
    const shoe = largestGroup(source, search);
    const box = bounds(shoe);
    if (box && (box[2] >= 10 || i === boxes.length - 1)) return { shoe, box };
  }
  return undefined;
}

export function registerBoots(
  kit: RigPartKit,
  source: Layer,
  direction: Direction,
  centre: number,
  footwear: Footwear = {},
): void {
  const { profile } = FACINGS[direction];
  const [top, height] = footwear.shoeOnly ? [158, 30] : [170, 18];
  const window: Box = [Math.round(centre - 30), top, 60, height];
  const marker = profile ? profileAnkleX(source, centre) : undefined;
  const width = widthOf(direction, footwear);
  const tall = footwear.barefoot ? 10 : footwear.female ? 15 : 14;

  for (const side of SIDES) {
    const own: Box = [Math.round(side === 'l' ? centre - 34 : centre), top, 34, height];
    const found = findShoe(source, profile ? [window] : [own, window]);
    if (!found) continue;
    let { shoe, box } = found;
    if (profile) {
      /** Cut off trousers that reach over the shoe, as they belong to the leg. */
      const end = box[1] + box[3];
      shoe = rowsOf(shoe, Math.max(box[1], end - 11), end);
      box = bounds(shoe)!;
    }
    kit[`${side}p`] = registered(shoe, box, direction, legAxis(side), width, tall, marker);
  }
}

/** Places a shoe under its leg, with the shaft on the leg's axis and the toe in the direction of view. */
function registered(
  shoe: Layer,
  box: Box,
  direction: Direction,
  axis: number,
  width: number,
  height: number,
  marker: number | undefined,
): Layer {
  const [left, , wide, tall] = box;
  const shaft = meanColumn(shoe, box, 0, Math.min(4, tall), 200);
  const ankle = marker === undefined ? shaft : marker - left;
  const [east, west] = [isEastward(direction), isWestward(direction)];
  let edge = axis - (ankle === undefined ? (east ? 6 : west ? width - 6 : width / 2) : (ankle / wide) * width);

  const toe = meanColumn(shoe, box, Math.max(0, tall - 5), tall, 100);
  const heel = marker === undefined ? meanColumn(shoe, box, 0, Math.min(4, tall), 100) : marker - left;
  const ahead = toe === undefined || heel === undefined ? 0 : toe - heel;
  const flip = (east && ahead < -0.5) || (west && ahead > 0.5);
  if (flip) edge = 2 * axis - edge - width;

  const foot = stretch(blank(), shoe, box, [edge, TOP, width, height], { flip });
  const sole = FACINGS[direction].diagonal ? slanted(foot, direction, axis) : foot;
  sole.rigAnkleX = axis;
  return sole;
}

/** Seen diagonally, the sole follows the slant of the ground. */
function slanted(foot: Layer, direction: Direction, axis: number): Layer {
  const { co, si } = rigProjection(direction);
  const slope = (0.35 * co) / si;
  const sole = rowsOf(foot, SOLE - 1, FRAME);
  const slanting = rowsOf(foot, 0, SOLE);
  for (let x = 0; x < FRAME; x++)
    stretch(
      slanting,
      sole,
      [x, SOLE - 1, 1, FRAME - SOLE + 1],
      [x, SOLE - 1 + slope * (x - axis), 1, FRAME - SOLE + 1],
    );
  return slanting;
}
