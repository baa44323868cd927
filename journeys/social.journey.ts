/*
 * Drives real pages against a city that lives in the test's own process, so a step can be a click
 * or a direct call on the simulation, and its result can be read on either side. The first test
 * takes two players through chat, friendship, private letters and a group's storage; its steps
 * build on each other, as later ones use the friendship, the letter and the group made earlier.
 * The second fills one conversation and measures where its log is scrolled while the window
 * shrinks, lines arrive and the reader goes up.
 */
import { expect, test } from 'vitest';
import { carry, mint } from '../origin/simulation/goods/bag.ts';
import { newId } from '../origin/simulation/game.ts';
import { befriend } from '../origin/simulation/social/friends.ts';
import { found, groupNamed, join } from '../origin/simulation/social/groups.ts';
import { exchange } from '../origin/simulation/social/letters.ts';
import { GROUP_STORAGE } from '../shared/people/group-storage.ts';
import type { ItemUnit } from '../shared/types/item.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('two survivors become friends, write to each other and stand together while the city goes on', async () => {
  const origin = await openCity();
  // The players enter one after the other, and the second has touch and a narrow window, so both
  // ways of using the page are covered.
  const [one, other] = [
    await play(await visitor(), origin, 'นารา'),
    await play(await visitor({ hasTouch: true, viewport: { width: 390, height: 800 } }), origin, 'สมชาย'),
  ];
  const [desk, phone] = [one.page, other.page];

  // While the phone was loading, the desk may have lost its connection for a moment; messages can't be sent then.
  await desk.locator('#connection-dot.online').waitFor();
  // Enter moves the focus into the chat field and the second Enter sends; the typed text goes to
  // whatever has the focus in between.
  await desk.keyboard.press('Enter');
  await desk.keyboard.type('มีใครอยู่ไหม');
  await desk.keyboard.press('Enter');
  await phone.locator('.chat-toggle').tap();
  await phone.locator('.chat-log').getByText('มีใครอยู่ไหม').waitFor();
  // Puts the log away again, so that it can't lie over the popup that has to be tapped later.
  await phone.locator('.chat-toggle').tap();

  await desk.locator('.chat-friends').click();
  await desk.locator('.friends-add input').pressSequentially('สมชาย', { delay: 60 });
  await desk.keyboard.press('Enter');
  // Answering doesn't close the open panel.
  await phone.locator('[data-panel="bag"]').first().dispatchEvent('click');
  // The bag was opened by a dispatched click, which reaches even a covered button. This tap waits
  // until the popup can really be hit.
  await phone.locator('.friend-popup [data-answer="accept"]').tap();
  await phone.locator('.friend-popup').waitFor({ state: 'hidden' });
  expect(await phone.locator('.bag').isVisible()).toBe(true);

  await desk.locator('[data-friend-chat]').click();
  const letter = desk.locator('.friend-conversation form input');
  await letter.pressSequentially('ไปตกปลากัน');
  // A message from the other player must not change the typed text or move the cursor.
  const { mapId } = other.player.self;
  const word = { playerId: one.player.id, text: 'อยู่ที่บ่อแล้ว' };
  // Holds what the direct commands below have in common. Later spreads win, so a parcel replaces
  // the type and brings its own id.
  const envelope = { id: 'word', type: 'friendChat', mapId, outdoorChannel: 1, returnState: false };
  expect(origin.city.command(other.player, { ...envelope, ...word }).ok).toBe(true);
  await desk.locator('.friend-conversation').getByText('อยู่ที่บ่อแล้ว').waitFor();
  // Types at the cursor of whatever has the focus, without naming the field. The whole sentence
  // only comes out if the incoming message left both focus and cursor alone; filling the field
  // would hide a failure.
  await desk.keyboard.type('ไหม');
  expect(await letter.inputValue()).toBe('ไปตกปลากันไหม');
  await desk.keyboard.press('Enter');
  await expect.poll(() => letter.inputValue()).toBe('');
  await desk.locator('.friend-conversation .own').getByText('ไปตกปลากันไหม').waitFor();
  // Another panel covers the conversation, which is still there afterwards.
  await desk.locator('[data-panel="mail"]').dispatchEvent('click');
  await desk.locator('#drawer-content > *').first().waitFor();
  await desk.locator('[data-panel="friends"]').dispatchEvent('click');
  // The button belongs to the conversation, so being able to click it is the check that the
  // conversation came back.
  await desk.locator('[data-end-chat]').click();

  const { game } = origin.city;
  // Done straight in the simulation, without the page. The id given here is the one that the
  // lookups and the parcels use below.
  found(game, 'group', 'แสงเหนือ', one.player);
  join(game, groupNamed(game, 'group')!, other.player.id);
  await desk.locator('[data-panel="group"]').dispatchEvent('click');
  await desk.locator('[data-group-tab="members"]').click();
  await desk.locator('.group-member [data-friend-chat]').click();
  await desk.locator('.friend-conversation .own').getByText('ไปตกปลากันไหม').waitFor();
  await desk.locator('[data-end-chat]').click();

  // Two may put things into the store at once.
  for (const { player } of [one, other]) carry(player.self, [mint(game, 'scrap')]);
  await desk.locator('[data-group-tab="storage"]').click();
  const carried = desk.locator('[data-side="bag"]');
  // The scrap went straight into the player's record, so the page shows it only after an update.
  await expect.poll(() => carried.count()).toBe(1);
  await carried.click();
  // This is the city's own record and not a copy: revision and items are read from it again after
  // each move.
  const { store } = groupNamed(game, 'group')!;
  // Moves an item for the other player without their page. The revision is read at the moment of
  // the call, so the friend always acts on the current store, and it also gives the command its
  // id: at revision 3 that is "parcel 3".
  const friendMoves = (action: string, { id }: ItemUnit): void => {
    const parcel = { type: 'groupStorage', action, groupId: 'group', revision: store.revision, itemIds: [id] };
    expect(origin.city.command(other.player, { ...envelope, id: `parcel ${store.revision}`, ...parcel }).ok).toBe(true);
  };
  // The desk's question is still open here, so its player agrees to a deposit after the store has
  // changed. Both items must arrive.
  friendMoves(
    'deposit',
    other.player.self.inventory.find(({ type }) => type === 'scrap')!,
  );
  const question = desk.locator('.confirm-box');
  // The checks of the store that follow don't poll; they rely on the box staying until the move is
  // done.
  const agree = async (): Promise<void> => {
    await question.locator('.button').click();
    await question.waitFor({ state: 'detached' });
  };
  await agree();
  expect(store.items).toHaveLength(2);
  // One takes what the other has just taken as well: there is another of it.
  const stored = desk.locator('[data-side="stored"][data-count="1"]');
  await stored.click();
  // Takes the first scrap while the desk is being asked about one of the same kind. The store is
  // only empty afterwards if the desk then got the other.
  friendMoves('withdraw', store.items[0]!);
  await agree();
  expect(store.items).toHaveLength(0);
  // The leader makes room while a friend puts something in.
  one.player.self.diamonds = GROUP_STORAGE.paidPrice;
  await desk.locator('[data-expand="upgradePaid"]').click();
  friendMoves(
    'deposit',
    other.player.self.inventory.find(({ type }) => type === 'scrap')!,
  );
  await agree();
  expect(store).toMatchObject({ paidBonus: 1, items: [{ type: 'scrap' }] });

  await desk.locator('[data-group-directory]').click();
  await desk.locator('.group-directory').getByText('แสงเหนือ').waitFor();
});

