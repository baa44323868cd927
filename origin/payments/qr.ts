/** Makes QR codes of one size: 33 modules a side, up to 78 letters, lowest error correction, first mask. */

const SIZE = 33;
const DATA_BYTES = 80;
const REPAIR_BYTES = 20;
const LONGEST = 78;
/** Format bits for this error correction and mask, most significant first. */
const FORMAT = '111011111000100';
const QUIET = 4;

/** Multiplies in the finite field of the error correction. */
function times(a: number, b: number): number {
  let product = 0;
  for (; b; b >>= 1) {
    if (b & 1) product ^= a;
    a = (a << 1) ^ (a & 0x80 ? 0x11d : 0);
  }
  return product;
}

function repairBytes(data: readonly number[]): number[] {
  let divisor = [1];
  for (let i = 0, root = 1; i < REPAIR_BYTES; i++, root = times(root, 2))
    divisor = [...divisor, 0].map((factor, at) => factor ^ times(divisor[at - 1] ?? 0, root));
  const rest = [...data, ...divisor.slice(1).fill(0)];
  for (let at = 0; at < data.length; at++) {
    const factor = rest[at]!;
    divisor.forEach((value, i) => (rest[at + i]! ^= times(value, factor)));
  }
  return rest.slice(data.length);
}

const bits = (value: number): string => value.toString(2).padStart(8, '0');

function messageBits(text: string): string {
  const letters = Buffer.from(text);
  if (letters.length > LONGEST) throw new Error('Text is too long for this code');
  const written = `0100${bits(letters.length)}${[...letters].map(bits).join('')}0000`;
  const data = written.match(/.{8}/g)!.map((byte) => Number.parseInt(byte, 2));
  for (let i = 0; data.length < DATA_BYTES; i++) data.push(i % 2 ? 0x11 : 0xec);
  return [...data, ...repairBytes(data)].map(bits).join('');
}

const CORNERS = [
  [3, 3],
  [3, SIZE - 4],
  [SIZE - 4, 3],
] as const;
const ALIGNMENT = 26;

const ring = (x: number, y: number, [cx, cy]: readonly [number, number]): number =>
  Math.max(Math.abs(x - cx), Math.abs(y - cy));

/** The fixed modules of a code of this size; undefined where data goes. */
function patternAt(x: number, y: number): boolean | undefined {
  for (const corner of CORNERS) {
    const distance = ring(x, y, corner);
    if (distance <= 4) return distance !== 2 && distance !== 4;
  }
  const aligned = ring(x, y, [ALIGNMENT, ALIGNMENT]);
  if (aligned <= 2) return aligned !== 1;
  if (x === 6 || y === 6) return (x + y) % 2 === 0;
  if (x === 8 && y === SIZE - 8) return true;
  const bit = formatBit(x, y);
  return bit === undefined ? undefined : FORMAT[bit] === '1';
}

/** The format stands around the upper left corner and again along the other two; undefined elsewhere. */
function formatBit(x: number, y: number): number | undefined {
  if (y === 8 && x <= 8) return x > 6 ? x - 1 : x;
  if (x === 8 && y < 8) return y > 6 ? 8 : 14 - y;
  if (y === 8 && x >= SIZE - 8) return x - (SIZE - 15);
  if (x === 8 && y > SIZE - 8) return SIZE - 1 - y;
  return undefined;
}

/** The QR code of a text, as a picture. */
export function qrPicture(text: string): string {
  const message = messageBits(text);
  const dark: string[] = [];
  let at = 0;
  const draw = (x: number, y: number): void => {
    const pattern = patternAt(x, y);
    const on = pattern ?? (message[at++] === '1') !== ((x + y) % 2 === 0);
    if (on) dark.push(`M${x} ${y}h1v1h-1z`);
  };
  // Data goes up and down in pairs of columns, from the right, and skips the column of the timing pattern.
  for (let right = SIZE - 1, up = true; right > 0; right -= 2, up = !up) {
    if (right === 6) right = 5;
    for (let i = 0; i < SIZE; i++) for (const x of [right, right - 1]) draw(x, up ? SIZE - 1 - i : i);
  }
  for (let y = 0; y < SIZE; y++) draw(6, y);
  const side = SIZE + 2 * QUIET;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${side * 10}" height="${side * 10}" viewBox="-${QUIET} -${QUIET} ${side} ${side}" shape-rendering="crispEdges"><path fill="#fff" d="M-${QUIET}-${QUIET}h${side}v${side}h-${side}z"/><path d="${dark.join('')}"/></svg>`;
}
