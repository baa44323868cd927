/*
 * Defines the calm pieces for the shelter, the interiors and the dojo, keyed by map id. The
 * catalogue spreads them into its scores and also uses their keys as file names below
 * `CITY_THEME_ROOT`, so renaming a key changes the address of its music too.
 */
import type { Instrument, Score } from './score.ts';

/**
 * Sets 32 bars and leaves `tension` out, while voice and rhythm must be given for each piece. The
 * rows have eight chords to 32 bars, the same proportion as four chords to 16 bars in the
 * catalogue. Each rhythm starts at 0 and rises.
 */
const place = (
  title: string,
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  voice: Instrument,
  rhythm: readonly number[],
): Score => ({ title, bpm, root, chords, motif, voice, bars: 32, rhythm });

/** Music for safe places. */
// prettier-ignore
export const CITY_THEMES = Object.freeze<Record<string, Score>>({
  shelter: place('แสงเช้าบนทางกลับบ้าน', 96, 50, [0, 5, 7, 0, 9, 5, 7, 0], [12, 16, 19, 16, 14, 12, 9, 12], 'guitar-flute', [0, 1.5, 3]),
  'inn-inside': place('หน้าต่างห้องพัก', 88, 48, [0, 9, 5, 7, 0, 4, 5, 7], [16, 14, 12, 9, 7, 9, 12, 14], 'felt-keys', [0, 2.5]),
  'restaurant-inside': place('มื้ออุ่นใต้ชายคา', 100, 52, [0, 5, 0, 7, 9, 5, 7, 0], [12, 14, 16, 19, 16, 14, 12, 7], 'nylon', [0, 0.75, 2.5]),
  'shop-inside': place('ของเล็ก ๆ สำหรับวันพรุ่งนี้', 98, 53, [0, 5, 9, 7, 0, 5, 7, 0], [19, 16, 12, 14, 16, 12, 9, 7], 'soft-keys', [0, 1.5, 2.5]),
  'pharmacy-inside': place('แสงนุ่มในขวดแก้ว', 92, 51, [0, 4, 5, 0, 9, 4, 5, 7], [12, 11, 7, 9, 12, 16, 14, 11], 'breathy-flute', [0, 2]),
  'workshop-inside': place('ชิ้นส่วนของวันใหม่', 102, 45, [0, 7, 5, 0, 9, 7, 5, 7], [12, 7, 9, 12, 14, 12, 16, 14], 'warm-pluck', [0, 1, 2.5]),
  'headquarters-inside': place('ไฟที่ยังส่องในบัญชาการ', 94, 46, [0, 5, 9, 5, 0, 4, 7, 7], [7, 9, 12, 14, 16, 14, 12, 9], 'warm-strings', [0, 2]),
  'garage-inside': place('เครื่องยนต์ยามเช้า', 100, 43, [0, 5, 0, 7, 5, 9, 7, 0], [12, 12, 16, 14, 12, 9, 7, 9], 'low-guitar', [0, 1.5, 3]),
  'petShop-inside': place('เพื่อนตัวน้อยข้างทาง', 98, 55, [0, 9, 5, 7, 0, 9, 5, 0], [12, 16, 14, 19, 16, 21, 19, 16], 'round-wood', [0, 1, 2.75]),
  'sakura-dojo': place('ฝึกใจใต้โคมซากุระ', 92, 50, [0, 9, 5, 9, 0, 7, 5, 0], [12, 14, 16, 19, 21, 19, 16, 14], 'soft-koto', [0, 1.75, 3]),
});
