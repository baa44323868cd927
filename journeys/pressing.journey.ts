/*
 * Bundles the pressing module into a bare page and tests which presses on a button count and which
 * are dropped as belonging to the one before. Each press that is heard adds its words to a list on
 * window and brings the next drawing, so that list tells which presses got through and what stood
 * there. Mouse and touch input mostly carries times set by the tests, while keys are sent plainly.
 * A panel has to be opened before anything is pressed, and opening one starts the list anew.
 */
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type * as Pressing from '../client/kit/pressing/press.ts';
import { useBrowser } from './browser.ts';
import { fingersOn, thumbOn } from './fingers.ts';

const visitor = useBrowser();

/**
 * Exists only in the page, under the global name that the bundle is given; here it lends its type
 * to the functions that evaluate runs there.
 */
declare const pressing: typeof Pressing;

/** What the page shows, one drawing after each press. Pressed buttons report their names. */
interface Panel {
  /**
   * The number of presses heard so far picks the drawing, and the last one stays when they run
   * out.
   */
  drawings: readonly string[];
  /** How long the answer takes that brings the next drawing; the button is disabled meanwhile. */
  answer?: number;
}

/**
 * The fixed size keeps a button under the point that the hands press, whatever its words.
 */
const button = (deed: string, words: string, more = ''): string =>
  `<button data-deed="${deed}"${more} style="width: 200px; height: 60px">${words}</button>`;
const row = (name: string): string => `<li><strong>${name}</strong> ${button('', 'Repair')}</li>`;

async function open(page: Page, { drawings, answer = 0 }: Panel): Promise<void> {
  // addScriptTag runs a plain script, so the module is wrapped as one and its exports are put
  // under a global name, where later calls of evaluate find them.
  const { outputFiles } = await build({
    entryPoints: ['client/kit/pressing/press.ts'],
    bundle: true,
    format: 'iife',
    globalName: 'pressing',
    write: false,
  });
  await page.setContent('<main></main>');
  await page.addScriptTag({ content: outputFiles[0]!.text });
  await page.evaluate(
    ({ drawings, answer }) => {
      const region = document.querySelector('main')!;
      const heard: string[] = [];
      Object.assign(window, { heard });
      const draw = (): void => {
        // With three drawings and five presses heard, min(5, 2) keeps showing the third.
        region.innerHTML = drawings[Math.min(heard.length, drawings.length - 1)]!;
        // Lags behind the length of heard until the drawing is there, which is what the tests wait
        // for.
        Object.assign(window, { drawn: heard.length });
      };
      pressing.press(region, 'button', (pressed) => {
        // A button in a row reports the row's name as well, such as "axe Repair"; where no name
        // stands beside it, trim removes the leading space.
        heard.push(
          `${pressed.parentElement!.querySelector('strong')?.textContent ?? ''} ${pressed.textContent}`.trim(),
        );
        // With 0 the drawing follows within the press itself. With 1e6, about 17 minutes, none
        // comes during a test, which then has to release the button itself.
        if (answer) pressing.hold(pressed as HTMLButtonElement, true);
        if (answer) setTimeout(draw, answer);
        else draw();
      });
      draw();
    },
    { drawings, answer },
  );
}

/**
 * One deed at three prices: a second half that got through would be heard as "Enlarge for 20".
 */
const STEPS = [10, 20, 30].map((price) => button('enlarge', `Enlarge for ${price}`, ` data-to="${price}"`));
/**
 * Each drawing lacks one more row at the top: axe, bat, cup, dye, then bat, cup, dye, and so on.
 * The next row's button thus moves under a hand that stays where it is.
 */
const LIST = ['axe', 'bat', 'cup', 'dye'].map((_, i, all) =>
  all
    .slice(i)
    .map((name) => row(name))
    .join(''),
);
/**
 * The same rows with one data-key on all their buttons. With it even quick presses are expected to
 * count, row after row.
 */
const TAKEN = LIST.map((rows) => rows.replaceAll('<button', '<button data-key="take"'));
/**
 * The drawing stays the same for these two, so only data-once tells a press that is held back from
 * one that counts.
 */
const FOR_DIAMONDS = button('ward', 'Buy', ' data-once="diamonds"');
const FOR_GOLD = button('ward', 'Buy', ' data-once="gold"');

/**
 * Milliseconds between presses. The cases below expect DOUBLE to be too quick wherever the meaning
 * has changed, STEADY to be enough for rows and gold but not for diamonds, and SLOW to be enough
 * for diamonds.
 */
const [DOUBLE, STEADY, SLOW] = [100, 300, 600];

