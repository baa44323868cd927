/*
 * Works out what a figure shows in the slots named by SLOT_NAMES. For a slot, a fashion piece that
 * the player owns wins over the sprite of the worn item, and a slot for which neither gives a
 * sprite is left out of the result. Player and catalog are only read.
 */
import { keysOf } from '../../kit/entries.ts';
import { own } from '../../kit/own.ts';
import type { Avatar } from '../../types/appearance.ts';
import type { Equipment, EquipmentKind, ItemDefinition, ItemUnit } from '../../types/item.ts';
import { COLORS } from './looks.ts';
import { FASHIONS, SLOT_NAMES } from './wardrobe.ts';

export interface Dressed {
  inventory?: readonly ItemUnit[] | null;
  equipment?: Equipment | null;
  /** Fashion piece by slot. */
  avatar?: Avatar | null;
  wardrobe?: readonly unknown[] | null;
}

export function wornUnit({ inventory, equipment }: Dressed, slot: EquipmentKind): ItemUnit | undefined {
  const worn = equipment?.[slot];
  // Equipment holds unit ids, not units. An empty slot, a missing inventory or an id that is not
  // in it gives undefined.
  return worn ? inventory?.find(({ id }) => id === worn) : undefined;
}

export interface VisibleItem {
  sprite: string;
  color: string;
  type: string;
  cosmetic?: true;
}

/** What is drawn in each slot. */
export function visibleEquipment(
  player: Dressed,
  catalog: Readonly<Record<string, ItemDefinition>>,
): Partial<Record<EquipmentKind, VisibleItem>> {
  const visible: Partial<Record<EquipmentKind, VisibleItem>> = {};
  for (const slot of keysOf(SLOT_NAMES)) {
    const item = wornFashion(player, slot) ?? wornSprite(wornUnit(player, slot), catalog);
    if (item) visible[slot] = item;
  }
  return visible;
}

function wornSprite(
  unit: ItemUnit | undefined,
  catalog: Readonly<Record<string, ItemDefinition>>,
): VisibleItem | undefined {
  const definition = own(catalog, unit?.type);
  if (!unit || !definition?.sprite) return undefined;
  // An empty colour string on the unit falls through to the definition's colour too.
  return { sprite: definition.sprite, color: unit.color || definition.color || COLORS.olive, type: unit.type };
}

function wornFashion({ avatar, wardrobe }: Dressed, slot: EquipmentKind): VisibleItem | undefined {
  const worn = avatar?.[slot];
  const piece = own(FASHIONS, worn?.type);
  // The piece must belong to this very slot and its type must be in the wardrobe; otherwise
  // undefined lets the worn item show.
  if (!worn?.type || piece?.slot !== slot || !wardrobe?.includes(worn.type)) return undefined;
  return { sprite: piece.sprite, color: worn.color ?? COLORS.olive, type: worn.type, cosmetic: true };
}
