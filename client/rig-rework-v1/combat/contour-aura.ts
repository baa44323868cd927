/*
 * Lays a coloured halo around the head of a weapon's picture and a faint tint on the head itself.
 * The blade's line tells where the handle begins, the handle's pixels are cleared, and a glow is
 * drawn from the rest and scaled to the screen. Heads are remembered by picture and glows by head
 * and colour, both weakly, so that they can go when the picture does.
 */
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Point } from '../../renderer/surface.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { RigPaintMeta } from '../native/meta.ts';
import type { Piece } from '../native/piece.ts';
import { GRID } from '../native/easel.ts';
import { bladePoints } from './blade.ts';

/** A glow that follows the visible pixels of a crowbar, hook or sickle. */

const heads = new WeakMap<Piece, Piece>();

/** The part of a weapon beyond `grip`, as seen from `tip`. */
export function crowbarHeadMask(image: Piece, grip: Vec2, tip: Vec2): Piece {
  // Remembered by picture alone: `grip` and `tip` count only in the first call for it, so they
  // must not differ later.
  let head = heads.get(image);
  if (!head) {
    const [left, top, width] = image.box;
    const isHandle = (i: number): boolean => {
      const [x, y] = [left + (i % width), top + Math.floor(i / width)];
      // Positive on the side of the grip where `tip` lies; pixels level with the grip are cleared
      // too.
      return (x - grip[0]) * (tip[0] - grip[0]) + (y - grip[1]) * (tip[1] - grip[1]) >= 0;
    };
    head = { box: image.box, pixels: image.pixels.map((color, i) => (isHandle(i) ? 0 : color)) };
    heads.set(image, head);
  }
  return head;
}

/** How far a glow reaches beyond the weapon in pixels, and its alpha on the weapon itself. */
const REACH = 5;
const OVER = 0.3;

const glows = new WeakMap<Piece, Map<string, HTMLCanvasElement>>();

function glowOf(head: Piece, colour: string): HTMLCanvasElement {
  const known = glows.get(head) ?? new Map<string, HTMLCanvasElement>();
  glows.set(head, known);
  let glow = known.get(colour);
  if (!glow) {
    const [, , width, height] = head.box;
    const shape = makeDrawing(width, height);
    // Looks at the same memory as `pixels`, which may be just a part of its buffer.
    const bytes = new Uint8ClampedArray(
      head.pixels.buffer as ArrayBuffer,
      head.pixels.byteOffset,
      head.pixels.byteLength,
    );
    shape.ctx.putImageData(new ImageData(bytes, width, height), 0, 0);
    const { canvas, ctx } = makeDrawing(width + 2 * REACH, height + 2 * REACH);
    ctx.shadowColor = colour;
    for (const blur of [REACH, REACH / 2]) {
      ctx.shadowBlur = blur;
      ctx.drawImage(shape.canvas, REACH, REACH);
    }
    // Drawing with a shadow also drew the head, which is now cut out. The shadow has to be off, or
    // it would erase the halo too.
    ctx.shadowColor = 'transparent';
    ctx.globalCompositeOperation = 'destination-out';
    ctx.drawImage(shape.canvas, REACH, REACH);
    ctx.globalCompositeOperation = 'source-over';
    shape.ctx.globalCompositeOperation = 'source-in';
    shape.ctx.fillStyle = colour;
    shape.ctx.fillRect(0, 0, width, height);
    ctx.globalAlpha = OVER;
    ctx.drawImage(shape.canvas, REACH, REACH);
    glow = canvas;
    known.set(colour, glow);
  }
  return glow;
}

/** Draws the glow on the visible pixels of a bent weapon. Returns false for a straight one. */
export function paintCrowbarContourAura(
  ctx: CanvasRenderingContext2D,
  meta: RigPaintMeta,
  feet: Point,
  height: number,
  colour: string,
  level: number,
  time: number,
  reduced: boolean,
): boolean {
  const { weaponAuraImage: image, sourceHeight } = meta;
  // With the feet at the origin and this height, the points come out in the picture's own pixels,
  // like `box`.
  const blade = image && bladePoints(meta, { x: 0, y: 0 }, sourceHeight / GRID);
  if (!blade) return false;
  const [base, tip] = blade;
  // The tip is mirrored at the base, so that the side away from the real tip is cleared: base (10,
  // 12) and tip (10, 9) give (10, 15).
  const head = crowbarHeadMask(image, [base.x, base.y], [2 * base.x - tip.x, 2 * base.y - tip.y]);
  const [left, top, width, tall] = head.box;
  // An empty picture counts as done, so that the caller draws no straight glow instead.
  if (!width) return true;
  const k = (GRID * height) / sourceHeight;
  ctx.save();
  ctx.imageSmoothingEnabled = true;
  ctx.globalAlpha *= Math.min(1, 0.7 + 0.03 * level) * (reduced ? 1 : 0.94 + 0.06 * Math.sin(time / 420));
  ctx.drawImage(
    glowOf(head, colour),
    feet.x + (left - REACH) * k,
    feet.y + (top - REACH) * k,
    (width + 2 * REACH) * k,
    (tall + 2 * REACH) * k,
  );
  ctx.restore();
  return true;
}
