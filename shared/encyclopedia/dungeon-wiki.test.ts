/*
 * Checks the finished dungeon guide and its Markdown against literal figures, so a change in the
 * game rules shows up here as a failing text.
 */
import { expect, test } from 'vitest';
import { DUNGEON_GUIDE } from './dungeon-guide.ts';
import { dungeonWikiMarkdown } from './dungeon-wiki-markdown.ts';
import { DUNGEON_WIKI, dungeonWikiById } from './dungeon-wiki.ts';

test('the guide takes its figures from the rules', () => {
  const text = JSON.stringify([DUNGEON_GUIDE, DUNGEON_WIKI]);
  // The pattern looks for values that were missing when a template string was filled in, and for
  // four or more decimals, which catches floating-point noise such as 0.30000000000000004.
  expect(text).not.toMatch(/undefined|NaN|\d\.\d{4}/);
  // These indexes count from zero while the titles count from one, so index 2 is the section
  // titled "3.".
  const [key, difficulty, boss, loot] = [2, 7, 8, 12].map((section) => DUNGEON_GUIDE.sections[section]!.table!.rows);
  expect([key!.at(-1), loot!.at(-1)]).toEqual([
    ['ทอง', '4,000'],
    ['ทอง', '8,000'],
  ]);
  expect(difficulty![0]!.slice(1)).toEqual(['270', '10,140']);
  expect(boss!.map((row) => row.slice(2))).toEqual([
    ['1.8 วินาที', '130'],
    ['2.2 วินาที', '160'],
  ]);
});

test('contents buttons can cut the number off every title', () => {
  // A title has to start with its own number, a dot, a space and then some text.
  expect(DUNGEON_GUIDE.sections.map(({ title }) => /^(\d+)\. \S/.exec(title)?.[1])).toEqual(
    Array.from({ length: 14 }, (_, i) => String(i + 1)),
  );
});

test('the Markdown text links items and shows the icons it is given', () => {
  const text = dungeonWikiMarkdown((id) => (id === 'rope' ? '/icons/rope.png?v=2' : undefined));
  expect(text).toContain('![เชือก](public/icons/rope.png)\n\n[เชือก](#item-rope) · เชือก ×3');
  expect(text).toContain('![หัวใจสัตย์อาคุมะ](public/assets/dungeon-wiki-v1/heart.svg)');
  expect(text).toContain('| ท่า | พื้นที่โจมตี | เวลาเตือน | ความเสียหายฐาน |\n| --- | --- | --- | --- |\n');
  expect([dungeonWikiById('sakura')?.duration, dungeonWikiById('constructor')]).toEqual([20, undefined]);
});
