/*
 * Plays with keys, mouse and fingers, and compares the commands that leave the page with what
 * happens to the player in the city. Requests tell what the page understood, while the player's
 * record tells what came of it; polls join the two, as the city hears of a gesture a little later.
 * Fingers have names: putting one that is already down moves it, and it stays down until it is
 * lifted, so the order of these calls is itself what is tested. Players, maps and enemies are
 * often set directly in the simulation to reach a situation quickly.
 */
import { expect, onTestFinished, test } from 'vitest';
import { careerOf } from '../origin/simulation/careers/career.ts';
import { garageOf } from '../origin/simulation/garage/record.ts';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import type { Point } from '../shared/types/world.ts';
import { emptyStreets, openCity, play, useBrowser } from './browser.ts';
import { fingersOn } from './fingers.ts';
import { shown } from './tour.ts';

const visitor = useBrowser();

test('keys, presses and the wheel mean what they say', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'เมย์');
  emptyStreets(origin);
  const sent: string[] = [];
  page.on('request', (request) => {
    // Requests without a body give null, hence the empty object. Steering is noted by its
    // direction, as in "0 -1", and other commands by their type.
    const { type, x, y } = (request.postDataJSON() ?? {}) as { type?: string; x?: number; y?: number };
    if (type === 'keys') sent.push(`${x} ${y}`);
    else if (type) sent.push(type);
  });
  // Returns what was sent since the last call and empties the list.
  const saidSince = (): string[] => sent.splice(0);

  // Up and right on the screen is north on the map. A held direction is sent again every second, and its end once.
  const turned = Date.now();
  await Promise.all([page.keyboard.down('w'), page.keyboard.down('d')]);
  // On a busy machine it may be sent late, but never too early.
  await expect.poll(() => sent.length).toBeGreaterThan(2);
  // The third message is the first repetition, so it can't come before a full second has passed.
  expect(Date.now() - turned).toBeGreaterThanOrEqual(1000);
  // The first key alone gives -0.5 -0.5; the second adds 0.5 -0.5, which makes 0 -1. The third
  // entry repeats that direction.
  expect(saidSince().slice(0, 3)).toEqual(['-0.5 -0.5', '0 -1', '0 -1']);
  // Clicks the ground while both keys are held. The same spot makes the player walk in the loop
  // below, but here no "move" may appear.
  await page.mouse.click(500, 560);
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  await expect.poll(() => player.self.walking).toBe(false);
  // A set, because the stop may be sent more than once. Apart from the held direction nothing else
  // may have been said.
  expect(new Set(saidSince().filter((said) => said !== '0 -1'))).toEqual(new Set(['0 0']));
  await page.keyboard.up('w');
  await page.keyboard.up('d');

  // A small movement of the finger is still a press; a longer one draws and does nothing. Stopping may be sent again.
  const meant = (): string[] => sent.filter((said) => said !== '0 0');
  // The limit lies between these two: 12 pixels still count as a press, 13 don't.
  for (const [slip, said] of [
    [13, []],
    [12, ['move']],
  ] as const) {
    // The whole list is compared, so what still follows from the step before must have been sent
    // and thrown away first.
    await page.waitForTimeout(800);
    saidSince();
    await page.mouse.move(500, 560);
    await page.mouse.down();
    await page.mouse.move(500 + slip, 560);
    await page.mouse.up();
    // An empty list would match at once; an unwanted command gets time to show up.
    await page.waitForTimeout(200);
    await expect.poll(meant, { message: `${slip} pixels` }).toEqual(said);
  }

  // The bag closes when the player walks.
  await page.locator('#bag-shortcut').click();
  await page.locator('#drawer').waitFor();
  // Held for a moment, so that it is a short walk.
  await page.keyboard.press('a', { delay: 200 });
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  expect(saidSince()).toContain('-0.5 0.5');

  // A window that opened during the walk has the focus when the key is let go.
  await page.keyboard.down('d');
  await page.locator('#auto-settings-button').click();
  await page.locator('.auto-settings-dialog').waitFor();
  // Only a stop sent from here on counts for the check below.
  saidSince();
  await page.keyboard.up('d');
  await expect.poll(saidSince).toContain('0 0');
  await page.keyboard.press('Escape');

  await page.mouse.move(500, 400);
  const zoom = (): Promise<string | null> => page.evaluate(() => localStorage.getItem('vesperun:ui:world-zoom'));
  // Twenty turns go well past the end in both directions, so what is stored is the limit itself:
  // 3.3 when near, 0.65 when far away.
  for (const [turn, limit] of [
    [-400, '3.3'],
    [400, '0.65'],
  ] as const) {
    for (let i = 0; i < 20; i += 1) await page.mouse.wheel(0, turn);
    await expect.poll(zoom).toBe(limit);
  }

  // Two fingers on a touchpad leave the page as it is.
  const devices = await page.context().newCDPSession(page);
  const { x, y } = (await page.locator('#player-card').boundingBox())!;
  const place = { x: x + 20, y: y + 20 };
  await devices.send('Input.synthesizePinchGesture', { ...place, scaleFactor: 2, gestureSourceType: 'mouse' });
  // The browser's own magnification must not have changed, though the gesture asked for twice the
  // size.
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1);

  // A room may be seen from farther away, also after F5, but the street outside not.
  const room = { mapId: 'pharmacy-inside', x: 5, y: 6 };
  warp(origin.city.game, player, room);
  await shown(page, room.mapId);
  for (let i = 0; i < 5; i += 1) await page.mouse.wheel(0, 400);
  await expect.poll(zoom).toBe('0.25');
  await page.reload();
  await shown(page, room.mapId);
  await page.mouse.wheel(0, -100);
  // One small turn from 0.25 leads to about 0.29. Had the reload put the view back to the limit of
  // the street, the number would be above 0.65.
  await expect.poll(async () => Number(await zoom())).toBeCloseTo(0.29);
  warp(origin.city.game, player, { mapId: 'shelter', x: 5, y: 6 });
  // The wheel isn't touched again: going outside alone brings the view back to the nearer limit.
  await expect.poll(zoom).toBe('0.65');
});

