import { slide, type Clip, type Synth } from './synth.ts';

export type Cue = (s: Synth) => Clip;

const hertz = (note: number): number => 440 * 2 ** ((note - 69) / 12);

/** A sequence of small chimes: note numbers as in MIDI, `step` seconds apart. */
const chime =
  (notes: readonly number[], step: number, ring = 0.5, kind: 'bell' | 'wood' | 'soft' = 'bell'): Cue =>
  (s) =>
    s.room(
      s.mix(
        ...notes.map((note, i): [Clip, number] => {
          const hz = hertz(note);
          const clip =
            kind === 'bell'
              ? s.bell(hz, ring, 2, 0.8)
              : kind === 'wood'
                ? s.mix(
                    [s.shape(s.tone('sine', hz, ring), 0.001, 5)],
                    [s.shape(s.tone('sine', hz * 3.9, 0.06), 0.001, 5), 0, 0.3],
                  )
                : s.shape(s.tone('triangle', hz, ring), 0.02, 2);
          return [clip, i * step];
        }),
      ),
      0.3,
      0.2,
    );

/** A burst of noise in a frequency band that may move. */
const hiss = (
  s: Synth,
  seconds: number,
  from: number,
  to: number,
  sharp: number,
  seed: string,
  attack = 0.004,
  drop = 2.5,
): Clip => s.shape(s.filter(s.noise(seconds, seed), 'band', slide(from, to), sharp), attack, drop);

const thump = (s: Synth, hz: number, seconds: number): Clip =>
  s.shape(s.tone('sine', slide(hz * 2.4, hz, 0.4), seconds), 0.001, 3);
const clank = (s: Synth, hz: number, seconds: number): Clip =>
  s.mix(
    ...[1, 1.52, 2.31, 3.17, 4.4].map((part, i): [Clip, number, number] => [
      s.shape(s.tone('sine', hz * part, seconds / (1 + i * 0.4)), 0.001, 4),
      0,
      0.5 / (i + 1),
    ]),
  );
const whoosh = (s: Synth, seconds: number, hz: number, seed: string): Clip =>
  s
    .filter(s.noise(seconds, seed), 'band', (share) => hz * (0.5 + 1.6 * Math.sin(share * Math.PI) ** 2), 1.4)
    .map((value, i, all) => value * Math.sin((i / all.length) * Math.PI) ** 2);
const shot = (s: Synth, body: number, long: number, seed: string): Clip =>
  s.room(
    s.drive(
      s.mix(
        [hiss(s, long, 3200, 500, 0.6, seed, 0.0005, 4), 0, 1.4],
        [thump(s, body, long * 0.7), 0, 1.2],
        [hiss(s, 0.03, 5200, 3000, 0.8, `${seed}crack`, 0.0003, 2), 0, 1.4],
      ),
      1.6,
    ),
    0.7,
    0.35,
  );

interface Throat {
  hz: number;
  /** Resonances of the mouth in hertz. */
  mouth: readonly [number, number];
  rough: number;
  air: number;
}

/** Voices of people and animals: a rough tone, filtered by two resonances. */
const THROATS: Record<string, Throat> = {
  male: { hz: 95, mouth: [520, 1100], rough: 0.5, air: 0.3 },
  female: { hz: 175, mouth: [640, 1500], rough: 0.45, air: 0.35 },
  elderMale: { hz: 82, mouth: [440, 1000], rough: 0.75, air: 0.55 },
  elderFemale: { hz: 150, mouth: [560, 1350], rough: 0.75, air: 0.6 },
  heavy: { hz: 62, mouth: [360, 820], rough: 0.65, air: 0.25 },
  young: { hz: 215, mouth: [720, 1750], rough: 0.35, air: 0.3 },
  dog: { hz: 130, mouth: [600, 1300], rough: 0.8, air: 0.3 },
  rat: { hz: 620, mouth: [1500, 2800], rough: 0.4, air: 0.4 },
  human: { hz: 150, mouth: [680, 1250], rough: 0.1, air: 0.12 },
  slime: { hz: 70, mouth: [300, 700], rough: 0.3, air: 0.2 },
  boss: { hz: 48, mouth: [300, 760], rough: 0.9, air: 0.35 },
};

type Mode = 'attack' | 'nearby' | 'death';

