import type { Clip } from './synth.ts';

/** The format of a sound file. */
export interface Keeping {
  /** Samples per second. */
  rate: number;
  /** Average level, from 0 to 1. It becomes lower if peaks would be cut off otherwise. */
  level?: number;
  /** For sounds that repeat: the end must continue at the start. */
  loop?: boolean;
  /** 16 bits per sample instead of 8, for clean tones in which noise would be heard. */
  fine?: boolean;
}

/** Makes a sound file with one channel; `from` is the sample rate of the clip. */
export function wav(clip: Clip, from: number, { rate, level = 0.16, loop = false, fine = false }: Keeping): Uint8Array {
  const kept = loop ? resample(clip, from, rate, true) : trimmed(resample(clip, from, rate, false), rate);
  let top = 1e-6;
  let power = 1e-9;
  for (const value of kept) {
    top = Math.max(top, Math.abs(value));
    power += value * value;
  }
  const gain = Math.min(0.9 / top, level / Math.sqrt(power / kept.length)) * 32_767;
  const width = fine ? 2 : 1;
  const bytes = kept.length * width;
  const file = Buffer.alloc(46 + bytes + (bytes % 2));
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(18, 16);
  file.writeUInt16LE(fine ? 1 : 7, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * width, 28);
  file.writeUInt16LE(width, 32);
  file.writeUInt16LE(width * 8, 34);
  file.write('data', 38);
  file.writeUInt32LE(bytes, 42);
  kept.forEach((value, i) => {
    const sample = Math.round(value * gain);
    if (fine) file.writeInt16LE(sample, 46 + i * 2);
    else file[46 + i] = muLaw(sample);
  });
  return file;
}

/** Compresses a sample from 16 to 8 bits, with finer steps for soft sounds. */
function muLaw(sample: number): number {
  const size = Math.min(32_635, Math.abs(sample)) + 132;
  const exponent = 24 - Math.clz32(size);
  return ~((sample < 0 ? 128 : 0) | (exponent << 4) | ((size >> (exponent + 3)) & 15)) & 255;
}

/** Cuts off the inaudible end. */
function trimmed(clip: Clip, rate: number): Clip {
  const top = clip.reduce((most, value) => Math.max(most, Math.abs(value)), 0);
  const end = clip.findLastIndex((value) => Math.abs(value) > top / 250) + 1;
  const fade = Math.min(end, Math.round(rate / 100));
  return clip.slice(0, end).map((value, i) => value * Math.min(1, (end - i) / fade));
}

/** Zero crossings of the resampling kernel to each side. */
const REACH = 12;

/** Changes the sample rate. Frequencies too high for the new one are removed first, or they would whistle. */
export function resample(clip: Clip, from: number, to: number, loop: boolean): Clip {
  if (from === to) return clip;
  const share = Math.min(1, to / from);
  const half = Math.ceil(REACH / share);
  const kernels: Float32Array[] = [];
  const kernel = (phase: number): Float32Array =>
    (kernels[phase] ??= Float32Array.from({ length: half * 2 }, (_, k) => {
      const x = (k - half + 1 - phase / to) * share;
      if (Math.abs(x) >= REACH) return 0;
      const wave = x ? Math.sin(Math.PI * x) / (Math.PI * x) : 1;
      return wave * share * Math.cos((Math.PI * x) / REACH / 2) ** 2;
    }));
  const { length } = clip;
  const fewer = new Float32Array(Math.round((length * to) / from));
  for (let i = 0; i < fewer.length; i++) {
    const taps = kernel((i * from) % to);
    const first = Math.floor((i * from) / to) - half + 1;
    let sum = 0;
    for (let k = 0; k < taps.length; k++) {
      const at = first + k;
      sum += taps[k]! * (clip[loop ? (at + length) % length : at] ?? 0);
    }
    fewer[i] = sum;
  }
  return fewer;
}
