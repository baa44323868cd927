/*
 * Paints walls and what is set into them, and supplies patterns for roofs and cloth. plaster,
 * bricks, corrugated and planks create a panel; window, shutter, door, band and overgrow then
 * paint onto an existing one, so the order of calls decides what covers what. On walls v counts
 * upwards from the ground. tiles, tin, striped and plain instead return a function that is asked
 * cell by cell for a ramp and a shift in brightness.
 */
import { glow, mix, ramp, type Ramp } from '../kit/color.ts';
import { chance } from '../kit/chance.ts';
import { light, of } from '../kit/palette.ts';
import { Panel, type Swatch } from './panel.ts';

/** Wall materials and the things that are set into walls. */

const GRIME = ramp(0x5b5a52);
const DARK = glow(0x151a2b);
const GLASS = ramp(0x2f4660);

export function plaster(w: number, h: number, tone: Ramp, seed = 1): Panel {
  const panel = new Panel(w, h, tone);
  const random = chance(`plaster${seed}`);
  panel.shade(0, 0, w, 3, -1);
  // About one streak for 14 cells of width, starting in the upper part. The draws come from one
  // sequence, so an extra one would move all the later marks.
  for (let i = 0; i < w / 14; i++) {
    const u = random() * w;
    panel.shade(u, h - 4 - random() * h * 0.3, 1 + random() * 2, 4 + random() * h * 0.25, -1);
  }
  for (let i = 0; i < w / 30; i++) {
    const [u, v] = [random() * w, random() * h * 0.7];
    panel.rect(u, v, 4 + random() * 5, 2, ramp(0xa0644c)).rect(u + 1, v + 2, 3 + random() * 3, 1, ramp(0xa0644c));
  }
  return panel;
}

export function bricks(w: number, h: number, tone: Ramp): Panel {
  const panel = new Panel(w, h, tone);
  for (let v = 0; v < h; v += 4) {
    panel.shade(0, v, w, 1, -1);
    // Odd courses start their joints at 4 instead of 0, half a brick along.
    for (let u = (v / 4) % 2 ? 4 : 0; u < w; u += 8) panel.shade(u, v, 1, 4, -1);
  }
  return panel;
}

export function corrugated(w: number, h: number, tone: Ramp, rust = 0, seed = 1): Panel {
  const panel = new Panel(w, h, tone);
  for (let u = 0; u < w; u += 4) panel.shade(u, 0, 1, h, -1).shade(u + 2, 0, 1, h, 1);
  const random = chance(`rust${seed}`);
  for (let i = 0; i < (w * rust) / 8; i++) {
    // Rust starts on a dark groove, a multiple of 4, and is 3 or 7 wide, so it ends just before
    // another. It grows from the bottom or hangs from the top; a rust of 0 gives none.
    const u = Math.floor(random() * (w / 4)) * 4;
    const long = 4 + random() * h * 0.3;
    panel.rect(u, random() > 0.5 ? 0 : h - long, 3 + Math.floor(random() * 2) * 4, long, of.rust, -1);
  }
  return panel;
}

export function planks(w: number, h: number, tone: Ramp, upright = false): Panel {
  const panel = new Panel(w, h, tone);
  // Horizontal boards are 5 high. Only those that start at an odd v, such as 5 and 15, get a light
  // upper edge.
  if (upright) for (let u = 0; u < w; u += 6) panel.shade(u, 0, 1, h, -1);
  else for (let v = 0; v < h; v += 5) panel.shade(0, v, w, 1, -1).shade(0, v + 4, w, 1, v % 2 ? 1 : 0);
  return panel;
}

/**
 * lit outranks broken, which is then ignored, and curtain shows only with lit. boarded works with
 * either. bars counts the panes, not the bars between them.
 */
export interface Opening {
  lit?: Ramp;
  frame?: Ramp;
  bars?: number;
  curtain?: Ramp;
  boarded?: boolean;
  broken?: boolean;
}

/**
 * The frame reaches 2 cells beyond the opening at the sides and below, and 1 above, so
 * neighbouring windows need that much room.
 */
