import { alphaOf, blank, blueOf, colorOf, copyOf, greenOf, type Layer, redOf, repaint } from '../../pixels/layer.ts';
import type { SamuraiArt, SamuraiMoment } from './samurai-art.ts';
import { columnsOf, coverOf, groupsOf, isFinger, isPaper, isRedLace, largestOf } from './samurai-pixels.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';

/**
 * The samurai without armour, on whom the worn pieces are drawn. These bodies were painted frame by frame. Where one is
 * incomplete or has remains of armour, it is repaired from neighbouring frames and from the standing body.
 */

const WHOLE_BODY = 1800;
const NECK_ROW = 49;
const WAIST_ROW = 99;
const FEET_ROW = 160;

/** Frames in which the thighs cross wrongly, and the frame of the same movement that lends them its legs. */
const LEGS_OF: Readonly<Record<string, number>> = {
  'male-02/walk/north-east/5': 6,
  'male-02/walk/north-east/7': 6,
};

const REBUILT = ['sakuraArmor', 'sakuraPants', 'sakuraFeet', 'sakuraHands', 'sakuraArms', 'sakuraBelt', 'sakuraHead'];

/** A mask of the blade, which is never part of a body. */
type Blade = Uint8Array;

/** The body without the white background on which it was painted. */
const unmatted = (layer: Layer): Layer => repaint(copyOf(layer), (color) => (isPaper(color) ? 0 : color));

function bodyCount({ pixels }: Layer, blade: Blade): number {
  let count = 0;
  for (let i = 0; i < pixels.length; i++) if (alphaOf(pixels[i]!) && !blade[i]) count++;
  return count;
}

const bladeOf = ({ geometry }: SamuraiMoment): Blade => coverOf(geometry.cut);

export async function samuraiUnderbody(art: SamuraiArt, taken: Layer, moment: SamuraiMoment): Promise<Layer> {
  const { skin, direction, geometry, action } = moment;
  const blade = bladeOf(moment);
  const standing = art.at(skin, 'idle', direction, 0);
  if (!standing) throw new Error(`${skin} has no standing body towards ${direction}`);
  const [source, ownFile, standingFile] = await Promise.all([
    art.source(moment),
    art.bareBody(moment),
    art.bareBody(standing),
  ]);
  const standingBody = unmatted(standingFile);
  const rawCount = bodyCount(unmatted(ownFile), blade);
  let body = unmatted(taken);
  let count = bodyCount(body, blade);

  const hasLegs = await lendLegs(art, moment, body);
  if (!hasLegs && rawCount < WHOLE_BODY && action !== 'idle') {
    const neighbour = await wholeNeighbour(art, moment);
    if (neighbour) {
      body = within(source, neighbour.layer, blade);
      count = neighbour.count;
    }
  }
  if (count < WHOLE_BODY) await rebuild(art, moment, standing, body, standingBody, source, blade);
  registerHead(body, standingBody, centreOf(geometry.headBox) - centreOf(standing.geometry.headBox), blade);
  removeScraps(body, source, geometry.torsoCenter, blade);
  colourUnderclothes(body, blade);
  return body;
}

const centreOf = ([x, , width]: readonly number[]): number => x! + width! / 2;

async function lendLegs(
  art: SamuraiArt,
  { key, skin, action, direction }: SamuraiMoment,
  body: Layer,
): Promise<boolean> {
  const index = LEGS_OF[key];
  const lender = index === undefined ? undefined : art.at(skin, action, direction, index);
  if (!lender) return false;
  const from = WAIST_ROW * body.width;
  body.pixels.set((await art.bareBody(lender)).pixels.subarray(from), from);
  return true;
}

/** The nearest complete body of the same movement; of two equally near ones the later. */
async function wholeNeighbour(
  art: SamuraiArt,
  { skin, action, direction, index }: SamuraiMoment,
): Promise<{ layer: Layer; count: number } | undefined> {
  for (let away = 1; away <= 7; away++)
    for (const at of [index + away, index - away]) {
      const other = art.at(skin, action, direction, at);
      if (!other) continue;
      const layer = unmatted(await art.bareBody(other));
      const count = bodyCount(layer, bladeOf(other));
      if (count >= WHOLE_BODY) return { layer, count };
    }
  return undefined;
}

/** Another body, cut to the outline of this frame's samurai. */
function within(source: Layer, lender: Layer, blade: Blade): Layer {
  const body = blank();
  source.pixels.forEach((color, i) => {
    if (alphaOf(color) && !blade[i]) body.pixels[i] = lender.pixels[i]!;
  });
  return body;
}

