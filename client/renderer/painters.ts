import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapBuilding, MapProp, MapRecord, Point, WorldObject } from '../../shared/types/world.ts';
import type { Bounds } from '../../shared/world/collision.ts';
import type { FrameRecord, SkinRecord } from './art-formats.ts';
import type { Direction } from './directions.ts';
import type { SlicedWork } from './pacing/slices.ts';
import type { ArtSlots, CharacterView, DrawRecord, Gallery, Picture, Presented, Stage, Surface } from './surface.ts';

/**
 * Painters draw places, vehicles and effects. Each module exports one with all that it adds to the picture; without its
 * row the art is neither loaded nor drawn, and the rest of the world works as before.
 *
 *     // client/scenes/rooms/inn-scene.ts
 *     export const INN: Painter = {
 *       art: [{ slot: 'innArt', when: (map) => map.innRenovation, load: loadInnScene }],
 *       room: { when: (map) => map.innRenovation, draw: drawInnRoom },
 *       building: drawInnFurniture,
 *     };
 *
 * They are listed in `client/features.ts` and added before the renderer loads.
 */

/** Art that must be loaded before a map is shown. */
export interface PlaceArt {
  when(map: MapRecord, stage: Stage): unknown;
  /** Called only if the slot is empty. The result is stored there, unless `load` has filled the slot itself. */
  load(stage: Stage, map: MapRecord): Promise<unknown>;
  slot?: keyof ArtSlots;
  /** The map is shown even if this art fails. Otherwise the player gets an error and can retry. */
  optional?: boolean;
  /** Loaded before the map's other art, which builds on it. */
  early?: boolean;
  /** Never removed from the slot, since other modules add to it only once. */
  lasting?: boolean;
  /** Called before the slot is emptied, to remove what `load` has stored elsewhere. */
  release?(stage: Stage): void;
}

/** Art for certain activities, loaded when a snapshot first shows one. Failures affect only that art. */
export interface ActivityArt {
  /** Identifies the art; a function gives different art for different people. */
  key: string | ((person: CharacterView) => string);
  /** Whether a person needs this art. Called for the player and everybody nearby at each snapshot. */
  wants(person: CharacterView, state: StateSnapshot, stage: Stage): unknown;
  load(stage: Stage, person: CharacterView): Promise<unknown>;
  /** The service whose counter shows this art, which is then loaded when the counter opens. */
  counter?: string;
}

export interface Room {
  when(map: MapRecord, stage: Stage): unknown;
  draw(stage: Stage, time: number): void;
  /** Also draws plain walls. */
  plainWalls?: boolean;
}

/** A character to draw. The record is reused, so painters must not keep it. */
export interface Figure {
  /** With the walking state, direction and action of the drawn moment. */
  entity: CharacterView;
  /** Position of the feet on screen. Bodies are drawn two pixels lower, at `foot`. */
  point: Point;
  foot: number;
  /** The character's height, on screen and in world pixels. */
  height: number;
  worldHeight: number;
  direction: Direction;
  /** The page's time; 0 for characters that don't move. */
  time: number;
  /** Server time of the drawn moment. */
  now: number;
  /** Server time for attacks, at most 250 ms ahead of the last snapshot. */
  strikeNow: number;
  self: boolean;
  selected: boolean;
  npc: boolean;
  enemy: boolean;
}

/** A building that was just drawn, in screen pixels. */
export interface DrawnBuilding {
  key: string;
  x: number;
  foot: number;
  size: number;
  height: number;
  crop: readonly number[];
  time: number;
}

/**
 * The functions and art that a module adds. If a function returns true, it has handled the object and no other painter
 * is called.
 */
export interface Painter {
  /** Painters are called in ascending order; equal ones in the order in which they were added. */
  order?: number;

  // Art
  art?: PlaceArt[];
  activities?: ActivityArt[];
  /** Called whenever a scene is prepared, for art that depends on who is there. */
  prepare?(stage: Stage, state: StateSnapshot): Promise<unknown>;
  /** Loads the art for the ground before it is painted. */
  groundArt?(stage: Stage, map: MapRecord): Promise<unknown>;
  /** Called after each snapshot. */
  follow?(stage: Stage, state: StateSnapshot): void;
  /** Called after a map was shown, to load less urgent art. */
  shown?(stage: Stage): void;

  // The picture, from the ground up; `time` is the page's clock
  /** The initial zoom of this module's room. The previous zoom returns when the player leaves. */
  framing?(stage: Stage): number | undefined;
  /** Draws below everything else what is visible beyond the map's edges. */
  beyond?(stage: Stage): void;
  /** A room drawn by this module instead of ground tiles and plain walls. */
  room?: Room;
  /** Draws on the floor, below the walls of rooms. */
  inlay?(stage: Stage, time: number): void;
  /** Flat marks on the ground. */
  ground?(stage: Stage, time: number): void;
  /** Marks around people, above other ground marks and the player's route. */
  underfoot?(stage: Stage): void;
  /** Permanent things of a map besides its buildings and props. Created once per map. */
  standing?(stage: Stage, map: MapRecord): DrawRecord[];
  /** Draws what is seen through doorways, above the scenery. */
  windows?(stage: Stage): void;
  /** Draws above the scenery. `now` is the server time of the drawn moment, `live` the current one. */
  effects?(stage: Stage, now: number, live: number): void;
  /** Draws above name plates and chat bubbles. */
  feedback?(stage: Stage, time: number): void;