export function voice(s: Synth, family: string, mode: Mode, variant: number, seed: string): Clip {
  const { hz, mouth, rough, air } = THROATS[family]!;
  const pitch = hz * (0.88 + variant * 0.12);
  if (family === 'slime') {
    const drops = Array.from({ length: mode === 'attack' ? 7 : 5 }, (_, i): [Clip, number, number] => [
      s.shape(
        s.tone(
          'sine',
          slide(pitch * (1.4 + ((i * 7) % 5) * 0.4), pitch * (2.6 + ((i * 3) % 4) * 0.5)),
          0.09 + (i % 3) * 0.04,
        ),
        0.01,
        2,
      ),
      i * 0.06 + (i % 2) * 0.03,
      0.7,
    ]);
    return s.room(s.mix(...drops, [hiss(s, 0.45, 500, 240, 1.2, seed, 0.03, 2), 0, 0.7]), 0.4, 0.3);
  }
  const long = { attack: family === 'dog' ? 0.36 : 0.55, nearby: 1.1, death: 1.25 }[mode] * (0.9 + variant * 0.08);
  const course = {
    attack: (t: number) => pitch * (1.25 + 0.6 * Math.sin(t * Math.PI) ** 2),
    nearby: (t: number) => pitch * (1 + 0.1 * Math.sin(t * 9 + variant)),
    death: (t: number) => pitch * (1.5 - t * 0.85),
  }[mode];
  const shake = s.filter(s.noise(long, `${seed}shake`), 'low', 28, 0.7);
  const source = s.mix(
    [
      s.tone(
        'saw',
        (t) => course(t) * (1 + rough * 2.4 * shake[Math.min(shake.length - 1, Math.floor(t * shake.length))]!),
        long,
      ),
      0,
      0.8,
    ],
    [s.tone('square', (t) => course(t) * 0.5, long), 0, rough * 0.5],
    [s.noise(long, seed), 0, air],
  );
  const open =
    (from: number): ((t: number) => number) =>
    (t) =>
      from * (mode === 'nearby' ? 0.85 + 0.2 * Math.sin(t * 7) : 0.75 + 0.5 * Math.sin(t * Math.PI));
  const shaped = s.mix(
    [s.filter(source, 'band', open(mouth[0]), 4)],
    [s.filter(source, 'band', open(mouth[1]), 5), 0, 0.6],
    [s.filter(source, 'low', pitch * 2.4, 0.7), 0, 0.35],
  );
  return s.room(
    s.fade(
      s.drive(mode === 'attack' ? s.shape(shaped, 0.03, 0.9) : shaped, 1 + rough * 2),
      mode === 'nearby' ? 0.2 : 0.02,
      mode === 'death' ? 0.5 : 0.2,
    ),
    0.5,
    0.25,
  );
}

const SURFACES: Record<string, (s: Synth, n: number) => Clip> = {
  concrete: (s, n) => s.mix([hiss(s, 0.08, 900 + n * 90, 420, 0.9, `concrete${n}`)], [thump(s, 84, 0.08), 0, 0.5]),
  gravel: (s, n) =>
    s.mix(
      ...[0, 0.018, 0.04, 0.055].map((when, i): [Clip, number, number] => [
        hiss(s, 0.06, 2600 + ((i + n) % 3) * 700, 1300, 1.4, `gravel${n}${i}`),
        when,
        0.6,
      ]),
      [thump(s, 80, 0.06), 0, 0.3],
    ),
  grass: (s, n) =>
    s.mix([hiss(s, 0.13, 3600 + n * 250, 1800, 0.7, `grass${n}`, 0.02), 0, 0.7], [thump(s, 70, 0.07), 0, 0.35]),
  wood: (s, n) => s.mix([thump(s, 150 + n * 12, 0.1)], [hiss(s, 0.05, 700, 380, 1.6, `wood${n}`), 0, 0.5]),
  tile: (s, n) =>
    s.mix(
      [s.shape(s.tone('sine', 1500 + n * 130, 0.035), 0.001, 4), 0, 0.35],
      [hiss(s, 0.05, 1900, 900, 1, `tile${n}`)],
      [thump(s, 100, 0.05), 0, 0.4],
    ),
  metal: (s, n) => s.mix([clank(s, 310 + n * 36, 0.24), 0, 0.6], [thump(s, 92, 0.08), 0, 0.5]),
};

