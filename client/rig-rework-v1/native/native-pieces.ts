/*
 * Builds the posable rig for one direction, from registered parts or by sorting the pixels of a
 * finished picture. The bare body, `hint`, tells where arms and legs are under the clothes: its
 * arm rows guide the cut, the shoulders and the leg joints. nativePieces first settles the parts,
 * then models the legs, fits shoes to their ankles, and models the arms. The trunk behind the arms
 * comes last, since it needs the rebuilt arms. Parts and leg models are changed in place along the
 * way.
 */
import type { Direction } from '../../renderer/directions.ts';
import { type ArmKey, ARMS, type LegKey, type RegisteredBody, type Segments } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { FACINGS, SIDES } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import {
  alphaOf,
  blank,
  clearBox,
  copyOf,
  FRAME,
  isSkin,
  lay,
  type Layer,
  repaint,
  rowsOf,
} from '../../pixels/layer.ts';
import { isSeen, meanColumn } from '../../pixels/rows.ts';
import { sumOf } from '../../pixels/tones.ts';
import { ARM_ROWS, type ArmRows, nativeArmRows, prepareNativeArm } from './arm-model.ts';
import { rebuiltArms, type RebuiltArms } from './arm-rebuild.ts';
import { armLayout, armPartOf } from './arm-view.ts';
import { fittedFoot, legBind, prepareNativeLeg } from './leg-model.ts';
import type { NativeArmModel, NativeLegModel, NativeRig } from './model.ts';
import { torsoUnderlap } from './torso-underlap.ts';
import { assign } from '../../../shared/kit/assign.ts';

/**
 * Turns the picture of a dressed figure into a model that can be posed. A body with separately drawn parts has known
 * joints. Any other is cut apart, and its joints are measured on the bare body.
 */

type PartKey = 'body' | ArmKey | LegKey;
/**
 * The legs are named by side, but in a profile that was cut apart the whole visible pair is in
 * `rl`, and `ll` stays empty until a far shoe is put there.
 */
type Parts = Record<PartKey, Layer>;

/** The prepared parts of a figure. Missing ones are cut out of the picture. */
export type RegisteredParts = Pick<RegisteredBody, 'body' | 'arms'> &
  Partial<Omit<RegisteredBody, 'generated'>> & { generated?: boolean };

/**
 * From this row down every visible pixel belongs to a leg, even where a hand hangs.
 */
const FIRST_LEG_ROW = 123;
/**
 * First and last row that trunk and legs share, so that no gap opens between them when the hips
 * move.
 */
const HIPS = [116, 118] as const;

export function nativePieces(
  source: Layer,
  hint: Layer,
  direction: Direction,
  sourceHeight = 171,
  registered?: RegisteredParts,
  walkReference = false,
  headMask?: Layer,
  feetTemplates?: Readonly<Record<'l' | 'r', Layer>>,
): NativeRig<Layer> {
  const { profile } = FACINGS[direction];
  const generated = registered?.generated ?? false;
  const separateLegs = Boolean(registered?.legParts);
  const rows = nativeArmRows(hint, profile);
  // Later entries win: registered trunk and arms replace the cut ones. If the legs aren't
  // registered, they are the only part of the cut that is kept.
  const parts: Parts = {
    ...(separateLegs ? ({} as Parts) : cutApart(source, hint, profile, rows, registered?.arms, headMask)),
    ...(registered && { body: registered.body, ...registered.arms, ...registered.legParts }),
  };
  const pivots = { la: pivotOf(parts.la), ra: pivotOf(parts.ra) };
  // The bare body gives a better shoulder than the cut arm, whose top may be hidden or belong to a
  // sleeve. An arm that has no measured rows keeps the pivot from its pixels.
  if (!registered) for (const key of ARMS) pivots[key] = shoulderIn(rows, key) ?? pivots[key];

  // Registered legs without bindings get no `bind`, so their joints are read from their own
  // picture and not from the bare body.
  const leg = (key: LegKey): NativeLegModel<Layer> =>
    prepareNativeLeg(
      parts[key],
      profile && key === 'rl' && !separateLegs,
      registered?.legSegments?.[key],
      registered ? registered.legBindings?.[key] : legBind(hint, profile, key === 'll' ? 'l' : 'r', rows),
    );
  const legModels: NativeRig<Layer>['legModels'] = { ll: leg('ll'), rl: leg('rl') };
  // Needs the ankles of the finished leg models. It erases pixels in the parts, which is why it is
  // limited to cut figures, whose layers were made here and belong to nobody else.
  const feetNormalized =
    !registered && feetTemplates !== undefined && fitFeet(parts, legModels, feetTemplates, direction);

  const arm = (key: ArmKey): NativeArmModel<Layer> =>
    prepareNativeArm(parts[key], pivots[key], registered?.armParts?.[key]);
  const rebuilt = rebuiltArms(source, hint, parts, { la: arm('la'), ra: arm('ra') }, direction, Boolean(registered));
  const armModels = generated ? boundArms(rebuilt, registered!) : rebuilt.models;
  // Overrides what prepareNativeLeg chose: it marks legs with given segments as stiff.
  if (generated) for (const model of [legModels.ll, legModels.rl]) assign(model, { continuous: true, generated });
  if (!registered) for (const model of [armModels.la, armModels.ra]) model.continuous = true;

  return {
    direction,
    sourceHeight,
    profile,
    generated,
    explicit: Boolean(registered),
    separateLegs,
    legLabelsScreen: !registered,
    feetNormalized,
    parts,
    socketBody: registered ? parts.body : socketOf(rebuilt, parts, source, hint),
    armView: armLayout(direction),
    armModels,
    legModels,
    pivots,
    walkReference,
    pantsSelection: registered?.pantsSelection,
    torsoSelection: registered?.torsoSelection,
    headgearSelection: registered?.headgearSelection,
    footwearSelection: registered?.footwearSelection,
    hairSelection: registered?.hairSelection,
    upperBodyArt: registered?.upperBodyArt,
  };
}

