/** What server and client play by; durations in ms, distances in tiles. */
export const RULES = Object.freeze({
  /** A dead player's belongings, and how long only the owner may take them, by zone. */
  corpseLife: 14_400_000,
  corpseLock: Object.freeze({ pve: 3_600_000, pvp: 300_000, safe: 3_600_000 }),
  /** The boss that a fully infected player turns into. */
  bossLife: 14_400_000,
  /** Whoever dies with this little in the bag keeps their gear; who wears more than so much loses two pieces. */
  poor: 2,
  manyWorn: 7,
  /** A drop pile; at first only whoever hurt the enemy most may take from it. */
  lootLife: 60_000,
  lootLock: 30_000,
  discardLife: 60_000,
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
  /** Share of an enemy's health that earns quest credit for its death. */
  questShare: 0.1,
  respawnDelay: 2500,
  zombieRespawnDelay: 10_000,
  bossSpeed: 1,
  /** What hunger 0 leaves of attack, health and speed. */
  starvationMultiplier: 0.5,
  /** Eating, drinking and bandaging take a moment; the unit is used up when it is over. */
  consumingMs: 2000,
  /** Below this share of their health somebody is badly hurt. */
  lowHealth: 0.3,
  hungerAttackPerSecond: 0.014,
  hungerWalkPerTile: 0.001,
});
