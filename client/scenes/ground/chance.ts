/** Pseudo-random numbers from 0 to 1 that depend only on the place. */
export function chanceAt(name: string, ...place: readonly number[]): () => number {
  let state = 2_166_136_261;
  const stir = (value: number): void => {
    state = Math.imul(state ^ value, 16_777_619);
  };
  for (let i = 0; i < name.length; i++) stir(name.charCodeAt(i));
  for (const value of place) stir(value + 1);
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    // The unsigned shift makes the mixed value non-negative before the division, so the result can
    // be 0 but never reaches 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}

/**
 * Takes one number from the sequence. As it is below 1, the index stays inside a list that isn't
 * empty.
 */
export const oneOf = <T>(all: readonly T[], next: () => number): T => all[Math.floor(next() * all.length)]!;
