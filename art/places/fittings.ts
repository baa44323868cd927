/*
 * Draws small props and fixtures into a Site and returns nothing; the Site passed in is where the
 * results pile up. Flat things such as boards, rails and crate sides are first painted on a Panel,
 * which then becomes a face of a thin or square box, while round things are built straight from
 * poles, balls, drums and limbs. Where a `wall` is given, "left" runs the long side along x and
 * "right" runs it along y, with the painted face switched to match. Functions without a z stand on
 * the ground at 0. Scattered details draw their numbers from `chance`, keyed by a seed or
 * position.
 */
import { chance } from '../kit/chance.ts';
import { glow, mix, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Vec } from '../kit/solid.ts';
import { corrugated, planks } from './facade.ts';
import { Panel } from './panel.ts';
import { write, type Site } from './site.ts';

/** Things on and in front of houses. Walls named "left" face the lower left, "right" the lower right. */

export type Side = 'left' | 'right';

/** A board with a text in front of a wall; `mirrored` is for houses that the game mirrors. */
export function sign(
  site: Site,
  text: string,
  wall: Side,
  x: number,
  y: number,
  z: number,
  w: number,
  h: number,
  ground: Ramp,
  ink: Ramp = light.paper,
  mirrored = false,
): void {
  const written = new Panel(w, h, ground);
  written.frame(0, 0, w, h, ink, -1);
  write(written, text, 0, 0, w, h, ink);
  // Flipping comes after frame and text are painted, so the letters flip too and read the right
  // way round once the game mirrors the house.
  const board = mirrored ? written.mirrored() : written;
  if (wall === 'left') site.box(x, y, z, w, 3, h, { left: board, right: ground, top: ground });
  else site.box(x, y, z, 3, w, h, { right: board, left: ground, top: ground });
}

/** A lit board that stands out from the wall, one letter under the other. */
export function neon(site: Site, text: string, x: number, y: number, z: number, h: number, tone: Ramp): void {
  const board = new Panel(14, h, glow(mix(tone[2], 0x10131f, 0.82)));
  board.frame(0, 0, 14, h, tone);
  const letters = [...text];
  // Each letter gets an equal slot, counted down from the top because panel rows count upwards.
  // With h 60 and three letters the slots are 20 high and start at 40, 20 and 0. The last argument
  // is held to 13, inside the 14 wide board, so here it is 13, while six letters would give 10. An
  // empty text runs no step, so nothing divides by zero.
  letters.forEach((letter, i) =>
    write(
      board,
      letter,
      0,
      h - ((i + 1) * h) / letters.length,
      14,
      h / letters.length,
      tone,
      Math.min(13, h / letters.length),
    ),
  );
  site.box(x, y, z, 14, 4, h, { left: board, right: glow(mix(tone[2], 0x10131f, 0.5)), top: tone });
}

export function cooler(site: Site, wall: Side, x: number, y: number, z: number): void {
  const front = new Panel(13, 10, of.silver);
  front.rect(2, 2, 6, 6, of.iron, -1).rect(4, 4, 2, 2, of.steel).rect(9, 2, 3, 1, of.iron).rect(9, 4, 3, 1, of.iron);
  // The painted front is 13 by 10, so the footprint turns from 13 by 7 to 7 by 13 to keep the long
  // side under it.
  if (wall === 'left') site.box(x, y, z, 13, 7, 10, { left: front, right: of.silver, top: of.silver });
  else site.box(x, y, z, 7, 13, 10, { right: front, left: of.silver, top: of.silver });
}

export function tank(site: Site, x: number, y: number, z: number, tone: Ramp = of.steel): void {
  // Only three corners get a leg; the one at -7, -7 is on the far side, behind the drum. Legs end
  // at z + 9 and the drum starts at z + 8, so they overlap by one and leave no gap.
  for (const [a, b] of [
    [-7, 7],
    [7, 7],
    [7, -7],
  ] as const)
    site.pole([x + a, y + b, z], [x + a, y + b, z + 9], 1.1, of.iron);
  site.drum(x, y, z + 8, 11, 20, tone, tone, (_, up) => [tone, up % 6 < 1 ? -1 : 0]);
}

