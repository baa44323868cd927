import {
  WORN_CELLS,
  WORN_COLUMNS,
  WORN_DIRECTIONS,
  WORN_SCALE,
  wornMoments,
  type WornClip,
} from '../../../client/characters/worn-cells.ts';
import { HELD_THINGS } from '../../../shared/items/held-things.ts';
import { INK, glow, type Ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { alphaAt, blit, colorAt, commonBounds, put, raster, type Raster } from '../../kit/raster.ts';
import { Stage, add, scale, type Vec } from '../../kit/solid.ts';
import { block, drawBack, drawHeld } from '../doings/carried.ts';
import { FRAME, VIEW, drawArms, drawHem, drawLegs, drawSkull, drawTrunk } from '../figure.ts';
import type { HeldKind, Look } from '../look.ts';
import { MEAL_DIRECTION, SEAT, SPOON, dine, drawTable } from '../doings/dining.ts';
import { bandage, eat, fish, reload } from '../doings/pastimes.ts';
import { BODIES, SIZE } from '../player.ts';
import { STAND, punch, swing, walk, type Pose } from '../pose.ts';
import { BARE, HOLES, banded, drawBanner, drawCase, drawShield, drawShoulder, type Wear } from '../rig/rig-pieces.ts';
import type { Shape } from '../rig/weapon-drawings.ts';
import { skeleton, type Direction, type Skeleton } from '../skeleton.ts';

/** Draws worn items over the finished sprites of players: only the item, as far as the body doesn't hide it. */

const HALF = 96;
const NONE = -1;
const LEFT = 48 - Math.round(FRAME.footX * SIZE);
const TOP = 92 - Math.round(FRAME.footY * SIZE);

export const POSES: Record<WornClip, { facings: readonly Direction[]; pose(frame: number): Pose }> = {
  stand: { facings: WORN_DIRECTIONS, pose: () => STAND },
  walk: { facings: WORN_DIRECTIONS, pose: (i) => walk(i / 8) },
  attack: { facings: WORN_DIRECTIONS, pose: punch },
  eat: { facings: ['south'], pose: eat },
  bandage: { facings: ['south', 'south-east', 'south-west'], pose: bandage },
  fish: { facings: ['south-east'], pose: fish },
  swing: { facings: WORN_DIRECTIONS, pose: swing },
  reload: { facings: WORN_DIRECTIONS, pose: reload },
  meal: { facings: [MEAL_DIRECTION], pose: dine },
};

const BUSY: readonly WornClip[] = ['eat', 'bandage', 'fish', 'meal'];

/** What the hands hold in a clip, and furniture in front of the body. Both hide gear behind them. */
const AMONG: Partial<Record<WornClip, Surroundings>> = {
  eat: { left: { kind: 'bowl', ramp: BARE.skin }, right: { kind: 'spoon', ramp: BARE.skin } },
  bandage: { right: { kind: 'roll', ramp: BARE.skin } },
  meal: { right: { ...SPOON, ramp: BARE.skin }, seat: SEAT, around: drawTable },
};

/** A body in one pose, with and without the parts that some gear replaces. */
export interface Mannequin {
  look: Look;
  pose: Pose;
  bones: Skeleton;
  s: number;
  armed: boolean;
  /** Whether the body sits higher than people stand. Then a banner isn't drawn, as it would reach out of the frame. */
  seated: boolean;
  whole: Stage;
  headless: Stage;
  hollow: Stage;
  bare: Raster;
}

/** What surrounds a body in some pose. */
interface Surroundings extends Pick<Look, 'left' | 'right'> {
  /** Position of the hips, for people who sit on something. */
  seat?: Vec;
  /** Draws furniture that hides the gear behind it, in a material that is removed afterwards. */
  around?: (stage: Stage, material: Ramp) => void;
  /** Whether the hands are free for a weapon. */
  armed?: boolean;
}

/** A body in one pose, ready to be dressed. */
export function mannequin(
  skinId: string,
  pose: Pose,
  direction: Direction,
  { right, left, seat, around, armed = true }: Surroundings = {},
): Mannequin {
  const body = BODIES[skinId]!.look;
  const { build } = body;
  const look: Look = { ...BARE, build, hair: { style: body.hair.style, ramp: BARE.skin } };
  const s = SIZE * build.height;
  const bones = skeleton(pose, build, direction, s, seat);
  const limbs = new Stage(FRAME.width * SIZE, FRAME.height * SIZE, VIEW, FRAME.footX * SIZE, FRAME.footY * SIZE);
  drawLegs(limbs, look, bones, s);
  drawArms(limbs, look, bones, s);
  [right, left].forEach((held, i) => {
    const { hand, along } = bones.arms[i as 0 | 1];
    if (held) drawHeld(limbs, held.kind, held.ramp, hand, along, bones.chest(0, 1, 0), s);
  });
  around?.(limbs, BARE.skin);
  const hollow = limbs.copy();
  drawSkull(hollow, look, bones, pose, s);
  drawTrunk(limbs, look, bones, pose.lean, s);
  const whole = limbs.copy();
  drawSkull(whole, look, bones, pose, s);
  return {
    look,
    pose,
    bones,
    s,
    armed,
    seated: Boolean(seat),
    whole,
    headless: limbs,
    hollow,
    bare: whole.copy().develop(),
  };
}

export const mannequins = (skinId: string): Mannequin[] =>
  wornMoments().map(({ clip, facing, frame }) => {
    const { facings, pose } = POSES[clip];
    return mannequin(skinId, pose(frame), facings[facing]!, { ...AMONG[clip], armed: !BUSY.includes(clip) });
  });

function putOn(wear: Wear, { look, pose, bones, s, seated, whole, headless, hollow }: Mannequin): Stage {
  const bulk = wear.bulk ?? 0.3;
  const inHead = wear.hat || wear.face;
  const inTrunk = wear.trunk || wear.hem;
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
    const at = (side: number, front: number, up: number): Vec => bones.spine(up * s, front * s, side * s);
    const [kind, tone, trim = tone] = wear.back;
    if (kind === 'banner' && !seated) drawBanner(stage, at, of.umber, of[trim]);
    if (kind === 'shield') drawShield(stage, at, of[tone], of[trim]);
    else if (kind === 'case' || kind === 'banner') drawCase(stage, at, of[tone], of[trim]);
    else drawBack(stage, kind, of[tone], at, s, of[trim]);
  }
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
          paint: (along, a, b) => ramp((half + along) / 2, a * x + b * y),
        },
      );
  };
  bones.arms.forEach(({ shoulder, elbow, wrist, hand }, i) => {
    if (wear.shoulder)
      drawShoulder(stage, wear.shoulder, shoulder, (...way) => scale(bones.chest(...way), s), i ? -1 : 1);
    if (wear.arm) sleeve([shoulder, elbow, wrist], [3.9, 3.2, 3.2, 2.6], wear.arm, 80 + i);
    const r = 3 * thick + bulk;
    if (wear.hand) stage.ball(hand, [r, 0, 0], [0, r, 0], [0, 0, r * 1.1], { ramp: of[wear.hand], part: 82 + i });
  });
  bones.legs.forEach(({ hip, knee, ankle, heel, toe }, i) => {
    if (wear.leg) sleeve([hip, knee, ankle], [5.1, 4, 3.9, 3.1], wear.leg, 84 + i);
    if (wear.foot) stage.limb(heel, toe, 2.9 * s + bulk, 2.5 * s + bulk, { ramp: of[wear.foot], part: 86 + i });
  });
}

