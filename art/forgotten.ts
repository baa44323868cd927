import { AUTO_TARGET_PORTRAITS } from '../client/hud/actions/auto-target-portraits.ts';
import { SET_PIECE } from '../client/rig-rework-v1/expansion-items.ts';
import { survivalDropTable } from '../shared/enemies/loot.ts';
import { RECIPES } from '../shared/items/customization.ts';
import { COMMON_WEAPONS, HELD_THINGS } from '../shared/items/held-things.ts';
import { COMMON_THINGS, WORN_THINGS } from '../shared/items/worn-things.ts';
import { ITEMS } from '../shared/items/rules.ts';
import { own } from '../shared/kit/own.ts';
import { ERRANDS } from '../shared/story/errands.ts';
import { USER_ATLAS_LAYOUT } from '../shared/world/user-atlas-layout.ts';
import { MAPS, OBJECTS, SPAWNS } from '../shared/world/world.ts';
import { WILD_BEASTS } from './beasts/wild.ts';
import { MENU } from './icons/emblems.ts';
import * as icons from './icons/items.ts';
import { POUCHES } from './icons/pouches.ts';
import { BOSSES as LEADERS, BOSSES_WEST, INFECTED, INFECTED_WEST } from './people/cast/cast-infected.ts';
import { BOSSES, EQUIPMENT, FASHIONS, ITEM_IDS, ZOMBIES } from './tables.ts';

/**
 * Whatever is worn or held is an item or a fashion, and has a row that says what it is to the figure. Every enemy has a
 * figure of its own, and a portrait. Every item has an icon, recipes are made of items and enemies leave items, whoever
 * gives a quest stands somewhere, and every place on the city's map can be walked to.
 */

const worn = new Map<string, string>([
  ...Object.entries(EQUIPMENT).map(([id, { kind }]) => [id, kind] as const),
  ...Object.entries(FASHIONS).map(([id, { slot }]) => [`fashion:${id}`, slot] as const),
]);
const rows = new Map<string, string>([
  ...Object.entries(WORN_THINGS).map(([id, { slot }]) => [id, slot] as const),
  ...Object.keys(HELD_THINGS).map((id) => [id, 'weapon'] as const),
]);
const tableOf = (slot: string): string => `shared/items/${slot === 'weapon' ? 'held' : 'worn'}-things.ts`;

const figures = { ...INFECTED, ...INFECTED_WEST, ...LEADERS, ...BOSSES_WEST, ...WILD_BEASTS };
const enemies = [...Object.values(ZOMBIES), ...Object.values(BOSSES)].map(({ skinId }) => skinId!);

const { SETS, ...single } = icons;
const withIcon = new Set([
  ...Object.values({ ...single, POUCHES, COMMON_THINGS, COMMON_WEAPONS }).flatMap((table) => Object.keys(table)),
  ...Object.entries(SETS).flatMap(([set, pieces]) => Object.keys(pieces).map((slot) => `gear-${set}-${slot}`)),
]);

const dropped = new Set(
  SPAWNS.flatMap(({ mapId, level, kind }) => survivalDropTable(mapId, level, kind).map(({ type }) => type)),
);

const outdoors = new Set(Object.values(MAPS).flatMap(({ id, indoor }) => (indoor ? [] : [id])));

/** What is missing, by name; the build draws nothing before it is there. */
export const FORGOTTEN: readonly string[] = [
  ...[...worn]
    .filter(([id]) => !rows.has(id) && !SET_PIECE.test(id))
    .map(([id, slot]) => `${id} has no row in ${tableOf(slot)}`),
  ...[...rows]
    .filter(([id, slot]) => worn.get(id) !== slot)
    .map(([id, slot]) => `${id} is "${slot}" in ${tableOf(slot)}, and ${worn.get(id) ?? 'nothing'} among the items`),
  ...enemies.filter((id) => !figures[id]).map((id) => `${id} has no figure in art/people/cast/cast-infected.ts`),
  ...[...new Set([...enemies, ...Object.keys(figures)])]
    .filter((id) => !AUTO_TARGET_PORTRAITS[id])
    .map((id) => `${id} has no portrait in client/hud/actions/auto-target-portraits.ts`),
  ...ITEM_IDS.filter((id) => !withIcon.has(id)).map((id) => `${id} has no icon in art/icons/items.ts`),
  ...ITEM_IDS.filter((id) => !EQUIPMENT[id] && !ITEMS[id]!.description).map(
    (id) => `${id} has no description in shared/items/rules.ts, nor anything that says what it heals`,
  ),
  // The id of a workbook material is a hash of its name there.
  ...[...withIcon]
    .filter((id) => !ITEM_IDS.includes(id))
    .map(
      (id) =>
        `${id} has an icon in art/icons, and is no item: whoever owns one loses it. A material gets another name in renameMaterials (shared/crafting/workbook/other-recipes.ts), never in the workbook`,
    ),
  ...Object.entries(RECIPES).flatMap(([id, { output, materials }]) =>
    [output, ...Object.keys(materials)]
      .filter((type) => !ITEM_IDS.includes(type))
      .map((type) => `${type}, in the recipe ${id}, is no item`),
  ),
  ...[...dropped].filter((type) => !ITEM_IDS.includes(type)).map((type) => `${type}, which enemies leave, is no item`),
  ...SPAWNS.filter(({ mapId, kind }) => !own(MAPS, mapId) || !own(ZOMBIES, kind)).map(
    ({ mapId, kind }) => `${kind} has a slot on ${mapId}, and one of the two doesn't exist`,
  ),
  ...ERRANDS.filter(({ giverId }) => !OBJECTS.some(({ id }) => id === giverId)).map(
    ({ id, giverId }) => `${giverId}, who gives ${id}, stands on no map: shared/world/assembly.ts places people`,
  ),
  ...Object.keys(USER_ATLAS_LAYOUT)
    .filter((id) => !outdoors.has(id))
    .map((id) => `${id} in shared/world/user-atlas-layout.ts is no outdoor map, so the city's map doesn't show it`),
];

/** The tabs of the game's menu without an icon. */
export function tabsWithoutIcon(page: string): string[] {
  const [, menu = ''] = page.match(/class="nav-tabs"([^]*?)<\/nav>/) ?? [];
  const panels = [...menu.matchAll(/data-panel="([^"]+)"/g)].map(([, panel]) => panel!);
  return panels.filter((panel) => !own(MENU, panel)).map((panel) => `${panel} has no icon in art/icons/emblems.ts`);
}
