import { expect, test } from 'vitest';
import { garageOf } from '../origin/simulation/garage/record.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';
import { fingersOn } from './fingers.ts';

const visitor = useBrowser();

test('keys, presses and the wheel mean what they say', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'เมย์');
  emptyStreets(origin);
  const sent: string[] = [];
  page.on('request', (request) => {
    const { type, x, y } = (request.postDataJSON() ?? {}) as { type?: string; x?: number; y?: number };
    if (type === 'keys') sent.push(`${x} ${y}`);
    else if (type) sent.push(type);
  });
  const saidSince = (): string[] => sent.splice(0);

  // Up and right on the screen is north on the map. A held direction is sent again every second, and its end once.
  const turned = Date.now();
  await Promise.all([page.keyboard.down('w'), page.keyboard.down('d')]);
  // On a busy machine it may be sent late, but never too early.
  await expect.poll(() => sent.length).toBeGreaterThan(2);
  expect(Date.now() - turned).toBeGreaterThanOrEqual(1000);
  expect(saidSince().slice(0, 3)).toEqual(['-0.5 -0.5', '0 -1', '0 -1']);
  await page.mouse.click(500, 560);
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  await expect.poll(() => player.self.walking).toBe(false);
  expect(new Set(saidSince().filter((said) => said !== '0 -1'))).toEqual(new Set(['0 0']));
  await page.keyboard.up('w');
  await page.keyboard.up('d');

  // A small movement of the finger is still a press; a longer one draws and does nothing. Stopping may be sent again.
  const meant = (): string[] => sent.filter((said) => said !== '0 0');
  for (const [slip, said] of [
    [13, []],
    [12, ['move']],
  ] as const) {
    await page.waitForTimeout(800);
    saidSince();
    await page.mouse.move(500, 560);
    await page.mouse.down();
    await page.mouse.move(500 + slip, 560);
    await page.mouse.up();
    await page.waitForTimeout(200);
    await expect.poll(meant, { message: `${slip} pixels` }).toEqual(said);
  }

  // The bag closes when the player walks.
  await page.locator('#bag-shortcut').click();
  await page.locator('#drawer').waitFor();
  await page.keyboard.press('a', { delay: 200 });
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  expect(saidSince()).toContain('-0.5 0.5');

  await page.mouse.move(500, 400);
  const zoom = (): Promise<string | null> => page.evaluate(() => localStorage.getItem('vesperun:ui:world-zoom'));
  for (const [turn, limit] of [
    [-400, '3.3'],
    [400, '0.65'],
  ] as const) {
    for (let i = 0; i < 20; i += 1) await page.mouse.wheel(0, turn);
    await expect.poll(zoom).toBe(limit);
  }
});

test('one thumb steers while the other strikes, whichever comes and goes first', async () => {
  const origin = await openCity();
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };
  const { page, player } = await play(await visitor(phone), origin, 'เมย์');
  emptyStreets(origin);
  let strikes = 0;
  page.on('request', (request) => {
    if (request.postDataJSON()?.type === 'attack') strikes++;
  });
  const fingers = await fingersOn(page);
  const put = async (selector: string): Promise<void> => {
    const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
    await fingers.put('right', { x: x + width / 2, y: y + height / 2 });
  };
  const tap = async (selector: string): Promise<void> => {
    await put(selector);
    await fingers.lift('right');
  };
  const steer = async (): Promise<void> => {
    await fingers.put('left', { x: 70, y: 700 });
    await fingers.put('left', { x: 110, y: 700 });
    await expect.poll(() => player.self.walking).toBe(true);
  };

  await steer();
  for (let i = 1; i <= 3; i++) {
    await tap('#attack-button');
    await expect.poll(() => strikes).toBe(i);
  }
  // What has no button isn't pressed, nor does it zoom.
  await tap('#player-card .vital-hp');
  await put('#attack-button');
  expect(player.self.walking).toBe(true);
  await fingers.lift('left');
  await expect.poll(() => player.self.walking).toBe(false);
  await steer();
  await fingers.lift('right');
  await expect.poll(() => strikes).toBe(4);

  await tap('#bag-shortcut');
  await expect.poll(() => player.self.walking).toBe(false);
  await tap('.drawer-close');
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  await fingers.lift('left');
  await steer();

  // Two fingers on the ground zoom, and end the walk.
  await fingers.put('right', { x: 200, y: 400 });
  await fingers.put('right', { x: 300, y: 300 });
  await expect.poll(() => player.self.walking).toBe(false);
  await fingers.lift('left');
  await fingers.lift('right');
  await expect.poll(() => page.evaluate(() => localStorage.getItem('vesperun:ui:world-zoom'))).toBeTruthy();
  expect(strikes).toBe(4);
});

test('a keeper across the room is served by a press on their name, and by the button for what is near', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ฟ้า');
  const room = { mapId: 'petShop-inside', x: 6, y: 7 };
  const served = (): Promise<void> =>
    expect.poll(() => player.self.interaction?.id, { timeout: 20_000 }).toBe('petShop');
  warp(origin.city.game, player, room);
  await page.locator('#map-number', { hasText: '11' }).waitFor();
  await expect.poll(() => player.self.opening).toBe(false);
  await page.waitForTimeout(500);
  // He stands 3.3 tiles to the north, and his name hangs above his head.
  await page.mouse.click(765, 263);
  await served();
  await page.locator('#drawer').waitFor();
  await page.keyboard.press('Escape');
  await expect.poll(() => player.self.interaction).toBe(null);
  Object.assign(player.self, room);
  await page.waitForTimeout(500);
  await page.locator('#nearby-button').click();
  await served();
});

test('the rest that B offers is taken with Enter, and whoever looks at their ride keeps their place while it runs down', async () => {
  const { page, player } = await play(await visitor(), await openCity(), 'บัว');
  await page.keyboard.press('b');
  await page.locator('.emote-menu button:focus').waitFor();
  await page.keyboard.press('Enter');
  await expect.poll(() => player.self.resting?.phase).toBe('sitting');

  const garage = Object.assign(garageOf(player), { miniOwned: true, miniTiles: 800 });
  await page.locator('[data-panel="vehicles"]').first().click();
  const details = await page.locator('[data-details]').elementHandle();
  garage.miniTiles = 640;
  await page.locator('.vehicle-status', { hasText: '640' }).waitFor();
  expect(await details!.evaluate(({ isConnected }) => isConnected)).toBe(true);
});
