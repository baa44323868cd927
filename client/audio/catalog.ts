/*
 * Gathers the tables that say which sound ids exist, how they are described and where their files
 * lie. Tables of the city, enemy, weapon and expansion modules are spread into them, and where an
 * id occurs twice the later spread wins. Whether a loop may sound and where its file lies are
 * separate questions: `musicEnabled` and `ambienceEnabled` answer the first, while `assetUrl`
 * looks in `PATHS` and otherwise builds an address in the default folder. Scores, maps and
 * descriptions of the expansion join only while `EXPANSION_RUNTIME_ENABLED` is true. Stored
 * volumes pass through `audioSettings`, which repairs each field on its own.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { MEASURED_WEAPONS } from '../../shared/items/held-things.ts';
import { own } from '../../shared/kit/own.ts';
import { CITY_THEMES } from './city-themes.ts';
import { ENEMY_VOICE_SFX } from './enemy-voices.ts';
import {
  BOSS_SPECIAL_AUDIO_PATHS,
  CRANE_AUDIO_PATHS,
  EXPANSION_AUDIO_PATHS,
  EXPANSION_MAP_AUDIO,
  EXPANSION_SCORES,
} from './expansion-audio.ts';
import type { Instrument, Score } from './score.ts';
import { EXPANSION_WEAPON_SFX_PATHS, NEW_WEAPON_SFX } from './weapon-attack-audio.ts';

/** Every sound that the game may play, and where its file lies. */

/** Music and ambience are loops, one of each at a time; effects play once. */
export type SoundKind = 'music' | 'ambience' | 'sfx';

/**
 * The texture also decides whether an ambience is heard at all, since `RETIRED_AMBIENCES` is
 * derived from it.
 */
export interface Ambience {
  title: string;
  texture: 'wind' | 'room' | 'water' | 'rain';
}

/**
 * Fixes the length at 16 bars and takes the voice last, so that a row names one only when it
 * differs from `ranat`, as `fallen` does with `flute`.
 */
const piece = (
  title: string,
  bpm: number,
  root: number,
  chords: readonly number[],
  motif: readonly number[],
  tension: number,
  voice: Instrument = 'ranat',
): Score => ({ title, bpm, root, chords, motif, voice, tension, bars: 16 });

// prettier-ignore
const SOMBER: Readonly<Record<string, Score>> = {
  street: piece('ถนนที่ไร้ผู้คน', 76, 45, [0, 8, 3, 7], [12, 10, 7, 3, 7, 10, 14, 12], 1),
  hospital: piece('เสียงสะท้อนในตึกผู้ป่วย', 66, 47, [0, 3, 8, 5], [15, 14, 12, 7, 10, 7, 3, 2], 1),
  market: piece('แผงค้าที่ปิดตาย', 78, 48, [0, 5, 8, 7], [7, 10, 12, 15, 14, 10, 7, 5], 1),
  quarantine: piece('แนวกักกันสุดท้าย', 72, 43, [0, 8, 5, 7], [12, 8, 7, 3, 2, 3, 7, 8], 2),
  suanluang: piece('เงาริมคลองสวนหลวง', 70, 50, [0, 3, 10, 7], [7, 10, 14, 15, 12, 10, 7, 3], 1),
  onnut: piece('อ่อนนุชหลังพระอาทิตย์ตก', 74, 46, [0, 10, 8, 7], [12, 15, 14, 10, 7, 8, 10, 7], 2),
  phrakhanong: piece('รถเที่ยวสุดท้ายที่พระโขนง', 72, 45, [0, 5, 3, 7], [15, 12, 10, 7, 12, 10, 8, 7], 2),
  khlongtoei: piece('เหล็กและเงาในคลองเตย', 70, 41, [0, 8, 10, 7], [12, 7, 8, 10, 3, 7, 2, 0], 3),
  port: piece('ปลายทางที่ท่าเรือ', 68, 40, [0, 3, 8, 7], [7, 10, 12, 7, 15, 14, 10, 7], 3),
};

/** The pieces for the ruined districts, and how fast each goes. */
export const SOMBER_TEMPOS: Readonly<Record<string, number>> = Object.freeze(
  Object.fromEntries(Object.entries(SOMBER).map(([id, { bpm }]) => [id, bpm])),
);

