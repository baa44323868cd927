/*
 * Turns one piece of gear or one weapon into a sheet of pictures to lay over a player's sprites.
 * `mannequins` poses a body for each moment and keeps several half-finished stages of it;
 * `gearSheet` has the thing drawn on a copy of the fitting stage and subtracts the bare body from
 * the result. What remains of all moments is cut to one common box and packed into a grid in the
 * order of `wornMoments`. The bodies can serve for many things, so nothing may draw on their
 * stages directly.
 */
import {
  WORN_CELLS,
  WORN_COLUMNS,
  WORN_DIRECTIONS,
  wornMoments,
  type WornClip,
} from '../../client/characters/worn-cells.ts';
import { INK } from '../kit/color.ts';
import { of, type Tone } from '../kit/palette.ts';
import { alphaAt, bounds, colorAt, put, raster, type Box, type Raster } from '../kit/raster.ts';
import { Stage, type Vec } from '../kit/solid.ts';
import { block, drawBack, drawHeld } from './carried.ts';
import { FRAME, VIEW, drawArms, drawHem, drawLegs, drawSkull, drawTrunk } from './figure.ts';
import type { HeldKind, Look } from './look.ts';
import { bandage, eat, fish } from './pastimes.ts';
import { BODIES, SIZE } from './player.ts';
import { STAND, punch, walk, type Pose } from './pose.ts';
import { BARE, HOLES, banded, drawCase, type Wear } from './rig-pieces.ts';
import { WEAPONS } from './rig-weapons.ts';
import { skeleton, type Direction, type Skeleton } from './skeleton.ts';

/** Draws what is worn over the finished sprites of players: only the gear, as the body at that moment lets it be seen. */

const HALF = 96;
const NONE = -1;
/**
 * Moves the foot point of the stage to x 48, the middle of a cell, as `TOP` moves it to y 92.
 * Rounding keeps pixel positions whole.
 */
const LEFT = 48 - Math.round(FRAME.footX * SIZE);
const TOP = 92 - Math.round(FRAME.footY * SIZE);

/**
 * A moment's `facing` is an index into `facings`, so the order here has to match the numbering in
 * `wornMoments`. Eight frames make one walking cycle: frame 2 is a quarter of it, 0.25.
 */
const POSES: Record<WornClip, { facings: readonly Direction[]; pose(frame: number): Pose }> = {
  stand: { facings: WORN_DIRECTIONS, pose: () => STAND },
  walk: { facings: WORN_DIRECTIONS, pose: (i) => walk(i / 8) },
  attack: { facings: WORN_DIRECTIONS, pose: punch },
  eat: { facings: ['south'], pose: eat },
  bandage: { facings: ['south', 'south-east', 'south-west'], pose: bandage },
  fish: { facings: ['south-east'], pose: fish },
};

/** What the hands hold in a clip hides the gear behind it. */
const HELD: Partial<Record<WornClip, Pick<Look, 'left' | 'right'>>> = {
  eat: { left: { kind: 'bowl', ramp: BARE.skin }, right: { kind: 'spoon', ramp: BARE.skin } },
  bandage: { right: { kind: 'roll', ramp: BARE.skin } },
};

/** A body at one moment, with and without the part that some gear replaces. */
interface Mannequin {
  look: Look;
  pose: Pose;
  bones: Skeleton;
  s: number;
  armed: boolean;
  whole: Stage;
  headless: Stage;
  hollow: Stage;
  bare: Raster;
}

export function mannequins(skinId: string): Mannequin[] {
  const body = BODIES[skinId]!.look;
  const { build } = body;
  const look: Look = { ...BARE, build, hair: { style: body.hair.style, ramp: BARE.skin } };
  const s = SIZE * build.height;
  return wornMoments().map(({ clip, facing, frame }) => {
    const { facings, pose: at } = POSES[clip];
    const [pose, direction] = [at(frame), facings[facing]!];
    const bones = skeleton(pose, build, direction, s);
    const limbs = new Stage(FRAME.width * SIZE, FRAME.height * SIZE, VIEW, FRAME.footX * SIZE, FRAME.footY * SIZE);
    drawLegs(limbs, look, bones, s);
    drawArms(limbs, look, bones, s);
    const { right, left } = HELD[clip] ?? {};
    [right, left].forEach((held, i) => {
      const { hand, along } = bones.arms[i as 0 | 1];
      if (held) drawHeld(limbs, held.kind, held.ramp, hand, along, bones.chest(0, 1, 0), s);
    });
    // The copies depend on this order. Here `limbs` has no trunk yet, which makes the base for
    // clothes; it then gets the trunk and is returned as `headless`, the base for hats and faces.
    // Copying after `drawTrunk` would leave the bare trunk under the clothes.
    const hollow = limbs.copy();
    drawSkull(hollow, look, bones, pose, s);
    drawTrunk(limbs, look, bones, pose.lean, s);
    const whole = limbs.copy();
    drawSkull(whole, look, bones, pose, s);
    const armed = clip === 'stand' || clip === 'walk' || clip === 'attack';
    return { look, pose, bones, s, armed, whole, headless: limbs, hollow, bare: whole.copy().develop() };
  });
}

