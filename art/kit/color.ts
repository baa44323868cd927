/** Colours are 0xRRGGBB; a ramp is one material: the line where it is cut off, then its dark, middle and light tone. */
export type Ramp = readonly [line: number, dark: number, mid: number, light: number];

export const INK = 0x090b12;

/** Night blue that every shadow leans to, and the lamplight that every bright side leans to. */
const NIGHT = 0x1a1d42;
const LAMP = 0xffe9c4;

export const red = (c: number): number => (c >> 16) & 255;
export const green = (c: number): number => (c >> 8) & 255;
export const blue = (c: number): number => c & 255;
export const rgb = (r: number, g: number, b: number): number =>
  (clampByte(r) << 16) | (clampByte(g) << 8) | clampByte(b);

const clampByte = (v: number): number => Math.max(0, Math.min(255, Math.round(v)));

export function mix(a: number, b: number, share: number): number {
  const keep = 1 - share;
  return rgb(red(a) * keep + red(b) * share, green(a) * keep + green(b) * share, blue(a) * keep + blue(b) * share);
}

/** The three tones of a material under the market's lamps. */
export function ramp(mid: number, depth = 0.42, shine = 0.26): Ramp {
  return [mix(mid, INK, 0.74), mix(mid, NIGHT, depth), mid, mix(mid, LAMP, shine)];
}

const GREY = 0xb9c3d9;

/** Black cloth: lamplight would make its bright side brown. */
export function black(mid: number): Ramp {
  const [line, dark] = ramp(mid);
  return [line, dark, mid, mix(mid, GREY, 0.16)];
}

/** A material that gives light itself: the same on every side. */
export const glow = (c: number, edge = mix(c, INK, 0.5)): Ramp => [edge, c, c, c];
