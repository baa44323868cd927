import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type * as Pressing from '../client/kit/press.ts';
import { useBrowser } from './browser.ts';

const visitor = useBrowser();

declare const pressing: typeof Pressing;

/** What stands on the page, each time something was pressed the next of them; pressed buttons say what they are. */
interface Panel {
  drawings: readonly string[];
  /** How long the answer takes that brings the next drawing, with the button out of use. */
  answer?: number;
}

const button = (deed: string, words: string, more = ''): string =>
  `<button data-deed="${deed}"${more} style="width: 200px; height: 60px">${words}</button>`;
const row = (name: string): string => `<li><strong>${name}</strong> ${button('', 'Repair')}</li>`;

async function open(page: Page, { drawings, answer = 0 }: Panel): Promise<void> {
  const { outputFiles } = await build({
    entryPoints: ['client/kit/press.ts'],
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
      const draw = (): void => void (region.innerHTML = drawings[Math.min(heard.length, drawings.length - 1)]!);
      pressing.press(region, 'button', (pressed) => {
        heard.push(
          `${pressed.parentElement!.querySelector('strong')?.textContent ?? ''} ${pressed.textContent}`.trim(),
        );
        if (answer) pressing.hold(pressed as HTMLButtonElement, true);
        setTimeout(draw, answer);
      });
      draw();
    },
    { drawings, answer },
  );
}

const STEPS = [10, 20, 30].map((price) => button('enlarge', `Enlarge for ${price}`, ` data-to="${price}"`));

const CASES: readonly [what: string, panel: Panel, gaps: readonly number[], heard: readonly string[]][] = [
  ['a row that has moved up', { drawings: [row('axe') + row('bat'), row('bat')] }, [100], ['axe Repair']],
  ['a dearer step', { drawings: STEPS }, [100], ['Enlarge for 10']],
  ['one that came while the answer was awaited', { drawings: STEPS, answer: 100 }, [50, 150], ['Enlarge for 10']],
  ['a button that says something else', { drawings: [button('', 'Free'), button('', '100 gold')] }, [100], ['Free']],
  ['what is paid in diamonds', { drawings: [button('ward', 'Buy', ' data-once="true"')] }, [100, 100], ['Buy']],
  [
    'one more from a row that stayed',
    { drawings: [button('buy', 'Buy'), button('buy', 'Buy')] },
    [120, 120],
    ['Buy', 'Buy', 'Buy'],
  ],
  ['whoever has looked again', { drawings: STEPS }, [800], ['Enlarge for 10', 'Enlarge for 20']],
];

test.each(['mouse', 'touch'] as const)(
  'the second press of two, by %s, means what the first one meant',
  async (hand) => {
    const page = await (await visitor({ hasTouch: hand === 'touch' })).newPage();
    const press = (): Promise<void> => (hand === 'touch' ? page.touchscreen.tap(100, 40) : page.mouse.click(100, 40));
    const results: Record<string, string[]> = {};
    for (const [what, panel, gaps] of CASES) {
      await open(page, panel);
      await press();
      for (const gap of gaps) {
        await page.waitForTimeout(gap);
        await press();
      }
      results[what] = await page.evaluate(() => (window as unknown as { heard: string[] }).heard);
    }
    expect(results).toEqual(Object.fromEntries(CASES.map(([what, , , heard]) => [what, heard])));
  },
);

test('keys press as often as they are pressed, whatever stands there', async () => {
  const page = await (await visitor()).newPage();
  await open(page, { drawings: STEPS });
  for (let i = 0; i < 3; i++) {
    await page.locator('button').focus();
    await page.keyboard.press('Enter');
  }
  expect(await page.evaluate(() => (window as unknown as { heard: string[] }).heard)).toHaveLength(3);
});