/** Simple shapes for the rig's weapons, as other people hold them. */
const HOLD: Record<Shape, HeldKind> = {
  club: 'pipe',
  bat: 'pipe',
  baton: 'baton',
  tapedBaton: 'baton',
  crowbar: 'hook',
  wreckingBar: 'hook',
  chefKnife: 'knife',
  scalpel: 'knife',
  fieldKnife: 'knife',
  toolKnife: 'knife',
  strapCutter: 'knife',
  sword: 'sword',
  katana: 'sword',
  railCutter: 'sword',
  mace: 'hammer',
  hammer: 'hammer',
  axe: 'axe',
  hook: 'hook',
  sickle: 'hook',
  lampSpear: 'spear',
  lance: 'spear',
  pike: 'spear',
  glaive: 'spear',
  halberd: 'spear',
  pole: 'staff',
  knuckle: 'baton',
  sidearm: 'gun',
  servicePistol: 'gun',
  flareGun: 'gun',
  machinePistol: 'gun',
  rifle: 'rifle',
  crossbow: 'rifle',
};

function takeUp(id: string, { bones, s, whole }: Mannequin): Stage {
  const { shape, materials } = HELD_THINGS[id]!;
  const stage = whole.copy({ afresh: true });
  const { hand, along } = bones.arms[0];
  drawHeld(stage, HOLD[shape], of[materials[0]], hand, along, bones.chest(0, 1, 0), s);
  return stage;
}

