import type { Direction } from '../../renderer/directions.ts';
import type { ArmKey, Segments } from '../body/anatomy.ts';
import { clamp, type Vec2 } from '../../pixels/curve.ts';
import {
  alphaOf,
  blank,
  copyOf,
  FRAME,
  isSkin,
  lay,
  type Layer,
  mirrored,
  repaint,
  rowsOf,
} from '../../pixels/layer.ts';
import { isSolid } from '../../pixels/rows.ts';
import { eachPart } from '../../pixels/tones.ts';
import { ELBOW_ROW, prepareNativeArm, WRIST_ROW } from './arm-model.ts';
import { type ArmView, armLayout, armPartOf } from './arm-view.ts';
import type { NativeArmModel } from './model.ts';

/**
 * Rebuilds the arms of a turned figure, as those cut out of its picture are half hidden by sleeves and trunk. The shape
 * follows the skin of the bare body, the colours come from the cut arm.
 */

interface Arm {
  image: Layer;
  model: NativeArmModel<Layer>;
}

export interface RebuiltArms {
  view: ArmView;
  /** By arm, as `ArmView` names them, whichever side of the picture they are on. */
  models: Record<ArmKey, NativeArmModel<Layer>>;
  /** The trunk without arms, and the arms, the near one first. Missing if the cut arms are good enough. */
  body?: Layer;
  owned?: readonly [near: Layer, far: Layer];
}

type Parts = Record<'body' | ArmKey, Layer>;

/** A far arm is only kept if it has more pixels than this, and its shoulder is above this row. */
const SUBSTANTIAL = { pixels: 90, shoulder: 70 };
const CLOSE = 5;
const APART = 8;

export function rebuiltArms(
  source: Layer,
  hint: Layer,
  parts: Parts,
  models: Record<ArmKey, NativeArmModel<Layer>>,
  direction: Direction,
  explicit: boolean,
): RebuiltArms {
  const view = armLayout(direction);
  if (explicit || direction === 'south')
    return { view, models: { la: models[armPartOf(view, 'l')], ra: models[armPartOf(view, 'r')] } };

  const nearPart: ArmKey = view.profile
    ? models.la.count > models.ra.count
      ? 'la'
      : 'ra'
    : armPartOf(view, view.near);
  const farPart: ArmKey = nearPart === 'la' ? 'ra' : 'la';
  const near = completeArm(source, hint, parts[nearPart], models[nearPart], nearPart, view.profile);
  const { count, S } = models[farPart];
  let far =
    count > SUBSTANTIAL.pixels && S[1] < SUBSTANTIAL.shoulder
      ? completeArm(source, hint, parts[farPart], models[farPart], farPart, false)
      : opposite(near);
  if (Math.abs(far.model.S[0] - near.model.S[0]) < CLOSE)
    far = shifted(far, direction.includes('east') ? APART : -APART);

  const body = copyOf(parts.body);
  for (let i = 64 * FRAME; i < 123 * FRAME; i++)
    if ([near.image, far.image, parts.la, parts.ra].some(({ pixels }) => pixels[i])) body.pixels[i] = 0;
  const byArm = { [`${view.near}a`]: near.model, [`${view.far}a`]: far.model };
  return { view, models: byArm as RebuiltArms['models'], body, owned: [near.image, far.image] };
}

/** Splits an arm into upper arm, forearm and hand, which overlap by a few rows. */
const bands = (arm: Layer): Segments => [rowsOf(arm, 53, 86), rowsOf(arm, 80, 114), rowsOf(arm, 110, 123)];

interface Span {
  centre: number;
  left: number;
  right: number;
}

const LEAP = 14;

/** Follows the skin of an arm upwards from the hand. Where a sleeve hides it, the arm is assumed to go straight on. */
function trackArm(hint: Layer, wrist: number, columns: readonly [number, number]): Map<number, Span> {
  const spans = new Map<number, Span>();
  let centre = wrist;
  for (let y = 122; y >= 65; y--) {
    let nearest: Span | undefined;
    for (let x = columns[0]; x <= columns[1]; x++) {
      const isArm = (column: number): boolean => {
        const color = hint.pixels[y * FRAME + column]!;
        return column <= columns[1] && isSolid(color) && isSkin(color);
      };
      if (!isArm(x)) continue;
      const left = x;
      while (isArm(x + 1)) x++;
      const run = { centre: (left + x) / 2, left, right: x };
      if (!nearest || Math.abs(run.centre - centre) < Math.abs(nearest.centre - centre)) nearest = run;
    }
    const holds = nearest && Math.abs(nearest.centre - centre) < LEAP;
    const span = holds ? nearest! : { centre, left: centre - 2, right: centre + 2 };
    spans.set(y, span);
    ({ centre } = span);
  }
  return spans;
}

