/** One attempt at a request, with the id by which the server knows it. */
export interface Attempt {
  id: string;
  /** The request was made before, and got no answer. */
  again: boolean;
  /** To be called when there was no answer. */
  lost(): void;
}

/** How long a repeated request counts as the same one, from the first attempt on. */
const SOON = 60_000;

/**
 * Remembers the last request that got no answer. The server may have acted on it, so the same request soon afterwards
 * has the same id and happens only once. Any other request ends the memory, and so does an answer.
 */
export function rememberUnanswered(clock: () => number = () => performance.now()): (request: string) => Attempt {
  let last: { id: string; request: string; at: number } | undefined;
  return (request) => {
    const first = last?.request === request && clock() - last.at < SOON ? last : undefined;
    const attempt = first ?? { id: crypto.randomUUID(), request, at: clock() };
    last = undefined;
    return { id: attempt.id, again: !!first, lost: () => void (last = attempt) };
  };
}
