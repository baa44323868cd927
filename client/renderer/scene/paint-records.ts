import { levelBrush } from '../brush.ts';
import { sparingly } from '../pacing/sparingly.ts';
import type { Renderer } from '../renderer.ts';
import type { DrawRecord } from '../surface.ts';

/** Things fainter than this can't be clicked. */
export const CLICKABLE = 0.2;

const REPORT_EVERY_MS = 5000;
const seldom = sparingly(REPORT_EVERY_MS);

/** The parts of the renderer that `drawSceneRecords` needs. */
export type RecordStage = Pick<
  Renderer,
  'ctx' | 'dpr' | 'world' | 'recordAlphas' | 'characterLabels' | 'placeLabels' | 'warnings' | 'hitAreas'
>;

/**
 * Draws the sorted records. Outside the town, invisible ones are skipped only here. If one fails, the others are still
 * drawn.
 */
export function drawSceneRecords(stage: RecordStage, records: readonly DrawRecord[]): void {
  const town = stage.world.id === 'shelter';
  for (const record of records) {
    if (!town && !record.alwaysVisible && record.visible && !record.visible()) continue;
    const alpha = stage.recordAlphas.get(record);
    try {
      if (alpha === undefined) record.draw();
      else drawFaded(stage, record, alpha);
    } catch (error) {
      levelBrush(stage);
      seldom(() => console.error('Something could not be drawn', record.visionKey, error));
    }
  }
}

/** Draws a partly visible record, and also fades the labels that it leaves for the end of the frame. */
function drawFaded(stage: RecordStage, record: DrawRecord, alpha: number): void {
  const { ctx, characterLabels, placeLabels, warnings, hitAreas } = stage;
  const [plates, labels, words] = [characterLabels.length, placeLabels.length, warnings.length];
  const areas = hitAreas.length;
  ctx.save();
  ctx.globalAlpha *= alpha;
  try {
    record.draw();
  } finally {
    ctx.restore();
  }
  for (let i = plates; i < characterLabels.length; i++) characterLabels[i]!.opacity = alpha;
  for (let i = labels; i < placeLabels.length; i++) placeLabels[i] = faded(ctx, placeLabels[i]!, alpha);
  for (let i = words; i < warnings.length; i++) warnings[i] = faded(ctx, warnings[i]!, alpha);
  if (alpha < CLICKABLE) hitAreas.length = areas;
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
