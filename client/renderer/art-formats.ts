/** How art is described in catalogues. The art build writes these records, the loaders read them. */

/** The value of `provider` that every loader asks for; a catalogue names the true maker of its art in `source`. */
export const ART_PROVIDER = 'PixelLab';

export type Box = [x: number, y: number, width: number, height: number];

/** One picture. A path alone is a picture without a digest. */
export interface FrameRecord {
  path: string;
  /** Of the file's bytes, 64 lower-case hex digits. */
  sha256?: string;
  /** The file itself is wanted, not its copy on a sprite sheet. */
  skipAtlas?: boolean;
  /** The part of the image that is meant; the whole image without one. */
  crop?: Box;
  /** "square" marks a floor texture that spreads over four by four tiles. */
  projection?: string;
  reviewed?: boolean;
  provider?: string;
  width?: number;
  height?: number;
  /** The feet, in source pixels. */
  pivot?: [x: number, y: number];
  /** What is painted, in source pixels: left, top, right, bottom. */
  bounds?: [left: number, top: number, right: number, bottom: number];
  footX?: number;
  footY?: number;
  bodyHeight?: number;
  mirrorX?: boolean;
  /** How the picture came about. */
  source?: string;
  /** How tall the picture is from its left to its right, as shares of its height. Without it, it is a full box. */
  skyline?: readonly number[];
  /** The ground under a prop, in tiles from its point: left, right, top, bottom. */
  ground?: readonly number[];
}

/** Frames by the direction that the figure faces. */
export type Facings<T> = Partial<Record<string, T>>;

/** One NPC or enemy identity. */
export interface SkinRecord {
  id?: string;
  provider?: string;
  sourceReviewed?: boolean;
  source?: FrameRecord;
  height?: number;
  idle?: Facings<FrameRecord>;
  walk?: Facings<FrameRecord[]>;
  attack?: Facings<FrameRecord[]>;
  gesture?: Facings<FrameRecord[]>;
}

/** Many frames packed into one image of at most 2048 by 2048 pixels. */
export interface SpriteSheetPage {
  sheet: { path: string; sha256: string; width: number; height: number };
  /** Asset path of a frame → its place on the sheet, and the digest of the frame's own file. */
  frames: Record<string, { rect: Box; sha256: string }>;
}

/** What one map needs, in one file. */
export interface ScenePackage {
  version: 1;
  mapId: string;
  reviewed: true;
  manifest: { images: Record<string, FrameRecord> };
  npcs: { skins: Record<string, SkinRecord> };
  enemies: { skins: Record<string, SkinRecord>; specials?: Record<string, unknown> };
  atlases: SpriteSheetPage[];
  /** Path of a catalogue → its content, so that its loader needs no request. */
  catalogs: Record<string, unknown>;
}
