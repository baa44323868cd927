import type { WorldEvent } from '../../shared/types/events.ts';
import type { MessageKind, PlayerMessage } from '../../shared/types/self.ts';
import type { Position } from '../../shared/types/world.ts';
import { own } from '../../shared/kit/own.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { newId, type Game, type Player } from './game.ts';

const KEPT = 20;

/** Sends one player a message, which their page shows once. */
export function tell(
  game: Game,
  { self }: Player,
  text: string,
  kind: MessageKind = 'info',
  more: Partial<PlayerMessage> = {},
): void {
  const message = { id: newId(game), at: game.clock(), text, kind, ...more };
  self.messages = [...self.messages.slice(1 - KEPT), message];
}

/**
 * Gives messages from while the page was gone the current time, since pages show only new ones. A page that closed before
 * it showed anything has read none.
 */
export function catchUp({ self, heardAt = Infinity, awaySince = Infinity }: Player, now: number): void {
  const readAt = Math.min(heardAt, awaySince);
  if (self.messages.some(({ at }) => at > readAt))
    self.messages = self.messages.map((message) => (message.at > readAt ? { ...message, at: now } : message));
}

/** Adds an event that everybody nearby sees or hears. */
export function happen(game: Game, type: string, at: Position, more: Partial<WorldEvent> = {}): void {
  const { mapId, channel, x, y } = at;
  const place = { mapId, ...(channel && { channel }), x, y };
  game.events.push(Object.freeze({ id: newId(game), type, at: game.clock(), ...place, ...more }));
}

/** Plays a sound at a player; those who stand near hear it too. */
export const sound = (game: Game, { id, self }: Player, cue: string): void =>
  happen(game, 'sound', self, { actor: id, cue });

export const nameOf = (type: string): string => own(ITEMS, type)?.name ?? type;

/** Texts for received things, one for each kind. */
export function listUnits(units: readonly ItemUnit[], coins = 0): string[] {
  const counts = new Map<string, number>();
  for (const { type } of units) counts.set(type, (counts.get(type) ?? 0) + 1);
  const gold = coins ? [`ทอง +${coins}`] : [];
  return [...gold, ...[...counts].map(([type, count]) => `${nameOf(type)} ×${count}`)];
}

export function tellPickup(game: Game, player: Player, units: readonly ItemUnit[], coins = 0): void {
  const pickups = listUnits(units, coins);
  if (pickups.length) tell(game, player, `ได้รับ ${pickups.join(' · ')}`, 'good', { pickups });
}
