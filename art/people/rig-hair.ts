import { rgb } from '../kit/color.ts';
import type { Raster } from '../kit/raster.ts';
import { FACES, HAIR } from './head-tables.ts';
import type { HairStyle } from './look.ts';
import type { Gender } from './rig-body.ts';
import { type RigView, VIEWS } from './rig-cells.ts';
import { cell, painted, type Tones } from './tables.ts';

export const SKIN_TONES: Tones = {
  1: 0xeca674,
  2: 0xd99868,
  3: 0xbf865e,
  4: 0x9c6049,
  t: 0xad7759,
  k: 0x17131f,
  m: 0x8a4c3c,
  r: 0xb5483f,
};

/** The blue that the page dyes: 166 stands for the chosen colour itself, less is in shadow, more shines. */
const keyed = (light: number): number => rgb(60 * light, 110 * light, 166 * light);
/** Deep shadows keep fair hair apart from the skin. */
const KEY: Tones = { l: keyed(1.18), h: keyed(1), s: keyed(0.7), a: keyed(0.42), b: keyed(0.46) };

/** A head with its face, in whatever tones the hair is painted. */
export function drawnHead(gender: Gender, style: HairStyle, view: RigView, hair: Tones): Raster {
  const column = VIEWS.indexOf(view);
  const face = cell(FACES[gender], column);
  const table = HAIR[style];
  if (!table) return painted(face, { ...SKIN_TONES, b: SKIN_TONES[4]! });
  const locks = cell(table, column);
  const whole = face.map((row, y) => [...row].map((skin, x) => (locks[y]![x] === '.' ? skin : locks[y]![x])).join(''));
  return painted(whole, { ...SKIN_TONES, ...hair });
}

/** Where the neck ends below a head. */
const NECK: Record<RigView, number> = { south: 9.5, 'south-east': 9.5, east: 8.5, 'north-east': 9.5, north: 9.5 };

/** A whole head, down to where the neck begins; all are equally high, so that the page draws them to one measure. */
export function hairHead(gender: Gender, style: HairStyle, view: RigView): { picture: Raster; neck: [number, number] } {
  const picture = drawnHead(gender, style, view, KEY);
  return { picture, neck: [NECK[view], picture.height] };
}
