import { own } from '../kit/own.ts';
import { selectedChannel } from '../world/channels.ts';
import type { EncounterMarks } from './combat-pacing.ts';
import { ZOMBIES } from './zombies.ts';

export const ZOMBIE_SIGHT_TILES = 10;
/** How long a zombie follows a target that it no longer sees. */
export const ZOMBIE_LOST_SIGHT_MS = 5000;
/** How long a target counts as seen after each look. */
export const ZOMBIE_PERCEPTION_MS = 250;

/** Where a zombie last saw its target. */
export interface ZombieMemory {
  mapId: string;
  channel: number;
  id: string;
  x: number;
  y: number;
  seenAt: number;
  unseenSince?: number;
}

export interface RoamingEnemy extends EncounterMarks {
  channel?: number;
  zombieMemory?: ZombieMemory | null;
}

/** Whether an enemy wanders and hunts on its own; those of scripted encounters don't. */
export function ordinaryZombie(enemy: EncounterMarks | null | undefined): boolean {
  if (!enemy || !own(ZOMBIES, enemy.kind)) return false;
  const scripted =
    enemy.bossId ||
    enemy.miniBoss ||
    enemy.combat?.miniBoss ||
    enemy.combat?.expansionBoss ||
    enemy.dungeonBoss ||
    enemy.dungeonRun ||
    enemy.expansionCommunityWave ||
    enemy.owner ||
    enemy.adminOwner ||
    enemy.adminSpawn ||
    enemy.storyEnemy ||
    enemy.scriptedEnemy ||
    enemy.mapId === 'canal77';
  return !scripted;
}

/** Speed relative to a player's normal walk of 2.5 tiles a second. */
const CHASE_PACE: Readonly<Record<string, number>> = {
  walker: 0.8,
  nurse: 0.78,
  runner: 0.88,
  brute: 0.75,
  worker: 0.78,
  police: 0.8,
  hazmat: 0.75,
  commuter: 0.82,
  dog: 0.9,
  rat: 0.89,
};

export const ordinaryZombieSpeed = ({ kind }: { kind?: string }): number =>
  2.5 * (own(CHASE_PACE, kind) ?? own(CHASE_PACE, own(ZOMBIES, kind)?.profile) ?? 0.82);

/** Updates the age of a saved sighting, and drops one that has expired or is damaged. */
export function restoreZombieMemory(enemy: RoamingEnemy, now: number): void {
  const memory = enemy.zombieMemory;
  if (!memory || !ordinaryZombie(enemy) || !isConsistent(memory, enemy, now)) {
    delete enemy.zombieMemory;
    return;
  }
  if (memory.unseenSince == null && now - memory.seenAt > ZOMBIE_PERCEPTION_MS)
    memory.unseenSince = memory.seenAt + ZOMBIE_PERCEPTION_MS;
  const { unseenSince } = memory;
  if (unseenSince != null && (unseenSince > now || now - unseenSince >= ZOMBIE_LOST_SIGHT_MS))
    delete enemy.zombieMemory;
}

const isConsistent = (memory: ZombieMemory, enemy: RoamingEnemy, now: number): boolean =>
  memory.mapId === enemy.mapId &&
  memory.channel === selectedChannel(enemy) &&
  typeof memory.id === 'string' &&
  [memory.x, memory.y, memory.seenAt].every(Number.isFinite) &&
  memory.seenAt <= now &&
  (memory.unseenSince == null || Number.isFinite(memory.unseenSince));
