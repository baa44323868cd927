import type { Region } from '../../../client/characters/body-regions.ts';
import type { Ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { alphaAt, colorAt, put, raster, type Raster } from '../../kit/raster.ts';
import type { Look } from '../look.ts';
import { sit } from './pastimes.ts';
import { playerFrame } from '../player.ts';
import type { Wear } from '../rig/rig-pieces.ts';
import { STAND, mixPose, type Pose } from '../pose.ts';
import type { Direction } from '../skeleton.ts';

/** Players who sit down on the ground and breathe, and masks of their colours. */

const DOWN = [0.06, 0.34, 0.66, 0.9];
const BREATHS = 8;

export const SEATED_CLIPS: Readonly<Record<'idle' | 'down', readonly Pose[]>> = {
  idle: Array.from({ length: BREATHS }, (_, i) => sit(i / BREATHS)),
  down: DOWN.map((share) => mixPose(STAND, sit(0), share)),
};

/** Tones that occur nowhere on a body. */
const OTHER: Ramp = [0x090b12, 0x0000d0, 0x0000e0, 0x0000f0];

const REPAINTED: Readonly<Record<Region, (look: Look) => Look>> = {
  hairColor: (look) => ({ ...look, hair: { ...look.hair, ramp: OTHER } }),
  shirt: (look) => ({ ...look, top: OTHER }),
  pants: (look) => ({ ...look, bottom: OTHER }),
  skin: (look) => ({ ...look, skin: OTHER }),
};

/** A mask of a body's hair, shirt, trousers or skin: the pixels that change when it is drawn in another colour. */
export function regionMask(look: Look, region: Region, pose: Pose, direction: Direction): Raster {
  const [plain, other] = [look, REPAINTED[region](look)].map((one) => playerFrame(one, pose, direction)) as [
    Raster,
    Raster,
  ];
  const mask = raster(plain.width, plain.height);
  for (let y = 0; y < mask.height; y++)
    for (let x = 0; x < mask.width; x++)
      if (alphaAt(plain, x, y) && colorAt(plain, x, y) !== colorAt(other, x, y)) put(mask, x, y, 0xffffff);
  return mask;
}

/** Cargo trousers in the same colour as the player's own, so that they can be dyed alike. */
export const SEATED_CARGO: Wear = {
  trunk: [(height) => (height < 0.09 ? of.asphalt : undefined)],
  leg: [
    [0, 0.95, 'asphalt'],
    [0.2, 0.38, 'coal', 'out'],
  ],
  bulk: 0.6,
};
