/*
 * Holds the shared colours as ready ramps. Each material is given by its middle tone alone, and
 * `ramp` derives its outline, dark and light tone; hair has its own shares of dark and light.
 * Luminous colours go through `glow` and have no shading.
 */
import { black, glow, ramp, type Ramp } from './color.ts';

/** The one palette of the game: a night market under sodium lamps. */
const tone = {
  coal: 0x2a2d3a,
  slate: 0x49536a,
  steel: 0x8793a3,
  iron: 0x5f6b7b,
  silver: 0xb9c3c9,
  paper: 0xece8db,
  bone: 0xd9cda9,
  sand: 0xcbb083,
  khaki: 0xa08f5e,
  olive: 0x6f7a45,
  moss: 0x4f6b45,
  leaf: 0x6ea052,
  jade: 0x3f9a82,
  teal: 0x2f7d86,
  sky: 0x6aa7c4,
  denim: 0x4a6592,
  navy: 0x33406b,
  violet: 0x6e5c9e,
  plum: 0x7a4a73,
  rose: 0xc97c92,
  coral: 0xd9644f,
  brick: 0xa8483c,
  rust: 0xb0603a,
  orange: 0xe0822f,
  amber: 0xe9ac3f,
  lemon: 0xe8d069,
  ochre: 0xb98d3f,
  wood: 0x8d6242,
  umber: 0x5f4536,
  concrete: 0x9a988f,
  plaster: 0xcfc4a8,
  asphalt: 0x4b5160,
  /** Skin of people. */
  fair: 0xe0aa7c,
  tan: 0xcf925f,
  brown: 0xb17a4d,
  dark: 0x8f5f3e,
  /** Skin of the infected. */
  ashen: 0x9caa8c,
  sickly: 0xa9b874,
  bruised: 0x8d93a6,
  drowned: 0x6f9c96,
  feverish: 0xb58e86,
} as const;

export type Tone = keyof typeof tone;

/**
 * `Object.fromEntries` loses the names, so the cast restores them. `coal` must follow the spread
 * to replace its ordinary ramp with the one for black cloth.
 */
export const of = {
  ...(Object.fromEntries(Object.entries(tone).map(([name, color]) => [name, ramp(color)])) as Record<Tone, Ramp>),
  coal: black(tone.coal),
};

export const hairTone = {
  black: ramp(0x2f2c39, 0.3, 0.2),
  brown: ramp(0x4f382e, 0.35, 0.2),
  chestnut: ramp(0x74492f, 0.4, 0.22),
  grey: ramp(0x8b8c90, 0.4, 0.3),
  white: ramp(0xd2d0c6, 0.4, 0.3),
  bleached: ramp(0xc79a4c, 0.45, 0.3),
  red: ramp(0x8f3d32, 0.4, 0.25),
} as const;

export type HairTone = keyof typeof hairTone;

/**
 * The same name can differ from `of`: `light.jade` is a flat, brighter colour, `of.jade` a shaded
 * one.
 */
export const light = {
  lamp: glow(0xffd98a),
  warm: glow(0xf6b34f),
  cool: glow(0xa9dbe0),
  jade: glow(0x6fe0b0),
  coral: glow(0xf0786a),
  violet: glow(0xb79be8),
  paper: glow(0xf7f0df),
  night: glow(0x141a2c),
} as const;
