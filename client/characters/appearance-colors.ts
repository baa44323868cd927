import type { Appearance } from '../../shared/types/appearance.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { makeCanvas } from '../renderer/images/canvas.ts';

/** Recolours character art for a player's look. Hair and clothes are found by their colour and height on the figure. */

type Rgb = readonly [r: number, g: number, b: number];

/** The colours that all character art is drawn in. */
export const ORIGINAL_COLORS = { hairColor: '#414853', shirt: '#e3d8ba', pants: '#414853' } as const;
export const ORIGINAL_SKIN = '#c78c62';

type Region = keyof typeof ORIGINAL_COLORS;
const REGIONS = Object.keys(ORIGINAL_COLORS) as Region[];

/** Pixels of this brightness get exactly the chosen colour; others become brighter or darker. */
const REFERENCE: Record<Region, number> = { hairColor: 65, shirt: 216, pants: 65 };
const SKIN_REFERENCE: Rgb = [199, 140, 98];

const MOST_SOURCES = 272;
const MOST_VARIANTS = 4;
/** Pictures kept for each look: enough to stand, and to walk in two directions. */
const LATEST = 24;

const hexOf = (value: unknown, source: string): string =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value) ? value.toLowerCase() : source;

const rgbOf = (hex: string): Rgb => {
  const part = (at: number): number => parseInt(hex.slice(at, at + 2), 16);
  return [part(1), part(3), part(5)];
};

/** A key for the colours of a look: looks with the same key recolour every picture alike. */
export const colorSignature = (look?: Appearance): string => paletteOf(look).signature;

interface Palette {
  /** The look's values when this was made. They are compared, as an edited look changes in place. */
  chosen: readonly unknown[];
  signature: string;
  male: boolean;
  /** The colours that differ from those of the art; undefined if none does. */
  targets?: { skin?: Rgb; regions: Partial<Record<Region, Rgb>> };
  /** The last pictures in these colours, as a crowd has more looks than `AppearanceColors` keeps of each picture. */
  latest: Map<object, HTMLCanvasElement>;
}

const CHOICES = ['gender', 'skinId', 'hairColor', 'shirt', 'pants', 'skin'] as const;
const palettes = new WeakMap<Appearance, Palette>();
const PLAIN: Appearance = {};

/** Called for every player in every frame, so the palette is kept until the look changes. */
function paletteOf(person: Appearance | null | undefined): Palette {
  const look = person ?? PLAIN;
  const known = palettes.get(look);
  if (known && CHOICES.every((name, i) => look[name] === known.chosen[i])) return known;
  const palette = makePalette(look);
  palettes.set(look, palette);
  return palette;
}

function makePalette(look: Appearance): Palette {
  const male = look.gender ? look.gender === 'male' : look.skinId === 'male-02';
  const colours = REGIONS.map((name) => hexOf(look[name], ORIGINAL_COLORS[name]));
  const skin = hexOf(look.skin, ORIGINAL_SKIN);
  const changed = REGIONS.map((name, i) => [name, colours[i]!] as const).filter(
    ([name, hex]) => hex !== ORIGINAL_COLORS[name],
  );
  return {
    chosen: CHOICES.map((name) => look[name]),
    signature: JSON.stringify([male, ...colours, skin]),
    male,
    targets:
      changed.length || skin !== ORIGINAL_SKIN
        ? {
            skin: skin === ORIGINAL_SKIN ? undefined : rgbOf(skin),
            regions: Object.fromEntries(changed.map(([name, hex]) => [name, rgbOf(hex)])),
          }
        : undefined,
    latest: new Map(),
  };
}

const isWarm = (r: number, g: number, b: number): boolean => r > 1.12 * g && g > 1.08 * b;

function isHair(pixels: Uint8ClampedArray, at: number, male: boolean): boolean {
  const r = pixels[at]!;
  const g = pixels[at + 1]!;
  const b = pixels[at + 2]!;
  const light = (r + g + b) / 3;
  if (!pixels[at + 3] || light < 18 || light >= 115) return false;
  if (male && r <= 140 && g <= 70 && b <= 42 && isWarm(r, g, b)) return true;
  return Math.max(r, g, b) - Math.min(r, g, b) < 36 && !isWarm(r, g, b);
}

function paintedRows(pixels: Uint8ClampedArray, width: number, height: number): [top: number, bottom: number] {
  let top = -1;
  let bottom = -1;
  for (let i = 3, pixel = 0; pixel < width * height; i += 4, pixel++) {
    if (!pixels[i]) continue;
    const row = Math.floor(pixel / width);
    if (top < 0) top = row;
    bottom = row;
  }
  return [top, bottom];
}

