import type { MapRecord } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';

/** The sun on ground that is painted from a map's colours alone: they were mixed for the evening. */

const isUnderSky = ({ indoor, floor, dungeon, expansion }: MapRecord): boolean =>
  !(indoor || floor || dungeon || expansion);

export const SUNLIGHT: Painter = {
  // Before all that lies on the ground: its pictures are drawn in the sun.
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
    // Of a neighbour some is seen, and what is not there must stay dark.
    const whole = corners.every(([x, y]) => shown(x, y) === 1);
    ctx.globalCompositeOperation = whole ? 'soft-light' : 'source-atop';
    ctx.fillStyle = whole ? '#fff3d6d0' : '#fff3d638';
    ctx.fill();
    ctx.restore();
    yield;
  },
};
