// Only for the rig editor.
import type { Vec2 } from '../../pixels/curve.ts';
import { PART, type PosedCanvas } from '../kit/posed.ts';
import { moved } from '../../pixels/affine.ts';
import { blank, colorOf } from '../../pixels/layer.ts';

const DOT = blank(3, 3);
DOT.pixels.fill(colorOf(0x61, 0xff, 0xbb));

/** Marks the joints of an arm with dots. */
export function drawJoints(canvas: PosedCanvas, { S, E, H }: { S: Vec2; E: Vec2; H: Vec2 }): void {
  for (const [x, y] of [S, E, H]) canvas.draw(PART.held, DOT, moved(x - 1.5, y - 1.5));
}
