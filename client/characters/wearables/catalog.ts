import type { Appearance } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/**
 * Worn art that was drawn frame by frame: every layer of an item belongs to one frame of one clip and is drawn there
 * unchanged. All pictures of a skin have the size of its canvas.
 */

export type Dot = [x: number, y: number];

export interface WearablesCatalog {
  version: number;
  productionApproved: boolean;
  scope: string;
  skins: Record<string, WearableSkin>;
  /** Path of a picture → the digest under which it is fetched. */
  fileHashes: Record<string, string>;
}

export interface WearableSkin {
  canvas: [width: number, height: number];
  /** How tall a standing body is in a frame. */
  bodyHeight: number;
  /** By pose, action and direction, such as "crowbar/idle/south". */
  clips: Record<string, WearableClip>;
  /** Frames that must not be shown yet. */
  blockedFrameIds?: string[];
  requiredStyleRevision?: string;
}

export interface WearableClip {
  frames: WearableFrame[];
  /** Duration of the whole clip in ms. */
  duration: number;
  reviewed: boolean;
  direction?: Direction;
}

export interface WearableFrame {
  id: string;
  /** Picture of the bare body. */
  body: string;
  /** Position of the feet. */
  pivot: Dot;
  styleRevision?: string;
  sockets: Record<string, Dot>;
  /** Every item that was drawn for this frame. */
  parts: Record<string, WearablePart>;
  /** Whether to mirror the picture, which is that of another direction. */
  mirrorX?: boolean;
}

export interface WearablePart {
  slot: string;
  /** The frame that the part was drawn for. It can't be used in any other. */
  frameId: string;
  layers: WearableLayer[];
  reviewed: boolean;
  baseColor: string;
  /** The point at which a weapon is held, and the socket of the hand; the right one by default. */
  grip?: Dot;
  hand?: string;
  /** The item without its wearer, for figures in other poses. */
  loose?: LoosePart;
}

/** The part on the body, and the part that shows behind it. */
export interface LoosePart {
  on?: WearableLayer;
  past?: WearableLayer;
}

export interface WearableLayer {
  path: string;
  /** Drawing order; below 0 is behind the body. */
  z: number;
  /** "replace" first clears what lies under the mask. */
  mode?: string;
  mask?: string;
  dyeMask?: string;
  dyeable?: boolean;
  /** "fingers" are those around a held item, drawn over it. */
  role?: string;
}

/** The item shown in one slot. */
export interface PartSelection {
  id: string;
  color?: string;
  /** Trousers whose cloth is drawn on the shape of the cargo trousers. */
  variant?: string;
  /** The samurai piece whose material is drawn on the item's shape. */
  materialId?: string;
}

/** Hair and face are drawn like worn items. */
export type PartSlot = EquipmentKind | 'hair' | 'face';

export type Selections = Partial<Record<PartSlot, PartSelection>>;

export interface RigFrameRequest {
  skin: string | undefined;
  pose?: string;
  action?: string;
  direction?: string;
  frame?: number;
  parts?: Selections;
  allowUnreviewed?: boolean;
  appearance?: Appearance;
}

export interface ResolvedLayer extends WearableLayer {
  partId: string;
  slot: string;
  baseColor: string;
  color?: string;
  variant?: string;
  materialId?: string;
}

/** One frame with all that is worn in it. */
export interface FoundFrame {
  ready: true;
  missing: string[];
  rig: WearableSkin;
  clip: WearableClip;
  source: WearableFrame;
  /** In drawing order. */
  layers: ResolvedLayer[];
}

/** A frame that can't be shown, with the reasons and whatever was found of it. */
export type MissingFrame = Partial<Omit<FoundFrame, 'ready' | 'missing'>> & { ready: false; missing: string[] };

export type RigFrameResult = FoundFrame | MissingFrame;

/** A frame that was put together. */
export type ComposedFrame = FoundFrame & { canvas: HTMLCanvasElement };

export interface LoadoutAudit {
  ready: boolean;
  missing: string[];
  skin: string | undefined;
  pose: string;
  parts: Selections;
}

/** The fields of a character that decide what it wears. */
export type Wearer = Partial<
  Pick<CharacterView, 'id' | 'equipmentVisuals' | 'look' | 'appearance' | 'avatar' | 'action' | 'facing' | 'walking'>
>;
