/*
 * Covers the moments in which a player acts before the page has loaded its later parts. Both tests
 * replace `requestIdleCallback` with an init script: the first never runs the work it is given,
 * the second keeps it in a queue until told to go on. Such scripts take effect when a page loads,
 * so they must be added before the load that is to be slow.
 */
import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('whoever presses before the widgets have come gets the one that was meant, and nothing else', async () => {
  const context = await visitor();
  // The page never has time for them.
  await context.addInitScript(() => (window.requestIdleCallback = () => 0));
  const { page } = await play(context, await openCity(), 'ไว');
  const shows = (selector: string): Promise<void> => page.locator(selector).first().waitFor();
  const open = page.locator('dialog[open]');
  // Waiting until no dialog is open matters, because the next key or press would otherwise go to
  // the one that is closing.
  const leave = async (): Promise<void> => {
    await page.keyboard.press('Escape');
    await open.waitFor({ state: 'hidden' });
  };

  // The second half of a double press doesn't reach what has opened there.
  await page.locator('#pets-button').dblclick();
  await shows('.pet-collection-dialog .pet-card');
  await leave();
  await page.keyboard.press('1');
  await shows('.survivor-hud');
  await page.locator('#emote-button').click();
  await shows('.emote-menu');
  await page.locator('#auto-settings-button').click();
  await shows('.auto-settings-dialog');
  await leave();
  await page.locator('.wallet-topup').click();
  await shows('#topup-overlay iframe');
  await leave();
  await page.locator('#auto-attack-button').click();
  await page.locator('.audio-launcher').click();
  await shows('.audio-dialog [data-language="th"]');
  await leave();
  await page.locator('#bag-shortcut').click();
  await shows('#drawer .bag-grid');
  await page.keyboard.press('i');
  // Both keys follow without a pause, so the drawer must end at the later request, the vehicles.
  await page.keyboard.press('r');
  await shows('#drawer .vehicles-foot');
  expect(await page.locator('.friend-popup, .quest-card *').count()).toBe(0);

  await page.keyboard.press('Escape');
  await page.keyboard.press('Enter');
  // Letters typed before the field has the focus would go to the page instead of the message.
  await page.locator('#chat input:focus').waitFor();
  await page.keyboard.type('มีใครอยู่ไหม');
  await page.keyboard.press('Enter');
  await page.locator('#chat-log', { hasText: 'มีใครอยู่ไหม' }).waitFor();
});

test('a phone whose chat was left open begins with it folded, and opened before the skills have come it stays so', async () => {
  const context = await visitor({ hasTouch: true, viewport: { width: 390, height: 844 } });
  const { page } = await play(context, await openCity(), 'คุยเก่ง');
  const toggle = page.locator('.chat-toggle');
  await toggle.tap();
  await page.addInitScript(() => {
    const waiting: IdleRequestCallback[] = [];
    window.requestIdleCallback = (work) => waiting.push(work);
    // The bar of skills comes only once the page is told to go on.
    setInterval(() => {
      // Leaves a lasting mark if the chat is found open at any tick, so that a brief opening is
      // noticed even when it has folded again by the time of the check.
      if (document.querySelector('.chat-open')) document.body.dataset.covered = '';
      // Hands out one piece of waiting work per tick, in the order in which it was asked for.
      if ('goOn' in document.body.dataset) waiting.shift()?.({ didTimeout: true, timeRemaining: () => 0 });
    }, 5);
  });
  await page.reload();
  await toggle.waitFor();
  await page.locator('#loading').waitFor({ state: 'hidden' });
  expect(await page.evaluate(() => 'covered' in document.body.dataset)).toBe(false);
  await toggle.tap();
  await page.evaluate(() => {
    // Not every phone focuses the button that is tapped.
    (document.activeElement as HTMLElement).blur();
    document.body.dataset.goOn = '';
  });
  await page.locator('.survivor-hud.su-deep').waitFor({ state: 'attached' });
  // Leaves time for a late reaction to the skills, which might fold the chat after they are
  // attached.
  await page.waitForTimeout(500);
  expect(await toggle.getAttribute('aria-expanded')).toBe('true');
});
