import { beforeEach, expect, test } from 'vitest';
import { MASTERY_XP } from '../../shared/careers/survivor-builds.ts';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import { FISH_CATALOG } from '../../shared/items/fishing.ts';
import type { SurvivorRoleId } from '../../shared/types/careers.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { mintMany, receive, wear } from '../simulation/goods/bag.ts';
import { drop } from '../simulation/goods/piles.ts';
import { creditCraft, creditKill, landFish } from '../simulation/careers/achievements.ts';
import { fishOrder } from '../simulation/careers/fish-order.ts';
import { careerOf } from '../simulation/careers/career.ts';
import { practise } from '../simulation/careers/practice.ts';
import { notice } from '../simulation/fighting/enemies.ts';
import { createGame, type Foe, type Game, type Player } from '../simulation/game.ts';
import { enter, newcomer } from '../simulation/town/newcomer.ts';
import { placeOf } from '../simulation/places.ts';
import { groupOf, join as joinGroup } from '../simulation/social/groups.ts';
import { tick } from '../simulation/tick.ts';
import { warp } from '../simulation/moving/travel.ts';
import { Views, plainState } from '../simulation/view.ts';
import { carryOut } from './index.ts';
import type { Counter } from './service.ts';
import { workshop } from './workshop.ts';

/** Noon in Bangkok on 7 October 2026. */
const NOON = Date.UTC(2026, 9, 7, 5);

let now: number;
let game: Game;
let player: Player;

beforeEach(() => {
  now = NOON;
  game = createGame(
    { city: {}, players: {} },
    () => now,
    () => 0.5,
  );
  player = join('มะลิ');
});

function join(name: string): Player {
  const someone = newcomer(name, name, DEFAULT_LOOK, now);
  someone.self.introPending = false;
  (game.everybody as Record<string, Player>)[someone.id] = someone;
  enter(game, someone);
  return someone;
}

function pass(ms: number): void {
  for (let left = ms; left > 0; left -= 100) tick(game, (now += 100));
}

function goOut(...people: Player[]): void {
  for (const someone of people) warp(game, someone, { mapId: 'street', x: 20, y: 7.5 });
  pass(100);
}

let commands = 0;
const ask = (type: string, fields: Record<string, unknown>, who = player) =>
  carryOut(game, who, {
    id: String((commands += 1)),
    mapId: who.self.mapId,
    outdoorChannel: 1,
    type,
    returnState: false,
    ...fields,
  });
const role = (action: string, fields: Record<string, unknown> = {}, who = player) =>
  ask('survivorRole', { action, ...fields }, who);

function self(who = player): StateSnapshot['self'] {
  return plainState(new Views(game).of(who)).self;
}

/** Raises a player's mastery of a role, and their combat level. */
function train(id: SurvivorRoleId, mastery: number, combat: number, who = player): void {
  who.self.skills.combat = LEVEL_XP[combat - 1]!;
  careerOf(who).role = { selected: id, masteries: { [id]: { xp: MASTERY_XP[mastery - 1]! } } };
  careerOf(who).version += 1;
}

const MEDIC = {
  role: 'medic',
  slots: ['medicCleanse', 'medicHeal', 'medicStabilize'],
  specialization: null,
  talents: {},
  ranks: { medicHeal: 3 },
};

