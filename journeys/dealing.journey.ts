/*
 * Plays the market and the trade window with two browser pages against one city, whose players the
 * test also holds as objects. Writes to those objects set the scene, clicks drive it, and the
 * checks read both the pages and the same objects, so what a page shows can be compared with what
 * the city holds. Both tests begin with a fresh city from twoSurvivors. Changes reach the pages in
 * their own time, so many steps poll or wait before they look.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Origin } from '../origin/server.ts';
import { carry, mintMany } from '../origin/simulation/goods/bag.ts';
import type { Player } from '../origin/simulation/game.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { openCity, play, useBrowser } from './browser.ts';
import { shown } from './tour.ts';

const visitor = useBrowser();

/** Two players with full bags, each with a page. */
async function twoSurvivors(): Promise<{ origin: Origin; pages: [Page, Page]; players: [Player, Player] }> {
  const origin = await openCity();
  const both = [];
  for (const name of ['นารา', 'สมชาย']) both.push(await play(await visitor(), origin, name));
  const [one, other] = both.map(({ page, player }) => {
    carry(player.self, mintMany(origin.city.game, ['nailedBat', 'scrap', 'scrap', 'scrap']));
    Object.assign(player.self, { coins: 3000 });
    Object.assign(player.warehouse, { coins: 1000 });
    return { page, player };
  });
  return { origin, pages: [one!.page, other!.page], players: [one!.player, other!.player] };
}

/**
 * Goes up with each call and is shared by both tests, so talking to the same id twice still gives
 * two different interactions: 101 first, then 102.
 */
let revision = 100;
const talkTo = ({ self }: Player, id: string): void => {
  self.interaction = { id, kind: 'service', revision: (revision += 1) };
};

test('the market leaves what is being typed alone, and never loses a purchase to a lost answer', async () => {
  const { pages, players } = await twoSurvivors();
  const [seller, buyer] = pages;
  for (const player of players) {
    Object.assign(player.self, { x: 25, y: 18 });
    talkTo(player, 'player-market');
  }
  const sale = seller.locator('#market-list');
  await sale.locator('[name="itemId"]').selectOption(players[0].self.inventory[1]!.id);
  // The search is typed before the sale, so the three goods arrive while this field has the focus.
  // Redrawing the list must keep both the focus and the text, as checked below.
  await buyer.locator('#market-search').pressSequentially('เศษ');
  await sale.locator('[name="quantity"]').fill('3');
  await sale.locator('[name="price"]').fill('100');
  await sale.locator('button').click();
  await seller.locator('[data-agree]').click();
  await seller.getByText('ฝากขายสำเร็จ').waitFor();
  expect(await sale.locator('[name="itemId"]').inputValue()).toBe('');

  const goods = buyer.locator('.notice');
  // A quantity of 3 becomes three notices that are bought one at a time, hence 3 here and 2 after
  // the purchase.
  await expect.poll(() => goods.count()).toBe(3);
  expect(await buyer.evaluate(() => document.activeElement?.id)).toBe('market-search');
  expect(await buyer.locator('#market-search').inputValue()).toBe('เศษ');

  // The server carries out the command, but its answer is lost; then the page is reloaded.
  await buyer.route('**/api/command', async (route) => {
    // The fetch has to finish before the abort; aborting first would end the request before the
    // city had seen it.
    await route.fetch();
    await route.abort();
  });
  await goods.first().locator('button').click();
  await buyer.locator('[data-agree]').click();
  await buyer.locator('#market-pending').waitFor();
  // As long as the outcome is unknown, the button that checks it is the only one enabled, so the
  // purchase can't be sent twice.
  const free = buyer.locator('#drawer-content button:enabled');
  await expect.poll(() => free.allTextContents()).toEqual(['ตรวจสอบรายการค้าง']);
  await buyer.unroute('**/api/command');
  await buyer.reload();
  await buyer.locator('#connection-dot.online').waitFor();
  await buyer.locator('#loading').waitFor({ state: 'hidden' });
  talkTo(players[1], 'player-market');
  await buyer.getByText('ยืนยันผลรายการเดิมแล้ว').first().waitFor();
  await buyer.locator('#market-pending').waitFor({ state: 'hidden' });
  // Paid once: 3000 - 100. A second purchase after the reload would leave 2800.
  expect(players[1].self.coins).toBe(2900);
  await expect.poll(() => goods.count()).toBe(2);

  // An answer that finds another panel leaves the market free for when the player comes back.
  await seller.route('**/api/command', async (route) => {
    const response = await route.fetch();
    // Holds the finished answer back until the market panel is gone, which the click on help
    // brings about. Without that click this wait would run into its timeout.
    await seller.locator('.market-page').waitFor({ state: 'detached' });
    await route.fulfill({ response }).catch(() => {});
  });
  await seller.locator('.notice button').first().click();
  await seller.locator('#help-button').click();
  await expect.poll(() => players[0].self.inventory.length).toBe(2);
  await seller.unroute('**/api/command');
  talkTo(players[0], 'player-market');
  await seller.locator('.notice button:enabled').waitFor();
});

