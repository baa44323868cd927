import { own } from '../kit/own.ts';
import type { ItemDefinition } from '../types/item.ts';
import { WEAPON_BALANCE } from './weapon-balance.ts';
import type { Archetype } from './weapon-balance.ts';

export const TACTICAL_COMBAT = Object.freeze({
  /** How long after avoiding an enemy's blow the next blow at it is stronger. */
  counterMs: 1800,
  counterBonus: 0.1,
  /** Successive blows at one enemy that stagger or push it. */
  blows: 3,
  /** How long an enemy resists both after having been staggered or pushed. */
  controlCooldownMs: 6000,
  staggerMs: 650,
  pushTiles: 0.45,
  lightMs: 1200,
  lightSpeed: 1.06,
});

export interface TacticInfo {
  family: 'ranged' | 'heavy' | 'reach' | 'light' | 'basic';
  name: string;
  description: string;
}

const tactic = (family: TacticInfo['family'], name: string, description: string): Readonly<TacticInfo> =>
  Object.freeze({ family, name, description });

const { blows, controlCooldownMs, counterBonus, counterMs, lightMs, lightSpeed } = TACTICAL_COMBAT;
const resists = controlCooldownMs / 1000;

const RANGED = tactic('ranged', 'คุมระยะ', 'รักษาระยะและเผื่อจังหวะบรรจุกระสุน');
const HEAVY = tactic('heavy', 'ขัดจังหวะ', `ตีเป้าหมายเดิมครบ ${blows} ครั้งทำให้ซอมบี้ธรรมดาเสียหลัก · ต้านทานร่วม ${resists} วินาที`);
const REACH = tactic('reach', 'เปิดระยะ', `ตีเป้าหมายเดิมครบ ${blows} ครั้งผลักซอมบี้ธรรมดาเปิดทาง · ต้านทานร่วม ${resists} วินาที`);
const LIGHT = tactic(
  'light',
  'เปลี่ยนตำแหน่ง',
  `ตีสำเร็จแล้วเดินคล่องขึ้น ${Math.round(100 * (lightSpeed - 1))}% นาน ${lightMs / 1000} วินาที`,
);
const BASIC = tactic(
  'basic',
  'จับจังหวะ',
  `เดินหลบท่าง้างแล้วสวนเป้าหมายเดิมใน ${counterMs / 1000} วินาที ดาเมจเพิ่ม ${100 * counterBonus}% ครั้งเดียว`,
);

const BY_ARCHETYPE: Partial<Record<Archetype, Readonly<TacticInfo>>> = {
  blunt: HEAVY,
  breach: HEAVY,
  reach: REACH,
  blade: LIGHT,
  sword: LIGHT,
  fists: LIGHT,
};

/** A weapon's effects besides damage; rarity and enhancement don't change them. */
export function weaponTactics(
  definition?: Pick<ItemDefinition, 'ammoType'> | null,
  type?: string | null,
): Readonly<TacticInfo> {
  if (definition?.ammoType) return RANGED;
  const archetype = own(WEAPON_BALANCE, type)?.archetype;
  return (archetype && BY_ARCHETYPE[archetype]) ?? BASIC;
}
