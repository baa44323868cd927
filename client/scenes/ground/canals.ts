import { type Box, holds, rect } from '../../../shared/districts/footprint.ts';
import { tilesOf } from './survey.ts';
import type { Layer, Lines } from './table.ts';

/** Almost dry canals, which people can wade through and roads cross. */

type Line = Lines['lines'][number];
/** The middle part of a wall. */
const mouth = ([x, y, toX, toY]: Line): Line => {
  const [dx, dy] = [(toX - x) / 4, (toY - y) / 4];
  return [x + dx, y + dy, toX - dx, toY - dy];
};

/** Maximum width of a road between two parts of a canal. */
const WIDEST_ROAD = 6;

interface Bank {
  /** Direction towards the middle of the canal. */
  step: readonly [x: number, y: number];
  line: Line;
  crossing: boolean;
}

export function canals(areas: readonly Box[], water: readonly string[], growth: readonly string[]): Layer[] {
  const beds = areas.map(rect);
  const isWet = (x: number, y: number): boolean => beds.some((bed) => holds(bed, x + 0.5, y + 0.5));
  const tiles = beds.flatMap(tilesOf);

  const banks = (dx: number, dy: number): Bank[] => {
    const rows: Bank[] = [];
    for (const { x, y } of tiles) {
      if (isWet(x + dx, y + dy)) continue;
      const [left, top] = [x + Math.max(0, dx), y + Math.max(0, dy)];
      const [right, bottom] = [left + Math.abs(dy), top + Math.abs(dx)];
      const crossing = Array.from({ length: WIDEST_ROAD }, (_, i) => i + 2).some((i) => isWet(x + dx * i, y + dy * i));
      const before = rows.at(-1);
      const goesOn = before?.crossing === crossing && before.line[2] === left && before.line[3] === top;
      if (goesOn) before.line = [before.line[0], before.line[1], right, bottom];
      else rows.push({ step: [-dx, -dy], line: [left, top, right, bottom], crossing });
    }
    return rows;
  };
  const shifted = (rows: readonly Bank[], by: number): Lines['lines'] =>
    rows.map(({ step: [dx, dy], line: [x, y, toX, toY] }) => [x + dx * by, y + dy * by, toX + dx * by, toY + dy * by]);

  const far = [...banks(0, -1), ...banks(-1, 0)];
  const near = [...banks(0, 1), ...banks(1, 0)];
  const walls = far.filter(({ crossing }) => !crossing);
  const culverts = far.filter(({ crossing }) => crossing);
  const quays = near.filter(({ crossing }) => !crossing);
  return [
    ...areas.map((within) => ({ paved: water, within })),
    // The far wall is visible, with plants below it and its shadow on the water.
    { lines: shifted(walls, 0.55), colour: '#14262670', width: 0.36 },
    { lines: shifted(walls, 0.2), colour: '#7c7e6a', width: 0.4 },
    { lines: shifted(walls, 0.38), colour: '#4b6438', width: 0.1 },
    // Below roads the water flows through low openings in the wall.
    { lines: shifted(culverts, 0.2), colour: '#7c7e6a', width: 0.4 },
    { lines: shifted(culverts, 0.5).map(mouth), colour: '#14262698', width: 0.5 },
    { lines: shifted(culverts, 0.27).map(mouth), colour: '#101a1cd0', width: 0.26 },
    ...areas.map((within): Layer => ({ strewn: growth, on: 'open', every: 4, within })),
    { lines: [...shifted(walls, 0.03), ...shifted(culverts, 0.06)], colour: '#b3b198', width: 0.12 },
    // Wide enough for street lamps.
    { lines: shifted(quays, 0.26), colour: '#86876f', width: 0.52 },
    { lines: shifted(quays, 0.5), colour: '#b3b198', width: 0.08 },
    {
      lines: shifted(
        near.filter(({ crossing }) => crossing),
        0.06,
      ),
      colour: '#b3b198',
      width: 0.14,
    },
  ];
}