/**
 * A case with n gaps makes n + 1 presses. The eleven gaps of the drumming add up to 1100 ms, far
 * more than SLOW, and still only the first press may count: a press that was dropped has to
 * prolong the wait.
 */
const CASES: readonly [what: string, panel: Panel, gaps: readonly number[], heard: readonly string[]][] = [
  ['a row that has moved up', { drawings: LIST }, [DOUBLE], ['axe Repair']],
  ['a dearer step', { drawings: STEPS }, [DOUBLE], ['Enlarge for 10']],
  [
    'one that came while the answer was awaited',
    { drawings: STEPS, answer: 100 },
    [DOUBLE, DOUBLE],
    ['Enlarge for 10'],
  ],
  ['a button that says something else', { drawings: [button('', 'Free'), button('', '100 gold')] }, [DOUBLE], ['Free']],
  ['a button that counts now', { drawings: [button('', 'Take'), button('', 'Take 2')] }, [DOUBLE], ['Take', 'Take 2']],
  [
    'a menu button with news',
    { drawings: ['Mail', 'Mail · new'].map((words) => button('', words, ' data-panel="mail"')) },
    [DOUBLE],
    ['Mail', 'Mail · new'],
  ],
  ['what is paid in diamonds', { drawings: [FOR_DIAMONDS] }, [STEADY], ['Buy']],
  ['diamonds, step by step', { drawings: [FOR_DIAMONDS] }, [SLOW, SLOW], ['Buy', 'Buy', 'Buy']],
  ['drumming on what is paid in diamonds', { drawings: [FOR_DIAMONDS] }, Array(11).fill(DOUBLE), ['Buy']],
  ['what takes much gold', { drawings: [FOR_GOLD] }, [DOUBLE], ['Buy']],
  ['much gold, step by step', { drawings: [FOR_GOLD] }, [STEADY, STEADY], ['Buy', 'Buy', 'Buy']],
  [
    'one more from a row that stayed',
    { drawings: [button('buy', 'Buy'), button('buy', 'Buy')] },
    [DOUBLE, DOUBLE],
    ['Buy', 'Buy', 'Buy'],
  ],
  ['one row after another', { drawings: LIST }, [STEADY, STEADY], ['axe Repair', 'bat Repair', 'cup Repair']],
  ['after one that was held back', { drawings: LIST }, [DOUBLE, STEADY], ['axe Repair', 'bat Repair']],
  ['whatever comes next', { drawings: TAKEN }, [DOUBLE, DOUBLE], ['axe Repair', 'bat Repair', 'cup Repair']],
];

/** By a clock that nobody sets: a machine may correct its own while the presses go on. */
const now = (): number => performance.now();

/** A time for the browser, in seconds: it reckons by the machine's clock as that stands when the press arrives. */
const stamp = (at: number): number => (at - now() + Date.now()) / 1000;

type Hand = 'mouse' | 'touch';
/**
 * The time is in milliseconds on the clock of now; the hands convert it with stamp when they send.
 */
type Move = (at: number) => Promise<unknown>;

/** Presses by mouse or touch, with its time: a busy machine delivers the second half of a double press late. */
async function handOn(page: Page, hand: Hand): Promise<Move & Record<'down' | 'up', Move>> {
  // Playwright's own mouse and touchscreen take no time for an event, so the presses go through
  // the browser's protocol.
  const devices = await page.context().newCDPSession(page);
  const place = { x: 100, y: 40 };
  const touch =
    (type: 'touchStart' | 'touchEnd', touchPoints: (typeof place)[]): Move =>
    (at) =>
      devices.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: stamp(at) });
  // The second press of a pair says clickCount 1 too, so the browser doesn't announce it to the
  // page as a double click.
  const click =
    (type: 'mousePressed' | 'mouseReleased'): Move =>
    (at) =>
      devices.send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount: 1, timestamp: stamp(at) });
  // A touchEnd has to come without points, whereas the mouse names its place for both halves.
  const [down, lift] =
    hand === 'touch'
      ? [touch('touchStart', [place]), touch('touchEnd', [])]
      : [click('mousePressed'), click('mouseReleased')];
  // The browser errs a little with each time: lifted at once, a hand may seem to lift before it has pressed.
  const up: Move = (at) => lift(at + 50);
  // Callable for a whole press, with down and up for its halves. Both halves are sent at once,
  // without waiting for the first to be answered.
  return Object.assign((at: number) => Promise.all([down(at), up(at)]), { down, up });
}

/**
 * A copy of the list as it stands: a press that is still on its way is missing from it.
 */
const heardBy = (page: Page): Promise<string[]> =>
  page.evaluate(() => (window as unknown as { heard: string[] }).heard);

