import { GRADE_ROLLS, gradeChance } from '../items/item-progression/grades.ts';
import type { MapBuilding, MapRecord, WorldObject } from '../types/world.ts';
import { SAKURA_RUN } from './sakura-run.ts';

export * from './dodge-mastery.ts';
export * from './sakura-set.ts';

export const SAMURAI = Object.freeze({
  id: 'sakura',
  name: 'คุ้งคลองเตย · เงาซากุระ',
  releaseReady: true as boolean,
  lobby: 'sakura-dojo',
  /** The leader's key, one for the whole party. */
  key: 'sakuraKey',
  minLevel: 8,
  minPlayers: 1,
  maxPlayers: 4,
  /** Time limit for all rooms and the boss together. */
  maxMs: 1_200_000,
  successCooldown: 0,
  failureCooldown: 0,
});

/** The same for one player and for four. */
export const SAKURA_BALANCE = Object.freeze({
  mobHp: 270,
  mobDamage: 72,
  bossHp: 10_140,
  bossDamage: 110,
  /** Enemies in each wave of the fork. */
  forkCount: 4,
});

export const SAKURA_STORY =
  'สำนักดาบของชุมชนไทย–ญี่ปุ่นริมคุ้งคลองเตย เคยมีขุนดาบอาคุมะผู้ถือเจ็ดสัตย์ คืนที่เมืองแตก เขายืนขวางประตูให้คนอื่นหนีจนติดเชื้อเสียเอง ศิษย์จึงผนึกครูไว้ใต้สำนักทั้งน้ำตา ชวนเพื่อนฝ่าห้องสุ่มสามห้อง ทำลายผนึก แล้วปลดขุนดาบจากคำสัตย์ที่ไม่ยอมปล่อยให้เขาพัก';

const { loot, waves, fork, seals } = SAKURA_RUN;
const divine = gradeChance(GRADE_ROLLS.find(({ rarity }) => rarity === 'Divine')!);

export const SAKURA_LOOT_TEXT = `ต่อปาร์ตี้: ชุดซากุระสุ่มชนิดและเกรด ${loot.pieces} ชิ้น (Divine ${divine}% ต่อชิ้น) · ใบกันแตก ${loot.enhanceWard} · หินตีบวกขั้นกลาง ${loot.rareEnhanceStone} · หินตีบวกขั้นต้นสุ่ม ${loot.enhanceStone.join('–')} · หัวใจบอสโอกาส ${loot.heartChance * 100}% ครั้งละ 1 · ไม่ดรอปเงิน · สุ่มแบ่งให้สมาชิกที่รอดจนจบ`;

/** Kinds of rooms; each run has all three in random order. */
export const SAKURA_ROOMS = Object.freeze({
  waves: {
    name: 'ลานสัตย์รวมใจ',
    hint: `รวมพลในวงผนึกกลางห้อง ${waves.holdMs / 1000} วินาที แล้วรับซอมบี้ทีละเวฟทุก ${waves.everyMs / 1000} วินาที ฆ่าไม่ทันเวฟใหม่จะมาสมทบ`,
  },
  fork: {
    name: 'ตรอกสองชะตา',
    hint: `หัวหน้าเลือกซ้ายหรือขวา ทั้งสองทางความยากเท่ากัน รับซอมบี้ ${fork.waves} เวฟ เวฟละ ${SAKURA_BALANCE.forkCount} ตัว`,
  },
  seals: {
    name: 'ศาลสามผนึก',
    hint: `ช่วยกันยืนบนวงผนึกสามจุด จุดละ ${seals.holdMs / 1000} วินาที ระหว่างรับซอมบี้ที่มาเสริมทุก ${seals.everyMs / 1000} วินาที`,
  },
});

/** The map of a run's room. It isn't stored: it is made from its id whenever it is asked for. */
export const sakuraRoomMap = (id: string): MapRecord => ({
  id,
  label: 'เงาซากุระ · ห้องผนึก',
  zone: 'pve',
  width: 18,
  height: 18,
  description: 'ดันส่วนตัว · อยู่รอดจนปราบขุนดาบเพื่อรับรางวัล',
  levelRange: [8, 10],
  tileWidth: 72,
  tileHeight: 36,
  buildings: [],
  props: [],
  roads: [{ x: 2, y: 2, w: 14, h: 14 }],
  palette: { road: '#65514bb0', ground: '#302333', ambient: '#9b31571a' },
  dungeon: true,
});

const SCHOOL = 'สำนักดาบคุ้งซากุระ';

const school = (): MapBuilding => ({
  x: 31,
  y: 28,
  w: 7,
  h: 5,
  style: 'shop',
  label: SCHOOL,
  service: 'sakura-entry',
});

const lobbyObjects = (): WorldObject[] => [
  {
    id: 'sakura-entry',
    mapId: 'khlongtoei',
    x: 34.5,
    y: 33.7,
    label: SCHOOL,
    kind: 'portal',
    action: 'เข้าสำนัก',
    destination: { mapId: SAMURAI.lobby, x: 9, y: 14, name: SCHOOL },
  },
  {
    id: 'sakura-exit',
    mapId: SAMURAI.lobby,
    x: 9,
    y: 16,
    label: 'กลับคลองเตย',
    kind: 'portal',
    action: 'กลับคลองเตย',
    destination: { mapId: 'khlongtoei', x: 34.5, y: 34.5, name: 'คลองเตย' },
  },
  {
    id: 'sakura-keeper',
    mapId: SAMURAI.lobby,
    x: 9,
    y: 5,
    label: 'ครูเคน · ผู้รักษาผนึก',
    kind: 'sakura-keeper',
    action: 'ฟังเรื่องราว / ตั้งปาร์ตี้ดันเจี้ยน',
    npc: true,
    skinId: 'npc-27',
  },
];

/** Adds the school and its lobby. The school replaces Khlong Toei's last warehouse, at the same index. */
export function installSakura(maps: Record<string, MapRecord>, objects: WorldObject[]): void {
  maps[SAMURAI.lobby] = { ...sakuraRoomMap(SAMURAI.lobby), label: SCHOOL, zone: 'safe', description: SAKURA_STORY };

  const { buildings } = maps.khlongtoei!;
  const warehouse = buildings.findIndex(({ x, y, style }) => x === 31 && y === 28 && style === 'warehouse');
  if (warehouse < 0) buildings.push(school());
  else buildings[warehouse] = school();

  objects.push(...lobbyObjects());
}
