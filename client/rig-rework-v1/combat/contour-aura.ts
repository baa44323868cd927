import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Point } from '../../renderer/surface.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { RigPaintMeta } from '../native/meta.ts';
import type { Piece } from '../native/piece.ts';

/** A glow that follows the very pixels of a crowbar's head. */

const heads = new WeakMap<Piece, Piece>();

/** What of a weapon lies beyond the grip, seen from its far end. */
export function crowbarHeadMask(image: Piece, grip: Vec2, tip: Vec2): Piece {
  let head = heads.get(image);
  if (!head) {
    const [left, top, width] = image.box;
    const isHandle = (i: number): boolean => {
      const [x, y] = [left + (i % width), top + Math.floor(i / width)];
      return (x - grip[0]) * (tip[0] - grip[0]) + (y - grip[1]) * (tip[1] - grip[1]) >= 0;
    };
    head = { box: image.box, pixels: image.pixels.map((color, i) => (isHandle(i) ? 0 : color)) };
    heads.set(image, head);
  }
  return head;
}

const glows = new WeakMap<Piece, Map<string, HTMLCanvasElement>>();

function tinted(head: Piece, colour: string): HTMLCanvasElement {
  const known = glows.get(head) ?? new Map<string, HTMLCanvasElement>();
  glows.set(head, known);
  let glow = known.get(colour);
  if (!glow) {
    const [, , width, height] = head.box;
    const { canvas, ctx } = makeDrawing(width, height);
    const bytes = new Uint8ClampedArray(
      head.pixels.buffer as ArrayBuffer,
      head.pixels.byteOffset,
      head.pixels.byteLength,
    );
    ctx.putImageData(new ImageData(bytes, width, height), 0, 0);
    ctx.globalCompositeOperation = 'source-in';
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, width, height);
    glow = canvas;
    known.set(colour, glow);
  }
  return glow;
}

/** Draws the glow exactly on the weapon; false for a weapon without a head of its own. */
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
  const { weaponAuraImage, weaponAuraGrip, weaponGrip, weaponTipSource, propProjection, propAngle = 0 } = meta;
  if (!weaponAuraImage || !weaponAuraGrip || !weaponGrip || !weaponTipSource || !propProjection?.grip) return false;
  const head = crowbarHeadMask(weaponAuraImage, weaponGrip, weaponTipSource);
  const { grip, a, b, c = 0, d = 1 } = propProjection;
  const k = height / meta.sourceHeight;
  ctx.save();
  ctx.translate(feet.x - 96 * k, feet.y - 184 * k);
  ctx.scale(k, k);
  ctx.translate(grip[0], grip[1]);
  ctx.transform(a, b, c, d, 0, 0);
  ctx.rotate(propAngle);
  ctx.translate(-weaponAuraGrip[0], -weaponAuraGrip[1]);
  ctx.shadowColor = colour;
  ctx.shadowBlur = 4 + 0.3 * level;
  ctx.globalAlpha = 0.6 * (reduced ? 1 : 0.94 + 0.06 * Math.sin(time / 420));
  ctx.drawImage(tinted(head, colour), head.box[0], head.box[1]);
  ctx.restore();
  return true;
}