/** Short sounds of the interface and of events in the world. */
export const EVENTS: Record<string, Cue> = {
  click: chime([84], 0, 0.06, 'wood'),
  open: chime([72, 79], 0.05, 0.16, 'wood'),
  close: chime([79, 72], 0.05, 0.14, 'wood'),
  error: chime([70, 66], 0.11, 0.24, 'soft'),
  dialogue: chime([74, 76], 0.06, 0.2, 'wood'),
  warp: (s) =>
    s.room(
      s.mix([whoosh(s, 0.9, 900, 'warp')], [s.shape(s.tone('sine', slide(220, 880), 0.8), 0.2, 2), 0, 0.3]),
      0.9,
      0.5,
    ),
  door: (s) =>
    s.room(
      s.mix(
        [
          s.shape(
            s.filter(
              s.tone('saw', (t) => 70 + 40 * Math.sin(t * 40), 0.35),
              'band',
              900,
              6,
            ),
            0.1,
            1,
          ),
          0,
          0.4,
        ],
        [thump(s, 90, 0.16), 0.32, 1],
        [hiss(s, 0.06, 1200, 500, 1, 'door'), 0.32, 0.6],
      ),
      0.5,
      0.3,
    ),
  loot: (s) =>
    s.mix([hiss(s, 0.14, 2400, 1200, 0.9, 'cloth', 0.03), 0, 0.7], [chime([79, 84], 0.05, 0.2, 'wood')(s), 0.06, 0.6]),
  coin: (s) => s.mix([s.bell(2093, 0.3, 1.5, 0.6)], [s.bell(2794, 0.42, 1.5, 0.6), 0.07]),
  storage: (s) =>
    s.mix([thump(s, 110, 0.14)], [hiss(s, 0.2, 800, 400, 1, 'box', 0.03), 0.03, 0.6], [clank(s, 640, 0.16), 0.16, 0.4]),
  equip: (s) => s.mix([hiss(s, 0.16, 2000, 900, 0.9, 'strap', 0.04), 0, 0.8], [clank(s, 900, 0.14), 0.13, 0.5]),
  eat: (s) =>
    s.mix(
      ...[0, 0.17, 0.36].map((when, i): [Clip, number] => [
        hiss(s, 0.08, 1500 - i * 200, 700, 1.6, `eat${i}`, 0.01),
        when,
      ]),
    ),
  heal: (s) =>
    s.mix(
      [hiss(s, 0.35, 3200, 1700, 1, 'tear', 0.1, 1), 0, 0.5],
      [chime([72, 76, 79], 0.09, 0.5, 'soft')(s), 0.15, 0.5],
    ),
  serum: (s) =>
    s.mix([hiss(s, 0.2, 4200, 2500, 1.4, 'serum', 0.05, 1), 0, 0.5], [chime([67, 74, 79], 0.12, 0.6)(s), 0.12, 0.6]),
  rest: chime([60, 64, 67], 0.18, 1.1, 'soft'),
  rested: chime([67, 72, 76, 79], 0.1, 0.7),
  craft: (s) =>
    s.room(
      s.mix(
        ...[0, 0.22, 0.44].map((when, i): [Clip, number] => [
          s.mix([clank(s, 520 + i * 40, 0.3)], [thump(s, 120, 0.08), 0, 0.6]),
          when,
        ]),
      ),
      0.4,
      0.25,
    ),
  save: chime([64, 71, 76], 0.12, 0.8),
  quest: chime([69, 74], 0.11, 0.6),
  questComplete: chime([67, 71, 74, 79], 0.1, 0.9),
  level: chime([60, 64, 67, 72, 76, 79], 0.075, 1),
  buff: chime([72, 76, 81], 0.08, 0.6, 'soft'),
  tradeInvite: chime([76, 71, 76], 0.1, 0.3, 'wood'),
  tradeLock: (s) => s.mix([clank(s, 760, 0.2)], [thump(s, 140, 0.08), 0, 0.5]),
  tradeComplete: chime([72, 76, 79, 84], 0.07, 0.5),
  empty: (s) => s.mix([hiss(s, 0.02, 2800, 1800, 2, 'dry')], [clank(s, 1500, 0.05), 0.01, 0.4]),
  infected: (s) =>
    s.room(
      s.mix(
        [s.shape(s.tone('saw', slide(160, 70), 0.9), 0.1, 1.5), 0, 0.3],
        [
          s.shape(
            s.tone('sine', (t) => 330 + 20 * Math.sin(t * 50), 0.8),
            0.1,
            2,
          ),
          0,
          0.4,
        ],
      ),
      0.8,
      0.5,
    ),
  death: (s) =>
    s.room(s.mix([thump(s, 52, 0.6)], [s.shape(s.tone('triangle', slide(392, 130), 1.6), 0.05, 1.6), 0.1, 1]), 1, 0.5),
  transform: (s) =>
    s.mix([voice(s, 'boss', 'attack', 2, 'turn'), 0.2], [s.shape(s.tone('saw', slide(50, 190), 0.9), 0.3, 1), 0, 0.25]),
  respawn: chime([55, 62, 67, 74], 0.14, 1.1, 'soft'),
  zombieDeath: (s) => s.mix([voice(s, 'male', 'death', 1, 'falls')], [thump(s, 60, 0.25), 0.75, 0.9]),
  bossDeath: (s) =>
    s.mix(
      [voice(s, 'boss', 'death', 1, 'giant')],
      [thump(s, 40, 0.6), 0.9, 1.3],
      [hiss(s, 0.5, 700, 200, 0.8, 'rubble'), 0.9, 0.7],
    ),
};

