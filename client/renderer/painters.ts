/**
 * The tables into which places, vehicles and effects put themselves. A row says what its module adds to the picture;
 * what has no row is neither loaded nor drawn, and the world opens without it.
 *
 *     // client/scenes/rooms/inn-scene.ts
 *     export const INN: Painter = {
 *       art: [{ slot: 'innArt', when: (map) => map.innRenovation, load: loadInnScene }],
 *       room: { when: (map) => map.innRenovation, draw: drawInnRoom },
 *       building: drawInnFurniture,
 *     };
 *
 * The page hands the rows over before the renderer loads: `addPainters(INN, FISHING, …)`.
 */
import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapBuilding, MapProp, MapRecord, Point, WorldObject } from '../../shared/types/world.ts';
import type { Bounds } from '../../shared/world/collision.ts';
import type { FrameRecord, SkinRecord } from './art-formats.ts';
import type { Direction } from './directions.ts';
import type { SlicedWork } from './pacing/slices.ts';
import type { ArtSlots, CharacterView, DrawRecord, Gallery, Picture, Presented, Stage, Surface } from './surface.ts';

/** Art that a place needs before its map is shown. */
export interface PlaceArt {
  when(map: MapRecord, stage: Stage): unknown;
  /** Runs only while its slot is empty; what it gives is kept there, unless the load filled the slot itself. */
  load(stage: Stage, map: MapRecord): Promise<unknown>;
  slot?: keyof ArtSlots;
  /** A failure costs only this art. Without it the map is not shown and the player may try again. */
  optional?: boolean;
  /** Loaded before the map's other art, which builds on it. */
  early?: boolean;
  /** Others add to what lies in the slot, and would not do it again: it stays for good. */
  lasting?: boolean;
  /** The slot is about to be emptied, long after its map was left: what the load put elsewhere goes with it. */
  release?(stage: Stage): void;
}

/** Art that only some people need: fetched when a snapshot first shows one of them. A failure costs only itself. */
export interface ActivityArt {
  /** One load runs per key; a text made from the person loads for each kind of person. */
  key: string | ((person: CharacterView) => string);
  /** Asked for the player and everybody near at each snapshot. */
  wants(person: CharacterView, state: StateSnapshot, stage: Stage): unknown;
  load(stage: Stage, person: CharacterView): Promise<unknown>;
  /** The service counter that shows this art, so that opening it fetches the art early. */
  counter?: string;
}

export interface Room {
  when(map: MapRecord, stage: Stage): unknown;
  draw(stage: Stage, time: number): void;
  /** Plain walls are wanted all the same. */
  plainWalls?: boolean;
}

/** A character as its painters get it. The record is reused: nobody keeps it. */
export interface Figure {
  /** Walking, facing and action are those of the moment shown. */
  entity: CharacterView;
  /** The feet on screen; bodies stand on the line `foot`, two pixels lower. */
  point: Point;
  foot: number;
  /** From feet to crown: on screen, and in world pixels. */
  height: number;
  worldHeight: number;
  direction: Direction;
  /** The page's clock; 0 for those who stand still. */
  time: number;
  /** Server time of the moment shown. */
  now: number;
  /** Server time for strikes: runs at most 250 ms ahead of the last snapshot. */
  strikeNow: number;
  self: boolean;
  selected: boolean;
  npc: boolean;
  enemy: boolean;
}

/** A generic building as it was just drawn, in screen pixels. */
export interface DrawnBuilding {
  key: string;
  x: number;
  foot: number;
  size: number;
  height: number;
  crop: readonly number[];
  time: number;
}

/** What one module adds. Where a hook answers true it has taken the thing, drawn or not, and nobody else is asked. */
export interface Painter {
  /** Rows are asked from the lowest to the highest, equals as they were added. */
  order?: number;

  // Art
  art?: PlaceArt[];
  activities?: ActivityArt[];
  /** Each time a scene is prepared, for art that depends on who is there. */
  prepare?(stage: Stage, state: StateSnapshot): Promise<unknown>;
  /** What the ground is painted from, each time before that is done. */
  groundArt?(stage: Stage, map: MapRecord): Promise<unknown>;
  /** A snapshot was taken over. */
  follow?(stage: Stage, state: StateSnapshot): void;
  /** A map has just been shown: the moment to fetch what may come late. */
  shown?(stage: Stage): void;

