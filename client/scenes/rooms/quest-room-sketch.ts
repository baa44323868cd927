import type { Point, Rect } from '../../../shared/types/world.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Stage } from '../../renderer/surface.ts';

/** Draws flat-coloured shapes on a floor. Lengths are in drawing units, heights in world pixels. */

/** Tiles per unit. */
const TILES = 9 / 14;
const HALF_WIDTH = 36 * TILES;
const HALF_HEIGHT = 18 * TILES;
const FRONT = '#302d29';
const RIGHT = '#454338';

type Corner = readonly [x: number, y: number, up: number];

export class Sketch {
  private readonly ctx: CanvasRenderingContext2D;

  /** The context must be in world pixels, with the origin at the floor's corner. */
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

  /** A vertical face towards the lower left. */
  front(x: number, y: number, w: number, from: number, to: number, colour: string): void {
    this.polygon(colour, [x, y, from], [x + w, y, from], [x + w, y, to], [x, y, to]);
  }

  /** A vertical face towards the lower right. */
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

/** Only sketches of the current room are kept. */
let drawn = new WeakMap<object, Drawn>();
let room: object | undefined;

/** Margin around the drawing for things beyond its edge. */
const MARGIN = 40;

/**
 * Draws a sketch for a thing of the map. It is painted once at the screen's resolution, and again after a change of
 * zoom.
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
