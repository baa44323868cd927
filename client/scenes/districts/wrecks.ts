/*
 * Cuts the pictures of a district's wrecks out of the ground's sheet and draws them in place of
 * props. Loading stores each piece in the stage's `images` under a key made from its name, and
 * drawing finds it by the same key. Which wreck a prop becomes depends on its position in the
 * map's list of props.
 */
import { own } from '../../../shared/kit/own.ts';
import type { MapProp, MapRecord } from '../../../shared/types/world.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Stage } from '../../renderer/surface.ts';
import { groundLook } from '../ground/look.ts';
import type { MarkFrame } from '../ground/sheet.ts';

/** Draws wrecks on roads; each district has its own kinds of vehicles. */

const keyOf = (wreck: string): string => `wreck.${wreck}`;

/** Copies the wrecks from the ground's sheet, which is dropped when the ground has been painted. */
async function cutWrecks({ images }: Stage, { id }: MapRecord): Promise<void> {
  const { sheet, table } = groundLook(id)!;
  // Wrecks cut earlier are skipped, and if none is missing the sheet isn't loaded at all.
  const missing = table.wrecks!.filter((wreck) => !images[keyOf(wreck)]);
  if (!missing.length) return;
  const whole = await loadSprite(sheet.sheet);
  for (const wreck of missing) {
    const [left, top, width, height] = own(sheet.marks, wreck)!;
    const { canvas, ctx } = makeDrawing(width, height);
    ctx.drawImage(whole, left, top, width, height, 0, 0, width, height);
    images[keyOf(wreck)] = canvas;
  }
}

function wreckAt(map: MapRecord, prop: MapProp): { key: string; frame: MarkFrame } | undefined {
  const look = groundLook(map.id);
  // The prop must be the very object from `map.props`, as it is found by identity. Changing the
  // order of either list changes which vehicle stands where.
  const wreck = look?.table.wrecks?.[map.props.indexOf(prop)];
  const frame = wreck && own(look.sheet.marks, wreck);
  return frame ? { key: keyOf(wreck), frame } : undefined;
}

export const WRECKS: Painter = {
  art: [{ when: ({ id }) => groundLook(id)?.table.wrecks, load: cutWrecks, optional: true }],
  prop({ ctx, zoom, world, images, project }, prop) {
    const wreck = wreckAt(world, prop);
    const image = wreck && images[wreck.key];
    // Until the wreck has been cut, the prop is reported as not drawn.
    if (!image) return false;
    const [, , width, height, pivotX, pivotY, across, down] = wreck.frame;
    // A prop's position is the middle of its footprint, while the picture's pivot belongs on the
    // upper corner, half the size back along both axes.
    const at = project(prop.x - across / 2, prop.y - down / 2);
    ctx.drawImage(image, at.x - pivotX * zoom, at.y - pivotY * zoom, width * zoom, height * zoom);
    return true;
  },
  propBounds(map, prop) {
    // Needs only the frame, not the picture, so the bounds are known before loading ends. A wreck
    // of 4 by 2 tiles at (10, 10) reaches from 8 to 12 and from 9 to 11.
    const wreck = wreckAt(map, prop);
    if (!wreck) return undefined;
    const [, , , , , , across, down] = wreck.frame;
    const [x, y] = [across / 2, down / 2];
    return { left: prop.x - x, right: prop.x + x, top: prop.y - y, bottom: prop.y + y };
  },
};
