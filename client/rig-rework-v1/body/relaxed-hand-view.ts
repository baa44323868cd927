import type { Direction } from '../../renderer/directions.ts';
import type { Side } from '../../renderer/facing.ts';

/** The atlas's column for the arm on one side of the picture: two seen from the front, then two from behind. */
export function relaxedHandView(direction: Direction, screenSide: Side): { armColumn: number } {
  const rear = direction.startsWith('north') ? 2 : 0;
  return { armColumn: rear + (direction.includes('west') === (screenSide === 'l') ? 1 : 0) };
}
