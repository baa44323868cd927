import { COMMON_WEAPONS } from '../../../shared/items/held-things.ts';
import { COMMON_THINGS } from '../../../shared/items/worn-things.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';

/** The items with art for every frame, and the slot that it was drawn for. */
export const RELEASED_SLOTS: Readonly<Record<string, EquipmentKind>> = Object.freeze(
  Object.fromEntries([
    ...Object.entries(COMMON_THINGS).map(([id, { slot }]) => [id, slot]),
    ...Object.keys(COMMON_WEAPONS).map((id) => [id, 'weapon']),
  ]),
);

/** The trousers whose shape all others have. */
export const CARGO_PANTS = 'appearance-pants-cargo';
