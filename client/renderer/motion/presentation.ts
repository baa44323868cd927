/*
 * Works out the pose in which the locally controlled character is drawn in the next frame. A
 * released key holds it in place, a clicked route is walked from the drawn position, and otherwise
 * it follows the predicted model while the remaining error fades. Corrections are kept small or
 * put off during turns, so that they don't show as jerks. The functions also change the motion
 * they are given: the stop position, the rest of the route and the `walksAfter` flag carry over to
 * the next frame.
 */
import { distance } from '../../../shared/kit/distance.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { along, REACHED } from '../../../shared/world/walking.ts';
import { isHeld, isKeys } from './inputs.ts';
import { capLead, MOST_LEAD } from './lead.ts';
import type { LocalMotion } from './local-motion.ts';
import { advance } from './walk.ts';
import type { MotionModel } from './walk.ts';

/** Where and how the character is drawn. */
export interface Pose extends Point {
  walking: boolean;
  facing: number;
}

const SETTLE_AFTER_MS = 250;
/**
 * Time constant of the easing; the speed limits below may slow it further.
 */
const EASE_MS = 350;
/** Tiles per second. */
const SETTLE_SPEED = 0.5;
/** As a fraction of the walking speed. */
const CATCH_UP = 0.25;

/** The pose `dt` milliseconds later: standing after a released key, on a route, or following the model. */
export function present(motion: LocalMotion, model: MotionModel, dt: number, now: number): Pose {
  // A stop wins over a route, unless the motion is locked.
  if (motion.stopPosition && !motion.locked) return standStill(motion, motion.stopPosition, model, dt, now);
  if (motion.clickPath) return walkRoute(motion, motion.clickPath, model, dt, now);
  return followModel(motion, model, dt, now);
}

function standStill(motion: LocalMotion, stop: Pose, model: MotionModel, dt: number, now: number): Pose {
  // Without a known change time the wait counts as just begun, so nothing settles yet.
  const { intent, ack, confirmedKeys, changedAt = now } = motion;
  // The server has acknowledged the latest key input and no longer holds keys. Settling earlier
  // would pull the character towards an outdated position.
  const heard = isKeys(intent) && ack >= intent.seq && !isHeld(confirmedKeys);
  // Moves `stop` itself, so the progress lasts into the next frame.
  if (heard && !model.path.length && now - changedAt >= SETTLE_AFTER_MS) settle(motion, stop, model.mapId, dt);
  return { x: stop.x, y: stop.y, facing: stop.facing, walking: false };
}

function walkRoute(motion: LocalMotion, route: Point[], model: MotionModel, dt: number, now: number): Pose {
  const { intent, ack, pending } = motion;
  const from = motion.display ?? model;
  // A copy of the model, placed where the character is drawn. `from` comes second so that its
  // position wins.
  const walker: MotionModel = { ...model, ...from, keys: undefined, path: route, walking: false };
  advance(walker, now - dt, now, motion.ground);
  capLead(motion, walker, from, now);
  // An empty array is still truthy, so frames after the arrival come here too and can settle.
  motion.clickPath = walker.path;
  // Settles only when both paths are finished and no input is open; before that the server may
  // still be on its way.
  if (!walker.path.length && !model.path.length && !pending.length && (!intent || ack >= intent.seq)) {
    settle(motion, walker, model.mapId, dt);
    walker.walking = false;
  }
  return { x: walker.x, y: walker.y, walking: walker.walking, facing: walker.facing };
}

