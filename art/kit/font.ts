/*
 * Turns text into a grid of pixel coverage, using the outlines of a TrueType font. `letters` loads
 * the font on first use and keeps it. For each character it looks up the glyph, fetches its
 * contours, and flattens their curves into straight lines at the current pen position. It then
 * cuts all lines with fine horizontal rows and fills between the crossings. Font units have y
 * pointing up, while the resulting grid counts its rows down from the top.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';

/** The points of a contour. Between two control points (`on` is false) the curve passes through their middle. */
type Contour = readonly { x: number; y: number; on: boolean }[];

interface Face {
  unitsPerEm: number;
  glyphOf(code: number): number;
  advance(glyph: number): number;
  outline(glyph: number): Contour[];
}

function readFace(path: string): Face {
  // The package is looked up from the working directory, so the process has to run where its
  // package.json can reach the font.
  const file = readFileSync(createRequire(join(process.cwd(), 'package.json')).resolve(path));
  const tables = new Map<string, Buffer>();
  // The table directory starts at byte 12 with 16 bytes per table: the name, then at 8 the offset
  // and at 12 the length.
  for (let at = 12; at < 12 + file.readUInt16BE(4) * 16; at += 16) {
    const from = file.readUInt32BE(at + 8);
    tables.set(file.toString('latin1', at, at + 4), file.subarray(from, from + file.readUInt32BE(at + 12)));
  }
  const table = (name: string): Buffer => tables.get(name)!;
  const [head, hhea, hmtx, glyf, loca] = ['head', 'hhea', 'hmtx', 'glyf', 'loca'].map(table) as [
    Buffer,
    Buffer,
    Buffer,
    Buffer,
    Buffer,
  ];
  const wide = head.readInt16BE(50) === 1;
  const metrics = hhea.readUInt16BE(34);
  const codes = readCodes(table('cmap'));
  // The short form of `loca` stores half of each offset, hence the doubling.
  const start = (glyph: number): number => (wide ? loca.readUInt32BE(glyph * 4) : loca.readUInt16BE(glyph * 2) * 2);
  const outline = (glyph: number): Contour[] => {
    const at = start(glyph);
    // Equal offsets mean a glyph without an outline, such as a space. Reading on would take the
    // header of the next glyph for its own.
    if (start(glyph + 1) === at) return [];
    // A negative number of contours marks a glyph made of others. `outline` is passed on, so that
    // parts can be compound themselves.
    return glyf.readInt16BE(at) < 0 ? compound(glyf, at, outline) : simple(glyf, at);
  };
  return {
    unitsPerEm: head.readUInt16BE(18),
    // A character that the font lacks gets glyph 0, the font's sign for a missing one.
    glyphOf: (code) => codes.get(code) ?? 0,
    // The table may end early; all later glyphs share the last advance.
    advance: (glyph) => hmtx.readUInt16BE(Math.min(glyph, metrics - 1) * 4),
    outline,
  };
}

/** Maps character codes to glyph numbers. */
function readCodes(cmap: Buffer): Map<number, number> {
  const codes = new Map<number, number>();
  for (let i = 0; i < cmap.readUInt16BE(2); i++) {
    const at = cmap.readUInt32BE(8 + i * 8);
    // Only format 4, which maps ranges of 16-bit codes, is read; subtables in other formats are
    // passed over.
    if (cmap.readUInt16BE(at) !== 4) continue;
    const count = cmap.readUInt16BE(at + 6) / 2;
    // Two padding bytes lie between the ends and the starts, hence 16 and not 14.
    const [ends, starts] = [at + 14, at + 16 + count * 2];
    for (let k = 0; k < count; k++) {
      const [end, first] = [cmap.readUInt16BE(ends + k * 2), cmap.readUInt16BE(starts + k * 2)];
      const delta = cmap.readUInt16BE(starts + count * 2 + k * 2);
      const rangeAt = starts + count * 4 + k * 2;
      const range = cmap.readUInt16BE(rangeAt);
      for (let code = first; code <= end && code < 0xffff; code++) {
        // A range offset counts from the place where it is itself stored. Without one, the code is
        // the raw value.
        const raw = range ? cmap.readUInt16BE(rangeAt + range + (code - first) * 2) : code;
        // The sum wraps at 65536, which lets a delta act as a negative number: 65 + 65500 gives
        // 29.
        if (raw) codes.set(code, (raw + delta) & 0xffff);
      }
    }
  }
  return codes;
}

/**
 * Flags, x values and y values follow each other without stored offsets, so `read` moves through
 * all of them and the order of the steps must stay.
 */
function simple(glyf: Buffer, at: number): Contour[] {
  const count = glyf.readInt16BE(at);
  const ends = Array.from({ length: count }, (_, i) => glyf.readUInt16BE(at + 10 + i * 2));
  const points = ends.at(-1)! + 1;
  let read = at + 10 + count * 2;
  read += 2 + glyf.readUInt16BE(read);
  const flags: number[] = [];
  while (flags.length < points) {
    const flag = glyf[read++]!;
    flags.push(flag);
    // Bit 8 says that the next byte counts further copies of this flag.
    if (flag & 8) for (let repeat = glyf[read++]!; repeat > 0; repeat--) flags.push(flag);
  }
  // Values are stored as differences. With the `short` bit a single byte follows and `same` is its
  // sign; without it, `same` means no change and no bytes, otherwise a signed 16-bit number
  // follows.
  const axis = (short: number, same: number): number[] => {
    let value = 0;
    return flags.map((flag) => {
      if (flag & short) value += flag & same ? glyf[read++]! : -glyf[read++]!;
      else if (!(flag & same)) {
        value += glyf.readInt16BE(read);
        read += 2;
      }
      return value;
    });
  };
  const xs = axis(2, 16);
  const ys = axis(4, 32);
  return ends.map((end, i) => {
    const from = i ? ends[i - 1]! + 1 : 0;
    return flags.slice(from, end + 1).map((flag, k) => ({ x: xs[from + k]!, y: ys[from + k]!, on: (flag & 1) === 1 }));
  });
}

