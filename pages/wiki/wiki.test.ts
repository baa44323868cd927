/*
 * Draws the pages of the wiki and checks their text: that they are complete, that their links lead
 * somewhere, that typed text stays text and that guides quote the current rules. `draw` takes an
 * address through `PAGES`, and `plain` strips the result so that a phrase can be matched across
 * table cells. The expected figures are written out, so a change of the rules fails here until
 * they are brought up to date.
 */
import { expect, test } from 'vitest';
import { encounters, items, mapList, recipeList, ZOMBIES } from '../../shared/encyclopedia/wiki.ts';
import { dungeonWikiPage } from './dungeon-wiki.ts';
import { expansionWikiPage } from './expansion-wiki.ts';
import { liveSkin } from './monster-art.ts';
import { petTraceNote, respawnTime } from './monsters.ts';
import { pct, table, url } from './page.ts';
import { PAGES } from './pages.ts';
import { craftCount, craftTotals } from './recipes.ts';
import { salvageMaterials } from './salvage.ts';

/**
 * Each tag becomes a space, so that neighbouring cells don't run together, and runs of space
 * shrink to one. Expected texts must therefore have single spaces between cells. Escaped
 * characters stay escaped.
 */
const plain = (markup: unknown): string =>
  String(markup)
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ');

/**
 * An id without a page gives undefined, but a type that `PAGES` doesn't have throws.
 */
async function draw(address: string): Promise<string | undefined> {
  // “#map/x” gives `map` and `x`; “#sets” leaves the id empty.
  const [type = '', id = ''] = address.slice(1).split('/');
  return (await PAGES[type]!())(decodeURIComponent(id))?.content.text;
}

