import { graphemes } from '../../../renderer/overlays/graphemes.ts';

/** Types text letter by letter, with pauses at punctuation. */

/** Milliseconds before the first letter, and after each letter depending on its kind. */
export interface Pace {
  first: number;
  stop: number;
  space: number;
  letter: number;
}

export interface Speech {
  words: string;
  pace: Pace;
  /** Checked before each letter; false stops the speech, for instance when the page is hidden. */
  heard(): boolean;
  show(words: string): void;
  /** Called for every third letter, except spaces and punctuation. `index` counts from 0. */
  sound(index: number): void;
  /** Called at the end; `whole` is false if the speech was stopped. */
  end(whole: boolean): void;
}

const isSpoken = (letter: string): boolean => /[\p{L}\p{N}]/u.test(letter);

const pauseAfter = (letter: string, { stop, space, letter: usual }: Pace): number => {
  if (/[.…!?]/.test(letter)) return stop;
  return /\s/.test(letter) ? space : usual;
};

/** Types a line. The returned function stops it. */
export function speak({ words, pace, heard, show, sound, end }: Speech): () => void {
  const letters = graphemes(words);
  let count = 0;
  let timer = setTimeout(next, pace.first);

  function next(): void {
    if (!heard()) return end(false);
    const letter = letters[count] ?? '';
    count += 1;
    show(letters.slice(0, count).join(''));
    if (count % 3 === 1 && isSpoken(letter)) sound(count - 1);
    if (count >= letters.length) end(true);
    else timer = setTimeout(next, pauseAfter(letter, pace));
  }

  return () => clearTimeout(timer);
}

/** Players who prefer reduced motion get whole lines at once. */
export const prefersStillness = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;
