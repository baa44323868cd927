/*
 * Links each weapon type to an archetype profile and to the one technique of that archetype. The
 * tables are built in order while the module loads: techniques from the rows, then profiles that
 * gather their weapons from the balance table, then an index from type back to archetype. A lookup
 * runs the other way, from type through the index to the profile, and through its skillId to the
 * technique. Note that weaponProfile looks at the held item, its condition and its definition,
 * while weaponTechnique goes by the type alone and ignores breakage.
 */
import { own } from '../kit/own.ts';
import type { ItemDefinition, ItemUnit } from '../types/item.ts';
import { WEAPON_BALANCE } from './weapon-balance.ts';
import type { Archetype } from './weapon-balance.ts';

export const WEAPON_SKILL_RULES = Object.freeze({
  version: 1,
  recoveryMs: 750,
  /** How long after the wind-up the blow may still land. */
  impactGraceMs: 500,
  /** Tiles that the player may move during the wind-up. */
  maxMoveDuringWindup: 0.35,
  controlCooldownMs: 6000,
});

export interface WeaponSkill {
  id: string;
  icon: string;
  profile: Archetype;
  name: string;
  profileName: string;
  description: string;
  cooldownMs: number;
  windupMs: number;
  recoveryMultiplier: number;
  damageMultiplier: number;
  cost: Readonly<{ focus: number; fatigue: number }>;
  /** Combat level that the technique needs. */
  minCombat: number;
  targetKind: 'enemy';
  /**
   * True for the rifle alone, whose description says that moving cancels the shot.
   */
  stationary: boolean;
}

export interface WeaponProfile {
  id: Archetype;
  name: string;
  skillId: string;
  itemTypes: readonly string[];
}

/**
 * The seven numbers are told apart by position only, so their order must match the destructuring
 * in WEAPON_SKILLS.
 */
type Row = [
  profile: Archetype,
  id: string,
  name: string,
  profileName: string,
  numbers: [
    cooldownMs: number,
    windupMs: number,
    recovery: number,
    damage: number,
    focus: number,
    fatigue: number,
    minCombat: number,
  ],
  description: string,
];

// prettier-ignore
const ROWS: Row[] = [
  // numbers: cooldown, wind-up, recovery ×, damage ×, focus, fatigue, combat level
  ['fists', 'fistsShove', 'ดันเปิดระยะ', 'ดันคู่ต่อสู้ระยะประชิด', [12000, 300, 1.15, 0.6, 12, 3, 1],
    'โจมตีเบาแล้วดันซอมบี้ทั่วไปออกจากตัว บอสไม่ถูกผลักแต่เปิดท่าตั้งรับแรงกายหนึ่งครั้ง'],
  ['blade', 'bladeWithdrawal', 'ฟันถอนตัว', 'มีดและเคียว', [16000, 330, 1.25, 0.8, 18, 3, 3],
    'ฟันสั้นแล้วก้าวหลบด้านข้างผ่านทางเปิด ดาเมจน้อยกว่าฟันตรงและยังรับการโจมตีได้'],
  ['sword', 'swordRiposte', 'สวนจังหวะดาบ', 'ดาบและคาตานะ', [18000, 380, 1.4, 1.2, 20, 4, 3],
    'สวนได้เมื่อหลบท่าจริงของเป้าหมายเดียวกัน ยังต้องรักษาระยะ และพักนานกว่าฟันปกติ'],
  ['blunt', 'bluntInterrupt', 'กระแทกขัดท่า', 'กระบองและชะแลง', [20000, 120, 1.35, 0.8, 24, 6, 3],
    'ขัดท่าง้างซอมบี้ทั่วไปทันทีเมื่อกดสำเร็จ ดาเมจตามจังหวะกระแทกและต้องเผื่อแรง บอสต้านการขัดแต่ได้ท่ารับแรงหนึ่งครั้ง'],
  ['breach', 'breachChop', 'สับเปิดช่อง', 'ขวาน ค้อนหนัก และมีดหนัก', [24000, 650, 1.5, 0.8, 28, 7, 3],
    'โจมตีเบาลงเพื่อเปิดช่องเกราะ เป้าหมายรับการตีถัดไปหนึ่งครั้งโดยข้ามส่วนลดดาเมจจากเกราะบางส่วน'],
  ['reach', 'reachSetpoint', 'แทงคุมระยะ', 'หอก ง้าว และไม้ยาว', [18000, 450, 1.3, 0.9, 20, 4, 3],
    'แทงแล้วผลักซอมบี้ทั่วไปออกเล็กน้อย บอสไม่ถูกผลักแต่ผู้ใช้ถอยหลังบนทางที่เดินได้'],
  ['hook', 'hookDrawaside', 'เกี่ยวเบี่ยงแนว', 'ขอเกี่ยว', [22000, 500, 1.35, 0.75, 22, 5, 3],
    'เกี่ยวซอมบี้ทั่วไปเบี่ยงข้างตัวบนทางเปิด บอสไม่ถูกดึงแต่ได้ท่ารับแรงจากเป้าหมายนั้นหนึ่งครั้ง'],
  ['pistol', 'pistolCover', 'ยิงเปิดทางถอย', 'ปืนพก', [18000, 400, 1.3, 0.75, 18, 3, 3],
    'ใช้กระสุนจริงหนึ่งนัด ยิงเบาลงเพื่อชะลอซอมบี้ทั่วไปชั่วคราวและเดินถอยได้คล่องขึ้น'],
  ['rifle', 'rifleBracedshot', 'ประทับยิง', 'ปืนยาว', [24000, 650, 1.5, 1.1, 26, 5, 3],
    'ต้องยืนเล็งก่อนยิงจริงหนึ่งนัด การเคลื่อนไหวยกเลิก ยิงแรงขึ้นเล็กน้อยแต่พักนานกว่าปกติ'],
  ['crossbow', 'crossbowPin', 'ยิงตรึงทาง', 'หน้าไม้', [22000, 550, 1.4, 0.9, 24, 4, 3],
    'ใช้ลูกดอกจริงหนึ่งดอก ชะลอซอมบี้ทั่วไปชั่วคราว บอสต้านการตรึงแต่เปิดช่องเกราะให้การตีถัดไปหนึ่งครั้ง'],
];

