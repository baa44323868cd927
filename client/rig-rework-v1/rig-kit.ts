import { makeDrawing } from '../renderer/images/canvas.ts';
import { pixelStorageBytes } from '../renderer/images/bytes.ts';
import type { PixelCache } from '../renderer/images/pixel-cache.ts';
import { immutableRenderImage } from '../renderer/images/render-image.ts';
import { ART_PIXEL } from './cells.ts';
import { buildNativeRig, type KitAssets, type KitRequest, paintPose } from './kit.ts';
import { type NativeRig, type RigPaintMeta, SOURCE_HEIGHT } from './native-rig.ts';
import type { RigPoseState } from './policy.ts';

/** A drawn moment, kept for everybody who comes by the same pose again. */
export interface RigFrame {
  canvas: HTMLCanvasElement;
  footX: number;
  footY: number;
  meta: RigPaintMeta;
}

export type RigFrames = PixelCache<RigFrame>;

const WALK_STEP_MS = 40;
const ATTACK_STEP_MS = 20;
const BLENDS = 4;
const SITS = 12;
/** The hands of who eats or bandages themselves go round in this time. */
const SWAY_MS = 1131;
const SWAYS = 12;

const stepped = (value: number, step: number): number => Math.floor(value / step) * step;

/** The nearest of the poses that are drawn: legs move in twenty steps, blows in thirty. */
function drawnState(state: RigPoseState): RigPoseState {
  const { pose, sit, motionMs, attackMs, special, walkBlend = 1 } = state;
  if (sit > 0) return { pose: 'sit', sit: Math.ceil(sit * SITS) / SITS, motionMs: 0 };
  const blend = pose === 'idle' ? 0 : Math.round(walkBlend * BLENDS) / BLENDS;
  return {
    pose: blend ? pose : 'idle',
    sit: 0,
    motionMs: special
      ? stepped(motionMs % SWAY_MS, SWAY_MS / SWAYS)
      : blend
        ? stepped(motionMs % 800, WALK_STEP_MS)
        : 0,
    walkBlend: blend,
    ...(attackMs !== undefined && { attackMs: stepped(attackMs, ATTACK_STEP_MS) }),
    ...(special && { special }),
  };
}

const nameOf = ({ pose, sit, motionMs, walkBlend, attackMs, special }: RigPoseState): string =>
  `${pose},${sit},${motionMs},${walkBlend},${attackMs},${special}`;

let kits = 0;

/** One look seen from one side, ready to be drawn in any pose. Nothing of it changes once it is built. */
export class RigKit {
  readonly storageBytes: number;
  private readonly rig: NativeRig;
  private readonly frames: RigFrames;
  private readonly number = ++kits;

  constructor(rig: NativeRig, frames: RigFrames) {
    this.rig = rig;
    this.frames = frames;
    this.storageBytes = pixelStorageBytes(rig);
  }

  private frame(state: RigPoseState): RigFrame {
    const shown = drawnState(state);
    const name = `${this.number}:${nameOf(shown)}`;
    let frame = this.frames.get(name);
    if (!frame) {
      const { drawn, meta } = paintPose(this.rig, shown);
      const { width, height, footX, footY, pixels } = drawn;
      const { canvas, ctx } = makeDrawing(width, height);
      ctx.putImageData(new ImageData(new Uint8ClampedArray(pixels.buffer as ArrayBuffer), width, height), 0, 0);
      frame = { canvas: immutableRenderImage(canvas), footX, footY, meta };
      this.frames.set(name, frame);
    }
    return frame;
  }

  /** Draws the figure with its feet at (x, y), `height` pixels tall. */
  paint(ctx: CanvasRenderingContext2D, x: number, y: number, height: number, state: RigPoseState): RigPaintMeta {
    const { canvas, footX, footY, meta } = this.frame(state);
    const size = (height / SOURCE_HEIGHT) * ART_PIXEL;
    const smoothing = ctx.imageSmoothingEnabled;
    if (smoothing) ctx.imageSmoothingEnabled = false;
    ctx.drawImage(canvas, x - footX * size, y - footY * size, canvas.width * size, canvas.height * size);
    if (smoothing) ctx.imageSmoothingEnabled = true;
    return meta;
  }
}

export const createRigCore = async (request: KitRequest, assets: KitAssets, frames: RigFrames): Promise<RigKit> =>
  new RigKit(await buildNativeRig(request, assets), frames);
