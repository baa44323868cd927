import { expect, test } from 'vitest';
import { contentModule } from './english.ts';
import { loadTranslate } from './translate.ts';

const root = process.cwd();
const translate = await loadTranslate(root);

test.each([
  // A whole text, with its own spaces around it.
  [' บันทึกไม่สำเร็จ  ', ' Could not save  '],
  ['XP สะสม', 'Total XP'],
  ['โรงคราฟ', 'Workshop'],
  ['SAFE ZONE · ไม่มีซอมบี้', 'SAFE ZONE · No zombies'],
  ['฿', '฿'],
  // A known word behind a key or a count, and before a number.
  ['E คุย', 'E Talk'],
  ['5 ทอง', '5 Gold'],
  ['ระยะประชิด 2', 'Melee range 2'],
  ['ตำนาน 0.5%', 'Legendary 0.5%'],
  // A frame with values in it; the longer frame comes first, and what stands in a frame is translated too.
  ['1,200 ทอง', '1,200 gold'],
  ['1,200 ช่อง', '1,200 tiles'],
  ['0 / 3 คัน', '0 / 3 vehicles'],
  ['เซรุ่มเกรด IV', 'Grade IV serum'],
  ['Auto โจมตีมอนสเตอร์ใกล้ที่สุด · เปิด', 'Auto attack nearest monster · On'],
  ['เคยเดินทาง 5 / 12 พื้นที่', 'Visited 5 / 12 areas'],
  ['กลุ่ม 10 อันดับแรก · สัปดาห์นี้', 'Top 10 · Group · This week'],
  ['เพลง: แสงเช้าบนทางกลับบ้าน', 'Music: Morning Light on the Way Home'],
  // Pieces between separators, each for itself.
  ['คุย · ยิง', 'Talk · Shoot'],
  ['คุย · กขค', 'Talk · กขค'],
])('%j reads %j', (thai, english) => expect(translate(thai, 'en')).toBe(english));

test('the authored English fits into the copy of the code that the desktop program carries', () => {
  expect(Buffer.byteLength(contentModule(root))).toBeLessThan(2 * 1024 * 1024);
});