export const STEPS: Record<string, Cue> = Object.fromEntries(
  Object.entries(SURFACES).flatMap(([surface, step]) =>
    [1, 2, 3].map((n): [string, Cue] => [`step-${surface}-${n}`, (s) => step(s, n)]),
  ),
);

/** Blows and shots by the kind of weapon; `pitch` makes a difference between weapons of one kind. */
const HITS: Record<string, (s: Synth, pitch: number, seed: string) => Clip> = {
  fist: (s, p, seed) => s.mix([thump(s, 105 * p, 0.13)], [hiss(s, 0.12, 1700 * p, 600, 0.9, seed), 0, 2.4]),
  blunt: (s, p, seed) =>
    s.mix(
      [thump(s, 84 * p, 0.2), 0, 1.2],
      [clank(s, 420 * p, 0.16), 0, 0.35],
      [hiss(s, 0.12, 1600 * p, 600, 0.8, seed), 0, 3],
    ),
  blade: (s, p, seed) =>
    s.mix(
      [hiss(s, 0.14, 4200 * p, 1600, 1.1, seed, 0.002)],
      [clank(s, 1700 * p, 0.2), 0, 0.22],
      [thump(s, 120, 0.09), 0.02, 0.6],
    ),
  heavy: (s, p, seed) =>
    s.room(
      s.mix(
        [thump(s, 56 * p, 0.34), 0, 1.4],
        [clank(s, 260 * p, 0.3), 0, 0.4],
        [hiss(s, 0.16, 1400 * p, 400, 0.7, seed), 0, 3],
      ),
      0.4,
      0.2,
    ),
  pistol: (s, p, seed) => shot(s, 120 * p, 0.26, seed),
  rifle: (s, p, seed) => shot(s, 82 * p, 0.42, seed),
  shotgun: (s, p, seed) => shot(s, 60 * p, 0.55, seed),
  bow: (s, p, seed) =>
    s.mix(
      [s.pluck(180 * p, 0.3, 0.6, seed)],
      [whoosh(s, 0.2, 2600, seed), 0.02, 0.5],
      [thump(s, 130, 0.08), 0.16, 0.6],
    ),
};

export const SWINGS: Record<string, (s: Synth, pitch: number, seed: string) => Clip> = {
  fist: (s, p, seed) => whoosh(s, 0.16, 700 * p, seed),
  blunt: (s, p, seed) => whoosh(s, 0.26, 520 * p, seed),
  blade: (s, p, seed) =>
    s.mix(
      [whoosh(s, 0.2, 1900 * p, seed)],
      [s.shape(s.tone('sine', slide(2600 * p, 1900 * p), 0.16), 0.05, 2), 0, 0.05],
    ),
  heavy: (s, p, seed) => whoosh(s, 0.36, 340 * p, seed),
  pistol: HITS['pistol']!,
  rifle: HITS['rifle']!,
  bow: HITS['bow']!,
};

/** What is heard where a blow lands: dense, so that it stands out among the fight's other sounds. */
export const blow = (s: Synth, kind: string, pitch: number, seed: string): Clip =>
  s.drive(HITS[kind]!(s, pitch, seed), 2);

