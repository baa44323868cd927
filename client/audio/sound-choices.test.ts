/*
 * Pins down the choices behind the sounds: the file an id leads to, the voice and cue of an enemy,
 * the cue for a weapon, a floor or a command's answer, and the numbers for delay, gain and pan.
 * Each table hands plain literals to one function, so no mixer is set up and no state passes
 * between tests.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../../shared/items/rules.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { MapRecord } from '../../shared/types/world.ts';
import { assetUrl, RETIRED_SFX, SFX } from './catalog.ts';
import { enemyVoiceCue, enemyVoiceFamily } from './enemy-voices.ts';
import { spatial } from './hearing.ts';
import { weaponAudioDelay } from './weapon-attack-audio.ts';
import { resultCue, stepSurface, weaponCue } from './world-cues.ts';

test('no effect was lost, and none of the retired ones is back', () => {
  expect(Object.keys(SFX).length).toBeGreaterThanOrEqual(385);
  expect(RETIRED_SFX.filter((id) => id in SFX)).toEqual([]);
});

test.each([
  ['sfx', 'fishCatch', 'fishing-v1/fish-catch'],
  ['sfx', 'crowbarHit', 'rig-impact-v2/crowbarHit'],
  ['sfx', 'crowbarSwing', 'weapon-attacks-v1/crowbarSwing'],
  ['sfx', 'zombieAttack', 'enemy-v7/sfx/zombieAttack'],
  ['sfx', 'fist', 'combat-v3/sfx/fist'],
  ['sfx', 'click', 'v2/sfx/click'],
  ['sfx', 'boss-special-boss-railConductor-release-2', 'expansion-boss-specials-v1/boss-railConductor-release-2'],
  ['ambience', 'canal', 'v2/ambience/canal'],
  ['music', 'port', 'expansion-world-v1/music/port'],
  ['music', 'street', 'somber-v1/music/street'],
  ['music', 'shelter', 'city-places-v1/music/shelter'],
  ['music', 'fight77Battle', 'fight77-v1/fight77Battle'],
] as const)('the %s "%s" lies at %s', (kind, id, path) => {
  expect(assetUrl(kind, id)).toBe(`/assets/audio/${path}.wav`);
});

test.each([
  ['male', 'driver guard nobody runner walker'],
  ['female', 'clerk drowned gigi housekeeper nurse signaler surgeon'],
  ['heavy', 'brute police porter prisoner worker'],
  ['heavy', 'crashBoss doorBoss drainBoss mascotBoss nightBoss riotBoss surgeonBoss welderBoss'],
  ['elderMale', 'caretaker hazmat monk patient resident'],
  ['elderMale', 'coachBoss crematorBoss marketBoss portBoss signalBoss'],
  ['elderFemale', 'commuter teacher vendor'],
  ['young', 'courier student'],
  ['dog', 'dog'],
  ['rat', 'rat'],
  ['slime', 'sewerBoss slime'],
])('the voice %s belongs to %s', (family, enemies) => {
  // An id ending in Boss is passed as the bossId of a boss, so crashBoss becomes { kind: 'boss',
  // bossId: 'crashBoss' }; the others are kinds themselves.
  const voices = enemies
    .split(' ')
    .map((id) => enemyVoiceFamily(id.endsWith('Boss') ? { kind: 'boss', bossId: id } : { kind: id }));
  expect(new Set(voices)).toEqual(new Set([family]));
});

// The token settles the variant, so the same strike sounds the same: a walker gets 1 for '' and
// 'abc', but 2 for 'a'.
test.each([
  [{ kind: 'walker' }, '', 'enemy-male-attack-1'],
  [{ kind: 'walker' }, 'a', 'enemy-male-attack-2'],
  [{ kind: 'walker' }, 'abc', 'enemy-male-attack-1'],
  [{ kind: 'boss', bossId: 'boss-mallTitan' }, 'a', 'expansion-voice-boss-mallTitan-attack'],
  [{ kind: 'boss', bossId: 'akuma' }, '', 'enemy-boss-attack-1'],
])('%o strikes with the token "%s"', (enemy, token, cue) => {
  expect(enemyVoiceCue(enemy, 'attack', token)).toBe(cue);
});

// The Thai names mean old shotgun, fire axe and old sword. The last two have neither type nor
// ammunition, so the name alone must decide.
test.each([
  [{ type: 'crowbar', ...ITEMS.crowbar }, 'crowbarHit'],
  [{ type: 'weapon-civicServicePistol' }, 'expansion-weapon-civicServicePistol-hit'],
  [{ name: 'ปืนลูกซองเก่า', ammoType: 'shells' }, 'shotgun'],
  [{ type: 'flare', ammoType: 'flares' }, 'pistol'],
  [{ name: 'ขวานดับเพลิง' }, 'heavy'],
  [{ name: 'ดาบเก่า' }, 'blade'],
  [{ type: 'plank' }, 'blunt'],
  [{}, 'fist'],
])('a blow with %o', (weapon, cue) => {
  expect(weaponCue(weapon)).toBe(cue);
});

/**
 * Without strikeAt the hit is a fraction of these 600 ms: the crowbar's 188 at time 1100 puts it
 * at 1288, or 0.48 of the way. At 1400 that moment has passed and the delay is held at 0. An event
 * at 1600 is out, as until is exclusive, while one at 1000 belongs to the attack.
 */
