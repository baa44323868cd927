import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Point } from '../shared/types/world.ts';
import { openCity, play, PULLED, useBrowser } from './browser.ts';
import { thumbOn } from './fingers.ts';

/** What phones do by themselves with fingers, and the game mustn't suffer from. */

const visitor = useBrowser(PULLED);

const UPRIGHT = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };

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
