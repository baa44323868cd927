/*
 * Creates the craftable gear and its recipes from hand-kept number tables, partly joined with rows
 * of the workbook source. Every builder writes an item into the shared gear table and a recipe
 * under the same id into the table passed in. Prices and fees follow from the level alone. Set
 * pieces take their texts and formulas from the workbook, while the other two tables carry their
 * own. Core upgrades are laid over gear that already exists, so the builders have to run in a
 * fitting order.
 */
import { CORE_UPGRADES } from '../../items/equipment-balance.ts';
import type { CraftRecipe, Grade, ItemDefinition, ItemKind } from '../../types/item.ts';
import { CRAFT_SOURCE } from '../crafting-source.ts';
import { existingMaterials, material, parseFormula, text } from './materials.ts';
import { SETS, WORKBOOK_SET_IDS } from './sets.ts';
import { assign } from '../../kit/assign.ts';

/**
 * Starts empty and is filled by the functions below; before they have run, a lookup finds nothing.
 */
export const CRAFT_ITEMS: Record<string, ItemDefinition> = {};

type Effects = Partial<ItemDefinition>;

/** Numbers of the workbook's set pieces, row by row: id, slot, level, grams, effects. */
// prettier-ignore
const SET_PIECES: [string, ItemKind, number, number, Effects][] = [
  ['scavengerGloves', 'hands', 1, 200, { extraLootChance: 0.02 }],
  ['patchedPack', 'bag', 2, 700, { capacity: 4, carryWeight: 1000 }],
  ['wrappedCrowbar', 'tool', 2, 1200, { fatigueDrainPercent: -0.05 }],
  ['dustGoggles', 'head', 3, 150, { extraLootChance: 0.03 }],
  ['oldShopKeys', 'charm', 4, 100, { extraLootChance: 0.04 }],
  ['hunterJacket', 'armor', 3, 2200, { defense: 4, speedPercent: -0.02 }],
  ['nailBracers', 'arms', 3, 500, { damage: 2 }],
  ['rubbleBoots', 'feet', 4, 900, { defense: 1, speedPercent: 0.02 }],
  ['weaponSling', 'accessory', 5, 350, { attackCooldownPercent: -0.04 }],
  ['bloodMask', 'head', 5, 250, { infectionResist: 0.05 }],
  ['medicalBag', 'bag', 3, 650, { capacity: 2, carryWeight: 1500, healPercent: 0.08 }],
  ['herbalWrap', 'arms', 3, 120, { defense: 1, healPercent: 0.03 }],
  ['sterileCase', 'tool', 5, 250, { serumEffectPercent: 0.08 }],
  ['doubleGloves', 'hands', 4, 150, { infectionResist: 0.04 }],
  ['medicalManual', 'book', 6, 300, { medicalXpPercent: 0.15 }],
  ['toolBelt', 'belt', 5, 600, { craftRefundChance: 0.05 }],
  ['insulatedGloves', 'hands', 6, 250, { defense: 1, craftDurationPercent: -0.05 }],
  ['weldingMask', 'head', 7, 550, { defense: 2, craftDurationPercent: -0.08 }],
  ['batteryHarness', 'bag', 8, 2000, { capacity: 2, carryWeight: 2000, speedPercent: -0.01, craftDurationPercent: -0.1 }],
  ['trapRemote', 'accessory', 10, 300, { attackCooldownPercent: -0.06 }],
  ['rubberSneakers', 'feet', 2, 450, { speedPercent: 0.03 }],
  ['darkHood', 'armor', 4, 600, { aggroRangePercent: -0.08 }],
  ['silentBag', 'bag', 6, 600, { capacity: 4, carryWeight: 2000, aggroRangePercent: -0.04 }],
  ['shortcutMap', 'book', 7, 80, { fatigueDrainPercent: -0.1 }],
  ['noiseLure', 'accessory', 9, 500, { aggroRangePercent: -0.08 }],
  ['oldRespirator', 'head', 6, 350, { infectionResist: 0.08 }],
  ['tapedRaincoat', 'armor', 6, 800, { defense: 2, infectionResist: 0.03 }],
  ['filterFlask', 'accessory', 7, 400, { fatigueDrainPercent: -0.08 }],
  ['sacredCord', 'charm', 8, 70, { fatigueRecoveryPercent: 0.15 }],
  ['sampleKit', 'tool', 10, 500, { extraLootChance: 0.08 }],
];

