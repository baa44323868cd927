/*
 * Builds tiny PNG files byte by byte and compares what readPng makes of them with the expected
 * pixels. The cases cover the palette and each row filter, then files that give nothing or an
 * error.
 */
import { deflateSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { readPng } from './png.ts';

const chunk = (name: string, content: readonly number[] | Uint8Array): number[] => {
  // PNG lengths have the highest byte first, so the bytes of a little-endian machine are reversed.
  const size = new Uint8Array(new Uint32Array([content.length]).buffer).reverse();
  return [...size, ...Buffer.from(name), ...content, 0, 0, 0, 0];
};

/** Two pixels wide; the check sums are nobody's business here. */
function file(kind: number, rows: readonly (readonly number[])[], more: readonly number[] = []): Uint8Array {
  const head = chunk('IHDR', [0, 0, 0, 2, 0, 0, 0, rows.length, 8, kind, 0, 0, 0]);
  const body = deflateSync(Uint8Array.from(rows.flat()));
  // The compressed rows are cut after five bytes, so reading works only if the chunks are joined
  // in order.
  const halves = [...chunk('IDAT', body.subarray(0, 5)), ...chunk('IDAT', body.subarray(5))];
  return Uint8Array.from([137, 80, 78, 71, 13, 10, 26, 10, ...head, ...more, ...halves, ...chunk('IEND', [])]);
}

/**
 * Layers keep alpha in the highest byte, then blue, green and red.
 */
const RED = 0xff0000ff;
const BLUE = 0xffff0000;
const FAINT = 0x80ff0000;

// The first byte of each row selects its filter, and sums wrap at 256. In the row told from the
// left, the second red is 1 + 255 = 256, stored as 0, which makes that pixel blue.
test.each([
  [
    'by palette',
    file(
      3,
      [
        [0, 0, 1],
        [0, 2, 0],
      ],
      [...chunk('PLTE', [255, 0, 0, 0, 0, 255, 9, 9, 9]), ...chunk('tRNS', [255, 128, 0])],
    ),
    [RED, FAINT, 0, RED],
  ],
  ['told from the left', file(6, [[1, 255, 0, 0, 255, 1, 0, 255, 0]]), [RED, BLUE]],
  [
    'told from above',
    file(6, [
      [0, 255, 0, 0, 255, 0, 0, 255, 255],
      [2, 0, 0, 0, 0, 0, 0, 0, 129],
    ]),
    [RED, BLUE, RED, FAINT],
  ],
  [
    'told from both',
    file(6, [
      [0, 255, 0, 0, 255, 0, 0, 255, 255],
      [3, 128, 0, 0, 128, 129, 0, 128, 0],
    ]),
    [RED, BLUE, RED, BLUE],
  ],
  [
    'told from the likest',
    file(6, [
      [0, 255, 0, 0, 255, 0, 0, 255, 255],
      [4, 0, 0, 0, 0, 0, 0, 0, 0],
    ]),
    [RED, BLUE, RED, BLUE],
  ],
])('a picture %s is read as it was painted', async (_, bytes, pixels) => {
  const picture = await readPng(bytes);
  expect([...picture!.pixels].map((pixel) => pixel.toString(16))).toEqual(pixels.map((pixel) => pixel.toString(16)));
  expect(picture).toMatchObject({ width: 2, height: pixels.length / 2 });
});

test('what only a browser can read is left to it, and half a picture is none', async () => {
  expect(await readPng(file(2, [[0, 255, 0, 0, 0, 0, 255]]))).toBeUndefined();
  // The text has 54 bytes, enough to pass the length check, so the signature must reject it.
  expect(await readPng(new TextEncoder().encode('<html>'.repeat(9)))).toBeUndefined();
  await expect(readPng(file(6, [[0, 255, 0, 0, 255]]))).rejects.toThrow('A picture ends too early');
});
