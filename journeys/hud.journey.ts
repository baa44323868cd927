import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { ask, settle } from '../origin/simulation/social/friends.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { newcomer } from '../origin/simulation/town/newcomer.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a window that is turned keeps every entry of the menu', async () => {
  const { page } = await play(await visitor({ viewport: { width: 1366, height: 768 } }), await openCity(), 'หมอก');
  await page.setViewportSize({ width: 960, height: 1040 });
  await page.locator('.ui-more > summary').click();
  for (const panel of ['vehicles', 'group', 'friends', 'mail', 'rankings', 'login-rewards'])
    await page.locator(`.ui-more-menu [data-panel="${panel}"]`).waitFor();

  // Tab leads to a panel's button and Enter opens it, with the focus inside; after a letter key Enter is for the chat
  // again.
  for (const key of ['Escape', 'Tab', 'Shift+Tab', 'Enter', 'Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  await page.locator('.drawer-close:focus').waitFor();
  for (const key of ['Escape', 'Tab', 'd', 'Enter']) await page.keyboard.press(key);
  await page.locator('#chat input:focus').waitFor();
});

test('a button that is seen with the city stays where it is', async () => {
  const context = await visitor({ viewport: { width: 390, height: 780 }, hasTouch: true, isMobile: true });
  await context.addInitScript(() => {
    const places = (): Record<string, string> => {
      const buttons = document.querySelectorAll<HTMLElement>('#game-shell :is(button, a, #minimap)');
      const seen = [...buttons].filter((button) => button.checkVisibility({ visibilityProperty: true }));
      return Object.fromEntries(
        seen.map((button) => {
          const { x, y, width, height } = button.getBoundingClientRect();
          return [button.id || button.className, [x, y, width, height].map(Math.round).join()];
        }),
      );
    };
    const look = (): void => {
      const covered = document.querySelector('#loading:not(.hidden), #welcome:not(.hidden), #game-shell[hidden]');
      if (covered || !document.querySelector('#player-name')?.textContent) requestAnimationFrame(look);
      else Object.assign(window, { places, first: places() });
    };
    if (location.origin !== 'null') requestAnimationFrame(look);
  });
  const { page } = await play(context, await openCity(), 'ฝน');
  await page.locator('.chat-toggle').waitFor();
  await page.locator('#survivor-weapon-skill').waitFor();
  const [first, last] = await page.evaluate<Record<string, string>[]>('[first, places()]');
  expect(Object.keys(first!)).toContain('bag-shortcut');
  expect(last).toMatchObject(first!);
});

/** Everything that may lie over the world; below, how far the figure with two tiles around it extends from its feet. */
const WIDGETS = `.left-column > *, .right-column > *, .aim-column > *, .news-column > *, .progress-stack > *,
  .combat-controls button, .friend-popup`;

/** Visible elements that overlap each other, or the figure. */
const overlaps = (page: Page, selector: string, figure: number[] = []): Promise<string[]> =>
  page.locator(selector).evaluateAll((elements, [left, top, width, height]) => {
    const figure = new DOMRect(left, top, width, height);
    const meet = (a: DOMRect, b: DOMRect): boolean =>
      Math.min(a.right, b.right) - Math.max(a.left, b.left) > 1 &&
      Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 1;
    const shown = elements
      .filter((element) => element.checkVisibility({ visibilityProperty: true }))
      .map((element) => ({ element, box: element.getBoundingClientRect(), name: element.id || element.className }));
    return shown.flatMap(({ element, box, name }, i) => [
      ...(meet(box, figure) ? [name] : []),
      ...shown
        .slice(i + 1)
        .filter((other) => !element.contains(other.element) && meet(box, other.box))
        .map((other) => `${name} on ${other.name}`),
    ]);
  }, figure);

