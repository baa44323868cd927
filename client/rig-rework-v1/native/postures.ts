import { own } from '../../../shared/kit/own.ts';
import { distance, mix, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { Side } from '../../renderer/facing.ts';
import type { RigPoseState } from '../policy.ts';
import { ROUND_MS } from '../timing.ts';
import { GRID } from './easel.ts';
import { eating, PLATE } from './eating.ts';
import type { Piece } from './piece.ts';
import { plotted } from './plotted.ts';
import { type Place, place, type Posture, SADDLE } from './settled.ts';

/** Poses of people who ride, dine or fish. */

const both = (hand: Place): Record<Side, Place> => ({ l: hand, r: hand });

const ON_SADDLE = { knees: place(9, 131, 27), feet: place(6, SADDLE + 43, 21) };
/** Standing beside the saddle, before mounting. */
const ON_FEET = { knees: place(9, 150, 4), feet: place(8, 184, 0) };
const ON_PILLION = { knees: place(13, 131, 30), feet: place(13, SADDLE + 38, 28) };
const ON_STOOL = { knees: place(8, 128, 30), feet: place(6, SADDLE + 46, 24) };

/** The body leans forward while the spoon is in the plate. */
function dining(turn: number, direction: Direction): Posture {
  return { lean: 0.06 + 0.06 * Math.cos(turn), legs: ON_STOOL, ...eating(PLATE, turn, direction) };
}

/** Each a light colour and a darker one below it. */
const BAMBOO = {
  cane: [0xff5cb2e0, 0xff346a9c],
  node: [0xff346a9c, 0xff264d7a],
  grip: [0xff3a5a80, 0xff263c58],
} as const;
const NODES = 9;
/** Length of the rod behind the front hand. */
const HANDLE = 24;

/** A rod that is straight at the hands and bends towards its tip; `bow` is how far it bends upwards. */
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

const between = (from: Place, to: Place, share: number): Place => ({
  beside: mix(from.beside, to.beside, share),
  y: mix(from.y, to.y, share),
  ahead: mix(from.ahead, to.ahead, share),
});

/** `rising` is 0 in the saddle and 1 when standing beside it. */
const mounting = (rising: number): Posture => ({
  lean: mix(0.1, 0, rising),
  hands: both(between({ beside: 17, y: SADDLE - 27, ahead: 51 }, { beside: 22, y: 112, ahead: 6 }, rising)),
  legs: {
    knees: between(ON_SADDLE.knees, ON_FEET.knees, rising),
    feet: between(ON_SADDLE.feet, ON_FEET.feet, rising),
  },
});

/** `pull` is how far a fish pulls the rod's tip down and towards the player, from 0 to 1. */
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

const POSTURES: Readonly<Record<string, (motionMs: number, direction: Direction) => Posture>> = {
  scooter: () => ({ lean: 0.1, hands: both(place(17, SADDLE - 27, 51)), legs: ON_SADDLE }),
  pillion: () => ({ lean: 0.04, hands: both(place(9, 84, 34)), legs: ON_PILLION }),
  mounting: (motionMs) => mounting(motionMs / ROUND_MS),
  board: () => ({ lean: 0.06, hands: both(place(17, 106, 48)) }),
  dine: (motionMs, direction) => dining((motionMs / ROUND_MS) * 2 * Math.PI, direction),
  fish: (motionMs) => fishing(0, 2 * Math.sin((motionMs / ROUND_MS) * 2 * Math.PI)),
  reel: (motionMs) => fishing(motionMs / ROUND_MS, 0),
};

export const postureOf = ({ special, motionMs }: RigPoseState, direction: Direction): Posture | undefined =>
  own(POSTURES, special)?.(motionMs, direction);