/** Items that the workbook mentions outside its sets: … grams, effects, formula, workbook row, places. */
// prettier-ignore
const EXTRAS: [string, string, ItemKind, number, number, Effects, string, [string, number], string][] = [
  ['nailedBat', 'ไม้ตะปูเสริมเหล็ก', 'weapon', 1, 1800, { damage: 16 }, 'ไม้หน้าสาม x1 + ตะปู x3 + เศษเหล็ก x2 + เทปกาว x1', ['Craft Links', 6], 'หมู่บ้าน/ถนน'],
  ['explorerPack2', 'กระเป๋าสำรวจ Tier 2', 'bag', 5, 900, { capacity: 8, carryWeight: 8000 }, 'กระเป๋าขาด x1 + ผ้าเก่า x3 + เชือก x2 + เข็มเย็บผ้า x1', ['Craft Links', 5], 'ห้าง/ถนน/ตลาด/หมู่บ้าน'],
  ['filterMask', 'หน้ากากกรองอากาศ', 'head', 5, 250, { infectionResist: 0.06 }, 'หน้ากาก x1 + ถ่านกรอง x2 + ผ้า x2 + สายรัด x1', ['Craft Links', 11], 'โรงพยาบาล/ตลาด/ห้าง'],
  ['panicAmulet', 'เครื่องรางกัน Panic', 'charm', 6, 80, { fatigueRecoveryPercent: 0.12 }, 'ตะกรุดแตก x1 + สายสิญจน์ x2 + เถ้าปริศนา x1 + ผ้าขาว x1', ['Craft Links', 13], 'วัด'],
  ['restoredBaton', 'กระบองซ่อมแซม', 'weapon', 6, 1100, { damage: 30 }, 'กระบอง x1 + เทปกาว x2 + สายหนัง x1', ['Drop Matrix', 79], 'สถานีตำรวจ'],
  ['kitchenKnife', 'มีดครัวดี', 'weapon', 2, 400, { damage: 14, attackCooldown: 850 }, 'มีดครัวชำรุด x1 + เศษเหล็ก x2 + ผ้าเก่า x1', ['ซอมบี้และบอส', 5], 'ตลาด'],
  ['surgicalKnife', 'มีดผ่าตัด', 'weapon', 4, 200, { damage: 18, attackCooldown: 800 }, 'ใบมีดผ่าตัด x2 + ท่อนเหล็ก x1 + แอลกอฮอล์ x1', ['ซอมบี้และบอส', 7], 'โรงพยาบาล'],
  ['restoredPistol', 'ปืนซ่อมจากปืนพัง', 'weapon', 8, 1200, { damage: 42, attackRange: 6, attackCooldown: 1200, ammoType: 'crafted9mm' }, 'ปืนพัง x1 + เศษเหล็ก x4 + น็อตและสกรู x3 + เครื่องมือช่าง x1', ['Drop Matrix', 80], 'สถานีตำรวจ/โกดัง'],
  ['restoredArmor', 'เสื้อเกราะซ่อมแซม', 'armor', 7, 2800, { defense: 11, speedPercent: -0.03 }, 'เสื้อเกราะเสียหาย x1 + แผ่นเหล็กบาง x3 + ผ้าหนา x2 + สายหนัง x2', ['Drop Matrix', 84], 'สถานีตำรวจ/โกดัง'],
  ['crafted9mm', 'กระสุนคราฟเอง 9mm', 'material', 8, 12, {}, 'ปลอกกระสุน x2 + ดินปืน x1 + เศษโลหะ x1 + เครื่องมือช่าง x1', ['Craft Links', 10], 'สถานีตำรวจ/โกดัง'],
];

