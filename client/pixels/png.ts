import { colorOf, type Layer, withAlpha } from './layer.ts';

/** Reads PNG files without a canvas, since canvases in a worker have to wait for the page's main thread. */

/** Bytes per pixel of the supported colour types: 3 (palette) and 6 (RGBA). */
const BYTES: Readonly<Record<number, number>> = { 3: 1, 6: 4 };
const EIGHT_BITS = 8;

interface Chunks {
  width: number;
  height: number;
  /** Bytes per pixel. */
  step: number;
  /** The palette, in the format of layers. */
  colors: Uint32Array;
  /** The compressed rows. */
  body: Uint8Array[];
}

function chunksOf(file: Uint8Array): Chunks | undefined {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength);
  if (file.length < 33 || view.getUint32(0) !== 0x89504e47) return undefined;
  const [depth, kind, , , woven] = file.subarray(24, 29);
  const step = BYTES[kind!];
  if (depth !== EIGHT_BITS || woven || !step) return undefined;
  const colors = new Uint32Array(256).fill(0xff000000);
  const body: Uint8Array[] = [];
  for (let at = 8; at + 12 <= file.length;) {
    const length = view.getUint32(at);
    const name = String.fromCharCode(...file.subarray(at + 4, at + 8));
    const content = file.subarray(at + 8, at + 8 + length);
    if (name === 'IDAT') body.push(content);
    else if (name === 'PLTE')
      for (let i = 0; i * 3 < length; i++)
        colors[i] = colorOf(content[i * 3]!, content[i * 3 + 1]!, content[i * 3 + 2]!);
    else if (name === 'tRNS') content.forEach((alpha, i) => (colors[i] = alpha && withAlpha(colors[i]!, alpha)));
    at += length + 12;
  }
  return { width: view.getUint32(16), height: view.getUint32(20), step, colors, body };
}

async function unpacked(body: readonly Uint8Array[], length: number): Promise<Uint8Array> {
  const { writable, readable } = new DecompressionStream('deflate');
  const writer = writable.getWriter();
  /** Errors of writing also appear when reading. */
  const written = Promise.all([...body.map((part) => writer.write(part as BufferSource)), writer.close()]);
  written.catch(() => {});
  const rows = new Uint8Array(length);
  const reader = readable.getReader();
  let at = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) break;
    rows.set(value, at);
    at += value.length;
  }
  if (at < length) throw new Error('A picture ends too early');
  return rows;
}

/** Reverses the filter of each row, which stores differences to the pixels to the left and above. */
function settle(rows: Uint8Array, span: number, step: number): void {
  for (let row = 0; row < rows.length; row += span) {
    const how = rows[row]!;
    if (!how) continue;
    for (let i = row + 1; i < row + span; i++) {
      const left = i - step > row ? rows[i - step]! : 0;
      const above = row ? rows[i - span]! : 0;
      const corner = row && i - step > row ? rows[i - span - step]! : 0;
      const guess =
        how === 1 ? left : how === 2 ? above : how === 3 ? (left + above) >> 1 : nearest(left, above, corner);
      rows[i] = rows[i]! + guess;
    }
  }
}

function nearest(left: number, above: number, corner: number): number {
  const guess = left + above - corner;
  const a = Math.abs(guess - left);
  const b = Math.abs(guess - above);
  const c = Math.abs(guess - corner);
  return a <= b && a <= c ? left : b <= c ? above : corner;
}

/** Resolves to nothing if only the browser can decode the file. */
export async function readPng(file: Uint8Array): Promise<Layer | undefined> {
  const chunks = chunksOf(file);
  if (!chunks || typeof DecompressionStream === 'undefined') return undefined;
  const { width, height, step, colors, body } = chunks;
  const span = width * step + 1;
  const rows = await unpacked(body, span * height);
  settle(rows, span, step);
  const pixels = new Uint32Array(width * height);
  for (let y = 0, to = 0; y < height; y++)
    for (let x = 0, from = y * span + 1; x < width; x++, to++, from += step)
      if (step === 1) pixels[to] = colors[rows[from]!]!;
      else if (rows[from + 3]) pixels[to] = colorOf(rows[from]!, rows[from + 1]!, rows[from + 2]!, rows[from + 3]);
  return { width, height, pixels };
}
