/** Formats of art catalogues, which the art build writes and the loaders read. */

/** The value of `provider` that all loaders require. The real origin of a picture is in `source`. */
export const ART_PROVIDER = 'PixelLab';

export type Box = [x: number, y: number, width: number, height: number];

/** A picture. A plain path is a picture without a digest. */
export interface FrameRecord {
  path: string;
  /** The file's SHA-256 as 64 lower-case hex digits. */
  sha256?: string;
  /** Load the file itself, not its copy on a sprite sheet. */
  skipAtlas?: boolean;
  /** The part of the image to use; by default all of it. */
  crop?: Box;
  /** "square" marks a floor texture that spreads over four by four tiles. */
  projection?: string;
  reviewed?: boolean;
  provider?: string;
  width?: number;
  height?: number;
  /** Position of the feet, in source pixels. */
  pivot?: [x: number, y: number];
  /** Bounds of the visible pixels, in source pixels: left, top, right, bottom. */
  bounds?: [left: number, top: number, right: number, bottom: number];
  footX?: number;
  footY?: number;
  bodyHeight?: number;
  mirrorX?: boolean;
  /** How the picture was made. */
  source?: string;
  /**
   * Visible heights from left to right, as fractions of the picture's height. Without it the picture counts as a full
   * box.
   */
  skyline?: readonly number[];
  /** The ground that a prop covers, in tiles from its position: left, right, top, bottom. */
  ground?: readonly number[];
}

/** Frames by the direction that the figure faces. */
export type Facings<T> = Partial<Record<string, T>>;

/** The art of one NPC or enemy. */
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

/** All catalogues and sheets of one map in a single file. */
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
