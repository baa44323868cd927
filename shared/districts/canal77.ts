/*
 * Builds the canal district, with a settlement, a flower garden, a rearranged market and an indoor
 * arena, and connects it with the town. One install function changes the given maps, objects and
 * spawns in place, using small makers for each record. The maps are created first, because gates
 * and portals need the records on both sides. Existing spawn slots are altered where they are and
 * new ones go to the end, since a slot's index identifies its enemy. The check for the ring stands
 * apart and needs only a position.
 */
import { removeCitizensWearing } from '../town/citizens.ts';
import type {
  MapBuilding,
  MapPalette,
  MapRecord,
  Point,
  Position,
  Rect,
  SpawnSlot,
  WorldObject,
} from '../types/world.ts';
import { CANAL_NPCS } from './canal77-people.ts';
import { FIGHT77_FURNITURE } from './fight77-layout.ts';
import { rect } from './footprint.ts';
import type { Box } from './footprint.ts';
import { edgeGates, portal } from './portal.ts';
import { assign } from '../kit/assign.ts';

export * from './canal77-people.ts';
export * from './fight77-layout.ts';

/**
 * The people data write these two ids out as literals, so a change here must be made there, too.
 */
export const CANAL_MAP = 'canal77';
export const ARENA_MAP = 'fight77';

/** The fenced ring, the one place of the hall where players may fight. */
export const RING = Object.freeze<Rect>({ x: 5, y: 5, w: 10, h: 9 });

/** How a round in the ring runs; a fighter who is away for longer than `awayMs` loses. */
export const RING_ROUND = Object.freeze({ countdownMs: 10_000, lengthMs: 120_000, awayMs: 15_000 });

/**
 * The border itself is outside: x must lie strictly between 5 and 15, and y strictly between 5 and
 * 14.
 */
export function inFightRing(p: Partial<Position> | null | undefined): boolean {
  if (p?.mapId !== ARENA_MAP) return false;
  // A missing coordinate becomes NaN, which fails every comparison, so an incomplete position is
  // never in the ring.
  const { x = NaN, y = NaN } = p;
  return x > RING.x && x < RING.x + RING.w && y > RING.y && y < RING.y + RING.h;
}

/** Why skills and techniques find no target there. */
export const PLAIN_BLOWS_ONLY = 'ในลานประลองใช้ได้เฉพาะการโจมตีปกติ';

const TILE = { tileWidth: 72, tileHeight: 36 };
/**
 * Each map takes a copy, so that changing the colours of one leaves the others alone.
 */
const PALETTE: Readonly<MapPalette> = { ground: '#435044', road: '#656050', ambient: '#142b2215' };

const ruin = (x: number, y: number, w: number, h: number, art: string, label: string): MapBuilding => ({
  x,
  y,
  w,
  h,
  style: 'ruin',
  sprite: `building.${art}`,
  label,
});

const flowerBed = (x: number, y: number, w: number, h: number, color: string) => ({ x, y, w, h, color });

const rects = (...boxes: Box[]): Rect[] => boxes.map(rect);

/**
 * The bridge covers exactly the crossing of the road at x 11 to 15 with the water at y 18 to 20;
 * whoever moves one of them must move the bridge as well.
 */
const canalMap = (): MapRecord => ({
  id: CANAL_MAP,
  label: 'ชุมชนริมคลองประเวศฯ',
  zone: 'pve',
  width: 26,
  height: 24,
  description: 'ตลาดท่าเก่า · ตามหาเรือเสบียง · เส้นทางสู่โกดัง 77',
  levelRange: [3, 5],
  ...TILE,
  canal77: true,
  roads: rects([0, 11, 26, 3], [11, 0, 4, 24]),
  water: { x: 0, y: 18, w: 26, h: 2 },
  bridges: rects([11, 18, 4, 2]),
  props: [],
  palette: { ...PALETTE },
  buildings: [
    ruin(2, 2, 3, 3, 'canal-house', 'บ้านริมคลอง'),
    ruin(7, 2, 3, 3, 'canal-house', 'บ้านชุมชน'),
    ruin(17, 2, 6, 5, 'dock-warehouse', 'โกดัง 77'),
    ruin(2, 8, 5, 3, 'market-hall', 'ตลาดท่าเก่า'),
    ruin(19, 12, 3, 3, 'community-shop', 'ร้านชำ'),
    ruin(2, 20, 3, 3, 'canal-house', 'บ้านท้ายคลอง'),
  ],
});

