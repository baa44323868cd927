/** Milliseconds that one call takes: the median of many calls after a warm-up. */
export function timeOf(work: () => unknown, rounds = 200): number {
  for (let i = 0; i < rounds / 4; i += 1) work();
  const times = Array.from({ length: rounds }, () => {
    const began = performance.now();
    work();
    return performance.now() - began;
  });
  return times.sort((a, b) => a - b)[rounds >> 1]!;
}
