import type { FrameRecord } from '../../renderer/art-formats.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture } from '../../renderer/surface.ts';

/** Plays the crane's animation at any position. */

export interface CraneClip {
  meta: { frames: FrameRecord[]; mechanical?: boolean };
  frames: Picture[];
}

/** Size of the drawing for which the clip was made. */
const BOX = { width: 256, height: 190 };

let task: Promise<CraneClip> | undefined;

/** Loads the clip. Simultaneous calls share one load, and the clip is kept in memory only by its users. */
export function loadCraneNative(): Promise<CraneClip> {
  task ??= load().finally(() => (task = undefined));
  return task;
}

async function load(): Promise<CraneClip> {
  const meta = await readSceneResource<CraneClip['meta']>(
    '/assets/crane-native-v2/catalog.json',
    'Crane native animation not packaged',
  );
  return { meta, frames: await Promise.all(meta.frames.map((frame) => loadSprite(frame))) };
}

type Canvas2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Draws the clip into the canvas's upper left corner, and returns the position or frame drawn. */
export function drawCraneNative(
  ctx: Canvas2D,
  { meta, frames }: CraneClip,
  position: number,
  width: number,
  height: number,
): number {
  ctx.clearRect(0, 0, width, height);
  ctx.imageSmoothingEnabled = false;
  if (!meta.mechanical) {
    const index = Math.max(0, Math.min(frames.length - 1, Math.round(position * (frames.length - 1))));
    const frame = frames[index]!;
    const scale = Math.min(width / frame.width, height / frame.height);
    const [w, h] = [frame.width * scale, frame.height * scale];
    ctx.drawImage(frame, (width - w) / 2, height - h, w, h);
    return index;
  }
  const [scene, container] = frames as [Picture, Picture];
  const p = Math.max(0, Math.min(1, position));
  // The container is lifted first, then moved aside.
  const x = 122 + 12 * Math.max(0, (p - 0.7) / 0.3);
  const y = 128 - 80 * Math.min(1, p / 0.7);
  const scale = Math.min(width / BOX.width, height / BOX.height);
  ctx.save();
  ctx.translate((width - BOX.width * scale) / 2, height - BOX.height * scale);
  ctx.scale(scale, scale);
  ctx.drawImage(scene, 0, 0);
  ctx.strokeStyle = '#514936';
  ctx.lineWidth = 1;
  ctx.beginPath();
  ctx.moveTo(x + 35, 27);
  ctx.lineTo(x + 35, y + 2);
  ctx.stroke();
  ctx.drawImage(container, x, y);
  ctx.restore();
  return p;
}
