/*
 * Makes a driver visible through a car's windows by painting a head over the finished car picture,
 * limited to the glass. Directions with a known side window use its fixed outline; for others the
 * windscreen is found by colour in the frame itself. The result is a canvas of the picture's size,
 * cached and drawn with the same geometry as the car, so the two line up. Without a figure or any
 * glass nothing is added.
 */
import type { Direction } from '../../renderer/directions.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import type { RiderFigure, RiderFigures } from './figures.ts';
import type { Chassis } from './scooter-rider.ts';
import { HEAD_COLUMNS, SIDE_WINDOWS, type Spot } from './sockets.ts';
import { drawVehicleFrame } from './vehicle-geometry.ts';

/** Draws the driver's head behind the burger car's windows. */

export interface Windscreen {
  /** Opaque pixels are glass. */
  mask: HTMLCanvasElement;
  bounds: readonly [left: number, top: number, right: number, bottom: number];
}

const LEAST_GLASS = 250;
const HEAD = 0.35;

/**
 * Glass is bluish: (60, 100, 120) at full alpha counts, while a grey (100, 100, 100) fails because
 * its blue isn't 1.25 times its red.
 */
const isGlass = (red: number, green: number, blue: number, alpha: number): boolean =>
  alpha > 80 && blue > 1.25 * red && blue > 0.98 * green && blue > 90;

/** The largest connected area of glass; small blue spots don't count. */
export function glassOf({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>): number[] {
  // Holds 1 for glass not yet assigned to an area. A pixel is cleared when it joins one, so it
  // can't be counted twice.
  const open = new Uint8Array(width * height);
  for (let at = 0; at < open.length; at++)
    open[at] = Number(isGlass(data[at * 4]!, data[at * 4 + 1]!, data[at * 4 + 2]!, data[at * 4 + 3]!));
  let largest: number[] = [];
  for (let start = 0; start < open.length; start++) {
    if (!open[start]) continue;
    const pane = [start];
    open[start] = 0;
    const visit = (at: number, inside: boolean): void => {
      if (!inside || !open[at]) return;
      open[at] = 0;
      pane.push(at);
    };
    // The loop also reaches pixels that `visit` appends while it runs, which fills the area
    // without recursion.
    for (const at of pane) {
      const x = at % width;
      // Without the column checks an area would leak round the picture's edge: at width 10, pixel
      // 20 starts a row, and 19 is the end of the row above.
      visit(at - 1, x > 0);
      visit(at + 1, x < width - 1);
      visit(at - width, at >= width);
      visit(at + width, at < open.length - width);
    }
    if (pane.length > largest.length) largest = pane;
  }
  return largest.length < LEAST_GLASS ? [] : largest;
}

function findWindscreen(image: Picture): Windscreen | undefined {
  const { width, height } = image;
  const { canvas: mask, ctx } = makeDrawing(width, height);
  ctx.drawImage(image, 0, 0);
  const pixels = ctx.getImageData(0, 0, width, height);
  const glass = glassOf(pixels);
  if (!glass.length) return undefined;
  // The mask is black, with alpha 255 on the glass and 0 elsewhere; only the alpha matters for
  // cutting.
  pixels.data.fill(0);
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (const at of glass) {
    pixels.data[at * 4 + 3] = 255;
    const [x, y] = [at % width, Math.floor(at / width)];
    // Right and bottom are exclusive, hence the + 1: a single pixel at x = 5 gives left 5 and
    // right 6.
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x + 1), Math.max(bottom, y + 1)];
  }
  ctx.putImageData(pixels, 0, 0);
  return { mask, bounds: [left, top, right, bottom] };
}

export class CarCabin {
  private readonly drivers = new PixelCache<HTMLCanvasElement>({ maxEntries: 128, maxBytes: 48 * 1024 * 1024 });
  /** Cached result per frame, including frames without glass. */
  private readonly windscreens = new Map<string, Windscreen | undefined>();

