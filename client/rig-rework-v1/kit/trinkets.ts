import { keysOf } from '../../../shared/kit/entries.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { WearableLayer } from '../../characters/wearables/catalog.ts';
import { readCell } from '../../characters/worn-cells.ts';
import { blank, type Box, lay, type Layer, stretch } from '../../pixels/layer.ts';
import { withoutLine } from '../../pixels/outline.ts';
import { inDye } from '../../pixels/tones.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import type { RigSource, WornArt } from './worn-art.ts';
import type { Choices } from '../equipment-art.ts';

/** Small items that hang on people are drawn larger than life, and where no hand covers them, to be visible. */

interface Place {
  /** Distance of its centre from the body's middle, to the right when seen from the front. */
  beside: number;
  /** The same towards the front, for profiles, where a hand covers the middle. */
  ahead: number;
  top: number;
  width: number;
  height: number;
}

const PLACES: Readonly<Partial<Record<EquipmentKind, Place>>> = {
  tool: { beside: -11, ahead: -14, top: 104, width: 10, height: 14 },
  charm: { beside: 1, ahead: 12, top: 102, width: 10, height: 14 },
  book: { beside: 13, ahead: -14, top: 104, width: 10, height: 14 },
  accessory: { beside: 0, ahead: 0, top: 62, width: 26, height: 30 },
};
/** Items farther out than this hang on one hip, and are hidden from the other side. */
const HIP = 7;
/** Pixels of the frame per pixel of a picture. */
const GRID = 2;
const ROSE = '#c96b87';

export const isTrinket = (slot: EquipmentKind): boolean => Object.hasOwn(PLACES, slot);

/** The box of an item, or undefined if it is hidden in that direction. */
export function trinketPlace(slot: EquipmentKind, direction: Direction): Box | undefined {
  const place = PLACES[slot];
  if (!place) return undefined;
  const { beside, ahead, top, width, height } = place;
  const { forward, depth, profile } = FACINGS[direction];
  if (beside * forward > HIP) return undefined;
  /** Seen diagonally, items in the middle make room for the hip in front. */
  const aside = Math.abs(beside) < HIP ? ahead * forward * Math.sign(depth) : 0;
  const middle = 96 + (profile ? ahead * forward : beside * depth + aside);
  return [GRID * Math.round((middle - width / 2) / GRID), top, width, height];
}

/** All freely hanging items, as seen from one direction. */
export async function hangTrinkets(
  selected: Choices,
  direction: Direction,
  art: WornArt,
  source: RigSource,
): Promise<Layer | undefined> {
  let hung: Layer | undefined;
  for (const slot of keysOf(PLACES)) {
    const id = selected[slot];
    const box = trinketPlace(slot, direction);
    const loose = id && box && (await art.part(id, slot, direction))?.loose;
    const drawn = loose && (loose.on ?? loose.past);
    if (!drawn) continue;
    const picture = await alone(source, drawn);
    const shown = id.startsWith('sakura') ? inDye(picture, ROSE) : picture;
    const { width, height } = picture;
    hung ??= blank();
    const outside = FACINGS[direction].profile && slot !== 'accessory';
    stretch(
      hung,
      outside ? withoutLine(shown) : shown,
      [0, 0, width, height],
      [box[0], box[1], GRID * width, GRID * height],
    );
  }
  return hung;
}

async function alone(source: RigSource, { path }: WearableLayer): Promise<Layer> {
  const { path: address, cut } = readCell(path);
  const sheet = await source.sheet(address);
  if (!cut) return sheet;
  const [x, y, width, height] = cut;
  return lay(blank(width, height), sheet, -x, -y);
}