test.each(['mouse', 'touch'] as const)(
  'a press by %s counts unless it is the second half of one that meant something else',
  async (hand) => {
    const page = await (await visitor({ hasTouch: hand === 'touch' })).newPage();
    const press = await handOn(page, hand);
    // Gathered over all cases and compared once, so that a failure shows them side by side.
    const results: Record<string, string[]> = {};
    for (const [what, panel, gaps] of CASES) {
      await open(page, panel);
      let at = now();
      await press(at);
      for (const gap of gaps) {
        await page.waitForTimeout(gap);
        // A busy machine draws late, and until then the press would rightly count.
        if (!panel.answer) await page.waitForFunction('drawn === heard.length');
        // A double press is dated by plan: if the first says 1000, the second says 1100, though
        // the drawing may have taken 400 ms. For the longer gaps the real time will do, as the
        // wait lasts at least that long.
        at = gap === DOUBLE ? at + gap : now();
        await press(at);
      }
      results[what] = await heardBy(page);
    }
    expect(results).toEqual(Object.fromEntries(CASES.map(([what, , , heard]) => [what, heard])));
  },
);

test('a double tap means one thing, even if a slow phone hears of both taps before the first click', async () => {
  const page = await (await visitor({ hasTouch: true })).newPage();
  const press = await handOn(page, 'touch');
  await open(page, { drawings: LIST });
  await page.evaluate(() => {
    // The timer lets evaluate return before the loop blocks the page for a second, and both taps
    // arrive while it is busy.
    setTimeout(() => {
      for (const end = performance.now() + 1000; performance.now() < end;);
    });
  });
  const at = now();
  await Promise.all([press(at), press(at + DOUBLE)]);
  await page.waitForTimeout(500);
  expect(await heardBy(page)).toEqual(['axe Repair']);
});

test('a long press counts once: on the HUD for as long as one likes, in a panel for a second', async () => {
  const page = await (await visitor({ hasTouch: true })).newPage();
  const [thumb, fingers] = [await thumbOn(page), await fingersOn(page)];
  // The first two points lie on the two buttons, one below the other, and the third on empty
  // ground.
  const [strike, run, ground] = [
    { x: 100, y: 40 },
    { x: 100, y: 110 },
    { x: 500, y: 400 },
  ];
  // Two entries for each gesture: what counted under the class game-shell, then what counted under
  // drawer.
  const heard: Record<string, string[]> = {};
  const after = async (what: string, work: () => Promise<void>): Promise<void> => {
    for (const place of ['game-shell', 'drawer']) {
      await open(page, { drawings: [button('strike', 'Strike') + button('run', 'Run')] });
      await page.evaluate((place) => {
        const main = document.querySelector('main')!;
        main.className = place;
        // The grid puts the buttons below one another. Without touchAction the browser could take
        // a moving finger for scrolling and cancel the touch.
        Object.assign(main.style, { display: 'grid', touchAction: 'none' });
      }, place);
      await work();
      // Leaves time for a press that comes late or once too often, so that it shows in the list.
      await page.waitForTimeout(STEADY);
      // No press at all becomes an empty string, and two would read "Strike,Strike".
      (heard[what] ??= []).push((await heardBy(page)).join());
    }
  };
  const lie =
    (ms: number, end = strike) =>
    async (): Promise<void> => {
      thumb.press(strike);
      await page.waitForTimeout(ms);
      // Compared by identity, so by default the thumb stays put. The slip to 150, 40 ends on the
      // same button, the slide on the one below.
      if (end !== strike) await thumb.slide(end);
      thumb.lift();
    };
  // The other finger is there before the press and leaves after it, so the press is at no time the
  // only touch.
  const lieBeside = (ms: number) => async (): Promise<void> => {
    await fingers.put('other', ground);
    await fingers.put('this', strike);
    await page.waitForTimeout(ms);
    await fingers.lift('this');
    await fingers.lift('other');
  };
  // Here the other finger moves 60 pixels during the press and leaves first. On the HUD this
  // mustn't cost the press, in a panel it does.
  const lieBesideSwipe = async (): Promise<void> => {
    await fingers.put('other', ground);
    await fingers.put('this', strike);
    await fingers.put('other', { x: ground.x - 60, y: ground.y });
    await fingers.lift('other');
    await fingers.lift('this');
  };
  await after('a tap', lie(50));
  await after('0.7 seconds', lie(700));
  await after('1.3 seconds', lie(1300));
  await after('a finger that slips', lie(50, { x: 150, y: 40 }));
  await after('a finger that slides to the next button', lie(700, run));
  // From here on the thumb would be a mouse.
  await after('0.7 seconds beside another finger', lieBeside(700));
  await after('1.3 seconds beside another finger', lieBeside(1300));
  await after('beside a finger that swipes', lieBesideSwipe);
  expect(heard).toEqual({
    'a tap': ['Strike', 'Strike'],
    '0.7 seconds': ['Strike', 'Strike'],
    '1.3 seconds': ['Strike', ''],
    'a finger that slips': ['Strike', ''],
    'a finger that slides to the next button': ['', ''],
    '0.7 seconds beside another finger': ['Strike', 'Strike'],
    '1.3 seconds beside another finger': ['Strike', ''],
    'beside a finger that swipes': ['Strike', ''],
  });
});

