import { expect, test } from 'vitest';
import { RECIPES } from '../items/customization.ts';
import { ITEMS } from '../items/rules.ts';
import type { ItemUnit } from '../types/item.ts';
import { bossSkillContains, bossSkillOutline } from './sakura-boss-skills.ts';
import { sakuraExchangeAllowance, sakuraExchangeItem } from './sakura-exchange.ts';
import { awardWalkingDodge, dodgeProgression, dodgeXpTable } from './samurai-dungeon.ts';
import type { Walker } from './samurai-dungeon.ts';

test('item descriptions quote the fees that are paid', () => {
  for (const id of ['sakuraKey', 'sakuraKatana', 'sakuraBook'])
    expect(ITEMS[id]!.description).toContain(`ทอง ${RECIPES[id]!.fee.toLocaleString('en-US')}`);
});

const arc = { kind: 'arc', x: 0, y: 0, facing: 0, length: 4, width: 4 };
const dash = { kind: 'dash', x: 3, y: 2, facing: Math.PI / 2, length: 10, width: 2 };

test.each([
  ['its far end', arc, 4, 0, true],
  ["the boss's side", arc, 0, -2, true],
  ['beyond its end', arc, 4.01, 0, false],
  ['behind the boss', arc, -0.01, 0, false],
  ['outside the curve', arc, 2, 1.8, false],
  ['a corner', dash, 4, 12, true],
  ['beyond its end', dash, 3, 12.01, false],
  ['beside it', dash, 4.01, 7, false],
])("%s of Akuma's skill is hit or missed", (_, skill, x, y, hit) => {
  expect(bossSkillContains(skill, { x, y })).toBe(hit);
});

test('the outline of a skill belongs to it', () => {
  const outline = bossSkillOutline(arc);
  expect(outline).toHaveLength(33);
  expect(outline[16]).toEqual({ x: 4, y: 0 });
  expect(outline.filter((point) => !bossSkillContains(arc, point))).toEqual([]);
});

test('the keeper trades loose loot, twice a Bangkok day', () => {
  const midnight = Date.UTC(2026, 9, 3, 17);
  const saved = { sakuraExchangeDaily: { day: sakuraExchangeAllowance({}, midnight - 1).day, used: 5 } };
  expect(sakuraExchangeAllowance(saved, midnight - 1)).toMatchObject({ used: 2, remaining: 0, resetAt: midnight });
  expect(sakuraExchangeAllowance(saved, midnight)).toMatchObject({ used: 0, remaining: 2 });

  const item = (type: string, more: Partial<ItemUnit> = {}): ItemUnit => ({ id: 'a', type, ...more });
  const takes = (unit: ItemUnit, kind: string, worn?: string) =>
    sakuraExchangeItem({ equipment: { head: worn } }, unit, kind);
  expect([
    takes(item('sakuraHead'), 'ward'),
    takes(item('sakuraHead'), 'ward', 'a'),
    takes(item('sakuraHead', { locked: true }), 'ward'),
    takes(item('sakuraKey'), 'ward'),
    takes(item('sakuraBossHeart'), 'key'),
    takes(item('sakuraBossHeart'), 'toString'),
  ]).toEqual([true, false, false, false, true, false]);
});

test('dodge grows with time on foot only', () => {
  expect(dodgeProgression(3_600_000)).toMatchObject({ level: 2, xp: 0 });
  expect(dodgeProgression('no number')).toMatchObject({ level: 1, nextXp: 3_600_000, chance: 0 });
  expect(dodgeProgression(1e15)).toMatchObject({ level: 20, nextXp: 0, chance: expect.closeTo(0.15) });
  expect(dodgeProgression(1e15, dodgeXpTable(false))).toMatchObject({ level: 10, chance: 0.1 });

  const walked = (moved: number, dt: number, mounted = false, player: Walker = {}) => {
    awardWalkingDodge(player, moved, dt, mounted, 2.5, undefined, 1000);
    return player.skills?.dodge;
  };
  const potion = { buffs: [{ source: 'masteryPotionBasic', stat: 'masteryXp', until: 2000 }] };
  expect([
    walked(2, 0.5),
    walked(10, 2),
    walked(1, 5),
    walked(2, 0.5, true),
    walked(0.0005, 1),
    walked(10, 1, false, potion),
  ]).toEqual([500, 1000, 400, undefined, undefined, 1100]);
});
