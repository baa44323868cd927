/**
 * What painters see of the renderer. Each asks for the narrowest interface that serves it, so that panels, previews
 * and tests can hand it a small record of their own; `Stage` is everything together.
 */
import type { Actor, EnemyActor, PlayerActor } from '../../shared/types/actors.ts';
import type { Equipment } from '../../shared/types/item.ts';
import type { Interaction } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord, Point, Rect, WorldObject } from '../../shared/types/world.ts';
import type { Bounds } from '../../shared/world/collision.ts';
import type { FrameRecord } from './art-formats.ts';
import type { EnemyPainter, NpcPainter, PlayerPainter } from './painters.ts';
import type { RenderSettings } from './render-settings.ts';

export type { Point };

/** A decoded image. It is shared by all who ask for it: nobody changes or closes it. */
export type Picture = ImageBitmap | HTMLImageElement | HTMLCanvasElement | OffscreenCanvas;

export interface Surface {
  /** Draws in CSS pixels, smoothing off. Whoever changes its state puts it back. */
  ctx: CanvasRenderingContext2D;
  /** Screen pixels per world pixel. */
  zoom: number;
  /** Decorations stand still or stay away: reduced motion, low quality or power saving. */
  reduced: boolean;
}

export interface Camera {
  zoom: number;
  width: number;
  height: number;
  /** Where a point of the map, in tiles, lies on screen. `into` spares a new record where many points are asked for. */
  project(x: number, y: number, into?: Point): Point;
}

/** Art of the map by its manifest key. Loaders add entries to both tables. */
export interface Gallery {
  images: Record<string, Picture>;
  manifest: { images: Record<string, FrameRecord>; animations?: Record<string, Record<string, string[]>> };
}

export interface Brush {
  /** Draws a manifest image with the middle of its bottom edge at the point; one that is not there yet is fetched. */
  sprite(key: string, x: number, y: number, width: number, opacity?: number): void;
  /** An outlined label, centred on x, with its foot at y. Thai is shown in the player's language. */
  text(value: string, x: number, y: number, colour?: string, size?: number, localize?: boolean): void;
  /** A flat ring on the ground. */
  ring(x: number, y: number, radius: number, colour: string, lineWidth?: number): void;
}

/** What a click can find, in screen pixels. The area pushed last lies on top. */
export type HitArea = { type: HitType; id: string; x: number; y: number; radius: number; shape?: undefined } | BodyArea;

export interface BodyArea {
  type: HitType;
  id: string;
  shape: 'body';
  x: number;
  top: number;
  bottom: number;
  halfWidth: number;
}

/** "target" is fought, "object" is used or talked to; the other two belong to survivor careers. */
export type HitType = 'target' | 'object' | 'survivor-work' | 'survivor-device';

/** What a painter leaves behind for the end of the frame and for the pointer. */
export interface Marks {
  hitAreas: HitArea[];
  /** Drawn after scenery, weather and shadow, so that nothing covers them. */
  placeLabels: (() => void)[];
  /** Keeps the label only while the player stands within three tiles of the place. */
  queuePlaceLabel(place: Point & Partial<Rect>, draw: () => void): void;
}

/** Where somebody is shown in this frame. The record is reused from frame to frame. */
export interface Presented extends Point {
  walking: boolean;
  facing: number;
  /** With the server's auto attack: what they do at the moment that is shown, and that moment in server time. */
  action?: Actor['action'];
  presentationTime?: number;
}

/** One thing of the picture, painted from back to front. */
export interface DrawRecord {
  /** As a rule x + y of the foot point; larger is nearer. */
  depth: number;
  draw(): void;
  /** Where an actor or a small thing stands: it is sorted against buildings and fades out of sight. */
  position?: Point & { id?: string; walking?: boolean };
  /** Where a lasting thing stands: it is sorted against buildings too, but never fades. */
  stands?: Point;
  /** The ground under a building, a wall or anything long: it hides who stands behind it, and nobody else. */
  occluder?: Bounds;
  visible?(): boolean;
  alwaysVisible?: boolean;
  /** Under which name its fading is remembered. */
  visionKey?: string;
  /** The player's own character never fades. */
  visionSelf?: boolean;
  /** Somebody who has not been drawn yet. */
  arrives?: boolean;
}

/** Anybody who is drawn, with the fields that tell painters apart who it is. */
export interface CharacterView extends PlayerActor {
  kind?: string;
  bossId?: string;
  miniBoss?: boolean;
  dungeonBoss?: boolean;
  combat?: EnemyActor['combat'];
  attackRange?: number;
  tacticalStaggerUntil?: number;
  label?: string;
  /** Dead by the server's word, though the blow is still to land, and whether the player fought it. */
  struckDown?: { targeted: boolean };
  /** Drawn as they sit in a saddle, behind a driver, or stand upright on a board. */
  riding?: 'scooter' | 'mounting' | 'pillion' | 'board';
  /** How far they are out of the saddle while they get on or off: 0 to just below 1. */
  rising?: number;
  service?: string;
  npc?: boolean;
  npcDefender?: boolean;
  trainingRole?: string;
  /** Walks through the town. */
  roaming?: boolean;
  /** Map people stand still whatever their record says; only the cook works on. */
  mapNpcStill?: boolean;
  /** On a canvas of their own, where nothing moves unless `rigPreviewMotion` says so. */
  rigPortrait?: boolean;
  rigPreviewMotion?: boolean;
  /** Only the player's own record has these. */
  equipment?: Equipment;
  interaction?: Pick<Interaction, 'id'> | null;
  /** A stool stands under them, and a table before them. */
  atTable?: boolean;
  /** Screen point of the float, for somebody who fishes. */
  fishingLineTarget?: Point;
}

/** How much of a tile point the player sees, 0 to 1, eased under the given name. */
export interface Sight {
  alpha(key: string, point: Point | undefined): number;
}

/**
 * Art that painters keep on the renderer. A module adds its own:
 *
 *     declare module '../renderer/surface.ts' {
 *       interface ArtSlots { innArt?: InnArt }
 *     }
 */
export interface ArtSlots {}

export interface Stage extends Surface, Camera, Gallery, Brush, Marks, ArtSlots {
  canvas: HTMLCanvasElement;
  /** Pixels of the screen in one of the canvas. */
  dpr: number;
  world: MapRecord;
  /** The snapshot that is shown, and the page's clock when it was taken over. */
  state?: StateSnapshot;
  latestState?: StateSnapshot;
  receivedAt: number;
  /** The world objects of that snapshot, guards and townspeople included. */
  sceneObjects: WorldObject[];
  sceneReady: boolean;
  /** The players who are drawn: where several train on one mat, the last to come. */
  shownPlayers: readonly PlayerActor[];
  /** The page's clock of the frame being painted. */
  frameTime?: number;
  framePositions?: Map<string, Presented>;
  /** Everybody's latest shown place, kept between frames. */
  positions: Map<string, Presented>;
  entityPosition(entity: CharacterView): Presented;
  directionalVisibility?: Sight;

  renderSettings: RenderSettings;
  prefersReducedMotion: boolean;
  neighborPreviewEnabled: boolean;

  avatar?: PlayerPainter;
  npcAvatar?: NpcPainter;
  zombieAvatar?: EnemyPainter;
  drawCharacter(entity: CharacterView, dt: number, time: number, npc?: boolean): void;

  /** Where the sign for unread news hangs in this frame. */
  newsAlertPosition?: Point;
  /** Runs the load once per key; after a failure again when somebody asks five seconds later. Never fails. */
  loadActivityArt(key: string, load: () => Promise<unknown>): Promise<void>;
}