const other: Record<string, Cue> = {
  pet: (s) => voice(s, 'dog', 'attack', 2, 'pet'),
  hit: (s) => blow(s, 'blunt', 1.2, 'hit'),
  // Without its beginning, the voice falls from its highest tone: a short cry.
  hurt: (s) =>
    s.drive(
      s.mix(
        [thump(s, 90, 0.16), 0, 0.4],
        [s.shape(voice(s, 'human', 'attack', 1, 'ouch').slice(s.rate / 8), 0.01, 2), 0.02],
      ),
      2,
    ),
  zombieBite: (s) => s.mix([voice(s, 'dog', 'attack', 1, 'bite')], [hiss(s, 0.06, 1700, 700, 1.4, 'snap'), 0.16, 1]),
  zombieSlimeAttack: (s) => voice(s, 'slime', 'attack', 2, 'slime'),
};

export const COMBAT: Record<string, Cue> = {
  ...Object.fromEntries(Object.keys(HITS).map((id): [string, Cue] => [id, (s) => blow(s, id, 1, id)])),
  ...other,
};

export const SHOUTS: Record<string, Cue> = {
  zombieAttack: (s) => voice(s, 'male', 'attack', 2, 'z'),
  zombieFastAttack: (s) => voice(s, 'young', 'attack', 1, 'zf'),
  zombieHeavyAttack: (s) => voice(s, 'heavy', 'attack', 1, 'zh'),
  bossAttack: (s) => voice(s, 'boss', 'attack', 1, 'b'),
};

const grind = (s: Synth, seconds: number, hz: number, seed: string): Clip =>
  s.fade(
    s.drive(
      s.filter(
        s.mix([s.noise(seconds, seed)], [s.tone('saw', (t) => hz * (1 + 0.2 * Math.sin(t * 60)), seconds), 0, 0.5]),
        'band',
        (t) => hz * (5 + 3 * Math.sin(t * 21)),
        3,
      ),
      2,
    ),
    0.08,
    0.1,
  );
const rattle = (s: Synth, count: number, hz: number, gap: number): Clip =>
  s.mix(
    ...Array.from({ length: count }, (_, i): [Clip, number, number] => [
      clank(s, hz * (0.8 + ((i * 5) % 7) * 0.08), 0.12),
      i * gap + (i % 3) * 0.01,
      0.5,
    ]),
  );

/** One pulse of current in the rails; each is higher than the one before. */
const railPulse =
  (pitch: number, spark: number, grain: string): Cue =>
  (s) =>
    s.mix(
      [s.shape(s.tone('saw', slide(pitch, 120), 0.35), 0.002, 1.6), 0, 0.6],
      [hiss(s, 0.3, spark, 1500, 0.8, grain), 0, 0.8],
    );

