/*
 * Plays radio rescues through the commands a page would send, in a trial game whose time the tests
 * move on by hand. The helpers put a player before a board and then do what the current stage
 * asks, over and over, until the place no longer holds the round. The tests look at the results
 * through the page's view, the player's radio record and the round itself. Some set the stage or a
 * member's deeds directly and then call the simulation, to reach one situation without playing up
 * to it.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { RADIO_BOARDS, RADIO_MISSIONS, RADIO_REASONS, RADIO_RESCUE } from '../../../shared/careers/radio-rescue.ts';
import type { RadioRescueView } from '../../../shared/types/radio.ts';
import { mintMany, receive } from '../../simulation/goods/bag.ts';
import { practiceOf, roleOf } from '../../simulation/careers/career.ts';
import { finishRound, radioOf } from '../../simulation/careers/radio/finish.ts';
import { memberOf } from '../../simulation/careers/radio/membership.ts';
import { patternOf, type Round } from '../../simulation/careers/radio/record.ts';
import { beginStage, pointsOf } from '../../simulation/careers/radio/stages.ts';
import { radioView } from '../../simulation/careers/radio/view.ts';
import type { Player } from '../../simulation/game.ts';
import { placeOf } from '../../simulation/places.ts';
import { arrive, awaitPage } from '../../simulation/moving/arrival.ts';
import { warp } from '../../simulation/moving/travel.ts';
import { die } from '../../simulation/fighting/death.ts';
import { wound } from '../../simulation/fighting/wounds.ts';
import { distance } from '../../../shared/world/world.ts';
import type { ActionOf } from '../../../shared/types/commands.ts';
import { startTrial, type Trial } from '../../trial.ts';

const radio = ({ ask }: Trial, action: ActionOf<'radioRescue'>, fields = {}, who?: Player) =>
  ask('radioRescue', { action, ...fields }, who);
const viewOf = ({ game, player }: Trial, who = player): RadioRescueView => radioView(game, who);

/** Puts an experienced player who can't be hurt before a mission's radio. */
function goToBoard(trial: Trial, missionId: string, who = trial.player): void {
  who.immortal = true;
  // Enough combat XP for the standard and veteran tiers, which turn a fresh player away in the
  // last test.
  who.self.skills.combat = LEVEL_XP[9]!;
  warp(trial.game, who, RADIO_BOARDS[RADIO_MISSIONS[missionId]!.mapId]!);
  who.protectedUntil = 0;
  trial.pass(200);
}

/** Does for a moment what the current stage asks for. */
function help(trial: Trial, round: Round, player = trial.player): void {
  const { game, ask, pass } = trial;
  const { self } = player;
  const place = placeOf(game, self);
  const fight = (): void => {
    // Loops over a copy, so that a foe taken off the list by its death can't make the loop skip
    // the next one.
    for (const foe of [...place.enemies])
      if (round.threats.ids.includes(foe.body.id) && foe.body.hp > 0) wound(game, place, foe, 1e6, player);
  };
  fight();
  if (patternOf(round) === 'escort') {
    // An escort has no point to work at: the player is set onto the one escorted and holds a key
    // for 100 ms. Doing so again at each call keeps the two together.
    Object.assign(self, { x: round.asset!.x, y: round.asset!.y });
    ask('keys', { x: 1, y: 0 }, player);
    pass(100);
    return;
  }
  const objective = viewOf(trial, player).objectives!.find(({ active }) => active);
  // With no active objective, or where foes are to be beaten, the fight above was all there is to
  // do. A second goes by so that the round can move on.
  if (!objective || patternOf(round) === 'disrupt') return void pass(1000);
  Object.assign(self, { x: objective.x, y: objective.y });
  // If the stage requires no item, nothing in the bag matches and the work is asked for without an
  // item id.
  const item = self.inventory.find(({ type }) => type === round.stages[round.stage]!.requiredItem);
  const work = { objective: objective.id, itemId: item?.id };
  expect(radio(trial, 'work', work, player), objective.name).toMatchObject({ ok: true });
  const { id } = player;
  // Waits until the work is cleared, the place drops the round, or 40 steps of 100 ms have passed,
  // which is four seconds. The foes are beaten again before each step, as new ones may have come
  // meanwhile.
  for (let i = 0; i < 40 && place.radio === round && memberOf(round, id)!.work; i += 1) {
    fight();
    pass(100);
  }
}

