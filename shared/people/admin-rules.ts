/** Most units that an administrator can create at once, and how long zombies stay that they create. */
export const CONJURED = Object.freeze({ units: 100, zombieMs: 15 * 60_000 });
