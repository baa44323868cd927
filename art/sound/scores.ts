/*
 * Renders a score into one clip whose end leads back into its start. Bar by bar, a chord is built
 * from the scale, then bass, pad, motif and drums are added to one shared buffer, and the room's
 * echo comes last. Pitches count in semitones from a root and times in beats, four to a bar; they
 * become hertz and seconds only when a note is played. The voices make the clips for the motif.
 */
import type { Instrument, Score } from '../../client/audio/score.ts';
import type { Clip, Synth } from './synth.ts';

/**
 * Note 69 is 440 Hz and twelve steps double it, so 57 gives 220.
 */
const hertz = (note: number): number => 440 * 2 ** ((note - 69) / 12);

/**
 * The clip may be shorter or longer than `seconds`; each voice decides how long it rings.
 */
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
    // `share * long` is the elapsed time, so the vibrato keeps about five swings a second whatever
    // the length. It reaches full depth after a third of the note.
    const tone = s.mix(
      [s.tone('sine', (share) => hz * (1 + 0.006 * Math.sin(share * long * 33) * Math.min(1, share * 3)), long)],
      [s.tone('triangle', hz * 2, long), 0, 0.12],
      [s.filter(s.noise(long, 'breath'), 'band', hz * 2, 3), 0, air],
    );
    return s.fade(tone, 0.07, 0.16);
  };
/**
 * The order differs from `bell`, which takes the ratio before the depth.
 */
const keys =
  (depth: number, ratio: number): Voice =>
  (s, hz, seconds) =>
    s.fade(s.bell(hz, Math.max(1.1, seconds * 1.5), ratio, depth), 0.004, 0.1);
/**
 * The two saws lie 0.3% to either side of the pitch and beat against each other. The filter
 * follows the pitch, so high notes keep their overtones.
 */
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

const VOICES: Record<Instrument, Voice> = {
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
};

/** Number of bars in a file at most; longer pieces repeat it. */
const ROUND = 16;

/**
 * Semitones above the root. `triad` wraps at 7, so a scale needs exactly seven steps.
 */
const MAJOR = [0, 2, 4, 5, 7, 9, 11];
const MINOR = [0, 2, 3, 5, 7, 8, 10];

/** Root, third and fifth of a chord; a chord outside the scale has no third. */
function triad(scale: readonly number[], chord: number): number[] {
  // The double remainder brings negative chords into 0 to 11: −2 becomes 10.
  const degree = scale.indexOf(((chord % 12) + 12) % 12);
  if (degree < 0) return [chord, chord + 7, chord + 12];
  // Takes every other step of the scale. Chord 7 in major gives 7, 11 and 14; adding 12 keeps the
  // distance positive when the step wraps.
  const over = (steps: number): number => chord + ((scale[(degree + steps) % 7]! - scale[degree]! + 12) % 12);
  return [chord, over(2), over(4)];
}

/** Plays a score once, as a loop: the last notes ring on into the start. */
export function perform(s: Synth, { bpm, root, chords, motif, voice, tension = 0, rhythm, ...score }: Score): Clip {
  // Sixteen bars are four lines of four, enough to hear each variation of the motif once.
  const bars = Math.min(score.bars, ROUND);
  const beat = 60 / bpm;
  const whole = new Float32Array(Math.round(bars * 4 * beat * s.rate));
  // One chord outside major, or any tension, switches the whole piece to minor.
  const scale = chords.every((chord) => MAJOR.includes(chord)) && tension === 0 ? MAJOR : MINOR;
  const known = new Map<string, Clip>();
  const play = (kind: Instrument | 'bass' | 'pad', note: number, when: number, beats: number, gain: number): void => {
    // Start and gain are missing from the key because `lay` applies them; a cached clip must
    // therefore stay unchanged.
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
    // Fifths above 14 drop an octave to keep the bass low: 17 becomes 5.
    if (tension || part % 2)
      play('bass', root - 12 + (notes[2]! > 14 ? notes[2]! - 12 : notes[2]!), start + (tension > 3 ? 1 : 2), 1.5, 0.36);
    for (const note of notes) play('pad', root + (note > 11 ? note - 12 : note), start, 4, 0.075);

    /** The motif takes two bars. In three of four lines it varies: lower, with rests, or starting at another note. */
    const steps = rhythm ?? (tension > 3 ? [0, 0.5, 1, 1.5, 2, 2.5, 3, 3.5] : [0, 1, 2, 3]);
    if (part !== 2 || bar % 2)
      steps.forEach((when, i) => {
        // Odd bars continue where even ones stopped. With four steps and eight notes, bar 1 starts
        // at index 4, or at 6 in the last line.
        const raw = motif[((bar % 2) * steps.length + i + (part === 3 ? 2 : 0)) % motif.length]!;
        /** The first note of a bar moves to the nearest note of the chord. */
        const meet =
          i === 0
            ? notes
                .flatMap((note) => [note, note + 12, note + 24])
                .reduce((best, note) => (Math.abs(note - raw) < Math.abs(best - raw) ? note : best))
            : raw;
        // A note lasts until the next step, the last one until the end of the bar, so steps must
        // ascend and stay below 4.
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

    // These drums skip the first line of four bars; those for tension above 3 play in every bar,
    // on top of these.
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
