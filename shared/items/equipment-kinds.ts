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
]);

/** Whether units of this kind are worn, and so carry a grade and an enhancement of their own. */
export const isGradedEquipment = (def?: { kind?: unknown } | null): boolean => KINDS.has(def?.kind);
