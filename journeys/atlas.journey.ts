/*
 * Walks through the map in a running city as a player does: zooming, searching, closing, dragging
 * and finally travelling. The steps build on each other, since the zoom and the open map carry
 * over from one to the next. The last step is checked on the server's own player object, not only
 * on the page.
 */
import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('an area is found by name, its card closes before the map, and the way there is walked', async () => {
  const { page, player } = await play(await visitor({ locale: 'en-GB' }), await openCity(), 'Mae');
  await page.keyboard.press('m');
  const map = page.locator('.story-atlas');
  const card = page.locator('.story-detail');

  // From afar the map shows towns' names; zoomed in it also shows where the roads lead.
  const hospital = map.locator('[data-pin="hospital"] .story-label');
  expect(await hospital.isVisible()).toBe(false);
  await map.locator('[data-tool="in"]').click();
  await hospital.waitFor();

  await map.getByRole('button', { name: 'Search and filter the map' }).click();
  await map.getByRole('searchbox').fill('SUAN LUANG');
  await map.locator('.story-results').getByRole('button').click();
  await card.getByRole('heading', { name: 'Suan Luang' }).waitFor();
  await card.getByRole('button', { name: 'On Nut' }).click();
  await card.getByRole('heading', { name: 'On Nut' }).waitFor();
  // One Escape closes only the card; the drawer that holds the map must still be open.
  await page.keyboard.press('Escape');
  await card.waitFor({ state: 'hidden' });
  expect(await page.locator('#drawer').isVisible()).toBe(true);

  // Dragging on a pin moves the map and selects nothing; a press selects the place.
  const pin = map.locator('[data-pin="suanluang"]');
  await map.getByRole('button', { name: 'Where I am' }).click();
  const { x, y } = (await pin.boundingBox())!;
  await page.mouse.move(x + 15, y + 15);
  await page.mouse.down();
  // The press begins 15 pixels inside the pin and ends at 75, so the map, and the pin with it,
  // must move by 60. Several steps make it a drag with moves in between.
  await page.mouse.move(x + 75, y + 45, { steps: 4 });
  await page.mouse.up();
  expect((await pin.boundingBox())!.x).toBeCloseTo(x + 60, 0);
  expect(await card.isVisible()).toBe(false);
  await pin.click();
  await card.getByRole('button', { name: 'Walk this way' }).click();
  await expect.poll(() => player.self.mapId).toBe('suanluang');
  expect(await page.locator('dialog[open]').count()).toBe(0);
});
