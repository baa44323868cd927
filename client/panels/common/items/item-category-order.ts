import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';

/** The order of all item lists: by category, then as in the catalogue. */

/** An item, a stack, or a row that stands for several items. */
export type Listed = { type: string } | { item: { type: string } };

export const typeOf = (listed: Listed): string => ('item' in listed ? listed.item.type : listed.type);

const KINDS =
  'weapon head face armor hands arms pants feet belt bag tool book charm accessory consume ammo material quest currency'.split(
    ' ',
  );
const LAST = KINDS.length;

const AMMUNITION = new Set(Object.values(ITEMS).map(({ ammoType }) => ammoType));
const POSITIONS = new Map(Object.keys(ITEMS).map((type, position) => [type, position]));

function kindPosition(type: string): number {
  const definition = own(ITEMS, type);
  const kind = AMMUNITION.has(type) ? 'ammo' : (definition?.slot ?? definition?.kind);
  const position = KINDS.indexOf(kind ?? '');
  return position < 0 ? LAST : position;
}

const position = (type: string): number => POSITIONS.get(type) ?? Number.MAX_SAFE_INTEGER;

export function compareItemCategories(a: Listed, b: Listed): number {
  const [one, other] = [typeOf(a), typeOf(b)];
  return kindPosition(one) - kindPosition(other) || position(one) - position(other);
}
