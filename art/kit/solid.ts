import { INK, type Ramp } from './color.ts';
import { put, raster, type Raster } from './raster.ts';

export type Vec = readonly [x: number, y: number, z: number];

export const add = (a: Vec, b: Vec): Vec => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const sub = (a: Vec, b: Vec): Vec => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const scale = (a: Vec, s: number): Vec => [a[0] * s, a[1] * s, a[2] * s];
export const dot = (a: Vec, b: Vec): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const cross = (a: Vec, b: Vec): Vec => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const unit = (a: Vec): Vec => scale(a, 1 / (Math.hypot(...a) || 1));
export const between = (a: Vec, b: Vec, share: number): Vec => add(scale(a, 1 - share), scale(b, share));

/** A projection: dot products with `right`, `down` and `near` give a point's position; `light` points to the lamp. */
export interface View {
  right: Vec;
  down: Vec;
  near: Vec;
  light: Vec;
}

/**
 * The material at a point of a surface, if wanted with a number of tones by which it is lighter or darker; undefined
 * leaves a hole. `a`, `b` and `c` are the solid's own coordinates, `side` is the index of the visible face.
 */
export type Paint = (a: number, b: number, c: number, side: number) => Ramp | readonly [Ramp, number] | undefined;

export interface Skin {
  ramp: Ramp;
  /** Solids of the same part merge; a line is drawn where two parts meet. */
  part?: number;
  paint?: Paint;
  /** Moves the solid towards the viewer, so that it isn't hidden: a badge on a coat, an eye on a face. */
  lift?: number;
  /** No shading: the material keeps its middle tone. */
  flat?: boolean;
  /** Direction of a limb's length, so that its slices are shaded as one smooth tube. */
  grain?: Vec;
}

interface Rays {
  /** Vectors by which a point in the world moves for one pixel to the right, one pixel down, and one unit nearer. */
  right: Vec;
  down: Vec;
  near: Vec;
}

/** A depth buffer for solids: each pixel keeps the nearest one, and `develop` turns them into a picture. */
export class Stage {
  readonly width: number;
  readonly height: number;
  readonly view: View;
  readonly originX: number;
  readonly originY: number;
  private readonly rays: Rays;
  private readonly depth: Float32Array;
  private readonly shade: Int8Array;
  private readonly part: Uint16Array;
  private readonly material: Uint16Array;
  private readonly ramps: Ramp[] = [[0, 0, 0, 0]];
  private readonly places = new Map<Ramp, number>();
  private lastRamp?: Ramp;
  private lastPlace = 0;
  /** Bounds of what has been painted. */
  private left = Infinity;
  private top = Infinity;
  private right = -1;
  private bottom = -1;

  constructor(width: number, height: number, view: View, originX: number, originY: number) {
    this.width = Math.ceil(width);
    this.height = Math.ceil(height);
    this.view = view;
    this.originX = originX;
    this.originY = originY;
    this.rays = raysOf(view);
    const size = this.width * this.height;
    this.depth = new Float32Array(size).fill(-Infinity);
    this.shade = new Int8Array(size);
    this.part = new Uint16Array(size);
    this.material = new Uint16Array(size);
  }

  /** Bounds of what `develop` draws, with its outline. */
  get painted(): { left: number; top: number; right: number; bottom: number } {
    const { left, top, right, bottom } = this;
    return {
      left: Math.max(0, left - 1),
      top: Math.max(0, top - 1),
      right: Math.min(this.width, right + 2),
      bottom: Math.min(this.height, bottom + 2),
    };
  }

  /** An independent copy, to add further solids. With `afresh`, `develop` only draws the area of what is added. */
  copy({ afresh = false } = {}): Stage {
    const other = new Stage(this.width, this.height, this.view, this.originX, this.originY);
    for (const plane of ['depth', 'shade', 'part', 'material'] as const) other[plane].set(this[plane]);
    other.ramps.push(...this.ramps.slice(1));
    for (const [ramp, place] of this.places) other.places.set(ramp, place);
    if (!afresh) other.reach(this.left, this.top, this.right, this.bottom);
    return other;
  }

  project(p: Vec): { x: number; y: number; near: number } {
    return {
      x: dot(p, this.view.right) + this.originX,
      y: dot(p, this.view.down) + this.originY,
      near: dot(p, this.view.near),
    };
  }

