/*
 * Builds a head out of ellipsoids and tapered limbs, with small dabs for facial details.
 * `drawHead` lays down neck, skull, jaw, nose and ears, then hands the same frame to the hair, the
 * face and the hat. Openings come from paint functions: where one returns undefined the solid
 * covers nothing, so a hairline is a hole in a shell around the skull. Masks recolour the skull
 * and jaw themselves, while a hat decides how much hair is drawn.
 */
import { INK, glow, mix, ramp, type Ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { sub, type Paint, type Skin, type Stage, type Vec } from '../../kit/solid.ts';
import { HELMETS } from '../worn/helmets.ts';
import type { FaceMark, HatKind, Look } from '../look.ts';

export type Frame = (side: number, front: number, up: number) => Vec;

const SKULL = { part: 40, hair: 41, hat: 42, face: 43 };
const LENS = glow(0x9fd0d8, 0x1a2433);
const DARK_GLASS = glow(0x1d2230, 0x0b0d14);
const PAPER: Ramp = ramp(0xe6ecea);
const FELT: Ramp = ramp(0x839285);
const STEEL: Ramp = ramp(0x8d98a5);
const STAIN = glow(0xa8483c);
const WOUND = glow(0x7c2430, 0x31131c);

/**
 * Draws a head from solids. `at` converts lengths to the right, forward and up of the neck to a point of the world. The
 * skull's centre is at (0, 1, 11).
 */
export function drawHead(stage: Stage, look: Look, at: Frame, size: number): void {
  // Subtracting the image of the origin removes the position, so the result is a pure direction
  // that can serve as a half axis of a ball.
  const axis: Frame = (side, front, up) => sub(at(side, front, up), at(0, 0, 0));
  const ball = (centre: Vec, wide: number, deep: number, high: number, skin: Skin): void =>
    stage.ball(at(...centre), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), skin);
  const skin: Skin = { ramp: look.skin, part: SKULL.part };

  // Limb radii are plain numbers that don't pass through `at`, so they have to be multiplied by
  // `size` here. Ball axes do pass through it and get no factor.
  stage.limb(at(0, -0.6, -3), at(0, 0.4, 4), 3.9 * size, 3.7 * size, skin);
  const cover = coverOf(look);
  // Paint thresholds are fractions of the ball, from -1 to 1, not head lengths. The mask on the
  // skull thus begins below 11.4 - 0.34 * 9 = 8.34 and meets the part that `jaw` paints.
  const muzzle: Paint = (_, front, up) => (cover && front > 0.3 && up < -0.34 ? cover : look.skin);
  ball([0, 0.8, 11.4], 8.6, 8.6, 9, { ...skin, paint: muzzle });
  ball([0, 2.2, 6.8], 6.3, 6.4, 5, { ...skin, paint: jaw(look) });
  ball([0, 9.2, 8.4], 1.1, 1.5, 1.5, { ...skin, ramp: cover ?? look.skin });
  if (!isLong(look.hair.style)) for (const side of [-1, 1]) ball([side * 8.6, 0, 9.6], 1.3, 1.9, 2.5, skin);

  drawHair(stage, look, at, ball, size);
  drawFace(stage, look, at, size);
  if (look.hat) drawHat(stage, look.hat.kind, look.hat.ramp, look.hat.band ?? look.hat.ramp, at, ball, size);
}

export type Ball = (centre: Vec, wide: number, deep: number, high: number, skin: Skin) => void;

/** The material of a mask over nose and mouth, if there is one. */
function coverOf({ face }: Look): Ramp | undefined {
  if (face.includes('respirator')) return STEEL;
  if (face.includes('mask')) return face.includes('filter') ? FELT : PAPER;
  return undefined;
}

/** Paints the lower face, which a mask or a beard may cover. */
function jaw(look: Look): Paint {
  const cover = coverOf(look);
  const beard = look.face.includes('beard');
  return (side, front, up) => {
    if (cover && front > 0.1) return cover;
    // The beard takes the chin and, further out, the cheeks: at up = 0.2 a point with side = 0.7
    // is hair, one with side = 0.3 is skin.
    if (beard && front > -0.2 && (up < -0.1 || Math.abs(side) > 0.62)) return look.hair.ramp;
    return look.skin;
  };
}

/** Hair that falls over the ears. */
const isLong = (style: Look['hair']['style']): boolean => style === 'bob' || style === 'long';

