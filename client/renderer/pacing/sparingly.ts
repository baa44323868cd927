/** Limits messages to one in that time, as errors can repeat in every frame. */
export function sparingly(ms: number, now: () => number = () => performance.now()): (say: () => void) => void {
  let saidAt = -Infinity;
  return (say) => {
    if (now() - saidAt < ms) return;
    saidAt = now();
    say();
  };
}
