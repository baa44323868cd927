import type { Point, Rect } from '../../shared/types/world.ts';

/** The layout of the atlas on its painting: districts and names. */

/** The part of the painting that the areas fill; the rest of the city is around it. */
export const METRO_ATLAS_FRAME = Object.freeze<Rect>({ x: 0.25, y: 0.25, w: 0.5, h: 0.5 });

export const metropolitanAtlasNode = <Node extends Point>(node: Node): Node => ({
  ...node,
  x: METRO_ATLAS_FRAME.x + node.x * METRO_ATLAS_FRAME.w,
  y: METRO_ATLAS_FRAME.y + node.y * METRO_ATLAS_FRAME.h,
});

type Corner = readonly [x: number, y: number];

export interface ZoneCell {
  id: string;
  points: readonly Corner[];
}

/** Divides the map into districts; each point belongs to the nearest area. */
export function atlasZoneCells(nodes: readonly (Point & { id: string })[], width: number, height: number): ZoneCell[] {
  const spots = nodes.map(({ x, y }): Corner => [x * width, y * height]);
  const whole: Corner[] = [
    [0, 0],
    [width, 0],
    [width, height],
    [0, height],
  ];
  return nodes.map(({ id }, i) => ({
    id,
    points: spots.reduce<readonly Corner[]>(
      (cell, other, j) => (i === j ? cell : nearerTo(spots[i]!, other, cell)),
      whole,
    ),
  }));
}

/** The part of a polygon that is nearer to one point than to the other. */
function nearerTo([x, y]: Corner, [otherX, otherY]: Corner, polygon: readonly Corner[]): Corner[] {
  const [a, b] = [otherX - x, otherY - y];
  const middle = (otherX ** 2 + otherY ** 2 - x ** 2 - y ** 2) / 2;
  const beyond = ([px, py]: Corner): number => a * px + b * py - middle;
  return polygon.flatMap((corner, i) => {
    const next = polygon[(i + 1) % polygon.length]!;
    const [here, there] = [beyond(corner), beyond(next)];
    const kept = here <= 0 ? [corner] : [];
    if (here * there >= 0) return kept;
    const share = here / (here - there);
    const crossing: Corner = [corner[0] + share * (next[0] - corner[0]), corner[1] + share * (next[1] - corner[1])];
    return [...kept, crossing];
  });
}

/** Whether a line touches a box enlarged by `padding`. */
export function atlasLineHitsBox(a: Point, b: Point, { x, y, w, h }: Rect, padding = 0): boolean {
  let [low, high] = [0, 1];
  for (const [from, to, least, most] of [
    [a.x, b.x, x - padding, x + w + padding],
    [a.y, b.y, y - padding, y + h + padding],
  ] as const) {
    const length = to - from;
    if (Math.abs(length) < 1e-9) {
      if (from < least || from > most) return false;
      continue;
    }
    const [one, other] = [(least - from) / length, (most - from) / length];
    low = Math.max(low, Math.min(one, other));
    high = Math.min(high, Math.max(one, other));
    if (low > high) return false;
  }
  return true;
}

export interface AtlasLabel extends Point {
  id: string;
  width: number;
  height?: number;
}

export interface PlacedLabel extends Rect {
  id: string;
  /** Offset from the pin's centre to the label's. */
  dx: number;
  dy: number;
  collision: number;
  distance: number;
}

export interface LabelBounds {
  width: number;
  height: number;
  /** The visible part of the map. */
  viewport?: Rect;
}

const STEP = 6;
const ROWS = 31;
const COLUMNS = 61;
const NEAREST_ROW = 34;
const EDGE = 8;
const ROAD_PADDING = 9;

const around = ({ x, y }: Point, w: number, h: number): Rect => ({ x: x - w / 2, y: y - h / 2, w, h });
const overlap = (a: Rect, b: Rect): boolean => a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;

