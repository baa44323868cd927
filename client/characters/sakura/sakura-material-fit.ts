import { own } from '../../../shared/kit/own.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { Picture } from '../../renderer/surface.ts';
import { lasting } from '../../pixels/frames.ts';
import { blank, copyOf, type Layer, stretch, withAlpha, alphaOf } from '../../pixels/layer.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';
import type { SakuraNativeFrame, SamuraiSkin } from './native-catalog.ts';
import { pieceOf, samuraiArt } from './samurai-art.ts';
import { groupsOf, isBareSkin, isNoLine, rowsWith, stretchesOf } from './samurai-pixels.ts';

export { SAKURA_FIT_TEMPLATES } from './sakura-fit-templates.ts';

/**
 * Samurai pieces for players with ordinary weapons. A piece has the shape of an ordinary garment, which exists in every
 * pose, and is filled row by row with the pixels of the samurai's own piece.
 */

const MOST_INPUTS = 128;
/** Pieces whose shape includes a face or neck, which keeps its colour. */
const SHOWS_SKIN = ['sakuraArmor', 'sakuraHead'];

/** Factors by which loosely worn pieces are widened. Groups below `SMALLEST_SLEEVE` pixels aren't. */
const VOLUME: Readonly<Record<string, number>> = {
  sakuraArmor: 1.28,
  sakuraPants: 1.32,
  sakuraArms: 1.3,
  sakuraFeet: 1.12,
};
const SMALLEST_SLEEVE = 20;

/** A piece with the columns that it covers in each row. */
export interface FitSource {
  data: Layer;
  rows: number[][];
  /** The rows with any of its pixels. */
  filled: number[];
}

export function fitSource(data: Layer): FitSource {
  return { data, ...rowsWith(data, isNoLine) };
}

/** Fills a shape with the piece's pixels, row by row and each leg or sleeve separately. Its outlines stay. */
export function fitted(shape: Layer, { data, rows, filled }: FitSource, keepsSkin: boolean): Layer {
  const result = copyOf(shape);
  const takes = (color: number): boolean => isNoLine(color) && !(keepsSkin && isBareSkin(color));
  const { rows: wanted, filled: taken } = rowsWith(shape, takes);
  const [top = 0, bottom = 0] = [taken[0], taken.at(-1)];
  const [first, last] = [filled[0]!, filled.at(-1)!];
  wanted.forEach((columns, y) => {
    if (!columns.length) return;
    const down = (y - top) / Math.max(1, bottom - top);
    const from = nearestRow(filled, first + nearest(down * (last - first)));
    const lend = (x: number, lender: number): void => {
      const i = y * shape.width + x;
      result.pixels[i] = withAlpha(data.pixels[from * data.width + lender]!, alphaOf(shape.pixels[i]!));
    };
    const lenders = rows[from]!;
    const pair = stretchesOf(lenders);
    if (pair.length > 1)
      stretchesOf(columns).forEach(([left, right], k, all) => {
        const [first, last] = pair[Math.floor((k * pair.length) / all.length)]!;
        for (let x = left; x <= right; x++)
          lend(x, first + nearest(((x - left) / Math.max(1, right - left)) * (last - first)));
      });
    else
      columns.forEach((x, n) =>
        lend(x, lenders[nearest((n / Math.max(1, columns.length - 1)) * (lenders.length - 1))]!),
      );
  });
  return result;
}

/** Widens each sleeve and each leg around its own middle. */
export function widened(layer: Layer, factor: number): Layer {
  const wide = blank();
  for (const group of groupsOf(layer)) {
    const columns = group.map((i) => i % layer.width);
    const rows = group.map((i) => Math.floor(i / layer.width));
    const [left, right, top] = [Math.min(...columns), Math.max(...columns), Math.min(...rows)];
    const [width, height] = [right - left + 1, Math.max(...rows) - top + 1];
    const alone = blank(layer.width, layer.height);
    for (const i of group) alone.pixels[i] = layer.pixels[i]!;
    const grown = group.length < SMALLEST_SLEEVE ? width : nearest(width * factor);
    stretch(wide, alone, [left, top, width, height], [nearest((left + right + 1 - grown) / 2), top, grown, height]);
  }
  return wide;
}

/** The samurai standing in some direction, and the picture with all pieces of that frame. */
type Standing = readonly [SakuraNativeFrame, Layer];

async function standing(skin: string, direction: string): Promise<Standing> {
  const art = await samuraiArt.ask();
  const moment = art?.at(skin as SamuraiSkin, 'idle', direction, 0);
  if (!art || !moment?.frame.atlas) throw new Error('Sakura fitting source unavailable');
  return [moment.frame, await art.atlas(moment)];
}

export class SakuraMaterialFit {
  /** By skin and direction. */
  private readonly standings = new Map<string, Standing>();
  /** Pieces that have been cut out. Each takes as much memory as a frame, so only worn ones are. */
  private readonly pieces = new Map<string, FitSource>();
  readonly cache = new Map<Picture, Map<string, HTMLCanvasElement>>();
  private readonly pending = new Map<string, Promise<void>>();
  private readonly standing: typeof standing;

  constructor(from = standing) {
    this.standing = from;
  }

  async prepare(skin: string, direction: string): Promise<void> {
    const key = `${skin}/${direction}`;
    if (this.standings.has(key)) return;
    await joinRunning(this.pending, key, async () => {
      this.standings.set(key, await this.standing(skin, direction));
    });
  }

  /** Undefined if the direction hasn't been prepared, or for items that aren't part of the set. */
  piece(id: string, skin: string, direction: string): FitSource | undefined {
    const [frame, atlas] = this.standings.get(`${skin}/${direction}`) ?? [];
    if (!frame || !atlas || !own(frame.parts, id)) return undefined;
    const key = `${id}/${skin}/${direction}`;
    let piece = this.pieces.get(key);
    if (!piece) this.pieces.set(key, (piece = lasting(fitSource(pieceOf(frame, atlas, id)))));
    return piece;
  }

  /** Returns the shape unchanged if there is no piece to fill it with. */
  dressed(shape: Layer, id: string, skin: string, direction: string): Layer {
    const source = this.piece(id, skin, direction);
    return source?.filled.length ? fitted(shape, source, SHOWS_SKIN.includes(id)) : shape;
  }

  /** Returns the picture unchanged if there is no piece to fill it with. */
  image(picture: Picture, id: string, skin: string, direction: string): Picture {
    const source = this.piece(id, skin, direction);
    if (!source?.filled.length) return picture;
    const variants = this.cache.get(picture) ?? new Map<string, HTMLCanvasElement>();
    const key = `${id}/${skin}/${direction}`;
    let canvas = variants.get(key);
    if (!canvas) {
      const shape = layerOf(picture, picture.width, picture.height);
      canvas = canvasOf(this.dressed(shape, id, skin, direction));
      variants.set(key, canvas);
      this.cache.set(picture, variants);
      trimOldest(this.cache, MOST_INPUTS);
    }
    return canvas;
  }

  loose(picture: Picture, id: string, skin: string, direction: string): Picture {
    const image = this.image(picture, id, skin, direction);
    const factor = VOLUME[id];
    return factor ? canvasOf(widened(layerOf(image), factor)) : image;
  }
}
