import type { MapRecord } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';

/** Brightens ground that is painted only with the map's colours, which were chosen for the evening. */

const isUnderSky = ({ indoor, floor, dungeon, expansion }: MapRecord): boolean =>
  !(indoor || floor || dungeon || expansion);

export const SUNLIGHT: Painter = {
  // Before ground details, which are bright already.
  order: -1,
  *marks({ world }, ctx, shown) {
    if (!isUnderSky(world)) return;
    const { width, height } = world;
    const corners = [
      [0, 0],
      [width, 0],
      [width, height],
      [0, height],
    ] as const;
    ctx.save();
    ctx.beginPath();
    for (const [x, y] of corners) ctx.lineTo((x - y) * 36, (x + y) * 18);
    // Of a neighbouring map, only the visible part may be brightened.
    const whole = corners.every(([x, y]) => shown(x, y) === 1);
    ctx.globalCompositeOperation = whole ? 'soft-light' : 'source-atop';
    ctx.fillStyle = whole ? '#fff3d6d0' : '#fff3d638';
    ctx.fill();
    ctx.restore();
    yield;
  },
};
