/*
 * Builds a table of the skins that each map's spawn slots can bring, once, and returns a function
 * that merges it with the enemies of a snapshot. Entries are keyed by skin, so a visible enemy
 * replaces the slot entry that has its look.
 */
import { ZOMBIES } from '../../../shared/enemies/zombies.ts';
import { own } from '../../../shared/kit/own.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { SpawnSlot } from '../../../shared/types/world.ts';
import { SPAWNS } from '../../../shared/world/world.ts';
import type { Painter, Skinned } from '../../renderer/painters.ts';

/** Keeps the art of enemies loaded: those of the map's spawn slots and visible ones. */

const identityOf = ({ skinId, kind }: Skinned): string =>
  skinId ?? (kind === 'boss' ? 'zombie-brute' : `zombie-${kind}`);

export function createMapEnemyArt(
  spawns: readonly SpawnSlot[],
  definitions: Readonly<Record<string, { skinId?: string }>>,
): (state: StateSnapshot) => Skinned[] {
  const expected = new Map<string, Map<string, Skinned>>();
  for (const slot of spawns) {
    // The slot's own skin wins, then the definition's, then a name made from the kind.
    const skinId = (slot.skinId as string | undefined) ?? own(definitions, slot.kind)?.skinId ?? `zombie-${slot.kind}`;
    let ofMap = expected.get(slot.mapId);
    if (!ofMap) expected.set(slot.mapId, (ofMap = new Map()));
    if (!ofMap.has(skinId)) ofMap.set(skinId, { skinId });
  }
  return ({ self, enemies = [] }) => {
    // A copy, so that enemies of one snapshot don't stay in the shared table. A map without slots
    // starts empty.
    const found = new Map(expected.get(self.mapId));
    // The sword school draws its own people, who have no skin.
    for (const enemy of enemies) if (enemy.skinId !== '') found.set(identityOf(enemy), enemy);
    return [...found.values()];
  };
}

export const mapEnemyArt = createMapEnemyArt(SPAWNS, ZOMBIES);

export const ENEMY_ART: Painter = { enemyArt: mapEnemyArt };
