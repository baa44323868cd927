import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { anchorShare } from '../client/renderer/viewport.ts';
import type { Player } from '../origin/simulation/game.ts';
import { worldCycle } from '../shared/world/day-night.ts';
import { MAPS } from '../shared/world/world.ts';
import { shown } from './tour.ts';

/** Compares what a player sees before and after the page was loaded anew. */

/** The part around the figure that is lit at night as well: so many squares, each a sixteenth of the width. */
const [ACROSS, DOWN] = [16, 10];

/** Difference of two squares' colours, all three channels together, that people and light don't make. */
const UNLIKE = 40;
/** Share of the squares that stays alike whoever walks by. Without its ground, a street keeps a third at most. */
const LIKE = 0.6;

type Colour = [red: number, green: number, blue: number];

/** The mean colours of the squares around the player's own figure. */
const squaresOf = (page: Page, mapId: string): Promise<Colour[]> =>
  page.locator('#world').evaluate(
    (canvas: HTMLCanvasElement, { feet, across, down }) => {
      const side = Math.floor(canvas.width / across);
      const [width, height] = [across * side, down * side];
      const top = Math.round(canvas.height * feet - height / 2);
      const { data } = canvas.getContext('2d')!.getImageData(0, top, width, height);
      const squares = Array.from({ length: across * down }, (): Colour => [0, 0, 0]);
      for (let y = 0; y < height; y++)
        for (let x = 0; x < width; x++) {
          const square = squares[Math.floor(y / side) * across + Math.floor(x / side)]!;
          for (const channel of [0, 1, 2] as const) square[channel] += data[4 * (y * width + x) + channel]! / side ** 2;
        }
      return squares;
    },
    { feet: anchorShare(MAPS[mapId] ?? {}, 320, 640), across: ACROSS, down: DOWN },
  );

/** The share of squares that look alike. */
function likeness(before: readonly Colour[], now: readonly Colour[]): number {
  const far = (i: number): number => now[i]!.reduce((sum, value, at) => sum + Math.abs(value - before[i]![at]!), 0);
  return before.filter((_, i) => far(i) < UNLIKE).length / before.length;
}

/** Whatever comes after the first frame takes about as long as the start did, and at least this long. */
const LATE_MS = 4000;

const isNight = (): boolean => worldCycle(Date.now()).night;

/** Has the page loaded anew and fails if the picture isn't what it was, once everything late has come. */
export async function reloadAndCompare(
  page: Page,
  player: Player,
  reload: () => Promise<unknown> = () => page.reload(),
): Promise<void> {
  const { mapId } = player.self;
  const night = isNight();
  const before = await squaresOf(page, mapId);
  const began = Date.now();
  await reload();
  await shown(page, mapId);
  await page.waitForTimeout(Math.max(LATE_MS, Date.now() - began));
  // Day or night has begun in between, and the light is another.
  if (isNight() !== night) return reloadAndCompare(page, player, reload);
  await expect.poll(async () => likeness(before, await squaresOf(page, mapId))).toBeGreaterThan(LIKE);
}
