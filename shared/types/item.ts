/** Item types and single units. */

/** Kinds of equipment. Each has one slot, which has the same name. */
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

/** Grades of items, from plain to finest. */
export type Grade = 'Common' | 'Uncommon' | 'Rare' | 'Epic' | 'Legendary' | 'Divine' | 'Cosmic';

export interface ItemDefinition {
  name: string;
  kind: ItemKind;
  slot?: EquipmentKind;
  sprite?: string;
  icon?: string;
  color?: string;
  rarity?: Grade;
  description?: string;

  /** Weight in grams; 1000 if missing. */
  weight?: number;
  price?: number;
  npcSellPrice?: number;
  npcSellable?: boolean;
  /** Whether the sale price is fixed, without the economy's factor. */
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
  /** For a weapon whose values rise with the player's level. */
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

/**
 * A single item. Whatever fields the server adds stay on it; units with different fields don't stack. One that somebody
 * keeps is frozen: it is replaced by another, never changed.
 */
export interface ItemUnit {
  readonly id: string;
  readonly type: string;
  readonly rarity?: Grade;
  readonly enhancement?: number;
  readonly enhancementFailures?: number;
  readonly broken?: boolean;
  readonly color?: string;
  readonly locked?: boolean;
  readonly boundTo?: string;
  readonly bound?: boolean;
  readonly soulbound?: boolean;
  readonly questOwner?: string;
  readonly tradable?: boolean;
  readonly activityBound?: boolean;
  readonly adminGift?: boolean;
  readonly cityRewardLevel?: number;
  readonly questReward?: boolean | string;
  readonly materialSaleVersion?: number;
  readonly zombieSaleBonusBps?: number;
  readonly materialSaleCeiling?: number;
  readonly npcResaleBaseCeiling?: number;
  readonly chargeMs?: number;
  readonly cyclesLeft?: number;
  /** 1 if missing. */
  readonly quantity?: number;
  /** Amount of gold in a pile. */
  readonly amount?: number;
}

/** Equal units shown as one: the fields of the first, the number of units, and their ids. */
export interface InventoryStack extends ItemUnit {
  quantity: number;
  memberIds: string[];
}

/** Id of the worn unit by slot. */
export type Equipment = Partial<Record<EquipmentKind, string | null>>;

/** A row of a rarity table: its tickets out of 100,000. */
export interface GradeRoll {
  rarity: Grade;
  tickets: number;
}

export interface CraftRecipe {
  name: string;
  output: string;
  /** 1 if missing. */
  outputCount?: number;
  /** Number of units by item type, in the order in which they are used up. */
  materials: Record<string, number>;
  fee: number;
  /** Whether the fee is final, without the economy's factor. */
  fixedFee?: boolean;
  minLevel?: number;
  duration?: number;
  successChance?: number;
  /** Used instead of the table that follows from the crafter's level. */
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
