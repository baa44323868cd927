/*
 * Paints one picture in layers, each over the one before: ground and water, streets, lamps, trees
 * and houses, and last a glow around the places. The shape of the land is not stored but computed
 * for a point by small functions such as `shore` and `urban`, which the layers share. Streets
 * leave a mask that keeps houses off them. Parks and houses draw from one `random`, so one draw
 * more or less changes what follows.
 */
import { chance } from '../kit/chance.ts';
import { mix } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { colorAt, fill, put, raster, type Raster } from '../kit/raster.ts';

/** The whole city from high above, towards evening. */

type Spot = readonly [x: number, y: number];

const CITY = [0x2b3745, 0x303d4b, 0x354350] as const;
const FIELDS = [0x34503f, 0x3d5a41, 0x4a6140, 0x2f4a44, 0x565f3e] as const;
const PARK = 0x3d6247;
const BANK = 0x8a8272;
const WATER = [0x1d4459, 0x255a72, 0x6aa3ad] as const;
const ROAD = 0x515a6a;
const HIGHWAY = 0x687083;
const LAMP = 0xffc066;
const DUSK = 0x343c5c;
const ROOFS = [of.brick, of.slate, of.teal, of.rust, of.denim, of.umber, of.steel, of.plum] as const;

/** `river` and `places` are positions as shares of the picture's size. The places are lit, and free of houses. */
export function metropolis(width: number, height: number, river: number, places: readonly Spot[]): Raster {
  const picture = raster(width, height);
  const random = chance('krung thep');
  // Water, parks and bends grow with the width, 1 meaning 1600 pixels. Houses, road widths and
  // lamps keep their size in pixels, so a larger picture gets more houses, not larger ones.
  const scale = width / 1600;

  // The river bends towards the sea, with canals between its arms.
  const course = (v: number): number =>
    river + Math.sin(v * 8.6 + 0.5) * 0.06 + Math.sin(v * 3.7) * 0.03 - Math.max(0, v - 0.7) * 0.3;
  const canals = [0.16, 0.37, 0.55, 0.8].map((at, i) => (u: number) => at + Math.sin(u * (5 + i) + i * 2) * 0.03);
  // Below 0 in water, above it on land, roughly in pixels from the nearest bank. River distance is
  // taken along x, canal distance along y. At scale 1 and y 0, a point 10 from the river's middle
  // gives -9, if no canal is nearer.
  const shore = (x: number, y: number): number => {
    const bank = Math.abs(x / width - course(y / height)) * width - (19 + Math.sin(y / 60) * 5) * scale;
    return Math.min(bank, ...canals.map((canal) => Math.abs(y / height - canal(x / width)) * height - 3 * scale));
  };

  /** 1 in the middle of the city, 0 where the fields begin. */
  const urban = (x: number, y: number): number => {
    // The city is full up to 0.35 and gone at 1.35, give or take the ragged edge.
    const far = Math.hypot((x / width - 0.52) / 0.46, (y / height - 0.5) / 0.46);
    const ragged = Math.sin(x / 71) * Math.cos(y / 53) * 0.12 + Math.sin((x + y) / 37) * 0.05;
    return Math.max(0, Math.min(1, 1.35 - far + ragged));
  };

  // The order counts: the index decides which streets are main roads (1, 4, 7 and so on). Ends lie
  // 10 outside the picture so that none shows.
  const streets: [Spot, Spot][] = [];
  for (let i = 0; i < 12; i++)
    streets.push([
      [(0.02 + i * 0.088) * width, -10],
      [(0 + i * 0.09 + Math.sin(i * 7) * 0.03) * width, height + 10],
    ]);
  for (let i = 0; i < 9; i++)
    streets.push([
      [-10, (0.05 + i * 0.112) * height],
      [width + 10, (0.02 + i * 0.118 + Math.sin(i * 5) * 0.03) * height],
    ]);
  const parks = Array.from({ length: 14 }, (): [number, number, number] => [
    random() * width,
    random() * height,
    (24 + random() * 30) * scale,
  ]);
  const inPark = (x: number, y: number): boolean =>
    parks.some(([px, py, r]) => ((x - px) / r) ** 2 + ((y - py) / (r * 0.6)) ** 2 < 1 + Math.sin(x / 7) * 0.08);
  // 1 at the middle of a place, 0 from 46 pixels beside it or 28 above and below; without places,
  // 0 everywhere.
  const light = (x: number, y: number): number =>
    Math.max(0, ...places.map(([u, v]) => 1 - Math.hypot((x - u * width) / 46, (y - v * height) / 28)));

  // Ground and water
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      // Water and bank are tested before parks, so a park that reaches the river does not cover
      // it.
      const depth = shore(x, y);
      if (depth < 0) {
        const wave = (x + Math.round(Math.sin(y / 9) * 6)) % 46 < 7 && y % 11 === 0;
        put(picture, x, y, depth > -2 ? WATER[0] : wave ? WATER[2] : WATER[1]);
      } else if (depth < 2) put(picture, x, y, BANK);
      else if (inPark(x, y)) put(picture, x, y, PARK);
      else put(picture, x, y, ground(x, y, urban(x, y)));
    }

  // Small streets end at the fields; main roads bend a little and have lamps.
  const besideStreet = new Uint8Array(width * height);
  const lamps: Spot[] = [];
  streets.forEach(([[ax, ay], [bx, by]], i) => {
    // About one step for each pixel of length, so the painted squares overlap and leave no holes.
    const steps = Math.round(Math.hypot(bx - ax, by - ay));
    const great = i % 3 === 1;
    const half = great ? 2 : 1;
    for (let step = 0; step <= steps; step++) {
      const share = step / steps;
      const bend = great ? Math.sin(share * 9 + i) * 14 * scale : 0;
      const along = Math.abs(bx - ax) > Math.abs(by - ay);
      const x = Math.round(ax + (bx - ax) * share + (along ? 0 : bend));
      const y = Math.round(ay + (by - ay) * share + (along ? bend : 0));
      const built = urban(x, y);
      if (!great && built < 0.2) continue;
      fill(picture, x - half, y - half, half * 2 + 1, half * 2 + 1, great ? HIGHWAY : ROAD);
      // Collected now and painted after the loop, since a later street would cover them.
      if (great && step % 16 === 0 && built > 0.15) lamps.push([x, y]);
      for (let row = Math.max(0, y - 7); row < Math.min(height, y + 10); row++)
        besideStreet.fill(1, row * width + Math.max(0, x - 7), row * width + Math.min(width, x + 8));
    }
  });
  for (const [x, y] of lamps) fill(picture, x, y, 2, 2, LAMP);

  // Houses stand closer and higher towards the middle.
  for (let row = 4; row < height; row += 10)
    for (let column = 0; column < width; column += 14) {
      const [x, y] = [Math.round(column + (row % 2) * 7 + random() * 5), Math.round(row + random() * 4)];
      const built = urban(x, y);
      if (shore(x, y) < 9 || besideStreet[y * width + x]) continue;
      if (inPark(x, y) || built < 0.18) {
        if (random() < (built < 0.18 ? 0.1 : 0.6)) tree(picture, x, y, 2 + Math.round(random()));
        continue;
      }
      const lit = light(x, y);
      // A lit place skips the draw, so moving a place also changes houses painted later. The
      // chance to build grows from about 0.46 at the edge to 0.95 in the middle.
      if (lit > 0.5 || random() > 0.35 + built * 0.6) continue;
      const core = Math.max(0, 1 - Math.hypot((x / width - 0.55) / 0.17, (y / height - 0.45) / 0.17));
      const tower = random() < core * 0.7;
      house(
        picture,
        x,
        y,
        tower ? 5 : 3 + Math.floor(random() * 3),
        Math.round(3 + random() * 4 + (tower ? 10 + random() * 30 * core : 0)),
        ROOFS[Math.floor(random() * ROOFS.length)]![2],
        random(),
      );
    }

  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const lit = light(x, y);
      if (lit) put(picture, x, y, mix(colorAt(picture, x, y), LAMP, lit * 0.5));
    }
  return picture;
}

