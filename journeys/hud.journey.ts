import { expect, test } from 'vitest';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('a window that is turned keeps every entry of the menu', async () => {
  const { page } = await play(await visitor({ viewport: { width: 1366, height: 768 } }), await openCity(), 'หมอก');
  await page.setViewportSize({ width: 960, height: 1040 });
  await page.locator('.ui-more > summary').click();
  for (const panel of ['vehicles', 'group', 'friends', 'mail', 'rankings', 'login-rewards'])
    await page.locator(`.ui-more-menu [data-panel="${panel}"]`).waitFor();
});

/** Everything that may stand over the world, and how far the figure with two tiles around it reaches from its feet. */
const WIDGETS = `.left-column > *, .right-column > *, .aim-column > *, .news-column > *, .progress-stack > *,
  .combat-controls button`;

test('nothing covers the own figure, however much there is to tell', async () => {
  const origin = await openCity();
  const device = { viewport: { width: 320, height: 568 }, hasTouch: true, isMobile: true };
  const { page, player } = await play(await visitor(device), origin, 'ดาว');
  const { self } = player;
  const until = Date.now() + 600_000;
  const maps = ['latkrabang', 'bangkhen', 'rangsit'];
  self.quest = { ...self.quest, expansionJourney: Object.fromEntries(maps.map((map) => [map, { visitedAt: 1 }])) };
  self.buffs = [1, 2, 3, 4, 5, 6].map((i) => ({ stat: 'hp', amount: 0.1, name: `ฝึก ${i}`, until: until + i }));
  const place = [...origin.city.game.places.values()].find(({ players }) => players.includes(player))!;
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
    await page.locator('.toast', { hasText: told }).waitFor();
    const [feet, zoom] = width <= 760 ? [height * 0.53, 0.86] : [height * 0.55, 1.05];
    const covering = (): Promise<string[]> =>
      page.locator(WIDGETS).evaluateAll(
        (widgets, [left, right, top, bottom]) =>
          widgets
            .filter((widget) => {
              const box = widget.getBoundingClientRect();
              const apart = box.right <= left! || box.left >= right! || box.bottom <= top! || box.top >= bottom!;
              return widget.checkVisibility() && !apart;
            })
            .map(({ id, className }) => id || className),
        [width / 2 - 70 * zoom, width / 2 + 70 * zoom, feet - 94 * zoom, feet + 36 * zoom],
      );
    await expect.poll(covering, { message: `${width} × ${height}` }).toEqual([]);
  }
});
