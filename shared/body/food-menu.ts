import { ECONOMY } from '../items/customization/economy.ts';
import type { Buff } from '../types/self.ts';
import { TOWN } from './town.ts';

export { MEAL_MS } from './meal-time.ts';

const MINUTE = 60_000;

export const FOOD_BUFF = Object.freeze({
  /** Food from the bag gives its bonus for half as long as a dish eaten at the restaurant. */
  portableDuration: 30 * MINUTE,
  mealDuration: 60 * MINUTE,
  maxBeneficial: 5,
});

export const FREE_MEAL = Object.freeze({
  name: 'ข้าวกะเพราป้ามาลี',
  hunger: 35,
  regenPerSecond: 10 / 60,
  cooldown: 60 * MINUTE,
  duration: 30 * MINUTE,
});

export interface MealBuff {
  buffName: string;
  stat: string;
  amount: number;
}

export interface Meal extends MealBuff {
  name: string;
  price: number;
  hunger: number;
  heal: number;
}

export const FOOD_MENU = Object.freeze<Record<string, Readonly<Meal>>>({
  friedRice: Object.freeze({
    name: 'ข้าวผัดป้ามาลี',
    price: ECONOMY.meal,
    hunger: TOWN.mealHunger,
    heal: TOWN.mealHeal,
    buffName: 'อิ่มพร้อมลุย',
    stat: 'attack',
    amount: 0.1,
  }),
  basilRice: Object.freeze({
    name: 'ข้าวกะเพราไข่ดาว',
    price: ECONOMY.meal + 15,
    hunger: 45,
    heal: 10,
    buffName: 'ไฟในกระทะ',
    stat: 'attack',
    amount: 0.15,
  }),
  chickenSoup: Object.freeze({
    name: 'ต้มจืดไก่ร้อน ๆ',
    price: ECONOMY.meal + 15,
    hunger: 35,
    heal: 25,
    buffName: 'ไออุ่นครัวป้า',
    stat: 'hp',
    amount: 0.1,
  }),
});

const isBeneficial = ({ amount = 0 }: Buff): boolean => amount > 0;

/** A canned meal feeds, and gives the same bonus as the first dish of the menu. */
export const PORTABLE_MEAL = Object.freeze({ ...FOOD_MENU.friedRice!, hunger: 35 });

/** The mastery potion costs money, so a meal never replaces its effect. */
const isDisplaceable = (buff: Buff): boolean => isBeneficial(buff) && buff.source !== 'masteryPotionBasic';

/** Adds an effect. If there are too many good ones, the oldest is dropped. */
export function addBeneficialBuff(player: { buffs?: Buff[] | null }, buff: Buff, now: number): void {
  const running = (player.buffs ?? []).filter(({ until = 0 }) => until > now);
  const displaceable = running.filter(isDisplaceable);
  const tooMany = isBeneficial(buff) ? displaceable.length + 1 - FOOD_BUFF.maxBeneficial : 0;
  const displaced = displaceable.slice(0, Math.max(0, tooMany));
  const lasting = { ...buff, onlineRemainingMs: (buff.until ?? now) - now };
  player.buffs = [...running.filter((other) => !displaced.includes(other)), lasting];
}

export function foodBuff({ buffName, stat, amount }: MealBuff, now: number, portable = false): Buff {
  const duration = portable ? FOOD_BUFF.portableDuration : FOOD_BUFF.mealDuration;
  return { source: 'food', name: buffName, stat, amount, duration, until: now + duration };
}

export const freeMealBuff = (now: number): Buff => ({
  source: 'food',
  name: 'อุ่นใจจากครัวป้า',
  stat: 'regen',
  amount: FREE_MEAL.regenPerSecond,
  duration: FREE_MEAL.duration,
  until: now + FREE_MEAL.duration,
});

export const isFreeMealBuff = (buff: Buff | null | undefined): boolean =>
  buff?.source === 'food' && buff.stat === 'regen';
