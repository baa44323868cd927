import { BODY_TONES, CELLS, RIG_DIRECTIONS, type BodyPlan, type CellName } from '../../client/rig-rework-v1/cells.ts';
import { INK, glow, mix, type Ramp } from '../kit/color.ts';
import { of, type Tone } from '../kit/palette.ts';
import { alphaAt, colorAt, put, raster, type Raster } from '../kit/raster.ts';
import { Stage, add, scale, type Paint, type Vec } from '../kit/solid.ts';
import { block, drawBack } from './carried.ts';
import { VIEW, drawHem, drawTrunk } from './figure.ts';
import { drawHead } from './head.ts';
import type { BackKind, FaceMark, HairStyle, HatKind, Layer, Look } from './look.ts';
import { BODIES, SIZE } from './player.ts';
import { STAND, limb, type Pose } from './pose.ts';
import { TRUNK, facing, skeleton, type Direction } from './skeleton.ts';

/** Draws a body and what is worn on it in pieces that the page poses itself. */

/** A stretch of a limb, from 0 (shoulder, hip) over 0.5 (elbow, knee) to 1 (wrist, ankle). */
export type Band = readonly [from: number, to: number, tone: Tone, side?: 'front' | 'back' | 'out'];

export interface Wear {
  /** Painted on the trunk. */
  trunk?: readonly Layer[];
  /** A coat's skirt. */
  hem?: readonly [reach: number, flare: number, tone: Tone];
  arm?: readonly Band[];
  hand?: Tone;
  leg?: readonly Band[];
  foot?: Tone;
  /** How much thicker than the body it is. */
  bulk?: number;
  hat?: readonly [HatKind, Tone, Tone?];
  face?: readonly FaceMark[];
  back?: readonly [BackKind | 'case', Tone, Tone?];
  /** Things that hang from the belt: where round the hips, from 0 (front) to 1, and their size. */
  hip?: readonly (readonly [turn: number, tone: Tone, wide: number, high: number, low?: number])[];
}

const STRAIGHT: Pose = { ...STAND, legs: [limb(), limb()], arms: [limb(), limb()] };

/** What a sheet leaves free: the body shows there. */
const HOLE = 0xff00fe;
const hole = glow(HOLE);
const brow = mix(HOLE, INK, 0.55);
export const HOLES = new Set([HOLE, hole[0], brow, glow(brow)[0]]);
export const BARE: Look = {
  ...BODIES['male-02']!.look,
  skin: [HOLE, HOLE, HOLE, HOLE],
  hair: { style: 'none', ramp: hole },
  eyes: [HOLE, HOLE, HOLE, HOLE],
  top: [HOLE, HOLE, HOLE, HOLE],
  bottom: [HOLE, HOLE, HOLE, HOLE],
  layers: [],
  face: [],
};

const stageOf = (name: CellName): Stage => {
  const { width, height, jointX, jointY } = CELLS[name];
  return new Stage(width, height, VIEW, jointX, jointY);
};

const builtLike = (skinId: string, look: Look): Look => ({ ...look, build: BODIES[skinId]!.look.build });

const sizeOf = (look: Look): number => SIZE * look.build.height;

const bonesOf = (look: Look, direction: Direction) =>
  skeleton(STRAIGHT, look.build, direction, sizeOf(look), [0, 0, 0]);

function trunkOn(stage: Stage, look: Look, direction: Direction): void {
  const bones = bonesOf(look, direction);
  drawTrunk(stage, look, bones, 0, sizeOf(look));
  if (look.hem) drawHem(stage, look, look.hem, bones, sizeOf(look));
}

function headOn(stage: Stage, look: Look, direction: Direction): void {
  const s = sizeOf(look);
  const bones = bonesOf(look, direction);
  const skull = look.build.head * s;
  const neck = bones.spine((TRUNK + 1.5) * s);
  drawHead(stage, look, (side, front, up) => add(neck, bones.gaze(side * skull, front * skull, up * skull)), skull);
}

interface LimbSize {
  lengths: readonly [number, number];
  radii: readonly [number, number, number, number];
}
const LIMBS: Record<'arm' | 'leg', LimbSize> = {
  arm: { lengths: [14.5, 13], radii: [3.9, 3.2, 3.2, 2.6] },
  leg: { lengths: [19, 17], radii: [5.1, 4, 3.9, 3.1] },
};

function limbOn(
  stage: Stage,
  name: 'arm' | 'leg',
  look: Look,
  direction: Direction,
  bulk: number,
  ramp: (along: number, front: number) => Ramp | undefined,
): void {
  const s = sizeOf(look);
  const { lengths, radii } = LIMBS[name];
  const thick = look.build.limbs * s;
  const ahead = facing(direction)(0, 1, 0);
  const joints: Vec[] = [0, lengths[0], lengths[0] + lengths[1]].map((down) => [0, 0, -down * s]);
  for (const half of [0, 1]) {
    const paint: Paint = (along, x, y) => ramp((half + along) / 2, x * ahead[0] + y * ahead[1]);
    stage.limb(joints[half]!, joints[half + 1]!, radii[half * 2]! * thick + bulk, radii[half * 2 + 1]! * thick + bulk, {
      ramp: hole,
      part: 1,
      paint,
    });
  }
}

