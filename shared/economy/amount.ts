/** Money, units and counters: whole, at least 0, and small enough that every whole number below is exact. */
export const isAmount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

/** Units of one kind that go over a counter at once. */
export const MOST_AT_ONCE = 99;
