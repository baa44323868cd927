import { weakly } from '../../renderer/images/shared-image-cache.ts';
import { type Piece, pieceOf } from '../native/piece.ts';
import { currentWork, newPixels } from '../../pixels/frames.ts';
import type { Layer } from '../../pixels/layer.ts';

/** A layer cropped to its visible part, with its other properties. */
class Folded {
  private readonly piece: Piece;
  private readonly notes: Omit<Layer, 'pixels'>;

  constructor(layer: Layer) {
    const { pixels, ...notes } = layer;
    this.piece = pieceOf(layer);
    this.notes = folded(notes);
  }

  whole(): Layer {
    const notes = unfolded(this.notes);
    const whole: Layer = { ...notes, pixels: newPixels(notes.width * notes.height) };
    const [left, top, width, height] = this.piece.box;
    for (let y = 0; y < height; y++)
      whole.pixels.set(this.piece.pixels.subarray(y * width, (y + 1) * width), (top + y) * whole.width + left);
    return whole;
  }
}

export const isPlain = (value: object): boolean => {
  const kind = Object.getPrototypeOf(value) as unknown;
  return kind === Object.prototype || kind === null;
};

/** Applies `change` to each value of a plain object or array. Instances of classes stay as they are. */
function eachValue(value: unknown, change: (value: unknown) => unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(change);
  return isPlain(value) ? Object.fromEntries(Object.entries(value).map(([name, part]) => [name, change(part)])) : value;
}

const isLayer = (value: unknown): value is Layer =>
  typeof value === 'object' && value !== null && 'pixels' in value && 'width' in value;

const folded = <T>(value: T): T => (isLayer(value) ? new Folded(value) : eachValue(value, folded)) as T;
const unfolded = <T>(value: T): T => (value instanceof Folded ? value.whole() : eachValue(value, unfolded)) as T;

/**
 * Stores a build with cropped layers: a figure has about 20 frames, of which a limb fills only a hundredth. Whole
 * frames are kept only while somebody builds with them.
 */
export class AtRest<T extends object> {
  private readonly rest: T;
  private last: { deref(): T | undefined } | undefined;
  private lastWork: unknown;

  constructor(value: T) {
    this.rest = folded(value);
    this.noteLast(value);
  }

  get whole(): T {
    const whole = (this.lastWork === currentWork() && this.last?.deref()) || unfolded(this.rest);
    this.noteLast(whole);
    return whole;
  }

  private noteLast(whole: T): void {
    this.last = weakly(whole);
    this.lastWork = currentWork();
  }
}
