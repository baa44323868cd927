import { expect, test, vi } from 'vitest';
import { FEATURES } from '../client/features.ts';
import { OF_INTERACTION } from '../client/core/panels.ts';
import { mint } from '../origin/simulation/goods/bag.ts';
import { drop, pilesOf } from '../origin/simulation/goods/piles.ts';
import { titlesOf } from '../origin/simulation/social/titles.ts';
import { dealOf } from '../origin/simulation/goods/trades.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';
import { leavePanels, visitPanel } from './tour-panels.ts';
import { befriend, enrich, packBag } from './tour-rich.ts';

const visitor = useBrowser();
const tour = useTour('panels');

/** Where things change hands. Whoever is sent on their way from here comes through a door before anybody talks to them. */
const HALL = { mapId: 'headquarters-inside', x: 7, y: 9 };

test('every panel and every dialog that opens without a keeper', async () => {
  const admins: string[] = [];
  const origin = await openCity({ admins });
  const { game } = origin.city;
  const walker = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  const { page, player, username, ask, go } = walker;
  enrich(origin, player);
  const { friend } = befriend(origin, walker);

  const press = (button: string) => () => page.locator(button).first().dispatchEvent('click');
  const meet = (button: string) => async () => {
    warp(game, friend, { ...HALL, x: HALL.x + 1 });
    // The place learns of who has come with its next beat.
    await expect.poll(() => (ask('target', { target: friend.id }), player.self.target)).toBe(friend.id);
    await press(`${button}:not(.hidden)`)();
  };
  const panels = Object.keys(FEATURES.panels).filter((name) => !OF_INTERACTION.has(name) && name !== 'trade');
  const openers: Record<string, () => unknown> = {
    ...Object.fromEntries([...panels, 'character'].map((name) => [name, press(`[data-panel="${name}"]`)])),
    settings: press('.audio-launcher'),
    'auto settings': press('#auto-settings-button'),
    pets: press('[data-pet-collection-open]'),
    async trade() {
      await meet('#target-trade')();
      const deal = await vi.waitUntil(() => dealOf(game, friend), 60_000);
      ask('tradeAccept', { tradeId: deal.id }, friend);
      await page.locator('.offer-form').waitFor();
    },
    "somebody's clothes": meet('#target-equipment'),
    loot() {
      const items = [mint(game, 'scrap'), mint(game, 'cloth')];
      drop(game, player.self, {
        kind: 'loot',
        label: 'Left behind',
        owner: player.id,
        items,
        coins: 5,
        locked: 0,
        life: 1e6,
      });
      ask('lootOpen', { target: pilesOf(game).at(-1)!.id });
    },
    'a new title'() {
      titlesOf(player).creatorRewardNotice = { id: `${Math.random()}` };
    },
    async admin() {
      if (!admins.length) {
        admins.push(username);
        await page.reload();
        await page.locator('#loading').waitFor({ state: 'hidden' });
      }
      await press('#admin-launch')();
    },
  };
  for (const [name, open] of Object.entries(openers))
    await tour.at(page, `panel ${name}`, async () => {
      packBag(origin, player);
      await visitPanel(tour, page, `panel ${name}`, async () => {
        await go(HALL);
        await open();
      });
      await leavePanels(page);
    });
  await tour.collect(page);
}, 600_000);
