import { trimOldest } from '../kit/loading/oldest.ts';
import { smooth } from '../pixels/curve.ts';
import { CYCLE_MS, ROUND_MS } from './timing.ts';

const BLEND_MS = 240;
/** The longest time by which legs move on in one frame. After a longer pause they continue where they were. */
const LONGEST_STEP_MS = 64;
const RUN = 1.6;
/** Speed of busy hands while standing, compared with walking. */
const WORK = 1.4;
const MOST_ACTORS = 128;

export interface Gait {
  motionMs: number;
  walkBlend: number;
  pose: 'idle' | 'walk' | 'run';
}

/**
 * Makes legs start, continue and stop smoothly when a character walks or stands. Busy hands use the same clock, so that
 * walking meanwhile needs only few different poses.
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
