import { inCity } from './city.ts';

/** Says when the city is first seen: nothing covers it, and something is painted in its middle. */
const WATCH = `(function look() {
  const world = document.querySelector('#world');
  const open = document.querySelector('#loading.hidden') && document.querySelector('#welcome.hidden');
  const colours = open && world.getContext('2d').getImageData(world.width >> 1, world.height >> 1, 1, 1).data;
  if (colours && colours[0] + colours[1] + colours[2]) console.log('first frame', performance.now());
  else requestAnimationFrame(look);
})();`;

const VISITS = 4;

/** Seconds from /play to the first drawn frame for somebody who has been there before; the best of several visits. */
export const secondVisit = (size: readonly [number, number], slowed = 1): Promise<number> =>
  inCity(size, async ({ url, visitor, city, playerId }) => {
    // Whoever comes back has seen the introduction.
    Object.assign(city.game.everybody[playerId]!.self, {
      introPending: false,
      introEscort: false,
      introQuestLock: false,
    });
    await visitor.addInitScript(WATCH);
    const times: number[] = [];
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
      times.push(Number((await seen).text().split(' ')[2]));
      await page.close();
    }
    return Math.min(...times.slice(1)) / 1000;
  });
