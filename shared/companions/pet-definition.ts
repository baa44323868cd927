/** A value at level 1 and at level 10. */
export type PetRange = readonly [number, number];

export interface PetPrice {
  diamonds: number;
  gold: number;
  traces: number;
}

export interface PetDefinition {
  name: string;
  role: string;
  gold: number;
  diamonds?: number;
  /** Trace points that adopting the pet for gold costs in addition. */
  traces: number;
  /** Kinds of enemies whose kills give trace points. */
  kinds: readonly string[];
  traceChance?: number;
  /** Bosses that the player must have killed before. */
  bosses?: readonly string[];
  adoptionOptions?: Readonly<Record<string, PetPrice>>;

  speed: number;
  range?: number;
  cooldown: number;
  damage?: PetRange;
  attackBonus?: PetRange;
  /** Most damage per second that the attack bonus may add. */
  bonusDpsCap?: PetRange;
  minimumAttackBoost?: number;
  heal?: PetRange;
  defense?: PetRange;
  materialBonus?: PetRange;
  extraMaterialChance?: PetRange;
  collectRange?: PetRange;
  collectMs?: PetRange;
  collectCount?: number;
  carryWeight?: number;
  ownerSpeedPercent?: number;
  infectionReduction?: number;
  cooldownReduction?: readonly number[];

  maxLevel?: number;
  oneLevel?: boolean;
  premiumOnly?: boolean;
  paymentOnly?: boolean;
  artId?: string;
}
