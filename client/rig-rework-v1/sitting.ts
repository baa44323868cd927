/*
 * Paints a resting character with its rig and tells how tall it then appears. Both methods ask
 * `sitterOf` first, which yields the stage's rig only if the character rests, is not in
 * compatibility mode and has a supported key for its direction. Otherwise `pose` draws nothing and
 * returns false, and `poseHeight` returns undefined.
 */
import { drawSittingHeal } from '../characters/sitting-rest.ts';
import type { Figure, Painter } from '../renderer/painters.ts';
import type { CharacterView, Stage } from '../renderer/surface.ts';
import type { RigAvatarPainter } from './avatar.ts';
import { rigCompatibilityMode, rigState } from './policy.ts';

/** Draws players who rest on the ground in what they wear. Those without rig art have sprites for it. */

export const rigOf = ({ avatar }: Stage): RigAvatarPainter | undefined =>
  avatar && 'registry' in avatar ? (avatar as RigAvatarPainter) : undefined;

/**
 * A standing rest counts until its `until` time; without one it counts as already over.
 */
const rests = ({ dead, walking, resting, action }: CharacterView, now: number): boolean =>
  !dead && !walking && (resting?.phase === 'sitting' || (action?.type === 'standRest' && (action.until ?? 0) > now));

function sitterOf(stage: Stage, { entity, now, direction }: Figure): RigAvatarPainter | undefined {
  const rig = rigOf(stage);
  const drawn = rig && rests(entity, now) && !rigCompatibilityMode(entity) && rig.key(entity, direction).supported;
  return drawn ? rig : undefined;
}

/** How much lower a seated character is, as a share of its height. Used until it has been drawn. */
const SUNK = 0.27;

/**
 * Without a measured ratio, a fully seated figure (`sit` 1) of world height 100 counts as 73 tall.
 */
function seatedHeight(rig: RigAvatarPainter, { reduced }: Stage, { entity, now, worldHeight }: Figure): number {
  const ratio = rig.byActor.get(entity.id)?.meta.nativeSeatedRatio;
  return worldHeight * (ratio ?? 1 - SUNK * rigState(entity, now, 0, reduced).sit);
}

export class RigSittingRest implements Painter {
  readonly order = 1;

  pose(stage: Stage, figure: Figure): boolean {
    const rig = sitterOf(stage, figure);
    if (!rig) return false;
    const { entity, point, foot, height, direction, now } = figure;
    // A start time ahead of `now` gives 0 instead of a negative duration, and so does a missing
    // one.
    const since = Math.max(0, now - (entity.resting?.startedAt ?? entity.action?.at ?? now));
    rig.paint(stage.ctx, entity, point.x, foot, height, direction, since, now);
    if (entity.resting) drawSittingHeal(stage, point, since, seatedHeight(rig, stage, figure));
    return true;
  }

  poseHeight(stage: Stage, figure: Figure): number | undefined {
    const rig = sitterOf(stage, figure);
    return rig && seatedHeight(rig, stage, figure);
  }
}
