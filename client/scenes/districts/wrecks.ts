import type { Painter } from '../../renderer/painters.ts';
import { own } from '../../../shared/kit/own.ts';
import { groundLook } from '../ground/look.ts';

/** Wrecks on the roads of the first districts: each district was left by traffic of its own. */

export const WRECKS: Painter = {
  prop({ ctx, zoom, world, images, project }, prop) {
    const look = groundLook(world.id);
    const image = look && images[look.key];
    const picture = look?.table.wrecks?.[world.props.indexOf(prop)];
    const frame = look && picture ? own(look.sheet.marks, picture) : undefined;
    if (!image || !frame) return false;
    const [left, top, width, height, pivotX, pivotY, across, down] = frame;
    const at = project(prop.x - across / 2, prop.y - down / 2);
    const [x, y] = [at.x - pivotX * zoom, at.y - pivotY * zoom];
    ctx.drawImage(image, left, top, width, height, x, y, width * zoom, height * zoom);
    return true;
  },
};
