import { expect, test } from 'vitest';
import { FASHIONS } from '../../../shared/items/customization.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { newBrowsing, shelfOf, triedOn } from './avatar-studio.ts';
import { appearanceSaveState, colourName } from './character-studio.ts';

test('a look is kept for a credit, in a safe place, by an account in good order', () => {
  const cases = [
    [{ appearanceCredits: 2, mapId: 'shelter' }, 2, true, 'การบันทึกครั้งนี้ใช้สิทธิ์ 1 ครั้ง'],
    [{ appearanceCredits: 2, mapId: 'street' }, 2, false, 'กลับเขตปลอดภัยเพื่อบันทึกรูปลักษณ์'],
    [{ appearanceCredits: 1.5, mapId: 'shelter' }, 0, false, 'ยังไม่มีสิทธิ์ · ทดลองรูปลักษณ์ได้ก่อนซื้อ'],
    [{ appearanceCredits: -3, mapId: 'shelter' }, 0, false, 'ยังไม่มีสิทธิ์ · ทดลองรูปลักษณ์ได้ก่อนซื้อ'],
    [{ paymentHold: true, mapId: 'street' }, 0, false, 'บัญชีอยู่ระหว่างตรวจสอบการชำระ'],
  ] as const;
  for (const [player, credits, canSave, reason] of cases)
    expect(appearanceSaveState(player)).toEqual({ credits, canSave, reason });
  expect([colourName('#E3D8BA'), colourName('#123456')]).toEqual(['ครีม', 'กำหนดเอง']);
});

test('the wardrobe shows twelve to a page, and never a page that a filter has emptied', () => {
  const catalog = Object.fromEntries(
    Array.from({ length: 13 }, (_, i) => [`hat${i}`, { ...FASHIONS.fieldCap!, name: `${i}` }]),
  );
  const player = { wardrobe: ['hat1', 'hat2'], avatar: { head: { type: 'hat2' } } };
  const look = (change: object) => {
    const { cards, page, pages, found } = shelfOf(player, { ...newBrowsing(), page: 1, ...change }, catalog);
    return [cards.length, page, pages, found];
  };
  expect([
    look({}),
    look({ owned: 'owned' }),
    look({ owned: 'worn' }),
    look({ owned: 'locked' }),
    look({ q: 'หมวก' }),
    look({ slot: 'feet' }),
  ]).toEqual([
    [1, 1, 2, 13],
    [2, 0, 1, 2],
    [1, 0, 1, 1],
    [11, 0, 1, 11],
    [1, 1, 2, 13],
    [0, 0, 1, 0],
  ]);
});

test('a piece is tried on before it is owned, and the preview says when worn gear hides it', () => {
  const self = {
    inventory: [{ id: 'a', type: 'sakuraHead' }],
    equipment: {},
    wardrobe: [],
    avatar: {},
  } as unknown as SelfState;
  const tried = triedOn(self, 'fieldCap');
  expect([tried.line, tried.figure.equipmentVisuals!.head!.type]).toEqual(['กำลังลอง · หมวกชุมชน', 'fieldCap']);
  expect(triedOn({ ...self, equipment: { head: 'a' } } as SelfState, 'fieldCap').line).toBe(
    'กำลังลอง · หมวกชุมชน · ถูกชุดที่สวมทับ',
  );
  expect(self.avatar).toEqual({});
});
