/*
 * Builds recipes from fixed data, for stones, the sakura key and rewards, and the conversion of
 * spare materials, and completes a recipe table that the caller owns. The stone and sakura makers
 * return new tables, while the functions for boss parts and recovery change the table they are
 * given. Recovery and renaming need their materials in the registry already. The workshop's stock
 * is taken from the same registry, but only after the recipes exist, since their special parts are
 * excluded.
 */
import { SAKURA_CRAFT_GRADE_ROLLS, SAKURA_HEART, SAKURA_ITEMS, SAKURA_REWARDS } from '../../dungeon/samurai-dungeon.ts';
import { BOSS_SIGNATURES } from '../../enemies/bosses.ts';
import type { CraftRecipe, ItemDefinition } from '../../types/item.ts';
import { materialId } from './material-id.ts';
import { MATERIAL_ITEMS } from './materials.ts';

type Recipes = Record<string, CraftRecipe>;

/**
 * Needs the canonical spelling and not the alias เศษโลหะ, because material resolves aliases before
 * it asks for an id.
 */
const SCRAP_IRON = materialId('เศษเหล็ก');

/**
 * A recipe's key need not be its output: rareEnhanceStone can be made from five fragments for a
 * fee, or exchanged for ten basic stones without one.
 */
export const stoneRecipes = (): Recipes => ({
  enhanceStone: {
    name: 'หินตีบวกขั้นต้น',
    output: 'enhanceStone',
    minLevel: 4,
    fee: 70,
    fixedFee: true,
    materials: { enhanceFragment: 5 },
    duration: 1800,
  },
  rareEnhanceStone: {
    name: 'หินตีบวกขั้นกลาง',
    output: 'rareEnhanceStone',
    minLevel: 8,
    fee: 350,
    fixedFee: true,
    materials: { rareEnhanceFragment: 5 },
    duration: 1800,
  },
  exchangeEnhanceStone: {
    name: 'แลกหินตีบวกขั้นกลาง',
    output: 'rareEnhanceStone',
    minLevel: 8,
    fee: 0,
    materials: { enhanceStone: 10 },
    duration: 1800,
    successChance: 1,
  },
});

export const SAKURA_KEY_FRAGMENT = 'sakuraKeyFragment';

/**
 * The standaloneDrop mark keeps an entry out of the stock that workshopStock offers.
 */
export const SAKURA_FRAGMENT_ITEM: ItemDefinition = {
  name: 'เศษกุญแจผนึกคุ้งซากุระ',
  kind: 'material',
  icon: 'scrap',
  rarity: 'Rare',
  weight: 10,
  price: 0,
  minLevel: 1,
  maps: ['khlongtoei'],
  hunters: ['gigi'],
  standaloneDrop: true,
};

/**
 * Each reward gets a recipe under its own item id, and each call builds new material tables. The
 * chances in quantityPolicy are plain text that adds up to 100%, so a change to
 * SAKURA_CRAFT_GRADE_ROLLS has to be repeated there.
 */
export const sakuraRecipes = (): Recipes => ({
  sakuraKey: {
    name: 'กุญแจผนึกคุ้งซากุระ',
    output: 'sakuraKey',
    minLevel: 8,
    fee: 10_000,
    fixedFee: true,
    materials: { [SAKURA_KEY_FRAGMENT]: 5, [SCRAP_IRON]: 2, rope: 1 },
    duration: 1800,
    successChance: 1,
  },
  ...Object.fromEntries(
    SAKURA_REWARDS.map((id): [string, CraftRecipe] => [
      id,
      {
        name: SAKURA_ITEMS[id]!.name,
        output: id,
        minLevel: 10,
        fee: 20_000,
        fixedFee: true,
        materials: {
          [SAKURA_HEART]: 1,
          rareEnhanceStone: 1,
          enhanceStone: 5,
          rareEnhanceFragment: 5,
          [SCRAP_IRON]: 10,
          rope: 3,
        },
        duration: 10_000,
        successChance: 1,
        gradeRolls: SAKURA_CRAFT_GRADE_ROLLS,
        quantityPolicy: 'คราฟชิ้นที่ขาดจากเซ็ต · หัวใจบอส 1 ชิ้นต่อของ 1 ชิ้น · สีเขียว 94.95% · ม่วง 4% · ทอง 1% · พระเจ้า 0.05%',
      },
    ]),
  ),
});

