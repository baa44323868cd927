import { expect, test } from 'vitest';
import { cityClock } from './clock.ts';

const SECOND = 1000;
const HOUR = 3600 * SECOND;
const YEAR = 8766 * HOUR;

function machine() {
  let [shown, even] = [1_800_000_000_000, 0];
  const clock = cityClock(
    () => shown,
    () => even,
  );
  return {
    clock,
    set: (by: number) => (shown += by),
    /** Lets time pass, looking at the clock ten times a second; returns by how much the city's time has jumped. */
    pass(ms: number, step = 100) {
      let jumped = 0;
      for (let left = ms; left > 0; left -= step) {
        shown += step;
        even += step;
        jumped += clock.correct();
      }
      return jumped;
    },
    off: () => clock.now() - shown,
  };
}

test.each([
  ['two hours', 2 * HOUR],
  ['seven years', 7 * YEAR],
])(
  'a clock that is set by %s is followed within seconds, both ways, and one that errs for three moves nothing',
  (_, by) => {
    for (const way of [by, -by]) {
      const { clock, set, pass, off } = machine();
      set(way);
      const before = clock.now();
      expect(pass(3 * SECOND)).toBe(0);
      expect(clock.now() - before).toBe(3 * SECOND);
      set(-way);
      expect([pass(10 * SECOND), off()]).toEqual([0, 0]);
      set(way);
      expect([pass(6 * SECOND), off()]).toEqual([way, 0]);
    }
  },
);

test('half a minute is made up for without a jump, and the city’s time never goes back', () => {
  const { clock, set, pass, off } = machine();
  for (const by of [30 * SECOND, -30 * SECOND]) {
    set(by);
    for (let last = clock.now(), i = 0; i < 600; i += 1) {
      expect(pass(100)).toBe(0);
      expect(clock.now()).toBeGreaterThan(last);
      last = clock.now();
    }
    pass(HOUR);
    expect(off()).toBe(0);
  }
});

test('what its machine slept through the city jumps over, also where the even clock went on', () => {
  const { pass, off } = machine();
  pass(8 * HOUR, 8 * HOUR);
  expect(pass(6 * SECOND)).toBe(8 * HOUR - SECOND);
  expect(off()).toBe(0);
});
