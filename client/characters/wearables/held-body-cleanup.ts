import type { Picture } from '../../renderer/surface.ts';
import { edgesOf, pixelsOf, repainted, type Rgba } from './pixels.ts';

/**
 * Bodies with a weapon were drawn holding a tool, of which bits remain. Before another item is put into their hands,
 * these are removed; skin never changes.
 */

const SHIRT = { top: 55, bottom: 89, left: 45, right: 144 };
/** Remains lie up to `beyond` rows above and below the held item, but only between these rows of the frame. */
const HELD = { beyond: 20, top: 65, bottom: 119 };
const BODY_EDGE = 5;
/** Separate groups of pixels below this row are remains, too. */
const SCRAPS_FROM = 61;
const DONOR_REACH = 6;

const KEEP = 0;
const CLEAR = 1;
const REPAIR = 2;

const rgb = (pixels: Rgba, at: number): [number, number, number] => [pixels[at]!, pixels[at + 1]!, pixels[at + 2]!];

function isSkin(pixels: Rgba, at: number): boolean {
  const [r, g, b] = rgb(pixels, at);
  return pixels[at + 3]! > 0 && r > 90 && r > 1.18 * g && g > 1.08 * b && b > 22;
}

function isGrey(pixels: Rgba, at: number): boolean {
  const color = rgb(pixels, at);
  return pixels[at + 3]! > 0 && !isSkin(pixels, at) && Math.max(...color) - Math.min(...color) < 45;
}

function isShirt(pixels: Rgba, at: number): boolean {
  const [r, g, b] = rgb(pixels, at);
  return pixels[at + 3]! > 0 && !isSkin(pixels, at) && r >= 160 && g >= 150 && b >= 110;
}

/** Groups of touching pixels, also at corners, in reading order. */
export function groupsOf(pixels: Rgba, width: number): number[][] {
  const height = pixels.length / 4 / width;
  const seen = new Uint8Array(width * height);
  const groups: number[][] = [];
  for (let start = 0; start < seen.length; start++) {
    if (seen[start] || !pixels[start * 4 + 3]) continue;
    seen[start] = 1;
    const group = [start];
    for (let next = 0; next < group.length; next++) {
      const [x, y] = [group[next]! % width, Math.floor(group[next]! / width)];
      for (let row = Math.max(0, y - 1); row <= Math.min(height - 1, y + 1); row++)
        for (let column = Math.max(0, x - 1); column <= Math.min(width - 1, x + 1); column++) {
          const pixel = row * width + column;
          if (seen[pixel] || !pixels[pixel * 4 + 3]) continue;
          seen[pixel] = 1;
          group.push(pixel);
        }
    }
    groups.push(group);
  }
  return groups;
}

/** Marks grey pixels beside the body, at the height of the tool. */
function markBeside(marks: Uint8Array, body: Rgba, width: number, tool: { top: number; bottom: number }): void {
  let [left, right] = [width, -1];
  for (let y = SHIRT.top; y <= SHIRT.bottom; y++)
    for (let x = SHIRT.left; x <= Math.min(SHIRT.right, width - 1); x++)
      if (isShirt(body, (y * width + x) * 4)) [left, right] = [Math.min(left, x), Math.max(right, x)];
  if (right < 0) return;
  const last = Math.min(HELD.bottom, tool.bottom + HELD.beyond);
  for (let y = Math.max(HELD.top, tool.top - HELD.beyond); y <= last; y++) {
    let [from, to] = [left - BODY_EDGE, right + BODY_EDGE];
    for (let x = 0; x < width; x++)
      if (isSkin(body, (y * width + x) * 4)) [from, to] = [Math.min(from, x - 1), Math.max(to, x + 1)];
    for (let x = 0; x < width; x++)
      if ((x < from || x > to) && isGrey(body, (y * width + x) * 4)) marks[y * width + x] = CLEAR;
  }
}

function markScraps(marks: Uint8Array, body: Rgba, width: number): void {
  const groups = groupsOf(body, width);
  const largest = groups.reduce((best, group) => (group.length > best.length ? group : best), groups[0] ?? []);
  for (const group of groups)
    if (group !== largest && group.every((pixel) => pixel >= SCRAPS_FROM * width))
      for (const pixel of group) marks[pixel] = CLEAR;
}

/** Byte offset of the nearest pixel to fill a hole with. The pixel opposite must be painted as well. */
function donorOf(marks: Uint8Array, body: Rgba, width: number, pixel: number): number | undefined {
  const height = marks.length / width;
  const [x, y] = [pixel % width, Math.floor(pixel / width)];
  const lends = (at: number): boolean => !marks[at] && body[at * 4 + 3]! > 0;
  for (let away = 1; away <= DONOR_REACH; away++) {
    const [below, above] = [pixel + away * width, pixel - away * width];
    if (y + away < height && y >= away && lends(below) && lends(above)) return below * 4;
    if (x + away < width && x >= away && lends(pixel + away) && lends(pixel - away)) return (pixel + away) * 4;
  }
  return undefined;
}

export function cleanPixels(pixels: Rgba, prop: Rgba, width: number): void {
  const body = pixels.slice();
  const marks = new Uint8Array(body.length / 4);
  const tool = edgesOf(prop, width);
  if (tool) markBeside(marks, body, width, tool);
  markScraps(marks, body, width);
  for (let pixel = 0; pixel < marks.length; pixel++)
    if (marks[pixel] === KEEP && prop[pixel * 4 + 3] && isGrey(body, pixel * 4)) marks[pixel] = REPAIR;
  marks.forEach((mark, pixel) => {
    if (mark === KEEP) return;
    const donor = mark === REPAIR ? donorOf(marks, body, width, pixel) : undefined;
    pixels.set(donor === undefined ? [0, 0, 0, 0] : body.subarray(donor, donor + 4), pixel * 4);
  });
}

const cleaned = new WeakMap<Picture, Map<string, HTMLCanvasElement>>();

/** The body without the tool that it was drawn with. `weapons` are the layers of the item that it will hold. */
export function cleanHeldBody(body: Picture, weapons: readonly Picture[]): HTMLCanvasElement {
  const sources = weapons.map((weapon) => ('src' in weapon ? weapon.src : ''));
  const key = sources.every(Boolean) ? sources.join('|') : undefined;
  const known = key === undefined ? undefined : cleaned.get(body)?.get(key);
  if (known) return known;
  const { width, height } = body;
  const prop = new Uint8ClampedArray(width * height * 4);
  for (const weapon of weapons)
    pixelsOf(weapon, width, height).forEach((value, at) => {
      if (at % 4 === 3 && value) prop[at] = value;
    });
  const canvas = repainted(body, (pixels) => cleanPixels(pixels, prop, width));
  if (key !== undefined) {
    if (!cleaned.has(body)) cleaned.set(body, new Map());
    cleaned.get(body)!.set(key, canvas);
  }
  return canvas;
}
