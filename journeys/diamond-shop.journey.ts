/*
 * Plays two purchases from the first press to the credited diamonds, against a city that runs
 * inside the test's own process. The page is driven as a visitor would drive it, while
 * `player.self` is the city's own record, so a test can set a balance there and check it without
 * asking the page. The first test buys through the shop's frame inside the game; the second signs
 * in on the separate top-up page, sends a slip and then spends the diamonds. Each step waits for
 * the text or element that the step before it brings.
 */
import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('diamonds bought within the game are in the wallet, and a lost reply buys nothing twice', async () => {
  const { page, player } = await play(await visitor(), await openCity(), 'Ploy');
  await page.locator('.wallet-topup').click();
  const shop = page.frameLocator('#topup-overlay iframe');
  await shop.locator('[data-quantity="300"]').click();

  // The first order reaches the server, but its answer is lost.
  await page.route('**/api/payments/orders', async (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    // The order is really carried out here, and the abort then looks to the page like a failed
    // connection. Removing the route afterwards lets the second press through untouched.
    await route.fetch();
    await route.abort();
    await page.unroute('**/api/payments/orders');
  });
  const checkout = shop.locator('#checkout-button');
  await checkout.click();
  await shop.locator('#notice').waitFor();
  await checkout.click();
  await shop.getByRole('button', { name: 'ตรวจสถานะ' }).click();
  await shop.getByText('พร้อมลุยต่อแล้ว!').waitFor();
  expect(await shop.locator('#order-history [data-order]').count()).toBe(1);

  await page.mouse.click(2, 2);
  await expect.poll(() => page.locator('[data-wallet="diamonds"]').textContent()).toBe('300');
  // A second order for the same press would have left 600 here.
  expect(player.self.diamonds).toBe(300);
});

test('a transfer: what is typed outlives a poll, the slip is sent, Premium is paid in diamonds', async () => {
  const city = await openCity({ payments: 'manual' });
  const guest = await visitor();
  const { player, username, password } = await play(guest, city, 'Fah');
  player.self.diamonds = 219;
  const page = await guest.newPage();
  await guest.clearCookies();
  await page.goto(`${city.url}/topup`);
  await page.locator('#checkout-button').click();
  await page.locator('[name="username"]').fill(username);
  await page.locator('[name="password"]').fill(password);
  await page.locator('#login-form button').click();
  await page.locator('#linked').waitFor();

  const custom = page.locator('#custom-topup-quantity');
  await custom.fill('5');
  expect(await page.locator('#checkout-button').isDisabled()).toBe(true);
  await custom.fill('25');
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await custom.press('End');
  // The caret is at the end, so the 0 turns 25 into 250. Had the focus event emptied or redrawn
  // the field, the order below would not show 250.
  await custom.pressSequentially('0');
  await page.locator('#checkout-button').click();
  await page.locator('.order-amount').getByText('250').waitFor();
  await page.locator('#slip-file').setInputFiles({
    name: 'slip.png',
    mimeType: 'image/png',
    buffer: Buffer.from('89504e470d0a1a0a', 'hex'),
  });
  await page.locator('#slip-form button').click();
  await page.getByRole('button', { name: 'ตรวจสลิปอีกครั้ง' }).click();
  await page.getByText('พร้อมลุยต่อแล้ว!').waitFor();
  await page.locator('#order-dialog [data-close]').click();

  await page.locator('#open-premium-popup').click();
  // Several quick presses buy one month; a later press buys another.
  const buy = (await page.locator('#premium-buy').boundingBox())!;
  for (let i = 0; i < 8; i += 1) {
    await page.mouse.click(buy.x + 20, buy.y + 20);
    await page.waitForTimeout(150);
  }
  await page.waitForTimeout(700);
  // 219 and the 250 bought make 469. One month takes 219 and leaves 250; two would have left 31,
  // which is right only after the later press.
  expect(player.self.diamonds).toBe(250);
  await page.locator('#premium-buy').click();
  await page.locator('#premium-success').waitFor();
  await page.locator('#premium-buy').getByText('เพชรไม่พอ').waitFor();
  expect(player.self.diamonds).toBe(31);
});
