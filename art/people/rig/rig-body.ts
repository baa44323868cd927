import type { Gender } from '../../../client/rig-rework-v1/body/anatomy.ts';
import { blit, bounds, crop, enlarge, mirror, raster, type Raster } from '../../kit/raster.ts';
import { stitched, type Thread } from '../../kit/stitches.ts';
import { ARMS, CALF, FEET, THIGHS, TRUNKS } from './body-tables.ts';
import type { Frame } from '../heads/head.ts';
import { headRows, SKIN_TONES } from '../heads/heads.ts';
import { type RigView, rows, type Ring, VIEWS } from './rig-cells.ts';
import type { Axes } from '../skeleton.ts';
import { cell } from '../tables.ts';

export { GENDERS, type Gender } from '../../../client/rig-rework-v1/body/anatomy.ts';

/** Draws the rig's bare body in singlet and shorts, part by part, and measures it for clothes. */

/** Scale of the skull, and of the hats on it. */
export const SKULL = 0.86;

/** Cross-sections of trunks from the crotch up to the neck, around which clothes are drawn. */
export const TRUNK: Record<Gender, readonly Ring[]> = {
  male: [
    [0, 7, 5],
    [3, 9.6, 6.2],
    [12, 9, 5.6],
    [24, 10.6, 6.4],
    [29.5, 10.8, 6],
    [32.5, 8.4, 5],
    [34, 4.6, 4.2],
    [38, 3.6, 3.6],
  ],
  female: [
    [0, 7, 5],
    [3, 9.6, 6.2],
    [12.5, 7.8, 5.2],
    [20, 8.8, 5.7, 0.5],
    [25, 9.6, 5.9, 1],
    [30, 9.6, 5.3, 0.3],
    [32.5, 7.2, 4.6],
    [34, 4.2, 3.8],
    [38, 3.2, 3.2],
  ],
};

/** People are seen slightly from above. The rig's head is tilted back by as much, so that the whole face is visible. */
const GAZE = 0.24;
const EARS = 10;

/** The axes of a head whose neck ends `up` above the origin. */
export const skullAxes =
  (at: Axes, up = 0): Frame =>
  (side, front, high) => {
    const [ahead, over] = [front, high - EARS];
    return at(
      side * SKULL,
      (ahead * Math.cos(GAZE) - over * Math.sin(GAZE)) * SKULL,
      up + (EARS + over * Math.cos(GAZE) + ahead * Math.sin(GAZE)) * SKULL,
    );
  };

/** The colours by which the page finds skin, shirt and trousers. */
const TONES: Thread = {
  ...SKIN_TONES,
  W: 0xf3ecd6,
  S: 0xe3d8ba,
  D: 0xbfb294,
  F: 0x9f9580,
  q: 0x596270,
  P: 0x414853,
  p: 0x2f343e,
  o: 0x22262e,
};

/** Width of a table's pixel in pixels of the frame. */
const FINE = 2;

const drawn = (table: string, column = 0): Raster => enlarge(stitched(cell(table, column), TONES), FINE);

/** Arms have the frame's own resolution across, so that they taper evenly. Only their height is doubled. */
const taller = (picture: Raster): Raster => {
  const to = raster(picture.width, picture.height * FINE);
  for (let y = 0; y < to.height; y++) blit(to, rows(picture, Math.floor(y / FINE), 1), 0, y);
  return to;
};

const viewed = (table: string, view: RigView): Raster => drawn(table, VIEWS.indexOf(view));

const trimmed = (picture: Raster): Raster => crop(picture, bounds(picture));

export const trunk = (gender: Gender, view: RigView): Raster => trimmed(viewed(TRUNKS[gender], view));

const bald = (gender: Gender, view: RigView): Raster => enlarge(stitched(headRows(gender, 'none', view), TONES), FINE);

export const head = (gender: Gender, view: RigView): Raster => trimmed(bald(gender, view));

/** Half from behind, head and trunk are one picture down to the belt: 78 rows, with the trunk from row 31 on. */
const REAR = { height: 78, trunk: 31 };

export function rear(gender: Gender, view: 'north-east' | 'north-west'): Raster {
  const back = viewed(TRUNKS[gender], 'north-east');
  const skull = bald(gender, 'north-east');
  const whole = raster(back.width, REAR.height);
  blit(
    whole,
    crop(skull, { left: 0, right: skull.width, top: 4, bottom: skull.height }),
    (back.width - skull.width) / 2,
    0,
  );
  blit(whole, back, 0, REAR.trunk);
  return view === 'north-west' ? mirror(whole) : whole;
}

/** From the shoulder to the fingertips. `out` is the side of the picture on which the arm hangs. */
export const arm = (gender: Gender, out: 'left' | 'right'): Raster =>
  taller(stitched(cell(ARMS[gender], out === 'left' ? 0 : 1), TONES));

const ofArm = (gender: Gender, top: number, height: number): Raster =>
  rows(arm(gender, 'left'), top * FINE, height * FINE);

export const upperArm = (gender: Gender): Raster => ofArm(gender, 0, 15);
export const forearm = (gender: Gender): Raster => ofArm(gender, 13, 12);
export const hand = (gender: Gender): Raster => ofArm(gender, 25, 8);

export const thigh = (gender: Gender): Raster => drawn(THIGHS[gender]);
export const calf = (): Raster => drawn(CALF);
export const foot = (view: RigView): Raster => trimmed(viewed(FEET, view));
