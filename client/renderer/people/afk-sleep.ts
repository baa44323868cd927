import { uiFont } from '../../kit/readable-type.ts';
import type { CharacterView } from '../surface.ts';

/** The letters above the head, in world pixels from its top. */
const LETTERS: readonly [letter: string, dx: number, dy: number, size: number][] = [
  ['z', 22, 17, 10],
  ['z', 31, 9, 13],
  ['Z', 42, 0, 16],
];

const isAsleep = ({ afk, walking, dead, resting, fishing, vehicle, kind }: CharacterView): boolean =>
  afk === true && !walking && !dead && !resting && !fishing?.auto && !vehicle?.taxi && !kind;

/** Draws the sleeping sign of inactive players. */
export function drawAfkSleep(
  ctx: CanvasRenderingContext2D,
  entity: CharacterView,
  x: number,
  footY: number,
  height: number,
  zoom: number,
  time: number,
  reduced = false,
): void {
  if (!isAsleep(entity)) return;
  const rise = reduced ? 0 : (Math.sin(time / 1100) + 1) * 2;
  ctx.save();
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.lineJoin = 'round';
  ctx.lineWidth = 2.5 * zoom;
  ctx.strokeStyle = '#1b1a2c';
  ctx.fillStyle = '#ddd6f7';
  for (const [letter, dx, dy, size] of LETTERS) {
    const [left, top] = [x + dx * zoom, footY - height * zoom + (dy - rise) * zoom];
    ctx.font = uiFont(size * zoom, 700);
    ctx.strokeText(letter, left, top);
    ctx.fillText(letter, left, top);
  }
  ctx.restore();
}
