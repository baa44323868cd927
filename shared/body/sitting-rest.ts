export const SITTING_REST = Object.freeze({
  hpPerMinute: 30,
  fatiguePerMinute: 20,
  /** Duration of the four frames of sitting down. */
  transitionMs: 600,
  direction: 'south-east',
});
