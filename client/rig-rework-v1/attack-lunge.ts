/*
 * Turns the progress of an attack into an offset and a lean for drawing. Whoever isn't attacking,
 * or mustn't move, gets the same resting value.
 */
import type { Direction } from '../renderer/directions.ts';
import type { CharacterView } from '../renderer/surface.ts';
import { attackDisplacement, attackProgress } from '../characters/weapon-attack-motion.ts';
import { slotsOf } from './policy.ts';

const STILL = { x: 0, y: 0, lean: 0 } as const;
const REACH = 0.45;

/** How a fighter's body moves during an attack: offset in pixels, and horizontal shear above the feet. */
export function rigAttackLunge(
  character: CharacterView,
  direction: Direction,
  now: number,
  height: number,
  reduced = false,
): { x: number; y: number; lean: number } {
  const { dead, resting, vehicle } = character;
  const progress = reduced || dead || resting || vehicle?.active ? undefined : attackProgress(character, now);
  if (progress === undefined) return STILL;
  const { x, y, lean } = attackDisplacement(slotsOf(character).weapon?.type, direction, progress);
  // The offset grows with the figure, but the lean is a ratio and stays as it is. With a height of
  // 90, an x of 0.2 becomes 0.2 * 90 * 0.45 = 8.1 pixels.
  return { x: x * height * REACH, y: y * height * REACH, lean };
}
