/** Item types, and the units that somebody holds. */

export type EquipmentKind =
  | 'weapon'
  | 'armor'
  | 'pants'
  | 'head'
  | 'feet'
  | 'bag'
  | 'hands'
  | 'arms'
  | 'belt'
  | 'tool'
  | 'accessory'
  | 'charm'
  | 'book';

export type ItemKind = EquipmentKind | 'consume' | 'material' | 'quest' | 'currency';

export interface ItemDefinition {
  name: string;
  kind: ItemKind;
  slot?: string;
  sprite?: string;
  icon?: string;
  color?: string;
  rarity?: string;
  description?: string;

  /** Grams; a missing weight counts as 1000, and 0 is weightless. */
  weight?: number;
  price?: number;
  npcSellPrice?: number;
  npcSellable?: boolean;
  /** The keeper's price stands as it is written. */
  fixedNpcSellPrice?: boolean;
  tradable?: boolean;

  minLevel?: number;
  setId?: string;
  craftOnly?: boolean;
  bossId?: string;
  maps?: readonly string[];
  hunters?: readonly string[];
  standaloneDrop?: boolean;
  sourceLocation?: string;
  source?: { sheet: string; row: number } | string;
  sourceEffect?: string;
  sourceSlot?: string;
  mapId?: string;
  fishTier?: string;
  batteryTier?: string;

  damage?: number;
  defense?: number;
  hp?: number;
  capacity?: number;
  carryWeight?: number;
  speedPercent?: number;
  infectionResist?: number;
  healPercent?: number;
  serumEffectPercent?: number;
  extraLootChance?: number;
  fatigueDrainPercent?: number;
  fatigueRecoveryPercent?: number;
  aggroRangePercent?: number;
  attackCooldownPercent?: number;
  critChance?: number;
  craftDurationPercent?: number;
  craftingXpPercent?: number;
  medicalXpPercent?: number;
  craftRefundChance?: number;
  goldWeightReduction?: number;
  goldWeightReductionMax?: number;

  attackCooldown?: number;
  attackRange?: number;
  ammoType?: string;
  magazine?: number;
  reloadMs?: number;
  /** A weapon that has grown with whoever wields it. */
  weaponAttunement?: { authoredLevel: number; effectiveLevel: number };

  heal?: number;
  hunger?: number;
  infection?: number;
  fatigue?: number;
  reduction?: number;
  duration?: number;
  dailyLimit?: number;

  level?: number;
  group?: string;
}

/** One thing that somebody holds. Whatever the server stamps on it stays on it and keeps unlike units apart. */
export interface ItemUnit {
  id: string;
  type: string;
  rarity?: string;
  enhancement?: number;
  enhancementFailures?: number;
  broken?: boolean;
  color?: string;
  locked?: boolean;
  boundTo?: string;
  bound?: boolean;
  soulbound?: boolean;
  questOwner?: string;
  tradable?: boolean;
  activityBound?: boolean;
  adminGift?: boolean;
  cityRewardLevel?: number;
  questReward?: boolean | string;
  materialSaleVersion?: number;
  zombieSaleBonusBps?: number;
  materialSaleCeiling?: number;
  npcResaleBaseCeiling?: number;
  chargeMs?: number;
  cyclesLeft?: number;
  /** Missing counts as one. */
  quantity?: number;
  /** Of gold that lies in a pile. */
  amount?: number;
}

/** Equal units shown as one: its first unit's fields, how many there are, and which. */
export interface InventoryStack extends ItemUnit {
  quantity: number;
  memberIds: string[];
}

/** Slot → id of the unit worn there. */
export type Equipment = Record<string, string | null | undefined>;

/** One row of a grade table: its tickets of 100,000. */
export interface GradeRoll {
  rarity: string;
  tickets: number;
}

export interface CraftRecipe {
  name: string;
  output: string;
  /** Missing counts as 1. */
  outputCount?: number;
  /** Item type → units taken per craft, in the order in which they are taken. */
  materials: Record<string, number>;
  fee: number;
  /** The fee is final: the economy's multiplier leaves it alone. */
  fixedFee?: boolean;
  minLevel?: number;
  duration?: number;
  successChance?: number;
  /** Replaces the crafter's own grade table. */
  gradeRolls?: readonly GradeRoll[];
  setId?: string;
  /** The only counter that crafts it. */
  shop?: string;
  source?: { sheet: string; row: number };
  sourceFormula?: string;
  specialPart?: string;
  status?: string;
  sourceMap?: string;
  quantityPolicy?: string;
  purchasePrice?: number;
  materialCost?: number;
  totalCost?: number;
}
