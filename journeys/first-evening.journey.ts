import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a newcomer signs up, makes a character, enters the city and walks', async () => {
  const { url, city } = await openCity();
  const page = await (await visitor()).newPage();
  const failures: string[] = [];
  page.on('pageerror', (error) => failures.push(String(error.stack)));

  await page.goto(`${url}/play#register`);
  await page.locator('input[name="username"]').fill('nara.survivor');
  await page.locator('input[name="password"]').fill('secret-1');
  await page.locator('input[type="password"]').nth(1).fill('secret-1');
  await page.getByRole('button', { name: 'สร้างบัญชีผู้รอดชีวิต' }).click();
  await page.getByRole('button', { name: 'สร้างตัวละครใหม่' }).click();
  await page.locator('input[name="name"]').fill('นารา');
  await page.getByRole('button', { name: 'สร้างตัวละคร →' }).click();
  await page.locator('[data-character]').click();
  await page.locator('.entry-start').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.getByText('นารา').first().waitFor();

  const { self } = [...city.game.players.values()].find((player) => player.self.name === 'นารา')!;
  // The introduction holds a newcomer by the hand; here they find their own way.
  Object.assign(self, { introPending: false, introEscort: false, introQuestLock: false });
  const from = self.x;
  await expect
    .poll(async () => {
      await page.keyboard.down('d');
      await page.waitForTimeout(600);
      return self.x - from;
    })
    .toBeGreaterThan(1);
  await page.keyboard.up('d');
  await expect.poll(() => self.walking).toBe(false);
  expect(failures).toEqual([]);
});

test('a page hears of the city ten times a second, also while another plays', async () => {
  const origin = await openCity();
  const { page } = await play(await visitor(), origin, 'ก้อง');
  await play(await visitor(), origin, 'ฟ้า');
  // The best of a few seconds: a busy machine may stumble in one of them.
  const heard = await page.evaluate(async () => {
    const stream = new EventSource('/api/events?delta=1&client=counting');
    await new Promise((resolve) => (stream.onmessage = resolve));
    const seconds: number[] = [];
    for (let i = 0; i < 4; i += 1) {
      seconds[i] = 0;
      stream.onmessage = () => (seconds[i]! += 1);
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
    stream.close();
    return Math.max(...seconds);
  });
  expect([9, 10, 11]).toContain(heard);
});
