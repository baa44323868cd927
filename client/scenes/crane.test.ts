import { expect, test, vi } from 'vitest';
import { notingCanvas, picture } from '../characters/art.fixture.ts';
import { cranePose } from './districts/crane-animation.ts';
import { type CraneClip, drawCraneNative, loadCraneNative } from './districts/crane-native-player.ts';

test.each([
  ['no campaign', undefined, 0, 0, 0],
  ['work', { phase: 'repair' }, 5, 0, 0],
  ['the lift begins', { phase: 'lifting', liftStartedAt: 1000 }, 1000, 0, 300_000],
  ['half way up', { phase: 'lifting', liftStartedAt: 1000 }, 151_000, 0.5, 150_000],
  ['up at last', { phase: 'lifting', liftStartedAt: 1000 }, 900_000, 1, 0],
  ['the road is open', { phase: 'open', closesAt: 5000 }, 1000, 1, 4000],
  ['a quarter down again', { phase: 'closing', closeStartedAt: 0 }, 4000, 0.84375, 12_000],
])('%s', (_, view, now, position, remainingMs) => {
  expect(cranePose(view, now)).toMatchObject({ position, remainingMs });
});

test('a frame clip shows the nearest frame, a mechanical one moves its container', () => {
  const frames = Array.from({ length: 31 }, (_, i) => picture(`frame ${i}`)) as CraneClip['frames'];
  const { ctx, drawn, places } = notingCanvas();
  expect(drawCraneNative(ctx, { meta: { frames: [] }, frames }, 0.5, 256, 256)).toBe(15);
  expect(drawn).toEqual(['frame 15']);

  const mechanical = { meta: { frames: [], mechanical: true }, frames };
  drawCraneNative(ctx, mechanical, 0.7, 256, 190);
  drawCraneNative(ctx, mechanical, 1, 256, 190);
  expect([places[2], places[4]]).toEqual([
    [122, 48],
    [134, 48],
  ]);
});

test('all who ask share one download; a failed one is begun anew', async () => {
  const request = vi.fn(async () => ({ ok: false, status: 404 }));
  vi.stubGlobal('fetch', request);
  const tasks = [loadCraneNative(), loadCraneNative()];
  for (const task of tasks) await expect(task).rejects.toThrow('Crane native animation not packaged');
  expect(request).toHaveBeenCalledTimes(1);
  await expect(loadCraneNative()).rejects.toThrow();
  expect(request).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});
