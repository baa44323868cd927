import {
  alphaOf,
  blank,
  bounds,
  type Box,
  copyOf,
  lay,
  type Layer,
  rowsOf,
  stretch,
} from '../../rig-rework-v1/pixels/layer.ts';
import { rgbaOf } from '../picture-layers.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import { selectionsFor } from '../wearables/first-three-equipment.ts';
import { clothe, pantsArtPath } from '../wearables/pants-visuals.ts';
import { nearest } from '../wearables/pixels.ts';
import { coat } from './coat.ts';
import type { DressingRoom } from './dressing-room.ts';
import { CHIN_ROW, type Dot, type FrameAnatomy, type HeadFit } from './frame-anatomy.ts';
import { fitLegMaterial } from './leg-material.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';

/** Carries one ordinary item from a person who stands to the samurai in any pose. */

/** Where things that hang about the body go: as large as fits into the box. */
const BOXES: Readonly<Record<string, (anatomy: FrameAnatomy, direction: string) => Box>> = {
  head: ({ headBox: [x, y, width, height] }) => [x - 1, y - 2, width + 3, Math.min(13, Math.ceil(height * 0.55))],
  bag: ({ torsoCenter, headBox: [, y, , height] }, direction) => {
    const width = direction === 'east' || direction === 'west' ? 22 : 32;
    return [torsoCenter - width / 2, y + height + 6, width, 45];
  },
  belt: ({ hipCenter, hipWidth, waist }) => {
    const width = Math.min(42, hipWidth + 4);
    return [hipCenter - width / 2, waist - 9, width, 11];
  },
  tool: ({ hipCenter, hipWidth, waist }) => [hipCenter - hipWidth / 2 - 3, waist + 1, 10, 14],
  book: ({ hipCenter, hipWidth, waist }) => [hipCenter + hipWidth / 2 - 4, waist + 3, 10, 14],
  charm: ({ hipCenter, hipWidth, waist }) => [hipCenter + hipWidth / 2 - 4, waist - 5, 7, 8],
  accessory: ({ torsoCenter, headBox: [, y, , height] }) => [torsoCenter - 14, y + height + 5, 27, 30],
};

/**
 * The item in the samurai's frame; nothing when there is no art for it. `outline` is where it may go, `head` how an
 * ordinary head sits there.
 */
export async function foreign(
  room: DressingRoom,
  loadout: SakuraLoadout,
  moment: SamuraiMoment,
  anatomy: FrameAnatomy,
  slot: string,
  outline: Layer,
  head?: HeadFit,
): Promise<Layer | undefined> {
  const { direction } = moment;
  const standing = await room.standing(loadout, direction, { [slot]: loadout.other[slot] });
  const choice = standing && selectionsFor(standing.visual)[slot];
  const part = choice && standing.frame.parts[choice.id];
  if (!part) return undefined;
  const input = await room.item(part, choice.color);
  const cloth = slot === 'pants' ? pantsArtPath(loadout.skin, choice.variant, direction) : undefined;
  if (cloth) {
    const shape = copyOf(input);
    clothe(rgbaOf(input), rgbaOf(shape), rgbaOf(await room.picture(cloth)), input.width, input.height);
  }
  const box = bounds(input);
  if (!box) return blank();
  if (choice.id === 'sacredCord') return tieToHand(input, box, anatomy);
  if (slot === 'armor') return coat(input, await room.picture(standing.frame.body), outline, anatomy);
  if (slot === 'head' && head) return onHead(input, head);
  const place = BOXES[slot]?.(anatomy, direction);
  return place ? into(input, box, place) : fitLegMaterial(input, outline);
}

/** Headwear goes where the head goes. */
export function onHead(input: Layer, { sourceCenter, dx, dy, scale }: HeadFit): Layer {
  const { width, height } = input;
  const left = sourceCenter + dx - scale * sourceCenter;
  const top = CHIN_ROW + dy - scale * CHIN_ROW;
  return stretch(blank(), input, [0, 0, width, height], [left, top, scale * width, scale * height]);
}

function into(input: Layer, [x, y, width, height]: Box, [left, top, wide, tall]: Box): Layer {
  const scale = Math.min(wide / width, tall / height);
  const [w, h] = [width, height].map((length) => Math.max(1, nearest(length * scale))) as [number, number];
  return stretch(blank(), input, [x, y, width, height], [left, top, w, h]);
}

/** Of a pair of ties only the one on the sword hand is seen, a little above the hilt. */
function tieToHand(input: Layer, [left, , width]: Box, { grip, torsoCenter }: FrameAnatomy): Layer {
  const middle = left + (width - 1) / 2;
  const places: Dot[] = [];
  input.pixels.forEach((color, i) => {
    const [x, y] = [i % input.width, Math.floor(i / input.width)];
    if (alphaOf(color) && x > middle === grip[0] > torsoCenter) places.push([x, y]);
  });
  const tie = blank();
  if (!places.length) return tie;
  const mean = (axis: 0 | 1): number => places.reduce((sum, place) => sum + place[axis], 0) / places.length;
  const [dx, dy] = [nearest(grip[0] - mean(0)), nearest(grip[1] - 4 - mean(1))];
  for (const [x, y] of places) {
    const [tx, ty] = [x + dx, y + dy];
    if (tx >= 0 && ty >= 0 && tx < tie.width && ty < tie.height)
      tie.pixels[ty * tie.width + tx] = input.pixels[y * input.width + x]!;
  }
  return tie;
}

const ON_LIMBS = ['pants', 'feet', 'head', 'arms', 'hands'];

/** Brings what hangs from the armour back in front of legs that were painted anew. */
export async function restoreLegAttachments(
  room: DressingRoom,
  picture: Layer,
  base: Layer,
  { selected }: SakuraLoadout,
  moment: SamuraiMoment,
  from: number,
  to: number,
): Promise<void> {
  const worn = blank();
  for (const { id, slot } of selected) if (!ON_LIMBS.includes(slot)) lay(worn, await room.art.piece(moment, id));
  lay(picture, lay(rowsOf(base, from, to), worn, 0, 0, 'keep'));
}

/** An ordinary weapon without the hand that holds it. */
export interface WeaponProp {
  image: Layer;
  grip: Dot;
  /** The way from the grip to the tip. */
  angle: number;
}

export async function weaponProp(
  room: DressingRoom,
  loadout: SakuraLoadout,
  direction: string,
): Promise<WeaponProp | undefined> {
  const { weapon = '' } = loadout;
  const held = await room.standing(loadout, direction, { weapon: { type: weapon, artId: weapon } }, weapon);
  const part = held?.frame.parts[weapon];
  if (!part?.grip) return undefined;
  const image = await room.item({ ...part, layers: part.layers.filter(({ role }) => role !== 'fingers') });
  return { image, grip: part.grip, angle: angleFrom(image, part.grip) };
}

function angleFrom({ width, pixels }: Layer, [gx, gy]: Dot): number {
  let [tip, far]: [Dot, number] = [[gx, gy], 0];
  pixels.forEach((color, i) => {
    const [x, y] = [i % width, Math.floor(i / width)];
    const away = (x - gx) ** 2 + (y - gy) ** 2;
    if (alphaOf(color) && away > far) [tip, far] = [[x, y], away];
  });
  return Math.atan2(tip[1] - gy, tip[0] - gx);
}
