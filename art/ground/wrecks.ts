/*
 * Models broken vehicles and a food cart from a few boxes with painted faces. The helpers paint a
 * `Panel` in place and hand it back, so their calls can be nested; the callbacks then put the
 * panels on boxes in a `Site`. A box takes x, y, z, width, depth and height: its right panel
 * measures depth by height, its left panel width by height. Row 0 of a panel is its foot. `thing`
 * holds each callback back until the mark is asked for.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { corrugated, planks } from '../places/facade.ts';
import { bush, crate } from '../places/fittings.ts';
import { Panel } from '../places/panel.ts';
import { type Site, write } from '../places/site.ts';
import type { Marks } from './mark.ts';
import { thing } from './yard.ts';

/** Abandoned vehicles and carts. All of them point to the lower left. */

const GLASS = glow(0x1c2838);
const RUSTY = of.rust;

/**
 * Each number is the middle of a wheel, not its left edge: 20 covers columns 12 to 27. The order
 * matters, because the slate covers part of the coal and the steel hub part of the slate.
 */
const wheels = (panel: Panel, ...at: number[]): Panel => {
  for (const u of at)
    panel
      .rect(u - 8, 0, 16, 9, of.coal, -1)
      .rect(u - 6, 0, 12, 8, of.slate, -1)
      .rect(u - 2, 2, 4, 3, of.steel);
  return panel;
};

/** Adds rust near the lower edge. */
const rusted = (panel: Panel, seed: number): Panel => {
  for (let i = 0; i < panel.width / 6; i++) {
    // Remainders spread the patches instead of chance, so a seed and a width give the same rust in
    // each run. With width 104 and seed 3 the first patches start at columns 33, 70 and 3.
    const u = (i * 37 + seed * 11) % panel.width;
    panel.rect(u, 4 + ((i * 5 + seed) % 9), 3 + ((i + seed) % 4), 2, RUSTY, (i % 2) - 1);
  }
  return panel;
};

const nose = (w: number, h: number, tone: Ramp): Panel =>
  new Panel(w, h, tone)
    .rect(4, h - 9, 9, 5, of.paper)
    .rect(w - 13, h - 9, 9, 5, GLASS)
    .rect(14, 5, w - 28, 5, of.coal)
    .rect(0, 0, w, 4, of.iron);

/**
 * `splits` are the left edges of pillars in the body's tone. They are painted after the glass,
 * which would cover them otherwise.
 */
const panes = (w: number, h: number, tone: Ramp, ...splits: number[]): Panel => {
  const panel = new Panel(w, h, tone).rect(3, 2, w - 6, h - 4, GLASS);
  for (const u of splits) panel.rect(u, 0, 3, h, tone);
  // Two diagonal glints that climb one row per column. For a height of 16 they run from row 3 to
  // row 13, the top row of the glass.
  for (let i = 0; i < h - 5; i++) panel.dot(6 + i, 3 + i, of.sky).dot(w / 2 + 4 + i, 3 + i, of.sky);
  return panel;
};

const sedan = (site: Site, tone: Ramp, seed: number): void => {
  const side = rusted(wheels(new Panel(104, 20, tone), 20, 80), seed).rect(50, 0, 1, 20, tone, -1);
  site.box(4, 4, 3, 46, 104, 20, { right: side, left: nose(46, 20, tone), top: tone });
  // The cabin stands on the body, whose top is at 3 + 20 = 23, and is set in by 3 on both sides.
  site.box(7, 22, 23, 40, 58, 16, { right: panes(58, 16, tone, 28), left: panes(40, 16, tone), top: tone });
};

const taxi = thing(1.6, 3.2, 56, (site) => {
  sedan(site, of.rose, 3);
  const board = new Panel(20, 8, of.lemon);
  write(board, 'TAXI', 0, 0, 20, 8, of.coal, 9);
  // The sign rests on the cabin roof at 23 + 16 = 39; a change to either height has to be carried
  // over here.
  site.box(17, 40, 39, 20, 7, 8, { left: board, right: of.lemon, top: of.lemon });
});

const pickup = thing(1.6, 3.4, 56, (site) => {
  const tone = of.teal;
  const side = rusted(wheels(new Panel(112, 20, tone), 20, 88), 5).rect(52, 0, 1, 20, tone, -1);
  site.box(4, 4, 3, 46, 112, 20, { right: side, left: nose(46, 20, tone), top: tone });
  site.box(8, 8, 23, 38, 50, 1, { top: planks(38, 50, of.umber) });
  site.box(7, 60, 23, 40, 32, 17, { right: panes(32, 17, tone), left: panes(40, 17, tone), top: tone });
  // The crates start at 24, on the planks that lie 1 thick on the body at 23.
  crate(site, 10, 12, 24, 15);
  crate(site, 27, 30, 24, 13, of.ochre);
  bush(site, 14, 42, 5);
});

