/*
 * Pins down the XP, counters and guide rows that survivor-practice.ts derives from its tables. The
 * first test runs single receipts through practiceAward, the second compares the guides of the
 * roles, and the third reads counters back. The expected values repeat the weights by hand, so a
 * change to a table has to be made here too.
 */
import { expect, test } from 'vitest';
import { practiceAward, practiceMetricValue, rolePracticeGuide, type PracticeReceipt } from './survivor-practice.ts';

test('an outcome teaches what it is worth, and a malformed one nothing', () => {
  // 50 damage is half of a 100-damage unit, so a hunter gets 0.5 × 1.2 = 0.6 XP; 5000 damage pays
  // one unit but counts 1000. Names such as `toString` and `constructor` are tried because a plain
  // property lookup would find them on ordinary objects.
  const cases: [receipt: unknown, role: string, award: [xp: number, amount: number, source: string] | undefined][] = [
    [{ kind: 'attack', amount: 50 }, 'hunter', [0.6, 50, 'attack']],
    [{ kind: 'attack', amount: 5000 }, 'hunter', [1.2, 1000, 'attack']],
    [{ kind: 'attack', amount: 0 }, 'hunter', undefined],
    [{ kind: 'attack', amount: '100' }, 'hunter', undefined],
    [{ kind: 'heal', amount: 30 }, 'runner', [0.6, 30, 'heal']],
    [{ kind: 'heal', amount: 60 }, 'medic', [9.6, 60, 'heal']],
    [{ kind: 'salvage', amount: 3 }, 'engineer', [36, 3, 'salvage']],
    [{ kind: 'salvage', amount: 4 }, 'engineer', undefined],
    [{ kind: 'salvage', amount: 2.5 }, 'engineer', undefined],
    [{ kind: 'kill' }, 'hunter', [3, 1, 'kill']],
    [{ kind: 'work' }, 'engineer', [4, 1, 'work']],
    [{ kind: 'work', pattern: 'repair' }, 'engineer', [20, 1, 'work:repair']],
    [{ kind: 'work', pattern: 'repairs' }, 'engineer', undefined],
    [{ kind: 'work', pattern: undefined }, 'engineer', undefined],
    [{ kind: 'radio' }, 'medic', [90, 1, 'radio:scout']],
    [{ kind: 'radio', tier: 'veteran' }, 'medic', [240, 1, 'radio:veteran']],
    [{ kind: 'radio', tier: 'toString' }, 'medic', undefined],
    [{ kind: 'device', effect: 'slow' }, 'engineer', [10, 1, 'device:slow']],
    [{ kind: 'device', effect: 'slow' }, 'medic', [2, 1, 'device:slow']],
    [{ kind: 'device', effect: 'push' }, 'engineer', undefined],
    [{ kind: 'constructor' }, 'hunter', undefined],
    [{ kind: 'kill' }, 'dancer', undefined],
    [undefined, 'hunter', undefined],
  ];
  for (const [receipt, role, expected] of cases) {
    const award = practiceAward(receipt as PracticeReceipt, role);
    // `award &&` lets undefined through, so a refused receipt is compared as undefined and not as
    // an array.
    expect(award && [award.xp, award.amount, award.source], `${role} ${JSON.stringify(receipt)}`).toEqual(expected);
  }
  expect(practiceAward({ kind: 'work', pattern: 'repair' }, 'engineer')).toMatchObject({
    metric: 'work',
    extraMetric: 'fieldRepair',
    label: 'วิทยุ · ซ่อมหรือปรับระบบ',
  });
});

test('each role reads of the sources that are its own', () => {
  const roles = ['hunter', 'medic', 'engineer', 'runner', 'scavenger', 'dancer'];
  // Ten rows are radio tasks; a hunter adds 8 of the 12 events, an engineer the same 8 and the
  // device row.
  expect(roles.map((role) => rolePracticeGuide(role).length)).toEqual([18, 20, 19, 18, 20, 0]);
  const hunter = rolePracticeGuide('hunter').map(({ metric }) => metric);
  expect(hunter.filter((metric) => /^(heal|cleanse|salvage|work|device)$/.test(metric))).toEqual([]);
});

test('devices are the sum of their kinds, within the bounds of a counter', () => {
  expect(practiceMetricValue({ deviceLured: 6e8, deviceAbsorbed: 6e8 }, 'devices')).toBe(1e9);
  expect(practiceMetricValue({ kills: -3 }, 'kills')).toBe(0);
  expect(practiceMetricValue(undefined, 'constructor')).toBe(0);
});
