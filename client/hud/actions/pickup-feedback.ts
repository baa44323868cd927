import type { PlayerMessage } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';

/** Names of items just picked up rise over the player's head, one after the other. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    pickupFeedback?: PickupFeedback;
  }
}

interface Row {
  text: string;
  /** When it appears, in the page's time. */
  start: number;
  recovery: boolean;
}

const LIFE = 1000;
const SPACING = 240;
const FADE_IN = 90;
const FADE_OUT = 240;
const RISE = 0.095;
const STEP = 23;
const OLDEST_MESSAGE = 15_000;
const SIDE = 100;
const OVER_HEAD = 45;
const COLOURS = { recovery: '#a6edac', pickup: '#e9d79c' };

export class PickupFeedback {
  queue: Row[] = [];
  private player = '';
  private map = '';
  private seen = new Set<string>();

  update({ self, time }: StateSnapshot, now: number): void {
    const messages = self.messages ?? [];
    const arrived = self.id !== this.player;
    if (arrived || self.mapId !== this.map) this.queue = [];
    this.player = self.id;
    this.map = self.mapId;
    this.forgetOld(now);
    // Items that were there when the character entered are no news.
    if (!arrived)
      for (const message of messages)
        if (!this.seen.has(message.id) && time - message.at <= OLDEST_MESSAGE) this.add(message, now);
    this.seen = new Set(messages.map(({ id }) => id));
  }

  private add({ pickups = [], recovery }: PlayerMessage, now: number): void {
    for (const text of pickups) {
      const last = this.queue.at(-1);
      const start = last ? Math.max(now, last.start + SPACING) : now;
      this.queue.push({ text, start, recovery: recovery === true });
    }
  }

  private forgetOld(now: number): void {
    if (this.queue.some(({ start }) => now - start >= LIFE))
      this.queue = this.queue.filter(({ start }) => now - start < LIFE);
  }

  draw(stage: Stage, now: number): void {
    this.forgetOld(now);
    const self = stage.state?.self;
    if (!self || !this.queue.length) return;
    const { ctx, reduced, width } = stage;
    const { x, y } = stage.entityPosition(self);
    const head = stage.project(x, y);
    for (const { text, start, recovery } of this.queue) {
      const age = now - start;
      if (age < 0) continue;
      const rise = reduced ? Math.floor(age / SPACING) * STEP : age * RISE;
      const middle = Math.max(SIDE, Math.min(width - SIDE, head.x));
      ctx.save();
      ctx.globalAlpha *= Math.min(1, age / FADE_IN, (LIFE - age) / FADE_OUT);
      stage.text(text, middle, head.y - OVER_HEAD - rise, recovery ? COLOURS.recovery : COLOURS.pickup, 13);
      ctx.restore();
    }
  }
}

const feedback = new PickupFeedback();

export const PICKUPS: Painter = {
  follow(stage, state) {
    stage.pickupFeedback = feedback;
    feedback.update(state, performance.now());
  },
  feedback: (stage, time) => feedback.draw(stage, time),
};
