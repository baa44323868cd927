/*
 * Poses fishing players through the rig, then draws the line from the tip of what they hold.
 */
import { FishingLine, fishingFrame } from '../characters/fishing-line.ts';
import { rowsOf } from '../renderer/painters.ts';
import type { Painter } from '../renderer/painters.ts';
import { rigOf } from './sitting.ts';

const line = new FishingLine();

/** Draws fishing players with everything they wear, turned towards their line. */
export const RIG_ANGLERS: Painter = {
  pose(stage, { entity, point, foot, height, time, now }) {
    const rig = rigOf(stage);
    // Returning false means that nothing was drawn here.
    if (!rig?.poses(entity) || fishingFrame(entity, time, now) < 0) return false;
    const { ctx } = stage;
    entity.fishingLineTarget = rowsOf('fishingLine')[0]?.(stage);
    // Without a target the player faces south-east.
    const { x } = entity.fishingLineTarget ?? point;
    rig.paint(ctx, entity, point.x, foot, height, x < point.x ? 'south-west' : 'south-east', time, now);
    const { heldTip, sourceHeight } = rig.byActor.get(entity.id)?.meta ?? {};
    if (!heldTip) return true;
    const scale = height / sourceHeight!;
    // Source point (96, 184) lands on the foot point; at scale 0.5, a tip at (136, 84) lies 20
    // right and 50 above.
    const tip = { x: point.x + (heldTip[0] - 96) * scale, y: foot + (heldTip[1] - 184) * scale };
    line.draw(ctx, entity, tip, scale, now);
    return true;
  },
};
