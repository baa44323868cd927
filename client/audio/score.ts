/** A piece of music as it is written. Notes are half tones above the root. */
export interface Score {
  title: string;
  bpm: number;
  root: number;
  /** The chord roots, a bar each. */
  chords: readonly number[];
  motif: readonly number[];
  voice: Instrument;
  /** 0 is calm, 5 is a fight. */
  tension?: number;
  bars: number;
  /** When the motif's notes fall within a bar, in beats. */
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
