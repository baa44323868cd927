/*
 * Plays dungeon runs in a simulated game: commands go in through ask, pass moves the clock on, and
 * the assertions read the players, their views and the game's parties. Helpers build the usual
 * starting points, which are a run alone, a run with the boss already awake, and a run for two. To
 * skip long stretches or break a connection, tests write straight into the live run, the player or
 * game.players, so those objects must stay the very ones the simulation works on.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import type { DungeonView } from '../../shared/dungeon/dungeon-view.ts';
import { SAKURA_RUN } from '../../shared/dungeon/sakura-run.ts';
import { RULES } from '../../shared/items/rules.ts';
import { rankingActivityValue } from '../../shared/progress/ranking-activity.ts';
import { distance } from '../../shared/world/world.ts';
import { careerOf, practiceOf, roleOf } from '../simulation/careers/career.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { awaken } from '../simulation/dungeon/akuma.ts';
import type { Run } from '../simulation/dungeon/run.ts';
import { die } from '../simulation/fighting/death.ts';
import type { Player } from '../simulation/game.ts';
import { enter } from '../simulation/town/newcomer.ts';
import { placeOf } from '../simulation/places.ts';
import { awaitPage } from '../simulation/moving/arrival.ts';
import { Views } from '../simulation/view.ts';
import { startTrial, type Trial } from '../trial.ts';
import { clear, put } from '../trial-steps.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/**
 * The cast hides that a player may have no dungeon record. Tests that can outlive the run
 * therefore read through ?. or look at self.dungeon directly.
 */
const viewOf = ({ self }: Player): DungeonView => self.dungeon as DungeonView;

/**
 * Without a name this prepares the trial's own player, for whom ask speaks unless another is
 * passed. Immortality keeps a fight from ending the run by chance; tests that need a wound or a
 * death switch it off again.
 */
function veteran(trial: Trial, name?: string): Player {
  const player = name ? trial.join(name) : trial.player;
  player.self.skills.combat = LEVEL_XP[10]!;
  player.immortal = true;
  put(trial, 'sakura-dojo', 9, 13, player);
  return player;
}

