import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import {
  type Affine,
  alphaOf,
  blank,
  clearBox,
  colorOf,
  copyOf,
  drawThrough,
  lay,
  type Layer,
  repaint,
  rowsOf,
} from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { SAKURA_FIT_TEMPLATES } from '../sakura/sakura-fit-templates.ts';
import type { SakuraKatanaProp } from '../sakura/sakura-katana-prop.ts';
import type { Run } from '../sakura/native-catalog.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import {
  type ColorTest,
  coverOf,
  eachPlace,
  empty,
  groupsOf,
  isBareSkin,
  isCloth,
  isFinger,
  isNoLine,
  isPainted,
  largestOf,
  without,
} from '../sakura/samurai-pixels.ts';
import { nearest } from '../wearables/pixels.ts';
import { isAttached, isFromBehind } from './attachments.ts';
import type { DressingRoom } from './dressing-room.ts';
import { type Dot, type FrameAnatomy, legMask, type LegSlot, ordinaryHead } from './frame-anatomy.ts';
import { foreign, seenPast, type WeaponProp } from './garment-fitting.ts';
import { fitLegMaterial } from './leg-material.ts';
import { type SakuraLoadout, wearsPiece } from './sakura-loadout.ts';
import { GRAIN } from './sleeves.ts';

/**
 * Dresses one frame of the samurai in everything that isn't part of the set: ordinary clothes, the player's own head
 * and their weapon. Each step changes the result of the steps before it.
 */

/** The data shared by all steps for one frame. */
export interface Dressing {
  room: DressingRoom;
  loadout: SakuraLoadout;
  moment: SamuraiMoment;
  anatomy: FrameAnatomy;
  /** The armed samurai in the whole set, from which the blade is copied. */
  source: Layer;
  /** The samurai without clothes, and with the worn pieces of the set. */
  bare: Layer;
  base: Layer;
  /** The result, on which the steps draw. */
  picture: Layer;
  neck: Dot;
}

export const KATANA = 'sakuraKatana';

const hasOther = ({ other }: SakuraLoadout): boolean => Object.values(other).some(Boolean);

/** Over ordinary clothes the helmet is left to `putOnHelmet`, which comes last. */
export const withoutHelmet = (loadout: SakuraLoadout): SakuraLoadout =>
  hasOther(loadout) ? { ...loadout, selected: loadout.selected.filter(({ id }) => id !== 'sakuraHead') } : loadout;

/** Calls `visit` with every pixel less than `reach` away from a point. */
function around([cx, cy]: Dot, reach: number, { width, height }: Layer, visit: (i: number) => void): void {
  for (let y = Math.max(0, Math.ceil(cy - reach)); y <= Math.min(height - 1, cy + reach); y++)
    for (let x = Math.max(0, Math.ceil(cx - reach)); x <= Math.min(width - 1, cx + reach); x++)
      if (Math.hypot(x - cx, y - cy) < reach) visit(y * width + x);
}

const STILL_WHILE_WALKING = ['south', 'south-east', 'east', 'west', 'south-west'];

/** Whether to keep the standing upper body while walking, as the art holds the blade differently in every frame. */
export const carriesStill = ({ loadout, moment }: Dressing): boolean =>
  moment.action === 'walk' &&
  loadout.weapon === KATANA &&
  STILL_WHILE_WALKING.includes(moment.direction) &&
  (['armor', 'arms', 'hands'] as const).every(
    (slot) => !loadout.other[slot] && !loadout.selected.some((piece) => piece.slot === slot),
  );

export function carry(work: Dressing, idle: { picture: Layer; neck: Dot }, { geometry }: SamuraiMoment): void {
  const { picture, anatomy } = work;
  const { grip, cut } = geometry;
  const [dx, dy] = [nearest(anatomy.grip[0] - grip[0]), nearest(anatomy.grip[1] - grip[1])];
  work.neck = [idle.neck[0] + dx, idle.neck[1] + dy];
  const trunk = rowsOf(without(copyOf(idle.picture), cut), 0, anatomy.waist - dy);
  lay(clearBox(picture, [0, 0, picture.width, anatomy.waist]), trunk, dx, dy);
}

/** The samurai piece of each slot. */
const PIECE_OF: Readonly<Record<string, string>> = Object.fromEntries(
  Object.keys(SAKURA_FIT_TEMPLATES).map((id) => [SAKURA_ITEMS[id]!.kind, id]),
);

