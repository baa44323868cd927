import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { mint, mintMany, receive, unitOf } from '../origin/simulation/goods/bag.ts';
import { marketOf, stallOf } from '../origin/simulation/goods/market.ts';
import { drop, pilesOf } from '../origin/simulation/goods/piles.ts';
import { garageOf } from '../origin/simulation/garage/record.ts';
import type { Player } from '../origin/simulation/game.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import type { Origin } from '../origin/server.ts';
import { HORSE_PILL } from '../shared/body/pharmacy.ts';
import { nextThaiMidnight, thaiDay } from '../shared/economy/thai-day.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

const count = ({ self }: Player, type: string): number => self.inventory.filter((unit) => unit.type === type).length;

/** Puts the player before a keeper, and talks to them by key. */
async function visit(page: Page, player: Player, { city }: Origin, keeperId: string): Promise<void> {
  const keeper = OBJECTS.find(({ id }) => id === keeperId)!;
  warp(city.game, player, { ...keeper, y: keeper.y + 1 });
  await page.locator('#nearby-button small', { hasText: keeper.label }).waitFor({ state: 'attached' });
  const talk = async (): Promise<string | undefined> => {
    await page.keyboard.press('f');
    return player.self.interaction?.id;
  };
  await expect.poll(talk).toBe(keeperId);
}

test('what is in the bag is worn, kept at hand and thrown away', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'นารา');
  const { self } = player;
  self.quickMedicineTypes = {};
  receive(self, mintMany(origin.city.game, ['crowbar', ...Array(30).fill('rope'), 'bandage']));
  const questions: string[] = [];
  page.on('dialog', (dialog) => {
    questions.push(dialog.message());
    void dialog.accept();
  });

  await page.locator('[data-panel="bag"]:visible').first().click();
  const stack = (type: string) => {
    const { id } = self.inventory.find((unit) => unit.type === type)!;
    return page.locator(`[data-stack="${id}"]`);
  };
  // A hand moves while it presses, and the picture under it stays.
  const picture = (await stack('crowbar').locator('img').boundingBox())!;
  const [x, y] = [picture.x + 10, picture.y + 10];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 6, y, { steps: 6 });
  await page.mouse.up();
  await page.locator('[data-equip]').click();
  await expect.poll(() => self.equipment.weapon).toBeTruthy();
  await page.locator('.bag-gear summary').click();
  await page.locator('[data-take-off]').click();
  await expect.poll(() => self.equipment.weapon).toBeFalsy();

  // Without a chosen medicine its button leads to where one is chosen.
  await page.locator('.drawer-close').click();
  await page.locator('#quick-medicine-button').click();
  await page.locator('[data-quick-medicine="bandage"]').click();
  await page.locator('[data-quick-medicine][aria-pressed="true"]').waitFor();
  await page.locator('#quick-medicine-button:not(.quick-unassigned)').waitFor();

  // A slot holds 25 units: the lock applies to all of them, but not to the five in the next slot.
  await stack('rope').click();
  await page.locator('[data-item-lock]').click();
  await expect.poll(() => self.inventory.filter(({ locked }) => locked).length).toBe(25);
  await page.locator('[data-stack]', { hasText: '×5' }).click();
  // The browser's question would take a key that is still held for an answer.
  await page.keyboard.press('Tab');
  await page.locator('[data-drop-type]').focus();
  await page.keyboard.down('Enter');
  await page.waitForTimeout(300);
  expect(questions).toEqual([]);
  await page.keyboard.up('Enter');
  await expect.poll(() => count(player, 'rope')).toBe(25);
  expect(questions).toEqual([expect.stringContaining('รวม 5 ชิ้น')]);

  // Nobody hears that a key is let go in an open list. It keeps no later question waiting.
  await page.keyboard.down('Space');
  await stack('crowbar').click();
  await page.locator('[data-drop-item]').click();
  await expect.poll(() => count(player, 'crowbar')).toBe(0);
  // So it is in another window.
  await stack('bandage').click();
  await page.keyboard.press('Tab');
  await page.locator('[data-drop-item]').focus();
  await page.keyboard.down('Enter');
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  await expect.poll(() => questions.length).toBe(3);
});