/**
 * Lays a shell of hair around the skull, cuts the face out of it with paint and then adds locks by
 * style. Bald heads and rings leave early.
 */
function drawHair(stage: Stage, { hair, hat }: Look, at: Frame, ball: Ball, size: number): void {
  const { style, ramp: tone } = hair;
  if (style === 'none') return;
  const skin: Skin = { ramp: tone, part: SKULL.hair };
  const long = isLong(style);
  // Makes a paint with a hole for the face and a lower edge at the nape. The hairline sinks
  // towards the temples: with a brow of 0.5 it is at 0.44 where the side is 0.5.
  const shell =
    (front: number, brow: number, nape: number): Paint =>
    (a, b, c) => {
      /** There is no hair on the face below the hairline, nor in front of the ears. */
      if (b > front && c < brow - Math.abs(a) * 0.12) return undefined;
      return c < nape ? undefined : tone;
    };
  // The larger the value, the higher the forehead: 0.28 for `bob` puts the middle of the hairline
  // at 11.8 + 0.28 * 9.6 = 14.5, 0.55 for `undercut` at 17.1. Each style but `none` needs an
  // entry, as the lookup has no fallback.
  const hairline = {
    crop: 0.5,
    part: 0.42,
    spike: 0.5,
    wave: 0.44,
    undercut: 0.55,
    ring: 2,
    bob: 0.28,
    long: 0.34,
    ponytail: 0.46,
    bun: 0.48,
    pixie: 0.3,
    curls: 0.4,
  }[style];
  if (style === 'ring') {
    ball([0, 0.2, 11], 9.3, 9.2, 8.6, {
      ...skin,
      paint: (_, b, c) => (b > 0.2 || c > 0.25 || c < -0.4 ? undefined : tone),
    });
    return;
  }
  // Half axes of 9.4 against the skull's 8.6 keep the hair outside the skin. The nape ends at 11.8
  // - 0.42 * 9.6 = 7.8 for a crop, at 11.3 for an undercut and at 3.2 for long hair and bobs.
  ball([0, 0.2, 11.8], 9.4, 9.4, 9.6, {
    ...skin,
    paint: shell(long ? 0.36 : 0.16, hairline, long ? -0.9 : style === 'undercut' ? -0.05 : -0.42),
  });
  // Locks on top would stick out of a hat, so only a ponytail and long hair are added below it,
  // the ponytail starting lower than without a hat. A headset leaves the crown free and hides
  // nothing.
  if (hat && hat.kind !== 'headset') {
    if (style === 'ponytail') stage.limb(at(0, -8.5, 10), at(0, -10, -2), 2.6 * size, 1.4 * size, skin);
    if (style === 'long') curtain(stage, at, size, -6, skin);
    return;
  }
  switch (style) {
    case 'part':
      ball([-3.4, 3.2, 18.4], 6.6, 6.4, 3.4, skin);
      break;
    case 'spike':
      for (const [x, y, h] of [
        [-5, 3, 22],
        [0, 5, 23.5],
        [5, 3, 22],
        [-3, -3, 22.5],
        [3, -2, 23],
      ] as const)
        stage.limb(at(x * 0.8, y * 0.8, 18), at(x * 1.1, y, h), 2.8 * size, 0.8 * size, skin);
      break;
    case 'wave':
      for (const [x, y, z] of [
        [-5, 5, 17.5],
        [1, 7, 18],
        [6, 4, 17],
        [0, 0, 19.6],
      ] as const)
        ball([x, y, z], 3.8, 3.4, 3, skin);
      break;
    case 'undercut':
      ball([1.5, 3.4, 19], 7.2, 6.4, 3.6, skin);
      break;
    case 'bob':
      for (const side of [-1, 1]) ball([side * 7.4, 0, 7], 2.9, 5, 6, skin);
      ball([0, -5, 7.4], 8, 4.4, 6.6, skin);
      break;
    case 'long':
      for (const side of [-1, 1]) ball([side * 7.6, 0.4, 6.4], 2.4, 4, 7, skin);
      curtain(stage, at, size, -8, skin);
      break;
    case 'ponytail':
      ball([0, -8.4, 15], 3, 2.6, 3, skin);
      stage.limb(at(0, -10.2, 14), at(0, -10.6, 0), 3.1 * size, 1.5 * size, skin);
      break;
    case 'bun':
      ball([0, -4.5, 21], 4.4, 4.4, 4, skin);
      break;
    case 'pixie':
      ball([-4, 5.2, 17], 5.4, 4.6, 3.6, skin);
      break;
    case 'curls':
      // Twelve curls in a ring, staggered over three heights and raised by up to 3 towards the
      // front. Curl 0 sits at (0, 5.4, 17) over the brow, curl 6 at (0, -7.4, 14) at the back.
      for (let i = 0; i < 12; i++) {
        const turn = (i / 12) * Math.PI * 2;
        ball(
          [Math.sin(turn) * 7.6, Math.cos(turn) * 6.4 - 1, 14 + (i % 3) * 2 + Math.max(0, Math.cos(turn)) * 3],
          3.3,
          3.3,
          3.2,
          skin,
        );
      }
      ball([0, -1, 20], 6, 6, 3.4, skin);
      break;
    default:
  }
}