/**
 * The drawing order: trousers, boots, coats, and everything else over them; hats are drawn with the head. From the
 * front only a bag's straps are visible, and other items are drawn over them. From behind the bag covers these and
 * comes last.
 */
const ORDER: readonly EquipmentKind[] = [
  'pants',
  'feet',
  'armor',
  'arms',
  'hands',
  'bag',
  'belt',
  'accessory',
  'tool',
  'book',
  'charm',
];
const orderFrom = (direction: string): readonly EquipmentKind[] =>
  isFromBehind(direction) ? [...ORDER.filter((slot) => slot !== 'bag'), 'bag'] : ORDER;

export async function dressOrdinary(work: Dressing): Promise<void> {
  const { room, loadout, moment, anatomy, picture } = work;
  for (const slot of orderFrom(moment.direction)) {
    const piece = PIECE_OF[slot];
    if (!loadout.other[slot] || !piece || !moment.frame.parts[piece]) continue;
    const past = isAttached(slot) && (await seenPast(room, loadout, moment, anatomy, slot));
    if (past) layUnder(picture, past);
    const outline = isOnLegs(slot) ? await legsFor(work, slot, wearsPiece(loadout, 'sakuraFeet')) : undefined;
    const item = await foreign(room, loadout, moment, anatomy, slot, { outline });
    if (!item) continue;
    lay(picture, item);
    if (isOnLegs(slot)) await restoreAttachments(work);
  }
}

function layUnder({ pixels }: Layer, under: Layer): void {
  under.pixels.forEach((color, i) => {
    if (color && !pixels[i]) pixels[i] = color;
  });
}

const isOnLegs = (slot: EquipmentKind): slot is LegSlot => slot === 'pants' || slot === 'feet';

/** What the functions for legs need of a samurai without clothes. */
type Undressed = Pick<Dressing, 'room' | 'moment' | 'anatomy' | 'bare'>;

/** Gives a moving samurai the plain underclothes of the standing one, wherever nothing is worn over them. */
export async function wearPlain(work: Dressing, standing: Undressed): Promise<void> {
  const { room, loadout, bare, picture } = work;
  for (const slot of ['pants', 'feet'] as const) {
    if (loadout.other[slot] || loadout.selected.some((piece) => piece.slot === slot)) continue;
    const key = `plain ${slot} ${standing.moment.key} ${colorSignature(loadout.appearance)}`;
    const cloth = await room.shared(key, () => plainCloth(standing, slot));
    fitLegMaterial(cloth, await legsFor(work, slot, true)).pixels.forEach((color, i) => {
      if (color && color !== UNSEEN && picture.pixels[i] === bare.pixels[i]) picture.pixels[i] = color;
    });
  }
}

/** Marks pixels that a hand or the blade hides. There the legs keep their painted colours. */
const UNSEEN = colorOf(255, 0, 255, 1);

/** The underclothes on the legs of the standing samurai. */
async function plainCloth(standing: Undressed, slot: LegSlot): Promise<Layer> {
  const { arms, cut } = standing.anatomy;
  const bare = copyOf(standing.bare);
  const hidden = [...arms, ...cut].flatMap(([y, x, length]) =>
    [-GRAIN, 0, GRAIN].map((down): Run => [y + down, x - GRAIN, length + 2 * GRAIN]),
  );
  eachPlace(hidden, (i) => (bare.pixels[i] = UNSEEN));
  const legs = await legsFor({ ...standing, bare, anatomy: { ...standing.anatomy, arms: [] } }, slot, true);
  return repaint(legs, (color, x, y) => (color ? bare.pixels[y * bare.width + x]! : 0));
}

/** The area for clothes on the legs, without their outline and without the hands in front of them. */
async function legsFor({ room, moment, anatomy, bare }: Undressed, slot: LegSlot, inBoots: boolean): Promise<Layer> {
  const legs = await legMask(room, moment, anatomy, slot);
  if (slot === 'pants' && inBoots) lay(legs, await room.art.piece(moment, 'sakuraFeet', 'atlasMask'), 0, 0, 'erase');
  const visible = repaint(legs, (color, x, y) => (isNoLine(bare.pixels[y * bare.width + x]!) ? color : 0));
  return without(visible, anatomy.arms);
}

