import { INK, glow, ramp, type Ramp } from '../kit/color.ts';
import { letters } from '../kit/font.ts';
import { bounds, crop, type Raster } from '../kit/raster.ts';
import { Stage, add, dot, scale, unit, type Paint, type Skin, type Vec, type View } from '../kit/solid.ts';
import { Panel, type Swatch } from './panel.ts';

/** Length of a tile's edge. One unit is one pixel along a wall and one pixel up. */
export const TILE = 36;

const VIEW: View = {
  right: [1, -1, 0],
  down: [0.5, 0.5, -1],
  near: [1 / 3, 1 / 3, 1 / 3],
  light: unit([-0.25, 0.5, 0.83]),
};

type Wall = Ramp | Panel;
type Face = (u: number, v: number) => Ramp | Swatch | undefined;

const RIGHT = 0;
const LEFT = 1;
const TOP = 2;

const face = (wall: Wall | undefined): Face | undefined =>
  wall && (wall instanceof Panel ? (u, v) => wall.at(u, v) : () => wall);

export interface Faces {
  left?: Wall;
  right?: Wall;
  top?: Wall;
}

let parts = 100;

/**
 * A place in the game's own projection. x runs to the lower right, y to the lower left, z up; the footprint's north
 * corner is the origin. What is seen of a box is its left wall (facing +y), its right wall (facing +x) and its top.
 */
export class Site {
  readonly stage: Stage;
  readonly footprint: readonly [w: number, d: number];

  constructor(w: number, d: number, height: number, margin = 12) {
    this.footprint = [w, d];
    this.stage = new Stage(w + d + margin * 2, (w + d) / 2 + height + margin * 2, VIEW, d + margin, height + margin);
  }

  /** A box; each face is one material or a drawn panel. */
  box(
    x: number,
    y: number,
    z: number,
    w: number,
    d: number,
    h: number,
    faces: Faces | Ramp,
    more: Partial<Skin> = {},
  ): void {
    const all: Faces = 'length' in faces ? { left: faces, right: faces, top: faces } : faces;
    const [left, right, top] = [face(all.left), face(all.right), face(all.top)];
    const paint: Paint = (a, b, c, side) => {
      if (side === LEFT) return left?.(a - x, c - z);
      if (side === RIGHT) return right?.(y + d - b, c - z);
      if (side === TOP) return top?.(a - x, b - y);
      return undefined;
    };
    this.hull(
      [
        [[1, 0, 0], x + w],
        [[0, 1, 0], y + d],
        [[0, 0, 1], z + h],
        [[-1, 0, 0], -x],
        [[0, -1, 0], -y],
        [[0, 0, -1], -z],
      ],
      corners(x, y, z, w, d, h),
      { ramp: STONE, part: ++parts, paint, ...more },
    );
  }

  hull(planes: readonly (readonly [Vec, number])[], points: readonly Vec[], skin: Skin): void {
    this.stage.hull(planes, points, skin);
  }

  /** A roof with its ridge along x (or y), standing on a box of that size. */
  gable(
    x: number,
    y: number,
    z: number,
    w: number,
    d: number,
    h: number,
    roof: Face,
    gableWall: Ramp,
    alongX = true,
  ): void {
    const [mx, my] = [x + w / 2, y + d / 2];
    const slope = alongX ? d / 2 : w / 2;
    const steep = unit(alongX ? [0, h, slope] : [h, 0, slope]);
    const mirrored: Vec = [-steep[0], -steep[1], steep[2]];
    const ridge: Vec = alongX ? [x, my, z + h] : [mx, y, z + h];
    const paint: Paint = (a, b, c, side) => {
      if (side === 0)
        return alongX
          ? roof(a - x, ((z + h - c) / h) * Math.hypot(h, slope))
          : roof(y + d - b, ((z + h - c) / h) * Math.hypot(h, slope));
      return side === 2 ? [gableWall, 0] : roof(a - x, 0);
    };
    this.hull(
      [
        [steep, dot(steep, ridge)],
        [mirrored, dot(mirrored, ridge)],
        [alongX ? [1, 0, 0] : [0, 1, 0], alongX ? x + w : y + d],
        [alongX ? [-1, 0, 0] : [0, -1, 0], alongX ? -x : -y],
        [[0, 0, -1], -z],
      ],
      corners(x, y, z, w, d, h),
      { ramp: gableWall, part: ++parts, paint },
    );
  }

  /** A roof that rises from all four sides to a point or a short ridge. */
  hip(x: number, y: number, z: number, w: number, d: number, h: number, roof: Face): void {
    const run = Math.min(w, d) / 2;
    const length = Math.hypot(h, run);
    const sides: Vec[] = [unit([h, 0, run]), unit([0, h, run]), unit([-h, 0, run]), unit([0, -h, run])];
    const edges: Vec[] = [
      [x + w, y, z],
      [x, y + d, z],
      [x, y, z],
      [x, y, z],
    ];
    const paint: Paint = (a, b, c, side) => roof(side % 2 ? a - x : y + d - b, ((z + h - c) / h) * length);
    this.hull([...sides.map((n, i) => [n, dot(n, edges[i]!)] as const), [[0, 0, -1], -z]], corners(x, y, z, w, d, h), {
      ramp: STONE,
      part: ++parts,
      paint,
    });
  }