test.each(Object.keys(RADIO_MISSIONS))('%s can be finished by somebody who does its work', (missionId) => {
  const trial = startTrial();
  const { game, player } = trial;
  goToBoard(trial, missionId);
  // Stages may require an item, and work without it is refused, so the bag is filled before the
  // start.
  receive(player.self, mintMany(game, ['bandage', 'bandage', 'food', 'scrap', 'scrap', 'scrap']));
  expect(radio(trial, 'start', { missionId, tier: 'scout' })).toMatchObject({ ok: true });
  const place = placeOf(game, player.self);
  // Held on to here because the place lets go of the round at its end, while its stages are still
  // counted below.
  const round = place.radio!;
  for (let i = 0; i < 900 && place.radio; i += 1) help(trial, round);

  expect(radioOf(player)).toMatchObject({
    lastResult: { status: 'complete' },
    pending: { count: 1, coins: 60, combatXp: 80 },
  });
  // Each disrupt stage must leave one mark in the career's metrics. A mission without such a stage
  // may have no metric at all, which counts as 0.
  const fought = round.stages.filter(({ pattern }) => pattern === 'disrupt').length;
  expect(practiceOf(player.career!, roleOf(player)).metrics?.fieldDisrupt ?? 0).toBe(fought);
  expect(viewOf(trial)).toMatchObject({ available: false, run: undefined, readyAt: expect.any(Number) });
  // The reward is refused out in the field and has to be fetched in the shelter.
  expect(radio(trial, 'claim').error).toContain('เขตปลอดภัย');
  warp(game, player, { mapId: 'shelter', x: 13.5, y: 7 });
  // Noted before the claim, so that only the gain is compared. The second claim, in the list
  // below, must fail because the first one used the reward up.
  const coins = player.self.coins;
  expect(radio(trial, 'claim').ok).toBe(true);
  expect([player.self.coins - coins, radio(trial, 'claim').ok]).toEqual([60, false]);
});

test.each(Object.keys(RADIO_MISSIONS))('%s pays all who share its work, and nobody who does none', (missionId) => {
  // Teams of two, three and four in which everybody works, then a team of four with one idler.
  for (const [workers, idlers] of [[2, 0] as const, [3, 0] as const, [4, 0] as const, [3, 1] as const]) {
    const trial = startTrial();
    const { game, player, join } = trial;
    const team = [player, ...Array.from({ length: workers + idlers - 1 }, (_, i) => join(`เพื่อน ${i}`))];
    for (const member of team) {
      goToBoard(trial, missionId, member);
      receive(member.self, mintMany(game, ['bandage', 'bandage', 'food', 'scrap', 'scrap', 'scrap', 'scrap']));
    }
    // The player stands first in the team, so the round is started before the others try to join
    // it.
    for (const member of team) radio(trial, member === player ? 'start' : 'join', { missionId, tier: 'scout' }, member);
    const place = placeOf(game, player.self);
    const round = place.radio!;
    expect(round.members).toHaveLength(team.length);
    for (let i = 0; i < 900 && place.radio; i += 1) {
      // Picks the worker with the least work so far, which spreads the pieces evenly. The slice
      // leaves out the idlers, who joined last, and is a copy, so sorting it doesn't disturb the
      // order of the round's members.
      const [next] = round.members.slice(0, workers).sort((a, b) => a.deeds.work - b.deeds.work);
      // A delivery has to be done by whoever holds the cargo, as work by others is refused there.
      // In other stages the turn goes to the one picked above.
      help(trial, round, game.players.get((patternOf(round) === 'delivery' && round.cargo?.owner) || next!.id));
    }
    // Workers come first in the team, so with three of them and one idler the answer must be true,
    // true, true, false.
    const paid = team.map((member) => !!radioOf(member).pending);
    expect(paid, `${workers} who work, ${idlers} who don’t`).toEqual(team.map((_, i) => i < workers));
  }
});

