import { ENEMY_VOICE_SFX } from '../../../client/audio/enemy-voices.ts';
import {
  BOSS_SPECIAL_SOUND_DESIGNS,
  EXPANSION_VOICES,
  EXPANSION_VOICE_MODES,
  specialCues,
} from '../../../client/audio/expansion-audio.ts';
import {
  AMBIENCES,
  ambienceEnabled,
  assetUrl,
  musicEnabled,
  SCORES,
  SFX,
  type SoundKind,
} from '../../../client/audio/catalog.ts';
import { EXPANSION_WEAPON_ACTIONS } from '../../../shared/combat/expansion-weapon-actions.ts';
import type { BaseWeapon } from '../../../shared/items/held-things.ts';
import { own } from '../../../shared/kit/own.ts';
import { family, type Output } from '../../kit/output.ts';
import {
  ambience,
  blow,
  CATCH,
  COMBAT,
  CRANE,
  type Cue,
  EVENTS,
  FORGE,
  RING,
  SHOUTS,
  SPECIALS,
  STEPS,
  SWINGS,
  voice,
} from '../../sound/cues.ts';
import { perform } from '../../sound/scores.ts';
import { Synth } from '../../sound/synth.ts';
import { type Keeping, wav } from '../../sound/wav.ts';

/** Samples per second while sounds are made; files have the same number or fewer. */
const studio = new Synth(22_050);
const hall = new Synth(16_000);

/** The kind of sound and the pitch of each base weapon. */
const WEAPONS: Record<BaseWeapon, readonly [kind: string, pitch: number]> = {
  crowbar: ['blunt', 1],
  reinforcedCrowbar: ['blunt', 0.86],
  nailedBat: ['blunt', 1.16],
  restoredBaton: ['blunt', 1.3],
  kitchenKnife: ['blade', 1],
  surgicalKnife: ['blade', 1.24],
  restoredPistol: ['pistol', 1],
  khomFaek: ['blunt', 1.08],
  sakuraKatana: ['blade', 0.84],
};

const KINDS: readonly (readonly [kind: string, types: RegExp])[] = [
  ['pistol', /pistol|compact/i],
  ['rifle', /rifle/i],
  ['bow', /crossbow/i],
  ['heavy', /axe|hammer|mace|halberd/i],
  ['fist', /knuckle/i],
  ['blunt', /baton|pole|hook/i],
  ['blade', /./],
];

/** Firearms bang when they are fired, and hit with a dull blow. */
function weapon(swing: string, hit: string, kind: string, pitch: number): Record<string, Cue> {
  const shot = kind === 'pistol' || kind === 'rifle';
  return {
    [swing]: (s) => SWINGS[kind]!(s, pitch, swing),
    [hit]: (s) => (shot ? blow(s, 'blunt', pitch * 1.5, hit) : blow(s, kind, pitch, hit)),
  };
}

const made = (cues: readonly (readonly [id: string, cue: Cue])[]): Record<string, Cue> => Object.fromEntries(cues);

/** Sounds of interface and events, stored in better quality, as noise would be heard in their clean tones. */
const CLEAN: Record<string, Cue> = { ...EVENTS, ...FORGE, ...RING, fishCatch: CATCH };

const VOICES: Record<string, Cue> = {
  ...SHOUTS,
  zombieNearby: (s) => voice(s, 'male', 'nearby', 2, 'near'),
  ...made(
    ENEMY_VOICE_SFX.map((id) => {
      const [, throat, mode, n] = id.split('-') as [string, string, 'attack' | 'nearby', string];
      return [id, (s) => voice(s, throat, mode, Number(n) - 1, id)];
    }),
  ),
  ...made(
    Object.entries(EXPANSION_VOICES).flatMap(([id, { family: throat, variant }]) =>
      EXPANSION_VOICE_MODES.map((mode): [string, Cue] => [
        `expansion-voice-${id}-${mode}`,
        // Spread the variants, as neighbours in the list live near each other and shouldn't sound alike.
        (s) => voice(s, throat, mode, ((variant * 7) % 1) * 2.5, id + mode),
      ]),
    ),
  ),
};

