/*
 * Turns a map record into a flat picture from above, painting in layers so that later shapes cover
 * earlier ones: ground, roads, water, bridges, trees, then buildings, and last the edge. Sizes in
 * the record are in tiles and become pixels on drawing. Indoor maps get larger tiles, floorboards
 * and furniture, while outdoor maps get speckled earth, road markings, trees and roofed houses.
 * Shadows darken whatever is already in the picture, so each has to be painted before the thing
 * that casts it.
 */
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

/**
 * Takes the six digits after the leading sign and drops alpha, so '#7a5a44ff' gives 0x7a5a44. A
 * missing or empty color gives the fallback.
 */
const hex = (color: string | undefined, or: number): number =>
  color && !color.endsWith('00') ? Number.parseInt(color.slice(1, 7), 16) : or;

export function chart(map: MapRecord): Raster {
  const tile = map.indoor ? 22 : 13;
  const [width, height] = [map.width * tile, map.height * tile];
  const picture = raster(width + MARGIN * 2, height + MARGIN * 2);
  // Speckles and trees draw from this one source in turn.
  const random = chance(`chart ${map.id}`);
  // Both edges are rounded from tile positions, not the size, so neighbours meet without gap or
  // overlap: with 13-pixel tiles, x 1.5 and w 1 cover pixels 20 to 32, and the next shape starts
  // at 33. Where paint returns undefined, the pixel stays as it was.
  const area = ({ x, y, w, h }: Rect, paint: (px: number, py: number) => number | undefined): void => {
    for (let py = Math.round(y * tile); py < Math.round((y + h) * tile); py++)
      for (let px = Math.round(x * tile); px < Math.round((x + w) * tile); px++) {
        // Shapes may reach beyond the map; this keeps them out of the margin.
        if (px < 0 || py < 0 || px >= width || py >= height) continue;
        const color = paint(px, py);
        if (color !== undefined) put(picture, MARGIN + px, MARGIN + py, color);
      }
  };
  const whole = { x: 0, y: 0, w: map.width, h: map.height };
  const ground = mix(hex(map.palette.ground, 0x7a5a44), map.indoor ? 0xa9805a : 0x7d9468, 0.45);
  const road = mix(hex(map.palette.road, 0x6a4f3e), map.indoor ? 0x8d6242 : 0x8b8a92, 0.5);

  // Boards are 8 pixels deep, and each row shifts its joints by 17 of 46 pixels: the first row has
  // them at 0 and 46, the second at 29 and 75.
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
    // Length and centre line in pixels. A square road counts as vertical, here and in the loop
    // below.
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
  // Bridges come after water, or it would cover them.
  for (const bridge of map.bridges ?? []) area(bridge, (px) => (px % 5 === 0 ? 0x6b4a33 : 0x9a7350));

  // Works in tiles. The 0.7 around each shape leaves room for the largest crown and its shadow,
  // about 7 pixels of 13.
  const taken = (px: number, py: number): boolean =>
    [...map.buildings, ...map.roads, ...(map.water ? [map.water] : [])].some(
      ({ x, y, w, h }) => px > x - 0.7 && px < x + w + 0.7 && py > y - 0.7 && py < y + h + 0.7,
    );
  if (!map.indoor)
    for (let i = 0; i < (map.width * map.height) / 16; i++) {
      // A refused spot isn't tried again, so crowded maps get fewer trees.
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
  // A service outranks the style. For example, a five-letter service at index 2 gives 17 % 7 = 3,
  // which is ochre.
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
      // The ridge runs along the longer side. On a roof 26 pixels deep it takes rows 12 to 14.
      const tone = Math.abs(across - 0.5) < 0.04 ? 3 : across < 0.5 ? 2 : 1;
      // Every fourth line is one tone lower, but never below 1, so the lines show only on the
      // slope with tone 2.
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
