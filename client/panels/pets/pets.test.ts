/*
 * Checks the texts and buttons that the pet panels produce from a player's state, without a
 * browser page. Most cases build a small state with player, render it to markup text and search
 * that text for what the player would see.
 */
import { expect, test } from 'vitest';
import type { SelfState } from '../../../shared/types/self.ts';
import { petCards } from './pet-cards.ts';
import { collectionMarkup } from './pet-collection.ts';
import { PETS, petAbility, petAbilityAt } from './pet-facts.ts';
import { petWiki } from './pet-guide.ts';

/**
 * PETS is a list of id and pet pairs, turned into an object here so that tests can look pets up by
 * id.
 */
const pet = Object.fromEntries(PETS);
const NOW = 1_000_000;
/**
 * The cast lets a test give just the fields it is about; the others may be missing at run time.
 */
const player = (more: Partial<SelfState>): SelfState =>
  ({ id: 'me', mapId: 'shelter', serverTime: NOW, skills: {}, inventory: [], equipment: {}, ...more }) as SelfState;

test.each([
  ['rat', 5, 'เก็บของระยะ 1.44 ช่อง · เว้นช่วง 2.5 วินาที · สูงสุด 3 ชิ้น/ครั้ง'],
  ['corgi', 1, 'เก็บของระยะ 2 ช่อง · เว้นช่วง 1.88 วินาที · สูงสุด 3 ชิ้น/ครั้ง'],
  ['cat', 2, 'เพิ่มดาเมจเจ้าของ 1.44% · ไม่ตีเอง'],
  ['dog', 10, 'ช่วยตี 14 หน่วย/ครั้ง · ทุก 2 วินาที'],
  ['whiteMedic', 2, 'ลดเชื้อเฉพาะเจ้าของที่เรียกใช้ครั้งละ 1% ทุก 58.5 วินาที'],
  ['premiumZombie', 1, 'เก็บของระยะ 1.5 ช่อง · เว้นช่วง 2.5 วินาที · สูงสุด 2 ชิ้น/ครั้ง'],
])('%s at level %i', (id, level, text) => {
  expect(petAbilityAt(pet[id]!, level)).toBe(text);
});

test('a collector’s rhythm is told in full where it is sold', () => {
  expect(petAbility(pet.corgi!)).toBe('เดินไปเก็บของในระยะ 2–4 ช่อง · เว้นช่วงเก็บ ทุก 1.875 วินาที · สูงสุด 3 ชิ้น/ครั้ง');
});

/**
 * Gives one entry for each adopt button of the pet, in page order: 'disabled' or undefined. The
 * pattern sees the attribute only when it stands last in the tag.
 */
const adoption = (self: SelfState, id: string): (string | undefined)[] =>
  [...petCards(self).text.matchAll(new RegExp(`data-adopt="${id}"[^>]*?( disabled)?>`, 'g'))].map(([, shut]) =>
    shut?.trim(),
  );

// The first button is the one for diamonds, the second the one for gold. Activity gold counts with
// coins, so 7000 + 5000 meets the price of 12 000, while 11 999 coins fall one short. Traces
// matter to the second button alone: 149 shut it but leave the first open. A payment hold shuts
// both.
test.each<[Partial<SelfState>, (string | undefined)[]]>([
  [{ diamonds: 300, coins: 11_999, petTraces: { whiteMedic: 150 } }, [undefined, 'disabled']],
  [{ diamonds: 299, coins: 7000, activityGold: 5000, petTraces: { whiteMedic: 150 } }, ['disabled', undefined]],
  [{ diamonds: 300, coins: 12_000, petTraces: { whiteMedic: 149 } }, [undefined, 'disabled']],
  [{ diamonds: 300, coins: 12_000, petTraces: { whiteMedic: 150 }, paymentHold: true }, ['disabled', 'disabled']],
])('with %j the medic is to be had %j', (more, buttons) => {
  expect(adoption(player(more), 'whiteMedic')).toEqual(buttons);
});

test('the armoured dog waits for every boss', () => {
  // Two of the bosses are beaten and portBoss is not; one kill of it is enough to open the button.
  const kills = { riotBoss: 1, surgeonBoss: 2 };
  const self = player({ coins: 99_999, petTraces: { armoredDog: 100 }, petBossKills: kills });
  expect(adoption(self, 'armoredDog')).toEqual(['disabled']);
  expect(adoption({ ...self, petBossKills: { ...kills, portBoss: 1 } }, 'armoredDog')).toEqual([undefined]);
});

test('a pet in the second slot alone rests from there', () => {
  // The dog is in both fields, and the support slot must decide which slot the button names.
  const self = player({ pets: ['dog'], petSupport: 'dog' });
  const text = collectionMarkup(self).text;
  expect(text).toContain('● ช่อง 2');
  expect(/data-call="dog" data-slot="(\d)" data-out="true"/.exec(text)?.[1]).toBe('2');
});

test('the encyclopedia has a table for every pet', () => {
  const text = petWiki().text;
  expect(text.match(/class="pet-levels"/g)).toHaveLength(PETS.length);
  expect(text).not.toMatch(/undefined|NaN/);
});
