/** Rules that server and page share; durations in ms, distances in tiles. */
export const RULES = Object.freeze({
  /** How long a dead player's belongings lie there, and how long only the owner may take them, by zone. */
  corpseLife: 14_400_000,
  corpseLock: Object.freeze({ pve: 3_600_000, pvp: 300_000, safe: 3_600_000 }),
  /** How long the monster lives that a fully infected player becomes. */
  bossLife: 14_400_000,
  /** With at most `poor` units a player loses no gear on death, with more than `manyWorn` worn pieces two, else one. */
  poor: 2,
  manyWorn: 7,
  /** How long loot lies there; at first only the player who did most damage may take it. */
  lootLife: 60_000,
  lootLock: 30_000,
  discardLife: 60_000,
  /** How long a player's loot, rescues and dungeon runs wait in total while they have no page. */
  awaitedMs: 600_000,
  lootMergeRadius: 3,
  attackCooldown: 1000,
  minAttackCooldown: 800,
  attackRange: 1.65,
  interactionRange: 1.8,
  /** Tiles per second on foot. */
  speed: 2.5,
  attackFatigueCost: 0.5,
  fatigueRecoveryDelayMs: 3000,
  trainingDuration: 8000,
  trainingHungerCost: 2,
  trainingFatigueCost: 5,
  /** Share of an enemy's health that a player must take for the kill to count for quests. */
  questShare: 0.1,
  respawnDelay: 2500,
  zombieRespawnDelay: 10_000,
  bossSpeed: 1,
  /** Factor for attack, health and speed at hunger 0. */
  starvationMultiplier: 0.5,
  /** Duration of eating, drinking and bandaging; the unit is used up at the end. */
  consumingMs: 2000,
  /** Share of the maximum health below which a player counts as badly hurt. */
  lowHealth: 0.3,
  hungerAttackPerSecond: 0.014,
  hungerWalkPerTile: 0.001,
});
