/**
 * Calls `work` at a steady rate: after a slow call the next wait is shorter. After a long standstill the missed calls
 * are not made up for. Returns a function that stops it.
 */
export function steadily(work: () => void, every: number, now: () => number = () => performance.now()): () => void {
  let next = now();
  let timer: NodeJS.Timeout;
  const beat = (): void => {
    work();
    next = Math.max(next + every, now());
    timer = setTimeout(beat, next - now());
  };
  beat();
  return () => clearTimeout(timer);
}
