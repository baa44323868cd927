import type { Grade } from './item.ts';
/** Records of the enemy and boss catalogues; live enemies have a copy of `combat`. */

/** Attack values that differ from those of the kind. Lengths in tiles, times in milliseconds. */
export interface EnemyCombat {
  miniBoss?: boolean;
  expansionBoss?: boolean;
  /** The enemy attacks at the pace of the outer districts, whatever its own values. */
  ordinaryTempo?: boolean;
  renderScale?: number;
  hpMultiplier?: number;
  damageMultiplier?: number;
  hitRadius?: number;
  meleeDamageMultiplier?: number;
  rangedDamageMultiplier?: number;
  /** Largest share of a blow that armour can absorb. */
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
  rarity: Grade;
}

export interface EnemyKind {
  name: string;
  skinId: string;
  /** The level for which health and damage are given. */
  baseLevel: number;
  hp: number;
  damage: number;
  /** Tiles per second. */
  speed: number;
  /** Chance that a hit infects, and by how much. */
  chance: number;
  infection: number;
  lootTheme?: string;
  /** The base kind whose attack timing, speed and voice this kind uses. */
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
  /** The kind of enemy whose attack timing, scaling and sounds the boss uses. */
  kind: string;
  level: number;
  mapId: string;
  x: number;
  y: number;
  hp: number;
  damage: number;
  /** Time from its death to its return. */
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

/** Lasting effect of a boss skill: repeated damage, or a lowered stat. */
export type BossDebuff =
  | { kind: 'bleed' | 'poison'; name: string; ticks: number; damage: number; interval: number }
  | { kind: 'weaken' | 'slow'; name: string; amount: number; duration: number };

/** The special attack of a district boss. */
export interface BossSpecial {
  name: string;
  shape: BossSpecialShape;
  /** Damage of each hit before armour. */
  damage: number;
  windup: number;
  cooldown: number;
  recovery: number;
  range: number;
  radius?: number;
  debuff?: BossDebuff;
  /** When each hit happens, counted from the strike. */
  pulseOffsets?: readonly number[];
  totalDamage?: number;
}
