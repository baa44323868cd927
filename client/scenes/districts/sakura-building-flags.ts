import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Picture } from '../../renderer/surface.ts';
import type { DrawBox } from './sakura-building-layout.ts';

/** A banner on the school, in pixels of the school's picture. */
export interface Banner {
  bounds: readonly [x: number, y: number, width: number, height: number];
  polygon: readonly (readonly [x: number, y: number])[];
  /** Offset of the animation, so that banners don't move in unison. */
  phase?: number;
}

const BAND = 4;
const SWING = 12;
const SWING_MS = 1150;
/** The banner is drawn in strips that overlap by this much, to avoid gaps. */
const OVERLAP = 0.35;

const cloths = new WeakMap<Picture, readonly HTMLCanvasElement[]>();

function cutOut(image: Picture, banners: readonly Banner[]): readonly HTMLCanvasElement[] {
  let cut = cloths.get(image);
  if (!cut) {
    cut = banners.map(({ bounds: [left, top, width, height], polygon }) => {
      const { canvas, ctx } = makeDrawing(width, height);
      ctx.translate(-left, -top);
      ctx.beginPath();
      for (const [x, y] of polygon) ctx.lineTo(x, y);
      ctx.closePath();
      ctx.clip();
      ctx.drawImage(image, 0, 0);
      return canvas;
    });
    cloths.set(image, cut);
  }
  return cut;
}

/** Draws the banners, whose upper edges are fixed. */
export function paintSakuraBuildingFlags(
  ctx: CanvasRenderingContext2D,
  image: Picture | undefined,
  banners: readonly Banner[] | undefined,
  { crop, width: shown, x: left, y: top }: DrawBox,
  time = 0,
  reduced = false,
): void {
  if (!image || !banners) return;
  const scale = shown / crop[2];
  const [originX, originY] = [left - crop[0] * scale, top - crop[1] * scale];
  cutOut(image, banners).forEach((cloth, i) => {
    const { bounds, phase = 0 } = banners[i]!;
    const [x, y, width, height] = bounds;
    const band = reduced ? height : BAND;
    for (let row = 0; row < height; row += band) {
      const t = row / height;
      const dx = reduced ? 0 : Math.sin(time / SWING_MS + 4 * t + phase) * SWING * t * t;
      const rows = Math.min(band, height - row);
      const [px, py] = [originX + (x + dx) * scale, originY + (y + row + dx / 4) * scale];
      ctx.drawImage(cloth, 0, row, width, rows, px, py, width * scale, (rows + (reduced ? 0 : OVERLAP)) * scale);
    }
  });
}
