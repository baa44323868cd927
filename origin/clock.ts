/** Up to this difference the city's clock isn't set but runs 1% faster or slower until it is right. */
const NEAR_MS = 60_000;
const PACE = 0.01;
/** A larger difference must last this long before the city's time jumps: the clock may be wrong for a moment. */
const DOUBT_MS = 4000;
/** Differences closer together than this count as the same one. */
const STEADY_MS = 1000;
/** If more time passes between two looks, the machine slept or the process was stopped: the rest doesn't count. */
const LONGEST_MS = 1000;

export interface CityClock {
  now(): number;
  /** Sets the city's time to the machine's if they differ by much; returns by how much it jumped, nearly always 0. */
  correct(): number;
}

/** A clock that runs evenly even when the machine's clock is set, and still follows it. */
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
