import { isSafePosition } from '../../../shared/world/world.ts';
import type { Player } from '../game.ts';

/** The longest that anybody is left in peace behind a loading screen. */
const OPENING_MS = 20_000;
/** Whom no enemy has had in sight for so long has got away. */
const HUNTED_MS = 5000;
/** And after this time the fight is over. */
const FIGHT_MS = 60_000;

/** Nobody notices or strikes somebody who doesn't see the place yet, until their page shows it or they act. */
export function awaitPage(player: Player, now: number): void {
  player.protectedUntil = now + OPENING_MS;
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
export function interrupt(player: Player, by: 'leaving' | 'entering', now: number): void {
  if (wasHunted(player, now, FIGHT_MS)) {
    if (player.spared?.includes(by)) return;
    player.spared = [...(player.spared ?? []), by];
  }
  awaitPage(player, now);
}
