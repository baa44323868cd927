import type { Appearance } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/**
 * Worn art that was made frame by frame: every layer of an item belongs to one frame of one clip and lies on it without
 * being moved or bent. All pictures of a skin have the size of its canvas.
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
  /** Milliseconds of one round. */
  duration: number;
  reviewed: boolean;
  direction?: Direction;
}

export interface WearableFrame {
  id: string;
  /** The bare body at this moment. */
  body: string;
  /** The feet. */
  pivot: Dot;
  styleRevision?: string;
  sockets: Record<string, Dot>;
  /** Every item that was drawn for this frame. */
  parts: Record<string, WearablePart>;
  /** Shows the frame of another direction in a mirror. */
  mirrorX?: boolean;
}

export interface WearablePart {
  slot: string;
  /** The frame that the part was drawn for; a part of any other frame is refused. */
  frameId: string;
  layers: WearableLayer[];
  reviewed: boolean;
  baseColor: string;
  /** Where a weapon is held, and by which socket: the right hand unless named. */
  grip?: Dot;
  hand?: string;
  /** The thing by itself, for those who hold themselves otherwise. */
  loose?: LoosePart;
}

/** What lies on whoever wears it, and what is seen past them. */
export interface LoosePart {
  on?: WearableLayer;
  past?: WearableLayer;
}

export interface WearableLayer {
  path: string;
  /** Below 0 behind the body. */
  z: number;
  /** "replace" first clears what lies under the mask. */
  mode?: string;
  mask?: string;
  dyeMask?: string;
  dyeable?: boolean;
  /** "fingers" close over what is held. */
  role?: string;
}

/** What one slot shows. */
export interface PartSelection {
  id: string;
  color?: string;
  /** The trousers whose cloth the cargo trousers borrow. */
  variant?: string;
  /** The samurai piece whose material the item borrows. */
  materialId?: string;
}

/** Hair and face are drawn as worn things are. */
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
  /** From the undermost to the topmost. */
  layers: ResolvedLayer[];
}

/** A frame that cannot be shown, with the reasons why; the rest is as far as it was found. */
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

/** As much of a character as decides what it wears; a record made for one item will do. */
export type Wearer = Partial<
  Pick<CharacterView, 'id' | 'equipmentVisuals' | 'look' | 'appearance' | 'avatar' | 'action' | 'facing' | 'walking'>
>;
