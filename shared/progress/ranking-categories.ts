/*
 * Builds the fixed catalogue of ranking boards once, when the module loads, and derives the key
 * lists that go with it. The table is the source: the visible keys are mapped from it in order,
 * and the player keys are filtered from those. The career map feeds the list of activity keys, so
 * a new career reaches that list by itself but still needs a board of its own. The weekly name of
 * a board is computed from its key on demand.
 */
import { SAKURA_RUN } from '../dungeon/sakura-run.ts';
import { grouped } from '../kit/numbers.ts';
import { PROGRESS_SCORE_UNITS as UNITS } from './exp-ranking.ts';

/**
 * Both values go into the dungeon board's hints, so the text follows the run's settings. The share
 * is a fraction shown as a percentage (0.05 would read as 5%), and the hold time is in
 * milliseconds, shown as seconds.
 */
const { fairShare, seals } = SAKURA_RUN;

/** Rows shown in each ranking, for all time and for the week. */
export const RANKING_PLACES = Object.freeze({ all: 100, weekly: 30 });

export type RankingGroup = 'overview' | 'skills' | 'careers' | 'activities' | 'economy';

/**
 * One board as players see it. The lists below and the weekly names are built on the key, so
 * renaming one means changing the keys written out by hand as well.
 */
export interface RankingCategory {
  key: string;
  title: string;
  group: RankingGroup;
  unit: string;
  /** Explains to players what the all-time ranking counts. */
  hint: string;
  /**
   * Kept apart from the all-time hint because the two periods can measure different things: for
   * gold, the all-time text speaks of what a player holds now, the weekly one of income after tax.
   */
  weeklyHint: string;
}

/**
 * Freezes the row itself, since freezing the array around the rows doesn't reach into them. The
 * last three arguments are plain strings, so the compiler can't notice a hint and a weekly hint
 * that have changed places.
 */
const board = (
  key: string,
  title: string,
  group: RankingGroup,
  unit: string,
  hint: string,
  weeklyHint: string,
): RankingCategory => Object.freeze({ key, title, group, unit, hint, weeklyHint });

/**
 * Row order matters, because the visible keys keep it. The template strings are filled in once at
 * load, so a setting changed later wouldn't show.
 */
