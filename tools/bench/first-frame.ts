import type { Bench } from '../bench.ts';
import { inCity } from './kit/city.ts';

/** Script for the page: reports when the city is visible, that is, when nothing covers it and its middle is painted. */
const WATCH = `(function look() {
  const world = document.querySelector('#world');
  const open = document.querySelector('#loading.hidden') && document.querySelector('#welcome.hidden');
  const colours = open && world.getContext('2d').getImageData(world.width >> 1, world.height >> 1, 1, 1).data;
  if (colours && colours[0] + colours[1] + colours[2]) console.log('first frame', performance.now());
  else requestAnimationFrame(look);
})();`;

export default {
  what: 'from /play to the first drawn frame, second visit, on the loopback',
  unit: 's',
  budget: 1.9,
  measure: () =>
    inCity([1920, 1080], async ({ url, visitor }) => {
      await visitor.addInitScript(WATCH);
      const times: number[] = [];
      for (let visit = 0; visit < 4; visit += 1) {
        const page = await visitor.newPage();
        // Waits for a message instead of evaluating in the page: the browser driver's script would slow its start down.
        const seen = page.waitForEvent('console', {
          predicate: (message) => message.text().startsWith('first frame'),
          timeout: 60_000,
        });
        await page.goto(`${url}/play`);
        times.push(Number((await seen).text().split(' ')[2]));
        await page.close();
      }
      return Math.min(...times.slice(1)) / 1000;
    }),
} satisfies Bench;
