/*
 * Collects pictures as they are written and then packs them onto sheets of a fixed width. Callers
 * draw through `noting`, which passes each picture on and remembers it, and call `sheets`
 * afterwards, since it packs just what has been noted by then. Each page maps a picture's path to
 * its rectangle and to the digest of the single picture, not of the sheet.
 */
import type { SpriteSheetPage } from '../../client/renderer/art-formats.ts';
import type { Filed, Output } from './output.ts';
import { blit, raster, type Raster } from './raster.ts';

export interface SheetFrame {
  frame: { path: string; sha256: string };
  picture: Raster;
}

/** Wraps an output to remember its pictures; `sheets` packs them onto sprite sheets. */
export function sheeted(out: Output): { noting: Output; sheets(name: string): SpriteSheetPage[] } {
  const drawn: SheetFrame[] = [];
  const picture = (path: string, shown: Raster): Filed => {
    const frame = out.picture(path, shown);
    drawn.push({ frame, picture: shown });
    return frame;
  };
  // The sheets go to `out` itself, so they aren't noted as pictures.
  return {
    noting: Object.assign(Object.create(out) as Output, { picture }),
    sheets: (name) => packSheets(name, drawn, out),
  };
}

const MAX_SHEET = 2048;
/** Eight frames of a figure side by side, with their gaps. */
const SHEET_WIDTH = 1543;

/** Packs pictures onto few sheets, tallest first, so that a page requests one file instead of hundreds. */
export function packSheets(name: string, pictures: readonly SheetFrame[], out: Output): SpriteSheetPage[] {
  // Pictures too large for a sheet are left out; the filtered copy also keeps the sort from
  // reordering the caller's list.
  const frames = pictures
    .filter(({ picture }) => picture.width <= SHEET_WIDTH && picture.height <= MAX_SHEET)
    .sort((a, b) => b.picture.height - a.picture.height);
  const pages: { frames: SheetFrame[]; places: [number, number][]; height: number }[] = [];
  let [x, y, row] = [0, 0, 0];
  for (const entry of frames) {
    const { width, height } = entry.picture;
    // After a row 100 high at y = 0, the next starts at y = 101.
    if (x + width > SHEET_WIDTH) [x, y, row] = [0, y + row + 1, 0];
    if (!pages.length || y + height > MAX_SHEET) {
      pages.push({ frames: [], places: [], height: 0 });
      [x, y, row] = [0, 0, 0];
    }
    const page = pages.at(-1)!;
    page.frames.push(entry);
    page.places.push([x, y]);
    page.height = Math.max(page.height, y + height);
    x += width + 1;
    row = Math.max(row, height);
  }
  return pages.map((page, i) => {
    const sheet = raster(SHEET_WIDTH, page.height);
    page.frames.forEach(({ picture }, k) => blit(sheet, picture, ...page.places[k]!));
    return {
      sheet: { ...out.picture(`${name}-${i}.png`, sheet), width: sheet.width, height: sheet.height },
      frames: Object.fromEntries(
        page.frames.map(({ frame, picture }, k) => [
          frame.path,
          { rect: [...page.places[k]!, picture.width, picture.height], sha256: frame.sha256 },
        ]),
      ),
    };
  });
}
