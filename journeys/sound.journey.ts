/*
 * Checks which sounds a page starts, by wrapping the browser's own audio functions before the game
 * loads. The wrappers pass a file's name along from the response to the decoded sound and on to
 * its start, where it is added to a list on the window. The tests empty that list with every
 * reading, so each check sees only what has started since the one before.
 */
import { expect, test } from 'vitest';
import { mint } from '../origin/simulation/goods/bag.ts';
import { drop } from '../origin/simulation/goods/piles.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import { objectsOn } from '../shared/world/world.ts';
import { openCity, play, useBrowser } from './browser.ts';

const visitor = useBrowser();

/** Records the files of all sounds that start, and the page's audio time. */
function listenIn(): void {
  // This function is sent to the page as text, so it can use nothing from outside itself. The
  // tests read both fields by name as globals.
  const page = window as unknown as { heard: string[]; clock?: BaseAudioContext };
  page.heard = [];
  // Keyed first by the bytes of a file and then by the sound decoded from them; being weak, it
  // keeps neither in memory.
  const names = new WeakMap<object, string>();
  const { arrayBuffer } = Response.prototype;
  Response.prototype.arrayBuffer = async function () {
    const bytes = await arrayBuffer.call(this);
    // A path ending in coin.wav gives "coin"; a response that is no such file gets an empty name.
    names.set(bytes, /([^/]+)\.wav/.exec(this.url)?.[1] ?? '');
    return bytes;
  };
  const { decodeAudioData } = BaseAudioContext.prototype;
  BaseAudioContext.prototype.decodeAudioData = async function (bytes) {
    const name = names.get(bytes)!;
    // Unknown until the first file is decoded, so a test can ask for the state of the clock only
    // after a sound was heard.
    page.clock = this;
    const sound = await decodeAudioData.call(this, bytes);
    // Decoding makes a new object, and that is the only one the starting node knows, so the name
    // has to move on to it.
    names.set(sound, name);
    return sound;
  };
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (...when) {
    page.heard.push(names.get(this.buffer!)!);
    start.apply(this, when);
  };
}

/** A sound whose file loads too late is skipped, so the action is repeated until it is heard. */
const again = (act: () => unknown, heard: () => Promise<string[]>, sound: string): Promise<void> =>
  expect.poll(async () => (await act(), heard()), { interval: 1000, timeout: 100_000 }).toContain(sound);

test('the city is heard once it is touched, and a hidden page is silent', async () => {
  const guest = await visitor();
  // Has to come before the page is opened, or the game could take hold of the unwrapped functions.
  await guest.addInitScript(listenIn);
  const { page } = await play(guest, await openCity(), 'แก้ว');
  const heard = (): Promise<string[]> => page.evaluate('heard.splice(0)');
  // Imitates a change of tab, for the page really stays in front. The property must be
  // configurable, as it is defined a second time when the page is shown again.
  const hide = (hidden: boolean): Promise<unknown> =>
    page.evaluate((is) => {
      Object.defineProperty(document, 'hidden', { value: is, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, hidden);

  // Browsers hold audio back until the user has done something; a key press is enough.
  await page.keyboard.press('Shift');
  await expect.poll(heard).toContain('shelter');
  await page.locator('[data-panel="bag"]').first().click();
  await expect.poll(heard).toContain('open');
  await hide(true);
  await expect.poll(() => page.evaluate('clock.state')).toBe('suspended');
  // Throws away what started before the clock stood still, so that the half second below begins
  // with an empty list.
  await heard();
  await page.waitForTimeout(500);
  expect(await heard()).toEqual([]);
  await hide(false);
  await expect.poll(heard).toContain('shelter');

  await page.locator('.audio-launcher').click();
  await page.locator('.audio-dialog summary').last().click();
  await page.locator('[data-audio-mute]').click();
  await heard();
  await page.locator('[data-audio-test]').click();
  // Silence can't be polled for, as an empty list would pass at once; a sound gets this long to
  // appear.
  await page.waitForTimeout(300);
  expect(await heard()).toEqual([]);
  await page.locator('[data-audio-mute]').click();
  await again(() => page.locator('[data-audio-test]').click(), heard, 'coin');
});

test('what is picked up and what is bought is heard', async () => {
  const guest = await visitor();
  await guest.addInitScript(listenIn);
  const origin = await openCity();
  const { game } = origin.city;
  const { page, player } = await play(guest, origin, 'แก้ว');
  const { self } = player;
  const heard = (): Promise<string[]> => page.evaluate('heard.splice(0)');
  await page.keyboard.press('Shift');
  await expect.poll(heard).toContain('shelter');

  const street = { mapId: self.mapId, x: self.x, y: self.y };
  const keeper = objectsOn('shop-inside').find(({ id }) => id === 'shop')!;
  const counter = { ...keeper, y: keeper.y + 1 };
  // Only a change of map opens a door, so each try goes to the other side: into the shop first,
  // then back to the street.
  await again(() => warp(game, player, self.mapId === counter.mapId ? street : counter), heard, 'door');
  // The tries may have ended on either side; from here on the player must stand at the counter.
  warp(game, player, counter);
  self.coins = 5000;
  const reach = async (): Promise<string | undefined> => {
    await page.keyboard.press('f');
    return self.interaction?.id;
  };
  /** The key uses the nearest thing, which is the keeper until the page knows of the rope. */
  const findRope = async (): Promise<unknown> => {
    // Each try drops a new rope, because the one before may have been picked up without being
    // heard.
    const items = [mint(game, 'rope')];
    drop(game, self, { kind: 'loot', label: 'กอง', owner: player.id, items, locked: 1e6, life: 1e6 });
    await page.locator('#interaction-hint', { hasText: 'กอง' }).waitFor();
    return reach();
  };
  await again(findRope, heard, 'loot');
  // With the rope gone the key reaches the keeper again, and the goods can be bought.
  await expect.poll(reach).toBe('shop');
  await again(() => page.locator('[data-buy="cloth"]').click(), heard, 'coin');
});
