/*
 * Checks drawn art and sound against the numbers that other code relies on. Several tests let a
 * family draw into a shared temporary folder and then read the PNG back to look at single pixels,
 * so `drawn` has to run before `picture`. The others compare placement tables, or pictures and
 * sound made in memory. Many collect their faults in a list and expect it to be empty, so a
 * failure names the culprits.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { furnishingsOf } from '../client/scenes/rooms/furnishing-plan.ts';
import { MEASURED_WEAPONS } from '../shared/items/held-things.ts';
import { ITEMS } from '../shared/items/rules.ts';
import { FACTORY_DOOR_ART } from '../shared/story/factory-story-placement.ts';
import { blocked, MAPS } from '../shared/world/world.ts';
import activities from './families/people/activities.ts';
import expansion from './families/places/expansion.ts';
import icons from './families/page/icons.ts';
import vehicles from './families/places/vehicles.ts';
import { FURNISHINGS } from './places/furnishings.ts';
import { blue, green, red } from './kit/color.ts';
import { Output, type Family } from './kit/output.ts';
import { movingPng, png, readPng } from './kit/png.ts';
import { alphaAt, colorAt, raster, type Raster } from './kit/raster.ts';
import { of } from './kit/palette.ts';
import { carriedBag } from './people/rig/rig-bags.ts';
import { WARDROBE } from './people/rig/rig-wardrobe.ts';
import { weaponPicture } from './people/rig/rig-weapons.ts';
import { Synth } from './sound/synth.ts';

const folder = mkdtempSync(join(tmpdir(), 'art-'));
const out = new Output(folder, folder);
afterAll(() => rmSync(folder, { recursive: true }));

const drawn = <Part>(family: Family<Part>, part: string): Part => family.draw(part, out);
/**
 * Families return paths as the page uses them. Without the `/assets/` prefix they lead to the file
 * in the temporary folder, and a path that lacks the prefix is used as it is.
 */
const picture = (path: string): Raster => readPng(readFileSync(join(folder, path.replace('/assets/', ''))));

test('a picture is read as it was written, with few colours and with many', () => {
  for (const colors of [5, 4000]) {
    const from = raster(90, 70);
    // Alpha stays 255, the other channels follow a repeating pattern. With 5 the first pixel is 0,
    // 4, 3 and the picture has five colours in all; with 4000 the channels spread over far more
    // values.
    for (let i = 0; i < from.data.length; i++) from.data[i] = i % 4 === 3 ? 255 : ((i * 7919) % colors) % 256;
    expect(readPng(png(from)).data).toEqual(from.data);
    // The second frame is blank, so this also proves that the reader returns the first frame of a
    // moving picture.
    expect(readPng(movingPng([from, raster(90, 70)], 100)).data).toEqual(from.data);
  }
});

test('story doors stand on the painted doors of their houses', () => {
  for (const { sprite, crop, door } of Object.values(FACTORY_DOOR_ART)) {
    const record = drawn(expansion, sprite) as { path: string; crop: number[] };
    // The door's position is measured in the cropped picture. If the crop changes, the position
    // has to be measured again.
    expect(record.crop).toEqual(crop);
    const house = picture(record.path);
    // Rows count downwards, so these are the points 8 and 30 pixels above the foot of the door.
    // Both must be fully opaque.
    expect([8, 30].map((up) => alphaAt(house, door[0], door[1] - up))).toEqual([255, 255]);
  }
});

test('every furnishing is drawn, and those of the halls and the canal stand where nobody walks', () => {
  // `expansion` is here a property of the map and hides the imported family of that name.
  const faults = Object.values(MAPS).flatMap(({ id, expansion, canal77, buildings }) => {
    const placed = furnishingsOf(id);
    // Buildings can be furnishings too: a sprite `furnishing.bench` yields the piece `bench`, and
    // other sprites yield nothing.
    const built = buildings.flatMap(({ sprite }) => /^furnishing\.(.+)/.exec(sprite ?? '')?.[1] ?? []);
    const undrawn = [...placed.map(({ piece }) => piece), ...built].filter((piece) => !FURNISHINGS[piece]);
    // The middle of the tile is tested, hence the half. Maps with neither of the two properties
    // are exempt.
    const inTheWay = placed.filter(({ x, y }) => (expansion || canal77) && !blocked(x + 0.5, y + 0.5, id));
    return [...undrawn, ...inTheWay].map((fault) => [id, fault]);
  });
  expect(faults).toEqual([]);
});

