import { uiFont } from '../kit/readable-type.ts';
import { trimOldest } from '../kit/oldest.ts';
import { translate as t } from '../language/i18n.ts';
import { makeDrawing } from './images/canvas.ts';
import { layForScreen, paintForScreen, type Screen } from './images/screen-picture.ts';
import type { FreeLines } from './overlays/free-lines.ts';
import { loadSprite } from './sprite-loader.ts';
import type { Gallery, Surface } from './surface.ts';

const LABELS = 400;
const SMALLEST = 13;
/** Around the letters, for their outline. */
const MARGIN = 5;

/** Texts of the world, each painted once for the screen on which it stands. */
export class Labels {
  private readonly labels = new Map<string, HTMLCanvasElement>();

  clear(): void {
    this.labels.clear();
  }

  get size(): number {
    return this.labels.size;
  }

  /** The text's foot stands at y, its middle at x; with `lines`, where there is room near that place. */
  draw(screen: Screen, text: string, x: number, y: number, colour: string, size: number, lines?: FreeLines): void {
    const tall = Math.max(SMALLEST, size);
    const label = this.label(text, colour, tall, screen.dpr);
    const [width, height] = [label.width / screen.dpr, label.height / screen.dpr];
    const letters = { x: x - width / 2 + MARGIN, y: y - 1.3 * tall, width: width - 2 * MARGIN, height: 1.4 * tall };
    const by = lines ? lines.take(letters) : { x: 0, y: 0 };
    if (by) layForScreen(screen, label, x + by.x - width / 2, y + by.y - height + MARGIN);
  }

  private label(text: string, colour: string, size: number, dpr: number): HTMLCanvasElement {
    const key = `${text}|${colour}|${size}|${dpr}`;
    let label = this.labels.get(key);
    if (!label) {
      this.labels.set(key, (label = paintLabel(text, colour, size, dpr)));
      trimOldest(this.labels, LABELS);
    }
    return label;
  }
}

function paintLabel(text: string, colour: string, size: number, dpr: number): HTMLCanvasElement {
  const font = uiFont(size, 600);
  scratch ??= makeDrawing(1, 1).ctx;
  scratch.font = font;
  const width = Math.ceil(scratch.measureText(text).width) + 2 * MARGIN;
  const height = Math.ceil(2 * size) + 2 * MARGIN;
  return paintForScreen(width, height, dpr, (ctx) => {
    ctx.font = font;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'bottom';
    ctx.lineJoin = 'round';
    ctx.lineWidth = 3;
    ctx.strokeStyle = '#08130ff2';
    ctx.strokeText(text, width / 2, height - MARGIN);
    ctx.fillStyle = colour;
    ctx.fillText(text, width / 2, height - MARGIN);
  });
}

let scratch: CanvasRenderingContext2D | undefined;

/** Deeper than any painter nests its states; one restore too many does nothing. */
const STATES = 16;

/** The context as every painter finds it, whatever a failed one has left behind. */
export function levelBrush({ ctx, dpr }: Screen): void {
  for (let i = 0; i < STATES; i++) ctx.restore();
  ctx.setTransform(dpr, 0, 0, dpr, 0, 0);
  ctx.imageSmoothingEnabled = false;
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = 'source-over';
  ctx.filter = 'none';
  ctx.setLineDash([]);
}

export const localized = (value: string, localize: boolean): string => (localize ? t(value) : value);

/** Draws a manifest image by its feet. One that was never loaded is fetched once, and drawn when it is there. */
export function drawSprite(
  { ctx, images, manifest }: Pick<Surface, 'ctx'> & Gallery,
  pending: Set<string>,
  key: string,
  x: number,
  y: number,
  width: number,
  opacity: number,
): void {
  const image = images[key];
  const record = manifest.images[key];
  if (!image) {
    if (!record || pending.has(key)) return;
    pending.add(key);
    loadSprite(record).then(
      (loaded) => (images[key] = loaded),
      () => {},
    );
    return;
  }
  const [left, top, w, h] = record?.crop ?? [0, 0, image.width, image.height];
  const height = (width * h) / w;
  const alpha = ctx.globalAlpha;
  if (opacity !== 1) ctx.globalAlpha = alpha * opacity;
  ctx.drawImage(image, left, top, w, h, x - width / 2, y - height, width, height);
  if (opacity !== 1) ctx.globalAlpha = alpha;
}
