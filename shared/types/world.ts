/** Maps, what is on them, and where enemies appear. Positions are in tiles from a map's top-left corner. */

export interface Point {
  x: number;
  y: number;
}

export interface Rect extends Point {
  w: number;
  h: number;
}

/** A place on a map. The channel is the copy of an outdoor map that the player is in. */
export interface Position extends Point {
  mapId: string;
  channel?: number;
}

export type ZoneId = 'safe' | 'pve' | 'pvp';
export type Edge = 'north' | 'east' | 'south' | 'west';

export interface MapBuilding extends Rect {
  style: string;
  label: string;
  id?: string;
  /** The service behind the building's door. */
  service?: string;
  sprite?: string;
  /** The part that blocks, instead of the footprint with its margin. */
  collision?: Rect;
  displayWidth?: number;
  depth?: number;
  artKey?: string;
  artAnchor?: Point;
  innSprite?: string;
  petShopSprite?: string;
  cityRestBed?: boolean;
  bedIndex?: number;
  /** For furniture of story rooms: its type, and its height. */
  kind?: string;
  height?: number;
}

export interface MapProp extends Point {
  artKey?: string;
}

/** A drawn road; a ring has a free middle. */
export interface MapRoad extends Rect {
  shape?: 'ellipse-ring';
  inset?: number;
}

/** Where a player lies, and the centre of the bed. */
export interface RestBed extends Point {
  index: number;
  cx: number;
  cy: number;
}

export interface MapPalette {
  road: string;
  ground: string;
  ambient: string;
}

export interface MapRecord {
  id: string;
  label: string;
  zone: ZoneId;
  width: number;
  height: number;
  description: string;
  buildings: MapBuilding[];
  roads: MapRoad[];
  props: MapProp[];
  palette: MapPalette;
  tileWidth: number;
  tileHeight: number;
  /** Recommended player levels; missing for story rooms and for floors and roofs of the Lv.11–20 world. */
  levelRange?: [number, number];

  indoor?: boolean;
  /** Exists only for old saves and services. */
  legacy?: boolean;
  parent?: string;
  exitAt?: [number, number];
  water?: Rect;
  bridges?: Rect[];
  safeAreas?: Rect[];
  trainingYard?: Rect & { mapId: string };
  wallOpenings?: Partial<Record<Edge, [number, number][]>>;
  shopRenovation?: boolean;
  workshopRenovation?: boolean;
  pharmacyRenovation?: boolean;
  innRenovation?: boolean;
  headquarters?: boolean;
  expansion?: boolean;
  interior?: boolean;
  floor?: string;
  warehouseCity?: string;
  restBeds?: RestBed[];
  canal77?: boolean;
  fight77Renovation?: boolean;
  flowerGarden?: boolean;
  flowerMarket?: boolean;
  layoutRevision?: string;
  flowerBeds?: (Rect & { color: string })[];
  gardenHedges?: Rect[];
  dungeon?: boolean;
  dojoStoryRoom?: boolean;
  factoryStoryRoom?: boolean;
  parentMap?: string;
}

/** Where a portal leads. */
export interface Destination extends Point {
  mapId: string;
  name: string;
  zone?: ZoneId;
}

/** Something to use, talk to or walk through. It is a point and blocks nobody. */
export interface WorldObject extends Point {
  id: string;
  mapId: string;
  label: string;
  action: string;
  kind: string;

  npc?: boolean;
  skinId?: string;
  facing?: number;
  name?: string;
  dialogue?: string;
  role?: string;
  age?: number;
  roaming?: boolean;
  floor?: string;
  dialogueOnly?: boolean;
  hiddenMarker?: boolean;
  artAnchor?: Point;
  wallAnchor?: Point;
  bedIndex?: number;

  service?: string;
  warehouseKeeper?: boolean;
  trainingRole?: string;
  factoryStoryNpc?: boolean;
  portDefender?: boolean;
  npcDefender?: boolean;
  guardAttackLabel?: string;
  taxiArt?: string;

  destination?: Destination;
  interior?: boolean;
  edge?: Edge;
  returnGate?: string;
  worldLink?: string;
  stairs?: boolean;
  stairDirection?: string;
  exteriorStairs?: boolean;
  expansionEntry?: boolean;
  questId?: string;
  dojoStoryEntrance?: boolean;
  factoryStoryEntrance?: boolean;
  factoryDoorway?: FactoryDoorway;
  /** Distance in tiles from a story door to the nearest spawn slot. */
  spawnClearance?: number;
}

export interface FactoryDoorway {
  from: Point;
  halfWidth: number;
  sprite: string;
  sha256: string;
  drawDepth: number;
}

/** Where an enemy lives. The slot's index is part of its saved id ("z" and the index). */
export interface SpawnSlot extends Point {
  mapId: string;
  kind: string;
  level: number;
  skinId?: string;
  bossId?: string;
  expansion?: boolean;
  disabled?: boolean;
}

export interface WorldLink {
  a: string;
  b: string;
  edge: Edge | 'door';
  aAt?: number;
  bAt?: number;
  ids: [string, string];
  expansion?: boolean;
}

export interface WorldBlock extends Point {
  code: string;
}

export interface InteriorRecord {
  label: string;
  /** Name and role of the keeper. */
  npc: string;
  door: [number, number];
  returnAt: [number, number];
  furniture?: string;
  outdoor?: boolean;
}
