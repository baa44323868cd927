/*
 * Plays fight sounds from snapshots, using the last ticked second and the ids already belled to
 * keep repeated snapshots quiet.
 */
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { fightCountdown } from '../core/fight77-clock.ts';
import { forgetOldest } from './hearing.ts';
import type { AudioMixer } from './mixer.ts';

const REMEMBERED = 32;

/** The ring of warehouse 77: a tick for every second of the countdown, and the bell. */
export class Fight77Audio {
  private readonly mixer: AudioMixer;
  private fightId: string | undefined;
  private ticked: number | undefined;
  /**
   * Kept when a fight vanishes from the snapshot, so its bell doesn't ring again when it returns.
   */
  private readonly belled = new Set<string | undefined>();

  constructor(mixer: AudioMixer) {
    this.mixer = mixer;
  }

  update(state: StateSnapshot): void {
    const fight = state.fight77;
    // A bell due while the page is hidden isn't marked, so it rings on return if the fight is
    // still active.
    if (!fight || document.hidden) {
      this.ticked = undefined;
      return;
    }
    const { id, status } = fight;
    const seconds = fightCountdown(fight, state.time);
    if (id !== this.fightId || seconds === undefined) this.ticked = undefined;
    this.fightId = id;
    // Zero and undefined are both skipped, so the countdown's end has no tick.
    if (seconds && seconds !== this.ticked) {
      this.ticked = seconds;
      void this.mixer.play('fight77Tick', { priority: 3, cooldown: 500 });
    }
    if (status === 'active' && !this.belled.has(id)) {
      this.belled.add(id);
      forgetOldest(this.belled, REMEMBERED);
      void this.mixer.play('fight77Bell', { priority: 5, cooldown: 1000 });
    }
  }
}
