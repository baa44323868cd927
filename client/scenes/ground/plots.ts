/*
 * Turns the blocked plot of one building into pictures: a floor, an enclosure and goods. The
 * table's plot is first merged with what the building's art key overrides, then the three steps
 * run in turn on one shared source of chance. `planOf` paints the floor with the flat marks and
 * sorts the rest by depth among the other standing things.
 */
import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding, MapRecord, Rect } from '../../../shared/types/world.ts';
import { blocked } from '../../../shared/world/world.ts';
import { chanceAt, oneOf } from './chance.ts';
import type { Mark } from './plan.ts';
import type { GroundSheet, MarkFrame } from './sheet.ts';
import { tilesOf } from './survey.ts';
import type { GroundTable, Plot } from './table.ts';

/** Buildings block all of their plot, so plots are fenced and filled to show that. */

export interface Yard {
  flat: Mark[];
  standing: Mark[];
}

export function layOutYard(map: MapRecord, house: MapBuilding, table: GroundTable, { marks }: GroundSheet): Yard {
  const plot = plotOf(house, table);
  if (!plot) return { flat: [], standing: [] };
  const area = house.collision ?? house;
  // Floor, fences and goods draw from this in that order, so an extra draw in an early step can
  // change the picks of the later ones.
  const next = chanceAt(map.id, area.x, area.y);
  const isClosed = (x: number, y: number): boolean => blocked(x, y, map.id);
  const pick = (names: readonly string[], x: number, y: number): Mark => ({ picture: oneOf(names, next), x, y });
  const floor = tilesOf(area).map(({ x, y }) => pick(plot.floor, x + 0.5, y + 0.5));
  return {
    flat: floor,
    standing: [...enclose(map, area, plot, isClosed, pick), ...furnish(area, plot, isClosed, next, marks)],
  };
}

function plotOf({ artKey }: MapBuilding, { plot, plots }: GroundTable): Plot | undefined {
  // The merge is shallow: an override with `goods` replaces the whole list. Without a general
  // `plot`, overrides alone give no yard.
  return plot && { ...plot, ...own(plots ?? {}, artKey) };
}

type Closed = (x: number, y: number) => boolean;
type Pick = (names: readonly string[], x: number, y: number) => Mark;

/** Extent of the pile of goods beside a fence. */
const HEAP = 3;

/** Adds fences at the front and kerbs at the back of a plot, with gaps for paths to doors and for goods. */
function enclose(
  { props }: MapRecord,
  { x, y, w, h }: Rect,
  { house, kerb, fence }: Plot,
  isClosed: Closed,
  pick: Pick,
): Mark[] {
  // For a prop at (10, 8), pieces whose middle lies between 7 and 10 in x and between 5 and 8 in y
  // are left out.
  const isHeaped = (px: number, py: number): boolean =>
    props.some((prop) => px < prop.x && py < prop.y && px > prop.x - HEAP && py > prop.y - HEAP);
  const along = (names: readonly string[], way: 'x' | 'y'): string[] => names.map((name) => `${name}-${way}`);
  const pieces: Mark[] = [];
  const isWall = (px: number, py: number, dx: number, dy: number): boolean =>
    [0.1, 0.5, 0.9].every((share) => isClosed(px + share * dx, py + share * dy)) && !isHeaped(px + dx / 2, py + dy / 2);
  // With wings, the building itself takes up both far sides, where kerbs would lie.
  const hasKerb = 'block' in house;
  for (let i = 0; i < w; i++) {
    if (hasKerb && isWall(x + i, y + 0.1, 1, 0)) pieces.push(pick(along(kerb, 'x'), x + i, y));
    if (isWall(x + i, y + h - 0.1, 1, 0)) pieces.push(pick(along(fence, 'x'), x + i, y + h));
  }
  for (let i = 0; i < h; i++) {
    if (hasKerb && isWall(x + 0.1, y + i, 0, 1)) pieces.push(pick(along(kerb, 'y'), x, y + i));
    if (isWall(x + w - 0.1, y + i, 0, 1)) pieces.push(pick(along(fence, 'y'), x + w, y + i));
  }
  return pieces;
}

/** Fills a plot with things. None may cover the building, or ground outside where people walk. */
function furnish(
  area: Rect,
  { house, goods, full }: Plot,
  isClosed: Closed,
  next: () => number,
  frames: GroundSheet['marks'],
): Mark[] {
  const taken = new Set<string>();
  const placed: Mark[] = [];
  for (const { x, y } of tilesOf(area)) {
    // `full` limits the attempts, not the result: tiles whose picture then doesn't fit stay empty.
    if (!goods.length || next() > full) continue;
    const picture = oneOf(goods, next);
    const frame = frames[picture];
    if (!frame) continue;
    const [, , , , , , across, down] = frame;
    // Sizes are rounded up to whole tiles: 1.4 by 0.8 reserves 2 by 1, and the slack of 0.6 and
    // 0.2 is used below to shift the thing without leaving them.
    const covered = tilesOf({ x, y, w: Math.ceil(across), h: Math.ceil(down) });
    const fits = covered.every(
      (tile) =>
        tile.x < area.x + area.w &&
        tile.y < area.y + area.h &&
        !taken.has(`${tile.x},${tile.y}`) &&
        [0, 0.5, 1].every((u) => [0, 0.5, 1].every((v) => isClosed(tile.x + u, tile.y + v))),
    );
    if (!fits || !isClear(area, house, frame, x, y)) continue;
    for (const tile of covered) taken.add(`${tile.x},${tile.y}`);
    const [slackX, slackY] = [Math.ceil(across) - across, Math.ceil(down) - down];
    placed.push({ picture, x: x + slackX * next(), y: y + slackY * next() });
  }
  return placed;
}

/** Whether a thing covers neither the building nor ground outside. */
function isClear(area: Rect, house: Plot['house'], [, , , , , up]: MarkFrame, x: number, y: number): boolean {
  // One tile back along both axes is 36 pixels up the screen, so this is the ground point that the
  // top of the picture covers. With `up` at 72, a thing at (5, 3) in the plot reaches back to (3,
  // 1).
  const [u, v] = [x - area.x - up / 36, y - area.y - up / 36];
  // Wings run along both far sides, so both must be cleared; past a block, one side is enough.
  if ('wings' in house) return u >= house.wings[0] && v >= house.wings[1];
  return u >= -0.4 && v >= -0.4 && (u >= house.block[0] || v >= house.block[1]);
}
