/*
 * Plays scenes against a simulated game: runs under the school, bouts in the ring, errands by the
 * canal, the road out of the port with its crane, and a lift. A test starts a trial of its own,
 * sets players down with put, sends requests with ask and lets game time go by with pass, which
 * reports whether the condition handed to it came true in that span. Where playing a stage out
 * would take long, a test writes straight into the run, match or campaign object, and the next
 * ticks act on it. Absence is played by marking a page as awaited, by taking the player out of
 * game.players, or by both; the Player object stays in the test's hands, so it can enter again.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { inFightRing } from '../../shared/districts/canal77.ts';
import { CRANE_CAMPAIGN, type CraneCampaignState } from '../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../shared/districts/expansion-route-gate.ts';
import type { DungeonView } from '../../shared/dungeon/dungeon-view.ts';
import { SAKURA_RUN } from '../../shared/dungeon/sakura-run.ts';
import { RULES } from '../../shared/items/rules.ts';
import { rankingActivityValue } from '../../shared/progress/ranking-activity.ts';
import { distance } from '../../shared/world/world.ts';
import { careerOf, practiceOf, roleOf } from '../simulation/careers/career.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { awaken } from '../simulation/dungeon/akuma.ts';
import type { Run } from '../simulation/dungeon/run.ts';
import { campaignOf } from '../simulation/town/campaign.ts';
import { die } from '../simulation/fighting/death.ts';
import { matchView } from '../simulation/fighting/ring.ts';
import { headingTo } from '../simulation/moving/steps.ts';
import type { Player } from '../simulation/game.ts';
import { enter } from '../simulation/town/newcomer.ts';
import { placeOf } from '../simulation/places.ts';
import { mayPassBlockade } from '../simulation/moving/road.ts';
import { arrive, awaitPage } from '../simulation/moving/arrival.ts';
import { warp } from '../simulation/moving/travel.ts';
import { Views } from '../simulation/view.ts';
import { wound } from '../simulation/fighting/wounds.ts';
import { startTrial, type Trial } from '../trial.ts';

/**
 * Game time counts in milliseconds, so a bare number handed to pass, such as 200, is a fraction of
 * a second.
 */
const SECOND = 1000;
const MINUTE = 60 * SECOND;

/**
 * Clears warpProtected after the warp rather than before it, so the flag is false on return
 * whatever the warp did to it.
 */
function put({ game, player }: Trial, mapId: string, x: number, y: number, who = player): void {
  warp(game, who, { mapId, x, y });
  who.self.warpProtected = false;
}

/**
 * An accepted request does not yet mean that the two have met, so this gives the game up to a
 * minute until the interaction names the target. The id doubles as the message when an expectation
 * fails.
 */
function meet(trial: Trial, id: string, who = trial.player): void {
  trial.ask('interact', { target: id }, who);
  expect(
    trial.pass(MINUTE, () => who.self.interaction?.id === id),
    id,
  ).toBe(true);
}

/**
 * The cast hides that self.dungeon can be missing, for example once a player has woken in town. A
 * caller who cannot be sure of a party has to read the result with optional access.
 */
const viewOf = ({ self }: Player): DungeonView => self.dungeon as DungeonView;

/** Kills all enemies of the place. */
function clear({ game, player }: Trial): void {
  // Uses the place of the trial's own player and names that player as the one who deals the
  // damage. A friend who stands by is therefore credited with no kills.
  const place = placeOf(game, player.self);
  // Loops over a copy, so enemies that leave or join the place's list while others fall cannot
  // disturb the loop. Those already at 0 hp are passed over and not struck twice.
  for (const enemy of [...place.enemies]) if (enemy.body.hp > 0) wound(game, place, enemy, 1e6, player);
}

/**
 * Without a name this makes ready the trial's own player, with one it lets a new player join. Both
 * end up on the same tile of the hall, and immortal, so a test about dying has to switch that off
 * again.
 */
function veteran(trial: Trial, name?: string): Player {
  const player = name ? trial.join(name) : trial.player;
  player.self.skills.combat = LEVEL_XP[10]!;
  player.immortal = true;
  put(trial, 'sakura-dojo', 9, 13, player);
  return player;
}