test('a newcomer chooses a role, plans a build, learns by doing and keeps the build for later', () => {
  expect(self().survivorRoles).toMatchObject({ selected: 'hunter', focus: { value: 100, max: 100 } });
  expect(role('select', { role: 'medic' }).ok).toBe(true);
  expect(role('configure', MEDIC).ok).toBe(true);
  const { slots, build } = self().survivorRoles!;
  expect(slots).toEqual(MEDIC.slots);
  expect(build.roles[1]).toMatchObject({
    id: 'medic',
    points: { earned: 3, used: 2 },
    skills: [{ rank: 3 }, {}, {}, {}, {}, {}],
  });
  expect(role('savePreset', { index: 1, name: '  เวรดึก  ' }).ok).toBe(true);

  // A friend has been hurt by a zombie, and the medic stands beside them.
  const friend = join('ก้อง');
  goOut(player, friend);
  expect(role('configure', MEDIC).error).toBe('กลับเขตปลอดภัยและจบงานก่อนแก้บิลด์');
  friend.self.hp = 40;
  careerOf(friend).wound = { hp: 60, at: now };
  receive(player.self, mintMany(game, ['bandage']));
  const before = player.self.inventory.length;
  expect(role('useSkill', { skillId: 'medicHeal', target: friend.id })).toEqual({ ok: true, message: 'ปฐมพยาบาล' });
  expect(friend.self.hp).toBe(71);
  expect(player.self.inventory).toHaveLength(before - 1);
  expect(role('useSkill', { skillId: 'medicHeal', target: friend.id }).error).toMatch(/^พร้อมอีก 10 วินาที/);
  const practice = self().survivorRoles!.build.roles[1]!;
  // 2 for the first district, and 4 for each 25 HP of the 31.
  expect(practice.mastery.total).toBeCloseTo(2 + (31 / 25) * 4);
  expect(practice.training[0]!.objectives).toContainEqual({ metric: 'healed', target: 70, progress: 31 });
  expect(practice.progression.recent.map(({ label }) => label)).toEqual(['สำรวจย่านใหม่', 'ฟื้น HP ให้เพื่อนจริง']);

  warp(game, player, { mapId: 'shelter', x: 13.5, y: 7 });
  expect(role('select', { role: 'runner' }).ok).toBe(true);
  expect(self().survivorRoles!.slots[0]).toBe('runnerDash');
  expect(role('loadPreset', { index: 1 }).ok).toBe(true);
  expect(self().survivorRoles).toMatchObject({ selected: 'medic', slots: MEDIC.slots });
  expect(self().survivorRoles!.build.presets).toEqual([null, { name: 'เวรดึก', role: 'medic' }, null]);
});

test('a certificate is granted with the deed that completes it', () => {
  const granted = (role: SurvivorRoleId): string[] =>
    Object.keys(careerOf(player).role.masteries![role]!.training ?? {});
  train('medic', 1, 1);
  goOut(player);
  const crafts = [1, 2, 3].map(() => (creditCraft(game, player, 'bandage'), granted('medic')));
  expect(crafts).toEqual([[], [], ['medic-training-1']]);

  train('hunter', 8, 8);
  for (let i = 0; i < 3; i += 1) practise(game, player, { kind: 'control' });
  const akuma = { mapId: 'sakura-run-1', dungeonBoss: true } as Foe;
  for (let i = 0; i < 23; i += 1) creditKill(game, player, akuma);
  expect(granted('hunter')).not.toContain('hunter-training-4');
  creditKill(game, player, akuma);
  expect(granted('hunter')).toContain('hunter-training-4');

  // What the mechanic in town takes apart gives no experience, but counts.
  train('scavenger', 5, 5);
  for (let i = 0; i < 10; i += 1) creditCraft(game, player, 'rope');
  for (let i = 0; i < 3; i += 1) practise(game, player, { kind: 'visit' });
  const jackets = mintMany(game, Array<string>(5).fill('jacket'));
  receive(player.self, jackets);
  expect(granted('scavenger')).not.toContain('scavenger-training-3');
  workshop.salvage(game, player, { itemIds: jackets.map(({ id }) => id) }, {} as Counter);
  expect(granted('scavenger')).toContain('scavenger-training-3');
});

