import { mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import { PART, type PosedCanvas } from '../kit/posed.ts';
import type { PartId } from '../native/easel.ts';
import { chain, linear, moved, pinned, rotated } from '../../pixels/affine.ts';
import { blank, type Box, type Layer, stretch } from '../../pixels/layer.ts';

/** The equipment of the outer districts that depends on the pose: elbows and shields. */

const RADIUS = 5;
/** The left edge of the patch in the sleeve's picture. */
const PATCH: Record<Side, number> = { l: 71, r: 115 };
const elbows = new WeakMap<Layer, Layer>();

/** A round patch of the sleeve, which covers the elbow. */
function elbowOf(forearm: Layer, side: Side): Layer {
  let patch = elbows.get(forearm);
  if (!patch) {
    const size = 2 * RADIUS;
    patch = stretch(blank(size, size), forearm, [PATCH[side], 91, 8, 8], [0, 0, size, size]);
    patch.pixels.forEach((_, i) => {
      const x = (i % size) + 0.5 - RADIUS;
      const y = Math.floor(i / size) + 0.5 - RADIUS;
      if (Math.hypot(x, y) > RADIUS) patch!.pixels[i] = 0;
    });
    elbows.set(forearm, patch);
  }
  return patch;
}

/** Stiff sleeves have a gap at a bent elbow, which is covered by a patch. */
export function drawExpansionElbow(canvas: PosedCanvas, part: PartId, kit: RigPartKit, side: Side, [x, y]: Vec2): void {
  if (kit.expansionJointCovers) canvas.draw(part, elbowOf(kit[`${side}f`], side), moved(x - RADIUS, y - RADIUS));
}

const SHIELD = [28, 50] as const;
const BACK: Vec2 = [96, 80];

/** A shield and the box of its picture that it fills. */
export interface ExpansionShield<Picture = Layer> {
  image: Picture;
  bounds: Box;
}

/** Draws a shield along the forearm, or on the back if both hands are needed (`stowed`). */
export function drawExpansionShield<Picture>(
  canvas: Pick<PosedCanvas<Picture>, 'draw'>,
  { expansionShield }: { expansionShield?: ExpansionShield<Picture> },
  arm: { E: Vec2; H: Vec2 } | undefined,
  stowed = false,
): void {
  if (!expansionShield || (!stowed && !arm)) return;
  const { image, bounds } = expansionShield;
  const [x, y, width, height] = bounds;
  const { E, H } = arm ?? { E: BACK, H: BACK };
  const anchor = stowed ? BACK : mixPoint(E, H, 0.5);
  const angle = stowed ? 0 : Math.atan2(H[1] - E[1], H[0] - E[0]) - Math.PI / 2;
  const sized = chain(rotated(angle), linear(SHIELD[0] / width, 0, 0, SHIELD[1] / height));
  canvas.draw(PART.shield, image, pinned([x + width / 2, y + height / 2], anchor, sized));
}