test('beside the one who carries the code, every second piece of the rest is enough', () => {
  const trial = startTrial();
  const { game, player, join } = trial;
  const friend = join('เพื่อน');
  for (const [who, action] of [[player, 'start'] as const, [friend, 'join'] as const]) {
    goToBoard(trial, 'streetCourier', who);
    radio(trial, action, { missionId: 'streetCourier', tier: 'scout' }, who);
  }
  const place = placeOf(game, player.self);
  const round = place.radio!;
  // The player does the first piece of the signal stage, while its progress is still 0, and all of
  // the other stages. The friend steps in just for the rest of the signal.
  for (let i = 0; i < 900 && place.radio; i += 1)
    help(trial, round, patternOf(round) === 'signal' && round.progress ? friend : player);
  expect([player, friend].map((one) => !!radioOf(one).pending)).toEqual([true, true]);
});

test('a team works together, hands its cargo on, and whoever leaves has nothing of it', () => {
  const trial = startTrial();
  const { player, join, pass } = trial;
  const friend = join('ก้อง');
  for (const who of [player, friend]) goToBoard(trial, 'streetCourier', who);
  // Nobody has started a round yet, so there is nothing to join, although both stand at the board.
  expect(radio(trial, 'join', {}, friend).ok).toBe(false);
  radio(trial, 'start', { missionId: 'streetCourier', tier: 'veteran' });
  expect(viewOf(trial, friend)).toMatchObject({ available: true, joinable: true });
  expect(radio(trial, 'join', {}, friend).ok).toBe(true);
  // Being in one round rules out starting another, even for a different mission.
  expect(radio(trial, 'start', { missionId: 'streetPatrol' }, friend).error).toBe('อยู่ในภารกิจแล้ว');

  const [task] = viewOf(trial).run!.tasks!;
  expect(radio(trial, 'work', { objective: task!.id }).ok).toBe(true);
  // Steps four tiles aside while the work is running. The full time then passes, yet the work is
  // dropped and brings no cargo, so it has to be begun again at the task itself.
  Object.assign(player.self, { x: player.self.x + 4 });
  pass(RADIO_RESCUE.workMs + 200);
  expect(viewOf(trial).run).toMatchObject({ work: undefined, cargo: undefined });
  Object.assign(player.self, { x: task!.x, y: task!.y });
  radio(trial, 'work', { objective: task!.id });
  pass(RADIO_RESCUE.workMs + 200);
  expect(viewOf(trial).run!.cargo!.owner).toBe(player.id);
  // The friend sees the stop as active but can't use it, since the cargo is with the player. The
  // same stop becomes usable once it has been handed over.
  const [stop] = viewOf(trial, friend).run!.tasks!;
  expect(stop).toMatchObject({ usable: false, active: true });
  Object.assign(friend.self, { x: player.self.x + 1, y: player.self.y });
  expect(radio(trial, 'handoff', { target: friend.id }).ok).toBe(true);
  expect(viewOf(trial, friend).run!.tasks![0]).toMatchObject({ usable: true });

  // The friend leaves while holding the cargo, which must come back to the player and not vanish
  // with them.
  expect(radio(trial, 'leave', {}, friend).ok).toBe(true);
  pass(200);
  expect(viewOf(trial).run!.cargo!.owner).toBe(player.id);
  expect(viewOf(trial, friend)).toMatchObject({
    run: undefined,
    pendingRewards: undefined,
    lastResult: { status: 'left' },
  });
  // Lets the remaining time run out with the cargo undelivered, so that the round fails for being
  // late.
  pass(66_000);
  expect(viewOf(trial).lastResult).toMatchObject({ status: 'failed', reason: 'ส่งของไม่ทันเวลา' });
});

test.each(['away', 'dead'])('who is %s as the team finishes has their share all the same', (state) => {
  const trial = startTrial();
  const { game, player, join, pass } = trial;
  const friend = join('ก้อง');
  for (const who of [player, friend]) goToBoard(trial, 'streetCourier', who);
  radio(trial, 'start', { missionId: 'streetCourier', tier: 'scout' });
  radio(trial, 'join', {}, friend);
  const place = placeOf(game, player.self);
  // The friend joined second and so has index 1.
  const member = place.radio!.members[1]!;
  // Credits the friend with recent work by hand. Being away or dead is then the one thing that
  // could cost them their share.
  Object.assign(member, { actions: 2, lastAt: game.time, deeds: { ...member.deeds, work: 2 } });
  // Somebody away is missing from the game's players, while the round still lists them as a
  // member.
  if (state === 'away') game.players.delete(friend.id);
  else die(game, friend);
  pass(200);
  finishRound(game, place, 'complete');
  expect(radioOf(friend)).toMatchObject({ pending: { count: 1, coins: 60 }, lastResult: { reason: undefined } });
});

