import type { VisibleItem } from '../items/customization/worn.ts';
import type { EquipmentKind } from './item.ts';
import type { Grade } from './item.ts';

/** How people look, and what others see of their clothes. */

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
  rarity?: Grade;
}

export type EquipmentVisuals = Partial<Record<EquipmentKind, EquipmentVisual | null>>;

export interface FashionPiece {
  type?: string;
  color?: string;
}

/** Fashion worn over the gear, by slot, and the body's own `skin` and `body`. */
export type Avatar = { skin?: string; body?: string } & Partial<Record<EquipmentKind, FashionPiece | null>>;

export interface Banner {
  pattern?: string;
  emblem?: string;
  color?: string;
  image?: string | null;
}

/** Fields on looks that every drawn person has. */
export interface Looks {
  appearance?: Appearance;
  /** The item drawn in each slot. */
  look?: Partial<Record<EquipmentKind, VisibleItem>>;
  equipmentVisuals?: EquipmentVisuals;
  avatar?: Avatar;
  wornEquipment?: Partial<
    Record<EquipmentKind, { type?: string; enhancement?: number; rarity?: Grade; broken?: boolean }>
  >;
  banner?: Banner | null;
  aura?: string | null;
  creatorAura?: boolean | string;
  supporterAura?: boolean | string;
  creatorTitle?: string | boolean;
  premiumName?: boolean;
  supporterName?: boolean;
  survivorTitle?: { id: string; name: string } | null;
  horsePillEffect?: unknown;
  developer?: boolean;
  clientPlatform?: string;
}
