import { distance, mix, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS, type FacingView, type Side } from '../../renderer/facing.ts';
import { GRID } from './easel.ts';
import { otherSide } from './held-arms.ts';
import type { Piece } from './piece.ts';
import { plotted } from './plotted.ts';
import { type Place, place, type Posture } from './settled.ts';

/** How people eat: the spoon moves from the dish to the mouth and back. */

/** Positions of the dish, of the hand while the spoon is in it, and of the other hand, which holds a bowl or rests. */
interface Meal {
  dish: Place;
  hand: Place;
  other: Place;
  bowl: boolean;
}

/** The plate on a restaurant's table, and a bowl in the hand. */
export const PLATE: Meal = { dish: place(0, 104, 68), hand: place(4, 86, 54), other: place(12, 92, 24), bowl: false };
export const BOWL: Meal = { dish: place(0, 86, 20), hand: place(8, 71, 22), other: place(2, 92, 14), bowl: true };

const MOUTH = place(0, 46, 9);
const HAND_AT_MOUTH = place(5, 61, 19);

const way = (from: Place, to: Place, share: number): Place =>
  place(mix(from.beside, to.beside, share), mix(from.y, to.y, share), mix(from.ahead, to.ahead, share));

type Dot = readonly [x: number, y: number, color: number];

const [CURRY, WHITE, SHADE, RED] = [0xff58b8f0, 0xfff4f0e6, 0xffb4a89c, 0xff4f64d9];

/** A spoon from the fist to (x, y), where it is wider. */
function spoon(fist: Vec2, [x, y]: Vec2, full: boolean): Dot[] {
  const steps = Math.max(1, Math.round(distance(fist, [x, y]) / GRID));
  const handle = Array.from({ length: steps }, (_, i): Dot => [...mixPoint(fist, [x, y], i / steps), SHADE]);
  const top = full ? CURRY : WHITE;
  return [...handle, [x, y, WHITE], [x - GRID, y, WHITE], [x, y - GRID, top], [x - GRID, y - GRID, top]];
}

const CHINA: Readonly<Record<string, number>> = { c: CURRY, w: WHITE, s: SHADE, r: RED };
const BOWL_ROWS = ['.cwwwc.', 'wwwwwws', 'rrrrrrr', '.wwwws.'];

/** A bowl that stands on the fist. */
const bowlOn = ([x, y]: Vec2): Dot[] =>
  BOWL_ROWS.flatMap((row, j) =>
    [...row].flatMap((letter, i): Dot[] => {
      const color = CHINA[letter];
      return color ? [[x + (i - 3) * GRID, y + (j - 5) * GRID, color]] : [];
    }),
  );

/** The hand that can be raised without its arm crossing the chest. */
export const awayFrom = (direction: Direction): Side => (FACINGS[direction].forward < 0 ? 'l' : 'r');

/** Seen from behind, spoon and bowl are hidden. The hand is lowered to here, where it is visible beside the trunk. */
const BESIDE_TRUNK = place(8, 88, 30);

const LENGTH = 12;

/** Keeps the spoon's length while it passes the fist, by moving its end over the bowl or away from the forearm. */
function turnedAbout(fist: Vec2, end: Vec2, { bowl }: Meal): Vec2 {
  if (distance(fist, end) >= LENGTH) return end;
  const side = fist[0] < 96 === bowl ? 1 : -1;
  return [fist[0] + side * Math.sqrt(LENGTH ** 2 - (end[1] - fist[1]) ** 2), end[1]];
}

/** `turn` is the progress of a round in radians, beginning at the dish. */
export function eating(meal: Meal, turn: number, direction: Direction): Required<Pick<Posture, 'hands' | 'held'>> {
  const side = awayFrom(direction);
  const lift = 0.5 - 0.5 * Math.cos(turn);
  const full = Math.sin(turn) > 0.01;
  const hand = way(meal.bowl && FACINGS[direction].rear ? BESIDE_TRUNK : meal.hand, HAND_AT_MOUTH, lift);
  const tip = way(meal.dish, MOUTH, lift);
  return {
    hands: { l: meal.other, r: meal.other, [side]: hand },
    held(fists: Readonly<Record<Side, Vec2>>, view: FacingView): Piece {
      const end = view.point([96, tip.y - 10 * Math.sin(lift * Math.PI)], tip.ahead);
      return plotted([
        ...spoon(fists[side], turnedAbout(fists[side], end, meal), full),
        ...(meal.bowl && !view.back ? bowlOn(fists[otherSide(side)]) : []),
      ]);
    },
  };
}
