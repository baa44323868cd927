/*
 * Plays the first quests the way a newcomer meets them: the uncle, the doctor, and the steps of
 * the dojo story. `visit` and `kill` do the legwork by warping the player about, so the tests can
 * follow what is accepted, reported, handed over and paid. Quests are asked for through the same
 * commands the page sends. Where a test starts later in the story, it writes the earlier chapters
 * as completed.
 */
import { expect, test } from 'vitest';
import { MAPS, OBJECTS } from '../../shared/world/world.ts';
import { mintMany, receive } from '../simulation/goods/bag.ts';
import { isAlive } from '../simulation/fighting/fight.ts';
import { placeOf } from '../simulation/places.ts';
import { warp } from '../simulation/moving/travel.ts';
import { wound } from '../simulation/fighting/wounds.ts';
import { startTrial, type Trial } from '../trial.ts';

/** Talks to a person, or uses an object; returns what was said about a quest. */
function visit({ game, player, ask, pass }: Trial, target: string) {
  // Warps to the object and lets two seconds pass for the talk to begin. The functions returned
  // don't go back there, so after a trip elsewhere the person has to be visited again.
  const there = OBJECTS.find(({ id }) => id === target)!;
  warp(game, player, there);
  ask('interact', { target });
  pass(2000);
  return {
    accept: (questId: string) => ask('questAccept', { questId }),
    report: (questId: string) => ask('questTurnIn', { questId }),
  };
}

/**
 * Strikes down enemies of a map one by one, leaving out bosses. Each turn warps back to the map's
 * first object and waits up to a minute for a living enemy, so it also works when more are asked
 * for than stand there at once.
 */
function kill({ game, player, pass }: Trial, mapId: string, count: number): void {
  const { x, y } = OBJECTS.find((object) => object.mapId === mapId)!;
  for (let left = count; left; left -= 1) {
    warp(game, player, { mapId, x, y });
    const place = placeOf(game, player.self);
    const alive = () => place.enemies.find((enemy) => isAlive(enemy) && !enemy.body.bossId);
    expect(pass(60_000, () => !!alive())).toBe(true);
    const prey = alive()!;
    // Deals exactly the health that is left, in the player's name, so that the kill counts for
    // their quests.
    wound(game, place, prey, prey.body.hp, player);
  }
}

const count = ({ player }: Trial, type: string): number =>
  player.self.inventory.filter((unit) => unit.type === type).length;

test('a newcomer’s first day: the uncle, the doctor, and the first of the story', () => {
  const trial = startTrial();
  const { player, pass, ask } = trial;
  const { self } = player;
  player.immortal = true;

  const courage = 'courage-before-gate';
  // Not yet with the uncle, the player is refused and told whom to see.
  expect(ask('questAccept', { questId: courage })).toMatchObject({ ok: false, error: expect.stringContaining('ลุงมั่น') });
  expect(visit(trial, 'courage-uncle').accept(courage).ok).toBe(true);
  for (let i = 0; i < 10; i += 1) {
    ask('interact', { target: 'courage-dummy' });
    pass(3000);
  }
  expect(visit(trial, 'courage-uncle').report(courage).ok).toBe(true);
  expect(count(trial, 'khomFaek')).toBe(1);
  // Picked up things are only named over the player's head, which a talk may cover.
  expect(self.messages.at(-1)!.text).toContain('คมแฝกคู่ใจ');
  expect(self.messages.at(-1)).not.toHaveProperty('pickups');

  const doctor = visit(trial, 'medic');
  expect(self.quest?.courage?.medicMetAt).toBeGreaterThan(0);
  expect(doctor.accept('dojo-story-01').ok).toBe(true);
  expect(doctor.report('redira-light').ok).toBe(false);
  kill(trial, 'street', 4);
  expect(self.messages.at(-1)!.text).toContain('จดหมายที่ยังส่งไม่ถึง');
  visit(trial, 'supply');
  // A second visit must not hand out the supplies again.
  visit(trial, 'supply');
  expect(count(trial, 'supplies')).toBe(1);

  // Taken before the reports, as both rewards are measured against it.
  const before = { coins: self.coins, bandage: count(trial, 'bandage'), combat: self.skills.combat! };
  const { report, accept } = visit(trial, 'medic');
  expect(report('redira-light').ok).toBe(true);
  // The supplies are handed over for one serum and 100 combat experience.
  expect([count(trial, 'supplies'), count(trial, 'serum2'), self.skills.combat]).toEqual([0, 1, before.combat + 100]);
  expect(self.quickMedicineTypes).toEqual({ medicine: 'bandage', serum: 'serum2' });
  expect(report('dojo-story-01').ok).toBe(true);
  // Measured from before both reports: 140 combat is the 100 of the first and 40 from this one.
  expect([self.coins, count(trial, 'bandage'), self.skills.combat]).toEqual([
    before.coins + 10,
    before.bandage + 2,
    before.combat + 140,
  ]);
  expect(self.quest?.dojoStory?.['dojo-story-01']).toMatchObject({
    rewardVersion: 2,
    awardedReward: { rewardGold: 10 },
  });
  // A quest that has been paid can't be reported again.
  expect(report('dojo-story-01').ok).toBe(false);

  expect(accept('medic-safe-road').ok).toBe(true);
  kill(trial, 'market', 1);
  kill(trial, 'street', 5);
  // One kill in the market and five in the street come out as five.
  expect(self.quest?.followups?.['medic-safe-road']?.kills).toBe(5);
  expect(visit(trial, 'medic').report('medic-safe-road').ok).toBe(true);
});

