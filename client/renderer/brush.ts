import { uiFont } from '../kit/readable-type.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { translate as t } from '../language/i18n.ts';
import { makeDrawing } from './images/canvas.ts';
import { layForScreen, paintForScreen, type Screen } from './images/screen-picture.ts';
import type { FreeLines } from './overlays/free-lines.ts';
import { loadSprite } from './sprite-loader.ts';
import type { Gallery, Surface } from './surface.ts';

const LABELS = 400;
const SMALLEST = 13;
/** Room around the letters for their outline. */
const MARGIN = 5;

/** Texts in the world. Each is painted once for the current screen and then copied. */
export class Labels {
  private readonly labels = new Map<string, HTMLCanvasElement>();

  clear(): void {
    this.labels.clear();
  }

  get size(): number {
    return this.labels.size;
  }

  /** Draws a text with its lower edge at y and its middle at x; with `lines` it may be moved to a free place nearby. */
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

/** More than any painter's saved states; superfluous restores have no effect. */
const STATES = 16;

/** Resets the context for the next painter, even if the last one failed. */
export function levelBrush({ ctx, dpr }: Screen): void {
  for (let i = 0; i < STATES; i++) ctx.restore();
  ctx.setTransform(dpr, 0, 0, dpr, 0, 0);
  ctx.imageSmoothingEnabled = false;
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = 'source-over';
  // Setting it has the browser work out the page's styles at once, as a filter may depend on them.
  if (ctx.filter !== 'none') ctx.filter = 'none';
  ctx.setLineDash([]);
}

export const localized = (value: string, localize: boolean): string => (localize ? t(value) : value);

/** Draws a picture of the manifest at its feet. If it isn't loaded, it is requested and drawn later. */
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
