/*
 * Writes rasters as PNG files and reads them back. `png` tries a palette first and falls back to
 * RGBA, while `movingPng` always uses RGBA and stores later frames as changes. Both put a filter
 * byte of 0 before each row, and `readPng` counts on that: it skips the byte and takes the pixels
 * as they are.
 */
import { deflateSync, inflateSync } from 'node:zlib';
import { raster, type Raster } from './raster.ts';

const SIGNATURE = Uint8Array.of(137, 80, 78, 71, 13, 10, 26, 10);
/**
 * The checksum of each possible byte, worked out once so that `crc` needs one lookup per byte.
 */
const CRC = Uint32Array.from({ length: 256 }, (_, n) => {
  for (let bit = 0; bit < 8; bit++) n = n & 1 ? 0xedb88320 ^ (n >>> 1) : n >>> 1;
  return n;
});

function crc(bytes: Uint8Array): number {
  let c = 0xffffffff;
  for (const byte of bytes) c = CRC[(c ^ byte) & 255]! ^ (c >>> 8);
  return (c ^ 0xffffffff) >>> 0;
}

/**
 * The length counts the body alone, but the checksum covers the name too. The 8 extra bytes are
 * the length and the checksum.
 */
function chunk(name: string, body: Uint8Array): Buffer {
  const named = Buffer.concat([Buffer.from(name, 'latin1'), body]);
  const frame = Buffer.alloc(named.length + 8);
  frame.writeUInt32BE(body.length, 0);
  frame.set(named, 4);
  frame.writeUInt32BE(crc(named), named.length + 4);
  return frame;
}

/** A picture's colours and their indices by pixel, or undefined if it has more than 256 colours. */
function indexed({ width, height, data }: Raster): { rows: Uint8Array; colors: number[] } | undefined {
  // Reads four bytes as one number. On a little-endian machine red is the lowest byte and alpha
  // the highest, which the shifts here and in `png` rely on.
  const pixels = new Uint32Array(data.buffer, data.byteOffset, width * height);
  const places = new Map<number, number>();
  const rows = new Uint8Array((width + 1) * height);
  // No unsigned pixel equals -1, so the first one is always looked up. After that, runs of one
  // colour skip the map.
  let last = -1;
  let place = 0;
  for (let y = 0, from = 0; y < height; y++)
    for (let x = 0, to = y * (width + 1) + 1; x < width; x++, from++, to++) {
      // Fully transparent pixels all become 0, so colours hidden in them don't use up places in
      // the palette.
      const pixel = pixels[from]! >>> 24 ? pixels[from]! : 0;
      if (pixel !== last) {
        last = pixel;
        const known = places.get(pixel);
        if (known === undefined) {
          if (places.size === 256) return undefined;
          // `place` gets the size before the entry is added, so places count 0, 1, 2 in the order
          // of insertion, the same order in which `places.keys()` lists the colours.
          places.set(pixel, (place = places.size));
        } else place = known;
      }
      rows[to] = place;
    }
  return { rows, colors: [...places.keys()] };
}

const PALETTE = 3;
const RGBA = 6;

/** The beginning of a file: signature, size, 8 bits per channel and the kind of pixels. */
function beginning({ width, height }: Raster, kind: typeof PALETTE | typeof RGBA): Uint8Array[] {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, kind], 8);
  return [SIGNATURE, chunk('IHDR', header)];
}

/** Pixel art has few colours, so most pictures become small palette images; the rest are written as plain RGBA. */
export function png(picture: Raster): Buffer {
  const palette = indexed(picture);
  const parts = beginning(picture, palette ? PALETTE : RGBA);
  if (palette) {
    const bytes = palette.colors.flatMap((c) => [c & 255, (c >>> 8) & 255, (c >>> 16) & 255]);
    parts.push(chunk('PLTE', Uint8Array.from(bytes)));
    parts.push(
      chunk(
        'tRNS',
        Uint8Array.from(palette.colors, (c) => c >>> 24),
      ),
    );
    parts.push(chunk('IDAT', deflateSync(palette.rows, { level: 7 })));
  } else {
    parts.push(chunk('IDAT', plainRows(picture)));
  }
  parts.push(chunk('IEND', new Uint8Array()));
  return Buffer.concat(parts);
}

