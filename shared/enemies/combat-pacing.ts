/** Factors by which an encounter changes an enemy's base values. */
export interface PacingProfile {
  hp: number;
  damage: number;
  /**
   * Multiplier on the time between attacks, not a time itself: 1.1 turns 3450 ms into 3795 ms.
   */
  cooldown: number;
  /** Milliseconds added to the warning before every strike. */
  windup: number;
  infection: number;
  salvage: number;
  attackCost: number;
}

/** Fields of an enemy that tell the kind of its encounter. */
export interface EncounterMarks {
  kind?: string;
  mapId?: string;
  /**
   * Marks are tested for truthiness, so an empty string or 0 counts as absent.
   */
  bossId?: unknown;
  miniBoss?: unknown;
  combat?: { expansionBoss?: boolean; miniBoss?: boolean } | null;
  combatPacing?: unknown;
  owner?: unknown;
  ownerId?: unknown;
  playerId?: unknown;
  playerTransformation?: unknown;
  radioRescueRun?: unknown;
  dungeonRun?: unknown;
  dungeonBoss?: unknown;
  adminOwner?: unknown;
  adminSpawn?: unknown;
  storyEnemy?: unknown;
  scriptedEnemy?: unknown;
  expansionCommunityWave?: unknown;
}

export type PacingName = 'ordinary' | 'miniboss' | 'boss' | 'radio' | 'dungeon' | 'dungeonBoss' | 'neutral';

const profile = (
  hp: number,
  damage: number,
  cooldown: number,
  windup: number,
  infection: number,
  salvage: number,
  attackCost: number,
): PacingProfile => Object.freeze({ hp, damage, cooldown, windup, infection, salvage, attackCost });

// prettier-ignore
export const COMBAT_PACING = Object.freeze<Record<PacingName, PacingProfile>>({
  //                   hp    damage cooldown windup infection salvage attackCost
  ordinary:    profile(1.6,  0.6,   1.1,     90,    0.7,      1.5,    0.6),
  miniboss:    profile(1.4,  0.6,   1.08,    90,    0.75,     1.5,    0.6),
  boss:        profile(1.25, 0.6,   1.05,    80,    0.8,      1,      0.6),
  radio:       profile(1.5,  0.6,   1.08,    80,    0.75,     1,      0.6),
  dungeon:     profile(1.5,  0.5,   1.1,     100,   0.75,     1,      0.6),
  dungeonBoss: profile(1.3,  0.5,   1.05,    100,   0.8,      1,      0.6),
  neutral:     profile(1,    1,     1,       0,     1,        1,      1),
});

/**
 * Returns a shared frozen profile; callers can keep the reference but cannot adjust it for one
 * enemy.
 */
export function enemyPacing(enemy: EncounterMarks | null | undefined): PacingProfile {
  return COMBAT_PACING[pacingName(enemy)];
}

/**
 * The first matching test wins, so the order is the rule. For example, a boss id inside a dungeon
 * run gives "dungeonBoss", and the same id inside a radio run gives "radio".
 */
function pacingName(enemy: EncounterMarks | null | undefined): PacingName {
  // Ownership comes first: an enemy that belongs to a player keeps its base values even when it
  // also has a boss id.
  if (!enemy || enemy.owner || enemy.ownerId || enemy.playerId || enemy.playerTransformation) return 'neutral';
  if (enemy.radioRescueRun) return 'radio';
  // Inside a dungeon the bare kind "boss" is enough for the boss profile. Outside one it falls
  // through to the scripted test and stays neutral.
  if (enemy.dungeonRun) return enemy.dungeonBoss || enemy.kind === 'boss' || enemy.bossId ? 'dungeonBoss' : 'dungeon';
  // This stands before the map test below, so a field boss on canal77 is still paced as a boss
  // while a walker there is neutral.
  if (enemy.bossId || enemy.combat?.expansionBoss || enemy.combatPacing === 'boss') return 'boss';
  if (enemy.miniBoss || enemy.combat?.miniBoss) return 'miniboss';
  const scripted =
    enemy.kind === 'boss' ||
    enemy.adminOwner ||
    enemy.adminSpawn ||
    enemy.storyEnemy ||
    enemy.scriptedEnemy ||
    enemy.expansionCommunityWave ||
    enemy.mapId === 'canal77';
  return scripted ? 'neutral' : 'ordinary';
}

/**
 * Rounds to whole points and keeps at least 1, so a finite zero or negative input also gives 1.
 * NaN and infinities give 0. An ordinary enemy with 100 health gets 160.
 */
export function pacedEnemyHealth(value: number, enemy: EncounterMarks | null | undefined): number {
  return Number.isFinite(value) ? Math.max(1, Math.round(value * enemyPacing(enemy).hp)) : 0;
}

/** Applied after armour and toughness; the caller applies its own minimum. */
export function pacedEnemyDamage(value: number, enemy: EncounterMarks | null | undefined): number {
  // The result is not rounded: 33 from an ordinary enemy becomes about 19.8. Negative damage
  // counts as 0, so a hit cannot heal.
  return Number.isFinite(value) ? Math.max(0, value) * enemyPacing(enemy).damage : 0;
}

/**
 * The chance is a fraction from 0 to 1 and is clamped after scaling: 0.2 from an ordinary enemy
 * becomes 0.14.
 */
export function pacedInfectionChance(value: number, enemy: EncounterMarks | null | undefined): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value * enemyPacing(enemy).infection)) : 0;
}
