/*
 * Checks the way from a character's state to what is drawn: which gear is accepted, when a cached
 * plan is renewed, which pose a moment gives, and how hits and weapon glow appear. Small helpers
 * build characters and snapshots with just the fields a case needs. Each test makes its own cache,
 * queue or reaction, so tests don't influence each other, but the calls within one test build on
 * each other and must keep their order.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { CharacterView } from '../renderer/surface.ts';
import { attackAura } from './combat/attack-aura.ts';
import { RigPlanCache } from './plan-cache.ts';
import { ConfirmedHitQueue, type Registry, rigSelection, rigState } from './policy.ts';
import { ReceivedHitReaction } from './combat/received-hit.ts';

/**
 * The prefixed key is found only for a cosmetic item of type `bomber`; plain gear is looked up by
 * its bare type.
 */
const registry: Registry = new Map([
  ['jacket', { slot: 'armor' }],
  ['crowbar', { slot: 'weapon' }],
  ['fashion:bomber', { slot: 'armor' }],
]);
const somebody = (more: Partial<CharacterView> = {}): CharacterView => ({ id: 'a', x: 0, y: 0, ...more });
const wearing = (slot: string, type: string, cosmetic = false): CharacterView =>
  somebody({ equipmentVisuals: { [slot]: { type, cosmetic, artId: `avatar-${type}` } } });

test.each([
  ['nothing', somebody(), {}],
  ['worn gear', wearing('armor', 'jacket'), { armor: 'jacket' }],
  ['a fashion under its own name', wearing('armor', 'bomber', true), { armor: 'fashion:bomber' }],
  ['gear in a slot that is not its own', wearing('head', 'jacket'), 'unsupported-equipment'],
  [
    'unknown gear, before its parts are looked at',
    somebody({ ...wearing('armor', 'cape'), appearance: { parts: { face: 1 } } }),
    'unsupported-equipment',
  ],
  ['a face of parts', somebody({ appearance: { parts: { face: 1 } } }), 'appearance-parts-compatibility'],
])('the rig draws %s', (_, character, expected) => {
  // An accepted look is compared by its choices and a refused one by its reason, which is why the
  // table holds both objects and strings.
  const plan = rigSelection(character, registry);
  expect(plan.supported ? plan.choices : plan.reason).toEqual(expected);
});

test('a kit of its own comes only with a colour that was paid for', () => {
  const keyOf = (color?: string, cosmetic = false): string => {
    const type = cosmetic ? 'bomber' : 'jacket';
    const worn = somebody({ equipmentVisuals: { armor: { type, cosmetic, color } } });
    // A new cache each time, so that the key can only come from the look given here.
    return new RigPlanCache().key(worn, 'south', registry).key!;
  };
  // The first colour gives the same key as no colour at all, while red ends up in the key in lower
  // case.
  expect([keyOf('#414853'), keyOf('#FF0000')]).toEqual([keyOf(), expect.stringContaining('{"armor":"#ff0000"}')]);
  expect([keyOf('#414853', true), keyOf('#73835b', true)]).toEqual([keyOf(undefined, true), keyOf(undefined, true)]);
  // The same colour left the key of the cosmetic item unchanged above, so it is the cosmetic flag
  // that makes the difference.
  expect(keyOf('#73835b')).not.toBe(keyOf());
});

/**
 * Lasts from 1000 to 2000, so the table below, which looks at 1500, sees it halfway through.
 */
const action = (type: string, more = {}) => ({ type, at: 1000, until: 2000, ...more });

// Sitting since 1200 means 300 of 600 ms at 1500, hence 0.5. Whoever sat down at 700 and gets up
// at 1000 was also at 0.5, and half of that is left. A strike due at 1500 has just reached 320;
// one due at 1750 has had 500 of its 750 ms, and 320 × 500 / 750 is 213.3.
test.each([
  ['sits down over 600 ms', { resting: { phase: 'sitting', startedAt: 1200 } }, false, { pose: 'sit', sit: 0.5 }],
  ['sits at once where little moves', { resting: { phase: 'sitting', startedAt: 1200 } }, true, { sit: 1 }],
  ['gets up from as deep as they sat', { action: action('standRest', { sitStartedAt: 700 }) }, false, { sit: 0.25 }],
  [
    'walks off at once, though just seated',
    { walking: true, action: action('standRest') },
    false,
    { pose: 'walk', sit: 0 },
  ],
  ['strikes', { action: action('attack') }, false, { attackMs: 320 }],
  ['lands a technique', { action: { ...action('attack'), strikeAt: 1500 } }, false, { attackMs: 320 }],
  [
    'winds up for long',
    { action: { ...action('attack'), strikeAt: 1750 } },
    false,
    { attackMs: expect.closeTo(213.3, 1) },
  ],
  [
    'does not strike while seated',
    { action: action('attack'), resting: { phase: 'sitting', startedAt: 0 } },
    false,
    { attackMs: undefined },
  ],
  ['eats', { action: action('eat') }, false, { special: 'eat' }],
  ['dines', { action: action('eat', { mealAtTable: true }), atTable: true }, false, { special: 'dine' }],
  ['has no table yet', { action: action('eat', { mealAtTable: true }) }, false, { special: 'eat' }],
  ['fishes', { fishing: { auto: true, phase: 'waiting' } }, false, { special: 'fish' }],
  ['has a bite', { fishing: { auto: true, phase: 'reeling' } }, false, { special: 'reel' }],
  ['fishes, on their portrait', { fishing: { auto: true }, rigPortrait: true }, false, { special: undefined }],
  ['runs', { walking: true, sprinting: true }, false, { pose: 'run' }],
  ['is gone', { dead: true }, false, { hidden: true }],
])('somebody who %s', (_, more, reduced, expected) => {
  const state = rigState(somebody(more as Partial<CharacterView>), 1500, 0, reduced);
  // The two defaults let a row expect undefined even if the state leaves the field out, as
  // `toMatchObject` wants the field to be present.
  expect({ attackMs: undefined, special: undefined, ...state }).toMatchObject(expected);
});

