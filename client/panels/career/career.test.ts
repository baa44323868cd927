/*
 * Checks the logic behind the career panel: build drafts, the order of training paths, skill
 * requests, radio missions, ground aiming, pictures and weapon techniques. Most cases feed a
 * hand-made state and a fresh view into one function and compare the request, or the reason for
 * refusing, that comes back. One test runs the simulation instead and uses the state it gives a
 * player. Helpers such as builds and run add only the part of the state that a case needs.
 */
import { describe, expect, test } from 'vitest';
import { mintMany, receive } from '../../../origin/simulation/goods/bag.ts';
import { careerOf } from '../../../origin/simulation/careers/career.ts';
import { warp } from '../../../origin/simulation/moving/travel.ts';
import { Views, plainState } from '../../../origin/simulation/view.ts';
import { startTrial } from '../../../origin/trial.ts';
import {
  buildConfig,
  ROLE_SKILLS,
  ROLE_TRAINING,
  skillsOf,
  type Survivor,
} from '../../../shared/careers/survivor-builds.ts';
import { WEAPON_SKILLS } from '../../../shared/combat/weapon-skills.ts';
import { SURVIVOR_ROLES } from '../../../shared/careers/survivor-roles.ts';
import type { RoleBuildView, RoleCareerView } from '../../../shared/types/careers.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { trainingCardMarkup } from './career-training.ts';
import { createGroundTargeting } from './skills/ground-targeting.ts';
import { createSurvivorViewContext, type JournalView } from './journal/journal-view.ts';
import { radioHandoffRequest, radioStartRequest, radioWorkRequest } from './radio/radio-requests.ts';
import { adjustRoleRankDraft, hydrateRoleBuild, roleConfigDraft, roleDraftError } from './skills/role-build.ts';
import { roleSkillState, type SkillRecord } from './skills/skill-slots.ts';
import { survivorAbilityCommand } from './skills/survivor-ability.ts';
import { type SurvivorArtKind, survivorArtSource, validateSurvivorArtManifest } from './skills/survivor-art.ts';
import { weaponSkillMarkup, weaponSkillState } from './skills/weapon-skill-ui.ts';

/**
 * snapshot takes this as the current time, so the cases write cooldowns relative to it.
 */
const NOW = 1_000_000;

/**
 * The player stands at (20, 7.5) on 'street', and the distances in the cases are counted from
 * there. Fields in self replace the defaults whole instead of being merged into them.
 */
const snapshot = (self: object, more: object = {}): StateSnapshot => {
  const player = {
    id: 'nara',
    mapId: 'street',
    x: 20,
    y: 7.5,
    hp: 90,
    maxHp: 100,
    inventory: [],
    equipment: {},
    ...self,
  };
  return { time: NOW, self: player, players: [], enemies: [], ...more } as unknown as StateSnapshot;
};

const viewing = (more: Partial<JournalView> = {}): JournalView => ({ ...createSurvivorViewContext().view, ...more });

test('what one has chosen lasts as long as one plays the character', () => {
  const { view, bind } = createSurvivorViewContext();
  expect(bind(snapshot({}))).toBe(true);
  view.tab = 'roles';
  expect(bind(snapshot({ x: 3 }))).toBe(false);
  expect(view.tab).toBe('roles');
  // The array is evaluated from left to right, so view.tab is read after the first bind(undefined)
  // has reset it. Having no state counts as a change even when repeated.
  expect([bind(undefined), view.tab, bind(undefined)]).toEqual([true, 'character', true]);
});

// The build

const ENGINEER: Survivor = {
  skills: { combat: 48_500 },
  survivorRole: { selected: 'engineer', masteries: { engineer: { xp: 280 } } },
};

/**
 * Each skill starts at rank 1 and is unlocked if the mastery level that buildConfig finds reaches
 * its minimum. Fields in more replace those of the role, so a case can set points or training by
 * hand.
 */
function builds(survivor: Survivor, more: Partial<RoleCareerView> = {}): StateSnapshot {
  const config = buildConfig(survivor, 'engineer');
  const skills = skillsOf('engineer').map(({ id, minMastery }) => ({
    id,
    rank: 1,
    unlocked: config.mastery.level >= minMastery,
  }));
  const role = { id: 'engineer', config, mastery: config.mastery, points: config.points, skills, ...more };
  const build = { selected: 'engineer', canConfigure: true, presets: [], roles: [role] } as unknown as RoleBuildView;
  return snapshot({ survivorRoles: { build } });
}

/**
 * The cases use these by position. The one with a locked skill needs the last of OTHERS to stay
 * above ENGINEER's mastery level, so changing that xp or the order of skills can break it.
 */
