import type { LimbPose } from './limb.ts';
import type { Vec2 } from './curve.ts';

/**
 * Puts posed pieces together on the grid on which all people are drawn, one pixel to one. Pieces come without an
 * outline: the line around the figure, and where one part lies before another, is drawn last, so that it stays whole
 * however a limb is turned.
 */

/** Pixels as the page's canvases keep them: alpha in the highest byte. 0 is empty. */
export interface Piece {
  width: number;
  height: number;
  jointX: number;
  jointY: number;
  pixels: Uint32Array;
}

export interface Drawn {
  width: number;
  height: number;
  /** The ground point, from the picture's corner. */
  footX: number;
  footY: number;
  pixels: Uint32Array;
}

/** Parts of one body part melt into each other. */
export const PART = { leg: 1, trunk: 2, head: 3, nearArm: 4, farArm: 5, held: 6, back: 7, farLeg: 8 } as const;

const WIDTH = 176;
const HEIGHT = 168;
export const FOOT: Vec2 = [88, 136];

const OPAQUE = 0xff000000;
const LINE = (OPAQUE | 0x120b09) >>> 0;

/** Towards the line's colour, by a share of 256. */
function dim(color: number, share: number): number {
  const keep = 256 - share;
  const r = ((color & 255) * keep + 0x09 * share) >> 8;
  const g = (((color >> 8) & 255) * keep + 0x0b * share) >> 8;
  const b = (((color >> 16) & 255) * keep + 0x12 * share) >> 8;
  return (OPAQUE | (b << 16) | (g << 8) | r) >>> 0;
}

/** No line falls where the trunk covers the tops of the legs, nor where a hat or neck meets the shirt. */
const seamless = (behind: number, front: number): boolean =>
  behind === front || (front === PART.trunk && (behind === PART.leg || behind === PART.farLeg));

const covers = (other: number, own: number): boolean => other >> 4 > own >> 4 && !seamless(own & 15, other & 15);

export class Easel {
  private readonly pixels = new Uint32Array(WIDTH * HEIGHT);
  /** The part in the lower bits, the order in which it was laid down above them. */
  private readonly parts = new Uint16Array(WIDTH * HEIGHT);
  private order = 0;
  private left = WIDTH;
  private top = HEIGHT;
  private right = -1;
  private bottom = -1;

  /** Lays a piece down with its joint at a point, turned and stretched by the map [a c; b d]. */
  piece(
    piece: Piece | undefined,
    [x, y]: Vec2,
    part: number,
    shade = 0,
    map?: readonly [a: number, b: number, c: number, d: number],
  ): void {
    if (!piece) return;
    this.order += 16;
    const { width, height, jointX, jointY, pixels } = piece;
    if (!map) {
      const left = Math.round(x) - jointX;
      const top = Math.round(y) - jointY;
      for (let row = 0; row < height; row++)
        for (let col = 0; col < width; col++) {
          const color = pixels[row * width + col]!;
          if (color) this.set(left + col, top + row, color, part, shade);
        }
      return;
    }
    const [a, b, c, d] = map;
    const size = a * d - b * c;
    if (Math.abs(size) < 0.02) return;
    const corners = [
      [-jointX, -jointY],
      [width - jointX, -jointY],
      [-jointX, height - jointY],
      [width - jointX, height - jointY],
    ].map(([u, v]) => [x + a * u! + c * v!, y + b * u! + d * v!] as const);
    const [x0, x1] = span(
      corners.map(([cx]) => cx),
      WIDTH,
    );
    const [y0, y1] = span(
      corners.map(([, cy]) => cy),
      HEIGHT,
    );
    for (let row = y0; row <= y1; row++)
      for (let col = x0; col <= x1; col++) {
        const [px, py] = [col + 0.5 - x, row + 0.5 - y];
        const u = Math.floor((d * px - c * py) / size + jointX);
        const v = Math.floor((a * py - b * px) / size + jointY);
        if (u < 0 || v < 0 || u >= width || v >= height) continue;
        const color = pixels[v * width + u]!;
        if (color) this.set(col, row, color, part, shade);
      }
  }