test('who was away for too long reads that, and not that they did too little', () => {
  const trial = startTrial();
  const { game, player } = trial;
  goToBoard(trial, 'streetCourier');
  radio(trial, 'start', { missionId: 'streetCourier', tier: 'scout' });
  const place = placeOf(game, player.self);
  const [member] = place.radio!.members;
  // Plenty of deeds, but the last is one millisecond older than the credit allows. Too little work
  // can't be the reason, so the text must speak of the absence.
  Object.assign(member!, { actions: 9, lastAt: game.time - RADIO_RESCUE.activeCreditMs - 1 });
  member!.deeds.work = 9;
  finishRound(game, place, 'complete');
  expect(radioOf(player).pending).toBeUndefined();
  expect(radioOf(player).lastResult!.reason).toContain('90');
});

test('only the enemies of the stage are targets, until somebody has stopped them', () => {
  const trial = startTrial();
  const { game, player, pass } = trial;
  goToBoard(trial, 'streetCourier');
  radio(trial, 'start', { missionId: 'streetCourier', tier: 'veteran' });
  const place = placeOf(game, player.self);
  const round = place.radio!;
  // The stage is just an index into the round's stages. Its foes and tasks come with beginStage,
  // so each change of the index here is followed by that call.
  round.stage = round.stages.findIndex(({ pattern }) => pattern === 'signal');
  beginStage(game, place, round);
  pass(200);
  // Kept to show that the next stage brings foes of its own and doesn't take over this one.
  const [earlier] = round.threats.ids;
  expect(viewOf(trial).run!.targets).toBeUndefined();
  round.stage += 1;
  beginStage(game, place, round);
  pass(200);
  const [target] = round.threats.ids;
  expect([viewOf(trial).run!.targets, target === earlier]).toEqual([[target], false]);
  // The task is already active while its foes are about, but it can't be used yet.
  expect(viewOf(trial).run!.tasks).toMatchObject([{ active: true, usable: false, ...pointsOf(round)[0] }]);
  // A stagger is enough to count as stopped: the foe leaves the targets although its health wasn't
  // touched.
  place.enemies.find(({ body }) => body.id === target)!.body.tacticalStaggerUntil = game.time;
  expect(viewOf(trial).run!.targets).toEqual([]);

  // Counts the foes that bear the mark of a radio rescue, which sets them apart from others in the
  // place. They must be gone once the last member has left.
  const sent = () => place.enemies.filter(({ body }) => body.radioRescueRun).length;
  expect(sent()).toBe(2);
  radio(trial, 'leave');
  pass(200);
  expect(sent(), 'nobody is left to fight with').toBe(0);
});

test('the clock of a round stands still while no page of its team shows it', () => {
  const trial = startTrial();
  const { game, player, pass } = trial;
  goToBoard(trial, 'streetCourier');
  radio(trial, 'start', { missionId: 'streetCourier', tier: 'scout' });
  const round = placeOf(game, player.self).radio!;
  const left = (): number => round.endsAt - game.time;
  const before = left();
  // From here the player counts as waiting for a page. The end of the round moves along with the
  // time, so the ten seconds cost nothing; after the arrival, the same ten seconds are taken off
  // in full.
  awaitPage(player, game.time);
  pass(10_000);
  expect(left()).toBe(before);
  arrive(player, game.time);
  pass(10_000);
  expect(left()).toBe(before - 10_000);
});

test('a rescue is as it was for whoever is back within ten minutes', () => {
  const trial = startTrial();
  const { game, player, pass } = trial;
  goToBoard(trial, 'streetRoadblock');
  radio(trial, 'start', { missionId: 'streetRoadblock', tier: 'scout' });
  const place = placeOf(game, player.self);
  const round = place.radio!;
  round.stage = round.stages.findIndex(({ pattern }) => pattern === 'defend');
  beginStage(game, place, round);
  const { maxHp } = round.asset!;
  // Waits up to 30 seconds for the first damage. With full health, the check below couldn't tell a
  // paused rescue from one that was set up anew.
  expect(pass(30_000, () => round.asset!.hp < maxHp)).toBe(true);
  const { hp } = round.asset!;
  const left = round.endsAt - game.time;
  game.players.delete(player.id);
  // Ten seconds short of ten minutes: the round, the health and the time left must all be as they
  // were.
  pass(590_000);
  expect([place.radio, round.asset!.hp, round.endsAt - game.time]).toEqual([round, hp, left]);
  // Goes past the ten minutes by ten seconds and adds the time that was left, so that the round
  // can run out and free the board.
  pass(20_000 + left);
  expect(place.radio, 'others want to use the board').toBeUndefined();
});

