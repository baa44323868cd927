import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import {
  alphaOf,
  blueOf,
  type Box,
  clearBox,
  copyOf,
  FRAME,
  greenOf,
  lay,
  type Layer,
  redOf,
  rowsOf,
} from '../../pixels/layer.ts';
import { BODY_COLUMNS, fitInto, meanColumn, solidBox } from '../../pixels/rows.ts';
import { isHelmetFace } from '../../pixels/tones.ts';
import type { RegisteredBody } from './anatomy.ts';

/** Fits trunk pieces of the outer districts' equipment. Sleeves and trouser legs come from `generatedOutfit`. */

export function fitGeneratedExpansionBody(
  base: RegisteredBody,
  { expansionLayers = {} }: Pick<RigPartKit, 'expansionLayers'>,
  direction: Direction,
): RegisteredBody {
  if (!Object.keys(expansionLayers).length) return base;
  const { torso, pelvis, belt, helmet } = expansionLayers;
  const worn = base.body;
  const { rigHeadLayer, ...body } = copyOf(worn);
  const { profile, rear } = FACINGS[direction];

  const chest = solidBox(worn, 58, 100);
  if (torso && chest) {
    const plate: Box = [chest[0] - 1, 53, chest[2] + 2, 49];
    clearBox(body, plate);
    lay(body, rowsOf(worn, 0, 59));
    fitInto(body, torso, plate);
  }
  const hips = solidBox(worn, 102, 123);
  fitInto(body, pelvis, hips && [hips[0], 101, hips[2], 24]);
  const waist = solidBox(worn, 100, 113);
  fitInto(body, belt, waist && [waist[0] - 1, 101, waist[2] + 2, 12]);

  if (helmet && profile) fitProfileHelmet(body, worn, helmet);
  else if (helmet) {
    if (!rear) clearBox(body, [0, 0, FRAME, 30]);
    putOnHelmet(body, worn, helmet);
  }
  return { ...base, body };
}

/** How much lower this head is than that of the figure for which the pieces were placed. */
const LOWER = 12;

/** Helmets have an opening for the face, so they only need to be aligned with the neck. */
const putOnHelmet = (body: Layer, worn: Layer, helmet: Layer): Layer =>
  lay(body, helmet, Math.round(neckOf(worn) - 96), LOWER);

const neckOf = (worn: Layer): number =>
  worn.rigHeadLayer?.rigNeckX ?? meanColumn(worn, 53, 57, isHelmetFace, BODY_COLUMNS) ?? 96;

type Span = readonly [left: number, right: number];

function skinSpan({ pixels }: Layer, rows: readonly number[]): Span | undefined {
  let span: Span | undefined;
  for (const y of rows)
    for (let x = BODY_COLUMNS[0]; x <= BODY_COLUMNS[1]; x++)
      if (isHelmetFace(pixels[y * FRAME + x]!)) span = [Math.min(span?.[0] ?? x, x), Math.max(span?.[1] ?? x, x)];
  return span;
}

/** Puts on a helmet in profile. It keeps its shape and leaves the face visible; the hair below it is removed. */
export function fitProfileHelmet(body: Layer, source: Layer, helmet: Layer): void {
  const own = new Map(Array.from({ length: 25 }, (_, i) => [31 + i, skinSpan(source, [31 + i])]));
  /** Rows that are filled by eyes or mouth take the width of the rows around them. */
  const faceAt = (y: number): Span | undefined => {
    const [above, below] = [own.get(y - 1) ?? own.get(y - 2), own.get(y + 1) ?? own.get(y + 2)];
    return own.get(y) ?? (above && below && [Math.min(above[0], below[0]), Math.max(above[1], below[1])]);
  };
  const neck = Math.round(neckOf(source));
  clearBox(body, [0, 0, FRAME, 56]);
  for (let y = 31; y <= 55; y++) {
    const face = faceAt(y);
    if (!face) continue;
    const row = y * FRAME;
    body.pixels.set(source.pixels.subarray(row + face[0] - 1, row + face[1] + 2), row + face[0] - 1);
    bareCheek(body, row, face, neck);
  }
  clearLongHair(body, source);
  putOnHelmet(body, source, helmet);
}

/** Replaces hair in front of the cheek by skin, from the face to below the helmet. */
function bareCheek({ pixels }: Layer, row: number, [left, right]: Span, neck: number): void {
  const ahead = left + right > 2 * neck ? 1 : -1;
  let edge = ahead > 0 ? left : right;
  while (edge >= left && edge <= right && !isHelmetFace(pixels[row + edge]!)) edge += ahead;
  for (let x = neck; (edge - x) * ahead > 0; x += ahead) pixels[row + x] = pixels[row + edge]!;
}

const isAlike = (a: number, b: number): boolean =>
  [redOf, greenOf, blueOf, alphaOf].every((part) => Math.abs(part(a) - part(b)) <= 1);

/** Removes hair that falls beside the neck, unless something is worn over it. */
function clearLongHair(body: Layer, source: Layer): void {
  const neck = skinSpan(source, [58, 59]);
  const hair = source.rigHeadLayer;
  if (!neck || !hair) return;
  for (let y = 56; y <= 58; y++)
    for (let x = BODY_COLUMNS[0]; x <= BODY_COLUMNS[1]; x++) {
      const i = y * FRAME + x;
      if (x >= neck[0] - 1 && x <= neck[1] + 1) continue;
      if (hair.pixels[i] && !isHelmetFace(source.pixels[i]!) && isAlike(body.pixels[i]!, hair.pixels[i]))
        body.pixels[i] = 0;
    }
}