const [FIRST, SECOND, THIRD, ...OTHERS] = skillsOf('engineer').map(({ id }) => id) as [
  string,
  string,
  string,
  ...string[],
];

test.each([
  ['as it is', {}, undefined],
  ['with a skill twice', { slots: [FIRST, FIRST, THIRD] }, 'เลือกสกิลที่ไม่ซ้ำกัน 3 ช่อง'],
  ['with two skills', { slots: [FIRST, SECOND] }, 'เลือกสกิลที่ไม่ซ้ำกัน 3 ช่อง'],
  ['with a locked skill', { slots: [FIRST, SECOND, OTHERS.at(-1)!] }, 'เลือกเฉพาะสกิลที่ปลดล็อกแล้ว'],
  ['with a rank out of reach', { ranks: { [FIRST]: 5 } }, 'เลือกขั้นสกิลที่ปลดล็อกแล้วของอาชีพนี้'],
  ['with another career’s skill', { ranks: { medicHeal: 1 } }, 'เลือกขั้นสกิลที่ปลดล็อกแล้วของอาชีพนี้'],
  ['beyond its points', { ranks: { [FIRST]: 2, [SECOND]: 2, [THIRD]: 2 } }, 'แต้มฝึกไม่พอ · ลดขั้นสกิลหรือฝึกอาชีพเพิ่ม'],
])('a draft %s', (_, change, error) => {
  // Two points are set by hand, and three skills at rank 2 go beyond them. In the draft below,
  // change replaces slots or ranks whole, so ranks then holds only the skills that the case names.
  const state = builds(ENGINEER, { points: { earned: 2, used: 0, remaining: 2 } });
  const draft = roleConfigDraft(state, viewing())!;
  expect(roleDraftError({ ...draft, config: { ...draft.config, ...change } })).toBe(error);
});

test('ranks change by one, in the draft alone', () => {
  const state = builds(ENGINEER);
  const raised = adjustRoleRankDraft(state, viewing(), FIRST, 1);
  expect(raised).toMatchObject({ role: 'engineer', config: { ranks: { [FIRST]: 2 } } });
  // Read with a fresh view, the rank is still 1: the raise lives only in the returned config. Once
  // that config is put into buildDrafts, lowering starts from 2 and gives 1.
  expect(roleConfigDraft(state, viewing())!.config.ranks[FIRST]).toBe(1);
  const view = viewing({ buildDrafts: { engineer: 'config' in raised ? raised.config : undefined } });
  expect(adjustRoleRankDraft(state, view, FIRST, -1)).toMatchObject({ config: { ranks: { [FIRST]: 1 } } });
  expect(adjustRoleRankDraft(state, viewing(), FIRST, -1).error).toBe('สกิลนี้อยู่ขั้นแรกแล้ว');
  expect(adjustRoleRankDraft(state, viewing(), FIRST, 2).error).toBe('ปรับได้ครั้งละ 1 ขั้น');
});

test('the way on which one has come farthest is shown first; of two alike, the one through the world', () => {
  const certificate = ROLE_TRAINING.engineer.find(({ paths }) => paths.some(({ id }) => id === 'world'))!;
  const first = certificate.paths[0]!;
  // Brings the first path to a share of each target, while the empty pathProgress leaves the
  // others at 0. At 0 they tie and 'world' wins; at 0.2 the first path's score beats 0; at 1 it is
  // complete.
  const shownFirst = (share: number): string | undefined => {
    const objectives = first.objectives.map((objective) => ({ ...objective, progress: share * objective.target }));
    const training = [{ id: certificate.id, pathsVersion: 1, pathProgress: {}, unlocked: true, objectives }];
    const role = hydrateRoleBuild(builds(ENGINEER, { training: training as never }))!.roles[0]!;
    // Finds the first path in the markup, which is the one drawn in full, as the others follow
    // inside details.
    return /data-training-path="([^"]+)"/.exec(trainingCardMarkup(role.training[0]!, role).text)?.[1];
  };
  expect([0, 0.2, 1].map(shownFirst)).toEqual(['world', first.id, first.id]);
});

// Using skills

const ALLIES = [
  { id: 'nara', name: 'นารา', hp: 90, maxHp: 100 },
  { id: 'krit', name: 'กฤต', hp: 20, maxHp: 100, mapId: 'street', x: 21, y: 8 },
  { id: 'far', name: 'ฟ้า', hp: 10, maxHp: 100, mapId: 'street', x: 60, y: 8 },
];
/**
 * Stands 2 away from the player, outside a range of 1.5.
 */