/** The contours of a glyph that consists of other glyphs, each with an offset. */
function compound(glyf: Buffer, at: number, outline: (glyph: number) => Contour[]): Contour[] {
  const contours: Contour[] = [];
  let read = at + 10;
  // Starting with bit 32, which announces another part, makes the loop read the first one.
  for (let flags = 32; flags & 32;) {
    flags = glyf.readUInt16BE(read);
    const glyph = glyf.readUInt16BE(read + 2);
    const words = flags & 1;
    const [dx, dy] = words
      ? [glyf.readInt16BE(read + 4), glyf.readInt16BE(read + 6)]
      : [glyf.readInt8(read + 4), glyf.readInt8(read + 5)];
    read += words ? 8 : 6;
    // Steps over the scale values of a part, so that `read` lands on the next one.
    read += flags & 8 ? 2 : flags & 64 ? 4 : flags & 128 ? 8 : 0;
    contours.push(...outline(glyph).map((contour) => contour.map((p) => ({ ...p, x: p.x + dx, y: p.y + dy }))));
  }
  return contours;
}

export interface Lettering {
  width: number;
  height: number;
  /** How much of each pixel the letters cover, 0 to 1, from the top left. */
  cover: Float32Array;
}

let sarabun: Face | undefined;

/** Draws a text with a font size in pixels, for signs in the city. */
export function letters(text: string, size: number): Lettering {
  const grid = 4;
  const lines: [x0: number, y0: number, x1: number, y1: number][] = [];
  sarabun ??= readFace('@expo-google-fonts/sarabun/700Bold/Sarabun_700Bold.ttf');
  const scale = size / sarabun.unitsPerEm;
  let pen = 0;
  for (const char of text) {
    const glyph = sarabun.glyphOf(char.codePointAt(0)!);
    for (const contour of sarabun.outline(glyph)) lines.push(...flatten(contour, scale, pen));
    pen += sarabun.advance(glyph) * scale;
  }
  // The baseline lies 1.12 sizes below the top. At size 10 the height is 11.2 + 3, rounded up to
  // 15.
  const [above, below] = [size * 1.12, size * 0.3];
  const [width, height] = [Math.ceil(pen), Math.ceil(above + below)];
  const cover = new Float32Array(width * height);
  for (let row = 0; row < height * grid; row++) {
    const y = above - (row + 0.5) / grid;
    // Keeps lines with exactly one end at or below `y`. This drops horizontal lines, which would
    // divide by zero below, and counts a corner shared by two rising lines once.
    const crossings = lines
      .filter(([, y0, , y1]) => y0 <= y !== y1 <= y)
      .map(([x0, y0, x1, y1]) => ({ x: x0 + ((y - y0) / (y1 - y0)) * (x1 - x0), turn: y1 > y0 ? 1 : -1 }))
      .sort((a, b) => a.x - b.x);
    let turns = 0;
    crossings.forEach(({ x, turn }, i) => {
      // The inside is where the turns don't cancel out. The inner contour of an O runs the other
      // way and brings the sum back to 0, which leaves the hole.
      turns += turn;
      if (!turns || !crossings[i + 1]) return;
      for (let sub = Math.round(x * grid); sub < Math.round(crossings[i + 1]!.x * grid); sub++) {
        const col = Math.floor(sub / grid);
        // A pixel has 4 by 4 samples, each worth 1/16.
        if (col >= 0 && col < width) cover[Math.floor(row / grid) * width + col]! += 1 / (grid * grid);
      }
    });
  }
  return { width, height, cover };
}

function flatten(contour: Contour, scale: number, pen: number): [number, number, number, number][] {
  const points: Contour[number][] = [];
  contour.forEach((p, i) => {
    const before = contour[(i + contour.length - 1) % contour.length]!;
    // Adds the implied point between two control points, so that each control point has a point on
    // the curve at either side.
    if (!p.on && !before.on) points.push({ x: (p.x + before.x) / 2, y: (p.y + before.y) / 2, on: true });
    points.push(p);
  });
  const first = points.findIndex((p) => p.on);
  // Starts at a point on the curve and repeats it at the end. This closes the contour and gives
  // every control point both neighbours.
  const ring = [...points.slice(first), ...points.slice(0, first + 1)];
  const path: [number, number][] = [];
  for (let i = 0; i < ring.length; i++) {
    const p = ring[i]!;
    if (p.on) path.push([p.x, p.y]);
    else {
      const [a, b] = [ring[i - 1]!, ring[i + 1]!];
      for (const t of [0.25, 0.5, 0.75]) {
        const s = 1 - t;
        path.push([s * s * a.x + 2 * s * t * p.x + t * t * b.x, s * s * a.y + 2 * s * t * p.y + t * t * b.y]);
      }
    }
  }
  // After `slice(1)`, index `i` refers to the point before, so each entry joins two successive
  // points. The pen shifts x only.
  return path.slice(1).map(([x, y], i) => [path[i]![0] * scale + pen, path[i]![1] * scale, x * scale + pen, y * scale]);
}
