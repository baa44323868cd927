/** Whether this is a valid amount: a whole number from 0 up to the largest exact one. */
export const isAmount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

/** Most units of one kind in a single purchase. */
export const MOST_AT_ONCE = 99;