test('a quick press counts only where the player knows what stands there', async () => {
  const page = await (await visitor()).newPage();
  const press = await handOn(page, 'mouse');
  const moments: Record<string, Move> = {
    // The second press is as quick as in a double press, but the key between them makes it count,
    // for the row that has moved up.
    async 'after a key'(at) {
      await press(at);
      await page.keyboard.press('Shift');
      await press(at + DOUBLE);
    },
    async 'at another place'(at) {
      await press(at);
      // The list is bat, cup, dye by then, and this point lies on its third row.
      await page.mouse.click(100, 130);
    },
    // It began before the page showed what the first one had done.
    async 'on a slow page'(at) {
      // Each click keeps the page busy for 600 ms, twice the gap between the presses. On a quick
      // page the second would count, as the case of one row after another shows.
      await page.evaluate(() =>
        document.addEventListener('click', () => {
          for (const end = performance.now() + 600; performance.now() < end;);
        }),
      );
      await Promise.all([press(at), press(at + STEADY)]);
    },
    async 'on a price that came while one drummed'(at) {
      // Replaces the list that the loop has opened. The presses come at 0, 100 and 200 ms: the
      // second meets a button that is held, the third a new price, and neither may count.
      await open(page, { drawings: [button('ward', 'Free')], answer: 1e6 });
      for (const gap of [0, DOUBLE]) await press(at + gap);
      // outerHTML carries the old button's attributes over to the new one, a disabled state
      // included, so hold has to release it afterwards.
      await page.locator('button').evaluate((free) => (free.outerHTML = free.outerHTML.replace('Free', '100 gold')));
      await page.evaluate(() => pressing.hold(document.querySelector('button')!, false));
      await press(at + 2 * DOUBLE);
    },
  };
  const results: Record<string, string[]> = {};
  for (const [moment, act] of Object.entries(moments)) {
    await open(page, { drawings: LIST });
    await act(now());
    results[moment] = await heardBy(page);
  }
  expect(results).toEqual({
    'after a key': ['axe Repair', 'bat Repair'],
    'at another place': ['axe Repair', 'dye Repair'],
    'on a slow page': ['axe Repair'],
    'on a price that came while one drummed': ['Free'],
  });
});

test('the game hears that a key is let go, though it presses no button then', async () => {
  const page = await (await visitor()).newPage();
  await open(page, { drawings: [button('', 'Buy')] });
  // Space goes down before the button has the focus and comes up on it. The press is to be
  // dropped, but the event itself still has to reach a listener on window.
  await page.evaluate(() => addEventListener('keyup', ({ code }) => Object.assign(window, { lifted: code })));
  await page.keyboard.down('Space');
  await page.locator('button').focus();
  await page.keyboard.up('Space');
  expect(await page.evaluate('lifted')).toBe('Space');
  expect(await heardBy(page)).toEqual([]);
});

test.each(['mouse', 'touch', 'Space'] as const)(
  'diamonds are spent once by a double press with %s, whenever the answer comes',
  async (hand) => {
    const page = await (await visitor({ hasTouch: hand === 'touch' })).newPage();
    const { keyboard } = page;
    // The keys have the same two halves but ignore the time that each step is given.
    const { down, up } =
      hand === 'Space' ? { down: () => keyboard.down(hand), up: () => keyboard.up(hand) } : await handOn(page, hand);
    const pause = (): Promise<void> => page.waitForTimeout(STEADY);
    const answer = (): Promise<void> => page.evaluate(() => pressing.hold(document.querySelector('button')!, false));
    // What follows the first press and a pause: the answer comes before the second press, between
    // its halves or after it. The further pause in the middle case puts the presses 600 ms apart,
    // which would be enough for SLOW if the answer had come.
    const moments = {
      before: [answer, down, up],
      // Even slowly, as a press that began too early never counts.
      during: [pause, down, answer, up],
      after: [down, up, answer],
    };
    const bought: Record<string, number> = {};
    for (const [moment, steps] of Object.entries(moments)) {
      await open(page, { drawings: [FOR_DIAMONDS], answer: 1e6 });
      if (hand === 'Space') await page.locator('button').focus();
      // A busy machine is late with every step.
      let at = now();
      // Only the pauses move the time on. In the first case the presses are thus dated 0 and 300,
      // however late the machine sends them.
      for (const step of [down, up, pause, ...steps]) {
        await step(at);
        if (step === pause) at += STEADY;
      }
      bought[moment] = (await heardBy(page)).length;
      await page.waitForTimeout(SLOW);
      await down(now());
      await up(now());
      // After a proper wait a press has to count again, which rules out a button that has merely
      // gone dead.
      bought[`${moment}, and once more`] = (await heardBy(page)).length;
    }
    const once = Object.keys(moments).flatMap((moment) => [
      [moment, 1],
      [`${moment}, and once more`, 2],
    ]);
    expect(bought).toEqual(Object.fromEntries(once));
  },
);

