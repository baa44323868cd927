/*
 * Reports which feet have just come down, by comparing an actor's contacts with those of its
 * previous sample.
 */
import { trimOldest } from '../kit/loading/oldest.ts';
import type { Side } from '../renderer/facing.ts';

const LONGEST_GAP_MS = 200;
const MOST_ACTORS = 64;

interface Contact {
  side: Side;
  planted: boolean;
}

/** Detects when a foot touches the ground, for the sound and dust of footsteps. */
export class FootContacts {
  private readonly actors = new Map<string, { time: number; planted: Partial<Record<Side, boolean>> }>();

  sample(id: string, contacts: readonly Contact[], time: number, walking: boolean): Side[] {
    const before = this.actors.get(id);
    if (!walking) {
      this.actors.delete(id);
      return [];
    }
    // Stored before the time check below, so that a sample which reports nothing still becomes the
    // basis for the next one.
    const planted = Object.fromEntries(contacts.map((contact) => [contact.side, contact.planted]));
    this.actors.set(id, { time, planted });
    trimOldest(this.actors, MOST_ACTORS);
    if (!before || time <= before.time || time - before.time > LONGEST_GAP_MS) return [];
    // The comparison with false is deliberate: a side that was absent from the previous sample
    // doesn't count as a step.
    return contacts
      .filter((contact) => contact.planted && before.planted[contact.side] === false)
      .map(({ side }) => side);
  }
}
