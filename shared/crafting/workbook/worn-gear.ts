/*
 * Adds up the numeric stats of what a player wears, including the bonuses of sets with enough
 * pieces. Weapon values are first adjusted to the player's level and map, then each worn unit is
 * resolved against that catalogue, added to the totals and counted for its set. Set bonuses come
 * last, because they need the final counts.
 */
import { playerProgression, type CombatRecord } from '../../body/town.ts';
import { attunedWeaponCatalog } from '../../combat/weapon-balance.ts';
import { itemDefinition } from '../../items/item-progression.ts';
import { own } from '../../kit/own.ts';
import type { Equipment, ItemDefinition, ItemUnit } from '../../types/item.ts';
import { zoneAt } from '../../world/world.ts';
import { SETS } from './catalogue.ts';

type Catalog = Record<string, ItemDefinition>;

export interface Wearer {
  equipment?: Equipment | null;
  inventory?: readonly ItemUnit[] | null;
  skills?: CombatRecord['skills'] | null;
  combatXpOffset?: number | null;
  mapId?: string | null;
}

/** The catalogue with weapon values for this player: on maps with enemies some rise with the player's level. */
export function playerWeaponCatalog<Items extends Catalog>(player: Wearer, catalog: Items): Items {
  // Without skills there is no progression to read, so the player counts as level 1. In the same
  // way, a player without a map gets the values for places outside pve.
  const level = player.skills ? playerProgression(player as CombatRecord).level : 1;
  const pve = player.mapId ? zoneAt(player.mapId) === 'pve' : false;
  return attunedWeaponCatalog(catalog, level, pve);
}

export interface WornSet {
  id: string;
  count: number;
  name: string;
  bonuses: { pieces: number; label: string; active: boolean }[];
}

/** Numeric fields of an item that aren't stats of its wearer. */
const NOT_WORN: ReadonlySet<string> = new Set(['weight', 'price', 'minLevel', 'attackRange', 'attackCooldown']);

/** Totals of the worn gear and its sets, by stat. */
export function equipmentEffects(
  player: Wearer,
  catalog: Catalog,
): { totals: Record<string, number>; sets: WornSet[] } {
  const weapons = playerWeaponCatalog(player, catalog);
  const totals: Record<string, number> = {};
  // Values that aren't numbers are skipped, and left names the numeric keys to leave out. Equal
  // keys of different items add up.
  const add = (stats: object, left: (key: string) => boolean): void => {
    for (const [key, value] of Object.entries(stats))
      if (typeof value === 'number' && !left(key)) totals[key] = (totals[key] ?? 0) + value;
  };

  const pieces = new Map<string, number>();
  const seen = new Set<string>();
  for (const [slot, id] of Object.entries(player.equipment ?? {})) {
    // A unit entered in two slots counts once, so it can't add its stats or advance its set twice.
    if (!id || seen.has(id)) continue;
    seen.add(id);
    const unit = player.inventory?.find((held) => held.id === id);
    // A broken unit gets no definition and fails the check below, like an item whose kind differs
    // from its slot. Neither adds stats nor counts as a set piece.
    const definition = unit?.broken ? undefined : itemDefinition(unit, weapons);
    if (definition?.kind !== slot) continue;
    add(definition, (key) => NOT_WORN.has(key));
    if (definition.setId) pieces.set(definition.setId, (pieces.get(definition.setId) ?? 0) + 1);
  }

  const sets = [...pieces].flatMap(([id, count]): WornSet[] => {
    // A set id without a definition gives no row, though the items' own stats are already in the
    // totals.
    const set = own(SETS, id);
    if (!set) return [];
    // All steps are listed, reached or not: with three pieces those at 2 and 3 are active and the
    // one at 5 isn't.
    const bonuses = set.bonuses.map((bonus) => ({ ...bonus, active: count >= bonus.pieces }));
    return [{ id, count, name: set.name, bonuses }];
  });
  // The bonuses still carry their stats, although WornSet doesn't name them. The piece count must
  // be left out as it is a number too; label and active are skipped by their type.
  for (const { bonuses } of sets) for (const bonus of bonuses) if (bonus.active) add(bonus, (key) => key === 'pieces');
  return { totals, sets };
}
