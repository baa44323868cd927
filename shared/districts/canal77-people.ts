/*
 * Holds the people and quests of the canal district as fixed data, and joins the quests with a
 * player's records for display. People, crates and quests refer to each other by id, and the
 * compiler checks only the quest ids among them. The quests form a chain: the light at the pier,
 * then the medicine, then the repair. A quest's status comes from its own record, while its lock
 * depends on the record of the quest before it.
 */
import type { CanalQuestRecord, QuestProgress } from '../types/quests.ts';
import type { Point } from '../types/world.ts';

/**
 * These ids are also the keys of the player's canal77 records; after a rename, records under the
 * former id would no longer be found.
 */
type CanalQuestId = 'canal77-light' | 'canal77-medicine' | 'canal77-repair';

/**
 * npcObjects copies all these fields onto the world object, so a field added here appears there as
 * well.
 */
export interface CanalNpc extends Point {
  id: string;
  name: string;
  role: string;
  skinId: string;
  mapId: string;
  /**
   * Giver and receiver may name the same quest, as canal77-win and fight77-rin do for the
   * medicine. People without a quest leave it out.
   */
  questId?: CanalQuestId;
  greeting: string;
  story: readonly [string, string];
}

export interface CanalQuest {
  id: CanalQuestId;
  name: string;
  giver: string;
  /** Whom to talk to, or which crate to open, before the quest can be handed in. */
  leadsTo: string;
  /**
   * May differ from the giver and even stand on another map: the medicine is given out at the
   * canal and handed in at the hall.
   */
  turnIn: string;
  /**
   * Must be completed, not merely ready, before this quest unlocks.
   */
  prerequisite?: CanalQuestId;
  description: string;
  /** Combat mastery experience, once for each character. */
  rewardXp: number;
}

/**
 * Only the list itself is frozen, not the people in it. A skin chosen here has an effect
 * elsewhere: installCanal77 removes the citizens who wear it.
 */
export const CANAL_NPCS = Object.freeze<readonly CanalNpc[]>([
  {
    id: 'canal77-bunsong',
    name: 'ตาบุญส่ง',
    role: 'คนเฝ้าท่าเรือ',
    skinId: 'npc-45',
    mapId: 'canal77',
    x: 7,
    y: 14,
    questId: 'canal77-light',
    greeting: 'มาจากทางไหนล่ะหนู ถ้ามาทางน้ำ ช่วยบอกตาทีว่าเห็นเรือเสบียงบ้างไหม',
    story: ['เรือลำนั้นบอกว่าจะกลับก่อนข้าวสุก ตาหุงรอจนหม้อไหม้ไปสองใบแล้ว', 'ไฟท่าตาเปิดไว้ทุกคืน ถ้าเขามาถึงตอนไฟดับ เขาจะนึกว่าเราเลิกรอ'],
  },
  {
    id: 'canal77-win',
    name: 'วิน',
    role: 'คนส่งของ',
    skinId: 'npc-17',
    mapId: 'canal77',
    x: 17,
    y: 13,
    questId: 'canal77-medicine',
    greeting: 'เบา ๆ พี่ ตลาดนี้เดินผ่านได้ แต่ตะโกนผ่านไม่ได้',
    story: [
      'ผมแบกกล่องยาลงจากเรือมาคนเดียว โดนไล่จนต้องซ่อนมันไว้ข้างร้านชำ แล้ววิ่งตัวเปล่ามาถึงนี่',
      'กล่องไม่หนักหรอก ที่หนักคือรู้ว่าพี่รินยังรอมันอยู่ในโกดัง',
    ],
  },
  {
    id: 'canal77-phak',
    name: 'ช่างภาค',
    role: 'ช่างไฟประจำท่า',
    skinId: 'npc-26',
    mapId: 'canal77',
    x: 13.5,
    y: 16,
    questId: 'canal77-repair',
    greeting: 'ก้าวข้ามสายเส้นนั้นนะ เทปม้วนสุดท้ายของผมพันอยู่ตรงนั้นพอดี',
    story: [
      'ไฟท่าเรือดับเพราะเบรกเกอร์ไหม้ อะไหล่อยู่ในลังข้างตลาด แต่ถ้าผมทิ้งตู้ไฟไป มันจะดับทั้งคลอง',
      'ตาบุญส่งหิ้วตะเกียงมาวางแทนทุกคืน แกไม่บ่นสักคำ ผมเลยยิ่งต้องรีบ',
    ],
  },
  {
    id: 'fight77-rin',
    name: 'พี่ริน',
    role: 'อาสาพยาบาล',
    skinId: 'npc-34',
    mapId: 'fight77',
    x: 16.5,
    y: 16.5,
    questId: 'canal77-medicine',
    greeting: 'ล้างมือก่อนนะคะ แล้วค่อยบอกว่าเจ็บตรงไหน',
    story: [
      'คนบนเสื่อพวกนี้ไม่ได้เจ็บจากสังเวียน เขาเจ็บมาจากข้างนอก แล้วยาหมดตั้งแต่เมื่อวาน',
      'พี่บอกทุกคนว่ายากำลังมา พูดซ้ำจนพี่เองก็เริ่มเชื่อ อย่าให้พี่พูดผิดนะ',
    ],
  },
  {
    id: 'fight77-toet',
    name: 'ครูเทอด',
    role: 'ครูมวยของชุมชน',
    skinId: 'npc-30',
    mapId: 'fight77',
    x: 3,
    y: 11,
    greeting: 'ยกการ์ดก่อนไหว้ครูก็ได้ลูก สมัยนี้ครูไม่ถือ',
    story: [
      'โกดังนี้มีไว้ซ้อม ไม่ได้มีไว้ฆ่ากัน เข้ากรงไปสองคน ก็ต้องเดินออกมาสองคน',
      'ล้มในนี้เจ็บแค่หน้า ล้มข้างนอกไม่มีใครนับให้ลุก เพราะฉะนั้นมาล้มที่นี่ให้พอ',
    ],
  },
  {
    id: 'fight77-sing',
    name: 'พี่สิงห์',
    role: 'ผู้ดูแลสังเวียน',
    skinId: 'npc-29',
    mapId: 'fight77',
    x: 7,
    y: 17,
    greeting: 'จะดูหรือจะลง ถ้าลงก็เขียนชื่อให้ชัด คนพากย์จะได้ไม่เรียกผิด',
    story: [
      'ลงชื่อแล้วพี่พาเข้ากรงไปรอ พอครบสองคน นับถอยหลังสิบวินาทีแล้วเริ่มได้เลย',
      'จบแล้วทั้งคู่กลับมาเลือดเต็ม ของไม่ตก เงินไม่หาย ที่หายมีแต่ข้ออ้าง',
    ],
  },
]);

