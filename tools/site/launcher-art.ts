import { INK } from '../../art/kit/color.ts';
import { light } from '../../art/kit/palette.ts';
import { enlarge, fill, put, raster, type Raster } from '../../art/kit/raster.ts';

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

/** The program's icon, a lit V in front of the city at night: 16 pixels wide, enlarged `times` times. */
export function brandIcon(times = 16): Raster {
  const icon = raster(16, 16);
  for (let y = 0; y < 16; y++) fill(icon, y === 0 || y === 15 ? 1 : 0, y, y === 0 || y === 15 ? 14 : 16, 1, 0x1a2342);
  stamp(icon, BRAND, 2, 4, light.warm[2]);
  return enlarge(icon, times);
}

export function playIcon(): Raster {
  const icon = raster(12, 12);
  stamp(icon, PLAY, 3, 2, INK);
  return enlarge(icon, 8);
}

function stamp(to: Raster, rows: readonly string[], left: number, top: number, color: number): void {
  rows.forEach((row, y) => [...row].forEach((cell, x) => cell === '#' && put(to, left + x, top + y, color)));
}
