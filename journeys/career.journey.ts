/*
 * Plays through roles, skills and missions in a real browser while the test changes the player's
 * state directly on the server, which runs in the same process. Page and server are compared by
 * polling, because a change on one side reaches the other only after a while. The first test is
 * one long session whose steps depend on the earlier ones: the role that is applied in town gives
 * the skill that is used on the street.
 */
import { expect, onTestFinished, test } from 'vitest';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import type { Player } from '../origin/simulation/game.ts';
import { openCity, play, useBrowser } from './browser.ts';
import { shown } from './tour.ts';

const visitor = useBrowser();

/**
 * Undefined as long as the player has no career, so the polls below can begin before one exists.
 */
const career = ({ career }: Player) => career?.role;

test('a build is put together in town, and its skills are used on the street', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'มินท์');
  const { self } = player;
  // Three pieces of scrap: the skill below spends one, and the count of two afterwards shows that
  // it was spent once.
  receive(self, mintMany(origin.city.game, Array(3).fill('scrap')));

  await page.locator('[data-panel="stats"]').click();
  await page.locator('[data-role="engineer"]').first().waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('c');
  await page.locator('[data-tab="roles"]').first().press('Enter');
  await page.locator('[data-role="engineer"]').first().click();
  const name = page.locator('[data-up-field="presetName0"]');
  await page.locator('[data-up-action="applyBuild"]').click();
  await expect.poll(() => career(player)?.selected).toBe('engineer');
  await page.locator('[data-section="presets"]').click();
  // Typed key by key over more than half a second, so a panel that is redrawn meanwhile and loses
  // letters would be noticed.
  await name.pressSequentially('ช่างประจำทีม', { delay: 60 });
  expect(await name.inputValue()).toBe('ช่างประจำทีม');
  await page.locator('[data-up-action="saveRolePreset"]').first().click();
  await expect.poll(() => career(player)?.presets?.[0]?.name).toBe('ช่างประจำทีม');
  await page.getByText('บันทึกชุดแล้ว').filter({ visible: true }).first().waitFor();
  await page.keyboard.press('Escape');

  // In town the skill is refused with a message instead of being used.
  await page.keyboard.press('1');
  await page.locator('[data-role-feedback]', { hasText: 'ใช้สกิลได้ในพื้นที่ต่อสู้' }).waitFor();
  // Puts the player on the street by hand. The path is emptied so that no earlier walk goes on
  // there, and the last warp is dated a minute back.
  Object.assign(self, { mapId: 'street', x: 20, y: 7.5, lastWarp: Date.now() - 60_000, path: [] });
  Object.assign(player, { protectedUntil: 0, immortal: true });
  await shown(page, 'street');
  await page.locator('#survivor-skill-0[data-state="ready"]').waitFor();
  // The key only chooses the skill; the click on the ground says where it goes, and then the
  // cooldown begins.
  await page.keyboard.press('1');
  await page.mouse.click(660, 440);
  await page.locator('#survivor-skill-0[data-state="cooldown"]').waitFor();
  // The bar is redrawn every second, so the press goes to a position, as a player's does. It counts only once the last
  // one is answered.
  const told = page.locator('[data-role-feedback]');
  // Looks up the button's middle anew for each press, clicks there and returns what the bar then
  // tells. Polling it repeats the press until the answer is that the skill needs more time.
  const pressAgain = async (): Promise<string | null> => {
    const [x, y] = await page.evaluate(() => {
      const { left, top, width, height } = document.querySelector('#survivor-skill-0')!.getBoundingClientRect();
      return [left + width / 2, top + height / 2] as const;
    });
    await page.mouse.click(x, y);
    await page.waitForTimeout(200);
    return told.textContent();
  };
  await expect.poll(pressAgain).toContain('พร้อมอีก');
  // The repeated presses during the cooldown must not have cost any more scrap.
  expect(self.inventory.filter(({ type }) => type === 'scrap')).toHaveLength(2);

  // What a skill asks in a fight is not answered by the blows that go on.
  receive(self, mintMany(origin.city.game, ['crowbar']));
  // Changes the role on the server and counts its version up by one; the poll below waits until
  // the bar shows the new role's skill.
  Object.assign(player.career!, {
    role: { selected: 'scavenger', masteries: {} },
    version: player.career!.version + 1,
  });
  // The settings are drawn for the role that one has when they open.
  await expect.poll(() => page.locator('#survivor-skill-0').getAttribute('aria-label')).toContain('แยกของใช้');
  await page.locator('#auto-settings-button').click();
  await page.locator('.auto-skills > summary').click();
  await page.locator('[data-up-field="salvageItemIds"]:visible').selectOption({ index: 0 });
  await page.keyboard.press('Escape');
  const keys = await page.context().newCDPSession(page);
  // The time is taken here, before the confirmation opens. The Space that is sent later therefore
  // counts as struck before the player could see the question. The protocol wants seconds, hence
  // the division.
  const space = { key: ' ', code: 'Space', text: ' ', windowsVirtualKeyCode: 32, timestamp: Date.now() / 1000 };
  const salvage = page.locator('[data-up-action="confirmRoleItems"]');
  // Skills have a moment's rest between them.
  const ask = (): Promise<boolean> => page.keyboard.press('1').then(() => salvage.isVisible());
  await expect.poll(ask).toBe(true);
  await page.locator('[data-up-action="confirmRoleItems"]:focus').waitFor();
  // Space on a focused button would normally press it; this early one must leave the question
  // open.
  for (const type of ['keyDown', 'keyUp'] as const) await keys.send('Input.dispatchKeyEvent', { type, ...space });
  expect(await salvage.isVisible()).toBe(true);
  await page.waitForTimeout(1600);
  // After the pause the same key is a deliberate answer and confirms.
  await page.keyboard.press('Space');
  await salvage.waitFor({ state: 'hidden' });

  await page.keyboard.press('c');
  await page.locator('[data-tab="character"]').first().click();
  // Closing the journal removed the figure; it must be drawn again.
  await expect.poll(() => page.locator('.su-portrait [role="status"]').textContent()).toBe('');
  await page.locator('[data-tab="mission"]').first().click();
  await page.locator('#su-radio-catalog > summary').click();
  await page.locator('[data-mission="streetCourier"]').first().click();
  // Enemies would interrupt the work.
  for (const place of origin.city.game.places.values()) place.enemies.length = 0;
  // The wait for the next round runs down, though the list of difficulties keeps the focus after a choice.
  player.career!.radio = { readyAt: origin.city.game.time + 4000 };
  await page.getByText('เริ่มได้อีก').waitFor();
  await page.locator('[data-up-field="radioTier"]').focus();
  // A click waits until the button is enabled, so it gets through only if the countdown goes on
  // while the list has the focus.
  await page.locator('[data-up-action="startRadioMission"]').click();
  await page.locator('[data-up-action="radioWork"]').first().click();
  await page.getByText('ผู้ถือ:').waitFor();
});