export function window(panel: Panel, u: number, v: number, w: number, h: number, how: Opening = {}): void {
  const frame = how.frame ?? of.umber;
  panel.rect(u - 1, v - 1, w + 2, h + 2, frame, -1).rect(u - 2, v - 2, w + 4, 1, frame, 1);
  if (how.lit) {
    panel
      .rect(u, v, w, h, how.lit)
      .rect(u, v + h - Math.ceil(h / 3), w, Math.ceil(h / 3), glow(mix(how.lit[2], 0x7a3b1c, 0.35)));
    if (how.curtain)
      panel
        .rect(u, v + 1, Math.ceil(w / 4), h - 1, how.curtain)
        .rect(u + w - Math.ceil(w / 4), v + 1, Math.ceil(w / 4), h - 1, how.curtain);
  } else {
    panel.rect(u, v, w, h, how.broken ? DARK : GLASS, -1);
    // Whole glass gets a diagonal reflection from the upper left; broken glass keeps a few
    // splinters in three corners.
    if (!how.broken) for (let i = 0; i < Math.min(w, h) - 2; i++) panel.dot(u + 1 + i, v + h - 2 - i, GLASS, 1);
    else
      for (const [a, b] of [
        [0, 0],
        [1, 0],
        [0, 1],
        [w - 1, h - 1],
        [w - 2, h - 1],
        [w - 1, h - 2],
        [w - 1, 0],
      ] as const)
        panel.dot(u + a, v + b, of.sky, 0);
  }
  // With 4 panes and a width of 44 the bars stand at 11, 22 and 33; the default of 2 gives one in
  // the middle.
  for (let i = 1; i < (how.bars ?? 2); i++) panel.rect(u + (w * i) / (how.bars ?? 2), v, 1, h, frame, -1);
  // Two boards, painted column by column so that they can slant: across the width one rises by 2
  // and the other falls by 2.
  if (how.boarded)
    for (const [a, lean] of [
      [0.15, 1],
      [0.6, -1],
    ] as const)
      for (let x = -2; x < w + 2; x++)
        panel.rect(u + x, v + h * a + (x * lean * 2) / w, 1, 3, of.wood, x === -2 ? -1 : 0);
}

/** The roll-down door of a shophouse; `open` says how far it is raised. */
export function shutter(
  panel: Panel,
  u: number,
  v: number,
  w: number,
  h: number,
  tone: Ramp,
  open = 0,
  inside: Ramp = light.warm,
): void {
  panel.rect(u - 1, v, w + 2, h + 1, of.slate, -1);
  if (open) {
    panel.rect(u, v, w, h * open, inside);
    panel.rect(u, v, w, 3, glow(mix(inside[2], 0x3a2018, 0.6)));
    panel.rect(u, v + h * open - 4, w, 4, glow(mix(inside[2], 0xffffff, 0.25)));
  }
  // The slats start where the opening ends. With h 44 and open 0.5 the inside fills 22 rows and
  // the slats cover rows 22 to 43.
  for (let y = Math.round(h * open); y < h; y++) panel.rect(u, v + y, w, 1, tone, y % 3 === 0 ? -1 : 0);
}

export function door(panel: Panel, u: number, w: number, h: number, tone: Ramp, lit?: Ramp): void {
  panel.rect(u - 1, 0, w + 2, h + 1, tone, -1).rect(u, 0, w, h, lit ?? tone);
  if (!lit) {
    panel.frame(u + 1, 1, w - 2, h / 2 - 1, tone, -1).frame(u + 1, h / 2, w - 2, h / 2 - 1, tone, -1);
    panel.rect(u + w - 3, h * 0.45, 1, 2, light.warm);
  }
}

export function band(panel: Panel, v: number, h: number, tone: Ramp, shift = 0): void {
  panel.rect(0, v, panel.width, h, tone, shift);
}

/** Creepers and damp that come up from the ground or hang from the roof. */
export function overgrow(panel: Panel, share: number, seed: number): void {
  const random = chance(`green${seed}`);
  // share is the number of strands per cell of width: 0.2 on a panel 100 wide gives 20. A strand
  // is at most half the wall high, and skipping about a third of its cells keeps it ragged.
  for (let i = 0; i < panel.width * share; i++) {
    const u = random() * panel.width;
    const hang = random() > 0.45;
    const long = random() * panel.height * 0.5;
    for (let k = 0; k < long; k++) {
      const v = hang ? panel.height - k : k;
      if (random() > 0.35)
        panel.rect(u + Math.sin(k / 3) * 1.6, v, 2, 1, random() > 0.5 ? of.moss : of.olive, random() > 0.7 ? 1 : 0);
    }
  }
  panel.rect(0, 0, panel.width, 1, GRIME, -1);
}

export const tiles =
  (tone: Ramp, ridge: Ramp = tone) =>
  (u: number, v: number): Swatch => {
    if (v < 2) return [ridge, 1];
    const row = Math.floor(v / 5);
    // Odd rows are shifted by 3, half a tile.
    const cell = (Math.floor(u) + (row % 2) * 3) % 6;
    return [tone, v % 5 < 1 ? -1 : cell === 0 ? -1 : 0];
  };

export const tin =
  (tone: Ramp, rust = false) =>
  (u: number, v: number): Swatch => {
    const wave = Math.floor(u) % 4;
    // Rusts one sheet of 11 by 14 in nine, in a fixed pattern without a seed.
    if (rust && (Math.floor(u / 11) * 7 + Math.floor(v / 14) * 5) % 9 === 0) return [of.rust, wave === 0 ? -1 : 0];
    return [tone, wave === 0 ? -1 : wave === 2 ? 1 : 0];
  };

export const striped =
  (a: Ramp, b: Ramp, wide = 6) =>
  (u: number): Swatch => [Math.floor(u / wide) % 2 ? a : b, 0];

export const plain =
  (tone: Ramp, shift = 0) =>
  (): Swatch => [tone, shift];
