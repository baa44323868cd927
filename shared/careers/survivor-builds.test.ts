/*
 * Pins down how a stored career record becomes a usable build: mastery, slots, ranks,
 * specialization, talents, and the skill numbers and certificates that follow from them. Most
 * tests make a player with `survivor`, add the choices under test to the record and read the
 * result of `buildConfig` or of a function beside it. Stored choices are treated as untrustworthy
 * input: what is closed, foreign, repeated or of the wrong type has to drop out without an error.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../body/town.ts';
import type { SurvivorRoleRecord } from '../types/careers.ts';
import {
  MASTERY_XP,
  ROLE_SKILLS,
  ROLE_SPECIALIZATIONS,
  ROLE_TALENTS,
  ROLE_TRAINING,
  buildConfig,
  buildModifiers,
  buildUnlocked,
  completedTrainingPath,
  masteryProgress,
  rankCost,
  rankOptions,
  rankUnlockReason,
  resolveBuildSkill,
  skillConfig,
  skillsOf,
  trainingObjectiveProgress,
  type Survivor,
} from './survivor-builds.ts';
import { ROLE_PRACTICE_METRICS } from './survivor-practice.ts';
import { selectedSurvivorRole, SURVIVOR_ROLE_IDS, validSurvivorRole } from './survivor-roles.ts';

/** A player with this mastery level in every role, and this combat level. */
function survivor(mastery: number, combat: number, record: SurvivorRoleRecord = {}): Survivor {
  // Levels count from 1 and the tables from 0, so level 1 reads the first entry. The XP is the
  // exact threshold, which puts the player at the very start of that level.
  const xp = MASTERY_XP[mastery - 1]!;
  // The record is spread last, so a test can replace the masteries as well as add choices.
  return {
    skills: { combat: LEVEL_XP[combat - 1]! },
    survivorRole: {
      masteries: { hunter: { xp }, medic: { xp }, engineer: { xp }, runner: { xp }, scavenger: { xp } },
      ...record,
    },
  };
}

test('somebody without a career record hunts with three skills and three points', () => {
  const config = buildConfig({});
  // Even an empty object yields a complete build, so callers need no special case for new players.
  expect(config).toMatchObject({
    role: 'hunter',
    combatLevel: 1,
    slots: ['hunterInterrupt', 'hunterMark', 'hunterCleave'],
    talents: {},
    ranks: { hunterInterrupt: 1, hunterMark: 1, hunterCleave: 1 },
    mastery: { level: 1, total: 0, remaining: 20 },
    points: { earned: 3, used: 0, remaining: 3 },
  });
  expect(config.specialization).toBeUndefined();
  // Comparing the set of values with one zero shows that there are modifiers and that none has an
  // effect yet.
  expect(new Set(Object.values(config.modifiers))).toEqual(new Set([0]));
  // `constructor` and `toString` exist on every plain object, so these two lines fail if a role is
  // looked up without checking for own keys.
  expect(selectedSurvivorRole({ survivorRole: { selected: 'constructor' } })).toBe('hunter');
  expect(validSurvivorRole('toString')).toBe(false);
});

test('mastery is read out of its total, which ends at the last level', () => {
  // Fractions are kept: 19.5 of 20 leaves 0.5, with no rounding up to the next level.
  expect(masteryProgress(19.5)).toEqual({ level: 1, total: 19.5, xp: 19.5, nextXp: 20, remaining: 0.5, max: false });
  // Beyond 40,500 the total itself is cut back, so 99,999 gives the same result as the exact top.
  const top = { level: 20, total: 40_500, xp: 0, nextXp: 0, remaining: 0, max: true };
  expect([40_500, 99_999].map(masteryProgress)).toEqual([top, top]);
  // A numeric string counts as nothing too, rather than being converted.
  for (const nothing of ['500', NaN, Infinity, -5, undefined]) expect(masteryProgress(nothing).total).toBe(0);
});

