/** Whether players are drawn by the rig. Off, everybody is drawn from the base sprites. */
export const RIG_REWORK_ENABLED: boolean = true;

/** Whether clothes are fitted to a separately drawn body. Otherwise body and clothes are cut out of one picture. */
export const GENERATED_BODY_ENABLED: boolean = true;

/** Review pages show the new body before it is released. */
export const generatedRigEnabled = (): boolean =>
  GENERATED_BODY_ENABLED ||
  (globalThis as { RIG_GENERATED_BODY_PREVIEW?: unknown }).RIG_GENERATED_BODY_PREVIEW === true;
