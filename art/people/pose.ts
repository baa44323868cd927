/** Joint angles in radians. Positive values swing the limb forward, bend its joint and spread it outwards. */
export interface Limb {
  swing: number;
  bend: number;
  spread: number;
}

export interface Pose {
  lean: number;
  /** How far the trunk bends to its own right. */
  roll: number;
  /** How far the chest is turned against the hips. */
  twist: number;
  /** Shift of the whole body to its own right, in pixels. */
  sway: number;
  /** Height above the ground, in pixels. */
  lift: number;
  /** How far the whole body is tipped forward: with π/2 it lies face down, with -π/2 face up. */
  pitch: number;
  nod: number;
  turn: number;
  tilt: number;
  /** Progress of a special attack from 0 to 1, which a boss's growths take part in. */
  deed?: number;
  legs: readonly [right: Limb, left: Limb];
  arms: readonly [right: Limb, left: Limb];
}

export const limb = (swing = 0, bend = 0, spread = 0): Limb => ({ swing, bend, spread });

export const STAND: Pose = {
  lean: 0,
  roll: 0,
  twist: 0,
  sway: 0,
  lift: 0,
  pitch: 0,
  nod: 0,
  turn: 0,
  tilt: 0,
  legs: [limb(0.03, 0.04, 0.05), limb(-0.03, 0.04, 0.05)],
  arms: [limb(0.06, 0.22, 0.13), limb(0.02, 0.22, 0.13)],
};

export const wave = (phase: number): number => Math.sin(phase * Math.PI * 2);

/** One step cycle; `phase` runs from 0 to 1. */
export function walk(phase: number, stride = 0.52, swing = 0.5): Pose {
  const leg = (at: number): Limb => {
    const forward = wave(at);
    /** The knee bends while the foot moves forward. */
    const lifting = Math.max(0, Math.cos(at * Math.PI * 2));
    return limb(forward * stride, 0.1 + lifting * 0.85 * (stride / 0.52), 0.03);
  };
  const arm = (at: number): Limb => limb(wave(at) * swing, 0.35 + 0.25 * Math.max(0, wave(at)), 0.12);
  return {
    ...STAND,
    lean: 0.07,
    twist: wave(phase) * 0.12,
    legs: [leg(phase), leg(phase + 0.5)],
    arms: [arm(phase + 0.5), arm(phase)],
  };
}

const blend = (a: Limb, b: Limb, share: number): Limb => ({
  swing: a.swing + (b.swing - a.swing) * share,
  bend: a.bend + (b.bend - a.bend) * share,
  spread: a.spread + (b.spread - a.spread) * share,
});

export function mixPose(a: Pose, b: Pose, share: number): Pose {
  const number = (key: 'lean' | 'roll' | 'twist' | 'sway' | 'lift' | 'pitch' | 'nod' | 'turn' | 'tilt'): number =>
    a[key] + (b[key] - a[key]) * share;
  const deeds = [a.deed ?? 0, b.deed ?? 0] as const;
  return {
    lean: number('lean'),
    roll: number('roll'),
    twist: number('twist'),
    sway: number('sway'),
    lift: number('lift'),
    pitch: number('pitch'),
    nod: number('nod'),
    turn: number('turn'),
    tilt: number('tilt'),
    deed: deeds[0] + (deeds[1] - deeds[0]) * share,
    legs: [blend(a.legs[0], b.legs[0], share), blend(a.legs[1], b.legs[1], share)],
    arms: [blend(a.arms[0], b.arms[0], share), blend(a.arms[1], b.arms[1], share)],
  };
}

/** The pose at `progress` between key poses, each with the progress at which it is reached. */
export function along(keys: readonly (readonly [at: number, pose: Pose])[], progress: number): Pose {
  const next = keys.findIndex(([at]) => at > progress);
  if (next < 0) return keys.at(-1)![1];
  if (next === 0) return keys[0]![1];
  const [from, first] = keys[next - 1]!;
  const [to, second] = keys[next]!;
  return mixPose(first, second, (progress - from) / (to - from));
}

