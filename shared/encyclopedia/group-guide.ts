/*
 * Assembles the guide to player groups as plain data, from founding and levels to passives,
 * treasury and storage. Costs, capacities and limits are read from the group rules before the
 * document is built, and its tables have one row per entry of the rule lists, so a longer list
 * lengthens its table by itself. Statements without a figure are fixed text and have to be edited
 * by hand when the behaviour changes.
 */
import {
  GROUP_COSTS,
  GROUP_PASSIVES,
  GROUP_RULES,
  GROUP_XP,
  groupProgression,
  type GroupPassive,
} from '../people/group-progression.ts';
import { GROUP_STORAGE, groupStorageUpgrade } from '../people/group-storage.ts';
import type { GuideDocument } from '../types/guide.ts';
import { grouped, percent } from '../kit/numbers.ts';

/**
 * GROUP_XP holds one threshold per level, so its length is the highest level. The passives table
 * uses the same number as the highest rank, because a passive's rank may not exceed the group's
 * level.
 */
const LEVELS = GROUP_XP.length;
/**
 * Capacity at zero experience, which is what a newly founded group starts with.
 */
const { capacity: first } = groupProgression(0);
/**
 * Capacity at the last threshold, and so the largest membership.
 */
const { capacity: most } = groupProgression(GROUP_XP.at(-1));
/**
 * `invitationMs` is in milliseconds and is divided by 60,000 to give minutes in the text.
 * `bossWorth` multiplies a field boss's level.
 */
const { founding, invitationMs, applications, bossWorth } = GROUP_RULES;
const { initialSlots, earnedStep, paidBonusMax, paidPrice, stackLimit } = GROUP_STORAGE;
/** Experience for a field boss of Lv.10, and the share of it in the example. */
const boss = 10 * bossWorth;
/**
 * A fraction, shown as 60% and multiplied with the boss's experience. If a boss were worth 500,
 * the example would read 300.
 */
const SHARE = 0.6;
/**
 * Supplies the coins, scrap and group level quoted for the first expansion. It is asked for at the
 * highest group level with a count of zero. The result is asserted to exist, so a missing one
 * would throw while the guide is being built.
 */
const expansion = groupStorageUpgrade(0, LEVELS)!;

/** A passive's bonus in percent; some have half percents. */
const bonus = ({ step }: GroupPassive, rank: number): string => `${grouped(step * rank * 100)}%`;

/**
 * Level and rank columns are written as index plus one, because the rule lists start at zero while
 * players count from one. The passives table calls `bonus` twice per passive, with rank 1 for the
 * step and with LEVELS for the maximum. A step of 0.005 would read as 0.5% per rank.
 */
