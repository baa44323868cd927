import { expect, it } from 'vitest';
import { PHARMACY_CRAFT_PROFILE } from '../../../shared/crafting/pharmacy-crafting.ts';
import { expansionServiceProfile } from '../../../shared/crafting/expansion-services.ts';
import { materialId } from '../../../shared/crafting/workbook/material-id.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { craftOutcome } from './workshop/craft-result.ts';
import { craftServiceSignature } from './workshop/craft-service-refresh.ts';
import { dojoCraftStats } from './workshop/equipment-sheets.ts';
import { materialSource } from './workshop/material-source.ts';
import { materialSources } from './workshop/recipe-card.ts';
import { tradeItemGroups } from './trade/trade-items.ts';
import {
  choicesAmong,
  dropStale,
  everyRecipe,
  isWanted,
  offeredRecipes,
  type WorkshopFilters,
} from './workshop/workshop-filters.ts';

const town = offeredRecipes();
const HUB = expansionServiceProfile('bangphlat-crafting')!;
const hub = offeredRecipes(HUB);

it('each counter offers its own recipes, and a choice that it lacks falls back to all', () => {
  for (const profile of [PHARMACY_CRAFT_PROFILE, HUB])
    expect(new Set(offeredRecipes(profile).map(({ id }) => id))).toEqual(new Set(profile.recipeIds));
  expect(town.some(({ shop }) => shop)).toBe(false);
  const chosen: WorkshopFilters = { level: '3', group: 'scavenger', category: 'weapon', search: 'ผ้า', ready: true };
  dropStale(chosen, choicesAmong(hub));
  expect(chosen).toEqual({ level: 'all', group: 'all', category: 'weapon', search: 'ผ้า', ready: true });
});

it.each<[string, Partial<WorkshopFilters>, (recipe: (typeof town)[number]) => boolean]>([
  ['weapons and their ammunition', { group: 'weapons' }, ({ id }) => id === 'crafted9mm'],
  ['what belongs to no set', { group: 'other' }, ({ id }) => id === 'medkit'],
  ['ammunition as a category of its own', { category: 'ammo' }, ({ output }) => output === 'crafted9mm'],
  ['a material by its name', { search: 'ผ้าพันแผล' }, ({ materials }) => 'bandage' in materials],
])('the filters find %s', (_, change, includes) => {
  const found = town.filter((recipe) => isWanted(recipe, { ...everyRecipe(), ...change }));
  expect(found.some(includes)).toBe(true);
  expect(found.length).toBeLessThan(town.length);
});

const beginner = { mapId: 'workshop-inside', level: 1 };
const veteran = { mapId: 'bangphlat-3-inside', level: 15 };

it.each([
  ['mat-freightDriver-common', beginner, /^คนขับรถ.* Lv\.11 · .* · 38% ต่อครั้ง · ซื้อไม่ได้$/],
  ['enhanceFragment', beginner, /^ซอมบี้ทั่วไป Lv\.4–7/],
  ['sakuraBossHeart', beginner, /^จากขุนดาบอาคุมะ.*ไม่มีขายในร้าน$/],
  ['cloth', beginner, /^ถนนร้าง.* Lv\.1 .*\nซื้อได้ที่สหกรณ์ชุมชน$/],
  ['alcohol', beginner, /^ถนนร้าง.* Lv\.1 .*\nซื้อได้ที่ร้านยาชุมชน$/],
  [materialId('แผ่นยางถนน'), beginner, /^ถนนร้าง.* Lv\.1 .*\nลานคลองสาน.* Lv\.11 .*$/],
  [materialId('แผ่นยางถนน'), veteran, /^ลานคลองสาน.* Lv\.11 .*$/],
  [materialId('แผ่นเหล็กบาง'), beginner, /^ดอกไม้.* Lv\.4 .*$/],
])('the sources of %s for %o: the nearest hunt first, and only shops that sell it', (type, seeker, text) => {
  expect(materialSource(type, seeker)).toMatch(text);
});

it('materials are for sale at the workshop alone, not with the others who craft', () => {
  const recipe = town.find(({ id }) => id === 'crafted9mm')!;
  const hubProfile = expansionServiceProfile('bangphlat-crafting');
  expect(materialSources(recipe, { ...beginner, level: 9 }).text).toContain('data-buy');
  expect(materialSources(recipe, veteran, hubProfile).text).not.toContain('data-buy');
});

it('what is brewed saves on the price at the counter', () => {
  const compared = offeredRecipes(PHARMACY_CRAFT_PROFILE).map(({ output, purchasePrice }) => [output, purchasePrice]);
  expect(compared).toEqual(compared.map(([output]) => [output, ITEMS[output!]!.price]));
});

it('gear of the outer districts shows what every grade and level gives', () => {
  const { text } = dojoCraftStats(hub.find(({ output }) => output.startsWith('gear-'))!);
  expect(text).toContain('ไม่ธรรมดา 94.94% · มหากาพย์ 4% · ตำนาน 1% · พระเจ้า 0.05% · Cosmic 0.01%');
  expect(text.match(/<th>\+20<\/th>/g)).toHaveLength(5);
  expect(dojoCraftStats(town.find(({ output }) => output === 'medkit')!).text).toBe('');
});

it('a counter is drawn anew for what it shows, never for the ticking of its worker', () => {
  const at = (id: string, more = {}, time = 0): string => {
    const self = { mapId: 'm', interaction: { id, revision: 1 }, inventory: [], ...more };
    return craftServiceSignature({ self, time } as unknown as StateSnapshot);
  };
  const midnight = 17 * 3_600_000;
  expect(at('workshop', { craftReadyAt: 5 }, midnight)).toBe(at('workshop'));
  expect(at('workshop', { level: 2 })).not.toBe(at('workshop'));
  expect(at('pharmacy-crafter', {}, midnight)).not.toBe(at('pharmacy-crafter'));
  expect(at('enhancer', { diamonds: 1 })).not.toBe(at('enhancer'));
});

it.each([
  ['คราฟสำเร็จ · หมวก', 'success'],
  ['คราฟไม่สำเร็จ', 'failure'],
  ['ได้รับ คราฟสำเร็จ', undefined],
  [undefined, undefined],
])('the message %s tells how a craft went', (text, outcome) => {
  expect(craftOutcome({ text })).toBe(outcome);
});

it('units that differ in anything but their id are offered apart', () => {
  const vest = { type: 'vest', marks: { b: 1, a: 2 } };
  const units = [
    { ...vest, id: '1' },
    { id: '2', marks: { a: 2, b: 1 }, type: 'vest' },
    { ...vest, id: '3', enhancement: 1 },
  ];
  expect(tradeItemGroups(units).map(({ quantity, memberIds }) => [quantity, memberIds])).toEqual([
    [2, ['1', '2']],
    [1, ['3']],
  ]);
});
