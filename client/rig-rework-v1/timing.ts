/** Two steps of the legs. */
export const CYCLE_MS = 800;

/** A whole blow, from the guard and back to it. */
export const ATTACK_MS = 640;
export const KATANA_ATTACK_MS = 620;
