/*
 * Follows players through the doors of the game: signing in, being signed out, too many pages,
 * failed starts and the way back to the list of characters. Each visitor has cookies of their own,
 * so two visitors act as two devices, while two pages of one visitor share a session. Failures are
 * made by routes that abort, hold or answer requests, and are removed before the step that must
 * succeed. Where it matters that a character goes on, the tests compare with the city's own
 * player.
 */
import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a sign-in elsewhere ends this one; signing in again goes on with the same character', async () => {
  const origin = await openCity();
  const { page, player, username, password } = await play(await visitor(), origin, 'ก้อง');
  player.self.interaction = { id: 'warehouse', kind: 'service', revision: 1 };
  const counter = page.locator('[name="gold-amount"]');
  await counter.waitFor();
  const elsewhere = await visitor();
  const signIn = { data: { username, password } };
  // This request shares its cookies with the `elsewhere` visitor, which is why the last line can
  // ask whether that sign-in still counts.
  expect((await elsewhere.request.post(`${origin.url}/api/auth/login`, signIn)).ok()).toBe(true);

  await page.getByText('บัญชีนี้เข้าสู่ระบบจากที่อื่นแล้ว').waitFor();
  await page.locator('input[name="username"]').click();
  await page.locator('input[name="username"]').fill(username);
  await page.locator('input[name="password"]').fill('not-this-one');
  await page.locator('.auth-submit').click();
  await page.getByText('ชื่อบัญชีหรือรหัสผ่านไม่ถูกต้อง').waitFor();
  // The name isn't filled in again, so the form must have kept it after the refusal.
  await page.locator('input[name="password"]').fill(password);
  await page.locator('.auth-submit').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.locator('#connection-dot.online').waitFor();
  expect(await page.locator('#player-name').textContent()).toBe('ก้อง');
  expect(await counter.isVisible()).toBe(true);
  // The very same object, not an equal one: the character stayed in the city throughout and wasn't
  // loaded anew.
  expect(origin.city.game.players.get(player.id)).toBe(player);
  // A new sign-in works in both directions. The one made elsewhere has ended in its turn.
  expect((await elsewhere.request.get(`${origin.url}/api/me`)).status()).toBe(401);
});

test('whoever is signed out in a fight is asked at once, and a page never goes on as somebody else', async () => {
  const origin = await openCity();
  const browser = await visitor({ locale: 'en-US' });
  const { page, username, password } = await play(browser, origin, 'Fah');
  // The open stream goes on; only the answer to a request tells that the session has ended.
  await browser.clearCookies();
  // Makes the page send a request now, without its cookie.
  await page.keyboard.press('Space');
  await page.getByText('You have been signed out').waitFor();
  await page.locator('input[name="username"]').fill(username);
  await page.locator('input[name="password"]').fill(password);
  await page.locator('.auth-submit').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  expect(await page.locator('#player-name').textContent()).toBe('Fah');

  // The browser is handed the cookie of this sign-in a moment after the answer; until then the page's requests wait.
  let isSignedIn = (): void => {};
  const signedIn = new Promise<void>((resolve) => (isSignedIn = resolve));
  // Holds back the first page only; Ton's page has no such route. A request may have been given up
  // by the time it is released, and the error from that is ignored.
  await page.route('**/api/state?*', (route) => signedIn.then(() => route.continue()).catch(() => {}));
  // Signs in with the same browser, so Ton's cookie takes the place of Fah's for both pages.
  const { page: other } = await play(browser, origin, 'Ton');
  isSignedIn();
  await page.getByText('This browser has signed in to another account').waitFor();
  await page.locator('.entry-character', { hasText: 'Ton' }).waitFor();
  await other.locator('#connection-dot.online').waitFor();
  expect(await other.locator('#player-name').textContent()).toBe('Ton');
});

test('one page too many says so, and goes on once the line of another has gone silent', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ก้อง');
  const cookie = (await page.context().cookies()).map(({ name, value }) => `${name}=${value}`).join();
  // With the page that already plays these make ten, so the next one is the eleventh.
  const others = Array.from({ length: 9 }, (_, i) => `other${i}`);
  // `fetch` resolves as soon as the headers are there. The bodies are never read, and the streams
  // stay open. They run outside the browser and need its cookie passed on by hand.
  await Promise.all(
    others.map((client) => fetch(`${origin.url}/api/events?client=${client}`, { headers: { cookie } })),
  );
  // Nobody answers for these nine streams, so the test renews them itself. Once this stops, they
  // fall silent although their connections are still open.
  const alive = setInterval(() => {
    for (const client of others) origin.city.renew(`${player.id}/${client}`, player, 1000);
  }, 1000);
  const last = await page.context().newPage();
  await last.goto(`${origin.url}/play`);
  await last.getByText('เปิดเกมไว้ 10 หน้าแล้ว').waitFor();
  clearInterval(alive);
  await last.waitForTimeout(3500);
  await last.locator('.entry-character').click();
  await last.locator('.entry-start').click();
  await last.locator('#welcome').waitFor({ state: 'hidden' });
  await last.locator('#connection-dot.online').waitFor();
});

