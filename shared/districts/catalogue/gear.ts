/*
 * Builds the list of 58 pieces of gear: 32 set pieces, 14 single pieces and 12 added weapons, in
 * that order. Set pieces come from crossing four sets with eight slots, the others from rows of
 * their own. The added weapons carry their combat values here; for the first 46 pieces only level
 * and, on gloves and weapons, critical chance are set, and the item definitions add the rest by
 * slot or id.
 */
import type { EquipmentKind } from '../../types/item.ts';

export interface ExpansionSet {
  id: string;
  name: string;
  level: number;
  role: string;
  /**
   * Numbers of worn pieces at which a bonus starts. They match the `pieces` values in the set
   * bonus table and end at 8, the number of slots in a set.
   */
  bonusPieces: readonly number[];
}

export interface ExpansionGear {
  id: string;
  name: string;
  slot: EquipmentKind;
  level: number;
  /**
   * Present on set pieces only. It decides whether a piece's effects are looked up by slot and
   * level or by its own id.
   */
  setId?: string;
  critChance?: number;
  group?: string;
  damage?: number;
  attackRange?: number;
  attackCooldown?: number;
  ammoType?: string;
  magazine?: number;
  reloadMs?: number;
  /**
   * Among other things, 'two-hand' makes a weapon heavier in the item definitions.
   */
  artFamily?: string;
}

const SET_ROWS: readonly (readonly [string, string, number, string])[] = [
  ['freight', 'ชุดขนส่งนอกเขต', 11, 'บรรทุกและยืนระยะ'],
  ['campus', 'ชุดลาดตระเวนหอพักธนบุรี', 13, 'เคลื่อนที่และหลบ'],
  ['airport', 'ชุดป้องกันอู่ธนบุรี', 16, 'ต้านเชื้อและรับแรงกระแทก'],
  ['civic', 'ชุดผู้พิทักษ์ตึกบางพลัด', 19, 'สู้บอสและพยุงทีม'],
];

export const EXPANSION_SETS: readonly ExpansionSet[] = Object.freeze(
  SET_ROWS.map(([id, name, level, role]) => ({ id, name, level, role, bonusPieces: [2, 4, 6, 8] })),
);

/**
 * Slot and the word that starts the piece's name. Adding or moving a slot changes the index of the
 * pieces after it, in this set and in the later ones.
 */
const SET_SLOTS: readonly (readonly [EquipmentKind, string])[] = [
  ['head', 'หมวก'],
  ['armor', 'เสื้อเกราะ'],
  ['hands', 'ถุงมือ'],
  ['arms', 'สนับแขน'],
  ['belt', 'เข็มขัด'],
  ['pants', 'กางเกง'],
  ['feet', 'รองเท้า'],
  ['bag', 'กระเป๋า'],
];

/** Rises from `base` by `step` a level, to four decimals. */
const critChance = (base: number, step: number, levels: number): number =>
  Math.round((base + levels * step) * 10_000) / 10_000;

/**
 * The set's leading word for "set" is cut off and the slot's word put in its place. Gloves alone
 * get a critical chance, counted from level 11: the airport set, level 16, has 0.003 + 5 × 0.0003
 * = 0.0045. For other slots the spread of `false` adds no field at all.
 */
const SET_EQUIPMENT: readonly ExpansionGear[] = EXPANSION_SETS.flatMap((set) =>
  SET_SLOTS.map(([slot, word]) => ({
    id: `gear-${set.id}-${slot}`,
    name: word + set.name.replace(/^ชุด/, ''),
    slot,
    setId: set.id,
    level: set.level,
    ...(slot === 'hands' && { critChance: critChance(0.003, 0.0003, set.level - 11) }),
  })),
);

const EXTRA_ROWS: readonly (readonly [string, string, EquipmentKind, number])[] = [
  ['freightMace', 'กระบองเหล็กคลัง', 'weapon', 11],
  ['cargoHook', 'ขอเกี่ยวตู้สินค้า', 'weapon', 12],
  ['campusBlade', 'มีดสนามหอพักธนบุรี', 'weapon', 13],
  ['sportsBaton', 'กระบองสนามกีฬา', 'weapon', 14],
  ['runwaySpear', 'หอกเสาไฟทางวิ่ง', 'weapon', 15],
  ['aircraftAxe', 'ขวานช่างเครื่องบิน', 'weapon', 16],
  ['terminalPistol', 'ปืนสั้นอาคารผู้โดยสาร', 'weapon', 16],
  ['mallHammer', 'ค้อนบันไดเลื่อน', 'weapon', 17],
  ['canalCrossbow', 'หน้าไม้คลองตลาดบางกอกน้อย', 'weapon', 18],
  ['factoryRifle', 'ปืนยาวโรงงาน', 'weapon', 19],
  ['civicShield', 'โล่ศูนย์ราชการ', 'tool', 19],
  ['railCutter', 'มีดตัดราง', 'weapon', 20],
  ['riverCharm', 'เครื่องรางคันน้ำ', 'charm', 18],
  ['metroManual', 'คู่มือสถานี', 'book', 20],
];