  // Ground and walls
  /** The texture of a tile instead of asphalt and pavement. */
  texture?(map: MapRecord, x: number, y: number, road: boolean): string | undefined;
  /** Draws on a tile when the ground is painted; (sx, sy) is its centre. */
  tile?(stage: Stage, ctx: CanvasRenderingContext2D, x: number, y: number, sx: number, sy: number): void;
  /**
   * Draws on the ground after all tiles. The origin is tile position 0, 0. `shown` tells how visible a point is: 1 on
   * the map itself, less if it is seen from a neighbouring map.
   */
  marks?(stage: Stage, ctx: CanvasRenderingContext2D, shown: (x: number, y: number) => number): SlicedWork<void>;
  /** Draws on a room's walls, which are `height` world pixels high. */
  walls?(stage: Stage, height: number): void;

  // Things
  building?(stage: Stage, building: MapBuilding, time: number): boolean;
  /** The picture of a building that no module draws itself. */
  buildingSprite?(map: MapRecord, building: MapBuilding, images: Gallery['images']): string | undefined;
  /**
   * The depth of furniture on which people sit or lie, which is sorted by a point. Everything else hides people behind
   * it.
   */
  buildingDepth?(building: MapBuilding): number | undefined;
  onBuilding?(stage: Stage, building: MapBuilding, drawn: DrawnBuilding): void;
  prop?(stage: Stage, prop: MapProp): boolean;
  /** The ground that a prop covers; people in front of it are drawn above it. */
  propBounds?(map: MapRecord, prop: MapProp): Bounds | undefined;
  object?(stage: Stage, object: WorldObject, time: number): boolean;
  /** Whether the object belongs to a quest of the player; it gets a green ring. */
  quest?(stage: Stage, object: WorldObject): unknown;
  /** Draws beside an NPC that was just drawn. */
  beside?(stage: Stage, object: WorldObject, point: Point): void;
  device?(stage: Stage, device: Point & { type?: string; skillId?: string }): void;

  // People
  /** Draws a person in bed, of whom nothing else is drawn. */
  bed?(stage: Stage, figure: Figure): boolean;
  /** The bed from which a person is getting up. */
  risingFrom?(stage: Stage, id: string): { cx: number; cy: number } | undefined;
  /** Draws on the ground below a character, before its shadow. */
  under?(stage: Stage, figure: Figure): void;
  /**
   * `behind` draws behind the body, `before` in front of it. The latter are called in reverse order, so that each
   * painter's parts enclose those of later ones.
   */
  behind?(stage: Stage, figure: Figure): void;
  front?(stage: Stage, figure: Figure): void;
  /** Draws a player's aura, in the world and in panels, where it may be still. */
  aura?(surface: Surface, entity: CharacterView, point: Point, time: number): void;
  /** Draws the whole body of this module's own characters. */
  body?(stage: Stage, figure: Figure): boolean;
  /** Draws a player in one of this module's poses: riding, eating, sitting. */
  pose?(stage: Stage, figure: Figure): boolean;
  /** The height of the body in such a pose, in world pixels, for clicks and labels. */
  bodyHeight?(stage: Stage, figure: Figure): number | undefined;
  /** The height of labels for a pose whose body counts as standing. */
  poseHeight?(stage: Stage, figure: Figure): number | undefined;
  /** The end of a fishing line on screen. */
  fishingLine?(stage: Stage): Point | undefined;
  pet?(stage: Stage, pet: CharacterView, point: Point, direction: Direction, time: number): boolean;
  /** Enemies whose art is kept loaded: those of the map's spawn slots and visible ones. */
  enemyArt?(state: StateSnapshot): readonly Skinned[];

  // Name plates
  /** The platform to show beside a player's name. */
  platform?(entity: CharacterView, flags: { npc: boolean; self: boolean }): string | undefined;
  platformBadge?(ctx: CanvasRenderingContext2D, platform: string, x: number, y: number): void;
}

type Row = Omit<Painter, 'order'>;
type Asked<Name extends keyof Row> = NonNullable<Row[Name]> extends (infer Entry)[] ? Entry : NonNullable<Row[Name]>;

const rows: Painter[] = [];
const asked = new Map<keyof Row, unknown[]>();

/** Adds painters; the returned function removes them. */
export function addPainters(...added: Painter[]): () => void {
  rows.push(...added);
  rows.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  asked.clear();
  return () => {
    for (const row of added) rows.splice(rows.indexOf(row), 1);
    asked.clear();
  };
}

