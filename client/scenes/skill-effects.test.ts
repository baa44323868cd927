/*
 * Checks which skill and weapon events become effects, how long they last and how visibly they are
 * painted. Events are plain objects wrapped in a snapshot and fed to update; active or a draw
 * function then shows what was kept. The drawing tests use a stage whose art only notes the family
 * and alpha of each clip, so no canvas is needed.
 */
import { expect, test } from 'vitest';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { SkillSpriteArt } from './effects/skill-sprite-effects.ts';
import {
  drawSurvivorSkillAura,
  drawSurvivorSkillEffects,
  SKILL_EFFECT_LIMIT,
  SurvivorSkillEffects,
} from './effects/survivor-skill-effects.ts';
import { drawWeaponTechniqueEffects, WeaponTechniqueEffects } from './effects/weapon-technique-effects.ts';

const NOW = 50_000;
const ME = { id: 'nara', mapId: 'street', channel: 1, x: 5, y: 5, height: 94 };
const FRIEND = { ...ME, id: 'krit', x: 8 };

/**
 * Holds just the fields these tests need, hence the cast. The friend is in every snapshot, so
 * effects aimed at 'krit' can find a position.
 */
const snapshot = (events: object[], self: object = ME, time = NOW): StateSnapshot =>
  ({ time, self, players: [FRIEND], enemies: [], events }) as unknown as StateSnapshot;

/**
 * By default the event is 100 ms old at NOW, on the player's own map and channel. It has no id
 * unless a test adds one.
 */
const use = (skillId: string, more: Partial<WorldEvent> = {}): object => ({
  type: 'survivorAbility',
  skillId,
  actor: 'nara',
  mapId: 'street',
  channel: 1,
  x: 6,
  y: 6,
  at: NOW - 100,
  ...more,
});

test.each([
  ['medicHeal', 1600],
  ['scavengerSurvey', 6000],
  ['hunterBrace', 4500],
  ['hunterMark', 1050],
])('%s is seen for %i ms', (skill, lifetime) => {
  const effects = new SurvivorSkillEffects();
  effects.update(snapshot([use(skill)]));
  // Ages count from the event's own time, NOW - 100. The lifetime is exclusive: medicHeal is still
  // active at 1599 ms and gone at 1600.
  expect([lifetime - 1, lifetime].map((age) => effects.active(NOW - 100 + age).length)).toEqual([1, 0]);
});

test('each use counts once, the newest are kept, and another channel forgets them', () => {
  const effects = new SurvivorSkillEffects();
  const count = (): number => effects.active(NOW).length;
  const healing = use('medicHeal', { target: 'krit' });
  // The same healing arrives in two snapshots but must count once. The event from another map and
  // the one with an unknown skill must leave nothing.
  for (let i = 0; i < 2; i++)
    effects.update(snapshot([healing, use('medicHeal', { mapId: 'shelter' }), use('nothing')]));
  // The effect sits on its target at 8, 5, not at the 6, 6 given in the event.
  expect(effects.active(NOW)).toMatchObject([{ position: { x: 8, y: 5 } }]);
  // Distinct ids make these 70 separate uses, so it is the limit that holds the count down, not
  // the check for repeats.
  effects.update(snapshot(Array.from({ length: 70 }, (_, i) => use('hunterMark', { id: `use-${i}` }))));
  expect(count()).toBe(SKILL_EFFECT_LIMIT);
  effects.update(snapshot([], { ...ME, channel: 2 }));
  expect(count()).toBe(0);
});

/** A stage that notes which clips are painted, and how visible. */
function stageWith(families: readonly string[], sight = 1) {
  const painted: string[] = [];
  const art = new SkillSpriteArt(Object.fromEntries(families.map((family) => [family, []])));
  art.paint = (_, { family, alpha }) => !!painted.push(`${family} ${alpha}`);
  const stage = {
    ctx: {},
    zoom: 1,
    width: 800,
    height: 600,
    reduced: false,
    // A flat projection will do, since the tests look at families and alphas, not at places.
    project: (x: number, y: number) => ({ x: x * 20, y: y * 20 }),
    directionalVisibility: { alpha: () => sight },
    skillSpriteArt: art,
    survivorSkillEffects: new SurvivorSkillEffects(),
    weaponTechniqueEffects: new WeaponTechniqueEffects(),
    state: undefined as StateSnapshot | undefined,
  };
  return { stage: stage as never as Parameters<typeof drawSurvivorSkillEffects>[0], painted };
}

test('healing shines around the healed, or flashes where there is no shine', () => {
  for (const [families, expected] of [
    [['medic'], ['medic 1']],
    [['medic', 'recoveryaura', 'guardaura'], ['recoveryaura 0.42']],
  ] as const) {
    const { stage, painted } = stageWith(families);
    stage.state = snapshot([use('medicHeal', { target: 'krit' })]);
    stage.survivorSkillEffects!.update(stage.state);
    drawSurvivorSkillEffects(stage, NOW);
    drawSurvivorSkillAura(stage, FRIEND as never, { x: 0, y: 0 }, NOW);
    // The player wasn't healed, so this call must add nothing to the list in either case.
    drawSurvivorSkillAura(stage, ME as never, { x: 0, y: 0 }, NOW);
    expect(painted).toEqual(expected);
  }
});

/**
 * Both ends of the blow matter: fromX and fromY give its start, the target its end. Repeats carry
 * the same attackId.
 */
const landed = (more: object = {}): object =>
  use('swordRiposte', {
    type: 'weaponTechnique',
    attackId: 'a1',
    target: 'krit',
    fromX: 5,
    fromY: 5,
    ...more,
  } as never);

// The table covers one rule per row. The blow 500 ms old is already over, the one followed by 128
// newer events is no longer looked at, and of twenty separate blows 16 stay.
test.each<[string, object[], number]>([
  ['landed', [landed()], 1],
  ['landed, told twice', [landed(), landed()], 1],
  ['without a channel', [landed({ channel: undefined })], 0],
  ['of long ago', [landed({ at: NOW - 500 })], 0],
  ['from nowhere', [landed({ fromX: undefined })], 0],
  ['before 128 other events', [landed(), ...Array.from({ length: 128 }, () => use('hunterMark'))], 0],
  ['landed twenty times', Array.from({ length: 20 }, (_, i) => landed({ attackId: `a${i}` })), 16],
])('a weapon technique %s', (_, events, count) => {
  const effects = new WeaponTechniqueEffects();
  effects.update(snapshot(events));
  expect(effects.active(NOW)).toHaveLength(count);
});

test('a blow is as visible as the worse seen of its two ends', () => {
  for (const [events, sight, expected] of [
    [[landed({ actor: 'krit', target: 'nara' })], 0.5, ['hunter 0.5']],
    [[landed()], 0.04, []],
  ] as const) {
    // The stage returns the same sight for whatever point is asked, so 0.5 passes straight into
    // the alpha, while 0.04 is too faint to paint and the draw function returns 0.
    const { stage, painted } = stageWith(['hunter'], sight);
    stage.state = snapshot(events as never);
    stage.weaponTechniqueEffects!.update(stage.state);
    expect(drawWeaponTechniqueEffects(stage, NOW)).toBe(expected.length);
    expect(painted).toEqual(expected);
  }
});
