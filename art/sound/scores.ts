import type { Clip, Synth } from './synth.ts';

/** One piece of music: notes are half tones above the root. */
export interface Score {
  bpm: number;
  root: number;
  chords: readonly number[];
  motif: readonly number[];
  voice: VoiceName;
  /** 0 is calm, 5 is a fight. */
  tension: number;
  bars: number;
  /** When the motif's notes fall within a bar, in beats. */
  rhythm?: readonly number[];
}

const hertz = (note: number): number => 440 * 2 ** ((note - 69) / 12);

type Voice = (synth: Synth, hz: number, seconds: number) => Clip;

const wood =
  (ring: number): Voice =>
  (s, hz, seconds) =>
    s.mix(
      [s.shape(s.tone('sine', hz, Math.min(seconds, ring)), 0.002, 4)],
      [s.shape(s.tone('sine', hz * 3.9, 0.12), 0.001, 6), 0, 0.4],
      [s.shape(s.filter(s.noise(0.02, 'mallet'), 'band', 1800, 1), 0, 3), 0, 0.5],
    );
const string =
  (soft: number): Voice =>
  (s, hz, seconds) =>
    s.pluck(hz, Math.max(1.2, seconds * 1.6), soft);
const breath =
  (air: number): Voice =>
  (s, hz, seconds) => {
    const long = Math.max(0.5, seconds);
    const tone = s.mix(
      [s.tone('sine', (share) => hz * (1 + 0.006 * Math.sin(share * long * 33) * Math.min(1, share * 3)), long)],
      [s.tone('triangle', hz * 2, long), 0, 0.12],
      [s.filter(s.noise(long, 'breath'), 'band', hz * 2, 3), 0, air],
    );
    return s.fade(tone, 0.07, 0.16);
  };
const keys =
  (depth: number, ratio: number): Voice =>
  (s, hz, seconds) =>
    s.fade(s.bell(hz, Math.max(1.1, seconds * 1.5), ratio, depth), 0.004, 0.1);
const bowed: Voice = (s, hz, seconds) => {
  const long = Math.max(1, seconds * 1.3);
  return s.fade(
    s.filter(
      s.mix(
        [s.tone('saw', hz * 0.997, long)],
        [s.tone('saw', hz * 1.003, long)],
        [s.tone('triangle', hz / 2, long), 0, 0.6],
      ),
      'low',
      hz * 3.2,
      0.7,
    ),
    0.16,
    0.3,
  );
};

export const VOICES = {
  ranat: wood(0.9),
  'round-wood': wood(0.6),
  flute: breath(0.2),
  'guitar-flute': breath(0.14),
  'breathy-flute': breath(0.5),
  nylon: string(0.4),
  'warm-pluck': string(0.55),
  'low-guitar': string(0.7),
  'soft-koto': string(0.1),
  plucked: string(0.25),
  muted: string(0.9),
  'felt-keys': keys(0.5, 1),
  'soft-keys': keys(1.2, 2),
  bell: keys(2.2, 3.5),
  'warm-strings': bowed,
} satisfies Record<string, Voice>;

export type VoiceName = keyof typeof VOICES;

const MAJOR = [0, 2, 4, 5, 7, 9, 11];
const MINOR = [0, 2, 3, 5, 7, 8, 10];

/** Root, third and fifth of the scale on a degree; strange degrees stay without a third. */
function triad(scale: readonly number[], chord: number): number[] {
  const degree = scale.indexOf(((chord % 12) + 12) % 12);
  if (degree < 0) return [chord, chord + 7, chord + 12];
  const over = (steps: number): number => chord + ((scale[(degree + steps) % 7]! - scale[degree]! + 12) % 12);
  return [chord, over(2), over(4)];
}

