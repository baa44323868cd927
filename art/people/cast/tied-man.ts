/*
 * Draws a man tied to a post, one picture for each phase of his struggle. `strain` turns the phase
 * into a pose, `figure` draws him in it, and `skeleton` works out the joints of that same pose for
 * the ropes to start from. Both calls need the same pose, look and direction, or the ropes would
 * miss his body.
 */
import { glow } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import type { Stage, Vec } from '../../kit/solid.ts';
import { decay } from './decay.ts';
import { dressed } from '../worn/dress.ts';
import { figure } from '../figure.ts';
import { STAND, limb, wave, type Pose } from '../pose.ts';
import { facing, skeleton } from '../skeleton.ts';
import { stained } from '../worn/wardrobe.ts';

/** An infected man who is tied to a post by wrists, trunk and ankles. */
const LOOK = dressed(
  {
    skin: 'ashen',
    hair: ['crop', 'black'],
    top: 'ochre',
    sleeves: 0.3,
    bottom: 'denim',
    shoes: 'coal',
    worn: [stained(glow(0x7c2430))],
  },
  glow(0xd9e27c),
  decay('tied-man'),
);
const WAY = 'south';
const axes = facing(WAY);
const BEHIND = -11;
const RAIL = 34;
const WOOD = { ramp: of.wood, part: 800 };
const ROPE = { ramp: of.sand, part: 802 };

/** Strains against the ropes and sinks back. */
function strain(phase: number): Pose {
  // Negative values of the wave count as 0, so he hangs slack for that part of the cycle. At a
  // pull of 1 the lean has gone from 0.1 to 0.26 and the nod from 0.24 to −0.1.
  const pull = Math.max(0, wave(phase));
  const arm = (more: number) => limb(0.25 + pull * 0.45 + more, 0.5 - pull * 0.2, 0.8 - pull * 0.15);
  return {
    ...STAND,
    lean: 0.1 + pull * 0.16,
    nod: 0.24 - pull * 0.34,
    turn: wave(phase + 0.2) * 0.3,
    arms: [arm(0), arm(pull * 0.2)],
  };
}

/** The man at the post, in the frame of an ordinary figure; `phase` runs from 0 to 1. */
export function tiedMan(phase: number): Stage {
  const pose = strain(phase);
  const stage = figure(LOOK, pose, WAY);
  const { arms, legs, spine } = skeleton(pose, LOOK.build, WAY, LOOK.build.height);
  const rope = (from: Vec, to: Vec): void => stage.limb(from, to, 1.2, 1.2, ROPE);

  stage.limb(axes(0, BEHIND, 0), axes(0, BEHIND, 78), 5, 4.4, WOOD);
  stage.limb(axes(-34, BEHIND, RAIL), axes(34, BEHIND, RAIL), 3, 3, { ...WOOD, part: 801 });
  arms.forEach(({ wrist }, i) => rope(wrist, axes(i ? -31 : 31, BEHIND, RAIL)));
  for (const { ankle } of legs) rope(ankle, axes(0, BEHIND, 8));
  for (const up of [11, 18]) {
    const sides = [8.5, -8.5].map((side) => spine(up, 5.5, side)) as [Vec, Vec];
    rope(...sides);
    // Takes its height from the rope's front end, so that it runs back to the post level.
    for (const side of sides) rope(side, axes(0, BEHIND, side[2]));
  }
  return stage;
}
