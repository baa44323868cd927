import { planPickup } from '../../../shared/items/inventory.ts';
import { itemRarity, RARITIES } from '../../../shared/items/item-progression.ts';
import { ITEMS, RULES } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Position } from '../../../shared/types/world.ts';
import { distance, sameMap } from '../../../shared/world/world.ts';
import { receive, roomForGold } from './bag.ts';
import { isAwake, newId, type Game, type Pile, type Player } from '../game.ts';
import { reachesBag, stow, whyLeft } from '../garage/cargo.ts';
import { listUnits, sound, tell, tellPickup } from '../tell.ts';
import { isBeside } from '../moving/steps.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** All piles on the ground. They are saved with the city. */
export const pilesOf = (game: Game): Pile[] => (game.city.piles ??= []);

type NewPile = Pick<Pile, 'kind' | 'label' | 'owner'> & {
  items: ItemUnit[];
  coins?: number;
  locked: number;
  life: number;
};

export function drop(game: Game, { mapId, channel, x, y }: Position, pile: NewPile): void {
  const { locked, life, coins = 0, ...rest } = pile;
  if (!rest.items.length && !coins) return;
  const now = game.clock();
  const time = { lockedUntil: now + locked, until: now + life, waited: undefined };
  const at = { mapId, ...(channel && { channel }), x, y };
  const near = pilesOf(game).find(
    ({ kind, owner, ...other }) =>
      kind === 'loot' &&
      rest.kind === 'loot' &&
      owner === rest.owner &&
      sameMap(other, at) &&
      distance(other, at) <= RULES.lootMergeRadius,
  );
  if (near) assign(near, time, { items: rarestFirst([...near.items, ...rest.items]), coins: near.coins + coins });
  else pilesOf(game).push({ id: newId(game), ...at, ...rest, coins, ...time });
}

const GRADES = Object.keys(RARITIES);
const gradeOf = (unit: ItemUnit): number => GRADES.indexOf(itemRarity(unit, own(ITEMS, unit.type)));

/** A box under somebody who fights on one spot for hours holds far more than they can carry. */
const rarestFirst = (units: readonly ItemUnit[]): ItemUnit[] => [...units].sort((a, b) => gradeOf(b) - gradeOf(a));

/** Gives units to a player; those that don't fit into the bag lie at their feet. Returns those in the bag. */
export function give(game: Game, player: Player, units: readonly ItemUnit[]): readonly ItemUnit[] {
  const { self } = player;
  const { taken, remaining } = planPickup(
    self.inventory,
    units,
    self.capacity,
    self.maxWeight,
    self.coins,
    self.equipment,
  );
  receive(self, taken);
  const label = 'ของของคุณ';
  drop(game, self, {
    kind: 'loot',
    label,
    owner: player.id,
    items: remaining,
    locked: RULES.lootLife,
    life: RULES.lootLife,
  });
  if (remaining.length) tell(game, player, `สัมภาระเต็ม วางไว้ที่เท้าคุณ: ${listUnits(remaining).join(' · ')}`, 'danger');
  return taken;
}

/** The pile with this id, if the player can reach it. */
export const pileHere = (game: Game, { self }: Player, id: unknown): Pile | undefined =>
  pilesOf(game).find((pile) => pile.id === id && sameMap(pile, self));

export const mayTake = ({ owner, lockedUntil }: Pile, { id }: Player, now: number): boolean =>
  !owner || owner === id || lockedUntil <= now;

