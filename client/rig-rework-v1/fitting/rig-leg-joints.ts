// Only for the rig editor, and while the generated body is switched off.
import type { Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import type { PosedCanvas } from '../kit/posed.ts';
import type { PartId } from '../native/easel.ts';
import { moved, pinned, rotated, STILL } from '../../pixels/affine.ts';
import { alphaOf, blank, type Box, colorOf, type Layer } from '../../pixels/layer.ts';

/** Covers the joints of a bent leg, and draws its foot. */

const NO_CLOTH = colorOf(0x25, 0x27, 0x2a);
const REACH = 6;

const cloths = new WeakMap<Layer, Map<string, number>>();

/** The colour of the cloth nearest to a point. */
function clothNear(part: Layer, x: number, y: number): number {
  const known = cloths.get(part) ?? new Map<string, number>();
  cloths.set(part, known);
  const place = `${x},${y}`;
  let cloth = known.get(place);
  if (cloth === undefined) known.set(place, (cloth = searchCloth(part, x, y)));
  return cloth;
}

function searchCloth({ width, pixels }: Layer, x: number, y: number): number {
  for (let radius = 0; radius <= REACH; radius++)
    for (let dy = -radius; dy <= radius; dy++)
      for (let dx = -radius; dx <= radius; dx++) {
        const color = pixels[(y + dy) * width + x + dx]!;
        if (alphaOf(color) > 200) return color;
      }
  return NO_CLOTH;
}

const patches = new Map<number, Layer>();

/** A filled square, cached, as legs have only few colours. */
function square(color: number, side: number): Layer {
  const name = color * 16 + side;
  let patch = patches.get(name);
  if (!patch) {
    patch = blank(side, side);
    patch.pixels.fill(color);
    if (patches.size > 64) patches.clear();
    patches.set(name, patch);
  }
  return patch;
}

/** Covers the gaps that open at a bent knee and ankle. */
export function legJointCover(
  canvas: PosedCanvas,
  part: PartId,
  kit: RigPartKit,
  side: Side,
  axis: number,
  knee: Vec2,
  ankle: Vec2,
): void {
  const [thigh, shin] = [kit[`${side}t`], kit[`${side}s`]];
  const size = kit.bareFeet ? 5 : 8;
  const joints = [
    [thigh, 145, knee],
    [shin, 165, ankle],
  ] as const;
  for (const [cloth, top, [x, y]] of joints)
    canvas.draw(
      part,
      square(clothNear(cloth, axis, top + 4), size),
      moved(Math.round(x) - size / 2, Math.round(y) - size / 2),
    );
  if (kit.bareFeet) return;
  for (const [cloth, top, joint] of joints) {
    const box: Box = [axis - 6, top, 12, 10];
    canvas.draw(part, cloth, pinned([axis, top + 5], joint, STILL), box);
  }
}

/** How much a foot in the air follows the angle of the shin. */
const HANGING = 0.5;
const ANKLE_Y = 175;

/** Draws the foot below its ankle: flat on the ground, tilted with the shin in the air. */
export function drawRigBoot(
  canvas: PosedCanvas,
  part: PartId,
  foot: Layer,
  axis: number,
  knee: Vec2,
  ankle: Vec2,
  seated: boolean,
  straightAnkles: boolean,
  planted: boolean,
): void {
  const lean = Math.atan2(knee[0] - ankle[0], ankle[1] - knee[1]);
  const angle = seated || planted || straightAnkles ? 0 : lean * HANGING;
  canvas.draw(part, foot, pinned([axis, ANKLE_Y], ankle, rotated(angle)));
}
