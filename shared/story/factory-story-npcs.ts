/*
 * Defines the people of chapter two and places them at named buildings of their districts. Guards
 * stand outdoors on the district map itself, at a point found by a scored search, while hosts get
 * a room map of their own behind a door painted on the building. Installation changes the `maps`
 * and `objects` passed in, needs the districts to be there already, and throws when a district,
 * landmark or free point is missing. People are placed in list order, so later searches see the
 * objects of earlier ones.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { stepLength } from '../kit/distance.ts';
import type { MapBuilding, MapRecord, Point, WorldObject } from '../types/world.ts';
import { FACTORY_DOOR_ART, factoryDoorPosition } from './factory-story-placement.ts';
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
 * `own` has two meanings: the label of the attack for a guard, the name of the room for a host.
 * `npc` skips it, and `guard` and `host` read it as `row[5]`, so fields must not be moved without
 * changing those indexes.
 */
type Row = [id: string, name: string, role: string, parentMap: string, landmark: string, own: string, line: string];

const npc = ([id, name, role, parentMap, landmark, , line]: Row): Omit<StoryNpc, 'mapId'> => ({
  id,
  name,
  role,
  parentMap,
  landmark,
  line,
  skinId: skinOf(id),
  storyChapter: 2,
});

/**
 * A guard's `mapId` is the district itself, whereas a host's is the separate room derived from the
 * id.
 */
const guard = (row: Row): StoryNpc => ({ ...npc(row), outdoor: true, weapon: row[5], mapId: row[3] });
const host = (row: Row): StoryNpc => ({ ...npc(row), room: row[5], mapId: roomOf(row[0]) });

/** People of chapter two: in each district a guard outdoors, who sends players to somebody behind a door. */
export const FACTORY_STORY_NPCS: readonly StoryNpc[] = [
  guard([
    'factory-sant',
    'สันต์',
    'หัวหน้าคุ้มกันขบวนขนส่ง',
    'latkrabang',
    'คลังขนส่ง',
    'ฟาดกระบองเหล็ก',
    'หน้าคลังผมดูเอง ถ้ากำลังตามหาชื่อใครสักคน รุจีมีทะเบียนครบที่สำนักงานลานตู้',
  ]),
  host([
    'factory-ruji',
    'รุจี',
    'เจ้าหน้าที่ทะเบียนขนส่ง',
    'latkrabang',
    'สำนักงานลานตู้',
    'ห้องทะเบียนขนส่งรุจี',
    'รถทุกคันที่ออกจากลานมีบรรทัดของมัน คันไหนยังไม่กลับ ฉันเว้นช่องเวลาไว้ให้',
  ]),
  guard([
    'factory-it',
    'อิฐ',
    'อาสาเฝ้าหอพักคนงาน',
    'bangkhen',
    'หอพัก',
    'ฟาดไม้คุมทาง',
    'หอนี้ผมเดินตรวจครบทุกชั้นแล้ว ถ้าเหนื่อยหรือเสื้อขาด ไปหาแพรไหมที่โรงอาหารนะ',
  ]),
  host([
    'factory-praemai',
    'แพรไหม',
    'ช่างเย็บผ้าและผู้ดูแลจุดพัก',
    'bangkhen',
    'โรงอาหาร',
    'ห้องเย็บผ้าและจุดพักแพรไหม',
    'ผ้าม่านหอพักหนึ่งผืนได้เสื้อสี่ตัว ลายดอกหน่อยนะ แต่ซอมบี้ยังไม่เคยมาบ่นสักตัว',
  ]),
  guard([
    'factory-chet',
    'เจษ',
    'ช่างกู้ภัยประจำอู่',
    'donmueang',
    'โรงเก็บเครื่องบิน',
    'ฟาดประแจช่าง',
    'เครื่องบินลำนั้นผมซ่อมไม่ทัน แต่คนยังซ่อมทัน วิทยุเงียบเมื่อไรไปหาน้ำฝนที่อาคารภาคพื้น',
  ]),
  host([
    'factory-namfon',
    'น้ำฝน',
    'ช่างซ่อมวิทยุภาคสนาม',
    'donmueang',
    'อาคารภาคพื้น',
    'ห้องซ่อมวิทยุน้ำฝน',
    'ได้ยินเสียงซ่าไหม นั่นไม่ใช่ความเงียบนะ แค่คนปลายสายยังหาคลื่นของเราไม่เจอ',
  ]),
  guard([
    'factory-wat',
    'วาด',
    'อาสาคุ้มกันท่าริมคลอง',
    'rangsit',
    'ท่ารถ',
    'ฟาดท่อเหล็ก',
    'เรือออกไม่ได้ก็เฝ้าท่าไว้ก่อน อยากรู้ว่าทางไหนยังเดินได้ ถามคมินที่ตึกแถวริมคลอง',
  ]),
  host([
    'factory-kamin',
    'คมิน',
    'ผู้เก็บแผนที่เส้นทางอพยพ',
    'rangsit',
    'ตึกแถวริมคลอง',
    'ห้องแผนที่อพยพคมิน',
    'แผนที่แผ่นนี้มีรอยลบมากกว่าเส้น เส้นที่เหลือคือทางที่มีคนเดินกลับมาเล่าให้ฟัง',
  ]),
  guard([
    'factory-aran',
    'อรัญ',
    'หัวหน้าคนงานเฝ้าแนวรั้ว',
    'pathumthani',
    'โรงงาน',
    'ฟาดกระบองโรงงาน',
    'รั้วล้มผมตั้งใหม่ได้ แต่คนล้มผมตั้งไม่เป็น มีแผลก็ไปให้รสาดูที่สำนักงานนิคมก่อน',
  ]),
  host([
    'factory-rasa',
    'รสา',
    'พยาบาลปฐมพยาบาลโรงงาน',
    'pathumthani',
    'สำนักงานนิคม',
    'ห้องปฐมพยาบาลโรงงานรสา',
    'ตู้ยาโรงงานเหลือพลาสเตอร์กับยาหม่อง แต่มือฉันยังนิ่งดี นั่งลงก่อน เล่ามาว่าเจ็บตรงไหน',
  ]),
];

