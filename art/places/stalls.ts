/*
 * Builds five street props as solid scenes. Each function opens a new Site, adds shapes at fixed
 * coordinates and returns it undeveloped, so a caller still has to ask for the picture with finish
 * or farHalf. Coordinates are pixels from the footprint's north corner, and things rest on one
 * another only because their heights add up, so moving one part means moving what stands on it.
 */
import { light, of } from '../kit/palette.ts';
import { striped } from './facade.ts';
import { bulb, lantern, sign } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site } from './site.ts';

/** The fortune teller's booth: a night-blue canopy with stars over a table of cards. Her place is left free. */
export function fortuneBooth(): Site {
  const site = new Site(76, 66, 118);
  for (const [x, y] of [
    [6, 6],
    [70, 6],
    [6, 60],
    [70, 60],
  ] as const)
    site.pole([x, y, 0], [x, y, 86], 1.5, of.umber);
  const cloth = new Panel(66, 82, of.violet);
  for (let u = 0; u < 66; u += 7) cloth.shade(u, 0, 2, 82, -1);
  for (const [u, v] of [
    [10, 60],
    [28, 44],
    [46, 66],
    [56, 34],
    [18, 28],
  ] as const)
    cloth.rect(u, v, 2, 2, light.lamp);
  site.box(5, 4, 0, 66, 2, 82, { left: cloth, right: of.plum });
  // Only the two far sides have walls, which leaves the booth open towards the viewer. This wall
  // reuses the cloth but is only 56 long, so the panel's last ten columns, with one star, are not
  // shown.
  site.box(4, 5, 0, 2, 56, 82, { right: cloth, left: of.plum });
  // Here v is the distance down the slope, at most hypot(30, 37), about 47.6, so v > 44 is a
  // border along the eaves. A star fills the first 2 by 2 pixels of a 9-pixel cell whose column
  // and row add up to a multiple of 5, as at u 9, v 36 (1 + 4).
  site.hip(-2, -4, 84, 80, 74, 30, (u, v) =>
    v > 44
      ? [of.amber, 0]
      : (Math.floor(u / 9) + Math.floor(v / 9)) % 5 === 0 && u % 9 < 2 && v % 9 < 2
        ? [light.lamp, 0]
        : [of.violet, Math.floor(u / 10) % 2 ? 0 : -1],
  );
  sign(site, 'ดูดวง', 'right', 72, 10, 62, 48, 18, of.plum, light.warm);
  for (const x of [8, 68]) lantern(site, x, 66, 58, light.violet);
  for (const x of [24, 40, 56]) bulb(site, x, 62, 80);
  // Centred on the roof: -2 + 80 / 2 = 38 and -4 + 74 / 2 = 33. The ridge is at 114, so the ball
  // sinks 2 into it.
  site.ball([38, 33, 116], 4, light.warm);
  return site;
}

export function fortuneTable(): Site {
  const site = new Site(44, 26, 40);
  const cloth = new Panel(40, 20, of.coral);
  cloth.rect(0, 0, 40, 3, of.amber);
  site.box(2, 2, 0, 40, 22, 20, { left: cloth, right: of.coral, top: of.plum });
  // The centre is the table's height plus the radius, 20 + 5, so the ball just touches the cloth.
  site.ball([12, 13, 25], 5, light.cool);
  for (const [x, y] of [
    [22, 8],
    [28, 12],
    [34, 16],
  ] as const)
    site.box(x, y, 20, 4, 6, 0.8, of.paper);
  return site;
}

export function barberChair(): Site {
  const site = new Site(30, 28, 60, 6);
  site.drum(15, 14, 0, 8, 2, of.silver);
  site.drum(15, 14, 2, 3, 11, of.steel);
  site.box(5, 5, 13, 20, 19, 5, of.brick);
  site.box(5, 4, 18, 20, 4, 22, { left: of.brick, right: of.brick, top: of.coral });
  for (const x of [3, 23]) site.box(x, 8, 18, 4, 14, 6, { left: of.silver, right: of.silver, top: of.coal });
  site.box(9, 25, 4, 12, 5, 2, of.silver);
  return site;
}

/** A barber's pole, and a sign with the word for haircuts. */
export function barberSign(): Site {
  const site = new Site(34, 12, 90, 6);
  site.drum(8, 6, 0, 6, 3, of.iron);
  site.drum(8, 6, 3, 4.4, 44, of.paper, of.silver, (turn, up) => {
    // A full turn adds 3, one whole colour cycle, so the stripes meet without a seam where atan2
    // jumps from π to -π. Adding 9 keeps the sum positive, because % would give negative results
    // otherwise. At turn 0, heights 0, 4 and 8 give 0, 1 and 2: brick, paper, denim.
    const stripe = Math.floor((up / 4 + (turn / Math.PI) * 1.5 + 9) % 3);
    return stripe === 0 ? of.brick : stripe === 1 ? of.paper : of.denim;
  });
  site.ball([8, 6, 50], 4.6, light.paper);
  sign(site, 'ตัดผม', 'left', 0, 8, 56, 40, 17, of.navy, light.paper);
  return site;
}

/** Position of the wok at Aunt Mali's stall, from which smoke rises. */
export const WOK = [34, 66, 30] as const;

/** A cart with a wok and a gas ring under a striped roof, and a table with two stools beside it. */
export function kapraoStall(): Site {
  const site = new Site(92, 78, 140);
  // The roof slopes from 118 by 14 over 54, which puts its upper face near 117 at y 30 and 105.6
  // at y 74. The posts therefore need two heights to end inside the plate.
  for (const [x, y] of [
    [6, 30],
    [66, 30],
    [6, 74],
    [66, 74],
  ] as const)
    site.pole([x, y, 0], [x, y, y > 50 ? 104 : 116], 1.3, of.wood);
  const front = new Panel(62, 26, of.coral);
  front
    .rect(0, 22, 62, 4, of.silver)
    .rect(4, 5, 24, 13, of.paper)
    .rect(7, 8, 18, 2, of.coral)
    .rect(7, 12, 12, 2, of.coral);
  site.box(5, 56, 0, 62, 18, 26, { left: front, right: of.brick, top: of.silver });
  site.drum(WOK[0], WOK[1], 26, 8, 3, of.coal, light.warm);
  // The heights here are written out and do not follow WOK, so a change to its third number must
  // be repeated by hand. The food's top at 33.6 clears the wok's at 33, which keeps it visible.
  site.stage.ball([WOK[0], WOK[1], 30], [9, 0, 0], [0, 9, 0], [0, 0, 3], { ramp: of.coal, part: 600 });
  site.stage.ball([WOK[0], WOK[1], 32], [6.4, 0, 0], [0, 6.4, 0], [0, 0, 1.6], { ramp: of.leaf, part: 601 });
  for (const [x, tone] of [
    [12, of.leaf],
    [19, of.coral],
    [52, of.paper],
    [59, of.amber],
  ] as const)
    site.drum(x, 64, 26, 3, 5, tone);
  site.awning(0, 26, 118, 72, 54, 14, striped(of.coral, of.paper, 8));
  sign(site, 'กะเพรา', 'left', 12, 77, 84, 50, 16, of.brick, light.lamp);
  for (const x of [10, 62]) bulb(site, x, 74, 96);
  site.drum(82, 30, 0, 2, 15, of.iron);
  site.drum(82, 30, 15, 10, 2, of.jade);
  for (const [x, y] of [
    [82, 52],
    [68, 14],
  ] as const)
    site.drum(x, y, 0, 4.4, 9, of.coral);
  return site;
}
