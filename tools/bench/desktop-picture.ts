import { randomBytes } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { artworkScheme } from '../../app/lib/artwork/artwork-scheme.ts';
import { AssetCache } from '../../app/lib/artwork/asset-cache.ts';
import { pageRules } from '../../app/lib/window/page-rules.ts';
import { Session } from '../../app/runtime/session.ts';
import { startOrigin } from '../../origin/server.ts';
import type { Bench } from '../bench.ts';
import { sha256 } from '../site/channel.ts';

const SIZES = [2_000, 8_000, 30_000, 120_000];
const PICTURES = 120;
const ROUNDS = 7;

/** Script for the page: loads all pictures, six at a time as the game does, and returns how long that took. */
const load = (addresses: readonly string[]): string => `(async () => {
  const queue = ${JSON.stringify(addresses)};
  const began = performance.now();
  await Promise.all(Array.from({ length: 6 }, async () => {
    while (queue.length) await (await fetch(queue.pop(), { cache: 'no-store' })).arrayBuffer();
  }));
  return performance.now() - began;
})()`;

async function measure(): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), 'vesperun-bench-'));
  const site = join(folder, 'site');
  for (const name of ['assets', 'plain']) mkdirSync(join(site, name), { recursive: true });
  writeFileSync(join(site, 'play.html'), '<!doctype html><title>Game</title>');
  const names = Array.from({ length: PICTURES }, (_, index) => {
    const bytes = randomBytes(SIZES[index % SIZES.length]!);
    for (const place of ['assets', 'plain']) writeFileSync(join(site, place, `${index}.png`), bytes);
    return `${index}.png?sha256=${sha256(bytes)}`;
  });
  const server = await startOrigin({ site, state: join(folder, 'city.json') });
  const session = await Session.open({
    folder: join(folder, 'profiles'),
    profile: 'bench',
    userAgent: 'Bench',
    hidden: true,
    hardwareAcceleration: false,
    watchWorkers: false,
  });
  try {
    const { url: origin } = server;
    const cache = new AssetCache({ root: join(folder, 'cache'), origin, fetch });
    await cache.init();
    const rules = pageRules({
      origin,
      renderer: 'canvas',
      launcherURL: '',
      inviteHosts: { short: '', main: '' },
      playing: () => true,
      openExternally: () => {},
    });
    await session.intercept({ ...rules, schemes: new Map([['vsp-asset:', artworkScheme(cache)]]) });
    const size = { width: 800, height: 600 };
    const home = `${origin}/play`;
    const window = await session.openWindow({ home, size, smallest: size, menus: [], bridge: '', development: true });
    await window.goHome();

    const ratios: number[] = [];
    for (let round = 0; round <= ROUNDS; round += 1) {
      const served = await window.page.run<number>(load(names.map((name) => `/plain/${name}`)));
      const cached = await window.page.run<number>(load(names.map((name) => `/assets/${name}`)));
      // The first round only fills the cache.
      if (round) ratios.push(cached / served);
    }
    return ratios.sort((a, b) => a - b)[ROUNDS >> 1]!;
  } finally {
    await session.close();
    await server.close();
    rmSync(folder, { recursive: true, force: true });
  }
}

export default {
  what: "a picture from the desktop program's cache",
  unit: '× the same picture from the local server',
  budget: 1.5,
  measure,
} satisfies Bench;