const NOISES: Record<string, Cue> = {
  ...STEPS,
  ...COMBAT,
  ...CRANE,
  ...Object.assign(
    {},
    ...Object.entries(WEAPONS).map(([type, [kind, pitch]]) => weapon(`${type}Swing`, `${type}Hit`, kind, pitch)),
    ...Object.keys(EXPANSION_WEAPON_ACTIONS).map((type, i) => {
      const [kind] = KINDS.find(([, types]) => types.test(type))!;
      return weapon(`expansion-${type}-swing`, `expansion-${type}-hit`, kind, 0.86 + ((i * 7) % 10) * 0.035);
    }),
  ),
  ...made(
    Object.entries(BOSS_SPECIAL_SOUND_DESIGNS).flatMap(([boss, material]) =>
      specialCues(boss).map((id): [string, Cue] => [
        id,
        SPECIALS[material]![id.slice(`boss-special-${boss}-`.length)]!,
      ]),
    ),
  ),
};

const SHELVES: readonly (readonly [cues: Record<string, Cue>, keeping: Keeping])[] = [
  [CLEAN, { rate: 22_050, fine: true, level: 0.05 }],
  [VOICES, { rate: 16_000 }],
  [NOISES, { rate: 22_050 }],
];

/**
 * Average levels of files by their ids, the first match counts: the game plays blows and voices softly, events at full
 * volume.
 */
const LEVELS: readonly (readonly [ids: RegExp, level: number])[] = [
  [/^step-gr/, 0.05],
  [/^step/, 0.08],
  [/^(coin|loot|warp)$/, 0.035],
  [/death$/i, 0.05],
  [/nearby|(hit|fist|pistolSwing|(pistol|compact|rifle|bow)-swing)$/i, 0.3],
  [/hurt|(slime|boss).*attack/i, 0.2],
  [/attack|swing$|^pet$/i, 0.1],
];

function effect(id: string): Uint8Array {
  for (const [cues, keeping] of SHELVES) {
    const cue = own(cues, id);
    if (cue)
      return wav(cue(studio), studio.rate, {
        ...keeping,
        level: LEVELS.find(([ids]) => ids.test(id))?.[1] ?? keeping.level,
      });
  }
  throw new Error(`Nobody has made the sound "${id}"`);
}

/** Pitch of the background noise in hertz. */
const AIR: Record<string, number> = {
  hospital: 240,
  canal: 620,
  warehouse: 170,
  port: 430,
  kitchen: 330,
  shop: 280,
  pharmacy: 360,
  workshop: 210,
  headquarters: 190,
};

function air(id: string): Uint8Array {
  const { texture } = AMBIENCES[id]!;
  if (texture === 'wind') throw new Error(`Nobody makes the wind of "${id}"`);
  const rate = texture === 'rain' ? 16_000 : 8_000;
  return wav(ambience(hall, texture, AIR[id] ?? 0, id), hall.rate, {
    rate,
    level: texture === 'room' ? 0.02 : 0.008,
    loop: true,
  });
}

const music = (id: string): Uint8Array =>
  wav(perform(hall, SCORES[id]!), hall.rate, { rate: 11_025, level: 0.13, loop: true });

/** The sounds of the game's catalogue by kind, and how they are made. */
const LISTS: Record<SoundKind, { ids: string[]; make: (id: string) => Uint8Array }> = {
  music: { ids: Object.keys(SCORES).filter(musicEnabled), make: music },
  ambience: { ids: Object.keys(AMBIENCES).filter(ambienceEnabled), make: air },
  sfx: { ids: Object.keys(SFX), make: effect },
};

/** Number of sounds in one part of this family. */
const BATCH: Record<SoundKind, number> = { music: 1, ambience: 2, sfx: 32 };

const batches = (Object.keys(LISTS) as SoundKind[]).flatMap((kind) => {
  const { ids } = LISTS[kind];
  return ids.filter((_, i) => i % BATCH[kind] === 0).map((id) => `${kind} ${id}`);
});

function draw(part: string, out: Output): void {
  const [kind, first] = part.split(' ') as [SoundKind, string];
  const { ids, make } = LISTS[kind];
  const from = ids.indexOf(first);
  for (const id of ids.slice(from, from + BATCH[kind])) out.file(assetUrl(kind, id).slice('/assets/'.length), make(id));
}

export default family<void>({ parts: batches, draw });
