/** What the enemy and boss catalogues say of a kind; a live enemy carries a copy of its `combat`. */

/** How an enemy fights where it differs from its kind's usual rhythm. Lengths in tiles, times in milliseconds. */
export interface EnemyCombat {
  miniBoss?: boolean;
  expansionBoss?: boolean;
  /** The enemy follows the quicker rhythm of the outer districts, whatever its own numbers say. */
  ordinaryTempo?: boolean;
  renderScale?: number;
  hpMultiplier?: number;
  damageMultiplier?: number;
  hitRadius?: number;
  meleeDamageMultiplier?: number;
  rangedDamageMultiplier?: number;
  /** The most of a hit that armour takes off, as a fraction. */
  armorMitigationCap?: number;
  attackRange?: number;
  attackStyle?: string;
  attackCooldown?: number;
  attackWindup?: number;
  attackRecovery?: number;
  rangeAura?: boolean;
}

/** A row of a design workbook. */
export interface WorkbookRow {
  sheet: string;
  row?: number;
}

export interface EnemyMaterial {
  id: string;
  name: string;
  rarity: string;
}

export interface EnemyKind {
  name: string;
  skinId: string;
  /** The level at which health and damage hold. */
  baseLevel: number;
  hp: number;
  damage: number;
  /** Tiles per second. */
  speed: number;
  /** Chance that a hit infects, and by how many points. */
  chance: number;
  infection: number;
  lootTheme?: string;
  /** The base kind whose rhythm, pace and voice this one borrows. */
  profile?: string;
  level?: number;
  source?: WorkbookRow;
  renderScale?: number;

  id?: string;
  mapId?: string;
  art?: string;
  combat?: EnemyCombat;
  materials?: readonly EnemyMaterial[];
  expansion?: boolean;
}

export interface BossDefinition {
  id: string;
  name: string;
  /** The enemy kind whose rhythm, scaling and sounds the boss uses. */
  kind: string;
  level: number;
  mapId: string;
  x: number;
  y: number;
  hp: number;
  damage: number;
  /** From its defeat to its return. */
  respawnMs: number;
  skinId: string;
  description: string;
  sourceRow?: number;
  source?: WorkbookRow;
  art?: string;

  combat?: EnemyCombat;
  specialSkill?: BossSpecial;
  material?: EnemyMaterial;
  speed?: number;
  expansion?: boolean;
}

export type BossSpecialShape =
  'chain' | 'landing' | 'zigzag' | 'triangle' | 'split' | 'slam' | 'crescent' | 'spray' | 'shield' | 'rails';

/** What a special leaves behind: damage in ticks, or a weakness for a while. */
export type BossDebuff =
  | { kind: 'bleed' | 'poison'; name: string; ticks: number; damage: number; interval: number }
  | { kind: 'weaken' | 'slow'; name: string; amount: number; duration: number };

/** The one signature skill of a district boss. */
export interface BossSpecial {
  name: string;
  shape: BossSpecialShape;
  /** Of each hit, before the player's armour. */
  damage: number;
  windup: number;
  cooldown: number;
  recovery: number;
  range: number;
  radius?: number;
  debuff?: BossDebuff;
  /** When each pulse hits, counted from the strike. */
  pulseOffsets?: readonly number[];
  totalDamage?: number;
}