test('keys press as often as they are pressed, whatever stands there', async () => {
  const page = await (await visitor()).newPage();
  await open(page, { drawings: STEPS });
  for (let i = 0; i < 3; i++) {
    // Each press that is heard replaces the button and its focus is lost with it, so the focus is
    // set anew for every Enter.
    await page.locator('button').focus();
    await page.keyboard.press('Enter');
  }
  expect(await heardBy(page)).toHaveLength(3);
});

test('a key pressed twice spends diamonds once, though the focus has gone on to a dearer thing', async () => {
  const page = await (await visitor()).newPage();
  await open(page, { drawings: STEPS.map((step) => step.replace('<button', '<button data-once="diamonds"')) });
  await page.evaluate(() => {
    const focus = (): void => document.querySelector('button')!.focus();
    // Moves the focus to the new button as soon as a drawing has replaced the old one, so the
    // second Enter meets the price of 20.
    new MutationObserver(focus).observe(document.querySelector('main')!, { childList: true });
    focus();
  });
  // Each pair of Enters may add one purchase, and the wait after it lets the next pair count
  // again.
  for (const bought of [1, 2]) {
    for (let i = 0; i < 2; i++) await page.keyboard.press('Enter');
    expect(await heardBy(page)).toHaveLength(bought);
    await page.waitForTimeout(SLOW);
  }
});

test('a key that is held down presses once, and nothing that comes to the focus meanwhile, but goes on writing', async () => {
  const page = await (await visitor()).newPage();
  const fields = '<form><input><button>Send</button><textarea></textarea></form>';
  await open(page, { drawings: [button('', 'Buy') + fields] });
  // Otherwise the form would navigate away when sent, and the list would be lost.
  await page.evaluate(() => document.addEventListener('submit', (event) => event.preventDefault()));
  // Playwright reports another down of a key that is still down as a repeat, so the loop plays the
  // keyboard's own repetition on whatever has the focus then. Only what this key has added to the
  // list is returned.
  const hold = async (key: string, focused: string, then = focused): Promise<string[]> => {
    const before = (await heardBy(page)).length;
    await page.locator(focused).focus();
    await page.keyboard.down(key);
    // Needed even for the same button: a press that was heard has drawn the panel anew, and the
    // focus went with the old one.
    await page.locator(then).focus();
    for (let i = 0; i < 3; i++) await page.keyboard.down(key);
    await page.keyboard.up(key);
    return (await heardBy(page)).slice(before);
  };
  const [buy, send] = ['button >> nth=0', 'form button'];
  // Enter in the input makes the browser click the form's button, hence "Send". Space presses a
  // button only when it comes up, and by then the focus is elsewhere, so nothing is heard.
  expect({
    Enter: await hold('Enter', buy),
    Space: await hold('Space', buy),
    'Enter in a field': await hold('Enter', 'input'),
    'Enter, then the next button': await hold('Enter', buy, send),
    'Space, then the next button': await hold('Space', buy, send),
    'Enter in a text, then a button': await hold('Enter', 'textarea', buy),
  }).toEqual({
    Enter: ['Buy'],
    Space: ['Buy'],
    'Enter in a field': ['Send'],
    'Enter, then the next button': ['Buy'],
    'Space, then the next button': [],
    'Enter in a text, then a button': [],
  });
  // The last case above left one line break in the text, from its first down. This hold adds four,
  // one down and three repeats, which makes five; the spaces in the input start from none and come
  // to four.
  await hold('Enter', 'textarea');
  await hold('Space', 'input');
  expect(await page.locator('textarea').inputValue()).toBe('\n'.repeat(5));
  expect(await page.locator('input').inputValue()).toBe(' '.repeat(4));
});
