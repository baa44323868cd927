/*
 * Pins telling rows of the mastery and market tables to literal text and checks five guides for
 * gaps. Rows are compared after formatting, so a changed rule and a changed number format both
 * make a test fail.
 */
import { expect, test } from 'vitest';
import type { GuideDocument } from '../types/guide.ts';
import { FISHING_GUIDE } from './fishing-guide.ts';
import { GROUP_GUIDE } from './group-guide.ts';
import { MARKET_GUIDE } from './market-guide.ts';
import { MASTERY_GUIDE } from './mastery-guide.ts';
import { MEDICAL_GUIDE } from './medical-guide.ts';

/**
 * Finds the first section whose title starts with the given text and joins each row's cells with "
 * | ". The section must exist and have a table, otherwise the call throws and the test fails.
 */
const rows = (guide: GuideDocument, title: string): string[] =>
  guide.sections.find((section) => section.title.startsWith(title))!.table!.rows.map((cells) => cells.join(' | '));

// Each case gives the start of a title, the expected number of rows and a few rows that must
// occur. The dodging case needs the district expansion switched on, because that section has a
// table only then.
test.each([
  ['การหลบหลีก', 20, ['2 | 1 | 1.11%', '11 | 1,100 | 10.50%', '20 | 4,000 | 15.00%']],
  ['การออกกำลังกาย', 20, ['1 | 0 | +0% | -1%', '10 | 5,110 | +18% | -10%', '20 | 20,440 | +38% | -20%']],
  ['เส้นทางความชำนาญการรักษา', 20, ['10 | 551,500 | +45%', '20 | 2,206,000 | +95%']],
  ['การต่อสู้', 20, ['11 | 800,000 | +20%', '20 | 25,000,000 | +38%']],
  ['ตารางความชำนาญ 20 ระดับ', 20, ['1 | 0 | 0 | 0% | +0', '20 | 25,000,000 | 2,206,000 | 19% | +38']],
  [
    'ตัวอย่างเทียบ',
    4,
    [
      'ผู้ติดเชื้อ Lv.1 | 7 | 4.2 / 24 ครั้ง | 3.402 / 41 ครั้ง',
      'เจ้าหน้าที่ควบคุมเชื้อติดเชื้อ Lv.10 | 23 | 13.8 / 8 ครั้ง | 11.178 / 13 ครั้ง',
      'ราชาเชื้อท่าเรือ Lv.10 | 40 | 24 / 5 ครั้ง | 19.44 / 8 ครั้ง',
    ],
  ],
  ['การคราฟ', 20, ['20 | 20,440 | 64.707% | 31.777% | 3.111% | 0.311% | 0.094%']],
  ['การตกปลา', 20, ['11 | 8,000 | +11.11% | 0.556%', '20 | 240,000 | +21.11% | 0.606%']],
])('the mastery table of %s', (title, count, telling) => {
  const table = rows(MASTERY_GUIDE, title);
  expect(table).toHaveLength(count);
  // The listed rows may stand anywhere in the table, and others may surround them.
  expect(table).toEqual(expect.arrayContaining(telling));
});

test('the market tells its taxes as they are taken', () => {
  // A row is the price, then tax and remainder for each of the three rates in the order of the
  // title: 100 gives 10 and 90, 5 and 95, 3 and 97.
  expect(rows(MARKET_GUIDE, 'ภาษีทั่วไป 10% · Premium 5% · Diamond Supporter 3%')).toEqual([
    '100 | 10 | 90 | 5 | 95 | 3 | 97',
    '1,000 | 100 | 900 | 50 | 950 | 30 | 970',
    '10,000 | 1,000 | 9,000 | 500 | 9,500 | 300 | 9,700',
  ]);
});

test.each([MASTERY_GUIDE, MARKET_GUIDE, GROUP_GUIDE, FISHING_GUIDE, MEDICAL_GUIDE])('$title is complete', (guide) => {
  // `null` is included because JSON.stringify writes NaN, and undefined inside an array, as null.
  // `[object` reveals an object that was put into a template string.
  expect(JSON.stringify(guide)).not.toMatch(/undefined|NaN|null|\[object/);
  // A row with too few or too many cells would shift its values under the wrong heads.
  for (const { table } of guide.sections)
    for (const cells of table?.rows ?? []) expect(cells).toHaveLength(table!.heads.length);
});
