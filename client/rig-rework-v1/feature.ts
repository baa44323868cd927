/** Whether players are drawn by the rig. Off, everybody is drawn from the base sprites. */
export const RIG_REWORK_ENABLED: boolean = true;
