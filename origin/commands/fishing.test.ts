import { expect, test } from 'vitest';
import { FITNESS_XP } from '../../shared/body/fitness.ts';
import { FISHING_KEEPER, FISHING_SPOTS } from '../../shared/items/fishing.ts';
import type { ActionOf } from '../../shared/types/commands.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { startTrial } from '../trial.ts';

test('three at one spot stand side by side along the bank', () => {
  const { player, join, ask, game, pass } = startTrial();
  const anglers = [player, join('ก้อง'), join('แก้ว')];
  anglers[2]!.self.skills.fitness = FITNESS_XP.at(-1)!;
  for (const angler of anglers) {
    receive(angler.self, [mint(game, 'fishingRod')]);
    ask('interact', { target: FISHING_SPOTS[1]!.id }, angler);
    expect(pass(60_000, () => angler.self.interaction?.id === FISHING_SPOTS[1]!.id)).toBe(true);
    angler.self.fatigue = 0;
    expect(ask('fishing', { action: 'cast' }, angler).ok).toBe(true);
  }
  expect(
    anglers.map(({ self }) => self.fatigue),
    'training pays off here too',
  ).toEqual([0.99, 0.99, 0.8]);
  pass(1000);
  const { x, y } = FISHING_SPOTS[1]!;
  expect(anglers.map(({ self }) => [self.x, self.fishing?.auto])).toEqual(Array(3).fill([x, true]));
  expect(anglers.map(({ self }) => self.y - y).sort((a, b) => a - b)).toEqual(
    [-0.9, 0, 0.9].map((away) => expect.closeTo(away)),
  );
});

test('a rod, some bait, an hour at the pond, and the catch is sold', () => {
  const { player, ask, pass, game } = startTrial();
  const { self } = player;
  const fishing = (action: ActionOf<'fishing'>, fields: object = {}) => ask('fishing', { action, ...fields });
  const goTo = (target: string) => {
    ask('interact', { target });
    expect(pass(60_000, () => self.interaction?.id === target)).toBe(true);
  };
  self.coins = 400;
  goTo(FISHING_KEEPER.id);
  expect(fishing('buy', { itemType: 'fishingRod', quantity: 1 }).ok).toBe(true);
  expect(fishing('buy', { itemType: 'fishingRod', quantity: 1 }).ok).toBe(false);
  expect(fishing('buy', { itemType: 'fishingBait', quantity: 10 }).ok).toBe(true);
  expect(fishing('cast', { useBait: true }).ok).toBe(false);
  expect(self.coins).toBe(250);

  goTo(FISHING_SPOTS[2]!.id);
  expect(fishing('cast', { useBait: true, auto: true }).ok).toBe(true);
  expect(self.fishing).toMatchObject({ phase: 'waiting', auto: true, speed: 1 });
  const caught = new Set<unknown>();
  pass(600_000, () => {
    for (const { type, id } of game.events) if (type === 'fishCatch') caught.add(id);
    return !self.fishing?.auto;
  });
  expect(self.fishing).toEqual({ auto: false, phase: 'done', result: 'เหยื่อหมด' });
  const fish = self.inventory.filter(({ type }) => type.startsWith('pond')).length;
  expect(fish).toBeGreaterThan(5);
  expect([caught.size, self.skills.fishing, Object.values(player.career!.fish).reduce((a, b) => a + b)]).toEqual([
    fish,
    fish,
    fish,
  ]);

  expect(fishing('use'), 'the rod in the bag').toMatchObject({ ok: true });
  pass(1000);
  ask('move', { x: self.x + 2, y: self.y - 1 });
  pass(1000);
  expect(self.fishing).toBeNull();

  goTo(FISHING_KEEPER.id);
  expect(fishing('sell').ok).toBe(true);
  expect(self.coins).toBeGreaterThan(250 + fish * 4);
  expect(fishing('sell').ok).toBe(false);
});
