import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import {
  type Affine,
  alphaOf,
  clearBox,
  copyOf,
  drawThrough,
  lay,
  type Layer,
  rowsOf,
} from '../../rig-rework-v1/pixels/layer.ts';
import { SAKURA_FIT_TEMPLATES } from '../sakura/sakura-fit-templates.ts';
import type { SakuraKatanaProp } from '../sakura/sakura-katana-prop.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import { empty, groupsOf, largestOf, partsOf, placesOf, without } from '../sakura/samurai-pixels.ts';
import { nearest } from '../wearables/pixels.ts';
import type { DressingRoom } from './dressing-room.ts';
import {
  bandOf,
  clearRows,
  type Dot,
  type FrameAnatomy,
  type LegSlot,
  legMask,
  ordinaryHead,
} from './frame-anatomy.ts';
import { foreign, restoreLegAttachments, type WeaponProp } from './garment-fitting.ts';
import { fitLegMaterial } from './leg-material.ts';
import { type SakuraLoadout, wearsPiece } from './sakura-loadout.ts';

/**
 * Dresses one frame of the samurai in everything that is not a piece of the set: plain legs, ordinary clothes, the
 * player's own head, and whatever they hold. Each step works on what the steps before it have left.
 */

/** What the steps of one frame share. */
export interface Dressing {
  room: DressingRoom;
  loadout: SakuraLoadout;
  moment: SamuraiMoment;
  anatomy: FrameAnatomy;
  /** The armed samurai in the whole set: blade and grip are taken from there. */
  source: Layer;
  /** The native body in the pieces that are worn. */
  base: Layer;
  /** What is being made. */
  picture: Layer;
  neck: Dot;
}

const LEGS: readonly LegSlot[] = ['pants', 'feet'];
const REAR = ['north', 'north-east', 'north-west'];
export const KATANA = 'sakuraKatana';

const hasOther = ({ other }: SakuraLoadout): boolean => Object.values(other).some(Boolean);
const covers = ({ selected, other }: SakuraLoadout, ...slots: string[]): boolean =>
  selected.some(({ slot }) => slots.includes(slot)) || slots.some((slot) => other[slot]);

export const withoutHelmet = (loadout: SakuraLoadout): SakuraLoadout =>
  hasOther(loadout) ? { ...loadout, selected: loadout.selected.filter(({ id }) => id !== 'sakuraHead') } : loadout;

const distance = ([x, y]: Dot, i: number, width: number): number =>
  Math.hypot((i % width) - x, Math.floor(i / width) - y);

/** Puts legs into their rows, behind whatever hangs from the armour. */
async function replaceLegs(work: Dressing, slot: LegSlot, legs: Layer): Promise<void> {
  const { room, loadout, moment, anatomy, base, picture } = work;
  const [from, to] = bandOf(anatomy, slot);
  lay(clearRows(picture, from, to), legs);
  await restoreLegAttachments(room, picture, base, loadout, moment, from, to);
}

/** Legs without trousers or shoes have the outline that worn ones would have. */
export async function dressPlainLegs(work: Dressing, standing: SamuraiMoment, own: FrameAnatomy): Promise<void> {
  const { room, loadout, moment, anatomy } = work;
  for (const slot of LEGS) {
    if (covers(loadout, slot)) continue;
    const bare = await room.bareBody(loadout, standing);
    const [from, to] = bandOf(anatomy, slot);
    const material = rowsOf(lay(bare, await legMask(room, standing, own, slot), 0, 0, 'keep'), from, to);
    await replaceLegs(work, slot, fitLegMaterial(material, await legMask(room, moment, anatomy, slot)));
  }
}

const CARRIED = ['south', 'south-east', 'east', 'west', 'south-west'];

/** A walking samurai holds the blade differently in every frame: above the waist they stay as they stand. */
export const carriesStill = ({ loadout, moment }: Dressing): boolean =>
  moment.action === 'walk' &&
  loadout.weapon === KATANA &&
  CARRIED.includes(moment.direction) &&
  !covers(loadout, 'armor', 'arms', 'hands');

export function carry(work: Dressing, idle: { picture: Layer; neck: Dot }, idleMoment: SamuraiMoment): void {
  const { picture, anatomy } = work;
  const { grip, cut } = idleMoment.geometry;
  const [dx, dy] = [nearest(anatomy.grip[0] - grip[0]), nearest(anatomy.grip[1] - grip[1])];
  work.neck = [idle.neck[0] + dx, idle.neck[1] + dy];
  const trunk = rowsOf(without(copyOf(idle.picture), cut), 0, anatomy.waist - dy);
  lay(clearRows(picture, 0, anatomy.waist), trunk, dx, dy);
}

