/*
 * Plays short fights in a trial game and checks what blows, techniques, guards and Auto do besides
 * plain damage. Most tests start from `duel`, then alternate between `blow`, which strikes at
 * once, and `pass`, which runs the simulation for some milliseconds or until a condition holds.
 * Positions, speeds and timers are often written by hand, so that nothing but the rule in question
 * decides the result.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { BOSSES } from '../../../shared/enemies/bosses.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { CAMP, inCamp } from '../../../shared/town/khlongtoei-camp.ts';
import { CITY_TAXI } from '../../../shared/town/motorbike-taxi.ts';
import { distance } from '../../../shared/world/world.ts';
import { startTrial } from '../../trial.ts';
import { careerOf, practiceOf, roleOf } from '../careers/career.ts';
import { mint, receive, wear } from '../goods/bag.ts';
import { notice } from './enemies.ts';
import { strike } from './fight.ts';
import type { Enemy } from '../game.ts';
import { pilesOf } from '../goods/piles.ts';
import { placeOf } from '../places.ts';
import { enemiesOf } from './population.ts';
import { tacticsView } from './tactics.ts';
import { arrive } from '../moving/arrival.ts';
import { warp } from '../moving/travel.ts';
import { wound } from './wounds.ts';

/** A player with this weapon before one enemy on an open street, a walker unless a boss is named. */
function duel(type?: string, bossId?: string) {
  // Every draw gives 0.5, so equal blows do equal damage and can be compared exactly.
  const trial = startTrial(() => 0.5);
  const { game, player, pass } = trial;
  warp(game, player, { mapId: 'street', x: 20, y: 7.5 });
  arrive(player, game.clock());
  const place = placeOf(game, player.self);
  const [foe] = enemiesOf(game, bossId ? BOSSES[bossId]!.mapId : 'street', 1).filter(({ body }) =>
    bossId ? body.bossId === bossId : body.kind === 'walker',
  ) as [Enemy];
  // A boss is built from the table of its own map, and has to be moved to the player's street.
  foe.body.mapId = 'street';
  place.enemies = [foe];
  // With this much health the enemy outlives all blows, and the health it loses measures each of
  // them.
  Object.assign(foe.body, { x: 21, y: 7.5, hp: 1e6, maxHp: 1e6 });
  // Tests in which the enemy must go for the player turn this off again.
  player.immortal = true;
  if (type) {
    const weapon = mint(game, type);
    receive(player.self, [weapon]);
    wear(player, { weapon: weapon.id });
  }
  pass(100);
  const blow = (): number => {
    // Without this, a second blow in the same moment would still have to wait for the weapon.
    player.self.attackReadyAt = 0;
    const before = foe.body.hp;
    strike(game, place, player, foe);
    return before - foe.body.hp;
  };
  return { ...trial, foe, blow };
}

test.each([
  ['crowbar', true, false, {}],
  ['weapon-cargoPike', false, true, { dungeonRun: 'run' }],
  ['kitchenKnife', false, false, {}],
  ['crowbar', false, false, { miniBoss: true }],
])('the third blow with %s staggers: %s, pushes: %s %o', (type, staggers, pushes, marks) => {
  const { foe, blow } = duel(type);
  Object.assign(foe.body, marks);
  // Six blows are two runs of three, so the sixth would stagger or push again but for the
  // resistance.
  const moves = [1, 2, 3, 4, 5, 6].map(() => {
    const { x } = foe.body;
    // Clears the last stagger, so that one seen afterwards comes from this very blow.
    Object.assign(foe.body, { action: null });
    blow();
    // The player stands at the smaller x, so a push raises the enemy's x.
    return [foe.body.action?.type === 'stagger', foe.body.x > x];
  });
  const calm = [false, false];
  // After the first time the enemy resists stagger and push for a while.
  expect(moves).toEqual([calm, calm, [staggers, pushes], calm, calm, calm]);
});

