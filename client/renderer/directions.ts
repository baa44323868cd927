/** The eight ways a figure can face on screen, clockwise from the right. */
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

/** The same ways as art has them: from the one that faces the viewer, the other way round. */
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

/** A facing is an angle in tile space; the isometric view turns it by an eighth. */
export function screenDirection(facing = 0): Direction {
  const dx = Math.cos(facing);
  const dy = Math.sin(facing);
  const angle = Math.atan2((dx + dy) / 2, dx - dy);
  return DIRECTIONS[(Math.round(angle / (Math.PI / 4)) + 8) % 8]!;
}

/** The screen angle of a direction; an unknown name looks east. */
export const directionAngle = (direction: string): number =>
  (Math.max(0, DIRECTIONS.indexOf(direction as Direction)) * Math.PI) / 4;
