import { of, type Tone } from '../../kit/palette.ts';
import { blit, raster, type Raster } from '../../kit/raster.ts';
import { stitched } from '../../kit/stitches.ts';
import { HELMET_TABLES } from '../heads/helmet-tables.ts';
import type { HelmetKind } from '../look.ts';
import { cell, type View, VIEWS } from '../tables.ts';

/** Helmets for the rig's head. */

/** Size of the area that the page cuts out around a head, and the position of the head's table in it. */
const BOX = { width: 32, height: 34 } as const;
const TOP = 11;
const leftOf = (view: View): number => (view === 'east' ? 7 : 6);

export function helmet(kind: HelmetKind, view: View, main: Tone, trim: Tone): Raster {
  const [, a, b, c] = of[main];
  const [, x, y, z] = of[trim];
  const rows = cell(HELMET_TABLES[kind], VIEWS.indexOf(view));
  const drawn = stitched(rows, { a, b, c, x, y, z, k: of.coal[1], v: of.sky[2], w: of.paper[3] });
  const picture = raster(BOX.width, BOX.height);
  blit(picture, drawn, leftOf(view), TOP);
  return picture;
}