/** Plays a score once around, with the last notes ringing into the first. */
export function perform(s: Synth, { bpm, root, chords, motif, voice, tension, bars, rhythm }: Score): Clip {
  const beat = 60 / bpm;
  const whole = new Float32Array(Math.round(bars * 4 * beat * s.rate));
  const scale = chords.every((chord) => MAJOR.includes(chord)) && tension === 0 ? MAJOR : MINOR;
  const known = new Map<string, Clip>();
  const play = (kind: VoiceName | 'bass' | 'pad', note: number, when: number, beats: number, gain: number): void => {
    const key = `${kind} ${note} ${beats}`;
    let clip = known.get(key);
    if (!clip) {
      const [hz, long] = [hertz(note), beats * beat];
      clip =
        kind === 'bass'
          ? s.fade(s.filter(s.pluck(hz, long * 1.4, 0.8), 'low', 420, 0.7), 0.004, 0.1)
          : kind === 'pad'
            ? s.fade(
                s.filter(
                  s.mix([s.tone('triangle', hz * 1.002, long * 1.2)], [s.tone('triangle', hz * 0.998, long * 1.2)]),
                  'low',
                  900,
                  0.6,
                ),
                long * 0.3,
                long * 0.4,
              )
            : VOICES[kind](s, hz, long);
      known.set(key, clip);
    }
    s.lay(whole, clip, when * beat, gain);
  };
  const drum = (clip: Clip, when: number, gain: number): void => s.lay(whole, clip, when * beat, gain);
  const kick = s.shape(
    s.tone('sine', (share) => 130 * (0.34 + 0.66 * (1 - share) ** 6), 0.22),
    0.001,
    3,
  );
  const brush = s.shape(s.filter(s.noise(0.09, 'brush'), 'high', 3200, 0.8), 0.004, 3);
  const snare = s.mix(
    [s.shape(s.filter(s.noise(0.16, 'snare'), 'band', 1700, 0.7), 0.001, 3)],
    [s.shape(s.tone('triangle', 190, 0.1), 0.001, 4), 0, 0.7],
  );

  for (let bar = 0; bar < bars; bar++) {
    const chord = chords[bar % chords.length]!;
    const notes = triad(scale, chord);
    const start = bar * 4;
    const part = Math.floor(bar / 4) % 4;
    play('bass', root - 12 + chord, start, 2, 0.5);
    if (tension || part % 2)
      play('bass', root - 12 + (notes[2]! > 14 ? notes[2]! - 12 : notes[2]!), start + (tension > 3 ? 1 : 2), 1.5, 0.36);
    for (const note of notes) play('pad', root + (note > 11 ? note - 12 : note), start, 4, 0.075);

    /** The motif runs over two bars; every fourth line answers an octave apart, and the third rests. */
    const steps = rhythm ?? (tension > 3 ? [0, 0.5, 1, 1.5, 2, 2.5, 3, 3.5] : [0, 1, 2, 3]);
    if (part !== 2 || bar % 2)
      steps.forEach((when, i) => {
        const raw = motif[((bar % 2) * steps.length + i + (part === 3 ? 2 : 0)) % motif.length]!;
        /** On the first beat the melody meets the chord. */
        const meet =
          i === 0
            ? notes
                .flatMap((note) => [note, note + 12, note + 24])
                .reduce((best, note) => (Math.abs(note - raw) < Math.abs(best - raw) ? note : best))
            : raw;
        const long = (steps[i + 1] ?? 4) - when;
        play(
          voice,
          root + (root < 49 ? 12 : 0) + meet - (part === 1 && meet > 12 ? 12 : 0),
          start + when,
          long,
          i ? 0.24 : 0.3,
        );
      });
    if (part > 0 && voice === 'guitar-flute')
      for (const [i, when] of [0, 1, 1.5, 2.5, 3].entries()) play('nylon', root + notes[i % 3]!, start + when, 1, 0.13);

    if (tension > 0 && part) {
      drum(kick, start, 0.3 + tension * 0.07);
      drum(brush, start + 2, 0.09);
      if (tension > 1) for (const when of [1, 3]) drum(brush, start + when, 0.07);
      if (tension > 2) drum(kick, start + 2.5, 0.3);
    }
    if (tension > 3) {
      for (const when of [1, 3]) drum(snare, start + when, 0.34);
      for (let when = 0; when < 4; when += 0.5) drum(brush, start + when, 0.1);
      for (const when of [0, 0.75, 1.5, 2]) drum(kick, start + when, 0.44);
    }
  }
  return s.room(whole, tension ? 0.9 : 0.6, tension > 3 ? 0.25 : 0.5, true);
}

const place = (
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  voice: VoiceName,
  rhythm: readonly number[],
): Score => ({ bpm, root, chords, motif, voice, tension: 0, bars: 32, rhythm });
const ruin = (
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  tension: number,
): Score => ({ bpm, root, chords, motif, voice: 'ranat', tension, bars: 16 });
const west = (
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  voice: VoiceName,
  tension: number,
): Score => ({ bpm, root, chords, motif, voice, tension, bars: 16 });

