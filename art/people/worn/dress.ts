/*
 * Expands the short description of a person into a full `Look`. Palette names become ramps through
 * `of` and `hairTone`, tuples become objects with named fields, and omitted entries get a default
 * or stay undefined. Nothing is kept between calls, but people of one build share the same object
 * from `BUILDS`, so a change to it reaches them all.
 */
import { glow, type Ramp } from '../../kit/color.ts';
import { hairTone, of, type HairTone, type Tone } from '../../kit/palette.ts';
import type { Decay } from '../cast/decay.ts';
import type { Growth } from '../cast/growth.ts';
import type { BackKind, Build, FaceMark, HairStyle, HatKind, HeldKind, Layer, Look } from '../look.ts';

/**
 * Factors relative to `plain`, where each is 1: `huge` has shoulders 1.42 times as wide.
 * `satisfies` checks the entries yet keeps their keys, from which `BuildName` is derived.
 */
export const BUILDS = {
  plain: { height: 1, shoulders: 1, belly: 1, hips: 1, limbs: 1, head: 1 },
  slim: { height: 1, shoulders: 0.9, belly: 0.88, hips: 0.92, limbs: 0.88, head: 1 },
  woman: { height: 0.97, shoulders: 0.88, belly: 0.9, hips: 1.02, limbs: 0.88, head: 1 },
  broad: { height: 1.02, shoulders: 1.18, belly: 1.08, hips: 1.02, limbs: 1.16, head: 1 },
  stout: { height: 0.97, shoulders: 1.04, belly: 1.34, hips: 1.2, limbs: 1.08, head: 1.02 },
  matron: { height: 0.94, shoulders: 0.96, belly: 1.26, hips: 1.24, limbs: 1, head: 1.02 },
  old: { height: 0.95, shoulders: 0.94, belly: 1.02, hips: 0.98, limbs: 0.9, head: 1.03 },
  teen: { height: 0.95, shoulders: 0.84, belly: 0.86, hips: 0.9, limbs: 0.86, head: 1.1 },
  huge: { height: 1.06, shoulders: 1.42, belly: 1.34, hips: 1.18, limbs: 1.42, head: 0.98 },
  long: { height: 1.08, shoulders: 0.92, belly: 0.84, hips: 0.9, limbs: 0.86, head: 0.96 },
  /** A costume with a head as wide as the shoulders. */
  mascot: { height: 0.95, shoulders: 1.1, belly: 1.4, hips: 1.24, limbs: 1.2, head: 1.5 },
} satisfies Record<string, Build>;

export type BuildName = keyof typeof BUILDS;

/** The short form in which the casts describe people. Colours are names of the palette. */
export interface Dress {
  build?: BuildName;
  skin?: Tone;
  hair?: readonly [HairStyle, HairTone];
  top: Tone;
  /**
   * An explicit 0 is kept, since only a missing value falls back to 0.42.
   */
  sleeves?: number;
  bottom?: Tone;
  trousers?: number;
  shoes?: Tone;
  /**
   * Without a tone of its own, the hem takes that of `top`.
   */
  hem?: readonly [reach: number, flare: number, tone?: Tone];
  worn?: readonly Layer[];
  gloves?: Tone;
  /**
   * The second tone is for the band; without it, `band` stays undefined.
   */
  hat?: readonly [HatKind, Tone, Tone?];
  face?: readonly FaceMark[];
  back?: readonly [BackKind, Tone];
  right?: readonly [HeldKind, Tone];
  left?: readonly [HeldKind, Tone];
  grown?: readonly Growth[];
}

const EYES = glow(0x161824);

/**
 * `eyes` and `undead` are not part of `Dress`, so one description can serve with different eyes or
 * decay.
 */
export function dressed(dress: Dress, eyes: Ramp = EYES, undead?: Decay): Look {
  // Passes undefined through, so an empty hand does not fail on `thing[0]`.
  const held = (thing?: readonly [HeldKind, Tone]) => thing && { kind: thing[0], ramp: of[thing[1]] };
  return {
    build: BUILDS[dress.build ?? 'plain'],
    skin: of[dress.skin ?? 'tan'],
    hair: { style: dress.hair?.[0] ?? 'crop', ramp: hairTone[dress.hair?.[1] ?? 'black'] },
    eyes,
    top: of[dress.top],
    sleeves: dress.sleeves ?? 0.42,
    bottom: of[dress.bottom ?? 'slate'],
    trousers: dress.trousers ?? 1,
    shoes: of[dress.shoes ?? 'umber'],
    hem: dress.hem && { reach: dress.hem[0], flare: dress.hem[1], ramp: of[dress.hem[2] ?? dress.top] },
    layers: dress.worn ?? [],
    gloves: dress.gloves && of[dress.gloves],
    hat: dress.hat && { kind: dress.hat[0], ramp: of[dress.hat[1]], band: dress.hat[2] && of[dress.hat[2]] },
    face: dress.face ?? [],
    back: dress.back && { kind: dress.back[0], ramp: of[dress.back[1]] },
    right: held(dress.right),
    left: held(dress.left),
    growths: dress.grown,
    undead,
  };
}
