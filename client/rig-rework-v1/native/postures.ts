import { own } from '../../../shared/kit/own.ts';
import { distance, mix, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { FacingView, Side } from '../../renderer/facing.ts';
import type { RigPoseState } from '../policy.ts';
import { ROUND_MS } from '../timing.ts';
import { GRID } from './easel.ts';
import type { Piece } from './piece.ts';
import { type Place, type Posture, SADDLE } from './settled.ts';

/** How people ride, dine and fish. */

const place = (beside: number, y: number, ahead: number): Place => ({ beside, y, ahead });
const both = (hand: Place): Record<Side, Place> => ({ l: hand, r: hand });

const ON_SADDLE = { knees: place(9, 131, 27), feet: place(6, SADDLE + 43, 21) };
const ON_PILLION = { knees: place(13, 131, 30), feet: place(13, SADDLE + 38, 28) };
const ON_STOOL = { knees: place(8, 128, 30), feet: place(6, SADDLE + 46, 24) };

/** Frame pixels in the colours of a canvas, as large as all others on the grid. */
function plotted(dots: readonly (readonly [x: number, y: number, color: number])[]): Piece {
  const cells = dots.map(([x, y, color]) => [Math.floor(x / GRID), Math.floor(y / GRID), color] as const);
  const [left, top] = [0, 1].map((axis) => Math.min(...cells.map((cell) => cell[axis]!))) as [number, number];
  const [right, bottom] = [0, 1].map((axis) => Math.max(...cells.map((cell) => cell[axis]!))) as [number, number];
  const [width, height] = [(right - left + 1) * GRID, (bottom - top + 1) * GRID];
  const pixels = new Uint32Array(width * height);
  for (const [x, y, color] of cells)
    for (let row = 0; row < GRID; row++) {
      const from = ((y - top) * GRID + row) * width + (x - left) * GRID;
      pixels.fill(color, from, from + GRID);
    }
  return { box: [left * GRID, top * GRID, width, height], pixels };
}

const SILVER = [0xffa99f94, 0xffe8e2d8, 0xffe8e2d8] as const;

/** From the fist towards the plate or the mouth. */
const spoon =
  (lift: number) =>
  ({ r: [x, y] }: Record<Side, Vec2>, { si }: FacingView): Piece => {
    const way: Vec2 = [Math.sign(si) * mix(2, 0.5, lift), mix(1.2, -2, lift)];
    return plotted(SILVER.map((color, i) => [x + way[0] * (i + 1), y + way[1] * (i + 1), color]));
  };

/** Down to the plate and up to the mouth. */
function dining(turn: number): Posture {
  const lift = 0.5 - 0.5 * Math.cos(turn);
  return {
    lean: mix(0.13, 0.03, lift),
    legs: ON_STOOL,
    hands: { l: place(14, 108, 36), r: place(mix(6, 0, lift), mix(100, 62, lift), mix(56, 22, lift)) },
    held: spoon(lift),
  };
}

/** Lit from above. */
const BAMBOO = {
  cane: [0xff5cb2e0, 0xff346a9c],
  node: [0xff346a9c, 0xff264d7a],
  grip: [0xff3a5a80, 0xff263c58],
} as const;
const NODES = 9;
/** How far the rod reaches behind the front fist. */
const HANDLE = 24;

/** Straight through the fists, and from there in a bow to its end. */
function rod(front: Vec2, tip: Vec2, bow: number): Piece {
  const [x, y] = mixPoint(front, tip, 0.5);
  const bend: Vec2 = [x, y - bow];
  const butt = mixPoint(front, bend, -HANDLE / distance(front, bend));
  const length = Math.ceil(distance(front, tip) / GRID);
  const dots = Array.from({ length: length + 1 }, (_, i) => {
    const share = i / length;
    const at = mixPoint(mixPoint(front, bend, share), mixPoint(bend, tip, share), share);
    return [at, i % NODES ? BAMBOO.cane : BAMBOO.node] as const;
  });
  const handle = [0, 0.2, 0.4, 0.6, 0.8, 1].map((share) => [mixPoint(butt, front, share), BAMBOO.grip] as const);
  return plotted(
    [...handle, ...dots].flatMap(([[x, y], [light, dark]]) => [
      [x, y + GRID, dark],
      [x, y, light],
    ]),
  );
}

/** Out over the water, until a fish pulls the end down and in. */
function fishing(pull: number, sway: number): Posture {
  const tip = place(0, mix(14, 44, pull) + sway, mix(168, 112, pull));
  return {
    lean: mix(0.04, -0.12, pull),
    hands: {
      l: place(0, mix(103, 93, pull) + sway / 2, mix(20, 22, pull)),
      r: place(0, mix(92, 79, pull) + sway / 2, mix(38, 32, pull)),
    },
    held: ({ r }, view) => rod(r, view.point([96, tip.y], tip.ahead), mix(4, 44, pull)),
    tip,
  };
}

const POSTURES: Readonly<Record<string, (motionMs: number) => Posture>> = {
  scooter: () => ({ lean: 0.1, hands: both(place(17, SADDLE - 27, 51)), legs: ON_SADDLE }),
  pillion: () => ({ lean: 0.04, hands: both(place(9, 84, 34)), legs: ON_PILLION }),
  board: () => ({ lean: 0.06, hands: both(place(17, 106, 48)) }),
  dine: (motionMs) => dining((motionMs / ROUND_MS) * 2 * Math.PI),
  fish: (motionMs) => fishing(0, 2 * Math.sin((motionMs / ROUND_MS) * 2 * Math.PI)),
  reel: (motionMs) => fishing(motionMs / ROUND_MS, 0),
};

export const postureOf = ({ special, motionMs }: RigPoseState): Posture | undefined =>
  own(POSTURES, special)?.(motionMs);
