/**
 * Takes a bitmap copy of a canvas and swaps it in once it is ready. A call to prepare first
 * releases the previous bitmap, then waits for the snapshot and hands it to install. Each release
 * raises a generation number, by which a waiting call learns that it has been overtaken. The
 * surface owns the installed bitmap and closes it at the next release.
 */
type Snapshot = (canvas: HTMLCanvasElement) => Promise<ImageBitmap>;

/** Replaces a finished canvas by a bitmap, which is drawn faster, and frees the canvas. */
export class ImmutableSurface {
  readonly maxBytes: number;
  readonly stats = { prepared: 0, stale: 0, fallback: 0, bytes: 0 };
  generation = 0;
  bitmap: ImageBitmap | undefined;
  private readonly snapshot: Snapshot | undefined;

  constructor({
    snapshot = typeof createImageBitmap === 'undefined' ? undefined : (canvas) => createImageBitmap(canvas),
    maxBytes = 32 * 1024 * 1024,
  }: { snapshot?: Snapshot; maxBytes?: number } = {}) {
    this.snapshot = snapshot;
    this.maxBytes = maxBytes;
  }

  release(): void {
    this.generation++;
    this.bitmap?.close();
    this.bitmap = undefined;
    this.stats.bytes = 0;
  }

  /** `isCurrent` tells whether the canvas is still in use when the bitmap is ready. */
  async prepare(
    canvas: HTMLCanvasElement,
    isCurrent: (canvas: HTMLCanvasElement) => boolean,
    install: (bitmap: ImageBitmap) => void,
  ): Promise<boolean> {
    this.release();
    const { generation } = this;
    const bytes = canvas.width * canvas.height * 4;
    // An empty or oversized canvas, a browser without bitmaps and a rejected snapshot all end as a
    // fallback.
    const bitmap = bytes && bytes <= this.maxBytes ? await this.snapshot?.(canvas).catch(() => undefined) : undefined;
    if (!bitmap) return this.giveUp('fallback');
    if (generation !== this.generation || !isCurrent(canvas)) return this.giveUp('stale', bitmap);
    try {
      install(bitmap);
    } catch {
      return this.giveUp('fallback', bitmap);
    }
    this.bitmap = bitmap;
    this.stats.prepared++;
    this.stats.bytes = bytes;
    // Emptied last, so that every earlier return leaves the canvas with its pixels.
    canvas.width = canvas.height = 0;
    return true;
  }

  private giveUp(reason: 'stale' | 'fallback', bitmap?: ImageBitmap): false {
    bitmap?.close();
    this.stats[reason]++;
    return false;
  }
}
