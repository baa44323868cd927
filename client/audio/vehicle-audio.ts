/*
 * Keeps a chain of timeouts going while the player rides, each step playing one short oscillator
 * tone and scheduling the next. Snapshots must keep calling update, which stores the rider and
 * starts the chain if none runs. The chain reads the latest rider at each beat, so a change of
 * pace or vehicle takes effect with the next one. A reset ends the chain and the tones still
 * sounding, and a later update can start afresh.
 */
import type { SelfState } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { AudioMixer } from './mixer.ts';

interface Engine {
  wave: OscillatorType;
  /** Frequency of the low-pass filter. */
  cutoff: number;
  /** Pitch and milliseconds between two beats, while moving and standing. */
  pitch: readonly [moving: number, standing: number];
  gap: readonly [moving: number, standing: number];
}

const CAR: Engine = { wave: 'square', cutoff: 450, pitch: [100, 66], gap: [145, 290] };
const SCOOTER: Engine = { wave: 'triangle', cutoff: 900, pitch: [230, 150], gap: [120, 360] };
const LOUDNESS = [0.022, 0.009] as const;
/** Small variations, so that the engine sounds natural. */
const JITTER = [0, 4, -3, 2];
/** Milliseconds without updates after which the engine stops. */
const STALE = 1_800;

/** The engine sound of the player's vehicle, synthesised from soft beats. */
export class VehicleAudio {
  private readonly mixer: AudioMixer;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Tones can overlap: a moving scooter beats every 120 ms, but each tone lasts 125 ms.
   */
  private readonly beats = new Set<OscillatorNode>();
  private step = 0;
  private rider: SelfState | undefined;
  private updated = 0;

  constructor(mixer: AudioMixer) {
    this.mixer = mixer;
  }

  update({ self, time }: StateSnapshot, enabled = true): void {
    const { vehicle } = self;
    // A mountEndsAt later than the snapshot's time means the player is still getting on, so there
    // is no engine yet.
    if (!enabled || !vehicle?.active || self.dead || (vehicle.mountEndsAt ?? 0) > time) return this.reset();
    this.rider = self;
    this.updated = performance.now();
    if (this.timer === undefined) this.run();
  }

  reset(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.rider = undefined;
    for (const beat of this.beats) beat.stop();
    this.beats.clear();
  }

  private run(): void {
    const { rider } = this;
    if (!rider || document.hidden || performance.now() - this.updated > STALE) return this.reset();
    const engine = rider.vehicle!.activeId === 'premiumBurgerCar' ? CAR : SCOOTER;
    const pace = rider.walking ? 0 : 1;
    this.beat(engine, pace);
    this.timer = setTimeout(() => this.run(), engine.gap[pace]);
  }

  private beat({ wave, cutoff, pitch }: Engine, pace: 0 | 1): void {
    const { ready, settings, ctx, buses } = this.mixer;
    // A muted mixer skips the tone but not the timeout, so the engine is back at the next beat
    // after unmuting.
    if (!ready || !settings.sfx || !settings.master || !ctx || !buses) return;
    const now = ctx.currentTime;
    const tone = ctx.createOscillator();
    tone.type = wave;
    // A moving car starts its beats at 100, 104, 97 and 102 Hz in turn, each falling towards 88.
    tone.frequency.setValueAtTime(pitch[pace] + JITTER[this.step++ % JITTER.length]!, now);
    tone.frequency.exponentialRampToValueAtTime(pitch[pace] * 0.88, now + 0.1);
    const filter = ctx.createBiquadFilter();
    filter.type = 'lowpass';
    filter.frequency.value = cutoff;
    filter.Q.value = 0.5;
    const gain = ctx.createGain();
    gain.gain.setValueAtTime(0, now);
    gain.gain.linearRampToValueAtTime(LOUDNESS[pace], now + 0.012);
    // An exponential ramp cannot reach 0, so the tone fades to 0.001 and is stopped 10 ms later.
    gain.gain.exponentialRampToValueAtTime(0.001, now + 0.115);

    tone.connect(filter).connect(gain).connect(buses.sfx);
    tone.onended = () => {
      for (const node of [tone, filter, gain]) node.disconnect();
      this.beats.delete(tone);
    };
    this.beats.add(tone);
    tone.start(now);
    tone.stop(now + 0.125);
  }
}
