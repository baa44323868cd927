import { cutOf } from '../../../shared/items/worn-things.ts';
import type { CutOf } from '../../../shared/items/worn-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { blank, type Box, clearBox, copyOf, FRAME, lay, type Layer, rowsOf, stretch } from '../../pixels/layer.ts';
import { BODY_COLUMNS, meanColumn, middleOf, solidBox } from '../../pixels/rows.ts';
import { isFace } from '../../pixels/tones.ts';
import { type Gender, genderOf } from './anatomy.ts';
import { type Dress, garment } from './wardrobe.ts';

/** Heads are measured without hair, so that a knot or a ponytail doesn't make a hat larger. */
const SKULL = { male: { top: 19, width: 34 }, female: { top: 21, width: 32 } } as const;
const SKULL_HEIGHT = 37;

interface Seat {
  width: number;
  height: number;
  top: number;
  /** How much further ahead it sits in profile and in diagonal views. */
  profile?: number;
  diagonal?: number;
}

const cap = (top: number, width: number): Seat => ({ width, height: 18, top: top - 2, profile: 5 });
const respirator = (top: number, width: number): Seat => ({
  width: width - 5,
  height: 28,
  top: top + 6,
  profile: 6,
  diagonal: 3,
});
const hat = (top: number, width: number): Seat => ({ width: width + 2, height: 40, top: top - 1 });

const SEATS: Readonly<Record<CutOf<'head'>, (top: number, width: number) => Seat>> = {
  cap,
  goggles: (top, width) => ({ width: width + 2, height: 9, top: top + 0.38 * SKULL_HEIGHT }),
  surgicalMask: (top, width) => ({ width: width * 0.9, height: 13, top: top + 0.57 * SKULL_HEIGHT }),
  respirator,
  filterMask: respirator,
  /** Its horns rise far above the crown. */
  kabuto: (top, width) => ({ width: width + 14, height: 61, top: top - 22 }),
  weldingHood: (top, width) => ({ ...hat(top, width), profile: 5 }),
};

const seatFor = (id: string): ((top: number, width: number) => Seat) => own(SEATS, cutOf(id)) ?? hat;

const seatOf = (id: string, gender: Gender): Seat => {
  const { top, width } = SKULL[gender];
  return seatFor(id)(top, width);
};

/** The box of a piece of headgear, relative to the column of the neck. */
export function headgearBox(id: string, gender: Gender, direction: Direction): Box {
  const { forward, profile, diagonal } = FACINGS[direction];
  const seat = seatOf(id, gender);
  const ahead = profile ? (seat.profile ?? 0) - 2 : diagonal ? (seat.diagonal ?? 0) : 0;
  return [ahead * Math.sign(forward) - seat.width / 2, seat.top, seat.width, seat.height];
}

/** Rows of the face with mouth and nose. */
const MOUTH = { top: 41, height: 12 };

/** The rows of a mask that cover the mouth, and the rows of the face where they are drawn. */
export function mouthPiece(id: string, { top, height }: Pick<Seat, 'top' | 'height'>, direction: Direction) {
  if (seatFor(id) !== respirator || FACINGS[direction].rear) return undefined;
  const from = Math.round(top + 0.36 * height);
  return { from: { top: from, height: Math.ceil(top + height) - from }, to: MOUTH };
}

/** Clears what a hat covers, so that no hair is visible through it or beside it. */
function clearUnder(body: Layer, id: string, top: number, height: number): void {
  const cut = cutOf(id);
  if (cut === 'weldingHood') clearBox(body, [0, 0, FRAME, 52]);
  else if (cut === 'cap') clearBox(body, [0, 0, FRAME, Math.round(top + 0.6 * height)]);
  else if (cut === 'kabuto') {
    clearBox(body, [0, 0, FRAME, 32]);
    for (let y = 32; y <= 51; y++) {
      const row = body.pixels.subarray(y * FRAME, (y + 1) * FRAME);
      const [first, last] = [row.findIndex(isFace), row.findLastIndex(isFace)];
      if (first < 0) row.fill(0);
      else row.fill(0, 0, first - 1).fill(0, last + 2);
    }
  }
}

export const generatedHeadgear: Dress = async (base, assets, id, skinId, direction) => {
  const image = await garment(assets, 'head', id, direction);
  const head = solidBox(base.body, 0, 58, BODY_COLUMNS);
  if (!image || !head) return base;
  /** Long hair can hide one side of the neck, so its column is stored when the head is placed. */
  const neck = base.body.rigHeadLayer?.rigNeckX ?? meanColumn(base.body, 53, 58, isFace, [65, 129]) ?? middleOf(head);
  const [left, top, width, height] = headgearBox(id, genderOf(skinId), direction);
  const { diagonal } = FACINGS[direction];
  /** Diagonal views are drawn looking to the left, profiles to the right. */
  const flip = direction.includes('west') !== diagonal;
  const whole: Box = [0, 0, image.width, image.height];
  const gear = stretch(blank(), image, whole, [neck + left, top, width, height], { flip });

  const body = copyOf(base.body);
  clearUnder(body, id, top, height);
  const mouth = mouthPiece(id, { top, height }, direction);
  if (mouth) {
    const { from, to } = mouth;
    /** The strap is below the hair, the mask itself in front of mouth and nose. */
    lay(lay(clearBox(body, [0, 0, FRAME, from.top]), rowsOf(gear, 0, from.top)), rowsOf(base.body, 0, from.top));
    stretch(body, gear, [0, from.top, FRAME, from.height], [0, to.top, FRAME, to.height]);
  } else lay(body, gear);
  return { ...base, body, headgearSelection: { id, newArt: true } };
};
