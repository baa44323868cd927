/*
 * Checks that graphemes splits Thai, mixed, empty and emoji texts exactly as Intl.Segmenter does
 * with its Thai rules.
 */
import { expect, test } from 'vitest';
import { graphemes } from './graphemes.ts';

test.each(['พี่ต้นน้ำ', 'เก็บกู้ Lv. 12', 'ำเริ่มด้วยสระ', '', 'แฟน 👩‍👩‍👧 ครับ', 'José'])(
  '"%s" parts where all scripts allow it',
  (text) => {
    const rules = new Intl.Segmenter('th', { granularity: 'grapheme' });
    expect(graphemes(text)).toEqual(Array.from(rules.segment(text), ({ segment }) => segment));
  },
);
