import type { EquipmentKind } from '../../shared/types/item.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { type Direction, TURNS } from '../renderer/directions.ts';

/**
 * The layout of gear sheets for the base sprites. A sheet shows one item on one body, with a cell for every frame of
 * every clip, cropped to the area that the item ever covers.
 */

export const WORN_DIRECTIONS: readonly Direction[] = TURNS;

/** Clips in their order on a sheet, with the number of frames for each direction and of directions. */
export const CLIPS = {
  stand: { length: 1, facings: 8 },
  walk: { length: 8, facings: 8 },
  attack: { length: 8, facings: 8 },
  eat: { length: 16, facings: 1 },
  bandage: { length: 9, facings: 3 },
  fish: { length: 40, facings: 1 },
  swing: { length: 8, facings: 8 },
  reload: { length: 4, facings: 8 },
  meal: { length: 40, facings: 1 },
} as const;

export type WornClip = keyof typeof CLIPS;
export const WORN_CLIPS = Object.keys(CLIPS) as WornClip[];

const count = (clip: WornClip): number => CLIPS[clip].length * CLIPS[clip].facings;
const starts = Object.fromEntries(
  WORN_CLIPS.map((clip, i) => [clip, WORN_CLIPS.slice(0, i).reduce((sum, earlier) => sum + count(earlier), 0)]),
) as Record<WornClip, number>;

export const WORN_CELLS = WORN_CLIPS.reduce((sum, clip) => sum + count(clip), 0);
export const WORN_COLUMNS = 16;

/** Index of a frame's cell. `facing` counts only the directions that the clip has. */
export const wornCell = (clip: WornClip, facing: number, frame: number): number =>
  starts[clip] + facing * CLIPS[clip].length + frame;

/** The frame that each cell shows, in order. */
export const wornMoments = (): { clip: WornClip; facing: number; frame: number }[] =>
  WORN_CLIPS.flatMap((clip) =>
    Array.from({ length: count(clip) }, (_, i) => ({
      clip,
      facing: Math.floor(i / CLIPS[clip].length),
      frame: i % CLIPS[clip].length,
    })),
  );

/** The standing frames are the first cells of a sheet, and a small file of their own. */
export const STANDING = CLIPS.stand.facings;
export const standingRow = (sheet: string): string => sheet.replace('/worn-gear-v1/', '/worn-standing-v1/');

/** Body frames are drawn at twice the size of the gear's cells. */
export const WORN_SCALE = 2;

export interface WornSheet extends FrameRecord {
  sha256: string;
  /** Left, top, width and height of every cell in a frame of 96 × 96 pixels. */
  box: [left: number, top: number, width: number, height: number];
}

export interface WornItem {
  slot: EquipmentKind;
  sheets: Record<'male' | 'female', WornSheet>;
}

export interface WornCatalog {
  /** Slots from the lowest layer to the highest. */
  order: readonly EquipmentKind[];
  items: Record<string, WornItem>;
}

export type Cut = readonly [x: number, y: number, width: number, height: number, left: number, top: number];

/** Addresses one cell of a sheet: the sheet's path, the area to cut out, and its position in a frame. */
export function cellAddress(
  { path, box: [left, top, width, height] }: Pick<WornSheet, 'path' | 'box'>,
  cell: number,
): string {
  const [x, y] = [(cell % WORN_COLUMNS) * width, Math.floor(cell / WORN_COLUMNS) * height];
  return cutAddress(path, [x, y, width, height, left, top]);
}

export const cutAddress = (path: string, cut: Cut): string => `${path}#${cut.join()}`;

export function readCell(address: string): { path: string; cut: Cut | undefined } {
  const [path = '', cell] = address.split('#');
  if (!cell) return { path, cut: undefined };
  const [x = 0, y = 0, width = 0, height = 0, left = 0, top = 0] = cell.split(',').map(Number);
  return { path, cut: [x, y, width, height, left, top] };
}

/** The address of another cell on the same sheet; undefined for pictures without cells. */
export function atMoment(address: string, cell: number): string | undefined {
  const { path, cut } = readCell(address);
  if (!cut) return undefined;
  const [, , width, height, left, top] = cut;
  return cellAddress({ path, box: [left, top, width, height] }, cell);
}