export const banded =
  (bands: readonly Band[]) =>
  (along: number, front: number): Ramp | undefined => {
    const band = bands.findLast(
      ([from, to, , side]) =>
        along >= from &&
        along <= to &&
        (!side || (side === 'front' ? front > 0.25 : side === 'back' ? front < -0.25 : Math.abs(front) < 0.35)),
    );
    return band && of[band[2]];
  };

function footOn(stage: Stage, look: Look, direction: Direction, ramp: Ramp, bulk: number): void {
  const s = sizeOf(look);
  const axes = facing(direction);
  const at = (front: number, up: number): Vec => axes(0, front * s, up * s);
  stage.limb(at(-1, -1.6), at(5.6, -2.2), 2.9 * s + bulk, 2.5 * s + bulk, { ramp, part: 1 });
}

function handOn(stage: Stage, look: Look, ramp: Ramp, bulk: number): void {
  const r = 3 * look.build.limbs * sizeOf(look) + bulk;
  stage.ball([0, 0, -2.2 * sizeOf(look)], [r, 0, 0], [0, r, 0], [0, 0, r * 1.1], { ramp, part: 1 });
}

/** Without the line around it, which is drawn when the parts are put together, and without what only kept the place. */
export function cut(stage: Stage, keep?: ReadonlySet<number>): Raster {
  const picture = stage.develop(HOLE);
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++) {
      if (!alphaAt(picture, x, y)) continue;
      const color = colorAt(picture, x, y);
      if (HOLES.has(color) || (keep && !keep.has(color)))
        picture.data.fill(0, (y * picture.width + x) * 4, (y * picture.width + x) * 4 + 4);
    }
  return picture;
}

type Draw = (stage: Stage, direction: Direction) => void;

/** One row for each part, one column for each way to face. */
export function sheet(rows: readonly (readonly [CellName, Draw, ReadonlySet<number>?])[]): Raster {
  const width = Math.max(...rows.map(([name]) => CELLS[name].width)) * RIG_DIRECTIONS.length;
  const to = raster(
    width,
    rows.reduce((sum, [name]) => sum + CELLS[name].height, 0),
  );
  let top = 0;
  for (const [name, draw, keep] of rows) {
    RIG_DIRECTIONS.forEach((direction, column) => {
      const stage = stageOf(name);
      draw(stage, direction);
      const picture = cut(stage, keep);
      for (let y = 0; y < picture.height; y++)
        for (let x = 0; x < picture.width; x++)
          if (alphaAt(picture, x, y)) put(to, column * CELLS[name].width + x, top + y, colorAt(picture, x, y));
    });
    top += CELLS[name].height;
  }
  return to;
}

const SHOE = of.umber;

/** The body in its undershirt and shorts; hair comes on sheets of its own. */
export function bodySheet(skinId: string): Raster {
  const { look } = BODIES[skinId]!;
  const bald: Look = { ...look, hair: { ...look.hair, style: 'none' } };
  const { skin, top, bottom } = look;
  return sheet([
    ['trunk', (stage, way) => trunkOn(stage, bald, way)],
    [
      'head',
      (stage, way) => {
        trunkOn(stage, builtLike(skinId, BARE), way);
        headOn(stage, bald, way);
      },
    ],
    ['arm', (stage, way) => limbOn(stage, 'arm', look, way, 0, (along) => (along < look.sleeves ? top : skin))],
    ['hand', (stage) => handOn(stage, look, skin, 0)],
    ['leg', (stage, way) => limbOn(stage, 'leg', look, way, 0, (along) => (along < look.trousers ? bottom : skin))],
    ['foot', (stage, way) => footOn(stage, look, way, SHOE, 0)],
  ]);
}

const HAIR = new Set<number>(BODY_TONES.dark);

/** A head of hair, free and under a hat. */
export function hairSheet(skinId: string, style: HairStyle): Raster {
  const look = builtLike(skinId, { ...BARE, hair: { style, ramp: BODIES[skinId]!.look.hair.ramp } });
  const draw =
    (worn: Look): Draw =>
    (stage, way) => {
      trunkOn(stage, worn, way);
      headOn(stage, worn, way);
    };
  return sheet([
    ['head', draw(look), HAIR],
    ['head', draw({ ...look, hat: { kind: 'cap', ramp: [HOLE, HOLE, HOLE, HOLE] } }), HAIR],
  ]);
}

export const partsOf = ({ trunk, hem, hip, hat, face, back, arm, hand, leg, foot }: Wear): CellName[] => [
  ...(trunk || hem || hip ? (['trunk'] as const) : []),
  ...(hat || face ? (['head'] as const) : []),
  ...(back ? (['back'] as const) : []),
  ...(arm ? (['arm'] as const) : []),
  ...(hand ? (['hand'] as const) : []),
  ...(leg ? (['leg'] as const) : []),
  ...(foot ? (['foot'] as const) : []),
];