test('a party goes under the school, through three rooms and past the swordmaster, and shares what it wins', () => {
  const trial = startTrial();
  const { game, ask, pass } = trial;
  const leader = veteran(trial);
  const friend = veteran(trial, 'โอม');
  // Only the leader gets a key: one key takes the whole party in, and it is gone once the run has
  // begun.
  receive(leader.self, [mint(game, 'sakuraKey')]);
  pass(200);
  expect(ask('dungeon', { action: 'create' })).toMatchObject({ ok: true });
  expect(viewOf(leader).candidates).toEqual([{ id: friend.id, name: 'โอม' }]);
  ask('dungeon', { action: 'invite', target: friend.id });
  expect(viewOf(friend).invite).toEqual({ leaderName: leader.self.name });
  ask('dungeon', { action: 'accept' }, friend);
  // The friend has accepted the invitation and is still refused, because starting is up to the
  // leader.
  expect(ask('dungeon', { action: 'start' }, friend).ok).toBe(false);
  awaitPage(friend, game.time);
  expect(ask('dungeon', { action: 'start' }).error, 'the key waits for whoever loads their page').toBeDefined();
  // The refused start has cost nothing: as soon as the friend's page reports back, the same
  // request succeeds with the same key.
  ask('arrived', {}, friend);
  expect(ask('dungeon', { action: 'start' })).toMatchObject({ ok: true });
  expect(leader.self.inventory.some(({ type }) => type === 'sakuraKey')).toBe(false);
  expect(friend.self.mapId).toBe(leader.self.mapId);
  // Both stood on one tile in the hall, so the gap has to come from the way the run sets its
  // members down.
  expect(distance(friend.self, leader.self), 'two figures, not one').toBeGreaterThan(0.5);
  const { mapId } = leader.self;
  const chosen = new Views(game).of(leader).autoAttack!.availableTargets!.map(({ key }) => key);
  // The key 'invented' is not among the targets on offer and must be dropped, while the offered
  // ones are stored under the map they belong to.
  ask('autoConsumableSettings', { settings: { targets: { mapId, keys: [...chosen, 'invented'] } } });
  expect(leader.auto.targets).toEqual({ [mapId]: ['walker', 'boss'] });

  const seen = new Set<string>();
  const { waves, seals } = SAKURA_RUN;
  // The condition does the playing: at each check it puts both players in position, picks a route
  // if one is due and kills what is there. It returns false until the boss phase begins, which
  // ends the wait.
  const gone = pass(10 * MINUTE, () => {
    const run = viewOf(leader).run!;
    if (run.phase === 'boss') return true;
    seen.add(run.room!);
    // Among the seals the leader goes to the first circle held for less than holdMs. With holds of
    // 100% and 40% that is index 1. Once none is left, findIndex gives -1, circles[-1] is
    // undefined, and the fallback puts the leader in the circle of the waves.
    const spot =
      run.room === 'seals'
        ? (seals.circles[run.seals!.findIndex((ms) => ms < seals.holdMs)] ?? waves.circle)
        : waves.circle;
    Object.assign(leader.self, spot);
    Object.assign(friend.self, waves.circle);
    // The route is asked for only while none is set, so the request is not repeated once the fork
    // is decided.
    if (run.room === 'fork' && !run.route) ask('dungeon', { action: 'route', route: 'left' });
    clear(trial);
    return false;
  });
  expect(gone).toBe(true);
  expect(seen.size).toBe(3);
  // Enemies die at once here, yet the three rooms together must take at least three times
  // roomMinMs: quick killing does not shorten a room below its least time.
  expect(game.time - campaignStart(viewOf(leader))).toBeGreaterThanOrEqual(3 * SAKURA_RUN.roomMinMs);

  // Waits until the view shows a slash, so that the swordmaster has really begun to fight before
  // clear brings him down.
  expect(pass(MINUTE, () => !!viewOf(leader).run!.slash)).toBe(true);
  clear(trial);
  expect(practiceOf(careerOf(leader), roleOf(leader)).metrics).toMatchObject({
    dungeonKills: expect.any(Number),
    dungeonBossKills: 1,
  });
  // A connection that breaks just as the run is won costs a player no share, and nobody waits for them.
  pass(Math.max(0, campaignStart(viewOf(leader)) + SAKURA_RUN.successAfterMs - 5000 - game.time));
  game.players.delete(friend.id);
  // The friend's line broke five seconds before the mark of successAfterMs, so these ten seconds
  // carry the game about five seconds past it, with the friend still gone.
  pass(10_000);
  expect(leader.self.mapId).toBe('sakura-dojo');
  // Spoils hang on the Player object and not on game.players, so the share of the friend who is
  // gone can still be read. The default covers a player without any.
  const won = [leader, friend].flatMap(({ spoils = [] }) => spoils);
  expect(friend.spoils).not.toHaveLength(0);
  const ranked = [leader, friend].map(({ self }) => rankingActivityValue(self, 'dungeon', game.time));
  expect(ranked, 'whoever only stood by has cleared nothing').toEqual([1, 0]);
  const { pieces, enhanceStone } = SAKURA_RUN.loot;
  // The number of pieces is exact for the party as a whole, not for each member. The boss heart
  // shares the 'sakura' prefix and has to be left out of the count.
  expect(won.filter(({ type }) => type.startsWith('sakura') && type !== 'sakuraBossHeart')).toHaveLength(pieces);
  // A lower bound: the pieces, two more things, and the first entry of enhanceStone as the least
  // number of stones.
  expect(won.length).toBeGreaterThanOrEqual(pieces + 2 + enhanceStone[0]!);
  const before = leader.self.inventory.length;
  // Counted before the claim, so that the check below compares the growth of the bag with what was
  // waiting, whatever the claim does to the spoils.
  const mine = leader.spoils!.length;
  expect(ask('dungeon', { action: 'claim' })).toMatchObject({ ok: true });
  expect(leader.self.inventory).toHaveLength(before + mine);
  expect(leader.self.messages.at(-1), 'read beside the party').not.toHaveProperty('pickups');
  // The places made for the run are gone as well, so a finished run leaves nothing behind in
  // game.places.
  expect([...game.places.keys()].filter((key) => key.startsWith('sakura-run-'))).toEqual([]);
});

/**
 * The view tells only when the run ends, so the start is reckoned back by 1,200,000 ms, which is
 * twenty minutes. With endsAt at 1,500,000 the start is 300,000. It throws if the view has no run.
 */
