/*
 * Drives the built wiki in a real browser the way a reader would, by typing, clicking and changing
 * the address. Most tests open a page at a chosen hash through openWiki, then wait for the
 * level-one heading of each new view before they read anything else in it. The headings expected
 * are Thai until the very last step, which switches the language.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openCity, useBrowser } from './browser.ts';

const visitor = useBrowser();

/**
 * Serves as wait and assertion at once: it resolves when exactly this heading is visible, and
 * fails by timeout if it never comes.
 */
const heading = (page: Page, name: string): Promise<void> =>
  page.getByRole('heading', { level: 1, name, exact: true }).waitFor();

/**
 * Reads at once without waiting, so the view must have been awaited before. Returning a list lets
 * a test also notice two sections marked at the same time.
 */
const current = (page: Page): Promise<string[]> => page.locator('[data-section][aria-current]').allTextContents();

async function openWiki(address = ''): Promise<Page> {
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  await page.goto(`${url}/wiki.html${address}`);
  return page;
}

test('a reader follows one stone from the search field to the monster that leaves it', async () => {
  const page = await openWiki();
  await heading(page, 'ทุกเส้นทาง ทุกชิ้นส่วน ก่อนก้าวออกจากเมือง');

  await page.locator('#search').focus();
  // The spaces around the word are typed on purpose: after the search the field must hold the
  // trimmed text.
  await page.keyboard.type('  หินตีบวกขั้นต้น ');
  await page.keyboard.press('Enter');
  await heading(page, 'ผลการค้นหา');
  expect(await page.locator('#search').inputValue()).toBe('หินตีบวกขั้นต้น');
  // The page itself has the focus, so that the next key continues from there.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('content');

  await page.getByRole('link', { name: 'ไอเทม หินตีบวกขั้นต้น', exact: true }).click();
  await heading(page, 'หินตีบวกขั้นต้น');
  expect(await current(page)).toEqual(['ไอเทมทั้งหมด']);
  await page.getByRole('link', { name: 'ดูสูตร' }).click();
  await page.locator('#craft-count').fill('12');
  // ×60 is five times the twelve entered, so the totals must have followed the count.
  expect(await page.locator('#craft-totals').textContent()).toContain('×60');

  await page.locator('#craft-totals a[href^="#encounter"]').first().click();
  await page.locator('.monster-art canvas').waitFor();
  expect(await current(page)).toEqual(['มอนสเตอร์และบอส']);
  const drawn = (): Promise<string> =>
    page.locator('.monster-art canvas').evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
  // The walk has to stop first, or two pictures could differ through the animation alone and prove
  // nothing about the view.
  await page.getByLabel('เล่นท่าเดิน').uncheck();
  const front = await drawn();
  await page.getByLabel('มุมมอง').selectOption('north');
  await expect.poll(drawn).not.toBe(front);
});

test('lists are filtered as one types, and the atlas leads to its maps', async () => {
  const page = await openWiki('#items');
  // Capitals find an item whose title is Thai, so the filter must ignore case and look at more
  // than the title shown.
  await page.locator('#filter-text').fill('CROWBAR');
  await expect.poll(() => page.locator('#listing h3').allTextContents()).toContain('ชะแลงเหล็ก');
  // The text filter stays in force, so both conditions apply together and nothing is left but the
  // message for an empty list.
  await page.locator('#filter-kind').selectOption('material');
  await page.getByText('ไม่พบรายการ ลองเปลี่ยนคำค้นหรือเลือกหมวดทั้งหมด').waitFor();

  await page.getByRole('link', { name: 'ย่อยอุปกรณ์' }).click();
  await page.locator('#salvage-filter-text').fill('crowbar');
  await expect.poll(() => page.locator('.salvage-card:visible').count()).toBeLessThan(5);

  await page.getByRole('link', { name: 'แผนที่ทั้งหมด' }).click();
  await page.locator('.bangkok-list [data-show="street"]').click();
  await page.getByRole('button', { name: 'ดูแผนที่พื้นที่นี้' }).click();
  await heading(page, 'ถนนร้าง · ประเวศ');
});

test('on a phone that keeps still the atlas opens on the first town', async () => {
  const { url } = await openCity();
  const phone = await visitor({ viewport: { width: 390, height: 800 }, reducedMotion: 'reduce' });
  const page = await phone.newPage();
  await page.goto(`${url}/wiki.html#maps`);
  const board = (await page.locator('.story-viewport').boundingBox())!;
  const town = (await page.locator('.story-pin[data-region="shelter"]').boundingBox())!;
  // Boxes are measured from the browser's viewport, hence the subtraction. A precision of -2
  // allows a difference below 50 pixels: on a board 390 wide, the town's centre must lie between
  // 145 and 245.
  expect(town.x + town.width / 2 - board.x).toBeCloseTo(board.width / 2, -2);
  expect(town.y + town.height / 2 - board.y).toBeCloseTo(board.height / 2, -2);
});

test('a picture of the dungeon guide opens large and goes with its page', async () => {
  const page = await openWiki('#dungeon');
  await page.getByRole('link', { name: 'เปิดคู่มือพร้อมภาพประกอบ →' }).click();
  const picture = page.locator('.dw-picture').first();
  await picture.click();
  await page.keyboard.press('Escape');
  expect(await picture.evaluate((button) => button === document.activeElement)).toBe(true);
  // Opened again so that going back happens while the dialog is still showing; it must not outlive
  // the page it belongs to.
  await picture.click();
  await page.locator('.dw-lightbox').waitFor();
  await page.goBack();
  await heading(page, 'ดันเจี้ยน');
  expect(await page.locator('dialog').count()).toBe(0);
});

test('whatever stands in the address, the reader gets a page', async () => {
  // A lone percent sign is no valid escape, and decodeURIComponent throws on it.
  const page = await openWiki('#item/%');
  await heading(page, 'ไม่พบหน้าที่ต้องการ');
  expect(await page.title()).toBe('ไม่พบหน้าที่ต้องการ · Vesperun Wiki');
  // Among the real pages stand two that must not be found: `constructor`, a name that plain
  // objects inherit, and an address containing markup.
  const pages = {
    monsters: 'มอนสเตอร์และบอส',
    'monster/walker': 'ผู้ติดเชื้อ',
    recipes: 'สูตรคราฟทั้งหมด',
    constructor: 'ไม่พบหน้าที่ต้องการ',
    'item/<b>x</b>': 'ไม่พบหน้าที่ต้องการ',
    vehicles: 'ยานพาหนะ',
    expansion: 'พื้นที่และวัสดุ Lv.11–20',
    sets: 'เซ็ตอุปกรณ์และการตีบวก',
    market: 'ตลาดผู้เล่น · ฝากขายกับพ่อค้าเร่',
    enhancement: 'ตีบวก: ค่าสถานะ ของพัง และโอกาสสำเร็จ',
    mastery: 'ระบบความชำนาญและจัดอันดับ',
    medical: 'ความชำนาญการรักษาและพลังฮีล',
    groups: 'ระบบกลุ่มและ Passive',
    fishing: 'คู่มือตกปลา · ท่าน้ำลุงชื่น',
    guide: 'คู่มือเริ่มต้น',
    pets: 'สัตว์เลี้ยง',
  };
  for (const [address, title] of Object.entries(pages)) {
    await page.evaluate((to) => (location.hash = to), address);
    await heading(page, title);
  }
  // The address is still that of the last entry, so the same page must appear again under its
  // English name.
  await page.locator('[data-language="en"]').click();
  await heading(page, 'Pets');
});