/** Assigns every pixel of a figure to a part. The hips belong to both trunk and legs. */
function cutApart(
  source: Layer,
  hint: Layer,
  profile: boolean,
  rows: ArmRows,
  arms: Record<ArmKey, Layer> | undefined,
  headMask: Layer | undefined,
): Parts {
  const parts: Parts = { body: blank(), la: blank(), ra: blank(), ll: blank(), rl: blank() };
  // Registered arms claim their pixels first, the right before the left. With registered trunk and
  // arms this still matters, as it keeps hands in rows 116 to 122 out of the legs.
  const armAt = (x: number, y: number, i: number): ArmKey | undefined => {
    if (arms?.ra.pixels[i]) return 'ra';
    if (arms?.la.pixels[i]) return 'la';
    if (y < ARM_ROWS[0] || y > ARM_ROWS[1]) return undefined;
    const row = rows.get(y);
    // Lying between the arm's measured edges isn't enough; the bare body must also show an arm
    // there, or nothing.
    return ARMS.find((key) => row?.[key] && x >= row[key][0] && x <= row[key][1] && isBareArm(hint, i));
  };
  for (let i = 0; i < source.pixels.length; i++) {
    const color = source.pixels[i]!;
    if (!color) continue;
    const [x, y] = [i % FRAME, Math.floor(i / FRAME)];
    const leg: LegKey = !profile && x < 96 ? 'll' : 'rl';
    // The head mask comes before the arms, so hair that falls over a shoulder stays with the trunk
    // and doesn't swing.
    let part: PartKey = y >= FIRST_LEG_ROW ? leg : headMask?.pixels[i] ? 'body' : (armAt(x, y, i) ?? 'body');
    // Seen from the front, a pixel at (90, 110) that isn't part of an arm goes to the trunk, one
    // at (90, 117) to both trunk and left leg, and one at (90, 120) to the leg alone.
    if (part === 'body' && y >= HIPS[0]) part = leg;
    parts[part].pixels[i] = color;
    if (part === leg && y <= HIPS[1]) parts.body.pixels[i] = color;
  }
  return parts;
}

/** Whether a pixel of the bare body is skin, transparent, or the outline of skin. */
function isBareArm({ pixels }: Layer, i: number): boolean {
  const color = pixels[i]!;
  // Transparent counts, so that clothes reaching past the bare body can still go with the arm.
  if (alphaOf(color) < 128 || isSkin(color)) return true;
  const isDark = sumOf(color) < 195;
  // Only the neighbours to the left and right are checked, so a dark line with skin just above or
  // below it is no outline here.
  return isDark && (isSkin(pixels[i - 1]!) || isSkin(pixels[i + 1]!));
}

/** The point about which an arm turns: the middle of its topmost rows. */
function pivotOf(arm: Layer): Vec2 {
  const first = arm.pixels.findIndex(isSeen);
  // An empty arm turns about a point below the frame's last row.
  if (first < 0) return [96, FRAME];
  const top = Math.floor(first / FRAME);
  return [meanColumn(arm, top, top + 3, isSeen)!, top];
}