/**
 * Feeds both the level range and the description of the garden, so the two agree. The garden's
 * slots in canalSpawns keep to the same levels 4 to 7.
 */
const GARDEN_LEVELS: [number, number] = [4, 7];

/**
 * The two southern hedges end at x 11 and begin again at x 15, which leaves the width of the main
 * road open.
 */
const gardenMap = (): MapRecord => ({
  id: 'flowerGarden',
  label: 'สวนดอกไม้ริมคลอง',
  zone: 'pve',
  width: 26,
  height: 24,
  description: `บ้านสวนต่อจากฝั่งใต้คลองประเวศ · ซอมบี้ Lv.${GARDEN_LEVELS.join('–')} และคนดูแลสวนคลั่ง`,
  levelRange: GARDEN_LEVELS,
  ...TILE,
  canal77: true,
  flowerGarden: true,
  roads: rects([11, 0, 4, 24], [0, 6, 26, 2], [0, 12, 26, 2], [0, 18, 26, 2], [1, 6, 2, 14], [23, 6, 2, 14]),
  props: [],
  palette: { ...PALETTE },
  buildings: [
    ruin(2, 2, 3, 3, 'canal-house', 'บ้านสวนต่อจากบ้านท้ายคลอง'),
    ruin(20, 3, 3, 3, 'canal-house', 'บ้านคนดูแลสวน'),
    ruin(2, 19, 3, 3, 'community-shop', 'โรงเก็บอุปกรณ์สวน'),
    ruin(20, 19, 3, 3, 'canal-house', 'บ้านคนปลูกดอกไม้'),
  ],
  flowerBeds: [
    flowerBed(3, 8, 6, 4, '#cc8e9f'),
    flowerBed(17, 8, 6, 4, '#d8b76f'),
    flowerBed(3, 14, 6, 4, '#b1a0c5'),
    flowerBed(17, 14, 6, 4, '#ddd2a7'),
  ],
  gardenHedges: rects([0, 8, 1, 10], [25, 8, 1, 10], [5, 23, 6, 1], [15, 23, 6, 1]),
});

/** The old market with its new layout. The order of the buildings matters: their art is chosen by it. */
const flowerMarket = (): Partial<MapRecord> => ({
  label: 'ตลาดดอกไม้ · ตลาดริมคลอง',
  description: 'ตลาดดอกไม้ฝั่งตะวันออกของชุมชน · ทางใต้ต่อจากฝั่งคลอง',
  levelRange: [4, 7],
  layoutRevision: 'canal-market-v2',
  flowerMarket: true,
  palette: { ...PALETTE },
  roads: rects([13, 0, 4, 24], [0, 6, 28, 2], [0, 12, 28, 2], [0, 20, 28, 3], [11, 6, 2, 16], [17, 6, 2, 14]),
  flowerBeds: [flowerBed(4, 5, 6, 1, '#cc8e9f'), flowerBed(19, 6, 7, 1, '#d8b76f'), flowerBed(4, 19, 7, 1, '#b1a0c5')],
  buildings: [
    ruin(2, 2, 3, 3, 'canal-house', 'บ้านริมตลาด'),
    ruin(7, 2, 3, 3, 'community-shop', 'ร้านอุปกรณ์จัดดอกไม้'),
    ruin(2, 8, 8, 4, 'market-hall', 'ตลาดดอกไม้ฝั่งตะวันตก'),
    ruin(22, 2, 4, 4, 'dock-warehouse', 'โกดังพักดอกไม้'),
    ruin(2, 15, 3, 3, 'community-shop', 'ร้านของชำ'),
    ruin(8, 15, 3, 3, 'canal-house', 'บ้านคนค้าดอกไม้'),
    ruin(18, 8, 8, 4, 'market-hall', 'ตลาดดอกไม้ฝั่งตะวันออก'),
    ruin(20, 15, 5, 4, 'repair-workshop', 'โรงเก็บรถเข็น'),
  ],
});

