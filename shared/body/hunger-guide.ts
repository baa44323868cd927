/*
 * Builds the Thai texts on hunger from the rules and the meal values, so that these figures follow
 * when the values are tuned. Rates per minute come first, then the fragments that several texts
 * share, then the texts themselves. Everything is computed once, when the module loads. Figures
 * typed into the prose, such as the limit of 100, have to be changed by hand.
 */
import { RULES } from '../items/play-rules.ts';
import { FOOD_BUFF, FOOD_MENU, FREE_MEAL, MEAL_MS, PORTABLE_MEAL } from './food-menu.ts';

/** Texts about hunger, the same in every panel. */

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** Hunger that a minute of fighting costs, and a minute of walking. */
const FIGHTING = 60 * RULES.hungerAttackPerSecond;
const WALKING = 60 * RULES.speed * RULES.hungerWalkPerTile;

const span = (least: number, most: number): string => `${Math.round(least)}–${Math.round(most)}`;
const { hunger } = PORTABLE_MEAL;
/**
 * The lower bound is for fighting while walking, the upper one for fighting on the spot.
 */
const makesUpFor = span(hunger / (FIGHTING + WALKING), hunger / FIGHTING);
/**
 * Not rounded, so a multiplier with many decimals would show them all to the player.
 */
const starved = `${100 * (1 - RULES.starvationMultiplier)}%`;
const mostBuffs = FOOD_BUFF.maxBeneficial;
/**
 * The cooldown is exactly 60 minutes, which reads as "every hour"; another value, say 90 minutes,
 * would be written out in minutes.
 */
const again = FREE_MEAL.cooldown === HOUR ? 'ทุกชั่วโมง' : `ทุก ${FREE_MEAL.cooldown / MINUTE} นาที`;
const dishes = Object.values(FOOD_MENU).map((dish) => dish.hunger);

export const FOOD_HUNGER_DESCRIPTION = `อิ่ม +${hunger} · ชดเชยการฟาร์มต่อเนื่องประมาณ ${makesUpFor} นาที · ดาเมจ +${100 * PORTABLE_MEAL.amount}% นาน ${FOOD_BUFF.portableDuration / MINUTE} นาที (บัพซ้อนได้ สูงสุด ${mostBuffs} บัพดี)`;

export const HUNGER_SUMMARY = `ความอิ่มลดเฉพาะตอนเดินจริง โจมตีโดนเป้าหมาย ตกปลา และออกกำลังกายซึ่งใช้มากที่สุด ยืนนิ่ง พัก ออฟไลน์ หรือเซิร์ฟเวอร์รีสตาร์ตไม่ทำให้หิว · ข้าวกระป๋อง (+${hunger}) ชดเชยการฟาร์มต่อเนื่องประมาณ ${makesUpFor} นาที ขึ้นกับจังหวะเดินและโจมตี`;

/**
 * The 30 minutes are multiplied in before rounding; rounding the rate per minute first would make
 * its error 30 times as large.
 */
export const HUNGER_DETAILS = `ความอิ่มลดเฉพาะตอนเดินจริง โจมตีโดนเป้าหมาย เหวี่ยงเบ็ดแต่ละครั้ง และออกกำลังกายซึ่งใช้มากที่สุด (รอบละ ${RULES.trainingHungerCost}) ยืนนิ่ง พัก ออฟไลน์ หรือเซิร์ฟเวอร์รีสตาร์ตไม่ทำให้หิว สู้ต่อเนื่องพร้อมเดินด้วยความเร็วพื้นฐานใช้ประมาณ ${Math.round(30 * (FIGHTING + WALKING))} แต้มต่อ 30 นาที ถ้าสู้อยู่กับที่ใช้ประมาณ ${Math.round(30 * FIGHTING)} แต้ม ข้าวกระป๋อง 1 ชิ้น (+${hunger}) จึงชดเชยได้ประมาณ ${makesUpFor} นาที ตัวเลขนี้คือเวลาที่อาหาร 1 ชิ้นชดเชยให้ ไม่ใช่เวลาจากอิ่ม 100 จนหมด และไม่ใช่ระยะเวลาของบัพโจมตี`;

export const HUNGER_STARVATION = `เมื่อความอิ่มเหลือ 0 ตัวละครจะหิวโซ: โจมตี HP สูงสุด และความเร็วลดลง ${starved} HP ที่ถูกกดไว้จะกลับมาเมื่อกินจนความอิ่มเกิน 0 เช่น 100 → ${100 * RULES.starvationMultiplier} → 100 ถ้าไม่ได้รับดาเมจระหว่างนั้น ส่วน HP ที่เสียจากการถูกโจมตีไม่กลับมาเอง ได้คืนจากการฟื้นฟูของอาหารเท่านั้น ความอิ่มสะสมได้สูงสุด 100`;

/**
 * The dishes feed 40, 45 and 35, so the span reads 35–45; the free dish gives 60 × 10 / 60 = 10 HP
 * a minute.
 */
export const RESTAURANT_HUNGER_DESCRIPTION = `สั่งแล้วตัวละครจะนั่งกิน ${MEAL_MS / 1000} วินาที จึงได้รับความอิ่ม HP และบัพ จานที่มีราคาคิดเงินเมื่อกินเสร็จ ยกเลิกก่อนนั้นไม่เสียเงิน จานฟรีฟื้น HP ${60 * FREE_MEAL.regenPerSecond} ต่อนาที นาน ${FREE_MEAL.duration / MINUTE} นาที รับได้${again} บัพดีซ้อนได้สูงสุด ${mostBuffs} บัพ บัพใหม่แทนบัพที่เก่าที่สุด เมนูร้อนอื่นเพิ่มความอิ่ม ${span(Math.min(...dishes), Math.max(...dishes))} และให้บัพ ${FOOD_BUFF.mealDuration / HOUR} ชั่วโมง ความอิ่มสะสมได้สูงสุด 100`;
