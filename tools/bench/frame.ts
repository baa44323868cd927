import { existsSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import type { FrameCost } from '../../client/renderer/bench/busy-square.ts';
import type { Bench } from '../bench.ts';
import { findChromium } from '../chromium.ts';

const PATIENCE_MS = 120_000;
const SITE = 'build/site';
const PAGE = 'http://localhost/';
const TYPES: Record<string, string> = { '.png': 'image/png', '.json': 'application/json' };

const SCRIPT = `
  import { FEATURES } from './client/features.ts';
  import { addPainters } from './client/renderer/painters.ts';
  import { measureBusySquare } from './client/renderer/bench/busy-square.ts';
  addPainters(...FEATURES.painters);
  globalThis.measured = measureBusySquare();
`;

let cost: Promise<FrameCost> | undefined;

/** Draws the busy square in a real browser, with the art of the last build; the rows share one run. */
export const frameCost = (): Promise<FrameCost> => (cost ??= measure());

async function measure(): Promise<FrameCost> {
  const { outputFiles } = await build({
    stdin: { contents: SCRIPT, resolveDir: '.' },
    bundle: true,
    format: 'esm',
    write: false,
    logLevel: 'error',
    loader: { '.woff2': 'empty' },
    external: ['/assets/*'],
  });
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
  try {
    const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
    await page.route('**/*', (route) => {
      const { pathname } = new URL(route.request().url());
      const file = join(SITE, pathname);
      if (pathname === '/')
        return route.fulfill({ contentType: 'text/html', body: '<!doctype html><body style="margin:0">' });
      if (!pathname.startsWith('/assets/') || !existsSync(file)) return route.fulfill({ status: 404 });
      return route.fulfill({ contentType: TYPES[extname(file)], body: readFileSync(file) });
    });
    await page.goto(PAGE);
    await page.addScriptTag({ type: 'module', content: outputFiles[0]!.text });
    const measured = await page.waitForFunction('globalThis.measured', undefined, { timeout: PATIENCE_MS });
    return (await measured.jsonValue()) as FrameCost;
  } finally {
    await browser.close();
  }
}

export default {
  what: 'a frame of a busy square, 40 players and 40 zombies at 1920 × 1080',
  unit: '× its pictures drawn bare',
  budget: 4,
  measure: async () => (await frameCost()).frame,
} satisfies Bench;
