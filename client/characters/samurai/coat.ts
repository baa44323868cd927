import { alphaOf, blank, copyOf, lay, type Layer, repaint } from '../../pixels/layer.ts';
import { columnsOf, coverOf, empty, groupsOf, isNoLine, without } from '../sakura/samurai-pixels.ts';
import { nearestRow } from '../wearables/pixels.ts';
import { CHIN_ROW, type Dot, type FrameAnatomy } from './frame-anatomy.ts';
import { GRAIN, type HangingArm, hangingArms, HANDS, poseOnArms } from './sleeves.ts';

/** Fits an ordinary coat to a samurai: chest and hood are moved unchanged, each sleeve follows its arm. */

/** How far a sleeve and its outline reach beyond the arm, in pixels. */
const LOOSE = 2 * GRAIN;
/** Groups smaller than `size`, that far beside the trunk and below the shoulders, are remains to clear. */
const SCRAP = { size: 96, aside: 14, down: 8 };

/** An item as worn by an ordinary person who stands. */
export interface StandingItem {
  input: Layer;
  /** The body that it was drawn for. */
  person: Layer;
}

/** `body` is the samurai's bare body as painted; dx and dy lead there from the ordinary person. */
export function coat({ input, person }: StandingItem, body: Layer, anatomy: FrameAnatomy, [dx, dy]: Dot): Layer {
  const arms = hangingArms(person);
  const covered = underArms(person, arms);
  const trunk = repaint(copyOf(input), (color, x, y) => (covered[y * input.width + x] ? 0 : color));
  const worn = lay(blank(), trunk, dx, dy);
  /** The item's pixel where a sleeve hung in front of the coat, 0 right beside it, and undefined elsewhere. */
  const hidden = (x: number, y: number): number | undefined => {
    const i = (y - dy) * input.width + x - dx;
    return covered[i] ? (covered[i] === SLEEVE ? input.pixels[i]! : 0) : undefined;
  };
  coverTrunk(worn, body, anatomy, hidden);
  closeOverHands(worn, (x, y) => hidden(x, y) !== undefined);
  without(worn, anatomy.arms);
  clearScraps(poseOnArms(worn, input, arms, body, anatomy, 'wrists'), anatomy);
  return worn;
}

const SLEEVE = 1;
const BESIDE = 2;

/** Marks the pixels of hanging sleeves, and those of their outlines, on the outer side up to the picture's edge. */
function underArms(person: Layer, arms: readonly HangingArm[]): Uint8Array {
  const { width } = person;
  const covered = new Uint8Array(person.pixels.length);
  for (const { rows, wrist, end } of arms) {
    for (const [y, columns] of rows) {
      const [left, right] = [columns[0]! - LOOSE, columns.at(-1)! + LOOSE];
      const painted = columnsOf(person, y);
      const [isFirst, isLast] = [left <= painted[0]!, right >= painted.at(-1)!].map((is) => is && y < wrist);
      covered.fill(BESIDE, y * width + (isFirst ? 0 : left), y * width + (isLast ? width : right + 1));
      for (const x of columns) if (y < wrist) covered[y * width + x] = SLEEVE;
    }
    for (let y = end + 1; y <= end + LOOSE; y++) covered.copyWithin(y * width, end * width, (end + 1) * width);
  }
  return covered;
}

/** Fills gaps in the coat where arms hung in front of it, with cloth from the same row, as far as the trunk reaches. */
function coverTrunk(
  worn: Layer,
  body: Layer,
  { waist, arms }: FrameAnatomy,
  hidden: (x: number, y: number) => number | undefined,
): void {
  const { width, pixels } = worn;
  const onArms = coverOf(arms);
  for (let y = CHIN_ROW; y < HANDS.to; y++) {
    const row = pixels.slice(y * width, (y + 1) * width);
    const cloth = Array.from(row, (color, x) => (isNoLine(color) ? color : hidden(x, y)));
    const lenders = cloth.flatMap((color, x) => (color ? [x] : []));
    if (!lenders.length) continue;
    const [first, last] = [row.findIndex(isNoLine), row.findLastIndex(isNoLine)];
    row.forEach((color, x) => {
      const i = y * width + x;
      const onTrunk = y < waist && alphaOf(body.pixels[i]!) > 0 && !onArms[i];
      const isLine = !isNoLine(body.pixels[i]!);
      const isOpen = x > first && x < last ? hidden(x, y) !== undefined || (onTrunk && isLine) : onTrunk && !isLine;
      if (!color && isOpen) pixels[i] = cloth[nearestRow(lenders, x)]!;
    });
  }
}

/** Closes the hole that a hand has left in the hem of a long coat, with cloth from below. */
function closeOverHands({ width, pixels }: Layer, wasHidden: (x: number, y: number) => boolean): void {
  for (let x = 0; x < width; x++) {
    let last = 0;
    for (let y = HANDS.to + LOOSE; y >= HANDS.from; y--) {
      const i = y * width + x;
      if (pixels[i]) last = pixels[i]!;
      else if (last && wasHidden(x, y)) pixels[i] = last;
      else last = 0;
    }
  }
}

function clearScraps(worn: Layer, { torsoCenter, shoulder }: FrameAnatomy): void {
  const isBeside = (i: number): boolean =>
    Math.abs((i % worn.width) - torsoCenter) > SCRAP.aside && i >= (shoulder + SCRAP.down) * worn.width;
  for (const group of groupsOf(worn, { corners: false }))
    if (group.length < SCRAP.size && group.every(isBeside)) empty(worn, group);
}
