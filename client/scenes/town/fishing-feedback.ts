import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';

/** How long a catch is shown. */
export const CATCH_MS = 1400;
/** News that is older when it arrives is not shown any more. */
const FRESH_MS = 950;
/** After a longer silence the page has missed what led here. */
const SILENCE_MS = 2500;
const MOST = 24;
const [MOST_SEEN, KEPT_SEEN] = [128, 64];

/** The catches that are being shown. Events repeat in successive snapshots: each counts once. */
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