function putOn(wear: Wear, { look, pose, bones, s, whole, headless, hollow }: Mannequin): Stage {
  const bulk = wear.bulk ?? 0.3;
  const inHead = wear.hat || wear.face;
  const inTrunk = wear.trunk || wear.hem;
  // Starts from the body without the part that is about to be redrawn. A hat or face decides
  // first: if the piece has clothes too, they go over the bare trunk that `headless` contains.
  const stage = (inHead ? headless : inTrunk ? hollow : whole).copy({ afresh: true });
  if (inHead)
    drawSkull(
      stage,
      {
        ...look,
        face: wear.face ?? [],
        ...(wear.hat && { hat: { kind: wear.hat[0], ramp: of[wear.hat[1]], band: of[wear.hat[2] ?? wear.hat[1]] } }),
      },
      bones,
      pose,
      s,
    );
  if (inTrunk) {
    const grown = 1 + bulk * 0.05;
    const build = { ...look.build, shoulders: look.build.shoulders * grown, hips: look.build.hips * grown };
    const hem = wear.hem && { reach: wear.hem[0], flare: wear.hem[1], ramp: of[wear.hem[2]] };
    const dressed: Look = { ...look, build, layers: wear.trunk ?? [], hem };
    drawTrunk(stage, dressed, bones, pose.lean, s);
    if (hem) drawHem(stage, dressed, hem, bones, s);
  }
  if (wear.back) {
    // Callers give side, front and up in unscaled units, while `spine` takes up first and scaled
    // lengths. Going through `spine` lets the load follow a bent back.
    const at = (side: number, front: number, up: number): Vec => bones.spine(up * s, front * s, side * s);
    const [kind, tone, trim = tone] = wear.back;
    if (kind === 'case') drawCase(stage, at, of[tone], of[trim]);
    else drawBack(stage, kind, of[tone], at, s);
  }
  // `turn` is a fraction of a full circle, from the front towards the right: 0.25 gives side 1 and
  // front 0, the right hip. The block's width then runs along the body's front axis and its
  // thickness points outwards. Without a fifth value it is placed 2 units below the hips.
  for (const [turn, tone, wide, high, low = 2] of wear.hip ?? []) {
    const angle = turn * Math.PI * 2;
    const [side, front] = [Math.sin(angle), Math.cos(angle)];
    block(
      stage,
      bones.low(side * 9.6 * look.build.hips * s, front * 7.4 * s, -low * s),
      bones.hips(front * wide * s, -side * wide * s, 0),
      bones.hips(side * 1.6 * s, front * 1.6 * s, 0),
      [0, 0, high * s],
      { ramp: of[tone], part: 70 },
    );
  }
  putOnLimbs(stage, wear, look, bones, s, bulk);
  return stage;
}

function putOnLimbs(stage: Stage, wear: Wear, { build }: Look, bones: Skeleton, s: number, bulk: number): void {
  const thick = build.limbs * s;
  const sleeve = (
    joints: readonly [Vec, Vec, Vec],
    radii: readonly [number, number, number, number],
    bands: NonNullable<Wear['arm']>,
    part: number,
  ): void => {
    const ramp = banded(bands);
    const [x, y] = bones.hips(0, 1, 0);
    for (const half of [0, 1])
      stage.limb(
        joints[half]!,
        joints[half + 1]!,
        radii[half * 2]! * thick + bulk,
        radii[half * 2 + 1]! * thick + bulk,
        {
          ramp: BARE.skin,
          part,
          // Lets the bands run on across the middle joint: halfway down the lower piece is (1 +
          // 0.5) / 2 = 0.75 of the whole limb. The second value measures `a` and `b` along the
          // body's forward direction.
          paint: (along, a, b) => ramp((half + along) / 2, a * x + b * y),
        },
      );
  };
  bones.arms.forEach(({ shoulder, elbow, wrist, hand }, i) => {
    if (wear.arm) sleeve([shoulder, elbow, wrist], [3.9, 3.2, 3.2, 2.6], wear.arm, 80 + i);
    const r = 3 * thick + bulk;
    if (wear.hand) stage.ball(hand, [r, 0, 0], [0, r, 0], [0, 0, r * 1.1], { ramp: of[wear.hand], part: 82 + i });
  });
  bones.legs.forEach(({ hip, knee, ankle, heel, toe }, i) => {
    if (wear.leg) sleeve([hip, knee, ankle], [5.1, 4, 3.9, 3.1], wear.leg, 84 + i);
    if (wear.foot) stage.limb(heel, toe, 2.9 * s + bulk, 2.5 * s + bulk, { ramp: of[wear.foot], part: 86 + i });
  });
}

