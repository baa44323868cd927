import type { Box } from '../../renderer/art-formats.ts';
import { alphaOf, blank, bounds, copyOf, type Layer, rowsOf, stretch } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import type { SamuraiGeometry } from '../sakura/native-catalog.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import {
  clearFlecks,
  columnsOf,
  groupsOf,
  isNeck,
  isNoLine,
  largestOf,
  rowsWith,
  stretchesOf,
  without,
} from '../sakura/samurai-pixels.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';
import type { DressingRoom } from './dressing-room.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';

/** Measures neck, hips and legs of the samurai in a frame, to fit clothes that were made for ordinary bodies. */

export type Dot = readonly [x: number, y: number];

export interface FrameAnatomy extends SamuraiGeometry {
  /** `headBox` as measured. The other one is complete even where a helmet shows only a strip of the face. */
  nativeHeadBox: Box;
  neck: Dot;
  /** The row where the head ends and a coat begins. */
  shoulder: number;
  waist: number;
  hipCenter: number;
  hipWidth: number;
}

/** An ordinary head, and how far it is moved to the samurai's neck. */
export interface HeadFit {
  image: Layer;
  dx: number;
  dy: number;
  sourceCenter: number;
  scale: number;
}

const WHITE = 0xffffffff;
const WIDEST_HIPS = 42;
/** The row below the chin of an ordinary person, and the tallest head that fits on a samurai. */
export const CHIN_ROW = 51;
const TALLEST_HEAD = 38;

export const mean = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length;

const topOf = ({ frame }: SamuraiMoment, piece: string): number => frame.parts[piece]?.layers[0]?.y ?? 0;

/** The last row of the belt but one. */
function waistOf({ frame, key }: SamuraiMoment): number {
  const belt = frame.parts.sakuraBelt?.layers[0];
  if (!belt?.atlasImage) throw new Error(`${key} has no belt to measure`);
  return (belt.y ?? 0) + belt.atlasImage[3] - 2;
}

export async function anatomyOf(
  room: DressingRoom,
  loadout: SakuraLoadout,
  moment: SamuraiMoment,
): Promise<FrameAnatomy> {
  const { geometry } = moment;
  const bare = without(copyOf(await room.bareBody(loadout, moment)), geometry.cut);
  const trunk = without(copyOf(bare), geometry.arms);
  const waist = waistOf(moment);
  const [x, y, width, height] = geometry.headBox;
  const headBox: Box = height < 8 ? [x, 21, width, 28] : [x, y, width, height];
  const shoulder = headBox[1] + headBox[3];
  return {
    ...geometry,
    nativeHeadBox: geometry.headBox,
    headBox,
    shoulder,
    waist,
    neck: neckOf(bare, x + width / 2) ?? [headBox[0] + headBox[2] / 2, shoulder],
    ...hipsOf(trunk, Math.max(topOf(moment, 'sakuraArmor') || 49, waist - 4), waist + 3, geometry.torsoCenter),
  };
}

/** Anything narrower at the waist isn't the body. */
const NARROWEST = 8;

/** Measures the hips of a body without arms, from the wider side, as an arm may have hidden the other. */
export function hipsOf(
  body: Layer,
  from: number,
  to: number,
  centre: number,
): Pick<FrameAnatomy, 'hipCenter' | 'hipWidth'> {
  let reach = 0;
  for (let y = from; y <= Math.min(body.height - 1, to); y++)
    for (const [left, right] of stretchesOf(columnsOf(body, y, isNoLine)))
      if (right - left + 1 >= NARROWEST) reach = Math.max(reach, centre - left, right + 1 - centre);
  return { hipCenter: centre, hipWidth: reach ? Math.min(WIDEST_HIPS, 2 * reach) : 26 };
}

/** The position where the skin below the face is narrowest; of equal rows the lower one. */
export function neckOf(body: Layer, seed: number): Dot | undefined {
  let neck: Dot | undefined;
  let narrowest = 18;
  for (let y = 47; y <= CHIN_ROW; y++) {
    const skin = columnsOf(body, y, isNeck).filter((x) => x >= Math.floor(seed - 15) && x <= seed + 15);
    if (skin.length < 2 || skin.length > narrowest) continue;
    narrowest = skin.length;
    neck = [mean(skin), y + 1];
  }
  return neck;
}