test('whoever taps a box eight times has eight things, however fast they tap', async () => {
  const origin = await openCity();
  const { game } = origin.city;
  const { page, player } = await play(await visitor(), origin, 'นารา');
  const items = mintMany(game, Array(6).fill(['scrap', 'cloth']).flat());
  drop(game, player.self, { kind: 'loot', label: 'กล่อง', owner: player.id, items, locked: 0, life: 1e6 });
  const pile = pilesOf(game).at(-1)!;
  const ask = { id: 'open', type: 'lootOpen', mapId: player.self.mapId, outdoorChannel: 1, returnState: false };
  expect(origin.city.command(player, { ...ask, target: pile.id }).ok).toBe(true);
  const { x, y } = (await page.locator('.loot-window [data-item]').first().boundingBox())!;
  for (let i = 0; i < 8; i++) await page.mouse.click(x + 30, y + 30);
  await expect.poll(() => pile.items.length).toBe(4);

  // A friend is quicker at the first of the next three.
  const friend = { took: false };
  await page.route('**/api/command', (route) => {
    if (!friend.took && route.request().postDataJSON().type === 'lootTake') {
      friend.took = true;
      pile.items = pile.items.slice(1);
    }
    return route.continue();
  });
  for (let i = 0; i < 3; i++) await page.mouse.click(x + 30, y + 30);
  await expect.poll(() => pile.items.length).toBe(1);

  // What is tapped while the connection is lost comes when it is back.
  pile.items.push(...mintMany(game, ['rope', 'bandage', 'bandage']));
  await expect.poll(() => page.locator('.loot-window [data-item]').count()).toBe(4);
  await page.context().setOffline(true);
  await page.locator('#connection-dot:not(.online)').waitFor({ state: 'attached' });
  for (let i = 0; i < 3; i++) await page.mouse.click(x + 30, y + 30);
  await page.context().setOffline(false);
  await expect.poll(() => pile.items.length).toBe(1);
});

test('whoever presses steadily has a piece for each press, however late the answers are', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'นารา');
  const { self } = player;
  receive(self, mintMany(origin.city.game, ['crowbar', ...Array(3).fill('bandage'), 'scrap', 'rope', 'rope']));
  self.coins = 2000;
  let orders = 0;
  await page.route('**/api/command', async (route) => {
    if (!['service', 'warehouse', 'market'].includes(route.request().postDataJSON().type)) return route.continue();
    orders++;
    await page.waitForTimeout(1000);
    return route.continue();
  });
  const pressSteadily = async (button: string): Promise<void> => {
    await page.locator(button).scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await page.locator(button).boundingBox())!;
    for (let i = 0; i < 5; i++) {
      await page.mouse.click(x + width / 2, y + height / 2);
      await page.waitForTimeout(300);
    }
  };
  await visit(page, player, origin, 'warehouse');
  const [carried, bandages] = [self.inventory.length, count(player, 'bandage')];
  await page.locator(`[data-slot="${self.inventory.findLast(({ type }) => type === 'bandage')!.id}"]`).click();
  await pressSteadily('[data-list="bag"] [data-move="one"]');
  await expect.poll(() => count(player, 'bandage')).toBe(0);
  expect(orders).toBeLessThan(bandages);
  // Whoever presses once more doesn't lay down what comes next in the list.
  expect(bandages).toBeLessThan(5);
  await page.locator('[data-list="bag"] .at-work').waitFor({ state: 'detached' });
  expect(self.inventory.length).toBe(carried - bandages);

  const garage = garageOf(player);
  garage.owned = true;
  receive(self, mintMany(origin.city.game, Array(6).fill('scrap')));
  await page.locator('[data-panel="vehicles"]:visible').first().click();
  await page.locator('[data-details]').first().click();
  await page.locator('[data-cargo-item]').selectOption({ label: 'เศษวัสดุ' });
  await pressSteadily('[data-store-cargo]');
  await expect.poll(() => garage.cargo[0]!.length).toBe(5);

  const stall = () => stallOf(marketOf(origin.city.game), player.id);
  const expired = mintMany(origin.city.game, Array(6).fill('cloth'));
  stall().returns = expired.map((item) => ({ id: item.id, item, expiresAt: Date.now() }));
  await visit(page, player, origin, 'player-market');
  await pressSteadily('[data-claim] >> nth=0');
  await expect.poll(() => stall().returns.length).toBe(1);

  await visit(page, player, origin, 'pharmacy');
  const before = count(player, 'bandage');
  await pressSteadily('[data-buy-quick="bandage"][data-count="1"]');
  await expect.poll(() => count(player, 'bandage') - before).toBe(5);
  // A large order is taken once, as long as the keeper hasn't answered.
  orders = 0;
  await page.locator('[data-buy-quick="bandage"][data-count="10"]').click({ clickCount: 2, delay: 20 });
  await expect.poll(() => count(player, 'bandage') - before).toBe(15);
  expect(orders).toBe(1);
});

test('whoever presses again after a lost answer pays once, and the press after that buys again', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ดาว');
  const { self } = player;
  let orders = 0;
  await page.route('**/api/command', async (route) => {
    if (!['service', 'vehicle', 'warehouse'].includes(route.request().postDataJSON().type)) return route.continue();
    const response = await route.fetch();
    // The answers to the first, fourth and seventh press get lost.
    return orders++ % 3 ? route.fulfill({ response }) : route.abort();
  });
  for (const [keeper, button] of [
    ['duke-merchant', '[data-action="buyWard"]'],
    ['vehicle-mechanic', '[data-deed="buySlotDiamond"] >> nth=0'],
    ['warehouse', '[data-upgrade="diamonds"]'],
  ] as const) {
    self.diamonds = 5000;
    await visit(page, player, origin, keeper);
    if (keeper === 'vehicle-mechanic') await page.locator('[data-view="charge"]').click();
    const purses: number[] = [];
    for (let i = 0; i < 3; i++) {
      const before = orders;
      await page.locator(button).click();
      await expect.poll(() => orders).toBe(before + 1);
      purses.push(self.diamonds);
      // The price and the revision on the page follow the first purchase.
      await page.locator('[data-wallet="diamonds"]').getByText(self.diamonds.toLocaleString('en')).waitFor();
      await page.waitForTimeout(600);
    }
    const [first, again, next] = purses as [number, number, number];
    expect([keeper, first < 5000, again === first, next < again]).toEqual([keeper, true, true, true]);
  }
});