/** Special attacks of the western bosses by what they sound like: preparation, release and impact. */
export const SPECIALS: Record<string, Record<string, Cue>> = {
  chain: {
    prepare: (s) => rattle(s, 12, 620, 0.06),
    release: (s) => s.mix([whoosh(s, 0.5, 480, 'chain')], [rattle(s, 6, 700, 0.05), 0.05, 0.5]),
    impact: (s) => s.room(s.mix([clank(s, 240, 0.7)], [thump(s, 50, 0.4), 0, 1.3]), 0.7, 0.3),
  },
  landing: {
    prepare: (s) => grind(s, 0.7, 120, 'legs'),
    release: (s) => whoosh(s, 0.6, 380, 'leap'),
    impact: (s) =>
      s.room(s.mix([thump(s, 42, 0.6), 0, 1.5], [hiss(s, 0.5, 900, 200, 0.7, 'dust'), 0.02, 0.8]), 0.8, 0.3),
  },
  rush: {
    prepare: (s) => voice(s, 'heavy', 'nearby', 2, 'breath'),
    release: (s) =>
      s.mix(...[0, 0.13, 0.26, 0.39].map((when, i): [Clip, number] => [SURFACES['concrete']!(s, i % 3), when])),
    impact: (s) => s.mix([thump(s, 60, 0.4), 0, 1.4], [HITS['blunt']!(s, 0.7, 'shoulder')]),
  },
  scrap: {
    prepare: (s) => rattle(s, 9, 380, 0.07),
    release: (s) => s.mix([whoosh(s, 0.4, 900, 'scrap')], [rattle(s, 5, 1100, 0.05), 0.1, 0.4]),
    impact: (s) => s.room(s.mix([rattle(s, 8, 420, 0.045)], [thump(s, 58, 0.3), 0, 1.1]), 0.6, 0.3),
  },
  howl: {
    prepare: (s) => s.shape(s.filter(s.noise(0.9, 'inhale'), 'band', slide(500, 2200), 1.6), 0.6, 0.4),
    release: (s) =>
      s.mix([voice(s, 'female', 'death', 3, 'howl')], [voice(s, 'boss', 'attack', 3, 'howl low'), 0, 0.8]),
    impact: (s) =>
      s.room(
        s.shape(
          s.tone('saw', (t) => 42 + 6 * Math.sin(t * 40), 0.8),
          0.02,
          1.4,
        ),
        0.9,
        0.4,
      ),
  },
  debris: {
    prepare: (s) => grind(s, 0.8, 80, 'steel'),
    release: (s) => whoosh(s, 0.5, 300, 'slam'),
    impact: (s) =>
      s.room(
        s.mix(
          [thump(s, 38, 0.7), 0, 1.6],
          ...[0.05, 0.12, 0.2, 0.31].map((when, i): [Clip, number, number] => [
            hiss(s, 0.16, 1500 - i * 200, 500, 1.2, `crack${i}`),
            when,
            0.6,
          ]),
        ),
        0.8,
        0.35,
      ),
  },
  mud: {
    prepare: (s) => voice(s, 'slime', 'nearby', 1, 'mud'),
    release: (s) => hiss(s, 0.7, 400, 1400, 0.7, 'wave', 0.3, 1),
    impact: (s) =>
      s.room(
        s.mix(
          [hiss(s, 0.6, 1800, 500, 0.6, 'splash')],
          [thump(s, 62, 0.3)],
          [voice(s, 'slime', 'attack', 2, 'drops'), 0.1, 0.4],
        ),
        0.6,
        0.3,
      ),
  },
  pressure: {
    prepare: (s) =>
      s.mix(
        [s.shape(s.tone('sine', slide(180, 520), 0.8), 0.5, 0.4), 0, 0.4],
        [hiss(s, 0.8, 3000, 4800, 1.4, 'steam', 0.5, 0.4), 0, 0.5],
      ),
    release: (s) => hiss(s, 0.7, 5200, 1500, 0.6, 'valve', 0.004, 1.4),
    impact: (s) => s.mix([hiss(s, 0.5, 2400, 900, 0.8, 'acid')], [thump(s, 70, 0.3)]),
  },
  shield: {
    prepare: (s) => grind(s, 0.6, 160, 'drag'),
    release: (s) => s.mix([whoosh(s, 0.35, 520, 'edge')], [clank(s, 520, 0.3), 0.18, 0.4]),
    impact: (s) => s.room(s.mix([clank(s, 190, 0.6), 0, 1.2], [thump(s, 54, 0.35), 0, 1.2]), 0.6, 0.3),
  },
  rail: {
    prepare: (s) =>
      s.shape(
        s.mix([s.tone('saw', slide(60, 240), 0.9), 0, 0.4], [s.tone('square', slide(122, 486), 0.9), 0, 0.2]),
        0.7,
        0.3,
      ),
    'release-1': railPulse(900, 4000, 'spark'),
    'release-2': railPulse(1200, 4800, 'spark-second'),
    'release-3': railPulse(1600, 5800, 'spark-third'),
    impact: (s) =>
      s.room(
        s.mix(
          [hiss(s, 0.25, 5200, 1200, 0.7, 'shock')],
          [thump(s, 66, 0.4), 0, 1.1],
          [s.shape(s.tone('square', 100, 0.5), 0.01, 1.5), 0, 0.2],
        ),
        0.6,
        0.3,
      ),
  },
};

export const CRANE: Record<string, Cue> = {
  craneMotor: (s) =>
    s.fade(
      s.filter(
        s.mix([s.tone('saw', (t) => 55 + 2 * Math.sin(t * 30), 1.6)], [s.noise(1.6, 'motor'), 0, 0.2]),
        'low',
        420,
        0.8,
      ),
      0.2,
      0.3,
    ),
  craneCable: (s) => s.mix([grind(s, 1.1, 210, 'cable'), 0, 0.6], [rattle(s, 7, 900, 0.14), 0.1, 0.3]),
  craneAlarm: (s) =>
    s.mix(
      ...[0, 0.5, 1].flatMap((when): [Clip, number, number][] => [
        [s.fade(s.tone('square', 660, 0.22), 0.01, 0.02), when, 0.5],
        [s.fade(s.tone('square', 495, 0.22), 0.01, 0.02), when + 0.24, 0.5],
      ]),
    ),
  craneOpened: (s) => s.mix([clank(s, 210, 0.8)], [chime([60, 67, 72], 0.12, 0.7)(s), 0.25, 0.6]),
  craneClosed: (s) =>
    s.mix([thump(s, 44, 0.6), 0, 1.3], [clank(s, 160, 0.8), 0.02], [chime([67, 60], 0.16, 0.6)(s), 0.4, 0.5]),
};