export const factoryStoryNpc = (id: unknown): StoryNpc | undefined => FACTORY_STORY_NPCS.find((npc) => npc.id === id);

/** Distance from a building at which people wait for somebody inside. */
const APPROACH = 1.2;

/** Places the people of chapter two at their districts' landmarks. */
export function installFactoryStoryWorld(
  maps: Record<string, MapRecord>,
  objects: WorldObject[],
  ground: StoryGround,
  enabled = EXPANSION_RUNTIME_ENABLED,
): void {
  // Nothing is placed while the expansion is switched off, unless the caller passes its own value.
  if (!enabled) return;
  for (const npc of FACTORY_STORY_NPCS) {
    // Looks for the person among the objects, not for a room map, because a guard has no map of
    // their own. People already present are left as they are, so a repeated call does not double
    // them.
    if (objects.some(({ id }) => id === npc.id)) continue;
    const district = maps[npc.parentMap];
    if (!district) throw new Error(`Missing factory story district: ${npc.parentMap}`);
    const landmark = landmarkOf(npc, district);
    // The search runs for hosts as well. They do not use the point, but installation still stops
    // if there is no free one near their building.
    const spot = openSpot(npc, district, landmark, objects, ground);
    if (!spot) throw new Error(`No open story entrance: ${npc.id}`);
    if (npc.outdoor) {
      objects.push(storyPerson(npc, spot, { factoryStoryNpc: true, npcDefender: true, guardAttackLabel: npc.weapon }));
    } else {
      openRoom(npc, district, landmark, maps, objects, ground);
    }
  }
}

/**
 * An exact label wins over one that merely contains the text, so a building with a longer, similar
 * name cannot take the place of the one meant, whatever their order.
 */
function landmarkOf({ landmark = '' }: StoryNpc, { buildings }: MapRecord): MapBuilding {
  const found =
    buildings.find(({ label }) => label === landmark) ?? buildings.find(({ label }) => label.includes(landmark));
  if (!found) throw new Error(`Missing factory story landmark: ${landmark}`);
  return found;
}

