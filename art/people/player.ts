import { INK, glow, type Ramp } from '../kit/color.ts';
import { blit, enlarge, raster, type Raster } from '../kit/raster.ts';
import type { Vec } from '../kit/solid.ts';
import { BUILDS } from './dress.ts';
import { FRAME, figure } from './figure.ts';
import type { Look } from './look.ts';
import type { Pose } from './pose.ts';
import type { Direction } from './skeleton.ts';

/**
 * The bare player. Painters find skin, hair, shirt and trousers by their colour and height, and give them the player's
 * own colours: these tones and proportions are what they look for.
 */
const SKIN: Ramp = [INK, 0xbf865e, 0xcd9065, 0xeca674];
const SHIRT: Ramp = [INK, 0xb9a988, 0xe3d8ba, 0xf3ecd6];
const DARK: Ramp = [INK, 0x2f343e, 0x414853, 0x596270];

const base: Look = {
  build: BUILDS.plain,
  skin: SKIN,
  hair: { style: 'crop', ramp: DARK },
  eyes: glow(INK),
  top: SHIRT,
  sleeves: 0.36,
  bottom: DARK,
  trousers: 0.56,
  shoes: [INK, 0x5d4337, 0x7a5a48, 0x95735c],
  layers: [],
  face: [],
};

export const BODIES: Record<string, { gender: string; look: Look }> = {
  'male-02': { gender: 'male', look: base },
  'female-01': {
    gender: 'female',
    look: { ...base, build: { ...BUILDS.woman, height: 1 }, hair: { style: 'bob', ramp: DARK }, face: ['lips'] },
  },
};

/** 192 × 192, feet at (96, 184): drawn at half that size and doubled, so that a pixel stays as large as everybody's. */
export const SIZE = 0.93;
export const PIVOT = [96, 184] as const;

/** What a stage of `FRAME` shows, in a player's frame. */
export function framed(picture: Raster): Raster {
  const half = raster(96, 96);
  blit(half, picture, 48 - Math.round(FRAME.footX * SIZE), 92 - Math.round(FRAME.footY * SIZE));
  return enlarge(half, 2);
}

/** With a seat the hips are there, in pixels above the ground. */
export const playerFrame = (look: Look, pose: Pose, direction: Direction, seat?: Vec): Raster =>
  framed(figure(look, pose, direction, SIZE, undefined, seat).develop());