/** Id, name, level, grams, effects, formula, set. */
// prettier-ignore
const TROUSERS: [string, string, number, number, Effects, string, string?][] = [
  ['patchedTrousers', 'กางเกงผ้าปะชุน', 1, 700, { defense: 1 }, 'ผ้าเก่า x3 + เชือก x1'],
  ['rubberWorkTrousers', 'กางเกงช่างเสริมยาง', 5, 1100, { defense: 2 }, 'ผ้าหนา x2 + ยางรถ x1 + สายหนัง x1 + เทปกาว x1'],
  ['fieldArmorTrousers', 'กางเกงเกราะภาคสนาม', 10, 1800, { defense: 4 }, 'ผ้าหนา x3 + แผ่นเหล็กบาง x2 + ผ้ากันน้ำขาด x1 + สายรัดหนัง x1'],
  ['scavengerTrousers', 'กางเกงคุ้ยซากปะผ้า', 2, 750, { defense: 1, extraLootChance: 0.01 }, 'ผ้าเก่า x3 + ผ้าหนา x1 + เชือก x1 + เทปกาว x1', 'scavenger'],
  ['hunterTrousers', 'กางเกงนักล่าเสริมเหล็ก', 4, 1300, { defense: 2, damage: 1 }, 'ผ้าหนา x2 + แผ่นเหล็กบาง x1 + สายรัดหนัง x1 + ตะปู x2', 'hunter'],
  ['medicTrousers', 'กางเกงเวชสนาม', 4, 800, { defense: 1, healPercent: 0.04 }, 'ผ้าสะอาด x2 + ผ้าหนา x1 + ยางรัด x1 + แอลกอฮอล์ x1', 'medic'],
  ['engineerTrousers', 'กางเกงช่างบุฉนวน', 7, 1200, { defense: 2, craftDurationPercent: -0.03 }, 'ผ้าหนา x2 + ยางรถ x1 + สายไฟขาด x2 + ฉนวนเก่า x1', 'engineer'],
  ['runnerTrousers', 'กางเกงย่องเงียบ', 6, 650, { defense: 1, speedPercent: 0.01 }, 'ผ้าดำ x2 + ผ้าหนา x1 + เข็มเย็บผ้า x1 + โฟมซับเสียง x1', 'runner'],
  ['resistantTrousers', 'กางเกงกันเปื้อนหนองบอน', 7, 1100, { defense: 2, infectionResist: 0.03 }, 'ผ้ากันน้ำขาด x1 + พลาสติก x2 + เทปกาว x2 + ยางรถ x1', 'resistant'],
];

/**
 * Level 1 costs 60 and level 10 costs 240.
 */
const priceAt = (level: number): number => 40 + 20 * level;
/**
 * Level 1 costs 8 and level 10 costs 35, on top of the materials.
 */
const feeAt = (level: number): number => 5 + 3 * level;
const DURATION = 1800;

/**
 * Workbook rows and number rows are matched by position only. Moving a row in one list without the
 * other gives pieces the numbers of their neighbours, and no error reports it.
 */
