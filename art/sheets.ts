import { mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { png, readPng } from './kit/png.ts';
import { blit, bounds, crop, fill, raster, type Raster } from './kit/raster.ts';

const CELL = 132;
const COLUMNS = 12;
/** A sheet shows at most this many pictures, in the order of their paths. */
const MOST = 240;

/** Shrinks a picture to the size of a cell by taking every nth pixel. */
function reduced(from: Raster): Raster {
  const step = Math.ceil(Math.max(from.width, from.height) / (CELL - 4));
  const to = raster(from.width / step, from.height / step);
  for (let y = 0; y < to.height; y++)
    for (let x = 0; x < to.width; x++) {
      const i = (Math.min(from.height - 1, y * step) * from.width + Math.min(from.width - 1, x * step)) * 4;
      to.data.set(from.data.subarray(i, i + 4), (y * to.width + x) * 4);
    }
  return to;
}

/** Draws a contact sheet of each folder of art, for reviewing it. Returns the number of folders. */
export function drawSheets(assets: string, to: string): number {
  mkdirSync(to, { recursive: true });
  const folders = readdirSync(assets, { withFileTypes: true }).filter((entry) => entry.isDirectory());
  for (const { name } of folders) {
    const files = readdirSync(join(assets, name), { recursive: true, encoding: 'utf8' })
      .filter((file) => file.endsWith('.png'))
      .sort()
      .slice(0, MOST);
    if (!files.length) continue;
    const sheet = raster(CELL * Math.min(COLUMNS, files.length), CELL * Math.ceil(files.length / COLUMNS));
    fill(sheet, 0, 0, sheet.width, sheet.height, 0x39404f);
    files.forEach((file, i) => {
      const whole = readPng(readFileSync(join(assets, name, file)));
      blit(sheet, reduced(crop(whole, bounds(whole))), (i % COLUMNS) * CELL + 2, Math.floor(i / COLUMNS) * CELL + 2);
    });
    writeFileSync(join(to, `${name}.png`), png(sheet));
  }
  return folders.length;
}
