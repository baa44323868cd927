import { isSafePosition } from '../../../shared/world/world.ts';
import type { Player } from '../game.ts';
import { postpone } from '../postpone.ts';

/** How long a page may take to show the place. */
const PATIENCE_MS = 20_000;

/** What is somebody's own waits for so long in all while no page of theirs shows them the city. */
export const KEPT_MS = 600_000;

/**
 * Whoever has no page, or one that doesn't show the place yet, is neither noticed nor struck, and wins nothing by
 * it: their time stands still until their page shows the place, or they act.
 */
export function awaitPage(player: Player, now: number): void {
  const { self } = player;
  player.awaySince ??= now;
  player.protectedUntil = now + PATIENCE_MS;
  self.opening = true;
  self.warpProtected = !isSafePosition(self);
}

/** From now on they see what comes at them, and everything goes on from where it stood. */
export function arrive(player: Player, now: number): void {
  const { self, awaySince = now } = player;
  self.opening = self.warpProtected = false;
  player.awaySince = undefined;
  if (now > awaySince) goOn(player, now - awaySince);
}

/** Only sleep does its work without them. */
function goOn(player: Player, ms: number): void {
  const { self, career, companions = [], reload } = player;
  const { action, training, restaurantMeal, pendingConsumable, buffs } = self;
  const busy = [action, reload, training, restaurantMeal, pendingConsumable];
  postpone([player, self, ...busy, ...buffs, ...companions], ms);
  if (!career) return;
  postpone([career, career.swing, ...career.effects], ms);
  for (const skill in career.readyAt) career.readyAt[skill]! += ms;
}
