/*
 * Checks the chat's scrolling, size, folding and use of keys in a real browser, with messages that
 * the test puts in on the server. Most steps measure positions in pixels and compare them with the
 * pointer's movement or the window's size. The steps within a test share one page, so a height
 * that was pulled or a channel that was chosen still holds in the later ones.
 */
import { expect, test } from 'vitest';
import { newId } from '../origin/simulation/game.ts';
import { shout, whisper } from '../origin/simulation/social/talk.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

test('the chat follows whoever reads its end, waits for others, and has the size that it was given', async () => {
  const origin = await openCity();
  const { game } = origin.city;
  const context = await visitor({ viewport: { width: 390, height: 844 } });
  // Like Safari, which doesn't keep a reader's place by itself.
  await context.addInitScript(() => {
    // The page is told that scroll anchoring is missing, and the style below really switches it
    // off, so the chat has to keep the reader's place itself.
    CSS.supports = (name: string) => name !== 'overflow-anchor';
    addEventListener('DOMContentLoaded', () => {
      document.head.insertAdjacentHTML('beforeend', '<style>#chat-log { overflow-anchor: none }</style>');
    });
  });
  const { page } = await play(context, origin, 'ขวัญ');
  // Sends a line as somebody else and waits until it is in the log. Being attached is enough, as
  // the chat may be folded at the time.
  const say = async (text: string): Promise<void> => {
    shout(game, { id: newId(game), at: game.clock(), sender: { id: 'other', name: 'มะลิ' }, text });
    await page.locator('#chat-log').getByText(text, { exact: true }).waitFor({ state: 'attached' });
  };
  // The distance in pixels from the reader's place to the end of the log; 0 means that the end is
  // in view. A log of 900 with a window of 150, scrolled to 600, gives 150.
  const below = (): Promise<number> =>
    page.locator('#chat-log').evaluate((log) => Math.round(log.scrollHeight - log.scrollTop - log.clientHeight));
  const height = async (): Promise<number> => (await page.locator('#chat').boundingBox())!.height;
  for (let i = 1; i <= 30; i++) await say(`คำที่ ${i}`);

  // A keyboard takes half of the screen.
  await page.locator('.chat-toggle').click();
  await page.setViewportSize({ width: 390, height: 360 });
  await expect.poll(below).toBe(0);
  expect((await page.locator('#chat-input').boundingBox())!.width).toBeGreaterThan(100);

  await page.setViewportSize({ width: 1366, height: 768 });
  await expect.poll(height).toBe(268);
  const corner = (await page.locator('.chat-resize').boundingBox())!;
  await page.mouse.move(corner.x + 9, corner.y + 9);
  await page.mouse.down();
  // From the handle the pointer goes 50 to the right and 100 up, which makes the chat 100 higher:
  // 268 becomes 368. Folding and unfolding must bring that height back.
  await page.mouse.move(corner.x + 59, corner.y - 91);
  await page.mouse.up();
  expect(await height()).toBe(368);
  await page.locator('.chat-toggle').click();
  expect(await height()).toBeLessThan(50);
  await page.locator('.chat-toggle').click();
  await expect.poll(height).toBe(368);
  await expect.poll(below).toBe(0);

  await page.locator('#chat-log').hover();
  await page.mouse.wheel(0, -150);
  await expect.poll(below).toBe(150);
  const read = page.locator('#chat-log').getByText('คำที่ 20', { exact: true });
  // The line that is being read must stay where it is when a new one arrives; the new one is only
  // counted on the toggle.
  const { y } = (await read.boundingBox())!;
  await say('ใครอยู่บ้าง');
  expect(Math.abs((await read.boundingBox())!.y - y)).toBeLessThan(3);
  const unread = page.locator('.chat-toggle .count');
  expect(await unread.textContent()).toBe('1');
  await page.locator('.chat-latest').click();
  await expect.poll(below).toBe(0);
  expect(await unread.isVisible()).toBe(false);

  // However wide it was pulled, nothing lies over it, and it lies over nothing that is pressed.
  const edge = (await page.locator('.chat-resize').boundingBox())!;
  await page.mouse.move(edge.x + 9, edge.y + 9);
  await page.mouse.down();
  // Pulls far to the right, so that the sizes below test a chat that was asked to be wider than
  // fits well.
  await page.mouse.move(edge.x + 500, edge.y);
  await page.mouse.up();
  const fits = async (width: number, height: number): Promise<void> => {
    await page.setViewportSize({ width, height });
    // Names the size in a failure, since the same check runs for many windows.
    const message = `${width} × ${height}`;
    await expect.poll(() => page.evaluate(coveredButtons), { message }).toEqual([]);
    // Two lines can be read.
    expect(await page.locator('#chat-log').evaluate((log) => log.clientHeight), message).toBeGreaterThan(36);
  };
  for (const [width, height] of [
    [1366, 768],
    [1200, 800],
    [1024, 768],
    [768, 1024],
  ] as const)
    await fits(width, height);
  // A phone's skills fold it once.
  await page.setViewportSize({ width: 844, height: 390 });
  // The selector waits until the chat has folded by itself, and then opens it again for the phone
  // sizes.
  await page.locator('.chat:not(.expanded) .chat-toggle').click();
  for (const [width, height] of [
    [844, 390],
    [640, 360],
    [844, 180],
    [390, 500],
    [390, 360],
  ] as const)
    await fits(width, height);
});

