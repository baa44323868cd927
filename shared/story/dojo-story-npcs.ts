/*
 * Turns a fixed table of people into story NPC records and, when asked, puts them into a world.
 * Installation writes into the `maps` and `objects` it is given: a room map per person, then the
 * person inside it, an entry on the parent map and an exit back to it. The parent maps must be in
 * `maps` beforehand. A door comes from a small table of known positions or else from a scored grid
 * search over the parent map. Lookup by id goes on to the factory people when no one here matches.
 */
import { stepLength } from '../kit/distance.ts';
import type { MapRecord, Point, WorldObject } from '../types/world.ts';
import { factoryStoryNpc } from './factory-story-npcs.ts';
import {
  AT_HOME,
  nearest,
  pointsOn,
  roomOf,
  skinOf,
  storyEntry,
  storyExit,
  type StoryGround,
  type StoryNpc,
  storyPerson,
  storyRoom,
} from './story-room.ts';

/**
 * Fields are read by position in the mapping below, so their order matters. `preferred` is the x
 * and y on the parent map that the door search tries to stay close to; it has no part in placing a
 * door for ids in `FIXED_DOORS`.
 */
type Row = [
  id: string,
  name: string,
  role: string,
  parentMap: string,
  preferred: [number, number],
  chapters: number[],
  room: string,
  line: string,
];

/**
 * A person's index here is exported as `row`, so inserting or moving a line renumbers those after
 * it.
 */
const ROWS: readonly Row[] = [
  [
    'dojo-courier',
    'พี่ตั้ม',
    'คนส่งสาร',
    'street',
    [14, 8],
    [2, 5],
    'จุดพักคนส่งสาร',
    'จดหมายทุกซองมีคนรออยู่ บางคนรอนานหน่อยเท่านั้นเอง วันนี้ยังไม่มีซองที่จ่าหน้าถึงคุณ',
  ],
  [
    'dojo-seamstress',
    'ป้าสาย',
    'ช่างเย็บผ้า',
    'market',
    [14, 9],
    [3],
    'ห้องเย็บผ้าป้าสาย',
    'เสื้อขาดป้าชุนให้ได้ ใจขาดป้าก็มีชากับเก้าอี้ นั่งพักก่อนเถอะ วันนี้ยังไม่มีอะไรต้องรีบ',
  ],
  [
    'dojo-orderly',
    'ลุงชัย',
    'เจ้าหน้าที่โรงพยาบาล',
    'hospital',
    [12, 12],
    [6, 7],
    'ห้องทะเบียนผู้ป่วย',
    'ชื่อในสมุดเล่มนี้ลุงไม่เคยขีดฆ่าใคร ตราบใดที่ยังไม่มีใครยืนยัน เขาก็แค่กลับช้า',
  ],
  [
    'dojo-survivor',
    'พี่ธนา',
    'หัวหน้าผู้รอดชีวิต',
    'quarantine',
    [10, 10],
    [8, 9],
    'ที่พักหลังกำแพงกักกัน',
    'หลังกำแพงนี้มีกฎสองข้อ ปิดประตูเบา ๆ กับเหลือข้าวไว้ให้คนที่ยังมาไม่ถึง',
  ],
  [
    'dojo-scout',
    'พี่เมฆ',
    'หน่วยสำรวจริมคลอง',
    'suanluang',
    [12, 12],
    [11, 12],
    'จุดพักหน่วยสำรวจ',
    'คลองบอกข่าวเร็วกว่าวิทยุ ถ้าเป็ดเงียบเมื่อไรให้เดินอีกฝั่ง ตอนนี้เป็ดยังเถียงกันอยู่',
  ],
  [
    'dojo-quartermaster',
    'พี่แก้ว',
    'ผู้ดูแลเสบียง',
    'onnut',
    [12, 12],
    [13, 14, 15],
    'คลังพักเสบียงอ่อนนุช',
    'ของในคลังนับสามรอบแล้ว ครบทุกกระป๋อง ยกเว้นปลากระป๋อง แมวที่นี่ก็นับเลขเป็นเหมือนกัน',
  ],
  [
    'dojo-archivist',
    'ลุงสมพร',
    'ผู้เก็บทะเบียนสถานี',
    'phrakhanong',
    [14, 12],
    [16, 17],
    'ห้องเก็บทะเบียนสถานี',
    'รถเที่ยวสุดท้ายยังไม่เข้าสถานี ลุงลงบันทึกว่าล่าช้าทุกวัน ไม่เคยเขียนว่ายกเลิก',
  ],
  [
    'dojo-apprentice',
    'ฮารุ',
    'ลูกศิษย์สำนักดาบ',
    'khlongtoei',
    [27, 26],
    [18, 19, 20, 25],
    'ที่พักลูกศิษย์สำนัก',
    'อาจารย์ให้กวาดลานก่อนจับดาบ กวาดมาสองร้อยเช้าแล้ว ใบไม้ยังนำอยู่หนึ่งแต้ม',
  ],
  [
    'dojo-lantern',
    'ป้านวล',
    'ผู้เฝ้าโคมท่าเรือ',
    'port',
    [12, 12],
    [22, 27],
    'กระท่อมผู้เฝ้าโคม',
    'คืนไหนหมอกลงป้าจุดโคมเพิ่มอีกดวง เรือไม่มาก็ไม่เป็นไร ให้แม่น้ำรู้ว่ายังมีคนรอ',
  ],
];