test('a party goes into the dungeon, through three rooms and past the swordmaster, and shares what it wins', () => {
  const trial = startTrial();
  const { game, ask, pass } = trial;
  const leader = veteran(trial);
  const friend = veteran(trial, 'โอม');
  receive(leader.self, [mint(game, 'sakuraKey')]);
  pass(200);
  expect(ask('dungeon', { action: 'create' })).toMatchObject({ ok: true });
  expect(viewOf(leader).candidates).toEqual([{ id: friend.id, name: 'โอม' }]);
  ask('dungeon', { action: 'invite', target: friend.id });
  expect(viewOf(friend).invite).toEqual({ leaderName: leader.self.name });
  ask('dungeon', { action: 'accept' }, friend);
  expect(ask('dungeon', { action: 'start' }, friend).ok).toBe(false);
  // With the friend's page still loading, start must refuse before it spends anything. That is why
  // the same key still works once the friend has arrived.
  awaitPage(friend, game.time);
  expect(ask('dungeon', { action: 'start' }).error, 'the key waits for whoever loads their page').toBeDefined();
  ask('arrived', {}, friend);
  expect(ask('dungeon', { action: 'start' })).toMatchObject({ ok: true });
  expect(leader.self.inventory.some(({ type }) => type === 'sakuraKey')).toBe(false);
  expect(friend.self.mapId).toBe(leader.self.mapId);
  expect(distance(friend.self, leader.self), 'two figures, not one').toBeGreaterThan(0.5);
  const { mapId } = leader.self;
  // Takes the target keys the view really offers and adds one it does not. Only the real ones may
  // be stored, under the map they belong to.
  const chosen = new Views(game).of(leader).autoAttack!.availableTargets!.map(({ key }) => key);
  ask('autoConsumableSettings', { settings: { targets: { mapId, keys: [...chosen, 'invented'] } } });
  expect(leader.auto.targets).toEqual({ [mapId]: ['walker', 'boss'] });

  const seen = new Set<string>();
  const { waves, seals } = SAKURA_RUN;
  // The callback runs as time passes and ends the wait by returning true. It returns true at the
  // boss, so gone is false if ten minutes go by without reaching him.
  const gone = pass(10 * MINUTE, () => {
    const run = viewOf(leader).run!;
    if (run.phase === 'boss') return true;
    seen.add(run.room!);
    // In the seals room the leader goes to the first circle not yet held long enough: if only the
    // first is complete, findIndex gives 1. When all are complete it gives -1, circles[-1] is
    // undefined, and the waves circle is used instead.
    const spot =
      run.room === 'seals'
        ? (seals.circles[run.seals!.findIndex((ms) => ms < seals.holdMs)] ?? waves.circle)
        : waves.circle;
    Object.assign(leader.self, spot);
    Object.assign(friend.self, waves.circle);
    // Asks only while no route is set, since a second choice would be refused.
    if (run.room === 'fork' && !run.route) ask('dungeon', { action: 'route', route: 'left' });
    clear(trial);
    return false;
  });
  expect(gone).toBe(true);
  expect(seen.size).toBe(3);
  expect(game.time - campaignStart(viewOf(leader))).toBeGreaterThanOrEqual(3 * SAKURA_RUN.roomMinMs);

  expect(pass(MINUTE, () => !!viewOf(leader).run!.slash)).toBe(true);
  clear(trial);
  expect(practiceOf(careerOf(leader), roleOf(leader)).metrics).toMatchObject({
    dungeonKills: expect.any(Number),
    dungeonBossKills: 1,
  });
  // A connection that breaks just as the run is won costs a player no share, and nobody waits for them.
  pass(Math.max(0, campaignStart(viewOf(leader)) + SAKURA_RUN.successAfterMs - 5000 - game.time));
  game.players.delete(friend.id);
  pass(10_000);
  expect(leader.self.mapId).toBe('sakura-dojo');
  const won = [leader, friend].flatMap(({ spoils = [] }) => spoils);
  expect(friend.spoils).not.toHaveLength(0);
  const ranked = [leader, friend].map(({ self }) => rankingActivityValue(self, 'dungeon', game.time));
  expect(ranked, 'whoever only stood by has cleared nothing').toEqual([1, 0]);
  const { pieces, enhanceStone } = SAKURA_RUN.loot;
  // The boss heart shares the 'sakura' prefix but is not one of the counted pieces, so it is left
  // out.
  expect(won.filter(({ type }) => type.startsWith('sakura') && type !== 'sakuraBossHeart')).toHaveLength(pieces);
  expect(won.length).toBeGreaterThanOrEqual(pieces + 2 + enhanceStone[0]!);
  // The lengths are noted before claiming because claim replaces the spoils. The sum below holds
  // only while the whole share fits into the bag; whatever did not fit would stay in spoils.
  const before = leader.self.inventory.length;
  const mine = leader.spoils!.length;
  expect(ask('dungeon', { action: 'claim' })).toMatchObject({ ok: true });
  expect(leader.self.inventory).toHaveLength(before + mine);
  expect(leader.self.messages.at(-1), 'read beside the party').not.toHaveProperty('pickups');
  expect([...game.places.keys()].filter((key) => key.startsWith('sakura-run-'))).toEqual([]);
});

/**
 * Works back from the end the view shows, taking off 1,200,000 ms, which is 20 minutes. An endsAt
 * of 1,500,000 gives 300,000. It needs a view with a run in it.
 */
const campaignStart = ({ run }: DungeonView): number => run!.endsAt - 1_200_000;