test('one thumb steers while the other strikes, whichever comes and goes first', async () => {
  const origin = await openCity();
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };
  const { page, player } = await play(await visitor(phone), origin, 'เมย์');
  emptyStreets(origin);
  const { mapId, x, y } = player.self;
  const home = { mapId, x, y };
  // Counts the attacks that the page asks for, whether or not they hit anything.
  let strikes = 0;
  page.on('request', (request) => {
    if (request.postDataJSON()?.type === 'attack') strikes++;
  });
  const fingers = await fingersOn(page);
  // Lays the finger on the middle of an element and leaves it there. The place is measured each
  // time, as buttons move with the size of the window.
  const put = async (selector: string): Promise<void> => {
    const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
    await fingers.put('right', { x: x + width / 2, y: y + height / 2 });
  };
  const tap = async (selector: string): Promise<void> => {
    await put(selector);
    await fingers.lift('right');
  };
  // Touching alone gives no direction; the second call drags the same finger 40 pixels to the
  // right, and that starts the walk.
  const steer = async (): Promise<void> => {
    await fingers.put('left', { x: 70, y: 700 });
    await fingers.put('left', { x: 110, y: 700 });
    await expect.poll(() => player.self.walking).toBe(true);
  };

  await steer();
  for (let i = 1; i <= 3; i++) {
    await tap('#attack-button');
    await expect.poll(() => strikes).toBe(i);
  }
  // What has no button isn't pressed, nor does it zoom.
  await tap('#player-card .vital-hp');
  // The finger stays on the button while the steering thumb is lifted and put down again. The
  // strike counts only when this finger is lifted, which makes it the fourth.
  await put('#attack-button');
  await expect.poll(() => player.self.walking).toBe(true);
  await fingers.lift('left');
  await expect.poll(() => player.self.walking).toBe(false);
  await steer();
  await fingers.lift('right');
  await expect.poll(() => strikes).toBe(4);

  await tap('#bag-shortcut');
  // The open bag ends the walk although the left thumb is still down; that thumb is used again
  // after closing, without having been lifted.
  await expect.poll(() => player.self.walking).toBe(false);
  await tap('.drawer-close');
  await page.locator('#drawer').waitFor({ state: 'hidden' });
  // The thumb goes on when it moves.
  await fingers.put('left', { x: 70, y: 660 });
  await expect.poll(() => player.self.walking).toBe(true);
  // A keyboard that slides away moves nothing under it.
  await page.setViewportSize({ width: 390, height: 780 });
  await tap('#attack-button');
  await expect.poll(() => strikes).toBe(5);
  expect(player.self.walking).toBe(true);
  await page.setViewportSize(phone.viewport);
  // Nor does a gate stop it.
  warp(origin.city.game, player, { mapId: 'market', x: 14, y: 12 });
  await shown(page, 'market');
  // The thumb hasn't moved since before the gate, so the walk must go on by itself on the new map.
  await expect.poll(() => player.self.walking).toBe(true);
  await fingers.lift('left');
  await expect.poll(() => player.self.walking).toBe(false);
  warp(origin.city.game, player, home);
  // A locator looks only twice a second, and would miss a quick loading.
  await page.waitForFunction(() => document.querySelector('[data-map-loading]'));
  // One that lies still while a map loads doesn't tap.
  await fingers.put('left', { x: 70, y: 700 });
  await shown(page, home.mapId);
  await fingers.lift('left');
  // A tap wrongly taken for an order to walk would show within this time.
  await page.waitForTimeout(300);
  expect(player.self.walking).toBe(false);

  // While it only rests there, the other one walks by taps, and may slip.
  await fingers.put('left', { x: 70, y: 700 });
  await fingers.put('right', { x: 250, y: 350 });
  await fingers.put('right', { x: 264, y: 350 });
  await fingers.lift('right');
  await tap('#attack-button');
  // The sixth strike: three taps, one that was held, one in the lower window and this one.
  await expect.poll(() => strikes).toBe(6);
  expect(player.self.walking).toBe(false);
  // Lifted where it was put down, so this is a plain tap, and the player walks there although the
  // left finger still rests on the screen.
  await fingers.put('right', { x: 190, y: 530 });
  await fingers.lift('right');
  await expect.poll(() => player.self.walking).toBe(true);
  await fingers.lift('left');

  // Two fingers on the ground zoom, wherever they are.
  await fingers.put('left', { x: 140, y: 520 });
  await fingers.put('right', { x: 200, y: 400 });
  await fingers.put('right', { x: 250, y: 350 });
  await fingers.put('left', { x: 120, y: 540 });
  await fingers.put('right', { x: 300, y: 300 });
  await expect.poll(() => player.self.walking).toBe(false);
  await fingers.lift('left');
  await fingers.lift('right');
  // Nothing is stored until the view is zoomed, so finding a value here shows that these two
  // fingers did it, and that no earlier gesture was needed.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('vesperun:ui:world-zoom'))).toBeTruthy();
  expect(strikes).toBe(6);
});

