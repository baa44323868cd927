import { trimOldest } from '../kit/oldest.ts';
import { smooth } from '../pixels/curve.ts';
import { CYCLE_MS, ROUND_MS } from './timing.ts';

const BLEND_MS = 240;
/** After a pause the legs go on from where they were. */
const LONGEST_STEP_MS = 64;
const RUN = 1.6;
/** Hands are quicker while the legs rest. */
const WORK = 1.4;
const MOST_ACTORS = 128;

export interface Gait {
  motionMs: number;
  walkBlend: number;
  pose: 'idle' | 'walk' | 'run';
}

/**
 * Turns "walks" and "stands" into legs that set off, keep their stride and come to rest. Busy hands go by the same clock,
 * so that walking meanwhile takes few poses.
 */
export class Locomotion {
  private readonly actors = new Map<string, { at: number; phase: number; weight: number }>();

  sample(id: string, walking: boolean, now: number, running = false, busy = false): Gait {
    let actor = this.actors.get(id);
    if (!actor) {
      this.actors.set(id, (actor = { at: now, phase: 0, weight: 0 }));
      trimOldest(this.actors, MOST_ACTORS);
    }
    const passed = Math.max(0, Math.min(LONGEST_STEP_MS, now - actor.at));
    actor.at = now;
    actor.weight = Math.max(0, Math.min(1, actor.weight + (walking ? passed : -passed) / BLEND_MS));
    const speed = walking ? (running ? RUN : 1) : busy ? WORK : 0;
    actor.phase = (actor.phase + passed * speed) % ROUND_MS;
    const pose = actor.weight > 0 ? (running ? 'run' : 'walk') : 'idle';
    return { motionMs: busy ? actor.phase : actor.phase % CYCLE_MS, walkBlend: smooth(actor.weight), pose };
  }
}
