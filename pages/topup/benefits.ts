/*
 * Turns the numbers of the game's rules into the Thai sales texts of the shop. The figures are
 * formatted once when the module loads, and the descriptions and card lines are put together from
 * those strings, so a changed rule reaches them without editing the wording. The texts are ready
 * before any drawing; drawBenefits then just writes the card lines into the page.
 */
import { MASTERY_POTION_BONUS, MASTERY_POTION_DURATION } from '../../shared/body/mastery-potion.ts';
import { ONIU_PET, ONIU_PRODUCT } from '../../shared/companions/oniu-offer.ts';
import { PREMIUM, PREMIUM_PET_REACH } from '../../shared/economy/premium.ts';
import { TRADE_RULES } from '../../shared/economy/trade.ts';
import { percent } from '../../shared/kit/numbers.ts';
import { part } from './shop.ts';

/** What the shop's offers give. All figures are those of the rules, as nobody may be sold anything else. */

const { skillXpPercent, enemyGoldPercent, storageWeight, supporterStorageWeight } = PREMIUM;
/**
 * Weights are kept in grams, so 50,000 becomes 50 กก.
 */
const kilos = (grams: number): string => `${grams / 1000} กก.`;

const xp = percent(skillXpPercent);
const spoils = percent(enemyGoldPercent);
/**
 * The rules count tax in hundredths of a percent, while percent takes a fraction: 250 becomes
 * 0.025.
 */
const tax = percent(TRADE_RULES.premiumTaxBps! / 10_000);
const supporterTax = percent(TRADE_RULES.supporterTaxBps! / 10_000);
const load = kilos(ONIU_PET.carryWeight!);
const speed = percent(ONIU_PET.ownerSpeedPercent!);

/** For whoever is no member yet. */
export const PREMIUM_ADDS = `Premium เพิ่ม ${xp === spoils ? 'EXP และ' : `EXP ${xp} และ`}มูลค่าขายวัสดุเก็บกู้จากศัตรู ${spoils} · คลัง ${kilos(storageWeight)} · ภาษีขายเหลือ ${tax} · คู่หูเก็บของ Lv.1`;

/**
 * Supporters differ from other members in storage and tax here; the remaining figures are shared.
 */
export function benefitsOf(supporter: boolean): string {
  const room = kilos(supporter ? supporterStorageWeight : storageWeight);
  return `EXP ทุกสกิล +${xp} · มูลค่าขายวัสดุเก็บกู้จากศัตรู +${spoils} · คลังเพิ่ม ${room} · ซอมบี้เก็บของ Lv.1 ระยะ ${PREMIUM_PET_REACH} ช่อง · ภาษี ${supporter ? supporterTax : tax}`;
}

/** The chosen product in the summary, by id. */
export const DESCRIPTIONS: Readonly<Record<string, string>> = {
  oniu350: `${ONIU_PRODUCT.diamonds} เพชร + ออนิวถาวร · น้ำหนัก +${load} · เดินเร็ว +${speed} · Lv.${ONIU_PET.maxLevel} · ซื้อครั้งเดียวต่อ ID`,
  appearance: 'สิทธิ์เปลี่ยนรูปลักษณ์ 1 ครั้ง · ใช้ในเขตปลอดภัย',
  premium30: 'สมาชิก Premium 30 วัน',
  premium365: `Premium 365 วัน · กรอบ Diamond · ออร่า Supporter · คลัง Premium +${kilos(storageWeight)} และ Diamond +${kilos(supporterStorageWeight - storageWeight)} รวม +${kilos(supporterStorageWeight)}`,
};

/**
 * The duration is in milliseconds, so 7,200,000 would read as 2 hours.
 */
export const MASTERY_POTION = `ยาบัฟความชำนาญขั้นต้น · EXP +${percent(MASTERY_POTION_BONUS)} ขวดละ ${MASTERY_POTION_DURATION / 3_600_000} ชั่วโมง`;

/** Lines on the offers' cards, by the id of their elements. */
const CARDS: Readonly<Record<string, string>> = {
  'oniu-title': `ออนิว + ${ONIU_PRODUCT.diamonds} เพชร`,
  'oniu-gives': `รถคู่หูที่ไม่เคยถามว่าทำไมต้องแบกเศษเหล็กอีกแล้ว แบกเพิ่ม ${load} และพาเดินเร็วขึ้น ${speed}`,
  'premium-gives': `EXP ทุกสกิล +${xp} คลังเพิ่ม ${kilos(storageWeight)} และภาษีขายเหลือ ${tax}`,
  'premium-year-gives': `ทุกอย่างของ Premium พร้อมกรอบ Diamond ออร่า Supporter คลังรวม +${kilos(supporterStorageWeight)} และภาษีขาย ${supporterTax}`,
};

/**
 * Each key of CARDS must match the id of an element on the page, as the text is written straight
 * into it.
 */
export function drawBenefits(): void {
  for (const [id, text] of Object.entries(CARDS)) part(id).textContent = text;
}
