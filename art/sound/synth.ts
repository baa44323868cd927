import { chance } from '../kit/chance.ts';

/** Samples from −1 to 1. */
export type Clip = Float32Array;

/** A value that may change over the length of a sound; its share runs from 0 to 1. */
export type Course = number | ((share: number) => number);

const at = (course: Course, share: number): number => (typeof course === 'number' ? course : course(share));

export const slide =
  (from: number, to: number, bend = 1): Course =>
  (share) =>
    from * (to / from) ** (share ** bend);

export type Wave = 'sine' | 'triangle' | 'saw' | 'square';

const SHAPES: Record<Wave, (phase: number) => number> = {
  sine: (p) => Math.sin(p * Math.PI * 2),
  triangle: (p) => 1 - 4 * Math.abs(p - 0.5),
  saw: (p) => 1 - 2 * p,
  square: (p) => (p < 0.5 ? 0.7 : -0.7),
};

/** Makes and changes sounds at one sample rate; a low one is enough for music, and faster. */
export class Synth {
  readonly rate: number;

  constructor(rate: number) {
    this.rate = rate;
  }

  private make(seconds: number, sample: (share: number, i: number) => number): Clip {
    const length = Math.max(1, Math.round(seconds * this.rate));
    const clip = new Float32Array(length);
    for (let i = 0; i < length; i++) clip[i] = sample(i / length, i);
    return clip;
  }

  tone(wave: Wave, hz: Course, seconds: number): Clip {
    let phase = 0;
    return this.make(seconds, (share) => {
      phase = (phase + at(hz, share) / this.rate) % 1;
      return SHAPES[wave](phase);
    });
  }

  noise(seconds: number, seed: string): Clip {
    const random = chance(seed);
    return this.make(seconds, () => random() * 2 - 1);
  }

  /** A tone that modulates the phase of another: bells and electric pianos. */
  bell(hz: number, seconds: number, ratio = 2.76, depth = 2): Clip {
    return this.make(seconds, (share, i) => {
      const t = (i / this.rate) * Math.PI * 2;
      return Math.sin(hz * t + depth * (1 - share) ** 3 * Math.sin(hz * ratio * t)) * (1 - share) ** 2.4;
    });
  }

  /** A string that is plucked and rings out; `soft` from 0 (bright) to 1 (muffled). */
  pluck(hz: number, seconds: number, soft: number, seed = 'string'): Clip {
    const random = chance(seed + Math.round(hz));
    /** Averaging delays the sound by half a sample; a second filter adds the remaining fraction for the exact pitch. */
    const period = this.rate / hz - 0.5;
    const length = Math.max(2, Math.floor(period));
    const tune = (1 - (period - length)) / (1 + (period - length));
    const string = Float32Array.from({ length }, () => random() * 2 - 1);
    for (let pass = 0; pass < 1 + soft * 5; pass++)
      for (let i = 0; i < length; i++) string[i] = (string[i]! + string[(i + 1) % length]!) / 2;
    const keep = 0.5 ** (1 / (hz * seconds * 0.32));
    let [last, taken, given] = [0, 0, 0];
    const clip = this.make(seconds, (_share, i) => {
      const k = i % length;
      const value = string[k]!;
      const mean = ((value + last) / 2) * keep;
      last = value;
      given = tune * (mean - given) + taken;
      taken = mean;
      string[k] = given;
      return value;
    });
    return this.fade(clip, 0.002, 0.08);
  }

  /** Swells over `attack` seconds and dies away; a higher `drop` dies faster. */
  shape(clip: Clip, attack: number, drop = 2): Clip {
    const rise = Math.max(1, attack * this.rate);
    return clip.map((value, i) => value * Math.min(1, i / rise) * (1 - i / clip.length) ** drop);
  }

  fade(clip: Clip, start: number, end: number): Clip {
    const [rise, fall] = [Math.max(1, start * this.rate), Math.max(1, end * this.rate)];
    return clip.map((value, i) => value * Math.min(1, i / rise, (clip.length - i) / fall));
  }

  /** A filter whose frequency may change over time. */
  filter(clip: Clip, kind: 'low' | 'high' | 'band', hz: Course, sharp = 0.8): Clip {
    let [low, band] = [0, 0];
    const damp = 1 / sharp;
    return clip.map((value, i) => {
      const f = 2 * Math.sin((Math.PI * Math.min(at(hz, i / clip.length), this.rate / 6.5)) / this.rate);
      low += f * band;
      const high = value - low - damp * band;
      band += f * high;
      return kind === 'low' ? low : kind === 'high' ? high : band;
    });
  }

  /** Sounds after or over each other: [clip, from second, loudness]. */
  mix(...parts: readonly (readonly [clip: Clip, from?: number, gain?: number])[]): Clip {
    const length = Math.max(...parts.map(([clip, from = 0]) => clip.length + Math.round(from * this.rate)));
    const whole = new Float32Array(length);
    for (const [clip, from = 0, gain = 1] of parts) this.lay(whole, clip, from, gain);
    return whole;
  }

  /** Adds a clip. What exceeds the end continues at the start, for seamless loops. */
  lay(whole: Clip, clip: Clip, from: number, gain: number): void {
    const start = Math.round(from * this.rate);
    for (let i = 0; i < clip.length; i++) whole[(start + i) % whole.length]! += clip[i]! * gain;
  }

  /** Adds the echo of a room from four feedback delays. With `loop`, the end rings on into the start. */
  room(clip: Clip, size: number, wet: number, loop = false): Clip {
    const tail = loop ? clip.length : Math.round(size * this.rate * 0.9);
    const whole = new Float32Array(loop ? clip.length : clip.length + tail);
    whole.set(clip);
    for (const delay of [0.0297, 0.0371, 0.0411, 0.0437]) {
      const length = Math.round(delay * (0.6 + size) * this.rate);
      const echo = new Float32Array(length);
      let soft = 0;
      for (let round = loop ? 0 : 1; round < 2; round++)
        for (let i = 0; i < whole.length; i++) {
          const back = echo[i % length]!;
          soft = soft * 0.35 + back * 0.65;
          echo[i % length] = (clip[i] ?? 0) + soft * Math.min(0.86, 0.5 + size * 0.3);
          if (round) whole[i]! += back * wet * 0.25;
        }
    }
    return whole;
  }

  /** Distorts a sound, so that it becomes rough. */
  drive(clip: Clip, amount: number): Clip {
    return clip.map((value) => Math.tanh(value * amount));
  }
}
