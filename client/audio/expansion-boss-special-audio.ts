/*
 * Turns successive state snapshots into one-shot sounds for the special attacks of living bosses
 * on the listener's map. An update derives the moments of each phase from the boss's action and
 * from hit events, then plays those that have just been reached. Snapshots repeat the same action,
 * so a shared set of tokens lets a phase through once. A phase is marked before it is known to be
 * audible, so nothing missed is made up for later.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { EXPANSION_BOSS_SPECIALS } from '../../shared/enemies/expansion-boss-specials.ts';
import { own } from '../../shared/kit/own.ts';
import type { EnemyActor } from '../../shared/types/actors.ts';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { specialCue, specialCues, type SpecialPhase } from './expansion-audio.ts';
import { forgetOldest, spatial } from './hearing.ts';
import type { AudioMixer } from './mixer.ts';

/** Phases reported later than this many milliseconds are silent, as the sound would come after the hit. */
const LATE = 250;
const REMEMBERED = 160;
/**
 * Compared with the distance gain before loudness is applied, so bosses beyond about 12 of the 13
 * tiles are skipped.
 */
const INAUDIBLE = 0.015;
const LOUDNESS: Record<SpecialPhase, number> = { prepare: 0.36, release: 0.45, impact: 0.38 };

/** Sounds of bosses' special attacks: wind-up, release and hit play once each, at the boss's position. */
export class BossSpecialAudio {
  private readonly mixer: AudioMixer;
  private readonly enabled: boolean;
  /** Phases that were handled, whether they were played or not. */
  private readonly seen = new Set<string>();

  constructor(mixer: AudioMixer, enabled = EXPANSION_RUNTIME_ENABLED) {
    this.mixer = mixer;
    this.enabled = enabled;
  }

  /** With `baseline`, phases that have begun already are skipped. */
  update(state: StateSnapshot, audible: boolean, { baseline = false } = {}): void {
    if (!this.enabled) return;
    if (baseline) this.reset();
    const heard = audible && !baseline && this.mixer.ready;
    for (const boss of state.enemies ?? []) {
      const special = own(EXPANSION_BOSS_SPECIALS, boss.bossId);
      if (!special || !((boss.hp ?? 0) > 0) || boss.dead || boss.mapId !== state.self.mapId) continue;
      // Loads cues before they are due, even during a baseline; repeated calls reuse the mixer's
      // cached or pending load.
      if (audible && this.mixer.ready) for (const cue of specialCues(boss.bossId!)) void this.mixer.buffer('sfx', cue);
      this.follow(state, boss, special.pulseOffsets ?? [0], heard);
    }
    forgetOldest(this.seen, REMEMBERED);
  }

  reset(): void {
    this.seen.clear();
  }

  private follow(state: StateSnapshot, boss: EnemyActor, offsets: readonly number[], heard: boolean): void {
    const { action } = boss;
    if (!action?.special || !(state.time < (action.until ?? 0))) return;
    const phase = (name: SpecialPhase, pulse: number, moment: number): void => {
      const token = `${boss.id}:${action.at}:${name}:${pulse}`;
      // A NaN moment, from a missing strike time, fails this test and never sounds.
      if (!(state.time >= moment) || this.seen.has(token)) return;
      this.seen.add(token);
      if (!heard || state.time - moment > LATE) return;
      const { gain, pan } = spatial(state.self, boss);
      if (gain <= INAUDIBLE) return;
      const cue = specialCue(boss.bossId!, name, pulse);
      // No cooldown, as close pulses may share a cue and the tokens already prevent repeats.
      void this.mixer.play(cue, { gain: LOUDNESS[name] * gain, pan, priority: 4, cooldown: 0 });
    };

    phase('prepare', 0, action.at);
    const releases = offsets.map((offset) => (action.strikeAt ?? NaN) + offset);
    releases.forEach((moment, pulse) => phase('release', pulse, moment));
    for (const event of state.events ?? []) {
      const { type, actor, skill, at } = event;
      if (type !== 'hit' || actor !== boss.id || skill !== boss.bossId || at < action.at || at >= action.until!)
        continue;
      // Hits of one pulse share a token, so several victims make one impact sound.
      phase('impact', pulseOf(event, `${boss.id}:${action.at}:`, releases), at);
    }
  }
}

/** Which release an event belongs to, by the strike's id or else by time. */
function pulseOf({ attackId, at }: WorldEvent, strike: string, releases: readonly number[]): number {
  // For boss b1 acting at 5000, the id b1:5000:2 leaves 2.
  const told = attackId?.startsWith(strike) ? attackId.slice(strike.length) : '';
  if (/^\d+$/.test(told) && Number(told) < releases.length) return Number(told);
  // With releases at 5000 and 5300, a hit at 5310 gives 1; one at 4990 finds -1 and becomes 0.
  return Math.max(
    0,
    releases.findLastIndex((moment) => at >= moment),
  );
}