  private windscreen(path: string, image: Picture): Windscreen | undefined {
    // Asks `has`, because undefined is a valid stored answer; otherwise a frame without glass
    // would be searched again at each drawing.
    if (!this.windscreens.has(path)) this.windscreens.set(path, findWindscreen(image));
    return this.windscreens.get(path);
  }

  draw(chassis: Chassis, figures: RiderFigures, entity: CharacterView): void {
    const { ctx, frame, image, direction, avatar, now, zoom, left, top, scale } = chassis;
    const figure = figures.of(avatar, entity, direction, now);
    const side = SIDE_WINDOWS[direction];
    const glass = side ? undefined : this.windscreen(frame.path, image);
    if (!figure || (!side && !glass)) return;
    const key = `${frame.path}|${figure.key}`;
    let driver = this.drivers.get(key);
    if (!driver) {
      // In picture pixels, so the frame's scale is divided out: 20 rows at zoom 2 and scale 0.5
      // give 76, which is 38 on the screen.
      const headHeight = (rows: number): number => (rows * 0.95 * zoom) / scale;
      driver = side
        ? behindSideWindow(image, figure, side.pane, side.head, headHeight)
        : behindWindscreen(image, figure, glass!, direction, headHeight);
      this.drivers.set(key, driver);
    }
    drawVehicleFrame(ctx, driver, frame, left, top, scale);
  }
}

type HeadHeight = (rows: number) => number;

/** Draws the head with the middle of its upper edge at the point that `place` returns for its height. */
function drawHead(
  ctx: CanvasRenderingContext2D,
  { canvas, bounds: [left, top, right, bottom] }: RiderFigure,
  headHeight: HeadHeight,
  place: (height: number) => Spot,
): void {
  const rows = Math.round((bottom - top) * HEAD);
  const height = headHeight(rows);
  // Keeps the proportions of the cut-out part, which is the top 35 per cent of the figure.
  const width = ((right - left) / rows) * height;
  const [x, y] = place(height);
  ctx.drawImage(canvas, left, top, right - left, rows, x - width / 2, y, width, height);
}

function behindSideWindow(
  image: Picture,
  figure: RiderFigure,
  pane: readonly Spot[],
  [x, y]: Spot,
  headHeight: HeadHeight,
): HTMLCanvasElement {
  const { canvas, ctx } = makeDrawing(image.width, image.height);
  ctx.beginPath();
  for (const corner of pane) ctx.lineTo(...corner);
  ctx.closePath();
  ctx.clip();
  drawHead(ctx, figure, headHeight, (height) => [x, y - 0.48 * height]);
  // A faint copy of the car over the head, still inside the clip, makes the head look as if it
  // were behind the glass.
  ctx.globalAlpha = 0.19;
  ctx.drawImage(image, 0, 0);
  return canvas;
}

function behindWindscreen(
  image: Picture,
  figure: RiderFigure,
  { mask, bounds: [left, , right, bottom] }: Windscreen,
  direction: Direction,
  headHeight: HeadHeight,
): HTMLCanvasElement {
  const { canvas, ctx } = makeDrawing(image.width, image.height);
  const x = HEAD_COLUMNS[direction] ?? (left + right) / 2;
  // The head reaches 2 pixels below the glass, so that no gap shows at the lower edge after
  // cutting.
  drawHead(ctx, figure, headHeight, (height) => [x, bottom + 2 - height]);
  const cutToGlass = (): void => {
    // Keeps existing pixels only where the mask is opaque. The mode is set back afterwards, or the
    // next drawing would cut as well.
    ctx.globalCompositeOperation = 'destination-in';
    ctx.drawImage(mask, 0, 0);
    ctx.globalCompositeOperation = 'source-over';
  };
  cutToGlass();
  ctx.globalAlpha = 0.35;
  ctx.drawImage(image, 0, 0);
  // Must be full again before the cut, since a mask drawn at 0.35 would fade the head too.
  ctx.globalAlpha = 1;
  // The faint copy covered the whole picture; without this cut the car's body would be painted
  // over itself.
  cutToGlass();
  return canvas;
}