test('what was delivered is gone, and the survivor walks with whoever waits for them a little ahead', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  player.self.name = 'ยกเลิก';
  goToBoard(trial, 'portCrateConvoy');
  radio(trial, 'start', { missionId: 'portCrateConvoy', tier: 'scout' });
  const round = placeOf(game, player.self).radio!;
  // Plays on to the escort, with a limit of 300 turns so that a stage that never ends can't hang
  // the test.
  for (let i = 0; i < 300 && patternOf(round) !== 'escort'; i += 1) help(trial, round);
  expect(viewOf(trial).run).toMatchObject({ cargo: undefined, stage: { pattern: 'escort' } });
  // A line of the log either announces a stage or opens with the player's name. The name stands
  // between the Unicode marks U+2068 and U+2069, which isolate it from the text around it.
  for (const { text } of round.log) expect(text).toMatch(/^เริ่ม: |^\u2068ยกเลิก\u2069 /);

  const { x, y } = round.asset!;
  const left = (): number => distance(round.asset!, { x, y });
  // Starts one tile to the west and walks on for 300 ms, then stands still. The distance is first
  // measured after that, so what is gained in the next 1.5 seconds is the survivor's own walk
  // towards the player.
  Object.assign(player.self, { x: x - 1, y });
  ask('keys', { x: -1, y: 0 });
  pass(300);
  ask('keys', { x: 0, y: 0 });
  const start = left();
  pass(1500);
  const walked = left();
  expect(walked - start).toBeGreaterThan(1);
});

test('the single station asks more of a larger team, as long as it is there', () => {
  const trial = startTrial();
  goToBoard(trial, 'hospitalRelay');
  radio(trial, 'start', { missionId: 'hospitalRelay' });
  // The names go into a set, so two search points with the same name would make it smaller than 3.
  expect(new Set(viewOf(trial).objectives!.map(({ name }) => name)).size, 'search points told apart').toBe(3);
  const goals = () => viewOf(trial).run!.progress;
  expect(goals()).toMatchObject({ partsGoal: 3, repairGoal: 4, killsGoal: 3 });
  const friends = ['ก้อง', 'แก้ว', 'ขวัญ'].map((name) => trial.join(name));
  for (const friend of friends) {
    goToBoard(trial, 'hospitalRelay', friend);
    expect(radio(trial, 'join', {}, friend).ok).toBe(true);
  }
  // Each further member adds two parts, one repair and two kills: 3, 4 and 3 alone become 9, 7 and
  // 9 for four. When one leaves, the goals drop to 7, 6 and 7 for the three who stay.
  expect(goals()).toMatchObject({ partsGoal: 9, repairGoal: 7, killsGoal: 9 });
  radio(trial, 'leave', {}, friends[0]);
  expect(goals()).toMatchObject({ partsGoal: 7, repairGoal: 6, killsGoal: 7 });
});

test('higher tiers bring more enemies and a longer defence, and let nobody in who is too weak', () => {
  const rounds = ['scout', 'standard', 'veteran'].map((tier) => {
    const trial = startTrial();
    goToBoard(trial, 'streetRoadblock');
    radio(trial, 'start', { missionId: 'streetRoadblock', tier });
    // Taken to the board without goToBoard, whose combat XP would remove the very weakness this
    // test is about.
    const beginner = trial.join('ก้อง');
    warp(trial.game, beginner, RADIO_BOARDS.street!);
    beginner.self.warpProtected = false;
    // An answer without an error means that the beginner was let in, and reads as welcome in the
    // rows below.
    const { error = 'welcome' } = radio(trial, 'join', {}, beginner);
    const { threats, holdMs } = placeOf(trial.game, trial.player.self).radio!.stages[2]!;
    return [threats, holdMs! / 1000 > 35, error];
  });
  expect(rounds).toEqual([
    [3, false, 'welcome'],
    [4, true, RADIO_REASONS[5]],
    [5, true, RADIO_REASONS[5]],
  ]);
});
