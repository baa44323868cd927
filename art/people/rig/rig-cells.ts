import { glow, type Ramp } from '../../kit/color.ts';
import { blit, bounds, colorAt, crop, raster, type Raster } from '../../kit/raster.ts';
import { Stage, type Paint } from '../../kit/solid.ts';
import { VIEW } from '../figure.ts';
import { facing, type Axes, type Direction } from '../skeleton.ts';

/**
 * Parts of the live character, each drawn alone. The page puts them together and draws the line around the whole, so
 * parts come without one.
 */

export { VIEWS, type View as RigView } from '../tables.ts';

/** What only stands in the way of what is drawn, and is taken out afterwards. */
export const HOLE = glow(0xff00fe, 0xff00fe);

/** Where a stage has its middle. */
export const HALF = 60;

type Draw = (stage: Stage, at: Axes) => void;

/** One part seen from one side, cropped to what it shows. `at` gives world points to its right, front and up. */
export const part = (view: Direction, draw: Draw): Raster => {
  const picture = scene(view, draw);
  return crop(picture, bounds(picture));
};

/** The whole stage, with the point from which everything is measured in its middle. */
export function scene(view: Direction, draw: Draw): Raster {
  const stage = new Stage(HALF * 2, HALF * 2, VIEW, HALF, HALF);
  draw(stage, facing(view));
  return unlined(stage);
}

/** Without a line around it, and without what only stood in the way. */
export function unlined(stage: Stage): Raster {
  const picture = stage.develop(HOLE[0]);
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++)
      if (colorAt(picture, x, y) === HOLE[0])
        picture.data.fill(0, (y * picture.width + x) * 4, (y * picture.width + x) * 4 + 4);
  return picture;
}

/** From behind, toes lie further off and higher in the picture: by so much they are sunk, so that a sole is level. */
export const toeSink = (view: Direction): number => (view === 'north-east' ? 2 : 0);

/** Some rows of a picture. */
export const rows = (from: Raster, top: number, height: number): Raster =>
  crop(from, { left: 0, right: from.width, top, bottom: top + height });

/** Around every cell, so that whoever cuts it out meets nothing of its neighbours. */
const MARGIN = 7;

/** Cells of one size in rows and columns, each picture in the middle of its own. */
export function atlas(rows: readonly (readonly Raster[])[]): Raster {
  const width = Math.max(...rows.flat().map((cell) => cell.width)) + 2 * MARGIN;
  const height = Math.max(...rows.flat().map((cell) => cell.height)) + 2 * MARGIN;
  const to = raster(width * rows[0]!.length, height * rows.length);
  rows.forEach((row, j) =>
    row.forEach((cell, i) =>
      blit(to, cell, i * width + ((width - cell.width) >> 1), j * height + ((height - cell.height) >> 1)),
    ),
  );
  return to;
}

/** A ring of a body that is turned like a pot: how high it lies, half its width and half its depth, and how far ahead. */
export type Ring = readonly [up: number, wide: number, deep: number, ahead?: number];

/** `paint` is told how high a point lies, and where on its ring: −1 to 1 to the right and to the front. */
export function turned(stage: Stage, at: Axes, rings: readonly Ring[], ramp: Ramp, paint?: Paint, part = 1): void {
  const grain = at(0, 0, 1);
  const thick = 1.1;
  for (let i = 1; i < rings.length; i++) {
    const [low, high] = [rings[i - 1]!, rings[i]!];
    const steps = Math.ceil((high[0] - low[0]) / 0.7);
    for (let k = 0; k <= steps; k++) {
      const along = (n: 0 | 1 | 2 | 3): number => (low[n] ?? 0) + (((high[n] ?? 0) - (low[n] ?? 0)) * k) / steps;
      const [up, wide, deep] = [along(0), along(1), along(2)];
      stage.ball(at(0, along(3), up), at(wide, 0, 0), at(0, deep, 0), at(0, 0, thick), {
        ramp,
        part,
        grain,
        ...(paint && { paint: (side, front, over) => paint(up + over * thick, side, front, 0) }),
      });
    }
  }
}