test('a decoy holds whoever strikes it for its whole time, and a pulse whoever runs up', () => {
  goOut(player);
  const { self: me } = player;
  Object.assign(player, { immortal: true });
  train('engineer', 5, 5);
  careerOf(player).role.slotsByRole = { engineer: ['engineerDecoy', 'engineerPulse'] };
  receive(me, mintMany(game, ['scrap', 'scrap']));
  const place = placeOf(game, me);
  place.enemies = place.enemies.slice(0, 3);
  for (const { body, kind } of place.enemies) {
    Object.assign(body, { x: 22, y: 7.5 });
    kind.damage = 50;
  }
  expect(role('useSkill', { skillId: 'engineerDecoy', x: 22, y: 8 }).ok).toBe(true);
  pass(6900);
  expect(place.devices).toHaveLength(1);
  pass(200);
  expect(place.devices).toEqual([]);

  for (const { body } of place.enemies) Object.assign(body, { x: 24, y: 7.5, action: null });
  notice(place.enemies[0]!, me, now);
  expect(role('useSkill', { skillId: 'engineerPulse', x: 22, y: 7.5 }).ok).toBe(true);
  pass(900);
  expect(place.enemies.map(({ body }) => body.x)).toEqual([24, 24, 24]);
});

test('a medic is led to whoever needs them within reach, and late help counts for the title', () => {
  const [friend, stranger] = [join('ก้อง'), join('ไกล')];
  goOut(player, friend, stranger);
  for (const someone of [player, friend, stranger]) someone.immortal = true;
  train('medic', 1, 1);
  Object.assign(stranger.self, { x: 24, hp: 5, infection: 90 });
  Object.assign(friend.self, { hp: 60, infection: 0 });
  player.self.infection = 10;
  const aims = () => Object.fromEntries(self().survivorRoles!.skillbook.map(({ id, targetId }) => [id, targetId]));
  expect(aims()).toMatchObject({ medicHeal: friend.id, medicCleanse: player.id });
  careerOf(friend).wound = { hp: 40, at: now - 61_000 };
  receive(player.self, mintMany(game, ['bandage']));
  expect(role('useSkill', { skillId: 'medicHeal', target: aims().medicHeal }).ok).toBe(true);
  expect([careerOf(player).deeds.assist, careerOf(player).role.masteries!.medic!.metrics?.healed]).toEqual([
    25,
    undefined,
  ]);
});

test('a build that is not open or not paid for is refused', () => {
  const cases: [change: Record<string, unknown>, error: string][] = [
    [{ role: 'constructor' }, 'ไม่มีอาชีพนี้'],
    [{ slots: ['medicHeal', 'medicHeal', 'medicCleanse'] }, 'เลือกสกิลที่ไม่ซ้ำกัน 3 ช่อง'],
    [{ slots: ['medicHeal', 'medicEvac', 'medicCleanse'] }, 'เลือกเฉพาะสกิลที่ปลดล็อกแล้ว'],
    [{ slots: ['medicHeal', 'hunterMark', 'medicCleanse'] }, 'เลือกเฉพาะสกิลที่ปลดล็อกแล้ว'],
    [{ specialization: 'medic-triage' }, 'เลือกแนวทางที่ปลดล็อกแล้ว'],
    [{ talents: { 1: 'medic-1-gentle' } }, 'เลือกพรสวรรค์ที่ปลดล็อกแล้ว'],
    [{ ranks: { medicHeal: 4 } }, 'เลือกขั้นสกิลที่ปลดล็อกแล้วของอาชีพนี้'],
    [{ ranks: { medicHeal: 3, medicCleanse: 3 } }, 'แต้มฝึกไม่พอ · ลดขั้นสกิลหรือฝึกอาชีพเพิ่ม'],
  ];
  for (const [change, error] of cases)
    expect(role('configure', { ...MEDIC, ...change }).error, JSON.stringify(change)).toBe(error);
  expect(self().survivorRoles!.selected).toBe('hunter');
});

test('a certificate pays its bonus once, and later ones count from when they opened', () => {
  train('hunter', 2, 5);
  goOut(player);
  const place = placeOf(game, player.self);
  const [enemy] = place.enemies;
  Object.assign(enemy!.body, { x: player.self.x + 1, y: player.self.y, hp: 1e6, maxHp: 1e6 });
  enemy!.body.action = { type: 'attack', at: now, strikeAt: now + 900, until: now + 1400 };
  careerOf(player).role.masteries!.hunter!.metrics = { kills: 3 };
  expect(role('useSkill', { skillId: 'hunterInterrupt', target: enemy!.body.id }).ok).toBe(true);
  expect(enemy!.body.action).toMatchObject({ type: 'stagger', resolved: true });
  const [first] = self().survivorRoles!.build.roles[0]!.training;
  expect(first).toMatchObject({ completed: true, completedPathId: 'legacy' });
  // 20 to begin with, 2 for the district, 3 for the interruption and 10 for the certificate.
  expect(self().survivorRoles!.build.roles[0]!.mastery.total).toBe(35);
});

