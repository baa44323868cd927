import { INK, glow, type Ramp } from '../kit/color.ts';
import { alphaAt, blit, bounds, colorAt, enlarge, put, raster, type Raster } from '../kit/raster.ts';
import type { Vec } from '../kit/solid.ts';
import { BUILDS } from './worn/dress.ts';
import { FRAME, figure } from './figure.ts';
import type { Look } from './look.ts';
import type { Pose } from './pose.ts';
import type { Direction } from './skeleton.ts';

/**
 * The player's body without gear. Painters find skin, hair, shirt and trousers by colour and height to recolour them,
 * so they rely on these tones and proportions.
 */
const SKIN: Ramp = [INK, 0xbf865e, 0xd99868, 0xeca674];
const SHIRT: Ramp = [INK, 0xbfb294, 0xe3d8ba, 0xf3ecd6];
const SHORTS: Ramp = [INK, 0x2f343e, 0x414853, 0x596270];
/** Pixels with the brightness of its middle tone get exactly the chosen hair colour. */
const HAIR: Ramp = [INK, 0x282d34, 0x39404a, 0x3d4550];

const base: Look = {
  build: { ...BUILDS.plain, limbs: 0.92, slope: 1.4 },
  skin: SKIN,
  hair: { style: 'crop', ramp: HAIR },
  eyes: glow(INK),
  top: SHIRT,
  sleeves: -1,
  bottom: SHORTS,
  trousers: 0.44,
  shoes: SKIN,
  layers: [],
  face: [],
  player: 'male',
};

export const BODIES: Record<string, { gender: string; look: Look }> = {
  'male-02': { gender: 'male', look: base },
  'female-01': {
    gender: 'female',
    look: {
      ...base,
      build: { ...BUILDS.woman, height: 1, belly: 0.78, slope: 1.4 },
      hair: { style: 'bob', ramp: HAIR },
      player: 'female',
    },
  },
};

/**
 * Frames are 192 × 192 with the feet at (96, 184). They are drawn at half that size and doubled, so that their pixels
 * are as large as everybody's.
 */
export const SIZE = 0.93;
export const PIVOT = [96, 184] as const;

/** Places a picture of the size of `FRAME` in a player's frame. */
export function framed(picture: Raster): Raster {
  const half = raster(96, 96);
  blit(half, picture, 48 - Math.round(FRAME.footX * SIZE), 92 - Math.round(FRAME.footY * SIZE));
  return enlarge(half, 2);
}

/** The fractions of a standing figure's height at which painters expect shirt, shorts and bare legs to begin. */
const BANDS = [0.2, 0.49, 0.76] as const;
const HEM = 2;

/** Clothes shift slightly against these bands in motion. Cut to them, all cloth and skin can be recoloured. */
export function cutToBands(picture: Raster, { skin, top, bottom }: Look): Raster {
  const box = bounds(picture);
  const [collar, waist, knee] = BANDS.map((share) => box.top + Math.ceil((box.bottom - box.top) * share)) as [
    number,
    number,
    number,
  ];
  for (let y = box.top; y < box.bottom; y++) {
    const cloth = y < collar || y >= knee ? skin : y < waist ? top : bottom;
    const hem = (y >= waist && y < waist + HEM) || (y >= knee - HEM && y < knee);
    for (let x = box.left; x < box.right; x++) {
      const color = alphaAt(picture, x, y) && colorAt(picture, x, y);
      const tone = Math.max(top.indexOf(color, 1), bottom.indexOf(color, 1));
      if (tone > 0) put(picture, x, y, cloth[hem ? 1 : tone]!);
    }
  }
  return picture;
}

const stands = ({ legs, pitch }: Pose): boolean => !pitch && legs.every(({ bend }) => bend < 1);

/** With a `seat` the hips are placed there, in pixels. */
export function playerFrame(look: Look, pose: Pose, direction: Direction, seat?: Vec): Raster {
  const picture = framed(figure(look, pose, direction, SIZE, undefined, seat).develop());
  return !seat && stands(pose) ? cutToBands(picture, look) : picture;
}