  /**
   * Bends a straight limb along its posed bones: every pixel takes the colour that the limb has at the same share of the
   * nearest bone and the same distance from it, so that elbows and knees stay round.
   */
  limb(
    piece: Piece,
    { S, E, H }: LimbPose,
    [upper, lower]: readonly [number, number],
    part: number,
    shade = 0,
    from = -Infinity,
  ): void {
    this.order += 16;
    const { width, height, jointX, jointY, pixels } = piece;
    const thick = jointX;
    const [x0, x1] = span([S[0] - thick, S[0] + thick, E[0] - thick, E[0] + thick, H[0] - thick, H[0] + thick], WIDTH);
    const [y0, y1] = span([S[1] - thick, S[1] + thick, E[1] - thick, E[1] + thick, H[1] - thick, H[1] + thick], HEIGHT);
    const first = boneOf(S, E);
    const second = boneOf(E, H);
    for (let row = y0; row <= y1; row++)
      for (let col = x0; col <= x1; col++) {
        const [px, py] = [col + 0.5, row + 0.5];
        const a = first.x * (px - S[0]) + first.y * (py - S[1]);
        const b = second.x * (px - E[0]) + second.y * (py - E[1]);
        const onFirst = Math.max(0, Math.min(first.length, a));
        const onSecond = Math.max(0, Math.min(second.length, b));
        const d1 = (px - S[0] - first.x * onFirst) ** 2 + (py - S[1] - first.y * onFirst) ** 2;
        const d2 = (px - E[0] - second.x * onSecond) ** 2 + (py - E[1] - second.y * onSecond) ** 2;
        const near = d1 <= d2;
        if ((near ? d1 : d2) > thick * thick) continue;
        const bone = near ? first : second;
        const origin = near ? S : E;
        const across = bone.y * (px - origin[0]) - bone.x * (py - origin[1]);
        const share = near
          ? a < 0
            ? a
            : (onFirst / first.length) * upper
          : upper + (b > second.length ? lower + b - second.length : (onSecond / second.length) * lower);
        if (share < from) continue;
        /** Outside the joint's bend both bones end: what counts there is the distance alone. */
        const round = near ? a > first.length : b < 0;
        const u = Math.floor(jointX + (round ? Math.sign(across) * Math.sqrt(Math.min(d1, d2)) : across));
        const v = Math.floor(jointY + share);
        if (u < 0 || v < 0 || u >= width || v >= height) continue;
        const color = pixels[v * width + u]!;
        if (color) this.set(col, row, color, part, shade);
      }
  }

  private set(x: number, y: number, color: number, part: number, shade: number): void {
    if (x < 1 || y < 1 || x >= WIDTH - 1 || y >= HEIGHT - 1) return;
    const i = y * WIDTH + x;
    this.pixels[i] = shade ? dim(color, shade) : color;
    this.parts[i] = this.order | part;
    if (x < this.left) this.left = x;
    if (x > this.right) this.right = x;
    if (y < this.top) this.top = y;
    if (y > this.bottom) this.bottom = y;
  }

  /** Draws the lines, hands the picture over and clears the easel. */
  finish(): Drawn {
    const { pixels, parts } = this;
    const [left, top] = [this.left - 1, this.top - 1];
    const width = Math.max(1, this.right - left + 2);
    const height = Math.max(1, this.bottom - top + 2);
    const drawn = new Uint32Array(width * height);
    for (let y = 0; y < height && this.right >= 0; y++)
      for (let x = 0; x < width; x++) {
        const i = (top + y) * WIDTH + left + x;
        const own = parts[i]!;
        const [west, east, north, south] = [parts[i - 1]!, parts[i + 1]!, parts[i - WIDTH]!, parts[i + WIDTH]!];
        if (!own) {
          if (west || east || north || south) drawn[y * width + x] = LINE;
        } else {
          const covered = covers(west, own) || covers(east, own) || covers(north, own) || covers(south, own);
          drawn[y * width + x] = covered ? dim(pixels[i]!, 150) : pixels[i]!;
        }
      }
    pixels.fill(0);
    parts.fill(0);
    this.order = 0;
    this.left = WIDTH;
    this.top = HEIGHT;
    this.right = this.bottom = -1;
    return { width, height, footX: FOOT[0] - left, footY: FOOT[1] - top, pixels: drawn };
  }
}

const span = (values: readonly number[], limit: number): [number, number] => [
  Math.max(0, Math.floor(Math.min(...values))),
  Math.min(limit - 1, Math.ceil(Math.max(...values))),
];

/** A bone that points at the viewer has no direction of its own: it hangs. */
function boneOf(a: Vec2, b: Vec2): { x: number; y: number; length: number } {
  const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
  return length < 0.5 ? { x: 0, y: 1, length: 0.5 } : { x: (b[0] - a[0]) / length, y: (b[1] - a[1]) / length, length };
}
