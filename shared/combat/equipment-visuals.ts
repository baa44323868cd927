import { SAKURA_ITEMS } from '../dungeon/samurai-dungeon.ts';
import { SLOT_NAMES } from '../items/customization.ts';
import { COMMON_WEAPONS } from '../items/held-things.ts';
import type { PoseFamily } from '../items/held-things.ts';
import { COMMON_THINGS } from '../items/worn-things.ts';
import { entriesOf } from '../kit/entries.ts';
import { own } from '../kit/own.ts';
import type { Avatar, EquipmentVisual } from '../types/appearance.ts';
import type { Equipment, EquipmentKind, ItemDefinition, ItemUnit } from '../types/item.ts';

export interface ItemVisual {
  /** Pose in which the item is held; `unarmed` for worn items. */
  family: PoseFamily;
  /** The region of the body that the art covers. */
  part: string;
  color: string;
  /** Brief for the artists: the look, the holding hand, and what must not change. */
  description: string;
}

/** For what is drawn on every figure; whatever is worn leaves the hands free. */
export const ITEM_VISUALS: Readonly<Record<string, ItemVisual>> = Object.fromEntries([
  ...Object.entries(COMMON_THINGS).map(([id, { part, tint, description }]) => [
    id,
    { family: 'unarmed', part, color: tint, description },
  ]),
  ...Object.entries(COMMON_WEAPONS).map(([id, { pose, tint, description }]) => [
    id,
    { family: pose, part: 'weapon', color: tint, description },
  ]),
]);

const PLAIN_TINT = '#73835b';

type Catalog = Readonly<Record<string, ItemDefinition>>;

/** The fields of a player that decide what they visibly wear. */
export interface Wearer {
  equipment?: Equipment | null;
  inventory?: ItemUnit[] | null;
  avatar?: Avatar | null;
  wardrobe?: unknown[] | null;
}

/** What to draw in each slot: the fashion piece over the worn gear, except over Sakura pieces. */
export function resolveEquipmentVisuals(
  { equipment, inventory, avatar, wardrobe }: Wearer,
  catalog: Catalog,
  fashions: Readonly<Record<string, { slot: EquipmentKind }>> = {},
): Partial<Record<EquipmentKind, EquipmentVisual>> {
  const visuals: Partial<Record<EquipmentKind, EquipmentVisual>> = {};

  for (const [slot, unitId] of entriesOf(equipment ?? {})) {
    const unit = inventory?.find(({ id }) => id === unitId);
    const definition = own(catalog, unit?.type);
    if (!unit || definition?.kind !== slot) continue;
    const { type } = unit;
    visuals[slot] = {
      itemId: unit.id,
      type,
      artId: type,
      color: unit.color || definition.color || own(ITEM_VISUALS, type)?.color || PLAIN_TINT,
      pose: slot === 'weapon' ? weaponPose(type, catalog) : undefined,
      cosmetic: false,
    };
  }

  for (const [slot, choice] of Object.entries(avatar ?? {})) {
    const worn = own(visuals, slot);
    const { type, color } = (choice ?? {}) as { type?: string; color?: string };
    const fits = type && own(fashions, type)?.slot === slot && wardrobe?.includes(type);
    if (!fits || own(SAKURA_ITEMS, worn?.type)) continue;
    visuals[slot] = {
      type,
      artId: `avatar-${type}`,
      color: color || PLAIN_TINT,
      pose: slot === 'weapon' ? (worn?.pose ?? 'unarmed') : undefined,
      cosmetic: true,
    };
  }
  return visuals;
}

/** The pose of a weapon; undefined for district melee weapons and the katana, whose own art has it. */
export function weaponPose(itemType: string, catalog: Catalog): string | undefined {
  const definition = own(catalog, itemType);
  if (definition?.kind !== 'weapon') return 'unarmed';
  return own(ITEM_VISUALS, itemType)?.family ?? (definition.ammoType ? 'pistol' : undefined);
}

export interface ItemArtPlan extends ItemVisual {
  id: string;
  name: string;
  slot: string;
  minLevel: number;
  actions: string[];
  ammoType?: string;
  attackCooldown: number;
  attackRange: number;
  source?: ItemDefinition['source'];
}

/** The items of a catalogue that need art, one row each. */
export const itemVisualPlan = (catalog: Catalog, { allSlots = false } = {}): ItemArtPlan[] =>
  Object.entries(catalog)
    .filter(([, { kind }]) => (allSlots ? Object.hasOwn(SLOT_NAMES, kind) : kind === 'armor' || kind === 'weapon'))
    .map(([id, definition]) => artPlan(id, definition));

function artPlan(id: string, definition: ItemDefinition): ItemArtPlan {
  const visual = own(ITEM_VISUALS, id);
  if (!visual) throw new Error(`Missing item art plan: ${id}`);
  const { name, kind, minLevel = 1, color = visual.color, ammoType, source } = definition;
  const { attackCooldown = 1000, attackRange = 1.65 } = definition;
  const actions = ['walk', ...(kind === 'weapon' ? ['attack', ...(ammoType ? ['reload'] : [])] : [])];
  return { ...visual, id, name, slot: kind, minLevel, color, actions, ammoType, attackCooldown, attackRange, source };
}
