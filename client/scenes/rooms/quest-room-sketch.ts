import type { Point, Rect } from '../../../shared/types/world.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Stage } from '../../renderer/surface.ts';

/** Flat-coloured shapes on a floor. Lengths are units of the drawing, heights are world pixels. */

/** Tiles per unit. */
const TILES = 9 / 14;
const HALF_WIDTH = 36 * TILES;
const HALF_HEIGHT = 18 * TILES;
const FRONT = '#302d29';
const RIGHT = '#454338';

type Corner = readonly [x: number, y: number, up: number];

export class Sketch {
  private readonly ctx: CanvasRenderingContext2D;

  /** The brush draws in world pixels, with the floor's corner at its origin. */
  constructor(ctx: CanvasRenderingContext2D) {
    this.ctx = ctx;
  }

  polygon(colour: string, ...corners: Corner[]): void {
    const { ctx } = this;
    ctx.beginPath();
    for (const [x, y, up] of corners) ctx.lineTo((x - y) * HALF_WIDTH, (x + y) * HALF_HEIGHT - up);
    ctx.fillStyle = colour;
    ctx.fill();
  }

  plane(x: number, y: number, w: number, h: number, up: number, colour: string): void {
    this.polygon(colour, [x, y, up], [x + w, y, up], [x + w, y + h, up], [x, y + h, up]);
  }

  /** An upright face that looks to the lower left. */
  front(x: number, y: number, w: number, from: number, to: number, colour: string): void {
    this.polygon(colour, [x, y, from], [x + w, y, from], [x + w, y, to], [x, y, to]);
  }

  /** An upright face that looks to the lower right. */
  side(x: number, y: number, h: number, from: number, to: number, colour: string): void {
    this.polygon(colour, [x, y, from], [x, y + h, from], [x, y + h, to], [x, y, to]);
  }

  solid(x: number, y: number, w: number, h: number, from: number, to: number, colour: string): void {
    this.front(x, y + h, w, from, to, FRONT);
    this.side(x + w, y, h, from, to, RIGHT);
    this.plane(x, y, w, h, to, colour);
  }
}

interface Drawn {
  detail: number;
  canvas: HTMLCanvasElement;
}

/** Only those of the room that is shown are kept. */
let drawn = new WeakMap<object, Drawn>();
let room: object | undefined;

/** Around the drawing, for what hangs over its edge. */
const MARGIN = 40;

/**
 * Shows a sketch that belongs to a thing of the map. It is painted once, as fine as the screen shows it, and again
 * when the player zooms.
 */
export function showSketch(
  { ctx, zoom, width, project, world }: Pick<Stage, 'ctx' | 'zoom' | 'width' | 'project' | 'world'>,
  thing: object,
  { x, y, w, h }: Rect,
  tall: number,
  draw: (sketch: Sketch) => void,
): void {
  if (room !== world) drawn = new WeakMap();
  room = world;
  const detail = (zoom * ctx.canvas.width) / width;
  const left = (y + h - x) * HALF_WIDTH + MARGIN;
  const top = tall + MARGIN - (x + y) * HALF_HEIGHT;
  const size: Point = { x: (w + h) * HALF_WIDTH + 2 * MARGIN, y: (w + h) * HALF_HEIGHT + tall + 2 * MARGIN };
  let known = drawn.get(thing);
  if (known?.detail !== detail) {
    const { canvas, ctx: brush } = makeDrawing(Math.ceil(size.x * detail), Math.ceil(size.y * detail));
    brush.setTransform(detail, 0, 0, detail, left * detail, top * detail);
    draw(new Sketch(brush));
    drawn.set(thing, (known = { detail, canvas }));
  }
  const corner = project(0, 0);
  const { canvas } = known;
  const scale = zoom / detail;
  ctx.drawImage(canvas, corner.x - left * zoom, corner.y - top * zoom, canvas.width * scale, canvas.height * scale);
}