/** How an infected enemy stands, walks and strikes. */
export interface Gait {
  rest: Pose;
  /**
   * Share of the body's height that counts as the enemy's height. It is lower for those who crawl, as they would look
   * too small otherwise.
   */
  stature: number;
  step(phase: number): Pose;
  /** Eight frames: three to wind up, the hit, and four to recover. */
  blow: readonly Pose[];
}

const slouch = (lean: number, right: Limb, left: Limb, more: Partial<Pose> = {}): Pose => ({
  ...STAND,
  lean,
  arms: [right, left],
  legs: [limb(0.12, 0.18, 0.06), limb(-0.1, 0.1, 0.06)],
  ...more,
});

interface Manner {
  shake?: number;
  /** The leg (0 right, 1 left) that is dragged, and to whose side the body falls. */
  lame?: 0 | 1;
  /** Whether the legs always stay bent. */
  low?: boolean;
}

function gait(rest: Pose, stride: number, raised: Pose, struck: Pose, { shake = 0.18, lame, low }: Manner = {}): Gait {
  return {
    rest,
    stature: low ? 0.76 : 1,
    step(phase) {
      const stepping = walk(phase, stride, 0.1);
      const rock = wave(phase);
      const fall = lame === undefined ? 0 : Math.max(0, rock) * (lame ? -0.12 : 0.12);
      const dragged = limb(-0.36 + rock * 0.14, 0.04, 0.2);
      const crept = rest.legs.map((leg, i) => ({ ...leg, swing: leg.swing + rock * (i ? -0.4 : 0.4) }));
      return {
        ...rest,
        legs: low
          ? [crept[0]!, crept[1]!]
          : lame === undefined
            ? stepping.legs
            : lame
              ? [stepping.legs[0], dragged]
              : [dragged, stepping.legs[1]],
        roll: rest.roll + fall,
        twist: rest.twist + rock * 0.16,
        sway: rock * 1.1,
        tilt: rest.tilt + rock * shake * 0.5,
        arms: [
          { ...rest.arms[0], swing: rest.arms[0].swing + rock * shake },
          { ...rest.arms[1], swing: rest.arms[1].swing - rock * shake },
        ],
      };
    },
    blow: [0.5, 0.85, 1, 2, 1.9, 1.5, 1, 0.4].map((at, i) =>
      i < 3 ? mixPose(rest, raised, at) : i < 6 ? mixPose(raised, struck, at - 1) : mixPose(rest, struck, at * 0.5),
    ),
  };
}

/** Attacks end with the arms wide and high, as an arm that points at the viewer can't be seen. */
const LUNGE = slouch(0.42, limb(2.1, -0.1, 0.7), limb(1.4, 0.3, 0.95), {
  nod: -0.2,
  legs: [limb(0.6, 0.5, 0.1), limb(-0.45, 0.2, 0.1)],
});

const SPIDER = [limb(1.8, 2.2, 0.75), limb(2, 2, 0.75)] as const;