test('a keeper across the room is served by a press on their name, and by the button for what is near', async () => {
  const origin = await openCity();
  const { page, player } = await play(await visitor(), origin, 'ฟ้า');
  const room = { mapId: 'petShop-inside', x: 6, y: 7 };
  // Allows 20 seconds, as the player has to cross the room before the talk begins.
  const served = (): Promise<void> =>
    expect.poll(() => player.self.interaction?.id, { timeout: 20_000 }).toBe('petShop');
  warp(origin.city.game, player, room);
  await page.locator('#map-number', { hasText: '11' }).waitFor();
  await expect.poll(() => player.self.opening).toBe(false);
  // The click below aims at a fixed pixel, so the room must be drawn and the view at rest.
  await page.waitForTimeout(500);
  // He stands 3.3 tiles to the north, and his name hangs above his head.
  await page.mouse.click(765, 263);
  await served();
  await page.locator('#drawer').waitFor();
  await page.keyboard.press('Escape');
  // The talk must be over, or the second check would be met by the first one.
  await expect.poll(() => player.self.interaction).toBe(null);
  // From the far corner and with one's back to him he is not seen.
  Object.assign(player.self, room, { x: 10, y: 10, facing: Math.PI / 4 });
  await page.waitForTimeout(1500);
  await page.locator('#nearby-button').click();
  await served();
});

