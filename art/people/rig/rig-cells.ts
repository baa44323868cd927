import { glow, type Ramp } from '../../kit/color.ts';
import { blit, bounds, colorAt, crop, raster, type Raster } from '../../kit/raster.ts';
import { Stage, type Paint } from '../../kit/solid.ts';
import { VIEW } from '../figure.ts';
import { facing, type Axes, type Direction } from '../skeleton.ts';

/** Parts of the rig, each drawn by itself. They have no outline, as the page draws one around the assembled figure. */

export { VIEWS, type View as RigView } from '../tables.ts';

/** The colour of solids that only hide what is behind them and are removed afterwards. */
export const HOLE = glow(0xff00fe, 0xff00fe);

/** Half the side of a stage, whose origin is in its centre. */
export const HALF = 60;

type Draw = (stage: Stage, at: Axes) => void;

/** One part seen from one side, cropped. `at` converts lengths to its right, front and up. */
export const part = (view: Direction, draw: Draw): Raster => {
  const picture = scene(view, draw);
  return crop(picture, bounds(picture));
};

/** The whole stage, with the origin in its centre. */
export function scene(view: Direction, draw: Draw): Raster {
  const stage = new Stage(HALF * 2, HALF * 2, VIEW, HALF, HALF);
  draw(stage, facing(view));
  return unlined(stage);
}

/** The picture without an outline, and without anything in the colour `HOLE`. */
export function unlined(stage: Stage): Raster {
  const picture = stage.develop(HOLE[0]);
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++)
      if (colorAt(picture, x, y) === HOLE[0])
        picture.data.fill(0, (y * picture.width + x) * 4, (y * picture.width + x) * 4 + 4);
  return picture;
}

/** From behind, toes are further off and thus higher in the picture. Lowered by this, they are level with the heel. */
export const toeSink = (view: Direction): number => (view === 'north-east' ? 2 : 0);

/** Some rows of a picture. */
export const rows = (from: Raster, top: number, height: number): Raster =>
  crop(from, { left: 0, right: from.width, top, bottom: top + height });

/** Free space around every cell, so that a cut never contains parts of its neighbours. */
const MARGIN = 7;

/** Puts pictures into cells of one size, each in the middle. */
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

/** A cross-section of a body: its height, half its width, half its depth, and how far it is moved forward. */
export type Ring = readonly [up: number, wide: number, deep: number, ahead?: number];

/**
 * Draws a body through several cross-sections. `paint` gets the height of a point and its position in the
 * cross-section, from −1 to 1 to the right and to the front.
 */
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
