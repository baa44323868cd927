import { isSafePosition } from '../../../shared/world/world.ts';
import type { Player } from '../game.ts';

/** How long anybody is left in peace at most: on the way back to a page, and behind its loading screen. */
const PEACE_MS = { leaving: 40_000, entering: 20_000 };
/** Whom no enemy has had in sight for so long has got away. */
const HUNTED_MS = 5000;
/** And after this time the fight is over. */
const FIGHT_MS = 60_000;

/** Nobody notices or strikes somebody who doesn't see the place yet, until their page shows it or they act. */
export function awaitPage(player: Player, now: number, by: keyof typeof PEACE_MS = 'entering'): void {
  player.protectedUntil = now + PEACE_MS[by];
  showPeace(player, now);
}

/** From now on they see what comes at them. */
export function arrive(player: Player): void {
  player.protectedUntil = 0;
  showPeace(player, 0);
}

export function showPeace({ self, protectedUntil }: Player, now: number): void {
  self.opening = protectedUntil > now;
  self.warpProtected = self.opening && !isSafePosition(self);
}

/** Somebody is after them. */
export function beset(player: Player, now: number): void {
  if (!wasHunted(player, now, FIGHT_MS)) player.spared = [];
  player.huntedAt = now;
}

const wasHunted = ({ huntedAt = -Infinity }: Player, now: number, within: number): boolean => now - huntedAt < within;

export const isHunted = (player: Player, now: number): boolean => wasHunted(player, now, HUNTED_MS);

/** A page that opens anew interrupts a fight once: nobody rests from it, or gets away, by doing so again and again. */
export function interrupt(player: Player, by: keyof typeof PEACE_MS, now: number): void {
  if (wasHunted(player, now, FIGHT_MS)) {
    if (player.spared?.includes(by)) return;
    player.spared = [...(player.spared ?? []), by];
  }
  awaitPage(player, now, by);
}
