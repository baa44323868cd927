import { KATANA_BOX, KATANA_ZONES, type SamuraiAction } from '../../../client/characters/sakura/native-catalog.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { SAKURA_ITEMS } from '../../tables.ts';
import { ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { alphaAt, blit, colorAt, crop, enlarge, fill, put, raster, type Raster } from '../../kit/raster.ts';
import { add, between, scale, unit, type Stage, type Vec } from '../../kit/solid.ts';
import type { Look } from '../look.ts';
import { BODIES, SIZE, playerFrame } from '../player.ts';
import { STAND, limb, mixPose, walk, type Pose } from '../pose.ts';
import { SLOTS, WARDROBE } from '../rig/rig-wardrobe.ts';
import { skeleton, type Direction } from '../skeleton.ts';
import { besideLayer, gearLayer, mannequin, pressedDown, type Mannequin } from './worn-gear.ts';

/**
 * All frames of the samurai: armed in the whole set, and without armour. The head always has the same height, as all
 * bodies of a direction get the same head.
 */

interface Stance {
  pose: Pose;
  /** The blade's direction: to the right, forward and up, relative to the chest. */
  aim: Vec;
}

/** Knees slightly bent, the blade upright in front of the right shoulder. */
const GUARD: Stance = {
  pose: {
    ...STAND,
    legs: [limb(0.14, 0.22, 0.07), limb(-0.1, 0.16, 0.07)],
    arms: [limb(0.3, 0.75, 0.14), limb(0.1, 0.4, 0.16)],
  },
  aim: [0.42, 0.3, 1],
};
/** The hands stay at the shoulder. Any higher, they would be lost when the body gets its head. */
const RAISED: Stance = {
  pose: { ...GUARD.pose, lean: -0.04, twist: -0.3, arms: [limb(0.8, 1.45, 0.24), limb(1, 1.2, -0.15)] },
  aim: [0.35, -0.45, 0.9],
};
/** Down and across, so that the cut is seen from the front as well. */
const STRUCK: Stance = {
  pose: {
    ...GUARD.pose,
    lean: 0.08,
    twist: 0.3,
    legs: [limb(0.3, 0.3, 0.07), limb(-0.26, 0.2, 0.07)],
    arms: [limb(0.95, 0.15, -0.1), limb(0.8, 0.6, -0.1)],
  },
  aim: [-0.75, 0.8, -0.45],
};

function step(i: number): Stance {
  const { legs, arms, twist } = walk(i / 8, 0.3, 0.22);
  return { ...GUARD, pose: { ...GUARD.pose, twist: twist * 0.5, legs, arms: [GUARD.pose.arms[0], arms[1]] } };
}

/** The attack hits between the fourth frame and the fifth. */
const CUT: readonly (readonly [at: number, stance: Stance])[] = [
  [0, GUARD],
  [2.4, RAISED],
  [4, STRUCK],
  [5, STRUCK],
  [7.5, GUARD],
];

function cut(i: number): Stance {
  const next = CUT.findIndex(([at]) => at > i);
  const [[from, a], [to, b]] = [CUT[next - 1]!, CUT[next]!];
  const share = (i - from) / (to - from);
  return { pose: mixPose(a.pose, b.pose, share), aim: between(a.aim, b.aim, share) };
}

const STANCES: Readonly<Record<SamuraiAction, (i: number) => Stance>> = { idle: () => GUARD, walk: step, attack: cut };

const HILT = ramp(0x5b2430);
const STEEL = ramp(0xc3ced6, 0.3, 0.4);
const REACH = 29;

/** Hilt, guard and a blade that bends back a little towards its point. */
function drawKatana(stage: Stage, { bones, s }: Mannequin, aim: Vec): void {
  const { hand } = bones.arms[0];
  const [ahead, back] = [unit(bones.chest(...aim)), unit(bones.chest(0, -1, 0.2))];
  const at = (far: number, bend = 0): Vec => add(hand, add(scale(ahead, far * s), scale(back, bend * s)));
  stage.limb(at(-6), at(2.6), 1.2 * s, 1.2 * s, { ramp: HILT, part: 90 });
  stage.ball(at(3.2), [2.2 * s, 0, 0], [0, 2.2 * s, 0], [0, 0, 1.1 * s], { ramp: of.amber, part: 91 });
  for (let far = 4; far < REACH; far += 2)
    stage.limb(
      at(far, (far / REACH) ** 2 * 2),
      at(far + 2, ((far + 2) / REACH) ** 2 * 2),
      s,
      far > REACH - 4 ? 0.5 * s : s,
      {
        ramp: STEEL,
        part: 92,
      },
    );
}

const layerOf = (id: string): number => SLOTS.indexOf(SAKURA_ITEMS[id]!.kind as EquipmentKind);

/** The set's pieces in drawing order. */
export const SAMURAI_PIECES = Object.keys(WARDROBE)
  .filter((id) => SAKURA_ITEMS[id])
  .sort((a, b) => layerOf(a) - layerOf(b));

export interface SamuraiPiece {
  id: string;
  image: Raster;
  /** The area of the body that it replaces. */
  mask: Raster;
}

export interface SamuraiFrame {
  /** Armed, in the whole set. */
  source: Raster;
  body: Raster;
  pieces: SamuraiPiece[];
  blade: Raster;
  figure: Mannequin;
}

const double = (half: Raster): Raster => enlarge(half, 2);

function hipsOf(skin: string): Vec {
  const { build } = BODIES[skin]!.look;
  return [0, 0, skeleton(STAND, build, 'south', SIZE * build.height).low(0, 0, 0)[2]];
}

/** The shirt ends at the waist, as everything below is recoloured as trousers. */
const underclothes = (look: Look): Look => ({
  ...look,
  layers: [(height) => (height < 0.27 ? look.bottom : undefined)],
});

export function samurai(skin: string, action: SamuraiAction, direction: Direction, index: number): SamuraiFrame {
  const { pose, aim } = STANCES[action](index);
  const seat = hipsOf(skin);
  const body = playerFrame(underclothes(BODIES[skin]!.look), pose, direction, seat);
  const figure = mannequin(skin, pose, direction, { seat });
  const pieces = SAMURAI_PIECES.map((id) => {
    const wear = WARDROBE[id]!;
    const image = double(gearLayer(wear, figure));
    const mask = wear.hat ? double(pressedDown(wear, figure)) : raster(body.width, body.height);
    blit(mask, image, 0, 0);
    return { id, image, mask };
  });
  const blade = double(besideLayer((stage) => drawKatana(stage, figure, aim), figure));
  return { source: armed(body, pieces, blade), body, pieces, blade, figure };
}

/** Changes the bare body slightly, as the page takes pixels that are equal in both pictures for remains of armour. */
function armed(body: Raster, pieces: readonly SamuraiPiece[], blade: Raster): Raster {
  const source = raster(body.width, body.height);
  for (let y = 0; y < body.height; y++)
    for (let x = 0; x < body.width; x++)
      if (alphaAt(body, x, y) && !pieces.some(({ mask }) => alphaAt(mask, x, y)))
        put(source, x, y, colorAt(body, x, y) ^ 1);
  for (const { image } of pieces) blit(source, image, 0, 0);
  blit(source, blade, 0, 0);
  return source;
}

/** The same picture with the katana standing upright, from which the page cuts it out. */
export function withUprightKatana(picture: Raster): Raster {
  const [left, top, width, height] = KATANA_BOX;
  const shown = crop(picture, { left: 0, top: 0, right: picture.width, bottom: picture.height });
  for (let y = top; y < top + height; y++)
    shown.data.fill(0, (y * shown.width + left) * 4, (y * shown.width + left + width) * 4);
  const materials = [STEEL, of.amber, HILT];
  KATANA_ZONES.forEach(([x, y, w, h], i) => {
    const [line, dark, , bright] = materials[i]!;
    fill(shown, left + x, top + y, w, h, line);
    fill(shown, left + x + 1, top + y + 1, w - 2, h - 1, dark);
    fill(shown, left + x + 1, top + y + 1, (w - 2) / 2, h - 1, bright);
  });
  return shown;
}
