import { FISH_TYPES } from '../../shared/items/fishing.ts';
import { own } from '../../shared/kit/own.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point } from '../renderer/surface.ts';
import { LateArt } from './late-art.ts';

/** The animation of players who fish, and the line with its float or fish. */

/** The first 30 frames are a loop for waiting; the other 10 follow the progress of reeling in. */
export const WAITING = 30;
export const REELING = 10;
const WAIT_MS = 125;
/** One pull: the progress that it adds, in percent, and the time over which this is shown. */
const PULL = { progress: 7, ms: 650 };

/** The frame of somebody who fishes; -1 for everybody else. */
export function fishingFrame({ fishing, dead }: Partial<CharacterView>, time: number, now = Date.now()): number {
  if (!fishing?.auto || dead) return -1;
  const { phase, progress = 0, speed = 1, updatedAt = now, lastPull = updatedAt } = fishing;
  if (phase === 'waiting') return Math.floor(Math.max(0, time) / WAIT_MS) % WAITING;
  if (phase !== 'reeling') return WAITING + REELING - 1;
  const pulled = Math.min(1, Math.max(0, now - lastPull) / (PULL.ms / speed));
  const shown = progress + PULL.progress * pulled;
  return WAITING + Math.min(REELING - 1, Math.floor((shown / 100) * REELING));
}

/** In pixels of a person's frame: how far below the rod's end the catch hangs, and how large it is. */
const CATCH = { below: 70, size: 36 };

/** Draws the line from the rod to the float, or to the fish that hangs on it at the end. */
export class FishingLine {
  private readonly catches = Object.fromEntries(
    FISH_TYPES.map((type) => [type, new LateArt<Picture>(() => loadSprite(`/assets/fishing-fish-v3/${type}.png`))]),
  );

  /** `scale` is that of the person's frame. */
  draw(
    ctx: CanvasRenderingContext2D,
    { fishing, fishingLineTarget: float }: CharacterView,
    tip: Point,
    scale: number,
    now: number,
  ): void {
    const { phase, catchType, finishedAt = now } = fishing!;
    if (phase !== 'done') {
      if (float) drawLine(ctx, tip, float, '#cbd0ad', Math.max(0.5, 0.7 * scale));
      return;
    }
    const fish = own(this.catches, catchType);
    void fish?.ask();
    if (!fish?.value) return;
    const bob = 2 * Math.sin(Math.max(0, now - finishedAt) / 110);
    const [y, size] = [tip.y + (CATCH.below + bob) * scale, CATCH.size * scale];
    drawLine(ctx, tip, { x: tip.x, y }, '#d3dab7', Math.max(0.5, 0.5 * scale));
    ctx.drawImage(fish.value, tip.x - size / 2, y - size / 2, size, size);
  }
}

function drawLine(ctx: CanvasRenderingContext2D, from: Point, to: Point, colour: string, width: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(from.x, from.y);
  ctx.lineTo(to.x, to.y);
  ctx.stroke();
}
