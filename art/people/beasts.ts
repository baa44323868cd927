/*
 * Builds animals and slimes as solids on a `Stage`, from a table of proportions and colours.
 * `beast` makes the stage, hands it to one routine by `kind`, and returns it undeveloped. Each
 * routine turns its own side, front and up measures into world vectors through `body`, so one
 * description serves each direction. The pose follows from `Motion` alone; nothing is kept between
 * calls. Solids sort themselves by depth, but a dab only colours pixels that are already painted,
 * so it has to come after the solid that carries it.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { Stage, add, type Paint, type Vec } from '../kit/solid.ts';
import { FRAME, VIEW } from './figure.ts';
import { facing, type Axes, type Direction } from './skeleton.ts';

/** Everything that goes on four legs, flies or crawls. Sizes are pixels at the size of a grown person. */
export interface Beast {
  kind: 'four' | 'bird' | 'slime';
  coat: Ramp;
  belly?: Ramp;
  /** Patches on the back and the ears. */
  patch?: Ramp;
  /**
   * Measures before `size` is applied. On four legs, `high` is the height of the trunk's centre,
   * `thick` its half width, and 0.62 of `long` its half length: 10.54 for the dog's 17. A slime
   * reads just `high` and `thick`.
   */
  long: number;
  high: number;
  thick: number;
  head: number;
  snout: number;
  ears: 'up' | 'flop' | 'round' | 'none';
  tail: 'up' | 'long' | 'stub' | 'thick';
  eyes: Ramp;
  /** Cloth over the back, and what is carried on it. */
  vest?: Ramp;
  pack?: Ramp;
  cross?: boolean;
  collar?: Ramp;
}

/** How it holds itself: `step` runs from 0 to 1 while it walks, `bite` from 0 to 1 through an attack. */
export interface Motion {
  /**
   * Undefined means standing, which differs from 0: a bird with a step of 0 is already in the air.
   */
  step?: number;
  bite?: number;
  breath?: number;
}

/**
 * One full swing per unit: 0 at 0, 1 at 0.25, −1 at 0.75 and 0 again at 1, so a repeated cycle
 * joins without a jump.
 */
const wave = (phase: number): number => Math.sin(phase * Math.PI * 2);

/**
 * `size` scales the stage, the foot point and the solids together, so the figure keeps its place
 * in the frame. Dabs are given in whole pixels and don't grow with it.
 */
export function beast(look: Beast, motion: Motion, direction: Direction, size = 1): Stage {
  const stage = new Stage(FRAME.width * size, FRAME.height * size, VIEW, FRAME.footX * size, FRAME.footY * size);
  const body = facing(direction);
  if (look.kind === 'bird') bird(stage, look, motion, body, size);
  else if (look.kind === 'slime') slime(stage, look, motion, body, size);
  else four(stage, look, motion, body, size);
  return stage;
}