/** The player's ordinary head, moved to a neck; undefined if there is no art for it. */
export async function ordinaryHead(
  room: DressingRoom,
  loadout: SakuraLoadout,
  direction: string,
  [neckX, neckY]: Dot,
): Promise<HeadFit | undefined> {
  const { skin, appearance } = loadout;
  const cut = await room.shared(`head ${skin} ${direction} ${colorSignature(appearance)}`, async () => {
    const standing = await room.standing(loadout, direction);
    return standing && cutHead(await room.person(standing.frame, appearance));
  });
  return cut && { ...cut, dx: nearest(neckX - cut.sourceCenter), dy: nearest(neckY - CHIN_ROW) };
}

function cutHead(person: Layer): Pick<HeadFit, 'image' | 'sourceCenter' | 'scale'> | undefined {
  const { width } = person;
  const isWhole = (group: number[]): boolean =>
    group.every((i) => i >= width && i % width !== 0 && i % width !== width - 1);
  const group = largestOf(groupsOf(person, { to: CHIN_ROW }).filter(isWhole));
  if (!group) return undefined;
  const head = blank();
  for (const i of group) head.pixels[i] = person.pixels[i]!;
  const [left, top, wide, tall] = bounds(head)!;
  const necks = [50, 49, 48, 47, 46].map((y) => columnsOf(head, y, isNeck));
  const sourceCenter = mean(necks.find(({ length }) => length) ?? [left, left + wide - 1]);
  const scale = Math.min(1, TALLEST_HEAD / tall);
  const place = [sourceCenter + scale * (left - sourceCenter), CHIN_ROW - scale * tall, scale * wide, scale * tall];
  return { image: stretch(blank(), head, [left, top, wide, tall], place as Box), sourceCenter, scale };
}

const LEGS = {
  pants: { piece: 'sakuraPants', smallest: 96 },
  feet: { piece: 'sakuraFeet', smallest: 12 },
} as const;

export type LegSlot = keyof typeof LEGS;

/** A mask of the legs in this frame, or of the feet. */
export async function legMask(
  room: DressingRoom,
  moment: SamuraiMoment,
  anatomy: FrameAnatomy,
  slot: LegSlot,
): Promise<Layer> {
  const { piece, smallest } = LEGS[slot];
  const legs = rowsOf(await room.art.piece(moment, piece), anatomy.waist, 192);
  if (slot === 'pants') closeLegs(legs, await room.art.source(moment), anatomy);
  return clearFlecks(legs, smallest);
}

/** Extends the legs up to the hips, where armour hides them, and closes holes left by items on the belt. */
function closeLegs(legs: Layer, source: Layer, { hipCenter, hipWidth, waist }: FrameAnatomy): void {
  const { width, pixels } = legs;
  const { rows, filled } = rowsWith(legs);
  const first = filled[0];
  if (first === undefined) return;
  const fill = (x: number, y: number): void => {
    const i = y * width + x;
    if (x >= 0 && x < width && alphaOf(source.pixels[i]!)) pixels[i] = WHITE;
  };
  const hips = Math.min(36, Math.max(26, hipWidth + 8)) / 2;
  const [firstLeft, firstRight] = [rows[first]![0]!, rows[first]!.at(-1)!];
  const covered = new Set(rows[first]);
  for (let y = waist; y < first; y++) {
    const down = (y - waist) / Math.max(1, first - waist);
    const left = nearest(hipCenter - hips + (firstLeft - hipCenter + hips) * down);
    const right = nearest(hipCenter + hips + (firstRight - hipCenter - hips) * down);
    for (let x = left; x <= right; x++) {
      const below = nearest(firstLeft + ((x - left) / Math.max(1, right - left)) * (firstRight - firstLeft));
      if (down < 0.65 || covered.has(below)) fill(x, y);
    }
  }
  for (let y = first; y <= filled.at(-1)!; y++) {
    const row = rows[nearestRow(filled, y)]!;
    for (let x = row[0]!; x <= row.at(-1)!; x++) fill(x, y);
  }
}