/** Adds each field boss's own part to the one recipe that needs it. */
export function addBossParts(recipes: Recipes): void {
  // Run this once for each table: the amount is set and would stay 1, but the note would be
  // appended again. A signature whose recipe is missing from the table throws.
  for (const { type, recipe: id } of Object.values(BOSS_SIGNATURES)) {
    const recipe = recipes[id]!;
    recipe.materials[type] = 1;
    // The recipe must already have a policy text, as this only appends to it.
    recipe.quantityPolicy += ' · บาลานซ์ฟาร์มหนัก v2: เพิ่มชิ้นส่วนบอสเฉพาะ 1 ชิ้น';
  }
}

/** Parts without a recipe, and what the workshop makes of them. */
const RECOVERY: [from: string, to: string][] = [
  ['เฟืองเก่า', 'ตัวล็อกโลหะ'],
  ['ฟิวส์รถยนต์', 'หัวต่อแบตเตอรี่'],
  ['Serum Sample', 'Mutation Vial'],
  ['น้ำปนเปื้อน', 'Mutation Vial'],
  ['เมือกติดเชื้อ', 'Mutation Vial'],
  ['เกล็ดกลายพันธุ์', 'Mutation Vial'],
  ['ไม้โลงไหม้', 'เถ้าปริศนา'],
  ['เครื่องเชื่อมเสีย', 'เครื่องมือช่าง'],
  ['มอเตอร์แรงสูง', 'หัวต่อแบตเตอรี่'],
  ['Blueprint ฉีกขาด', 'หน้าคู่มือหายาก'],
  ['รหัสสัญญาณ', 'วิทยุเสีย'],
  ['ข้าวสารเก่า', 'แป้ง'],
  ['เครื่องเทศหายาก', 'สมุนไพรแห้ง'],
  ['ธงสัญญาณขาด', 'ผ้าขาว'],
  ['ป้ายเขตปลอดภัย', 'แผ่นเหล็ก'],
  ['กล่องเสบียงยึดพื้นที่', 'กล่องยา'],
  ['Token ผู้รอดชีวิต', 'ตัวล็อกโลหะ'],
];

/**
 * Keyed by the input, so a material has one result, while results may repeat: four inputs lead to
 * Mutation Vial.
 */
export const MATERIAL_RECOVERY: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(RECOVERY.map(([from, to]) => [materialId(from), materialId(to)])),
);

export function addRecovery(recipes: Recipes): void {
  // Belongs after placeMaterials, which would overwrite the note appended to the description. Both
  // materials of a pair must be registered, or reading their fields throws.
  for (const [from, to] of Object.entries(MATERIAL_RECOVERY)) {
    const input = MATERIAL_ITEMS[from]!;
    const output = MATERIAL_ITEMS[to]!;
    const level = input.minLevel!;
    recipes[`recover-${from}`] = {
      name: `แปรรูป${input.name} → ${output.name}`,
      output: to,
      materials: { [from]: 1 },
      minLevel: level,
      fee: 0,
      duration: 1800,
    };
    // The chance shown falls by two points for each level, from 98% at level 1 to 80% at level 10.
    // It is text only; the recipe above sets no successChance.
    input.description += ` · แปรรูปที่ช่างเอกเป็น${output.name} 1 ชิ้น ไม่เสียเงิน สำเร็จ ${100 - 2 * level}%`;
  }
}

/** Common materials of the first levels, which the workshop sells; special parts must be found. */
export function workshopStock(recipes: Recipes): readonly string[] {
  // Recipes without a special part put undefined into the set, which matches no id.
  const special = new Set(Object.values(recipes).map(({ specialPart }) => specialPart));
  return Object.freeze(
    Object.entries(MATERIAL_ITEMS)
      .filter(([id, { standaloneDrop, rarity, minLevel = 1 }]) => {
        // An entry without a level counts as level 1. Level 2 still qualifies, while a Common
        // material of level 3 is not sold.
        return !standaloneDrop && rarity === 'Common' && minLevel <= 2 && !special.has(id);
      })
      .map(([id]) => id),
  );
}

/** Renames two materials that had the same name as wearable gear; their ids stay. */
export function renameMaterials(): void {
  // Rename only after all formulas are read: material and existingMaterial compare the stored name
  // with the written one and would throw for the old spelling. Recipe names that were built
  // earlier keep the old name.
  MATERIAL_ITEMS[materialId('หน้ากากเชื่อม')]!.name = 'หน้ากากเชื่อมชำรุด';
  MATERIAL_ITEMS[materialId('นกหวีดครูพละ')]!.name = 'นกหวีดครูพละเก่า';
}
