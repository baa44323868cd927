/*
 * Builds a player from flat pictures that are cut out, coloured and kept, then stacks them on the
 * canvas from back to front. `paint` works out the pose from the action and the time, asks
 * `sprite` for each part and draws it around the feet; `preview` puts the same figure on a
 * backdrop of its own. Parts whose picture or manifest entry is absent are left out, so a figure
 * can be drawn while some are still lacking. The effects of an action come last, on top of the
 * figure and outside its tilt.
 */
import type { EquipmentKind } from '../../shared/types/item.ts';
import type { Direction } from '../renderer/directions.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { recolorPixels } from './appearance-colors.ts';
import { baseGender, beginPreview } from './player-base-avatar.ts';
import { GEAR_BRIGHTNESS, tint } from './tint.ts';
import { type Rgba, sketch } from './wearables/pixels.ts';

/** The first painter of players: one tinted picture a side for the body and for each item. The game shows others now. */

export interface AvatarManifest {
  /**
   * `crop` is in pixels of the source picture, under the same key as in the map of images.
   */
  images: Record<string, { crop: [x: number, y: number, width: number, height: number]; mirror?: boolean }>;
}

const MOST_TINTED = 512;
/** Darker pixels are outlines and keep their colour. */
const OUTLINE = 35;

/** Where the middle of an item is, and how tall it is, in heights of its wearer. */
const WORN = {
  bag: { up: 0.58, size: 0.36 },
  feet: { up: 0.06, size: 0.14 },
  armor: { up: 0.55, size: 0.36 },
  head: { up: 0.9, size: 0.24 },
  weapon: { up: 0.45, size: 0.5 },
} as const satisfies Partial<Record<EquipmentKind, object>>;
const HAIR = { up: 0.9, size: 0.22 };
/**
 * The share of the body's height, from the ground up, that is cut into legs.
 */
const HIPS = 0.45;

const SPARKLING = new Set(['heal', 'eat', 'craft', 'interact', 'equip']);
const SPARKS = 5;

/**
 * Only the copy loses alpha, so the picture's outlines stay opaque: a pixel of (20, 30, 40)
 * averages 30, below 35, and is masked out.
 */
function tintItem(pixels: Rgba, colour: string): void {
  const mask = pixels.slice();
  for (let i = 0; i < mask.length; i += 4) if ((mask[i]! + mask[i + 1]! + mask[i + 2]!) / 3 < OUTLINE) mask[i + 3] = 0;
  tint(pixels, colour, GEAR_BRIGHTNESS, mask);
}

export class AvatarPainter {
  readonly images: ReadonlyMap<string, Picture>;
  readonly manifest: AvatarManifest;
  private readonly tinted = new Map<string, HTMLCanvasElement>();

  constructor(images: ReadonlyMap<string, Picture>, manifest: AvatarManifest) {
    this.images = images;
    this.manifest = manifest;
  }

  /** A picture cut out and in its colours, which are part of its key. */
  private sprite(name: string, colours: string, dye: (pixels: Rgba, size: HTMLCanvasElement) => void) {
    const key = `mod.${name}`;
    const known = this.tinted.get(`${key}|${colours}`);
    const image = this.images.get(key);
    const cut = this.manifest.images[key];
    // A miss is not stored, so a picture that is added to the map later is found by a later call.
    if (known || !image || !cut) return known;
    const [x, y, width, height] = cut.crop;
    const { canvas, ctx } = sketch(width, height);
    // Flips the drawing: column 0 of the cut lands at the right edge. Reading and writing pixels
    // below is not affected by the transform.
    if (cut.mirror) ctx.setTransform(-1, 0, 0, 1, width, 0);
    ctx.drawImage(image, x, y, width, height, 0, 0, width, height);
    const pixels = ctx.getImageData(0, 0, width, height);
    dye(pixels.data, canvas);
    ctx.putImageData(pixels, 0, 0);
    // Drops everything at once instead of tracking use; the parts still needed are coloured again
    // when next drawn.
    if (this.tinted.size >= MOST_TINTED) this.tinted.clear();
    this.tinted.set(`${key}|${colours}`, canvas);
    return canvas;
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction = 'south',
    time = 0,
    now = Date.now(),
  ): void {
    const { appearance = {}, look, action, resting, training, walking } = entity;
    // An action without an end, or past its end, changes nothing in the pose.
    const doing = action && (action.until ?? 0) > now ? action : undefined;
    // From 0 to 1 over the action. With `at` 1000, `until` 1400 and `now` 1100 it is 0.25, which
    // makes the blow of an attack sin(0.25 * PI) = 0.71; it peaks halfway and dies away.
    const done = doing ? Math.min(1, Math.max(0, (now - doing.at) / Math.max(1, doing.until! - doing.at))) : 0;
    const blow = doing?.type === 'attack' ? Math.sin(done * Math.PI) : 0;
    const side = direction.includes('west') ? -1 : 1;

    // Places a part by its middle and keeps its proportions. For a wearer 100 tall, a bag with
    // `up` 0.58 and `size` 0.36 reaches from 76 to 40 above the feet.
    const draw = (picture: HTMLCanvasElement | undefined, { up, size }: { up: number; size: number }): void => {
      if (!picture) return;
      const tall = size * height;
      const wide = (picture.width / picture.height) * tall;
      ctx.drawImage(picture, -wide / 2, -up * height - tall / 2, wide, tall);
    };
    const wear = (slot: keyof typeof WORN): void => {
      // An item needs both a sprite and a colour to be shown.
      const { sprite, color } = look?.[slot] ?? {};
      if (sprite && color)
        draw(
          this.sprite(`${sprite}.${direction}`, color, (pixels) => tintItem(pixels, color)),
          WORN[slot],
        );
    };

    ctx.save();
    ctx.imageSmoothingEnabled = false;
    // From here on the feet are the origin, so leaning and stretching pivot on the ground. The
    // absolute sine only ever lifts the figure, by at most 2% of its height.
    ctx.translate(x, y - Math.abs(Math.sin(time / (walking ? 120 : 600))) * 0.02 * height);
    if (training) ctx.scale(1 + 0.06 * Math.sin(time / 150), 1 - 0.06 * Math.sin(time / 150));
    if (resting) ctx.rotate(-0.2 * side);
    ctx.rotate(0.18 * blow * side);
    const north = direction === 'north';
    // The bag hangs on the back: it is painted before the body, except when facing north, where it
    // goes over body, feet and armor.
    if (!north) wear('bag');
    const { hairColor, shirt, pants, skin } = appearance;
    const body = this.sprite(
      `${baseGender(entity)}.${direction}`,
      [hairColor, shirt, pants, skin].join(),
      (pixels, size) => recolorPixels(pixels, size.width, size.height, appearance),
    );
    if (body) drawBody(ctx, body, height, walking ? Math.sin(time / 120) * 0.03 * height : 0);
    wear('feet');
    wear('armor');
    if (north) wear('bag');
    if (appearance.hair && hairColor)
      draw(
        this.sprite(`${appearance.hair}.${direction}`, hairColor, (pixels) => tintItem(pixels, hairColor)),
        HAIR,
      );
    wear('head');
    wear('weapon');
    ctx.restore();

    // The transform is gone again, so these effects take canvas coordinates and do not lean with
    // the body.
    if (blow) drawSlash(ctx, x, y - 0.45 * height, height, blow);
    if (doing && SPARKLING.has(doing.type)) drawSparks(ctx, x, y - 0.5 * height, height, time);
  }