function completeArm(
  source: Layer,
  hint: Layer,
  part: Layer,
  cut: NativeArmModel<Layer>,
  key: ArmKey,
  profile: boolean,
): Arm {
  const spans = trackArm(hint, cut.H[0], profile ? [55, 137] : key === 'la' ? [55, 95] : [96, 137]);
  const spanAt = (y: number): Span => spans.get(y)!;
  const shoulder: Vec2 = [cut.S[0], clamp(cut.S[1], 55, 61)];
  const image = blank();
  const copy = (y: number, left: number, right: number, belongs: (x: number) => boolean = () => true): void => {
    for (let x = left; x <= right; x++) {
      const color = part.pixels[y * FRAME + x]!;
      if (color && belongs(x)) image.pixels[y * FRAME + x] = color;
    }
  };
  for (let y = Math.floor(shoulder[1]) - 3; y <= 122; y++) {
    if (y < 65) copy(y, Math.floor(shoulder[0]) - 10, Math.ceil(shoulder[0]) + 10);
    else if (y >= 105) {
      const { centre } = spanAt(y);
      copy(y, Math.floor(centre) - 7, Math.ceil(centre) + 7, (x) => Math.abs(x - centre) < 8);
    } else paintStripe(image, y, spanAt(y), part, source);
  }
  const model = prepareNativeArm(image, shoulder, bands(image));
  const at = (row: number): Vec2 => [spanAt(row).centre, row];
  return { image, model: { ...model, E: at(ELBOW_ROW), H: at(WRIST_ROW) } };
}

/** Paints one row of an arm, slightly wider than the bare one, in the colours of the nearest row that shows it. */
function paintStripe(image: Layer, y: number, span: Span, part: Layer, source: Layer): void {
  const { centre, left, right } = span;
  const width = clamp(right - left + 3, y < ELBOW_ROW ? 7 : 6, 12);
  const donor = donorRow(part, y, centre) ?? { row: y, left, right };
  const start = Math.round(centre - width / 2);
  for (let n = 0; n < Math.round(width); n++) {
    const from = Math.round(donor.left + ((donor.right - donor.left) * n) / Math.max(1, Math.round(width) - 1));
    const i = donor.row * FRAME + from;
    image.pixels[y * FRAME + start + n] = part.pixels[i]! || source.pixels[i]!;
  }
}

function donorRow(part: Layer, y: number, centre: number): { row: number; left: number; right: number } | undefined {
  for (let far = 0; far <= 7; far++)
    for (const row of [y + far, y - far]) {
      if (row < 53 || row > 114) continue;
      const first = Math.floor(centre) - 8;
      const seen = part.pixels.subarray(row * FRAME + first, row * FRAME + Math.ceil(centre) + 9);
      const left = seen.findIndex((color) => alphaOf(color) > 0);
      if (left >= 0)
        return { row, left: first + left, right: first + seen.findLastIndex((color) => alphaOf(color) > 0) };
    }
  return undefined;
}

/** A mirrored and darker copy of an arm, for one that isn't visible in the picture. */
function opposite({ image, model }: Arm): Arm {
  const turned = repaint(mirrored(image), (color) => eachPart(color, (part) => part * 0.88));
  const about = ([x, y]: Vec2): Vec2 => [192 - x, y];
  const { S, E, H } = model;
  return {
    image: turned,
    model: { ...prepareNativeArm(turned, about(S), bands(turned)), E: about(E), H: about(H) },
  };
}

function shifted({ image, model }: Arm, dx: number): Arm {
  const move = ([x, y]: Vec2): Vec2 => [x + dx, y];
  const across = (layer: Layer): Layer => lay(blank(), layer, dx);
  const [upper, fore, hand] = model.layers;
  return {
    image: across(image),
    model: {
      ...model,
      S: move(model.S),
      E: move(model.E),
      H: move(model.H),
      layers: [across(upper), across(fore), across(hand)],
    },
  };
}
