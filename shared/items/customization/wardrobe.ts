import type { PetDefinition } from '../../companions/pet-definition.ts';
import { PET_CATALOG } from '../../companions/pets.ts';
import { EXTRA_SLOTS } from '../../crafting/crafting.ts';
import type { EquipmentKind } from '../../types/item.ts';
import { ECONOMY_BALANCE } from '../economy-balance.ts';

/** Equipment slots in the order shown; an item whose kind is a key here can be worn. */
export const SLOT_NAMES = Object.freeze<Record<EquipmentKind, string>>({
  weapon: 'อาวุธ',
  armor: 'เสื้อ',
  pants: 'กางเกง',
  head: 'หมวก',
  feet: 'รองเท้า',
  bag: 'กระเป๋า',
  ...EXTRA_SLOTS,
});

export interface Fashion {
  name: string;
  slot: EquipmentKind;
  sprite: string;
  price: number;
}

const fashion = (name: string, slot: EquipmentKind, sprite: string, price: number): Fashion => ({
  name,
  slot,
  sprite,
  price: price * ECONOMY_BALANCE.cosmetics,
});

/** Fashion is bought once, drawn over the gear in its slot, and changes no stat. */
export const FASHIONS = Object.freeze<Record<string, Fashion>>({
  bomber: fashion('แจ็กเก็ตนักเดินทาง', 'armor', 'jacket', 100),
  fieldCap: fashion('หมวกชุมชน', 'head', 'cap', 60),
  canvasBag: fashion('เป้แฟชั่น', 'bag', 'backpack', 90),
  cityBoots: fashion('บูตเดินเมือง', 'feet', 'boots', 80),
});

export const AURAS: Readonly<Record<string, string>> = Object.freeze({
  none: 'ไม่ใช้',
  amber: 'แสงอรุณ',
  teal: 'ละอองบึง',
  violet: 'ม่วงราตรี',
});

/** Price of an aura in diamonds, paid once. */
export const AURA_PRICE = 300;

export const BANNERS: Readonly<Record<string, string>> = Object.freeze({
  stripe: 'แถบกู้ภัย',
  chevron: 'แนวหน้า',
  rays: 'แสงอรุณ',
});

/** Pets as the shop lists them. */
export const PETS: Readonly<Record<string, Omit<PetDefinition, 'damage'> & { price: number; damage: number }>> =
  Object.freeze(
    Object.fromEntries(
      Object.entries(PET_CATALOG).map(([id, pet]) => [id, { ...pet, price: pet.gold, damage: pet.damage?.[0] ?? 0 }]),
    ),
  );