/** Simple stand-ins for the rig's weapons, as people of the cast hold theirs. */
const HOLD: Partial<Record<string, HeldKind>> = {
  crowbar: 'hook',
  bat: 'pipe',
  club: 'pipe',
  mace: 'hammer',
  hammer: 'hammer',
  hook: 'hook',
  sickle: 'hook',
  axe: 'axe',
  cutter: 'sword',
  sword: 'sword',
  katana: 'sword',
  knife: 'knife',
  scalpel: 'knife',
  spear: 'spear',
  glaive: 'spear',
  pole: 'staff',
  pistol: 'gun',
  rifle: 'rifle',
  crossbow: 'rifle',
};

/**
 * The weapon goes into the right hand. The id has to be in `WEAPONS`, and a shape that `HOLD`
 * doesn't list is drawn as a baton.
 */
function takeUp(id: string, { bones, s, whole }: Mannequin): Stage {
  const [shape, tone] = WEAPONS[id]!;
  const stage = whole.copy({ afresh: true });
  const { hand, along } = bones.arms[0];
  drawHeld(stage, HOLD[shape] ?? 'baton', of[tone as Tone], hand, along, bones.chest(0, 1, 0), s);
  return stage;
}

/** Leaves what the gear adds: its own pixels, and the dark line around them. */
function added(stage: Stage, bare: Raster): Raster {
  const layer = raster(HALF, HALF);
  const { left, top, right, bottom } = stage.painted;
  const dressed = stage.develop();
  const colors = new Int32Array(dressed.width * dressed.height).fill(NONE);
  const each = (visit: (i: number, x: number, y: number) => void): void => {
    for (let y = top; y < bottom; y++) for (let x = left; x < right; x++) visit(y * dressed.width + x, x, y);
  };
  // Keeps a visible pixel only if it has none of the hole colours and differs from the bare body,
  // so gear in exactly the body's colour leaves no mark there.
  each((i, x, y) => {
    if (!alphaAt(dressed, x, y)) return;
    const color = colorAt(dressed, x, y);
    if (!HOLES.has(color) && !(alphaAt(bare, x, y) && colorAt(bare, x, y) === color)) colors[i] = color;
  });
  const isGear = (i: number): boolean => colors[i]! !== NONE && colors[i]! !== INK;
  // A second pass is needed because a dark line can only be judged once the pixels to its right
  // and below are known. It stays if one of its four neighbours is coloured gear; lines that
  // changed elsewhere on the body are dropped.
  each((i, x, y) => {
    const color = colors[i]!;
    if (color === NONE) return;
    const beside = isGear(i - 1) || isGear(i + 1) || isGear(i - dressed.width) || isGear(i + dressed.width);
    if (color !== INK || beside) put(layer, LEFT + x, TOP + y, color);
  });
  return layer;
}

export interface GearSheet {
  picture: Raster;
  box: [left: number, top: number, width: number, height: number];
}

/** All moments of one thing; a weapon rests while the hands are busy otherwise. */
export function gearSheet(id: string, wear: Wear | undefined, bodies: readonly Mannequin[]): GearSheet {
  const nothing = raster(HALF, HALF);
  const cells = bodies.map((body) => {
    if (!wear && !body.armed) return nothing;
    return added(wear ? putOn(wear, body) : takeUp(id, body), body.bare);
  });
  // Skipped moments share the one `nothing` raster and are told apart by identity, so they don't
  // stretch the box. At least one cell must remain, or the box gets infinite edges.
  const boxes = cells.filter((cell) => cell !== nothing).map(bounds);
  const box: Box = {
    left: Math.min(...boxes.map(({ left }) => left)),
    top: Math.min(...boxes.map(({ top }) => top)),
    right: Math.max(...boxes.map(({ right }) => right)),
    bottom: Math.max(...boxes.map(({ bottom }) => bottom)),
  };
  const [width, height] = [box.right - box.left, box.bottom - box.top];
  const picture = raster(width * WORN_COLUMNS, height * Math.ceil(WORN_CELLS / WORN_COLUMNS));
  cells.forEach((cell, i) => {
    const [x, y] = [(i % WORN_COLUMNS) * width, Math.floor(i / WORN_COLUMNS) * height];
    for (let row = 0; row < height; row++) {
      // The row's first pixel within the cell: with `left` 30 and `top` 10, row 0 starts at 10 *
      // 96 + 30 = 990. A pixel takes 4 entries of `data`, hence the factor below.
      const from = (box.top + row) * HALF + box.left;
      picture.data.set(cell.data.subarray(from * 4, (from + width) * 4), ((y + row) * picture.width + x) * 4);
    }
  });
  return { picture, box: [box.left, box.top, width, height] };
}