/**
 * Not yet the finished hall: installFight77Renovation replaces the description and palette and
 * fills the list of buildings.
 */
const arenaMap = (): MapRecord => ({
  id: ARENA_MAP,
  label: 'สังเวียนโกดัง 77',
  zone: 'pvp',
  width: 20,
  height: 20,
  description: '',
  levelRange: [1, 20],
  ...TILE,
  canal77: true,
  indoor: true,
  parent: CANAL_MAP,
  roads: [],
  props: [],
  buildings: [],
  palette: { ...PALETTE },
});

/** Four fences close the ring, as fighters are moved inside directly; then come the north and west walls. */
const ARENA_BARRIERS: readonly Box[] = [
  [5, 4.9, 10, 0.2],
  [4.9, 5, 0.2, 9],
  [14.9, 5, 0.2, 9],
  [5, 13.9, 10, 0.2],
  [0.3, 0.3, 19.4, 0.18],
  [0.3, 0.3, 0.18, 19.4],
];

/**
 * Meant to run once for each record, as the strips are appended and a second run would double
 * them.
 */
export function installFight77Renovation(world: MapRecord): void {
  world.fight77Renovation = true;
  world.description = 'โกดังต่อสู้ · กรงเหล็ก / อัฒจันทร์ / หน่วยแพทย์ · PVP เฉพาะคู่ประลอง';
  world.palette = { ground: '#55564a', road: '#68624f', ambient: '#8a68250a' };
  // Barriers and furniture become the same kind of invisible strip. Only the collision box of a
  // piece of furniture is used here.
  const solid = [...ARENA_BARRIERS.map(rect), ...FIGHT77_FURNITURE.map(({ collision }) => collision)];
  world.buildings.push(...solid.map((strip) => ({ ...strip, style: 'fight77-collision', label: '' })));
}

const at = (x: number, y: number): Point => ({ x, y });

/**
 * Assigned by order to the market's ordinary slots. There are twelve; a thirteenth slot would
 * start again at the first post.
 */
const MARKET_POSTS: readonly Point[] = [
  at(14.5, 8),
  at(5, 6.7),
  at(22, 6.8),
  at(14.5, 12.8),
  at(4, 13),
  at(23, 13),
  at(14.5, 18),
  at(8, 21),
  at(20, 21),
  at(10, 12.8),
  at(18, 6.8),
  at(12, 18),
];

/** Slots are changed in place: a slot's index is its enemy's saved identity. */
function relayMarket(spawns: readonly SpawnSlot[]): void {
  // Boss slots keep their place and level and don't use up a post.
  const ordinary = spawns.filter(({ mapId, bossId }) => mapId === 'market' && !bossId);
  // Here k counts ordinary slots only. The sixth has k = 5, so it moves to 23, 13 and gets level 4
  // + 5 % 4 = 5.
  ordinary.forEach((slot, k) => assign(slot, MARKET_POSTS[k % MARKET_POSTS.length]!, { level: 4 + (k % 4) }));
}

const slot = (mapId: string, kind: string, level: number, x: number, y: number): SpawnSlot => ({
  mapId,
  x,
  y,
  kind,
  level,
});

/**
 * Has four entries, the same length as the cycle of levels in canalSpawns, so at these posts a
 * kind always has the same level: runner 6, worker 7, brute 4 and walker 5.
 */
const GARDEN_KINDS = ['runner', 'worker', 'brute', 'walker'];
const GARDEN_POSTS: readonly Point[] = [
  at(13, 8.5),
  at(5, 13),
  at(21, 6.8),
  at(13, 16.5),
  at(2, 9.5),
  at(23.5, 11),
  at(8, 18.5),
  at(17, 12.7),
  at(5, 22.5),
  at(18, 22.5),
];

/**
 * The order fixes the enemies' indices once the list is appended, so further slots belong at its
 * end. For the first garden post, i = 0 gives a runner of level 4 + 2 % 4 = 6.
 */
