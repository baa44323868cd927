/*
 * Builds a frozen table that tells how each district weapon listed here looks, moves and sounds.
 * The rows hold only the label, the sound numbers and the briefs. While the module loads, action
 * joins each row by its id with the item definition, for name and ammunition, and with the balance
 * table, for the timing of the swing. A change to a balance row therefore reaches this table
 * without an edit here.
 */
import { EXPANSION_ITEM_DEFINITIONS } from '../districts/expansion-content.ts';
import { WEAPON_BALANCE } from './weapon-balance.ts';

/** How a district weapon is used, for the artists and the sounds. */
export interface ExpansionWeaponAction {
  id: string;
  /**
   * Taken from the item definition, unlike the label, which is written in the rows below.
   */
  name: string;
  label: string;
  /** Briefs for the picture of the weapon and for its motion. */
  weapon: string;
  attack: string;
  /** Share of the motion after which the blow lands. */
  contact: number;
  /**
   * Full length of the motion, copied from the balance table; a faster attack isn't counted in.
   */
  durationMs: number;
  tone: number;
  metal: number;
  /** Whether the sound plays with the blow or with the release of a shot. */
  audioTiming: 'melee' | 'release';
  /**
   * The same number for each weapon, though the motions run from 390 to 840 ms.
   */
  frameCount: number;
  directions: readonly string[];
  skins: readonly string[];
  /**
   * Like the approval flag below, a constant set in action; the rows have no field by which one
   * weapon could differ.
   */
  artStatus: string;
  productionApproved: boolean;
}

/**
 * Read by position in action. Tone and metal are both numbers, and both briefs are text, so the
 * compiler doesn't notice if two of them are swapped.
 */
type Row = [id: string, label: string, tone: number, metal: number, weapon: string, attack: string];

// prettier-ignore
const ROWS: Row[] = [
  ['gear-freightMace', 'กระบองคลังฟาดเฉียง', 170, 0.25,
    'Short steel mace with a riveted freight head, held in the right hand.',
    'Raises the mace behind the right shoulder, strikes diagonally to the left knee and recovers upright.'],
  ['gear-cargoHook', 'ขอเกี่ยวดึงกลับ', 230, 0.32,
    'Cargo hook with a wooden cross grip, held in the right fist.',
    'Reaches the hook out past the target, catches and drags it back to the right hip.'],
  ['gear-campusBlade', 'มีดสนามฟันกลับมือ', 750, 0.12,
    'Straight field knife with a red cord grip, held in the right hand.',
    'Crosses the blade over the chest, cuts outward backhand and returns to a low guard.'],
  ['gear-sportsBaton', 'กระบองกีฬาเหวี่ยงข้าง', 310, 0.09,
    'Taped relay baton with a weighted end, held in the right hand.',
    'Turns the hips, swings the baton flat at rib height and lets it run out to the left.'],
  ['gear-runwaySpear', 'หอกทางวิ่งแทงสูง', 460, 0.23,
    'Long spear with a runway-light tip, held with both hands.',
    'Draws the spear back at shoulder height, thrusts high with a step and pulls it straight back.'],
  ['gear-aircraftAxe', 'ขวานสับลง', 145, 0.2,
    'Rescue axe with a riveted aluminium head, held with both hands.',
    'Lifts the axe above the head, chops straight down in front and frees it with a short pull.'],
  ['gear-terminalPistol', 'ปืนสั้นยิงมือเดียว', 105, 0.19,
    'Compact dark pistol, held in the right hand alone.',
    'Raises a straight right arm to eye level, fires one shot and absorbs the kick in the elbow.'],
  ['gear-mallHammer', 'ค้อนหนักทุบต่ำ', 82, 0.42,
    'Heavy sledgehammer made from an escalator gear, held with both hands.',
    'Heaves the hammer round from behind, smashes low at knee height and drags it upright again.'],
  ['gear-canalCrossbow', 'หน้าไม้ปล่อยสาย', 520, 0.08,
    'Wooden crossbow with a boat-rope string, shouldered with both hands.',
    'Sets the stock to the shoulder, looses one bolt and lowers the bow to span the string.'],
  ['gear-factoryRifle', 'ปืนยาวประทับยิง', 88, 0.28,
    'Long grey rifle with a pipe barrel, shouldered with both hands.',
    'Braces the rifle against the right shoulder, fires one shot and rocks back half a step.'],
  ['gear-railCutter', 'มีดตัดรางฟันสองมือ', 360, 0.3,
    'Broad rail-cutting blade with a long grip, held with both hands.',
    'Winds up over the right shoulder, cuts across with both arms and stops at the left hip.'],
  ['weapon-freightCutter', 'มีดตัดสายปาดลง', 910, 0.1,
    'Small hooked strap cutter, held point down in the right hand.',
    'Lifts the cutter to the cheek, slices down past the target and flicks back to the chest.'],
  ['weapon-campusKnuckle', 'สนับมือชกตรง', 130, 0.07,
    'Brass knuckle guard closed round the right fist.',
    'Pulls the right fist to the ribs, punches straight from the shoulder and snaps back.'],
  ['weapon-runwayKnife', 'มีดช่างแทงสั้น', 1120, 0.13,
    'Short mechanic knife with a yellow grip, held in the right hand.',
    'Keeps the elbow close, stabs forward a hand-width and pulls out at once.'],
  ['weapon-canalSickle', 'เคียวเกี่ยวโค้ง', 670, 0.18,
    'Curved canal sickle with a worn wooden grip, held in the right hand.',
    'Opens the arm to the right, reaps inward in a curve and ends across the belt.'],
  ['weapon-civicShortBlade', 'มีดสั้นฟันขึ้น', 840, 0.16,
    'Short polished office blade, held edge up in the right hand.',
    'Drops the blade beside the thigh, cuts upward to the chin and turns it back down.'],
  ['weapon-cargoPike', 'หอกขนส่งแทงต่ำ', 410, 0.22,
    'Long cargo pike with a flat steel point, held with both hands.',
    'Lowers the point to the shins, drives it forward with the rear leg and withdraws along the same line.'],
  ['weapon-campusPole', 'ไม้ยาวกวาดข้าง', 180, 0.11,
    'Plain hardwood pole as tall as its bearer, held with both hands.',
    'Slides the grip to one end, sweeps sideways at hip height and catches the pole upright.'],
  ['weapon-hangarLance', 'หอกโรงเก็บแทงสองมือ', 570, 0.31,
    'Lance made from an aircraft strut, held level with both hands.',
    'Sets the lance at the waist, thrusts with both arms and a long step, then draws back.'],
  ['weapon-riverGlaive', 'ง้าวฟันเฉียงลง', 290, 0.25,
    'River glaive with a broad single edge, held with both hands.',
    'Turns the blade up over the left shoulder, cuts diagonally down and steadies the shaft.'],
  ['weapon-railHalberd', 'หอกตัดรางตวัดกลับ', 240, 0.38,
    'Halberd with a rail-steel axe blade and spike, held with both hands.',
    'Swings the blade past the target, snaps it back across with both wrists and grounds the shaft.'],
  ['weapon-terminalCompact', 'ปืนกู้ภัยยิงสองมือ', 118, 0.17,
    'Small orange rescue pistol, held with both hands.',
    'Brings both hands together at chin height, fires one quick shot and stays on target.'],
  ['weapon-civicServicePistol', 'ปืนพิทักษ์ยิงนิ่ง', 96, 0.23,
    'Full-size black service pistol, steadied with both hands.',
    'Plants both feet, fires one calm shot at eye level and lowers the muzzle slowly.'],
];