function followModel(motion: LocalMotion, model: MotionModel, dt: number, now: number): Pose {
  const from = motion.display ?? model;
  const { error } = motion;
  const length = Math.hypot(error.x, error.y);
  // Two thresholds keep it from flipping: catching up on foot starts above `MOST_LEAD` and, once
  // begun, lasts until the error is within `REACHED`.
  motion.walksAfter = !isKeys(motion.intent) && length > (motion.walksAfter ? REACHED : MOST_LEAD);
  if (motion.walksAfter) return walkAfter(motion, model, from, dt);
  // Share of the error that remains. With a length of 0.4 and a correction of 0.1 it is 0.75; the
  // check for 0 avoids a division by zero.
  const left = length ? 1 - correction(motion, model, length, dt, now) / length : 0;
  const drawn: Position = { mapId: model.mapId, x: from.x, y: from.y };
  // The error leads from the model to the drawn place. The move goes through the ground instead of
  // setting the position directly.
  motion.ground.move(drawn, model.x + error.x * left - from.x, model.y + error.y * left - from.y);
  capLead(motion, drawn, from, now);
  const steered = isHeld(model.keys) && model.keys.until > now;
  const active = !motion.stationary && (model.walking || model.path.length > 0 || steered);
  // With no time passed there is no distance to judge by, so the last state is kept.
  const walking = active && (dt ? distance(from, drawn) > 0.00001 : from.walking);
  return { x: drawn.x, y: drawn.y, facing: model.facing, walking };
}

/** On a slow line the server is tiles ahead on a route, and may have arrived. */
function walkAfter({ ground, speed }: LocalMotion, model: MotionModel, from: Point, dt: number): Pose {
  // The route is a single point, the model's current position, and is built anew in each frame.
  const walker: MotionModel = { ...model, ...from, keys: undefined, path: [{ x: model.x, y: model.y }] };
  advance(walker, 0, dt, { speed, move: ground.move });
  // A wall lies between.
  if (!walker.path.length) Object.assign(walker, { x: model.x, y: model.y });
  return { x: walker.x, y: walker.y, walking: walker.walking, facing: walker.facing };
}

/** The part of the error to correct in this step; none during turns, so that quick ones stay precise. */
function correction(motion: LocalMotion, model: MotionModel, length: number, dt: number, now: number): number {
  const { intent, pending, changedAt = -Infinity } = motion;
  // An unknown change time counts as long ago, so it doesn't hold back the correction.
  if (isKeys(intent) && (pending.length || now - changedAt < SETTLE_AFTER_MS)) return 0;
  // For an error of 0.5 and 16 ms this gives about 0.022 tiles; when standing, the limit of 0.008
  // applies instead.
  const eased = length * (1 - Math.exp(-dt / EASE_MS));
  if (!model.walking) return Math.min(eased, (SETTLE_SPEED * dt) / 1000);
  // While walking, only catching up is allowed; correcting the other way would slow the steps.
  return serverIsAhead(motion) ? Math.min(eased, (motion.speed * CATCH_UP * dt) / 1000) : 0;
}

function serverIsAhead({ authoritative, display, confirmedKeys: keys, error }: LocalMotion): boolean {
  if (!authoritative || !display || !keys) return false;
  // Projection onto the direction of the keys. With keys (1, 0), the character drawn at x 3 and
  // the server at 3.1, it is 0.1.
  const ahead = (authoritative.x - display.x) * keys.x + (authoritative.y - display.y) * keys.y;
  // The error must also point backwards, meaning that the character is drawn behind the model.
  return ahead > 0.02 && error.x * keys.x + error.y * keys.y < 0;
}

/** Moves a standing character gently to the server's position. */
function settle({ authoritative, ground }: LocalMotion, pose: Point, mapId: string, dt: number): void {
  const way = authoritative ? distance(pose, authoritative) : 0;
  if (!authoritative || !way) return;
  // Easing alone would never quite arrive, so the last 0.002 tiles are taken in one step.
  const step = way < 0.002 ? way : Math.min(way * (1 - Math.exp(-dt / EASE_MS)), (SETTLE_SPEED * dt) / 1000);
  const to = along(pose, authoritative, step / way);
  const body = { mapId, x: pose.x, y: pose.y };
  // Moves a separate body and copies the result back, so `pose` ends where the ground lets it.
  ground.move(body, to.x - pose.x, to.y - pose.y);
  pose.x = body.x;
  pose.y = body.y;
}
