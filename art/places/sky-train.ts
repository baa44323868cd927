import { light, of } from '../kit/palette.ts';
import { Panel } from './panel.ts';
import { Site, TILE } from './site.ts';

/** One span of the line, in tiles. */
export const SPAN = 6;

const LENGTH = SPAN * TILE;
const WIDTH = TILE * 1.4;
const HIGH = 138;

/** A span of the line above the streets on its pier, with or without a lit carriage on it. */
export function skyTrain(carriage: boolean): Site {
  const site = new Site(LENGTH, WIDTH, HIGH + 72, 10);
  site.box(LENGTH / 2 - 12, 12, 0, 24, 24, HIGH, of.concrete);
  site.box(0, 0, HIGH, LENGTH, WIDTH, 12, of.concrete);
  site.box(0, WIDTH - 3, HIGH + 12, LENGTH, 3, 7, of.steel);
  if (!carriage) return site;
  const side = new Panel(LENGTH - 4, 34, of.silver);
  side.rect(0, 5, LENGTH - 4, 4, of.coral).rect(0, 30, LENGTH - 4, 4, of.steel);
  for (let u = 8; u < LENGTH - 20; u += 20) side.rect(u, 13, 14, 12, light.lamp);
  site.box(2, 8, HIGH + 15, LENGTH - 4, 28, 34, { left: side, right: of.silver, top: of.steel });
  return site;
}
