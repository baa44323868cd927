/*
 * Holds the English for Thai texts whose numbers or names vary. Each entry pairs an expression
 * built by `frame` with either a replacement string, where $1 and $2 stand for the captured
 * values, or a function that gets the groups when a value itself needs translating. The
 * expressions span the whole text, so a phrase inside a longer sentence doesn't match.
 */
import type { EnglishPattern } from './rules.ts';

/** Frequent texts with numbers, always available and tried in this order. */

const DECIMAL = String.raw`([\d.]+)`;
/**
 * Takes grouped figures such as 1,250.5, but no sign and no empty value.
 */
const AMOUNT = String.raw`([\d,.]+)`;
const COUNT = String.raw`([\d,]+)`;
const WHOLE = String.raw`(\d+)`;
const TEXT = '(.+)';

/**
 * The keys also form the alternatives in the grade pattern below, so a grade added here is matched
 * and translated together.
 */
const GRADES: Record<string, string> = {
  ธรรมดา: 'Common',
  ไม่ธรรมดา: 'Uncommon',
  หายาก: 'Rare',
  มหากาพย์: 'Epic',
  ตำนาน: 'Legendary',
  พระเจ้า: 'Divine',
};

/**
 * Without this, the dot in `กก.` would match any character and the plus in `HP +` would act as a
 * quantifier.
 */
const escaped = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** A pattern for a whole text, with a group for each value. */
function frame(texts: TemplateStringsArray, ...values: string[]): RegExp {
  // Only the fixed texts are escaped; values go in as expression source. A template has one more
  // text than values, hence the empty string at the end. The kilogram entry becomes `^([\d,.]+)
  // กก\.$`.
  return new RegExp(`^${texts.map((text, i) => escaped(text) + (values[i] ?? '')).join('')}$`);
}

/**
 * The numbers in a replacement count capturing groups from the left, so the `(?:…)` in the Play
 * entry takes none and its channel is $1.
 */
export const ENGLISH_PATTERNS: readonly EnglishPattern[] = [
  [frame`ลดดาเมจ ${DECIMAL}% / HP +${DECIMAL}`, 'Damage reduction $1% / HP +$2'],
  [frame`เหนื่อยช้าลง ${DECIMAL}% (Lv.${WHOLE} สูงสุด ${DECIMAL}%)`, 'Fatigue gained −$1% (Lv.$2 cap $3%)'],
  [frame`จังหวะพื้นฐาน ${DECIMAL} วินาที`, 'Base interval $1 seconds'],
  [frame`${AMOUNT} กก. / ${AMOUNT} กก.`, '$1 kg / $2 kg'],
  [frame`${String.raw`([\d:.]+)`} · ใกล้เช้า`, '$1 · Dawn approaching'],
  [frame`อีก ${String.raw`([\d:]+)`} เปลี่ยนช่วง`, 'Next phase in $1'],
  [frame`${AMOUNT} กอง`, '$1 stacks'],
  [frame`${AMOUNT} ช่อง`, '$1 tiles'],
  [frame`${AMOUNT} ช่อง/วินาที`, '$1 tiles/s'],
  [frame`0 / ${WHOLE} คัน`, '0 / $1 vehicles'],
  [frame`${COUNT} ออนไลน์ · ${COUNT} ในแผนที่นี้`, '$1 online · $2 on this map'],
  [frame`ปิง ${WHOLE} ms`, 'Ping $1 ms'],
  [frame`${`(${Object.keys(GRADES).join('|')})`} ${DECIMAL}%`, (_text, grade, share) => `${GRADES[grade!]} ${share}%`],
  [frame`ยินดีต้อนรับกลับ · ${TEXT}`, 'Welcome back · $1'],
  [frame`${'(?:Play|เข้าเกม)'} · แชแนล ${WHOLE}`, 'Play · Channel $1'],
  [frame`${WHOLE} คนในพื้นที่รอบนอก`, '$1 players outdoors'],
  [
    frame`เปลี่ยนจากแชแนลเดิมได้ใน ${WHOLE} วินาที · เข้าแชแนลเดิมได้เลย`,
    'Change channel in $1 seconds · You can enter your current channel now',
  ],
  [
    frame`ต้องโหลด ${WHOLE} ไฟล์ · ${TEXT} · ภาพเพิ่มเติมเก็บเมื่อใช้งาน`,
    'Download $1 files · $2 · Additional artwork cached when needed',
  ],
  [frame`คริ! ${TEXT}`, 'Crit! $1'],
  [frame`กำลังเตรียมเกม ${WHOLE}%`, 'Preparing game $1%'],
  [frame`${AMOUNT} กก.`, '$1 kg'],
  [frame`${AMOUNT} ทอง`, '$1 gold'],
  [frame`${AMOUNT} เพชร`, '$1 diamonds'],
  [frame`${AMOUNT} นาที`, '$1 minutes'],
  [frame`${AMOUNT} วินาที`, '$1 seconds'],
  [frame`${AMOUNT} ชั่วโมง`, '$1 hours'],
  [frame`${AMOUNT} วัน`, '$1 days'],
  [frame`${AMOUNT} ชิ้น`, '$1 items'],
  [frame`${AMOUNT} คน`, '$1 players'],
  [frame`${AMOUNT} ผู้รอดชีวิต`, '$1 survivors'],
  [frame`ภาพพร้อม ${COUNT} / ${COUNT} ไฟล์`, 'Artwork ready: $1 / $2 files'],
  [frame`ดาวน์โหลดเฉลี่ย ${TEXT}`, 'Average download: $1'],
  [frame`ขนาดแพ็กเกจที่พบ ${TEXT}`, 'Package size: $1'],
  [frame`ข้อความช่อง ${'(Server|System)'}`, '$1 channel message'],
  [
    frame`Auto โจมตีมอนสเตอร์ใกล้ที่สุด · ${'(เปิด|ปิด)'}`,
    (_text, state) => `Auto attack nearest monster · ${state === 'เปิด' ? 'On' : 'Off'}`,
  ],
  [frame`เลเวล ${WHOLE}`, 'Level $1'],
  [frame`ขั้น ${WHOLE}`, 'Rank $1'],
  [frame`เหลือ ${WHOLE} วินาที`, '$1 seconds remaining'],
  [frame`เหลือ ${WHOLE} นาที`, '$1 minutes remaining'],
  [frame`เซรุ่มเกรด ${'(I|II|III|IV|V)'}`, 'Grade $1 serum'],
];
