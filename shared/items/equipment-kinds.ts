import type { EquipmentKind } from '../types/item.ts';

const KINDS: ReadonlySet<unknown> = new Set([
  'weapon',
  'armor',
  'pants',
  'head',
  'feet',
  'bag',
  'hands',
  'arms',
  'belt',
  'tool',
  'accessory',
  'charm',
  'book',
] satisfies EquipmentKind[]);

/** Whether units of this kind can be worn or held. */
export const isSlot = (kind: unknown): kind is EquipmentKind => KINDS.has(kind);

/** Whether units of this kind are worn and have their own rarity and enhancement. */
export const isGradedEquipment = (def?: { kind?: unknown } | null): boolean => isSlot(def?.kind);
