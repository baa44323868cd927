/*
 * Builds small scenes of named records and checks the order they would be painted in. Names are
 * joined with spaces, so one string holds a whole order and no name may contain a space. Random
 * crowds are compared with `plainly`, a slow second telling of the rules that shares no code with
 * the sorter. The last test passes its own owner, which links several calls to one remembered
 * order.
 */
import { expect, test } from 'vitest';
import type { DrawRecord } from '../surface.ts';
import { orderSceneDraws } from './draw-order.ts';

type Thing = DrawRecord & { name: string };

const thing = (name: string, depth: number, rest: Partial<DrawRecord> = {}): Thing => ({
  name,
  depth,
  draw() {},
  ...rest,
});
const person = (name: string, x: number, y: number, walking = false): Thing =>
  thing(name, x + y, { position: { x, y, walking } });
/** A house whose depth is that of its front corner, as most have it. */
const house = (name: string, left: number, top: number, w: number, h: number): Thing =>
  thing(name, left + top + w + h - 0.5, { occluder: { left, top, right: left + w, bottom: top + h } });

const painted = (...things: Thing[]): string =>
  orderSceneDraws(things)
    .map((record) => (record as Thing).name)
    .join(' ');

test.each([
  ['equals stay as listed', [thing('wall', 4), thing('crate', 4), thing('stone', 3)], 'stone wall crate'],
  ['beside the door', [house('house', 4, 4, 4, 4), person('guest', 8.2, 5)], 'house guest'],
  ['behind the house', [house('house', 4, 4, 1, 1), person('thief', 3.9, 4.8)], 'thief house'],
  [
    'a pole before the wall',
    [house('house', 4, 4, 4, 4), thing('pole', 12.6, { stands: { x: 8.3, y: 4.3 } })],
    'house pole',
  ],
  ['off its strip of the screen', [house('house', 4, 4, 2, 2), person('far', 9.7, 1)], 'far house'],
  ['along a fence', [house('fence', 2, 6, 8, 0), person('a', 3, 6.4), person('b', 9, 5.6)], 'b fence a'],
  ['round the corner', [house('house', 2, 2, 6, 2), person('a', 3, 4.1), person('b', 7, 1.5)], 'b house a'],
])('%s', (_name, things, order) => {
  expect(painted(...things)).toBe(order);
});

test('rules that contradict each other still paint everything once', () => {
  // The position of `q` lies behind the bounds of `r` and that of `r` behind the bounds of `q`, so
  // each would have to precede the other.
  const things = [
    house('a', 0, 0, 10, 1),
    house('b', 0, 0, 1, 10),
    person('p', 5, 5),
    thing('q', 3, { position: { x: 0.5, y: 0.5 }, occluder: { left: 4, right: 6, top: 4, bottom: 6 } }),
    thing('r', 2, { position: { x: 5, y: 5 }, occluder: { left: 0, right: 1, top: 0, bottom: 1 } }),
  ];
  expect(
    painted(...things)
      .split(' ')
      .sort(),
  ).toEqual(['a', 'b', 'p', 'q', 'r']);
  // A record listed twice is painted twice, since sorting works on indices, not on the records
  // themselves.
  expect(painted(things[0]!, things[2]!, things[0]!).split(' ')).toHaveLength(3);
});

/** The rules told plainly: always the first in depth whose forerunners are all painted. */
function plainly(things: Thing[]): string {
  const ranked = things
    .map((record, i) => ({ record, i }))
    .sort((a, b) => a.record.depth - b.record.depth || a.i - b.i);
  const before = new Map(ranked.map(({ record }) => [record, new Set<Thing>()]));
  for (const b of things)
    for (const p of things) {
      const [bounds, at] = [b.occluder, p.position];
      if (!bounds || !at || b === p) continue;
      const across = at.x - at.y;
      if (across < bounds.left - bounds.bottom - 0.6 || across > bounds.right - bounds.top + 0.6) continue;
      if (at.x >= bounds.right || at.y >= bounds.bottom) before.get(p)!.add(b);
      else before.get(b)!.add(p);
    }
  const names: string[] = [];
  const left = ranked.map(({ record }) => record);
  while (left.length) {
    // In a cycle nothing is free and `findIndex` gives -1; the lowest depth left is then taken, as
    // `untangle` does.
    const free = left.findIndex((record) => !left.some((other) => before.get(record)!.has(other)));
    names.push(left.splice(Math.max(0, free), 1)[0]!.name);
  }
  return names.join(' ');
}

test('any crowd among any houses is painted by the rules, while some walk and while all stand', () => {
  let seed = 7;
  // A fixed seed repeats the same crowds in each run. Results go in steps of a thousandth from 0
  // to just below `most`.
  const random = (most: number): number => ((seed = (seed * 48271) % 2147483647) % 1000) * (most / 1000);
  for (let round = 0; round < 300; round++) {
    const walking = round % 2 === 0;
    const things = [
      ...Array.from({ length: 6 }, (_, i) => house(`h${i}`, random(16), random(16), 1 + random(4), 1 + random(4))),
      ...Array.from({ length: 20 }, (_, i) => person(`p${i}`, random(20), random(20), walking)),
    ];
    // Each call passes a new array, which is also the owner, so the second one sorts afresh on
    // buffers the first has used.
    expect(painted(...things)).toBe(plainly(things));
    expect(painted(...things)).toBe(plainly(things));
  }
});

test('the remembered order follows what moved', () => {
  const owner = {};
  const [a, b] = [person('a', 1, 1), person('b', 2, 2)];
  const first = () => (orderSceneDraws([a, b], owner)[0] as Thing).name;
  expect([first(), first()]).toEqual(['a', 'a']);
  // Forty changes reach each state of the memory: the first is stored, the second starts the
  // pause, thirty are sorted without comparing, and the next is stored again.
  for (let i = 0; i < 40; i++) {
    a.depth = i % 2 ? 1 : 9;
    expect(first()).toBe(i % 2 ? 'a' : 'b');
  }
  expect([first(), first(), first()]).toEqual(['a', 'a', 'a']);
});
