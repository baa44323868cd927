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

/** Whether units of this kind are worn and have their own rarity and enhancement. */
export const isGradedEquipment = (def?: { kind?: unknown } | null): boolean => KINDS.has(def?.kind);
