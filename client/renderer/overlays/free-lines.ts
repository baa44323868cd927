import type { Point } from '../../../shared/types/world.ts';
import type { Box } from './nameplate-layout.ts';

const GAP = 2;
/** Farther from its place nobody would know what a text belongs to. */
const FARTHEST = 64;
const HERE: Point = { x: 0, y: 0 };

const meet = (a: Box, b: Box, gap = GAP): boolean =>
  a.x < b.x + b.width + gap && b.x < a.x + a.width + gap && a.y < b.y + b.height + gap && b.y < a.y + a.height + gap;

/** Room for the words beside places: those give way to whatever is taken, and to each other. */
export class FreeLines {
  private readonly taken: Box[];

  constructor(taken: readonly Box[]) {
    this.taken = [...taken];
  }

  /** How far the words move to cover nothing. Without any room near their place they are left out. */
  take(words: Box): Point | undefined {
    const moved = ({ x, y }: Point): Box => ({ ...words, x: words.x + x, y: words.y + y });
    const near = this.taken.filter((other) => meet(words, other, FARTHEST));
    const isFree = (by: Point): boolean => !near.some((other) => meet(moved(by), other));
    const by = isFree(HERE) ? HERE : waysOut(words, near).find(isFree);
    if (by) this.taken.push(moved(by));
    return by;
  }
}

/** Along the edges of what is near, the shortest way first. */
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