function four(stage: Stage, look: Beast, { step, bite = 0, breath = 0 }: Motion, body: Axes, size: number): void {
  const at = (side: number, front: number, up: number): Vec => body(side * size, front * size, up * size);
  // The upward half-axis bypasses `body`, so that a ball stays upright whichever way the animal
  // faces.
  const ball = (p: Vec, side: number, front: number, up: number, ramp: Ramp, part: number, paint?: Paint): void =>
    stage.ball(p, body(side * size, 0, 0), body(0, front * size, 0), [0, 0, up * size], {
      ramp,
      part,
      ...(paint ? { paint } : {}),
    });
  const { long, high, thick, head } = look;
  // Zero at both ends of the attack and greatest in the middle, so that it starts and ends in the
  // resting pose. The dog, 17 long, moves 5.95 forward at a bite of 0.5.
  const lunge = Math.sin(bite * Math.PI) * long * 0.35;
  // The absolute value gives two hops per cycle, at 0.25 and 0.75, one for each pair of legs.
  const hop = step === undefined ? 0 : Math.abs(wave(step)) * high * 0.05;
  const back = high + hop + wave(breath) * 0.4;
  const belly = look.belly ?? look.coat;
  // Coordinates run from −1 to 1 along the trunk's half-axes. The order decides: cloth covers
  // patches, and patches cover the coat. The limit on `side` makes the patch end sooner on one
  // flank, so the marking isn't symmetrical.
  const coat: Paint = (side, front, up) => {
    if (look.vest && front > -0.62 && front < 0.5 && up > -0.35) return look.vest;
    if (look.patch && up > 0.25 && front > -0.7 && front < 0.1 && side > -0.6) return look.patch;
    return up < -0.35 ? belly : look.coat;
  };
  [0, 1, 2, 3].forEach((leg) => {
    const [side, front] = [leg % 2 ? 1 : -1, leg < 2 ? 1 : -1];
    // Legs 0 and 3 are diagonally opposite and move together; the other two follow half a cycle
    // later, as in a trot.
    const phase = (step ?? 0) + (leg === 0 || leg === 3 ? 0 : 0.5);
    const swing = step === undefined ? 0 : wave(phase) * high * 0.34;
    // The cosine is positive just while the sine in `swing` grows, so the foot is raised on its
    // way forward and stays down on its way back. For the dog the lift peaks at 2.72.
    const lift = step === undefined ? 0 : Math.max(0, Math.cos(phase * Math.PI * 2)) * high * 0.16;
    const hip = at(side * thick * 0.62, front * long * 0.4 + lunge * 0.6, back - thick * 0.2);
    // In a lunge the front feet go along by 0.8 of the way and the hind feet by 0.1, so the animal
    // stretches instead of sliding.
    const foot = at(side * thick * 0.66, front * long * 0.42 + swing + lunge * (front > 0 ? 0.8 : 0.1), 1.2 + lift);
    // Leg and paw share a part number and merge, while each leg can be outlined against the others
    // and the trunk.
    stage.limb(hip, foot, thick * 0.36 * size, thick * 0.24 * size, { ramp: belly, part: 1 + leg });
    ball(add(foot, at(0, 0.9, 0)), thick * 0.3, thick * 0.4, 1.4, look.patch ?? look.coat, 1 + leg);
  });
  const middle = at(0, lunge * 0.6, back);
  ball(middle, thick, long * 0.62, thick * 0.92, look.coat, 10, coat);
  const tailRoot = at(0, -long * 0.56 + lunge * 0.5, back + thick * 0.35);
  // Standing animals wag with their breath, walking ones with their step.
  const wag = wave(step ?? breath) * 2;
  const tip = {
    up: at(wag, -long * 0.78, back + high * 0.6),
    long: at(wag * 1.6, -long * 1.15, back * 0.7),
    stub: at(0, -long * 0.7, back + 2),
    thick: at(wag * 1.5, -long * 1.35, 1.5),
  }[look.tail];
  stage.limb(
    tailRoot,
    tip,
    (look.tail === 'thick' ? thick * 0.6 : thick * 0.26) * size,
    (look.tail === 'long' ? 0.6 : thick * 0.14) * size,
    { ramp: look.patch ?? look.coat, part: 11 },
  );
  // The head goes forward and dips in the middle of a bite. For the dog without step or breath,
  // the centre is 12.24 forward and 23.6 up at rest, and 18.19 forward and 21.2 up at a bite of
  // 0.5.
  const crown = at(0, long * 0.72 + lunge, back + head * 1.1 - Math.sin(bite * Math.PI) * head * 0.4);
  stage.limb(at(0, long * 0.42 + lunge * 0.7, back + thick * 0.2), crown, thick * 0.62 * size, head * 0.7 * size, {
    ramp: look.coat,
    part: 12,
  });
  // The snout below has the same part number, so no line separates it from the head.
  ball(crown, head, head, head * 0.94, look.coat, 13);
  const nose = add(crown, at(0, head * 0.7 + look.snout, -head * 0.26));
  stage.limb(add(crown, at(0, head * 0.4, -head * 0.24)), nose, head * 0.5 * size, head * 0.36 * size, {
    ramp: belly,
    part: 13,
  });
  ball(add(nose, at(0, head * 0.3, head * 0.12)), 1.2, 1, 1, of.coal, 14);
  // Shows from just after a fifth of the attack until its end.
  if (bite > 0.2) ball(add(nose, at(0, -1, -head * 0.3)), head * 0.3, 1.6, 1.2, of.coral, 14);
  for (const side of [-1, 1]) {
    const ear = add(crown, at(side * head * 0.62, -head * 0.1, head * 0.66));
    if (look.ears === 'up')
      stage.limb(ear, add(ear, at(side * 0.6, 0, head * 0.85)), head * 0.34 * size, 0.5 * size, {
        ramp: look.patch ?? look.coat,
        part: 15,
      });
    if (look.ears === 'flop')
      stage.limb(ear, add(ear, at(side * head * 0.5, 0, -head * 0.8)), head * 0.34 * size, head * 0.26 * size, {
        ramp: look.patch ?? look.coat,
        part: 15,
      });
    if (look.ears === 'round') ball(ear, head * 0.42, 1, head * 0.46, look.patch ?? look.coat, 15);
    // Has to follow the head, whose pixels it recolours. The last argument is how much nearer than
    // the eye a surface may be before it hides it. The dog's head of 6 gets eyes two pixels wide,
    // the cat's of 5 just one.
    stage.dab(add(crown, at(side * head * 0.44, head * 0.86, head * 0.18)), look.eyes, head > 5 ? 2 : 1, 2, head * 0.8);
  }
  // A disc, thin from front to back and slightly wider than the neck, so that its rim shows all
  // round.
  if (look.collar)
    ball(at(0, long * 0.54 + lunge * 0.8, back + thick * 0.5), thick * 0.66, 1.4, thick * 0.66, look.collar, 16);
  if (look.pack)
    for (const side of [-1, 1]) ball(at(side * thick, -1, back + 1), 3, long * 0.3, thick * 0.6, look.pack, 17);
  // Each flank gets a bar across and a bar down that share their middle pixel. Both flanks are
  // tried; a dab is dropped where something lies more than `thick` nearer, so the trunk can hide
  // the far one. This must come after trunk and pack.
  if (look.cross) {
    stage.dab(at(thick, 0, back + 1), light.coral, 3, 1, thick);
    stage.dab(at(thick, 0, back + 1), light.coral, 1, 3, thick);
    stage.dab(at(-thick, 0, back + 1), light.coral, 3, 1, thick);
    stage.dab(at(-thick, 0, back + 1), light.coral, 1, 3, thick);
  }
}

