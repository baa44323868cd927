import { expect, test, vi } from 'vitest';
import { getMap } from '../../../shared/world/world.ts';
import type { Stage } from '../../renderer/surface.ts';
import { prepareNeighborArt } from './neighbor-map-preview.ts';

test('pictures of the neighbours are let go once all neighbours are painted', async () => {
  const brush: object = new Proxy({}, { get: () => () => brush, set: () => true });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => brush }) });
  vi.stubGlobal('fetch', async () => ({ ok: true, json: async () => ({ images: {} }) }));
  vi.stubGlobal(
    'Image',
    class {
      width = 512;
      height = 512;
      decode = async (): Promise<void> => {};
    },
  );
  const world = getMap('shelter');
  const settings = { sceneReady: true, neighborPreviewEnabled: true };
  const stage = { world, ...settings, images: {}, manifest: { images: {} } } as unknown as Stage;
  await prepareNeighborArt(stage);
  const { images, meta } = stage.neighborArt!;
  expect(Object.keys(meta).length).toBeGreaterThan(0);
  expect(images).toEqual({});
});