test('a long weapon pushes nobody into the camp', () => {
  const { player, foe, blow } = duel('weapon-cargoPike');
  const gate = { mapId: CAMP.mapId, y: 26 };
  assign(player.self, { ...gate, x: CAMP.x - 1.5 });
  // A push leads away from the player, towards greater x, and the enemy is just 0.2 short of
  // `CAMP.x`.
  assign(foe.body, { ...gate, x: CAMP.x - 0.2 });
  for (let i = 0; i < 3; i += 1) blow();
  expect(inCamp(foe.body)).toBe(false);
});

test('a stagger by a run of hits is practice, and counts for the title if it stopped a blow', () => {
  const { game, player, foe, blow, pass } = duel('crowbar');
  foe.kind.speed = 0;
  // The enemy starts no blow of its own; the only one is written by hand below.
  foe.strikesAt = Infinity;
  const counted = (strikeAt: number): unknown[] => {
    blow();
    blow();
    // Set just before the third blow, the one that staggers. `strikeAt` decides whether there is
    // still a blow to stop.
    foe.body.action = { type: 'attack', at: game.time, strikeAt, until: strikeAt };
    blow();
    const career = careerOf(player);
    // Lets the resistance wear off, or the second run couldn't stagger.
    pass(7000);
    return [career.deeds.controls, practiceOf(career, roleOf(player)).metrics?.controls];
  };
  expect(counted(game.time + 500)).toEqual([1, 1]);
  // This blow is already due, so the stagger stops nothing: practice rises to 2, while the title's
  // count stays at 1.
  expect(counted(game.time)).toEqual([1, 2]);
});

test('what a guard hurts most leaves nothing for the player who helped', () => {
  const { game, player, foe, blow, pass } = duel('crowbar');
  const place = placeOf(game, player.self);
  place.guards = [{ id: 'guard', mapId: 'street', x: 21, y: 7.5, hp: 1, maxHp: 1, facing: 0 }];
  // Little enough health for the guard to finish the enemy soon, but enough that the player's
  // single blow is the smaller share.
  Object.assign(foe.body, { hp: 150, maxHp: 150 });
  blow();
  // `returnsAt` is 0 until the enemy is killed.
  expect(pass(3000, () => foe.returnsAt > 0)).toBe(true);
  expect(pilesOf(game)).toEqual([]);
});

test('a taxi driver strikes back, but leaves alone what hunts a player', () => {
  const { game, player, foe, pass } = duel();
  const isHurt = (): boolean => foe.body.hp < foe.body.maxHp;
  player.immortal = false;
  Object.assign(player.self, { maxHp: 1e6, hp: 1e6 });
  // Gives the enemy time to take up the hunt before the driver appears.
  pass(500);
  placeOf(game, player.self).guards = [
    { id: CITY_TAXI.id, mapId: 'street', x: 21, y: 7.5, hp: 1000, maxHp: 1000, facing: 0 },
  ];
  expect(pass(5000, isHurt)).toBe(false);
  // An immortal player is no prey, so the hunt ends and the driver no longer holds back.
  player.immortal = true;
  expect(pass(20_000, isHurt)).toBe(true);
});

test('a guard and an enemy at the post wound each other, each when the blow falls', () => {
  const { game, player, foe, pass } = duel();
  const guard = { id: 'guard', mapId: 'street', x: 21, y: 8.5, hp: 1000, maxHp: 1000, facing: 0 };
  const place = placeOf(game, player.self);
  place.guards = [guard];
  // The guard is made without an `action`; the key appears when it begins a blow.
  expect(pass(1000, () => 'action' in guard)).toBe(true);
  const { hp } = foe.body;
  // The blow has begun but not fallen: nothing is lost after 200 ms, and 120 health after 100
  // more.
  pass(200);
  expect(foe.body.hp).toBe(hp);
  pass(100);
  expect(foe.body.hp).toBe(hp - 120);
  expect(pass(5000, () => guard.hp < 1000)).toBe(true);
  // A second later the guard has all its health back.
  pass(1000);
  expect(guard.hp).toBe(1000);
});

