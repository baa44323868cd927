/** How long one sits over a dish at the table. */
export const MEAL_MS = 10_000;