  private set(i: number, near: number, skin: Skin, ramp: Ramp, tone: number): void {
    this.depth[i] = near;
    if (ramp !== this.lastRamp) {
      this.lastRamp = ramp;
      this.lastPlace = this.places.get(ramp) ?? this.ramps.push(ramp) - 1;
      this.places.set(ramp, this.lastPlace);
    }
    this.material[i] = this.lastPlace;
    this.shade[i] = tone;
    this.part[i] = skin.part ?? 0;
  }

  private reach(left: number, top: number, right: number, bottom: number): void {
    this.left = Math.min(this.left, left);
    this.top = Math.min(this.top, top);
    this.right = Math.max(this.right, right);
    this.bottom = Math.max(this.bottom, bottom);
  }

  private touch(
    i: number,
    near: number,
    skin: Skin,
    light: number,
    a: number,
    b: number,
    c: number,
    side: number,
  ): void {
    const lifted = near + (skin.lift ?? 0);
    if (lifted <= this.depth[i]!) return;
    let ramp = skin.ramp;
    let shift = 0;
    if (skin.paint) {
      const painted = skin.paint(a, b, c, side);
      if (painted === undefined) return;
      if (typeof painted[0] === 'number') ramp = painted as Ramp;
      else [ramp, shift] = painted as readonly [Ramp, number];
    }
    const tone = skin.flat ? 2 : light > 0.66 ? 3 : light > 0.16 ? 2 : 1;
    this.set(i, lifted, skin, ramp, Math.max(0, Math.min(3, tone + shift)));
  }

  /** An ellipsoid: its centre and its three half-axes. Own coordinates run from −1 to 1 along them. */
  ball(centre: Vec, a: Vec, b: Vec, c: Vec, skin: Skin): void {
    const { right, down } = this.view;
    const spanX = Math.hypot(dot(a, right), dot(b, right), dot(c, right));
    const spanY = Math.hypot(dot(a, down), dot(b, down), dot(c, down));
    const [r0, r1, r2] = dual(a, b, c);
    this.round(centre, spanX, spanY, r0, r1, r2, skin);
  }

  /** An ellipsoid. Own coordinates are dot products with r0, r1 and r2; the surface is at the distance 1. */
  private round(centre: Vec, spanX: number, spanY: number, r0: Vec, r1: Vec, r2: Vec, skin: Skin): void {
    const { view, rays, depth, width, originX, originY } = this;
    const atX = dot(centre, view.right) + originX;
    const atY = dot(centre, view.down) + originY;
    const left = Math.max(0, Math.floor(atX - spanX));
    const right = Math.min(width - 1, Math.ceil(atX + spanX));
    const top = Math.max(0, Math.floor(atY - spanY));
    const bottom = Math.min(this.height - 1, Math.ceil(atY + spanY));
    if (left > right || top > bottom) return;
    this.reach(left, top, right, bottom);

    // Own coordinates are linear in the pixel and in the depth, so each costs one step per pixel.
    const x0 = dot(r0, rays.right);
    const x1 = dot(r1, rays.right);
    const x2 = dot(r2, rays.right);
    const m0 = dot(r0, rays.near);
    const m1 = dot(r1, rays.near);
    const m2 = dot(r2, rays.near);
    const y0 = dot(r0, rays.down);
    const y1 = dot(r1, rays.down);
    const y2 = dot(r2, rays.down);
    const c0 = dot(r0, centre);
    const c1 = dot(r1, centre);
    const c2 = dot(r2, centre);
    const mm = m0 * m0 + m1 * m1 + m2 * m2;
    const lift = skin.lift ?? 0;
    for (let y = top; y <= bottom; y++) {
      const sy = y + 0.5 - originY;
      const sx = left + 0.5 - originX;
      let q0 = x0 * sx + y0 * sy - c0;
      let q1 = x1 * sx + y1 * sy - c1;
      let q2 = x2 * sx + y2 * sy - c2;
      for (let i = y * width + left; i <= y * width + right; i++, q0 += x0, q1 += x1, q2 += x2) {
        const half = q0 * m0 + q1 * m1 + q2 * m2;
        const root = half * half - mm * (q0 * q0 + q1 * q1 + q2 * q2 - 1);
        if (root < 0) continue;
        const t = (Math.sqrt(root) - half) / mm;
        if (t + lift <= depth[i]!) continue;
        const u = q0 + t * m0;
        const v = q1 + t * m1;
        const w = q2 + t * m2;
        this.touch(i, t, skin, this.lit(r0, r1, r2, u, v, w, skin.grain), u, v, w, 0);
      }
    }
  }

