import { INK, glow, mix, type Ramp } from '../../kit/color.ts';
import type { Stage } from '../../kit/solid.ts';
import type { Frame } from './head.ts';
import { headRows, SKIN_TONES } from './heads.ts';
import type { Look } from '../look.ts';
import { DIRECTIONS, type Axes } from '../skeleton.ts';
import type { View } from '../tables.ts';

const PART = 40;

/** The material of each letter of a head, in a person's own colours. */
function materials({ skin, hair, eyes }: Look): Readonly<Record<string, Ramp>> {
  const [, dark, mid, light] = skin;
  const deep = mix(dark, INK, 0.28);
  const tones = { 1: light, 2: mid, 3: dark, 4: deep, t: mix(dark, INK, 0.16), m: SKIN_TONES.m!, r: SKIN_TONES.r! };
  const [, shadow, own, shine] = hair.ramp;
  const locks = { l: shine, h: own, s: shadow, a: mix(shadow, INK, 0.5), b: mix(shadow, INK, 0.4) };
  return {
    ...Object.fromEntries(Object.entries({ ...tones, ...locks }).map(([letter, tone]) => [letter, glow(tone)])),
    k: eyes,
  };
}

/** The skull's centre in the tables. */
const MIDDLE: Record<View, readonly [number, number]> = {
  south: [10, 9],
  'south-east': [9, 9],
  east: [8, 9],
  'north-east': [10, 9],
  north: [10, 9],
};

/** From this row down painters don't look for hair to recolour, so none is drawn there. */
const SHOULDERS = 17;
const HAIR = 'lhsa';

/** Draws a player's head from the tables instead of solids. `at` converts positions in the head's own axes. */
export function drawPlayerHead(stage: Stage, look: Look, at: Frame, hips: Axes): void {
  const [east, south] = hips(0, 1, 0);
  const facing = DIRECTIONS[Math.round((Math.atan2(east, south) * 4) / Math.PI + 8) % 8]!;
  const view = facing.replace('west', 'east') as View;
  const material = materials(look);
  const rows = headRows(look.player!, look.hair.style, view).map((row, y) =>
    [...row].map((letter) => (y >= SHOULDERS && HAIR.includes(letter) ? undefined : material[letter])),
  );
  const [x, y] = MIDDLE[view];
  const west = facing.includes('west');
  stage.limb(at(0, -0.6, -3), at(0, 0.4, 4), 3.2, 3, { ramp: look.skin, part: PART });
  stage.stamp(
    at(0, 0.4, 11),
    [west ? rows[0]!.length - x : x, y],
    west ? rows.map((row) => row.reverse()) : rows,
    PART,
  );
}
