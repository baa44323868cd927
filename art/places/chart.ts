import type { MapBuilding, MapRecord, Rect } from '../../shared/types/world.ts';
import { chance } from '../kit/chance.ts';
import { INK, mix } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { colorAt, fill, put, raster, type Raster } from '../kit/raster.ts';

/** Maps as drawn plans, seen straight from above. */

/** Free space that the game expects around the area. */
const MARGIN = 12;

const ROOFS = [of.coral, of.jade, of.denim, of.ochre, of.rust, of.teal, of.plum] as const;
const BY_STYLE: Record<string, (typeof ROOFS)[number]> = {
  shelter: of.coral,
  hospital: of.silver,
  clinic: of.jade,
  warehouse: of.steel,
  ruin: of.slate,
  'market-stall': of.amber,
  camp: of.olive,
};

const hex = (color: string | undefined, or: number): number =>
  color && !color.endsWith('00') ? Number.parseInt(color.slice(1, 7), 16) : or;

export function chart(map: MapRecord): Raster {
  const tile = map.indoor ? 22 : 13;
  const [width, height] = [map.width * tile, map.height * tile];
  const picture = raster(width + MARGIN * 2, height + MARGIN * 2);
  const random = chance(`chart ${map.id}`);
  const area = ({ x, y, w, h }: Rect, paint: (px: number, py: number) => number | undefined): void => {
    for (let py = Math.round(y * tile); py < Math.round((y + h) * tile); py++)
      for (let px = Math.round(x * tile); px < Math.round((x + w) * tile); px++) {
        if (px < 0 || py < 0 || px >= width || py >= height) continue;
        const color = paint(px, py);
        if (color !== undefined) put(picture, MARGIN + px, MARGIN + py, color);
      }
  };
  const whole = { x: 0, y: 0, w: map.width, h: map.height };
  const ground = mix(hex(map.palette.ground, 0x7a5a44), map.indoor ? 0xa9805a : 0x7d9468, 0.45);
  const road = mix(hex(map.palette.road, 0x6a4f3e), map.indoor ? 0x8d6242 : 0x8b8a92, 0.5);

  if (map.indoor)
    area(whole, (px, py) =>
      py % 8 === 0 || (px + Math.floor(py / 8) * 17) % 46 === 0 ? mix(ground, INK, 0.22) : ground,
    );
  else {
    area(whole, () => ground);
    for (let i = 0; i < (width * height) / 90; i++)
      put(
        picture,
        MARGIN + Math.floor(random() * width),
        MARGIN + Math.floor(random() * height),
        mix(ground, random() > 0.5 ? 0xffffff : INK, 0.14),
      );
  }
  for (const way of map.roads) {
    area(way, (px, py) => ((px * 7 + py * 13) % 61 === 0 ? mix(road, INK, 0.16) : road));
    if (map.indoor || Math.min(way.w, way.h) < 2 || way.shape) continue;
    const [along, middle] =
      way.w > way.h ? [way.w * tile, (way.y + way.h / 2) * tile] : [way.h * tile, (way.x + way.w / 2) * tile];
    for (let at = 4; at < along; at += 12)
      if (way.w > way.h)
        fill(picture, MARGIN + Math.round(way.x * tile + at), MARGIN + Math.round(middle), 6, 1, 0xe3d39c);
      else fill(picture, MARGIN + Math.round(middle), MARGIN + Math.round(way.y * tile + at), 1, 6, 0xe3d39c);
  }
  if (map.water)
    area(map.water, (px, py) =>
      (px + Math.round(Math.sin(py / 3) * 3)) % 17 < 4 && py % 5 === 0 ? 0x7fb0ae : 0x2f6676,
    );
  for (const bridge of map.bridges ?? []) area(bridge, (px) => (px % 5 === 0 ? 0x6b4a33 : 0x9a7350));

  const taken = (px: number, py: number): boolean =>
    [...map.buildings, ...map.roads, ...(map.water ? [map.water] : [])].some(
      ({ x, y, w, h }) => px > x - 0.7 && px < x + w + 0.7 && py > y - 0.7 && py < y + h + 0.7,
    );
  if (!map.indoor)
    for (let i = 0; i < (map.width * map.height) / 16; i++) {
      const [x, y] = [0.7 + random() * (map.width - 1.4), 0.7 + random() * (map.height - 1.4)];
      if (!taken(x, y))
        tree(picture, MARGIN + Math.round(x * tile), MARGIN + Math.round(y * tile), 3 + Math.floor(random() * 3));
    }
  map.buildings.forEach((building, i) =>
    map.indoor ? furniture(picture, building, tile) : house(picture, building, tile, i),
  );

  // The edge: a thin wall round the area.
  for (const [x, y, w, h] of [
    [-2, -2, width + 4, 2],
    [-2, height, width + 4, 2],
    [-2, 0, 2, height],
    [width, 0, 2, height],
  ] as const)
    fill(picture, MARGIN + x, MARGIN + y, w, h, map.indoor ? of.umber[2] : INK);
  return picture;
}

