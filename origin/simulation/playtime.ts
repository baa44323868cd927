import { dailyLoginView } from '../../shared/progress/daily-login.ts';
import { loginDay, loginRewardView } from '../../shared/progress/login-rewards.ts';
import type { Game, Player } from './game.ts';

const MINUTE = 60_000;

/** Counts the time that somebody plays today, and shows it to them by the minute. */
export function countPlaytime(game: Game, ms: number): void {
  for (const player of game.players.values()) {
    const { day, milliseconds, claimed } = loginRewardView(player.supplies, game.time);
    const played = milliseconds + ms;
    player.supplies = { ...player.supplies, loginRewards: { day, milliseconds: played, claimed } };
    const shown = player.self.loginRewards as { day: number } | undefined;
    const minutePassed = Math.floor(played / MINUTE) > Math.floor(milliseconds / MINUTE);
    if (minutePassed || shown?.day !== loginDay(game.time)) showSupplies(player, game.time);
  }
}

export function showSupplies(player: Player, now: number): void {
  player.self.loginRewards = loginRewardView(player.supplies, now);
  player.self.dailyLoginRewards = dailyLoginView(player.supplies, now);
}
