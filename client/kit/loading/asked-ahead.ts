/** Older answers aren't used any more. */
const FRESH_MS = 10_000;

export interface AskedAhead<T> {
  (): Promise<T>;
  /** Sends the request now, since it will soon be needed. Resolves to nothing on failure. */
  ahead(): Promise<T | undefined>;
}

/** A request that can be sent before its answer is needed. An answer is used once, and a failed request is repeated. */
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
