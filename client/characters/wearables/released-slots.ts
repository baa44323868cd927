import { COMMON_WEAPONS } from '../../../shared/items/held-things.ts';
import { COMMON_THINGS } from '../../../shared/items/worn-things.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';

/** The items that are drawn on every frame, each in the one slot it was drawn for. */
export const RELEASED_SLOTS: Readonly<Record<string, EquipmentKind>> = Object.freeze(
  Object.fromEntries([
    ...Object.entries(COMMON_THINGS).map(([id, { slot }]) => [id, slot]),
    ...Object.keys(COMMON_WEAPONS).map((id) => [id, 'weapon']),
  ]),
);

/** All trousers are drawn on these. */
export const CARGO_PANTS = 'appearance-pants-cargo';