const attack = { type: 'attack', at: 1000, until: 1600 };
test.each([
  ['before it lands', 'crowbar', 1100, undefined, 188],
  ['after it landed', 'crowbar', 1400, undefined, 0],
  ['for a blow of the next attack', 'crowbar', 1100, 1600, 0],
  ['with bare hands', undefined, 1100, undefined, 200],
  ['of the katana', 'sakuraKatana', 1000, 1000, 246],
])('how long a weapon waits %s', (_, type, time, eventAt, delay) => {
  expect(weaponAudioDelay(type, attack, time, eventAt)).toBeCloseTo(delay);
});

// Seen from (10, 10), a larger x pans right and a larger y pans left, up to 0.9 either way. At 13
// units nothing is left of the gain, and a point without coordinates is heard in full from the
// centre.
test.each([
  [{ x: 16.5, y: 10 }, 0.33, 0.65],
  [{ x: 10, y: 20 }, 0.095, -0.9],
  [{ x: 23, y: 10 }, 0, 0.9],
  [{}, 1, 0],
])('%o is heard', (point, gain, pan) => {
  const heard = spatial({ x: 10, y: 10 }, point);
  expect(heard.gain).toBeCloseTo(gain, 2);
  expect(heard.pan).toBeCloseTo(pan);
});

test('roads are paved, and rooms have their own floor', () => {
  const park = { id: 'suanluang', roads: [{ x: 0, y: 0, w: 4, h: 4 }] } as MapRecord;
  // The road's far edge at 4 still counts as paved.
  expect([4, 5].map((x) => stepSurface(park, { x, y: 4 }))).toEqual(['concrete', 'grass']);
  // The clinic keeps the park's road under (1, 1), so tile shows that the indoor floor goes first.
  const clinic = { ...park, id: 'pharmacy-inside', indoor: true };
  expect(stepSurface(clinic, { x: 1, y: 1 })).toBe('tile');
  expect(stepSurface(undefined, { x: 1, y: 1 })).toBe('concrete');
});

/**
 * ok is true even when the enhancement fails, so its outcome must be read from lastEnhancement.
 */
const enhanced = (success: boolean): CommandResult =>
  ({ ok: true, state: { self: { lastEnhancement: { at: 1, success } } } }) as unknown as CommandResult;
// The flag before the cue is quiet: it hushes the error but not the storage sound. The row
// constructor guards against finding an inherited property of a plain object in place of a cue.
test.each<[string, Record<string, unknown>, CommandResult, boolean, string | undefined]>([
  ['attack', {}, { ok: false, code: 'ATTACK_COOLDOWN' }, false, undefined],
  ['attack', {}, { ok: false, error: 'กระสุนหมด หาเพิ่มก่อน' }, false, 'empty'],
  ['use', {}, { ok: false, error: 'ใช้ไม่ได้' }, false, 'error'],
  ['use', {}, { ok: false, error: 'ใช้ไม่ได้' }, true, undefined],
  ['service', { action: 'enhance' }, enhanced(true), false, 'enhance'],
  ['service', { action: 'enhance' }, enhanced(false), false, 'enhanceFail'],
  ['service', { action: 'enhance' }, { ok: true }, false, undefined],
  ['service', { action: 'save' }, { ok: true }, false, 'save'],
  ['warehouse', {}, { ok: true, duplicate: true }, false, undefined],
  ['warehouse', {}, { ok: true }, true, 'storage'],
  ['constructor', {}, { ok: true }, false, undefined],
])('the answer to %s %o: %o', (type, data, result, quiet, cue) => {
  expect(resultCue(type, data, result, quiet)?.[0]).toBe(cue);
});