test('an enemy with longer arms than a guard goes its way', () => {
  const { game, player, foe, pass } = duel();
  const guard = { id: 'guard', mapId: 'street', x: 21, y: 9.3, hp: 1, maxHp: 1, facing: 0 };
  placeOf(game, player.self).guards = [guard];
  // The guard is 1.8 away, so the enemy could hit it from where it stands, yet it must wander off.
  foe.body.attackRange = 2;
  expect(pass(20_000, () => distance(foe.body, guard) > 3)).toBe(true);
});

test('a field boss minds its own ground, and hunts whoever has hurt it', () => {
  const { game, player, pass } = startTrial();
  const { mapId, x, y } = BOSSES.sewerBoss!;
  // Near the boss, but 6.5 tiles from its spot in the table.
  warp(game, player, { mapId, x: x + 6.5, y });
  player.self.skills.combat = LEVEL_XP.at(-1)!;
  const place = placeOf(game, player.self);
  const boss = place.enemies.find(({ body }) => body.bossId === 'sewerBoss')!;
  place.enemies = [boss];
  const hunts = () => !!boss.body.zombieMemory;
  expect(pass(30_000, hunts)).toBe(false);
  // Ten points of damage are enough to start the hunt that 30 seconds nearby didn't.
  wound(game, place, boss, 10, player);
  expect(pass(1000, hunts)).toBe(true);
});

test('a light weapon quickens its wielder for a moment', () => {
  const { player, pass, blow } = duel('kitchenKnife');
  const pace = player.self.speedMultiplier;
  blow();
  pass(100);
  expect(player.self.speedMultiplier).toBeCloseTo(pace * 1.06);
  // By now 1400 ms have passed since the blow, and the extra 6 percent must be gone entirely.
  pass(1300);
  expect(player.self.speedMultiplier).toBe(pace);
});

test('who walks out of a blow strikes back harder, once', () => {
  const { game, player, foe, blow, pass } = duel();
  player.immortal = false;
  player.self.damage = 100;
  const usual = blow();
  notice(foe, player.self, game.time);
  // The blow falls at once but reaches only 0.1, while the player is a whole tile away, so it
  // counts as one they walked out of.
  foe.body.action = { type: 'attack', at: game.time, strikeAt: game.time, until: game.time, range: 0.1, facing: 0 };
  pass(100);
  expect(tacticsView(player, game.time).opening).toEqual({ until: game.time + 1800 });
  // Time has passed since `usual` was measured, so the damage is set again to compare like with
  // like.
  player.self.damage = 100;
  // The first blow uses up the opening; the second is an ordinary one again.
  expect([blow(), blow()]).toEqual([Math.round(usual * 1.1), usual]);
});

/** Uses a weapon technique, from the press of its button to the blow. */
function technique({ player, ask, pass, foe }: ReturnType<typeof duel>, skillId: string): number {
  player.self.skills.combat = LEVEL_XP[9]!;
  // Full focus and no waiting times, so that neither can hold the technique back.
  Object.assign(player.career!, { focus: 100, readyAt: {}, sharedReadyAt: 0 });
  player.self.fatigue = 0;
  pass(100);
  const before = foe.body.hp;
  expect(ask('weaponSkill', { skillId, targetId: foe.body.id })).toMatchObject({ ok: true });
  // The blow falls some time after the button is pressed. Stopping at the first loss of health
  // measures that blow alone.
  pass(1000, () => foe.body.hp < before);
  return before - foe.body.hp;
}

test('a technique reaches as far as a blow, and opens the armour to the next one', () => {
  const fight = duel('gear-aircraftAxe', 'boss-civicBulwark');
  const { player, foe, blow } = fight;
  player.self.skills.combat = LEVEL_XP[9]!;
  fight.pass(100);
  // Puts the enemy 0.4 beyond the attack range, a distance at which both the plain blow and the
  // technique must still hit.
  const hold = (): void => void Object.assign(foe.body, { x: player.self.x + player.self.attackRange + 0.4, y: 7.5 });
  foe.strikesAt = foe.specialAt = Infinity;
  foe.kind.speed = 0;
  hold();
  const usual = blow();
  const chop = technique(fight, 'breachChop');
  // The technique does 80 percent of a plain blow; rounding may shift that by one.
  expect(Math.abs(chop - 0.8 * usual)).toBeLessThanOrEqual(1);
  const next = blow();
  // The opened armour helps one blow only, so the one after it is back to the usual damage.
  expect([next > usual, blow()]).toEqual([true, usual]);
});

