/** What an administrator may conjure up at once, and how long zombies made that way stay. */
export const CONJURED = Object.freeze({ units: 100, zombieMs: 15 * 60_000 });
