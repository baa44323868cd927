/*
 * Defines bags that make carried gold weigh less and works out the share they save. GOLD_POUCHES
 * is the common source: the item definitions are built from it at load, and pouchReduction reads
 * its base and maximum by the unit's type. Grade and enhancement then add to the base.
 * wornPouchReduction first finds the unit in the bag slot, and an empty slot saves nothing.
 */
import { own } from '../kit/own.ts';
import type { CraftRecipe, Equipment, Grade, ItemDefinition, ItemUnit } from '../types/item.ts';

export interface GoldPouch {
  name: string;
  level: number;
  /** Share of the gold's weight that the pouch saves: at first, and at most. */
  base: number;
  max: number;
  weight: number;
  difficulty: string;
}

export const GOLD_POUCHES = Object.freeze<Record<string, GoldPouch>>({
  goldPouch5: { name: 'ย่ามเงินช่างเย็บ', level: 5, base: 0.05, max: 0.15, weight: 450, difficulty: 'ยาก' },
  goldPouch10: { name: 'เป้เงินนิรภัย', level: 10, base: 0.1, max: 0.2, weight: 800, difficulty: 'ยากมาก' },
});

/**
 * A grade without a row, such as Cosmic, adds nothing.
 */
export const POUCH_GRADE_BONUS = Object.freeze<Partial<Record<Grade, number>>>({
  Common: 0,
  Uncommon: 0.01,
  Rare: 0.02,
  Epic: 0.02,
  Legendary: 0.03,
  Divine: 0.04,
});

/** Share that each enhancement adds. */
export const POUCH_STEP = 0.006;

/** A share in percent, to one decimal. */
export const inPercent = (share: number): number => Math.round(share * 1000) / 10;

/**
 * The description is built from the same constants as the sum, so both change together; a maximum
 * of 0.15 reads as 15%, a step of 0.006 as 0.6.
 */
export const GOLD_POUCH_ITEMS: Readonly<Record<string, ItemDefinition>> = Object.freeze(
  Object.fromEntries(
    Object.entries(GOLD_POUCHES).map(([id, { name, level, base, max, weight, difficulty }]) => [
      id,
      {
        name,
        kind: 'bag',
        slot: 'bag',
        sprite: id,
        minLevel: level,
        weight,
        price: 0,
        icon: 'bag',
        goldWeightReduction: base,
        goldWeightReductionMax: max,
        description: [
          `ลดน้ำหนักทองติดตัวได้สูงสุด ${inPercent(max)}%`,
          `เกรดเพิ่ม 0–${inPercent(Math.max(...Object.values(POUCH_GRADE_BONUS)))} จุดเปอร์เซ็นต์ ตีบวกเพิ่มขั้นละ ${inPercent(POUCH_STEP)} จุดเปอร์เซ็นต์`,
          'คราฟ' + difficulty,
          'ใช้แทนเป้เดิม ไม่เพิ่มช่องหรือรับน้ำหนัก',
        ].join(' · '),
      } satisfies ItemDefinition,
    ]),
  ),
);

/**
 * The minimum levels repeat those in GOLD_POUCHES by hand, so a change there has to be made here
 * as well.
 */
export const GOLD_POUCH_RECIPES = Object.freeze<Record<string, CraftRecipe>>({
  goldPouch5: {
    name: 'เย็บย่ามเงินช่างเย็บ',
    output: 'goldPouch5',
    minLevel: 5,
    fee: 3000,
    duration: 6000,
    materials: { cloth: 30, rope: 15, scrap: 20, 'material-15b755z': 12, 'material-a6a1pb': 8 },
  },
  goldPouch10: {
    name: 'ประกอบเป้เงินนิรภัย',
    output: 'goldPouch10',
    minLevel: 10,
    fee: 15_000,
    duration: 10_000,
    materials: {
      cloth: 60,
      rope: 30,
      scrap: 50,
      'material-15b755z': 25,
      'material-a6a1pb': 15,
      'material-1cfu3yl': 6,
      'material-9nqond': 4,
    },
  },
});

type Pouch = Pick<Partial<ItemUnit>, 'type' | 'rarity' | 'enhancement' | 'broken'>;

/** Share of the carried gold's weight that this unit saves while worn. */
export function pouchReduction(unit?: Pouch | null): number {
  const pouch = own(GOLD_POUCHES, unit?.type);
  if (!unit || !pouch || unit.broken) return 0;
  const level = Number.isInteger(unit.enhancement) ? unit.enhancement! : 0;
  // A level outside 0 to 10 counts as 0 and is not pulled to the nearest bound, so 11 adds
  // nothing.
  const enhancement = level >= 0 && level <= 10 ? level : 0;
  const reduction = pouch.base + (own(POUCH_GRADE_BONUS, unit.rarity) ?? 0) + POUCH_STEP * enhancement;
  // Rounding to four decimals clears floating-point remainders before the cap. A Divine goldPouch5
  // at 10 gives 0.05 + 0.04 + 0.06 = 0.15, exactly its maximum; a plain goldPouch10 at 5 gives
  // 0.13.
  return Math.min(pouch.max, Math.round(reduction * 10_000) / 10_000);
}

export function wornPouchReduction(units: readonly ItemUnit[], equipment?: Equipment | null): number {
  const worn = equipment?.bag;
  // An id that is not among the units also gives 0, through the undefined that find returns.
  return worn ? pouchReduction(units.find(({ id }) => id === worn)) : 0;
}