function tree(to: Raster, cx: number, cy: number, r: number): void {
  for (let y = -r; y <= r; y++)
    for (let x = -r; x <= r; x++) {
      const far = x * x + y * y;
      if (far > r * r) continue;
      put(to, cx + x + 1, cy + y + 2, mix(colorAt(to, cx + x + 1, cy + y + 2), INK, 0.3));
    }
  for (let y = -r; y <= r; y++)
    for (let x = -r; x <= r; x++)
      if (x * x + y * y <= r * r) put(to, cx + x, cy + y, of.leaf[x + y < -r * 0.3 ? 3 : x + y > r * 0.6 ? 1 : 2]!);
}

function house(to: Raster, { x, y, w, h, style, service }: MapBuilding, tile: number, i: number): void {
  const [left, top, wide, deep] = [
    MARGIN + Math.round(x * tile),
    MARGIN + Math.round(y * tile),
    Math.round(w * tile),
    Math.round(h * tile),
  ];
  const roof = service
    ? ROOFS[(service.length * 3 + i) % ROOFS.length]!
    : (BY_STYLE[style] ?? ROOFS[i % ROOFS.length]!);
  for (let py = 0; py < deep; py++)
    for (let px = 0; px < wide; px++)
      put(to, left + px + 3, top + py + 3, mix(colorAt(to, left + px + 3, top + py + 3), INK, 0.35));
  fill(to, left - 1, top - 1, wide + 2, deep + 2, INK);
  const long = wide >= deep;
  for (let py = 0; py < deep; py++)
    for (let px = 0; px < wide; px++) {
      const across = long ? py / deep : px / wide;
      const tone = Math.abs(across - 0.5) < 0.04 ? 3 : across < 0.5 ? 2 : 1;
      put(to, left + px, top + py, roof[(long ? px : py) % 4 === 0 && tone !== 3 ? Math.max(1, tone - 1) : tone]!);
    }
  if (style === 'ruin')
    for (let k = 0; k < 5; k++)
      fill(
        to,
        left + ((k * 17 + i * 7) % Math.max(1, wide - 5)),
        top + ((k * 11 + i * 5) % Math.max(1, deep - 4)),
        5,
        3,
        0x1d2230,
      );
  if (service) fill(to, left + Math.round(wide / 2) - 3, top + deep - 3, 6, 3, 0xffd98a);
}

function furniture(to: Raster, { x, y, w, h, sprite }: MapBuilding, tile: number): void {
  const [left, top, wide, deep] = [
    MARGIN + Math.round(x * tile),
    MARGIN + Math.round(y * tile),
    Math.round(w * tile),
    Math.round(h * tile),
  ];
  const tone = sprite === 'bed' ? of.coral : /cabinet|rack|shelf/.test(sprite ?? '') ? of.teal : of.ochre;
  fill(to, left + 2, top + 3, wide, deep, mix(of.umber[2], INK, 0.5));
  fill(to, left - 1, top - 1, wide + 2, deep + 2, INK);
  fill(to, left, top, wide, deep, tone[2]);
  fill(to, left, top, wide, 2, tone[3]);
  fill(to, left, top + deep - 3, wide, 3, tone[1]);
  if (sprite === 'bed') fill(to, left + 3, top + 3, wide - 6, Math.round(deep * 0.26), of.paper[2]);
}

type Spot = readonly [x: number, y: number];

/** How far a point lies from a line between two others. */
function apart([px, py]: Spot, [ax, ay]: Spot, [bx, by]: Spot): number {
  const [dx, dy] = [bx - ax, by - ay];
  const share = Math.max(0, Math.min(1, ((px - ax) * dx + (py - ay) * dy) / (dx * dx + dy * dy || 1)));
  return Math.hypot(px - ax - dx * share, py - ay - dy * share);
}

const LAND = [0x2c3d40, 0x31454a, 0x364b4c] as const;
const PARK = 0x3d5c44;
const WATER = [0x1f4659, 0x27566a, 0x5f9aa6] as const;

/**
 * The city from high above, towards evening: the river with its bends, canals, streets and a sea of small roofs, with
 * towers in the middle. `places` are shares of the picture; they lie on open ground in the light of their lamps.
 */