export function antenna(site: Site, x: number, y: number, z: number, h = 34): void {
  site.pole([x, y, z], [x, y, z + h], 0.9, of.iron);
  // Heights are shares of h but half lengths are fixed, so a taller mast spreads the rods without
  // widening them. At h 34 they sit near 32, 28 and 23, longest at the bottom.
  for (const [k, long] of [
    [0.95, 6],
    [0.82, 8],
    [0.68, 10],
  ] as const)
    site.pole([x - long, y, z + h * k], [x + long, y, z + h * k], 0.6, of.steel);
}

export function dish(site: Site, x: number, y: number, z: number): void {
  site.pole([x, y, z], [x, y, z + 8], 1, of.iron);
  // The first two vectors are at right angles (7 * 2 - 7 * 2 = 0) and the second is the short one,
  // which flattens the ball into a disc facing between the two wall directions.
  site.stage.ball([x, y, z + 13], [7, -7, 0], [2, 2, 0], [0, 0, 9], { ramp: of.coral, part: 90 });
}

export function pot(site: Site, x: number, y: number, z: number, green: Ramp = of.leaf, bloom?: Ramp): void {
  site.drum(x, y, z, 3.6, 6, of.rust);
  site.ball([x, y, z + 10], 6, green, 7);
  if (bloom)
    for (const [a, b, c] of [
      [3, 3, 12],
      [5, -1, 9],
      [0, 5, 9],
    ] as const)
      site.ball([x + a, y + b, z + c], 1.5, bloom);
}

export function bush(site: Site, x: number, y: number, r: number, tone: Ramp = of.moss): void {
  site.ball([x, y, r * 0.7], r, tone, r * 0.9);
  site.ball([x + r * 0.7, y + r * 0.2, r * 0.5], r * 0.7, tone, r * 0.6);
  site.ball([x - r * 0.2, y + r * 0.8, r * 0.5], r * 0.6, tone, r * 0.55);
}

export function palm(site: Site, x: number, y: number, h: number): void {
  const top: Vec = [x + 3, y - 4, h];
  site.stage.limb([x, y, 0], top, 3, 2, { ramp: of.wood, part: 91 });
  // Nine fronds stand 40 degrees apart. Each is two limbs sharing `bend`: the first rises to h + 6
  // at 16 from the top, the second droops to h - 8 at 26. Part numbers cycle through 92, 93 and
  // 94, and as nine divides by three, neighbours differ even where the ring closes.
  for (let i = 0; i < 9; i++) {
    const turn = (i / 9) * Math.PI * 2;
    const [a, b] = [Math.cos(turn), Math.sin(turn)];
    const bend: Vec = [top[0] + a * 16, top[1] + b * 16, h + 6];
    site.stage.limb(top, bend, 2.4, 2.2, { ramp: i % 2 ? of.moss : of.leaf, part: 92 + (i % 3) });
    site.stage.limb(bend, [top[0] + a * 26, top[1] + b * 26, h - 8], 2.2, 0.8, {
      ramp: i % 2 ? of.moss : of.leaf,
      part: 92 + (i % 3),
    });
  }
}

export function tree(site: Site, x: number, y: number, h: number, tone: Ramp = of.moss): void {
  site.stage.limb([x, y, 0], [x, y, h * 0.6], 4, 3, { ramp: of.umber, part: 91 });
  const random = chance(`tree${x}${y}`);
  // The crown is a ring of eight balls with random heights, closed by a larger one on top. For h
  // 50 the trunk ends at 30, the ring has radius 11 with centres from 31 to 41, and the top ball
  // sits at 45.
  for (let i = 0; i < 8; i++) {
    const turn = (i / 8) * Math.PI * 2;
    site.ball(
      [x + Math.cos(turn) * h * 0.22, y + Math.sin(turn) * h * 0.22, h * (0.62 + random() * 0.2)],
      h * 0.2,
      tone,
      h * 0.17,
    );
  }
  site.ball([x, y, h * 0.9], h * 0.24, tone, h * 0.2);
}

