/*
 * Checks the finished catalogue and the rules that read it: what materials, recipes and gear
 * contain, what worn pieces add up to and what a kill can drop. Ids, counts and order are pinned
 * on purpose, since saved bags refer to materials by id. The drop tests feed in fixed rolls, or
 * compare the computed chances, so nothing here depends on luck.
 */
import { describe, expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import {
  CRAFT_ITEMS,
  CRAFT_RECIPES,
  effectText,
  equipmentEffects,
  MATERIAL_ITEMS,
  MATERIAL_RECOVERY,
  materialDropChances,
  materialDropExpectedCounts,
  materialDropMaxCounts,
  materialDrops,
  SAKURA_KEY_FRAGMENT,
  WORKSHOP_STOCK,
} from './crafting.ts';

const SCRAP_IRON = 'material-4v54m4';

describe('materials', () => {
  test('the workbook yields what saved bags hold', () => {
    // Materials with other kinds of id are left out of the count.
    const workbook = Object.entries(MATERIAL_ITEMS).filter(([id]) => id.startsWith('material-'));
    expect(workbook).toHaveLength(119);
    for (const [, { maps, hunters }] of workbook) {
      expect(maps).not.toHaveLength(0);
      expect(hunters).not.toHaveLength(0);
    }
    expect(MATERIAL_ITEMS[SCRAP_IRON]).toMatchObject({ name: 'เศษเหล็ก', rarity: 'Common', weight: 150, minLevel: 1 });
    // The displayed name has changed; the id still comes from the workbook's name.
    expect(MATERIAL_ITEMS['material-1798j37']!.name).toBe('หน้ากากเชื่อมชำรุด');
  });

  test('each ends on the maps of its level, the first recipe deciding what it is', () => {
    // Used only from level 7 and found only in the street, whose zombies end at level 2: so it drops elsewhere, too.
    expect(MATERIAL_ITEMS['material-1lrm2ab']!.maps).toEqual(['phrakhanong', 'port', 'onnut']);
    expect(MATERIAL_ITEMS['material-tuvg2i']).toMatchObject({ name: 'แผ่นเหล็กบาง', rarity: 'Uncommon', price: 14 });
    // Compares names in the order of the stock list, so reordering the stock fails as well.
    expect(WORKSHOP_STOCK.map((id) => MATERIAL_ITEMS[id]!.name)).toEqual([
      'เศษเหล็ก',
      'เทปกาว',
      'กระเป๋าขาด',
      'เข็มเย็บผ้า',
      'ท่อนเหล็ก',
      'ตะปู',
      'รองเท้า',
      'ไม้หน้าสาม',
      'มีดครัวชำรุด',
      'น้ำปนเปื้อน',
      'ข้าวสารเก่า',
    ]);
  });
});

describe('recipes', () => {
  test.each<[string, Record<string, number>]>([
    // The alias and the special part are the same material.
    ['sacredCord', { 'material-fzt4yb': 2, 'material-178my0y': 2, 'material-mregqq': 1 }],
    ['scavengerGloves', { cloth: 2, [SCRAP_IRON]: 3, 'material-bfuaej': 1, 'material-sd2kvo': 1 }],
    [
      'restoredArmor',
      {
        'material-1wl8m76': 1,
        'material-tuvg2i': 3,
        'material-1vlgwr6': 2,
        'material-yslx39': 2,
        mascotFabric: 1,
        riotPlate: 1,
      },
    ],
    ['recover-material-1cfu3yl', { 'material-1cfu3yl': 1 }],
  ])('%s takes %j', (id, materials) => {
    // Entries are compared instead of objects, so the order of the materials is checked too.
    expect(Object.entries(CRAFT_RECIPES[id]!.materials)).toEqual(Object.entries(materials));
  });

  test('seventeen parts that no recipe wants can be recycled', () => {
    expect(Object.keys(MATERIAL_RECOVERY)).toHaveLength(17);
    expect(MATERIAL_RECOVERY['material-pmph75']).toBe('material-1f13xyg');
    // The `$` requires the recycling hint to end the description: one unit in return, no fee, 80 %
    // success.
    expect(MATERIAL_ITEMS['material-pmph75']!.description).toMatch(/ตัวล็อกโลหะ 1 ชิ้น ไม่เสียเงิน สำเร็จ 80%$/);
  });
});

describe('gear', () => {
  test('says what it does', () => {
    expect(effectText(CRAFT_ITEMS.batteryHarness!)).toBe(
      'ช่องสัมภาระ +22 · ความเร็วเดิน -1% · เวลาคราฟ -10% · รับน้ำหนัก +34 กก.',
    );
    // The range is given but not mentioned in the text. Fractions become percentages, so -0.015
    // reads -1.5%.
    expect(effectText({ damage: 16, speedPercent: -0.015, attackRange: 2 })).toBe('โจมตี +16.0 · ความเร็วเดิน -1.5%');
    // Carry weight is held in grams and shown in kilograms: 1500 becomes 1.5.
    expect(effectText({ carryWeight: 1500 })).toBe('รับน้ำหนัก +1.5 กก.');
    expect(effectText({})).toBe('');
  });

  test('counts once, whole, and in its own slot', () => {
    const pieces = ['toolBelt', 'insulatedGloves', 'weldingMask', 'engineerTrousers', 'trapRemote'];
    // Each id equals its type, so the slots below can name pieces by type. Only the remote is
    // broken.
    const inventory = pieces.map((type) => ({ id: type, type, broken: type === 'trapRemote' }));
    // The slots include traps: the belt is worn a second time as a tool, the remote is broken, one
    // slot is null and one names a piece that isn't in the bag.
    const { totals, sets } = equipmentEffects(
      {
        inventory,
        equipment: {
          belt: 'toolBelt',
          hands: 'insulatedGloves',
          head: 'weldingMask',
          pants: 'engineerTrousers',
          accessory: 'trapRemote',
          tool: 'toolBelt',
          charm: null,
          book: 'gone',
        },
      },
      ITEMS,
    );
    // Four pieces count, the belt once and the remote not at all. That is enough for two of the
    // set's three bonuses.
    expect(sets.map(({ id, count, bonuses }) => [id, count, bonuses.map(({ active }) => active)])).toEqual([
      ['engineer', 4, [true, true, false]],
    ]);
    // Sums of such fractions aren't exact in binary, hence the tolerance.
    expect(totals.craftDurationPercent).toBeCloseTo(-0.05 - 0.08 - 0.03 - 0.15, 9);
    expect(totals.defense).toBe(1 + 5 + 2);
    // Only effects are summed, not other catalogue fields such as an item's weight.
    expect(totals).not.toHaveProperty('weight');
  });
});

describe('drops', () => {
  // Hands out the given rolls one by one; `left` shows afterwards whether some weren't used.
  const dice = (...rolls: number[]) => {
    const left = [...rolls];
    return { random: () => left.shift()!, left };
  };

  test('random numbers are spent in one order', () => {
    // The first roll, 0.3, is below 0.32 and hits, and the 0 after it picks the material. The same
    // goes for 0.55 against 0.56, and 0.009 is below the 0.01 for the key fragment.
    const both = dice(0.3, 0, 0.55, 0, 0.009);
    const drops = materialDrops('khlongtoei', 9, both.random, 0, 'worker');
    expect(drops).toHaveLength(3);
    expect(drops[2]).toBe(SAKURA_KEY_FRAGMENT);
    expect(both.left).toEqual([]);

    // Rolls equal to the chance miss, so the comparisons are strict. A miss spends no roll on
    // picking, which is why three numbers are enough.
    const neither = dice(0.32, 0.56, 0.01);
    expect(materialDrops('khlongtoei', 9, neither.random, 0, 'worker')).toEqual([]);
    expect(neither.left).toEqual([]);

    expect(materialDrops('shelter', 5, dice().random)).toEqual([]);
  });

  test('a bonus helps the targeted roll up to a half, a multiplier both up to certainty', () => {
    // Adding up all materials gives the expected number of units per kill, which is the sum of the
    // two rolls' chances.
    const expected = (bonus: number, multiplier?: number) =>
      Object.values(materialDropExpectedCounts('street', 2, 'walker', bonus, multiplier)).reduce(
        (sum, n) => sum + n,
        0,
      );
    expect(expected(0)).toBeCloseTo(0.32 + 0.56, 9);
    // A bonus of 2 is held at 0.5, so the second chance becomes 0.56 × 1.5 = 0.84 and the first
    // stays. A negative bonus counts as 0.
    expect(expected(2)).toBeCloseTo(0.32 + 0.84, 9);
    expect(expected(-1)).toBeCloseTo(0.32 + 0.56, 9);
    // Ten times either chance is above 1 and is held there, so two units are certain.
    expect(expected(0, 10)).toBeCloseTo(2, 9);
  });

  test('chances and most units of a kill', () => {
    const counts = materialDropMaxCounts('port', 10, 'nobody');
    // With this unknown kind both rolls can give the same material, so two is the most for each.
    expect(new Set(Object.values(counts))).toEqual(new Set([2]));
    const carried = materialDropMaxCounts('street', 2, 'worker');
    expect(carried[SCRAP_IRON]).toBe(2);
    // For a worker some materials can come from just one of the two rolls.
    expect(Object.values(carried)).toContain(1);

    const { [SCRAP_IRON]: chance } = materialDropChances('street', 2, 'worker');
    const { [SCRAP_IRON]: units } = materialDropExpectedCounts('street', 2, 'worker');
    // The chance of at least one unit is below the expected count, because both rolls may give
    // scrap iron: p + q - pq is less than p + q.
    expect(chance).toBeLessThan(units!);
    expect(materialDropChances('khlongtoei', 1, 'x')[SAKURA_KEY_FRAGMENT]).toBe(0.01);
    // An inherited property name isn't taken for a map, so it has no drops.
    expect(materialDropChances('constructor', 10, 'x')).toEqual({});
  });
});
