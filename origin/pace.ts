/**
 * Calls `work` at a steady rate: after a slow call the next wait is shorter, but never so short that nobody else gets a
 * turn. After a long standstill the missed calls are not made up for. Returns a function that stops it.
 */
export function steadily(work: () => void, every: number, now: () => number = () => performance.now()): () => void {
  let next = now();
  let timer: NodeJS.Timeout;
  const beat = (): void => {
    const began = now();
    work();
    const ended = now();
    next = Math.max(next + every, ended + Math.min((ended - began) / 2, 2 * every));
    timer = setTimeout(beat, next - now());
  };
  beat();
  return () => clearTimeout(timer);
}