/** Takes units from a pile as far as there is room where the player can reach; says whether anything was taken. */
export function take(game: Game, player: Player, pile: Pile, wanted: readonly ItemUnit[], gold: boolean): boolean {
  const { inventory, capacity, maxWeight, coins, equipment } = player.self;
  const stowed = stow(player, wanted);
  const { taken, remaining } = planPickup(inventory, wanted, capacity, maxWeight, coins, equipment);
  // Whoever fell and lost their backpack has no room for it before they wear it again.
  const fell = pile.kind === 'corpse' && pile.owner === player.id;
  const packs = fell ? remaining.filter(({ type }) => own(ITEMS, type)?.kind === 'bag') : [];
  const bagged = reachesBag(player) ? [...taken, ...packs] : [];
  const found = bring(game, player, pile, bagged, gold, stowed);
  const left = wanted.filter((unit) => pile.items.includes(unit));
  if (found && (left.length || (gold && pile.coins))) tell(game, player, whyLeft(player, left), 'danger');
  return found;
}

/** Moves units that fit from a pile into the bag, as pets do wherever their owner sits. */
export function bring(
  game: Game,
  player: Player,
  pile: Pile,
  bagged: readonly ItemUnit[],
  gold: boolean,
  stowed: readonly ItemUnit[] = [],
): boolean {
  const { self } = player;
  const gone = new Set([...bagged, ...stowed]);
  pile.items = pile.items.filter((unit) => !gone.has(unit));
  receive(self, bagged);
  const coins = gold ? Math.min(pile.coins, roomForGold(self)) : 0;
  pile.coins -= coins;
  self.coins += coins;
  if (!pile.items.length && !pile.coins) game.city.piles = pilesOf(game).filter((other) => other !== pile);
  tellPickup(game, player, bagged, coins);
  const pickups = listUnits(stowed).map((text) => `${text} · ใต้เบาะ`);
  if (pickups.length) tell(game, player, `ได้รับ ${pickups.join(' · ')}`, 'good', { pickups });
  const found = gone.size > 0 || coins > 0;
  if (found) sound(game, player, 'loot');
  return found;
}

/** Removes old piles. A player's own loot lasts longer while they have no page; once they left, others may take it. */
export function clearPiles(game: Game, ms: number): void {
  for (const pile of pilesOf(game)) {
    const { owner, waited = 0 } = pile;
    const player = owner && game.players.get(owner);
    // Whoever changes the channel finds their body there.
    if (player && pile.kind === 'corpse') pile.channel = player.self.channel;
    if (!owner || (player && isAwake(player)) || waited >= RULES.awaitedMs) continue;
    pile.waited = waited + ms;
    pile.until += ms;
    if (player) pile.lockedUntil += ms;
  }
  if (pilesOf(game).some(({ until }) => until <= game.time))
    game.city.piles = pilesOf(game).filter(({ until }) => until > game.time);
}

/** Shows an opened pile as long as the player stands beside it. */
export function showLoot(game: Game): void {
  for (const player of game.players.values()) {
    const { self } = player;
    if (!self.lootWindow) continue;
    const pile = pileHere(game, player, self.lootWindow.id);
    if (pile && isBeside(self, pile)) self.lootWindow = lootView(pile);
    else closeLoot(self);
  }
}

/** Units that an opened box shows at a time; the next ones follow as these are taken. */
const SHOWN = 100;

/** The first units of every kind, so that a full box hides no kind behind hundreds of another. */
function shownOf(units: readonly ItemUnit[]): readonly ItemUnit[] {
  if (units.length <= SHOWN) return units;
  const counts = new Map<string, number>();
  const numbered = units.map((unit, at) => {
    const nth = counts.get(unit.type) ?? 0;
    counts.set(unit.type, nth + 1);
    return { unit, at, nth };
  });
  const shown = numbered.sort((a, b) => a.nth - b.nth).slice(0, SHOWN);
  return shown.sort((a, b) => a.at - b.at).map(({ unit }) => unit);
}

export const lootView = ({ id, label, items, coins }: Pile): NonNullable<Player['self']['lootWindow']> => ({
  id,
  label,
  items: [...(coins ? [{ id: 'gold', type: 'cash', amount: coins }] : []), ...shownOf(items)],
});

export function closeLoot(self: Player['self']): void {
  self.lootWindow = null;
  if (self.interaction?.kind === 'loot') self.interaction = null;
}