export function metropolis(width: number, height: number, seed: string, places: readonly Spot[]): Raster {
  const picture = raster(width, height);
  const random = chance(seed);
  const course = (v: number): number =>
    0.41 + Math.sin(v * 8.6 + 0.5) * 0.06 + Math.sin(v * 3.7) * 0.03 - Math.max(0, v - 0.7) * 0.3;
  const canals = [0.16, 0.37, 0.55, 0.8].map((at, i) => (u: number) => at + Math.sin(u * (5 + i) + i * 2) * 0.03);
  const streets: [Spot, Spot][] = [];
  for (let i = 0; i < 9; i++)
    streets.push([
      [(0.06 + i * 0.11) * width, -10],
      [(0.02 + i * 0.115 + Math.sin(i * 7) * 0.05) * width, height + 10],
    ]);
  for (let i = 0; i < 7; i++)
    streets.push([
      [-10, (0.07 + i * 0.14) * height],
      [width + 10, (0.03 + i * 0.145 + Math.sin(i * 5) * 0.05) * height],
    ]);
  const parks = Array.from({ length: 16 }, (): [number, number, number] => [
    random() * width,
    random() * height,
    26 + random() * 34,
  ]);

  const wet = (x: number, y: number): number => {
    const river = Math.abs(x / width - course(y / height)) * width - (17 + Math.sin(y / 60) * 4);
    return Math.min(river, ...canals.map((canal) => Math.abs(y / height - canal(x / width)) * height - 3));
  };
  const green = (x: number, y: number): boolean =>
    parks.some(([px, py, r]) => ((x - px) / r) ** 2 + ((y - py) / (r * 0.6)) ** 2 < 1 + Math.sin(x / 7) * 0.08);
  const glow = (x: number, y: number): number =>
    Math.max(0, ...places.map(([u, v]) => 1 - Math.hypot((x - u * width) / 44, (y - v * height) / 26)));

  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const depth = wet(x, y);
      if (depth < 0)
        put(
          picture,
          x,
          y,
          depth > -2 ? WATER[0] : (x + Math.round(Math.sin(y / 9) * 6)) % 46 < 7 && y % 11 === 0 ? WATER[2] : WATER[1],
        );
      else if (depth < 2) put(picture, x, y, 0x8a8272);
      else put(picture, x, y, green(x, y) ? PARK : LAND[Math.floor((Math.sin(x / 83) + Math.cos(y / 61) + 2) * 0.74)]!);
    }
  for (const [a, b] of streets) {
    const steps = Math.round(Math.hypot(b[0] - a[0], b[1] - a[1]));
    for (let i = 0; i <= steps; i++) {
      const [x, y] = [Math.round(a[0] + ((b[0] - a[0]) * i) / steps), Math.round(a[1] + ((b[1] - a[1]) * i) / steps)];
      fill(picture, x - 2, y - 2, 5, 5, 0x545c6c);
      if (i % 9 < 3) fill(picture, x, y, 1, 1, 0xf2c46a);
    }
  }

  for (let row = 4; row < height; row += 11)
    for (let column = 0; column < width; column += 17) {
      const [x, y] = [Math.round(column + (row % 2) * 8 + random() * 5), Math.round(row + random() * 4)];
      if (wet(x, y) < 10 || streets.some(([a, b]) => apart([x, y], a, b) < 11)) continue;
      if (green(x, y)) {
        if (random() > 0.35) tree(picture, x, y, 3);
        continue;
      }
      const light = glow(x, y);
      if (light > 0.55 || random() < 0.16) continue;
      const centre = Math.max(0, 1 - Math.hypot((x / width - 0.56) / 0.2, (y / height - 0.52) / 0.24));
      const tall = 4 + random() * 4 + (random() < centre * 0.8 ? random() * 26 * centre : 0);
      block(
        picture,
        x,
        y,
        4 + Math.floor(random() * 3),
        Math.round(tall),
        ROOFS[Math.floor(random() * ROOFS.length)]!,
        random(),
      );
    }
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const light = glow(x, y);
      if (light) put(picture, x, y, mix(colorAt(picture, x, y), 0xffbe62, light * 0.42));
    }
  return picture;
}

/** A tiny house: roof, lit wall and dark wall. */
function block(
  to: Raster,
  x: number,
  y: number,
  half: number,
  tall: number,
  roof: (typeof ROOFS)[number],
  own: number,
): void {
  const [wall, shade] = [mix(0x6d7186, roof[2], 0.25), mix(0x3a3f58, roof[1], 0.2)];
  for (let u = -half; u <= half; u++) {
    const foot = y - Math.floor(Math.abs(u) / 2);
    fill(to, x + u, foot - tall, 1, tall + 1, u < 0 ? shade : wall);
    const reach = half - Math.abs(u);
    fill(to, x + u, foot - tall - reach, 1, reach + 1, mix(roof[u < 0 ? 1 : 2]!, 0x3a3f62, 0.3));
  }
  for (let v = 3; v < tall; v += 4) if ((own * 97 + v) % 3 < 1.4) fill(to, x + 2, y - v - 1, 1, 2, 0xffd07a);
}
