/** Whether players are drawn by the rig. Off, everybody is drawn from the base sprites. */
export const RIG_REWORK_ENABLED: boolean = true;

/** Whether worn gear is fitted to a body of its own, or cut together with the body from one picture. */
export const GENERATED_BODY_ENABLED: boolean = true;

/** Review pages show the new body before it is released. */
export const generatedRigEnabled = (): boolean =>
  GENERATED_BODY_ENABLED ||
  (globalThis as { RIG_GENERATED_BODY_PREVIEW?: unknown }).RIG_GENERATED_BODY_PREVIEW === true;
