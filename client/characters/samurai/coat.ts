import {
  type Affine,
  alphaOf,
  blank,
  bounds,
  copyOf,
  drawThrough,
  lay,
  type Layer,
  redOf,
  rowsOf,
} from '../../rig-rework-v1/pixels/layer.ts';
import { empty, groupsOf, partsOf } from '../sakura/samurai-pixels.ts';
import { nearest } from '../wearables/pixels.ts';
import { CHIN_ROW, type Dot, type FrameAnatomy } from './frame-anatomy.ts';

/**
 * Puts an ordinary coat on a samurai: chest and hood are moved as they are, the sleeve of the sword arm is bent along
 * the arm.
 */

const SLEEVE_END = 100;
const SHOULDER: Dot = [17, 59];
const ELBOW_ROW = 77;
const SMALLEST_SCRAP = 96;

const isArm = (color: number): boolean => {
  const [r, g, b] = partsOf(color);
  return alphaOf(color) > 0 && redOf(color) >= 90 && r >= 1.1 * g && b <= 0.9 * g;
};

const distance = ([ax, ay]: Dot, [bx, by]: Dot): number => Math.hypot(bx - ax, by - ay);

/** `person` is the body that the coat was drawn for, `arms` the samurai between shoulders and waist. */
export function coat(input: Layer, person: Layer, arms: Layer, anatomy: FrameAnatomy): Layer {
  const { torsoCenter, headBox, grip, waist } = anatomy;
  const shoulder = headBox[1] + headBox[3];
  const [left, , width] = bounds(rowsOf(person, 0, CHIN_ROW)) ?? [96, 0, 0];
  const middle = left + (width - 1) / 2;
  const [dx, dy] = [nearest(torsoCenter - middle), nearest(shoulder - CHIN_ROW)];

  const [hood, chest] = [blank(), blank()];
  const sleeves = { [-1]: blank(), [1]: blank() };
  input.pixels.forEach((color, i) => {
    if (!alphaOf(color)) return;
    const [x, y] = [i % input.width, Math.floor(i / input.width)];
    const side = Math.sign(x - middle) as -1 | 1;
    const isSleeve = y >= CHIN_ROW && y < SLEEVE_END && Math.abs(x - middle) > 14;
    (y < CHIN_ROW ? hood : isSleeve ? sleeves[side] : chest).pixels[i] = color;
  });

  const worn = blank();
  for (const side of [-1, 1] as const) {
    const box = bounds(sleeves[side]);
    if (!box) continue;
    const from: Dot = [middle + SHOULDER[0] * side, SHOULDER[1]];
    const to: Dot = [torsoCenter + 12 * side, shoulder + 9];
    if ((grip[0] - torsoCenter) * side <= 0)
      lay(worn, sleeves[side], nearest(to[0] - from[0]), nearest(to[1] - from[1]));
    else bendSleeve(worn, sleeves[side], from, to, grip, elbowOf(arms, to, grip, side, torsoCenter, waist));
  }
  lay(worn, arms, 0, 0, 'keep');
  lay(worn, chest, dx, dy);
  lay(worn, hood, nearest(headBox[0] + headBox[2] / 2 - middle), dy);
  for (const group of groupsOf(worn, { corners: false }))
    if (
      group.length < SMALLEST_SCRAP &&
      group.every((i) => Math.abs((i % worn.width) - torsoCenter) > 14 && i >= (shoulder + 8) * worn.width)
    )
      empty(worn, group);
  return worn;
}

/** The middle of the bare skin that lies farthest from the line between shoulder and hand. */
function elbowOf(arms: Layer, shoulder: Dot, grip: Dot, side: number, centre: number, waist: number): Dot {
  const [vx, vy] = [grip[0] - shoulder[0], grip[1] - shoulder[1]];
  const reach = Math.max(1, Math.hypot(vx, vy));
  const candidates: { at: Dot; away: number }[] = [];
  for (let y = Math.max(0, shoulder[1] + 3); y < waist; y++)
    for (let x = 0; x < arms.width; x++) {
      const at: Dot = [x, y];
      if (!isArm(arms.pixels[y * arms.width + x]!) || (x - centre) * side < 8 || distance(at, grip) < 9) continue;
      candidates.push({ at, away: Math.abs(vx * (y - shoulder[1]) - vy * (x - shoulder[0])) / reach });
    }
  const farthest = candidates
    .sort((a, b) => b.away - a.away)
    .slice(0, Math.max(1, Math.floor(0.15 * candidates.length)));
  if (!farthest.length) return [(shoulder[0] + grip[0]) / 2, (shoulder[1] + grip[1]) / 2];
  const mean = (axis: 0 | 1): number => farthest.reduce((sum, { at }) => sum + at[axis], 0) / farthest.length;
  return [mean(0), mean(1)];
}

function bendSleeve(to: Layer, sleeve: Layer, from: Dot, shoulder: Dot, grip: Dot, elbow: Dot): void {
  const [, top, , height] = bounds(sleeve)!;
  const end = top + height;
  const cuff = distance(elbow, grip);
  const wrist: Dot = [0, 1].map(
    (axis) => grip[axis]! - ((grip[axis]! - elbow[axis]!) * 4) / Math.max(1, cuff),
  ) as never;
  hang(to, copyOf(rowsOf(sleeve, top, ELBOW_ROW + 2)), from, shoulder, elbow, ELBOW_ROW - from[1]);
  hang(to, rowsOf(sleeve, ELBOW_ROW - 2, end), [from[0], ELBOW_ROW], elbow, wrist, Math.max(1, end - ELBOW_ROW));
}

/** Draws a piece that hangs down from its pivot so that it reaches from one point to another. */
function hang(to: Layer, piece: Layer, pivot: Dot, start: Dot, end: Dot, length: number): void {
  const turn = Math.atan2(end[1] - start[1], end[0] - start[0]) - Math.PI / 2;
  const [wide, long] = [1.2, Math.min(2.5, Math.max(0.4, distance(start, end) / length))];
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const [a, b, c, d] = [cos * wide, sin * wide, -sin * long, cos * long];
  const map: Affine = [a, b, c, d, start[0] - a * pivot[0] - c * pivot[1], start[1] - b * pivot[0] - d * pivot[1]];
  drawThrough(to, piece, map);
}
