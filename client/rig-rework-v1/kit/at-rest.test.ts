/*
 * Checks that `AtRest` counts only the visible crop of its layers, and restores them in full.
 */
import { expect, test, vi } from 'vitest';
import { pixelStorageBytes } from '../../renderer/images/bytes.ts';
import { AtRest } from './at-rest.ts';
import { boxes } from '../../pixels/layer.fixture.ts';

test('a figure at rest weighs what it shows, and comes back as it was', () => {
  // As `deref` finds nothing, `whole` has to unfold the crops.
  vi.stubGlobal(
    'WeakRef',
    class {
      deref() {}
    },
  );
  const picture = new Map();
  const figure = () => ({
    parts: [{ ...boxes([0xff0000ff, 90, 170, 12, 14]), rigAnkleX: 96 }, boxes()],
    joints: { S: [80, 58] },
    picture,
  });
  const resting = new AtRest(figure());
  // The painted box takes 672 bytes, the empty layer none.
  expect(pixelStorageBytes(resting)).toBe(12 * 14 * 4);
  expect(resting.whole).toEqual(figure());
  expect(resting.whole.picture).toBe(picture);
  vi.unstubAllGlobals();
});
