import { chance } from '../../art/kit/chance.ts';
import { INK, mix } from '../../art/kit/color.ts';
import { light, of } from '../../art/kit/palette.ts';
import { colorAt, enlarge, fill, put, raster, type Raster } from '../../art/kit/raster.ts';

const WIDTH = 400;
const HEIGHT = 250;
const STREET = 196;
const LAMPS = [176, 262, 348];

/** The launcher's backdrop: a street under a sky-train line, in the rain, with somebody still at home. */
export function bangkokRain(): Raster {
  const picture = raster(WIDTH, HEIGHT);
  for (let y = 0; y < STREET; y++) fill(picture, 0, y, WIDTH, 1, mix(0x0b1020, 0x2b2f55, (y / STREET) ** 1.6));
  skyline(picture, 'far', 70, 0x1a2040, 0.12);
  skyline(picture, 'middle', 108, 0x151a33, 0.2);
  shophouses(picture);
  skyTrain(picture);
  street(picture);
  for (const x of LAMPS) lamp(picture, x);
  rain(picture);
  return enlarge(picture, 3);
}

function skyline(to: Raster, name: string, top: number, color: number, lit: number): void {
  const next = chance(`skyline ${name}`);
  for (let x = -4; x < WIDTH;) {
    const width = 14 + Math.floor(next() * 24);
    const roof = top + Math.floor(next() * 52);
    fill(to, x, roof, width, STREET - roof, color);
    if (next() < 0.35) fill(to, x + Math.floor(width / 2), roof - 12, 1, 12, color);
    for (let y = roof + 5; y < STREET; y += 6) {
      for (let column = x + 3; column < x + width - 3; column += 4) {
        if (next() < lit) fill(to, column, y, 2, 3, next() < 0.7 ? 0x8a6a3a : 0x4f7f8f);
      }
    }
    x += width + Math.floor(next() * 4);
  }
}

/** Narrow houses with shutters down; behind a few windows somebody has left the light on. */
function shophouses(to: Raster): void {
  const next = chance('shophouses');
  const walls = [of.brick, of.teal, of.umber, of.navy, of.plum, of.concrete];
  const signs = [light.coral, light.jade, light.cool, light.warm];
  for (let x = 0, house = 0; x < WIDTH; house += 1) {
    const width = 30 + Math.floor(next() * 10);
    const roof = 128 + Math.floor(next() * 16);
    const [line, dark] = walls[house % walls.length]!;
    const wall = mix(dark, INK, 0.45);
    fill(to, x, roof, width, STREET - roof, wall);
    fill(to, x, roof, width, 2, mix(dark, INK, 0.15));
    fill(to, x + width - 1, roof, 1, STREET - roof, line);
    for (let y = roof + 8; y < STREET - 26; y += 15) {
      for (const at of [5, Math.floor(width / 2) + 2]) {
        const lit = next() < 0.3;
        fill(to, x + at, y, 9, 8, lit ? 0xd9a14a : mix(wall, INK, 0.5));
        if (lit) fill(to, x + at, y + 5, 9, 3, 0xa9702f);
        fill(to, x + at + 4, y, 1, 8, line);
      }
    }
    for (let y = STREET - 20; y < STREET; y += 3) fill(to, x + 3, y, width - 6, 2, mix(of.iron[1], INK, 0.35));
    if (next() < 0.6) {
      const glow = signs[house % signs.length]![2];
      fill(to, x + 4, STREET - 30, width - 9, 7, mix(glow, INK, 0.25));
      fill(to, x + 6, STREET - 28, width - 13, 1, glow);
    }
    x += width;
  }
}

function skyTrain(to: Raster): void {
  const beam = mix(of.concrete[1], INK, 0.35);
  fill(to, 0, 112, WIDTH, 9, beam);
  fill(to, 0, 112, WIDTH, 1, mix(beam, 0xffffff, 0.18));
  for (let x = 30; x < WIDTH; x += 86) fill(to, x, 121, 10, STREET - 121, mix(beam, INK, 0.2));
  fill(to, 214, 97, 118, 15, 0xa9b2bf);
  fill(to, 214, 107, 118, 3, of.brick[2]);
  for (let x = 219; x < 328; x += 11) fill(to, x, 100, 8, 5, light.lamp[2]);
  fill(to, 332, 103, 3, 4, light.paper[2]);
}

/** The wet road gives the houses back, upside down and dim. */
function street(to: Raster): void {
  for (let y = STREET; y < HEIGHT; y++) {
    const depth = y - STREET;
    for (let x = 0; x < WIDTH; x++) {
      const from = STREET - 1 - Math.floor(depth * 1.4);
      const wave = Math.round(Math.sin(y * 0.9 + x * 0.05) * 1.5);
      const seen = colorAt(to, Math.max(0, Math.min(WIDTH - 1, x + wave)), from);
      put(to, x, y, mix(0x10152a, seen, 0.42 - depth / 220));
    }
  }
  fill(to, 0, STREET, WIDTH, 2, 0x3a4058);
}

function lamp(to: Raster, x: number): void {
  for (let y = 152; y < HEIGHT; y++) {
    const reach = Math.floor((y - 148) * 0.55);
    for (let at = x - reach; at <= x + reach; at++) {
      const strength = 70 * (1 - Math.abs(at - x) / (reach + 1)) * (1 - (y - 148) / 140);
      if (strength > 0) put(to, at, y, light.warm[2], strength);
    }
  }
  fill(to, x + 9, 150, 2, STREET - 150, INK);
  fill(to, x - 2, 149, 13, 2, INK);
  fill(to, x - 3, 151, 7, 2, light.lamp[2]);
}

function rain(to: Raster): void {
  const next = chance('rain');
  for (let drop = 0; drop < 420; drop++) {
    const x = Math.floor(next() * WIDTH);
    const y = Math.floor(next() * HEIGHT);
    const length = 3 + Math.floor(next() * 6);
    for (let at = 0; at < length; at++) put(to, x - Math.floor(at / 3), y + at, 0xa9c4dc, 46);
  }
}

const BRAND = [
  '..#......#..',
  '..##....##..',
  '..##....##..',
  '...##..##...',
  '...##..##...',
  '....####....',
  '....####....',
  '.....##.....',
];
const PLAY = ['##......', '####....', '######..', '########', '########', '######..', '####....', '##......'];

/** A lamp-lit V over the city's night. */
export function brandIcon(): Raster {
  const icon = raster(16, 16);
  for (let y = 0; y < 16; y++) fill(icon, y === 0 || y === 15 ? 1 : 0, y, y === 0 || y === 15 ? 14 : 16, 1, 0x1a2342);
  stamp(icon, BRAND, 2, 4, light.warm[2]);
  return enlarge(icon, 16);
}

export function playIcon(): Raster {
  const icon = raster(12, 12);
  stamp(icon, PLAY, 3, 2, INK);
  return enlarge(icon, 8);
}

function stamp(to: Raster, rows: readonly string[], left: number, top: number, color: number): void {
  rows.forEach((row, y) => [...row].forEach((cell, x) => cell === '#' && put(to, left + x, top + y, color)));
}