const ON_LIMBS = ['pants', 'feet', 'hands', 'arms'];

/** Draws what hangs from the armour again, over legs that have just been dressed. */
async function restoreAttachments({ room, loadout, moment, anatomy, base, picture }: Dressing): Promise<void> {
  const worn = blank();
  for (const { id, slot } of loadout.selected)
    if (slot !== 'head' && !ON_LIMBS.includes(slot)) lay(worn, await room.art.piece(moment, id));
  lay(picture, lay(rowsOf(base, anatomy.waist, base.height), worn, 0, 0, 'keep'));
}

/** Adds the player's own head, over collars and sleeves. */
export async function putOnHead(work: Dressing): Promise<void> {
  const { room, loadout, moment, anatomy, picture, neck } = work;
  if (wearsPiece(loadout, 'sakuraHead')) return;
  const head = await ordinaryHead(room, loadout, moment.direction, neck);
  const hat = loadout.other.head && (await foreign(room, loadout, moment, anatomy, 'head', { head }));
  if (head) lay(clearBox(picture, [0, 0, picture.width, Math.ceil(neck[1])]), head.image, head.dx, head.dy);
  if (hat) lay(picture, hat);
}

/** Draws a held item with its grip in the hand, pointing in the blade's direction. */
function hold(picture: Layer, { image, grip, angle }: WeaponProp, { grip: hand, forward }: FrameAnatomy): void {
  const turn = Math.atan2(forward[1], forward[0]) - angle;
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const offset = [hand[0] - cos * grip[0] + sin * grip[1], hand[1] - sin * grip[0] - cos * grip[1]] as const;
  drawThrough(picture, image, [cos, sin, -sin, cos, ...offset] satisfies Affine);
}

function restoreAround(picture: Layer, before: Layer, grip: Dot, reach: number, counts: ColorTest = isPainted): void {
  around(grip, reach, picture, (i) => {
    if (counts(before.pixels[i]!)) picture.pixels[i] = before.pixels[i]!;
  });
}

/** Replaces the blade by another weapon and draws the fingers over it. */
export function takeUp({ picture, anatomy }: Dressing, prop: WeaponProp | undefined): void {
  const before = copyOf(picture);
  without(picture, anatomy.cut);
  if (prop) hold(picture, prop, anatomy);
  restoreAround(picture, before, anatomy.grip, 8, isFinger);
}

/** Over ordinary clothes the helmet is copied whole from the armed samurai. */
export async function putOnHelmet({ room, loadout, moment, anatomy, source, picture }: Dressing): Promise<void> {
  if (!hasOther(loadout) || !wearsPiece(loadout, 'sakuraHead')) return;
  const { headBox, nativeHeadBox, shoulder, cut } = anatomy;
  const [x, , width] = headBox;
  const centre = nativeHeadBox[0] + nativeHeadBox[2] / 2;
  const [left, right] = [Math.max(0, Math.floor(centre - 21)), Math.ceil(centre + 21)];
  const helmet = rowsOf(source, 0, shoulder);
  clearBox(helmet, [0, 0, left, shoulder]);
  clearBox(helmet, [right, 0, helmet.width - right, shoulder]);
  if (!wearsPiece(loadout, 'sakuraBag')) lay(helmet, await room.art.piece(moment, 'sakuraBag'), 0, 0, 'erase');
  clearBox(picture, [x - 10, 0, width + 20, shoulder]);
  lay(picture, without(helmet, cut));
}

/** Draws the samurai's blade over everything else, with the player's own hand on it. */
export async function drawBlade({ room, loadout, moment, anatomy, source, base, picture }: Dressing): Promise<void> {
  const { cut, grip, waist } = anatomy;
  const { width, height, pixels } = picture;
  for (const [row, from, length] of cut)
    for (let y = Math.max(0, row - 5); y <= Math.min(height - 1, row + 5); y++)
      for (let x = Math.max(0, from - 12); x < Math.min(width, from + length + 12); x++)
        if (!alphaOf(source.pixels[y * width + x]!)) pixels[y * width + x] = 0;
  if (!isFromBehind(moment.direction) && grip[1] < waist - 10) {
    const glove = await room.art.piece(moment, 'sakuraHands');
    around(grip, 9, picture, (i) => {
      const shown = source.pixels[i]!;
      if (!alphaOf(shown)) pixels[i] = 0;
      else if (shown === glove.pixels[i] && !loadout.other.hands) pixels[i] = base.pixels[i]!;
    });
  }
  eachPlace(cut, (i) => (pixels[i] = source.pixels[i]!));
}