const campaignStart = ({ run }: DungeonView): number => run!.endsAt - 1_200_000;

test.each([
  ['falls', { hp: 1 }],
  ['is taken by the infection', { infection: 99 }],
])('who %s under the school has no share, and what they lost lies up in the hall', (_how, state) => {
  const trial = startTrial(_how === 'falls' ? undefined : () => 0);
  const { game, player, ask, pass } = trial;
  veteran(trial);
  receive(player.self, [mint(game, 'sakuraKey'), mint(game, 'crowbar'), mint(game, 'food'), mint(game, 'rope')]);
  player.self.coins = 500;
  pass(200);
  ask('dungeon', { action: 'create' });
  ask('dungeon', { action: 'start' });
  // The veteran was made immortal, which would keep the death from coming. The state from the
  // table is written after the start, so that nothing done on the way in can alter it.
  player.immortal = false;
  Object.assign(player.self, { warpProtected: false }, state);
  expect(
    pass(10 * MINUTE, () => {
      // Protection is taken away at each check, since the player must stay open to harm for as
      // long as the wait lasts.
      player.protectedUntil = 0;
      Object.assign(player.self, SAKURA_RUN.waves.circle);
      // Read with optional access, because the view or its run may be missing by the time of a
      // check.
      if (viewOf(player)?.run?.room === 'fork') ask('dungeon', { action: 'route', route: 'right' });
      return !!player.self.dead;
    }),
  ).toBe(true);
  // The only member is out, so the party has to dissolve without anybody asking for it.
  expect(pass(MINUTE, () => !game.parties!.length)).toBe(true);
  expect(player.spoils ?? []).toEqual([]);
  // The list must hold exactly one pile: what was lost is neither left behind in the run's own map
  // nor split up, and the 500 coins are whole.
  expect(game.city.piles).toEqual([expect.objectContaining({ mapId: 'sakura-dojo', coins: 500, owner: player.id })]);
});

/** A player alone in a run under the school. */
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
  // Empties the list of rooms and sets the clock to now, so the run stands at its last stage. The
  // boss is then woken by hand in the place where the player is.
  Object.assign(run!, { rooms: [], index: -1, startedAt: game.time });
  run!.boss = awaken(game, placeOf(game, player.self), run!.id);
  // Sent last, so that the page counts as loaded and a test starts with nobody away.
  ask('arrived');
  return { ...trial, run: run! };
}

test.each([
  ['early', 300],
  ['at the last moment', 1700],
])('whoever loads their page anew %s, alone under the school, finds every blow as it was', (_when, ms) => {
  const { game, player, ask, pass, run } = beforeAkuma();
  const { body } = run.boss!.enemy;
  expect(pass(MINUTE, () => body.action?.type === 'sakuraSkill')).toBe(true);
  pass(ms);
  // Measures three moments against the present: the coming strike, the start of the run and the
  // next special. Differences are needed because the moments themselves are pushed on while the
  // page loads.
  const left = (): number[] =>
    [body.action!.strikeAt!, run.startedAt, run.boss!.enemy.specialAt].map((at) => at - game.time);
  const before = left();
  awaitPage(player, game.time);
  pass(15_000);
  ask('arrived');
  pass(100);
  // The 15 seconds of loading count for nothing. After the 100 ms that follow, strike and special
  // are 100 ms nearer, so a strike that was 1,400 ms off is now 1,300 ms off. The start lies
  // exactly as far back as before.
  expect(left().map((rest, i) => before[i]! - rest)).toEqual([100, 0, 100]);
  Object.assign(player, { immortal: false });
  // Standing on the swordmaster's own spot puts the player within reach, and the huge hp lets them
  // outlive the blow.
  Object.assign(player.self, { x: body.x, y: body.y, maxHp: 1e6, hp: 1e6 });
  // An event without a skill becomes the text 'undefined', which does not match the prefix, so
  // such events need no check of their own.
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
  // Run again at each check, since either side may have moved. The player stands 1 below him and
  // the friend 1.2, which keeps the order of distance the same.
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
  // With a friend still there the blow is neither put off nor begun afresh: it keeps the same 'at'
  // through the leader's 300 ms away. Alone, the moments would have been pushed on.
  expect(body.action).toMatchObject({ type: 'sakuraSkill', at });
  expect(pass(2 * SECOND, struck)).toBe(true);
});

test('the last to fall under the school lies there until they wake in town', () => {
  const { game, player, pass } = beforeAkuma();
  const seen = new Set<string>();
  const { mapId } = player.self;
  die(game, player);
  // The map is noted before the test for waking, so the place where the player wakes is in the set
  // too.
  expect(pass(MINUTE, () => (seen.add(player.self.mapId), !player.self.dead))).toBe(true);
  // A set keeps the order of insertion, so this proves the path: from the run straight to the
  // shelter, with no stop in the hall.
  expect([...seen]).toEqual([mapId, 'shelter']);
  pass(100);
  expect([game.parties, game.places.has(`${mapId}|0`)]).toEqual([[], false]);
});

/** A player who leads a friend through a run under the school. */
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
  // Both pages report back after the start, so neither player still counts as loading when a test
  // begins.
  for (const one of [player, friend]) ask('arrived', {}, one);
  return { ...trial, friend };
}

