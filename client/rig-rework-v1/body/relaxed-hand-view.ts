import type { Direction } from '../../renderer/directions.ts';
import type { Side } from '../../renderer/facing.ts';

/** Which arm of the atlas hangs on a side of the picture: left and right from the front, then both from behind. */
export function relaxedHandView(direction: Direction, screenSide: Side): { armColumn: number } {
  const rear = direction.startsWith('north') ? 2 : 0;
  return { armColumn: rear + (direction.includes('west') === (screenSide === 'l') ? 1 : 0) };
}
