import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding } from '../../../shared/types/world.ts';
import type { Box, FrameRecord } from '../../renderer/art-formats.ts';
import { SCENE_ART } from './expansion-scene-art.gen.ts';
import { HOUSE_LOOKS } from './house-looks.gen.ts';
import { REST_BED_ART } from '../rooms/rest-bed-art.gen.ts';

/** A reviewed picture and its visible part; "square" floors repeat every four tiles. */
export interface SceneArt extends FrameRecord {
  sha256: string;
  crop: Box;
  reviewed: boolean;
  ground?: readonly [left: number, right: number, top: number, bottom: number];
}

/** All pictures of the western districts, the shelter, the community and the port. */
export const EXPANSION_SCENE_ART = Object.freeze<Record<string, SceneArt>>({
  ...SCENE_ART,
  ...REST_BED_ART,
} as Record<string, SceneArt>);

const LOOKS = HOUSE_LOOKS as Record<string, SceneArt>;

export const sceneArt = (key: unknown): SceneArt | undefined => own(EXPANSION_SCENE_ART, key) ?? own(LOOKS, key);

/** The picture of a house. There are several for each kind, chosen by the house's position. */
export function houseKey({ sprite = '', x = 0, y = 0 }: Partial<MapBuilding>): string {
  let looks = 1;
  while (own(LOOKS, `${sprite}~${looks}`)) looks++;
  const look = (Math.floor(x / 25) + Math.floor(y / 23)) % looks;
  return look ? `${sprite}~${look}` : sprite;
}
