import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';

/** How long a catch is shown. */
export const CATCH_MS = 1400;
/** Events older than this are not shown. */
const FRESH_MS = 950;
/** After a longer gap between snapshots, earlier events are skipped. */
const SILENCE_MS = 2500;
const MOST = 24;
const [MOST_SEEN, KEPT_SEEN] = [128, 64];

/** Catches being shown. Events are repeated in several snapshots but count once. */
export class FishingFeedback {
  effects: WorldEvent[] = [];
  private previous: StateSnapshot | undefined;
  private seen = new Set<string>();

  update(state: StateSnapshot): void {
    const { previous } = this;
    const { self, time, events = [] } = state;
    this.previous = state;
    const isHere = ({ mapId }: WorldEvent): boolean => mapId === self.mapId;
    this.effects = this.effects.filter((effect) => isHere(effect) && time - effect.at < CATCH_MS);
    const follows =
      previous?.self.id === self.id &&
      previous.self.mapId === self.mapId &&
      time >= previous.time &&
      time - previous.time < SILENCE_MS;
    for (const event of events) {
      if (event.type !== 'fishCatch' || this.seen.has(event.id)) continue;
      this.seen.add(event.id);
      if (follows && isHere(event) && event.at <= time && time - event.at <= FRESH_MS) this.effects.push(event);
    }
    this.effects = this.effects.slice(-MOST);
    if (this.seen.size > MOST_SEEN) this.seen = new Set([...this.seen].slice(-KEPT_SEEN));
  }
}