/**
 * Without a step it stands with folded wings; with one it flies. `bite` has no effect here, and
 * `patch` colours beak and legs instead of plumage.
 */
function bird(stage: Stage, look: Beast, { step, breath = 0 }: Motion, body: Axes, size: number): void {
  const at = (side: number, front: number, up: number): Vec => body(side * size, front * size, up * size);
  const beat = step === undefined ? 0 : wave(step);
  // In flight the raven, 9 high, is at 23 and bobs between 21 and 25.
  const up = step === undefined ? look.high : look.high + 14 + beat * 2;
  stage.limb(at(0, -look.long * 0.4, up), at(0, look.long * 0.3, up + 3), look.thick * size, look.thick * 0.9 * size, {
    ramp: look.coat,
    part: 1,
  });
  stage.limb(at(0, -look.long * 0.5, up), at(0, -look.long * 1.1, up - 2), look.thick * 0.6 * size, 1.2 * size, {
    ramp: look.coat,
    part: 2,
  });
  const head = at(0, look.long * 0.55, up + look.thick * 1.1 + wave(breath) * 0.5);
  stage.ball(head, body(look.head * size, 0, 0), body(0, look.head * size, 0), [0, 0, look.head * size], {
    ramp: look.coat,
    part: 3,
  });
  stage.limb(
    add(head, at(0, look.head * 0.8, 0)),
    add(head, at(0, look.head * 0.8 + look.snout, -0.8)),
    1.4 * size,
    0.5 * size,
    { ramp: look.patch ?? of.amber, part: 4 },
  );
  for (const side of [-1, 1]) {
    // Folded tips lie back along the body. Spread ones swing 10 up and down around a point 4 above
    // the body's height, on the same beat as the bobbing.
    const tip =
      step === undefined
        ? at(side * look.thick * 1.1, -look.long * 0.7, up - 1)
        : at(side * look.long * 1.5, -3, up + 4 + beat * 10);
    stage.limb(at(side * look.thick * 0.8, 2, up + 2), tip, look.thick * 0.6 * size, 1 * size, {
      ramp: look.coat,
      part: 5 + side,
    });
    stage.dab(add(head, at(side * look.head * 0.7, look.head * 0.6, 0.6)), look.eyes, 1, 1, look.head);
    // Legs are left out in flight.
    if (step === undefined)
      stage.limb(at(side * 2, 0, up - look.thick * 0.7), at(side * 2, 1, 0.6), 0.7 * size, 0.7 * size, {
        ramp: look.patch ?? of.amber,
        part: 8,
      });
  }
}

