/*
 * Repairs a composed frame in which the armour is absent. `load` fetches the cloth picture and the
 * instructions per frame; `apply` finds the frame by its key, lays cloth under the worn pieces if
 * trousers are worn, and then removes leftovers. All of this changes the caller's picture, so the
 * order of the steps matters.
 */
import { own } from '../../../shared/kit/own.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import { colorOf, copyOf, type Layer, stretch } from '../../pixels/layer.ts';
import { layerOf } from '../picture-layers.ts';
import {
  CLOTH_ROWS,
  OWNERS,
  UNDRESS_CATALOG,
  UNDRESS_SCOPE,
  type UndressCatalog,
  type UndressFrame,
} from './native-catalog.ts';
import type { KatanaLoadout } from './samurai-art.ts';
import { clearFlecks, without } from './samurai-pixels.ts';

/** Completes the set's trousers, which are cut off under the armour, for players without the armour. */

/** Pixels that are always kept: those of no piece, and the hands. */
const ALWAYS = ['', 'sakuraHands'];
const FLECK = 20;

const has = (selected: KatanaLoadout['selected'], piece: string): boolean => selected.some(({ id }) => id === piece);

/**
 * The same condition under which `apply` lays the cloth, provided that the key has a frame.
 */
export const needsSakuraTrouserUnderlay = (selected: KatanaLoadout['selected']): boolean =>
  has(selected, 'sakuraPants') && !has(selected, 'sakuraArmor');

export class SakuraUndress {
  private readonly frames: UndressCatalog['frames'];
  private readonly cloth: Layer;

  constructor(frames: UndressCatalog['frames'], cloth: Layer) {
    this.frames = frames;
    this.cloth = cloth;
  }

  static async load(): Promise<SakuraUndress> {
    const { scope, provider, originalVisiblePixels, image, frames } = await readSceneResource<UndressCatalog>(
      UNDRESS_CATALOG,
      'Missing complete original Samurai trousers',
    );
    if (scope !== UNDRESS_SCOPE || provider !== 'Aseprite' || !originalVisiblePixels)
      throw new Error('Invalid original Samurai trousers');
    const cloth = await loadSprite(image);
    return new SakuraUndress(frames, layerOf(cloth, cloth.width, cloth.height));
  }

  /** Changes the picture in place. Returns false if there is nothing to do. */
  apply(picture: Layer, { selected }: Pick<KatanaLoadout, 'selected'>, key: string): boolean {
    const frame = own(this.frames, key);
    if (!frame || has(selected, 'sakuraArmor')) return false;
    // Without trousers no cloth is laid, but the cleanup below still runs.
    if (has(selected, 'sakuraPants')) this.underlay(picture, selected, frame);
    // The direction is read from the key. North-east is cleaned with the `FLECK` size limit, other
    // directions with the frame's own `erase` list.
    if (key.includes('/north-east/')) clearFlecks(picture, FLECK);
    else without(picture, frame.erase ?? []);
    return true;
  }

  private underlay(
    picture: Layer,
    selected: KatanaLoadout['selected'],
    { rect, offset, ownership, retain = [] }: UndressFrame,
  ): void {
    const { width, pixels } = picture;
    // Taken before the cloth overwrites the picture, as both loops below restore pixels from it.
    const before = copyOf(picture).pixels;
    const [x, y, w, h] = rect;
    const rows = Math.min(h, CLOTH_ROWS);
    // Source and target have the same size, so the cloth is copied without scaling, at most
    // `CLOTH_ROWS` rows of it.
    stretch(picture, this.cloth, [x, y, w, rows], [...offset, w, rows]);
    for (const [row, from, length, label] of ownership) {
      const owner = OWNERS[label] ?? '';
      // Where the owning piece isn't worn, the cloth stays visible.
      if (!ALWAYS.includes(owner) && !has(selected, owner)) continue;
      // A run in row 10 from column 5 with length 3 covers indices 1925 to 1927 at width 192.
      // Pixels that were empty before don't erase the cloth.
      for (let i = row * width + from; i < row * width + from + length; i++) if (before[i]) pixels[i] = before[i]!;
    }
    for (const [row, column, r, g, b, a] of retain) {
      const i = row * width + column;
      // Restored only if the earlier colour matches exactly; a pixel with another colour keeps
      // what the steps above left there.
      if (before[i] === colorOf(r, g, b, a)) pixels[i] = before[i]!;
    }
  }
}
