import type { MapRecord, Point, SpawnSlot, WorldObject } from '../types/world.ts';
import { questRoomFurniture } from './quest-room-design.ts';

/** Somebody who hands out episodes of a story chapter. */
export interface StoryNpc {
  id: string;
  name: string;
  role: string;
  /** The map with the NPC's door, or with the NPC itself when it stands outdoors. */
  parentMap: string;
  /** What it says when there is no episode to talk about. */
  line: string;
  /** The name of its safe room. */
  room?: string;
  /** The map that the NPC stands on. */
  mapId: string;
  skinId: string;

  /** Chapter one: the point near which its door is sought, its place in the table, and its episodes. */
  preferred?: readonly [number, number];
  row?: number;
  chapters?: readonly number[];

  storyChapter?: 2;
  /** Chapter two: the building beside which the NPC is found. */
  landmark?: string;
  outdoor?: true;
  /** The name of an outdoor guard's strike. */
  weapon?: string;
}

/** What both chapters need of the world to find a place in it. */
export interface StoryGround {
  blocked: (x: number, y: number, mapId: string) => boolean;
  spawns: readonly SpawnSlot[];
}

export const roomOf = (npcId: string): string => `${npcId}-room`;
export const skinOf = (npcId: string): string => `${npcId}-v1`;

/** Bare points of whatever stands on a map: the search for a place measures them a hundred thousand times. */
export const pointsOn = (mapId: string, table: readonly (Point & { mapId: string })[]): Point[] =>
  table.filter((row) => row.mapId === mapId).map(({ x, y }) => ({ x, y }));

const FAR = 99;

/** Tiles to the nearest of the points; beyond 99 it makes no difference. */
export function nearest(x: number, y: number, points: readonly Point[]): number {
  let least = FAR * FAR;
  for (const point of points) {
    const dx = point.x - x;
    const dy = point.y - y;
    least = Math.min(least, dx * dx + dy * dy);
  }
  return Math.sqrt(least);
}

const ARRIVAL: Point = { x: 4.5, y: 6.5 };

export const storyRoom = (npc: StoryNpc, rest: string, extra?: Partial<MapRecord>): MapRecord => ({
  id: npc.mapId,
  label: npc.room!,
  zone: 'safe',
  indoor: true,
  width: 9,
  height: 9,
  description: `${npc.name} · ${npc.role} · ${rest}`,
  tileWidth: 72,
  tileHeight: 36,
  buildings: questRoomFurniture(npc.mapId),
  roads: [{ x: 1, y: 1, w: 7, h: 7 }],
  props: [],
  palette: { road: '#485147', ground: '#29382f', ambient: '#8e6a2310' },
  dojoStoryRoom: true,
  parentMap: npc.parentMap,
  ...extra,
});

export const storyPerson = (npc: StoryNpc, at: Point, extra?: Partial<WorldObject>): WorldObject => ({
  id: npc.id,
  mapId: npc.mapId,
  ...at,
  label: `${npc.name} · ${npc.role}`,
  kind: 'dojo-story-npc',
  npc: true,
  skinId: npc.skinId,
  facing: Math.PI / 4,
  action: 'คุย / รับ–ส่งภารกิจ',
  ...extra,
});

/** The NPC in the middle of its room, where everyone who enters faces it. */
export const AT_HOME: Point = { x: 4.5, y: 3.5 };

export const storyEntry = (
  npc: StoryNpc,
  door: Point,
  shown: Pick<WorldObject, 'label' | 'action' | 'spawnClearance'> & Partial<WorldObject>,
): WorldObject => ({
  id: `${npc.id}-entry`,
  mapId: npc.parentMap,
  x: door.x,
  y: door.y,
  kind: 'portal',
  destination: { mapId: npc.mapId, ...ARRIVAL, name: npc.room! },
  dojoStoryEntrance: true,
  ...shown,
});

export const storyExit = (npc: StoryNpc, parent: MapRecord, to: Point): WorldObject => ({
  id: `${npc.id}-exit`,
  mapId: npc.mapId,
  x: 4.5,
  y: 7.8,
  label: `กลับ ${parent.label}`,
  kind: 'portal',
  action: 'กลับพื้นที่เดิม',
  destination: { mapId: parent.id, x: to.x, y: to.y, name: parent.label },
});
