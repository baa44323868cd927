import type { ExpansionWeaponArt } from '../../../client/rig-rework-v1/equipment-art.ts';
import type { RigWeaponCatalog } from '../../../client/rig-rework-v1/held/generated-weapon.ts';
import { HELD_THINGS, MEASURED_WEAPONS } from '../../../shared/items/held-things.ts';
import type { HeldThing } from '../../../shared/items/held-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { crop, type Raster } from '../../kit/raster.ts';
import { smoothed, stitched, type Thread } from '../../kit/stitches.ts';
import { type Drawing, DRAWINGS, END_ON } from './weapon-drawings.ts';

/** Pictures of all weapons for the rig, in their own materials. */

const EDGE = 0xf4f0e2;

function threadOf({ materials: [main, trim, handle] }: HeldThing): Thread {
  const [k, a, b, c] = of[main];
  const [, x, y, z] = of[trim];
  const [, p, q, r] = of[handle];
  return { a, b, c, k, x, y, z, p, q, r, w: EDGE };
}

/** Width of a drawing's pixel in pixels of the page's frame. */
const SCALE = 2;

export function weaponPicture(id: string): Raster {
  const weapon = HELD_THINGS[id]!;
  const picture = smoothed(stitched(DRAWINGS[weapon.shape].rows, threadOf(weapon)));
  const known = own(MEASURED_WEAPONS, id);
  if (!known) return picture;
  /** The page stretches these to a length of their own. If they have it already, their pixels stay even. */
  const { width, height } = picture;
  const [right, bottom] = known.family === 'pistol' ? [known.length, height] : [width, known.length];
  return crop(picture, { left: 0, top: 0, right, bottom });
}

type Point = [x: number, y: number];
const point = ([x, y]: readonly [number, number]): Point => [x * SCALE, y * SCALE];

/** Guns and bows seen along the barrel: aimed at the viewer, and from behind. */
export const endOnArt = (out: Output, root: string): RigWeaponCatalog['endOn'] =>
  Object.fromEntries(
    Object.entries(END_ON).map(([side, drawings]) => [
      side,
      Object.fromEntries(
        Object.entries(HELD_THINGS).flatMap(([id, weapon]) => {
          const drawing = own(drawings, weapon.family);
          if (!drawing) return [];
          const { path } = out.picture(
            `${root}/${id}/end-on-${side}.png`,
            smoothed(stitched(drawing.rows, threadOf(weapon))),
          );
          return [[id, { path, grip: point(drawing.grip), tip: point(drawing.tip) }]];
        }),
      ),
    ]),
  );

/** Where a weapon is held and which way it points; `path` is its picture. */
export function weaponArt(id: string, path: string): ExpansionWeaponArt {
  const { shape, family } = HELD_THINGS[id]!;
  const { grip, tip, support, stock }: Drawing = DRAWINGS[shape];
  return {
    path,
    grip: point(grip),
    tip: point(tip),
    worldLength: Math.hypot(tip[0] - grip[0], tip[1] - grip[1]) * SCALE,
    motionFamily: family,
    ...(support && { support: point(support) }),
    ...(stock && { stock: point(stock) }),
  };
}