/** Folder, then the id of the place. */
export const SCORES: Record<string, Record<string, Score>> = {
  'city-places-v1/music': {
    shelter: place(96, 50, [0, 5, 7, 0, 9, 5, 7, 0], [12, 16, 19, 16, 14, 12, 9, 12], 'guitar-flute', [0, 1.5, 3]),
    'inn-inside': place(88, 48, [0, 9, 5, 7, 0, 4, 5, 7], [16, 14, 12, 9, 7, 9, 12, 14], 'felt-keys', [0, 2.5]),
    'restaurant-inside': place(
      100,
      52,
      [0, 5, 0, 7, 9, 5, 7, 0],
      [12, 14, 16, 19, 16, 14, 12, 7],
      'nylon',
      [0, 0.75, 2.5],
    ),
    'shop-inside': place(98, 53, [0, 5, 9, 7, 0, 5, 7, 0], [19, 16, 12, 14, 16, 12, 9, 7], 'soft-keys', [0, 1.5, 2.5]),
    'pharmacy-inside': place(92, 51, [0, 4, 5, 0, 9, 4, 5, 7], [12, 11, 7, 9, 12, 16, 14, 11], 'breathy-flute', [0, 2]),
    'workshop-inside': place(
      102,
      45,
      [0, 7, 5, 0, 9, 7, 5, 7],
      [12, 7, 9, 12, 14, 12, 16, 14],
      'warm-pluck',
      [0, 1, 2.5],
    ),
    'headquarters-inside': place(
      94,
      46,
      [0, 5, 9, 5, 0, 4, 7, 7],
      [7, 9, 12, 14, 16, 14, 12, 9],
      'warm-strings',
      [0, 2],
    ),
    'garage-inside': place(100, 43, [0, 5, 0, 7, 5, 9, 7, 0], [12, 12, 16, 14, 12, 9, 7, 9], 'low-guitar', [0, 1.5, 3]),
    'petShop-inside': place(
      98,
      55,
      [0, 9, 5, 7, 0, 9, 5, 0],
      [12, 16, 14, 19, 16, 21, 19, 16],
      'round-wood',
      [0, 1, 2.75],
    ),
    'sakura-dojo': place(92, 50, [0, 9, 5, 9, 0, 7, 5, 0], [12, 14, 16, 19, 21, 19, 16, 14], 'soft-koto', [0, 1.75, 3]),
  },
  'somber-v1/music': {
    street: ruin(76, 45, [0, 8, 3, 7], [12, 10, 7, 3, 7, 10, 14, 12], 1),
    hospital: ruin(66, 47, [0, 3, 8, 5], [15, 14, 12, 7, 10, 7, 3, 2], 1),
    market: ruin(78, 48, [0, 5, 8, 7], [7, 10, 12, 15, 14, 10, 7, 5], 1),
    quarantine: ruin(72, 43, [0, 8, 5, 7], [12, 8, 7, 3, 2, 3, 7, 8], 2),
    suanluang: ruin(70, 50, [0, 3, 10, 7], [7, 10, 14, 15, 12, 10, 7, 3], 1),
    onnut: ruin(74, 46, [0, 10, 8, 7], [12, 15, 14, 10, 7, 8, 10, 7], 2),
    phrakhanong: ruin(72, 45, [0, 5, 3, 7], [15, 12, 10, 7, 12, 10, 8, 7], 2),
    khlongtoei: ruin(70, 41, [0, 8, 10, 7], [12, 7, 8, 10, 3, 7, 2, 0], 3),
    port: ruin(68, 40, [0, 3, 8, 7], [7, 10, 12, 7, 15, 14, 10, 7], 3),
  },
  'expansion-world-v1/music': {
    port: west(88, 43, [0, 3, 8, 7], [0, 7, 10, 12, 7, 3, 2, 0], 'muted', 2),
    latkrabang: west(92, 45, [0, 8, 3, 7], [12, 7, 10, 3, 14, 12, 7, 2], 'muted', 2),
    bangkhen: west(86, 50, [0, 5, 8, 7], [19, 15, 14, 12, 10, 7, 12, 14], 'bell', 1),
    donmueang: west(96, 46, [0, 3, 10, 7], [0, 7, 12, 14, 10, 7, 3, 2], 'flute', 2),
    rangsit: west(90, 48, [0, 10, 5, 7], [15, 12, 10, 7, 3, 7, 14, 10], 'plucked', 2),
    pathumthani: west(100, 43, [0, 1, 8, 7], [0, 3, 7, 8, 12, 7, 3, 1], 'muted', 3),
    nonthaburi: west(104, 45, [0, 8, 10, 7], [12, 10, 7, 3, 0, 7, 14, 10], 'bell', 3),
    bangkoknoi: west(94, 48, [0, 5, 8, 7], [19, 14, 12, 10, 7, 3, 10, 14], 'flute', 3),
    'bangphlat-B1-inside': west(84, 50, [0, 5, 3, 10], [12, 7, 14, 12, 10, 7, 5, 7], 'muted', 0),
    'bangphlat-G-inside': west(92, 53, [0, 5, 8, 10], [12, 14, 17, 19, 17, 14, 12, 7], 'plucked', 0),
    'bangphlat-2-inside': west(96, 55, [0, 10, 5, 3], [12, 19, 17, 14, 12, 7, 10, 14], 'plucked', 0),
    'bangphlat-3-inside': west(90, 50, [0, 3, 5, 10], [7, 12, 15, 14, 12, 10, 7, 5], 'bell', 0),
    'bangphlat-4-inside': west(80, 55, [0, 5, 3, 8], [19, 17, 14, 12, 10, 14, 12, 7], 'flute', 0),
    'bangphlat-roof-inside': west(86, 53, [0, 8, 5, 10], [12, 19, 17, 14, 10, 7, 12, 14], 'flute', 1),
  },
  'v2/music': {
    fallen: {
      bpm: 60,
      root: 45,
      chords: [0, 8, 5, 7],
      motif: [12, 10, 7, 3, 7, 5, 3, 0],
      voice: 'flute',
      tension: 0,
      bars: 16,
    },
  },
  'fight77-v1': {
    fight77Battle: {
      bpm: 144,
      root: 45,
      chords: [0, 0, 8, 7],
      motif: [12, 12, 15, 12, 19, 17, 15, 10],
      voice: 'ranat',
      tension: 5,
      bars: 16,
    },
  },
};