/** Long hair down the back. */
function curtain(stage: Stage, at: Frame, size: number, reach: number, skin: Skin): void {
  for (const side of [-5, -1.8, 1.8, 5])
    stage.limb(at(side, -6.4, 10), at(side * 0.9, -7, reach), 3.3 * size, 2.2 * size, skin);
}

/**
 * Puts the features on the front of the skull as dabs. Later dabs have to cover earlier ones at
 * the same point, so the order within eyes and glasses matters.
 */
function drawFace(stage: Stage, look: Look, at: Frame, size: number): void {
  const has = (mark: FaceMark): boolean => look.face.includes(mark);
  const line = glow(mix(look.skin[1], INK, 0.55));
  const big = size > 1.25 ? 2 : 1;
  const dab = (side: number, front: number, up: number, tone: Ramp, w: number, h: number): void =>
    stage.dab(at(side, front, up), tone, w * big, h * big, 2.2 * Math.max(1, size));

  for (const side of [-1, 1]) {
    if (look.undead) {
      dab(side * 3.7, 7.9, 10.4, glow(mix(look.skin[1], INK, 0.62)), 4, 4);
      dab(side * 3.7, 7.9, 10.2, look.eyes, 2, 2);
    } else {
      dab(side * 3.4, 6.9, 10, look.eyes, 2, 3);
      dab(side * 3.9, 7.6, 13, glow(look.hair.style === 'none' ? line[2] : mix(look.hair.ramp[1], INK, 0.25)), 3, 1);
    }
  }
  if (look.undead) {
    dab(0, 8.2, 4.6, glow(0x2c1018), 4, 3);
    dab(0, 8.2, 5.4, glow(0xcfc7a4), 2, 1);
  } else if (!coverOf(look)) dab(0.3, 8.2, 4.8, has('lips') ? glow(0xb5483f) : line, 3, 1);
  if (has('filter')) dab(0, 8.6, 5.6, STEEL, 3, 2);
  if (has('stain')) dab(3.6, 8, 6.2, STAIN, 2, 2);
  if (has('wrinkles')) for (const side of [-1, 1]) dab(side * 5.4, 6.6, 7.4, glow(look.skin[1]), 1, 2);
  if (has('moustache')) dab(0, 8.6, 6.2, look.hair.ramp[1] === 0 ? line : glow(look.hair.ramp[1]), 5, 1);
  if (has('scar')) dab(4.6, 7, 7.6, WOUND, 1, 4);
  if (has('glasses') || has('shades') || has('goggles')) {
    const lens = has('shades') ? DARK_GLASS : LENS;
    const rim = glow(has('goggles') ? 0x5b4a36 : 0x1a1d28);
    for (const side of [-1, 1]) {
      dab(side * 3.9, 8.1, 10, rim, 5, 5);
      dab(side * 3.9, 8.1, 10, lens, 3, 3);
      // The lens has covered the eyes by now, so behind plain glasses they are drawn again. Shades
      // and goggles keep them hidden.
      if (!has('shades') && !has('goggles')) dab(side * 3.9, 8.1, 9.8, look.eyes, 1, 2);
    }
    dab(0, 9, 10.6, rim, 2, 1);
  }
  // A sphere looks the same however the head turns, so its axes are given in world directions and
  // need only `size`.
  if (has('respirator'))
    for (const side of [-1, 1])
      stage.ball(at(side * 4.2, 7.6, 4.2), [2.2 * size, 0, 0], [0, 2.2 * size, 0], [0, 0, 2.2 * size], {
        ramp: ramp(0x4c5966),
        part: SKULL.face,
      });
}