export const GAITS = {
  /** One arm reaches out, the other hangs; the head is tilted. */
  shamble: gait(
    slouch(0.2, limb(1.3, 0.25, 0.12), limb(0.3, 0.2, 0.2), { tilt: 0.26, nod: 0.16, roll: 0.1, twist: -0.2 }),
    0.34,
    slouch(-0.08, limb(2.5, 0.5, 0.2), limb(2.2, 0.6, 0.2), { nod: -0.15 }),
    LUNGE,
  ),
  /** Both arms stretched out ahead. */
  grope: gait(
    slouch(0.12, limb(1.5, 0.1, 0.02), limb(1.3, 0.2, 0.02), { tilt: -0.3, nod: -0.1, roll: -0.08 }),
    0.3,
    slouch(-0.1, limb(2.4, 0.4, 0.2), limb(2.4, 0.4, 0.2), { nod: -0.2 }),
    LUNGE,
  ),
  /** Bent far forward with hanging arms, the face turned up. */
  hunch: gait(
    slouch(0.72, limb(0.1, 0.35, 0.16), limb(-0.1, 0.5, 0.16), {
      nod: -0.5,
      tilt: 0.1,
      legs: [limb(0.4, 0.62, 0.1), limb(0.2, 0.56, 0.1)],
    }),
    0.36,
    slouch(0.3, limb(2.3, 0.5, 0.3), limb(0.4, 0.9, 0.2), { nod: -0.3 }),
    slouch(0.6, limb(2.1, 0.3, 0.95), limb(2.1, 0.3, 0.95), {
      nod: -0.5,
      legs: [limb(0.7, 0.6, 0.1), limb(-0.3, 0.3, 0.1)],
    }),
  ),
  /** A stiff leg out to the side, with the trunk leaning over it. */
  limp: gait(
    slouch(0.2, limb(0.1, 0.1, 0.08), limb(1, 0.7, 0.1), {
      roll: 0.26,
      tilt: 0.2,
      nod: 0.06,
      legs: [limb(-0.3, 0.04, 0.24), limb(0.2, 0.44, 0.04)],
    }),
    0.3,
    slouch(0, limb(0.6, 0.5, 0.2), limb(2.4, 0.5, 0.2), { roll: 0.1 }),
    slouch(0.42, limb(1.1, 0.4, 0.95), limb(2.2, -0.1, 0.6), { nod: -0.2, roll: 0.1 }),
    { lame: 0 },
  ),
  /** A broken neck, and a shoulder that stands higher than the other. */
  crook: gait(
    slouch(0.14, limb(-0.3, 0.7, 0.2), limb(0.5, 1.5, 0.06), { roll: -0.2, tilt: -0.62, nod: 0.1, twist: 0.25 }),
    0.34,
    slouch(0, limb(1.4, 1.2, 0.3), limb(2.4, 0.6, 0.2), { tilt: -0.4 }),
    slouch(0.4, limb(1.5, 0.6, 1), limb(2.3, 0.2, 0.6), { tilt: -0.3 }),
  ),
  rush: gait(
    slouch(0.46, limb(0.5, 1.1, 0.16), limb(-0.5, 0.8, 0.26), {
      nod: -0.3,
      legs: [limb(0.5, 0.7, 0.06), limb(-0.3, 0.3, 0.06)],
    }),
    0.66,
    slouch(0.05, limb(2.3, 0.8, 0.3), limb(-0.7, 0.7, 0.3), {}),
    slouch(0.6, limb(1.9, 0.2, 0.7), limb(-0.9, 0.3, 0.5), { legs: [limb(0.7, 0.4, 0.04), limb(-0.6, 0.2, 0.04)] }),
    { shake: 0.5 },
  ),
  brute: gait(
    slouch(0.34, limb(0.35, 0.5, 0.34), limb(0.25, 0.5, 0.34), {
      nod: -0.06,
      legs: [limb(0.24, 0.4, 0.16), limb(0, 0.3, 0.16)],
    }),
    0.36,
    slouch(-0.16, limb(2.7, 0.3, 0.3), limb(2.7, 0.3, 0.3), { nod: -0.2 }),
    slouch(0.5, limb(1.9, 0.3, 0.95), limb(1.9, 0.3, 0.95), {
      nod: -0.3,
      legs: [limb(0.5, 0.5, 0.16), limb(-0.4, 0.3, 0.16)],
    }),
  ),
  /** A boxer's stance: raised fists, and feet that drag. */
  spar: gait(
    slouch(0.22, limb(0.5, 1.9, 0.75), limb(0.7, 1.6, 0.3), {
      roll: 0.1,
      nod: 0.06,
      legs: [limb(-0.3, 0.24, 0.16), limb(0.3, 0.4, 0.1)],
    }),
    0.3,
    slouch(-0.1, limb(-0.3, 2, 0.9), limb(1.2, 1.3, 0.3), { twist: -0.5 }),
    slouch(0.4, limb(1.7, 0.1, 0.75), limb(0.3, 2, 0.5), {
      nod: -0.2,
      twist: 0.2,
      legs: [limb(0.6, 0.5, 0.1), limb(-0.45, 0.2, 0.1)],
    }),
    { lame: 1 },
  ),
  drag: gait(
    slouch(0.4, limb(0.2, 0.15, 0.1), limb(0.9, 0.6, 0.12), {
      roll: -0.16,
      tilt: -0.22,
      nod: -0.1,
      legs: [limb(0.3, 0.5, 0.04), limb(-0.34, 0.06, 0.16)],
    }),
    0.24,
    slouch(0.02, limb(2.4, 0.4, 0.2), limb(0.6, 0.6, 0.2), {}),
    slouch(0.45, limb(2.1, 0.1, 0.7), limb(0.8, 0.5, 0.9), { nod: -0.2 }),
    { lame: 1 },
  ),
  /** On hands and feet like an insect, with the knees above the back. */
  crawl: gait(
    slouch(1.2, limb(0.3, 0.1, 1), limb(0.1, 0.2, 1), { nod: -1, legs: SPIDER }),
    0.5,
    slouch(0.7, limb(2.4, 0.4, 0.9), limb(2.4, 0.4, 0.9), { nod: -0.7, legs: SPIDER }),
    slouch(1.1, limb(2, 0.2, 0.8), limb(0.3, 0.1, 1.1), { nod: -1, legs: SPIDER }),
    { low: true },
  ),
} as const;