/**
 * Keyed by technique id, such as bluntInterrupt, not by archetype; the profiles point here through
 * skillId.
 */
export const WEAPON_SKILLS: Readonly<Record<string, Readonly<WeaponSkill>>> = Object.freeze(
  Object.fromEntries(
    ROWS.map(([profile, id, name, profileName, numbers, description]) => {
      const [cooldownMs, windupMs, recoveryMultiplier, damageMultiplier, focus, fatigue, minCombat] = numbers;
      const skill: WeaponSkill = {
        id,
        icon: id,
        profile,
        name,
        profileName,
        description,
        cooldownMs,
        windupMs,
        recoveryMultiplier,
        damageMultiplier,
        cost: Object.freeze({ focus, fatigue }),
        minCombat,
        targetKind: 'enemy',
        stationary: profile === 'rifle',
      };
      // This freeze reaches only the outer object, which is why cost is frozen separately above.
      return [id, Object.freeze(skill)];
    }),
  ),
);

/**
 * District types are told by their prefix: gear-cargoHook matches, crowbar doesn't.
 */
const isDistrictWeapon = (type: string): boolean => /^(gear|weapon)-/.test(type);

/** The weapons of an archetype, those of the first ten levels first. */
function weaponsOf(profile: Archetype): readonly string[] {
  const types = Object.keys(WEAPON_BALANCE).filter((type) => WEAPON_BALANCE[type]!.archetype === profile);
  // Both filters keep the order of the balance table. The blunt list thus begins with khomFaek and
  // ends with gear-freightMace and gear-sportsBaton, though crowbar comes after those two in the
  // table.
  return Object.freeze([...types.filter((type) => !isDistrictWeapon(type)), ...types.filter(isDistrictWeapon)]);
}

/**
 * Keyed by archetype, so each may have only one technique: with a second, the later row would
 * replace the earlier profile here.
 */
export const WEAPON_PROFILES: Readonly<Record<string, Readonly<WeaponProfile>>> = Object.freeze(
  Object.fromEntries(
    Object.values(WEAPON_SKILLS).map(({ id, profile, profileName }) => [
      profile,
      Object.freeze({ id: profile, name: profileName, skillId: id, itemTypes: weaponsOf(profile) }),
    ]),
  ),
);

/**
 * The reverse of itemTypes. A weapon has a single archetype, so no type turns up in two profiles.
 */
export const WEAPON_PROFILE_BY_TYPE: Readonly<Record<string, Archetype>> = Object.freeze(
  Object.fromEntries(
    Object.values(WEAPON_PROFILES).flatMap(({ id, itemTypes }) => itemTypes.map((type) => [type, id])),
  ),
);

/**
 * Goes from type to archetype to profile, for example from crowbar to blunt. For an unknown type
 * the first lookup finds nothing, and so neither does the second.
 */
const profileOf = (type: string): Readonly<WeaponProfile> | undefined =>
  own(WEAPON_PROFILES, own(WEAPON_PROFILE_BY_TYPE, type));

/** The profile of the weapon in hand; bare hands have one, a broken weapon doesn't. */
export function weaponProfile(
  item: Pick<ItemUnit, 'type' | 'broken'> | null | undefined,
  definitions: Readonly<Record<string, ItemDefinition>>,
): Readonly<WeaponProfile> | undefined {
  // No item means an empty hand, so this is settled before the definitions are consulted.
  if (!item) return WEAPON_PROFILES.fists;
  // Two tables have a say: the definitions must call the item a weapon, and the balance table must
  // have a row for it. Otherwise there is no profile.
  return item.broken || own(definitions, item.type)?.kind !== 'weapon' ? undefined : profileOf(item.type);
}

/** The technique of a weapon type; without a type, that of bare hands. */
export const weaponTechnique = (itemType?: string | null): Readonly<WeaponSkill> | undefined =>
  own(WEAPON_SKILLS, itemType ? profileOf(itemType)?.skillId : 'fistsShove');