test('nothing covers the own figure or anything else, however much there is to tell', async () => {
  const origin = await openCity();
  const device = { viewport: { width: 320, height: 568 }, hasTouch: true, isMobile: true };
  const { page, player } = await play(await visitor(device), origin, 'ดาว');
  const { self } = player;
  const { game } = origin.city;
  const stranger = newcomer('', 'ไกล', DEFAULT_LOOK, Date.now());
  Object.assign(game.everybody, { [stranger.id]: stranger });
  const until = Date.now() + 600_000;
  const maps = ['latkrabang', 'bangkhen', 'rangsit'];
  self.quest = {
    ...self.quest,
    expansionJourney: Object.fromEntries(maps.map((map) => [map, { visitedAt: 1, kills: 0, bosses: 0 }])),
  };
  self.buffs = [1, 2, 3, 4, 5, 6].map((i) => ({ stat: 'hp', amount: 0.1, name: `ฝึก ${i}`, until: until + i }));
  const place = [...game.places.values()].find(({ players }) => players.includes(player))!;
  self.target = place.survivors[0]!.body.id;
  const pins = { pinned: maps.map((map) => `expansion-journey-${map}`) };
  await page.evaluate(
    ([key, value]) => localStorage.setItem(key!, value!),
    [`vesperun:quests:${self.id}`, JSON.stringify(pins)],
  );
  await page.reload();
  await page.locator('#loading').waitFor({ state: 'hidden' });
  await page.locator('.quest-card').waitFor();
  await page.locator('#target-card').waitFor();

  for (const [width, height] of [
    [320, 568],
    [568, 320],
    [1366, 768],
  ] as const) {
    await page.setViewportSize({ width, height });
    const told = `ลาดกระบัง: ตลาดยังเปิดไฟ แต่ไม่มีใครกล้าเดินเข้าไปคนเดียวหลังพระอาทิตย์ตก ${width}`;
    self.messages = [told, 'HP เต็มแล้ว'].map((text, i) => ({
      id: `note-${width}-${i}`,
      at: Date.now(),
      text,
      kind: 'info',
    }));
    self.action = { type: 'heal', sound: 'serum', label: 'กำลังฉีดเซรุ่ม', at: Date.now(), until: Date.now() + 60_000 };
    await page.locator('.toast', { hasText: told }).waitFor();
    await page.locator('.consumable-progress').waitFor();
    // A skill that is refused says so among all that.
    await page.locator('#survivor-skill-0').tap({ force: true });
    await page.locator('.su-bar-feedback:not(:empty)').waitFor();
    expect(await overlaps(page, '.toasts, .progress-card, .su-bar-feedback, .combat-controls button')).toEqual([]);
    const [feet, zoom] = width <= 760 ? [height * 0.53, 0.86] : [height * 0.55, 1.05];
    const figure = [width / 2 - 70 * zoom, feet - 94 * zoom, 140 * zoom, 130 * zoom];
    const covering = (): Promise<string[]> => overlaps(page, WIDGETS, figure);
    await expect.poll(covering, { message: `${width} × ${height}` }).toEqual([]);

    // A friend request arrives meanwhile.
    ask(game, stranger.id, player.id);
    await page.locator('.friend-popup').waitFor();
    await expect.poll(covering, { message: `asked at ${width} × ${height}` }).toEqual([]);
    await page.locator('.friend-popup [data-dismiss]').click();
    settle(game, stranger.id, player.id);
  }
});

test("a laptop shows a hint beside the controls, and the inn's card with all its lines", async () => {
  const viewport = { width: 1280, height: 720 };
  const { page, player } = await play(await visitor({ viewport }), await openCity(), 'ฟ้า');
  await page.locator('.interaction-hint', { hasText: 'ต้น' }).waitFor();
  expect(await overlaps(page, WIDGETS)).toEqual([]);

  const now = Date.now();
  player.self.resting = { phase: 'sleeping', bed: { index: 2, cx: 0, cy: 0 }, startedAt: now, until: now + 600_000 };
  for (const [width, height] of [
    [1280, 720],
    [1536, 864],
    [1920, 1080],
  ] as const) {
    await page.setViewportSize({ width, height });
    await page.locator('.rest-window h2').waitFor();
    const covering = (): Promise<string[]> => overlaps(page, `${WIDGETS}, .rest-window > *`);
    await expect.poll(covering, { message: `${width} × ${height}` }).toEqual([]);
  }
});

test('the cook of the shelter looks over her counter, not over its words', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor({ viewport: { width: 1280, height: 720 } }), origin, 'แก้ว');
  const cook = OBJECTS.find(({ id }) => id === 'npc-bangphlat-maeoy')!;
  warp(origin.city.game, player, { mapId: cook.mapId, x: cook.x, y: cook.y + 1 });
  player.self.interaction = { id: cook.id, kind: cook.kind, service: cook.service, revision: 1 };
  await page.locator('.vn-details').click();
  await page.locator('.restaurant-head img').waitFor();
  expect(await overlaps(page, '.restaurant-head > *')).toEqual([]);
});

test('on the smallest phone an unfolded map leaves the enemy its card', async () => {
  const origin = await openCity();
  const device = { viewport: { width: 320, height: 568 }, hasTouch: true, isMobile: true };
  const { page, player } = await play(await visitor(device), origin, 'น้ำ');
  const { game } = origin.city;
  player.immortal = true;
  const { x, y } = OBJECTS.find(({ mapId }) => mapId === 'latkrabang')!;
  warp(game, player, { mapId: 'latkrabang', x, y: y + 1 });
  await page.locator('.boss-countdown').waitFor();
  await page.locator('.minimap-collapse-toggle').dispatchEvent('click');
  await expect.poll(() => overlaps(page, WIDGETS)).toEqual([]);

  const place = [...game.places.values()].find(({ players }) => players.includes(player))!;
  player.self.target = place.enemies[0]!.body.id;
  await page.locator('#clear-target').click();
  expect(await overlaps(page, WIDGETS)).toEqual([]);
});

test('on a tablet the stick is shown only where the chat leaves it room', async () => {
  const device = { viewport: { width: 820, height: 1180 }, hasTouch: true, isMobile: true };
  const { page } = await play(await visitor(device), await openCity(), 'ลม');
  const covering = (): Promise<string[]> => overlaps(page, `${WIDGETS}, .touch-stick`);
  await page.locator('.chat-toggle').waitFor();
  await page.locator('.touch-stick').waitFor();
  expect(await covering()).toEqual([]);
  await page.locator('.chat-toggle').tap();
  await page.locator('.touch-playing.chat-open').waitFor();
  expect(await covering()).toEqual([]);
});