const ENEMY = { id: 'z1', mapId: 'street', x: 22, y: 7.5, hp: 30 };
/**
 * At the same place as ENEMY, but its radius counts towards the reach: 2 - 0.6 = 1.4, which is
 * within 1.5.
 */
const GIANT = { ...ENEMY, id: 'z2', combat: { hitRadius: 0.6 } };
const SCRAP = { id: 's1', type: 'scrap' };

// Results are matched in part, so a case names only the fields it is about. A wait of 4200 ms is
// rounded up to 5 seconds. Range 50 takes in 'far', about 40 away with the lowest hp. An id that
// is not in the inventory, such as 'lost', drops out of itemIds.
test.each<[string, Partial<SkillRecord>, object, Partial<JournalView>, object]>([
  ['waits for its own cooldown', { readyAt: NOW + 4200 }, {}, {}, { seconds: 5, reason: 'พร้อมอีก 5 วินาที' }],
  ['is told why not by the server', { usable: false, reason: 'สมาธิไม่พอ' }, {}, {}, { reason: 'สมาธิไม่พอ' }],
  ['needs an enemy', { targetKind: 'enemy' }, {}, {}, { reason: 'เลือกศัตรูเป็นเป้าหมายก่อน' }],
  ['strikes the target', { targetKind: 'enemy' }, { target: 'z1' }, {}, { body: { target: 'z1' } }],
  [
    'reaches only so far',
    { targetKind: 'enemy', range: 1.5 },
    { target: 'z1' },
    {},
    { reason: 'เป้าหมายอยู่นอกระยะ 1.5 ช่อง' },
  ],
  ['reaches the edge of a large body', { targetKind: 'enemy', range: 1.5 }, { target: 'z2' }, {}, { usable: true }],
  ['helps whoever is chosen', { targetKind: 'ally' }, {}, { allyId: 'krit' }, { body: { target: 'krit' } }],
  [
    'helps nobody else then',
    { targetKind: 'ally' },
    {},
    { allyId: 'gone' },
    { reason: 'ผู้รับที่เลือกอยู่นอกระยะ · เลือกผู้รับใหม่' },
  ],
  ['helps the most hurt', { targetKind: 'ally', range: 50 }, {}, {}, { body: { target: 'far' } }],
  ['asks for a place', { targetKind: 'ground' }, {}, {}, { needsGroundTarget: true, usable: true }],
  ['asks for gear', { id: 'scavengerSalvage' }, {}, {}, { reason: 'เลือกของที่ต้องการใช้ในตั้งค่าสกิล 1–3 ชิ้น' }],
  [
    'takes the gear chosen',
    { id: 'scavengerSalvage' },
    {},
    { salvageItemIds: ['s1', 'lost'] },
    { body: { itemIds: ['s1'] } },
  ],
])('a skill %s', (_, skill, self, view, expected) => {
  const row = { id: 'skill', readyAt: 0, ...skill };
  const survivorRoles = { slots: [row.id], skillbook: [row], allies: ALLIES };
  const state = snapshot({ survivorRoles, inventory: [SCRAP], ...self }, { enemies: [ENEMY, GIANT] });
  const result = roleSkillState(state, 0, viewing(view));
  expect(result).toMatchObject(expected);
  expect(result.usable).toBe(!result.reason);
});

// The last column is what goes along with the action 'use': {} expects the bare command, undefined
// expects none. In 'shelter' the medic still gets a command and the runner does not, and a locked
// bandage does not count as one.
test.each<[string, object, object | undefined]>([
  ['runner', {}, {}],
  ['runner', { survivorRoles: { readyAt: NOW + 1 } }, undefined],
  ['runner', { mapId: 'shelter' }, undefined],
  ['engineer', {}, undefined],
  ['engineer', { inventory: [SCRAP] }, {}],
  ['medic', { inventory: [{ id: 'b', type: 'bandage' }], mapId: 'shelter' }, { target: 'far' }],
  ['medic', { inventory: [{ id: 'b', type: 'bandage', locked: true }] }, undefined],
])('the one ability of a %s with %j', (selected, { survivorRoles, ...self }: { survivorRoles?: object }, body) => {
  const state = snapshot({ ...self, survivorRoles: { selected, allies: ALLIES, ...survivorRoles } });
  expect(survivorAbilityCommand(state, viewing())?.body).toEqual(body && { action: 'use', ...body });
});

// Radio rescue

const run = (more: object): Partial<SelfState> =>
  ({ radioRescue: { run: { members: [{ id: 'krit' }, { id: 'far' }], tasks: [], ...more } } }) as never;

