import { expect, test } from 'vitest';
import { fitnessFatigueCost } from '../../shared/body/fitness.ts';
import { LEVEL_XP, TOWN } from '../../shared/body/town.ts';
import { BOSSES } from '../../shared/enemies/bosses.ts';
import { RULES } from '../../shared/items/rules.ts';
import { distance, findPortalRoute, MAPS } from '../../shared/world/world.ts';
import type { ServiceAction } from '../../shared/types/commands.ts';
import { startTrial, type Trial } from '../trial.ts';
import { mint, receive, wear } from './goods/bag.ts';
import type { Enemy } from './game.ts';
import { pilesOf } from './goods/piles.ts';
import { placeOf } from './places.ts';
import { warp } from './moving/travel.ts';
import { plainState, Views } from './view.ts';

/** Walks through the portals to another map. */
function travel({ player, ask, pass }: Trial, mapId: string): void {
  for (const portal of findPortalRoute(player.self.mapId, mapId)) {
    expect(ask('interact', { target: portal.id }), portal.id).toMatchObject({ ok: true });
    expect(
      pass(90_000, () => player.self.mapId === portal.destination!.mapId),
      `${portal.id} to ${portal.destination!.mapId}`,
    ).toBe(true);
  }
}

function arm({ game, player }: Trial, type = 'crowbar'): void {
  const weapon = mint(game, type);
  receive(player.self, [weapon]);
  wear(player, { ...player.self.equipment, weapon: weapon.id });
}

const enemyOf = ({ game, player }: Trial, id: string): Enemy =>
  placeOf(game, player.self).enemies.find(({ body }) => body.id === id)!;

test('a newcomer is called, walks to the uncle, and is free after the first quest', () => {
  const { player, ask, pass } = startTrial();
  const { self } = player;
  self.introPending = true;
  ask('introComplete');
  expect(self).toMatchObject({ introPending: false, introEscort: true });
  expect(pass(20_000, () => !!self.introQuestLock)).toBe(true);
  const { revision } = self.interaction!;
  ask('introRecover');
  expect(self.interaction).toMatchObject({ kind: 'courage', revision: revision + 1 });
  ask('questAccept', { questId: 'courage-before-gate' });
  expect(self.introQuestLock).toBe(false);
  ask('closeInteraction');
  for (let i = 0; i < 10; i += 1) {
    ask('interact', { target: 'courage-dummy' });
    pass(3000);
  }
  expect(ask('questTurnIn', { questId: 'courage-before-gate' }).ok).toBe(true);
  expect(self.inventory.at(-1)).toMatchObject({ type: 'khomFaek', boundTo: player.id });
});

test('every map is reached on foot, the outer districts once their road is open', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  const { self } = player;
  player.immortal = true;
  self.skills.combat = LEVEL_XP[10]!;

  travel(trial, 'port');
  ask('interact', { target: 'gate-port-latkrabang' });
  pass(60_000);
  expect(self.mapId).toBe('port');
  const talk = (target: string): void => {
    ask('interact', { target });
    expect(pass(60_000, () => self.interaction?.id === target)).toBe(true);
  };
  talk('npc-port-guard');
  self.quest = { ...self.quest, 'road-to-latkrabang': { inspected: true, threatsCleared: 5 } as object };
  talk('npc-port-prou');

  for (const [mapId, { legacy }] of Object.entries(MAPS)) if (!legacy) travel(trial, mapId);
}, 90_000);