function shoulderIn(rows: ArmRows, key: ArmKey): Vec2 | undefined {
  // Takes the first row in the map's insertion order, so it relies on the rows having been entered
  // from top to bottom.
  const top = [...rows.keys()].find((y) => rows.get(y)![key]);
  if (top === undefined) return undefined;
  const middles = [top, top + 1, top + 2].flatMap((y) => {
    const row = rows.get(y)?.[key];
    return row ? [(row[0] + row[1]) / 2] : [];
  });
  // Edges of 60 to 70, 60 to 72 and 61 to 73 have their middles at 65, 66 and 67, which puts the
  // shoulder at 66. Absent rows are left out; the top one is always there, so the divisor isn't 0.
  return [middles.reduce((sum, x) => sum + x, 0) / middles.length, top];
}

/** Adds the known joints and the empty hands of a separately drawn body. */
function boundArms({ view, models }: RebuiltArms, registered: RegisteredParts): RebuiltArms['models'] {
  const bound = (key: ArmKey): NativeArmModel<Layer> => {
    // Registered joints and hands are stored under another naming of the sides than the models, so
    // each key is translated through the arm view first.
    const screen = armPartOf(view, key === 'la' ? 'l' : 'r');
    // Joints may be given in part. Each missing one keeps its measured value, and a wrist anchor
    // is preferred to a measured hand.
    const { S, E, H }: Partial<LimbPose> = registered.armBindings?.[screen] ?? {};
    const model = models[key];
    return {
      ...model,
      S: S ?? model.S,
      E: E ?? model.E,
      H: H ?? registered.wristAnchors?.[screen] ?? model.H,
      relaxedHand: registered.relaxedHands?.[screen],
      continuous: true,
      generated: true,
    };
  };
  return { la: bound('la'), ra: bound('ra') };
}

/** Puts shoes under both ankles. In profile, the far one is slightly ahead. */
function fitFeet(
  parts: Parts,
  models: NativeRig<Layer>['legModels'],
  templates: Readonly<Record<'l' | 'r', Layer>>,
  direction: Direction,
): boolean {
  const { profile, forward } = FACINGS[direction];
  const ahead = 3 * forward;
  let fitted = false;
  // Replaces everything from row 173 down, so a second call for the same part removes the first
  // shoe.
  const standOn = (key: LegKey, foot: Layer, dx = 0): void => {
    clearBox(parts[key], [0, 173, FRAME, FRAME]);
    lay(parts[key], foot, dx);
  };
  // Returns a new model with the same joints and upper pieces. The near and the far leg can thus
  // share them and differ only in foot and sole.
  const shod = (model: NativeLegModel<Layer>, { image, sole }: NonNullable<ReturnType<typeof fittedFoot>>) => ({
    ...model,
    layers: [model.layers[0], model.layers[1], image] as Segments,
    sole,
  });
  // In profile both shoes are fitted to the one visible leg. The left must come first: the right
  // one's branch redraws the near leg with the shoe that the left has put into its model.
  for (const side of SIDES) {
    const key: LegKey = profile ? 'rl' : `${side}l`;
    const foot = fittedFoot(templates[side], models[key].H);
    if (!foot) continue;
    fitted = true;
    if (!profile) {
      models[key] = shod(models[key], foot);
      standOn(key, foot.image);
    } else if (side === 'l') {
      models.rl = shod(models.rl, foot);
      // Serves as the far shoe until the right template, if it fits, replaces it.
      standOn('ll', foot.image, ahead);
    } else {
      models.far = shod(models.rl, foot);
      standOn('ll', foot.image, ahead);
      // The cut picture may still show both calves and shoes here. Redrawing the lower leg from
      // its model leaves just the near calf and shoe.
      clearBox(parts.rl, [0, 150, FRAME, FRAME]);
      lay(parts.rl, rowsOf(models.rl.layers[1], 150, 173));
      lay(parts.rl, models.rl.layers[2]);
    }
  }
  return fitted;
}

/** The trunk without the hands in front of the hips, and with the holes behind the arms filled. */
function socketOf({ body, owned }: RebuiltArms, parts: Parts, source: Layer, hint: Layer): Layer {
  // Skin is looked up on the bare body, so gloves over the hands are removed as well. The copy
  // keeps the trunk in `parts` whole.
  const torso = repaint(copyOf(body ?? parts.body), (color, x, y) =>
    y >= 118 && y <= 130 && isSkin(hint.pixels[y * FRAME + x]!) ? 0 : color,
  );
  return torsoUnderlap(torso, source, hint, owned ?? [parts.la, parts.ra]);
}