test('a mission starts at the wanted difficulty, or at the first that it has', () => {
  const missions = [
    { id: 'streetCourier', available: true },
    { id: 'streetPatrol', available: false },
  ];
  const state = snapshot({ radioRescue: { catalogVersion: 2, tiers: [{ id: 'scout' }, { id: 'veteran' }], missions } });
  const start = (id: string, radioTier: string) => radioStartRequest(state, viewing({ radioTier }), id);
  expect(start('streetCourier', 'veteran')).toEqual({ action: 'start', missionId: 'streetCourier', tier: 'veteran' });
  expect(start('streetCourier', 'nonsense')).toMatchObject({ tier: 'scout' });
  expect(start('streetPatrol', 'scout')).toBeUndefined();
});

// With the player at x 20, a task 1.7 away is near enough and one 1.9 away is not. radioItemIds
// holds the chosen item for each task; if that id is not in the inventory, another item of the
// required type takes its place.
test.each([
  ['beside it', { x: 21.7, y: 7.5 }, {}, { action: 'work', objective: 't' }],
  ['too far off', { x: 21.9, y: 7.5 }, {}, undefined],
  ['without the item', { x: 20, y: 7.5, requiredItem: { type: 'scrap' } }, {}, undefined],
  ['with the item', { x: 20, y: 7.5, requiredItem: { type: 'scrap' } }, { t: 's1' }, { itemId: 's1' }],
  ['with the next one', { x: 20, y: 7.5, requiredItem: { type: 'scrap' } }, { t: 'used up' }, { itemId: 's1' }],
])('work at a task %s', (_, task, radioItemIds, body) => {
  const tasks = [{ id: 't', active: true, mapId: 'street', ...task }];
  const request = radioWorkRequest(snapshot({ inventory: [SCRAP], ...run({ tasks }) }), viewing({ radioItemIds }), 't');
  if (body) expect(request).toMatchObject(body);
  else expect(request).toBeUndefined();
});

// Only the first case meets all conditions: the player owns the cargo, and the other is a member
// and near. 'far' is a member too but stands about 40 away, and one cannot hand the load to
// oneself.
test.each([
  ['krit', { owner: 'nara' }, true],
  ['krit', { owner: 'krit' }, false],
  ['far', { owner: 'nara' }, false],
  ['nara', { owner: 'nara' }, false],
])('handing the load to %s when %j', (target, cargo, possible) => {
  const state = snapshot({ survivorRoles: { allies: ALLIES }, ...run({ cargo }) });
  expect(radioHandoffRequest(state, target)).toEqual(possible ? { action: 'handoff', target } : undefined);
});

test.each([
  ['street', 1],
  ['street', 2],
  ['market', 2],
])('friends as the server tells of them can be helped and given the load: %s, channel %i', (mapId, channel) => {
  const { game, player, join, pass } = startTrial();
  const friend = join('ก้อง');
  // Both share the same channel and spot, so neither distance nor channel can be the reason if
  // help is refused.
  for (const who of [player, friend]) {
    who.self.channel = channel;
    warp(game, who, { mapId, x: 20, y: 7.5 });
  }
  pass(100);
  careerOf(player).role = { selected: 'medic', slotsByRole: { medic: ['medicHeal'] } };
  careerOf(player).version += 1;
  receive(player.self, mintMany(game, ['bandage']));
  const { id } = friend;
  // Hurts one person at a time and restores the hp afterwards, so the expected target is first the
  // player and then the friend.
  const healing = (hurt: typeof player) => {
    hurt.self.hp = 40;
    const state = plainState(new Views(game).of(player));
    hurt.self.hp = hurt.self.maxHp;
    return roleSkillState(state, 0, viewing()).body;
  };
  expect([player, friend].map(healing)).toMatchObject([{ target: player.id }, { target: id }]);

  const { self, ...state } = plainState(new Views(game).of(player));
  const cargo = run({ members: [{ id }], cargo: { owner: player.id } });
  expect(radioHandoffRequest({ ...state, self: { ...self, ...cargo } }, id)).toMatchObject({ target: id });
});

// Aiming at the ground

