import { MEAL_MS } from '../../../shared/body/food-menu.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { HairSheets } from '../hair-patches.ts';

/** Meals at a restaurant table: diner, table and plate in one picture, forty moments of it on a sheet. */

export const MEAL = { frames: 40, columns: 8, side: 192, durationMs: MEAL_MS } as const;

export const EATING_CATALOG = '/assets/kaprao-picnic-v2/catalog.json';

interface EatingSheet {
  sheet: string;
  sha256: string;
}

export interface EatingCatalog {
  provider: string;
  reviewed: boolean;
  frameCount: number;
  durationMs: number;
  /** The diner with nothing on; clothes come from where anglers have theirs. */
  skins: Record<'male' | 'female', { clips: { base: EatingSheet }; hair?: HairSheets }>;
}

export const sheetFrame = ({ sheet, sha256 }: EatingSheet): FrameRecord => ({ path: sheet, sha256 });
