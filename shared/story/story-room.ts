import type { MapRecord, Point, SpawnSlot, WorldObject } from '../types/world.ts';
import { questRoomFurniture } from './quest-room-design.ts';

/** Somebody who gives episodes of a story chapter. */
export interface StoryNpc {
  id: string;
  name: string;
  role: string;
  /** The map with the NPC's door or, outdoors, with the NPC. */
  parentMap: string;
  /** What the NPC says if there is no episode to talk about. */
  line: string;
  /** Name of the NPC's room. */
  room?: string;
  /** The map where the NPC is. */
  mapId: string;
  skinId: string;

  /** Chapter one only: the preferred place of the door, the NPC's index, and their episodes. */
  preferred?: readonly [number, number];
  row?: number;
  chapters?: readonly number[];

  storyChapter?: 2;
  /** Chapter two only: the building near which the NPC stands. */
  landmark?: string;
  outdoor?: true;
  /** Name of an outdoor guard's attack. */
  weapon?: string;
}

/** What both chapters need to know of the world to place their people. */
export interface StoryGround {
  blocked: (x: number, y: number, mapId: string) => boolean;
  spawns: readonly SpawnSlot[];
}

export const roomOf = (npcId: string): string => `${npcId}-room`;
export const skinOf = (npcId: string): string => `${npcId}-v1`;

/** Positions of everything on a map, without other fields: the search compares them very often. */
export const pointsOn = (mapId: string, table: readonly (Point & { mapId: string })[]): Point[] =>
  table.filter((row) => row.mapId === mapId).map(({ x, y }) => ({ x, y }));

const FAR = 99;

/** Distance to the nearest of these points, at most 99. */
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

/** Position of the NPC in the middle of the room, facing the door. */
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
