/*
 * Checks how effects pile up, push each other out and run out, how long meals last, and that the
 * hunger texts state the figures that the rules give. Each test passes `now` itself, so the
 * results don't depend on the clock.
 */
import { expect, test } from 'vitest';
import { ITEMS, RULES } from '../items/rules.ts';
import type { Buff } from '../types/self.ts';
import {
  addBeneficialBuff,
  FOOD_BUFF,
  FOOD_MENU,
  foodBuff,
  FREE_MEAL,
  freeMealBuff,
  isFreeMealBuff,
} from './food-menu.ts';
import { HUNGER_DETAILS, HUNGER_STARVATION, RESTAURANT_HUNGER_DESCRIPTION } from './hunger-guide.ts';
import { applyMasteryPotion } from './mastery-potion.ts';

const meal = (name: string, now: number): Buff => foodBuff({ buffName: name, stat: 'attack', amount: 0.1 }, now);

test('a sixth good effect takes the place of the oldest, never of the potion', () => {
  const player: { buffs?: Buff[] } = {};
  // The potion goes in first and stays at index 0, which lets `names` skip it with `slice(1)`.
  applyMasteryPotion(player, 0);
  // When `f` arrives five meals are running, so 5 + 1 − 5 = 1 has to go: the first in the list,
  // `a`.
  for (const name of 'abcdef') addBeneficialBuff(player, meal(name, 0), 0);
  const names = (): string =>
    player
      .buffs!.slice(1)
      .map(({ name }) => name)
      .join('');
  expect(names()).toBe('bcdef');

  // A harmful effect neither counts towards the limit nor displaces anything, so all five meals
  // stay.
  addBeneficialBuff(player, { name: '!', amount: -0.5, until: 10 }, 0);
  expect(names()).toBe('bcdef!');
  // At 10 the harmful effect is over, as `until` must be greater than `now`; `g` then pushes out
  // `b`.
  addBeneficialBuff(player, meal('g', 10), 10);
  expect(names()).toBe('cdefg');
});

test('food from the bag lasts half an hour', () => {
  expect(foodBuff(FOOD_MENU.chickenSoup!, 1000, true)).toMatchObject({ stat: 'hp', amount: 0.1, until: 1_801_000 });
  expect([freeMealBuff(0), meal('a', 0), undefined].map(isFreeMealBuff)).toEqual([true, false, false]);
});

test('what players read about hunger is what the rules do', () => {
  const fighting = 60 * RULES.hungerAttackPerSecond;
  const walking = 60 * RULES.speed * RULES.hungerWalkPerTile;
  const meal = ITEMS.food!.hunger!;
  // Walking on top of fighting uses up hunger faster, so it gives the shorter time.
  const [shortest, longest] = [meal / (fighting + walking), meal / fighting].map(Math.round);
  expect(HUNGER_DETAILS).toContain(`(+${meal}) จึงชดเชยได้ประมาณ ${shortest}–${longest} นาที`);
  expect(HUNGER_DETAILS).toContain(`ประมาณ ${Math.round(30 * (fighting + walking))} แต้มต่อ 30 นาที`);
  expect(HUNGER_DETAILS).toContain(`ประมาณ ${Math.round(30 * fighting)} แต้ม `);
  expect(HUNGER_STARVATION).toContain(`ลดลง ${100 - 100 * RULES.starvationMultiplier}%`);
  expect(RESTAURANT_HUNGER_DESCRIPTION).toContain(
    `HP ${60 * FREE_MEAL.regenPerSecond} ต่อนาที นาน ${FREE_MEAL.duration / 60_000} นาที`,
  );
  expect(RESTAURANT_HUNGER_DESCRIPTION).toContain(`สูงสุด ${FOOD_BUFF.maxBeneficial} บัพ`);
});