test('an evening outside: a fight, its spoils, a death, and the way back to what was lost', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  const { self } = player;
  travel(trial, 'street');
  pass(5000);
  self.coins = 50;
  arm(trial);

  expect(ask('attack').ok).toBe(false);
  ask('move', { x: 8, y: 8 });
  pass(5000);
  expect(ask('attack').ok).toBe(true);
  const prey = enemyOf(trial, self.target!);
  expect(pass(20_000, () => prey.body.hp < prey.body.maxHp)).toBe(true);
  expect(ask('attack')).toMatchObject({ ok: false, code: 'ATTACK_COOLDOWN' });
  ask('autoAttack', { enabled: true });
  expect(pass(60_000, () => prey.returnsAt > 0)).toBe(true);
  expect(self.skills.combat).toBeGreaterThanOrEqual(prey.body.maxHp);
  ask('autoAttack', { enabled: false });
  const [pile] = pilesOf(game);
  expect(pile).toMatchObject({ kind: 'loot', owner: player.id });
  const loot = pile!.items.map(({ id }) => id);
  ask('lootOpen', { target: pile!.id });
  expect(pass(20_000, () => !!self.lootWindow)).toBe(true);
  ask('lootTake', { target: pile!.id, mode: 'all' });
  expect(self.inventory.map(({ id }) => id)).toEqual(expect.arrayContaining(loot));
  expect(self.lootWindow).toBeNull();

  self.hp = 1;
  self.fatigue = 0;
  expect(pass(120_000, () => !!self.dead)).toBe(true);
  const { deathPosition: fell } = self;
  expect(fell).toMatchObject({ mapId: 'street', bagRetained: true, lostCoins: 50, lostEquipment: 1 });
  expect(pass(RULES.respawnDelay + 200, () => !self.dead)).toBe(true);
  expect(self).toMatchObject({ mapId: 'shelter', hp: self.maxHp, coins: 0 });
  player.immortal = true;
  travel(trial, 'street');
  const corpse = pilesOf(game).find(({ kind }) => kind === 'corpse')!;
  ask('interact', { target: corpse.id });
  expect(pass(60_000, () => self.coins === 50)).toBe(true);
  expect(self.inventory.some(({ type }) => type === 'crowbar')).toBe(true);

  prey.returnsAt = Math.min(prey.returnsAt, game.time + RULES.zombieRespawnDelay);
  expect(pass(RULES.zombieRespawnDelay + 200, () => prey.returnsAt === 0 && prey.body.hp === prey.body.maxHp)).toBe(
    true,
  );
});

test('whoever the infection takes becomes a monster, and whoever fells it leaves them what it carried', () => {
  const trial = startTrial(() => 0);
  const { game, player, pass, join, ask } = trial;
  const { self } = player;
  warp(game, player, { mapId: 'street', x: 15, y: 9 });
  Object.assign(self, { infection: 99, coins: 70 });
  expect(pass(60_000, () => !!self.dead)).toBe(true);
  expect(self).toMatchObject({ infection: 0, deathPosition: { transformed: true, lostCoins: 70 } });
  const hunter = join('นักล่า');
  hunter.immortal = true;
  hunter.self.skills.combat = LEVEL_XP.at(-1)!;
  warp(game, hunter, self.deathPosition!);
  const monster = placeOf(game, hunter.self).enemies.find(({ turned }) => turned)!;
  ask('target', { target: monster.body.id }, hunter);
  expect(pass(600_000, () => (ask('attack', {}, hunter), monster.body.hp <= 0))).toBe(true);
  ask('channel', { channel: 2 });
  pass(RULES.lootLife * 2);
  const corpse = { kind: 'corpse', owner: player.id, channel: 2 };
  expect(pilesOf(game).find(({ coins }) => coins === 70)).toMatchObject(corpse);
  expect(self.deathPosition).toMatchObject({ transformed: false, lostCoins: 70 });
});

test('who steps out of the cone is missed; who stays is struck under the same name that pages hear', () => {
  const trial = startTrial(() => 0.99);
  const { game, player, pass } = trial;
  const { self } = player;
  warp(game, player, { mapId: 'street', x: 15, y: 9 });
  const fights = (): Enemy | undefined =>
    placeOf(game, self).enemies.find(({ body }) => body.action?.type === 'attack' && !body.action.resolved);
  for (const steps of [true, false]) {
    expect(pass(60_000, () => !!fights())).toBe(true);
    const { body } = fights()!;
    const { at, strikeAt } = body.action!;
    const hp = self.hp;
    if (steps) Object.assign(self, { x: body.x - 3 * Math.cos(body.facing), y: body.y - 3 * Math.sin(body.facing) });
    pass(strikeAt! - game.time + 100);
    const hit = game.events.find(({ attackId }) => attackId === `${body.id}:${at}`);
    expect([self.hp < hp, !!hit, !!body.action!.missed]).toEqual(steps ? [false, false, true] : [true, true, false]);
  }
});

test('a district boss warns, covers its ground, and leaves its mark on whoever stays there', () => {
  const trial = startTrial(() => 0.99);
  const { game, player, ask, pass } = trial;
  const { self } = player;
  const boss = BOSSES['boss-chemicalForeman']!;
  self.buffs = [{ stat: 'hp', amount: 50, until: Infinity }];
  const jacket = mint(game, 'jacket');
  receive(self, [jacket]);
  wear(player, { armor: jacket.id });
  warp(game, player, { mapId: boss.mapId, x: boss.x + 1.5, y: boss.y });
  ask('arrived');
  const foe = enemyOf(trial, boss.id);
  expect(pass(20_000, () => !!foe.body.action?.special)).toBe(true);
  self.hp = self.maxHp;
  const { at, strikeAt } = foe.body.action!;
  expect(strikeAt! - at).toBe(boss.specialSkill!.windup);
  pass(strikeAt! - game.time + 100);
  expect(game.events.map(({ attackId }) => attackId)).toContain(`${boss.id}:${at}:0`);
  const poison = self.buffs.find(({ source }) => source === 'expansionBossSpecial');
  expect(poison).toMatchObject({ kind: 'poison', mapId: boss.mapId, remaining: 4 });

  placeOf(game, self).enemies.length = 0;
  const { hp } = self;
  pass(5000);
  expect([hp - self.hp, self.buffs.length], 'four times nine, whatever one wears').toEqual([36, 1]);
});