/** Brings the running run to where the next tick wins it. */
function winNow({ game }: Trial): void {
  const { run } = game.parties![0]!;
  // Index 3 lies past the last of three rooms, and the start is moved back by successAfterMs, so
  // the time needed has already gone by.
  Object.assign(run!, { index: 3, startedAt: game.time - SAKURA_RUN.successAfterMs });
  // The place is looked up by the run's own map and not through the trial's player, who may be out
  // of the game when this is called.
  run!.boss = awaken(game, placeOf(game, { mapId: run!.mapId, x: 0, y: 0 }), run!.id);
  run!.boss.enemy.body.hp = 0;
}

/** Closes a player's page, and opens it again. */
function leave({ game }: Trial, player: Player): void {
  // Marks the page as awaited first and only then removes the player, so the absence is known to
  // the game from this moment on.
  awaitPage(player, game.time);
  game.players.delete(player.id);
}

function comeBack({ game, ask, pass }: Trial, player: Player): void {
  enter(game, player);
  ask('arrived', {}, player);
  // A few ticks go by, so that the run or the hall has taken the player in before a test looks at
  // them.
  pass(200);
}

test.each([
  [30 * SECOND, 'in the run'],
  [5 * MINUTE, 'in the run'],
  [11 * MINUTE, 'out of it'],
])('who is away from a run of their own for %d ms is %s', (ms, where) => {
  const trial = beforeAkuma();
  const { game, player, pass, run } = trial;
  // Falls as time counts against the run and stays level while it is held. That makes it the
  // measure of whether an absence was charged.
  const left = (): number => run.startedAt - game.time;
  // Only the seal has yet to open.
  clear(trial);
  pass(200);
  const before = left();
  leave(trial, player);
  pass(ms);
  comeBack(trial, player);
  if (where === 'in the run') {
    expect(player.self.mapId).toBe(run.mapId);
    // After five minutes away, less than one second may have been charged, which leaves room for
    // the short waits before and after the absence.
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
  // One second short of leadMs the absent player still leads. The two seconds that follow end one
  // second past it, and the lead has moved, though the first member still counts as alive.
  pass(SAKURA_RUN.leadMs - SECOND);
  expect(viewOf(friend).run!.leader).toBe(player.id);
  pass(2 * SECOND);
  expect(viewOf(friend).run).toMatchObject({ leader: friend.id, members: [{ alive: true, away: true }, {}] });
  winNow(trial);
  pass(200);
  comeBack(trial, player);
  for (const one of [player, friend]) {
    expect(viewOf(one).rewards.length).toBeGreaterThan(1);
    expect(one.self.mapId).toBe('sakura-dojo');
    // Exactly one message about the reward each, so coming back does not announce it a second
    // time.
    expect(one.self.messages.filter(({ text }) => text.includes('รางวัล'))).toHaveLength(1);
  }
});

test.each(['waves', 'fork'] as const)('in the room "%s" a party goes on without a leader who does nothing', (room) => {
  const { game, friend, ask, pass } = beginRunTogether();
  const { run } = game.parties![0]!;
  // Puts the room under test first, so the party meets it at once. The leader sends nothing from
  // here on.
  Object.assign(run!, { rooms: [room, 'seals', 'seals'] });
  Object.assign(friend.self, SAKURA_RUN.waves.circle);
  // The friend plays the active member: keys that move nobody and a wish for the route. The room
  // counts as under way once run.waves is set.
  const goesOn = (): boolean => {
    ask('keys', { x: 0, y: 0 }, friend);
    ask('dungeon', { action: 'route', route: 'left' }, friend);
    return !!run!.waves;
  };
  // The two spans bracket the patience of the room: not yet after 50 seconds, but by 70 seconds
  // the party goes on without its leader.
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
  // The absence is split in two. For 21 seconds the page is awaited for 10.5 and the line is gone
  // for another 10.5; for half a second the page is back after 250 ms.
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
  game.players.delete(player.id);
  pass(SECOND);
  // The line goes one second after winNow, and the lead passes to the friend. In the test before,
  // the leader goes more than five seconds after the win, and the party ends instead.
  expect(viewOf(friend)).toMatchObject({ party: { leader: friend.id } });
});

test('nobody is missed while everybody is away', () => {
  const trial = beginRunTogether();
  const { player, friend, pass } = trial;
  // Time counts against the friend only while somebody is there to miss them. Half of the limit
  // passes before the leader goes, the double span with both away adds nothing, and the next
  // quarter makes three quarters. The last quarter, with the 200 ms inside comeBack, goes just
  // over the limit.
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

test('what a friend laid down under the school is found up in the hall', () => {
  const { game, player, friend, ask, pass } = beginRunTogether();
  const gift = mint(game, 'medkit');
  receive(player.self, [gift]);
  expect(ask('drop', { itemId: gift.id }).ok).toBe(true);
  // The gift lies on the floor of the run when both go. It must turn up in the hall as the same
  // item, in a single pile.
  for (const one of [player, friend]) ask('dungeon', { action: 'leave' }, one);
  pass(100);
  expect(game.city.piles).toMatchObject([{ mapId: 'sakura-dojo', items: [gift] }]);
});

test('who is away for too long reads why they are out of the run, while their friend fights on', () => {
  const { game, player, friend, pass } = beginRunTogether();
  game.players.delete(friend.id);
  // Just 200 ms over the limit, so this also holds the limit itself in place.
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
  friend.awaySince = game.time;
  pass(SAKURA_RUN.disconnectMs - 5000);
  friend.expectedAt = game.time;
  // The absence comes to disconnectMs plus four seconds, which would be too long. The friend stays
  // in because their page was expected again five seconds before the limit ran out.
  pass(9000);
  enter(game, friend);
  pass(200);
  expect(friend.self.mapId).toBe(player.self.mapId);
  expect(viewOf(friend).run!.members).toMatchObject([{ alive: true }, { alive: true }]);
});

test('who falls under the school and wakes in town is rid of the party, while the others go on', () => {
  const { game, player, friend, ask, pass } = beginRunTogether();
  die(game, player);
  pass(200);
  // Right after the death the fallen player still sees the run. The view goes only once they have
  // woken in town, and then there is no party left to leave.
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
  // Plays the restart: the game knows no parties any more, while the player still carries the map
  // of the lost run.
  game.parties = undefined;
  enter(game, player);
  pass(200);
  expect(player.self.mapId).toBe('sakura-dojo');
  expect(player.self.messages.filter(({ text }) => text.includes('เซิร์ฟเวอร์เปิดใหม่'))).toHaveLength(1);
});

test('three favours for the people of the canal', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  player.immortal = true;
  // Goes through one favour from start to end. The last argument is the map where the receiver
  // stands, and the player is set down there only if it differs from the canal.
  const favour = (questId: string, giver: string, goal: string, turnIn: string, map = 'canal77'): void => {
    put(trial, 'canal77', 12, 13);
    meet(trial, giver);
    expect(ask('canal77', { action: 'accept', questId }), questId).toMatchObject({ ok: true });
    ask('interact', { target: goal });
    // The errand is empty again once the player has been to the goal, and only then is there
    // something to hand in.
    pass(MINUTE, () => !player.errand);
    if (map !== 'canal77') put(trial, map, 10, 17);
    meet(trial, turnIn);
    expect(ask('canal77', { action: 'submit', questId }), questId).toMatchObject({ ok: true });
  };
  put(trial, 'canal77', 12, 13);
  meet(trial, 'canal77-phak');
  // The repair is refused at first and accepted below, after the other two favours are done. The
  // same giver is met both times, so it is the order of favours that counts.
  expect(ask('canal77', { action: 'accept', questId: 'canal77-repair' }).ok).toBe(false);
  favour('canal77-light', 'canal77-bunsong', 'canal77-win', 'canal77-bunsong');
  favour('canal77-medicine', 'canal77-win', 'canal77-medical-crate', 'fight77-rin', 'fight77');
  favour('canal77-repair', 'canal77-phak', 'canal77-parts-crate', 'canal77-phak');
  // Handing in the same favour again is refused, so its reward cannot be had twice.
  expect(ask('canal77', { action: 'submit', questId: 'canal77-repair' }).ok).toBe(false);
  expect(player.self.skills.combat).toBeGreaterThanOrEqual(200);
});

/** Puts two players into the ring: the trial's own, and the returned one. */
function challenge(trial: Trial, loadingMs = 0): Player {
  const blue = trial.join('เพลิง');
  for (const player of [trial.player, blue]) {
    put(trial, 'fight77', 8, 17, player);
    meet(trial, 'fight77-sing', player);
    // Both get the same facing on purpose, so a later check can tell that the ring itself has
    // turned them towards each other.
    player.self.facing = 2;
    expect(trial.ask('fight77', { action: 'join' }, player)).toMatchObject({ ok: true });
    // Passes after each of the two joins: the first waits this long for a rival, and the match
    // runs this long once the second is in.
    trial.pass(loadingMs);
  }
  return blue;
}

test('two fight in the ring until one of them is down, and both walk out whole', () => {
  const trial = startTrial();
  const { game, ask, pass } = trial;
  const blue = challenge(trial);
  expect(matchView(game, 'fight77')).toMatchObject({
    status: 'countdown',
    fighters: [{ name: 'มะลิ' }, { name: 'เพลิง' }],
  });
  for (const [self, rival] of [[trial.player.self, blue.self] as const, [blue.self, trial.player.self] as const])
    expect(self.facing, 'nobody sees behind their back').toBeCloseTo(headingTo(self, rival));
  expect(pass(11 * SECOND, () => game.match?.status === 'active')).toBe(true);
  expect(blue.self.interaction, 'the counter covers the ring').toBeNull();
  // Kept from before the fight, to show that whoever goes down in the ring loses nothing from
  // their bag.
  const items = blue.self.inventory;
  // Only the trial's own player strikes, and the rival never answers, so the winner is certain.
  expect(
    pass(2 * MINUTE, () => {
      ask('attack');
      return game.match?.status === 'finished';
    }),
  ).toBe(true);
  expect(game.match).toMatchObject({ winner: 'มะลิ' });
  expect(blue.self).toMatchObject({ hp: blue.self.maxHp, inventory: items });
  expect(blue.self.dead).toBeFalsy();
  expect(pass(MINUTE, () => !game.match)).toBe(true);
});

test.each([
  ['stays away', 120, [16]],
  ['comes and goes', 120, [8, 8]],
  ['is away when the round ends', 8, [10]],
])('who is ahead in the ring and %s has lost', (_how, roundSeconds, absences) => {
  const trial = startTrial();
  const { game, player: red, ask, pass } = trial;
  const blue = challenge(trial);
  pass(11 * SECOND, () => game.match?.status === 'active');
  for (const player of [red, blue]) ask('arrived', {}, player);
  // One hit that costs the rival hp is enough to put red ahead, so a loss below can only come from
  // being away.
  pass(5 * SECOND, () => (ask('attack'), blue.self.hp < blue.self.maxHp));
  // Sets the end of the round by hand. 120 seconds outlast the absences, while 8 seconds run out
  // in the middle of one that lasts 10.
  game.match!.until = game.time + roundSeconds * SECOND;
  // Absences add up: two of 8 seconds lose the fight just as one of 16 does, although red comes
  // back in between.
  for (const seconds of absences) {
    awaitPage(red, game.time);
    game.players.delete(red.id);
    expect(ask('attack', {}, blue).error).toContain('กำลังกลับเข้าลาน');
    pass(seconds * SECOND);
    enter(game, red);
    ask('arrived');
  }
  expect(game.match).toMatchObject({ status: 'finished', winner: 'เพลิง' });
});

test('a page that loads slowly loses no fight in the ring, and hides nobody twice', () => {
  const trial = startTrial();
  const { game, player: red, pass } = trial;
  challenge(trial);
  pass(11 * SECOND);
  // Loads red's page for the given seconds. The first five pass in silence, then the page is
  // expected and gives a sign at each check. The condition returns false so that the whole span
  // goes by.
  const loadAnew = (seconds: number): void => {
    awaitPage(red, game.time);
    pass(5 * SECOND);
    red.expectedAt = game.time;
    pass((seconds - 5) * SECOND, () => {
      red.heardAt = game.time;
      awaitPage(red, game.time);
      return false;
    });
    arrive(red, game.time);
    pass(SECOND);
  };
  loadAnew(30);
  expect(game.match!.status).toBe('active');
  // The long load of 30 seconds was forgiven, but that works once: a second load of only 6 seconds
  // ends the fight in the rival's favour.
  loadAnew(6);
  expect(game.match).toMatchObject({ status: 'finished', winner: 'เพลิง' });
});

test('whoever waits for a rival keeps their place while the page loads', () => {
  const trial = startTrial();
  // The first player waits 18 seconds, longer than the 16 that lose a fight elsewhere in these
  // tests. After the second join another 18 seconds go by, which is more than the countdown needs.
  challenge(trial, 18 * SECOND);
  expect(trial.game.match!.status).toBe('active');
});

test('two who are gone from the ring together have both not won', () => {
  const trial = startTrial();
  const { game, player: red, pass } = trial;
  const blue = challenge(trial);
  pass(11 * SECOND);
  for (const { id } of [red, blue]) game.players.delete(id);
  pass(16 * SECOND);
  expect(game.match).toMatchObject({ status: 'finished', reason: expect.stringContaining('หลุดเกม') });
  expect(game.match!.winner).toBeUndefined();
});

test.each([
  ['waiting alone', 1, false],
  ['in the middle of a fight', 2, false],
  ['as the server opens anew', 2, true],
])('who leaves the ring %s finds themselves outside the fence', (_when, fighters, restarted) => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  const friend = trial.join('เพลิง');
  // The slice decides who joins: one fighter waits alone, two have a match.
  for (const fighter of [player, friend].slice(0, fighters)) {
    put(trial, 'fight77', 8, 17, fighter);
    meet(trial, 'fight77-sing', fighter);
    fighter.self.hp = 5;
    ask('fight77', { action: 'join' }, fighter);
    // Joining by itself does not heal, so a higher hp further down must come from the fight having
    // taken place.
    expect(fighter.self.hp).toBe(5);
  }
  pass(11 * SECOND);
  game.players.delete(player.id);
  // For a restart the match is dropped and game.run gets another value, so there is nothing left
  // to end. Otherwise 16 seconds pass, enough for the absence to lose the fight.
  if (restarted) Object.assign(game, { match: undefined, run: 'next-' });
  else pass(16 * SECOND);
  enter(game, player);
  pass(SECOND);
  expect(inFightRing(player.self)).toBe(false);
  expect(player.self.hp > 50, 'only a fight makes whole').toBe(fighters > 1);
  meet(trial, 'fight77-sing');
  // Joining again must work, which shows that no old place in the ring is still held for this
  // player.
  expect(ask('fight77', { action: 'join' })).toMatchObject({ ok: true });
});

test('who waits in the ring can give up with its host, over the fence', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  put(trial, 'fight77', 8, 17);
  meet(trial, 'fight77-sing');
  ask('fight77', { action: 'join' });
  expect(player.self).toMatchObject({ interaction: { id: 'fight77-sing' }, canal77: { participant: true } });
  ask('closeInteraction');
  meet(trial, 'fight77-sing');
  // Meeting the host a second time happens from inside: the player has not been led out of the
  // ring to reach him.
  expect(inFightRing(player.self)).toBe(true);
  expect(ask('fight77', { action: 'surrender' })).toMatchObject({ ok: true });
  pass(SECOND);
  expect(inFightRing(player.self)).toBe(false);
});

