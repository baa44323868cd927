import type { Point } from '../../../shared/types/world.ts';
import type { Box } from './nameplate-layout.ts';

const GAP = 2;
/** Maximum distance between a text and its place. */
const FARTHEST = 64;
const HERE: Point = { x: 0, y: 0 };

const meet = (a: Box, b: Box, gap = GAP): boolean =>
  a.x < b.x + b.width + gap && b.x < a.x + a.width + gap && a.y < b.y + b.height + gap && b.y < a.y + a.height + gap;

/** Finds free room for words, which must not cover anything or each other. */
export class FreeLines {
  readonly taken: Box[];

  constructor(taken: readonly Box[]) {
    this.taken = [...taken];
  }

  /** The offset to a free place for a text, or nothing if there is none nearby. */
  take(words: Box): Point | undefined {
    const moved = ({ x, y }: Point): Box => ({ ...words, x: words.x + x, y: words.y + y });
    const near = this.taken.filter((other) => meet(words, other, FARTHEST));
    const isFree = (by: Point): boolean => !near.some((other) => meet(moved(by), other));
    const by = isFree(HERE) ? HERE : waysOut(words, near).find(isFree);
    if (by) this.taken.push(moved(by));
    return by;
  }
}

/** Possible offsets along the edges of nearby boxes, the shortest first. */
function waysOut(words: Box, near: readonly Box[]): Point[] {
  const along = (from: 'x' | 'y', length: 'width' | 'height'): number[] => [
    0,
    ...near
      .flatMap((other) => [other[from] - words[length] - GAP, other[from] + other[length] + GAP])
      .map((place) => place - words[from])
      .filter((by) => Math.abs(by) <= FARTHEST),
  ];
  const down = along('y', 'height');
  return along('x', 'width')
    .flatMap((x) => down.map((y) => ({ x, y })))
    .sort((a, b) => Math.hypot(a.x, a.y) - Math.hypot(b.x, b.y));
}