test('a newcomer gets to the uncle whatever they try on the way, and an attack in his yard is a punch', () => {
  const { player, ask, pass } = startTrial();
  const { self } = player;
  self.introPending = true;
  ask('introComplete');
  pass(500);
  ask('sitRest');
  expect(self.resting?.phase).toBe('sitting');
  // `ask` gives back an answer even when it refuses, so the attack is sent at each step and the
  // wait ends on the interaction alone.
  expect(pass(30_000, () => ask('attack') && self.interaction?.id === 'courage-uncle')).toBe(true);
  expect(self.introQuestLock).toBe(true);

  ask('questAccept', { questId: 'courage-before-gate' });
  expect(pass(30_000, () => ask('attack') && self.quest?.courage?.hits === 2)).toBe(true);
  // The player never chose a target: the attacks picked the dummy by themselves.
  expect(self.target).toBe('courage-dummy');
});

test('what is asked for is handed over, and a full bag loses nothing', () => {
  const trial = startTrial();
  const { game, player } = trial;
  const { self } = player;
  // Chapters one to four are written as done, since the fifth follows on them.
  self.quest = { dojoStory: Object.fromEntries([1, 2, 3, 4].map((n) => [`dojo-story-0${n}`, { completed: true }])) };
  receive(self, mintMany(game, ['cloth', 'cloth', 'cloth']));
  const courier = visit(trial, 'dojo-courier');
  expect(MAPS[self.mapId]!.dojoStoryRoom).toBe(true);
  expect(courier.accept('dojo-story-05').ok).toBe(true);
  // Three pieces of cloth are there but no rope, so the quest is not complete.
  expect(courier.report('dojo-story-05').error).toBe('ภารกิจยังไม่ครบ');
  receive(self, mintMany(game, ['rope']));
  const { maxWeight } = self;
  // With no weight allowed the reward can't be carried. The report must fail before anything is
  // taken, which is why all three pieces of cloth are counted again.
  self.maxWeight = 0;
  expect(courier.report('dojo-story-05').ok).toBe(false);
  expect(count(trial, 'cloth')).toBe(3);
  self.maxWeight = maxWeight;
  expect(courier.report('dojo-story-05').ok).toBe(true);
  // Two of the three pieces of cloth and the one rope were handed over.
  expect([count(trial, 'cloth'), count(trial, 'rope')]).toEqual([1, 0]);
  expect(self.inventory.at(-1)).toMatchObject({ type: 'backpack', rarity: 'Uncommon' });
});

test('training counts from the day it was asked for, and a level may be missing', () => {
  const trial = startTrial();
  const { self } = trial.player;
  const done = Array.from({ length: 7 }, (_, i) => [`dojo-story-0${i + 1}`, { completed: true }]);
  self.quest = { dojoStory: Object.fromEntries(done) };
  // Fitness is set and combat is not, so the check has to cope with a skill that has no value yet
  // and treat it as too low.
  self.skills.fitness = 40;
  expect(visit(trial, 'dojo-survivor').accept('dojo-story-08').error).toBe('ต้องมีระดับต่อสู้ 3 ก่อน');
  self.skills.combat = 2000;
  const leader = visit(trial, 'dojo-survivor');
  expect(leader.accept('dojo-story-08').ok).toBe(true);
  // The 40 fitness from before don't count. After accepting, it takes a gain: at 45 the report
  // goes through, and the reward adds 2 to make 47.
  expect(leader.report('dojo-story-08').ok).toBe(false);
  self.skills.fitness = 45;
  expect(leader.report('dojo-story-08').ok).toBe(true);
  expect(self.skills.fitness).toBe(47);
});
