/*
 * Builds a small pickup from balls, boxes and a limb on a new stage, which the caller still has to
 * develop into a picture. Places are given as side, front and up from the ground point, then
 * turned and scaled in one helper. The body and its fittings bob with `hop`, while the wheels stay
 * on the ground and turn.
 */
import type { Ramp } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { type Paint, Stage, type Vec } from '../../kit/solid.ts';
import type { Motion } from '../../beasts/beast.ts';
import { block } from './carried.ts';
import { FRAME, VIEW } from '../figure.ts';
import { type Direction, facing } from '../skeleton.ts';

/** The companion that looks like a toy pickup, as high as a knee. */

const WHEEL = 5;
const AXLES = [-11, 12];

export function pickup({ step, breath = 0 }: Motion, direction: Direction, size = 1): Stage {
  const stage = new Stage(FRAME.width * size, FRAME.height * size, VIEW, FRAME.footX * size, FRAME.footY * size);
  const axes = facing(direction);
  /** Movement up and down: slight while it stands with its engine running, stronger while it drives. */
  const hop = Math.sin((step ?? breath) * Math.PI * 2) * (step === undefined ? 0.4 : 0.9);
  // Serves for places and for half-axes alike, so the shapes turn and grow together with their
  // positions.
  const at = (side: number, front: number, up: number): Vec => axes(side * size, front * size, up * size);
  const ball = (place: Vec, [side, front, up]: Vec, ramp: Ramp, part: number, paint?: Paint): void =>
    stage.ball(at(...place), at(side, 0, 0), at(0, front, 0), at(0, 0, up), { ramp, part, ...(paint && { paint }) });
  const box = ([side, front, up]: Vec, [wide, long, high]: Vec, ramp: Ramp, part: number): void =>
    block(stage, at(side, front, up + hop), at(wide, 0, 0), at(0, long, 0), at(0, 0, high), { ramp, part });

  // Half a turn per step cycle, and none while it stands.
  const roll = (step ?? 0) * Math.PI;
  for (const side of [-1, 1])
    for (const front of AXLES) {
      // The centre is as high as the radius, so the tyre just touches the ground.
      ball([side * 8.4, front, WHEEL], [2.4, WHEEL, WHEEL], of.coal, 1);
      // An odd negative count leaves -1, which is truthy as well, so the spokes alternate all the
      // way round.
      ball([side * 10.2, front, WHEEL], [1, 2.6, 2.6], of.silver, 2, (_, b, c) =>
        Math.floor((Math.atan2(c, b) + roll) * 1.6) % 2 ? of.silver : of.steel,
      );
    }
  box([0, 0, 9], [9, 20, 3.4], of.jade, 3);
  // The cab is round, with windows on all sides.
  ball([0, 3, 12 + hop], [8.4, 8.4, 11.4], of.jade, 4, (side, front, up) => {
    if (up < -0.2) return undefined;
    // Windows lie between 0.1 and 0.66, with posts at the four diagonals: side 0.6 and front 0.5
    // differ by 0.1 and give a post.
    return up > 0.66 || up < 0.1 || Math.abs(Math.abs(side) - Math.abs(front)) < 0.14 ? of.jade : of.sky;
  });
  // The bed has three boards and a load.
  for (const side of [-1, 1]) box([side * 8.4, -11.4, 13.6], [0.8, 8.6, 1.8], of.teal, 5);
  // The boards start at 13.6 - 1.8 = 11.8, below the body's top at 12.4, so no gap opens.
  box([0, -19.4, 13.6], [9, 0.8, 1.8], of.teal, 5);
  box([-3, -8.6, 15.4], [3.8, 4, 3.6], of.ochre, 6);
  box([4, -13, 14.6], [3.4, 4.6, 2.8], of.amber, 7);
  for (const side of [-1, 1]) {
    ball([side * 5.4, 20, 10 + hop], [2.7, 1.4, 2.7], light.lamp, 8);
    ball([side * 6.4, -20.2, 9.4 + hop], [1.6, 0.8, 1.4], light.coral, 9);
  }
  stage.limb(at(-8, 21, 6 + hop), at(8, 21, 6 + hop), 1.3 * size, 1.3 * size, { ramp: of.silver, part: 10 });
  return stage;
}