/** The functions of all painters with that name, in order. */
export function rowsOf<Name extends keyof Row>(name: Name): readonly Asked<Name>[] {
  let all = asked.get(name);
  if (!all) asked.set(name, (all = rows.flatMap((row) => (row[name] ?? []) as unknown)));
  return all as Asked<Name>[];
}

/** Draws players. Only `paint` and `prepare` are required. */
export interface PlayerPainter {
  /**
   * Draws a player with the feet at (x, y), `height` screen pixels tall. `time` animates walking, `now` is the server
   * time for actions.
   */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): void;
  prepare(entity: CharacterView): Promise<unknown>;
  /** Prepares only the direction that a portrait shows. */
  preparePortrait?(entity: CharacterView, direction: Direction): Promise<unknown>;
  prepareEntities?(entities: CharacterView[]): Promise<unknown>;
  /** Prepares only the direction that each player shows now, which is enough for opening a map with a crowd. */
  prepareAsSeen?(entities: CharacterView[]): Promise<unknown>;
  /** The prepared looks by key. */
  kits?: { has(key: string): boolean };
  /** Whether it can draw this player in every pose without special sprites. */
  poses?(entity: CharacterView): boolean;
  /** Whether what this player wears is still being made, from whatever side they are seen. */
  isDressing?(entity: CharacterView): boolean;
  preview?(canvas: HTMLCanvasElement, entity: CharacterView, direction?: Direction, time?: number): Promise<void>;
  ensureFishing?(): Promise<unknown>;
  ensureSakuraWeapon?(): Promise<
    { prepare(entity: CharacterView, direction?: Direction): Promise<boolean> } | undefined | null
  >;

  /** The key of a look; people with the same key need the same art. */
  key?(entity: CharacterView, direction: Direction): { key: string } | undefined | null;
  sceneReadyFor?(entities: CharacterView[]): boolean;
  /** `drawn` is the server time of the picture, `shown` gives the drawn positions. */
  update?(state: StateSnapshot, drawn?: number, shown?: ReadonlyMap<string, Presented>): void;
  /** When a blow is seen to hit; the server's event comes when the swing begins. */
  landsAt?(blow: WorldEvent): number;
  /** Enemies that are dead on the server but stand until the blow is seen to hit, and their loot. */
  doomed?(now: number): readonly { entity: CharacterView; drops: ReadonlySet<string> }[];
  paintGroundEffects?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void;
  fallenDraws?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): DrawRecord[];
  paintEffects?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void;
  hideGunRange?: boolean;

  /** How a hit moves and tilts a player or an enemy. */
  receivedPose?(entity: CharacterView, now: number, zoom: number): { x: number; y: number; angle: number };
  hitOffset?(enemy: CharacterView, now: number, zoom: number): readonly [dx: number, dy: number];
  hurtAngle?(enemy: CharacterView, now: number): number;
  paintHitFlash?(
    ctx: CanvasRenderingContext2D,
    stage: Stage,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): void;

  /** Set by the renderer: fewer decorations because of the player's settings, and because of those or power saving. */
  reduced?: boolean;
  decorationsReduced?: boolean;
  onFootContact?: FootContact;
}

export type FootContact = (entity: CharacterView, side: string) => void;

export interface NpcPainter {
  catalog: { skins: Record<string, SkinRecord> };
  images?: Map<string, Picture>;
  prepare(entities: readonly Skinned[]): Promise<unknown>;
  /** Throws if the catalogue doesn't contain the skin. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction?: Direction,
    time?: number,
  ): void;
  /** The height of a person, where adults have `height`. */
  height(entity: CharacterView, height: number): number;
  /** Drops pictures that these people don't need; returns whether there were any. */
  retainEntities?(entities: readonly Skinned[]): unknown;
}

export interface EnemyPainter {
  catalog: { skins: Record<string, SkinRecord>; specials?: Record<string, unknown> };
  /** The full catalogue is loaded only when an unknown enemy appears. */
  deferredCatalog?: boolean;
  prepareEntities(entities: readonly Skinned[], options?: { full?: boolean }): Promise<unknown>;
  /** Returns false if the enemy's picture isn't loaded yet. */
  paintReady(
    ctx: CanvasRenderingContext2D,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): boolean;
  retainEntities?(entities: readonly Skinned[]): unknown;
  /** The picture of a standing enemy. */
  frame?(
    enemy: Skinned,
    direction: Direction,
    walking: boolean,
    time: number,
  ): { skin: SkinRecord; frame: FrameRecord; image: Picture | undefined } | undefined;
}

/** Anybody with a skin. */
export interface Skinned {
  skinId?: string;
  kind?: string;
}

/** Loaders of the three character painters. Without a loader, plain figures are drawn. */
export interface CharacterLoaders {
  player(options: { lazy: boolean }): Promise<PlayerPainter>;
  /** With `defer` the painter starts empty and is filled by the maps. */
  npc(options: { lazy: boolean; defer?: boolean; skinIds?: readonly string[]; url?: string }): Promise<NpcPainter>;
  enemy(options: { lazy: boolean; defer?: boolean }): Promise<EnemyPainter>;
}

export const characterLoaders: Partial<CharacterLoaders> = {};
