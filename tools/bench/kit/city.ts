import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium } from 'playwright-core';
import { type Origin, startOrigin } from '../../../origin/server.ts';
import { DEFAULT_LOOK } from '../../../shared/items/customization.ts';
import { findChromium } from '../../chromium.ts';

export interface Visit extends Origin {
  browser: Browser;
  /** A signed-in browser with a character, whose pages go straight into the city. */
  visitor: BrowserContext;
  playerId: string;
}

/** Runs a measurement in a browser with a city of its own. */
export async function inCity<T>(size: readonly [number, number], measure: (visit: Visit) => Promise<T>): Promise<T> {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  const origin = await startOrigin({ site: 'build/site', state: join(folder, 'city.json') });
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
  try {
    const visitor = await browser.newContext({ viewport: { width: size[0], height: size[1] } });
    const post = async (path: string, data: object) => (await visitor.request.post(origin.url + path, { data })).json();
    await post('/api/auth/register', { username: 'bench', password: 'secret-1' });
    const { id: playerId } = await post('/api/character', { name: 'Bench', appearance: DEFAULT_LOOK });
    const memory = JSON.stringify({ username: 'bench', playerId, channel: 1, at: Date.now() });
    await visitor.addInitScript(`localStorage.setItem('vesperun:entry-memory:v1', '${memory}')`);
    return await measure({ ...origin, browser, visitor, playerId });
  } finally {
    await browser.close();
    await origin.close();
    rmSync(folder, { recursive: true, force: true });
  }
}
