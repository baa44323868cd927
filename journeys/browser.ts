import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type BrowserContext, type Page } from 'playwright-core';
import { afterAll, beforeAll, onTestFinished } from 'vitest';
import { startOrigin, type Origin, type OriginOptions } from '../origin/server.ts';
import type { Player } from '../origin/simulation/game.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { findChromium } from '../tools/chromium.ts';
import { pageScript } from '../tools/page-script.ts';

/** Draws by the graphics process, as players' browsers do; without these, journeys draw on the page's own. */
export const ACCELERATED = [
  '--enable-gpu-rasterization',
  '--ignore-gpu-blocklist',
  '--use-gl=angle',
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
];

/** Starts a browser for all journeys of a file. Each journey gets a new context without stored data. */
export function useBrowser(
  args: readonly string[] = [],
): (options?: Parameters<Browser['newContext']>[0]) => Promise<BrowserContext> {
  let browser: Browser;
  beforeAll(async () => {
    const executablePath = findChromium();
    if (!executablePath) throw new Error('There is no Chromium; "npm test" installs it where it may.');
    browser = await chromium.launch({ executablePath, args: ['--no-sandbox', ...args] });
  });
  afterAll(() => browser?.close());
  return async (options) => {
    const visitor = await browser.newContext({ locale: 'th-TH', viewport: { width: 1280, height: 800 }, ...options });
    visitor.setDefaultTimeout(120_000);
    onTestFinished(() => visitor.close());
    return visitor;
  };
}

export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** Starts a city that is closed at the end of the journey. */
export async function openCity(options: Partial<OriginOptions> = {}): Promise<Origin> {
  const origin = await startOrigin({ site: 'build/site', state: join(temporaryFolder(), 'city.json'), ...options });
  onTestFinished(() => origin.close());
  return origin;
}

/** Puts the device away, or takes it out again, as far as the page can tell. The script `first` runs just before. */
export const putAway = (page: Page, away: boolean, first = ''): Promise<void> =>
  page.evaluate(`${first};
    Object.defineProperty(document, 'hidden', { configurable: true, value: ${away} });
    document.dispatchEvent(new Event('visibilitychange'));`);

/** Removes people who walk about, so that a press on the ground hits the ground, and nobody comes between. */
export function emptyStreets({ city }: Origin): void {
  for (const place of city.game.places.values()) Object.assign(place, { citizens: [], survivors: [] });
}

export interface Playing {
  page: Page;
  player: Player;
  username: string;
  password: string;
}

/** Opens a page with a new player who is in the city, past the introduction. */
export async function play(visitor: BrowserContext, { url, city }: Origin, name: string): Promise<Playing> {
  const post = async (path: string, data: object): Promise<any> => {
    const reply = await visitor.request.post(url + path, { data });
    if (!reply.ok()) throw new Error(`${path}: ${await reply.text()}`);
    return reply.json();
  };
  const username = `player.${Math.random().toString(36).slice(2, 10)}`;
  const password = 'secret-1';
  await post('/api/auth/register', { username, password });
  const { id: playerId } = await post('/api/character', { name, appearance: DEFAULT_LOOK });
  const entry = { username, playerId, channel: 1, at: Date.now() };
  await visitor.addInitScript(
    (memory) => location.origin !== 'null' && localStorage.setItem('vesperun:entry-memory:v1', memory),
    JSON.stringify(entry),
  );
  const page = await visitor.newPage();
  await page.goto(`${url}/play`);
  let player: Player | undefined;
  while (!(player = city.game.players.get(playerId))) await page.waitForTimeout(50);
  Object.assign(player.self, { introPending: false, introEscort: false, introQuestLock: false });
  await page.locator('#connection-dot.online').waitFor();
  await page.locator('#loading').waitFor({ state: 'hidden' });
  while (player.self.opening) await page.waitForTimeout(50);
  return { page, player, username, password };
}

/** Calls a function of a module beside the journeys, on an otherwise empty page of the site. */
export async function runInPage(page: Page, url: string, module: string, name: string): Promise<unknown> {
  const content = await pageScript(`import { ${name} } from './journeys/${module}';
    globalThis.answer = ${name}().catch((error) => [String(error.stack)]);`);
  await page.route(`${url}/empty`, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }));
  await page.goto(`${url}/empty`);
  await page.addScriptTag({ type: 'module', content });
  return (await page.waitForFunction('globalThis.answer', undefined, { timeout: 500_000 })).jsonValue();
}