test('a start that fails says why, and begins anew when the player asks', async () => {
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  // Without a service worker the page loads everything from the network itself.
  await page.addInitScript(() => delete (Navigator.prototype as { serviceWorker?: unknown }).serviceWorker);
  await page.route('**/assets/**/*.json*', (route) => route.abort());
  await page.goto(`${url}/play`);
  const retry = page.locator('[data-boot-retry]:visible');
  // The first retry runs into the same failure and must lead back to the same message with a
  // single button. The second comes after the route is removed and succeeds.
  for (let time = 1; time <= 2; time += 1) {
    await retry.waitFor();
    // `[^]*` also spans line breaks, and the final dot demands at least one character after the
    // "·", so the message can't end without a detail.
    expect(await page.locator('#loading').innerText()).toMatch(/เตรียมเกมไม่สำเร็จ[^]*ตรวจสอบอินเทอร์เน็ตแล้วกดลองอีกครั้ง · ./);
    expect(await page.locator('#loading button').count()).toBe(1);
    if (time === 2) await page.unroute('**/assets/**/*.json*');
    await retry.click();
  }
  await page.locator('input[name="password"]').waitFor();
  expect(await page.locator('#loading').isVisible()).toBe(false);
});

test('what the server says is shown as it says it, and another try goes on', async () => {
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  const error = '<b onclick="alert(1)">พักก่อน</b>';
  await page.route('**/api/auth/me', (route) => route.fulfill({ status: 503, json: { error } }));
  await page.goto(`${url}/play`);
  // The tags themselves must be readable. If the message were inserted as HTML, only the words
  // between them would be text and this would find nothing.
  await page.getByText(error, { exact: true }).waitFor();
  await page.unroute('**/api/auth/me');
  await page.getByRole('button', { name: 'ลองอีกครั้ง' }).click();
  await page.locator('input[name="password"]').waitFor();
});

test('from the game to the list of characters and back, and out of the account', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ฟ้า');
  // Not awaited yet: it watches frame by frame while the test goes on, and reports whether the
  // cover was open when the welcome screen appeared. Looking afterwards would be too late, as the
  // cover is taken away.
  const coverSeen = page.evaluate(async () => {
    const welcome = document.querySelector('#welcome')!;
    while (welcome.classList.contains('hidden')) await new Promise(requestAnimationFrame);
    return !!document.querySelector('.return-fade[open]');
  });
  // A setting that failed to save is saved when the page closes, without delaying that.
  const settings = '**/api/render-settings';
  await page.route(settings, (route) => route.fulfill({ status: 503, json: {} }));
  await page.locator('.audio-launcher').click();
  await page.locator('[data-render-fps]').selectOption('30');
  await page.locator('[data-render-save]', { hasText: 'บันทึกไม่สำเร็จ' }).waitFor();
  await page.unroute(settings);
  await page.locator('[data-return-characters]').click();
  await page.locator('[data-character]').waitFor();
  expect(await coverSeen).toBe(true);
  await page.locator('.return-fade').waitFor({ state: 'detached' });
  await expect.poll(() => player.self.opening).toBe(true);
  // An inert element takes neither clicks nor focus, so the game's buttons can't be used from
  // behind the list.
  expect(await page.locator('.bottom-hud').evaluate((hud: HTMLElement) => hud.inert)).toBe(true);

  await page.locator('[data-character]').click();
  await page.locator('.entry-channels [data-channel="2"]').click();
  await page.locator('.entry-start').click();
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.locator('#connection-dot.online').waitFor();
  expect(player.self.channel).toBe(2);

  await page.locator('.audio-launcher').click();
  // The first attempt was answered with 503, so 30 can only be here if the setting was sent again
  // on leaving.
  expect(await page.locator('[data-render-fps]').inputValue()).toBe('30');
  expect(await page.locator('[data-settings-confirm-status]').textContent()).toContain('ยืนยันเพื่อปิดหน้าต่าง');
  await page.locator('[data-return-characters]').click();
  await page.locator('[data-entry-logout]').click();
  await page.locator('input[name="password"]').waitFor();
});
