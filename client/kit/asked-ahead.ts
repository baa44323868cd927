/** An answer that lay unread for longer may no longer be true. */
const FRESH_MS = 10_000;

export interface AskedAhead<T> {
  (): Promise<T>;
  /** Asks now what somebody will want to know soon; nothing when that fails. */
  ahead(): Promise<T | undefined>;
}

/** A question whose answer can be on its way before it is needed. It serves once, and a failure is asked anew. */
export function askedAhead<T>(ask: () => Promise<T>, now = () => performance.now()): AskedAhead<T> {
  let early: { answer: Promise<T | undefined>; at: number } | undefined;

  async function read(): Promise<T> {
    const taken = early;
    early = undefined;
    const known = taken && now() - taken.at < FRESH_MS ? await taken.answer : undefined;
    return known ?? ask();
  }

  function ahead(): Promise<T | undefined> {
    early = { answer: ask().catch(() => undefined), at: now() };
    return early.answer;
  }

  return Object.assign(read, { ahead });
}
