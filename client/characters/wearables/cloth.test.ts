/*
 * Checks on pictures of a few pixels how cloth is laid on moving legs and bare ankles, how old
 * gear passes on its colours, and how a drawn tool is wiped off a body. Rows of letters become
 * pixels, the code under test changes those in place, and the result is turned back into letters
 * to compare.
 */
import { expect, test } from 'vitest';
import { cleanPixels } from './held-body-cleanup.ts';
import { materialOf, restyle } from './legacy-worn-art.ts';
import { clothe, closeBootGap, pantsArtPath } from './pants-visuals.ts';
import type { Rgba } from './pixels.ts';

const INKS: Record<string, readonly number[]> = {
  ' ': [0, 0, 0, 0],
  s: [220, 150, 100, 255],
  m: [9, 9, 9, 255],
  r: [150, 20, 20, 255],
  g: [20, 150, 20, 255],
  x: [120, 120, 120, 255],
  w: [200, 190, 160, 255],
};
/**
 * All four channels must match exactly, so a blended colour comes out as "?".
 */
const sign = (pixels: Rgba, at: number): string =>
  Object.keys(INKS).find((ink) => INKS[ink]!.every((value, i) => pixels[at + i] === value)) ?? '?';

/** A picture from rows of letters, of which the first is row `from` of the frame. */
function drawn(rows: readonly string[], height = rows.length, from = 0): Rgba {
  // The first row sets the width for all, so rows must be equally long. A row placed beyond the
  // height makes set throw, which is why tests that pass `from` also pass a height.
  const width = rows[0]!.length;
  const pixels = new Uint8ClampedArray(width * height * 4);
  rows.forEach((row, y) => [...row].forEach((ink, x) => pixels.set(INKS[ink]!, ((from + y) * width + x) * 4)));
  return pixels;
}

const shown = (pixels: Rgba, width: number, from = 0, to = pixels.length / 4 / width): string[] =>
  Array.from({ length: to - from }, (_, y) =>
    Array.from({ length: width }, (__, x) => sign(pixels, ((from + y) * width + x) * 4)).join(''),
  );

test('trousers bring their cloth to every stride, leg by leg, and never any skin', () => {
  const dressed = (moving: string[], standing: string[], cloth: string[]): string[] => {
    // The target is drawn a second time because clothe writes into it, while the mask must keep
    // the old shape.
    const target = drawn(moving);
    clothe(target, drawn(moving), drawn(cloth), moving[0]!.length, moving.length, drawn(standing));
    return shown(target, moving[0]!.length);
  };
  expect(dressed([' mm mm ', 'mm   mm'], ['mm mm  ', 'mm mm  '], ['rr gg  ', 'gg rr  '])).toEqual([
    ' rr gg ',
    'gg   rr',
  ]);
  // One standing leg serves both moving legs here: the run "rgg", three wide, is fitted to two
  // pixels as "rg", twice.
  expect(dressed(['mm mm'], ['mmm  '], ['rgg  '])).toEqual(['rg rg']);
  expect(dressed(['mmm'], ['mmm'], ['ssr'])).toEqual(['rrr']);
  expect(dressed(['mm'], ['  '], ['rr'])).toEqual(['mm']);

  const paths = [
    ['female-01', 'medicTrousers', 'south-west'],
    ['male-01', 'medicTrousers', 'south'],
    ['male-02', 'jacket', 'south'],
    ['male-02', 'medicTrousers', 'up'],
  ].map(([skin, item, way]) => pantsArtPath(skin, item, way!));
  expect(paths).toEqual([
    '/assets/player-pants-v1/female-01/medicTrousers/south-west.png',
    undefined,
    undefined,
    undefined,
  ]);
});

test('bare ankles are covered from above, as far as trousers can reach', () => {
  const column = (hem: number): string => {
    const body = drawn([...Array(hem + 1).fill('r'), ...Array(191 - hem).fill('s')]);
    const mask = drawn(Array(hem + 1).fill('m'), 192);
    clothe(body, mask, drawn(['r'], 192), 1, 192, drawn([' '], 192));
    return shown(body, 1, hem + 1, 185).join('');
  };
  // A hem at row 150 gains nine rows of cloth, one at 174 only two, and one at 138 none.
  expect([column(150), column(174), column(138)].map((skin) => skin.lastIndexOf('r') + 1)).toEqual([9, 2, 0]);

  const boots = drawn(['m', 'm', 'm'], 192, 140);
  const gap = drawn(['g', 'r', 's', 's', 's', 's'], 192, 137);
  closeBootGap(gap, boots, drawn(['m', 'm', 'm', 'm'], 192, 137), 1, 192);
  // Rows 140 to 142, where the boots are, take the r of row 138 and not the g above it. Row 139
  // keeps its skin.
  expect(shown(gap, 1, 137, 143)).toEqual(['g', 'r', 's', 'r', 'r', 'r']);
});

test('old gear lends its colours but no outline, and none to the body that shows beside it', () => {
  const layer = drawn(['xxms']);
  restyle(layer, 4, materialOf(drawn(['r   ']), 4), drawn(['   s']));
  // A third of the layer's colour, two thirds of the reference's, which is darkened by 18 at most.
  expect([...layer.slice(0, 8)]).toEqual([199, 63, 63, 255, 199, 63, 63, 255]);
  // The two recoloured pixels match no letter.
  expect(shown(layer, 4)).toEqual(['??ms']);
});

test('a body gives up the tool it was drawn with, and keeps its hands', () => {
  const width = 60;
  const frame = (from: number, ...rows: string[]): Rgba =>
    drawn(
      rows.map((row) => row.padEnd(width)),
      192,
      from,
    );
  const left = ' '.repeat(46);
  const body = frame(70, `${left}wwwww`, `${left}wxwsw   x`, `${left}wwwww`, '', `${left}  x`);
  cleanPixels(body, frame(71, `${left} mmm`), width);
  // The x at column 47 lies under the mask and takes the w around it, the s at column 49 stays,
  // and the two loose x disappear.
  expect(shown(body, width, 70, 75).map((row) => row.trim())).toEqual(['wwwww', 'wwwsw', 'wwwww', '', '']);
});
