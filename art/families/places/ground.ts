/*
 * Packs the ground marks of a district into one sheet and writes a generated table of where they
 * are on it. For a district, draw makes the marks, lights those that need it, adds them to an
 * atlas and files the result. bind then writes the sheets and positions of the drawn districts as
 * one typed module.
 */
import type { FrameRecord } from '../../../client/renderer/art-formats.ts';
import { EAST_SHEETS } from '../../ground/east.ts';
import { INDOOR_SHEETS } from '../../ground/indoors.ts';
import type { GroundMark, Marks } from '../../ground/mark.ts';
import { WEST_SHEETS } from '../../ground/west.ts';
import { Atlas } from '../../kit/atlas.ts';
import { family } from '../../kit/output.ts';
import { filed } from '../../kit/record.ts';
import { sunlit } from '../../places/ground.ts';

/** Marks painted onto the ground: a sheet for each district, and a table of their positions on it. */

const SHEETS: Record<string, Marks> = { ...WEST_SHEETS, ...EAST_SHEETS, ...INDOOR_SHEETS };
const WIDTH = 1024;

interface Sheet {
  sheet: FrameRecord;
  marks: Record<string, readonly number[]>;
}

const rounded = (value: number): number => Math.round(value * 100) / 100;

export default family<Sheet>({
  parts: Object.keys(SHEETS),
  draw(name, out) {
    // A district counts as indoors if it has an entry in INDOOR_SHEETS. Outdoors, marks that lie
    // flat get the same sunlight as the terrain under them.
    const outdoors = !INDOOR_SHEETS[name];
    const drawn = Object.entries(SHEETS[name]!).map(([mark, draw]): [string, GroundMark] => {
      const made = draw();
      return [mark, outdoors && made.lies ? { ...made, picture: sunlit(made.picture) } : made];
    });
    // Taller marks are added first, so marks of similar height follow each other in the atlas.
    const atlas = new Atlas(WIDTH);
    const places = drawn
      .sort(([, a], [, b]) => b.picture.height - a.picture.height)
      .map(
        ([mark, { picture, pivot, size }]) => [mark, [...atlas.add(picture), ...pivot, ...size.map(rounded)]] as const,
      );
    return { sheet: filed(out, `ground-marks-v1/${name}.png`, atlas.draw()), marks: Object.fromEntries(places) };
  },
  bind(sheets, out) {
    // The eight numbers of a mark are its place in the atlas, then its pivot, then its size. Their
    // order is set in draw, and readers of the table depend on it.
    const frame = `readonly [${Array(8).fill('number').join(', ')}]`;
    const type = `Record<string, { sheet: FrameRecord; marks: Record<string, ${frame}> }>`;
    out.module('client/scenes/ground/ground-sheets.gen.ts', 'GROUND_SHEETS', sheets, type);
  },
});