test('a conversation shows its end above the keyboard, and keeps the line of who reads further up', async () => {
  const origin = await openCity();
  const { game } = origin.city;
  const { player: friend } = await play(await visitor(), origin, 'นารา');
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 360, height: 740 } };
  const { page, player } = await play(await visitor(phone), origin, 'สมชาย');
  befriend(game, player.id, friend.id);
  const log = page.locator('.talk-log');
  // Sends the lines from the first to the last number, both included, past the friend's page. It
  // waits for the last one to be attached and not visible, since it may lie outside the scrolled
  // part.
  const write = async (from: number, to: number): Promise<void> => {
    for (let i = from; i <= to; i++) {
      const sender = { id: friend.id, name: 'นารา' };
      exchange(game, { id: newId(game), at: game.clock(), sender, text: `คำที่ ${i}` }, player.id);
    }
    await log.getByText(`คำที่ ${to}`).waitFor({ state: 'attached' });
  };
  // Pixels of the log hidden below its lower edge: a height of 2000, scrolled by 1500 in a box of
  // 500, gives 0, the very end. Scroll positions can be fractions, hence the rounding.
  const below = (): Promise<number> =>
    log.evaluate(({ scrollHeight, scrollTop, clientHeight }) => Math.round(scrollHeight - scrollTop - clientHeight));

  await page.locator('[data-panel="friends"]').first().dispatchEvent('click');
  await page.locator('[data-friend-chat]').click();
  await write(1, 50);
  await expect.poll(below).toBe(0);
  const field = page.locator('.talk-form input');
  await field.tap();
  // Stands for the keyboard, by taking 340 pixels from the height of the window.
  await page.setViewportSize({ width: 360, height: 400 });
  await expect.poll(below).toBe(0);
  await write(51, 52);
  await expect.poll(below).toBe(0);

  await log.evaluate((box) => box.scrollBy(0, -400));
  const line = log.getByText('คำที่ 40');
  const { y } = (await line.boundingBox())!;
  await write(53, 55);
  // Compares places on the screen, not scroll positions, as three lines have been added meanwhile.
  // Less than 2 pixels leaves room for rounding.
  expect(Math.abs((await line.boundingBox())!.y - y)).toBeLessThan(2);
  // One's own message leads back to the end, even from further up.
  await field.fill('ไปกัน');
  await field.press('Enter');
  await log.getByText('ไปกัน').waitFor();
  await expect.poll(below).toBe(0);
});
