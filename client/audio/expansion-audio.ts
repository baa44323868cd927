/*
 * Derives the expansion's sound tables from a few sources: the keys of `EXPANSION_SCORES` serve as
 * map ids for ambience and ground, and the enemy lists yield voices and their files. Cue functions
 * and path tables share their naming, so a cue made by `expansionVoiceCue` or `specialCue` is also
 * a key in the matching table. The catalogue merges these tables into its own, which makes a
 * changed name here change both the cue and the address of its file.
 */
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../../shared/districts/catalogue/enemies.ts';
import { own } from '../../shared/kit/own.ts';
import type { Instrument, Score } from './score.ts';

/** The sounds of the districts beyond the port: their music, their enemies' own voices, the great attacks, the crane. */

const piece = (
  title: string,
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  voice: Instrument,
  tension: number,
): Score => ({ title, bpm, root, chords, motif, voice, tension, bars: 16 });

// prettier-ignore
export const EXPANSION_SCORES = Object.freeze<Record<string, Score>>({
  port: piece('เครนเงียบเหนือท่าเรือ', 88, 43, [0, 3, 8, 7], [0, 7, 10, 12, 7, 3, 2, 0], 'muted', 2),
  latkrabang: piece('เงาระหว่างคลังขนส่ง', 92, 45, [0, 8, 3, 7], [12, 7, 10, 3, 14, 12, 7, 2], 'muted', 2),
  bangkhen: piece('เสียงระฆังมหาวิทยาลัยร้าง', 86, 50, [0, 5, 8, 7], [19, 15, 14, 12, 10, 7, 12, 14], 'bell', 1),
  donmueang: piece('เที่ยวบินที่ไม่กลับมา', 96, 46, [0, 3, 10, 7], [0, 7, 12, 14, 10, 7, 3, 2], 'flute', 2),
  rangsit: piece('แสงสะท้อนในคลองตลาดบางกอกน้อย', 90, 48, [0, 10, 5, 7], [15, 12, 10, 7, 3, 7, 14, 10], 'plucked', 2),
  pathumthani: piece('โรงงานหลังแนวคันน้ำ', 100, 43, [0, 1, 8, 7], [0, 3, 7, 8, 12, 7, 3, 1], 'muted', 3),
  nonthaburi: piece('รถไฟเที่ยวสุดท้ายริมเจ้าพระยา', 104, 45, [0, 8, 10, 7], [12, 10, 7, 3, 0, 7, 14, 10], 'bell', 3),
  bangkoknoi: piece('ลมผ่านสถานีเก่าชุมชนบางพลัด', 94, 48, [0, 5, 8, 7], [19, 14, 12, 10, 7, 3, 10, 14], 'flute', 3),
  'bangphlat-B1-inside': piece('แสงอุ่นใต้ศูนย์พักพิง', 84, 50, [0, 5, 3, 10], [12, 7, 14, 12, 10, 7, 5, 7], 'muted', 0),
  'bangphlat-G-inside': piece('โถงที่ยังมีผู้รอดชีวิต', 92, 53, [0, 5, 8, 10], [12, 14, 17, 19, 17, 14, 12, 7], 'plucked', 0),
  'bangphlat-2-inside': piece('ของพร้อมก่อนออกเดินทาง', 96, 55, [0, 10, 5, 3], [12, 19, 17, 14, 12, 7, 10, 14], 'plucked', 0),
  'bangphlat-3-inside': piece('ประกายไฟของช่างเมืองบางพลัด', 90, 50, [0, 3, 5, 10], [7, 12, 15, 14, 12, 10, 7, 5], 'bell', 0),
  'bangphlat-4-inside': piece('พักฟื้นเหนือเมืองเงียบ', 80, 55, [0, 5, 3, 8], [19, 17, 14, 12, 10, 14, 12, 7], 'flute', 0),
  'bangphlat-roof-inside': piece('ลมแม่น้ำบนดาดฟ้า', 86, 53, [0, 8, 5, 10], [12, 19, 17, 14, 10, 7, 12, 14], 'flute', 1),
});

/**
 * Only the choice of ambience depends on this set; the ground is decided separately in `soundOf`.
 */
const BY_THE_WATER = new Set(['port', 'rangsit', 'pathumthani', 'nonthaburi']);

/**
 * The interiors are recognised first, by a part of their name. Otherwise `port` gives port
 * ambience on metal, `rangsit` port ambience on concrete, and `latkrabang` street ambience on
 * concrete.
 */
function soundOf(map: string): readonly [ambience: string, surface: string] {
  if (map.includes('bangphlat-')) return ['headquarters', 'tile'];
  return [BY_THE_WATER.has(map) ? 'port' : 'street', map === 'port' ? 'metal' : 'concrete'];
}

/** Ambience and kind of ground of each map. */
export const EXPANSION_MAP_AUDIO: Readonly<Record<string, readonly [ambience: string, surface: string]>> =
  Object.freeze(Object.fromEntries(Object.keys(EXPANSION_SCORES).map((map) => [map, soundOf(map)])));

/**
 * The order counts, because `EXPANSION_VOICES` computes each variant from the position: the first
 * foe gets 1, the sixth 1.2. Inserting a foe in the middle shifts the variant of all that follow.
 */
const FOES = [...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES];