test('every skill of every role can be used where it has something to do', () => {
  const friend = join('ก้อง');
  goOut(player, friend);
  const place = placeOf(game, player.self);
  const failures: string[] = [];
  for (const { id, skills } of self().survivorRoles!.build.roles) {
    const masteries = { [id]: { xp: MASTERY_XP[19]! } };
    player.self.skills.combat = LEVEL_XP[9]!;
    for (const { id: skillId } of skills) {
      pass(800);
      for (const who of [player, friend])
        Object.assign(who.self, { x: 20, y: 7.5, dead: false, hp: 50, infection: 30, hunger: 40, fatigue: 0 });
      receive(player.self, mintMany(game, ['bandage', 'serum1', 'scrap', 'scrap', 'food', 'jacket']));
      const career = careerOf(player);
      Object.assign(career, {
        role: { selected: id, masteries, slotsByRole: { [id]: [skillId] } },
        version: career.version + 1,
        focus: 100,
      });
      const [enemy] = place.enemies;
      Object.assign(enemy!.body, { x: 21, y: 7.5, hp: 1e6, maxHp: 1e6, roleEffects: [] });
      enemy!.body.action = { type: 'attack', at: now, strikeAt: now + 900, until: now + 1400 };
      const food = player.self.inventory.find(({ type }) => type === 'food')!;
      const jacket = player.self.inventory.find(({ type }) => type === 'jacket')!;
      const itemIds = [skillId === 'scavengerSalvage' ? jacket.id : food.id];
      const target = skillId.startsWith('hunter') || skillId === 'runnerFeint' ? enemy!.body.id : friend.id;
      const result = role('useSkill', { skillId, target, itemIds, x: 20.5, y: 7.5 });
      if (!result.ok) failures.push(`${skillId}: ${result.error}`);
    }
  }
  expect(failures).toEqual([]);
  expect(player.self.skills.medical ?? 0, 'only treating oneself with items teaches medicine').toBe(0);
  pass(12_000);
  expect(place.devices).toEqual([]);
});

test("a survey finds only what lies on the player's channel", () => {
  goOut(player);
  careerOf(player).role = { selected: 'scavenger', slotsByRole: { scavenger: ['scavengerSurvey'] } };
  careerOf(player).version += 1;
  const pile = { kind: 'loot' as const, owner: player.id, coins: 5, items: [], locked: 1e6, life: 1e6 };
  for (const channel of [1, 2]) drop(game, { ...player.self, channel }, { ...pile, label: `CH ${channel}` });
  expect(role('useSkill', { skillId: 'scavengerSurvey' })).toMatchObject({ ok: true });
  const finds = self().survivorRoles!.survey.filter(({ kind }) => kind === 'drop');
  expect(finds.map(({ name }) => name)).toEqual(['CH 1']);
});

test("what waits in a cache stays its owner's until a friend takes it", () => {
  const friend = join('ก้อง');
  goOut(player, friend);
  careerOf(player).role = {
    selected: 'scavenger',
    masteries: { scavenger: { xp: 500 } },
    slotsByRole: { scavenger: ['scavengerResourcecache'] },
  };
  careerOf(player).version += 1;
  player.self.skills.combat = LEVEL_XP[4]!;
  receive(player.self, mintMany(game, ['scrap', 'food', 'food']));
  const food = player.self.inventory.filter(({ type }) => type === 'food').map(({ id }) => id);
  const use = { skillId: 'scavengerResourcecache', itemIds: food.slice(0, 2), x: 20.5, y: 7.5 };
  expect(role('useSkill', use).ok).toBe(true);
  expect(self().survivorRoles!.pendingSupplies.count).toBe(2);
  const [cache] = placeOf(game, player.self).devices!;
  expect(role('useObject', { objectId: cache!.id }, friend).ok).toBe(true);
  expect(friend.self.inventory.map(({ id }) => id)).toEqual(expect.arrayContaining(use.itemIds));
  expect(role('useObject', { objectId: cache!.id }, friend).ok).toBe(false);
  expect(self().survivorRoles!.pendingSupplies.count).toBe(0);
});