  preview(canvas: HTMLCanvasElement, entity: CharacterView, direction: Direction = 'south', time = 0): void {
    beginPreview(canvas);
    const { width, height } = canvas;
    const ctx = canvas.getContext('2d')!;
    const glow = ctx.createRadialGradient(width / 2, height / 2, 0, width / 2, height / 2, height / 2);
    glow.addColorStop(0, '#24453a');
    glow.addColorStop(1, '#12211c');
    ctx.fillStyle = glow;
    ctx.fillRect(0, 0, width, height);
    ctx.fillStyle = '#0008';
    ctx.beginPath();
    ctx.ellipse(width / 2, 0.9 * height, 0.2 * height, 0.05 * height, 0, 0, 2 * Math.PI);
    ctx.fill();
    // On a canvas 200 high the feet stand at 180, on the shadow, and the figure is 156 tall, which
    // leaves 24 above it.
    this.paint(ctx, entity, width / 2, 0.9 * height, 0.78 * height, direction, time);
  }
}

/** The trunk, and below it both legs, one of which is lifted by a step. */
function drawBody(ctx: CanvasRenderingContext2D, body: HTMLCanvasElement, height: number, step: number): void {
  const scale = height / body.height;
  // The cut is counted from the top of the picture: a body of 100 rows is split at row 55.
  const [half, hips] = [body.width / 2, Math.round(body.height * (1 - HIPS))];
  // Maps a rectangle of the picture to the place it has in the whole figure, with the feet at the
  // origin, so unlifted pieces join up again.
  const piece = (left: number, top: number, width: number, tall: number, lift = 0): void =>
    ctx.drawImage(
      body,
      left,
      top,
      width,
      tall,
      (left - half) * scale,
      top * scale - height - lift,
      width * scale,
      tall * scale,
    );
  // The step swings around 0, and its sign decides which half is raised; the other one stays on
  // the ground.
  piece(0, hips, half, body.height - hips, Math.max(0, step));
  piece(half, hips, half, body.height - hips, Math.max(0, -step));
  // Drawn last, so that the trunk covers the top of the raised leg.
  piece(0, 0, body.width, hips);
}

function drawSlash(ctx: CanvasRenderingContext2D, x: number, y: number, height: number, strength: number): void {
  ctx.strokeStyle = `rgb(255 242 185 / ${strength})`;
  ctx.beginPath();
  ctx.arc(x, y, 0.35 * height, -1.1, 1.7);
  ctx.stroke();
}

function drawSparks(ctx: CanvasRenderingContext2D, x: number, y: number, height: number, time: number): void {
  ctx.fillStyle = '#fff2b9';
  for (let i = 0; i < SPARKS; i++) {
    // The sparks are spread evenly over a flat ellipse and circle it in about 1.9 seconds.
    const angle = time / 300 + (i / SPARKS) * 2 * Math.PI;
    ctx.fillRect(x + Math.cos(angle) * 0.4 * height - 1, y + Math.sin(angle) * 0.2 * height - 1, 3, 3);
  }
}
