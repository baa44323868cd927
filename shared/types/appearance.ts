/** How somebody looks, and what they wear as others see it. */

export interface Appearance {
  gender?: 'male' | 'female';
  skin?: string;
  hair?: string;
  hairColor?: string;
  shirt?: string;
  pants?: string;
  skinId?: string;
  rigHairId?: string;
  parts?: Record<string, unknown>;
  samuraiLoose?: boolean;
  samuraiBattle?: boolean;
  [extra: string]: unknown;
}

export interface EquipmentVisual {
  itemId?: string;
  type?: string;
  artId?: string;
  color?: string;
  pose?: string;
  cosmetic?: boolean;
  variant?: string | number;
  materialId?: string;
  enhancement?: number;
  rarity?: string;
  [extra: string]: unknown;
}

export type EquipmentVisuals = Record<string, EquipmentVisual | null | undefined>;

/** Fashion worn over the gear: slot → piece, with the body's own `skin` and `body` beside them. */
export type Avatar = Record<string, unknown>;

export interface Banner {
  pattern?: string;
  emblem?: string;
  color?: string;
  image?: string | null;
  [extra: string]: unknown;
}

/** What every drawn person shows to everybody. */
export interface Looks {
  appearance?: Appearance;
  look?: Record<string, unknown>;
  equipmentVisuals?: EquipmentVisuals;
  avatar?: Avatar;
  wornEquipment?: Record<string, { type?: string; enhancement?: number; rarity?: string; broken?: boolean }>;
  banner?: Banner | null;
  aura?: string | null;
  creatorAura?: boolean | string;
  supporterAura?: boolean | string;
  creatorTitle?: string | boolean;
  premiumName?: boolean;
  supporterName?: boolean;
  survivorTitle?: ({ name?: string } & Record<string, unknown>) | null;
  horsePillEffect?: unknown;
  developer?: boolean;
  clientPlatform?: string;
}
