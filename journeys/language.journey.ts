/*
 * Plays through the interface in a browser and checks that English and Thai each show up where
 * they should. One helper collects the visible Thai text of the page and another changes the
 * language through the audio dialog; the first test uses both in turn while a player is in the
 * game. The second test needs no player in the city and reads the messages that form fields give
 * to the browser's own validation.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** Thai that is left on the page, apart from players' names and the language picker. */
const thaiOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const own = '.player-name, [data-player-name], [translate=no], [data-i18n-skip], #chat-log, script, style';
    const texts: string[] = [];
    for (const element of document.body.querySelectorAll<HTMLElement>('*')) {
      // closest also tries the element itself, so an exempt part is skipped with all that it
      // contains. Hidden elements are passed over too, so a panel has to be open before its texts
      // can be found.
      if (element.closest(own) || !element.checkVisibility()) continue;
      // Only the element's own text nodes: textContent would report the same words again for each
      // ancestor.
      const said = [...element.childNodes]
        .filter((node) => node.nodeType === Node.TEXT_NODE)
        .map((node) => node.nodeValue);
      const attributes = ['title', 'placeholder', 'aria-label', 'alt'].map((name) => element.getAttribute(name));
      for (const text of [...said, ...attributes]) if (text && /[ก-ฮ]/.test(text)) texts.push(text.trim());
    }
    return texts;
  });

const speak = async (page: Page, language: 'th' | 'en'): Promise<void> => {
  await page.locator('.audio-launcher').click();
  await page.locator(`[data-language="${language}"]`).click();
  // The choice has to show as pressed before it is confirmed, and the dialog has to be gone before
  // the next step, as it could cover what is clicked then.
  await page.locator(`[data-language="${language}"][aria-pressed="true"]`).waitFor();
  await page.locator('.audio-dialog [data-settings-confirm]').click();
  await page.locator('.audio-dialog').waitFor({ state: 'hidden' });
};

test('English and Thai switch while playing, also for what appears later', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'Mook');
  const attack = page.locator('#attack-button b');
  expect(await attack.textContent()).toBe('โจมตี');
  await speak(page, 'en');
  await expect.poll(() => attack.textContent()).toBe('Attack');
  expect(page.url()).toContain('lang=en');

  const panels = page.locator('.nav-tabs [data-panel]:not([hidden]), #help-button');
  for (const button of await panels.all()) {
    // A dispatched click skips Playwright's check that the button can be reached, so an open panel
    // that covers the tabs doesn't stop the loop.
    await button.dispatchEvent('click');
    await page.waitForTimeout(300);
    expect(await thaiOn(page), (await button.getAttribute('data-panel'))!).toEqual([]);
  }
  await page.keyboard.press('Escape');
  // The Thai text goes straight into the player's state, after the switch to English, and has to
  // arrive as an English toast.
  player.self.messages = [{ id: 'note', at: Date.now(), text: 'HP เต็มแล้ว', kind: 'info' }];
  await page.locator('.toast', { hasText: 'Your HP is full' }).waitFor();

  await speak(page, 'th');
  await expect.poll(() => attack.textContent()).toBe('โจมตี');
  await page.reload();
  await page.locator('#connection-dot.online').waitFor();
  expect(await attack.textContent()).toBe('โจมตี');
});

test('the browser says in English why it refuses a name or a password', async () => {
  const { url } = await openCity();
  const page = await (await visitor({ locale: 'en-GB' })).newPage();
  await page.goto(`${url}/play?lang=en#register`);
  // The message is empty while a field is valid, so the expected sentences prove the refusal as
  // well as its language.
  const complaint = (name: string): Promise<string> =>
    page.locator(`input[name="${name}"]`).evaluate((input: HTMLInputElement) => input.validationMessage);
  await page.locator('input[name="username"]').fill('no spaces!');
  await page.locator('input[name="password"]').fill('secret-1');
  await page.locator('input[name="confirmation"]').fill('secret-2');
  expect(await complaint('username')).toMatch(/^Use 3–24 characters/);
  expect(await complaint('confirmation')).toBe("The two passwords don't match");

  // The browser doesn't submit a form with an invalid field, so both are corrected before the next
  // step.
  await page.locator('input[name="username"]').fill('mook.en');
  await page.locator('input[name="confirmation"]').fill('secret-1');
  await page.locator('.auth-submit').click();
  await page.locator('[data-entry-create]').click();
  await page.locator('input[name="name"]').fill('* * *');
  expect(await complaint('name')).toMatch(/^Names have 1–12 characters/);
});
