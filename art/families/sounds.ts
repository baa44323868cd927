/*
 * Synthesizes music and sound effects into WAV files under audio. PARTS maps the name of each part
 * to a function that writes its files: one part for each score, and fixed groups for ambience,
 * events, combat, voices and specials. Effects go through put, which plays each cue on the shared
 * effects synth, while scores and ambience use the music synth. Nothing is returned for a later
 * step, so the files are the whole result.
 */
import { EXPANSION_WEAPON_ACTIONS } from '../../shared/combat/expansion-weapon-actions.ts';
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../../shared/districts/catalogue/enemies.ts';
import { family, type Output } from '../kit/output.ts';
import {
  CATCH,
  COMBAT,
  CRANE,
  EVENTS,
  FAMILIES,
  FORGE,
  HITS,
  RING,
  SHOUTS,
  SPECIALS,
  STEPS,
  SWINGS,
  ambience,
  voice,
  type Cue,
  type Mode,
} from '../sound/cues.ts';
import { SCORES, perform } from '../sound/scores.ts';
import { Synth } from '../sound/synth.ts';

/** Music is long and soft, so it takes fewer samples than a blow. */
const music = new Synth(16_000);
/**
 * A sample rate can hold tones up to half its value: 11,025 Hz here, against 8,000 Hz for music.
 */
const effects = new Synth(22_050);

const put = (out: Output, folder: string, cues: Record<string, Cue>): void => {
  for (const [id, cue] of Object.entries(cues)) out.file(`audio/${folder}/${id}.wav`, effects.wav(cue(effects)));
};

