/*
 * Tests the administrator's tools against a city whose objects the test can reach directly: the
 * administrator acts through the browser, while the test gives the guest's commands to the city
 * and reads coins from its state. The first test follows one administrator and one guest from news
 * to ban, and its later steps need the accounts and characters made at the start. The second holds
 * back answers from the server to see what a late one does to the page.
 */
import { expect, test } from 'vitest';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('an administrator publishes news, follows the city, and bans and releases an account', async () => {
  const origin = await openCity({ admins: ['owner'] });
  const guest = await play(await visitor(), origin, 'สมชาย');
  const office = await visitor();
  // Requests made through the context share its cookies with its pages, so registering here also
  // signs in the desk opened later.
  const ask = async (path: string, data: object): Promise<any> =>
    (await office.request.post(origin.url + path, { data })).json();
  await ask('/api/auth/register', { username: 'owner', password: 'secret-1' });
  const { id: playerId } = await ask('/api/character', { name: 'นารา', appearance: DEFAULT_LOOK });
  await ask('/api/entry', { playerId, channel: 1 });

  const desk = await office.newPage();
  // Without a listener Playwright dismisses dialogs, which would answer no to each question the
  // tools ask.
  desk.on('dialog', (question) => void question.accept());
  await desk.goto(`${origin.url}/admin`);
  await desk.locator('[data-popup="news-desk"]').click();
  await desk.locator('#journalist-form [name="title"]').fill('สะพานเหนือเปิดแล้ว');
  await desk.locator('#journalist-form [name="content"]').fill('เดินข้ามได้ทีละคน');
  await desk.locator('#journalist-form [name="rewardType"]').selectOption('cash');
  await desk.locator('#journalist-form [name="rewardCount"]').fill('250');
  await desk.locator('#journalist-form button').click();
  await desk.locator('#journalist-notice').getByText('เผยแพร่ข่าวแล้ว').waitFor();
  await desk.keyboard.press('Escape');

  const { player, page } = guest;
  const { x, y } = OBJECTS.find(({ id }) => id === 'town-news')!;
  // Sets the guest down next to the news board instead of walking there; the emptied path keeps
  // them from walking on.
  Object.assign(player.self, { x, y: y + 1, path: [] });
  const envelope = { mapId: player.self.mapId, outdoorChannel: 1, returnState: false };
  origin.city.command(player, { ...envelope, id: 'greet', type: 'interact', target: 'town-news' });
  const article = page.locator('.news-item', { hasText: 'สะพานเหนือเปิดแล้ว' });
  await article.locator('[data-news-toggle]').click();
  const { coins } = player.self;
  await article.locator('[data-news-claim]').click();
  await expect.poll(() => player.self.coins).toBe(coins + 250);

  // The answer to a gift gets lost.
  await desk.route('**/api/admin/command', async (route) => {
    await route.fetch();
    await route.abort();
    await desk.unroute('**/api/admin/command');
  });
  const { self: owner } = origin.city.game.everybody[playerId]!;
  const before = owner.coins;
  await desk.locator('[data-popup="own-tools"]').click();
  await desk.locator('#currency-form button').click();
  await desk.locator('#tools-notice').getByText('เชื่อมต่อไม่สำเร็จ').waitFor();
  await desk.locator('#currency-form button').click();
  await desk.locator('#tools-notice').getByText('สำเร็จ', { exact: true }).waitFor();
  // Lost and repeated attempt together must count as one gift. With a gift of 100, `given` is 100
  // and the third click brings 200, twice as much. Had the repeat paid again, `given` would be 200
  // and the total 300, not the 400 expected below.
  const given = owner.coins - before;
  await desk.locator('#currency-form button').click();
  await expect.poll(() => owner.coins - before).toBe(2 * given);
  await desk.keyboard.press('Escape');

  const chat = desk.locator('#observe-chat');
  origin.city.command(player, { ...envelope, id: 'word', type: 'chat', channel: 'server', text: 'ได้ทองแล้ว' });
  await chat.getByText('สมชาย: ได้ทองแล้ว').waitFor();
  await desk.locator('#monitor-chat-form input').fill('ยินดีด้วย');
  await desk.keyboard.press('Enter');
  await chat.getByText('นารา: ยินดีด้วย').waitFor();
  await expect.poll(() => desk.locator('#monitor-chat-form input').inputValue()).toBe('');

  const order = desk.locator('#ban-form');
  // Fetches the list of players anew, so that the guest can be chosen as the target.
  await desk.locator('#online-refresh').click();
  await order.locator('[name="target"]').selectOption({ label: `${guest.username} · สมชาย` });
  await order.locator('[name="reason"]').fill('พักก่อน');
  await order.locator('button').click();
  await page.getByText('บัญชีนี้ถูกแบน · พักก่อน').waitFor();
  await page.locator('input[name="username"]').waitFor();
  // Signs in by request and not through the form, so the status tells a banned account (403) from
  // a released one (200).
  const signIn = async (): Promise<number> => {
    const data = { username: guest.username, password: guest.password };
    return (await page.request.post(`${origin.url}/api/auth/login`, { data })).status();
  };
  expect(await signIn()).toBe(403);

  // Options of a closed select don't count as visible, so the wait is for presence only.
  await order.locator('option', { hasText: 'แบนแล้ว' }).waitFor({ state: 'attached' });
  await order.locator('[name="action"]').selectOption('release');
  await order.locator('button').click();
  await expect.poll(signIn).toBe(200);
});

test('an administrator who comes and goes has one Admin button', async () => {
  // The city gets this very array while it is still empty. The name is added afterwards, because
  // it is known only once `play` has made the account, so the test relies on the city seeing later
  // changes.
  const admins: string[] = [];
  const { page, username } = await play(await visitor(), await openCity({ admins }), 'ออม');
  admins.push(username);
  // Holds one function for each profile request; the page gets its answer only when the test calls
  // it.
  const waiting: (() => Promise<void>)[] = [];
  await page.route(
    '**/api/admin/profile',
    (route) => void waiting.push(async () => route.fulfill({ response: await route.fetch() })),
  );
  // Each round leaves for the character list and enters again, which must send exactly one more
  // profile request. The first entry, made by `play`, came before the route and isn't counted.
  for (const visit of [1, 2]) {
    await page.locator('.audio-launcher').click();
    await page.locator('[data-return-characters]').click();
    await page.locator('[data-character]').click();
    await page.locator('.entry-start').click();
    await expect.poll(() => waiting.length).toBe(visit);
    await page.locator('#welcome').waitFor({ state: 'hidden' });
  }
  // The newer request is answered first and brings the button. The older answer then arrives late
  // and must not add a second one.
  await waiting[1]!();
  await page.locator('#admin-launch').waitFor();
  await waiting[0]!();
  // A further trip to the server gives the page time to handle the late answer before the buttons
  // are counted.
  await page.evaluate(() => fetch('/api/ping'));
  expect(await page.locator('#admin-launch').count()).toBe(1);
});
