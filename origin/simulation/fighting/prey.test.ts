/*
 * Checks whom `choosePrey` picks, one case per row. The enemy stands at the origin, sees 10 tiles
 * far and through everything unless a row overrides it, so each x is a distance.
 */
import { expect, test } from 'vitest';
import { choosePrey, type Prey, type Senses } from './prey.ts';

const near = { id: 'near', x: 2, y: 0 };
const far = { id: 'far', x: 7, y: 0 };
/**
 * Noticed up to 10 × 1.2 = 12 tiles, so 11 is near enough; with a factor of 1 it isn't.
 */
const loud = { id: 'loud', x: 11, y: 0, aggroMultiplier: 1.2 };
const decoy = { id: 'decoy', x: 9, y: 0 };

const choices: [string, string | undefined, Prey[], Partial<Senses>?][] = [
  ['the nearest', 'near', [far, near]],
  ['whoever stands in the open', 'far', [near, far], { sees: ({ x }) => x > 5 }],
  ['nobody out of its sight', undefined, [{ ...loud, aggroMultiplier: 1 }]],
  ['somebody who is noticed from afar', 'loud', [loud]],
  ['a decoy before anybody', 'decoy', [near, far], { distraction: { lure: decoy, until: 1 } }],
  ['nobody while it gropes about', undefined, [near, far], { distraction: { until: 1 } }],
];

test.each(choices)('an enemy goes for %s', (_, chosen, people, more) => {
  expect(choosePrey({ x: 0, y: 0, range: 10, sees: () => true, ...more }, people)?.id).toBe(chosen);
});