test.each([
  ['falls', { hp: 1 }],
  ['is taken by the infection', { infection: 99 }],
])('who %s in the dungeon has no share, and what they lost lies up in the hall', (_how, state) => {
  const trial = startTrial(_how === 'falls' ? undefined : () => 0);
  const { game, player, ask, pass } = trial;
  veteran(trial);
  receive(player.self, [mint(game, 'sakuraKey'), mint(game, 'crowbar'), mint(game, 'food'), mint(game, 'rope')]);
  player.self.coins = 500;
  pass(200);
  ask('dungeon', { action: 'create' });
  ask('dungeon', { action: 'start' });
  player.immortal = false;
  Object.assign(player.self, { warpProtected: false }, state);
  expect(
    pass(10 * MINUTE, () => {
      // Cleared again at each step, so that protection given during the run cannot put off the
      // death this test waits for.
      player.protectedUntil = 0;
      Object.assign(player.self, SAKURA_RUN.waves.circle);
      if (viewOf(player)?.run?.room === 'fork') ask('dungeon', { action: 'route', route: 'right' });
      return !!player.self.dead;
    }),
  ).toBe(true);
  expect(pass(MINUTE, () => !game.parties!.length)).toBe(true);
  expect(player.spoils ?? []).toEqual([]);
  // The coins must lie on the hall's map, not on the run's, whose place does not outlast the run.
  // They come as a single pile that still names its owner.
  expect(game.city.piles).toEqual([expect.objectContaining({ mapId: 'sakura-dojo', coins: 500, owner: player.id })]);
});

/** A player alone in a run of the dungeon. */
function beginRunAlone(): Trial {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  veteran(trial);
  receive(player.self, [mint(game, 'sakuraKey')]);
  pass(200);
  ask('dungeon', { action: 'create' });
  expect(ask('dungeon', { action: 'start' })).toMatchObject({ ok: true });
  return trial;
}

/** A player alone before the swordmaster, with the page showing the room. */
function beforeAkuma(): Trial & { run: Run } {
  const trial = beginRunAlone();
  const { game, player, ask } = trial;
  const { run } = game.parties![0]!;
  // Skips the rooms by emptying their list, and starts the clock afresh so that no earlier time
  // counts. The run handed back is the live object, so tests can watch its times change.
  Object.assign(run!, { rooms: [], index: -1, startedAt: game.time });
  run!.boss = awaken(game, placeOf(game, player.self), run!.id);
  ask('arrived');
  return { ...trial, run: run! };
}

test.each([
  ['early', 300],
  ['at the last moment', 1700],
])('whoever loads their page anew %s, alone in the dungeon, finds every blow as it was', (_when, ms) => {
  const { game, player, ask, pass, run } = beforeAkuma();
  const { body } = run.boss!.enemy;
  expect(pass(MINUTE, () => body.action?.type === 'sakuraSkill')).toBe(true);
  pass(ms);
  // Measures how far off three moments are: the blow in progress, the run's start and the boss's
  // next special. Differences from the clock are compared because the moments themselves are moved
  // on while the player is away.
  const left = (): number[] =>
    [body.action!.strikeAt!, run.startedAt, run.boss!.enemy.specialAt].map((at) => at - game.time);
  const before = left();
  awaitPage(player, game.time);
  pass(15_000);
  ask('arrived');
  pass(100);
  // The 15 seconds away must not show at all; only the 100 ms after arriving may. The blow and the
  // next special come 100 ms nearer, while startedAt keeps level with the clock as the boss lives,
  // hence the 0 in the middle.
  expect(left().map((rest, i) => before[i]! - rest)).toEqual([100, 0, 100]);
  Object.assign(player, { immortal: false });
  // Standing on the boss puts the player within reach, and a million hit points let them survive
  // the blow. It has to land within the time that was left before the page went away.
  Object.assign(player.self, { x: body.x, y: body.y, maxHp: 1e6, hp: 1e6 });
  const struck = (): boolean => game.events.some(({ skill }) => String(skill).startsWith('sakura-'));
  expect(pass(before[0]!, struck)).toBe(true);
});

