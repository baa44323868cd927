/** Two steps of the legs. */
export const CYCLE_MS = 800;

/** A whole blow, from the guard and back to it. */
export const ATTACK_MS = 640;
export const KATANA_ATTACK_MS = 620;

/** Busy hands come round in this time: with a spoon, a bandage, or a rod in the wind. Legs take whole steps in it. */
export const ROUND_MS = 2 * CYCLE_MS;
