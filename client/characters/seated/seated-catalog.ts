import { SITTING_REST } from '../../../shared/body/sitting-rest.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Region } from '../body-regions.ts';
import { SEATED_FRAMES } from './rest-pose.ts';
import type { Fitted } from './rest-selections.ts';

/** Bodies that sit down and breathe, and clothes that were fitted to each of their frames. */

export const SEATED_CATALOG = '/assets/sitting-realtime-v2/catalog.json';

export interface SeatedPart extends FrameRecord, Fitted {
  /** The digest of the frame that it was fitted to. */
  frameSha256: string;
  /** Fetched when somebody wears it. */
  materialFit?: boolean;
  /** What of all that lies under it it takes the place of. */
  mask?: string;
  maskSha256?: string;
  /** What of it lies over everything else: sleeves on arms that come forward. */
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
  /** The same pictures on a few sheets, which come much faster. */
  sheets?: SpriteSheetPage[];
}

export const framesOf = ({ idle, down }: SeatedSkin): SeatedFrame[] => [...idle, ...down];

/** Refuses art that nobody has looked at, clips with gaps, and clothes that were fitted to another frame. */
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