/**
 * The art descriptions are Thai, and the two words searched for mean elderly and woman. Tests run
 * from strongest to weakest: a boss id beats everything, then sex and age count, and `heavy` is
 * left for a mini boss that is neither female nor elderly.
 */
function familyOf({ id, art, combat }: (typeof FOES)[number]): string {
  if (id.startsWith('boss-')) return 'boss';
  const old = art.includes('สูงวัย');
  if (art.includes('หญิง')) return old ? 'elderFemale' : 'female';
  return old ? 'elderMale' : combat.miniBoss ? 'heavy' : 'male';
}

/** A voice for each enemy: the sound of its family, varied by its place in the list. */
export const EXPANSION_VOICES: Readonly<Record<string, { family: string; variant: number }>> = Object.freeze(
  Object.fromEntries(FOES.map((foe, i) => [foe.id, { family: familyOf(foe), variant: 1 + i / 25 }])),
);

export type ExpansionVoiceMode = 'attack' | 'nearby' | 'death';
/**
 * Each mode adds one cue and one file per foe to `EXPANSION_AUDIO_PATHS`, so a new mode needs a
 * recording for all of them.
 */
export const EXPANSION_VOICE_MODES: readonly ExpansionVoiceMode[] = ['attack', 'nearby', 'death'];

export const EXPANSION_AUDIO_PATHS: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(
    Object.keys(EXPANSION_VOICES).flatMap((id) =>
      EXPANSION_VOICE_MODES.map((mode) => [
        `expansion-voice-${id}-${mode}`,
        `/assets/audio/expansion-world-v1/sfx/${id}-${mode}.wav`,
      ]),
    ),
  ),
);

/** The properties of an enemy that determine its voice. */
export interface Speaker {
  kind?: string;
  bossId?: string;
  skinId?: string;
}

export function expansionVoiceCue({ bossId, skinId, kind }: Speaker, mode: ExpansionVoiceMode): string | undefined {
  // `||` also skips empty strings. The first id that is present decides alone: a `bossId` without
  // a voice gives undefined even if `kind` has one, and `enemyVoiceCue` then falls back to a
  // family voice.
  const id = bossId || skinId || kind;
  return own(EXPANSION_VOICES, id) && `expansion-voice-${id}-${mode}`;
}

export type SpecialPhase = 'prepare' | 'release' | 'impact';
const PHASES: readonly SpecialPhase[] = ['prepare', 'release', 'impact'];
/**
 * Named once because three places must agree on it: the design table and both the phase test and
 * the numbering in `specialName`.
 */
const CONDUCTOR = 'boss-railConductor';

/** The components of the sounds of each boss's special attack. */
export const BOSS_SPECIAL_SOUND_DESIGNS: Readonly<Record<string, string>> = Object.freeze({
  'boss-freightKing': 'chain',
  'boss-overpassCrawler': 'landing',
  'boss-campusChampion': 'rush',
  'boss-hangarWarden': 'scrap',
  'boss-terminalHowler': 'howl',
  'boss-mallTitan': 'debris',
  'boss-canalMatriarch': 'mud',
  'boss-chemicalForeman': 'pressure',
  'boss-civicBulwark': 'shield',
  [CONDUCTOR]: 'rail',
});

/**
 * Only the conductor's release is numbered, counting from 1: pulse 1 gives
 * `boss-railConductor-release-2`. Elsewhere the pulse is ignored, so `specialCues` meets the same
 * name three times and its set removes the repeats. That leaves three cues for an ordinary boss
 * and five for the conductor.
 */
const specialName = (bossId: string, phase: SpecialPhase, pulse: number): string =>
  `${bossId}-${phase}${bossId === CONDUCTOR && phase === 'release' ? `-${pulse + 1}` : ''}`;

export const specialCue = (bossId: string, phase: SpecialPhase, pulse = 0): string =>
  `boss-special-${specialName(bossId, phase, pulse)}`;

/** All sounds of a boss's special attack; the conductor's is released three times. */
export const specialCues = (bossId: string): string[] => [
  ...new Set(PHASES.flatMap((phase) => [0, 1, 2].map((pulse) => specialCue(bossId, phase, pulse)))),
];

/**
 * Nine bosses with three cues and the conductor with five make 32 files. The file name is the cue
 * without its prefix, so `boss-special-boss-mallTitan-impact` leads to
 * `boss-mallTitan-impact.wav`. `flatMap` also hands over an index, which `specialCues` ignores; a
 * second parameter there would receive it.
 */
export const BOSS_SPECIAL_AUDIO_PATHS: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(
    Object.keys(BOSS_SPECIAL_SOUND_DESIGNS)
      .flatMap(specialCues)
      .map((cue) => [cue, `/assets/audio/expansion-boss-specials-v1/${cue.slice('boss-special-'.length)}.wav`]),
  ),
);

/**
 * Holds the cues that `CraneAudio` plays. One missing here would still get an address from
 * `assetUrl`, but in the default folder instead of `crane-v1`.
 */
export const CRANE_AUDIO_PATHS: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(
    ['craneMotor', 'craneCable', 'craneAlarm', 'craneOpened', 'craneClosed'].map((cue) => [
      cue,
      `/assets/audio/crane-v1/${cue}.wav`,
    ]),
  ),
);
