import { PET_CATALOG, PET_FILTER_LEVEL, petLevel, petValue, PREMIUM_PET_ID } from '../../../shared/companions/pets.ts';
import { planPickup } from '../../../shared/items/inventory.ts';
import { isGradedEquipment } from '../../../shared/items/equipment-kinds.ts';
import { itemRarity, RARITIES } from '../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { PetFilterSettings } from '../../../shared/types/self.ts';
import { distance, sameMap } from '../../../shared/world/world.ts';
import { roomForGold } from '../goods/bag.ts';
import type { Game, Pile, Player } from '../game.ts';
import { bring, pilesOf } from '../goods/piles.ts';
import type { Companion } from './companion.ts';
import { ownerOf } from './help.ts';

const GRADES = Object.keys(RARITIES);

const CATEGORIES: Readonly<Record<string, (kind: string) => boolean>> = {
  material: (kind) => kind === 'material',
  consumable: (kind) => kind === 'consume',
  equipment: (kind) => isGradedEquipment({ kind }),
  gold: () => false,
};

/** Whether the owner's filter lets the pet pick this unit up. */
export function wants(filter: PetFilterSettings = {}, knowsKinds: boolean, unit: ItemUnit): boolean {
  const { category, grade, itemTypes, itemFilterEnabled = !!itemTypes, itemFilterMode } = filter;
  const definition = own(ITEMS, unit.type);
  if (!definition) return false;
  if (itemFilterEnabled && (itemTypes ?? []).includes(unit.type) === (itemFilterMode === 'exclude')) return false;
  if (!knowsKinds) return true;
  const fits = own(CATEGORIES, category);
  if (fits && !fits(definition.kind)) return false;
  return GRADES.indexOf(itemRarity(unit, definition)) >= GRADES.indexOf(grade ?? '');
}

interface Find {
  pile: Pile;
  units: ItemUnit[];
  gold: boolean;
}

/** How long a pet leaves alone what it found nothing in: with a full bag it would search a large box in every tick. */
const LEAVE_MS = 1000;

/** The nearest of the owner's piles with a wanted unit that fits into the bag. */
export function findLoot(game: Game, player: Player, companion: Companion): Find | undefined {
  const { self } = player;
  const { body, left } = companion;
  const id = body.type;
  const level = petLevel(ownerOf(player), id);
  const { collectRange, collectCount = 1 } = PET_CATALOG[id]!;
  const filter = own(self.petFilters ?? {}, id);
  const knowsKinds = id === PREMIUM_PET_ID || level >= PET_FILTER_LEVEL;
  const inReach = (pile: Pile): boolean =>
    pile.kind === 'loot' &&
    pile.owner === player.id &&
    sameMap(pile, self) &&
    distance(pile, self) <= petValue(collectRange, level);

  const near = pilesOf(game).filter(inReach);
  const count = near.reduce((sum, { items, coins }) => sum + items.length + coins, 0);
  if (left?.count === count && game.time < left.until) return undefined;
  for (const pile of near.sort((a, b) => distance(a, body) - distance(b, body))) {
    const gold = pile.coins > 0 && filter?.collectGold !== false && roomForGold(self) > 0;
    const wanted = pile.items.filter((unit) => wants(filter, knowsKinds, unit));
    const { taken } = planPickup(self.inventory, wanted, self.capacity, self.maxWeight, self.coins, self.equipment);
    const units = taken.slice(0, collectCount - Number(gold));
    if (gold || units.length) return { pile, units, gold };
  }
  companion.left = { count, until: game.time + LEAVE_MS };
  return undefined;
}

export const pickUp = (game: Game, player: Player, { pile, units, gold }: Find): boolean =>
  bring(game, player, pile, units, gold);
