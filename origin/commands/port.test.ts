/*
 * Plays through the port: the road out of it, which opens for one player alone or, with
 * `sharedRoad` on, for the whole city by way of the crane, and the lift in a tower. The crane's
 * campaign goes through the phases secure, repair, defend, lifting, open and closed. To save hours
 * of play, the tests write its counters directly and then let a moment of game time pass, in which
 * the simulation moves the phase on. `campaignOf` hands out the campaign that the tests and the
 * game share.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { CRANE_CAMPAIGN, type CraneCampaignState } from '../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../shared/districts/expansion-route-gate.ts';
import { mint, receive } from '../simulation/goods/bag.ts';
import { campaignOf } from '../simulation/town/campaign.ts';
import { die } from '../simulation/fighting/death.ts';
import { enter } from '../simulation/town/newcomer.ts';
import { placeOf } from '../simulation/places.ts';
import { mayPassBlockade } from '../simulation/moving/road.ts';
import { arrive, awaitPage } from '../simulation/moving/arrival.ts';
import { Views } from '../simulation/view.ts';
import { wound } from '../simulation/fighting/wounds.ts';
import { startTrial, type Trial } from '../trial.ts';
import { clear, meet, put } from '../trial-steps.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

// Runs the same story from three beginnings. Trying the gate counts as a first meeting too, so
// nobody gets stuck for having skipped the guard.
test.each(['npc-port-guard', 'npc-port-prou', 'gate-port-latkrabang'])(
  'everybody opens the road out of the port for themselves, whoever is met first: %s, five kills, and the mechanic',
  (first) => {
    const trial = startTrial();
    const { game, player, ask, pass } = trial;
    // Walks to the gate and tells whether the player got through within 20 seconds.
    const leave = (): boolean => {
      ask('interact', { target: 'gate-port-latkrabang' });
      return pass(20 * SECOND, () => player.self.mapId === 'latkrabang');
    };
    // Whether the latest message sends the player on to the mechanic, by name.
    const toldOfProu = (): boolean => player.self.messages.at(-1)!.text.includes('ช่างพราว');
    player.immortal = true;
    player.self.skills.combat = LEVEL_XP[10]!;
    put(trial, 'port', 6.5, 28.5);
    if (first === 'gate-port-latkrabang') expect(leave()).toBe(false);
    else meet(trial, first);
    expect(toldOfProu()).toBe(true);
    ask('closeInteraction');
    clear(trial);
    // The kills alone don't open the gate: the player is turned back and told of the mechanic
    // again.
    expect([leave(), toldOfProu()]).toEqual([false, true]);
    meet(trial, 'npc-port-prou');
    // Without the shared road, the page is shown nothing of the city's campaign.
    expect(new Views(game).of(player).expansionCommunity).toBeUndefined();
    expect(leave()).toBe(true);
  },
);

test('the crane of the port is repaired by all, and then the road is open to the strong', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  game.sharedRoad = true;
  // A player who opened the road on their own has to wait for the crane like everybody else.
  player.self.quest = { [EXPANSION_ENTRY.questId]: { inspected: true, threatsCleared: 5, opened: true } };
  player.immortal = true;
  player.self.skills.combat = LEVEL_XP[10]!;
  put(trial, 'port', 6.5, 28.5);
  meet(trial, 'npc-port-guard');
  const campaign = campaignOf(game)!;
  expect(campaign.phase).toBe('secure');
  // Fills the points at once in place of the fights that would earn them.
  campaign.secure = CRANE_CAMPAIGN.securePoints;
  pass(200);
  meet(trial, 'npc-port-prou');
  receive(
    player.self,
    Array.from({ length: 12 }, () => mint(game, 'scrap')),
  );
  // Reads the revision anew at each call, as a donation names the state of the campaign it was
  // made for.
  const give = (amount: number) =>
    ask('expansionCommunity', { action: 'donate', revision: campaign.revision, itemType: 'scrap', amount });
  // The bag holds 12, so 11 is refused for the size of the gift and not for want of scrap; 10 goes
  // through and is counted.
  expect([give(11).ok, give(10).ok, campaign.donated.scrap]).toEqual([false, true, 10]);

  campaign.donated = { ...CRANE_CAMPAIGN.materials };
  pass(200);
  expect(ask('expansionCommunity', { action: 'work' })).toMatchObject({ ok: true });
  // One round of repairs, finished within two minutes, adds 1 to the work.
  expect(pass(2 * MINUTE, () => campaign.work === 1)).toBe(true);
  campaign.work = CRANE_CAMPAIGN.workUnits;
  expect(
    pass(20 * MINUTE, () => {
      // Strikes down the raiders again and again while the crane is defended, until enough points
      // are gathered for the lift.
      clear(trial);
      return campaign.phase === 'lifting';
    }),
  ).toBe(true);
  expect(campaign.defend).toBeGreaterThanOrEqual(CRANE_CAMPAIGN.defendPoints);
  // While the crane is still lifting, nobody passes, not even this player, whose own quest says
  // 'opened'.
  expect(mayPassBlockade(game, player)).toBe(false);
  expect(pass(6 * MINUTE, () => campaign.phase === 'open')).toBe(true);
  // The open road still asks for a level: a newcomer is stopped with a message that names it,
  // while the strong player gets through.
  const beginner = trial.join('หน่อย');
  put(trial, 'port', 2.4, 30, beginner);
  ask('interact', { target: 'gate-port-latkrabang' }, beginner);
  expect(pass(MINUTE, () => !!beginner.self.messages.length)).toBe(true);
  expect(beginner.self.messages.at(-1)!.text).toContain(`Lv.${CRANE_CAMPAIGN.minimumEntryLevel}`);
  ask('interact', { target: 'gate-port-latkrabang' });
  expect(pass(MINUTE, () => player.self.mapId === 'latkrabang')).toBe(true);

  player.self.spawn = { mapId: 'bangphlat-G-inside', x: 10, y: 10 };
  // Lets the opening time run out now instead of waiting for it.
  campaign.closesAt = game.time;
  expect(pass(MINUTE, () => campaign.phase === 'closed')).toBe(true);
  // Gives the map on which the player wakes up after dying in the given one.
  const wakeAfterDyingIn = (mapId: string): string => {
    put(trial, mapId, 10, 10);
    die(game, player);
    pass(MINUTE, () => !player.self.dead);
    return player.self.mapId;
  };
  // With the road closed again, a death in the district behind it leads to the player's own bed,
  // and one in quarantine to the shelter.
  expect(['latkrabang', 'quarantine'].map(wakeAfterDyingIn)).toEqual(['bangphlat-G-inside', 'shelter']);
  put(trial, 'port', 6.5, 28.5);
  meet(trial, 'npc-port-guard');
  // Asks for the campaign afresh: meeting the guard after the road has closed starts a new one,
  // with nothing secured or donated.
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
  // Twenty seconds of the round are done when the tests take over; the one about coming back
  // counts on it.
  trial.pass(20 * SECOND);
  return { ...trial, campaign };
}

test('a round of repairs waits for whoever comes back soon, and is given away after that', () => {
  const { game, player, pass, setClock, campaign } = repairing();
  // Takes the player out of the game as if the page had gone. The test keeps its reference, so it
  // can still read their messages.
  const leave = (): void => {
    awaitPage(player, game.time);
    game.players.delete(player.id);
  };
  leave();
  // Less than the two minutes for which a place at the crane is kept.
  pass(100 * SECOND);
  setClock(60 * MINUTE);
  enter(game, player);
  arrive(player, game.time);
  player.immortal = true;
  // Time away doesn't count as work: 20 seconds before and 39 after make 59, which is not yet
  // enough, and two more complete the round of a minute.
  pass(39 * SECOND);
  expect(campaign.work).toBe(0);
  pass(2 * SECOND);
  expect([campaign.work, player.self.messages.at(-1)!.kind]).toEqual([1, 'good']);

  campaign.workers = { [player.id]: game.time + MINUTE };
  leave();
  // One second past the two minutes: the place is given away, the work stays at 1, and the player
  // is told why.
  pass(2 * MINUTE + SECOND);
  expect([campaign.work, campaign.workers]).toEqual([1, {}]);
  expect(player.self.messages.at(-1)!.text).toContain('หายไปเกิน 2 นาที');
});

// Three ways in which a round ends early, each with a piece of the message that explains it.
// Whatever the reason, the player must no longer be listed among the workers.
test.each<[string, (trial: ReturnType<typeof repairing>) => void, string]>([
  ['dies', ({ game, player }) => die(game, player), 'คุณล้มลง'],
  ['walks away', ({ player }) => Object.assign(player.self, { x: 30 }), 'เดินออก'],
  ['is there as others finish', ({ campaign }) => (campaign.work = CRANE_CAMPAIGN.workUnits), 'ซ่อมเครนเสร็จแล้ว'],
])('whoever repairs the crane and %s reads so', (_, happen, text) => {
  const trial = repairing();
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
  // The friend stands at the same spot in another channel, which has raiders of its own.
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
  // Made-up ids stand for all but one of the fallen, so a single kill completes the wave.
  campaign.defenseWaveIds = Array.from({ length: CRANE_CAMPAIGN.waveSize - 1 }, (_, i) => `${i}`);
  const last = placeOf(game, player.self).enemies.find(({ body }) => body.expansionCommunityWave)!;
  wound(game, placeOf(game, player.self), last, 1e6, player);
  pass(200);
  // That kill also clears the other raiders, in the friend's channel as well as here.
  expect([campaign.phase, ...raiders()]).toEqual(['lifting', 0, 0]);
  // Exactly one pile: the raider who was killed left it, and those who merely withdrew left none.
  expect(game.city.piles).toMatchObject([{ owner: player.id }]);
});

test('the lift takes those along who stay in it', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  put(trial, 'bangphlat-3-inside', 15.4, 2.5);
  meet(trial, 'lift-bangphlat-3');
  const ride = () => ask('service', { target: 'lift-bangphlat-3', action: 'floor', floor: 'G' });
  // The ride is accepted at once but takes a while: the player is still on the third floor, and a
  // second request is refused until they arrive.
  expect(ride()).toMatchObject({ ok: true });
  expect(player.self.mapId).toBe('bangphlat-3-inside');
  expect(ride().ok).toBe(false);
  expect(pass(5 * SECOND, () => player.self.mapId === 'bangphlat-G-inside')).toBe(true);
  expect(player.self.liftTravel).toBeUndefined();
});