test('the swordmaster still strikes the others when the one he aims at puts their phone away', () => {
  const trial = beginRunTogether();
  const { game, player, friend, ask, pass } = trial;
  const { run } = game.parties![0]!;
  Object.assign(run!, { rooms: [], index: -1 });
  run!.boss = awaken(game, placeOf(game, player.self), run!.id);
  const { body } = run!.boss.enemy;
  // Both stand before him, the leader nearer.
  const struck = (): boolean => game.events.some(({ skill }) => String(skill).startsWith('sakura-'));
  // Run at every step of the wait, so both keep their places relative to the boss as he moves. The
  // leader stands 1 below him and the friend 1.2, which makes the leader the nearer one.
  const stand = (): void => {
    Object.assign(friend, { immortal: false });
    Object.assign(player, { immortal: false });
    for (const [i, { self }] of [player, friend].entries())
      Object.assign(self, { x: body.x, y: body.y + 1 + i / 5, maxHp: 1e6, hp: 1e6 });
  };
  stand();
  expect(pass(MINUTE, () => (stand(), body.action?.type === 'sakuraSkill'))).toBe(true);
  const { at } = body.action!;
  pass(300);
  awaitPage(player, game.time);
  pass(300);
  ask('arrived');
  // For a player alone the blow is put off until they return. Here a friend is still present, so
  // the same action must go on with its time unchanged.
  expect(body.action).toMatchObject({ type: 'sakuraSkill', at });
  expect(pass(2 * SECOND, struck)).toBe(true);
});

test('the last to fall in the dungeon lies there until they wake in town', () => {
  const { game, player, pass } = beforeAkuma();
  const seen = new Set<string>();
  const { mapId } = player.self;
  die(game, player);
  // Notes the map at every step, so a stop anywhere between the dungeon and the shelter would show
  // up as a third entry.
  expect(pass(MINUTE, () => (seen.add(player.self.mapId), !player.self.dead))).toBe(true);
  expect([...seen]).toEqual([mapId, 'shelter']);
  pass(100);
  expect([game.parties, game.places.has(`${mapId}|0`)]).toEqual([[], false]);
});

/** A player who leads a friend through a run of the dungeon. */
function beginRunTogether(): Trial & { friend: Player } {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  veteran(trial);
  const friend = veteran(trial, 'โอม');
  receive(player.self, [mint(game, 'sakuraKey')]);
  pass(200);
  ask('dungeon', { action: 'create' });
  ask('dungeon', { action: 'invite', target: friend.id });
  ask('dungeon', { action: 'accept' }, friend);
  ask('dungeon', { action: 'start' });
  for (const one of [player, friend]) ask('arrived', {}, one);
  return { ...trial, friend };
}

/** Brings the running run to where the next tick wins it. */
function winNow({ game }: Trial): void {
  const { run } = game.parties![0]!;
  Object.assign(run!, { index: 3, startedAt: game.time - SAKURA_RUN.successAfterMs });
  run!.boss = awaken(game, placeOf(game, { mapId: run!.mapId, x: 0, y: 0 }), run!.id);
  run!.boss.enemy.body.hp = 0;
}

/** Closes a player's page, and opens it again. */
function leave({ game }: Trial, player: Player): void {
  // Only the entry in game.players goes. The test keeps the player object, and comeBack enters
  // that same object again with all its state.
  awaitPage(player, game.time);
  game.players.delete(player.id);
}

/**
 * The 200 ms at the end give the simulation time to act on the return before a test reads the
 * result.
 */
function comeBack({ game, ask, pass }: Trial, player: Player): void {
  enter(game, player);
  ask('arrived', {}, player);
  pass(200);
}

test.each([
  [30 * SECOND, 'in the run'],
  [5 * MINUTE, 'in the run'],
  [11 * MINUTE, 'out of it'],
])('who is away from a run of their own for %d ms is %s', (ms, where) => {
  const trial = beforeAkuma();
  const { game, player, pass, run } = trial;
  const left = (): number => run.startedAt - game.time;
  // Only the seal has yet to open.
  clear(trial);
  pass(200);
  // With the boss gone, only the time since startedAt still counts towards success. Less than a
  // second of it may be used up by the absence, even when that lasted five minutes.
  const before = left();
  leave(trial, player);
  pass(ms);
  comeBack(trial, player);
  if (where === 'in the run') {
    expect(player.self.mapId).toBe(run.mapId);
    expect(before - left()).toBeLessThan(SECOND);
    expect(pass(SAKURA_RUN.successAfterMs, () => !!player.spoils?.length)).toBe(true);
  } else {
    expect([player.self.mapId, game.parties]).toEqual(['sakura-dojo', []]);
    expect(player.self.messages.at(-1)!.text).toContain(`หายไปเกิน ${RULES.awaitedMs / MINUTE} นาที`);
  }
});