/**
 * Runs inside the page, so it must not use anything from this module. It returns the id or class
 * of the buttons and fields whose middle belongs to another element; an empty list means that all
 * of those checked can be pressed.
 */
function coveredButtons(): string[] {
  const all = document.querySelectorAll('#chat > button, .chat-composer :is(button, input), .combat-controls button');
  return [...all]
    .filter((button) => button.checkVisibility({ visibilityProperty: true }))
    .filter((button) => {
      const { x, y, width, height } = button.getBoundingClientRect();
      // What reaches below the window is passed over: at y 340 and 40 high it ends at 380, past a
      // window of 360. An icon inside a button counts as the button itself.
      return y + height <= innerHeight && !button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    })
    .map(({ id, className }) => id || className);
}

test('the chat follows the window until the player chooses, and keeps no key from who has left it', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ขวัญ');
  const chat = page.locator('.chat-toggle');
  const isOpen = async (): Promise<boolean> => (await chat.getAttribute('aria-expanded')) === 'true';
  const resize = (height: number): Promise<void> => page.setViewportSize({ width: 1280, height });
  // Without a choice by the player the height decides: open at 800, folded at 600.
  await expect.poll(isOpen).toBe(true);
  await resize(600);
  await expect.poll(isOpen).toBe(false);
  await resize(800);
  await expect.poll(isOpen).toBe(true);

  // Escape closes what was opened last.
  await page.locator('.chat-friends').click();
  await page.locator('#drawer').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  expect(await isOpen()).toBe(true);

  // After a press on something in the chat, Enter is for its field and Space for the game.
  const { game } = origin.city;
  const [sender, recipient] = [
    { id: 'other', name: 'มะลิ' },
    { id: player.id, name: 'ขวัญ' },
  ];
  whisper(game, { id: newId(game), at: game.clock(), sender, recipient, text: 'อยู่ไหน' });
  await page.locator('.chat-channel').click();
  await page.locator('[data-channel="whisper"]').click();
  // Space must not open the menu again, although the channel was just chosen there.
  await page.keyboard.press('Space');
  expect(await page.locator('.chat-menu').isVisible()).toBe(false);
  await page.locator('.chat-person').click();
  await page.locator('dialog [data-whisper]').click();
  await page.locator('dialog[open]').waitFor({ state: 'detached' });
  expect(await page.locator('#chat-input:focus').count()).toBe(1);
  await page.locator('.chat-channel').click();
  await page.locator('[data-channel="server"]').click();
  // Letters typed right after the choice of a channel must end up in the field, even those that
  // walk elsewhere.
  await page.keyboard.type('was');
  expect(await page.locator('#chat-input').inputValue()).toBe('was');
  // Opens the menu and closes it again, so the last press was on the button and not in the field.
  for (let i = 0; i < 2; i++) await page.locator('.chat-channel').click();
  await page.keyboard.press('Enter');
  expect(await page.locator('#chat-input:focus').count()).toBe(1);
  await page.locator('.chat-channel').click();
  await page.locator('[data-channel="sales"]').click();
  await page.keyboard.press('Enter');
  expect(await page.locator('#chat-input:focus').count()).toBe(1);

  await page.locator('#chat-input').fill('ไปก่อนนะ');
  // Folding by Escape is a choice, so the resizing further down no longer opens the chat.
  await page.keyboard.press('Escape');
  expect(await isOpen()).toBe(false);
  // The key to attack doesn't press the chat's button, which has the focus.
  await page.keyboard.press('Space');
  expect(await isOpen()).toBe(false);
  await resize(600);
  await resize(800);
  expect(await isOpen()).toBe(false);

  // A tablet's keyboard, open for another field, folds it only for that time.
  await chat.click();
  await page.locator('.chat-friends').click();
  await page.locator('.friends-add input').click();
  await page.setViewportSize({ width: 1024, height: 400 });
  await expect.poll(isOpen).toBe(false);
  await page.setViewportSize({ width: 1024, height: 768 });
  await expect.poll(isOpen).toBe(true);
});