test('rewards come for time played and for the date, each once a day', () => {
  player.self.interaction = { id: 'supply-delivery', kind: 'service', revision: 4 };
  expect(ask('supplyDelivery', { action: 'next', page: 0, revision: 3 }).ok).toBe(false);
  expect(ask('supplyDelivery', { action: 'next', page: 0, revision: 4 }).ok).toBe(true);
  expect(self().interaction?.page).toBe(1);
  pass(60_000);
  const { loginRewards, dailyLoginRewards } = self() as Record<string, any>;
  expect(loginRewards).toMatchObject({ milliseconds: 60_000, claimed: [] });
  expect(dailyLoginRewards).toMatchObject({ month: '2026-10', date: 7, claimedDates: [] });
  const { day, month, date } = dailyLoginRewards;
  expect(ask('loginReward', { minutes: 5, day }).ok).toBe(false);
  careerOf(player).loginRewards!.milliseconds = 300_000;
  const held = player.self.inventory.length;
  for (const ok of [true, false]) {
    expect(ask('loginReward', { minutes: 5, day }).ok).toBe(ok);
    expect(ask('dailyLoginReward', { day, month, date }).ok).toBe(ok);
  }
  expect(player.self.inventory.slice(held).map(({ type }) => type)).toEqual(['bandage', 'medkit', 'food']);
  now += 86_400_000;
  pass(100);
  expect(ask('dailyLoginReward', { day, month, date }).ok).toBe(false);
  expect((self() as Record<string, any>).loginRewards).toMatchObject({ milliseconds: 1000, claimed: [] });
});

test('the fish order promises the least that it pays', () => {
  const { order, gross } = fishOrder(game, player);
  const cheapest = (wanted: string): string =>
    Object.entries(FISH_CATALOG)
      .filter(([, { group }]) => group === wanted)
      .sort(([, a], [, b]) => a.price - b.price)[0]![0];
  const fish = order.requirements.flatMap(({ group, count }) => Array<string>(count).fill(cheapest(group)));
  for (const type of fish) {
    receive(player.self, mintMany(game, [type]));
    expect(fishOrder(game, player).gross).toBe(gross);
  }
  expect(fishOrder(game, player).deliverable).toBe(true);
});

test('titles unlock by what was done, and the keeper buys the fish that he asked for', () => {
  expect(ask('survivorProgress', { action: 'equipTitle', titleId: 'keeperFriend' }).ok).toBe(false);
  Object.assign(player.self, { x: 29.5, y: 19 });
  receive(player.self, mintMany(game, Array<string>(12).fill('pondTilapia').concat('pondSnakehead')));
  const coins = player.self.coins;
  for (let i = 0; i < 3; i += 1)
    expect(ask('survivorProgress', { action: 'deliverFishOrder' }).ok, String(i)).toBe(true);
  expect(player.self.coins - coins).toBeGreaterThan(9 * 8 + 12);
  expect(player.self.inventory.filter(({ type }) => type === 'pondTilapia')).toHaveLength(3);
  expect(ask('survivorProgress', { action: 'deliverFishOrder' }).error).toMatch(/พรุ่งนี้/);
  expect(ask('survivorProgress', { action: 'equipTitle', titleId: 'keeperFriend' }).ok).toBe(true);
  expect(self().survivorTitle).toMatchObject({ name: 'ลูกค้าคนโปรดลุงชื่น' });
  expect(ask('survivorProgress', { action: 'equipTitle', titleId: null }).ok).toBe(true);
  expect(self().survivorTitle).toBeNull();
});