/** Only what the gear adds to a body: its own pixels, and the outline around them. */
function added(stage: Stage, bare: Raster): Raster {
  const layer = raster(HALF, HALF);
  const { left, top, right, bottom } = stage.painted;
  const dressed = stage.develop();
  const colors = new Int32Array(dressed.width * dressed.height).fill(NONE);
  const each = (visit: (i: number, x: number, y: number) => void): void => {
    for (let y = top; y < bottom; y++) for (let x = left; x < right; x++) visit(y * dressed.width + x, x, y);
  };
  each((i, x, y) => {
    if (!alphaAt(dressed, x, y)) return;
    const color = colorAt(dressed, x, y);
    if (!HOLES.has(color) && !(alphaAt(bare, x, y) && colorAt(bare, x, y) === color)) colors[i] = color;
  });
  const isGear = (i: number): boolean => colors[i]! !== NONE && colors[i]! !== INK;
  each((i, x, y) => {
    const color = colors[i]!;
    if (color === NONE) return;
    const beside = isGear(i - 1) || isGear(i + 1) || isGear(i - dressed.width) || isGear(i + dressed.width);
    if (color !== INK || beside) put(layer, LEFT + x, TOP + y, color);
  });
  return layer;
}

/** Places a picture of such a body in the page's frame. */
export function onFrame(picture: Raster): Raster {
  const frame = raster(HALF, HALF);
  blit(frame, picture, LEFT, TOP);
  return frame;
}

/** One item, as far as the body doesn't hide it, on 96 × 96 pixels. */
export const gearLayer = (wear: Wear, body: Mannequin): Raster => added(putOn(wear, body), body.bare);

/** Anything else that is drawn beside a body, as far as the body doesn't hide it. */
export function besideLayer(draw: (stage: Stage) => void, { whole, bare }: Mannequin): Raster {
  const stage = whole.copy({ afresh: true });
  draw(stage);
  return added(stage, bare);
}

/** A mask of the hair that a hat presses flat. */
export function pressedDown(wear: Wear, body: Mannequin): Raster {
  const gone = raster(HALF, HALF);
  const stage = putOn(wear, body);
  const { left, top, right, bottom } = stage.painted;
  const dressed = stage.develop();
  for (let y = top; y < bottom; y++)
    for (let x = left; x < right; x++)
      if (alphaAt(body.bare, x, y) && !alphaAt(dressed, x, y)) put(gone, LEFT + x, TOP + y, INK);
  return gone;
}

/** The weapon in the hand; empty while the hands are busy. */
export const weaponLayer = (id: string, body: Mannequin): Raster =>
  body.armed ? added(takeUp(id, body), body.bare) : raster(HALF, HALF);

const KNUCKLES = glow(0x5b3d30);

/** The gaps between the fingers of a closed fist, on a bare hand and on a glove alike. */
export function fingersLayer({ bones, s, whole, bare }: Mannequin): Raster {
  const { hand, along } = bones.arms[0];
  const stage = whole.copy({ afresh: true });
  for (const at of [-1.1, 1.1]) {
    const knuckle = add(add(hand, scale(along, at * s)), scale(VIEW.near, 3 * s));
    stage.ball(knuckle, [0.6, 0, 0], [0, 0.6, 0], [0, 0, 0.6], { ramp: KNUCKLES, part: 24, flat: true });
  }
  return added(stage, bare);
}

/** Position of a point of the body, in pixels of the finished frame. */
export function placeOf({ whole }: Mannequin, point: Vec): [x: number, y: number] {
  const { x, y } = whole.project(point);
  return [Math.round((LEFT + x) * WORN_SCALE), Math.round((TOP + y) * WORN_SCALE)];
}

export const handIn = (body: Mannequin): [x: number, y: number] => placeOf(body, body.bones.arms[0].hand);

export interface GearSheet {
  picture: Raster;
  box: [left: number, top: number, width: number, height: number];
}

/** All frames of one item side by side, cropped to the area that it ever covers. */
export function gearSheet(cells: readonly Raster[]): GearSheet {
  const box = commonBounds(cells)!;
  const [width, height] = [box.right - box.left, box.bottom - box.top];
  const picture = raster(width * WORN_COLUMNS, height * Math.ceil(WORN_CELLS / WORN_COLUMNS));
  cells.forEach((cell, i) => {
    const [x, y] = [(i % WORN_COLUMNS) * width, Math.floor(i / WORN_COLUMNS) * height];
    for (let row = 0; row < height; row++) {
      const from = (box.top + row) * HALF + box.left;
      picture.data.set(cell.data.subarray(from * 4, (from + width) * 4), ((y + row) * picture.width + x) * 4);
    }
  });
  return { picture, box: [box.left, box.top, width, height] };
}
