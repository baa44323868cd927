import { isSafePosition } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { postpone } from '../postpone.ts';

/** How long a page may take to show the place. */
const PATIENCE_MS = 20_000;

/** How much longer companions and rivals wait for a page that is loading, and how long it may say nothing meanwhile. */
const LOADING_MS = 20_000;
const SILENT_MS = 10_000;

/** What is added to the time that a player may be away: nothing unless their page is being opened again. */
export function loadingTime({ everybody, time }: Game, id: string): number {
  const { awaySince = Infinity, expectedAt = 0, heardAt = 0 } = everybody[id] ?? {};
  return expectedAt > awaySince && time - Math.max(expectedAt, heardAt) < SILENT_MS ? LOADING_MS : 0;
}

/**
 * Protects a player whose page is gone or doesn't show the place yet: nothing notices or strikes them. Their time
 * stands still until the page shows the place or they act, so that they gain nothing by it.
 */
export function awaitPage(player: Player, now: number): void {
  const { self } = player;
  player.awaySince ??= now;
  player.strikesAt = undefined;
  player.protectedUntil = now + PATIENCE_MS;
  self.opening = true;
  self.warpProtected = !isSafePosition(self);
}

/** Ends the protection; whatever was running continues from where it stood. */
export function arrive(player: Player, now: number): void {
  const { self, awaySince = now } = player;
  self.opening = self.warpProtected = false;
  player.awaySince = undefined;
  if (now > awaySince) goOn(player, now - awaySince);
}

/** Moves what was running on by the time away. Only sleep went on meanwhile. */
function goOn(player: Player, ms: number): void {
  const { self, career, companions = [], reload } = player;
  const { action, training, restaurantMeal, pendingConsumable, buffs } = self;
  const busy = [action, reload, training, restaurantMeal, pendingConsumable];
  postpone([player, self, ...busy, ...buffs, ...companions], ms);
  if (!career) return;
  postpone([career, career.swing, ...career.effects], ms);
  for (const skill in career.readyAt) career.readyAt[skill]! += ms;
}
