/** What the city is off by so little it makes up for slowly, by a hundredth. */
const NEAR_MS = 60_000;
const PACE = 0.01;
/** A larger difference has to last for so long: a clock that is wrong for a moment moves nothing. */
const DOUBT_MS = 4000;
/** Still the same difference. */
const STEADY_MS = 1000;
/** Between two looks the city lives through so much at most: meanwhile its machine slept, or the process stood still. */
const LONGEST_MS = 1000;

export interface CityClock {
  now(): number;
  /** How far the city has to jump to be on its machine's time; 0 nearly always. From then on it is there. */
  correct(): number;
}

/** The city's time goes evenly, whatever is done to the clock of its machine, and follows that clock all the same. */
export function cityClock(machine: () => number = Date.now, even: () => number = () => performance.now()): CityClock {
  let time = machine();
  let looked = even();
  let doubt: { by: number; since: number } | undefined;

  function goOn(): number {
    const passed = Math.min(LONGEST_MS, even() - looked);
    looked = even();
    time += passed;
    const off = machine() - time;
    if (Math.abs(off) <= NEAR_MS) time += Math.sign(off) * Math.min(Math.abs(off), passed * PACE);
    return off;
  }

  return {
    now() {
      goOn();
      return Math.floor(time);
    },
    correct() {
      const by = goOn();
      if (Math.abs(by) <= NEAR_MS) doubt = undefined;
      else if (!doubt || Math.abs(by - doubt.by) > STEADY_MS) doubt = { by, since: looked };
      else if (looked - doubt.since >= DOUBT_MS) {
        doubt = undefined;
        const before = Math.floor(time);
        time = machine();
        return Math.floor(time) - before;
      }
      return 0;
    },
  };
}