  // The picture, from the ground up; `time` is the page's clock
  /** The zoom in which this module's room is first shown; the zoom outside comes back on leaving. */
  framing?(stage: Stage): number | undefined;
  /** Lies under everything: what can be seen beyond the map's edges. */
  beyond?(stage: Stage): void;
  /** A room that this module draws itself, in place of ground tiles and plain walls. */
  room?: Room;
  /** Lies on the floor, under the walls of rooms. */
  inlay?(stage: Stage, time: number): void;
  /** Flat marks on the ground. */
  ground?(stage: Stage, time: number): void;
  /** Marks around people, over those of the ground and over the player's way. */
  underfoot?(stage: Stage): void;
  /** Things that stand on a map for good, beside its buildings and props. Built once per map. */
  standing?(stage: Stage, map: MapRecord): DrawRecord[];
  /** Behind doorways, over the scenery. */
  windows?(stage: Stage): void;
  /** Over the scenery. `now` is the server time shown, `live` the server time of this moment. */
  effects?(stage: Stage, now: number, live: number): void;
  /** Over name plates and chat bubbles. */
  feedback?(stage: Stage, time: number): void;

  // Ground and walls
  /** The floor texture of a tile in place of asphalt and pavement. */
  texture?(map: MapRecord, x: number, y: number, road: boolean): string | undefined;
  /** Adds to one tile while the ground is painted; (sx, sy) is its middle. */
  tile?(stage: Stage, ctx: CanvasRenderingContext2D, x: number, y: number, sx: number, sy: number): void;
  /**
   * Adds to the ground once all its tiles lie. The brush stands on tile point 0, 0; `shown` tells how much is seen of a
   * point: all of it on the map itself, less where the map is a neighbour.
   */
  marks?(stage: Stage, ctx: CanvasRenderingContext2D, shown: (x: number, y: number) => number): SlicedWork<void>;
  /** Adds to the walls of a room, `height` world pixels tall. */
  walls?(stage: Stage, height: number): void;

  // Things
  building?(stage: Stage, building: MapBuilding, time: number): boolean;
  /** The manifest key of a building that no module draws itself. */
  buildingSprite?(map: MapRecord, building: MapBuilding, images: Gallery['images']): string | undefined;
  /** How near a piece is that people lie or sit on: they are sorted by points. All others hide whoever is behind them. */
  buildingDepth?(building: MapBuilding): number | undefined;
  onBuilding?(stage: Stage, building: MapBuilding, drawn: DrawnBuilding): void;
  prop?(stage: Stage, prop: MapProp): boolean;
  /** The ground under a prop: whoever is before it is painted over it. */
  propBounds?(map: MapRecord, prop: MapProp): Bounds | undefined;
  object?(stage: Stage, object: WorldObject, time: number): boolean;
  /** Whether the player has something to do with this object: it gets a green ring. */
  quest?(stage: Stage, object: WorldObject): unknown;
  /** Beside a person of the map that was just drawn. */
  beside?(stage: Stage, object: WorldObject, point: Point): void;
  device?(stage: Stage, device: Point & { type?: string; skillId?: string }): void;

  // People
  /** In bed: nothing else of this person is drawn. */
  bed?(stage: Stage, figure: Figure): boolean;
  /** The bed from which somebody is just getting up. */
  risingFrom?(stage: Stage, id: string): { cx: number; cy: number } | undefined;
  /** On the ground under a character, before its shadow. */
  under?(stage: Stage, figure: Figure): void;
  /** Behind the body, and before it; the rows before it are asked in reverse, so that each row wraps the next. */
  behind?(stage: Stage, figure: Figure): void;
  front?(stage: Stage, figure: Figure): void;
  /** A player's lasting aura, in the world and on the canvases of panels; only there it may be asked to stand still. */
  aura?(surface: Surface, entity: CharacterView, point: Point, time: number): void;
  /** The whole body of a character of this module's own. */
  body?(stage: Stage, figure: Figure): boolean;
  /** A player in a pose of this module's: riding, eating, sitting. */
  pose?(stage: Stage, figure: Figure): boolean;
  /** How tall the body is in such a pose, in world pixels: that much of it can be clicked, and labels hang above. */
  bodyHeight?(stage: Stage, figure: Figure): number | undefined;
  /** Where labels hang over a pose whose body counts as standing. */
  poseHeight?(stage: Stage, figure: Figure): number | undefined;
  /** Where the line of somebody who fishes ends, on screen. */
  fishingLine?(stage: Stage): Point | undefined;
  pet?(stage: Stage, pet: CharacterView, point: Point, direction: Direction, time: number): boolean;
  /** The enemies whose art a map keeps ready: those of its spawn slots and those in sight. */
  enemyArt?(state: StateSnapshot): readonly Skinned[];

  // Name plates
  /** The kind of client that somebody plays with, where it is shown. */
  platform?(entity: CharacterView, flags: { npc: boolean; self: boolean }): string | undefined;
  platformBadge?(ctx: CanvasRenderingContext2D, platform: string, x: number, y: number): void;
}

type Row = Omit<Painter, 'order'>;
type Asked<Name extends keyof Row> = NonNullable<Row[Name]> extends (infer Entry)[] ? Entry : NonNullable<Row[Name]>;

const rows: Painter[] = [];
const asked = new Map<keyof Row, unknown[]>();

