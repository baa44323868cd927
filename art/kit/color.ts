/** Colours of a material as 0xRRGGBB: its outline, then its dark, middle and light tone. */
export type Ramp = readonly [line: number, dark: number, mid: number, light: number];

export const INK = 0x090b12;

/** Dark tones are mixed with night blue, light tones with lamplight. */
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

/** Makes the tones of a material from the middle one; `depth` and `shine` are shares of night blue and lamplight. */
export function ramp(mid: number, depth = 0.42, shine = 0.26): Ramp {
  return [mix(mid, INK, 0.74), mix(mid, NIGHT, depth), mid, mix(mid, LAMP, shine)];
}

const GREY = 0xb9c3d9;

/** Black cloth: its light tone is mixed with grey, as lamplight would make it brown. */
export function black(mid: number): Ramp {
  const [line, dark] = ramp(mid);
  return [line, dark, mid, mix(mid, GREY, 0.16)];
}

/** A luminous material, which has the same tone on all sides. */
export const glow = (c: number, edge = mix(c, INK, 0.5)): Ramp => [edge, c, c, c];