test('whoever steers with one thumb aims and chooses an enemy with the other, and walks on', async () => {
  const origin = await openCity();
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };
  const { page, player } = await play(await visitor(phone), origin, 'เมย์');
  const { self } = player;
  // Each skill used here takes one scrap, so the count tells how many have worked: nine, then
  // eight, then seven.
  receive(self, mintMany(origin.city.game, Array(9).fill('scrap')));
  const scrap = (): number => self.inventory.filter(({ type }) => type === 'scrap').length;
  careerOf(player).role = { selected: 'engineer', masteries: {} };
  // The role is written straight into the record, so its version is raised by hand too.
  careerOf(player).version += 1;
  Object.assign(self, { mapId: 'street', x: 15.5, y: 16, lastWarp: Date.now() - 60_000, path: [] });
  Object.assign(player, { protectedUntil: 0, immortal: true });
  await shown(page, 'street');
  const place = [...origin.city.game.places.values()].find(({ players }) => players.includes(player))!;
  const enemy = place.enemies[0]!;
  // With a single enemy left there is no doubt which one a tap can choose.
  place.enemies = [enemy];
  // It keeps beside the player, on the right.
  const follow = setInterval(() => Object.assign(enemy.body, { x: self.x + 1.2, y: self.y - 1.2 }), 20);
  // Runs even when a check fails, so the timer can't outlive the test.
  onTestFinished(() => clearInterval(follow));

  const sent: string[] = [];
  page.on('request', (request) => {
    const { type, x, y } = (request.postDataJSON() ?? {}) as { type?: string; x?: number; y?: number };
    if (type) sent.push(type === 'keys' ? `${x} ${y}` : type);
  });
  const fingers = await fingersOn(page);
  const tap = async (finger: string, at: Point): Promise<void> => {
    await fingers.put(finger, at);
    await fingers.lift(finger);
  };
  const use = async (slot: number): Promise<void> => {
    const { x, y } = (await page.locator(`#survivor-skill-${slot}`).boundingBox())!;
    await tap('right', { x: x + 20, y: y + 20 });
  };
  /** Taps until it has worked, as the page may still be busy. */
  const tapUntil = (finger: string, at: Point, told: () => unknown): ReturnType<typeof expect.poll> =>
    expect.poll(async () => {
      await tap(finger, at);
      return told();
    });

  await fingers.put('left', { x: 70, y: 700 });
  await fingers.put('left', { x: 70, y: 660 });
  await expect.poll(() => self.walking).toBe(true);
  // The listener goes on writing to this same array, so it is emptied in place.
  sent.length = 0;
  await tapUntil('right', { x: 270, y: 410 }, () => self.target).toBe(enemy.body.id);
  // Neither a tap on the ground nor a drag across it keeps them from their way.
  await tap('right', { x: 100, y: 300 });
  await fingers.put('right', { x: 200, y: 400 });
  await fingers.put('right', { x: 300, y: 300 });
  await fingers.lift('right');
  // None of these may be sent: a stop, a walk to a point or a talk would each take the player from
  // the steered way.
  expect(sent.filter((said) => ['0 0', 'move', 'interact'].includes(said))).toEqual([]);
  // To aim they stand still, with the thumb where it was.
  await use(0);
  // The skill is chosen once and only the aiming tap is repeated.
  await tapUntil('right', { x: 195, y: 440 }, scrap).toBe(8);
  expect(self.walking).toBe(false);
  // Moving the resting thumb is enough to walk again; it was never lifted.
  await fingers.put('left', { x: 70, y: 740 });
  await expect.poll(() => self.walking).toBe(true);
  await fingers.lift('left');

  // The thumb that steered may aim as well. Skills have a moment's rest between them.
  await expect
    .poll(async () => {
      // Choosing is part of the repeated step here, because a skill that still rests would not
      // react to the first try.
      await use(1);
      await tap('left', { x: 140, y: 520 });
      return scrap();
    })
    .toBe(7);
});

