/**
 * Does its work so many times a second on the whole: what one time takes longer, the next one waits less. What a
 * long standstill has cost is not made up for in a rush. Answers how to stop it.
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