test.each(['npc-port-guard', 'npc-port-prou', 'gate-port-latkrabang'])(
  'everybody opens the road out of the port for themselves, whoever is met first: %s, five kills, and the mechanic',
  (first) => {
    const trial = startTrial();
    const { game, player, ask, pass } = trial;
    // Tries the gate and tells whether the player got through within 20 seconds. A refusal leaves
    // its reason as the player's last message, which toldOfProu reads.
    const leave = (): boolean => {
      ask('interact', { target: 'gate-port-latkrabang' });
      return pass(20 * SECOND, () => player.self.mapId === 'latkrabang');
    };
    const toldOfProu = (): boolean => player.self.messages.at(-1)!.text.includes('ช่างพราว');
    player.immortal = true;
    player.self.skills.combat = LEVEL_XP[10]!;
    put(trial, 'port', 6.5, 28.5);
    if (first === 'gate-port-latkrabang') expect(leave()).toBe(false);
    else meet(trial, first);
    expect(toldOfProu()).toBe(true);
    ask('closeInteraction');
    clear(trial);
    // The order in the array matters: the gate is tried first, and then the message that this very
    // attempt has left is read. The kills alone do not open the road.
    expect([leave(), toldOfProu()]).toEqual([false, true]);
    meet(trial, 'npc-port-prou');
    // Without sharedRoad there is no common campaign to show, and the road opens for this player
    // alone.
    expect(new Views(game).of(player).expansionCommunity).toBeUndefined();
    expect(leave()).toBe(true);
  },
);

