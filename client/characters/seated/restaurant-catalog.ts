import { MEAL_MS } from '../../../shared/body/meal-time.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import type { HairSheets } from '../hair-patches.ts';

/** Meals at a restaurant table. Diner, table and plate are one picture, with its 40 frames on a sheet. */

export const MEAL = { frames: 40, columns: 8, side: 192, durationMs: MEAL_MS } as const;

/** The frame of a meal at a table; -1 before and after it, and for players who eat standing. */
export function restaurantEatingFrame(action: CharacterView['action'], now: number): number {
  const { type, mealAtTable, at = 0, until = 0 } = action ?? {};
  if (type !== 'eat' || !mealAtTable || now < at || now >= until) return -1;
  return Math.min(MEAL.frames - 1, Math.floor(((now - at) / Math.max(1, until - at)) * MEAL.frames));
}

export const EATING_CATALOG = '/assets/kaprao-picnic-v2/catalog.json';

export interface EatingSheet {
  sheet: string;
  sha256: string;
}

export interface EatingCatalog {
  provider: string;
  reviewed: boolean;
  frameCount: number;
  durationMs: number;
  /** For diners who aren't painted together with their table, see `RestaurantEatingPainter.seat`. */
  furniture: Record<'stool' | 'table', EatingSheet>;
  /** The diner without clothes, which `WornGear` adds. */
  skins: Record<'male' | 'female', { clips: { base: EatingSheet }; hair?: HairSheets }>;
}

export const sheetFrame = ({ sheet, sha256 }: EatingSheet): FrameRecord => ({ path: sheet, sha256 });
