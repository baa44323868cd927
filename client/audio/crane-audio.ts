/*
 * Turns state snapshots into crane sounds. `update` runs for each snapshot and remembers when the
 * motor last played and which notices it has met, so repeated snapshots do not repeat a sound;
 * `reset` forgets both.
 */
import type { CraneCampaignView, CranePhase } from '../../shared/districts/expansion-community.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { EXPANSION_ENTRY } from '../../shared/districts/expansion-route-gate.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { forgetOldest } from './hearing.ts';
import type { AudioMixer } from './mixer.ts';

const EARSHOT = 22;
const MOTOR_EVERY = 12_000;
const NOTICE_AGE = 2_000;
const REMEMBERED = 16;

const ANNOUNCED: Partial<Record<CranePhase, string>> = {
  open: 'craneOpened',
  closing: 'craneClosed',
  closed: 'craneClosed',
  lifting: 'craneAlarm',
};

/** The port's crane: a motor heard near it, and announcements heard everywhere. */
export class CraneAudio {
  private readonly mixer: AudioMixer;
  private readonly enabled: boolean;
  private readonly seen = new Set<string>();
  /**
   * Minus infinity makes the first distance in time infinite, so the motor may play at once.
   */
  private lastMotor = -Infinity;

  constructor(mixer: AudioMixer, enabled = EXPANSION_RUNTIME_ENABLED) {
    this.mixer = mixer;
    this.enabled = enabled;
  }

  update({ expansionCommunity, self, time }: StateSnapshot, audible = true): void {
    if (!this.enabled) return;
    const { phase, notice } = expansionCommunity ?? ({} as Partial<CraneCampaignView>);
    const heard = audible && this.mixer.ready;
    const { from, inspectAt } = EXPANSION_ENTRY;
    const near = self.mapId === from && Math.hypot(self.x - inspectAt.x, self.y - inspectAt.y) < EARSHOT;
    const moving = phase === 'lifting' || phase === 'closing';
    // The absolute difference lets the motor play again if snapshot time jumps far back, instead
    // of staying silent until it catches up.
    if (heard && near && moving && Math.abs(time - this.lastMotor) >= MOTOR_EVERY) {
      this.lastMotor = time;
      // An inspection point 9 units to the right gives 0.5; from 12.6 units on the pan stays at
      // 0.7.
      const pan = Math.min(0.7, Math.max(-0.7, (inspectAt.x - self.x) / 18));
      void this.mixer.play('craneMotor', { gain: 0.13, pan, cooldown: 0 });
      void this.mixer.play('craneCable', { gain: 0.08, cooldown: 0 });
    }
    if (!notice || this.seen.has(notice.id)) return;
    // Marked before the checks for audibility and age, so a notice missed while muted is not
    // announced late.
    this.seen.add(notice.id);
    forgetOldest(this.seen, REMEMBERED);
    const cue = notice.kind === 'warning' ? 'craneAlarm' : phase && ANNOUNCED[phase];
    if (cue && heard && time - notice.createdAt <= NOTICE_AGE)
      void this.mixer.play(cue, { gain: 0.25, priority: 3, cooldown: 0 });
  }

  reset(): void {
    this.lastMotor = -Infinity;
    this.seen.clear();
  }
}