/** Fills the areas of all armour pieces with the standing body, row by row. */
async function rebuild(
  art: SamuraiArt,
  moment: SamuraiMoment,
  standing: SamuraiMoment,
  body: Layer,
  lender: Layer,
  source: Layer,
  blade: Blade,
): Promise<void> {
  const { width, height } = body;
  for (const id of REBUILT) {
    const [from, to] = await Promise.all([art.piece(standing, id, 'atlasMask'), art.piece(moment, id, 'atlasMask')]);
    const rowsIn = (mask: Layer, under: Layer): number[][] =>
      Array.from({ length: height }, (_, y) => columnsOf(mask, y).filter((x) => alphaOf(under.pixels[y * width + x]!)));
    const [lenders, targets] = [rowsIn(from, lender), rowsIn(to, source)];
    const filled = (rows: number[][]): number[] => rows.flatMap(({ length }, y) => (length ? [y] : []));
    const [lent, wanted] = [filled(lenders), filled(targets)];
    if (!lent.length || !wanted.length) continue;
    const [first, last, top, bottom] = [lent[0]!, lent.at(-1)!, wanted[0]!, wanted.at(-1)!];
    for (const y of wanted) {
      const row = nearestRow(lent, first + ((y - top) / Math.max(1, bottom - top)) * (last - first));
      const columns = lenders[row]!;
      const places = targets[y]!.filter((x) => !blade[y * width + x]);
      places.forEach((x, n) => {
        const at = columns[nearest((n / Math.max(1, places.length - 1)) * (columns.length - 1))]!;
        body.pixels[y * width + x] = lender.pixels[row * width + at]!;
      });
    }
  }
  fillTrunk(body, lender, source, moment.geometry.torsoCenter, standing.geometry.torsoCenter, blade);
}

function fillTrunk(
  body: Layer,
  lender: Layer,
  source: Layer,
  centre: number,
  standingCentre: number,
  blade: Blade,
): void {
  const { width, pixels } = body;
  for (let y = NECK_ROW; y < 130; y++)
    for (let x = Math.max(0, Math.floor(centre - 12)); x < Math.min(width, centre + 12); x++) {
      const i = y * width + x;
      if (alphaOf(pixels[i]!) || !alphaOf(source.pixels[i]!) || blade[i]) continue;
      const from = nearest(x - centre + standingCentre);
      const found = nearPlace(13, (away) => {
        const at = from + away;
        return at >= 0 && at < width && alphaOf(lender.pixels[y * width + at]!) > 0;
      });
      if (found !== undefined) pixels[i] = lender.pixels[y * width + from + found]!;
    }
}

/** The nearest offset that passes the test, tried to the left first. */
function nearPlace(most: number, suits: (away: number) => boolean, least = 0): number | undefined {
  for (let away = least; away <= most; away++) for (const side of [-away, away]) if (suits(side)) return side;
  return undefined;
}

/** Gives all bodies of a direction the same head, as the hair of separately painted ones would flicker. */
function registerHead(body: Layer, standing: Layer, shift: number, blade: Blade): void {
  const { width, pixels } = body;
  const head = largestOf(groupsOf(standing, { to: NECK_ROW }));
  if (!head) return;
  for (let i = 0; i < NECK_ROW * width; i++) if (!blade[i]) pixels[i] = 0;
  const right = nearest(shift);
  for (const i of head) {
    const x = (i % width) + right;
    if (x >= 0 && x < width) pixels[i + right] = standing.pixels[i]!;
  }
}

/** Replaces remains of armour with cloth from the same row, or clears them where they stick out. */
function removeScraps(body: Layer, source: Layer, centre: number, blade: Blade): void {
  const { width } = body;
  const before = copyOf(body).pixels;
  const isScrap = (i: number): boolean => {
    const color = before[i]!;
    return alphaOf(color) > 0 && !blade[i] && !isFinger(color) && (isRedLace(color) || color === source.pixels[i]);
  };
  const isCloth = (i: number): boolean => alphaOf(before[i]!) > 0 && !blade[i] && !isScrap(i);
  for (let y = 50; y <= 154; y++)
    for (let x = 0; x < width; x++) {
      const i = y * width + x;
      if (!isScrap(i)) continue;
      const reach = (side: -1 | 1): number | undefined => {
        for (let away = 1; away <= 16; away++) {
          const at = x + side * away;
          if (at >= 0 && at < width && isCloth(i + side * away)) return away;
        }
        return undefined;
      };
      const [left, right] = [reach(-1), reach(1)];
      const inCore = Math.abs(x - centre) < (y < 110 ? 15 : 21);
      const both = left !== undefined && right !== undefined;
      if (!both && !(inCore && (left ?? right))) body.pixels[i] = 0;
      else body.pixels[i] = before[(right ?? Infinity) <= (left ?? Infinity) ? i + right! : i - left!]!;
    }
}

/** Colours everything below the belt plain brown, except for outlines. */
function colourUnderclothes({ width, pixels }: Layer, blade: Blade): void {
  for (let i = WAIST_ROW * width; i < pixels.length; i++) {
    const color = pixels[i]!;
    const r = redOf(color);
    const g = greenOf(color);
    const b = blueOf(color);
    if (!alphaOf(color) || blade[i] || Math.max(r, g, b) < 20) continue;
    const light = (r + g + b) / 3;
    const tone = i < FEET_ROW * width ? [1.25, 0.85, 0.58] : [0.85, 0.81, 0.78];
    const [red, green, blue] = tone.map((share) => Math.min(255, Math.round(share * light)));
    pixels[i] = colorOf(red!, green!, blue!, alphaOf(color));
  }
}