/**
 * Kept apart because two scores use it: `combat` as it stands, and `fight77Battle` with another
 * title, 144 bpm instead of 132 and tension 5 instead of 4. A change to its chords or motif alters
 * both.
 */
const COMBAT = piece('อย่าหยุดวิ่ง', 132, 45, [0, 0, 8, 7], [12, 12, 15, 12, 19, 17, 15, 10], 4);

/**
 * The order of the spreads matters. With the expansion enabled, its `port` replaces the one from
 * `SOMBER`, so the piece goes at 88 bpm instead of 68. Spreading `false` adds nothing, which is
 * why the flag can stand directly before `&&`. Naming `shelter` early only fixes its place in the
 * key order, as `CITY_THEMES` writes the same value again.
 */
export const SCORES: Readonly<Record<string, Score>> = {
  title: piece('เมืองยังมีแสงไฟ', 72, 50, [0, 5, 9, 7], [12, 16, 19, 16, 14, 12, 9, 7], 0),
  shelter: CITY_THEMES.shelter!,
  ...SOMBER,
  ...CITY_THEMES,
  combat: COMBAT,
  boss: piece('ผู้ติดเชื้อเหนือมนุษย์', 140, 40, [0, 1, 8, 7], [12, 13, 12, 7, 8, 7, 3, 1], 5),
  fallen: piece('ยังไม่ใช่จุดจบ', 60, 45, [0, 8, 5, 7], [12, 10, 7, 3, 7, 5, 3, 0], 0, 'flute'),
  fight77Battle: { ...COMBAT, title: 'โกดัง 77 · สังเวียนเหล็ก', bpm: 144, tension: 5 },
  ...(EXPANSION_RUNTIME_ENABLED && EXPANSION_SCORES),
};

/** Known ids that are silent, as music shouldn't reveal that a fight has begun. */
export const RETIRED_MUSIC: readonly string[] = Object.freeze(['title', 'combat', 'boss']);

/**
 * Giving an entry the texture `wind` silences it and taking that away makes it heard again, with
 * no other list to edit. Five of the fifteen are silent this way: `city`, `street`, `market`,
 * `quarantine` and `transit`. Maps may still refer to them, so `shelter` points to `city` and gets
 * no ambience but keeps its surface.
 */
export const AMBIENCES: Readonly<Record<string, Ambience>> = {
  city: { title: 'เมืองปลอดภัย · ลมอ่อนสงบ', texture: 'wind' },
  street: { title: 'ถนนร้าง · ลมอ่อนผ่านซอกตึก', texture: 'wind' },
  hospital: { title: 'โรงพยาบาล · อากาศสงบในอาคาร', texture: 'room' },
  market: { title: 'ตลาด · ลมเบาใต้ชายคา', texture: 'wind' },
  quarantine: { title: 'กักกัน · ลมอ่อน', texture: 'wind' },
  canal: { title: 'ริมคลอง · น้ำไหลเบา', texture: 'water' },
  transit: { title: 'สถานีขนส่ง · ลมในอาคารโล่ง', texture: 'wind' },
  warehouse: { title: 'โกดัง · อากาศสงบ', texture: 'room' },
  port: { title: 'ท่าเรือ · คลื่นเบา', texture: 'water' },
  inn: { title: 'บ้านพัก · ฝนเบานอกหน้าต่าง', texture: 'rain' },
  kitchen: { title: 'ครัว · อากาศสงบ', texture: 'room' },
  shop: { title: 'ร้านค้า · ลมระบายอากาศเบา', texture: 'room' },
  pharmacy: { title: 'ร้านยา · อากาศสงบ', texture: 'room' },
  workshop: { title: 'โรงคราฟ · ลมระบายอากาศเบา', texture: 'room' },
  headquarters: { title: 'บัญชาการ · อากาศสงบ', texture: 'room' },
};

/** Known ids that are silent, as endless wind is tiring. */
export const RETIRED_AMBIENCES: readonly string[] = Object.freeze(
  Object.keys(AMBIENCES).filter((id) => AMBIENCES[id]!.texture === 'wind'),
);

