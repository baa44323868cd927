import type { Box, FrameRecord } from '../renderer/art-formats.ts';
import { SCENE_ART } from './expansion-scene-art.gen.ts';
import { REST_BED_ART } from './rest-bed-art.gen.ts';

/** A reviewed picture with the part of it that is drawn; "square" floors repeat every four tiles. */
export interface SceneArt extends FrameRecord {
  sha256: string;
  crop: Box;
  reviewed: boolean;
}

/** Every picture of the western districts, the hub, the community and the port, by its art key. */
export const EXPANSION_SCENE_ART: Readonly<Record<string, SceneArt>> = Object.freeze({
  ...SCENE_ART,
  ...REST_BED_ART,
} as Record<string, SceneArt>);
