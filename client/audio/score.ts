/** The notation of a piece of music. Notes are semitones above the root. */
export interface Score {
  title: string;
  bpm: number;
  root: number;
  /** Roots of the chords, one per bar. */
  chords: readonly number[];
  motif: readonly number[];
  voice: Instrument;
  /** From 0 (calm) to 5 (fight). */
  tension?: number;
  bars: number;
  /** Positions of the motif's notes within a bar, in beats. */
  rhythm?: readonly number[];
}

export type Instrument =
  | 'ranat'
  | 'round-wood'
  | 'flute'
  | 'guitar-flute'
  | 'breathy-flute'
  | 'nylon'
  | 'warm-pluck'
  | 'low-guitar'
  | 'soft-koto'
  | 'plucked'
  | 'muted'
  | 'felt-keys'
  | 'soft-keys'
  | 'bell'
  | 'warm-strings';
