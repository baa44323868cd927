import type { Ramp } from '../kit/color.ts';
import { INK } from '../kit/color.ts';
import { bounds, crop, type Raster } from '../kit/raster.ts';
import type { HairStyle } from './look.ts';
import { bareLook, putSkull, skullAxes, type Gender } from './rig-body.ts';
import { HALF, scene } from './rig-cells.ts';
import type { Direction } from './skeleton.ts';

/** The blue that the page dyes; its middle tone is the chosen colour itself. */
const KEY: Ramp = [INK, 0x2b4f77, 0x3c6ea6, 0x4c88c9];

/** All heads are equally high, so that the page draws them to one measure. */
const HEIGHT = 19;

/** These cover the nape from every side, so that a hat finds no neck there to sit askew on. */
const FALLS_DOWN = new Set<HairStyle>(['bob', 'long']);

/** A whole head with its face and hair, down to where the neck begins. */
export function hairHead(
  gender: Gender,
  style: HairStyle,
  view: Direction,
): { picture: Raster; neck: [number, number] } {
  const look = bareLook(gender);
  const picture = scene(view, (stage, at) => {
    putSkull(stage, at, { ...look, hair: { style, ramp: KEY } });
    if (!FALLS_DOWN.has(style)) return;
    const on = skullAxes(at);
    const hair = { ramp: KEY, part: 41 };
    for (const side of [-1, 1]) stage.limb(on(side * 7.2, 1.6, 4.6), on(side * 7, 1.8, 2.4), 2.6, 2.2, hair);
    stage.limb(on(-4, -4, 3), on(4, -4, 3), 3.4, 3.4, hair);
  });
  const { left, right } = bounds(picture);
  return {
    picture: crop(picture, { left, right, top: HALF - HEIGHT, bottom: HALF + 1 }),
    neck: [HALF - left, HEIGHT],
  };
}
