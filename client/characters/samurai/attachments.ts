import { entriesOf } from '../../../shared/kit/entries.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { blank, type Box, bounds, FRAME, type Layer, stretch } from '../../pixels/layer.ts';
import type { FrameAnatomy } from './frame-anatomy.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';
import { GRAIN } from './sleeves.ts';

/** Fits bags, belts, tools and trinkets to a samurai: each slot has a box on the body. */

const BOXES: Readonly<Partial<Record<EquipmentKind, (body: FrameAnatomy) => Box>>> = {
  bag: ({ torsoCenter, shoulder }) => [torsoCenter - 16, shoulder + 6, 32, 45],
  accessory: ({ torsoCenter, shoulder }) => [torsoCenter - 14, shoulder + 5, 27, 30],
  belt({ hipCenter, hipWidth, waist }) {
    const width = Math.min(42, hipWidth + 4);
    return [hipCenter - width / 2, waist - 9, width, 11];
  },
  tool: ({ hipCenter, hipWidth, waist }) => [hipCenter - hipWidth / 2 - 3, waist + 1, 10, 14],
  book: ({ hipCenter, hipWidth, waist }) => [hipCenter + hipWidth / 2 - 4, waist + 3, 10, 14],
  charm: ({ hipCenter, hipWidth, waist }) => [hipCenter + hipWidth / 2 - 4, waist - 5, 7, 8],
};

export const isAttached = (slot: EquipmentKind): boolean => Object.hasOwn(BOXES, slot);

/** The same player without bags, belts, tools and trinkets. */
export function unladen(loadout: SakuraLoadout): SakuraLoadout {
  const kept = entriesOf(loadout.other).filter(([slot, worn]) => worn && !isAttached(slot));
  return { ...loadout, other: Object.fromEntries(kept) };
}

const ON_HIPS = ['tool', 'book', 'charm'];
export const isFromBehind = (direction: string): boolean => direction.startsWith('north');

/** Width of a bag seen from the side, in pixels. */
const NARROW_BAG = 22;
/** How far a bag on the back is moved sideways in each direction, in pixels. */
const BACK: Readonly<Record<string, number>> = {
  'south-east': -12,
  east: -18,
  'north-east': -8,
  'north-west': 8,
  west: 18,
  'south-west': 12,
};

/** The box for an item `on` the body, or for the part that shows `past` it, behind the back or the far hip. */
export function boxFor(slot: EquipmentKind, direction: string, body: FrameAnatomy, lies: 'on' | 'past' = 'on'): Box {
  const [x, y, width, height] = BOXES[slot]!(body);
  if (slot === 'bag') {
    const aside = lies === 'past' || isFromBehind(direction) ? (BACK[direction] ?? 0) : 0;
    const isNarrow = direction === 'east' || direction === 'west';
    return isNarrow
      ? [body.torsoCenter - NARROW_BAG / 2 + aside, y, NARROW_BAG, height]
      : [x + aside, y, width, height];
  }
  /** Seen from behind, the right hip is on the other side. */
  return ON_HIPS.includes(slot) && isFromBehind(direction)
    ? [2 * body.hipCenter - x - width, y, width, height]
    : [x, y, width, height];
}

/** Scales an item to fit the upper left of a box, in whole pixels of the art. */
export function fitInto([x, y, width, height]: Box, thing: Layer): Layer {
  const shown = bounds(thing);
  if (!shown) return blank();
  const scale = Math.min(width / shown[2], height / shown[3]);
  const whole = (length: number): number => Math.ceil(length / GRAIN - 0.5);
  const size = [shown[2], shown[3]].map((length) => Math.max(1, whole(length * scale))) as [number, number];
  const half = FRAME / GRAIN;
  const small = stretch(blank(half, half), thing, shown, [whole(x), whole(y), ...size]);
  return stretch(blank(), small, [0, 0, half, half], [0, 0, FRAME, FRAME]);
}