export const RANKING_CATEGORIES = Object.freeze<readonly RankingCategory[]>([
  board(
    'exp',
    'คะแนนความก้าวหน้า',
    'overview',
    'คะแนน',
    `แปลงหน่วยก่อนรวม: ต่อสู้/รักษา/ความถึก ${grouped(UNITS.combat)} XP = 1 คะแนน · เดินหลบ ${UNITS.dodge / 60_000} นาที = 1 คะแนน · ฝึก/ตกปลา/คราฟ ${UNITS.crafting} XP = 1 คะแนน · เก็บ XP เดิมทั้งหมด`,
    'แปลงเฉพาะ EXP ที่ได้รับจริงในสัปดาห์นี้เป็นคะแนนความก้าวหน้า',
  ),
  board(
    'online',
    'เวลาออนไลน์',
    'overview',
    'มิลลิวินาที',
    'เวลาออนไลน์ที่ระบบบันทึก · รวมผู้เล่นออฟไลน์ · ไม่รวมเวลาปิดเซิร์ฟเวอร์',
    'เวลาออนไลน์ที่ระบบบันทึกในสัปดาห์นี้ · ไม่รวมเวลาปิดเซิร์ฟเวอร์',
  ),
  board(
    'groups',
    'อันดับกลุ่ม',
    'overview',
    'คะแนน',
    'รวมคะแนนความก้าวหน้าที่แปลงหน่วยแล้วของสมาชิกปัจจุบัน · รวมคนออฟไลน์',
    'รวมคะแนนความก้าวหน้าประจำสัปดาห์ของสมาชิกปัจจุบัน · การย้ายกลุ่มทำให้คะแนนย้ายตามสมาชิก',
  ),
  board(
    'combat',
    'ความชำนาญการต่อสู้',
    'skills',
    'XP',
    'ระดับ · ใช้ XP สะสมตัดสินเมื่อระดับเท่ากัน',
    'เฉพาะ XP ต่อสู้ที่ได้รับจริงในสัปดาห์นี้ · ไม่ใช้ระดับสะสมตัดสิน',
  ),
  board(
    'dodge',
    'การหลบหลีก',
    'skills',
    'XP',
    'ระดับความชำนาญการหลบหลีก · ใช้ XP สะสมตัดสินเมื่อระดับเท่ากัน',
    'เฉพาะ XP หลบหลีกที่ได้รับจริงในสัปดาห์นี้',
  ),
  board(
    'medical',
    'การรักษา',
    'skills',
    'XP',
    'ระดับความชำนาญการรักษา · ใช้ XP สะสมตัดสินเมื่อระดับเท่ากัน',
    'เฉพาะ XP รักษาที่ได้รับจริงในสัปดาห์นี้',
  ),
  board('toughness', 'ความถึก', 'skills', 'XP', 'ระดับ · XP สะสมจากการรับดาเมจจริง', 'เฉพาะ XP จากดาเมจที่รับจริงในสัปดาห์นี้'),
  board('fitness', 'การออกกำลังกาย', 'skills', 'XP', 'ระดับ · XP สะสมจากการฝึกครบ', 'เฉพาะ XP จากการฝึกที่เสร็จจริงในสัปดาห์นี้'),
  board(
    'fishing',
    'การตกปลา',
    'skills',
    'XP',
    'ระดับความชำนาญการตกปลา · ใช้ XP สะสมตัดสินเมื่อระดับเท่ากัน',
    'เฉพาะ XP ตกปลาที่ได้รับจริงในสัปดาห์นี้',
  ),
  board(
    'crafting',
    'การคราฟ',
    'skills',
    'XP',
    'ระดับความชำนาญการคราฟ · ใช้ XP สะสมตัดสินเมื่อระดับเท่ากัน',
    'เฉพาะ XP คราฟที่ได้รับจริงในสัปดาห์นี้',
  ),
  board(
    'careerHunter',
    'อาชีพนักล่า',
    'careers',
    'XP',
    'ความชำนาญนักล่าที่สะสมจริง · สูงสุดตามเพดานอาชีพ',
    'เฉพาะ XP อาชีพนักล่าที่ได้รับจริงในสัปดาห์นี้ · ถึงเพดานแล้วไม่ได้ XP เพิ่ม',
  ),
  board(
    'careerMedic',
    'อาชีพหมอสนาม',
    'careers',
    'XP',
    'ความชำนาญหมอสนามที่สะสมจริง · สูงสุดตามเพดานอาชีพ',
    'เฉพาะ XP อาชีพหมอสนามที่ได้รับจริงในสัปดาห์นี้ · ถึงเพดานแล้วไม่ได้ XP เพิ่ม',
  ),
  board(
    'careerEngineer',
    'อาชีพช่าง',
    'careers',
    'XP',
    'ความชำนาญช่างที่สะสมจริง · สูงสุดตามเพดานอาชีพ',
    'เฉพาะ XP อาชีพช่างที่ได้รับจริงในสัปดาห์นี้ · ถึงเพดานแล้วไม่ได้ XP เพิ่ม',
  ),
  board(
    'careerRunner',
    'อาชีพนักวิ่ง',
    'careers',
    'XP',
    'ความชำนาญนักวิ่งที่สะสมจริง · สูงสุดตามเพดานอาชีพ',
    'เฉพาะ XP อาชีพนักวิ่งที่ได้รับจริงในสัปดาห์นี้ · ถึงเพดานแล้วไม่ได้ XP เพิ่ม',
  ),
  board(
    'careerScavenger',
    'อาชีพนักคุ้ยซาก',
    'careers',
    'XP',
    'ความชำนาญนักคุ้ยซากที่สะสมจริง · สูงสุดตามเพดานอาชีพ',
    'เฉพาะ XP อาชีพนักคุ้ยซากที่ได้รับจริงในสัปดาห์นี้ · ถึงเพดานแล้วไม่ได้ XP เพิ่ม',
  ),
  board(
    'zombieKills',
    'จำนวนซอมบี้ที่ฆ่า',
    'activities',
    'ตัว',
    'ยอดสะสมตั้งแต่เปิดระบบ · ผู้ทำดาเมจสูงสุดได้ 1 ตัว รวมบอสสนาม',
    'ผู้ทำดาเมจสูงสุดที่ได้สิทธิ์จริงในสัปดาห์นี้ · ไม่นับศัตรูผู้ดูแลหรือร่างผู้เล่น',
  ),
  board(
    'bossWins',
    'ปราบบอสสนาม',
    'activities',
    'ตัว',
    'ชนะบอสสนามจริงและได้สิทธิ์จากดาเมจสูงสุด · เริ่มบันทึกเมื่อเปิดระบบ',
    'เฉพาะบอสสนามที่ปราบและได้สิทธิ์จริงในสัปดาห์นี้ · ไม่รวมดันเจี้ยนหรือศัตรูผู้ดูแล',
  ),
  board(
    'rescue',
    'วิทยุกู้ภัย',
    'activities',
    'รอบ',
    'รอบกู้ภัยที่สำเร็จและมีสิทธิ์รางวัลจริง · ไม่รวมยืนเฉยหรือรับรางวัลซ้ำ',
    'รอบกู้ภัยที่สำเร็จและผ่านเกณฑ์ร่วมงานในสัปดาห์นี้ · นับตอนจบภารกิจ',
  ),
  board(
    'dungeon',
    'พิชิตดันเจี้ยน',
    'activities',
    'รอบ',
    `จบดันเจี้ยนโดยรอดชีวิต · ร่วมทำดาเมจศัตรูอย่างน้อย ${100 * fairShare}% หรือช่วยยึดผนึกจริงรวม ${seals.holdMs / 1000} วินาที · เริ่มบันทึกเมื่อเปิดระบบ`,
    `จบดันเจี้ยนในสัปดาห์นี้โดยรอดชีวิต · ร่วมทำดาเมจศัตรูอย่างน้อย ${100 * fairShare}% หรือช่วยยึดผนึกจริงรวม ${seals.holdMs / 1000} วินาที · ไม่รวมยืนเฉย`,
  ),
  board(
    'gold',
    'ทองสะสม',
    'economy',
    'ทอง',
    'ทองปกติที่ติดตัวและฝากในคลังเมืองตอนนี้ รวมทองทั้งหมด',
    'ทองที่ได้รับจริงจากการเล่นและขายของให้ NPC ในสัปดาห์นี้ หลังภาษี · เป็นรายรับ ไม่หักต้นทุน · ไม่รวมโอน เทรด ฝาก ถอน ซื้อหรือคืนเงิน',
  ),
]);