test('the lead passes on soon, but whoever is only away at the end has their share at once', () => {
  const trial = beginRunTogether();
  const { player, friend, pass } = trial;
  leave(trial, player);
  // Checks both sides of the limit: one second before leadMs the absent leader still leads, one
  // second after it the friend does. The run's member list keeps its order, so the absent player
  // still comes first.
  pass(SAKURA_RUN.leadMs - SECOND);
  expect(viewOf(friend).run!.leader).toBe(player.id);
  pass(2 * SECOND);
  expect(viewOf(friend).run).toMatchObject({ leader: friend.id, members: [{ alive: true, away: true }, {}] });
  winNow(trial);
  pass(200);
  comeBack(trial, player);
  for (const one of [player, friend]) {
    // The absent player is paid when the run is won, not on returning. One message about the
    // reward each shows that coming back does not pay or announce it twice.
    expect(viewOf(one).rewards.length).toBeGreaterThan(1);
    expect(one.self.mapId).toBe('sakura-dojo');
    expect(one.self.messages.filter(({ text }) => text.includes('รางวัล'))).toHaveLength(1);
  }
});

test.each(['waves', 'fork'] as const)('in the room "%s" a party goes on without a leader who does nothing', (room) => {
  const { game, friend, ask, pass } = beginRunTogether();
  const { run } = game.parties![0]!;
  Object.assign(run!, { rooms: [room, 'seals', 'seals'] });
  Object.assign(friend.self, SAKURA_RUN.waves.circle);
  // The friend sends keys without moving and asks for a route every time, but route is refused to
  // anyone who does not lead. Progress therefore has to wait until the idle leader is passed over,
  // between 50 and 70 seconds in.
  const goesOn = (): boolean => {
    // After a broken line the leader's page comes back by itself.
    ask('arrived');
    ask('keys', { x: 0, y: 0 }, friend);
    ask('dungeon', { action: 'route', route: 'left' }, friend);
    return !!run!.waves;
  };
  expect(pass(50 * SECOND, goesOn)).toBe(false);
  expect(pass(20 * SECOND, goesOn)).toBe(true);
});

test.each([
  [0.5 * SECOND, 'still leads'],
  [21 * SECOND, 'leads no more'],
])('a leader whose page is away for %d ms as the run ends %s', (ms, outcome) => {
  const trial = beginRunTogether();
  const { game, player, friend, ask, pass } = trial;
  winNow(trial);
  awaitPage(player, game.time);
  // The absence is split around the leader's answer: 250 ms on each side in the short case, 10.5
  // seconds in the long one. In the long case the page never answers and the player is dropped
  // halfway.
  pass(ms / 2);
  if (outcome === 'still leads') ask('arrived');
  else game.players.delete(player.id);
  pass(ms / 2);
  const leader = outcome === 'still leads' ? player : friend;
  expect(viewOf(friend)).toMatchObject({ party: { leader: leader.id }, rewards: expect.anything() });
  // Later, a leader who leaves ends the party, as ever.
  pass(5 * SECOND);
  game.players.delete(leader.id);
  pass(SECOND);
  expect(game.parties).toEqual([]);
});

test('the party outlives a leader whose line went just before the run ended', () => {
  const trial = beginRunTogether();
  const { game, player, friend, pass } = trial;
  winNow(trial);
  pass(SECOND);
  // Here the leader is lost one second after the win, and the friend takes over. In the test
  // before, a leader lost more than five seconds after the win ends the party instead.
  game.players.delete(player.id);
  pass(SECOND);
  expect(viewOf(friend)).toMatchObject({ party: { leader: friend.id } });
});