export const RING: Record<string, Cue> = {
  fight77Tick: (s) => s.mix([s.shape(s.tone('sine', 1180, 0.06), 0.001, 3)], [clank(s, 1500, 0.08), 0, 0.3]),
  fight77Bell: (s) =>
    s.mix(
      ...[0, 0.28].map((when): [Clip, number] => [
        s.mix([clank(s, 760, 1.4)], [s.bell(1520, 1.2, 1.4, 1.2), 0, 0.5]),
        when,
      ]),
    ),
};

export const FORGE: Record<string, Cue> = {
  enhanceStart: (s) =>
    s.mix(
      [s.shape(s.tone('triangle', slide(196, 392), 0.9), 0.4, 1), 0, 0.5],
      [hiss(s, 0.9, 800, 3200, 1, 'forge', 0.5, 0.8), 0, 0.5],
    ),
  enhance: (s) => s.mix([clank(s, 520, 0.5)], [chime([72, 76, 79, 84], 0.07, 0.9)(s), 0.08]),
  enhanceFail: (s) =>
    s.mix(
      [hiss(s, 0.3, 2600, 700, 0.9, 'break')],
      [rattle(s, 6, 1100, 0.05), 0.03, 0.5],
      [chime([60, 55], 0.16, 0.5, 'soft')(s), 0.2, 0.6],
    ),
};

export const CATCH: Cue = (s) =>
  s.room(
    s.mix(
      ...[0, 0.09, 0.2].map((when, i): [Clip, number] => [
        s.shape(s.tone('sine', slide(420 + i * 90, 900 + i * 120), 0.12), 0.01, 2),
        when,
      ]),
      [hiss(s, 0.5, 1600, 700, 0.7, 'ripple', 0.08, 1.6), 0, 0.5],
    ),
    0.5,
    0.35,
  );

/** The background noise of a place, as a seamless loop. */
export function ambience(s: Synth, texture: 'room' | 'water' | 'rain', hz: number, seed: string): Clip {
  const seconds = 18;
  const whole = new Float32Array(seconds * s.rate);
  const bed = (clip: Clip, gain: number): void => {
    /** `clip` is twice as long as the loop. Its halves are cross-faded, so that the end continues at the start. */
    for (let i = 0; i < whole.length; i++) {
      const share = i / whole.length;
      whole[i]! +=
        (clip[i]! * Math.sin((share * Math.PI) / 2) + clip[i + whole.length]! * Math.cos((share * Math.PI) / 2)) * gain;
    }
  };
  const noise = s.noise(seconds * 2, seed);
  if (texture === 'room') {
    bed(s.filter(noise, 'low', hz, 0.6), 0.8);
    bed(s.tone('sine', 50, seconds * 2), 0.03);
  } else if (texture === 'water') {
    bed(
      s.filter(noise, 'band', (t) => hz * (1 + 0.35 * Math.sin(t * 41) + 0.2 * Math.sin(t * 97)), 0.7),
      0.6,
    );
    for (let i = 0; i < 26; i++)
      s.lay(
        whole,
        s.shape(s.tone('sine', slide(300 + ((i * 97) % 300), 620 + ((i * 53) % 420)), 0.1 + (i % 4) * 0.04), 0.02, 2),
        (i * 0.69 + (i % 5) * 0.11) % seconds,
        0.05,
      );
  } else {
    bed(s.filter(noise, 'high', 2400, 0.7), 0.16);
    bed(s.filter(noise, 'low', 500, 0.6), 0.3);
    for (let i = 0; i < 160; i++)
      s.lay(whole, s.shape(s.tone('sine', 1400 + ((i * 211) % 2200), 0.02), 0.001, 3), (i * 0.1131) % seconds, 0.035);
  }
  return whole;
}
