/*
 * Draws the base body of the player, one for each gender, with a standing, a walking and an
 * attacking clip in each direction. `draw` returns the frames of one body with their shared pivot,
 * and `bind` puts both bodies into one catalog under their gender.
 */
import { ART_PROVIDER } from '../../client/renderer/art-formats.ts';
import { INK, glow, type Ramp } from '../kit/color.ts';
import { family } from '../kit/output.ts';
import { blit, enlarge, raster, type Raster } from '../kit/raster.ts';
import { SOURCE } from '../kit/record.ts';
import { BUILDS } from '../people/dress.ts';
import { FRAME, figure } from '../people/figure.ts';
import { type Direction } from '../people/skeleton.ts';
import { eight, everyWay } from '../people/infected.ts';
import type { Look } from '../people/look.ts';
import { STAND, punch, walk, type Pose } from '../people/pose.ts';

/**
 * The bare player. Painters find skin, hair, shirt and trousers by their colour and height, and give them the player's
 * own colours: these tones and proportions are what they look for.
 */
const SKIN: Ramp = [INK, 0xbf865e, 0xcd9065, 0xeca674];
const SHIRT: Ramp = [INK, 0xb9a988, 0xe3d8ba, 0xf3ecd6];
/**
 * Serves both hair and trousers, so the two differ only by where they are on the body.
 */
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

/**
 * The id names the folder of the files, the gender the entry in the catalog. The female look
 * copies `base` and sets her build's height to 1.
 */
const BODIES: Record<string, { gender: string; look: Look }> = {
  'male-02': { gender: 'male', look: base },
  'female-01': {
    gender: 'female',
    look: { ...base, build: { ...BUILDS.woman, height: 1 }, hair: { style: 'bob', ramp: DARK }, face: ['lips'] },
  },
};

/** 192 × 192, feet at (96, 184): drawn at half that size and doubled, so that a pixel stays as large as everybody's. */
const SIZE = 0.93;
const PIVOT = [96, 184] as const;

function frame(look: Look, pose: Pose, direction: Direction): Raster {
  const half = raster(96, 96);
  // Puts the feet at (48, 92), which doubling turns into `PIVOT`. The foot offset must use the
  // same `SIZE` as the figure.
  blit(half, figure(look, pose, direction, SIZE).develop(), 48 - Math.round(FRAME.footX * SIZE), 92 - Math.round(FRAME.footY * SIZE));
  return enlarge(half, 2);
}

export default family({
  parts: Object.keys(BODIES),
  draw(id, out) {
    const { look } = BODIES[id]!;
    // Fixes clip and pose first and returns a function that writes one frame for a direction and
    // index.
    const shot = (clip: string, pose: (i: number) => Pose) => (direction: Direction, i: number) => ({
      ...out.picture(`player-bases-v1/${id}/${clip}/${direction}/${i}.png`, frame(look, pose(i), direction)),
      pivot: PIVOT,
    });
    const idle = shot('idle', () => STAND);
    // A walk takes a fraction of its cycle, so frame 4 is 0.5, while `punch` below gets the frame
    // number itself.
    const step = shot('walk', (i) => walk(i / 8));
    const blow = shot('attack', punch);
    return {
      height: 175,
      idle: everyWay((way) => idle(way, 0)),
      walk: everyWay((way) => eight((i) => step(way, i))),
      attack: everyWay((way) => eight((i) => blow(way, i))),
      duration: everyWay(() => 760),
    };
  },
  // Keyed by gender, so a second body of the same gender would replace the first.
  bind(skins, out) {
    out.json('player-bases-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      scope: 'base-idle-walk-unarmed-attack',
      skins: Object.fromEntries(Object.entries(BODIES).map(([id, { gender }]) => [gender, skins[id]])),
    });
  },
});
