import { expect, test } from 'vitest';
import type { SelfState } from '../../../shared/types/self.ts';
import { equipmentPreviewEntity } from './equipment-preview.ts';

test('one’s own record becomes a still figure in gear and fashion, others stay as they came', () => {
  const own = {
    id: 'me',
    walking: true,
    action: { type: 'attack', at: 0 },
    resting: { phase: 'sitting', startedAt: 0 },
    inventory: [{ id: 'a', type: 'crowbar' }],
    equipment: { weapon: 'a', head: 'gone', feet: 'gone' },
    wardrobe: ['fieldCap'],
    avatar: { head: { type: 'fieldCap' } },
  } as unknown as SelfState;
  const still = equipmentPreviewEntity(own);
  expect(Object.keys(still.equipmentVisuals!).sort()).toEqual(['head', 'weapon']);
  expect([still.walking, still.action, still.resting, own.walking]).toEqual([false, undefined, undefined, true]);

  const { inventory: _, ...other } = own;
  expect(equipmentPreviewEntity(other as SelfState)).toBe(other);
});
