import { spendGold, spendableGold } from '../../../shared/economy/activity-gold.ts';
import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { FASHIONS, visibleEquipment } from '../../../shared/items/customization.ts';
import { isGradedEquipment } from '../../../shared/items/equipment-kinds.ts';
import { canReceive, goldRoom, inventoryWeight } from '../../../shared/items/inventory.ts';
import { rollRarity } from '../../../shared/items/item-progression.ts';
import { publicEquipment } from '../../../shared/items/player-equipment.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { grouped } from '../../../shared/kit/numbers.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Equipment, ItemUnit } from '../../../shared/types/item.ts';
import { newId, type Game, type Player, type Self } from '../game.ts';

/**
 * Units as they are kept. Neither their list nor one of them is ever changed in place, as pages hear only of what has
 * been replaced; freezing makes sure of it.
 */
export function keptUnits(units: readonly ItemUnit[]): ItemUnit[] {
  for (const unit of units) Object.freeze(unit);
  return Object.freeze(units) as ItemUnit[];
}

/** Replaces the bag. */
export function carry(self: Self, units: readonly ItemUnit[]): void {
  self.inventory = keptUnits(units);
}

const weighed = new WeakMap<readonly ItemUnit[], number>();

/** Weight in grams; cached, as lists of units are replaced and never changed. */
export function weightOf(units: readonly ItemUnit[]): number {
  const known = weighed.get(units);
  if (known !== undefined) return known;
  const grams = inventoryWeight(units);
  weighed.set(units, grams);
  return grams;
}

/** Makes a new unit. Equipment gets its rarity here, for good. */
export function mint(game: Game, type: string, stamps: Partial<ItemUnit> = {}): ItemUnit {
  const definition = own(ITEMS, type);
  return {
    id: newId(game),
    type,
    ...(isGradedEquipment(definition) && !stamps.rarity && { rarity: rollRarity(game.random) }),
    ...(definition?.kind === 'material' && { materialSaleVersion: 1 }),
    ...stamps,
  };
}

export const mintMany = (game: Game, types: readonly string[]): ItemUnit[] => types.map((type) => mint(game, type));

export const hasRoom = (
  { inventory, capacity, maxWeight, coins, equipment }: Self,
  units: readonly ItemUnit[],
): boolean => canReceive(inventory, units, capacity, maxWeight, coins, equipment);

/** Whether the bag takes what is bought: the price leaves it first, and gold has its weight. */
export const hasRoomFor = (self: Self, units: readonly ItemUnit[], price: number): boolean =>
  hasRoom({ ...self, coins: Math.max(0, spendableGold(self) - price) }, units);

export const roomForGold = ({ inventory, maxWeight, coins, equipment }: Self): number =>
  goldRoom(inventory, maxWeight, coins, equipment);

/** What a player reads who asks for more gold than they can carry. */
export const goldTooHeavy = (room: number): string => (room > 0 ? `แบกเพิ่มได้อีก ${grouped(room)} ทอง` : 'แบกทองเพิ่มไม่ไหว');

export const receive = (self: Self, units: readonly ItemUnit[]): void => carry(self, [...self.inventory, ...units]);

export function remove(self: Self, ids: Iterable<string>): void {
  const gone = new Set(ids);
  carry(
    self,
    self.inventory.filter(({ id }) => !gone.has(id)),
  );
}

export function replace(self: Self, unit: ItemUnit): void {
  carry(
    self,
    self.inventory.map((held) => (held.id === unit.id ? unit : held)),
  );
}

export const unitOf = ({ inventory }: Self, id: unknown): ItemUnit | undefined =>
  inventory.find((unit) => unit.id === id);

/** Takes the price; returns false if the player can't pay it. */
export function pay(self: Self, price: number): boolean {
  if (spendableGold(self) < price) return false;
  spendGold(self, price);
  return true;
}

export function wear({ self }: Player, equipment: Equipment): void {
  self.equipment = equipment;
  showClothes(self);
}

/** Updates what others see of the player's gear and fashion. */
export function showClothes(self: Self): void {
  self.look = visibleEquipment(self, ITEMS);
  self.equipmentVisuals = resolveEquipmentVisuals(self, ITEMS, FASHIONS);
  self.wornEquipment = publicEquipment(self, ITEMS);
}
