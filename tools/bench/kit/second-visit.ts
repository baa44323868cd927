import { inCity } from './city.ts';

/** Says when the city is first seen: nothing covers it, and something is painted in its middle. */
const WATCH = `(function look() {
  const world = document.querySelector('#world');
  const open = document.querySelector('#loading.hidden') && document.querySelector('#welcome.hidden');
  const colours = open && world.getContext('2d').getImageData(world.width >> 1, world.height >> 1, 1, 1).data;
  if (!colours || !(colours[0] + colours[1] + colours[2])) return void requestAnimationFrame(look);
  const first = performance.now();
  let heldUp = 0;
  // While a page holds one, the browser leaves its frames out of the long tasks.
  for (const inner of document.querySelectorAll('iframe')) inner.remove();
  new PerformanceObserver((long) => (heldUp += long.getEntries().length)).observe({ type: 'longtask' });
  setTimeout(() => console.log('first frame', first, heldUp), AFTER_MS);
})();`;

const VISITS = 4;
const AFTER_MS = 3000;

export interface SecondVisit {
  /** Seconds from /play to the first drawn frame. */
  first: number;
  /** The number of long tasks that follow it within three seconds. */
  heldUp: number;
}

/** The start of somebody who has been there before; the best of several visits. */
export const secondVisit = (size: readonly [number, number], slowed = 1): Promise<SecondVisit> =>
  inCity(size, async ({ url, visitor, city, playerId }) => {
    // Whoever comes back has seen the introduction.
    Object.assign(city.game.everybody[playerId]!.self, {
      introPending: false,
      introEscort: false,
      introQuestLock: false,
    });
    await visitor.addInitScript(WATCH.replace('AFTER_MS', String(AFTER_MS)));
    const visits: SecondVisit[] = [];
    for (let visit = 0; visit < VISITS; visit += 1) {
      const page = await visitor.newPage();
      if (slowed > 1)
        await (await visitor.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: slowed });
      // Asking the page would hold up its start: the browser's driver brings a large script of its own for that.
      const seen = page.waitForEvent('console', {
        predicate: (message) => message.text().startsWith('first frame'),
        timeout: 60_000,
      });
      await page.goto(`${url}/play`);
      const [first, heldUp] = (await seen).text().split(' ').slice(2).map(Number);
      visits.push({ first: first! / 1000, heldUp: heldUp! });
      await page.close();
    }
    const best = (of: keyof SecondVisit): number => Math.min(...visits.slice(1).map((visit) => visit[of]));
    return { first: best('first'), heldUp: best('heldUp') };
  });