test('the crane of the port is repaired by all, and then the road is open to the strong', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  // Must be set before the campaign is asked for, since it is what makes the road a common matter
  // here.
  game.sharedRoad = true;
  // A player who opened the road on their own has to wait for the crane like everybody else.
  player.self.quest = { [EXPANSION_ENTRY.questId]: { inspected: true, threatsCleared: 5, opened: true } };
  player.immortal = true;
  player.self.skills.combat = LEVEL_XP[10]!;
  put(trial, 'port', 6.5, 28.5);
  meet(trial, 'npc-port-guard');
  const campaign = campaignOf(game)!;
  expect(campaign.phase).toBe('secure');
  // The points are written in directly, and the next ticks move the campaign on. Materials and
  // work units are filled in the same way below.
  campaign.secure = CRANE_CAMPAIGN.securePoints;
  pass(200);
  meet(trial, 'npc-port-prou');
  receive(
    player.self,
    Array.from({ length: 12 }, () => mint(game, 'scrap')),
  );
  // Reads the revision afresh at each call, because a donation may change it between two requests.
  const give = (amount: number) =>
    ask('expansionCommunity', { action: 'donate', revision: campaign.revision, itemType: 'scrap', amount });
  // The player holds 12 pieces, so it is not a lack of scrap that gets 11 refused. Ten go through,
  // and the refused request has added nothing to the count.
  expect([give(11).ok, give(10).ok, campaign.donated.scrap]).toEqual([false, true, 10]);

  // A copy, so that later changes to the donations cannot reach the shared constant.
  campaign.donated = { ...CRANE_CAMPAIGN.materials };
  pass(200);
  expect(ask('expansionCommunity', { action: 'work' })).toMatchObject({ ok: true });
  expect(pass(2 * MINUTE, () => campaign.work === 1)).toBe(true);
  campaign.work = CRANE_CAMPAIGN.workUnits;
  expect(
    pass(20 * MINUTE, () => {
      clear(trial);
      return campaign.phase === 'lifting';
    }),
  ).toBe(true);
  expect(campaign.defend).toBeGreaterThanOrEqual(CRANE_CAMPAIGN.defendPoints);
  // Winning the defence is not enough: while the crane is still lifting, the road stays shut even
  // for a strong player.
  expect(mayPassBlockade(game, player)).toBe(false);
  expect(pass(6 * MINUTE, () => campaign.phase === 'open')).toBe(true);
  const beginner = trial.join('หน่อย');
  put(trial, 'port', 2.4, 30, beginner);
  ask('interact', { target: 'gate-port-latkrabang' }, beginner);
  expect(pass(MINUTE, () => !!beginner.self.messages.length)).toBe(true);
  expect(beginner.self.messages.at(-1)!.text).toContain(`Lv.${CRANE_CAMPAIGN.minimumEntryLevel}`);
  ask('interact', { target: 'gate-port-latkrabang' });
  expect(pass(MINUTE, () => player.self.mapId === 'latkrabang')).toBe(true);

  // A spawn beyond the road, to see where somebody wakes once the road has closed again.
  player.self.spawn = { mapId: 'bangphlat-G-inside', x: 10, y: 10 };
  campaign.closesAt = game.time;
  expect(pass(MINUTE, () => campaign.phase === 'closed')).toBe(true);
  const wakeAfterDyingIn = (mapId: string): string => {
    put(trial, mapId, 10, 10);
    die(game, player);
    pass(MINUTE, () => !player.self.dead);
    return player.self.mapId;
  };
  // The spawn still holds after a death in latkrabang, but after one in quarantine the player
  // wakes in the shelter. The two deaths happen one after the other, in the order of the list.
  expect(['latkrabang', 'quarantine'].map(wakeAfterDyingIn)).toEqual(['bangphlat-G-inside', 'shelter']);
  put(trial, 'port', 6.5, 28.5);
  meet(trial, 'npc-port-guard');
  // The campaign is asked for again instead of using the constant from above, since meeting the
  // guard has begun a new round.
  expect(campaignOf(game)).toMatchObject({ phase: 'secure', secure: 0, donated: {} });
});

