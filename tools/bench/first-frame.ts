import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { startOrigin } from '../../origin/server.ts';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import type { Bench } from '../bench.ts';
import { findChromium } from '../chromium.ts';

/** Notes when the city is first seen: nothing covers it, and something is painted in its middle. */
const WATCH = `(function look() {
  const world = document.querySelector('#world');
  const open = document.querySelector('#loading.hidden') && document.querySelector('#welcome.hidden');
  const colours = open && world.getContext('2d').getImageData(world.width >> 1, world.height >> 1, 1, 1).data;
  if (colours && colours[0] + colours[1] + colours[2]) window.firstFrame = performance.now();
  else requestAnimationFrame(look);
})();`;

export default {
  what: 'from /play to the first drawn frame, second visit, on the loopback',
  unit: 's',
  budget: 2.5,
  async measure() {
    const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
    const { url, close } = await startOrigin({ site: 'build/site', state: join(folder, 'city.json') });
    const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
    try {
      const visitor = await browser.newContext({ viewport: { width: 1920, height: 1080 } });
      const post = async (path: string, data: object) => (await visitor.request.post(url + path, { data })).json();
      await post('/api/auth/register', { username: 'bench', password: 'secret-1' });
      const { id: playerId } = await post('/api/character', { name: 'Bench', appearance: DEFAULT_LOOK });
      const memory = JSON.stringify({ username: 'bench', playerId, channel: 1, at: Date.now() });
      await visitor.addInitScript(`localStorage.setItem('vesperun:entry-memory:v1', '${memory}'); ${WATCH}`);
      const times: number[] = [];
      for (let visit = 0; visit < 4; visit += 1) {
        const page = await visitor.newPage();
        await page.goto(`${url}/play`);
        const seen = () => (globalThis as { firstFrame?: number }).firstFrame;
        times.push((await (await page.waitForFunction(seen, undefined, { timeout: 60_000 })).jsonValue())!);
        await page.close();
      }
      return Math.min(...times.slice(1)) / 1000;
    } finally {
      await browser.close();
      await close();
      rmSync(folder, { recursive: true, force: true });
    }
  },
} satisfies Bench;
