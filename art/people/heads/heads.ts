import type { Gender } from '../../../client/rig-rework-v1/body/anatomy.ts';
import type { Thread } from '../../kit/stitches.ts';
import { FACES, HAIR } from './head-tables.ts';
import type { HairStyle } from '../look.ts';
import { cell, type View, VIEWS } from '../tables.ts';

/** Heads of players, which the rig shares with all other pictures of them. */

export const SKIN_TONES: Thread = {
  1: 0xeca674,
  2: 0xd99868,
  3: 0xbf865e,
  4: 0x9c6049,
  t: 0xad7759,
  k: 0x090b12,
  m: 0x8a4c3c,
  r: 0xb5483f,
};

/** A head down to the neck, in the letters of its tables. Styles without a table are bald. */
export function headRows(gender: Gender, style: HairStyle, view: View): string[] {
  const column = VIEWS.indexOf(view);
  const face = cell(FACES[gender], column);
  const locks = HAIR[style] && cell(HAIR[style], column);
  if (!locks) return face;
  return face.map((row, y) => [...row].map((skin, x) => (locks[y]![x] === '.' ? skin : locks[y]![x])).join(''));
}