/** Blocks of the city, or fields with their dikes. */
function ground(x: number, y: number, built: number): number {
  // The sum lies between 0 and 4, and 0.74 keeps it below 3, the number of colours.
  if (built > 0.18) return CITY[Math.floor((Math.sin(x / 83) + Math.cos(y / 61) + 2) * 0.74)]!;
  const [column, row] = [Math.floor((x + y * 0.3) / 46), Math.floor((y - x * 0.08) / 24)];
  // The second term can be negative near the top, hence the added 24. The colour index needs
  // `Math.abs` for the same reason: at x 20, y 0 the row is -1, and -13 becomes colour 3.
  const dike = (x + y * 0.3) % 46 < 1.5 || (((y - x * 0.08) % 24) + 24) % 24 < 1;
  const field = FIELDS[Math.abs(column * 7 + row * 13) % FIELDS.length]!;
  return dike ? mix(field, 0x9a9468, 0.35) : y % 4 === 0 ? mix(field, DUSK, 0.12) : field;
}

function tree(to: Raster, cx: number, cy: number, r: number): void {
  for (let y = -r; y <= r; y++)
    for (let x = -r; x <= r; x++)
      if (x * x + y * y <= r * r) put(to, cx + x, cy + y, mix(of.leaf[x + y < 0 ? 2 : 1]!, DUSK, 0.35));
}

/** A tiny house: roof, lit wall and dark wall, with a lamp in some windows. */
function house(to: Raster, x: number, y: number, half: number, tall: number, color: number, own: number): void {
  const roof = mix(color, DUSK, 0.42);
  const [wall, shade, dark] = [mix(0x777b90, roof, 0.3), mix(0x3b4160, roof, 0.2), mix(roof, 0x10182a, 0.3)];
  for (let u = -half; u <= half; u++) {
    // The foot rises one pixel for two columns away from the middle, so the house shows a corner
    // to the front.
    const foot = y - Math.floor(Math.abs(u) / 2);
    fill(to, x + u, foot - tall, 1, tall + 1, u < 0 ? shade : wall);
    const reach = half - Math.abs(u);
    fill(to, x + u, foot - tall - reach, 1, reach + 1, u < 0 ? dark : roof);
  }
  // One number for the house decides its windows, so tall houses need no extra draws. With `own`
  // 0, heights 3 and 7 are lit and 11 is dark.
  for (let v = 3; v < tall; v += 4) if ((own * 97 + v) % 3 < 1.2) fill(to, x + 1 + (v % 2), y - v - 1, 1, 2, 0xffd07a);
}
