/*
 * Tests the item panels mostly through the markup text they return, without a page: pictures,
 * inventory cards, titles, craft uses, worn gear, and the sorting and merging of lists. Small
 * builders make players, cards and stacks with fixed ids, and the cases then look for button
 * attributes and Thai words in the result. Many expectations read names and levels from `ITEMS`,
 * but others, such as weights, the guard percentage and the number of slots, are written out and
 * must follow a change of the game's data.
 */
import { describe, expect, it } from 'vitest';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { itemIcon, itemIconPath } from '../../../icons/item-icons.ts';
import { compareItemCategories } from './item-category-order.ts';
import { inventoryCard, itemTitle } from './item-ui.ts';
import { materialCraftMarkup } from './material-craft-uses.ts';
import { equipmentDetailMarkup, equipmentMarkup } from './player-equipment-ui.ts';
import { compactStorageRows, visibleStorageRows } from './storage-list-controls.ts';

/**
 * A player with just the fields these tests need; the cast hides the rest. The level of 3 is low
 * enough to keep `gear-freight-head` out of reach.
 */
const player = (rest: Partial<SelfState> = {}): SelfState =>
  ({ id: 'me', level: 3, inventory: [], equipment: {}, ...rest }) as unknown as SelfState;

describe('item pictures', () => {
  it('are there for everything', () => {
    // Lists the types without a picture, so that a failure names them.
    expect(Object.keys(ITEMS).filter((type) => !itemIconPath(type))).toEqual([]);
    expect(itemIconPath('gear-freight-head')).toMatch(/^\/assets\/expansion-equipment-rework-v2\/.*\/helmet\.png\?v=/);
    expect(itemIconPath('constructor')).toBeUndefined();
  });

  // Rows of a label, what is passed to `itemIcon` and the grade expected. `toString` is a name
  // that every object inherits, so it would be found by a careless lookup in the table of grades.
  it.each([
    ['gear that is only shown', 'sakuraKatana', 'Common'],
    ['gear that is held', { type: 'sakuraKatana', rarity: 'Divine' as const }, 'Divine'],
    ['a grade that does not exist', { type: 'bandage', rarity: 'toString' as never }, 'Common'],
    ['nothing', undefined, 'Common'],
  ])('stand in the grade of %s', (_, value, grade) => {
    expect(itemIcon(value).text).toContain(`data-item-grade="${grade}"`);
  });

  it('cannot be broken out of by a class', () => {
    expect(itemIcon('crowbar', '"><script>').text).not.toContain('<script>');
  });
});

