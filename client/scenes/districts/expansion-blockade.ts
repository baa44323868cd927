import { EXPANSION_ENTRY, isRoadOpen } from '../../../shared/districts/expansion-route-gate.ts';
import type { Box } from '../../renderer/art-formats.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Stage } from '../../renderer/surface.ts';
import { cranePose } from './crane-animation.ts';
import { type CraneClip, drawCraneNative, loadCraneNative } from './crane-native-player.ts';
import { paint } from './expansion-paint.ts';
import { buildingKey, SCALE } from './expansion-sizes.ts';

/** The containers that block the port's west road, and the crane that lifts them. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    craneNative?: CraneClip;
    craneMechanicalCanvas?: HTMLCanvasElement;
  }
}

export const BLOCKADE_ART = [buildingKey(EXPANSION_ENTRY.closedArt), buildingKey(EXPANSION_ENTRY.openArt)] as const;

const FRAME = 'expansion.crane-native-';
const MECHANICAL = 'expansion.crane-mechanical';
const SIDE = 256;
const WIDTH = EXPANSION_ENTRY.reviewWidth * SCALE;

export async function loadCrane({ manifest, images }: Stage): Promise<CraneClip> {
  const clip = await loadCraneNative();
  clip.frames.forEach((image, i) => {
    const crop: Box = [0, 0, image.width, image.height];
    manifest.images[FRAME + i] = { ...clip.meta.frames[i]!, crop };
    images[FRAME + i] = image;
  });
  return clip;
}

/** Removes the crane's frames, which are stored among the map's pictures. */
export function takeDownCrane({ images, craneNative }: Stage): void {
  craneNative?.frames.forEach((_, i) => delete images[FRAME + i]);
}

export function drawExpansionBlockade(stage: Stage): void {
  const { world, state, craneNative: clip } = stage;
  if (world.id !== EXPANSION_ENTRY.from || !world.expansion) return;
  const campaign = state?.expansionCommunity;
  const [closed, open] = BLOCKADE_ART;
  if (!clip?.frames.length || !campaign) {
    paint(stage, state && isRoadOpen(state) ? open : closed, EXPANSION_ENTRY.inspectAt, { width: WIDTH });
    return;
  }
  const { position } = cranePose(campaign, campaign.serverTime ?? state!.time);
  if (clip.meta.mechanical) drawMechanical(stage, clip, position);
  else
    paint(stage, FRAME + Math.round(position * (clip.frames.length - 1)), EXPANSION_ENTRY.inspectAt, { width: WIDTH });
}

/** The crane's foot isn't in the middle of its picture. */
function drawMechanical(stage: Stage, clip: CraneClip, position: number): void {
  const canvas = (stage.craneMechanicalCanvas ??= makeDrawing(SIDE, SIDE).canvas);
  drawCraneNative(canvas.getContext('2d')!, clip, position, SIDE, SIDE);
  stage.manifest.images[MECHANICAL] = { path: MECHANICAL, crop: [0, 0, SIDE, SIDE] };
  stage.images[MECHANICAL] = canvas;
  const p = stage.project(EXPANSION_ENTRY.portAt.x, EXPANSION_ENTRY.portAt.y);
  const width = WIDTH * stage.zoom;
  stage.sprite(MECHANICAL, p.x - (width * 31.5) / SIDE, p.y + (width * 2) / SIDE, width);
}
