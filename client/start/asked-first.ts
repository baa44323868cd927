/**
 * Answers of the server that the page's head has asked for, while the game is still being checked and loaded. They are
 * stored on the page, since its head and the game are bundled separately.
 */
const page = globalThis as { askedFirst?: Map<string, { answer: Promise<unknown>; at: number }> };

/** Older answers aren't used any more: a page can wait at the gate for long. */
const FRESH_MS = 30_000;

export function askFirst<T>(what: string, answer: Promise<T>): Promise<T | undefined> {
  const sure = answer.catch(() => undefined);
  page.askedFirst ??= new Map();
  page.askedFirst.set(what, { answer: sure, at: performance.now() });
  return sure;
}

/** Returns an answer to its first caller only; nothing if there is none, and the caller has to ask. */
export async function takeFirst<T>(what: string): Promise<T | undefined> {
  const asked = page.askedFirst?.get(what);
  page.askedFirst?.delete(what);
  return asked && performance.now() - asked.at < FRESH_MS ? ((await asked.answer) as T | undefined) : undefined;
}

/** What stands for the order to enter the city, beside the addresses of questions. */
export const entryOrder = (playerId: string | undefined, channel: number): string => `enter ${playerId} ${channel}`;