test('a riposte is for the enemy whose blow was dodged, and whoever strays strikes the air', () => {
  const fight = duel('sakuraKatana');
  const { game, player, ask, foe } = fight;
  player.self.skills.combat = LEVEL_XP[9]!;
  fight.pass(100);
  const riposte = () => ask('weaponSkill', { skillId: 'swordRiposte', targetId: foe.body.id });
  // The dodge is recent enough, but it was another enemy's blow, so the riposte is refused.
  Object.assign(player.career!, { dodgedAt: game.time, dodgedFrom: 'another' });
  expect(riposte().error).toContain('หลบ');
  player.career!.dodgedFrom = foe.body.id;
  expect(riposte()).toMatchObject({ ok: true });
  const { hp } = foe.body;
  // Steps back between the button and the blow, which then finds nobody in reach.
  player.self.x -= 0.4;
  fight.pass(2000);
  expect(foe.body.hp).toBe(hp);
});

test('whoever flees from an enemy while striking is not led back to it', () => {
  const { foe, player, ask, pass } = duel();
  const { self } = player;
  // Five tiles away, so an attack means walking up to the enemy first.
  foe.body.x = 25;
  const from = self.x;
  ask('keys', { x: -1, y: 0 });
  expect(ask('attack')).toMatchObject({ ok: true });
  pass(500);
  expect(self.x).toBeLessThan(from - 0.5);
  // With the keys released, the same command does lead the player there.
  ask('keys', { x: 0, y: 0 });
  ask('attack');
  expect(pass(10_000, () => foe.body.hp < foe.body.maxHp)).toBe(true);
});

test('an emptied magazine is filled once the last shot is over', () => {
  const { game, player, ask, pass } = duel('gear-factoryRifle');
  player.self.skills.combat = LEVEL_XP.at(-1)!;
  pass(100);
  const { ammoType } = player.self as { ammoType?: string };
  receive(
    player.self,
    Array.from({ length: 8 }, () => mint(game, ammoType!)),
  );
  const seen: unknown[] = [];
  // The condition also presses the button each time it is asked. Actions are compared by identity,
  // so two shots in a row count as two.
  pass(20_000, () => {
    ask('attack');
    const { action } = player.self;
    if (action && action !== seen.at(-1)) seen.push(action);
    return seen.length > 7;
  });
  // Six shots empty the magazine, then comes the reload, and the eighth action is a shot from the
  // new one.
  expect(seen.map((action) => (action as { type: string }).type)).toEqual([
    ...Array<string>(6).fill('attack'),
    'reload',
    'attack',
  ]);
});

test('Auto shoots past a corner, and ends with the last round', () => {
  const { game, player, foe, ask, pass } = duel('restoredPistol');
  const { self } = player;
  foe.kind.speed = 0;
  assign(self, { x: 1.5, y: 13.5 });
  assign(foe.body, { x: 4.5, y: 10.3 });
  // A single round, so the first shot is also the last, and Auto must switch itself off within 200
  // ms.
  receive(self, [mint(game, 'crafted9mm')]);
  ask('autoAttack', { enabled: true });
  expect(pass(3000, () => !!self.lastAttack)).toBe(true);
  expect(pass(200, () => !player.auto.enabled)).toBe(true);
  expect(self.messages.at(-1)?.text).toContain('กระสุนหมด');
});

test('Auto strikes as fast as the weapon allows, though only in ticks', () => {
  const { player, ask, pass } = duel('kitchenKnife');
  const blows = new Set<unknown>();
  ask('autoAttack', { enabled: true });
  // `add` returns the set, so the condition is never true and the full time of 100 cooldowns runs.
  pass(100 * player.self.attackCooldown, () => !blows.add(player.self.lastAttack));
  // If each blow lost part of a tick, the delays would add up over 100 blows and exceed this
  // margin.
  expect(Math.abs(blows.size - 100)).toBeLessThan(2);
});
