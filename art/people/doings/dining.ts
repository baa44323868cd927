import { MEAL } from '../../../client/characters/seated/restaurant-catalog.ts';
import { INK, type Ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import type { Raster } from '../../kit/raster.ts';
import { Stage, add, scale, type Skin, type Vec } from '../../kit/solid.ts';
import { block } from './carried.ts';
import { FRAME, VIEW, drawPerson } from '../figure.ts';
import type { Look } from '../look.ts';
import { BODIES, SIZE, framed } from '../player.ts';
import { STAND, limb, type Pose } from '../pose.ts';

/**
 * Diners on a high stool, with the table in front of them. The page finds their hair, clothes and skin by position and
 * colour, so nothing on the table may have similar colours.
 */

const SPOONS = 5;
export const MEAL_DIRECTION = 'south-west';

const STOOL: Vec = [19, -2, 36];
const TABLE: Vec = [-15, 1, 34];

const WOOD: Ramp = [INK, 0x5c3a2a, 0x7d4f33, 0x8f5f3e];
const PLATE: Ramp = [INK, 0x8fa3ad, 0xb4c6cf, 0xc9dbe4];
const RICE: Ramp = [INK, 0xcfc9b2, 0xefe9d6, 0xfaf6ea];
const BASIL: Ramp = [INK, 0x2f5a2c, 0x4f8a3a, 0x77ad4d];
const MINCE: Ramp = [INK, 0x6b3524, 0x8c4a2e, 0xa9653c];
const YOLK: Ramp = [INK, 0xd98d1f, 0xf4b531, 0xffd35e];
const TEA: Ramp = [INK, 0xa8501f, 0xd5702c, 0xe98f48];

/** Tones of hair and shirt that nothing else in the picture has. */
const HAIR: Ramp = [INK, 0x282c33, 0x383c3f, 0x454940];
const SHIRT: Ramp = [INK, 0xc6bc99, 0xe3d8ba, 0xf3ecd6];

/** Moves the spoon down to the plate and up to the mouth. */
export function dine(frame: number): Pose {
  const lift = 0.5 - 0.5 * Math.cos((frame / MEAL.frames) * SPOONS * Math.PI * 2);
  return {
    ...STAND,
    lean: 0.02 + 0.06 * (1 - lift),
    nod: 0.16 - 0.1 * lift,
    legs: [limb(1.15, 1.05, 0.1), limb(1.0, 1.2, 0.1)],
    arms: [limb(0.55 + 0.3 * lift, 0.55 + 1.75 * lift, -0.12), limb(0.7, 0.5, 0)],
  };
}

export const SEAT: Vec = scale(add(STOOL, [0, 0, 4]), SIZE);

const at = (from: Vec, x: number, y: number, z: number): Vec => scale(add(from, [x, y, z]), SIZE);

type Disc = (
  from: Vec,
  up: number,
  wide: number,
  thick: number,
  ramp: Ramp,
  part: number,
  x?: number,
  y?: number,
) => void;

const discs =
  (stage: Stage, skin: (ramp: Ramp, part: number) => Skin): Disc =>
  (from, up, wide, thick, ramp, part, x = 0, y = 0) =>
    stage.ball(at(from, x, y, up), [wide * SIZE, 0, 0], [0, wide * SIZE, 0], [0, 0, thick * SIZE], skin(ramp, part));

/** With a `material`, everything is drawn in it, which leaves only the shape. */
const skinOf =
  (material?: Ramp) =>
  (ramp: Ramp, part: number): Skin => ({ ramp: material ?? ramp, part });

function drawStool(stage: Stage, material?: Ramp): void {
  const skin = skinOf(material);
  const disc = discs(stage, skin);
  disc(STOOL, -3, 7, 1.6, WOOD, 110);
  stage.limb(at(STOOL, 0, 0, -4), at(STOOL, 0, 0, 1 - STOOL[2]), 1.5 * SIZE, 1.5 * SIZE, skin(WOOD, 111));
  disc(STOOL, 1 - STOOL[2], 6, 1.2, WOOD, 112);
}

function drawMeal(stage: Stage, material?: Ramp): void {
  const skin = skinOf(material);
  const disc = discs(stage, skin);
  block(stage, at(TABLE, 0, 0, 0), [15 * SIZE, 0, 0], [0, 9 * SIZE, 0], [0, 0, 1.2 * SIZE], skin(WOOD, 113));
  for (const [x, y] of [
    [-12, 6],
    [12, 6],
    [-12, -6],
    [12, -6],
  ] as const)
    stage.limb(at(TABLE, x, y, -1), at(TABLE, x, y, 1 - TABLE[2]), 1.3 * SIZE, 1.3 * SIZE, skin(WOOD, 114));

  disc(TABLE, 1.8, 7.4, 0.9, PLATE, 115, 5, 1);
  disc(TABLE, 3, 4.6, 2.4, RICE, 116, 3.5, 0);
  disc(TABLE, 3.2, 3, 1.8, MINCE, 117, 8, 2);
  disc(TABLE, 4.4, 1.4, 1.2, BASIL, 118, 8.6, 2.6);
  disc(TABLE, 5.4, 1.8, 1, YOLK, 119, 3, 1);
  stage.limb(at(TABLE, -10.5, 3, 2), at(TABLE, -10.5, 3, 7), 2 * SIZE, 2.3 * SIZE, skin(TEA, 120));
}

export function drawTable(stage: Stage, material?: Ramp): void {
  drawStool(stage, material);
  drawMeal(stage, material);
}

const emptyStage = (): Stage =>
  new Stage(FRAME.width * SIZE, FRAME.height * SIZE, VIEW, FRAME.footX * SIZE, FRAME.footY * SIZE);

function alone(draw: (stage: Stage) => void): Raster {
  const stage = emptyStage();
  draw(stage);
  return framed(stage.develop());
}

/** The stool behind a diner and the table in front, as pictures of their own. */
export const FURNITURE = { stool: () => alone(drawStool), table: () => alone(drawMeal) } as const;

export const SPOON = { kind: 'spoon', ramp: of.silver } as const;

export function dinerFrame(skinId: string, frame: number, { look } = BODIES[skinId]!): Raster {
  const diner: Look = { ...look, hair: { ...look.hair, ramp: HAIR }, top: SHIRT, right: SPOON };
  const stage = emptyStage();
  drawTable(stage);
  drawPerson(stage, diner, dine(frame), MEAL_DIRECTION, SIZE, SEAT);
  return framed(stage.develop());
}