  /** A plate that slopes down from a wall, for awnings and shop roofs. `fall` is the difference in height. */
  awning(x: number, y: number, z: number, w: number, d: number, fall: number, cloth: Face, toRight = false): void {
    const normal = unit(toRight ? [fall, 0, w] : [0, fall, d]);
    const from: Vec = [x, y, z];
    const paint: Paint = (a, b, _c, side) =>
      side < 2
        ? toRight
          ? cloth(y + d - b, a - x)
          : cloth(a - x, b - y)
        : toRight
          ? cloth(y + d - b, w)
          : cloth(a - x, d);
    this.hull(
      [
        [normal, dot(normal, from)],
        [scale(normal, -1), -dot(normal, from) + 2],
        [[1, 0, 0], x + w],
        [[0, 1, 0], y + d],
        [[-1, 0, 0], -x],
        [[0, -1, 0], -y],
      ],
      corners(x, y, z - fall - 3, w, d, fall + 4),
      { ramp: STONE, part: ++parts, paint },
    );
  }

  /** An upright cylinder. */
  drum(
    x: number,
    y: number,
    z: number,
    r: number,
    h: number,
    side: Ramp,
    top: Ramp = side,
    paint?: (turn: number, up: number) => Ramp | Swatch,
  ): void {
    const count = 16;
    const planes = Array.from({ length: count }, (_, i) => {
      const turn = (i / count) * Math.PI * 2;
      const normal: Vec = [Math.cos(turn), Math.sin(turn), 0];
      return [normal, x * normal[0] + y * normal[1] + r] as const;
    });
    this.hull([...planes, [[0, 0, 1], z + h], [[0, 0, -1], -z]], corners(x - r, y - r, z, 2 * r, 2 * r, h), {
      ramp: side,
      part: ++parts,
      paint: (a, b, c, hit) => (hit === count ? top : (paint?.(Math.atan2(b - y, a - x), c - z) ?? side)),
    });
  }

  pole(from: Vec, to: Vec, r: number, tone: Ramp): void {
    this.stage.limb(from, to, r, r, { ramp: tone, part: ++parts });
  }

  ball(at: Vec, r: number, tone: Ramp, high = r): void {
    this.stage.ball(at, [r, 0, 0], [0, r, 0], [0, 0, high], { ramp: tone, part: ++parts });
  }

  /** A cable that hangs between two points. */
  cable(from: Vec, to: Vec, sag: number, tone: Ramp = CABLE): void {
    const at = (share: number): Vec =>
      add(add(scale(from, 1 - share), scale(to, share)), [0, 0, -4 * sag * share * (1 - share)]);
    for (let i = 0; i < 8; i++) this.stage.limb(at(i / 8), at((i + 1) / 8), 0.55, 0.55, { ramp: tone, part: 99 });
  }

  /** The picture of the far half: as wide as the whole footprint, and cut off at the height of its middle. */
  farHalf(height: number): Raster {
    const [w, d] = this.footprint;
    const middle = this.stage.project([w / 2, d / 2, 0]);
    const [left, bottom] = [Math.round(middle.x - (w + d) / 2), Math.round(middle.y)];
    return crop(this.stage.develop(INK, 3), { left, top: bottom - height, right: left + w + d, bottom });
  }

  /**
   * The finished picture. The middle of the footprint lies in the middle of its width, so that a building drawn by its
   * bottom centre stands on its ground.
   */
  finish(): Shown {
    const whole = this.stage.develop(INK, 3);
    const box = bounds(whole);
    const [w, d] = this.footprint;
    const middle = Math.round(this.stage.project([w / 2, d / 2, 0]).x);
    const half = Math.max(middle - box.left, box.right - middle);
    const cut = { ...box, left: middle - half, right: middle + half };
    return {
      picture: crop(whole, cut),
      at: (p) => {
        const seen = this.stage.project(p);
        return [Math.round(seen.x) - cut.left, Math.round(seen.y) - cut.top];
      },
    };
  }
}

export interface Shown {
  picture: Raster;
  /** Where a point of the site lies in the picture. */
  at(p: Vec): [x: number, y: number];
}

const CABLE = glow(0x171a26);
const STONE = ramp(0x9a988f);

const corners = (x: number, y: number, z: number, w: number, d: number, h: number): Vec[] =>
  [0, 1].flatMap((i) => [0, 1].flatMap((j) => [0, 1].map((k): Vec => [x + w * i, y + d * j, z + h * k])));

/** Writes real words on a panel, centred in the given box, and smaller where they would not fit. */
export function write(
  panel: Panel,
  text: string,
  u: number,
  v: number,
  w: number,
  h: number,
  tone: Ramp,
  size = h * 0.72,
): void {
  const wide = letters(text, size);
  const set = wide.width > w ? letters(text, (size * w) / wide.width) : wide;
  const rows = Array.from({ length: set.height }, (_, y) => y).filter((y) => {
    for (let x = 0; x < set.width; x++) if (set.cover[y * set.width + x]! > 0.3) return true;
    return false;
  });
  const [top, bottom] = [rows[0] ?? 0, rows.at(-1) ?? 0];
  const left = Math.round(u + (w - set.width) / 2);
  const base = Math.round(v + (h - (bottom - top + 1)) / 2);
  for (let y = top; y <= bottom; y++)
    for (let x = 0; x < set.width; x++) {
      const cover = set.cover[y * set.width + x]!;
      if (cover > 0.42) panel.dot(left + x, base + bottom - y, tone, cover > 0.7 ? 0 : -1);
    }
}
