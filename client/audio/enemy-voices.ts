/*
 * Picks a sound id for an enemy in two stages: the expansion's own voice if there is one,
 * otherwise a family derived from kind, boss or art, plus one of three variants. The ids built by
 * `enemyVoiceCue` must match those listed in `ENEMY_VOICE_SFX`, which the catalogue uses for
 * descriptions and file paths.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { EXTRA_ZOMBIE_ROSTER, FIELD_BOSS_ROSTER } from '../../shared/enemies/zombie-roster.ts';
import { expansionVoiceCue, type Speaker } from './expansion-audio.ts';

/** Chooses voices for enemies by their appearance. */

export const VOICE_FAMILIES = Object.freeze([
  'male',
  'female',
  'elderMale',
  'elderFemale',
  'heavy',
  'young',
  'dog',
  'rat',
  'slime',
  'boss',
] as const);

export type VoiceFamily = (typeof VOICE_FAMILIES)[number];
export type VoiceMode = 'attack' | 'nearby';

const VARIANTS = [1, 2, 3];

/**
 * Ten families, two modes and three variants make 60 ids, such as `enemy-dog-attack-2`.
 */
export const ENEMY_VOICE_SFX: readonly string[] = Object.freeze(
  VOICE_FAMILIES.flatMap((family) =>
    ['attack', 'nearby'].flatMap((mode) => VARIANTS.map((n) => `enemy-${family}-${mode}-${n}`)),
  ),
);

/** The art that an enemy uses, and whether it is of heavy build. */
type Look = readonly [art: string, heavy: boolean];

const FIRST_KINDS: Readonly<Record<string, Look>> = {
  walker: ['Male 24', false],
  nurse: ['Female 30', false],
  runner: ['Male 36', false],
  brute: ['Male 42', true],
  worker: ['Male 48', true],
  police: ['Male 54', true],
  hazmat: ['Male 60', true],
  commuter: ['Female 66', false],
  gigi: ['Female 24', false],
};

/**
 * Later entries win, so a roster row with the same kind replaces the one from `FIRST_KINDS`.
 */
const KINDS = new Map<string | undefined, Look>([
  ...Object.entries(FIRST_KINDS),
  ...EXTRA_ZOMBIE_ROSTER.map(({ kind, art, profile }): [string, Look] => [kind, [art, profile === 'brute']]),
]);
const FIELD_BOSSES = new Map(FIELD_BOSS_ROSTER.map(({ id, art }) => [id as string | undefined, art]));

const ANIMALS = new Set<string | undefined>(['dog', 'rat', 'slime']);
const HEAVY = /heavy shoulders|hulking|massive|muscular|broad.*body/is;
/**
 * Lies between the limits 23 and 57, so art without an age counts as neither young nor elder.
 */
const AGE_UNKNOWN = 35;

function voiceOfLook([art, heavy]: Look): VoiceFamily {
  const age = Number(/(?:Male|Female) (\d+)/.exec(art)?.[1] ?? AGE_UNKNOWN);
  const female = art.includes('Female');
  // Age is tested before build: `hazmat`, heavy with `Male 60`, gets `elderMale`, while `worker`
  // with `Male 48` gets `heavy`.
  if (age >= 57) return female ? 'elderFemale' : 'elderMale';
  if (heavy || HEAVY.test(art)) return 'heavy';
  if (age <= 23) return 'young';
  return female ? 'female' : 'male';
}

export function enemyVoiceFamily({ kind, bossId }: Speaker): VoiceFamily {
  if (ANIMALS.has(kind)) return kind as VoiceFamily;
  const boss = FIELD_BOSSES.get(bossId);
  // Passing true for heavy leaves a field boss only an elder voice or `heavy`, unless its art
  // suggests slime.
  if (boss) return /slime|sewage/i.test(boss) ? 'slime' : voiceOfLook([boss, true]);
  if (kind === 'boss' || bossId) return 'boss';
  return voiceOfLook(KINDS.get(kind) ?? ['Male', false]);
}

/** The sound of an enemy. `token` selects a variant, so that one strike sounds the same in all events about it. */
export function enemyVoiceCue(speaker: Speaker, mode: VoiceMode, token = ''): string {
  const own = EXPANSION_RUNTIME_ENABLED && expansionVoiceCue(speaker, mode);
  if (own) return own;
  let hash = 0;
  // `>>> 0` keeps the hash unsigned, so the remainder is never negative. An empty token gives
  // variant 1; `b` has code 98, remainder 2, and gives variant 3.
  for (const letter of token) hash = (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0;
  return `enemy-${enemyVoiceFamily(speaker)}-${mode}-${(hash % VARIANTS.length) + 1}`;
}
