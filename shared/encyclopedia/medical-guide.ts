/*
 * Builds the medical guide as data, with its figures read from the rule tables when the module
 * loads, so that a changed rule shows up in the text without an edit here. The sorted list of
 * remedies feeds the first table, and its healing part gives the second table its columns. The
 * progression function is asked once per XP threshold for the rows, and separately for the figures
 * in the prose. Shares such as 0.05 pass through `percent` to become 5%.
 */
import { MEDICAL_XP, medicalProgression } from '../body/medical.ts';
import { SITTING_REST } from '../body/sitting-rest.ts';
import { TOWN } from '../body/town.ts';
import { SETS } from '../crafting/crafting.ts';
import { PREMIUM } from '../economy/skill-xp.ts';
import { ITEMS } from '../items/rules.ts';
import type { GuideDocument } from '../types/guide.ts';
import { grouped, percent } from '../kit/numbers.ts';

/** Dressings before serums, the weakest of each first. */
const medicine = Object.values(ITEMS)
  .filter(({ heal, infection }) => heal || infection)
  .sort((a, b) => (a.infection ?? 0) - (b.infection ?? 0) || a.heal! - b.heal!);
/**
 * Filtering keeps the order of `medicine`. The level table maps this one list for both its
 * headings and its cells, which keeps each number under its own item.
 */
const dressings = medicine.filter(({ heal }) => heal);

/**
 * The last threshold stands for the highest level, so the prose follows along when levels are
 * added to `MEDICAL_XP`.
 */
const top = medicalProgression(MEDICAL_XP.at(-1));
const manual = ITEMS.medicalManual!;
/**
 * Picks the first and third bonus by position and skips the second. The piece counts in the text
 * are read from the bonuses themselves, but a reordered list would change which two are told.
 */
const [two, , five] = SETS.medic!.bonuses;

export const MEDICAL_GUIDE: GuideDocument = {
  title: 'ความชำนาญการรักษาและพลังฮีล',
  intro: 'หมอนิดว่าแผลแรกใครก็พันเหมือนผูกโบ แผลที่ร้อยถึงจะเหมือนพันแผล ยิ่งคุณดูแลตัวเองบ่อย ยาชิ้นเดิมก็ยิ่งฟื้นเลือดได้มาก',
  sections: [
    {
      title: 'ได้ XP จากอะไร',
      paragraphs: [
        `ใช้ไอเท็มรักษาตัวเอง ฟื้น HP ได้จริง 1 ก็ได้ 1 XP ส่วนที่ล้นเกิน HP สูงสุดไม่นับ มี Premium บวกอีก ${percent(PREMIUM.skillXpPercent)} และใส่${manual.name}ไว้บวกอีก ${percent(manual.medicalXpPercent!)}`,
        'เซรุ่มลดเชื้ออย่างเดียว ยาที่ใช้ระหว่างนอนหรือนั่งพัก และเลือดที่ฟื้นเอง ไม่ให้ XP และไม่มีใครได้ XP จากการกินยาตอนเลือดเต็ม',
      ],
    },
    {
      title: 'ยาและเซรุ่ม',
      paragraphs: ['ใช้ได้ระหว่างเดิน แต่ต้องใช้เวลาครู่หนึ่ง ถอยออกมาก่อนแล้วค่อยแกะซอง'],
      table: {
        heads: ['ไอเท็ม', 'ฟื้น HP', 'ลดเชื้อ'],
        rows: medicine.map(({ name, heal, infection }) => [
          name,
          heal ? String(heal) : '—',
          infection ? `${infection}%` : '—',
        ]),
      },
    },
    {
      title: 'พลังฮีลตามระดับ',
      paragraphs: [
        `หลัง Lv.1 ไอเท็มรักษาแรงขึ้นระดับละ ${percent(medicalProgression(MEDICAL_XP[1]).healPercent)} จนถึง +${percent(top.healPercent)} ที่ Lv.${top.level} ตัวเลขในตารางคือ HP ที่ฟื้นจริงเมื่อไม่มีโบนัสอื่น`,
      ],
      table: {
        heads: ['ระดับ', 'XP รักษาสะสม', 'พลังฮีล', ...dressings.map(({ name }) => name)],
        rows: MEDICAL_XP.map((xp, i) => {
          const { healPercent } = medicalProgression(xp);
          // The level bonus is a share added to 1 and the product is rounded to whole HP: a heal
          // of 25 with a bonus of 0.1 gives 27.5, shown as 28.
          const healed = dressings.map(({ heal }) => String(Math.round(heal! * (1 + healPercent))));
          // Index 0 holds the XP at which level 1 starts, hence `i + 1`.
          return [String(i + 1), grouped(xp), `+${percent(healPercent)}`, ...healed];
        }),
      },
    },
    {
      title: 'อุปกรณ์ที่ช่วยให้ฮีลแรงขึ้น',
      paragraphs: [
        `ชุด${SETS.medic!.name} ${two!.pieces} ชิ้น: ${two!.label} ครบ ${five!.pieces} ชิ้น: ${five!.label}`,
        'โบนัสจากอุปกรณ์บวกกับความชำนาญก่อน แล้วค่อยคูณกับค่าฮีลของไอเท็ม จึงคุ้มที่สุดกับยาชิ้นใหญ่',
      ],
    },
    {
      title: 'ฟื้นโดยไม่เปลืองยา',
      paragraphs: [
        `นั่งพักฟื้น ${SITTING_REST.hpPerMinute} HP ต่อนาที นอนที่บ้านพักแสงอรุณ ${TOWN.restDuration / 1000} วินาทีแล้วเลือดเต็ม สองอย่างนี้ไม่ลดเชื้อ เชื้อไม่หายเองและครบ 100% เมื่อไรคุณจะไม่ใช่คุณ พกเซรุ่มไว้เสมอ`,
        'ถ้ายามีไม่พอ ให้คนที่ยังวิ่งไหวรอก่อน เป็นกฎของคลินิกประเวศ และยังไม่มีใครเสียใจที่ทำตาม',
      ],
    },
  ],
};
