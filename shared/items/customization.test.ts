/*
 * Checks the two ways of handling a submitted look, strict and mending, and the two views of a
 * player's equipment: what is drawn on the character and what an inspection lists.
 */
import { expect, test } from 'vitest';
import { DEFAULT_LOOK, isColor, normalizeLook, validLook, visibleEquipment } from './customization.ts';
import { publicEquipment } from './player-equipment.ts';
import { ITEMS } from './rules.ts';

test('looks are checked as sent, or mended', () => {
  expect(normalizeLook()).toEqual(DEFAULT_LOOK);
  // Each part is mended on its own: the unknown hair falls back to the default while the valid
  // parts beside it stay, and the color keeps its capitals.
  expect(normalizeLook({ gender: 'female', hair: 'mohawk', skin: '#FFAA00', rigHairId: 'bob' })).toEqual({
    ...DEFAULT_LOOK,
    gender: 'female',
    skin: '#FFAA00',
    rigHairId: 'bob',
  });
  // This rig hair goes with the female gender only, so mending drops it here, and the strict check
  // below refuses the whole look for it.
  expect(normalizeLook({ gender: 'male', rigHairId: 'bob' })).toEqual(DEFAULT_LOOK);

  expect(validLook(DEFAULT_LOOK)).toBe(true);
  expect(validLook({ ...DEFAULT_LOOK, rigHairId: 'bob' })).toBe(false);
  expect([null, 'look', {}, { ...DEFAULT_LOOK, shirt: 'red' }].map(validLook)).toEqual([false, false, false, false]);
  expect(['#fff', '414853', '#41485', '#4148533', '#414853'].map(isColor)).toEqual([false, false, false, false, true]);
});

/**
 * The backpack is worn on the head on purpose: it is drawn there, but the inspection leaves it out
 * because its kind is another slot.
 */
const PLAYER = {
  inventory: [
    { id: 'c', type: 'crowbar', rarity: 'Epic' as const, enhancement: 3 },
    { id: 'v', type: 'vest', color: '#010203' },
    { id: 'b', type: 'backpack' },
    { id: 'g', type: 'scavengerGloves' },
  ],
  equipment: { weapon: 'c', armor: 'v', head: 'b', hands: 'g' },
  wardrobe: ['bomber'],
};

test('others see sprites, and owned fashion over them', () => {
  const crowbar = { sprite: 'crowbar', color: '#818990', type: 'crowbar' };
  const vest = { sprite: 'vest', color: '#010203', type: 'vest' };
  const head = { sprite: 'backpack', color: '#c7ac7c', type: 'backpack' };
  expect(visibleEquipment(PLAYER, ITEMS)).toEqual({ weapon: crowbar, armor: vest, head });

  // Only the armor entry counts. The cap is not in the wardrobe, and the bomber is no weapon, so
  // both slots go on showing the real gear.
  const avatar = {
    armor: { type: 'bomber', color: '#aabbcc' },
    head: { type: 'fieldCap' },
    weapon: { type: 'bomber' },
  };
  expect(visibleEquipment({ ...PLAYER, avatar }, ITEMS)).toEqual({
    weapon: crowbar,
    armor: { sprite: 'jacket', color: '#aabbcc', type: 'bomber', cosmetic: true },
    head,
  });
  expect(visibleEquipment({}, ITEMS)).toEqual({});
});

test('inspection shows worn gear in its own slot, without identities', () => {
  expect(publicEquipment(PLAYER, ITEMS)).toEqual({
    weapon: { type: 'crowbar', rarity: 'Epic', enhancement: 3 },
    armor: { type: 'vest', rarity: 'Common', enhancement: 0 },
    hands: { type: 'scavengerGloves', rarity: 'Common', enhancement: 0 },
  });
});