/** A player at the crane who has just begun a round of repairs. */
function repairing(): Trial & { campaign: CraneCampaignState } {
  const trial = startTrial();
  trial.game.sharedRoad = true;
  trial.player.immortal = true;
  const campaign = campaignOf(trial.game)!;
  campaign.phase = 'repair';
  put(trial, 'port', 6.5, 28.5);
  meet(trial, EXPANSION_ENTRY.engineerId);
  trial.ask('expansionCommunity', { action: 'work' });
  // Twenty seconds of the round are done when a test takes over, which the sums on the remaining
  // time rely on.
  trial.pass(20 * SECOND);
  return { ...trial, campaign };
}

test('a round of repairs waits for whoever comes back soon, and is given away after that', () => {
  const { game, player, pass, setClock, campaign } = repairing();
  const leave = (): void => {
    awaitPage(player, game.time);
    game.players.delete(player.id);
  };
  leave();
  pass(100 * SECOND);
  setClock(60 * MINUTE);
  enter(game, player);
  arrive(player, game.time);
  player.immortal = true;
  // The round takes a minute of presence. 20 seconds before leaving and 39 after coming back make
  // 59, and the next two bring it to 61. The 100 seconds away count for nothing.
  pass(39 * SECOND);
  expect(campaign.work).toBe(0);
  pass(2 * SECOND);
  expect([campaign.work, player.self.messages.at(-1)!.kind]).toEqual([1, 'good']);

  // Gives the player a round by hand that has one more minute to go. They stay away just over two
  // minutes, so it is withdrawn and the work stays at 1.
  campaign.workers = { [player.id]: game.time + MINUTE };
  leave();
  pass(2 * MINUTE + SECOND);
  expect([campaign.work, campaign.workers]).toEqual([1, {}]);
  expect(player.self.messages.at(-1)!.text).toContain('หายไปเกิน 2 นาที');
});

