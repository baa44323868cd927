/*
 * Checks that a style counts only after its sheet has loaded, and that `wear` changes just the
 * pixels that the patch marks.
 */
import { expect, test, vi } from 'vitest';
import { blank } from '../pixels/layer.ts';
import { frame } from './art.fixture.ts';
import { BARE, HairPatches } from './hair-patches.ts';

const [OWN, OTHER] = [0xff111111, 0xff222222];
const sheet = blank(4, 2);
// Two patches of 2 × 2 lie side by side. Number 1 is the right half: `BARE`, `OTHER`, then
// `OTHER`, 0.
sheet.pixels.set([OTHER, 0, BARE, OTHER, 0, 0, OTHER, 0]);
vi.mock('../renderer/sprite-loader.ts', () => ({ loadSprite: async () => ({ width: 4, height: 2 }) }));
vi.mock('./picture-layers.ts', () => ({ layerOf: () => sheet }));

test('a frame changes only where another hair style differs from its own', async () => {
  const patches = new HairPatches({ box: [1, 0, 2, 2], columns: 2, styles: { bun: frame('/assets/hair/bun.png') } });
  const wearing = (rigHairId: string) => ({ appearance: { rigHairId } }) as never;
  expect(patches.styleOf(wearing('bun'))).toBeUndefined();
  await patches.prepare(wearing('bun'));
  expect(['bun', 'bob'].map((style) => patches.styleOf(wearing(style)))).toEqual(['bun', undefined]);

  const shown = blank(3, 2);
  shown.pixels.fill(OWN);
  // The box starts at column 1, so column 0 stays; `BARE` clears a pixel and 0 keeps it.
  patches.wear(shown, 1, 'bun');
  expect([...shown.pixels]).toEqual([OWN, 0, OTHER, OWN, OTHER, OWN]);
});
