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

/** What hangs on people is drawn larger than life, and where no hand covers it: nobody would see it otherwise. */

interface Place {
  /** How far its middle is to the right of who faces the viewer. */
  beside: number;
  /** The same, ahead of them: from the side a hand hangs in the middle. */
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
/** What lies farther out than this is on one hip, and hidden from the other side. */
const HIP = 7;
/** Pictures have half the pixels of the frame that bodies are built in. */
const GRID = 2;
const ROSE = '#c96b87';

export const isTrinket = (slot: EquipmentKind): boolean => Object.hasOwn(PLACES, slot);

/** The box of a slot on somebody who faces that way. */
export function trinketPlace(slot: EquipmentKind, direction: Direction): Box | undefined {
  const place = PLACES[slot];
  if (!place) return undefined;
  const { beside, ahead, top, width, height } = place;
  const { forward, depth, profile } = FACINGS[direction];
  if (beside * forward > HIP) return undefined;
  /** What hangs in the middle makes room for the hip that has come to the front. */
  const aside = Math.abs(beside) < HIP ? ahead * forward * Math.sign(depth) : 0;
  const middle = 96 + (profile ? ahead * forward : beside * depth + aside);
  return [GRID * Math.round((middle - width / 2) / GRID), top, width, height];
}

/** All that hangs on somebody, as it is seen from one side. */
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
