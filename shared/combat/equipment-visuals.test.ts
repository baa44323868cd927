/*
 * Checks which item or fashion is drawn in each slot, how a weapon is held, and which catalogue
 * rows get an art plan. The helpers build a minimal player: equipment holds unit ids, and the
 * inventory turns those ids back into item types.
 */
import { expect, test } from 'vitest';
import { FASHIONS } from '../items/customization.ts';
import { ITEMS } from '../items/rules.ts';
import { itemVisualPlan, resolveEquipmentVisuals, weaponPose } from './equipment-visuals.ts';

const unit = (type: string) => ({ id: `u-${type}`, type });
const wearing = (slots: Record<string, string>) => ({
  equipment: Object.fromEntries(Object.entries(slots).map(([slot, type]) => [slot, `u-${type}`])),
  inventory: Object.values(slots).map(unit),
});

const [fashion, { slot }] = Object.entries(FASHIONS).find(([, piece]) => piece.slot === 'armor')!;

test('worn gear shows in its own slot only', () => {
  const player = wearing({ weapon: 'crowbar', head: 'vest', armor: 'vest' });
  // No unit in the inventory has this id, so the slot is left out, as is the head, where a vest is
  // of the wrong kind.
  player.equipment.feet = 'lost';
  expect(resolveEquipmentVisuals(player, ITEMS)).toEqual({
    weapon: {
      itemId: 'u-crowbar',
      type: 'crowbar',
      artId: 'crowbar',
      color: ITEMS.crowbar!.color,
      pose: 'crowbar',
      cosmetic: false,
    },
    armor: expect.objectContaining({ type: 'vest', pose: undefined }),
  });
});

test('an owned fashion covers the gear, but never a Sakura piece', () => {
  // The plain text under skin is no fashion choice and must be passed over without an error.
  const look = (armor: string, wardrobe: string[]) =>
    resolveEquipmentVisuals(
      { ...wearing({ armor }), avatar: { [slot]: { type: fashion }, skin: 'x' }, wardrobe },
      ITEMS,
      FASHIONS,
    ).armor;
  expect(look('vest', [])).toMatchObject({ type: 'vest' });
  expect(look('vest', [fashion])).toMatchObject({ artId: `avatar-${fashion}`, color: '#73835b', cosmetic: true });
  expect(look('sakuraArmor', [fashion])).toMatchObject({ type: 'sakuraArmor', cosmetic: false });
});

test.each([
  ['nailedBat', 'heavy'],
  ['gear-factoryRifle', 'pistol'],
  ['sakuraKatana', undefined],
  ['vest', 'unarmed'],
  ['constructor', 'unarmed'],
])('%s is held as %s', (type, pose) => {
  // The name constructor is inherited by plain objects, so it shows that only a table's own keys
  // are looked up.
  expect(weaponPose(type, ITEMS)).toBe(pose);
});

test('art is planned for what the table describes, and the rest is named', () => {
  const { restoredPistol, vest, boots, sakuraArmor } = ITEMS as Required<typeof ITEMS>;
  // Boots are neither armour nor weapon, so without allSlots they get no row.
  const plan = itemVisualPlan({ restoredPistol: restoredPistol!, vest: vest!, boots: boots! });
  expect(plan.map(({ id, actions }) => [id, actions])).toEqual([
    ['restoredPistol', ['walk', 'attack', 'reload']],
    ['vest', ['walk']],
  ]);
  expect(() => itemVisualPlan({ sakuraArmor: sakuraArmor! })).toThrow('Missing item art plan: sakuraArmor');
});
