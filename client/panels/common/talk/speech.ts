import { graphemes } from '../../../renderer/overlays/graphemes.ts';

/** Words that appear letter by letter, with a breath at each stop. */

/** Milliseconds before the first letter, and after a letter by what it was. */
export interface Pace {
  first: number;
  stop: number;
  space: number;
  letter: number;
}

export interface Speech {
  words: string;
  pace: Pace;
  /** Asked before each letter: nobody speaks to a page that is hidden or gone. */
  heard(): boolean;
  show(words: string): void;
  /** Every third letter sounds, if it is one that is spoken. `index` counts from 0. */
  sound(index: number): void;
  /** The last letter was shown, or nobody listens any more. */
  end(whole: boolean): void;
}

const isSpoken = (letter: string): boolean => /[\p{L}\p{N}]/u.test(letter);

const pauseAfter = (letter: string, { stop, space, letter: usual }: Pace): number => {
  if (/[.…!?]/.test(letter)) return stop;
  return /\s/.test(letter) ? space : usual;
};

/** Speaks a line; the answer stops it in the middle of a word. */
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

/** Whoever prefers stillness reads whole lines at once. */
export const prefersStillness = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;
