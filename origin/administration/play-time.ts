import { thaiDate } from '../../shared/economy/thai-day.ts';
import type { Game } from '../simulation/game.ts';

/** Who spent how long in the city on which day of Bangkok. */

export interface PlayTime {
  startedAt: number;
  /** Milliseconds by date and player. */
  days: Record<string, Record<string, number>>;
}

const KEPT_DAYS = 31;

const dateOf = (now: number): string => thaiDate(now).toISOString().slice(0, 10);

const playTimeOf = (game: Game): PlayTime => (game.city.playTime ??= { startedAt: game.time, days: {} });

/** When the city began to write down what its players do. */
export const recordsSince = (game: Game): number => playTimeOf(game).startedAt;

export function countPlayTime(game: Game, ms: number): void {
  if (!game.players.size) return;
  const { days } = playTimeOf(game);
  const today = (days[dateOf(game.time)] ??= {});
  for (const id of game.players.keys()) today[id] = (today[id] ?? 0) + ms;
  for (const day of Object.keys(days).sort().slice(0, -KEPT_DAYS)) delete days[day];
}

export function playTimeReport(game: Game) {
  const { startedAt, days } = playTimeOf(game);
  return {
    today: dateOf(game.clock()),
    startedAt,
    days: Object.entries(days).flatMap(([day, players]) =>
      Object.entries(players).map(([id, ms]) => ({ day, id, name: game.everybody[id]?.self.name ?? id, ms })),
    ),
  };
}