test('slots keep what is open, once, and are filled in the order of the table', () => {
  // Mastery and combat get the same level, so neither can hold a slot back on its own. The cast
  // lets a test store something that isn't a list.
  const slots = (mastery: number, stored: unknown) =>
    buildConfig(survivor(mastery, mastery, { slotsByRole: { hunter: stored as string[] } }), 'hunter').slots;
  // `hunterExecute` is closed at level 1 and the second `hunterMark` is a repeat. One choice is
  // left, and the table's first skills that aren't chosen yet fill the other two slots.
  expect(slots(1, ['hunterExecute', 'hunterMark', 'hunterMark'])).toEqual([
    'hunterMark',
    'hunterInterrupt',
    'hunterCleave',
  ]);
  // At level 7 `hunterExecute` is open and keeps its place in front; the medic's skill is dropped
  // for a hunter.
  expect(slots(7, ['hunterExecute', 'medicHeal'])).toEqual(['hunterExecute', 'hunterInterrupt', 'hunterMark']);
  expect(slots(1, [])).toEqual(['hunterInterrupt', 'hunterMark', 'hunterCleave']);
  expect(slots(1, 'hunterMark')).toEqual(['hunterInterrupt', 'hunterMark', 'hunterCleave']);
});

test('ranks are paid in the order of the table; what is closed or too dear falls to the first', () => {
  // Returns the two ranks and the points spent, so that a refused rank can be seen to cost
  // nothing.
  const ranks = (mastery: number, combat: number, stored: Record<string, number>) => {
    const config = buildConfig(survivor(mastery, combat, { ranksByRole: { hunter: stored } }), 'hunter');
    return [config.ranks['hunterInterrupt'], config.ranks['hunterMark'], config.points.used];
  };
  // Three points are earned at level 1. The first rank 3 costs 2 and leaves 1, too little for the
  // second, which falls to rank 1 instead of to the best rank it could afford.
  expect(ranks(1, 1, { hunterInterrupt: 3, hunterMark: 3 })).toEqual([3, 1, 2]);
  // Rank 4 needs level 12 in both mastery and combat, so combat 11 closes it despite enough
  // mastery.
  expect(ranks(12, 11, { hunterInterrupt: 4 })).toEqual([1, 1, 0]);
  // Rank 4 costs 5 points; the fractional rank 2.5 falls to the first and adds nothing.
  expect(ranks(12, 12, { hunterInterrupt: 4, hunterMark: 2.5 })).toEqual([4, 1, 5]);
  // Two skills at rank 5 use 18 points, so one costs 9.
  expect(ranks(20, 20, { hunterInterrupt: 5, hunterMark: 5 })).toEqual([5, 5, 18]);

  // A rank that doesn't exist costs Infinity, which no budget can cover.
  expect([1, 4, 2.5, 6].map(rankCost)).toEqual([0, 5, Infinity, Infinity]);
  // Rank 5 needs level 16 in both, so combat 15 leaves it out.
  expect(rankOptions(16, 15)).toEqual([1, 2, 3, 4]);
  expect(rankUnlockReason(12, 11, 4)).toBe('ต้องมีความชำนาญอาชีพและระดับต่อสู้ Lv.12');
  expect(rankUnlockReason(20, 20, 6)).toBe('ขั้นสกิลต้องเป็น 1–5');
  expect(rankUnlockReason(20, 20, 5)).toBeUndefined();
});

test('a choice counts for its own role and tier, and only once it is open', () => {
  // Talents are stored under tiers 1, 2 and 3 by their position in the call, whatever tier their
  // id names, so a call can put a talent in the wrong tier.
  const hunter = (mastery: number, combat: number, specialization: string, ...talents: string[]) => {
    const config = buildConfig(
      survivor(mastery, combat, {
        specializationByRole: { hunter: specialization },
        talentsByRole: { hunter: Object.fromEntries(talents.map((id, i) => [i + 1, id])) },
      }),
      'hunter',
    );
    // The talents come last, so the length of the array shows how many were accepted.
    return [config.specialization, config.mechanic?.id, ...Object.values(config.talents)];
  };
  const [one, two, three] = ['hunter-1-riposte', 'hunter-2-reach', 'hunter-3-breaker'];
  // Combat 9 doesn't make up for mastery 1.
  expect(hunter(1, 9, 'hunter-vanguard', one)).toEqual([undefined, undefined]);
  // The second talent is still closed at mastery 5 and combat 3, while the specialization and the
  // first are open.
  expect(hunter(5, 3, 'hunter-vanguard', one, two)).toEqual(['hunter-vanguard', 'interruptCleaveWindow', one]);
  // The medic's specialization is refused, and that doesn't affect the three talents beside it.
  expect(hunter(8, 6, 'medic-triage', one, two, three)).toEqual([undefined, undefined, one, two, three]);
  // Here a tier 2 talent lies under tier 1 and a medic's talent under tier 2; both are dropped.
  expect(hunter(8, 6, 'constructor', two, 'medic-2-ward')).toEqual([undefined, undefined]);
  expect(buildUnlocked(survivor(20, 20), ROLE_TALENTS['medic-1-gentle'], 'hunter')).toBe(false);
});

