/*
 * Draws one object as a single still picture through the shared still-keeper function. The painter
 * loads the picture on the map named by the fortune NPC record, and the drawing function then
 * picks out that NPC by id.
 */
import { FORTUNE_NPC } from '../../../shared/town/fortune.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';
import { PINNED_ART } from './pinned-art.gen.ts';
import { drawStillKeeper, type StillKeeper } from './still-keeper.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    fortuneArt?: Picture;
  }
}

/** The fortune teller and her stall are one picture. */
const STALL: StillKeeper = {
  scale: 1.015,
  foot: [44.3, 147.1],
  reach: [86, 20],
  label: 'ป้าจันทร์ · ดูดวง',
  colour: '#e5c380',
};

export const prepareFortuneScene = (): Promise<Picture> => loadSprite(PINNED_ART['fortune']!);

export function drawFortuneScene(stage: Stage, object: WorldObject): boolean {
  const { fortuneArt } = stage;
  // The result tells whether the object was drawn here, so other objects, and this one before its
  // picture has arrived, give false and stay untouched.
  if (object.id !== FORTUNE_NPC.id || !fortuneArt) return false;
  drawStillKeeper(stage, object, fortuneArt, STALL);
  return true;
}

export const FORTUNE_STALL: Painter = {
  art: [{ slot: 'fortuneArt', when: ({ id }) => id === FORTUNE_NPC.mapId, load: prepareFortuneScene, optional: true }],
  object: drawFortuneScene,
};
