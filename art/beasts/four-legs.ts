/*
 * Turns the measurements of an animal into a function that models it in clay for one moment of its
 * movement. `fourLegs` first places shoulder and hip, and the legs, trunk and tail are built from
 * these two points. The neck leads to the crown, where a second coordinate system begins for the
 * face, so the head can turn alone. Gear comes last, because it is fitted to the points worked out
 * before. In a spot the numbers go sideways, forwards and upwards, with the ground at height 0.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { past, type Clay, type Spot } from '../people/clay.ts';
import { wave, type Beast, type Motion } from './beast.ts';

/** A furry animal on four legs. Sizes are pixels, in the scale in which people are drawn. */
export interface FourLegs {
  coat: Ramp;
  /** Belly, muzzle and paws. */
  pale: Ramp;
  /** Ears, tail and the marks of the back. */
  mark: Ramp;
  /**
   * Without it the trunk has just its coat and its pale belly.
   */
  marks?: Marks;
  eyes: Ramp;
  /** From hip to shoulder, and up to the back. */
  long: number;
  high: number;
  /**
   * Radius of the trunk at the shoulder; `loin` is the one at the hip.
   */
  chest: number;
  loin: number;
  /**
   * Half the thickness of a leg, roughly. Paws and joints are sized and spaced by it as well.
   */
  leg: number;
  neck: number;
  head: number;
  /**
   * Added to a share of the head's size, so even 0 leaves a short muzzle.
   */
  muzzle: number;
  /** The muzzle's colour where it is not that of the belly. */
  snout?: Ramp;
  /**
   * `cat` changes more than the ears: it adds cheeks, a smaller nose and upright pupils.
   */
  ears: 'prick' | 'cat' | 'flop' | 'bat' | 'round';
  tail: keyof typeof TAILS;
  wears?: readonly Gear[];
}

/** Whether the mark's colour shows: `along` runs from the hip (0) to the shoulder (1), `up` from belly to back. */
type Marks = (along: number, up: number) => boolean;

export const saddle: Marks = (_, up) => up > 0.25;
/**
 * Nine bands along the body, of which the even ones are marked. At 0.5 the band is 4 and shows the
 * mark; at 0.4 it is 3 and doesn't.
 */
export const tabby: Marks = (along, up) => up > -0.2 && Math.floor(along * 9) % 2 === 0;
/**
 * The sine makes blotches along the body, and `up` widens them towards the back. Halfway up, 0.2
 * is marked (sine about 1) and 0.6 is not (about -1).
 */
export const patches: Marks = (along, up) => Math.sin(along * 8) + up * 0.5 > 0.55;

/** Positions on an animal's body, to which gear is attached. */
export interface Torso {
  clay: Clay;
  look: FourLegs;
  shoulder: Spot;
  hip: Spot;
  crown: Spot;
  /**
   * Clay whose origin is the crown and which turns with the head. Things worn on the head belong
   * here, those on the body on `clay`.
   */
  gaze: Clay;
}
export type Gear = (torso: Torso) => void;

/**
 * The gaps are in use: legs take 1 to 4, the open jaw 14 and the inside of round ears 16. Gear
 * counts from 20.
 */
const PART = { leg: 1, trunk: 10, tail: 11, head: 13, ear: 15 };
const DARK = glow(0x161824);

/** Points of tails, from the rump: distance to the back, height and thickness as shares of the body's length. */
const TAILS = {
  curl: [
    [0.02, 0.1, 0.11],
    [0.2, 0.42, 0.13],
    [0.02, 0.66, 0.12],
    [-0.2, 0.5, 0.08],
  ],
  plume: [
    [0.02, 0.1, 0.12],
    [0.26, 0.5, 0.2],
    [0, 0.84, 0.21],
    [-0.28, 0.68, 0.12],
  ],
  sabre: [
    [0.02, 0, 0.1],
    [0.3, -0.1, 0.12],
    [0.5, -0.36, 0.1],
    [0.62, -0.44, 0.04],
  ],
  hook: [
    [0, 0, 0.08],
    [0.3, 0.2, 0.08],
    [0.36, 0.8, 0.08],
    [0.54, 1.06, 0.08],
    [0.7, 0.94, 0.07],
  ],
  whip: [
    [0, -0.1, 0.1],
    [0.4, -0.34, 0.07],
    [0.9, -0.4, 0.05],
    [1.24, -0.16, 0.03],
  ],
  stub: [
    [-0.04, 0.06, 0.13],
    [0.08, 0.14, 0.12],
  ],
} as const;

