import { SITTING_REST } from '../../../shared/body/sitting-rest.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Region } from '../body-regions.ts';
import { SEATED_FRAMES } from './rest-pose.ts';
import type { Fitted } from './rest-selections.ts';

/** Catalogue of bodies that sit down and breathe, and of clothes drawn for each of their frames. */

export const SEATED_CATALOG = '/assets/sitting-realtime-v2/catalog.json';

export interface SeatedPart extends FrameRecord, Fitted {
  /** The digest of the frame that it was drawn for. */
  frameSha256: string;
  /** Whether it is loaded only when somebody wears it. */
  materialFit?: boolean;
  /** A mask of what it replaces of the layers below. */
  mask?: string;
  maskSha256?: string;
  /** What of it is drawn over everything else: sleeves on arms that reach forward. */
  motionPath?: string;
  motionSha256?: string;
  baseColor?: string;
}

export interface SeatedFrame extends FrameRecord {
  sha256: string;
  pivot: [x: number, y: number];
  bounds: [left: number, top: number, right: number, bottom: number];
  appearanceMasks: Partial<Record<Region, string>>;
  maskHashes: Partial<Record<Region, string>>;
  parts: Record<string, SeatedPart>;
}

export interface SeatedSkin extends Record<keyof typeof SEATED_FRAMES, SeatedFrame[]> {
  bodyHeight: number;
}

export interface SeatedCatalog {
  version: number;
  provider: string;
  visualReview: boolean;
  direction: string;
  skins: Record<'male' | 'female', SeatedSkin>;
  /** The same pictures packed into a few sheets, which load much faster. */
  sheets?: SpriteSheetPage[];
}

export const framesOf = ({ idle, down }: SeatedSkin): SeatedFrame[] => [...idle, ...down];

/** Throws if the art hasn't been reviewed, frames are missing, or clothes belong to another frame. */
export function checkSeatedCatalog({ version, provider, visualReview, direction, skins }: SeatedCatalog): void {
  if (version !== 2 || provider !== ART_PROVIDER || !visualReview || direction !== SITTING_REST.direction)
    throw new Error('ท่านั่งพร้อมชุดยังไม่ผ่านการตรวจ');
  const clips = [skins?.male, skins?.female];
  const { idle, down } = SEATED_FRAMES;
  if (!clips.every((skin) => skin?.idle?.length === idle && skin.down?.length === down))
    throw new Error('ท่านั่งลงและลุกขึ้นไม่ครบ');
  const frames = clips.flatMap(framesOf);
  if (!frames.every(({ reviewed, sha256 }) => reviewed && sha256)) throw new Error('เฟรมท่านั่งยังไม่ผ่านการตรวจ');
  const fits = ({ parts, sha256 }: SeatedFrame): boolean =>
    Object.values(parts).every(({ reviewed, frameSha256 }) => reviewed && frameSha256 === sha256);
  if (!frames.every(fits)) throw new Error('ชุดไม่ตรงกับเฟรมท่านั่ง');
}