export function addSetPieces(recipes: Record<string, CraftRecipe>): void {
  CRAFT_SOURCE.equipment.forEach((row, i) => {
    const piece = SET_PIECES[i];
    // A workbook row beyond the end of the number table stops the build.
    if (!piece) throw new Error(`Set piece without numbers: row ${row.row}`);
    const [id, kind, level, weight, effects] = piece;
    // Five consecutive rows form a set, in the order of the set ids: row index 7, the rubble
    // boots, gives floor(7 / 5) = 1, the second set. Inserting a single row would shift all later
    // pieces across the set borders.
    const setId = WORKBOOK_SET_IDS[Math.floor(i / 5)]!;
    const source = { sheet: row.sheet, row: row.row };
    const name = text(row, 'C');
    const places = text(row, 'K');

    // The effects are spread after the general fields, so an effect of the same name would win;
    // the three source fields come later still and can't be replaced by an effect.
    CRAFT_ITEMS[id] = {
      name,
      kind,
      minLevel: level,
      weight,
      setId,
      rarity: text(row, 'J') as Grade,
      price: priceAt(level),
      icon: 'equipment',
      ...effects,
      sourceEffect: text(row, 'F'),
      source,
      sourceSlot: text(row, 'D'),
    };
    // Each of the set's five rows writes these three texts, so those of its last row remain. The
    // set must already exist in SETS.
    SETS[setId]!.sourceBonuses = ['G', 'H', 'I'].map((column) => text(row, column));

    // The formula is parsed before the special part is looked up. Places and level go along
    // because a new material takes them from the recipe that first uses it, which makes the row
    // order matter here too.
    const materials = parseFormula(text(row, 'L'), places, level);
    const specialPart = material(text(row, 'M'), places, level, true);
    // The formula may already contain the special part. Its count is then raised, for example from
    // 2 to 3, not overwritten.
    materials[specialPart] = (materials[specialPart] ?? 0) + 1;
    recipes[id] = {
      name,
      output: id,
      materials,
      fee: feeAt(level),
      minLevel: level,
      setId,
      source,
      sourceFormula: text(row, 'L'),
      specialPart,
      quantityPolicy: 'สูตรหลักตาม Sheet + ชิ้นส่วนเฉพาะ 1 ชิ้น (ค่าบาลานซ์)',
      duration: DURATION,
    };
  });
}

/**
 * Here the formula and places come from the table itself; sheet and row are only recorded as the
 * source and nothing is read from them.
 */
export function addExtras(recipes: Record<string, CraftRecipe>): void {
  for (const [id, name, kind, level, weight, effects, formula, [sheet, row], places] of EXTRAS) {
    const source = { sheet, row };
    // Rarity depends on the level: the pistol and the ammunition, both at level 8, become Rare,
    // and the rest Uncommon. The ammunition is of kind material, yet it is stored among the gear
    // and gets the equipment icon.
    CRAFT_ITEMS[id] = {
      name,
      kind,
      minLevel: level,
      weight,
      price: priceAt(level),
      rarity: level >= 8 ? 'Rare' : 'Uncommon',
      icon: kind === 'weapon' ? 'weapon' : 'equipment',
      ...effects,
      source,
    };
    recipes[id] = {
      name,
      output: id,
      minLevel: level,
      fee: feeAt(level),
      materials: parseFormula(formula, places, level),
      duration: DURATION,
      source,
      quantityPolicy: 'จำนวนวัสดุ/ค่าบาลานซ์สำหรับ real-time v1',
    };
  }

  // Has to follow the loop, which creates this recipe. One craft is set to yield 9 rounds, with a
  // 95 % chance of success.
  assign(recipes.crafted9mm!, { outputCount: 9, successChance: 0.95 });
}

/**
 * Works on the item objects already in the gear table, so it needs the set pieces and extras to be
 * there. An unknown id throws, which keeps a misspelt or removed item from losing its upgrade
 * silently.
 */
export function raiseCoreStats(): void {
  for (const [id, stats] of Object.entries(CORE_UPGRADES)) {
    const gear = CRAFT_ITEMS[id];
    if (!gear) throw new Error(`Core upgrade of unknown gear: ${id}`);
    assign(gear, stats);
  }
}

/**
 * Unlike the other builders, this one passes neither places nor a level with the formula, so
 * trousers can't supply those for a material.
 */
export function addTrousers(recipes: Record<string, CraftRecipe>): void {
  for (const [id, name, level, weight, effects, formula, setId] of TROUSERS) {
    // Trousers without a set get no setId key at all, in the item as well as in the recipe; this
    // applies to the first three rows.
    const ofSet = setId ? { setId } : {};
    // All trousers are Common, whatever their level. The first row, at level 1 with defense 1,
    // gets a price of 60 and, in the recipe below, a fee of 8.
    CRAFT_ITEMS[id] = {
      name,
      kind: 'pants',
      minLevel: level,
      weight,
      rarity: 'Common',
      price: priceAt(level),
      icon: 'equipment',
      ...effects,
      ...ofSet,
    };
    recipes[id] = {
      name,
      output: id,
      minLevel: level,
      fee: feeAt(level),
      materials: existingMaterials(formula),
      duration: DURATION,
      ...ofSet,
    };
  }
}
