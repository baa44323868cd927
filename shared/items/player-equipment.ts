/*
 * Reduces a player's worn units to type, rarity and enhancement by slot, for showing to others.
 */
import { keysOf } from '../kit/entries.ts';
import { own } from '../kit/own.ts';
import type { EquipmentKind, Grade, ItemDefinition } from '../types/item.ts';
import { SLOT_NAMES, wornUnit, type Dressed } from './customization.ts';
import { enhancementLevel, itemRarity } from './item-progression.ts';

export interface PublicItem {
  type: string;
  rarity: Grade;
  enhancement: number;
}

/** Worn gear as others may see it, without the bag and without ids of units. */
export function publicEquipment(
  player: Dressed,
  catalog: Readonly<Record<string, ItemDefinition>>,
): Partial<Record<EquipmentKind, PublicItem>> {
  const worn: Partial<Record<EquipmentKind, PublicItem>> = {};
  // Slots without a valid unit get no key, so the result may be empty.
  for (const slot of keysOf(SLOT_NAMES)) {
    const unit = wornUnit(player, slot);
    const definition = own(catalog, unit?.type);
    // The kind stands in for a missing slot. A type that the catalog lacks matches neither and is
    // left out.
    if (!unit || (definition?.slot ?? definition?.kind) !== slot) continue;
    worn[slot] = { type: unit.type, rarity: itemRarity(unit, definition), enhancement: enhancementLevel(unit) };
  }
  return worn;
}
