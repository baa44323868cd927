import type { Raster } from '../kit/raster.ts';
import { put } from '../kit/raster.ts';
import { bareLook, type Gender } from './rig-body.ts';
import { part, type RigView } from './rig-cells.ts';

/** Closed hands of the live character: round a grip, and as a fist. `side` is the person's own. */

/** Where fingers meet, from the outer side of the hand. */
const CREASES = { grip: [2, 4], fist: [1, 3] } as const;

export function closedHand(gender: Gender, side: 'l' | 'r', view: RigView, kind: 'grip' | 'fist'): Raster {
  const { skin } = bareLook(gender);
  const of = { ramp: skin, part: 1 };
  const hand = part(view, (stage, at) => {
    stage.ball(at(0, 0, 0), at(2.5, 0, 0), at(0, 2.5, 0), at(0, 0, 2.7), of);
    /** The thumb lies over the fingers, on the side of the body. */
    const inner = side === 'l' ? 1 : -1;
    stage.limb(at(inner * 1.2, 1.6, 1.4), at(inner * 0.4, 2.2, 0.2), 0.9, 0.8, of);
  });
  const [, dark] = skin;
  const [first, last] = view === 'east' || view.startsWith('south') ? [2, hand.width - 1] : [0, 1];
  for (const y of CREASES[kind]) for (let x = first; x < last; x++) put(hand, x, y, dark);
  return hand;
}