const canalSpawns = (): SpawnSlot[] => [
  slot(CANAL_MAP, 'walker', 3, 16, 11),
  slot(CANAL_MAP, 'runner', 4, 7, 21),
  slot(CANAL_MAP, 'walker', 3, 23, 21),
  slot('flowerGarden', 'walker', 4, 7, 10.5),
  slot('flowerGarden', 'walker', 5, 20, 17.5),
  ...GARDEN_POSTS.map(({ x, y }, i) =>
    slot('flowerGarden', GARDEN_KINDS[i % GARDEN_KINDS.length]!, 4 + ((i + 2) % 4), x, y),
  ),
];

/**
 * The fixed fields come after the copied ones and would win over a field of the same name. Only
 * people on the canal map are defenders, not those in the hall.
 */
const npcObjects = (): WorldObject[] =>
  CANAL_NPCS.map((npc) => ({
    ...npc,
    label: npc.name,
    kind: 'canal77-npc',
    npc: true,
    npcDefender: npc.mapId === CANAL_MAP,
    action: 'พูดคุย / เปิดเมนู',
    facing: Math.PI / 4,
  }));

/**
 * The id has to equal the leadsTo of a quest, or that quest would point to nothing.
 */
const crate = (id: string, x: number, y: number, label: string, action: string): WorldObject => ({
  id,
  mapId: CANAL_MAP,
  x,
  y,
  label,
  action,
  kind: 'canal77-cache',
});

/** Adds the canal district to the registry, which must already contain the town and the old market. */
export function installCanal77(maps: Record<string, MapRecord>, objects: WorldObject[], spawns: SpawnSlot[]): void {
  // Call this once for each registry: the maps would be replaced, but objects, spawns and the
  // town's roads would grow again.
  const canal = (maps[CANAL_MAP] = canalMap());
  const garden = (maps.flowerGarden = gardenMap());
  // flowerMarket gives neither id nor size, so those must come from the record that is already
  // there.
  const market = assign(maps.market!, flowerMarket());
  relayMarket(spawns);
  const arena = (maps[ARENA_MAP] = arenaMap());
  installFight77Renovation(arena);

  // Done before the district's own people are added, so the removal can't reach them although they
  // wear the same skins.
  removeCitizensWearing(
    objects,
    CANAL_NPCS.map(({ skinId }) => skinId),
  );
  objects.push(...npcObjects());

  const town = maps.shelter!;
  // Other sides keep their openings, while the south gets a single one from 10 to 14. The gate
  // below stands at its middle, 12, and the new road has the same width.
  town.wallOpenings = { ...town.wallOpenings, south: [[10, 14]] };
  town.roads.push(rect([10, 20, 4, 8]));

  // Each passage consists of two gates with ids of their own, one for each direction. The hall's
  // entrance at 20, 8 lies just below the warehouse, whose footprint ends at y 7.
  objects.push(
    ...edgeGates(['gate-town-canal77', 'gate-canal77-town'], town, 'south', 12, canal),
    ...edgeGates(['canal77-enter', 'canal77-return'], market, 'west', 22, canal),
    portal('fight77-enter', canal, at(20, 8), arena, at(10, 18)),
    portal('fight77-return', arena, at(10, 18.5), canal, at(20, 8.5)),
    crate('canal77-medical-crate', 18, 14, 'กล่องยาของวิน', 'ค้นกล่องยา'),
    crate('canal77-parts-crate', 8, 12, 'ลังอะไหล่ท่าเรือ', 'ค้นอะไหล่'),
    ...edgeGates(['canal77-garden', 'garden-canal77'], canal, 'south', 13, garden),
  );
  // This road and the market's next one both cover y 21 to 23, with the gates at 22 in their
  // middle. The canal's strip runs to its eastern edge at x 26, and the market's begins at its
  // western edge.
  canal.roads.push(rect([11, 21, 15, 2]));
  market.roads.push(rect([0, 21, 8, 2]));

  // Appended and not inserted, so that the slots already in the list keep their indices.
  spawns.push(...canalSpawns());
}