test('a shop takes its time: news disturbs no typing, and nothing is sold without a second word', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ก้อง');
  const { self } = player;
  receive(self, mintMany(origin.city.game, Array(5).fill('scrap')));
  self.coins = 500;
  await visit(page, player, origin, 'shop');

  const amount = page.locator('[data-quantity-key="buy:cloth"]');
  await amount.fill('3');
  // The wheel scrolls, and counts nothing down.
  await amount.hover();
  await page.mouse.wheel(0, 100);
  self.coins += 1;
  await page.waitForTimeout(400);
  expect(await amount.inputValue()).toBe('3');
  await page.locator('[data-buy="cloth"]').click();
  await expect.poll(() => count(player, 'cloth')).toBe(3);
  // After a click Enter is for the chat, and buys nothing more.
  await page.keyboard.press('Enter');
  expect(await page.locator('#chat-input:focus').count()).toBe(1);

  await page.locator('[data-lui-tab="sell"]').click();
  await page.locator('article', { hasText: 'ในตัว 5 ชิ้น' }).locator('[data-sell="row"]').click();
  await page.keyboard.press('Escape');
  expect(count(player, 'scrap')).toBe(5);
  // After a sale by keyboard the focus stays in its place, though the list was redrawn behind the question.
  await page.locator('[data-sell="some"]').first().press('Space');
  await page.locator('.sale-dialog [data-confirm]').press('Space');
  await page.locator('.sale-dialog').waitFor({ state: 'detached' });
  expect(await page.evaluate(() => (document.activeElement as HTMLElement).dataset.sell)).toBe('some');
  const before = self.coins;
  await page.locator('[data-sell="all"]').click();
  await page.locator('.sale-dialog [data-confirm]').click();
  await page.locator('.sale-dialog').waitFor({ state: 'detached' });
  expect([count(player, 'scrap'), count(player, 'cloth')]).toEqual([0, 0]);
  expect(self.coins).toBeGreaterThan(before);

  await page.locator('#leave-counter').click();
  await expect.poll(() => self.interaction).toBeFalsy();
});

test('a counter that stands open at midnight has the new day’s share', async () => {
  const origin = await openCity();
  const { game } = origin.city;
  const { page, player } = await play(await visitor(), origin, 'เมย์');
  const { self } = player;
  const { clock } = game;
  const { dailyLimit } = HORSE_PILL;
  self.pharmacyDaily = { day: thaiDay(clock()), used: dailyLimit };
  await visit(page, player, origin, 'pharmacy');
  const share = (left: number) => page.locator('#drawer-content').getByText(`วันนี้เหลือ ${left} / ${dailyLimit}`);
  await share(0).waitFor();
  const wait = nextThaiMidnight(clock()) - clock();
  game.clock = () => clock() + wait;
  await share(dailyLimit).waitFor();
});

test('whoever protects a piece goes on protected, and is asked once the last ward is gone', async () => {
  const origin = await openCity();
  const { game } = origin.city;
  const { page, player } = await play(await visitor({ hasTouch: true }), origin, 'ขวัญ');
  const { self } = player;
  const bat = mint(game, 'crowbar', { enhancement: 2 });
  receive(self, [bat, ...mintMany(game, ['enhanceWard', 'enhanceWard', ...Array<string>(30).fill('enhanceStone')])]);
  self.coins = 100_000;
  await visit(page, player, origin, 'enhancer');
  game.random = () => 0.999;

  const button = page.locator('[data-enhance]:enabled:not([aria-disabled])');
  const question = page.locator('dialog.question');
  await page.locator('[name="enhancing-ward"]').selectOption({ index: 1 });
  // What can't fail takes no ward, and the next step is protected again.
  await button.tap();
  await expect.poll(() => unitOf(self, bat.id)!.enhancement).toBe(3);
  expect(count(player, 'enhanceWard')).toBe(2);
  const attempts = [() => button.tap(), () => button.click({ clickCount: 2, delay: 20 })];
  for (const [i, attempt] of attempts.entries()) {
    await attempt();
    await expect.poll(() => count(player, 'enhanceWard')).toBe(1 - i);
    // A press within a quarter of a second would count as the second half of a double one.
    await page.waitForTimeout(300);
  }
  await button.press('Space');
  await question.waitFor();
  await page.keyboard.press('Escape');
  await question.waitFor({ state: 'detached' });
  expect(unitOf(self, bat.id)).toEqual({ ...bat, enhancement: 3, enhancementFailures: 2 });
  await button.click();
  await question.locator('[data-agree]').click();
  await expect.poll(() => unitOf(self, bat.id)!.broken).toBe(true);
});
