import { rgb } from '../../kit/color.ts';
import type { Raster } from '../../kit/raster.ts';
import { stitched, type Thread } from '../../kit/stitches.ts';
import { headRows, SKIN_TONES } from '../heads/heads.ts';
import type { HairStyle } from '../look.ts';
import type { Gender } from './rig-body.ts';
import type { RigView } from './rig-cells.ts';

/** The blue that the page replaces by the hair colour: 166 becomes exactly that, less is darker, more brighter. */
const keyed = (light: number): number => rgb(60 * light, 110 * light, 166 * light);
/** The shadows are very dark, so that fair hair differs from the skin. */
const KEY: Thread = { l: keyed(1.18), h: keyed(1), s: keyed(0.7), a: keyed(0.42), b: keyed(0.46) };

/** The neck's middle column in each view. */
const NECK: Record<RigView, number> = { south: 9.5, 'south-east': 9.5, east: 8.5, 'north-east': 9.5, north: 9.5 };

/** A head down to the beginning of the neck. All have the same height, so that the page can draw them at one scale. */
export function hairHead(gender: Gender, style: HairStyle, view: RigView): { picture: Raster; neck: [number, number] } {
  const picture = stitched(headRows(gender, style, view), { ...SKIN_TONES, ...KEY });
  return { picture, neck: [NECK[view], picture.height] };
}
