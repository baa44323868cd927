/*
 * Tests recolouring on the pixels of a tiny made-up figure, and the caching of recoloured pictures
 * on a stubbed `document`. Each case of the table recolours the whole figure and reads back one
 * pixel, which shows either a change or a colour that must stay. The cache test compares objects
 * by identity, since a canvas made again is a different object.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Appearance } from '../../shared/types/appearance.ts';
import { AppearanceColors, colorSignature, recolorPixels } from './appearance-colors.ts';
import { picture } from './art.fixture.ts';

const GREY = [65, 72, 83];
const BROWN = [110, 60, 40];
const SKIN = [199, 140, 98];
const SHIRT = [227, 216, 186];
const BLACK = [5, 5, 5];

const WIDTH = 3;
/** A figure of fifty rows: scalp, a face with a pupil in its middle, shirt, trousers, bare legs. */
const colourAt = (x: number, row: number): number[] => {
  if (row < 5) return x === 2 && row < 3 ? BROWN : GREY;
  // The pupil has the colour of hair but is enclosed by skin, so the flood fill from the scalp
  // can't reach it.
  if (row < 10) return x === 1 && row === 7 ? GREY : SKIN;
  if (row < 24) return x === 0 ? BLACK : SHIRT;
  return row < 38 ? GREY : SKIN;
};

function recoloured(look: Appearance): (x: number, row: number) => number[] {
  const pixels = new Uint8ClampedArray(
    Array.from({ length: 50 * WIDTH }, (_, i) => [...colourAt(i % WIDTH, Math.floor(i / WIDTH)), 255]).flat(),
  );
  recolorPixels(pixels, WIDTH, 50, look);
  return (x, row) => [...pixels.slice(4 * (row * WIDTH + x), 4 * (row * WIDTH + x) + 3)];
}

// Expected values are target times brightness over reference: grey has brightness 73.3, so red 64
// becomes 64 * 73.3 / 65 = 72.
test.each<[string, Appearance, [x: number, row: number], number[]]>([
  ['hair takes the colour in its own shading', { hairColor: '#400000' }, [0, 1], [72, 0, 0]],
  ['a pupil is not hair', { hairColor: '#400000' }, [1, 7], GREY],
  ['a man has brown hair too', { gender: 'male', hairColor: '#400000' }, [2, 1], [69, 0, 0]],
  ['brown on a woman is no hair', { gender: 'female', hairColor: '#400000' }, [2, 1], BROWN],
  ['the shirt', { shirt: '#FF0000' }, [1, 15], [248, 0, 0]],
  ['outlines stay black', { shirt: '#ff0000' }, [0, 15], BLACK],
  ['the trousers, not the hair of the same colour', { pants: '#004000' }, [1, 30], [0, 72, 0]],
  ['the hair, not the trousers', { pants: '#004000' }, [1, 1], GREY],
  ['skin', { skin: '#875337' }, [0, 45], [135, 83, 55]],
  ['no colour at all', { shirt: 'red', hairColor: '#12345' }, [1, 15], SHIRT],
])('%s', (_, look, [x, row], expected) => {
  expect(recoloured(look)(x, row)).toEqual(expected);
});

afterEach(() => void vi.unstubAllGlobals());

test('a picture is recoloured once for a look, and not at all in its own colours', () => {
  // Every call returns a new object, so `toBe` tells a cached canvas from a new one.
  const createElement = vi.fn(() => ({
    getContext: () => ({
      drawImage() {},
      putImageData() {},
      getImageData: () => ({ data: new Uint8ClampedArray(4) }),
    }),
  }));
  vi.stubGlobal('document', { createElement });
  const colours = new AppearanceColors();
  const source = picture('somebody') as HTMLImageElement;
  // The shirt is the art's own colour in capitals and 'blue' is no hex colour, so nothing differs.
  expect(colours.image(source, { shirt: '#E3D8BA', pants: 'blue' })).toBe(source);
  expect(createElement).not.toHaveBeenCalled();

  const look: Appearance = { shirt: '#000001' };
  const first = colours.image(source, look);
  expect(colours.image(source, { shirt: '#000001' })).toBe(first);
  // The same record changed in place, as while a look is edited.
  look.shirt = '#000002';
  expect(colours.image(source, look)).not.toBe(first);
  expect(colorSignature(look)).toContain('#000002');

  // These bring the variants to five, one more than is kept for a source, so the first one is
  // dropped. The look below is a new object and has no pictures of its own.
  for (const shirt of ['#000003', '#000004', '#000005']) colours.image(source, { shirt });
  expect(colours.image(source, { shirt: '#000001' })).not.toBe(first);
});