describe('item cards', () => {
  // Runs of white space become one space, so that expected texts can span what the template breaks
  // over several lines. Every card here has the id `u1` unless the item brings another.
  const card = (
    item: Partial<ItemUnit> & { type: string },
    self: Partial<SelfState> = {},
    dropTypeCount?: number,
  ): string =>
    inventoryCard({ id: 'u1', ...item }, player(self), { showCraftUses: true, dropTypeCount }).text.replace(
      /\s+/g,
      ' ',
    );
  // The card looks for its id among all slots, so `u1` counts as worn whatever its type.
  const worn = { equipment: { weapon: 'u1', head: 'u1' } };

  // Each row has a label, the finished card, texts it must contain and texts it must not. The
  // cards are drawn while the table is built, so an error thrown by `inventoryCard` stops the
  // collection of tests and not just one case. The `<` at the end of some texts shows that nothing
  // follows, as with the weight of a single unit.
  it.each([
    [
      'a stack',
      card({ type: 'bandage', quantity: 5 }, {}, 5),
      [
        '>×5<',
        'น้ำหนัก 0.25 กก. · ชิ้นละ 0.05 กก.',
        'data-use-item="u1"',
        'data-quick-medicine="bandage"',
        'data-drop-item="u1"',
        'data-drop-type="bandage"',
        'data-craft-uses="bandage"',
      ],
      [],
    ],
    ['a single unit', card({ type: 'bandage' }), ['น้ำหนัก 0.05 กก.<'], ['ชิ้นละ', 'data-drop-type']],
    [
      'a broken weapon in the hand',
      card({ type: 'crowbar', broken: true }, worn),
      ['data-equip="u1">ถอด<'],
      ['data-drop-item'],
    ],
    [
      'a broken weapon in the bag, beside a better one',
      card({ type: 'crowbar', broken: true }, {}, 2),
      ['data-equip="u1" disabled>สวมใส่<', 'data-drop-item="u1"'],
      ['data-drop-type'],
    ],
    [
      'gear above the level',
      card({ type: 'gear-freight-head' }),
      [`data-equip="u1" disabled>ต้องมี Lv.${ITEMS['gear-freight-head']!.minLevel}<`],
      [],
    ],
    [
      'a locked unit',
      card({ type: 'rope', locked: true }, {}, 3),
      ['data-lock-next="false" aria-pressed="true">🔒'],
      ['data-drop-item', 'data-drop-type'],
    ],
    [
      'the doctor’s supplies',
      card({ type: 'supplies', questOwner: 'me' }, {}, 3),
      ['data-drop-item="u1"', 'กลับไปเก็บใหม่ได้'],
      ['data-drop-type'],
    ],
    ['a bound unit', card({ type: 'rope', bound: true }), [], ['data-drop-item']],
    [
      'a fishing rod',
      card({ type: 'fishingRod' }),
      ['data-use-rod="u1"', 'data-craft-uses'],
      ['data-equip', 'data-use-item'],
    ],
    [
      'an empty battery in use',
      card({ type: 'scooterBatteryRare' }, { vehicle: { batteryId: 'u1' } }),
      ['✓ ติดตั้งใน Scooter อยู่', 'ประจุ 0% · Scooter วิ่งได้อีกประมาณ 0 ช่อง / Premium 0 ช่อง', 'ชาร์จได้อีก 3 รอบ'],
      [],
    ],
    [
      'a battery that can’t be charged again',
      card({ type: 'scooterBatteryRare', cyclesLeft: 0 }),
      ['ชาร์จได้ 0 รอบ', 'ชาร์จได้อีก 0 รอบ'],
      [],
    ],
    ['an account under review', card({ type: 'rope' }, { paymentHold: true }), ['data-drop-item="u1" disabled'], []],
    [
      'something newer than the page',
      card({ type: 'gone' }, {}, 1),
      ['>gone<', 'ของใหม่', 'data-drop-item="u1"'],
      ['data-equip', 'data-use-item'],
    ],
    ['a colour from outside', card({ type: 'crowbar', color: '"><b>' }), [], ['"><b>']],
  ])('offer what can be done with %s', (_, text, has, lacks) => {
    for (const part of has) expect(text).toContain(part);
    for (const part of lacks) expect(text).not.toContain(part);
  });

  // The broken crowbar has an enhancement of 25 but shows no `+`, and a type that is gone is named
  // by its type.
  it.each([
    [{ type: 'crowbar', enhancement: 3, rarity: 'Epic' as const }, `${ITEMS.crowbar!.name} +3 · มหากาพย์`],
    [{ type: 'crowbar', enhancement: 25, broken: true }, `${ITEMS.crowbar!.name} · พัง`],
    [{ type: 'gone' }, 'gone'],
  ])('name %o', (item, title) => expect(itemTitle(item)).toBe(title));

  it('tell what a material becomes', () => {
    expect(materialCraftMarkup('cloth').text).toContain('ค่าคราฟ');
    expect(materialCraftMarkup('fishingRod').text).toContain('ยังไม่มีสูตรคราฟที่ใช้วัสดุชิ้นนี้');
  });
});

