import type { SkinRecord } from '../../../client/renderer/art-formats.ts';
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import type { Output } from '../../kit/output.ts';
import { bounds, crop, type Raster } from '../../kit/raster.ts';
import { Stage } from '../../kit/solid.ts';
import { FRAME, HEIGHT, VIEW, drawPerson } from '../figure.ts';
import { DIRECTIONS, type Direction } from '../skeleton.ts';
import type { Look } from '../look.ts';
import { GAITS, type GaitName, type Pose } from '../pose.ts';
import { Reel, type Shot } from '../doings/reel.ts';

export const everyWay = <T>(make: (direction: Direction) => T): Record<Direction, T> =>
  Object.fromEntries(DIRECTIONS.map((direction) => [direction, make(direction)])) as Record<Direction, T>;

/** Draws a person in a pose. Bosses get a larger picture, for what they carry and throw. */
export function posed(look: Look, pose: Pose, direction: Direction, size: number): Stage {
  const room = size * (look.growths ? 1.6 : 1);
  const stage = new Stage(FRAME.width * room, FRAME.height * room, VIEW, FRAME.footX * room, FRAME.footY * room);
  drawPerson(stage, look, pose, direction, size);
  return stage;
}

/** Returns a function that draws a frame and adds it to the reel. */
export const shooter =
  (reel: Reel, look: Look, size: number) =>
  (pose: Pose, direction: Direction): Shot => {
    const stage = posed(look, pose, direction, size);
    return reel.add(stage.develop(), stage.originX, stage.originY);
  };

/** The whole person, as large as fits into a picture of this size. */
export function fitted(look: Look, pose: Pose, direction: Direction, width: number, height: number): Raster {
  const sized = (size: number): Raster => {
    const whole = posed(look, pose, direction, size).develop();
    return crop(whole, bounds(whole));
  };
  const rough = sized(1);
  return sized(Math.min((width - 2) / rough.width, (height - 2) / rough.height));
}

export const eight = <T>(make: (i: number) => T): T[] => Array.from({ length: 8 }, (_, i) => make(i));

/** Draws an enemy's sheet: standing, walking and striking in all eight directions. */
export function infectedSkin(
  out: Output,
  path: string,
  id: string,
  look: Look,
  gaitName: GaitName,
  size = 1,
): SkinRecord {
  const gait = GAITS[gaitName];
  const reel = new Reel();
  const shoot = shooter(reel, look, size);
  const skin = {
    id,
    provider: ART_PROVIDER,
    source: shoot(gait.rest, 'south'),
    visualReview: true,
    height: Math.round(HEIGHT * size * look.build.height * gait.stature),
    idle: everyWay((way) => shoot(gait.rest, way)),
    walk: everyWay((way) => eight((i) => shoot(gait.step(i / 8), way))),
    attack: everyWay((way) => eight((i) => shoot(gait.blow[i]!, way))),
    attackImpactFrame: 3,
    attackImpactFrames: everyWay(() => 3),
  };
  reel.file(out, path);
  return skin;
}
