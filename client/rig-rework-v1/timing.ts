/** Duration of two steps. */
export const CYCLE_MS = 800;

/** Duration of an attack, from the guard position and back to it. */
export const ATTACK_MS = 640;
export const KATANA_ATTACK_MS = 620;

/** One round of busy hands, with spoon, bandage or fishing rod. A multiple of `CYCLE_MS`, so that walking fits in. */
export const ROUND_MS = 2 * CYCLE_MS;