export function wearSheet(skinId: string, wear: Wear): Raster {
  const bulk = wear.bulk ?? 0.3;
  const bare = builtLike(skinId, BARE);
  const s = sizeOf(bare);
  const { build } = bare;
  const grown = 1 + bulk * 0.05;
  const dressed: Look = {
    ...bare,
    build: { ...build, shoulders: build.shoulders * grown, hips: build.hips * grown },
    layers: wear.trunk ?? [],
    ...(wear.hem && { hem: { reach: wear.hem[0], flare: wear.hem[1], ramp: of[wear.hem[2]] } }),
  };
  const draws: Record<CellName, Draw> = {
    trunk(stage, way) {
      trunkOn(stage, dressed, way);
      const axes = facing(way);
      for (const [turn, tone, wide, high, low = 2] of wear.hip ?? []) {
        const angle = turn * Math.PI * 2;
        const [side, front] = [Math.sin(angle), Math.cos(angle)];
        const middle = axes(side * 9.6 * build.hips * s, front * 7.4 * s, -low * s);
        block(
          stage,
          middle,
          axes(front * wide * s, -side * wide * s, 0),
          axes(side * 1.6 * s, front * 1.6 * s, 0),
          [0, 0, high * s],
          { ramp: of[tone], part: 70 },
        );
      }
    },
    head(stage, way) {
      trunkOn(stage, bare, way);
      headOn(
        stage,
        {
          ...bare,
          face: wear.face ?? [],
          ...(wear.hat && { hat: { kind: wear.hat[0], ramp: of[wear.hat[1]], band: of[wear.hat[2] ?? wear.hat[1]] } }),
        },
        way,
      );
    },
    back(stage, way) {
      trunkOn(stage, bare, way);
      const bones = bonesOf(bare, way);
      const at = (side: number, front: number, up: number): Vec => bones.spine(up * s, front * s, side * s);
      const [kind, tone, trim = tone] = wear.back!;
      if (kind === 'case') drawCase(stage, at, of[tone], of[trim]);
      else drawBack(stage, kind, of[tone], at, s);
    },
    arm: (stage, way) => limbOn(stage, 'arm', bare, way, bulk, banded(wear.arm!)),
    hand: (stage) => handOn(stage, bare, of[wear.hand!], bulk),
    leg: (stage, way) => limbOn(stage, 'leg', bare, way, bulk, banded(wear.leg!)),
    foot: (stage, way) => footOn(stage, bare, way, of[wear.foot!], bulk),
  };
  return sheet(partsOf(wear).map((name) => [name, draws[name]]));
}

/** A flat case with a lid and a clasp, close to the back. */
export function drawCase(
  stage: Stage,
  at: (side: number, front: number, up: number) => Vec,
  body: Ramp,
  lid: Ramp,
): void {
  const from = at(0, 0, 0);
  const axis = (side: number, front: number, up: number): Vec => add(at(side, front, up), scale(from, -1));
  const box = (up: number, front: number, wide: number, deep: number, high: number, ramp: Ramp): void =>
    block(stage, at(0, front, up), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), { ramp, part: 60 });
  box(12, -9.6, 6.8, 3.2, 6.6, body);
  box(20.6, -9.6, 7.2, 3.6, 2.4, lid);
  box(17, -13, 1.4, 0.6, 1.6, lid);
}

/** Where the joints of a standing body are, so that the page can put the pieces together. */
export function bodyPlan(skinId: string): BodyPlan {
  const { look } = BODIES[skinId]!;
  const s = sizeOf(look);
  const flat = new Stage(1, 1, VIEW, 0, 0);
  const seen = (at: Vec): [number, number] => {
    const { x, y } = flat.project(at);
    return [Number(x.toFixed(2)), Number(y.toFixed(2))];
  };
  const drop = (length: number): number => seen([0, 0, -length * s])[1];
  const joints = RIG_DIRECTIONS.map((direction) => {
    const bones = bonesOf(look, direction);
    /** The person's right is on the left of who looks them in the face. */
    const [l, r] = [0, 1] as const;
    return [
      direction,
      {
        neck: seen(bones.spine(TRUNK * s)),
        shoulder: { l: seen(bones.arms[l].shoulder), r: seen(bones.arms[r].shoulder) },
        hip: { l: seen(bones.legs[l].hip), r: seen(bones.legs[r].hip) },
      },
    ];
  });
  const standing = skeleton(STRAIGHT, look.build, 'south', s).low(0, 0, 0);
  return {
    stand: -seen(scale(standing, 1))[1],
    arm: [drop(LIMBS.arm.lengths[0]), drop(LIMBS.arm.lengths[1])],
    leg: [drop(LIMBS.leg.lengths[0]), drop(LIMBS.leg.lengths[1])],
    joints: Object.fromEntries(joints) as BodyPlan['joints'],
  };
}