/** Finds hair by flood fill from the top of the head, so that dark pixels of the face keep their colour. */
function scalpHair(
  pixels: Uint8ClampedArray,
  width: number,
  height: number,
  top: number,
  span: number,
  male: boolean,
): Uint8Array {
  const hair = new Uint8Array(width * height);
  const queue: number[] = [];
  const take = (pixel: number): void => {
    if (hair[pixel] || !isHair(pixels, 4 * pixel, male)) return;
    hair[pixel] = 1;
    queue.push(pixel);
  };
  for (let row = top; row < top + 0.08 * span && row < height; row++)
    for (let x = 0; x < width; x++) take(row * width + x);
  for (let next = 0; next < queue.length; next++) {
    const pixel = queue[next]!;
    const x = pixel % width;
    const row = (pixel - x) / width;
    if (x > 0) take(pixel - 1);
    if (x < width - 1) take(pixel + 1);
    if (row > top) take(pixel - width);
    if (row + 1 < height && row + 1 < top + 0.2 * span) take(pixel + width);
  }
  return hair;
}

/** Where clothes are on the figure, as fractions of its height from the top. */
const SHIRT = [0.2, 0.49] as const;
const PANTS = [0.49, 0.76] as const;

export function recolorPixels(
  pixels: Uint8ClampedArray,
  width: number,
  height: number,
  look?: Appearance,
): Uint8ClampedArray {
  const { targets, male } = paletteOf(look);
  if (!targets) return pixels;
  const [top, bottom] = paintedRows(pixels, width, height);
  if (top < 0) return pixels;
  const span = bottom - top + 1;
  const hair = scalpHair(pixels, width, height, top, span, male);

  for (let pixel = top * width; pixel < (bottom + 1) * width; pixel++) {
    const at = 4 * pixel;
    if (!pixels[at + 3]) continue;
    const r = pixels[at]!;
    const g = pixels[at + 1]!;
    const b = pixels[at + 2]!;
    if (targets.skin && !hair[pixel] && r > 95 && r > 1.17 * g && g > 1.08 * b && b > 0.43 * g) {
      for (let i = 0; i < 3; i++)
        pixels[at + i] = Math.min(255, Math.round((pixels[at + i]! * targets.skin[i]!) / SKIN_REFERENCE[i]!));
      continue;
    }
    const light = (r + g + b) / 3;
    if (light < 18 || (!hair[pixel] && isWarm(r, g, b))) continue;
    const region = hair[pixel] ? 'hairColor' : clothingAt(r, g, b, light, (Math.floor(pixel / width) - top) / span);
    const target = region && targets.regions[region];
    if (!target) continue;
    // Brightness carries the shading over to the new colour.
    for (let i = 0; i < 3; i++) pixels[at + i] = Math.min(255, Math.round((target[i]! * light) / REFERENCE[region]));
  }
  return pixels;
}

function clothingAt(r: number, g: number, b: number, light: number, down: number): Region | undefined {
  const chroma = Math.max(r, g, b) - Math.min(r, g, b);
  if (down >= SHIRT[0] && down < SHIRT[1] && light > 125 && r >= b && g >= b && chroma < 65) return 'shirt';
  if (down >= PANTS[0] && down < PANTS[1] && chroma < 36 && light < 125) return 'pants';
  return undefined;
}

type Source = CanvasImageSource & { width: number; height: number };

/** Recolours pictures and caches them by source and look. The results are shared, so don't draw on them. */
export class AppearanceColors {
  readonly cache = new Map<object, Map<string, HTMLCanvasElement>>();

  image<T extends Source | undefined>(source: T, look?: Appearance): T | HTMLCanvasElement {
    const { targets, signature, latest } = paletteOf(look);
    if (!source || !targets) return source;
    let canvas = latest.get(source);
    if (canvas) return canvas;
    canvas = this.variant(source, signature, look);
    latest.set(source, canvas);
    trimOldest(latest, LATEST);
    return canvas;
  }

  private variant(source: Source, signature: string, look?: Appearance): HTMLCanvasElement {
    let variants = this.cache.get(source);
    if (!variants) {
      this.cache.set(source, (variants = new Map()));
      trimOldest(this.cache, MOST_SOURCES);
    }
    const known = variants.get(signature);
    if (known) return known;
    const canvas = makeCanvas(source.width, source.height);
    const ctx = canvas.getContext('2d', { willReadFrequently: true })!;
    ctx.drawImage(source, 0, 0);
    const picture = ctx.getImageData(0, 0, canvas.width, canvas.height);
    recolorPixels(picture.data, canvas.width, canvas.height, look);
    ctx.putImageData(picture, 0, 0);
    variants.set(signature, canvas);
    trimOldest(variants, MOST_VARIANTS);
    return canvas;
  }
}