describe('worn gear', () => {
  // The weapon is known and graded, while the type on the head is not in `ITEMS`.
  const wornEquipment = {
    weapon: { type: 'crowbar', rarity: 'Epic' as const, enhancement: 3 },
    head: { type: 'gone' },
  };

  it('shows each slot with its grade, and a type that is gone as empty', () => {
    const text = equipmentMarkup({ name: '<i>', level: 4, wornEquipment }, 'weapon').text.replace(/\s+/g, ' ');
    expect(text).toContain(`${ITEMS.crowbar!.name} +3`);
    expect(text).toContain('มหากาพย์');
    // With 13 slots and only the weapon recognised, 12 are empty, the one on the head among them.
    // A new slot changes this number.
    expect(text.match(/ไม่ได้สวมใส่/g)).toHaveLength(12);
    expect(text).toContain('data-equipment-slot="weapon" aria-pressed="true"');
    expect(text).not.toContain('<i>');
  });

  it('guards only while it is whole', () => {
    // Draws the detail of the same crowbar, whole or broken.
    const detail = (broken: boolean): string =>
      equipmentDetailMarkup({ wornEquipment: { weapon: { type: 'crowbar', broken } } }, 'weapon').text;
    expect(detail(false)).toContain('ลดแรงปะทะกายภาพจากซอมบี้ 6%');
    expect(detail(true)).not.toContain('ลดแรงปะทะ');
    expect(equipmentDetailMarkup({ wornEquipment }, 'head').text).toBe('');
    // An inherited property name is not a slot and must not be found as one.
    expect(equipmentDetailMarkup({ wornEquipment }, 'constructor').text).toBe('');
  });

  // A piece with damage may name one such figure, a piece with defense one, and a piece with both
  // two. More means that the general description repeats figures already told by the effects.
  it('tells the figures of a graded piece once: those that count', () => {
    // Everything that fits a slot, apart from batteries.
    const worn = Object.entries(ITEMS).filter(
      ([, { kind, batteryTier }]) => Object.hasOwn(SLOT_NAMES, kind) && !batteryTier,
    );
    const twice = worn.filter(([type, { kind }]) => {
      const unit = { id: type, type, rarity: 'Epic', enhancement: 2 };
      const words = equipmentDetailMarkup({ wornEquipment: { [kind]: unit } }, kind).text;
      return (
        (words.match(/(โจมตี|ดาเมจ|ป้องกัน) \+\d/g) ?? []).length >
        Number(!!ITEMS[type]!.damage) + Number(!!ITEMS[type]!.defense)
      );
    });
    // Compared with an empty list, so that a failure names the offending types.
    expect(twice).toEqual([]);
  });
});

describe('lists of items', () => {
  // Member ids are the stack's id and a number: `stack('rope', 2, 'again')` holds `again0` and
  // `again1`. Another id allows two stacks of one type.
  const stack = (type: string, quantity: number, id = type): InventoryStack => ({
    id,
    type,
    quantity,
    memberIds: Array.from({ length: quantity }, (_, i) => `${id}${i}`),
  });

  it('stand in the order of the catalogue, kind by kind', () => {
    const order = ['crowbar', 'cap', 'vest', 'bandage', 'crafted9mm', 'scrap', 'gone'];
    // Starts from the reverse, so that the comparison has to move everything. The unknown `gone`
    // belongs last.
    const sorted = [...order].reverse().map((type) => ({ type }));
    expect(sorted.sort(compareItemCategories).map(({ type }) => type)).toEqual(order);
  });

  it('find by name and by type, and sort to the end', () => {
    const rows = [stack('rope', 2), stack('crowbar', 1), stack('scrap', 9), stack('rope', 2, 'again')];
    // Gives the positions in the original `rows`, not in the filtered list.
    const found = (query: string, sort?: string): number[] =>
      visibleStorageRows(rows, query, sort).map(({ index }) => index);
    // Blank queries match all four rows, and spaces around a query and its case don't matter.
    expect(found('  ')).toHaveLength(4);
    expect(found(' CROWBAR')).toEqual([1]);
    expect(found(ITEMS.rope!.name, 'name-desc')).toEqual([0, 3]);
    // Quantities 9, 2, 2 and 1: the two rope stacks tie and keep their order. An unknown sort,
    // even one named like an inherited method, leaves the rows as they are.
    expect(found('', 'quantity-desc')).toEqual([2, 0, 3, 1]);
    expect(found('', 'valueOf')).toEqual([0, 1, 2, 3]);
  });

  it('hold one row for all that are alike', () => {
    const rows = [
      stack('bandage', 25, 'a'),
      stack('bandage', 5, 'b'),
      { ...stack('bandage', 1, 'c'), locked: true },
      stack('crowbar', 1, 'd'),
      stack('crowbar', 1, 'e'),
    ];
    // The open bandages become 25 + 5 = 30 with all 30 member ids. The locked one stays apart, and
    // so do the two crowbars.
    expect(compactStorageRows(rows).map(({ quantity, memberIds }) => [quantity, memberIds.length])).toEqual([
      [30, 30],
      [1, 1],
      [1, 1],
      [1, 1],
    ]);
    // Merging must not add members to the caller's own stack.
    expect(rows[0]!.memberIds).toHaveLength(25);
    // Rows that wrap an item are merged too, by joining their `ids`.
    const kept = ['x', 'y'].map((id) => ({ item: { id, type: 'rope' }, ids: [id] }));
    expect(compactStorageRows(kept).map(({ ids }) => ids)).toEqual([['x', 'y']]);
  });
});