/** The samurai's piece in whose place an ordinary item is worn. */
const PIECE_OF: Readonly<Record<string, string>> = Object.fromEntries(
  Object.keys(SAKURA_FIT_TEMPLATES).map((id) => [SAKURA_ITEMS[id]!.kind, id]),
);

const ORDER = ['pants', 'feet', 'armor'];
const rank = (slot: string): number => (ORDER.indexOf(slot) + ORDER.length + 1) % (ORDER.length + 1);

/** Headwear comes with the head. */
export async function dressOrdinary(work: Dressing): Promise<void> {
  const { room, loadout, moment, anatomy, picture } = work;
  const slots = Object.keys(loadout.other)
    .filter((slot) => loadout.other[slot] && slot !== 'head')
    .sort((a, b) => rank(a) - rank(b));
  for (const slot of slots) {
    const piece = PIECE_OF[slot];
    if (!piece || !moment.frame.parts[piece]) continue;
    const { outline, replaces } = await placeFor(work, slot, piece);
    const item = await foreign(room, loadout, moment, anatomy, slot, outline);
    if (!item) continue;
    if (slot === 'pants' || slot === 'feet') {
      await replaceLegs(work, slot, item);
      continue;
    }
    if (replaces) lay(picture, replaces, 0, 0, 'erase');
    lay(picture, item);
  }
}

/** Where an item may go, and what it takes the place of. */
async function placeFor(work: Dressing, slot: string, piece: string): Promise<{ outline: Layer; replaces?: Layer }> {
  const { room, loadout, moment, anatomy, source } = work;
  const { grip, headBox, waist, cut } = anatomy;
  const shoulder = headBox[1] + headBox[3];
  if (slot === 'armor') return { outline: without(rowsOf(source, shoulder, waist), cut) };
  if (slot === 'pants' || slot === 'feet')
    return { outline: lay(await legMask(room, moment, anatomy, slot), source, 0, 0, 'keep') };
  if (slot !== 'hands' && slot !== 'arms') return { outline: await room.art.piece(moment, piece) };

  const limb = await room.art.piece(moment, piece, 'atlasMask');
  const rows = slot === 'arms' ? rowsOf(limb, shoulder + 5, waist) : limb;
  const reach = slot === 'arms' ? [10, 27] : [-1, 10];
  rows.pixels.forEach((_, i) => {
    const away = distance(grip, i, rows.width);
    if (away <= reach[0]! || away > reach[1]!) rows.pixels[i] = 0;
  });
  const replaces = lay(rows, await room.bareBody(loadout, moment), 0, 0, 'keep');
  return { outline: lay(copyOf(replaces), source, 0, 0, 'keep'), replaces };
}

/** The player's own head, after all collars and sleeves. */
export async function putOnHead(work: Dressing): Promise<void> {
  const { room, loadout, moment, anatomy, picture, neck } = work;
  if (wearsPiece(loadout, 'sakuraHead')) return;
  const head = await ordinaryHead(room, loadout, moment.direction, neck);
  const hat = loadout.other.head
    ? await foreign(room, loadout, moment, anatomy, 'head', await room.art.piece(moment, 'sakuraHead'), head)
    : undefined;
  if (head) lay(clearRows(picture, 0, Math.ceil(neck[1])), head.image, head.dx, head.dy);
  if (hat) lay(picture, hat);
}

/** Draws a held thing with its grip in the hand, along the way in which the blade points. */
function hold(picture: Layer, { image, grip, angle }: WeaponProp, { grip: hand, forward }: FrameAnatomy): void {
  const turn = Math.atan2(forward[1], forward[0]) - angle;
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const map: Affine = [
    cos,
    sin,
    -sin,
    cos,
    hand[0] - cos * grip[0] + sin * grip[1],
    hand[1] - sin * grip[0] - cos * grip[1],
  ];
  drawThrough(picture, image, map);
}

const isFinger = (color: number): boolean => {
  const [r, g, b] = partsOf(color);
  return alphaOf(color) > 0 && r > 90 && r > 1.2 * g && r < 1.8 * g && b > 0.5 * g && b < 0.85 * g;
};

/** Another weapon takes the place of the blade; the fingers close over it. */
export function takeUp({ picture, anatomy }: Dressing, prop: WeaponProp | undefined): void {
  const before = copyOf(picture);
  without(picture, anatomy.cut);
  if (prop) hold(picture, prop, anatomy);
  restoreAround(picture, before, anatomy.grip, 8, isFinger);
}

function restoreAround(
  picture: Layer,
  before: Layer,
  grip: Dot,
  reach: number,
  suits = (color: number) => alphaOf(color) > 0,
): void {
  before.pixels.forEach((color, i) => {
    if (distance(grip, i, before.width) < reach && suits(color)) picture.pixels[i] = color;
  });
}