  /** The light on a curved surface, from −1 to 1. Along `grain` it counts as straight. */
  private lit(r0: Vec, r1: Vec, r2: Vec, u: number, v: number, w: number, grain: Vec | undefined): number {
    let x = r0[0] * u + r1[0] * v + r2[0] * w;
    let y = r0[1] * u + r1[1] * v + r2[1] * w;
    let z = r0[2] * u + r1[2] * v + r2[2] * w;
    if (grain) {
      const run = x * grain[0] + y * grain[1] + z * grain[2];
      x -= grain[0] * run;
      y -= grain[1] * run;
      z -= grain[2] * run;
    }
    const { light } = this.view;
    return (x * light[0] + y * light[1] + z * light[2]) / Math.sqrt(x * x + y * y + z * z);
  }

  /** A rounded limb from `a` with radius `ra` to `b` with radius `rb`. Own coordinate `a` runs from 0 to 1 along it. */
  limb(a: Vec, b: Vec, ra: number, rb: number, skin: Skin): void {
    const length = Math.hypot(b[0] - a[0], b[1] - a[1], b[2] - a[2]);
    const steps = Math.max(1, Math.ceil(length / (Math.min(ra, rb) * 0.6)));
    const { paint } = skin;
    let share = 0;
    const tube: Skin = { ...skin, grain: scale(sub(b, a), 1 / (length || 1)) };
    if (paint) tube.paint = (x, y, z) => paint(share, x, y, z);
    const { right, down } = this.view;
    const [wide, high] = [Math.hypot(...right), Math.hypot(...down)];
    for (let i = 0; i <= steps; i++) {
      share = i / steps;
      const r = ra + (rb - ra) * share;
      this.round(between(a, b, share), r * wide, r * high, [1 / r, 0, 0], [0, 1 / r, 0], [0, 0, 1 / r], tube);
    }
  }

  /** A convex body between planes, each given by its normal and distance. Own coordinates are those of the world. */
  hull(planes: readonly (readonly [Vec, number])[], corners: readonly Vec[], skin: Skin): void {
    const { rays, view } = this;
    const seen = corners.map((corner) => this.project(corner));
    const left = Math.max(0, Math.floor(Math.min(...seen.map((p) => p.x))));
    const right = Math.min(this.width - 1, Math.ceil(Math.max(...seen.map((p) => p.x))));
    const top = Math.max(0, Math.floor(Math.min(...seen.map((p) => p.y))));
    const bottom = Math.min(this.height - 1, Math.ceil(Math.max(...seen.map((p) => p.y))));
    this.reach(left, top, right, bottom);
    const lit = planes.map(([normal]) => dot(unit(normal), view.light));
    const along = planes.map(([normal]) => dot(normal, rays.near));
    for (let y = top; y <= bottom; y++)
      for (let x = left; x <= right; x++) {
        const sx = x + 0.5 - this.originX;
        const sy = y + 0.5 - this.originY;
        const px = rays.right[0] * sx + rays.down[0] * sy;
        const py = rays.right[1] * sx + rays.down[1] * sy;
        const pz = rays.right[2] * sx + rays.down[2] * sy;
        let enter = -Infinity;
        let exit = Infinity;
        let side = 0;
        for (let k = 0; k < planes.length; k++) {
          const [normal, reach] = planes[k]!;
          const room = reach - (normal[0] * px + normal[1] * py + normal[2] * pz);
          const slope = along[k]!;
          if (Math.abs(slope) < 1e-9) {
            if (room < 0) exit = -Infinity;
          } else if (slope > 0) {
            if (room / slope < exit) {
              exit = room / slope;
              side = k;
            }
          } else if (room / slope > enter) enter = room / slope;
        }
        if (exit <= enter) continue;
        const i = y * this.width + x;
        if (exit + (skin.lift ?? 0) <= this.depth[i]!) continue;
        const { near } = rays;
        this.touch(i, exit, skin, lit[side]!, px + near[0] * exit, py + near[1] * exit, pz + near[2] * exit, side);
      }
  }

  /** Paints a few pixels onto existing solids, unless the point is hidden: eyes, buttons, a scar. */
  dab(at: Vec, color: Ramp, w = 1, h = 1, reach = 2.2): void {
    const p = this.project(at);
    const left = Math.round(p.x - w / 2);
    const top = Math.round(p.y - h / 2);
    for (let y = top; y < top + h; y++)
      for (let x = left; x < left + w; x++) {
        if (x < 0 || y < 0 || x >= this.width || y >= this.height) continue;
        const i = y * this.width + x;
        if (this.depth[i] === -Infinity || this.depth[i]! > p.near + reach) continue;
        this.set(i, this.depth[i]!, { ramp: color, part: this.part[i]! }, color, 2);
      }
  }