/** People of chapter one; each has a room behind a door on the parent map. */
export const DOJO_STORY_NPCS: readonly StoryNpc[] = ROWS.map(
  ([id, name, role, parentMap, preferred, chapters, room, line], row) => ({
    id,
    name,
    role,
    parentMap,
    preferred,
    row,
    chapters,
    room,
    line,
    mapId: roomOf(id),
    skinId: skinOf(id),
  }),
);

/** The NPC with this id, of either chapter. */
export const dojoStoryNpc = (id: unknown): StoryNpc | undefined =>
  DOJO_STORY_NPCS.find((npc) => npc.id === id) ?? factoryStoryNpc(id);

/** Doors that already exist in a building. */
const FIXED_DOORS: Readonly<Record<string, Point>> = {
  'dojo-orderly': { x: 6.8, y: 7.35 },
  'dojo-survivor': { x: 15.5, y: 1 },
};

/** Where players arrive when they leave, if not directly in front of the door. */
const WAYS_OUT: Readonly<Record<string, (door: Point) => Point>> = {
  'dojo-survivor': ({ y }) => ({ x: 18.5, y }),
  'dojo-courier': ({ x, y }) => ({ x: x + 2, y }),
  'dojo-orderly': ({ x }) => ({ x, y: 9.2 }),
};

/** Places a door for each NPC of chapter one, and the room behind it. */
export function installDojoStoryWorld(
  maps: Record<string, MapRecord>,
  objects: WorldObject[],
  { blocked, spawns }: StoryGround,
): void {
  for (const npc of DOJO_STORY_NPCS) {
    // A map already stored under the room's id counts as installed, so a repeated call adds no
    // second room, person or door.
    if (maps[npc.mapId]) continue;
    const parent = maps[npc.parentMap]!;
    const slots = pointsOn(parent.id, spawns);
    const closed = (x: number, y: number): boolean => blocked(x, y, parent.id);
    const fixed = FIXED_DOORS[npc.id];
    // A fixed door that is blocked gives false and does not fall back to the search, so it ends in
    // the error below, as does a search that finds nothing. People placed in earlier rounds then
    // stay in `maps` and `objects`.
    const door = fixed ? !closed(fixed.x, fixed.y) && fixed : quietDoor(npc, parent, objects, slots, closed);
    if (!door) throw new Error(`No reachable story entrance: ${npc.id}`);
    maps[npc.mapId] = storyRoom(npc, 'จุดพักภารกิจปลอดภัยจากซอมบี้');
    objects.push(
      storyPerson(npc, AT_HOME),
      storyEntry(npc, door, {
        label: `${npc.room} · ${npc.name}`,
        action: 'เข้าจุดพักภารกิจ · ปลอดภัย',
        spawnClearance: nearest(door.x, door.y, slots),
      }),
      storyExit(npc, parent, WAYS_OUT[npc.id]?.(door) ?? door),
    );
  }
}

/** Farther enemies than this make no door better. */
const MOST_QUIET = 12;

/** Chooses a door far from enemies and close to the preferred point; the first counts more. */
function quietDoor(
  { preferred: [px, py] = [0, 0] }: StoryNpc,
  { id, width, height }: MapRecord,
  objects: readonly WorldObject[],
  slots: readonly Point[],
  closed: (x: number, y: number) => boolean,
): Point | undefined {
  // Read on each call, after the objects of the people before this one were pushed.
  const others = pointsOn(id, objects);
  let best: Point | undefined;
  let most = -Infinity;
  // Candidates lie on half coordinates and stay more than 2 from the far edges: a width of 40
  // gives x from 2.5 to 37.5. A later point must score strictly higher, so a tie goes to the
  // smaller y, then the smaller x.
  for (let y = 2.5; y < height - 2; y++) {
    for (let x = 2.5; x < width - 2; x++) {
      // The highest score this point could reach is 48 minus its distance. Once `most` is 40, a
      // point 9 away can reach only 39 and is skipped.
      const away = stepLength(x - px, y - py);
      // Most points are too far away however quiet they are, which saves the slower search for enemies nearby.
      if (4 * MOST_QUIET - away <= most) continue;
      // One unit farther from a spawn outweighs four units from the preferred point, up to the cap
      // of 12. A point 5 from the nearest spawn and 2 away scores 18; one 8 from a spawn and 10
      // away scores 22 and wins.
      const score = 4 * Math.min(MOST_QUIET, nearest(x, y, slots)) - away;
      // The comparison stands first so that the map and object checks run only for points that
      // would win. A door keeps at least 3 from other objects.
      if (score <= most || closed(x, y) || nearest(x, y, others) < 3) continue;
      best = { x, y };
      most = score;
    }
  }
  return best;
}