/**
 * Draws one kind of headgear, mostly as shells cut open by paint with other pieces added. There is
 * no default case, so a new `HatKind` without a case of its own would draw nothing.
 */
export function drawHat(
  stage: Stage,
  kind: HatKind,
  tone: Ramp,
  band: Ramp,
  at: Frame,
  ball: Ball,
  size: number,
): void {
  const skin: Skin = { ramp: tone, part: SKULL.hat };
  // `from` is the lower edge, a little lower in front, and the band fills the space from there up
  // to `stripe`. For `beanie` that is 11.4 + 0.3 * 11.6 = 14.9 to 16.7. The default of -2 lies
  // below the ball, so there is no band.
  const dome = (high: number, wide: number, from: number, stripe = -2): void =>
    ball([0, 0.2, 11.4], wide, wide, high, {
      ...skin,
      paint: (_, b, c) => (c < from - b * 0.04 ? undefined : c < stripe ? band : tone),
    });
  // Inside this helper `of` is the brim's material and hides the imported palette.
  const brim = (wide: number, deep: number, front: number, up: number, thick = 0.9, of = tone): void =>
    ball([0, front, up], wide, deep, thick, { ...skin, ramp: of, paint: undefined });
  switch (kind) {
    case 'docker':
    case 'player':
    case 'pilot':
    case 'guard':
      HELMETS[kind]({ stage, at, ball, main: tone, trim: band, size });
      break;
    case 'cap':
      dome(10.6, 10, 0.36);
      ball([0, 10, 15.4], 6.6, 5.4, 0.9, { ...skin, ramp: band });
      break;
    case 'bandana':
      dome(10.4, 9.9, 0.38);
      break;
    case 'beanie':
      dome(11.6, 10, 0.3, 0.46);
      break;
    case 'hairnet':
      dome(11.4, 10.4, 0.22);
      break;
    case 'hardhat':
      dome(12, 10.8, 0.32);
      brim(12, 12.4, 1, 15.6, 1);
      stage.limb(at(0, -7, 20), at(0, 7, 20), 1.6 * size, 1.6 * size, { ramp: band, part: SKULL.hat });
      break;
    case 'straw':
      // Eleven flat discs stack up to a cone: disc 0 has a radius of 16.5 at height 15.4, disc 3
      // is the band with 11.85 and disc 10 the tip with 1 at 23.9.
      for (let i = 0; i <= 10; i++)
        ball([0, 0, 15.4 + i * 0.85], 16.5 - i * 1.55, 16.5 - i * 1.55, 1, {
          ...skin,
          paint: (a, b) => [i === 3 ? band : tone, Math.hypot(a, b) > 0.7 ? 0 : 0],
        });
      break;
    case 'bucket':
      dome(11, 10, 0.36, 0.5);
      brim(13, 13, 0.4, 15, 1.3);
      break;
    case 'peaked':
      dome(9.6, 10, 0.34, 0.56);
      ball([0, 0.6, 20.4], 11.6, 11.4, 2.3, skin);
      ball([0, 9.6, 15.2], 6.8, 4.4, 0.9, { ...skin, ramp: ramp(0x20242f) });
      stage.dab(at(0, 10.4, 18.4), glow(0xf2c14e), 2, 2, 4);
      break;
    case 'chef':
      dome(10, 9.9, 0.36);
      for (const [x, y] of [
        [-4, -2],
        [4, -2],
        [0, 4],
        [0, -5],
      ] as const)
        ball([x, y, 23], 6.4, 6.2, 5.2, skin);
      break;
    case 'nurse':
      ball([0, 0, 20.4], 6.8, 4.6, 3.4, skin);
      stage.dab(at(0, 4.4, 21), band, 3, 1, 4);
      stage.dab(at(0, 4.4, 21), band, 1, 3, 4);
      break;
    case 'helmet':
      ball([0, 0.2, 11.6], 11.4, 11.4, 11, {
        ...skin,
        paint: (a, b, c) =>
          b > 0.45 && c < 0.3 && c > -0.75 && Math.abs(a) < 0.75
            ? undefined
            : c < -0.75
              ? undefined
              : Math.abs(a) < 0.16
                ? band
                : tone,
      });
      break;
    case 'riot':
      ball([0, 0.2, 11.8], 11.2, 11.2, 10.8, {
        ...skin,
        paint: (_, b, c) => (c < (b > 0.2 ? 0.3 : -0.5) ? undefined : tone),
      });
      ball([0, 2.6, 10], 9.6, 9.6, 7, {
        ramp: band,
        part: SKULL.face,
        // Only the visor's upper and lower edges are drawn, above 0.62 and below -0.62 of its
        // height; the space between stays open, so the face shows through.
        paint: (a, b, c) => (b > 0.55 && Math.abs(a) < 0.86 && c < 0.7 && Math.abs(c) > 0.62 ? band : undefined),
      });
      break;
    case 'kabuto':
      ball([0, -0.6, 12.4], 10.8, 10.8, 10.4, {
        ...skin,
        paint: (_, b, c) => (c < (b > 0.3 ? 0.16 : -0.2) ? undefined : tone),
      });
      /** Plates for the neck hang down to the shoulders. */
      ball([0, -2, 9.4], 13, 11.8, 7.4, {
        ...skin,
        paint: (_, b, c) => (b > 0.2 || c > 0.4 ? undefined : c < -0.5 ? band : tone),
      });
      brim(11.2, 12.4, 1.4, 14.8, 1.2);
      for (const side of [-1, 1]) {
        stage.limb(at(side * 1.6, 10.6, 17), at(side * 9, 9.4, 22), 2 * size, 1.8 * size, {
          ramp: band,
          part: SKULL.face,
        });
        stage.limb(at(side * 9, 9.4, 22), at(side * 11.6, 8, 28.6), 1.8 * size, 0.7 * size, {
          ramp: band,
          part: SKULL.face,
        });
      }
      ball([0, 11.4, 17.2], 2.8, 1.6, 2.8, { ramp: band, part: SKULL.face });
      break;
    case 'welder':
      dome(10.8, 10.2, 0.34);
      // The shield is folded up: its lowest point is at 22 - 6.4 = 15.6, above the eyes at 10.
      ball([0, 4, 22], 7.8, 3.2, 6.4, {
        ...skin,
        paint: (a, b, c) => (b > 0 && Math.abs(a) < 0.55 && c > 0 && c < 0.45 ? glow(0x24303a) : tone),
      });
      break;
    /** A hood over the whole head, with a plate and a dark window in front of the face. */
    case 'weldingHood':
      ball([0, 0, 11.4], 10.4, 10.4, 11, skin);
      stage.limb(at(0, 0, 8), at(0, 0, -1), 8.4 * size, 7.6 * size, skin);
      ball([0, 2.4, 9.4], 9, 10.4, 9.6, {
        ramp: band,
        part: SKULL.face,
        paint: (a, b) => (b > 0.34 && Math.abs(a) < 0.9 ? band : undefined),
      });
      ball([0, 12, 11.4], 5.6, 1.6, 2.4, { ramp: of.coal, part: SKULL.face + 1 });
      stage.dab(at(2, 13, 12), of.sky, 2, 1, 4);
      break;
    case 'hood':
      ball([0, -1.4, 11.4], 11, 11, 11.6, {
        ...skin,
        paint: (_, b, c) => (b > 0.36 && c < 0.62 ? undefined : c < -0.9 ? undefined : tone),
      });
      ball([0, -4, 2.6], 9, 6, 4, skin);
      break;
    case 'rabbit':
      ball([0, 0.6, 11], 12.4, 12, 12, {
        ...skin,
        paint: (a, b, c) => (b > 0.72 && Math.abs(a) < 0.42 && c < 0.3 && c > -0.42 ? undefined : tone),
      });
      for (const side of [-1, 1]) {
        stage.limb(at(side * 5, 0, 20), at(side * 7.4, -1, 36), 3.4 * size, 2.6 * size, skin);
        stage.limb(at(side * 5.4, 2.4, 23), at(side * 7.4, 1.6, 34), 1.7 * size, 1.2 * size, {
          ramp: band,
          part: SKULL.hat,
        });
      }
      break;
    case 'headset':
      for (const side of [-1, 1]) ball([side * 9.4, 0, 9.8], 1.9, 3, 3.4, skin);
      // Fifteen small balls form the strap over the head, from (10, 0, 11) across the top at (0,
      // 0, 21.4) to (-10, 0, 11).
      for (let i = 0; i <= 14; i++) {
        const turn = (i / 14) * Math.PI;
        ball([Math.cos(turn) * 10, 0, 11 + Math.sin(turn) * 10.4], 1, 1.2, 1, skin);
      }
      break;
  }
}