export const fourLegs =
  (look: FourLegs): Beast =>
  (clay, motion) => {
    const { step, bite = 0, breath = 0, glance = 0 } = motion;
    // Rises from 0 to 1 in the middle of the bite and falls back, so an attack ends where it
    // began.
    const lunge = Math.sin(bite * Math.PI);
    // A standing animal rises and sinks by a third of a pixel with its breath. A walking one bobs
    // twice per cycle, by up to 5 percent of its height.
    const hop = step === undefined ? wave(breath) * 0.35 : Math.abs(wave(step)) * look.high * 0.05;
    // The radius is taken off the height, so that the back and not the middle of the trunk reaches
    // `high`. In a lunge the shoulder moves far ahead while the hip follows by 2 pixels, which
    // stretches the body.
    const shoulder: Spot = [0, look.long / 2 + lunge * look.long * 0.3, look.high - look.chest + hop];
    const hip: Spot = [0, -look.long / 2 + lunge * 2, look.high - look.loin + hop];
    legs(clay, look, shoulder, hip, motion);
    trunk(clay, look, shoulder, hip);
    tail(clay, look, hip, wave(step ?? breath));
    // A lunge lowers the head. With a chest of 8 and a neck of 10 it is 13.2 above the shoulder at
    // rest, and 6.2 at the height of the bite.
    const crown = past(shoulder, [
      0,
      look.chest * 0.4 + look.neck * 0.6 + lunge * 3,
      look.chest * 0.4 + look.neck - lunge * look.neck * 0.7,
    ]);
    const nape = past(shoulder, [0, look.chest * 0.1, look.chest * 0.15]);
    clay.tube(
      [
        [nape, look.chest * 0.84],
        [past(crown, [0, -look.head * 0.4, -look.head * 0.3]), look.head * 0.74],
      ],
      look.coat,
      PART.trunk,
    );
    // The neck was built before the turn, so a glance moves the face and leaves the neck in place.
    const gaze = clay.from(crown, glance);
    drawFace(gaze, look, lunge);
    for (const gear of look.wears ?? []) gear({ clay, look, shoulder, hip, crown, gaze });
  };

/**
 * The belly is decided first, so marks never reach the lowest part, whatever their rule says.
 */
function trunk(clay: Clay, { coat, pale, mark, marks, chest, loin }: FourLegs, shoulder: Spot, hip: Spot): void {
  clay.tube(
    [
      [hip, loin],
      [shoulder, chest],
    ],
    coat,
    PART.trunk,
    (along, _, __, up) => (up < -0.5 ? pale : marks?.(along, up) ? mark : coat),
  );
}

/** Elbows and hocks point backwards, knees forwards. */
function legs(clay: Clay, look: FourLegs, shoulder: Spot, hip: Spot, { step, bite = 0 }: Motion): void {
  const { high, leg, chest, loin, coat, pale } = look;
  for (const side of [-1, 1])
    for (const fore of [true, false]) {
      // Diagonal legs move together: the front leg of one side shares its phase with the hind leg
      // of the other, and the remaining pair is half a cycle behind.
      const phase = (step ?? 0) + (fore === side > 0 ? 0 : 0.5);
      // At rest the two sides are set slightly apart, one forwards and one backwards.
      const swing = step === undefined ? side * 0.06 * high : wave(phase) * high * 0.34;
      // The cosine is positive just while the swing goes forwards. So a paw is lifted on its way
      // ahead and stays on the ground on its way back.
      const lift = step === undefined ? 0 : Math.max(0, Math.cos(phase * Math.PI * 2)) * high * 0.16;
      const reach = fore ? Math.sin(bite * Math.PI) * high * 0.3 : 0;
      const joint = fore ? shoulder : hip;
      const top = past(joint, [side * (fore ? chest : loin) * 0.55, 0, fore ? -chest * 0.2 : 0]);
      // The height leaves out the hop of the body, so the paws stay on the ground while the trunk
      // bobs.
      const paw: Spot = [side * (fore ? chest : loin) * 0.62, joint[1] + swing + reach, lift + leg * 0.55];
      const drop = top[2] - paw[2];
      const bend = fore
        ? past(top, [0, swing * 0.3 - leg * 0.5, -drop * 0.45])
        : past(top, [0, swing * 0.4 + leg * 0.8, -drop * 0.4]);
      // In a hind leg the hock lies behind the paw; in a front leg the joint is straight above it.
      const hock: Spot = [paw[0], paw[1] - (fore ? 0 : leg * 1.1), paw[2] + drop * (fore ? 0.22 : 0.36)];
      // Gives the four legs the numbers 1 to 4: front and hind of one side, then of the other.
      const part = PART.leg + (fore ? 0 : 1) + (side > 0 ? 2 : 0);
      clay.tube(
        [
          [top, fore ? leg * 1.25 : Math.min(loin * 0.8, leg * 2)],
          [bend, leg * 1.05],
        ],
        coat,
        part,
      );
      clay.tube(
        [
          [bend, leg],
          [hock, leg * 0.76],
          [paw, leg * 0.74],
        ],
        pale,
        part,
      );
      clay.ball(past(paw, [0, leg * 0.6, 0]), [leg * 0.95, leg * 1.3, leg * 0.7], pale, part);
    }
}

