import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { die } from '../origin/simulation/fighting/death.ts';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import { ask } from '../origin/simulation/social/friends.ts';
import { newcomer } from '../origin/simulation/town/newcomer.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import type { Point } from '../shared/types/world.ts';
import { openCity, play, useBrowser } from './browser.ts';
import { thumbOn } from './fingers.ts';

/** What phones do by themselves with fingers, and the game mustn't suffer from. */

const visitor = useBrowser();

const UPRIGHT = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };
const SIDEWAYS = { ...UPRIGHT, viewport: { width: 844, height: 390 } };

async function middleOf(page: Page, selector: string): Promise<Point> {
  const { x, y, width, height } = (await page.locator(selector).first().boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

test('whoever holds the attack button, or slips on it, strikes once when the thumb lifts', async () => {
  const { page } = await play(await visitor(UPRIGHT), await openCity(), 'เมย์');
  let strikes = 0;
  page.on('request', (request) => {
    if (request.postDataJSON()?.type === 'attack') strikes++;
  });
  const thumb = await thumbOn(page);
  const { x, y } = await middleOf(page, '#attack-button');
  for (const [i, { ms, slip }] of [
    { ms: 1500, slip: 0 },
    { ms: 50, slip: 20 },
  ].entries()) {
    thumb.press({ x, y });
    await page.waitForTimeout(ms);
    if (slip) await thumb.slide({ x, y: y + slip });
    expect(strikes).toBe(i);
    thumb.lift();
    await expect.poll(() => strikes).toBe(i + 1);
    await page.waitForTimeout(500);
    expect(strikes).toBe(i + 1);
  }
});

test.each([
  ['upright', UPRIGHT],
  ['sideways', SIDEWAYS],
])('two fingers never enlarge the page, nor does one call up a menu, on a phone held %s', async (_, phone) => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(phone), origin, 'เมย์');
  receive(player.self, mintMany(origin.city.game, ['scrap']));
  const devices = await page.context().newCDPSession(page);
  const spread = (at: Point): Promise<unknown> =>
    devices.send('Input.synthesizePinchGesture', { ...at, scaleFactor: 2, gestureSourceType: 'touch' });
  const scale = (): Promise<number> => page.evaluate(() => visualViewport!.scale);

  await spread(await middleOf(page, '#player-card'));
  await page.locator('#bag-shortcut').tap();
  const picture = page.locator('.bag-slot img').first();
  await picture.waitFor();
  await spread(await middleOf(page, '#drawer'));
  expect(await scale()).toBe(1);

  // A finger that rests on a picture takes the thing, and gets no menu.
  await page.evaluate(() => {
    const menus: boolean[] = [];
    Object.assign(window, { menus });
    window.addEventListener('contextmenu', ({ defaultPrevented }) => menus.push(defaultPrevented));
    window.addEventListener('dragstart', () => Object.assign(window, { taken: true }));
  });
  const thumb = await thumbOn(page);
  thumb.press(await middleOf(page, '.bag-slot img'));
  await page.waitForFunction(() => 'taken' in window);
  thumb.lift();
  await expect.poll(() => page.evaluate(() => (window as unknown as { menus: boolean[] }).menus)).toEqual([true]);
});

test('Back closes what is open on top, one thing after another, and then belongs to the browser again', async () => {
  const context = await visitor(SIDEWAYS);
  // Browsers ask for the same by Escape. Here only they hear the key.
  await context.addInitScript(() =>
    window.addEventListener('keydown', (event) => event.isTrusted && event.stopImmediatePropagation(), true),
  );
  const origin = await openCity();
  const { page, player } = await play(context, origin, 'เมย์');
  const entries = await page.evaluate(() => history.length);
  const back = (): Promise<void> => page.keyboard.press('Escape');
  const open = async (): Promise<string[]> => {
    const places = {
      menu: '.touch-landscape-menu-open',
      request: '.friend-popup:not([hidden])',
      panel: '#drawer:not(.hidden)',
      dialog: 'dialog:modal',
      death: '#death-overlay:not(.hidden)',
    };
    const shown: string[] = [];
    for (const [name, selector] of Object.entries(places)) if (await page.locator(selector).count()) shown.push(name);
    return shown;
  };
  await page.locator('#bag-shortcut').tap();
  await page.locator('.audio-launcher').evaluate((button) => (button as HTMLElement).click());
  await expect.poll(open).toEqual(['panel', 'dialog']);
  await back();
  await expect.poll(open).toEqual(['panel']);
  const stranger = newcomer('', 'ไกล', DEFAULT_LOOK, Date.now());
  Object.assign(origin.city.game.everybody, { [stranger.id]: stranger });
  ask(origin.city.game, stranger.id, player.id);
  await expect.poll(open).toEqual(['request', 'panel']);
  await back();
  await expect.poll(open).toEqual(['panel']);
  await back();
  await expect.poll(open).toEqual([]);
  await page.locator('.landscape-menu-toggle').tap();
  await expect.poll(open).toEqual(['menu']);
  await back();
  await expect.poll(open).toEqual([]);
  // The dead can't go anywhere, and then get up.
  die(origin.city.game, player);
  await expect.poll(open).toEqual(['death']);
  await back();
  await page.locator('#death-continue').waitFor();
  await back();
  await expect.poll(open).toEqual([]);
  expect(await page.evaluate(() => history.length)).toBe(entries);
});

test('a finger that scrolls the settings from a slider leaves it as it was', async () => {
  const { page } = await play(await visitor(UPRIGHT), await openCity(), 'เมย์');
  await page.locator('.audio-launcher').tap();
  await page.locator('.audio-dialog summary').last().tap();
  const slider = page.locator('#audio-music');
  const before = await slider.inputValue();
  await slider.evaluate((range) => range.scrollIntoView({ block: 'center' }));
  const { x, y, width, height } = (await slider.boundingBox())!;
  const thumb = await thumbOn(page);
  const at = { x: x + width * 0.9, y: y + height / 2 };
  thumb.press(at);
  await thumb.slide({ x: at.x, y: at.y + 200 });
  thumb.lift();
  await expect.poll(async () => (await slider.boundingBox())!.y).toBeGreaterThan(y + 100);
  expect(await slider.inputValue()).toBe(before);
});
