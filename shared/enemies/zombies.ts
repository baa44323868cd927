/*
 * Builds the catalogue of enemy kinds once, when the module loads, and derives from it the stats
 * of a kind at a level. Base rows become entries, roster kinds are scaled from the base entry that
 * their profile names, and expansion kinds join if enabled; then health is paced for all of them.
 * The same scaling function serves the roster and later lookups, so a change to it moves both.
 * Separately, word tables match a material's name to the kinds that preferably drop it, and the
 * roster's profiles widen that list.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { own } from '../kit/own.ts';
import type { EnemyKind } from '../types/enemies.ts';
import { pacedEnemyHealth } from './combat-pacing.ts';
import { EXPANSION_ZOMBIE_DEFINITIONS } from './expansion-enemies.ts';
import { EXTRA_ZOMBIE_ROSTER } from './zombie-roster.ts';

export const ZOMBIE_BALANCE_VERSION = 5;
export const ZOMBIE_MOVEMENT_MULTIPLIER = 0.5;

/** Enemies' speeds are relative to a player's normal walk, whatever gear and fatigue change. */
const PLAYER_WALK = 2.5;

/**
 * Looked up by kind first, then by profile, so a roster kind needs a row only if it differs from
 * its base kind. If neither has a row, the speed becomes NaN.
 */
export const ZOMBIE_SPEED_RATIOS: Readonly<Record<string, number>> = Object.freeze({
  walker: 0.85,
  nurse: 0.8,
  runner: 1.05,
  brute: 0.7,
  worker: 0.75,
  police: 0.8,
  hazmat: 0.7,
  commuter: 0.9,
  dog: 1.1,
  rat: 1.08,
  patient: 0.7,
  resident: 0.8,
  vendor: 0.8,
  housekeeper: 0.85,
  teacher: 0.8,
  monk: 0.7,
  drowned: 0.7,
  slime: 0.7,
});

type Row = [
  kind: string,
  name: string,
  baseLevel: number,
  hp: number,
  damage: number,
  chance: number,
  infection: number,
  lootTheme: string,
];

// prettier-ignore
const BASE: Row[] = [
  // kind       name                                 level  hp  damage chance infection
  ['walker',   'ผู้ติดเชื้อ',                          1,  65,  7,     0.2,  1, 'ผ้า เชือก ไม้ และของใช้ทั่วไป'],
  ['nurse',    'พยาบาลติดเชื้อ',                       3,  80,  8,     0.35, 3, 'เวชภัณฑ์ สมุนไพร และเครื่องมือแพทย์'],
  ['runner',   'ผู้ติดเชื้อคลั่ง',                       2,  50,  6,     0.1,  1, 'ยาง รองเท้า สายรัด และอุปกรณ์เคลื่อนไหว'],
  ['brute',    'ร่างกลายพันธุ์',                        5,  160, 14,    0.15, 2, 'หนังหนา กระดูก เศษโลหะ และชิ้นส่วนกลายพันธุ์'],
  ['worker',   'ช่างติดเชื้อ',                         6,  190, 16,    0.2,  2, 'เครื่องมือช่าง วงจร สายไฟ และแบตเตอรี่'],
  ['police',   'ตำรวจติดเชื้อ',                        7,  220, 18,    0.2,  2, 'ปืนพัง กระสุน ดินปืน และชิ้นส่วนเกราะ'],
  ['hazmat',   'เจ้าหน้าที่ควบคุมเชื้อติดเชื้อ',            8,  260, 20,    0.3,  3, 'ไส้กรอง สารเคมี ตัวอย่างเชื้อ และภาชนะปลอดเชื้อ'],
  ['commuter', 'ผู้โดยสารติดเชื้อ',                     6,  175, 15,    0.15, 1, 'กระเป๋า กุญแจ แผนที่ หนังสือ และเครื่องราง'],
];

/**
 * Kept out of BASE, so it is not among the original kinds. It has no speed ratio of its own and
 * takes the commuter's: 2.5 × 0.9 × 0.5 = 1.125.
 */
const GIGI: Row = ['gigi', 'กีกี้ · เด็กส่งของติดเชื้อ', 9, 300, 22, 0.2, 2, 'เศษกุญแจผนึกคุ้งซากุระ และของใช้โกดัง'];

export const ORIGINAL_ZOMBIE_KINDS: readonly string[] = Object.freeze(BASE.map(([kind]) => kind));

/** Values of single roster kinds that aren't scaled from their base kind. */
const OVERRIDES: Record<string, Partial<EnemyKind>> = {
  dog: { hp: 52, damage: 6, renderScale: 0.56 },
  rat: { hp: 35, damage: 4, renderScale: 0.3 },
  slime: { renderScale: 1.1 },
};

const walkingSpeed = (kind: string, profile = kind): number =>
  PLAYER_WALK * (ZOMBIE_SPEED_RATIOS[kind] ?? ZOMBIE_SPEED_RATIOS[profile]!) * ZOMBIE_MOVEMENT_MULTIPLIER;

function baseKind([kind, name, baseLevel, hp, damage, chance, infection, lootTheme]: Row, profile?: string): EnemyKind {
  const speed = walkingSpeed(kind, profile);
  const skinId = `zombie-${kind}`;
  return { name, skinId, baseLevel, hp, damage, speed, chance, infection, lootTheme, ...(profile && { profile }) };
}

/**
 * Runs during loading, so the constants that the builder reads must stay above this line; only the
 * function declarations may come later.
 */
export const ZOMBIES: Readonly<Record<string, Readonly<EnemyKind>>> = catalogue();

export const ZOMBIE_KINDS: readonly string[] = Object.freeze(Object.keys(ZOMBIES));