test('the thumb that walks on undoes neither Auto nor a technique', async () => {
  const origin = await openCity();
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } };
  const { page, player } = await play(await visitor(phone), origin, 'เมย์');
  const { self, auto } = player;
  Object.assign(self, { mapId: 'street', x: 15.5, y: 16, lastWarp: Date.now() - 60_000, path: [] });
  Object.assign(player, { protectedUntil: 0, immortal: true });
  await shown(page, 'street');
  const place = [...origin.city.game.places.values()].find(({ players }) => players.includes(player))!;
  const enemy = place.enemies[0]!;
  place.enemies = [enemy];
  // Close beside the player, so that the technique can strike it without any steering towards it.
  const follow = setInterval(() => Object.assign(enemy.body, { x: self.x + 0.8, y: self.y }), 20);
  onTestFinished(() => clearInterval(follow));

  const fingers = await fingersOn(page);
  const walk = async (): Promise<void> => {
    await fingers.put('left', { x: 70, y: 700 });
    await fingers.put('left', { x: 70, y: 660 });
    await expect.poll(() => self.walking).toBe(true);
  };
  const tapAndWalkOn = async (selector: string): Promise<void> => {
    const { x, y } = (await page.locator(selector).boundingBox())!;
    await fingers.put('right', { x: x + 20, y: y + 20 });
    await fingers.lift('right');
    // The stop may be short, so it is looked for every 10 milliseconds.
    await expect.poll(() => self.walking, { interval: 10 }).toBe(false);
    // The thumb, down since the walk began, slides on in the same direction. This is the movement
    // that must not undo what the button started.
    for (const y of [640, 620]) await fingers.put('left', { x: 70, y });
  };

  await walk();
  await tapAndWalkOn('#auto-attack-button');
  await expect.poll(() => auto.enabled).toBe(true);
  await fingers.put('left', { x: 70, y: 660 });
  await page.waitForTimeout(300);
  expect(auto.enabled).toBe(true);
  await fingers.lift('left');
  // Lifting the thumb and putting it down anew is a fresh decision to steer, and that does end
  // Auto.
  await walk();
  expect(auto.enabled).toBe(false);

  const struck = (): boolean => enemy.body.hp! < enemy.body.maxHp!;
  // Auto may have wounded the enemy already; from full health only the technique's own hit counts.
  enemy.body.hp = enemy.body.maxHp;
  await tapAndWalkOn('#survivor-weapon-skill');
  await expect.poll(struck).toBe(true);
  // The thumb is still down, so the walk resumes once the technique is done.
  await expect.poll(() => self.walking).toBe(true);
  await fingers.lift('left');
});

test('the rest that B offers is taken with Enter, and whoever looks at their ride keeps their place while it runs down', async () => {
  const { page, player } = await play(await visitor(), await openCity(), 'บัว');
  await page.keyboard.press('b');
  // Enter goes to whatever has the focus, so the menu must have taken it first.
  await page.locator('.emote-menu button:focus').waitFor();
  await page.keyboard.press('Enter');
  await expect.poll(() => player.self.resting?.phase).toBe('sitting');

  const garage = Object.assign(garageOf(player), { miniOwned: true, miniTiles: 800 });
  await page.locator('[data-panel="vehicles"]').first().click();
  // A handle keeps hold of this very element, whereas a locator would quietly find its
  // replacement.
  const details = await page.locator('[data-details]').elementHandle();
  garage.miniTiles = 640;
  await page.locator('.vehicle-status', { hasText: '640' }).waitFor();
  // An element that was drawn anew is no longer connected. Still being so after the number changed
  // to 640 shows that the panel was updated in place.
  expect(await details!.evaluate(({ isConnected }) => isConnected)).toBe(true);
});
