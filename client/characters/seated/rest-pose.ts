/*
 * Turns a player's resting state or `standRest` action, together with the clock, into the clip and
 * frame to draw. It keeps no state: sitting is timed from `startedAt`, rising from the action's
 * `at`. The frame serves as an index into the art, so it has to stay below the counts in
 * `SEATED_FRAMES`.
 */
import { SITTING_REST } from '../../../shared/body/sitting-rest.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** Which frame to show of players who rest on the ground. */

export const SEATED_FRAMES = { idle: 8, down: 4 } as const;
const BREATH_MS = 240;

export interface RestPose {
  action: keyof typeof SEATED_FRAMES;
  frame: number;
  standing?: boolean;
}

/** Undefined if the player isn't resting. Getting up reverses the frames of sitting down, from the one reached. */
export function restPose(
  { resting, action, walking, dead }: Pick<CharacterView, 'resting' | 'action' | 'walking' | 'dead'>,
  now: number,
  reduced = false,
): RestPose | undefined {
  const { transitionMs } = SITTING_REST;
  const { idle, down } = SEATED_FRAMES;
  const reached = (elapsed: number): number => Math.min(down - 1, Math.floor((elapsed / transitionMs) * down));
  if (resting?.phase === 'sitting') {
    const elapsed = Math.max(0, now - resting.startedAt);
    if (reduced) return { action: 'idle', frame: 0 };
    if (elapsed < transitionMs) return { action: 'down', frame: reached(elapsed) };
    return { action: 'idle', frame: Math.floor((elapsed - transitionMs) / BREATH_MS) % idle };
  }
  const rises = action?.type === 'standRest' && (action.until ?? 0) > now;
  if (!rises || walking || dead || reduced) return undefined;
  const { at, until = at, sitStartedAt } = action;
  // Without a finite `sitStartedAt` the player counts as fully seated: the whole transition time
  // gives frame 3.
  const last = reached(Number.isFinite(sitStartedAt) ? Math.max(0, at - sitStartedAt!) : transitionMs);
  const share = Math.max(0, now - at) / Math.max(1, until - at);
  // With `last` 2 and 300 ms to rise, 100 ms make a share of 1/3, so floor(1/3 × 3) = 1 is taken
  // off and frame 1 shows.
  return { action: 'down', frame: Math.max(0, last - Math.floor(share * (last + 1))), standing: true };
}

export const sittingVisualActive = (entity: CharacterView, now: number): boolean => Boolean(restPose(entity, now));