/** A heap of sewage that has learnt to stand. */
function slime(stage: Stage, look: Beast, { step, bite = 0, breath = 0 }: Motion, body: Axes, size: number): void {
  const at = (side: number, front: number, up: number): Vec => body(side * size, front * size, up * size);
  // It sways even at rest, with its breath.
  const sway = wave(step ?? breath) * 2.4;
  const reach = Math.sin(bite * Math.PI);
  // A missing `belly` arrives as undefined, so the default applies and the coat is used.
  const blob = (p: Vec, r: number, high: number, part: number, ramp = look.coat): void =>
    stage.ball(p, body(r * size, 0, 0), body(0, r * size, 0), [0, 0, high * size], { ramp, part });
  const { thick, high } = look;
  /** A puddle that spreads, a body that sags over it in folds, and strings that run down. */
  blob(at(0, 0, thick * 0.36), thick * 1.6, thick * 0.5, 1, look.belly);
  for (const [s, f, r] of [
    [-1.35, 0.5, 0.5],
    [1.4, 0.3, 0.55],
    [0.2, -1.2, 0.5],
    [0.5, 1.3, 0.42],
    [-0.8, -0.9, 0.4],
  ] as const)
    blob(at(s * thick, f * thick, thick * 0.2), thick * r, thick * 0.3, 1, look.belly);
  // Each fold sits at a share of the height, shifted to alternate sides. Sway and attack count by
  // that share, so the heap leans from its base: at full reach the lowest fold moves 1.6 forward
  // and the highest 6.3. All have the puddle's part number, so no lines are drawn between them.
  for (const [share, r, side] of [
    [0.16, 1.24, 0.16],
    [0.32, 1.04, -0.2],
    [0.48, 1, 0.16],
    [0.63, 0.86, -0.12],
  ] as const)
    blob(at(side * thick + sway * share, reach * 10 * share, high * share), thick * r, thick * (0.62 + share * 0.2), 1);
  stage.limb(
    at(sway, reach * 8, high * 0.66),
    at(sway * 1.6, 3 + reach * 12, high * 0.9),
    thick * 0.78 * size,
    thick * 0.66 * size,
    { ramp: look.coat, part: 2 },
  );
  // Each string hangs down by a fifth of the height and slightly outwards, to stay on the surface:
  // with a height of 88 the first runs from 44 to 26.4.
  for (const [s, f, from] of [
    [-0.9, 0.7, 0.5],
    [0.75, 0.85, 0.42],
    [0.1, 1.05, 0.3],
    [1.05, 0.1, 0.56],
  ] as const)
    stage.limb(
      at(s * thick, f * thick, high * from),
      at(s * thick * 1.08, f * thick * 1.12, high * (from - 0.2)),
      2.6 * size,
      1.4 * size,
      { ramp: look.belly ?? look.coat, part: 7 },
    );
  for (const side of [-1, 1]) {
    const shoulder = at(side * thick * 0.8 + sway, reach * 8, high * 0.66);
    // The attack lifts the elbows from 0.44 to 0.68 of the height while it pushes them forward.
    const elbow = at(side * thick * 1.5 + sway, 6 + reach * 16, high * (0.44 + reach * 0.24));
    stage.limb(shoulder, elbow, thick * 0.42 * size, thick * 0.34 * size, { ramp: look.coat, part: 3 + side });
    stage.limb(elbow, add(elbow, at(side * -2, 8 + reach * 8, -high * 0.12)), thick * 0.36 * size, thick * 0.3 * size, {
      ramp: look.coat,
      part: 3 + side,
    });
    const eye = at(side * thick * 0.34 + sway * 1.6, 3 + reach * 12 + thick * 0.58, high * 0.94);
    // The dark square comes first; the smaller one then leaves a rim one pixel wide around the
    // eye.
    stage.dab(eye, glow(0x10151b), 5, 5, thick);
    stage.dab(eye, look.eyes, 3, 3, thick);
  }
  const mouth = at(sway * 1.6, 3 + reach * 12 + thick * 0.66, high * 0.82);
  // The mouth opens from 4 to 8 pixels during an attack. The pale strip must follow it, or the
  // dark would cover it.
  stage.dab(mouth, glow(0x10151b), 9, 4 + Math.round(reach * 4), thick);
  stage.dab(add(mouth, [0, 0, 1.6 * size]), of.bone, 5, 1, thick);
  // These half-axes needn't be turned by `body`, because a sphere looks the same from each
  // direction.
  for (const [s, f, u] of [
    [0.5, 0.9, 0.5],
    [-0.7, 0.8, 0.36],
    [0.8, -0.4, 0.6],
    [-0.3, 1.1, 0.66],
  ] as const)
    stage.ball(at(s * thick, f * thick, u * high), [2.2 * size, 0, 0], [0, 2.2 * size, 0], [0, 0, 2.2 * size], {
      ramp: look.patch ?? light.jade,
      part: 8,
    });
}