/** The pixels of `after` that differ from `before`; all others are transparent. */
function changes(before: Raster, after: Raster): Raster {
  const picture = raster(after.width, after.height);
  const [old, next, to] = [before, after, picture].map(({ data }) => new Uint32Array(data.buffer, data.byteOffset));
  // A pixel that turns transparent can't be expressed, as it would let the old one show through;
  // hence frames must be opaque.
  for (let i = 0; i < next!.length; i++) if (next![i] !== old![i]) to![i] = next![i]!;
  return picture;
}

const plainRows = ({ width, height, data }: Raster): Buffer => {
  const rows = new Uint8Array((width * 4 + 1) * height);
  // Each row moves one byte further than its pixels, leaving the zero for the filter in front.
  for (let y = 0; y < height; y++) rows.set(data.subarray(y * width * 4, (y + 1) * width * 4), y * (width * 4 + 1) + 1);
  return deflateSync(rows, { level: 7 });
};

/** An endless animation of opaque frames. Programs that don't support it show the first frame. */
export function movingPng(frames: readonly Raster[], frameMs: number): Buffer {
  const { width, height } = frames[0]!;
  const play = Buffer.alloc(8);
  // The second number, the count of plays, stays 0, which means endless.
  play.writeUInt32BE(frames.length, 0);
  const parts = [...beginning(frames[0]!, RGBA), chunk('acTL', play)];
  let count = 0;
  // Control and data chunks share one count without gaps. Two frames give control 0, control 1 and
  // data 2; the first frame's IDAT has no number.
  const numbered = (bytes: Buffer): Buffer => {
    bytes.writeUInt32BE(count++, 0);
    return bytes;
  };
  frames.forEach((frame, i) => {
    const control = Buffer.alloc(26);
    control.writeUInt32BE(width, 4);
    control.writeUInt32BE(height, 8);
    // The delay is a fraction of a second, here frameMs / 1000. It has 16 bits, so a value above
    // 65535 throws.
    control.writeUInt16BE(frameMs, 20);
    control.writeUInt16BE(1000, 22);
    // Draw later frames over the previous ones.
    control[25] = i ? 1 : 0;
    parts.push(chunk('fcTL', numbered(control)));
    if (!i) parts.push(chunk('IDAT', plainRows(frame)));
    else
      parts.push(chunk('fdAT', numbered(Buffer.concat([Buffer.alloc(4), plainRows(changes(frames[i - 1]!, frame))]))));
  });
  parts.push(chunk('IEND', new Uint8Array()));
  return Buffer.concat(parts);
}

/** Reads back a picture that `png` wrote, or the first frame of a moving one. */
export function readPng(file: Buffer): Raster {
  const parts: Record<string, Buffer[]> = {};
  // Starts behind the signature. Every chunk has 12 bytes besides its body: length, name and
  // checksum.
  for (let at = 8; at < file.length;) {
    const length = file.readUInt32BE(at);
    const name = file.toString('latin1', at + 4, at + 8);
    // The picture data may be split over several chunks of one name, so they are collected in
    // order and joined before inflating.
    (parts[name] ??= []).push(file.subarray(at + 8, at + 8 + length));
    at += length + 12;
  }
  const header = parts['IHDR']![0]!;
  const picture = raster(header.readUInt32BE(0), header.readUInt32BE(4));
  const rows = inflateSync(Buffer.concat(parts['IDAT']!));
  const { width, height, data } = picture;
  const colors = parts['PLTE']?.[0];
  const alphas = parts['tRNS']?.[0];
  for (let y = 0, to = 0; y < height; y++)
    for (let x = 0; x < width; x++, to += 4) {
      if (!colors) data.set(rows.subarray(y * (width * 4 + 1) + 1 + x * 4).subarray(0, 4), to);
      else {
        const place = rows[y * (width + 1) + 1 + x]!;
        data.set(colors.subarray(place * 3, place * 3 + 3), to);
        // Without an alpha for its place, a colour is opaque.
        data[to + 3] = alphas?.[place] ?? 255;
      }
    }
  return picture;
}
