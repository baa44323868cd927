/*
 * Supplies the ground tables of the indoor maps, keyed by the map id that `groundLook` looks up.
 * The flat lines and the placed pictures share one set of tile coordinates, so moving a row of
 * bays means moving the pictures in it too. None of these tables has a plot, so `layOutYard` adds
 * nothing for them.
 */
import type { GroundTable, Lines } from './table.ts';

/** The floors of the shelter tower, marked by how people use them. */

const YELLOW = '#d2ad5270';
/**
 * The last two hex digits are opacity: 60 is 96 of 255, about 38%.
 */
const WHITE = '#d0d2ca60';

/**
 * Gives `count` strokes, which enclose one bay fewer. From 3 with a count of 6 they stand at 3,
 * 5.6, 8.2 and so on to 16, and the middle of the first bay is 4.3.
 */
const bays = (from: number, count: number, y: number, toY: number): Lines['lines'] =>
  Array.from({ length: count }, (_, i) => [from + i * 2.6, y, from + i * 2.6, toY]);

const at = (picture: string, ...points: readonly (readonly [x: number, y: number])[]) =>
  points.map(([x, y]) => ({ picture, x, y }));

export const INDOORS: Readonly<Record<string, GroundTable>> = {
  'bangphlat-B1-inside': {
    flat: [
      {
        lines: [...bays(3, 6, 6.4, 9.4), ...bays(3, 6, 12, 15), [3, 9.4, 16, 9.4], [3, 12, 16, 12]],
        colour: YELLOW,
        width: 0.12,
      },
      { lines: [[2, 10.7, 19, 10.7]], colour: WHITE, width: 0.1, dash: 0.7, gap: 0.5 },
    ],
    placed: [...['bay-1', 'bay-2', 'bay-3', 'bay-4'].map((picture, i) => ({ picture, x: 4.3 + i * 2.6, y: 7.6 }))],
  },
  'bangphlat-G-inside': {
    flat: [{ lines: [[3, 15.4, 21, 15.4]], colour: YELLOW, width: 0.14, dash: 0.5, gap: 0.2 }],
    placed: [
      ...at('long', [10.5, 13]),
      ...at('round', [7, 8.4], [20.4, 7]),
      ...at('paper-1', [13, 6.4], [4, 11]),
      ...at('paper-2', [17, 15]),
    ],
  },
  'bangphlat-2-inside': {
    flat: [{ lines: [...bays(3.4, 7, 11.6, 13.6), ...bays(3.4, 7, 15, 17)], colour: WHITE, width: 0.08 }],
    placed: [
      ...at('mat-red', [4.7, 12.6], [12.5, 12.6], [9.9, 16]),
      ...at('mat-blue', [7.3, 12.6], [17.7, 12.6], [4.7, 16], [15.1, 16]),
      ...at('paper-1', [14, 7]),
      ...at('paper-3', [7, 8]),
    ],
  },
  'bangphlat-3-inside': {
    flat: [
      {
        lines: [
          [3, 6.6, 20, 6.6],
          [3, 12, 20, 12],
          [3, 6.6, 3, 12],
          [20, 6.6, 20, 12],
        ],
        colour: '#d0a03c90',
        width: 0.2,
        dash: 0.5,
        gap: 0.5,
      },
    ],
    placed: [...at('work', [6.4, 10.6], [16.6, 10.6]), ...at('paper-2', [15, 14.6])],
  },
  'bangphlat-4-inside': {
    flat: [{ lines: [[2, 12, 19, 12]], colour: '#4f9a8270', width: 0.16 }],
    placed: [...at('rest', [6.2, 9.4], [13, 14.6]), ...at('quiet', [17.4, 13]), ...at('rest', [5.6, 14.8])],
  },
};