/**
 * One frozen list shared by all actions, so no caller can change it for the others. Plain east and
 * west aren't in it.
 */
const DIRECTIONS = Object.freeze(['south', 'south-east', 'south-west', 'north', 'north-east', 'north-west']);
const SKINS = Object.freeze(['male-02', 'female-01']);

/**
 * Turns a row into the full record. The id must exist in both tables: the exclamation marks only
 * quiet the type checker, and a missing entry makes the destructuring throw while the module
 * loads. A new weapon therefore needs its item definition and its balance row as well.
 */
function action([id, label, tone, metal, weapon, attack]: Row): ExpansionWeaponAction {
  // Ammunition alone decides the audio timing: an item with an ammoType sounds on release, one
  // without it on the blow.
  const { name, ammoType } = EXPANSION_ITEM_DEFINITIONS[id]!;
  // Contact stays a fraction here. For gear-mallHammer, 0.7 of 840 ms puts the blow at 588 ms.
  const { contactFraction, durationMs } = WEAPON_BALANCE[id]!;
  // The freeze is shallow, which is enough because the two lists are frozen themselves.
  return Object.freeze({
    id,
    name,
    label,
    weapon,
    attack,
    contact: contactFraction,
    durationMs,
    tone,
    metal,
    audioTiming: ammoType ? 'release' : 'melee',
    frameCount: 8,
    directions: DIRECTIONS,
    skins: SKINS,
    artStatus: 'pending-native-pixellab',
    productionApproved: false,
  });
}

/**
 * Keyed by weapon id, in the order of the rows; a repeated id would silently replace the earlier
 * action. This runs on import and must stay below DIRECTIONS and SKINS: action is hoisted, but
 * those constants can't be read before their lines have run.
 */
export const EXPANSION_WEAPON_ACTIONS: Readonly<Record<string, ExpansionWeaponAction>> = Object.freeze(
  Object.fromEntries(ROWS.map((row) => [row[0], action(row)])),
);
