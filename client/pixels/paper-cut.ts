import { alphaOf, blueOf, greenOf, type Layer, redOf } from './layer.ts';
import { eachPart, sumOf } from './tones.ts';

/** Reduces a picture to a few flat colours with crisp edges, without details. */

const SHEETS = 4;
/** Minimum difference between two colours. */
const APART = 70;
/** Darker pixels, such as lines, don't get a colour of their own. */
const DARK = 120;
/** Rounds of smoothing, which remove small details. */
const ROUNDS = 2;

/** Modifies the picture, and returns its colours, the most frequent first. */
export function cutFromPaper({ width, height, pixels }: Layer, light = 1): number[] {
  const counts = new Map<number, number>();
  for (const color of pixels) if (alphaOf(color) > 127) counts.set(color, (counts.get(color) ?? 0) + 1);
  const sheets = mainColours(counts);
  const nearest = new Map([...counts.keys()].map((color) => [color, nearestOf(sheets, color) + 1]));

  let kinds = new Uint8Array(pixels.length);
  for (let i = 0; i < kinds.length; i++) kinds[i] = nearest.get(pixels[i]!) ?? 0;
  for (let i = 0; i < ROUNDS; i++) kinds = smoothed(kinds, width, height);
  const papers = sheets.map((sheet) => eachPart(sheet, (part) => Math.min(255, part * light), 255));
  for (let i = 0; i < kinds.length; i++) pixels[i] = papers[kinds[i]! - 1] ?? 0;
  return papers;
}

const apart = (a: number, b: number): number =>
  Math.abs(redOf(a) - redOf(b)) + Math.abs(greenOf(a) - greenOf(b)) + Math.abs(blueOf(a) - blueOf(b));

function mainColours(counts: ReadonlyMap<number, number>): number[] {
  const sheets: number[] = [];
  for (const [color] of [...counts].sort(([, a], [, b]) => b - a))
    if (sheets.length < SHEETS && sumOf(color) > DARK && sheets.every((sheet) => apart(sheet, color) > APART))
      sheets.push(color);
  return sheets.length ? sheets : [...counts.keys()].slice(0, 1);
}

const nearestOf = (sheets: readonly number[], color: number): number =>
  sheets.reduce((best, sheet, i) => (apart(sheet, color) < apart(sheets[best]!, color) ? i : best), 0);

/** Gives each pixel the most frequent kind among its neighbours. */
function smoothed(kinds: Uint8Array, width: number, height: number): Uint8Array<ArrayBuffer> {
  const out = new Uint8Array(kinds);
  const votes = new Uint8Array(SHEETS + 1);
  for (let y = 1; y < height - 1; y++)
    for (let x = 1; x < width - 1; x++) {
      const at = y * width + x;
      const own = kinds[at]!;
      const isInside =
        own === kinds[at - 1] && own === kinds[at + 1] && own === kinds[at - width] && own === kinds[at + width];
      if (!own || isInside) continue;
      votes.fill(0);
      for (let row = at - width; row <= at + width; row += width)
        for (let i = row - 1; i <= row + 1; i++) votes[kinds[i]!]!++;
      let most = own;
      for (let kind = 1; kind <= SHEETS; kind++) if (votes[kind]! > votes[most]!) most = kind;
      out[at] = most;
    }
  return out;
}