test('an offer that is not saved can not be locked, whatever the partner does meanwhile', async () => {
  const { origin, pages, players } = await twoSurvivors();
  const [one, other] = pages;
  players.forEach((player, i) => warp(origin.city.game, player, { mapId: 'headquarters-inside', x: 7 + i, y: 9 }));
  // Whoever is busy is told of the invitation, and sees it afterwards.
  await shown(one, 'headquarters-inside');
  await one.locator('[data-panel="bag"]:visible').first().click();
  const invite = { mapId: 'headquarters-inside', outdoorChannel: 1, type: 'tradeInvite', target: players[0].id };
  await expect
    .poll(async () => {
      // Sent without the page's buttons, but with the cookies of that player's browser. Each
      // attempt has a new id, so it is not a repeat of a refused command.
      const reply = await other.request.post(`${origin.url}/api/command`, {
        data: { ...invite, id: `${Math.random()}` },
      });
      return (await reply.json()).ok;
    })
    .toBe(true);
  await one.locator('.toast', { hasText: 'สมชาย ชวนเทรด' }).waitFor();
  expect(await one.locator('.trade-body').count()).toBe(0);
  await one.locator('.drawer-close').click();

  // The invitation may arrive before the hall has loaded; until then the page sends nothing.
  await expect
    .poll(async () => {
      const accept = one.locator('[data-trade="tradeAccept"]:enabled');
      // A click would wait for a button that may not be there yet, so the count is looked at first
      // and the poll comes round again.
      if (await accept.count()) await accept.click();
      return one.locator('.pick').count();
    })
    .toBeGreaterThan(0);
  const bat = one.locator('.pick input').first();
  // Typed but not saved. The partner's 500 arrives next; the 1 has to survive that, and the lock
  // stays disabled until the offer is saved.
  await bat.fill('1');
  await other.locator('[name="coins"]').fill('500');
  await expect
    .poll(async () => {
      await other.locator('[name="coins"]').press('Enter');
      return other.locator('.offer-status').textContent();
    })
    .toBe('บันทึกข้อเสนอแล้ว');
  await one.getByText('คุณรับเข้าคลังสุทธิ 450 ทอง').waitFor();
  expect(await bat.inputValue()).toBe('1');
  const lock = one.locator('[data-trade="tradeLock"]');
  expect(await lock.isDisabled()).toBe(true);
  await one.getByText('บันทึกข้อเสนอ', { exact: true }).click();
  await lock.click();
  // A player who has closed the window opens it again with the button that started the trade.
  await one.locator('.drawer-close').click();
  players[0].self.target = players[1].id;
  await one.locator('#target-trade').click();
  // An offer can't be locked before it has been shown.
  await other.locator('.trade-table').getByText('✓ ล็อกแล้ว').waitFor();
  // The wait above makes sure that the partner's page already shows the first lock when the second
  // one is set.
  await other.locator('[data-trade="tradeLock"]').click();
  for (const page of pages) await page.getByText('ยืนยันเทรดครั้งสุดท้าย').click();
  await one.getByText('ประวัติเทรดล่าสุด (1)').waitFor();
  // The partner pays the full 500, 1000 - 500 = 500, but a tenth is kept back on the way: 1000 +
  // 450 = 1450.
  expect([players[0].warehouse.coins, players[1].warehouse.coins]).toEqual([1450, 500]);
  expect(players[1].warehouse.items.map(({ type }) => type)).toEqual(['nailedBat']);
});
