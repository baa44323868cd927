/*
 * Turns the world's spawn slots and field bosses into one list of encounters, with an index by id.
 * Slots are first grouped by map, kind and level; each group, like each boss, then becomes one
 * entry that joins base stats, placement and computed drops. Everything is built once, at load.
 */
import { BOSSES } from '../../enemies/bosses.ts';
import { zombieStats } from '../../enemies/zombies.ts';
import { RULES } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { BossDefinition, EnemyKind } from '../../types/enemies.ts';
import type { Point, SpawnSlot } from '../../types/world.ts';
import { MAPS, LIVE_SPAWNS } from '../../world/world.ts';
import { encounterDrops, type EncounterDrop } from '../drops.ts';

/** All enemies of one kind and level on one map, or one field boss. */
export interface WikiEncounter extends EnemyKind, Point {
  id: string;
  mapId: string;
  kind: string;
  level: number;
  positions: Point[];
  bossId?: string;
  respawnMs: number;
  drops: EncounterDrop[];
  description?: string;
}

function spawnGroups(): Map<string, SpawnSlot[]> {
  const groups = new Map<string, SpawnSlot[]>();
  for (const slot of LIVE_SPAWNS) {
    const map = own(MAPS, slot.mapId);
    if (!map || map.legacy) continue;
    // Slots that share this key differ only in ways the encyclopedia doesn't list separately, so
    // three such slots become one encounter with three positions.
    const id = `${slot.mapId}:${slot.kind}:${slot.level}`;
    const group = groups.get(id);
    if (group) group.push(slot);
    else groups.set(id, [slot]);
  }
  return groups;
}

function spawnEncounter(id: string, slots: readonly SpawnSlot[]): WikiEncounter {
  // Groups are created with a slot in them, so there is a first one. It also supplies the
  // encounter's own `x` and `y`.
  const [first] = slots as [SpawnSlot, ...SpawnSlot[]];
  const { mapId, kind, level } = first;
  // Order matters: the slot overrides the base stats, and the group's id then overrides the
  // slot's.
  return {
    ...zombieStats(kind, level),
    ...first,
    id,
    positions: slots.map(({ x, y }) => ({ x, y })),
    respawnMs: RULES.zombieRespawnDelay,
    drops: encounterDrops(mapId, kind, level),
  };
}

function bossEncounter(boss: Readonly<BossDefinition>): WikiEncounter {
  const { id: bossId, mapId, kind, level, x, y } = boss;
  // The boss's definition overrides the stats of its kind. Its bare id is then replaced by a
  // prefixed one and kept as `bossId`; the respawn time isn't set here and has to come from the
  // spread.
  return {
    ...zombieStats(kind, level),
    ...(boss as BossDefinition & Pick<EnemyKind, 'combat'>),
    id: `boss:${bossId}`,
    positions: [{ x, y }],
    bossId,
    drops: encounterDrops(mapId, kind, level, bossId),
  };
}

export const encounters: readonly WikiEncounter[] = [
  ...[...spawnGroups()].map(([id, slots]) => spawnEncounter(id, slots)),
  ...Object.values(BOSSES).map(bossEncounter),
];

export const encounterById: Readonly<Record<string, WikiEncounter>> = Object.fromEntries(
  encounters.map((encounter) => [encounter.id, encounter]),
);
