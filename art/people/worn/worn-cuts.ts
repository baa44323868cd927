import { CARGO_PANTS } from '../../../client/characters/wearables/released-slots.ts';
import { COMMON_THINGS } from '../../../shared/items/worn-things.ts';
import { ITEM_COLORS, ITEM_VISUALS } from '../../tables.ts';
import { INK } from '../../kit/color.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { alphaAt, colorAt, put, raster, type Raster } from '../../kit/raster.ts';
import type { Wear } from '../rig/rig-pieces.ts';
import type { Direction } from '../skeleton.ts';
import { type Mannequin, gearLayer } from './worn-gear.ts';

/** Masks for what the page changes on gear: cloth that is dyed, and gaps that are closed. */

/** The trousers whose shape all others have. */
export const CARGO: Wear = {
  trunk: [(height) => (height < 0.09 ? of.steel : undefined)],
  leg: [
    [0, 0.95, 'steel'],
    [0.2, 0.38, 'iron', 'out'],
  ],
  bulk: 0.02,
};

const PROFILES: readonly Direction[] = ['east', 'west'];

/**
 * Only the cloth: the outlines around and between the legs are those of the body below. In side views of a standing
 * person only one leg shows.
 */
export function cargoLayer(drawn: Raster, direction: Direction, stands: boolean): Raster {
  const cloth = raster(drawn.width, drawn.height);
  const joined = stands && PROFILES.includes(direction);
  for (let y = 0; y < drawn.height; y++)
    for (let x = 0; x < drawn.width; x++) {
      const color = alphaAt(drawn, x, y) ? colorAt(drawn, x, y) : INK;
      const isLine = color === of.steel[0] || color === of.iron[0];
      if (color !== INK && (!isLine || joined)) put(cloth, x, y, isLine ? of.steel[1] : color);
    }
  return cloth;
}

/** Items that can be dyed in any colour, and the tone of their cloth. */
export const DYED: Readonly<Record<string, Tone>> = {
  ...Object.fromEntries(
    Object.entries(COMMON_THINGS).flatMap(([id, { colours }]) => (ITEM_COLORS[id] ? [[id, colours[0]!]] : [])),
  ),
  [CARGO_PANTS]: 'steel',
};

/** The colour in which an item needs no dye. The cargo trousers are always dyed. */
export const baseColorOf = (id: string): string =>
  id === CARGO_PANTS ? '#8793a3' : (ITEM_COLORS[id] ?? ITEM_VISUALS[id]!.color);

/** A mask of the item's cloth; trims keep their own colours. */
export function clothMask(drawn: Raster, tone: Tone): Raster {
  const mask = raster(drawn.width, drawn.height);
  for (let y = 0; y < drawn.height; y++)
    for (let x = 0; x < drawn.width; x++)
      if (alphaAt(drawn, x, y) && of[tone].includes(colorAt(drawn, x, y))) put(mask, x, y, 0xffffff);
  return mask;
}

const LINES = new Set([INK, ...Object.values(of).map(([line]) => line)]);

/** The cloth of trousers for legs in any pose. It has no outlines, which could be stretched over a thigh. */
export function clothOf(trousers: Raster, cargo: Raster): Raster {
  const cloth = raster(cargo.width, cargo.height);
  for (let y = 0; y < cloth.height; y++) {
    const plain = (x: number): boolean => alphaAt(trousers, x, y) > 0 && !LINES.has(colorAt(trousers, x, y));
    for (let x = 0; x < cloth.width; x++) {
      if (!alphaAt(cargo, x, y)) continue;
      let away = 0;
      while (away < cloth.width && !plain(x - away) && !plain(x + away)) away++;
      if (away < cloth.width) put(cloth, x, y, colorAt(trousers, plain(x - away) ? x - away : x + away, y));
    }
  }
  return cloth;
}

const ANKLES: Wear = { leg: [[0.6, 1, 'steel']], foot: 'steel' };

/** A mask of where skin could show between a shoe and the trousers. */
export function gapAbove(shoe: Raster, body: Mannequin): Raster {
  const ankles = gearLayer(ANKLES, body);
  const gap = raster(shoe.width, shoe.height);
  for (let y = 0; y < gap.height; y++)
    for (let x = 0; x < gap.width; x++) if (alphaAt(ankles, x, y) && !alphaAt(shoe, x, y)) put(gap, x, y, 0xffffff);
  return gap;
}
