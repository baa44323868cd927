/*
 * Runs the whole preparation of neighbour art against a fake browser. Image decoding fails until a
 * fake timer fires after 15 seconds, so the test passes if the loads are still being retried by
 * then. Afterwards the records of the loaded pictures must remain while the pictures themselves
 * are gone.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { getMap } from '../../../shared/world/world.ts';
import type { Stage } from '../../renderer/surface.ts';
import { prepareNeighborArt } from './neighbor-map-preview.ts';

test('neighbours come though the line was down at first, and their pictures are let go once painted', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  let online = false;
  setTimeout(() => (online = true), 15_000);
  // Stands in for a whole drawing context: every property reads as a function that returns the
  // brush again, so chained calls work, and every assignment is accepted.
  const brush: object = new Proxy({}, { get: () => () => brush, set: () => true });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => brush }) });
  vi.stubGlobal('fetch', async () => ({ ok: true, json: async () => ({ images: {} }) }));
  vi.stubGlobal(
    'Image',
    class {
      width = 512;
      height = 512;
      decode = async (): Promise<void> => {
        if (!online) throw new Error('offline');
      };
    },
  );
  const world = getMap('shelter');
  const settings = { sceneReady: true, neighborPreviewEnabled: true };
  const stage = { world, ...settings, images: {}, manifest: { images: {} } } as unknown as Stage;
  const prepared = prepareNeighborArt(stage);
  await vi.advanceTimersByTimeAsync(60_000);
  await prepared;
  const { images, meta } = stage.neighborArt!;
  expect(Object.keys(meta).length).toBeGreaterThan(0);
  expect(images).toEqual({});
});