const tuktuk = thing(1.3, 2, 62, (site) => {
  const body = rusted(wheels(new Panel(60, 15, of.denim), 12), 2).rect(0, 11, 60, 2, of.amber);
  site.box(4, 4, 3, 36, 44, 15, { right: body, left: of.denim, top: of.coal });
  site.box(13, 46, 3, 18, 18, 15, { right: wheels(new Panel(18, 15, of.denim), 9), left: of.amber, top: of.denim });
  site.box(6, 6, 18, 32, 12, 9, of.brick);
  // The roof ends at y = 60, so the two front poles, which start at 62, lean back to 56 to meet
  // it.
  for (const [x, y] of [
    [6, 6],
    [38, 6],
    [6, 46],
    [38, 46],
    [14, 62],
    [30, 62],
  ] as const)
    site.pole([x, y, 16], [x, Math.min(y, 56), 44], 1, of.silver);
  const roof = new Panel(38, 5, of.amber).rect(0, 0, 38, 2, of.brick);
  site.box(3, 2, 43, 38, 58, 5, { left: roof, right: of.amber, top: corrugated(38, 58, of.denim, 0.5, 3) });
});

/** A noodle cart under its parasol. */
const cart = thing(1.4, 1.8, 70, (site) => {
  const front = planks(44, 20, of.wood).rect(4, 5, 36, 11, of.brick);
  write(front, 'ก๋วยเตี๋ยว', 4, 4, 36, 12, of.paper, 11);
  for (const [x, y] of [
    [10, 8],
    [40, 8],
  ] as const)
    site.drum(x, y, 0, 6, 3, of.coal);
  site.box(4, 6, 7, 28, 44, 20, { right: front, left: of.wood, top: of.steel });
  site.box(6, 10, 27, 10, 30, 16, { right: GLASS, left: GLASS, top: of.silver });
  site.drum(24, 40, 27, 7, 9, of.silver, of.coal);
  site.pole([20, 26, 27], [24, 30, 58], 1, of.umber);
  // Stripes 7 wide: columns 0 to 6 are bone, 7 to 13 coral, and so on.
  site.awning(0, 2, 60, 44, 50, 12, (u) => [Math.floor(u / 7) % 2 ? of.coral : of.bone, -1]);
});

const ambulance = thing(1.7, 3.2, 70, (site) => {
  const side = rusted(wheels(new Panel(106, 42, of.bone), 20, 84), 7)
    .rect(0, 16, 106, 4, of.brick)
    .rect(64, 24, 36, 12, GLASS)
    .rect(24, 22, 5, 15, of.brick)
    .rect(19, 27, 15, 5, of.brick);
  const front = nose(48, 42, of.bone).rect(4, 20, 40, 16, GLASS).rect(14, 8, 20, 5, of.coal);
  site.box(4, 4, 3, 48, 106, 42, { right: side, left: front, top: of.bone });
  site.box(12, 84, 45, 32, 8, 5, { left: of.brick, right: of.denim, top: of.coal });
});

const bus = thing(2, 5, 90, (site) => {
  const side = rusted(wheels(new Panel(168, 56, of.brick), 28, 132), 9)
    .rect(0, 22, 168, 5, of.bone)
    .rect(0, 52, 168, 4, of.bone);
  // Eight windows, at 6, 26 and on to 146. Those at 66 and 106 are dark holes instead of glass.
  for (let u = 6; u < 160; u += 20) side.rect(u, 31, 16, 17, u === 66 || u === 106 ? of.coal : GLASS);
  const front = new Panel(56, 56, of.brick)
    .rect(4, 24, 48, 22, GLASS)
    .rect(4, 6, 9, 6, of.bone)
    .rect(43, 6, 9, 6, GLASS);
  // The dark board has to be painted before the text. Both end up on `front` itself, which the box
  // below then uses.
  write(front.rect(14, 47, 28, 8, of.coal), '73ก', 14, 47, 28, 8, of.amber, 10);
  site.box(6, 6, 4, 56, 168, 56, { right: side, left: front, top: of.bone });
  bush(site, 40, 40, 7);
});

const burnt = thing(1.6, 3.2, 56, (site) => {
  sedan(site, of.coal, 1);
  bush(site, 44, 96, 6);
});

export const WRECKS: Marks = { taxi, pickup, tuktuk, cart, ambulance, bus, burnt };