const EYE = glow(0x161824);
const WILD = glow(0xf3f0a8);
/**
 * The base of all other beasts here, directly or through `cat`: a change reaches each entry that
 * doesn't override the field.
 */
const dog: Beast = {
  kind: 'four',
  coat: of.sand,
  belly: of.bone,
  patch: of.wood,
  long: 17,
  high: 17,
  thick: 7,
  head: 6,
  snout: 4,
  ears: 'up',
  tail: 'up',
  eyes: EYE,
};
const cat: Beast = { ...dog, long: 12, high: 11, thick: 5, head: 5, snout: 0.8, tail: 'long' };

/** Pets by their art id. */
export const PETS: Record<string, Beast> = {
  dog: { ...dog, collar: of.coral, vest: of.orange },
  cat: { ...cat, coat: of.orange, belly: of.bone, patch: of.rust },
  bangkaew: { ...dog, coat: of.paper, belly: of.paper, patch: of.umber, thick: 8, tail: 'up' },
  medicDog: { ...dog, coat: of.bone, patch: of.ochre, ears: 'flop', vest: of.paper, cross: true },
  monitor: {
    ...dog,
    coat: of.moss,
    belly: of.olive,
    patch: of.slate,
    long: 20,
    high: 8,
    thick: 5,
    head: 4,
    snout: 5,
    ears: 'none',
    tail: 'thick',
  },
  luckyCat: { ...cat, coat: of.paper, belly: of.paper, patch: of.amber, collar: of.coral },
  raven: {
    ...dog,
    kind: 'bird',
    coat: of.coal,
    patch: of.slate,
    long: 10,
    high: 9,
    thick: 4.6,
    head: 3.6,
    snout: 4.4,
    eyes: light.warm,
  },
  rat: {
    ...cat,
    coat: of.iron,
    belly: of.rose,
    patch: of.rose,
    long: 10,
    high: 6.5,
    thick: 4.6,
    head: 4,
    snout: 2.6,
    ears: 'round',
    pack: of.sand,
  },
  armoredDog: { ...dog, coat: of.umber, belly: of.wood, patch: of.coal, thick: 8, vest: of.steel, collar: of.iron },
  corgi: {
    ...dog,
    coat: of.orange,
    belly: of.paper,
    patch: of.orange,
    long: 15,
    high: 10,
    tail: 'stub',
    pack: of.jade,
  },
  packCat: { ...cat, coat: of.slate, belly: of.silver, patch: of.coal, pack: of.coral },
  robotDog: {
    ...dog,
    coat: of.silver,
    belly: of.iron,
    patch: of.sky,
    eyes: light.jade,
    tail: 'stub',
    collar: light.jade,
  },
  whiteMedic: { ...cat, coat: of.paper, belly: of.paper, patch: of.silver, vest: of.jade, cross: true },
};

/** Infected animals, and what came out of the sewers. */
export const WILD_BEASTS: Record<string, Beast> = {
  'zombie-dog': {
    ...dog,
    coat: of.ashen,
    belly: of.bruised,
    patch: of.umber,
    long: 28,
    high: 27,
    thick: 10,
    head: 8,
    snout: 7,
    eyes: WILD,
    tail: 'long',
  },
  'zombie-rat': {
    ...dog,
    coat: of.iron,
    belly: of.feverish,
    patch: of.feverish,
    long: 22,
    high: 11,
    thick: 8,
    head: 6.4,
    snout: 5,
    ears: 'round',
    eyes: WILD,
    tail: 'long',
  },
  'zombie-slime': {
    ...dog,
    kind: 'slime',
    coat: of.leaf,
    belly: of.moss,
    patch: light.jade,
    thick: 17,
    high: 88,
    eyes: WILD,
  },
  'boss-sewer': {
    ...dog,
    kind: 'slime',
    coat: of.teal,
    belly: of.moss,
    patch: light.violet,
    thick: 20,
    high: 94,
    eyes: glow(0xff9a5c),
  },
};
