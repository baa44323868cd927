// Only for the rig editor, and while the generated body is switched off.
import type { Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import { REST, type RigPartKit } from '../kit/part-kit.ts';
import type { PosedCanvas } from '../kit/posed.ts';
import type { PartId } from '../native/easel.ts';
import { pinned, rotated } from '../../pixels/affine.ts';
import { blank, colorOf } from '../../pixels/layer.ts';

const CUFF = blank(6, 8);
CUFF.pixels.fill(colorOf(0x22, 0x25, 0x2a));

/** Draws the hand at the end of a forearm, with a cuff where sleeve and glove meet. */
export function drawRigWrist(
  canvas: PosedCanvas,
  part: PartId,
  kit: RigPartKit,
  { side, E, H }: { side: Side; E: Vec2; H: Vec2 },
): void {
  const turned = rotated(Math.atan2(H[1] - E[1], H[0] - E[0]) - Math.PI / 2);
  const hand = REST[side].hand;
  if (!kit.bareHands) {
    canvas.draw(part, CUFF, pinned([3, 5], H, turned));
    canvas.draw(part, kit[`${side}f`], pinned([hand[0], 102], H, turned), [hand[0] - 4, 96, 8, 10]);
  }
  canvas.draw(part, kit[`${side}h`], pinned(hand, H, turned));
}
