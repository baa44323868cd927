/*
 * Draws the barber as a still keeper from one picture, which is loaded only on the barber's own
 * map. Until the barberArt slot is filled, and for other objects, drawBarberScene returns false
 * and draws nothing.
 */
import { BARBER } from '../../../shared/town/barber.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';
import { PINNED_ART } from './pinned-art.gen.ts';
import { drawStillKeeper } from './still-keeper.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    barberArt?: Picture;
  }
}

const HEIGHT = 100;

export const prepareBarberScene = (): Promise<Picture> => loadSprite(PINNED_ART['barber']!);

export function drawBarberScene(stage: Stage, object: WorldObject): boolean {
  const { barberArt: image } = stage;
  if (object.id !== BARBER.id || !image) return false;
  // Brings a picture of whatever size to a height of 100: one 400 pixels high gets 0.25, and the
  // foot, 3 / 0.25 = 12 picture pixels above its lower edge, ends up 3 above it once scaled.
  const scale = HEIGHT / image.height;
  drawStillKeeper(stage, object, image, {
    scale,
    foot: [image.width / 2, image.height - 3 / scale],
    reach: [HEIGHT, 22],
    label: 'Barber · ร้านตัดผม',
    colour: '#edcf91',
  });
  return true;
}

export const BARBER_SHOP: Painter = {
  art: [{ slot: 'barberArt', when: ({ id }) => id === BARBER.mapId, load: prepareBarberScene, optional: true }],
  object: drawBarberScene,
};
