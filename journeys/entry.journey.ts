import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a sign-in elsewhere ends this one; signing in again goes on with the same character', async () => {
  const origin = await openCity();
  const { page, player, username, password } = await play(await visitor(), origin, 'ก้อง');
  const elsewhere = await visitor();
  const signIn = { data: { username, password } };
  expect((await elsewhere.request.post(`${origin.url}/api/auth/login`, signIn)).ok()).toBe(true);

  await page.getByText('บัญชีนี้เข้าสู่ระบบจากที่อื่นแล้ว').waitFor();
  await page.locator('input[name="username"]').fill(username);
  await page.locator('input[name="password"]').fill('not-this-one');
  await page.locator('.auth-submit').click();
  await page.getByText('ชื่อบัญชีหรือรหัสผ่านไม่ถูกต้อง').waitFor();
  await page.locator('input[name="password"]').fill(password);
  await page.locator('.auth-submit').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.locator('#connection-dot.online').waitFor();
  expect(await page.locator('#player-name').textContent()).toBe('ก้อง');
  expect(origin.city.game.players.get(player.id)).toBe(player);
  expect((await elsewhere.request.get(`${origin.url}/api/me`)).status()).toBe(401);
});

test('from the game to the list of characters and back, and out of the account', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ฟ้า');
  await page.locator('.audio-launcher').click();
  await page.locator('[data-return-characters]').click();
  await page.locator('[data-character]').waitFor();
  expect(origin.city.game.players.has(player.id)).toBe(false);
  expect(await page.locator('.bottom-hud').evaluate((hud: HTMLElement) => hud.inert)).toBe(true);

  await page.locator('[data-character]').click();
  await page.locator('.entry-channels [data-channel="2"]').click();
  await page.locator('.entry-start').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.locator('#connection-dot.online').waitFor();
  expect(player.self.channel).toBe(2);

  await page.locator('.audio-launcher').click();
  await page.locator('[data-return-characters]').click();
  await page.locator('[data-entry-logout]').click();
  await page.locator('input[name="password"]').waitFor();
});