test('modifiers are summed in one order, to the last binary digit', () => {
  // The tier is read from the middle part of the id, so `hunter-3-breaker` goes under 3 even when
  // tier 2 is left out.
  const of = (role: 'hunter' | 'scavenger', specialization: string | null, ...talents: string[]) =>
    buildModifiers(
      survivor(20, 20, {
        specializationByRole: { [role]: specialization },
        talentsByRole: { [role]: Object.fromEntries(talents.map((id) => [id.split('-')[1], id])) },
      }),
      role,
    );
  // Floating-point sums depend on the order of addition. `toBe` allows no tolerance, so adding the
  // same parts in another order could fail here with 0.65.
  expect(of('hunter', 'hunter-vanguard', 'hunter-1-riposte', 'hunter-3-breaker').controlPercent).toBe(
    0.6499999999999999,
  );
  const carrier = ['scavenger-1-pockets', 'scavenger-2-move', 'scavenger-3-convoy'];
  expect(of('scavenger', null, ...carrier).carryWeight).toBe(6000);
});

test('a skill costs and lasts what its rank and the build make of it', () => {
  // The rank is set after the record is spread, so it replaces any ranks in that record. Level 20
  // in both tracks keeps every rank open.
  const resolve = (id: string, rank: number, record: SurvivorRoleRecord = {}) => {
    const { role } = ROLE_SKILLS[id]!;
    const skill = skillConfig(survivor(20, 20, { ...record, ranksByRole: { [role]: { [id]: rank } } }), id)!;
    return [skill.cooldownMs, skill.durationMs, skill.cost.focus, skill.cost.fatigue];
  };
  // Numbers are cooldown, duration, focus and fatigue. From rank 4 to 5 `hunterCleave` drops from
  // 19,800 to 19,360 ms and from 6.13 to 5.95 fatigue, while its focus stays at 21.
  const cases: [string, number, SurvivorRoleRecord, number[]][] = [
    ['hunterCleave', 5, {}, [19_360, 0, 21, 5.95]],
    ['hunterCleave', 4, {}, [19_800, 0, 21, 6.13]],
    ['hunterInterrupt', 4, {}, [14_400, 813, 16, 3.5]],
    ['medicRecoveryzone', 5, {}, [26_400, 10_400, 26, 2.55]],
    ['medicRecoveryzone', 1, { specializationByRole: { medic: 'medic-sanctuary' } }, [34_500, 9600, 30, 3]],
    ['medicHeal', 1, { specializationByRole: { medic: 'medic-triage' } }, [10_000, 0, 14, 1.15]],
    [
      'engineerSupplyzone',
      5,
      { talentsByRole: { engineer: { 1: 'engineer-1-fast', 3: 'engineer-3-overclock' } } },
      [20_160, 11_800, 32, 3.15],
    ],
  ];
  for (const [id, rank, record, numbers] of cases) expect(resolve(id, rank, record), `${id} ${rank}`).toEqual(numbers);
});

test('a rank that is closed resolves as the first, and says what the next one needs', () => {
  // The ranks are replaced after the build is made, so `resolveBuildSkill` has to check them again
  // by itself.
  const config = { ...buildConfig(survivor(16, 15), 'hunter'), ranks: { hunterExecute: 5, hunterMark: 4 } };
  // Rank 5 is closed at combat 15, so the skill resolves as rank 1. Its next rank is then 2, which
  // is open and needs no reason.
  expect(resolveBuildSkill('hunterExecute', config)).toMatchObject({ rank: 1, nextRankReason: undefined });
  // Rank 4 is open and kept, so the reason speaks of rank 5.
  expect(resolveBuildSkill('hunterMark', config)).toMatchObject({
    rank: 4,
    powerMultiplier: 1.3,
    equipped: true,
    nextRankReason: 'ต้องมีความชำนาญอาชีพและระดับต่อสู้ Lv.16',
  });
  // A skill of another role, an inherited name and a missing build all give undefined.
  for (const [id, build] of [
    ['medicHeal', config],
    ['constructor', config],
    ['hunterMark', null],
  ] as const)
    expect(resolveBuildSkill(id, build)).toBeUndefined();
});

