import { trimOldest } from '../kit/oldest.ts';
import { smooth } from '../pixels/curve.ts';
import { CYCLE_MS } from './timing.ts';

const BLEND_MS = 240;
/** After a pause the legs go on from where they were. */
const LONGEST_STEP_MS = 64;
const RUN = 1.6;
const MOST_ACTORS = 128;

export interface Gait {
  motionMs: number;
  walkBlend: number;
  pose: 'idle' | 'walk' | 'run';
}

/** Turns "walks" and "stands" into legs that set off, keep their stride and come to rest. */
export class Locomotion {
  private readonly actors = new Map<string, { at: number; phase: number; weight: number }>();

  sample(id: string, walking: boolean, now: number, running = false): Gait {
    let actor = this.actors.get(id);
    if (!actor) {
      this.actors.set(id, (actor = { at: now, phase: 0, weight: 0 }));
      trimOldest(this.actors, MOST_ACTORS);
    }
    const passed = Math.max(0, Math.min(LONGEST_STEP_MS, now - actor.at));
    actor.at = now;
    actor.weight = Math.max(0, Math.min(1, actor.weight + (walking ? passed : -passed) / BLEND_MS));
    if (walking) actor.phase = (actor.phase + passed * (running ? RUN : 1)) % CYCLE_MS;
    const pose = actor.weight > 0 ? (running ? 'run' : 'walk') : 'idle';
    return { motionMs: actor.phase, walkBlend: smooth(actor.weight), pose };
  }
}