/** How each base weapon sounds: its kind and its pitch. */
const WEAPONS: Record<string, readonly [kind: string, pitch: number]> = {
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

/**
 * The first match wins, so the order counts: a name with both "compact" and "rifle" in it is a
 * pistol. The last pattern matches any character, which makes blade the fallback and lets the
 * lookup in combat do without a check.
 */
const KINDS: readonly (readonly [kind: string, types: RegExp])[] = [
  ['pistol', /pistol|compact/i],
  ['rifle', /rifle/i],
  ['bow', /crossbow/i],
  ['heavy', /axe|hammer|mace|halberd/i],
  ['fist', /knuckle/i],
  ['blunt', /baton|pole|hook/i],
  ['blade', /./],
];

const AMBIENCES: Record<string, readonly ['room' | 'water' | 'rain', number]> = {
  hospital: ['room', 240],
  canal: ['water', 620],
  warehouse: ['room', 170],
  port: ['water', 430],
  inn: ['rain', 0],
  kitchen: ['room', 330],
  shop: ['room', 280],
  pharmacy: ['room', 360],
  workshop: ['room', 210],
  headquarters: ['room', 190],
};

/**
 * The values must be keys of SPECIALS, and the keys become the start of the file names.
 */
const SPECIAL_OF: Record<string, string> = {
  'boss-freightKing': 'chain',
  'boss-overpassCrawler': 'landing',
  'boss-campusChampion': 'rush',
  'boss-hangarWarden': 'scrap',
  'boss-terminalHowler': 'howl',
  'boss-mallTitan': 'debris',
  'boss-canalMatriarch': 'mud',
  'boss-chemicalForeman': 'pressure',
  'boss-civicBulwark': 'shield',
  'boss-railConductor': 'rail',
};

/**
 * The id is tested before the art text, so a boss has the boss voice whatever its art says. The
 * Thai words looked for mean "elderly" and "female". miniBoss counts only for those who match
 * neither: an elderly mini-boss is still elderMale.
 */
function throatOf(id: string, art: string, miniBoss: boolean): string {
  if (id.startsWith('boss-')) return 'boss';
  const old = art.includes('สูงวัย');
  if (art.includes('หญิง')) return old ? 'elderFemale' : 'female';
  return old ? 'elderMale' : miniBoss ? 'heavy' : 'male';
}

const PARTS: Record<string, (out: Output) => void> = {
  ...Object.fromEntries(
    Object.entries(SCORES).flatMap(([folder, songs]) =>
      Object.entries(songs).map(([id, score]) => [
        `${folder}/${id}`,
        (out: Output) => void out.file(`audio/${folder}/${id}.wav`, music.wav(perform(music, score), 0.13)),
      ]),
    ),
  ),
  ambiences(out) {
    for (const [id, [texture, hz]] of Object.entries(AMBIENCES))
      out.file(`audio/v2/ambience/${id}.wav`, music.wav(ambience(music, texture, hz, id), 0.05));
  },
  events(out) {
    put(out, 'v2/sfx', { ...EVENTS, ...STEPS });
    put(out, 'apocalypse-v1/sfx', FORGE);
    put(out, 'fishing-v1', { 'fish-catch': CATCH });
    put(out, 'crane-v1', CRANE);
    put(out, 'fight77-v1', RING);
  },
  combat(out) {
    put(out, 'combat-v3/sfx', COMBAT);
    put(out, 'enemy-v7/sfx', SHOUTS);
    put(out, 'nearby-v1/sfx', { zombieNearby: (s) => voice(s, 'male', 'nearby', 2, 'near') });
    for (const [id, [kind, pitch]] of Object.entries(WEAPONS)) {
      const swing = { [`${id}Swing`]: (s: Synth) => SWINGS[kind]!(s, pitch, `${id}swing`) };
      const hit = { [`${id}Hit`]: (s: Synth) => HITS[kind]!(s, pitch, `${id}hit`) };
      // Two weapons have folders of their own; the rest share one. The hit is also written a
      // second time below, under the same file name in another folder.
      const folder = { khomFaek: 'khom-faek-v1', sakuraKatana: 'sakura-katana-v2' }[id] ?? 'weapon-attacks-v1';
      put(out, folder, { ...swing, ...hit });
      put(out, 'rig-impact-v2', hit);
    }
    Object.keys(EXPANSION_WEAPON_ACTIONS).forEach((type, i) => {
      const [kind] = KINDS.find(([, types]) => types.test(type))!;
      // 7 and 10 share no factor, so ten types in a row get ten different pitches from 0.86 to
      // 1.175: i = 1 gives 1.105, and i = 2 gives 1. The pitch hangs on the place in the table, so
      // a type inserted there changes those after it.
      const pitch = 0.86 + ((i * 7) % 10) * 0.035;
      put(out, 'expansion-weapons-v1', {
        [`${type}-swing`]: (s) => SWINGS[kind]!(s, pitch, `${type}swing`),
        // Firearms borrow the blunt hit at one and a half times the pitch, so 0.86 becomes 1.29.
        [`${type}-hit`]: (s) =>
          kind === 'pistol' || kind === 'rifle' ? HITS['blunt']!(s, pitch * 1.5, type) : HITS[kind]!(s, pitch, type),
      });
    });
  },
  voices(out) {
    for (const throat of Object.keys(FAMILIES))
      for (const mode of ['attack', 'nearby'] as const)
        put(
          out,
          'voices-v1/sfx',
          Object.fromEntries(
            [1, 2, 3].map((n): [string, Cue] => [
              `enemy-${throat}-${mode}-${n}`,
              (s) => voice(s, throat, mode, n - 1, `${throat}${mode}${n}`),
            ]),
          ),
        );
  },
  'voices west'(out) {
    // Zombies and bosses are counted in one run, so another zombie shifts the number each boss
    // passes to voice. That number, ((i * 7) % 25) / 10, runs from 0 to 2.4 and repeats only after
    // 25 enemies.
    [...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].forEach(({ id, art, combat }, i) => {
      const throat = throatOf(id, art, 'miniBoss' in combat && Boolean(combat.miniBoss));
      const modes: readonly Mode[] = ['attack', 'nearby', 'death'];
      put(
        out,
        'expansion-world-v1/sfx',
        Object.fromEntries(
          modes.map((mode): [string, Cue] => [
            `${id}-${mode}`,
            (s) => voice(s, throat, mode, ((i * 7) % 25) / 10, id + mode),
          ]),
        ),
      );
    });
  },
  specials(out) {
    for (const [boss, made] of Object.entries(SPECIAL_OF))
      for (const [phase, cue] of Object.entries(SPECIALS[made]!)) {
        // The release of the rail special is saved under three names, -1 to -3, from the same cue;
        // each other phase gets one file.
        const pulses = made === 'rail' && phase === 'release' ? ['-1', '-2', '-3'] : [''];
        put(
          out,
          'expansion-boss-specials-v1',
          Object.fromEntries(pulses.map((pulse) => [`${boss}-${phase}${pulse}`, cue])),
        );
      }
  },
};

export default family<void>({ parts: Object.keys(PARTS), draw: (part, out) => PARTS[part]!(out) });
