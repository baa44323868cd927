/*
 * Decodes files made by `wav` and compares them with a calculated sine, then checks that
 * `resample` removes a tone too high for the new rate.
 */
import { expect, test } from 'vitest';
import { Synth } from './synth.ts';
import { type Keeping, resample, wav } from './wav.ts';

const studio = new Synth(16_000);

/** The samples of a file, as a page's decoder reads them. */
function heard(file: Uint8Array): Float32Array {
  const view = new DataView(file.buffer, file.byteOffset);
  const bytes = view.getUint32(42, true);
  if (view.getUint16(20, true) === 1)
    return Float32Array.from({ length: bytes / 2 }, (_, i) => view.getInt16(46 + i * 2, true) / 32_768);
  return Float32Array.from({ length: bytes }, (_, i) => {
    const code = ~file[46 + i]! & 255;
    const size = (((code & 15) * 2 + 33) << ((code >> 4) & 7)) - 33;
    return ((code & 128 ? -size : size) * 4) / 32_768;
  });
}

test.each<[string, Keeping, number]>([
  ['a short tone', { rate: 11_025 }, 0.01],
  ['a clean tone', { rate: 11_025, fine: true }, 0.002],
  ['a loop', { rate: 11_025, loop: true }, 0.01],
])('%s is heard as it was made, with fewer samples', (_, keeping, grain) => {
  const samples = heard(wav(studio.tone('sine', 500, 1), studio.rate, keeping));
  // The level is an average; a sine peaks √2 higher, at about 0.226.
  const top = 0.16 * Math.SQRT2;
  // `tone` advances its phase before the first sample, hence the extra 1/16,000. The range leaves
  // out the edges, where the resampling kernel and the closing fade change the level.
  for (let i = 100; i < 10_500; i++)
    expect(Math.abs(samples[i]! - top * Math.sin((i / 11_025 + 1 / 16_000) * 500 * Math.PI * 2))).toBeLessThan(grain);
});

test('what the fewer samples cannot carry is gone, and does not whistle', () => {
  // 7,000 Hz lies above 5,512.5, half the new rate. Whole cycles fit the loop, so its seam adds no
  // click.
  const high = resample(studio.tone('sine', 7_000, 1), 16_000, 11_025, true);
  expect(high.every((value) => Math.abs(value) < 0.01)).toBe(true);
});
