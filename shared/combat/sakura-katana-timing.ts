/** The katana's swing: its blow lands on the fourth frame, and its hit is heard then. */
export const SAKURA_KATANA_TIMING = Object.freeze({
  duration: 450,
  minDuration: 300,
  strikeFraction: 0.41,
  contactFrame: 3,
});