/** Places each landmark's name as near as pins, pictures, roads and other names allow. */
export function placeCityAtlasLabels(
  items: readonly AtlasLabel[],
  pins: readonly Point[],
  roads: readonly { a: Point; b: Point }[],
  bounds: LabelBounds,
): PlacedLabel[] {
  const taken = [
    ...pins.map((pin) => around(pin, 44, 44)),
    ...items.map(({ x, y }): Rect => ({ x: x - 26, y: y - 32, w: 52, h: 54 })),
  ];
  return items.map((item) => {
    const { id, width, height } = item;
    const room = roomFor(item, bounds);
    let best: PlacedLabel = {
      ...around({ x: item.x, y: item.y + 40 }, width, height || 36),
      id,
      dx: 0,
      dy: 40,
      collision: Infinity,
      distance: 40,
    };
    for (let row = 0; row < ROWS; row++)
      for (let column = 0; column < COLUMNS; column++) {
        const [dx, dy] = [(column - (COLUMNS - 1) / 2) * STEP, NEAREST_ROW + row * STEP];
        const box = around({ x: item.x + dx, y: item.y + dy }, width, height || 36);
        if (!within(box, room)) continue;
        const collision =
          taken.filter((other) => overlap(box, other)).length +
          roads.filter(({ a, b }) => atlasLineHitsBox(a, b, box, ROAD_PADDING)).length;
        const candidate = { ...box, id, dx, dy, collision, distance: Math.hypot(dx, dy) };
        if (isBetter(candidate, best)) best = candidate;
      }
    taken.push(best);
    return best;
  });
}

/** The area where a name may be placed, so that names of visible landmarks are visible too. */
function roomFor({ x, y }: Point, { width, height, viewport }: LabelBounds): Rect {
  const seen =
    viewport && x >= viewport.x && x <= viewport.x + viewport.w && y >= viewport.y && y <= viewport.y + viewport.h;
  if (!seen) return { x: 0, y: 0, w: width, h: height };
  const [left, top] = [Math.max(0, viewport.x), Math.max(0, viewport.y)];
  return {
    x: left,
    y: top,
    w: Math.min(width, viewport.x + viewport.w) - left,
    h: Math.min(height, viewport.y + viewport.h) - top,
  };
}

const within = (box: Rect, room: Rect): boolean =>
  box.x >= room.x + EDGE &&
  box.y >= room.y + EDGE &&
  box.x + box.w <= room.x + room.w - EDGE &&
  box.y + box.h <= room.y + room.h - EDGE;

/** Whether `a` is better: fewer overlaps, then the shorter distance. */
function isBetter(a: PlacedLabel, b: PlacedLabel): boolean {
  if (a.collision !== b.collision) return a.collision < b.collision;
  return a.distance === b.distance ? a.dy < b.dy : a.distance < b.distance;
}

/** Possible offsets of a name's centre from its pin. */
const SIDES = Array.from({ length: 29 * 19 }, (_, i) => [((i % 29) - 14) * 8, (Math.floor(i / 29) - 9) * 8] as const);

/** Distance between a box and a point. */
const gap = ({ x, y, w, h }: Rect, at: Point): number =>
  Math.hypot(Math.max(x - at.x, 0, at.x - x - w), Math.max(y - at.y, 0, at.y - y - h));

/** Places the names of many pins: nearby, on any side, and rather over roads than over other names. */
export function placeCrowdedLabels(
  items: readonly Required<AtlasLabel>[],
  pins: readonly Point[],
  pinSize: number,
  roads: readonly { a: Point; b: Point }[],
): (Rect & Pick<PlacedLabel, 'id' | 'dx' | 'dy'>)[] {
  const taken = pins.map((pin) => around(pin, pinSize, pinSize));
  return items.map((item) => {
    const places = SIDES.map(([dx, dy]) => {
      const box = around({ x: item.x + dx, y: item.y + dy }, item.width, item.height);
      const covered = taken.filter((other) => overlap(box, other)).length;
      const crossed = roads.filter(({ a, b }) => atlasLineHitsBox(a, b, box)).length;
      const cost = 200 * covered + 12 * crossed + gap(box, item) + Math.hypot(dx, dy) / 8;
      return { id: item.id, dx, dy, ...box, cost };
    });
    const { cost: _, ...best } = places.reduce((one, other) => (other.cost < one.cost ? other : one));
    taken.push(best);
    return best;
  });
}
