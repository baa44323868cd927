import { ENERGY_DRINKS } from './energy-drinks.ts';

export type QuickSlot = 'energy' | 'serum' | 'medicine';

/** The quick-use button that a consumable belongs to. */
export function quickConsumableSlot(type: string): QuickSlot | undefined {
  if (Object.hasOwn(ENERGY_DRINKS, type)) return 'energy';
  if (type === 'serum1' || type === 'serum2') return 'serum';
  return type === 'bandage' || type === 'medkit' ? 'medicine' : undefined;
}
