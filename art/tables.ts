import { ITEM_VISUALS as VISUALS } from '../shared/combat/equipment-visuals.ts';
import { PET_CATALOG as PETS, PREMIUM_PET_ID as PREMIUM_PET } from '../shared/companions/pets.ts';
import { SETS as GEAR_SETS } from '../shared/crafting/crafting.ts';
import { SAKURA_ITEMS as SAKURA } from '../shared/dungeon/samurai-dungeon.ts';
import { FASHIONS as WARDROBE, SLOT_NAMES as SLOTS } from '../shared/items/customization.ts';
import { BOSSES as LEADERS } from '../shared/enemies/bosses.ts';
import { ZOMBIES as ROSTER } from '../shared/enemies/zombies.ts';
import { ITEMS as CATALOGUE, RULES } from '../shared/items/rules.ts';
import { own } from '../shared/kit/own.ts';
import type { EquipmentKind } from '../shared/types/item.ts';

/**
 * The columns of the rules' tables that pictures and sounds depend on. The build gives families this data in place of
 * the modules behind it, so that a changed price, for example, redraws nothing. Export nothing but data here.
 */

const columns = <Row extends object, Column extends keyof Row>(
  table: Readonly<Record<string, Row>>,
  ...names: readonly Column[]
): Readonly<Record<string, Pick<Row, Column>>> =>
  Object.fromEntries(
    Object.entries(table).map(([id, row]) => [
      id,
      Object.fromEntries(names.map((name) => [name, row[name]])) as Pick<Row, Column>,
    ]),
  );

const equipment = Object.fromEntries(Object.entries(CATALOGUE).filter(([, { kind }]) => own(SLOTS, kind)));

/**
 * The slot of all that is worn, and the colour of what can be dyed. Clothes are drawn from these two alone, as whatever
 * reads a table is drawn anew with each change in it, and clothes take minutes.
 */
export const GARMENTS: Readonly<Record<string, EquipmentKind>> = Object.fromEntries([
  ...Object.entries(equipment).flatMap(([id, { kind }]) => (kind === 'weapon' ? [] : [[id, kind]])),
  ...Object.entries(WARDROBE).map(([id, { slot }]) => [`fashion:${id}`, slot]),
]);
export const ITEM_COLORS: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(equipment).flatMap(([id, { color }]) => (color ? [[id, color]] : [])),
);
/** What the live figure's catalogues say of things to wear or hold. */
export const EQUIPMENT = columns(equipment, 'name', 'kind', 'minLevel', 'attackCooldown', 'setId');
export const ITEM_IDS = Object.keys(CATALOGUE);
export const FASHIONS = columns(WARDROBE, 'name', 'slot', 'sprite');
export const SETS = columns(GEAR_SETS, 'name');
export const SAKURA_ITEMS = columns(SAKURA, 'kind');
export const ITEM_VISUALS = columns(VISUALS, 'color');
export const PET_CATALOG = columns(PETS, 'artId');
export const PREMIUM_PET_ID = PREMIUM_PET;
export const SLOT_NAMES = SLOTS;
export const ZOMBIES = columns(ROSTER, 'skinId');
export const BOSSES = columns(LEADERS, 'name', 'skinId', 'mapId');
/** Tiles per second. */
export const WALKING_SPEED = RULES.speed;