export const GROUP_GUIDE: GuideDocument = {
  title: 'ระบบกลุ่มและ Passive',
  intro: 'ซอมบี้ไม่เคยถามว่าคุณมากี่คน แต่คำตอบเปลี่ยนทุกอย่าง รวมทีม ล่าด้วยกันจนกลุ่มเลื่อนระดับ แล้วเอาทองในคลังไปแลกเป็นบัฟที่ติดตัวสมาชิกทุกคน',
  sections: [
    {
      title: 'หากลุ่มหรือตั้งเอง',
      paragraphs: [
        `เปิดเมนูกลุ่มแล้วกดค้นหากลุ่ม ดูว่าใครรับสมาชิกอยู่แล้วส่งคำขอได้พร้อมกัน ${applications} กลุ่ม หัวหน้ากลุ่มเป็นคนตอบ หรือรอคำเชิญจากเพื่อน คำเชิญมีอายุ ${invitationMs / 60_000} นาที`,
        `ตั้งกลุ่มเองใช้ ${grouped(founding)} ทอง เริ่มที่สมาชิก ${first} คนรวมหัวหน้า แล้วรับเพิ่มได้ทีละคนเมื่อกลุ่มเลื่อนระดับ จนถึง ${most} คน`,
      ],
    },
    {
      title: 'เลเวลกลุ่ม',
      bullets: [
        `EXP กลุ่มมาจากการล่า ซอมบี้หนึ่งตัวให้เท่ากับเลเวลของมัน บอสสนามให้เลเวลคูณ ${bossWorth} บอส Lv.10 จึงให้ ${grouped(boss)}`,
        `กลุ่มได้ตามสัดส่วนดาเมจที่สมาชิกทำ ทำไป ${percent(SHARE)} ของบอสตัวนั้นก็ได้ ${grouped(boss * SHARE)} รุมหลายคนไม่ทำให้รางวัลโตขึ้น`,
        'EXP กลุ่มเป็นคนละก้อนกับ EXP ของคุณ ไม่มีใครถูกหักไปเลี้ยงกลุ่ม',
        'ตีผู้เล่น ผู้เล่นที่กลายร่าง หรือหุ่นฝึก ไม่ได้ EXP กลุ่ม',
      ],
      table: {
        heads: ['เลเวลกลุ่ม', 'EXP กลุ่มสะสม', 'สมาชิก'],
        rows: GROUP_XP.map((xp, i) => [String(i + 1), grouped(xp), `${groupProgression(xp).capacity} คน`]),
      },
    },
    {
      title: 'Passive ห้าสาย',
      paragraphs: [
        'บัฟกลุ่มทำงานตลอดเวลา จะเล่นคนเดียวหรืออยู่คนละฟากเมืองก็ได้เท่ากัน และหยุดทันทีเมื่อออกจากกลุ่ม ไม่มีสายไหนเพิ่ม EXP ทอง หรือโอกาสดรอป',
      ],
      table: {
        heads: ['Passive', 'ขั้นละ', `ขั้น ${LEVELS}`, 'ผล'],
        rows: Object.values(GROUP_PASSIVES).map((passive) => [
          passive.name,
          bonus(passive, 1),
          bonus(passive, LEVELS),
          passive.description,
        ]),
      },
    },
    {
      title: 'อัป Passive ด้วยคลังทอง',
      bullets: [
        'หัวหน้ากลุ่มเป็นคนอัป และขั้นของ Passive สูงเกินเลเวลกลุ่มไม่ได้',
        'สมาชิกทุกคนบริจาคทองที่ถืออยู่เข้าคลังกลุ่มได้ ทองในคลังเมืองต้องถอนออกมาก่อน',
        'ทองที่บริจาคแล้วถอนคืนไม่ได้ แม้จะออกจากกลุ่ม หัวหน้าเองก็ถอนเข้ากระเป๋าไม่ได้ คิดให้ดีก่อนกด ไม่ต้องคิดว่าใครจะหนีไปกับเงิน',
      ],
      table: {
        heads: ['อัปเป็นขั้น', 'ทองจากคลังต่อหนึ่งสาย'],
        rows: GROUP_COSTS.map((cost, i) => [String(i + 1), grouped(cost)]),
      },
    },
    {
      title: 'คลังไอเท็มของกลุ่ม',
      bullets: [
        `เริ่มที่ ${initialSlots} ช่อง ไม่มีน้ำหนัก ของใช้และวัสดุซ้อนกันช่องละ ${stackLimit} ชิ้น อุปกรณ์ช่องละชิ้น`,
        'สมาชิกทุกคนฝากและหยิบได้ ของที่ผูกกับตัว ล็อกไว้ สวมอยู่ หรือเป็นของภารกิจฝากไม่ได้',
        `ขยายได้ทีละ ${earnedStep} ช่องด้วยทองในคลังกับเศษวัสดุ ครั้งแรกใช้ ${grouped(expansion.coins)} ทองกับเศษวัสดุ ${expansion.scrap} ชิ้นเมื่อกลุ่มถึง Lv.${expansion.level} แล้วแพงขึ้นทุกครั้ง`,
        `ช่องเสริมซื้อได้อีก ${paidBonusMax} ช่อง ช่องละ ${paidPrice} เพชร`,
      ],
    },
    {
      title: 'หัวหน้า สมาชิก และการลา',
      bullets: [
        'หัวหน้ารับคำขอ เชิญคน ให้คนออก และโอนตำแหน่งได้ ถ้าหัวหน้าออกเอง ตำแหน่งไปที่สมาชิกคนถัดไป',
        'หน้าสมาชิกบอกว่าใครออนไลน์อยู่ที่ไหน กดเดินไปหาหรือคุยกันได้เลย',
        'สมาชิกคนสุดท้ายออกเมื่อไร กลุ่มก็ยุบ EXP บัฟ และทองในคลังหายไปด้วย',
      ],
    },
  ],
};