test('the tables hold what they promise', () => {
  const skills = SURVIVOR_ROLE_IDS.flatMap(skillsOf).map(({ id }) => id);
  // Object keys can't repeat, so two roles sharing an id would make the key list shorter than the
  // list of skills. The order must match as well.
  expect(Object.keys(ROLE_SKILLS), 'each under an id of its own').toEqual(skills);
  expect([ROLE_SPECIALIZATIONS, ROLE_TALENTS].map((table) => Object.keys(table).length)).toEqual([15, 45]);
  const certificates = Object.values(ROLE_TRAINING).flat();
  const metrics = certificates.flatMap(({ paths }) => paths.flatMap(({ objectives }) => objectives));
  // Lists the objectives whose metric has no entry of its own; with such a metric, nothing in that
  // table could feed the objective.
  expect(metrics.filter(({ metric }) => !Object.hasOwn(ROLE_PRACTICE_METRICS, metric))).toEqual([]);
  // The order of the paths matters, since the first one that is complete is the one reported.
  expect(ROLE_TRAINING.medic.map(({ paths }) => paths.map(({ id }) => id).join(' '))).toEqual([
    ...Array<string>(3).fill('legacy world npc'),
    ...Array<string>(4).fill('radio world dungeon support'),
  ]);
  expect(ROLE_TRAINING.runner[3]!.paths[2]!.objectives).toEqual([
    { metric: 'dungeonKills', target: 24 },
    { metric: 'dungeonBossKills', target: 1 },
    { metric: 'avoided', target: 100 },
  ]);
});

test('a certificate counts all history on its first path, and the rest from where it opened', () => {
  const certificate = ROLE_TRAINING.engineer[3]!;
  const [radio, world] = certificate.paths;
  const [devices, crafts, visits] = world!.objectives;
  const progress = (record: Parameters<typeof completedTrainingPath>[1]) =>
    [devices, crafts, visits].map((objective) => trainingObjectiveProgress(record, certificate, world!, objective!));
  const metrics = { deviceLured: 9, deviceSlowed: 8, deviceAbsorbed: -4, crafts: 5, visits: 6 };
  // Without a baseline, devices and crafts count nothing although the metrics hold some, while the
  // visits count in full.
  expect(progress({ metrics })).toEqual([0, 0, 6]);
  const trainingBaselines = { [certificate.id]: { world: { devices: 2, crafts: 9 } } };
  // Devices add up 9 + 8 and take the negative value as 0, which makes 17, less the baseline of 2.
  // Crafts would be 5 − 9 and stop at 0.
  expect(progress({ metrics, trainingBaselines })).toEqual([15, 0, 6]);

  const done = { ...metrics, crafts: 20, fieldRepair: 5 };
  // Both paths are complete here, and the earlier one is returned.
  expect(completedTrainingPath(certificate, { metrics: done, trainingBaselines })).toBe(radio);
  // Without field repairs the first path is open again, so the second one counts: 15 devices, 20 −
  // 9 = 11 crafts and 6 visits are enough.
  expect(completedTrainingPath(certificate, { metrics: { ...done, fieldRepair: 0 }, trainingBaselines })).toBe(world);

  const medic = ROLE_TRAINING.medic[0]!;
  const patients = {
    metrics: { fieldMedicine: 2, crafts: 1 },
    trainingBaselines: { [medic.id]: { npc: { fieldMedicine: 0, crafts: 0 } } },
  };
  // The same work counts at level 3 but not at level 2. The baselines of 0 are needed to let the
  // path count from the start.
  expect([2, 3].map((level) => completedTrainingPath(medic, patients, level)?.id)).toEqual([undefined, 'npc']);
});