/**
 * The order of the keys is the order of the rows in canalQuestView. Each leadsTo must match a
 * person's id or the id of a crate that installCanal77 places, as a plain string would hide a
 * typing error.
 */
export const CANAL_QUESTS = Object.freeze<Record<CanalQuestId, CanalQuest>>({
  'canal77-light': {
    id: 'canal77-light',
    name: 'คลองที่ยังมีแสง',
    giver: 'canal77-bunsong',
    leadsTo: 'canal77-win',
    turnIn: 'canal77-bunsong',
    description: 'ตามหาวินที่ตลาดท่าเก่า แล้วกลับมารายงานตาบุญส่ง',
    rewardXp: 50,
  },
  'canal77-medicine': {
    id: 'canal77-medicine',
    name: 'ยาที่มาไม่ถึง',
    giver: 'canal77-win',
    leadsTo: 'canal77-medical-crate',
    turnIn: 'fight77-rin',
    prerequisite: 'canal77-light',
    description: 'เก็บกล่องยาข้างร้านชำ แล้วส่งให้พี่รินที่โกดัง 77',
    rewardXp: 100,
  },
  'canal77-repair': {
    id: 'canal77-repair',
    name: 'แสงไฟริมคลอง',
    giver: 'canal77-phak',
    leadsTo: 'canal77-parts-crate',
    turnIn: 'canal77-phak',
    prerequisite: 'canal77-medicine',
    description: 'เก็บอะไหล่จากลังข้างตลาด แล้วส่งให้ช่างภาคซ่อมไฟท่าเรือ',
    rewardXp: 50,
  },
});

export interface CanalQuestRow extends CanalQuest {
  /**
   * Says nothing about the lock: a quest whose prerequisite is open still shows as available, so a
   * reader has to check locked as well.
   */
  status: 'available' | 'active' | 'ready' | 'completed';
  locked: boolean;
  /**
   * Stays 0 as long as the record holds no completion time.
   */
  completedAt: number;
}

export function canalQuestView(player: { quest?: QuestProgress | null }): CanalQuestRow[] {
  // A player without quest data is treated like one with no records: the first quest is open and
  // the other two are locked.
  const records = player.quest?.canal77 ?? {};
  // With only the light completed, the medicine is available and unlocked, while the repair stays
  // locked until the medicine is completed.
  return Object.values(CANAL_QUESTS).map((quest) => ({
    ...quest,
    status: questStatus(records[quest.id]),
    locked: quest.prerequisite !== undefined && !records[quest.prerequisite]?.completed,
    completedAt: records[quest.id]?.completedAt ?? 0,
  }));
}

function questStatus(record: CanalQuestRecord | undefined): CanalQuestRow['status'] {
  // Tested first, so a record with nothing but completed is enough, whatever its other flags say.
  if (record?.completed) return 'completed';
  // A record that isn't accepted counts as available even if it is marked ready.
  if (!record?.accepted) return 'available';
  return record.ready ? 'ready' : 'active';
}
