/**
 * Interfaces of the renderer for painters. Each painter asks for the smallest one that it needs, so that panels and
 * tests can provide it easily; `Stage` combines all of them.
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

/** A decoded picture. It is shared, so it must not be changed or closed. */
export type Picture = ImageBitmap | HTMLImageElement | HTMLCanvasElement | OffscreenCanvas;

export interface Surface {
  /** Draws in CSS pixels with smoothing off. Restore changes of its state. */
  ctx: CanvasRenderingContext2D;
  /** Screen pixels per world pixel. */
  zoom: number;
  /** Draw fewer decorations, because of reduced motion, low quality or power saving. */
  reduced: boolean;
}

export interface Camera {
  zoom: number;
  width: number;
  height: number;
  /** The screen position of a point in tiles. `into` is reused for the result. */
  project(x: number, y: number, into?: Point): Point;
}

/** Pictures of the map by key. Loaders add entries to both tables. */
export interface Gallery {
  images: Record<string, Picture>;
  manifest: { images: Record<string, FrameRecord>; animations?: Record<string, Record<string, string[]>> };
}

export interface Brush {
  /** Draws a picture with the middle of its lower edge at the point. If it is missing, it is loaded for later. */
  sprite(key: string, x: number, y: number, width: number, opacity?: number): void;
  /** Draws an outlined text, centred on x, with its lower edge at y. Thai texts are translated. */
  text(value: string, x: number, y: number, colour?: string, size?: number, localize?: boolean): void;
  /** A flat ring on the ground. */
  ring(x: number, y: number, radius: number, colour: string, lineWidth?: number): void;
}

/** A clickable area in screen pixels. Later ones are on top. */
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

/** Labels and clickable areas that painters add for the end of the frame. */
export interface Marks {
  hitAreas: HitArea[];
  /** Drawn after everything else, so that nothing covers them. */
  placeLabels: (() => void)[];
  /** Words about a fight, written over all figures and beside the HUD. */
  warnings: (() => void)[];
  /** Adds the label only if the player is within three tiles of the place. */
  queuePlaceLabel(place: Point & Partial<Rect>, draw: () => void): void;
}

/** The drawn position in this frame. The record is reused. */
export interface Presented extends Point {
  walking: boolean;
  facing: number;
  /** During automatic combat: the action at the drawn moment, and its server time. */
  action?: Actor['action'];
  presentationTime?: number;
}

/** One thing to draw; all are sorted from back to front. */
export interface DrawRecord {
  /** Usually x + y of the foot point; larger is nearer. */
  depth: number;
  draw(): void;
  /** Position of a character or small thing, which is sorted around buildings and fades out of sight. */
  position?: Point & { id?: string; walking?: boolean };
  /** Position of a permanent thing, which is sorted around buildings but never fades. */
  stands?: Point;
  /** The ground of a building, wall or other long thing, which hides only people behind it. */
  occluder?: Bounds;
  visible?(): boolean;
  alwaysVisible?: boolean;
  /** The key under which its visibility is stored. */
  visionKey?: string;
  /** The player's own character never fades. */
  visionSelf?: boolean;
  /** Whether the character hasn't been drawn before. */
  arrives?: boolean;
  /** Somebody new whose clothes are about to be there. */
  isDressing?: boolean;
}

/** A character as painters see it. */
export interface CharacterView extends PlayerActor {
  kind?: string;
  bossId?: string;
  miniBoss?: boolean;
  dungeonBoss?: boolean;
  combat?: EnemyActor['combat'];
  attackRange?: number;
  tacticalStaggerUntil?: number;
  label?: string;
  /** Dead on the server, but the blow isn't shown yet; and whether the player was fighting it. */
  struckDown?: { targeted: boolean };
  /** The pose on a vehicle: in the saddle, mounting, behind a driver, or standing on a board. */
  riding?: 'scooter' | 'mounting' | 'pillion' | 'board';
  /** Progress of mounting or dismounting, from 0 (seated) to almost 1. */
  rising?: number;
  service?: string;
  npc?: boolean;
  npcDefender?: boolean;
  trainingRole?: string;
  /** Walks about in town. */
  roaming?: boolean;
  /** The NPC doesn't move; only the cook works. */
  mapNpcStill?: boolean;
  /** Drawn as a portrait, which is animated only with `rigPreviewMotion`. */
  rigPortrait?: boolean;
  rigPreviewMotion?: boolean;
  /** Only in the player's own record. */
  equipment?: Equipment;
  interaction?: Pick<Interaction, 'id'> | null;
  /** Sits on a stool at a table. */
  atTable?: boolean;
  /** Screen position of the fishing float. */
  fishingLineTarget?: Point;
}

/** The visibility of a point from 0 to 1; changes are eased under the given key. */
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
  /** Device pixels per canvas pixel. */
  dpr: number;
  world: MapRecord;
  /** The current snapshot, and the page's time when it was applied. */
  state?: StateSnapshot;
  latestState?: StateSnapshot;
  receivedAt: number;
  /** The world objects of that snapshot, guards and townspeople included. */
  sceneObjects: WorldObject[];
  sceneReady: boolean;
  /** The players to draw: on each training mat only the last to come. */
  shownPlayers: readonly PlayerActor[];
  /** The page's clock of the frame being painted. */
  frameTime?: number;
  framePositions?: Map<string, Presented>;
  /** Last drawn positions of all characters. */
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

  /** Position of the sign for unread news in this frame. */
  newsAlertPosition?: Point;
  /** Runs a load once per key, and again five seconds after a failure if it is still needed. Never rejects. */
  loadActivityArt(key: string, load: () => Promise<unknown>): Promise<void>;
}