test('a group works through its mission together, and grows by it once', () => {
  const friend = join('ก้อง');
  player.self.coins = 10_000;
  expect(ask('survivorProgress', { action: 'startGroupMission', missionId: 'workshop' }).ok).toBe(false);
  expect(ask('group', { action: 'create', name: 'ครัวริมคลอง' }).ok).toBe(true);
  const group = groupOf(game, player.id)!;
  joinGroup(game, group, friend.id);
  const begin = { action: 'startGroupMission', missionId: 'workshop' };
  expect(ask('survivorProgress', begin, friend).error).toBe('หัวหน้ากลุ่มเป็นผู้เลือกงานใหม่');
  expect(ask('survivorProgress', begin).ok).toBe(true);
  for (let i = 0; i < 8; i += 1) landFish(game, player, 'pondTilapia');
  for (let i = 0; i < 4; i += 1) creditCraft(game, player, 'rope');
  const mission = () => self(friend).survivorProgress!.groupMission!;
  expect(mission()).toMatchObject({ active: true, ready: false, contributors: [{ name: 'มะลิ', score: 28 }] });
  creditCraft(game, friend, 'rope');
  expect(mission()).toMatchObject({ ready: true, objectives: [{ progress: 8 }, { progress: 4 }] });
  const { instanceId } = mission();
  for (const ok of [true, false])
    expect(ask('survivorProgress', { action: 'claimGroupMission', instanceId }, friend).ok).toBe(ok);
  expect([group.xp, careerOf(player).deeds.groupMissions, mission().claimed]).toEqual([150, 1, true]);
  expect(ask('survivorProgress', begin).error).toContain('รอบถัดไป');
  now += 20 * 60_000;
  pass(100);
  expect(ask('survivorProgress', begin).ok).toBe(true);

  // What was finished before midnight can still be claimed on the next day.
  for (let i = 0; i < 8; i += 1) landFish(game, player, 'pondTilapia');
  for (let i = 0; i < 4; i += 1) creditCraft(game, friend, 'rope');
  now += 24 * 60 * 60_000;
  pass(100);
  expect(mission()).toMatchObject({ ready: true, claimed: false, remainingToday: 3 });
  expect(ask('survivorProgress', { action: 'claimGroupMission', instanceId: mission().instanceId }).ok).toBe(true);
});

test.each([
  ['bare hands push', undefined, 'fistsShove', ({ x }: { x: number }) => x > 21.5],
  [
    'a crowbar stops a blow',
    'crowbar',
    'bluntInterrupt',
    ({ action }: Foe) => action?.type === 'stagger' && careerOf(player).deeds.controls === 1,
  ],
  ['a pistol slows', 'restoredPistol', 'pistolCover', ({ roleEffects }: Foe) => roleEffects?.[0]?.type === 'slow'],
] as const)('%s', (_, weapon, skillId, worked) => {
  player.self.skills.combat = LEVEL_XP[9]!;
  receive(player.self, mintMany(game, weapon ? [weapon, 'crafted9mm'] : []));
  if (weapon) wear(player, { weapon: player.self.inventory.find(({ type }) => type === weapon)!.id });
  goOut(player);
  const { enemies } = placeOf(game, player.self);
  const foe = enemies[0]!.body;
  Object.assign(foe, { x: 21, y: 7.5, hp: 1e6, maxHp: 1e6 });
  // Too soon for whoever strikes back only with the blow
  foe.action = { type: 'attack', at: now, strikeAt: now + 100, until: now + 600 };
  expect(self().weaponSkills).toMatchObject({ skill: { id: skillId, usable: true } });
  expect(ask('weaponSkill', { action: 'use', skillId, targetId: foe.id })).toMatchObject({ ok: true });
  pass(600);
  expect(worked(foe as never)).toBe(true);
  expect(foe.hp).toBeLessThan(1e6);
  expect(game.events.find(({ type }) => type === 'weaponTechnique')).toMatchObject({
    skillId,
    target: foe.id,
    channel: 1,
  });
  expect(ask('weaponSkill', { action: 'use', skillId }).error).toMatch(/^พร้อมอีก/);
});