// The set serves twice: its addresses are drawn one after another, and they are the only targets
// that a link may have.
test('every page is complete, and every link on it leads to another one', async () => {
  const addresses = new Set([
    ...Object.keys(PAGES).map((type) => url(type)),
    url('dungeon', 'sakura'),
    ...items.map(({ id }) => url('item', id)),
    ...mapList.map(({ id }) => url('map', id)),
    ...Object.keys(ZOMBIES).map((kind) => url('monster', kind)),
    ...encounters.map(({ id }) => url('encounter', id)),
    ...recipeList.map(({ id }) => url('recipe', id)),
  ]);
  // These kinds need an id. Without one they are no page, so a link to a bare “#item” has to fail.
  const single = ['#item', '#map', '#monster', '#encounter', '#recipe'];
  for (const address of single) addresses.delete(address);
  // The added entry is falsy, which makes the loop draw the expansion page straight from its
  // function.
  const pages = [...addresses, ''];
  for (const address of pages) {
    const text = address ? await draw(address) : expansionWikiPage().content.text;
    expect(text, address).toBeDefined();
    // These are the traces that a missing value, a failed sum or an object leaves when put into
    // text.
    expect(plain(text), address).not.toMatch(/undefined|NaN|Infinity|\[object/);
    // Only links within the wiki are followed, those that begin with `#`.
    for (const [, target] of text!.matchAll(/href="(#[^"]*)"/g))
      expect(addresses, `${address} → ${target}`).toContain(target);
  }
}, 60_000);

// Names that every object inherits must not pass for entries, and the last id decodes to `<b>`.
test.each(['#item/constructor', '#map/x', '#monster/toString', '#encounter/__proto__', '#recipe/%3Cb%3E'])(
  '%s is no page',
  async (address) => expect(await draw(address)).toBeUndefined(),
);

// The typed tag must come back escaped, and an inherited name must not be found as a dungeon.
test('what readers type is shown as text', async () => {
  expect(await draw(url('search', '<img src=x>'))).toContain('“&lt;img src=x&gt;” · พบ 0 รายการ');
  expect(plain(dungeonWikiPage('constructor').content)).toContain('ไม่พบดันเจี้ยน');
});

test('shares keep what matters of them', () => {
  // Small shares keep their digits: 0.000001 must not shrink to 0%.
  expect([0.02, 0.0125, 1 / 3, 0.000001, 1].map(pct)).toEqual(['2%', '1.25%', '33.33333%', '0.0001%', '100%']);
  // Weights of 2 and 1 make shares of 2/3 and 1/3, here with two decimals.
  expect(
    plain(
      salvageMaterials([
        ['scrap', 2],
        ['rope', 1],
      ]),
    ),
  ).toMatch(/66\.67% .*33\.33%/);
  // Minutes begin at exactly 60,000 ms; one millisecond less is still told in seconds, unrounded.
  expect([10_000, 59_999, 60_000, 90_000].map(respawnTime)).toEqual(['10 วินาที', '59.999 วินาที', '1 นาที', '1.5 นาที']);
  expect(plain(table(['a'], []))).toContain('ไม่มีรายการในหมวดนี้');
});

test('pets say how often their own traces fall', () => {
  expect(plain(petTraceNote('walker'))).toContain('มีโอกาส 2% ได้ 1 ร่องรอย');
  expect(plain(petTraceNote('gigi'))).toContain('มีโอกาส 1% ได้ 1 ร่องรอย');
  expect(plain(petTraceNote('walker', true))).toContain('ได้ 2–4 ร่องรอยต่อชนิด');
  // An unknown kind gives false and not an empty note, even if its name is inherited.
  expect(petTraceNote('constructor')).toBe(false);
});

test('the calculator reckons with any number that is typed', () => {
  // What is no number, zero or negative counts as 1, fractions are cut off, and 999 is the most.
  const typed = { '': 1, '0': 1, '-4': 1, abc: 1, '2.9': 2, '5000': 999 };
  for (const [text, times] of Object.entries(typed)) expect(craftCount(text), text).toBe(times);
  const stone = recipeList.find(({ id }) => id === 'advancedEnhanceStone')!;
  // One craft costs 1,000, so 999 of them make 999,000; four of a material each time make 3,996.
  const totals = plain(craftTotals(stone, 999));
  expect(totals).toContain('999,000 เงินเกมรวม');
  expect(totals).toContain('×3,996');
});

test('guides quote the rules as they are today', async () => {
  // Draws the page once and looks for each text in it, whole and with its cells in order.
  const says = async (address: string, ...texts: string[]): Promise<void> => {
    const page = plain(await draw(address));
    for (const text of texts) expect(page).toContain(text);
  };
  await says('#dungeon/sakura', 'นับเวลา 20 นาทีทันที', '3:15+', '4:00+', '20:00 หมดเวลา');
  await says(
    '#sets',
    '+1–10 เครื่องรางคุ้มครองตีบวก · +11–20 เครื่องรางกันแตกขั้นสูง',
    'Lv.4 · 70 ทอง · สำเร็จ 92%',
    'ดรอปเศษหินตีบวก 16%',
  );
  // Ten stacks add a point each to the 7%, which makes 17%.
  await says('#enhancement', '+1 ได้ 11, +5 ได้ 15, +10 ได้ 20', '+16 พื้นฐาน 7% ครบ 10 สแต็กเป็น 17%');
  await says('#vehicles', 'แบตเตอรี่ 90cc ขั้นสูง · พระเจ้า 3,024 ช่อง 3,360 ช่อง 10 นาที 6 ครั้ง');
  await says('#recipe/pharmacy-medkit', '→ เภสัชก้อง · ปรุงยา (พิกัด 8.05, 4.9)');
  await says('#guide', 'เก็บได้ก่อน 30 วินาที จากนั้นทุกคนเก็บได้อีก 30 วินาที');
  // Three hits of 82 make the total of 246.
  expect(plain(expansionWikiPage().content)).toContain('รางประหาร 82 ต่อครั้ง ×3 (รวม 246) 2.2 / 17 วินาที —');
  expect(plain(expansionWikiPage().content)).toContain('มีดตัดสายคลัง 11 อาวุธ 1.2 ช่อง / 0.61 วินาที');
});

test('a skin is live only if it walks whole in every direction', () => {
  const ways = ['south', 'south-east', 'east', 'north-east', 'north', 'north-west', 'west', 'south-west'];
  const frames = (count: number) => Array.from({ length: count }, () => ({ path: '/a.png' }));
  // Only the walk to the west varies in length, so a single direction decides whether the skin
  // passes.
  const skin = (steps: number, visualReview = true) => ({
    visualReview,
    idle: Object.fromEntries(ways.map((way) => [way, { path: '/a.png' }])),
    walk: Object.fromEntries(ways.map((way) => [way, frames(way === 'west' ? steps : 8)])),
  });
  // Walks of 4 and 8 frames pass, one of 6 doesn't, and neither does a whole skin without its
  // visual review.
  expect([skin(4), skin(8), skin(6), skin(8, false), undefined].map((each) => !!liveSkin(each))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});
