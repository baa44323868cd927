import type { Renderer } from '../renderer.ts';
import type { DrawRecord, HitArea } from '../surface.ts';

/** Too faint to be clicked. */
const CLICKABLE = 0.2;

/** Paints the ordered records. Outside the town, what cannot be seen is passed over only here. */
export function drawSceneRecords(stage: Renderer, records: readonly DrawRecord[]): void {
  const town = stage.world.id === 'shelter';
  for (const record of records) {
    if (!town && !record.alwaysVisible && record.visible && !record.visible()) continue;
    const alpha = stage.recordAlphas.get(record);
    if (alpha === undefined) record.draw();
    else drawFaded(stage, record, alpha);
  }
}

/** Draws a record that is half out of sight, and fades all that it leaves behind for the end of the frame. */
function drawFaded(stage: Renderer, record: DrawRecord, alpha: number): void {
  const { ctx, characterLabels, placeLabels, hitAreas } = stage;
  const [plates, labels, areas] = [characterLabels.length, placeLabels.length, hitAreas.length];
  ctx.save();
  ctx.globalAlpha *= alpha;
  try {
    record.draw();
  } finally {
    ctx.restore();
  }
  for (let i = plates; i < characterLabels.length; i++) characterLabels[i]!.opacity = alpha;
  for (let i = labels; i < placeLabels.length; i++) placeLabels[i] = faded(ctx, placeLabels[i]!, alpha);
  if (alpha < CLICKABLE) (hitAreas as HitArea[]).length = areas;
}

const faded = (ctx: CanvasRenderingContext2D, draw: () => void, alpha: number) => (): void => {
  const before = ctx.globalAlpha;
  ctx.globalAlpha = before * alpha;
  try {
    draw();
  } finally {
    ctx.globalAlpha = before;
  }
};