/** The painter looks for the tip of the rod in the picture, and erases the line below it. */
test('every moment of fishing shows the tip of the rod', () => {
  // Called for the sheet it writes; the result isn't needed.
  drawn(activities, 'fish');
  const sheet = picture('player-fishing-v1/sheet.png');
  const tip = (cell: number): boolean => {
    // The sheet has eight cells in a row, each 240 by 192 pixels. Cell 10 starts at 480, 192.
    const [left, top] = [(cell % 8) * 240, Math.floor(cell / 8) * 192];
    // Searched from the right edge inwards, and not beyond column 140 or outside rows 20 to 109. A
    // rod drawn elsewhere counts as missing.
    for (let x = 239; x >= 140; x--)
      for (let y = 20; y < 110; y++) {
        const color = colorAt(sheet, left + x, top + y);
        const [r, g, b] = [red(color), green(color), blue(color)];
        // A brown of the rod: 120, 90, 50 passes, as 120 > 99 and 90 > 70. A grey fails, as its
        // red doesn't exceed its green.
        if (alphaAt(sheet, left + x, top + y) && r > 70 && g > 45 && r > 1.1 * g && g > 1.4 * b) return true;
      }
    return false;
  };
  expect(Array.from({ length: 80 }, (_, i) => i).filter((cell) => !tip(cell))).toEqual([]);
}, 120_000);

/** The painter finds the windscreen by its blue, and draws the driver behind it. */
test('the car has a windscreen where its driver sits', () => {
  // The number is the column of the driver's head in the picture for that direction.
  for (const [way, head] of [
    ['east', 139],
    ['south', 120],
    ['south-west', 120],
    ['south-east', 128],
  ] as const) {
    const { car } = drawn(vehicles, way).frames as unknown as { car: { path: string } };
    const shown = picture(car.path);
    let [glass, left, right] = [0, Infinity, 0];
    for (let y = 0; y < shown.height; y++)
      for (let x = 0; x < shown.width; x++) {
        const color = colorAt(shown, x, y);
        // Glass must be clearly bluer than red and about as blue as green. The colour 80, 130, 140
        // counts, because 140 exceeds the largest limit, 127.4.
        if (!alphaAt(shown, x, y) || blue(color) <= Math.max(1.25 * red(color), 0.98 * green(color), 90)) continue;
        [glass, left, right] = [glass + 1, Math.min(left, x), Math.max(right, x)];
      }
    expect(glass).toBeGreaterThan(250);
    // The glass has to reach past the head on both sides. For a head at 139 it starts left of 123
    // and ends right of 155.
    expect(left < head - 16 && right > head + 16).toBe(true);
  }
});

test('weapons whose length the page knows are drawn that long: none is squeezed or blurred in the hand', () => {
  for (const [id, { length, family }] of Object.entries(MEASURED_WEAPONS)) {
    // Pistols are measured across and the other weapons upwards. One pixel of difference is
    // allowed.
    const { width, height } = weaponPicture(id);
    expect(Math.abs((family === 'pistol' ? width : height) - length), id).toBeLessThanOrEqual(1);
  }
});

test('every item has its icon', () => {
  const known = Object.assign({}, ...icons.parts.map((part) => drawn(icons, part))) as Record<string, string>;
  expect(Object.keys(ITEMS).filter((id) => !known[id])).toEqual([]);
});

test('strings are in tune, high and low', () => {
  for (const hz of [130.8, 261.6, 523.3]) {
    // The first 2000 samples are skipped, so the attack of the string doesn't disturb the
    // measurement.
    const clip = new Synth(16_000).pluck(hz, 1.6, 0.4).slice(2000, 7000);
    // Likeness of the sound to itself `lag` samples later. Lags are fractions, so the later value
    // is interpolated between two neighbouring samples.
    const alike = (lag: number): number => {
      const [whole, part] = [Math.floor(lag), lag % 1];
      let sum = 0;
      for (let i = 0; i < 2500; i++) sum += clip[i]! * (clip[i + whole]! * (1 - part) + clip[i + whole + 1]! * part);
      return sum;
    };
    // Eight periods are compared at once for precision. At 523.3 Hz one period is about 30.6
    // samples, where an error of one sample is 56 cents; over eight periods it is 7.
    const period = (8 * 16_000) / hz;
    // From 95 to about 105 percent of the expected lag. The lags for seven or nine periods lie
    // 12.5 percent away, so they can't be mistaken for the right one.
    const lags = Array.from({ length: 400 }, (_, i) => period * (0.95 + i * 0.00025));
    const best = lags.reduce((a, b) => (alike(b) > alike(a) ? b : a));
    // In cents, of which a semitone has 100.
    expect(Math.abs(1200 * Math.log2(period / best))).toBeLessThan(12);
  }
});

/** In views from the front, the page shows only the right edge of the picture. */
test('a bag has one colour from the back and from the front', () => {
  for (const id of ['backpack', 'medicalBag', 'silentBag', 'fashion:canvasBag']) {
    const wear = WARDROBE[id]!;
    // The third shade of the bag's ramp is the one expected at both sample points.
    const [, , cloth] = of[wear.back![1]];
    const [back, front] = [carriedBag(id, 'north', wear), carriedBag(id, 'south-east', wear)];
    expect(colorAt(back, back.width >> 1, Math.floor(0.88 * back.height)), id).toBe(cloth);
    expect(colorAt(front, Math.floor(0.8 * front.width), front.height >> 1), id).toBe(cloth);
  }
});