/** Ambience and kind of ground of each map. */
export const MAP_AUDIO: Readonly<Record<string, readonly [ambience: string, surface: string]>> = {
  shelter: ['city', 'concrete'],
  street: ['street', 'concrete'],
  hospital: ['hospital', 'concrete'],
  market: ['market', 'concrete'],
  quarantine: ['quarantine', 'gravel'],
  suanluang: ['canal', 'grass'],
  onnut: ['market', 'gravel'],
  phrakhanong: ['transit', 'concrete'],
  khlongtoei: ['warehouse', 'gravel'],
  port: ['port', 'metal'],
  'garage-inside': ['workshop', 'concrete'],
  'petShop-inside': ['shop', 'wood'],
  'sakura-dojo': ['city', 'grass'],
  'inn-inside': ['inn', 'wood'],
  'restaurant-inside': ['kitchen', 'tile'],
  'shop-inside': ['shop', 'wood'],
  'pharmacy-inside': ['pharmacy', 'tile'],
  'workshop-inside': ['workshop', 'concrete'],
  'headquarters-inside': ['headquarters', 'tile'],
  ...(EXPANSION_RUNTIME_ENABLED && EXPANSION_MAP_AUDIO),
};

/**
 * Each surface yields three step effects in `SFX`, 18 in all, such as `step-metal-2`. A new
 * surface in `MAP_AUDIO` must be added here too, or its steps have no entry there.
 */
const SURFACES = ['concrete', 'gravel', 'grass', 'wood', 'tile', 'metal'];

/** Groups of effects without descriptions of their own. */
const unnamed = (ids: readonly string[]): Record<string, string> => Object.fromEntries(ids.map((id) => [id, id]));

/** Descriptions of all effects. */
export const SFX: Readonly<Record<string, string>> = {
  fishCatch: 'รับปลา · คลื่นน้ำเบา',
  click: 'กดปุ่ม',
  open: 'เปิดเมนู',
  close: 'ปิดเมนู',
  error: 'ทำรายการไม่ได้',
  dialogue: 'เริ่มสนทนา',
  warp: 'ข้ามแผนที่',
  door: 'เข้าออกอาคาร',
  loot: 'เก็บสัมภาระ',
  coin: 'ซื้อขาย',
  storage: 'ฝากถอนคลัง',
  equip: 'สวมอุปกรณ์',
  eat: 'กินอาหาร',
  heal: 'ทำแผล',
  serum: 'ฉีดเซรุ่ม',
  rest: 'พักฟื้น',
  rested: 'พักฟื้นสำเร็จ',
  craft: 'คราฟอุปกรณ์',
  enhanceStart: 'กำลังตีบวก',
  enhance: 'ตีบวกสำเร็จ',
  enhanceFail: 'ตีบวกล้มเหลว',
  save: 'บันทึกจุดเกิด',
  quest: 'ภารกิจคืบหน้า',
  questComplete: 'ส่งภารกิจสำเร็จ',
  level: 'เลเวลเพิ่ม',
  buff: 'ได้รับบัฟฝึก',
  tradeInvite: 'คำเชิญเทรด',
  tradeLock: 'ล็อกข้อเสนอ',
  tradeComplete: 'เทรดสำเร็จ',
  pet: 'สัตว์เลี้ยงโจมตี',
  fist: 'หมัด',
  blunt: 'ชะแลงหรือกระบอง',
  blade: 'มีดหรือดาบ',
  heavy: 'ขวานหรือค้อน',
  pistol: 'ปืนพก',
  rifle: 'ปืนยาว',
  shotgun: 'ปืนลูกซอง',
  bow: 'ธนู',
  empty: 'กระสุนหมด',
  hit: 'การกระแทก',
  hurt: 'ผู้เล่นบาดเจ็บ',
  infected: 'ได้รับเชื้อ',
  zombieAttack: 'ผู้ติดเชื้อโจมตี',
  zombieDeath: 'ผู้ติดเชื้อล้ม',
  bossDeath: 'บอสล้ม',
  death: 'ผู้เล่นเสียชีวิต',
  transform: 'กลายร่าง',
  respawn: 'เกิดใหม่',
  ...Object.fromEntries(
    SURFACES.flatMap((surface) => [1, 2, 3].map((n) => [`step-${surface}-${n}`, `เดินบน ${surface} · ${n}`])),
  ),
  zombieFastAttack: 'ผู้ติดเชื้อตัวเร็วฟาด',
  zombieHeavyAttack: 'ผู้ติดเชื้อตัวหนักฟาด',
  zombieBite: 'สัตว์ติดเชื้อกัด',
  zombieSlimeAttack: 'เมือกติดเชื้อโจมตี',
  bossAttack: 'บอสโจมตี',
  zombieNearby: 'ผู้ติดเชื้อใกล้ตัว',
  sakuraKatanaSwing: 'คาตานะฟันลม',
  sakuraKatanaHit: 'คาตานะฟันโดน',
  khomFaekSwing: 'คมแฝกหวดลม',
  khomFaekHit: 'คมแฝกกระแทก',
  ...unnamed(ENEMY_VOICE_SFX),
  ...unnamed(NEW_WEAPON_SFX),
  fight77Tick: 'นับถอยหลังสังเวียน',
  fight77Bell: 'ระฆังเริ่มประลอง',
  ...(EXPANSION_RUNTIME_ENABLED &&
    unnamed(Object.keys({ ...EXPANSION_AUDIO_PATHS, ...BOSS_SPECIAL_AUDIO_PATHS, ...CRANE_AUDIO_PATHS }))),
};

