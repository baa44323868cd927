/** The eight directions of a figure on screen, clockwise from the right. */
export const DIRECTIONS = [
  'east',
  'south-east',
  'south',
  'south-west',
  'west',
  'north-west',
  'north',
  'north-east',
] as const;

export type Direction = (typeof DIRECTIONS)[number];

/** The same directions in the order of art: from the front, anticlockwise. */
export const TURNS = [
  'south',
  'south-east',
  'east',
  'north-east',
  'north',
  'north-west',
  'west',
  'south-west',
] as const satisfies readonly Direction[];

/** The screen direction of a facing, which is an angle in tile space; the isometric view rotates it by 45 degrees. */
export function screenDirection(facing = 0): Direction {
  const dx = Math.cos(facing);
  const dy = Math.sin(facing);
  const angle = Math.atan2((dx + dy) / 2, dx - dy);
  return DIRECTIONS[(Math.round(angle / (Math.PI / 4)) + 8) % 8]!;
}

/** The screen angle of a direction; an unknown name looks east. */
export const directionAngle = (direction: string): number =>
  (Math.max(0, DIRECTIONS.indexOf(direction as Direction)) * Math.PI) / 4;