test('a place can be chosen within reach, until one is taken elsewhere', async () => {
  let state = snapshot({});
  const said: string[] = [];
  const renderer: { survivorAim?: unknown } = {};
  const aim = createGroundTargeting({
    getState: () => state,
    renderer: renderer as never,
    onPrompt: (text) => said.push(text),
  });
  expect(aim.choose({ x: 20, y: 8 })).toBe(false);
  // The promise is kept and not awaited here: it settles only when choose gets a point within
  // reach further down, so awaiting it now would hang the test.
  const chosen = aim.request({ skillId: 'engineerDecoy', range: 2 });
  // This point is 2.5 away, beyond the range of 2. choose still returns true because a request is
  // open, but it prompts again and goes on waiting. The later point at (20, 8) is only 0.5 away
  // and settles it.
  expect(aim.choose({ x: 20, y: 10 })).toBe(true);
  expect(said.at(-1)).toBe('เลือกจุดในวงระยะสกิล');
  aim.update(state);
  aim.choose({ x: 20, y: 8 });
  expect(await chosen).toEqual({ x: 20, y: 8 });
  expect([aim.active, renderer.survivorAim]).toEqual([false, undefined]);

  const broken = aim.request({ skillId: 'engineerDecoy' });
  // The assignment inside the call lets getState and update see the same new state. The changed
  // lastWarp ends the aim, and the promise resolves to undefined instead of rejecting.
  aim.update((state = snapshot({ lastWarp: 7 })));
  expect(await broken).toBeUndefined();
});

test('a list of career pictures is good when each stands where the journal looks for it', () => {
  const row = (kind: SurvivorArtKind, ids: readonly string[]): object =>
    Object.fromEntries(ids.map((id) => [id, { src: survivorArtSource(kind, id) }]));
  const manifest = {
    version: 2,
    skills: row('skills', Object.keys(ROLE_SKILLS)),
    roles: row('roles', Object.keys(SURVIVOR_ROLES)),
    systems: row('systems', ['journal', 'training', 'radio', 'collection', 'shortcuts']),
  };
  expect(validateSurvivorArtManifest(manifest)).toEqual({ valid: true, missing: [] });
  expect(validateSurvivorArtManifest({ ...manifest, version: 1 })).toEqual({ valid: false, missing: [] });
  expect(validateSurvivorArtManifest({ ...manifest, roles: undefined }).missing).toContain('roles.medic');
  const pictures = [manifest.skills, manifest.roles, manifest.systems].flatMap(Object.keys);
  // Without a manifest each expected picture is reported, so the count must match the lists above.
  // The system ids there are written by hand and have to grow with those that the validator
  // expects.
  expect(validateSurvivorArtManifest(undefined).missing).toHaveLength(pictures.length);
});

describe('the weapon technique', () => {
  const [id, technique] = Object.entries(WEAPON_SKILLS)[0]!;
  const state = (skill: object, enemies: object[] = []): any => ({
    time: 10_000,
    enemies,
    self: { id: 'p', mapId: 'street', channel: 1, x: 5, y: 5, target: 'z', weaponSkills: { skill: { id, ...skill } } },
  });

  // A cooldown outranks usable: 12_500 - 10_000 leaves 2.5 seconds, shown as 3. The empty record
  // is blocked with a general text, since it brings no reason of its own.
  test.each([
    [{ usable: true, readyAt: 12_500 }, 'cooldown', 'พร้อมอีก 3 วินาที'],
    [{ unlocked: false }, 'locked', 'ระดับต่อสู้ยังไม่ถึง'],
    [{ usable: false, reason: 'สมาธิไม่พอ' }, 'resource', 'สมาธิไม่พอ'],
    [{}, 'blocked', 'ยังใช้วิชาอาวุธไม่ได้'],
    [{ usable: true }, 'ready', 'พร้อมใช้'],
  ])('%o is %s', (skill, status, reason) => {
    const { text } = weaponSkillMarkup(state(skill));
    expect(text).toContain(`data-state="${status}"`);
    expect(text).toContain(`${technique.profileName} · ปุ่ม V · `);
    expect(text).toContain(reason);
  });

  test('aims only at who lives, here and within reach', () => {
    // At x 7 the enemy is exactly 2 away, which range 2 still includes. A radius of 0.6 brings 2.5
    // down to 1.9, while 7.1 is just out of reach. The id 'y' fails because the player's target is
    // 'z'.
    const enemy = { id: 'z', hp: 1, mapId: 'street', channel: 1, x: 7, y: 5 };
    const aim = (more: object): unknown =>
      weaponSkillState(state({ usable: true, range: 2 }, [{ ...enemy, ...more }]))?.body;
    for (const more of [{}, { x: 7.5, combat: { hitRadius: 0.6 } }])
      expect(aim(more)).toEqual({ action: 'use', skillId: id, targetId: 'z' });
    for (const more of [{ hp: 0 }, { x: 7.1 }, { channel: 2 }, { id: 'y' }])
      expect(aim(more)).not.toHaveProperty('targetId');
    // Plain objects inherit a 'constructor' property, so this id gives no technique only if
    // inherited names are left out of the lookup.
    expect(weaponSkillState(state({ id: 'constructor' }))).toBeUndefined();
  });
});
