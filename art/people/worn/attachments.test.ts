/*
 * Tries each hanging item from each direction and gathers the failing pairs, so that one run names
 * them all.
 */
import { expect, test } from 'vitest';
import { RELEASED_SLOTS } from '../../../client/characters/wearables/released-slots.ts';
import { WORN_DIRECTIONS } from '../../../client/characters/worn-cells.ts';
import { attachment } from './attachments.ts';

/** Items that hang on people, without the cord, which is tied around a wrist. */
const HANGING = Object.keys(RELEASED_SLOTS).filter(
  (id) => id !== 'sacredCord' && ['bag', 'belt', 'tool', 'book', 'charm', 'accessory'].includes(RELEASED_SLOTS[id]!),
);

test('whatever hangs on people is drawn from every side, and no larger than its place on a body', () => {
  const drawn = HANGING.flatMap((id) =>
    WORN_DIRECTIONS.map((direction) => {
      // An item may have just one of its two parts, or be undefined. The length is tested below
      // because `every` would accept an empty list.
      const pictures = Object.values(attachment(id, direction) ?? {}).filter(Boolean);
      const fits = pictures.every(({ width, height }) => width <= 19 && height <= 23);
      return pictures.length && fits ? '' : `${id} ${direction}`;
    }),
  );
  expect(drawn.filter(Boolean)).toEqual([]);
});