const CLOTHES: readonly Ramp[] = [of.coral, of.paper, of.sky, of.amber, of.jade, of.violet, of.denim];

/** Washing on a line along a wall. */
export function laundry(site: Site, wall: Side, x: number, y: number, z: number, length: number, seed = 1): void {
  const random = chance(`wash${seed}`);
  const end: Vec = wall === 'left' ? [x + length, y, z] : [x, y + length, z];
  site.cable([x, y, z], end, 2);
  // Pieces are 6 or 7 wide and steps 9 to 11, so at least 2 stays free between them. Stopping
  // before length - 7 keeps the last piece on the line; a length of 10 or less hangs nothing.
  // Draws go width, height, cloth, step, so an extra draw would change all that follows.
  for (let at = 3; at < length - 7; at += 9 + Math.floor(random() * 3)) {
    const [w, h] = [6 + Math.floor(random() * 2), 9 + Math.floor(random() * 6)];
    const cloth = CLOTHES[Math.floor(random() * CLOTHES.length)]!;
    if (wall === 'left') site.box(x + at, y, z - h - 1, w, 1, h, cloth);
    else site.box(x, y + at, z - h - 1, 1, w, h, cloth);
  }
}

/** A railing whose bars can be seen through. */
export function railing(
  site: Site,
  wall: Side,
  x: number,
  y: number,
  z: number,
  length: number,
  h: number,
  tone: Ramp,
): void {
  const bars = new Panel(length, h, tone);
  // Clears every column except 0, 5, 10 and so on. Row 0 and the top two rows stay filled as
  // rails: at h 11, rows 1 to 8 are opened.
  for (let u = 0; u < length; u++) if (u % 5) bars.rect(u, 1, 1, h - 3, undefined);
  if (wall === 'left') site.box(x, y, z, length, 1.4, h, { left: bars, top: tone });
  else site.box(x, y, z, 1.4, length, h, { right: bars, top: tone });
}

export function balcony(
  site: Site,
  wall: Side,
  x: number,
  y: number,
  z: number,
  length: number,
  tone: Ramp,
  rail: Ramp = of.teal,
): void {
  // z is the walking surface, so the slab hangs 3 below it. The long rail stands at 9 of the 10
  // deep floor, and the short one closes only the far end, using the other wall direction because
  // it runs at right angles.
  if (wall === 'left') {
    site.box(x, y, z - 3, length, 10, 3, tone);
    railing(site, 'left', x, y + 9, z, length, 11, rail);
    railing(site, 'right', x + length - 1, y, z, 10, 11, rail);
  } else {
    site.box(x, y, z - 3, 10, length, 3, tone);
    railing(site, 'right', x + 9, y, z, length, 11, rail);
    railing(site, 'left', x, y + length - 1, z, 10, 11, rail);
  }
}

export function lantern(site: Site, x: number, y: number, z: number, tone: Ramp = light.coral): void {
  site.pole([x, y, z + 6], [x, y, z + 10], 0.5, of.coal);
  site.ball([x, y, z], 4.4, tone, 5);
  site.ball([x, y, z - 5], 1, light.warm);
}

export function bulb(site: Site, x: number, y: number, z: number): void {
  site.ball([x, y, z], 1.7, light.lamp);
}

/** A street lamp with its warm head. */
export function lamp(site: Site, x: number, y: number, h: number): void {
  site.pole([x, y, 0], [x, y, h], 1.5, of.iron);
  site.pole([x, y, h], [x + 12, y + 4, h + 3], 1.1, of.iron);
  // The head spans x + 8 to x + 17 and y + 1 to y + 7, so the arm's end at x + 12, y + 4 lands
  // inside its outline.
  site.box(x + 8, y + 1, h + 1, 9, 6, 2, { left: light.lamp, right: light.warm, top: of.iron });
}

