/*
 * Loads a catalogue of dummy stills together with a character skin, and draws the dummy as a
 * looping animation. The loader's result lands in the stage's courageYard slot, which the drawing
 * function reads again for each object. Until that slot is filled, drawing reports false and adds
 * neither label nor hit area.
 */
import type { WorldObject } from '../../../shared/types/world.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

/** Draws the yard of the first quest: the uncle and the practice dummy. */

type DummyFrame = FrameRecord & Required<Pick<FrameRecord, 'footX' | 'footY' | 'width' | 'height'>>;

interface CourageCatalog {
  reviewed: boolean;
  frames: DummyFrame[];
  /** Height of the dummy in source pixels. */
  height: number;
  skin: NpcSkin;
}

export interface CourageYard extends CourageCatalog {
  images: Picture[];
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    courageYard?: CourageYard;
  }
}

const FRAMES = 40;
const FRAME_MS = 125;
const HEIGHT = 106;

export async function loadCourageYard(stage: Stage): Promise<CourageYard> {
  const catalog = await readSceneResource<CourageCatalog>('/assets/courage-yard-v1/catalog.json', 'โหลดลานฝึกใจไม่สำเร็จ');
  const { reviewed, frames, skin } = catalog;
  // Both lengths must match exactly, since the drawing code takes its index modulo this constant
  // and reads the frame without a check.
  if (reviewed !== true || frames?.length !== FRAMES || skin?.gesture?.['south-east']?.length !== FRAMES)
    throw new Error('ลานฝึกใจยังไม่ผ่านตรวจ 40 เฟรม');
  // The skin has to be in the catalogue before the prepare call, which names it just by its id.
  stage.npcAvatar!.catalog.skins[skin.id!] = skin;
  const [images] = await Promise.all([
    Promise.all(frames.map((frame) => loadSprite(frame))),
    stage.npcAvatar!.prepare([{ skinId: skin.id }]),
  ]);
  return { ...catalog, images };
}

/** Draws the swaying dummy, or a plain marker if its pictures are missing. */
export function drawCourageDummy(stage: Stage, object: WorldObject, time: number): boolean {
  const { ctx, zoom, reduced, state, courageYard: yard } = stage;
  if (!yard) return false;
  // A time of 5126 ms gives 41, which wraps to frame 1. Reduced motion holds frame 0.
  const index = reduced ? 0 : Math.floor(time / FRAME_MS) % FRAMES;
  const { footX, footY, width, height } = yard.frames[index]!;
  // A catalogue height of 212 would give half the zoom, so the dummy keeps its size on screen
  // whatever the resolution of the pictures.
  const scale = (HEIGHT * zoom) / yard.height;
  const { x, y } = stage.project(object.x, object.y);
  // Subtracting the scaled foot position puts the feet of each frame on the projected point, even
  // if frames differ in size.
  ctx.drawImage(yard.images[index]!, x - footX * scale, y - footY * scale, width * scale, height * scale);
  if (state?.self.target === object.id) stage.ring(x, y, 22 * zoom, '#e1ba78', 2);
  stage.queuePlaceLabel(object, () => stage.text(object.label, x, y + 24 * zoom, '#c7c5ac', 12));
  stage.hitAreas.push({ type: 'object', id: object.id, x, y: y - 48 * zoom, radius: 40 * zoom });
  return true;
}

export const COURAGE_YARD: Painter = {
  art: [
    {
      slot: 'courageYard',
      when: ({ id }, { npcAvatar }) => id === 'shelter' && npcAvatar,
      load: loadCourageYard,
      optional: true,
    },
  ],
  object: (stage, object, time) => object.kind === 'courage-dummy' && drawCourageDummy(stage, object, time),
};