test('a look is judged again only when it changes, in place as well', () => {
  const plans = new RigPlanCache();
  const character = somebody({ appearance: { gender: 'male', shirt: '#aa0000' } });
  const first = plans.key(character, 'south', registry);
  // `toBe` asks for the very same object, not just an equal one.
  expect(plans.key(character, 'south', registry)).toBe(first);
  expect(plans.key(character, 'east', registry).key).not.toBe(first.key);
  // The second direction was served from the same record, so the look was judged only once.
  expect(plans.builds).toBe(1);
  // Changes the object that the cache has already seen, so comparing references alone would miss
  // it.
  character.appearance!.shirt = '#00aa00';
  expect(plans.key(character, 'south', registry).key).not.toBe(first.key);
  character.equipmentVisuals = { weapon: { type: 'crowbar' } };
  expect(plans.key(character, 'south', registry)).toMatchObject({ choices: { weapon: 'crowbar' } });
});

/**
 * The cast allows a snapshot with only the fields that these tests need.
 */
const fight = (time: number, events: object[], mapId = 'm'): StateSnapshot =>
  ({
    time,
    self: { id: 'me', x: 0, y: 0, mapId, action: { type: 'attack', at: 1000, until: 1900 } },
    players: [],
    enemies: [{ id: 'z', kind: 'walker', x: 0, y: 1 }],
    events,
  }) as unknown as StateSnapshot;

test('a blow of ours shows once, when it is seen to land, and not on another map', () => {
  const hits = new ConfirmedHitQueue();
  const blow = {
    id: 'h',
    type: 'hit',
    source: 'player',
    actor: 'me',
    target: 'z',
    damage: 4,
    mapId: 'm',
    at: 1000,
    x: 1,
    y: 0,
    weaponType: 'restoredPistol',
  };
  // At 549 it is already 451 ms old in the first snapshot, and the queue is expected to leave it
  // out.
  const late = { ...blow, id: 'late', at: 549 };
  // The blow happened at 1000 but is due on screen at 1198, so the call at 1100 still returns it.
  expect(hits.ingest(fight(1000, [blow, late]))).toMatchObject([{ id: 'h', visualAt: 1198 }]);
  expect(hits.ingest(fight(1100, [blow]))).toHaveLength(1);
  expect(hits.ingest(fight(1200, [blow], 'elsewhere'))).toHaveLength(0);

  const unsteady = new ConfirmedHitQueue();
  // The second argument is the time the picture has reached. The snapshot is at 1500, but the
  // picture is at 1100 and thus before 1198.
  expect(unsteady.ingest(fight(1500, [blow], 'm'), 1100), 'the picture has yet to come to it').toHaveLength(1);
  // The event is gone from the snapshot, so the queue has to remember it. It is still returned 302
  // ms after it was due, but no longer after 502 ms.
  expect(unsteady.ingest(fight(1900, []), 1500)).toHaveLength(1);
  expect(unsteady.ingest(fight(2100, []), 1700)).toHaveLength(0);
});

test('a blow on a player throws them away from the enemy and fades', () => {
  const reaction = new ReceivedHitReaction();
  const blow = { id: 'h', type: 'hit', source: 'enemy', actor: 'z', target: 'me', damage: 4, mapId: 'm', at: 1000 };
  reaction.update(fight(1010, [blow]));
  // The flash is much shorter than the push: it is over 90 ms after the blow, when the body is
  // still displaced, and the body is back in place after 360 ms.
  expect(reaction.flashAlpha('me', 1030)).toBeGreaterThan(0.5);
  expect(reaction.flashAlpha('me', 1090)).toBe(0);
  expect(reaction.pose('me', 1100, 1).x).toBeGreaterThan(1);
  // The last argument suppresses the movement entirely, at a moment when it would otherwise be
  // visible.
  expect(reaction.pose('me', 1100, 1, true)).toEqual({ x: 0, y: 0, angle: 0 });
  expect(reaction.pose('me', 1360, 1)).toEqual({ x: 0, y: 0, angle: 0 });
});

// Levels 1 and 20 glow, and both values grow between them. Level 0, a level above 20 and a
// fraction such as 2.5 give no glow at all.
test.each([
  [0, 0, 0],
  [1, 2.35, 0.245],
  [20, 9, 0.72],
  [2.5, 0, 0],
  [21, 0, 0],
])('a weapon of +%s glows', (level, width, alpha) => {
  const aura = attackAura(level);
  expect([aura.width, aura.alpha]).toEqual([expect.closeTo(width), expect.closeTo(alpha)]);
});