test('in English a build has an English name, and a price for it is told as one', async () => {
  const { page, player } = await play(await visitor({ locale: 'en-GB' }), await openCity(), 'Mint');
  await page.keyboard.press('c');
  await page.locator('[data-tab="roles"]').first().click();
  await page.locator('[data-section="branches"]').click();
  await page.locator('.su-chip', { hasText: 'Damage reduction -6%' }).waitFor();
  await page.locator('[data-section="presets"]').click();
  // No name was typed, so the build gets the default one in the page's language.
  await page.locator('[data-up-action="saveRolePreset"]').first().click();
  await expect.poll(() => career(player)?.presets?.[0]?.name).toBe('Build 1');
});

test('whoever reads the journal stays on their line while health and skills tick', async () => {
  const { page, player } = await play(await visitor(), await openCity(), 'มินท์');
  const { self } = player;
  let beat = 0;
  const ticking = setInterval(() => {
    // Health runs from 40 to 89 and round again: beat 49 gives 89, beat 50 gives 40. Each tick
    // thus changes something that the journal shows.
    self.hp = 40 + ((beat += 1) % 50);
    self.skills.combat! += 1;
  }, 100);
  onTestFinished(() => clearInterval(ticking));
  await page.keyboard.press('c');
  await page.locator('.mastery').first().waitFor();
  const [top, stayed] = await page.evaluate(async () => {
    const content = document.querySelector('[data-up-content]')!;
    // The cards are kept from before the wait. If the journal replaced them instead of updating
    // them, they would no longer be connected to the page.
    const cards = [...content.querySelectorAll('.mastery')];
    content.scrollTop = 300;
    await new Promise((read) => setTimeout(read, 3000));
    return [content.scrollTop, cards.every(({ isConnected }) => isConnected)] as const;
  });
  // Three seconds hold about thirty ticks; more than twenty prove that the journal really had
  // changes to cope with.
  expect([top, stayed, beat > 20]).toEqual([300, true, true]);
});
