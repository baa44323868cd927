import { spawn, type ChildProcess } from 'node:child_process';
import type { Readable } from 'node:stream';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { findChromium, hasCertificates, hasDisplay } from '../tools/chromium.ts';

/**
 * Provides a screen for the windows of a file's journeys: the real one, or a virtual one. If there is none, or another
 * tool for the desktop program is missing, the journeys are skipped.
 */
export function useDisplay(): void {
  let screen: ChildProcess | undefined;
  let missing = '';
  if (!findChromium()) missing = 'There is no Chromium for the desktop program to run in.';
  else if (!hasCertificates())
    missing = 'There is no certutil to make a certificate known ("apt install libnss3-tools").';
  beforeAll(async () => {
    if (missing || process.env.DISPLAY) return;
    if (!hasDisplay()) {
      missing = 'There is no display, and no Xvfb to make one ("apt install xvfb").';
      return;
    }
    const args = ['-displayfd', '3', '-screen', '0', '1600x1000x24', '-nolisten', 'tcp'];
    screen = spawn('Xvfb', args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
    const number = await new Promise((resolve) => (screen!.stdio[3] as Readable).once('data', resolve));
    process.env.DISPLAY = `:${String(number).trim()}`;
  });
  afterAll(() => {
    if (!screen) return;
    delete process.env.DISPLAY;
    screen.kill();
  });
  beforeEach(({ skip }) => skip(missing !== '', missing));
}
