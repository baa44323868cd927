import { MEAL_MS } from '../../../shared/body/food-menu.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { HairSheets } from '../hair-patches.ts';
import type { Fitted } from './rest-selections.ts';

/** Meals at a restaurant table: diner, table and plate in one picture, forty moments of it on a sheet. */

export const MEAL = { frames: 40, columns: 8, side: 192, durationMs: MEAL_MS } as const;

export const EATING_CATALOG = '/assets/kaprao-picnic-v2/catalog.json';

/** What can be worn over the diner; a vest or a jacket has clips of its own. */
export const ITEM_IDS = [
  'cap',
  'filterMask',
  'backpack',
  'explorerPack2',
  'patchedPack',
  'medicalBag',
  'silentBag',
  'boots',
  'appearance-pants-cargo',
] as const;

export const EATING_CLIPS = ['base', 'vest', 'jacket'] as const;
export type EatingClipName = (typeof EATING_CLIPS)[number];

type Dot = [x: number, y: number];

export interface EatingSheet {
  sheet: string;
  sha256: string;
}

export interface EatingClip extends EatingSheet {
  /** Where head and chest are in each frame: what was drawn for the base clip follows them. */
  anchors: { head: Dot; torso: Dot }[];
}

export interface EatingPart extends EatingSheet, Fitted {
  baseColor?: string;
}

export interface EatingCatalog {
  provider: string;
  reviewed: boolean;
  frameCount: number;
  durationMs: number;
  skins: Record<
    'male' | 'female',
    { clips: Record<EatingClipName, EatingClip>; parts: Record<string, EatingPart>; hair?: HairSheets }
  >;
}

export const sheetFrame = ({ sheet, sha256 }: EatingSheet): FrameRecord => ({ path: sheet, sha256 });