/** The free point nearest to the landmark's front, away from enemies. */
function openSpot(
  npc: StoryNpc,
  district: MapRecord,
  landmark: MapBuilding,
  objects: readonly WorldObject[],
  { blocked, spawns }: StoryGround,
): Point | undefined {
  const others = pointsOn(district.id, objects);
  const slots = pointsOn(district.id, spawns);
  // y grows downwards, so this is the building's lower edge. A building at x 10, y 4 with width 6
  // and height 5 has its edge at 9 and its front at 13, 10.2.
  const south = landmark.y + landmark.h;
  const front = { x: landmark.x + landmark.w / 2, y: south + APPROACH };
  const closed = (x: number, y: number): boolean => blocked(x, y, district.id);
  // Tests the corners of a square 0.7 wide around the point, at least 1 below the building, so
  // that a guard does not stand half inside an obstacle. Only outdoor people need this.
  const roomy = (x: number, y: number): boolean =>
    y >= south + 1 &&
    !closed(x - 0.35, y - 0.35) &&
    !closed(x + 0.35, y - 0.35) &&
    !closed(x - 0.35, y + 0.35) &&
    !closed(x + 0.35, y + 0.35);

  let best: Point | undefined;
  let least = Infinity;
  for (let y = 1.5; y < district.height - 1; y += 0.5) {
    // Distance alone rules out most points, which saves the slower search for enemies nearby.
    if (Math.abs(y - front.y) >= least) continue;
    for (let x = 1.5; x < district.width - 1; x += 0.5) {
      const away = stepLength(x - front.x, y - front.y);
      // Valid as an early exit because the penalty added below is never negative, so a score
      // cannot be less than the distance.
      if (away >= least) continue;
      // Each unit closer than 3 to a spawn costs as much as four units of distance. A point 1 from
      // the front but 2 from a spawn scores 5; one 4 away with no spawn within 3 scores 4 and is
      // preferred.
      const score = away + 4 * Math.max(0, 3 - nearest(x, y, slots));
      // The costlier checks come after the score, so they run only for a point that would become
      // the best. Other objects must be at least 2.5 away.
      if (score >= least || closed(x, y) || (npc.outdoor && !roomy(x, y)) || nearest(x, y, others) < 2.5) continue;
      best = { x, y };
      least = score;
    }
  }
  return best;
}

/** Adds the room behind the door that is painted on the landmark. */
function openRoom(
  npc: StoryNpc,
  district: MapRecord,
  landmark: MapBuilding,
  maps: Record<string, MapRecord>,
  objects: WorldObject[],
  { blocked, spawns }: StoryGround,
): void {
  // Throws unless the landmark has the sprite recorded for this id. The assertions on
  // `landmark.sprite` and `FACTORY_DOOR_ART` further down rely on that.
  const door = factoryDoorPosition(npc.id, landmark);
  // The door itself lies within the picture of the building, so the doorway is approached from a
  // point straight below it, 1.2 beyond the lower edge.
  const from = { x: door.x, y: landmark.y + landmark.h + APPROACH };
  // Checked before anything is written, so a blocked approach leaves neither a room without a door
  // nor a door without a room.
  if (blocked(from.x, from.y, district.id)) throw new Error(`Blocked factory doorway approach: ${npc.id}`);
  maps[npc.mapId] = storyRoom(npc, 'จุดพักภารกิจปลอดภัย', { factoryStoryRoom: true });
  // Disabled spawns do not count towards the clearance of the entry, although the search for an
  // open spot avoids them too.
  const awake = pointsOn(
    district.id,
    spawns.filter(({ disabled }) => !disabled),
  );
  objects.push(
    storyPerson(npc, AT_HOME, { factoryStoryNpc: true }),
    storyEntry(npc, door, {
      label: npc.room!,
      action: 'เข้าห้องภารกิจ · ปลอดภัย',
      spawnClearance: nearest(door.x, door.y, awake),
      factoryStoryEntrance: true,
      factoryDoorway: {
        from,
        halfWidth: 0.6,
        sprite: landmark.sprite!,
        sha256: FACTORY_DOOR_ART[npc.id]!.sha256,
        drawDepth: landmark.x + landmark.y + landmark.w + landmark.h,
      },
    }),
    storyExit(npc, district, door),
  );
}