function tail(clay: Clay, { tail: kind, long, loin, mark }: FourLegs, hip: Spot, wag: number): void {
  const root = past(hip, [0, -loin * 0.75, loin * 0.45]);
  // Sway and sideways sweep grow with the index, so the root stays fixed and the tip moves
  // furthest. With a length of 40 and a wag of 1, the third point is 19.4 pixels to the side.
  const path = TAILS[kind].map(([back, up, thick], i) => {
    /** Swept to one side, as a tail right behind the head would look like a hat from the front. */
    const spot = past(root, [wag * i * 0.7 - i * long * 0.26, -back * long, up * long]);
    // The middle is kept at least one thickness above the ground, so a hanging tail doesn't sink
    // into it.
    return [[spot[0], spot[1], Math.max(thick * long, spot[2])] as Spot, thick * long] as const;
  });
  clay.tube(path, mark, PART.tail);
}

/**
 * Expects clay with its origin in the middle of the head. Most sizes are shares of the head's
 * radius, and `snap` runs from 0 to 1 as the mouth opens.
 */
export function drawFace(gaze: Clay, look: FourLegs, snap: number): void {
  // `pale` has to stand before `snout`, whose default reads it.
  const { head: h, muzzle, coat, pale, snout = pale, eyes } = look;
  const feline = look.ears === 'cat';
  gaze.ball([0, 0, 0], [h, h * 0.96, h * 0.92], coat, PART.head);
  if (feline)
    for (const side of [-1, 1])
      gaze.ball([side * h * 0.5, h * 0.42, -h * 0.3], [h * 0.6, h * 0.5, h * 0.5], coat, PART.head);
  const tip: Spot = [0, h * 0.72 + muzzle, -h * 0.36];
  gaze.tube(
    [
      [[0, h * 0.42, -h * 0.3], h * 0.54],
      [tip, h * (feline ? 0.34 : 0.36)],
    ],
    snout,
    PART.head,
  );
  // Small values keep the mouth shut. At 1 the tip of the jaw hangs 0.7 of the head's radius below
  // the muzzle.
  if (snap > 0.2) {
    gaze.tube(
      [
        [[0, h * 0.4, -h * 0.6], h * 0.34],
        [past(tip, [0, -h * 0.2, -h * 0.3 - snap * h * 0.4]), h * 0.24],
      ],
      of.brick,
      PART.head + 1,
    );
  }
  const front = tip[1] + h * 0.3;
  gaze.dab([0, front, tip[2] + h * 0.22], DARK, h * (feline ? 0.22 : 0.4), h * (feline ? 0.16 : 0.3), h);
  for (const side of [-1, 1]) {
    ear(gaze, look, side);
    const eye: Spot = [side * h * 0.46, h * 0.78, h * 0.16];
    // From large to small: dark rim, coloured iris, then a cat's narrow pupil. In another order
    // the larger dab would cover the smaller.
    gaze.dab(eye, DARK, h * 0.34, h * 0.36, h * 0.5);
    if (eyes !== DARK) gaze.dab(eye, eyes, h * 0.24, h * 0.26, h * 0.5);
    if (feline) gaze.dab(eye, DARK, h * 0.1, h * 0.28, h * 0.5);
  }
}

function ear(gaze: Clay, { ears, head: h, mark, pale }: FourLegs, side: number): void {
  // Shares of the head's radius, with the sideways part mirrored by `side`, so one description
  // serves both ears.
  const at = (out: number, front: number, up: number): Spot => [side * out * h, front * h, up * h];
  switch (ears) {
    case 'prick':
      gaze.tube(
        [
          [at(0.58, -0.1, 0.6), h * 0.36],
          [at(0.74, -0.1, 1.5), h * 0.08],
        ],
        mark,
        PART.ear,
      );
      break;
    case 'cat':
      gaze.tube(
        [
          [at(0.56, 0, 0.62), h * 0.42],
          [at(0.8, 0, 1.34), h * 0.06],
        ],
        mark,
        PART.ear,
      );
      // The lining lies further forward than the ear itself, so it shows from the front.
      gaze.tube(
        [
          [at(0.58, 0.34, 0.7), h * 0.16],
          [at(0.74, 0.2, 1.08), h * 0.05],
        ],
        of.rose,
        PART.ear,
      );
      break;
    case 'bat':
      gaze.tube(
        [
          [at(0.66, 0, 0.6), h * 0.4],
          [at(0.92, 0, 1.3), h * 0.34],
          [at(0.98, 0, 1.62), h * 0.16],
        ],
        mark,
        PART.ear,
      );
      gaze.tube(
        [
          [at(0.7, 0.34, 0.74), h * 0.2],
          [at(0.92, 0.26, 1.3), h * 0.14],
        ],
        pale,
        PART.ear,
      );
      break;
    case 'flop':
      // Starts beside the head and ends below its middle, so the ear hangs down.
      gaze.tube(
        [
          [at(0.78, 0, 0.5), h * 0.3],
          [at(1.08, 0.1, -0.1), h * 0.36],
          [at(1.04, 0.2, -0.62), h * 0.24],
        ],
        mark,
        PART.ear,
      );
      break;
    case 'round':
      gaze.ball(at(0.78, -0.1, 0.8), [h * 0.66, h * 0.2, h * 0.66], mark, PART.ear);
      gaze.ball(at(0.78, 0.08, 0.78), [h * 0.44, h * 0.12, h * 0.44], of.rose, PART.ear + 1);
  }
}
