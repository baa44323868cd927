/*
 * Draws a gold pouch on a character's back, under or over the body depending on where they face.
 * The catalogue is fetched once by `load`, and `prepare` then brings the pictures of the worn
 * pouch into `images`. `paint` doesn't wait for anything: it draws what is in `images` and
 * otherwise leaves the pouch out. It is meant to be called for both layers, before and after the
 * body, and a given direction draws in just one of them.
 */
import { own } from '../../shared/kit/own.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { type Direction, DIRECTIONS } from '../renderer/directions.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';

/** The gold pouch that somebody wears on the back. */

const CATALOG = '/assets/gold-pouches-v1/catalog.json';
/** Directions in which the pouch is drawn over the player; in all others it is behind them. */
const IN_FRONT = new Set(['north', 'north-east', 'north-west', 'east', 'west']);

/**
 * `pivot` is the point of the picture, in its own pixels, that is laid on the back; `size[1]` is
 * the height from which the scale is worked out.
 */
type PouchFrame = FrameRecord & { pivot: [number, number]; size: [number, number] };

interface PouchCatalog {
  items: Record<string, { rotations: Record<string, PouchFrame> }>;
}

/** The pouch faces backwards, so it is drawn from the opposite direction. */
const opposite = (direction: Direction): Direction => DIRECTIONS[(DIRECTIONS.indexOf(direction) + 4) % 8]!;

/**
 * The visible equipment goes first; `look` is asked only if that has no bag type.
 */
const pouchType = ({ equipmentVisuals, look }: CharacterView): unknown =>
  equipmentVisuals?.bag?.type ?? (look?.bag as { type?: string } | undefined)?.type;

export class GoldPouchPainter {
  readonly catalog: PouchCatalog;
  readonly images = new Map<string, Picture>();

  constructor(catalog: PouchCatalog) {
    this.catalog = catalog;
  }

  static async load(): Promise<GoldPouchPainter> {
    const reply = await fetch(CATALOG);
    // `fetch` also resolves for HTTP errors, so the status has to be checked before the body is
    // read.
    if (!reply.ok) throw new Error('โหลดกระเป๋าเงินไม่สำเร็จ');
    return new GoldPouchPainter(await reply.json());
  }

  async prepare(entity: CharacterView): Promise<void> {
    // Without a known pouch the list is empty and nothing loads. Otherwise every rotation is
    // loaded, so a turn needs no further wait.
    const frames = Object.values(own(this.catalog.items, pouchType(entity))?.rotations ?? {});
    await Promise.all(
      frames
        .filter(({ path }) => !this.images.has(path))
        .map(async (frame) => this.images.set(frame.path, await loadSprite(frame))),
    );
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    layer: 'behind' | 'front',
  ): void {
    const pouch = own(this.catalog.items, pouchType(entity));
    // For north, `IN_FRONT` is true, so the call for `behind` returns and the one for `front`
    // draws.
    if (!pouch || IN_FRONT.has(direction) !== (layer === 'front')) return;
    const frame = pouch.rotations[opposite(direction)];
    const image = frame && this.images.get(frame.path);
    if (!image) return;
    // The frame becomes 34% of the character's height: at height 100, a frame 68 high gets scale
    // 0.5.
    const scale = (0.34 * height) / frame.size[1];
    // Moves the pouch away from the side they face: at height 100, somebody facing east has it 6.5
    // to the left.
    const side = direction.includes('east') ? -1 : direction.includes('west') ? 1 : 0;
    const [pivotX, pivotY] = frame.pivot;
    ctx.save();
    // Keeps pixel edges sharp; `restore` gives the caller's smoothing setting back.
    ctx.imageSmoothingEnabled = false;
    ctx.drawImage(
      image,
      x + side * 0.065 * height - pivotX * scale,
      y - 0.61 * height - pivotY * scale,
      image.width * scale,
      image.height * scale,
    );
    ctx.restore();
  }
}