/**
 * A key entered twice in the table would appear here twice, as nothing removes repeats.
 */
export const VISIBLE_RANKING_KEYS: readonly string[] = Object.freeze(RANKING_CATEGORIES.map(({ key }) => key));

/** Donations are counted, but have no ranking of their own. */
export const PLAYER_RANKING_KEYS: readonly string[] = Object.freeze([
  ...VISIBLE_RANKING_KEYS.filter((key) => key !== 'groups'),
  'donate',
]);

/**
 * Leads from a career board's key to the role's id. The keys are also spread into the activity
 * list below, in this order.
 */
export const CAREER_RANKING_ROLES: Readonly<Record<string, string>> = Object.freeze({
  careerHunter: 'hunter',
  careerMedic: 'medic',
  careerEngineer: 'engineer',
  careerRunner: 'runner',
  careerScavenger: 'scavenger',
});

/** Rankings that are counted in the player's activity record. */
export const RANKING_ACTIVITY_KEYS: readonly string[] = Object.freeze([
  'zombieKills',
  'bossWins',
  'gold',
  ...Object.keys(CAREER_RANKING_ROLES),
  'rescue',
  'dungeon',
]);

/**
 * Changes just the first character: 'zombieKills' becomes 'weekly' + 'Z' + 'ombieKills'. An empty
 * key gives plain 'weekly', since charAt(0) of empty text is empty and doesn't throw.
 */
export function weeklyRankKey(key: string): string {
  const text = String(key);
  return `weekly${text.charAt(0).toUpperCase()}${text.slice(1)}`;
}
