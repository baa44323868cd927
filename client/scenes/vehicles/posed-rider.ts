import { mix } from '../../pixels/curve.ts';
import type { CharacterView, Point } from '../../renderer/surface.ts';
import { type Chassis, drawAgain, drawChassisFront, seatOf, spotOf } from './scooter-rider.ts';
import { SCOOTER_SOCKETS } from './sockets.ts';

/** Draws the animated figure of a player on a vehicle, with all equipment. */

/** Height of a person in the pixels of a vehicle's frame. */
const PERSON = 151.6;
/** The part of a person below the saddle. */
export const BELOW_SADDLE = 62 / 175;
/** Size of a hand, which is drawn over the handlebars. */
const HAND = 11;

const riders = new WeakMap<CharacterView, CharacterView>();

/** The player's record with a riding pose, cached between frames. */
export function riderOf(entity: CharacterView, riding: CharacterView['riding']): CharacterView {
  let rider = riders.get(entity);
  if (!rider) {
    rider = { ...entity, vehicle: undefined, action: undefined, walking: false };
    riders.set(entity, rider);
  }
  rider.riding = riding;
  return rider;
}

/** A person mounting or dismounting: progress, position and height. */
export interface Rising extends Point {
  rising: number;
  height: number;
}

/** Draws the rider; returns false if the figure isn't ready or can't be drawn this way. */
export function drawPosedRider(chassis: Chassis, entity: CharacterView, from?: Rising): boolean {
  const { ctx, frame, direction, avatar, scale, now } = chassis;
  const usual = SCOOTER_SOCKETS[direction];
  const sockets = frame.rider ?? usual;
  const { standing, side = usual.side ?? 1, grips = usual.grips } = sockets;
  const rising = from?.rising ?? 0;
  const rider = riderOf(entity, standing ? 'board' : rising ? 'mounting' : 'scooter');
  rider.rising = rising;
  const look = avatar.poses?.(rider) && avatar.key?.(rider, direction);
  if (!look || !avatar.kits?.has(look.key)) return false;

  const spot = spotOf(chassis);
  let height = PERSON * scale;
  const feet: Point = standing && sockets.footboard ? spot(sockets.footboard) : seatOf(chassis);
  if (!standing) feet.y += BELOW_SADDLE * height;
  if (from) {
    feet.x = mix(feet.x, from.x, rising);
    feet.y = mix(feet.y, from.y, rising);
    height = mix(height, from.height, rising);
  }
  const paint = (): void => avatar.paint(ctx, rider, feet.x, feet.y, height, direction, 0, now);
  paint();
  /** More than halfway out of the saddle they stand beside the vehicle. */
  if (rising > 0.5) return true;
  if (direction.startsWith('north')) {
    /** Seen from behind, the vehicle hides the legs. */
    const [left, , right, bottom] = frame.bounds;
    const [, saddle] = sockets.seat ?? usual.seat!;
    if (direction === 'north' && !standing) drawAgain(chassis, [left, saddle + 2, right, bottom]);
    return true;
  }
  drawChassisFront(chassis, sockets, side);
  if (!grips) return true;
  ctx.save();
  ctx.beginPath();
  for (const { x, y } of grips.map(spot)) {
    ctx.moveTo(x + HAND * scale, y);
    ctx.arc(x, y, HAND * scale, 0, 2 * Math.PI);
  }
  ctx.clip();
  paint();
  ctx.restore();
  return true;
}
