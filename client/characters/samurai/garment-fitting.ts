import type { EquipmentKind } from '../../../shared/types/item.ts';
import { alphaOf, blank, bounds, type Box, copyOf, lay, type Layer, repaint, stretch } from '../../pixels/layer.ts';
import { canvasOf, layerOf, rgbaOf } from '../picture-layers.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import { rowsWith, without } from '../sakura/samurai-pixels.ts';
import type { WearableFrame, WearableLayer } from '../wearables/catalog.ts';
import { selectionsFor } from '../wearables/first-three-equipment.ts';
import { clothe, pantsArtPath } from '../wearables/pants-visuals.ts';
import { nearest, sketch } from '../wearables/pixels.ts';
import { drawWeldingMask, WELDING_MASK } from '../wearables/welding-mask.ts';
import { boxFor, fitInto, isAttached, isFromBehind } from './attachments.ts';
import { coat, type StandingItem } from './coat.ts';
import type { DressingRoom } from './dressing-room.ts';
import { CHIN_ROW, type Dot, type FrameAnatomy, type HeadFit, mean } from './frame-anatomy.ts';
import { fitLegMaterial } from './leg-material.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';
import { hangingArms, poseOnArms } from './sleeves.ts';

/** Fits an ordinary item, as worn by a standing person, to the samurai in any pose. */

/** The torso's middle column in the art of ordinary people. */
const STANDING = 97;

/** The offset from a standing ordinary person to the samurai, in whole pixels of the art. */
const shiftOf = ({ torsoCenter, shoulder }: FrameAnatomy): Dot => [
  2 * nearest((torsoCenter - STANDING) / 2),
  2 * nearest((shoulder - CHIN_ROW) / 2),
];

interface Item extends StandingItem {
  id: string;
  /** The item without its wearer: the part on the body, and the part that shows behind it. */
  loose: { on?: Layer; past?: Layer };
}

function standingItem(
  room: DressingRoom,
  loadout: SakuraLoadout,
  direction: string,
  slot: EquipmentKind,
): Promise<Item | undefined> {
  const worn = loadout.other[slot];
  return room.shared(JSON.stringify([loadout.skin, direction, slot, worn]), async () => {
    const standing = await room.standing(loadout, direction, { [slot]: worn });
    const choice = standing && selectionsFor(standing.visual)[slot];
    const part = choice && standing.frame.parts[choice.id];
    if (!part) return undefined;
    const whole = await room.item(part, choice.color);
    const input = choice.id === WELDING_MASK ? await maskOn(room, whole, standing.frame, direction) : whole;
    const cloth = slot === 'pants' ? pantsArtPath(loadout.skin, choice.variant, direction) : undefined;
    if (cloth) {
      const shape = copyOf(input);
      clothe(rgbaOf(input), rgbaOf(shape), rgbaOf(await room.picture(cloth)), input.width, input.height);
    }
    const alone = async (layer?: WearableLayer): Promise<Layer | undefined> =>
      layer && room.item({ ...part, layers: [layer] }, choice.color);
    return {
      id: choice.id,
      input,
      person: await room.picture(standing.frame.body),
      loose: { on: await alone(part.loose?.on), past: await alone(part.loose?.past) },
    };
  });
}

/** The welding mask, fitted to the person's head. */
async function maskOn(
  room: DressingRoom,
  mask: Layer,
  { body, parts }: WearableFrame,
  direction: string,
): Promise<Layer> {
  const { canvas, ctx } = sketch(mask.width, mask.height);
  const cap = parts.cap?.layers[0];
  drawWeldingMask(ctx, canvasOf(mask), direction, await room.image(body), cap && (await room.image(cap.path)));
  return layerOf(canvas);
}

/**
 * The item in the samurai's frame; undefined if there is no art for it. `outline` is the mask of the legs or feet that
 * it covers, `head` the placement of the head for headwear.
 */
export async function foreign(
  room: DressingRoom,
  loadout: SakuraLoadout,
  moment: SamuraiMoment,
  anatomy: FrameAnatomy,
  slot: EquipmentKind,
  { outline, head }: { outline?: Layer; head?: HeadFit },
): Promise<Layer | undefined> {
  const { direction } = moment;
  const item = await standingItem(room, loadout, direction, slot);
  if (!item) return undefined;
  const { id, input, loose } = item;
  const box = bounds(input);
  if (id === 'sacredCord') return box ? tieToHand(input, box, anatomy) : blank();
  if (isAttached(slot)) {
    const hung = loose.on ? fitInto(boxFor(slot, direction, anatomy), loose.on) : blank();
    /** Hands are in front of every item but a bag that is seen from behind. */
    return slot === 'bag' && isFromBehind(direction) ? hung : without(hung, anatomy.arms);
  }
  if (!box) return blank();
  if (slot === 'armor') return coat(item, await room.art.bareBody(moment), anatomy, shiftOf(anatomy));
  if (slot === 'arms' || slot === 'hands')
    return poseOnArms(blank(), input, hangingArms(item.person), await room.art.bareBody(moment), anatomy, 'fingertips');
  if (head) return onHead(input, head);
  return outline ? fitLegMaterial(input, outline) : undefined;
}

/** The part of an item that shows behind its wearer. */
export async function seenPast(
  room: DressingRoom,
  loadout: SakuraLoadout,
  { direction }: SamuraiMoment,
  anatomy: FrameAnatomy,
  slot: EquipmentKind,
): Promise<Layer | undefined> {
  const past = (await standingItem(room, loadout, direction, slot))?.loose.past;
  return past && fitInto(boxFor(slot, direction, anatomy, 'past'), past);
}

/** Moves and scales headwear like the head. */
export function onHead(input: Layer, { sourceCenter, dx, dy, scale }: HeadFit): Layer {
  const { width, height } = input;
  const left = sourceCenter + dx - scale * sourceCenter;
  const top = CHIN_ROW + dy - scale * CHIN_ROW;
  return stretch(blank(), input, [0, 0, width, height], [left, top, scale * width, scale * height]);
}

/** Keeps one of a pair of cords: the one on the sword hand, slightly above the hilt. */
function tieToHand(input: Layer, [left, , width]: Box, { grip, torsoCenter }: FrameAnatomy): Layer {
  const middle = left + (width - 1) / 2;
  const isOnHand = (x: number): boolean => x > middle === grip[0] > torsoCenter;
  const tie = repaint(copyOf(input), (color, x) => (isOnHand(x) ? color : 0));
  const { rows, filled } = rowsWith(tie);
  if (!filled.length) return tie;
  const dx = nearest(grip[0] - mean(rows.flat()));
  const dy = nearest(grip[1] - 4 - mean(rows.flatMap((columns, y) => columns.map(() => y))));
  return lay(blank(), tie, dx, dy);
}

/** An ordinary weapon without the hand that holds it. */
export interface WeaponProp {
  image: Layer;
  grip: Dot;
  /** The direction from the grip to the tip, in radians. */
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
    if (!alphaOf(color)) return;
    const [x, y] = [i % width, Math.floor(i / width)];
    const away = (x - gx) ** 2 + (y - gy) ** 2;
    if (away > far) [tip, far] = [[x, y], away];
  });
  return Math.atan2(tip[1] - gy, tip[0] - gx);
}