/** Roster kinds are scaled from the base kinds before pacing, so that health is paced only once, at the end. */
function catalogue(): Record<string, EnemyKind> {
  const base: Record<string, EnemyKind> = Object.fromEntries(BASE.map((row) => [row[0], baseKind(row)]));
  const roster = EXTRA_ZOMBIE_ROSTER.map(({ kind, name, skinId, profile, baseLevel, sourceRow }) => {
    // The order of the spreads matters. Scaling halves the speed at levels up to 3, so the full
    // speed is set again afterwards; otherwise a later lookup at a low level would halve it twice.
    // Overrides come last and replace scaled values.
    const entry: EnemyKind = {
      ...atLevel(base[profile]!, baseLevel),
      name,
      skinId,
      baseLevel,
      profile,
      source: { sheet: 'แผนจุดสำรวจ', row: sourceRow },
      speed: walkingSpeed(kind, profile),
      ...OVERRIDES[kind],
    };
    return [kind, entry] as const;
  });
  // Later spreads win when a kind occurs twice. With the expansion disabled, spreading false adds
  // nothing.
  const kinds: Record<string, EnemyKind> = {
    ...base,
    gigi: baseKind(GIGI, 'commuter'),
    ...Object.fromEntries(roster),
    ...(EXPANSION_RUNTIME_ENABLED && EXPANSION_ZOMBIE_DEFINITIONS),
  };
  return Object.fromEntries(
    Object.entries(kinds).map(([kind, entry]) => [
      kind,
      { ...entry, hp: pacedEnemyHealth(entry.hp, { ...entry, kind }) },
    ]),
  );
}

/** The values of a kind at a level. */
export function zombieStats(kind: string, level: number): EnemyKind & { level: number } {
  // Reads own entries only, so a name such as "constructor" is unknown instead of finding an
  // inherited member.
  const entry = own(ZOMBIES, kind);
  if (!entry) throw new Error('Unknown zombie kind');
  return atLevel(entry, level);
}

function atLevel(entry: EnemyKind, level: number): EnemyKind & { level: number } {
  // Drops the fraction and keeps the level from 1 to 10, or to 20 for expansion kinds. NaN and 0
  // become 1.
  const tier = Math.min(entry.expansion ? 20 : 10, Math.max(1, Math.trunc(level) || 1));
  const above = tier - entry.baseLevel;
  // Returns a copy, leaving the catalogue entry as it is. Each level away from the base level
  // changes health by 15% and damage by 8%, with lower limits of 45% and 50%. A brute (base level
  // 5) at level 1 would have 1 − 0.6 = 0.4 of its health and so gets 0.45; its damage is 14 × 0.68
  // = 9.52, rounded to 10.
  return {
    ...entry,
    level: tier,
    hp: Math.round(entry.hp * Math.max(0.45, 1 + 0.15 * above)),
    damage: Math.round(entry.damage * Math.max(0.5, 1 + 0.08 * above)),
    speed: tier <= 3 ? entry.speed * 0.5 : entry.speed,
  };
}

/** Kinds of enemies that drop a material, by words in its name. The first matching row counts. */
type Hunting = [words: RegExp, kinds: string[]];

/**
 * Row order decides when a name fits several rows: rubber gloves match the nurse's row before the
 * runner's. The lookahead in that row keeps the word for rubber from being read as the word for
 * medicine, which it begins with.
 */
const BASE_HUNTERS: Hunting[] = [
  [/ปืน|กระสุน|เกราะ|ปลอก|ดินปืน|กระบอง/, ['police']],
  [/กรอง|สาร|พิษ|เชื้อ|ตัวอย่าง|หลอด|ขวด|น้ำยา|Flask/, ['hazmat', 'nurse']],
  [/ยา(?!ง)|แพทย์|สมุนไพร|ถุงมือ|แอลกอฮอล์|มีดผ่าตัด|สำลี/, ['nurse']],
  [/ไฟ|วงจร|แบต|ฟิวส์|ช่าง|เหล็ก|น็อต|สกรู|ตะปู|เครื่องมือ|รีโมต|เชื่อม|Core|Signal|เสา/, ['worker', 'brute']],
  [/รองเท้า|ยาง|สายรัด|เชือก|สลิง/, ['runner']],
  [/หนังหนา|กระดูก|เลือด|เขี้ยว|กล้าม/, ['brute']],
  [/กระเป๋า|แผนที่|คู่มือ|หนังสือ|กุญแจ|เครื่องราง|ตะกรุด|สายสิญจน์/, ['commuter']],
];

const THEMED_HUNTERS: Hunting[] = [
  [/สมุนไพร|สาร|เชื้อ|กรอง|น้ำยา/, ['drowned', 'slime']],
  [/ตะกรุด|สายสิญจน์|เถ้า|ผ้าขาว/, ['monk', 'caretaker']],
  [/ไฟ|วงจร|Signal|เสา|รีโมต/, ['signaler']],
  [/กระเป๋า|ผ้า|เชือก/, ['vendor', 'courier', 'clerk']],
];

const huntersIn = (table: Hunting[], name: string): string[] | undefined =>
  table.find(([words]) => words.test(name))?.[1];

/** The kinds that preferably drop the material with this name. */
export function preferredHunters(name: string): string[] {
  const base = huntersIn(BASE_HUNTERS, name) ?? ['walker', 'commuter'];
  const kin = EXTRA_ZOMBIE_ROSTER.filter(({ profile }) => base.includes(profile)).map(({ kind }) => kind);
  // Base kinds come first, then roster kinds that share their profile, then themed ones. The set
  // keeps the first place of a kind found twice, such as the courier for rope.
  return [...new Set([...base, ...kin, ...(huntersIn(THEMED_HUNTERS, name) ?? [])])];
}
