import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** How a player presses a control and uses what is next to them: by keyboard, mouse or touch. */
interface Hands {
  use(control: string): Promise<void>;
  touchNearest(): Promise<void>;
}

/** By keyboard alone, where the next control must already have the focus; Space and Enter take turns. */
function keyboard(page: Page): Hands {
  let [key, other] = ['Space', 'Enter'];
  return {
    async use(control) {
      await page.locator(`${control}:focus`).waitFor();
      await page.keyboard.press(key);
      [key, other] = [other, key];
    },
    touchNearest: () => page.keyboard.press('f'),
  };
}

const fingers = (page: Page): Hands => ({
  use: (control) => page.locator(control).tap(),
  touchNearest: () => page.locator('#nearby-button').tap(),
});

const PHONE = { locale: 'en-GB', viewport: { width: 390, height: 800 }, hasTouch: true, isMobile: true };

test.each([
  { on: 'a laptop, by keyboard, in Thai', hands: keyboard, device: {}, title: 'สิบหมัดก่อนผ่านประตู' },
  { on: 'a phone, by touch, in English', hands: fingers, device: PHONE, title: 'Ten Punches Before the Gate' },
])(
  'a newcomer learns to punch, meets the doctor and takes the first letter on $on',
  async ({ hands, device, title }) => {
    const origin = await openCity();
    const { page, player } = await play(await visitor(device), origin, 'Nara');
    emptyStreets(origin);
    const { use, touchNearest } = hands(page);
    const { self } = player;
    const failures: string[] = [];
    page.on('pageerror', (error) => failures.push(String(error.stack)));

    /** Moves the player within the town, next to somebody else. */
    const goTo = async (x: number, y: number): Promise<void> => {
      const nearest = page.locator('#interaction-hint');
      const before = await nearest.textContent();
      Object.assign(self, { x, y, path: [], lastWarp: Date.now() });
      await expect.poll(() => nearest.textContent()).not.toBe(before);
    };
    /** Clicks through a conversation until the given control appears. */
    const hearOut = async (after: string): Promise<void> => {
      while (!(await page.locator(after).count())) await use('.vn-next');
    };

    // The uncle's talk can't be closed before the player accepts, and says so.
    await goTo(5.5, 20.5);
    await page.locator('#loading').waitFor({ state: 'hidden' });
    self.introEscort = true;
    await page.locator('.courage-vn').waitFor();
    expect(self.introQuestLock).toBe(true);
    await page.keyboard.press('Escape');
    await page.locator('.toast', { hasText: /รับเควสจากลุงมั่นก่อน|Uncle Man's quest first/ }).waitFor();
    await hearOut('.courage-quest');
    await page.getByRole('heading', { name: title }).waitFor();
    await use('[data-courage]');
    await expect.poll(() => self.introQuestLock).toBe(false);
    await page.locator('.drawer-close').click();
    await page.locator('.quest-card').getByText('0/10').waitFor();

    await goTo(3.5, 22.5);
    await expect
      .poll(async () => {
        await touchNearest();
        return self.quest?.courage?.hits;
      })
      .toBe(10);

    await goTo(5.5, 20.5);
    await touchNearest();
    await hearOut('.courage-quest');
    await use('[data-courage]');
    await expect.poll(() => self.inventory.map(({ type }) => type)).toContain('khomFaek');
    await page.locator('.drawer-close').click();

    await goTo(7.5, 12.6);
    await touchNearest();
    await page.locator('[data-topic="chapter"]').click();
    await hearOut('[data-episode]');
    await use('[data-episode]');
    await expect.poll(() => self.quest?.dojoStory?.['dojo-story-01']?.accepted).toBe(true);
    expect(self.quest?.courage?.medicMetAt).toBeGreaterThan(0);
    await hearOut('[data-episode]');
    if (device === PHONE) expect(await page.locator('#drawer').innerText()).not.toMatch(/[ก-๛]/);
    expect(failures).toEqual([]);
  },
);

test('a pinned quest stays in sight, also after the page was loaded again', async () => {
  const { page, player } = await play(await visitor(), await openCity(), 'Nara');
  const card = page.locator('.quest-card');
  await page.locator('#loading').waitFor({ state: 'hidden' });
  await page.locator('[data-panel="journal"]:visible').click();
  await page.locator('[data-quest-view="legacy"]').click();
  await page.getByText('แสงสุดท้ายของประเวศ').click();
  await page.locator('[data-quest-track]').click();
  await page.getByRole('button', { name: 'ถอนหมุด', pressed: true }).waitFor();
  await page.locator('.drawer-close').click();
  await card.getByText('กำจัดผู้ติดเชื้อ · 0/3').waitFor();

  await page.reload();
  await card.getByText('แสงสุดท้ายของประเวศ').click();
  await page.getByRole('heading', { name: 'เรื่องราวของผู้รอดชีวิต' }).waitFor();
  await page.locator('.drawer-close').click();

  // Once it is done the card goes on to what is offered, and not to a journey that has begun by itself.
  player.self.quest = {
    courage: { completed: true, medicMetAt: 1 },
    completed: true,
    expansionJourney: { latkrabang: { visitedAt: 1, kills: 0, bosses: 0 } },
  };
  await card.getByText('เส้นทางของทีมแพทย์').waitFor();
});