test('nobody is missed while everybody is away', () => {
  const trial = beginRunTogether();
  const { player, friend, pass } = trial;
  // Only time with somebody else present counts against the friend. That is half the limit before
  // the player leaves, nothing during the two limits when both are gone, then a quarter more, so
  // 0.75 in all and still in. The last quarter reaches the full limit and puts the friend out.
  const most = SAKURA_RUN.disconnectMs;
  leave(trial, friend);
  pass(most / 2);
  leave(trial, player);
  pass(2 * most);
  comeBack(trial, player);
  pass(most / 4);
  expect(viewOf(player).run!.members).toMatchObject([{ alive: true }, { alive: true }]);
  pass(most / 4);
  expect(viewOf(player).run!.members).toMatchObject([{ alive: true }, { alive: false }]);
});

test('what a friend laid down in the dungeon is found up in the hall', () => {
  const { game, player, friend, ask, pass } = beginRunTogether();
  const gift = mint(game, 'medkit');
  receive(player.self, [gift]);
  expect(ask('drop', { itemId: gift.id }).ok).toBe(true);
  for (const one of [player, friend]) ask('dungeon', { action: 'leave' }, one);
  pass(100);
  // The pile must hold the very unit that was dropped, moved to the hall once both have left the
  // run.
  expect(game.city.piles).toMatchObject([{ mapId: 'sakura-dojo', items: [gift] }]);
});

test('who is away for too long reads why they are out of the run, while their friend fights on', () => {
  const { game, player, friend, pass } = beginRunTogether();
  game.players.delete(friend.id);
  pass(SAKURA_RUN.disconnectMs + 200);
  enter(game, friend);
  pass(200);
  expect(friend.self.mapId).toBe('sakura-dojo');
  expect(friend.self.messages.at(-1)!.text).toContain(`หายไปเกิน ${SAKURA_RUN.disconnectMs / MINUTE} นาที`);
  expect(viewOf(player).run!.members).toMatchObject([{ alive: true }, { alive: false }]);
});

test('who loads their page anew on a slow phone is still in the run', () => {
  const { game, player, friend, pass } = beginRunTogether();
  game.players.delete(friend.id);
  // Sets the absence by hand. It grows to 5 seconds short of the limit, then expectedAt marks the
  // page as loading, and 9 more seconds pass. That is 4 seconds over the limit, yet the friend
  // must still be in.
  friend.awaySince = game.time;
  pass(SAKURA_RUN.disconnectMs - 5000);
  friend.expectedAt = game.time;
  pass(9000);
  enter(game, friend);
  pass(200);
  expect(friend.self.mapId).toBe(player.self.mapId);
  expect(viewOf(friend).run!.members).toMatchObject([{ alive: true }, { alive: true }]);
});

test('who falls in the dungeon and wakes in town is rid of the party, while the others go on', () => {
  const { game, player, friend, ask, pass } = beginRunTogether();
  die(game, player);
  pass(200);
  // A fallen player still sees the run while lying there. Only waking in town clears the record,
  // after which leaving is refused because there is no party left to leave.
  expect(viewOf(player).run).toBeDefined();
  expect(pass(MINUTE, () => player.self.mapId === 'shelter')).toBe(true);
  pass(200);
  expect(player.self.dungeon).toBeUndefined();
  expect(ask('dungeon', { action: 'leave' }).ok).toBe(false);
  expect(viewOf(friend).run!.members).toMatchObject([{ alive: false }, { alive: true }]);
});

test('who comes back after a restart, and finds no run, is told so up in the hall', () => {
  const { game, player, pass } = beginRunAlone();
  game.players.delete(player.id);
  // Drops the parties as a restart would, while the player's own record still speaks of a run.
  // That mismatch is what calls for the message.
  game.parties = undefined;
  enter(game, player);
  pass(200);
  expect(player.self.mapId).toBe('sakura-dojo');
  expect(player.self.messages.filter(({ text }) => text.includes('เซิร์ฟเวอร์เปิดใหม่'))).toHaveLength(1);
});