/** Over ordinary clothes the helmet is taken whole from the armed samurai. */
export async function putOnHelmet({ room, loadout, moment, anatomy, source, picture }: Dressing): Promise<void> {
  if (!hasOther(loadout) || !wearsPiece(loadout, 'sakuraHead')) return;
  const { headBox, nativeHeadBox, cut } = anatomy;
  const [x, y, width, height] = headBox;
  const centre = nativeHeadBox[0] + nativeHeadBox[2] / 2;
  const [left, right, bottom] = [Math.max(0, Math.floor(centre - 21)), Math.ceil(centre + 21), y + height];
  const helmet = rowsOf(source, 0, bottom);
  clearBox(helmet, [0, 0, left, bottom]);
  clearBox(helmet, [right, 0, helmet.width - right, bottom]);
  if (!wearsPiece(loadout, 'sakuraBag')) lay(helmet, await room.art.piece(moment, 'sakuraBag'), 0, 0, 'erase');
  clearBox(picture, [Math.max(0, x - 10), 0, width + 20, bottom]);
  lay(picture, without(helmet, cut));
}

/** Blade and hand are those of the samurai, whatever lies over them. */
export function drawBlade({ loadout, moment, anatomy, source, base, picture }: Dressing): void {
  const { cut, grip, waist } = anatomy;
  const { width, height, pixels } = picture;
  for (const [row, from, length] of cut)
    for (let y = Math.max(0, row - 5); y <= Math.min(height - 1, row + 5); y++)
      for (let x = Math.max(0, from - 12); x < Math.min(width, from + length + 12); x++)
        if (!alphaOf(source.pixels[y * width + x]!)) pixels[y * width + x] = 0;

  if (!REAR.includes(moment.direction) && grip[1] < waist - 10 && !loadout.other.hands)
    restoreAround(picture, base, grip, 9);
  for (const i of placesOf(cut)) pixels[i] = source.pixels[i]!;
}

/** Where the samurai hides the blade, the player still carries it. */
export async function drawHiddenBlade({ moment, anatomy, picture }: Dressing, katana: SakuraKatanaProp): Promise<void> {
  if (moment.action === 'attack' || REAR.includes(moment.direction) || anatomy.cut.length) return;
  const before = copyOf(picture);
  const { image, grip, angle } = await katana.prepare();
  hold(picture, { image: image!, grip, angle }, anatomy);
  restoreAround(picture, before, anatomy.grip, 5);
}

/** Seen from behind, the blade is before the hips and not on them. */
export function hideBladeBehind({ moment, anatomy, picture }: Dressing): boolean {
  if (!REAR.includes(moment.direction) || moment.action === 'attack') return false;
  const { headBox, waist, hipCenter, hipWidth, cut } = anatomy;
  const { width } = picture;
  const before = copyOf(picture).pixels;
  const blade = new Set(placesOf(cut));
  const [left, right] = [Math.floor(hipCenter - hipWidth / 2), Math.ceil(hipCenter + hipWidth / 2)];
  const isBody = (x: number, y: number): boolean =>
    x >= Math.max(0, left) &&
    x <= Math.min(width - 1, right) &&
    !blade.has(y * width + x) &&
    alphaOf(before[y * width + x]!) > 0;
  for (const i of blade) {
    const [x, y] = [i % width, Math.floor(i / width)];
    if (x < left || x > right || y < headBox[1] + headBox[3] || y > waist + 17) continue;
    let donor = 0;
    for (let away = 1; away <= 12 && !donor; away++)
      donor = isBody(x - away, y) ? before[i - away]! : isBody(x + away, y) ? before[i + away]! : 0;
    picture.pixels[i] = donor;
  }
  return true;
}

/** Leaves one figure without half-seen pixels; the answer is how many loose ones went. */
export function cleanUp({ loadout, anatomy, source, picture }: Dressing): number {
  const { torsoCenter, waist, headBox, cut } = anatomy;
  const { width, pixels } = picture;
  pixels.forEach((color, i) => (pixels[i] = alphaOf(color) < 128 ? 0 : (color | 0xff000000) >>> 0));
  const blade = new Set(placesOf(cut));
  const shoulder = headBox[1] + headBox[3];
  const isBeside = (i: number): boolean =>
    Math.abs((i % width) - torsoCenter) > 14 && i >= (shoulder + 8) * width && i < waist * width;
  if (hasOther(loadout))
    for (const group of groupsOf(picture))
      if (group.length < 48 && group.every((i) => !blade.has(i) && isBeside(i))) empty(picture, group);

  const groups = groupsOf(picture);
  const figure = largestOf(groups);
  const loose = groups.filter(
    (group) =>
      group !== figure &&
      !group.some((i) => blade.has(i)) &&
      (group.length < 96 || !group.some((i) => alphaOf(source.pixels[i]!))),
  );
  for (const group of loose) empty(picture, group);
  return loose.reduce((sum, { length }) => sum + length, 0);
}
