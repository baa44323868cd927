import { fitnessProgression } from './fitness.ts';

const TILES_TO_EXHAUST = 500;

/** Tiles that a rested beginner can walk until exhausted. */
export const WALK_FATIGUE = Object.freeze({ tilesToExhaust: TILES_TO_EXHAUST, perTile: 100 / TILES_TO_EXHAUST });

/** Fatigue above this weakens the player. */
export const HEAVY_FROM = 80;

/** `drainPercent` is the sum of what gear and effects change; at most 70 % of the cost can be saved. */
export function walkingFatigueCost(tiles: number, fitnessXp?: number | null, drainPercent?: number | null): number {
  const beginner = 1 - fitnessProgression(0).fatigueReduction;
  const retention = (1 - fitnessProgression(fitnessXp).fatigueReduction) / beginner;
  return Math.max(0, tiles) * WALK_FATIGUE.perTile * retention * Math.max(0.3, 1 + (drainPercent ?? 0));
}

export const exhausted = (fatigue: number): boolean => fatigue >= 100;

/** 0 up to heavy fatigue, rising to 1 when exhausted. */
export const fatigueSeverity = (fatigue: number): number =>
  Number.isFinite(fatigue) ? Math.min(1, Math.max(0, (fatigue - HEAVY_FROM) / (100 - HEAVY_FROM))) : 0;

export const fatigueSpeedMultiplier = (fatigue: number): number => 1 - 0.5 * fatigueSeverity(fatigue);

export const fatigueHpMultiplier = fatigueSpeedMultiplier;

/** Any fatigue above 0 shows as at least 0.1 %. */
export function fatiguePercentLabel(fatigue: number): string {
  if (fatigue > 0 && fatigue < 1) return `${Math.max(0.1, Math.round(fatigue * 10) / 10).toFixed(1)}%`;
  return `${Math.round(fatigue)}%`;
}

export function fatigueDebuff(fatigue: number): { name: string; effect: string } | undefined {
  if (!(fatigue > HEAVY_FROM)) return undefined;
  const loss = Math.max(0.1, Math.round(fatigueSeverity(fatigue) * 500) / 10);
  return {
    name: exhausted(fatigue) ? 'เหนื่อยล้าเต็ม 100%' : 'เหนื่อยมาก',
    effect: `ความเร็วเดิน / HP สูงสุด −${loss}%`,
  };
}
