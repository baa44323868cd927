/** How long eating a dish at the restaurant takes. */
export const MEAL_MS = 10_000;