test('health that hunger holds down comes back with a meal, what a blow took does not', () => {
  const { player, pass } = startTrial();
  const { self } = player;
  self.hunger = 0;
  pass(200);
  expect([self.hp, self.maxHp]).toEqual([50, 50]);
  self.hp -= 40;
  pass(1000);
  expect(self.hp).toBe(10);
  self.hunger = 50;
  pass(200);
  expect([self.hp, self.maxHp]).toEqual([60, 100]);
});

test('rest, meals and training give their due to those who stay to the end', () => {
  const { player, ask, pass, game } = startTrial();
  const { self } = player;
  const serve = (target: string, action: ServiceAction, fields = {}) => ask('service', { target, action, ...fields });

  warp(game, player, { mapId: 'inn-inside', x: 6, y: 4.5 });
  Object.assign(self, { hp: 20, fatigue: 90 });
  expect(serve('inn', 'rest').ok).toBe(true);
  expect(pass(20_000, () => self.resting?.phase === 'sleeping')).toBe(true);
  pass(TOWN.restDuration / 2);
  ask('cancelRest');
  expect([self.resting, self.hp]).toEqual([null, 20]);
  self.fatigue = 100;
  serve('inn', 'rest');
  expect(pass(20_000 + TOWN.restDuration, () => !self.resting)).toBe(true);
  expect(self).toMatchObject({ hp: 100, maxHp: 100, fatigue: 0, spawn: { mapId: 'shelter' } });

  warp(game, player, { mapId: 'shelter', x: 16, y: 18 });
  Object.assign(self, { hunger: 10, coins: 100 });
  expect(serve('restaurant', 'meal', { menu: 'friedRice' }).ok).toBe(true);
  expect(pass(20_000, () => !self.restaurantMeal)).toBe(true);
  expect([self.coins, self.hunger > 49, self.buffs[0]?.stat, self.action]).toEqual([70, true, 'attack', null]);
  expect(serve('restaurant', 'meal', { menu: 'friedRice' }).error).toContain('รออีก');

  warp(game, player, { mapId: 'shelter', x: 13.5, y: 9.5 });
  expect(serve('training', 'train', { continuous: true }).ok).toBe(true);
  expect(pass(30_000, () => self.training?.phase === 'exercising')).toBe(true);
  const exercises = new Set<unknown>();
  self.fatigue = 20;
  expect(pass(60_000, () => (exercises.add(self.training!.exercise), self.skills.fitness === 4))).toBe(true);
  expect(exercises.size).toBeGreaterThan(1);
  expect(self.fatigue).toBeCloseTo(20 + 4 * fitnessFatigueCost(RULES.trainingFatigueCost, 0), 0);
  ask('keys', { x: 1, y: 0 });
  expect(self).toMatchObject({ training: null, action: null, maxHp: 110 });
});

test('what does not change stays the same record in the next view, and nobody sees another’s bag', () => {
  const { game, player, join, ask, pass } = startTrial();
  const other = join('เพื่อน');
  const views = new Views(game);
  const look = () => (views.refresh(), plainState(views.of(player)));
  pass(300);
  const before = look();
  ask('move', { x: 9, y: 9 });
  pass(300);
  const after = look();
  expect(after.self).not.toBe(before.self);
  for (const key of ['inventory', 'equipment', 'appearance', 'buffs'] as const)
    expect(after.self[key]).toBe(before.self[key]);
  for (const key of ['warehouse', 'autoAttack', 'bossTimers', 'guards'] as const) expect(after[key]).toBe(before[key]);
  const seen = after.players.find(({ id }) => id === other.id)!;
  expect(seen).toBe(before.players.find(({ id }) => id === other.id));
  for (const secret of ['inventory', 'coins', 'messages', 'quest']) expect(seen).not.toHaveProperty(secret);
  expect(distance(after.self, { x: 9, y: 9 })).toBeLessThan(distance(before.self, { x: 9, y: 9 }));
});
