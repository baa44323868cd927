import {
  blank,
  bounds,
  clearBox,
  colorOf,
  copyOf,
  drawThrough,
  lay,
  type Layer,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { isBodySkin } from '../../pixels/tones.ts';
import { type Dot, mean } from './frame-anatomy.ts';
import { type SakuraLoadout, wearsPiece } from './sakura-loadout.ts';
import { nearest } from '../wearables/pixels.ts';
import type { SamuraiSkin } from '../sakura/native-catalog.ts';
import { cleanChest } from './sakura-clean-chest.ts';
import type { SamuraiArt, SamuraiMoment } from '../sakura/samurai-art.ts';
import {
  clearFlecks,
  columnsOf,
  groupsOf,
  isCloth,
  isLightCloth,
  isNoLine,
  isPlate,
  largestOf,
  without,
} from '../sakura/samurai-pixels.ts';

/**
 * Draws the plates of the samurai set on players who fight with an ordinary weapon. Plates never bend: they are copied
 * from the samurai standing in the same direction, and moved to the body's head, shoulders and hips.
 */

const SHOULDER_ROW = 49;
const WAIST_ROW = 99;
const SKIRT_END = 130;
/** Rows from the top of a body to its shoulders. */
const HEAD = 36;
/** The topmost rows, which show nothing but the head. */
const CROWN = 20;
const FLECK = 20;

/** An area of plain sleeve between the plates on shoulder and forearm, used as a texture. */
const SWATCH = { width: 8, height: 8, right: 20, row: 74 };

interface Template {
  moment: SamuraiMoment;
  /** The armed samurai without the shirt that shows between the plates. */
  plates: Layer;
  pieces: Readonly<Record<string, Layer>>;
  /** The middle columns of head and hips. */
  head: number;
  hip: number;
  /** A texture for the sleeves. */
  cloth: Layer;
}

/** Positions of body parts in the frame of an ordinary body. */
export interface BodyMeasures {
  left: number;
  right: number;
  head: number;
  shoulder: number;
  waist: number;
  hip: number;
}

const midpoint = (columns: readonly number[]): number => (columns[0]! + columns.at(-1)!) / 2;

/** The outermost columns that are painted within some rows. */
function reachOf(layer: Layer, from: number, to: number, left = 0, right = layer.width): number[] {
  const columns: number[] = [];
  for (let y = from; y < to; y++) columns.push(...columnsOf(layer, y).filter((x) => x >= left && x < right));
  return columns.length ? [Math.min(...columns), Math.max(...columns)] : [];
}

function pelvisCenter(body: Layer, head: number, waist: number): number {
  const reach = reachOf(body, waist - 6, waist, Math.max(0, Math.floor(head - 13)), Math.ceil(head + 13) + 1);
  return nearest(reach.length ? midpoint(reach) : head);
}

/** Finds the head, which is the largest group near the top: a raised hand can be as high, but is smaller. */
function crownOf(body: Layer, from: number): [left: number, right: number, top: number] {
  const crown = largestOf(groupsOf(body, { from, to: from + CROWN }))!;
  const top = Math.floor(crown[0]! / body.width);
  if (top > from) return crownOf(body, top);
  const columns = crown.map((i) => i % body.width);
  return [Math.min(...columns), Math.max(...columns), top];
}

export function measure(body: Layer, trousers: Layer | undefined): BodyMeasures | undefined {
  const box = bounds(body);
  if (!box) return undefined;
  const [left, right, top] = crownOf(body, box[1]);
  const head = (left + right) / 2;
  const shoulder = top + HEAD;
  const waist = (trousers && bounds(trousers)?.[1]) ?? shoulder + 44;
  return { left, right, head, shoulder, waist, hip: pelvisCenter(body, head, waist) };
}

/** Replaces light cloth between the plates by the colour of plates beside it. */
export function cleanGarmentPixels(source: Layer): Layer {
  const plates = copyOf(source);
  const { width } = source;
  for (let y = SHOULDER_ROW; y < SKIRT_END; y++)
    for (const x of columnsOf(source, y, isLightCloth)) {
      const row = y * width;
      const lends = (at: number): boolean => at >= 0 && at < width && isPlate(source.pixels[row + at]!);
      let donor: number | undefined;
      for (let away = 3; away <= 9 && donor === undefined; away++) donor = [x - away, x + away].find(lends);
      plates.pixels[row + x] = donor === undefined ? 0 : source.pixels[row + donor]!;
    }
  return plates;
}

/** Moves, rotates and stretches a picture lengthwise so that its points `a` and `b` come to `ta` and `tb`. */
export function bone(to: Layer, image: Layer, a: Dot, b: Dot, ta: Dot, tb: Dot): void {
  const [from, onto] = [
    [b[0] - a[0], b[1] - a[1]],
    [tb[0] - ta[0], tb[1] - ta[1]],
  ] as const;
  const long = Math.hypot(...onto) / Math.max(1, Math.hypot(...from));
  const [first, then] = [Math.PI / 2 - Math.atan2(from[1], from[0]), Math.atan2(onto[1], onto[0]) - Math.PI / 2];
  const [c1, s1, c2, s2] = [Math.cos(first), Math.sin(first), Math.cos(then), Math.sin(then)];
  const [right, down] = [
    [c2 * c1 - s2 * long * s1, s2 * c1 + c2 * long * s1],
    [-c2 * s1 - s2 * long * c1, -s2 * s1 + c2 * long * c1],
  ] as const;
  const offset = [0, 1].map((i) => ta[i]! - right[i]! * a[0] - down[i]! * a[1]) as [number, number];
  drawThrough(to, image, [...right, ...down, ...offset]);
}

export class SakuraRigidOutfit {
  private readonly art: SamuraiArt;
  private readonly templates = new Map<string, Template>();

  constructor(art: SamuraiArt) {
    this.art = art;
  }

  private async template(skin: SamuraiSkin, direction: string): Promise<Template> {
    const { art } = this;
    const moment = art.at(skin, 'idle', direction, 0);
    if (!moment) throw new Error(`The samurai does not stand towards ${direction}`);
    const known = this.templates.get(moment.key);
    if (known) return known;
    const source = await art.source(moment);
    const ids = Object.keys(moment.frame.parts);
    const pieces = await Promise.all(ids.map(async (id) => [id, await art.piece(moment, id)] as const));
    const byId = Object.fromEntries(pieces);
    const { torsoCenter, cut } = moment.geometry;
    const helmet = lay(without(copyOf(source), cut), byId.sakuraBag ?? blank(), 0, 0, 'erase');
    const reach = reachOf(helmet, 5, 27, Math.max(0, Math.floor(torsoCenter - 24)), torsoCenter + 24);
    const head = reach.length ? midpoint(reach) : torsoCenter;
    const hip = skin === 'female-01' ? pelvisCenter(source, head, WAIST_ROW) : torsoCenter;
    const cloth = await this.sleeveCloth(skin);
    const template = { moment, plates: cleanGarmentPixels(source), pieces: byId, head, hip, cloth };
    this.templates.set(moment.key, template);
    return template;
  }

  /** Taken from the front, the only side that shows a whole sleeve. */
  private async sleeveCloth(skin: SamuraiSkin): Promise<Layer> {
    const front = this.art.at(skin, 'idle', 'south', 0);
    if (!front) throw new Error('The samurai does not show the front');
    const { width, height, right, row } = SWATCH;
    const left = nearest(front.geometry.torsoCenter + right);
    return stretch(
      blank(width, height),
      await this.art.source(front),
      [left, row, width, height],
      [0, 0, width, height],
    );
  }

  /** Adds the armour to `picture`, which shows the player in everything else that is worn. */
  async paint(
    picture: Layer,
    loadout: SakuraLoadout,
    direction: string,
    body: Layer,
    trousers: Layer | undefined,
  ): Promise<void> {
    const { skin } = loadout;
    const template = await this.template(skin, direction);
    const at = measure(body, trousers);
    if (!at) return;
    const { plates, pieces, head, hip, moment } = template;
    const { cut } = moment.geometry;
    const wears = (...ids: string[]): boolean => wearsPiece(loadout, ...ids);
    /** A part of the plates, without the banner behind them. */
    const plate = (from: number, to: number, centre: number, reach: number): Layer => {
      const rows = without(lay(rowsOf(plates, from, to), pieces.sakuraBag ?? blank(), 0, 0, 'erase'), cut);
      const [left, right] = [Math.max(0, Math.floor(centre - reach)), Math.ceil(centre + reach)];
      clearBox(rows, [0, 0, left, rows.height]);
      return clearBox(rows, [right, 0, rows.width, rows.height]);
    };

    if (wears('sakuraBag')) {
      const pack = without(copyOf(pieces.sakuraBag!), cut);
      bone(picture, pack, [hip, WAIST_ROW], [head, SHOULDER_ROW], [at.hip, at.waist], [nearest(at.head), at.shoulder]);
    }
    const beneath = copyOf(picture);
    if (wears('sakuraArmor')) {
      lineShirt(picture, at);
      const skirt = plate(WAIST_ROW, SKIRT_END, hip, 28);
      // Remove the samurai's hands, as the player's are elsewhere.
      for (const id of ['sakuraHands', 'sakuraArms']) lay(skirt, pieces[id]!, 0, 0, 'erase');
      clearFlecks(skirt, FLECK);
      lay(picture, skirt, nearest(at.hip - hip), at.waist - WAIST_ROW);
      await cleanChest(picture, skin, direction, at.head, at.hip, at.shoulder, at.waist);
    }
    if (wears('sakuraBelt')) {
      const belt = without(lay(copyOf(plates), pieces.sakuraBelt!, 0, 0, 'keep'), cut);
      lay(picture, belt, nearest(at.hip - hip), at.waist - WAIST_ROW);
    }
    if (wears('sakuraArmor', 'sakuraArms', 'sakuraHands')) {
      /** Women's gloves are cloth and have been drawn already. */
      const glove = wears('sakuraHands') && skin === 'male-02' ? mainTone(pieces.sakuraHands!) : undefined;
      lay(picture, sleeves(template, body, at, glove));
      if (isProfile(direction)) nearArm(picture, beneath, template, body, at, glove);
    }
    if (wears('sakuraArms', 'sakuraArmor'))
      for (const side of [-1, 1]) {
        const panel = plate(45, 70, head, 30);
        const [from, width] = side < 0 ? [Math.ceil(head - 12) + 1, panel.width] : [0, Math.floor(head + 12)];
        clearBox(panel, [from, 0, width, panel.height]);
        lay(picture, panel, nearest(at.head - head - 4 * side), at.shoulder - 46);
      }
    if (wears('sakuraHead')) {
      clearBox(picture, [at.left - 10, 0, at.right - at.left + 21, at.shoulder]);
      lay(picture, plate(0, SHOULDER_ROW, head, 24), nearest(at.head - head), at.shoulder - SHOULDER_ROW);
    }
  }
}

const LINING = colorOf(31, 34, 58);
/** Distances from the middle within which the trunk and, in the first rows, short sleeves are darkened. */
const TRUNK_REACH = 14;
const SHIRT_REACH = 30;
const SHIRT_ROWS = 24;

/** Replaces the player's shirt by dark cloth, as the plates don't cover all of it in every pose. */
function lineShirt(picture: Layer, { head, hip, shoulder, waist }: BodyMeasures): void {
  for (let y = shoulder - 2; y < waist + 10; y++)
    for (const x of columnsOf(picture, y, isCloth))
      if (y < shoulder + SHIRT_ROWS ? Math.abs(x - head) < SHIRT_REACH : Math.abs(x - hip) < TRUNK_REACH)
        picture.pixels[y * picture.width + x] = LINING;
}

const HAND = 9;
const ARM = 14;

const isProfile = (direction: string): boolean => direction === 'east' || direction === 'west';

/**
 * Seen from the side, draws the near arm again over the plates. Its skin tells it from the shirt behind it. Items on
 * the arm are kept, and a hanging hand is bare or in the set's glove.
 */
function nearArm(
  picture: Layer,
  worn: Layer,
  { cloth }: Template,
  body: Layer,
  { head, shoulder, waist }: BodyMeasures,
  glove: number | undefined,
): void {
  const arm: Dot[] = [];
  for (let y = shoulder + 4; y < waist + 25; y++)
    for (const x of columnsOf(body, y, isBodySkin)) if (Math.abs(x - head) <= ARM) arm.push([x, y]);
  const fingertips = Math.max(...arm.map(([, y]) => y));
  const wrist = fingertips > waist ? fingertips - 1.5 * HAND : fingertips;
  for (const [x, y] of arm) {
    const i = y * picture.width + x;
    const own = worn.pixels[i]!;
    if (!isBodySkin(own)) picture.pixels[i] = own;
    else if (y > wrist) picture.pixels[i] = glove ?? own;
    else picture.pixels[i] = swatchAt(cloth, x, y);
  }
}

/** The most frequent colour of a piece. */
function mainTone({ pixels }: Layer): number {
  const counts = new Map<number, number>();
  for (const color of pixels) if (color) counts.set(color, (counts.get(color) ?? 0) + 1);
  return [...counts].reduce((most, next) => (next[1] > most[1] ? next : most), [0, 0])[0];
}

const swatchAt = (cloth: Layer, x: number, y: number): number => {
  const [u, v] = [x & (SWATCH.width - 1), ((y % SWATCH.height) + SWATCH.height) % SWATCH.height];
  return cloth.pixels[v * cloth.width + u]!;
};

/** The pixels of an arm, raised or not. Above the shoulders that is everything beside the head. */
function armIn(body: Layer, { left, right, head, shoulder, waist }: BodyMeasures, side: number): Dot[] {
  const beside = Math.max(ARM, (right - left) / 2 + 2);
  const places: Dot[] = [];
  for (let y = 0; y < Math.min(body.height, waist + 25); y++)
    for (const x of columnsOf(body, y, isNoLine))
      if ((x - head) * side > (y < shoulder + 2 ? beside : ARM)) places.push([x, y]);
  return places;
}

/** Draws sleeves along the arms, and gloves on the hands if there are any. */
function sleeves({ cloth }: Template, body: Layer, at: BodyMeasures, glove: number | undefined): Layer {
  const worn = blank();
  for (const side of [-1, 1]) {
    const arm = armIn(body, at, side);
    const start: Dot = [at.head + 17 * side, at.shoulder + 8];
    const away = ([x, y]: Dot): number => Math.hypot(x - start[0], y - start[1]);
    const reach = Math.max(...arm.map(away));
    const tips = arm.filter((place) => away(place) > reach - 4);
    if (!tips.length) continue;
    const [handX, handY] = [mean(tips.map(([x]) => x)), mean(tips.map(([, y]) => y))];
    const turn = Math.atan2(handY - start[1], handX - start[0]) - Math.PI / 2;
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    for (const [x, y] of arm) {
      const isHand = Math.hypot(x - handX, y - handY) < HAND;
      if (isHand && !glove) continue;
      const [dx, dy] = [x - start[0], y - start[1]];
      worn.pixels[y * worn.width + x] = isHand
        ? glove!
        : swatchAt(cloth, Math.floor(cos * dx + sin * dy), Math.floor(cos * dy - sin * dx));
    }
  }
  return worn;
}
