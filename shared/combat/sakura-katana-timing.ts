/** Timing of the katana: the blow lands, and is heard, on the fourth frame. */
export const SAKURA_KATANA_TIMING = Object.freeze({
  duration: 450,
  minDuration: 300,
  strikeFraction: 0.41,
  contactFrame: 3,
});
