import { AUTO_TARGET_PORTRAITS } from '../client/hud/actions/auto-target-portraits.ts';
import { SET_PIECE } from '../client/rig-rework-v1/expansion-items.ts';
import { HELD_THINGS } from '../shared/items/held-things.ts';
import { WORN_THINGS } from '../shared/items/worn-things.ts';
import { WILD_BEASTS } from './beasts/wild.ts';
import { BOSSES as LEADERS, BOSSES_WEST, INFECTED, INFECTED_WEST } from './people/cast/cast-infected.ts';
import { BOSSES, FASHIONS, ITEMS, SLOT_NAMES, ZOMBIES } from './tables.ts';

/**
 * Whatever is worn or held is an item or a fashion, and has a row that says what it is to the figure. Every enemy has a
 * figure of its own, and a portrait.
 */

const worn = new Map<string, string>(
  [
    ...Object.entries(ITEMS).map(([id, { kind }]) => [id, kind] as const),
    ...Object.entries(FASHIONS).map(([id, { slot }]) => [`fashion:${id}`, slot] as const),
  ].filter(([, slot]) => Object.hasOwn(SLOT_NAMES, slot)),
);
const rows = new Map<string, string>([
  ...Object.entries(WORN_THINGS).map(([id, { slot }]) => [id, slot] as const),
  ...Object.keys(HELD_THINGS).map((id) => [id, 'weapon'] as const),
]);
const tableOf = (slot: string): string => `shared/items/${slot === 'weapon' ? 'held' : 'worn'}-things.ts`;

const figures = { ...INFECTED, ...INFECTED_WEST, ...LEADERS, ...BOSSES_WEST, ...WILD_BEASTS };
const enemies = [...Object.values(ZOMBIES), ...Object.values(BOSSES)].map(({ skinId }) => skinId!);

/** What is missing, by name; the build draws nothing before it is there. */
export const FORGOTTEN: readonly string[] = [
  ...[...worn]
    .filter(([id]) => !rows.has(id) && !SET_PIECE.test(id))
    .map(([id, slot]) => `${id} has no row in ${tableOf(slot)}`),
  ...[...rows]
    .filter(([id, slot]) => worn.get(id) !== slot)
    .map(([id, slot]) => `${id} is "${slot}" in ${tableOf(slot)}, and ${worn.get(id) ?? 'nothing'} among the items`),
  ...enemies.filter((id) => !figures[id]).map((id) => `${id} has no figure in art/people/cast/cast-infected.ts`),
  ...enemies
    .filter((id) => !AUTO_TARGET_PORTRAITS[id])
    .map((id) => `${id} has no portrait in client/hud/actions/auto-target-portraits.ts`),
];
