import { of } from '../../kit/palette.ts';
import { blit, raster, type Raster } from '../../kit/raster.ts';
import type { Gender } from './rig-body.ts';
import { part, turned, type RigView } from './rig-cells.ts';
import { headgear } from './rig-clothes.ts';
import { boot, forearm, glove, onBody, shin, thigh, tight, upperArm } from './rig-gear.ts';
import { WARDROBE } from './rig-wardrobe.ts';

/** The samurai's plates as single pictures, which the page lays on the parts of a figure. */

const wear = (id: string) => WARDROBE[id]!;

/** Plates that hang from the belt over the hips. */
const skirt = (gender: Gender, view: RigView): Raster =>
  part(view, (stage, at) => {
    const hip = gender === 'female' ? 9.8 : 10.4;
    turned(
      stage,
      at,
      [
        [-6, hip + 1.8, 8.6],
        [4, hip + 0.8, 8],
        [11, hip - 0.6, 7],
        [13, hip - 0.6, 7],
      ],
      of.navy,
      (up) => (up > 10.6 || up < -4 ? of.rose : of.navy),
    );
  });

/** By file name, all as seen from the front. */
export const plates = (gender: Gender): Record<string, Raster> => ({
  torso: onBody(gender, 'south', [13, 34], wear('sakuraArmor')),
  obi: onBody(gender, 'south', [9, 16], { trunk: [(height) => (height > 0.16 ? of.amber : of.rose)], bulk: 1.6 }),
  belt: skirt(gender, 'south'),
  upper: tight(upperArm('south', 'r', wear('sakuraArmor'))),
  forearm: tight(forearm('south', 'r', wear('sakuraArms'))),
  glove: tight(glove('south', 'r', wear('sakuraHands'))),
  thigh: tight(thigh('south', 'r', wear('sakuraPants'))),
  shin: tight(shin('south', 'r', wear('sakuraPants'))),
  foot: boot('south', { ...wear('sakuraFeet'), leg: [[0.95, 1, 'navy']] }),
  'helmet-v3': headgear('sakuraHead', 'south'),
});

const CELL = [64, 96] as const;
const COLUMNS = 3;

/** Hips and sleeves from another side, in the third to the fifth cell. */
export function facingSheet(gender: Gender, view: RigView): Raster {
  const cells = [
    skirt(gender, view),
    tight(upperArm(view, 'r', wear('sakuraArmor'))),
    tight(forearm(view, 'r', wear('sakuraArms'))),
  ];
  const sheet = raster(CELL[0] * COLUMNS, CELL[1] * 2);
  cells.forEach((cell, i) =>
    blit(sheet, cell, ((i + 2) % COLUMNS) * CELL[0] + 4, Math.floor((i + 2) / COLUMNS) * CELL[1] + 4),
  );
  return sheet;
}

export const facingTorso = (gender: Gender, view: RigView): Raster =>
  onBody(gender, view, [12, 34], wear('sakuraArmor'));
