/*
 * Checks that `bitmapOf` falls back to a canvas of the page, sized like the layer and painted
 * exactly once, when the global `OffscreenCanvas` is missing.
 */
import { expect, test, vi } from 'vitest';
import { bitmapOf } from './picture-layers.ts';

test('people are seen in browsers that only have canvases of the page', () => {
  const painted = vi.fn();
  const canvas = { getContext: () => ({ putImageData: painted }) };
  vi.stubGlobal('document', { createElement: () => canvas });
  vi.stubGlobal('ImageData', class {});
  expect(bitmapOf({ width: 2, height: 1, pixels: new Uint32Array(2) })).toBe(canvas);
  expect(canvas).toMatchObject({ width: 2, height: 1 });
  expect(painted).toHaveBeenCalledOnce();
});
