import { Stage } from '../kit/solid.ts';
import { clay, type Clay } from '../people/clay.ts';
import { FRAME, VIEW } from '../people/figure.ts';
import { facing, type Direction } from '../people/skeleton.ts';

/** An animal's pose: `step` runs from 0 to 1 while it walks, `bite` from 0 to 1 through an attack. */
export interface Motion {
  step?: number;
  bite?: number;
  breath?: number;
  /** How far the head is turned away from where the body faces, in radians. */
  glance?: number;
}

export type Beast = (clay: Clay, motion: Motion) => void;

export function beast(make: Beast, motion: Motion, direction: Direction, size = 1): Stage {
  const stage = new Stage(FRAME.width * size, FRAME.height * size, VIEW, FRAME.footX * size, FRAME.footY * size);
  make(clay(stage, facing(direction), size), motion);
  return stage;
}

export const wave = (phase: number): number => Math.sin(phase * Math.PI * 2);
