import { twoDigits } from '../kit/numbers.ts';
/** A day lasts an hour of real time: forty minutes of light, then twenty of darkness. */
export const WORLD_CYCLE_MS = 3_600_000;
export const WORLD_DAY_MS = 2_400_000;

const HALF_DAY_MINUTES = 720;

export interface DayNightState {
  phase: 'day' | 'night';
  night: boolean;
  /** Milliseconds since the cycle began. */
  elapsed: number;
  /** Milliseconds until day or night ends. */
  remainingMs: number;
  /** Time of day in the game; dawn is at 06:00. */
  clock: string;
  /** Tiles that players can see, and enemies. */
  playerSight: number;
  zombieSight: number;
}

/** The cycle follows from the time alone, so that server, pages and channels agree. */
export function worldCycle(time: number): DayNightState {
  const now = Number.isFinite(time) ? time : 0;
  const elapsed = ((now % WORLD_CYCLE_MS) + WORLD_CYCLE_MS) % WORLD_CYCLE_MS;
  const night = elapsed >= WORLD_DAY_MS;
  const into = night ? elapsed - WORLD_DAY_MS : elapsed;
  const length = night ? WORLD_CYCLE_MS - WORLD_DAY_MS : WORLD_DAY_MS;
  return {
    phase: night ? 'night' : 'day',
    night,
    elapsed,
    remainingMs: length - into,
    clock: clockText((night ? 1080 : 360) + (into / length) * HALF_DAY_MINUTES),
    playerSight: night ? 8 : 15,
    zombieSight: night ? 15 : 10,
  };
}

function clockText(worldMinutes: number): string {
  const minute = Math.floor(worldMinutes) % 1440;
  return [Math.floor(minute / 60), minute % 60].map(twoDigits).join(':');
}
