import type { EquipmentKind } from '../../shared/types/item.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { type Direction, TURNS } from '../renderer/directions.ts';

/**
 * How the gear for the base sprites is laid out. A sheet shows one thing on one body at every moment that the sprites
 * know, cut to the box in which it ever appears.
 */

export const WORN_DIRECTIONS: readonly Direction[] = TURNS;

/** The clips one after the other: how many moments each has, and for how many facings. */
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

/** The cell of a moment; `facing` counts the facings that the clip has. */
export const wornCell = (clip: WornClip, facing: number, frame: number): number =>
  starts[clip] + facing * CLIPS[clip].length + frame;

/** Every cell with the moment that it shows, in order. */
export const wornMoments = (): { clip: WornClip; facing: number; frame: number }[] =>
  WORN_CLIPS.flatMap((clip) =>
    Array.from({ length: count(clip) }, (_, i) => ({
      clip,
      facing: Math.floor(i / CLIPS[clip].length),
      frame: i % CLIPS[clip].length,
    })),
  );

/** All sides of somebody who stands are the first cells of a sheet, and a small picture of their own beside it. */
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
  /** Slots in the order in which they lie over each other. */
  order: readonly EquipmentKind[];
  items: Record<string, WornItem>;
}

export type Cut = readonly [x: number, y: number, width: number, height: number, left: number, top: number];

/** Names one cell of a sheet as a picture of its own: what is cut out, and where it lies in a frame. */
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

/** The same thing at another moment; nothing for a picture that shows one moment only. */
export function atMoment(address: string, cell: number): string | undefined {
  const { path, cut } = readCell(address);
  if (!cut) return undefined;
  const [, , width, height, left, top] = cut;
  return cellAddress({ path, box: [left, top, width, height] }, cell);
}
