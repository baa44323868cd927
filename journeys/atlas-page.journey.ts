/*
 * Tries both atlases on a bare page, without a running game around them. The atlas modules are
 * bundled in memory, loaded as a global and mounted with callbacks that write into one array in
 * the page, so a test presses buttons and then compares what the atlas asked for. Mounting again
 * empties that array, so an expectation covers only what happened since the last mount. The city
 * that is opened here serves style sheets and relative addresses; no player joins it.
 */
import { build } from 'esbuild';
import { expect, test } from 'vitest';
import type { WorldAtlasOptions } from '../client/map/atlas-mount.ts';
import type * as Bangkok from '../client/map/bangkok-atlas.ts';
import type * as City from '../client/map/illustrated-world-atlas.ts';
import { openCity, useBrowser } from './browser.ts';

/**
 * Both exist only inside the page: the bundle defines `atlases`, and the added script appends
 * `calls`. Functions given to `page.evaluate` run there and can name them.
 */
declare const atlases: { city: typeof City; bangkok: typeof Bangkok };
declare const calls: unknown[];

const visitor = useBrowser();

/** A page with the atlas for a player on some map; it records the journeys that the atlas asks for. */
async function atlasPage() {
  // An IIFE with a global name keeps the exports within reach of later `page.evaluate` calls;
  // `write: false` hands the code over as text and leaves no file.
  const { outputFiles } = await build({
    stdin: {
      contents: `export * as city from './client/map/illustrated-world-atlas.ts';
        export * as bangkok from './client/map/bangkok-atlas.ts';`,
      resolveDir: '.',
    },
    bundle: true,
    format: 'iife',
    globalName: 'atlases',
    write: false,
  });
  const { url } = await openCity();
  const page = await (await visitor()).newPage();
  const sheets = ['wiki', 'world-atlas-page'].map((name) => `<link rel="stylesheet" href="${url}/${name}.css" />`);
  // The content is set directly, so the page has no address of its own; the base element makes
  // relative addresses lead to the city.
  await page.setContent(`<base href="${url}/" />${sheets.join('')}<main></main>`);
  await page.addScriptTag({ content: `${outputFiles[0]!.text}; var calls = [];` });
  const show = (atlas: keyof typeof atlases, mapId: string, options: WorldAtlasOptions = {}) =>
    page.evaluate(
      ([name, at, wanted]) => {
        calls.length = 0;
        atlases[name].mountWorldAtlas(
          document.querySelector('main')!,
          () => ({ self: { mapId: at } }),
          async (...command) => void calls.push(command),
          () => calls.push('close'),
          (id) => calls.push(id),
          undefined,
          wanted,
        );
      },
      [atlas, mapId, options] as const,
    );
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  return { page, show, press, asked: () => page.evaluate(() => calls) };
}

test('on a page both atlases lead a player on, only tell a reader, and show the way to the dungeon', async () => {
  const { page, show, press, asked } = await atlasPage();
  const button = (name: string) => page.getByRole('button', { name });
  // The order counts: the map closes before the journey is asked for. A command is recorded as the
  // array of its arguments, a close as a plain string.
  const toHospital = ['close', ['travel', { destination: 'hospital' }]];
  const toDungeon = [
    'close',
    ['travel', { destination: 'khlongtoei', target: { x: expect.any(Number), y: expect.any(Number) } }],
  ];

  await show('city', 'street');
  await press('พื้นที่อันตราย');
  expect(await page.locator('.story-results').getByRole('button', { name: 'ถนนประเวศ' }).count()).toBe(0);
  await page.locator('.story-results').getByRole('button', { name: 'โรงพยาบาล' }).click();
  await press('เดินตามเส้นทางนี้ →');
  expect(await asked()).toEqual(toHospital);

  // For a reader the atlas offers no walk, and looking inside a place passes on its id alone,
  // without a close or a travel command.
  await show('city', 'shelter', { wiki: true });
  await page.locator('[data-pin="hospital"]').click();
  expect(await button('เดินตามเส้นทางนี้').count()).toBe(0);
  await press('ดูภายในพื้นที่');
  expect(await asked()).toEqual(['hospital']);

  await show('city', 'street', { dungeons: true });
  await page.getByText('1 ดันเจี้ยน').waitFor();
  expect(await page.locator('.story-pin:enabled').count()).toBe(1);
  await press('เดินไปทางเข้าทันที');
  expect(await asked()).toEqual(toDungeon);

  // From inside a building the route begins at its door.
  await show('bangkok', 'inn-inside');
  await page.locator('.story-pin.current[data-region="shelter"]').click();
  await page.getByText('จากตำแหน่งของคุณ · 1 Portal').waitFor();
  await page.locator('.bangkok-list').getByRole('button', { name: 'โรงพยาบาล' }).click();
  await press('เดินทางไปพื้นที่นี้');
  expect(await asked()).toEqual(toHospital);

  await show('bangkok', 'street', { dungeons: true });
  // Comparing the whole list also proves that there is just one pin.
  expect(await page.locator('.story-pin').allInnerTexts()).toEqual([expect.stringContaining('เงาซากุระ')]);
  await press('เดินไปทางเข้าทันที');
  expect(await asked()).toEqual(toDungeon);
});

test('in the encyclopedia every region has its name beside it, and no name hides a pin', async () => {
  const { page, show } = await atlasPage();
  await show('bangkok', 'shelter', { wiki: true });
  const hidden = () =>
    page.evaluate(() => {
      const box = (element: Element) => element.getBoundingClientRect();
      const pins = [...document.querySelectorAll('.story-pin')];
      return pins.flatMap((pin) => {
        const name = box(pin.querySelector('.story-label')!);
        // A name hides a pin when the middle of that pin's orb lies within the name's box. A name
        // from x 100 to 180 and y 50 to 70 covers an orb at 150, 40 that is 20 wide and 40 high,
        // as its middle is 160, 60. What is reported is the pin that owns the name.
        const covered = pins.some((other) => {
          const { x, y, width, height } = box(other.querySelector('.story-orb')!);
          const [cx, cy] = [x + width / 2, y + height / 2];
          return cx > name.left && cx < name.right && cy > name.top && cy < name.bottom;
        });
        // A name without width isn't drawn, so its pin is reported as well.
        return covered || !name.width ? [pin.textContent] : [];
      });
    });
  await expect.poll(hidden).toEqual([]);
});