export function crate(site: Site, x: number, y: number, z: number, size: number, tone: Ramp = of.wood): void {
  const side = planks(size, size, tone);
  side.frame(0, 0, size, size, tone, 1);
  // The diagonal brace keeps 2 clear of each corner; at size 12 it covers 2 to 9, and at 4 or less
  // there is none. Both visible sides share this panel, while the top gets fresh planks without
  // frame or brace.
  for (let i = 2; i < size - 2; i++) side.dot(i, i, tone, 1);
  site.box(x, y, z, size, size, size, { left: side, right: side, top: planks(size, size, tone) });
}

export function barrel(site: Site, x: number, y: number, z: number, tone: Ramp): void {
  // Darker hoops one unit high start at 0, 6 and 12 of the 17.
  site.drum(x, y, z, 6.5, 17, tone, tone, (_, up) => [tone, Math.floor(up) % 6 === 0 ? -1 : 0]);
}

/** Goods in crates before a shop. */
export function goods(site: Site, x: number, y: number, z: number, tones: readonly Ramp[], size = 13): void {
  tones.forEach((tone, i) => {
    site.box(x + i * (size + 1), y, z, size, 9, 6, of.wood);
    // Crates repeat every size + 1, leaving a gap of one. The balls are centred one above the
    // crate top with radius 2.8, so they look half sunk in.
    for (const [a, b] of [
      [3, 3],
      [size - 4, 3],
      [size / 2, 6],
    ] as const)
      site.ball([x + i * (size + 1) + a, y + b, z + 7], 2.8, tone);
  });
}

export function umbrella(site: Site, x: number, y: number, z: number, r: number, a: Ramp, b: Ramp): void {
  site.pole([x, y, 0], [x, y, z + 8], 0.9, of.wood);
  for (let i = 0; i <= 5; i++) {
    // Six flat balls stack into a cone. Dividing by 6.5 keeps the last above zero: r 26 gives 26,
    // 22, 18, 14, 10 and 6. Steps of 1.7 are less than the 2.2 half height, so the layers overlap.
    const wide = r * (1 - i / 6.5);
    site.stage.ball([x, y, z + i * 1.7], [wide, 0, 0], [0, wide, 0], [0, 0, 2.2], {
      ramp: a,
      part: 95,
      // Turns the angle into eight sectors, odd ones in `a`, even ones in `b`. An angle of exactly
      // pi gives 8, which is even like sector 0 beside it, so no stray stripe appears at the seam.
      paint: (u, v) => (Math.floor(((Math.atan2(v, u) + Math.PI) / (Math.PI * 2)) * 8) % 2 ? a : b),
    });
  }
}

/** Rubble of concrete and planks. */
export function rubble(site: Site, x: number, y: number, w: number, d: number, amount: number, seed: number): void {
  const random = chance(`rubble${seed}`);
  for (let i = 0; i < amount; i++) {
    const size = 3 + random() * 9;
    const tone = [of.concrete, of.slate, of.rust, of.umber][Math.floor(random() * 4)]!;
    // Size is taken off w before the x position is drawn, so a piece stays within the width as
    // long as w is at least 12, the upper limit of size.
    site.box(
      x + random() * (w - size),
      y + random() * (d - size),
      0,
      size,
      size * (0.6 + random() * 0.6),
      size * (0.4 + random() * 0.5),
      tone,
    );
  }
}

export function fence(site: Site, wall: Side, x: number, y: number, length: number, h: number, tone: Ramp): void {
  const panel = corrugated(length, h, tone, 0.4, length);
  if (wall === 'left') site.box(x, y, 0, length, 2, h, { left: panel, right: tone, top: tone });
  else site.box(x, y, 0, 2, length, h, { right: panel, left: tone, top: tone });
}