/** Adds rows to the table; the answer takes them out again. */
export function addPainters(...added: Painter[]): () => void {
  rows.push(...added);
  rows.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  asked.clear();
  return () => {
    for (const row of added) rows.splice(rows.indexOf(row), 1);
    asked.clear();
  };
}

/** What all rows say under one name, in the order in which they are asked. */
export function rowsOf<Name extends keyof Row>(name: Name): readonly Asked<Name>[] {
  let all = asked.get(name);
  if (!all) asked.set(name, (all = rows.flatMap((row) => (row[name] ?? []) as unknown)));
  return all as Asked<Name>[];
}

/** Draws players. Only `paint` and `prepare` are needed; the rest is what a richer painter adds. */
export interface PlayerPainter {
  /** Feet at (x, y), `height` screen pixels tall. `time` moves the legs, `now` is the server time of actions. */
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
  /** The one side that a portrait shows. */
  preparePortrait?(entity: CharacterView, direction: Direction): Promise<unknown>;
  prepareEntities?(entities: CharacterView[]): Promise<unknown>;
  /** Only the side that each of them shows now: enough to open a scene with a crowd in it. */
  prepareAsSeen?(entities: CharacterView[]): Promise<unknown>;
  /** Looks that are built, by the key of a plan. */
  kits?: { has(key: string): boolean };
  /** Whether it draws somebody in every pose by itself, without sprites made for it. */
  poses?(entity: CharacterView): boolean;
  preview?(canvas: HTMLCanvasElement, entity: CharacterView, direction?: Direction, time?: number): Promise<void>;
  ensureFishing?(): Promise<unknown>;
  ensureSakuraWeapon?(): Promise<
    { prepare(entity: CharacterView, direction?: Direction): Promise<boolean> } | undefined | null
  >;

  /** Names the look: two people with one key need the same art. */
  key?(entity: CharacterView, direction: Direction): { key: string } | undefined | null;
  sceneReadyFor?(entities: CharacterView[]): boolean;
  /** `drawn` is the time that the picture has come to, `shown` where it has everybody. */
  update?(state: StateSnapshot, drawn?: number, shown?: ReadonlyMap<string, Presented>): void;
  /** When a blow is seen to land: the server tells of it as the swing begins. */
  landsAt?(blow: WorldEvent): number;
  /** Enemies that are dead already, but stand until the blow lands, and the piles that they will leave. */
  doomed?(now: number): readonly { entity: CharacterView; drops: ReadonlySet<string> }[];
  paintGroundEffects?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void;
  fallenDraws?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): DrawRecord[];
  paintEffects?(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void;
  hideGunRange?: boolean;

  /** How a hit throws a player back, knocks an enemy and tilts it. */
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

  /** Set by the renderer: fewer decorations by the player's settings, and fewer because of power saving as well. */
  reduced?: boolean;
  decorationsReduced?: boolean;
  onFootContact?: FootContact;
}

export type FootContact = (entity: CharacterView, side: string) => void;

export interface NpcPainter {
  catalog: { skins: Record<string, SkinRecord> };
  images?: Map<string, Picture>;
  prepare(entities: readonly Skinned[]): Promise<unknown>;
  /** Throws for a skin that the catalogue lacks. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction?: Direction,
    time?: number,
  ): void;
  /** The visible height of that person, where a grown-up has `height`. */
  height(entity: CharacterView, height: number): number;
  /** Lets go of images that these people do not need; tells whether there were any. */
  retainEntities?(entities: readonly Skinned[]): unknown;
}

export interface EnemyPainter {
  catalog: { skins: Record<string, SkinRecord>; specials?: Record<string, unknown> };
  /** Its full catalogue is read when it first meets an enemy that it does not know. */
  deferredCatalog?: boolean;
  prepareEntities(entities: readonly Skinned[], options?: { full?: boolean }): Promise<unknown>;
  /** True when it drew the enemy, false while it has no image of it. */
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
  /** The picture that an enemy shows while it neither walks nor strikes. */
  frame?(
    enemy: Skinned,
    direction: Direction,
    walking: boolean,
    time: number,
  ): { skin: SkinRecord; frame: FrameRecord; image: Picture | undefined } | undefined;
}

/** Who wears a skin, whatever else is known of them. */
export interface Skinned {
  skinId?: string;
  kind?: string;
}

/** Where the three character painters come from. A plain figure stands in for one that nobody loads. */
export interface CharacterLoaders {
  player(options: { lazy: boolean }): Promise<PlayerPainter>;
  /** `defer` asks for an empty painter that the maps fill. */
  npc(options: { lazy: boolean; defer?: boolean; skinIds?: readonly string[]; url?: string }): Promise<NpcPainter>;
  enemy(options: { lazy: boolean; defer?: boolean }): Promise<EnemyPainter>;
}

export const characterLoaders: Partial<CharacterLoaders> = {};
