// Only for the rig editor.
import { clamp, type Vec2 } from '../../pixels/curve.ts';
import { SIDES } from '../../renderer/facing.ts';
import { joinLowerLeg } from '../fitting/female-lower-leg.ts';
import { lowerBoot } from '../fitting/rig-proportions.ts';
import { chain, linear, pinned, rotated } from '../../pixels/affine.ts';
import { blank, drawThrough, type Layer } from '../../pixels/layer.ts';
import type { DrawnLook } from '../posing/south-painter.ts';
import type { KitRequest } from './part-kit-build.ts';
import { PART_NAMES, type PartName, REST, type RigPartKit } from './part-kit.ts';
import type { Choices } from '../equipment-art.ts';

/** Moves, turns and stretches the parts of a figure by hand, each about its joint. */

export interface RigPartAdjustment {
  /** To the right and down. */
  x: number;
  y: number;
  /**
   * Scale about the joint, where 1 keeps the size.
   */
  sx: number;
  sy: number;
  /** In degrees, clockwise. */
  rotation: number;
}

/** What an editor saves. */
export interface RigAdjustments {
  version: 1;
  baseRevision: 40;
  skinId: string;
  direction: string;
  choices: Choices;
  /**
   * Holds only the parts that were tuned, with their limited values.
   */
  parts: Record<string, RigPartAdjustment>;
}

/**
 * The usual values leave a part as it was drawn.
 */
export const ADJUSTMENTS: Readonly<
  Record<keyof RigPartAdjustment, readonly [least: number, most: number, usual: number]>
> = {
  x: [-32, 32, 0],
  y: [-32, 32, 0],
  sx: [0.5, 1.5, 1],
  sy: [0.5, 1.5, 1],
  rotation: [-45, 45, 0],
};

const PIVOTS: Readonly<Record<string, Vec2>> = {
  head: [96, 59],
  torso: [96, 55],
  pelvis: [96, 111],
  lu: REST.l.shoulder,
  ru: REST.r.shoulder,
  lf: REST.l.elbow,
  rf: REST.r.elbow,
  lh: REST.l.hand,
  rh: REST.r.hand,
  lt: REST.l.hip,
  rt: REST.r.hip,
  ls: REST.l.knee,
  rs: REST.r.knee,
  lp: REST.l.ankle,
  rp: REST.r.ankle,
};
/**
 * The pivot of parts without a joint, such as bags and attachments.
 */
const MIDDLE: Vec2 = [96, 70];
/**
 * Parts that go into the joined lower leg, which has to be made again when one of them changes.
 */
const LOWER_LEG = new Set(['ls', 'rs', 'lp', 'rp']);

/** Limits the values to their ranges. Anything that isn't a number is replaced by the default. */
function limited(wanted: Partial<Record<keyof RigPartAdjustment, unknown>>): RigPartAdjustment {
  const within = (name: keyof RigPartAdjustment): number => {
    const [least, most, usual] = ADJUSTMENTS[name];
    const value = wanted[name];
    // A rotation of 90 becomes 45, whereas NaN or the text '1.2' gives the usual value.
    return typeof value === 'number' && Number.isFinite(value) ? clamp(value, least, most) : usual;
  };
  return { x: within('x'), y: within('y'), sx: within('sx'), sy: within('sy'), rotation: within('rotation') };
}

export interface RigTuning {
  /** Names of the parts that can be moved. */
  parts: string[];
  /**
   * Replaces the part's earlier adjustment instead of adding to it. After { x: 5 }, a call with {
   * y: 3 } leaves x at 0. Returns the values actually used.
   */
  tune(part: string, adjustment: Partial<Record<keyof RigPartAdjustment, unknown>>): RigPartAdjustment;
  exportAdjustments(): RigAdjustments;
}

/**
 * The kit's attachments are listed under one of two names, depending on the direction; `put`
 * accepts both.
 */
const partsOf = ({ kit, bag }: DrawnLook, front: boolean): Map<string, Layer> =>
  new Map([
    ...PART_NAMES.map((name): [string, Layer] => [name, kit[name]]),
    ...(kit.directionalBag ? [['directionalBag', kit.directionalBag] as const] : []),
    [front ? 'attachments' : 'directionalAttachments', kit.directionalAttachments],
    ['bagRear', bag.rear],
    ['bagFront', bag.front],
  ]);

/** Without a look, no parts can be moved. */
export function tuningOf({ skinId, direction, choices }: KitRequest, look?: DrawnLook): RigTuning {
  // Taken once, before any change. Every adjustment starts from these layers, so repeated tuning
  // doesn't blur or shift a part further. This relies on `put` exchanging layers instead of
  // drawing on them.
  const original = look ? partsOf(look, direction === 'south') : new Map<string, Layer>();
  const adjusted: Record<string, RigPartAdjustment> = {};

  return {
    parts: [...original.keys()],
    tune(part, wanted) {
      const untouched = original.get(part);
      // Thrown before anything is changed. Without a look the map is empty, so every name ends
      // here.
      if (!look || !untouched) throw new Error('Unknown rig part');
      const adjustment = limited(wanted);
      const { x, y, sx, sy, rotation } = adjustment;
      const pivot = PIVOTS[part] ?? MIDDLE;
      const map = chain(rotated((rotation * Math.PI) / 180), linear(sx, 0, 0, sy));
      // The joint itself lands at its old place plus the offset: with x 5 and y -2, the head's
      // moves from [96, 59] to [101, 57].
      put(look, part, drawThrough(blank(), untouched, pinned(pivot, [pivot[0] + x, pivot[1] + y], map)));
      adjusted[part] = adjustment;
      // Has to follow `put`, because it reads the new layer from the kit.
      if (LOWER_LEG.has(part)) rejoin(look.kit);
      return adjustment;
    },
    // Choices and adjustments are copied, so later tuning doesn't alter what was exported.
    exportAdjustments: () => ({
      version: 1,
      baseRevision: 40,
      skinId,
      direction,
      choices: { ...choices },
      parts: structuredClone(adjusted),
    }),
  };
}

/**
 * The kit is changed in place, but the bag is replaced by a new object with its other half kept.
 * Names are checked by `tune`, not here.
 */
function put(look: DrawnLook, part: string, layer: Layer): void {
  if (part === 'bagRear') look.bag = { ...look.bag, rear: layer };
  else if (part === 'bagFront') look.bag = { ...look.bag, front: layer };
  else if (part === 'attachments') look.kit.directionalAttachments = layer;
  else look.kit[part as PartName | 'directionalBag' | 'directionalAttachments'] = layer;
}

/** Joins shin and foot again after one of them was moved. */
function rejoin(kit: RigPartKit): void {
  // Other kits have no joined layer to renew.
  if (!kit.rigidLowerLegs) return;
  for (const side of SIDES) {
    const leg = joinLowerLeg(kit, side);
    // The boot is lowered after joining, on the combined leg. Both sides are renewed, even if only
    // one was moved.
    kit[`${side}lower`] = kit.balancedProportions ? lowerBoot(leg) : leg;
  }
}
