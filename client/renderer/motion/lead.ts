import { distance } from '../../../shared/kit/distance.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { along, circleCrossings } from '../../../shared/world/walking.ts';
import { goalOf, isHeld, isKeys, sameDirection } from './inputs.ts';
import type { LocalMotion } from './local-motion.ts';

/** In tiles. */
export const MOST_LEAD = 0.5;
const CONFIRMED_LEASE_MS = 500;

/**
 * Limits how far the character may be ahead of the server to half a tile, by shortening the step. The character is
 * never moved back.
 */
export function capLead(motion: LocalMotion, position: Position, previous: Point, now: number): void {
  const { authoritative, resting, trainingPhase } = motion;
  if (!authoritative || resting || trainingPhase === 'moving') return;
  const anchor = confirmedPlace(motion, authoritative, now);
  const way = wantedDirection(motion, anchor);
  const length = Math.hypot(way.x, way.y);
  if (!length || distance(position, anchor) <= MOST_LEAD) return;
  const lead = ((position.x - anchor.x) * way.x + (position.y - anchor.y) * way.y) / length;
  // A character that the server has just moved out of an obstacle isn't limited.
  if (lead <= MOST_LEAD || motion.world.blocked(authoritative.x, authoritative.y, position.mapId)) return;

  const start = distance(previous, anchor);
  if (start <= MOST_LEAD) {
    const [, exit] = circleCrossings(previous, position, anchor, MOST_LEAD);
    Object.assign(position, along(previous, position, Math.max(0, Math.min(1, exit))));
  } else if (distance(position, anchor) > start) {
    position.x = previous.x;
    position.y = previous.y;
  }
}

/** The estimated position on the server, which walks on in the confirmed direction until the player turned. */
function confirmedPlace(motion: LocalMotion, authoritative: Position, now: number): Position {
  const { confirmedKeys: keys, confirmedAnchorAt, confirmedLeaseUntil, confirmedTurnAt, changedAt, intent } = motion;
  const anchor = { ...authoritative };
  if (!isHeld(keys)) return anchor;
  const straight = isKeys(intent) && sameDirection(intent.data, keys);
  const until = straight ? now : Math.min(now, confirmedTurnAt ?? changedAt ?? motion.received);
  const elapsed = Math.min(CONFIRMED_LEASE_MS, until - confirmedAnchorAt, confirmedLeaseUntil - confirmedAnchorAt);
  const step = (motion.speed * Math.max(0, elapsed)) / 1000 / Math.hypot(keys.x, keys.y);
  motion.ground.move(anchor, keys.x * step, keys.y * step);
  return anchor;
}

function wantedDirection({ intent }: LocalMotion, anchor: Point): Point {
  if (isKeys(intent)) return { x: intent.data.x ?? 0, y: intent.data.y ?? 0 };
  const goal = intent && goalOf(intent);
  return goal ? { x: goal.x - anchor.x, y: goal.y - anchor.y } : { x: 0, y: 0 };
}
