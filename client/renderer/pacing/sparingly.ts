/** Lets something be said at most once in that time: what fails in every frame would fill the console. */
export function sparingly(ms: number, now: () => number = () => performance.now()): (say: () => void) => void {
  let saidAt = -Infinity;
  return (say) => {
    if (now() - saidAt < ms) return;
    saidAt = now();
    say();
  };
}