/** Removed effects, which a server may still send. */
export const RETIRED_SFX: readonly string[] = Object.freeze([
  'heartbeat',
  'zombie',
  'bossRoar',
  'train',
  'chat',
  'target',
  'connect',
  'disconnect',
]);

/**
 * These four are also in `COMBAT_SFX`. In `PATHS` their row comes after the combat row, so their
 * files come from `enemy-v7`, while `zombieBite` and `zombieSlimeAttack` stay in `combat-v3`.
 */
export const VOCAL_ATTACK_SFX: readonly string[] = Object.freeze([
  'zombieAttack',
  'zombieFastAttack',
  'zombieHeavyAttack',
  'bossAttack',
]);

/**
 * Membership decides the address: an id listed here is looked for in `combat-v3` unless a later
 * row of `PATHS` claims it. An id that no row claims falls back to the default folder.
 */
export const COMBAT_SFX: readonly string[] = Object.freeze([
  'fist',
  'blunt',
  'blade',
  'heavy',
  'pistol',
  'rifle',
  'shotgun',
  'bow',
  'pet',
  'hit',
  'hurt',
  'zombieAttack',
  'zombieFastAttack',
  'zombieHeavyAttack',
  'zombieBite',
  'zombieSlimeAttack',
  'bossAttack',
]);

/**
 * `hasOwn` keeps inherited names out, so `constructor` is not taken for a piece. `title` exists
 * but is retired and gives false. `latkrabang` gives true only while the expansion is enabled,
 * because otherwise `SCORES` lacks it.
 */
export const musicEnabled = (id: string): boolean => Object.hasOwn(SCORES, id) && !RETIRED_MUSIC.includes(id);

/**
 * An id has to be known and not retired: `port` gives true, `street` false because its texture is
 * wind, and an unknown id false.
 */
export const ambienceEnabled = (id: string): boolean => Object.hasOwn(AMBIENCES, id) && !RETIRED_AMBIENCES.includes(id);

/**
 * Part of the default address of every kind. Changing it moves all sounds without a row in
 * `PATHS`, for instance `/assets/audio/v2/sfx/click.wav`, so the files have to be present under
 * the new folder as well.
 */
export const AUDIO_VERSION = 'v2';
export const AUDIO_ROOT = `/assets/audio/${AUDIO_VERSION}`;
/**
 * This folder and the two below carry versions of their own, so a change of `AUDIO_VERSION` leaves
 * their addresses as they are. Of the effects, the three for enhancing come from here.
 */
export const APOCALYPSE_AUDIO_ROOT = '/assets/audio/apocalypse-v1';
export const SOMBER_AUDIO_ROOT = '/assets/audio/somber-v1';
export const CITY_THEME_ROOT = '/assets/audio/city-places-v1';

/**
 * The id doubles as the file name: the folder `/assets/audio/fight77-v1` with `fight77Bell` gives
 * `/assets/audio/fight77-v1/fight77Bell.wav`. Renaming an id therefore requires renaming its file.
 */
const inFolder = (folder: string, ids: readonly string[]): Record<string, string> =>
  Object.fromEntries(ids.map((id) => [id, `${folder}/${id}.wav`]));