/** Draws the katana where the samurai's art hides it. */
export async function drawHiddenBlade({ moment, anatomy, picture }: Dressing, katana: SakuraKatanaProp): Promise<void> {
  if (moment.action === 'attack' || isFromBehind(moment.direction) || anatomy.cut.length) return;
  const before = copyOf(picture);
  const { image, grip, angle } = await katana.prepare();
  hold(picture, { image: image!, grip, angle }, anatomy);
  restoreAround(picture, before, anatomy.grip, 5);
}

/** Seen from behind, replaces bare skin on the back by shirt. */
export async function closeShirt({ room, loadout, moment, anatomy, bare, picture }: Dressing): Promise<void> {
  const { shoulder, waist, torsoCenter, arms, cut } = anatomy;
  const isCoated = loadout.other.armor || wearsPiece(loadout, 'sakuraArmor');
  if (isCoated || !isFromBehind(moment.direction) || moment.action === 'attack') return;
  const { width } = picture;
  const before = copyOf(picture).pixels;
  const painted = (await room.art.bareBody(moment)).pixels;
  const [onArms, blade] = [coverOf(arms), coverOf(cut)];
  const isBody = (i: number): boolean => before[i] === bare.pixels[i] && !onArms[i] && !blade[i];
  const isShirt = (i: number): boolean => isBody(i) && isCloth(painted[i]!);
  for (let y = shoulder + 7; y < waist; y++)
    for (let x = Math.floor(torsoCenter - 14); x <= torsoCenter + 14; x++) {
      const i = y * width + x;
      if (!isBody(i) || !isBareSkin(painted[i]!)) continue;
      for (let away = 1; away <= 20; away++) {
        const donor = [i - away, i + away].find((at) => Math.abs((at % width) - torsoCenter) <= 22 && isShirt(at));
        if (donor === undefined) continue;
        picture.pixels[i] = before[donor]!;
        break;
      }
    }
}

/** Seen from behind, removes the blade where the hips are in front of it. */
export function hideBladeBehind({ moment, anatomy, picture }: Dressing): void {
  if (!isFromBehind(moment.direction) || moment.action === 'attack') return;
  const { shoulder, waist, hipCenter, hipWidth, cut } = anatomy;
  const { width } = picture;
  const before = copyOf(picture).pixels;
  const blade = coverOf(cut);
  const left = Math.max(0, Math.floor(hipCenter - hipWidth / 2));
  const right = Math.min(width - 1, Math.ceil(hipCenter + hipWidth / 2));
  eachPlace(cut, (i) => {
    const [x, y] = [i % width, Math.floor(i / width)];
    if (x < left || x > right || y < shoulder || y > waist + 17) return;
    const isBody = (at: number): boolean => at >= left && at <= right && !blade[i + at - x] && !!before[i + at - x];
    let donor: number | undefined;
    for (let away = 1; away <= 12 && donor === undefined; away++) donor = [x - away, x + away].find(isBody);
    picture.pixels[i] = donor === undefined ? 0 : before[i + donor - x]!;
  });
}

const LOOSE = { beside: 48, anywhere: 96 };

/** Removes half-transparent pixels and loose remains. */
export function cleanUp({ loadout, anatomy, source, picture }: Dressing): void {
  const { torsoCenter, waist, shoulder, cut } = anatomy;
  const { width } = picture;
  repaint(picture, (color) => (alphaOf(color) < 128 ? 0 : (color | 0xff000000) >>> 0));
  const blade = coverOf(cut);
  const isBeside = (i: number): boolean =>
    Math.abs((i % width) - torsoCenter) > 14 && i >= (shoulder + 8) * width && i < waist * width;
  const groups = groupsOf(picture);
  const figure = largestOf(groups);
  for (const group of groups) {
    if (group === figure || group.some((i) => blade[i])) continue;
    const isScrap = hasOther(loadout) && group.length < LOOSE.beside && group.every(isBeside);
    if (isScrap || group.length < LOOSE.anywhere || !group.some((i) => alphaOf(source.pixels[i]!)))
      empty(picture, group);
  }
}