export type GaitName = keyof typeof GAITS;

/** Talking: breath, shifting weight and a gesturing hand. `phase` runs from 0 to 1, and the end fits the start. */
export function chat(phase: number, lively = 1): Pose {
  const talk = Math.max(0, wave(phase)) * lively;
  return {
    ...STAND,
    sway: wave(phase + 0.2) * 0.5,
    nod: wave(phase * 2) * 0.05,
    turn: wave(phase) * 0.1,
    arms: [limb(0.1 + talk * 0.6, 0.3 + talk * 1.3, 0.16 + talk * 0.12), limb(0.06, 0.26 + wave(phase) * 0.05, 0.14)],
  };
}

/** Hands busy in front of the body: cooking, repairing, writing. */
export const work = (phase: number): Pose => ({
  ...STAND,
  lean: 0.12,
  nod: 0.22,
  arms: [limb(0.7 + wave(phase) * 0.35, 1 - wave(phase) * 0.4, 0.05), limb(0.6, 1.1 + wave(phase + 0.3) * 0.12, 0.02)],
});

const GUARD: Pose = {
  ...STAND,
  lean: 0.1,
  legs: [limb(-0.28, 0.22, 0.08), limb(0.32, 0.3, 0.08)],
  arms: [limb(0.5, 1.7, 0.16), limb(0.8, 1.5, 0.1)],
};
const DRAWN: Pose = { ...GUARD, twist: -0.35, arms: [limb(-0.4, 1.9, 0.3), limb(0.9, 1.4, 0.08)] };
const HIT: Pose = {
  ...GUARD,
  lean: 0.24,
  twist: 0.42,
  legs: [limb(-0.5, 0.14, 0.08), limb(0.52, 0.44, 0.08)],
  arms: [limb(1.5, 0.04, -0.02), limb(0.3, 1.9, 0.2)],
};

/** A straight punch from a boxer's stance; the fist is out at the fifth of eight frames. */
export const punch = (i: number): Pose =>
  along(
    [
      [0, GUARD],
      [2.4, DRAWN],
      [4, HIT],
      [5, HIT],
      [7.5, GUARD],
    ],
    i,
  );

const RAISED: Pose = { ...GUARD, twist: -0.4, arms: [limb(2.6, 0.6, 0.3), limb(0.6, 1.2, 0.16)] };
const DOWN: Pose = { ...HIT, arms: [limb(0.9, 0.2, 0), limb(0.1, 0.8, 0.3)] };

/** A blow with a stick or tool; it lands at the fifth of eight frames. */
export const swing = (i: number): Pose =>
  along(
    [
      [0, GUARD],
      [2.6, RAISED],
      [4, DOWN],
      [5, DOWN],
      [7.5, GUARD],
    ],
    i,
  );