/** Impacts that are synchronised with the animated figure. */
const RIG_IMPACTS = Object.keys(MEASURED_WEAPONS).map((type) => `${type}Hit`);

/** Files outside the usual folder of their kind. Later rows have priority. */
const PATHS: Readonly<Record<SoundKind, Readonly<Record<string, string>>>> = {
  music: {
    ...inFolder(`${SOMBER_AUDIO_ROOT}/music`, Object.keys(SOMBER_TEMPOS)),
    ...inFolder(`${CITY_THEME_ROOT}/music`, Object.keys(CITY_THEMES)),
    ...inFolder('/assets/audio/fight77-v1', ['fight77Battle']),
    ...(EXPANSION_RUNTIME_ENABLED && inFolder('/assets/audio/expansion-world-v1/music', Object.keys(EXPANSION_SCORES))),
  },
  ambience: {},
  sfx: {
    ...inFolder('/assets/audio/combat-v3/sfx', COMBAT_SFX),
    ...inFolder('/assets/audio/enemy-v7/sfx', VOCAL_ATTACK_SFX),
    ...inFolder('/assets/audio/nearby-v1/sfx', ['zombieNearby']),
    ...inFolder('/assets/audio/voices-v1/sfx', ENEMY_VOICE_SFX),
    ...inFolder('/assets/audio/khom-faek-v1', ['khomFaekSwing']),
    ...inFolder('/assets/audio/sakura-katana-v2', ['sakuraKatanaSwing']),
    ...inFolder(`${APOCALYPSE_AUDIO_ROOT}/sfx`, ['enhanceStart', 'enhance', 'enhanceFail']),
    ...inFolder('/assets/audio/weapon-attacks-v1', NEW_WEAPON_SFX),
    ...inFolder('/assets/audio/fight77-v1', ['fight77Tick', 'fight77Bell']),
    ...inFolder('/assets/audio/rig-impact-v2', RIG_IMPACTS),
    fishCatch: '/assets/audio/fishing-v1/fish-catch.wav',
    ...EXPANSION_WEAPON_SFX_PATHS,
    ...EXPANSION_AUDIO_PATHS,
    ...BOSS_SPECIAL_AUDIO_PATHS,
    ...CRANE_AUDIO_PATHS,
  },
};

/** The address of a sound's file, whether the catalogue contains it or not. */
export const assetUrl = (kind: SoundKind, id: string): string =>
  own(PATHS[kind], id) ?? `${AUDIO_ROOT}/${kind}/${id}.wav`;

/** Volumes from 0 to 1. */
export interface AudioSettings {
  master: number;
  music: number;
  ambience: number;
  sfx: number;
  /**
   * Held apart from the levels, so muting need not overwrite `master` and the chosen volume is
   * still there afterwards.
   */
  muted: boolean;
}

/**
 * Also the source of the fallback for each single field in `audioSettings`. It is frozen because
 * it is shared: a caller that wants to change settings needs a copy.
 */
export const DEFAULT_AUDIO = Object.freeze<AudioSettings>({
  master: 1,
  music: 0.15,
  ambience: 0.6,
  sfx: 1,
  muted: false,
});

/** Valid settings made from any stored value. */
export function audioSettings(value: unknown): AudioSettings {
  // Null and undefined become an empty object, since reading a field from them would throw. Other
  // values without these fields, such as a number, simply yield undefined for each and end up with
  // the defaults.
  const stored = (value ?? {}) as Record<string, unknown>;
  const level = (name: 'master' | SoundKind): number => {
    const wish = stored[name];
    // `Number.isFinite` converts nothing, so the text `0.5`, NaN and Infinity all give the
    // default. Finite numbers are clamped: 3 becomes 1 and -2 becomes 0. A stored 0 is kept, which
    // a test for truthiness would have replaced with the default.
    return Number.isFinite(wish) ? Math.min(1, Math.max(0, wish as number)) : DEFAULT_AUDIO[name];
  };
  // A new object with just these five fields, so unknown stored keys are dropped and the caller
  // may change the result freely.
  return {
    master: level('master'),
    music: level('music'),
    ambience: level('ambience'),
    sfx: level('sfx'),
    muted: typeof stored.muted === 'boolean' ? stored.muted : DEFAULT_AUDIO.muted,
  };
}