  /**
   * Draws a flat picture, given as a material for each pixel. Its depth is that of a ball of the same height around
   * `middle`, which is at `left`, `top` in the picture.
   */
  stamp(
    middle: Vec,
    [left, top]: readonly [number, number],
    rows: readonly (Ramp | undefined)[][],
    part: number,
  ): void {
    const p = this.project(middle);
    const [x0, y0] = [Math.round(p.x) - left, Math.round(p.y) - top];
    const radius = rows.length / 2;
    this.reach(x0, y0, x0 + rows[0]!.length, y0 + rows.length);
    rows.forEach((row, y) =>
      row.forEach((ramp, x) => {
        const i = (y0 + y) * this.width + x0 + x;
        const bulge = Math.sqrt(Math.max(0, radius ** 2 - (x - left) ** 2 - (y - top) ** 2));
        if (ramp && p.near + bulge > this.depth[i]!) this.set(i, p.near + bulge, { ramp, part }, ramp, 2);
      }),
    );
  }

  /** Turns materials and tones into colours, with lines between parts and an outline one pixel wide. */
  develop(edge = INK, step = 1.6): Raster {
    this.settle();
    const { width, height, depth, material, shade } = this;
    const picture = raster(width, height);
    const [top, bottom] = [Math.max(0, this.top - 1), Math.min(height - 1, this.bottom + 1)];
    const [left, right] = [Math.max(0, this.left - 1), Math.min(width - 1, this.right + 1)];
    for (let y = top; y <= bottom; y++)
      for (let x = left; x <= right; x++) {
        const i = y * width + x;
        if (depth[i] === -Infinity) {
          if (this.beside(i, x, y)) put(picture, x, y, edge);
        } else put(picture, x, y, this.ramps[material[i]!]![this.behind(i, x, y, step) ? 0 : shade[i]!]!);
      }
    return picture;
  }

  private beside(i: number, x: number, y: number): boolean {
    const { width, height, depth } = this;
    return (
      (x > 0 && depth[i - 1] !== -Infinity) ||
      (x + 1 < width && depth[i + 1] !== -Infinity) ||
      (y > 0 && depth[i - width] !== -Infinity) ||
      (y + 1 < height && depth[i + width] !== -Infinity)
    );
  }

  /** Whether a neighbouring pixel shows another part that is clearly nearer: this pixel then belongs to its outline. */
  private behind(i: number, x: number, y: number, step: number): boolean {
    const { width, height, depth, part } = this;
    const limit = depth[i]! + step;
    const own = part[i]!;
    return (
      (x > 0 && depth[i - 1]! > limit && part[i - 1] !== own) ||
      (x + 1 < width && depth[i + 1]! > limit && part[i + 1] !== own) ||
      (y > 0 && depth[i - width]! > limit && part[i - width] !== own) ||
      (y + 1 < height && depth[i + width]! > limit && part[i + width] !== own)
    );
  }

  /** Removes noise: a single pixel whose tone differs from all its neighbours takes theirs. */
  private settle(): void {
    const { width, height, shade, material } = this;
    for (let y = Math.max(1, this.top); y < Math.min(height - 1, this.bottom + 1); y++)
      for (let x = Math.max(1, this.left); x < Math.min(width - 1, this.right + 1); x++) {
        const i = y * width + x;
        const own = material[i];
        if (!own) continue;
        let same = 0;
        let tone = -1;
        let agreed = true;
        for (let k = 0; k < 4; k++) {
          const n = k === 0 ? i - 1 : k === 1 ? i + 1 : k === 2 ? i - width : i + width;
          if (material[n] !== own) continue;
          same++;
          if (tone < 0) tone = shade[n]!;
          else if (shade[n] !== tone) agreed = false;
        }
        if (same > 2 && agreed) shade[i] = tone;
      }
  }
}

const raysOf = ({ right, down, near }: View): Rays => {
  const [x, y, z] = dual(right, down, near);
  return { right: x, down: y, near: z };
};

/** The dual basis of a, b and c: the inverse of the matrix that they form. */
function dual(a: Vec, b: Vec, c: Vec): [Vec, Vec, Vec] {
  const bc = cross(b, c);
  const size = 1 / (dot(a, bc) || 1e-9);
  return [scale(bc, size), scale(cross(c, a), size), scale(cross(a, b), size)];
}