test.each<[string, (trial: ReturnType<typeof repairing>) => void, string]>([
  ['dies', ({ game, player }) => die(game, player), 'คุณล้มลง'],
  ['walks away', ({ player }) => Object.assign(player.self, { x: 30 }), 'เดินออก'],
  ['is there as others finish', ({ campaign }) => (campaign.work = CRANE_CAMPAIGN.workUnits), 'ซ่อมเครนเสร็จแล้ว'],
])('whoever repairs the crane and %s reads so', (_, happen, text) => {
  const trial = repairing();
  // Each case ends the round in another way. The ticks after it must take the worker off the list
  // and leave the matching reason as the last message.
  happen(trial);
  trial.pass(200);
  expect(trial.campaign.workers).toEqual({});
  expect(trial.player.self.messages.at(-1)!.text).toContain(text);
});

test('the rest of the wave leaves both channels once enough have fallen, and what the dead have left stays', () => {
  const trial = startTrial();
  const { game, player, join, pass } = trial;
  game.sharedRoad = true;
  const friend = join('โอม');
  // The friend is on the same map but in another channel, so the two see separate sets of enemies.
  friend.self.channel = 2;
  for (const who of [player, friend]) {
    who.immortal = true;
    put(trial, 'port', 12, 29, who);
    arrive(who, game.time);
  }
  const campaign = campaignOf(game)!;
  Object.assign(campaign, { phase: 'defend', waves: 1 });
  pass(SECOND);
  const raiders = () =>
    [player, friend].map(
      ({ self }) => placeOf(game, self).enemies.filter(({ body }) => body.expansionCommunityWave).length,
    );
  expect(raiders()).toEqual([12, 12]);
  // Fills the list of the fallen with made-up ids up to one short of the wave size, so that a
  // single real kill is enough.
  campaign.defenseWaveIds = Array.from({ length: CRANE_CAMPAIGN.waveSize - 1 }, (_, i) => `${i}`);
  const last = placeOf(game, player.self).enemies.find(({ body }) => body.expansionCommunityWave)!;
  wound(game, placeOf(game, player.self), last, 1e6, player);
  pass(200);
  // The kill happened in one channel, and yet the raiders are gone from both. The one pile left
  // belongs to the player who made the kill.
  expect([campaign.phase, ...raiders()]).toEqual(['lifting', 0, 0]);
  expect(game.city.piles).toMatchObject([{ owner: player.id }]);
});

test('the lift takes those along who stay in it', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  put(trial, 'bangphlat-3-inside', 15.4, 2.5);
  meet(trial, 'lift-bangphlat-3');
  const ride = () => ask('service', { target: 'lift-bangphlat-3', action: 'floor', floor: 'G' });
  expect(ride()).toMatchObject({ ok: true });
  // The request only sets the lift going: the player is still upstairs, and a second request is
  // refused during the ride.
  expect(player.self.mapId).toBe('bangphlat-3-inside');
  expect(ride().ok).toBe(false);
  expect(pass(5 * SECOND, () => player.self.mapId === 'bangphlat-G-inside')).toBe(true);
  expect(player.self.liftTravel).toBeUndefined();
});