/**
 * Tool, charm and book get no critical chance. Weapons start from 0.004 at level 11, so
 * 'railCutter' at level 20 has 0.004 + 9 × 0.0004 = 0.0076.
 */
const EXTRA_EQUIPMENT: readonly ExpansionGear[] = EXTRA_ROWS.map(([id, name, slot, level]) => ({
  id: `gear-${id}`,
  name,
  slot,
  level,
  ...(slot === 'weapon' && { critChance: critChance(0.004, 0.0004, level - 11) }),
}));

export const EXPANSION_EQUIPMENT = Object.freeze<readonly ExpansionGear[]>([...SET_EQUIPMENT, ...EXTRA_EQUIPMENT]);

/** Level, damage, reach and time between blows of the weapons added later, by group. */
const FAST_MELEE: readonly WeaponRow[] = [
  ['freightCutter', 'มีดตัดสายคลัง', 11, 35, 1, 900],
  ['campusKnuckle', 'สนับมือหอพักธนบุรี', 13, 42, 1, 860],
  ['runwayKnife', 'มีดช่างทางวิ่ง', 15, 50, 1, 840],
  ['canalSickle', 'เคียวริมคลอง', 17, 58, 1, 820],
  ['civicShortBlade', 'มีดสั้นพิทักษ์เมือง', 19, 65, 1, 800],
];
/**
 * Half a unit more reach than the fast group, paid for with longer cooldowns. The groups
 * alternate, with fast weapons at odd levels and these at even ones.
 */
const REACH_MELEE: readonly WeaponRow[] = [
  ['cargoPike', 'หอกขนสินค้า', 12, 50, 1.5, 1450],
  ['campusPole', 'ไม้ยาวสนามกีฬา', 14, 59, 1.5, 1400],
  ['hangarLance', 'หอกเหล็กโรงเก็บ', 16, 69, 1.5, 1375],
  ['riverGlaive', 'ง้าวคันน้ำ', 18, 79, 1.5, 1350],
  ['railHalberd', 'หอกตัดราง', 20, 90, 1.5, 1325],
];
type WeaponRow = readonly [id: string, name: string, level: number, damage: number, range: number, cooldown: number];

/**
 * Takes the group's values first and returns a function of one row, which can go straight into
 * `map`. `firstLevel` is the level at which the group has its base chance: 'railHalberd', level 20
 * in a group starting at 12, gets 0.005 + 8 × 0.0005 = 0.009.
 */
const melee =
  (group: string, artFamily: string, base: number, firstLevel: number) =>
  ([id, name, level, damage, attackRange, attackCooldown]: WeaponRow): ExpansionGear => ({
    id: `weapon-${id}`,
    name,
    slot: 'weapon',
    group,
    level,
    damage,
    attackRange,
    attackCooldown,
    critChance: critChance(base, 0.0005, level - firstLevel),
    artFamily,
  });

/**
 * Critical chance is passed in as it is, not worked out from the level as for melee weapons.
 */
const pistol = (
  [id, name, level, damage, attackRange, attackCooldown]: WeaponRow,
  crit: number,
  reloadMs: number,
): ExpansionGear => ({
  id: `weapon-${id}`,
  name,
  slot: 'weapon',
  group: 'pistol',
  level,
  damage,
  attackRange,
  attackCooldown,
  critChance: crit,
  ammoType: 'crafted9mm',
  magazine: 8,
  reloadMs,
  artFamily: 'pistol',
});

export const EXPANSION_ADDED_WEAPONS = Object.freeze<readonly ExpansionGear[]>([
  ...FAST_MELEE.map(melee('fast-melee', 'one-hand', 0.006, 11)),
  ...REACH_MELEE.map(melee('reach-melee', 'two-hand', 0.005, 12)),
  pistol(['terminalCompact', 'ปืนพกกู้ภัยอู่ธนบุรี', 15, 48, 5.5, 1400], 0.008, 1900),
  pistol(['civicServicePistol', 'ปืนพกพิทักษ์ตึกบางพลัด', 20, 68, 6, 1350], 0.012, 2100),
]);

/** The order matters: a piece's recipe depends on its index. */
export const EXPANSION_ALL_EQUIPMENT = Object.freeze<readonly ExpansionGear[]>([
  ...EXPANSION_EQUIPMENT,
  ...EXPANSION_ADDED_WEAPONS,
]);
