/*
 * Starts the renderer twice on a fake page whose animation frames are run by hand, then counts the
 * drawings and checks that stopping leaves no request pending.
 */
import { expect, test, vi } from 'vitest';
import type { Renderer } from '../renderer.ts';
import { loadRenderer } from './startup.ts';

test('a second start takes the place of the first: each display frame is drawn once', async () => {
  const page = Object.assign(new EventTarget(), { hidden: false, querySelectorAll: () => [] });
  vi.stubGlobal('document', page);
  let frames = new Map<number, () => void>();
  let count = 0;
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => (frames.set(++count, frame), count));
  vi.stubGlobal('cancelAnimationFrame', (request: number) => frames.delete(request));
  const animate = vi.fn();
  const stage = { animate, sceneLoads: new Map(), entry: { readyScenes: new Set() } } as unknown as Renderer;
  await loadRenderer(stage);
  await loadRenderer(stage);
  animate.mockClear();
  for (let i = 0; i < 3; i++) {
    const due = frames;
    // Each frame asks for the next while it runs. Without a fresh map the loop below would also
    // visit those new requests and never end. Two loops would give six calls.
    frames = new Map();
    for (const frame of due.values()) frame();
  }
  expect(animate).toHaveBeenCalledTimes(3);
  stage.stopFrames!();
  expect(frames.size).toBe(0);
});
