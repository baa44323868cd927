import { DAY_MS } from '../economy/thai-day.ts';
import type { WorldObject } from '../types/world.ts';

export { activityBound as isCityReward } from '../economy/activity-gold.ts';

/** The event has ended; while this is off, nothing of it is in the world. */
export const CITY_CONSTRUCTION_ENABLED: boolean = false;

/** Starts with the first delivery. */
export const CITY_EVENT_DURATION = 7 * DAY_MS;

export const CITY_BUILDER = Object.freeze<WorldObject>({
  id: 'city-builder',
  mapId: 'shelter',
  x: 9.5,
  y: 14.5,
  label: 'ช่างชัย · ช่วยกันอัปเมือง',
  kind: 'service',
  service: 'city-construction',
  action: 'ส่งวัสดุ / รับรางวัลเมือง',
  npc: true,
  skinId: 'city-builder-v1',
  facing: Math.PI / 4,
});

export interface CityLevel {
  level: number;
  material: string;
  /** Units that all players together must deliver. */
  required: number;
  title: string;
  rewards: readonly (readonly [type: string, count: number])[];
}

type Row = [material: string, required: number, title: string, rewards: Record<string, number>];

const ROWS: readonly Row[] = [
  ['scrap', 20, 'เตรียมพื้นที่', { food: 3 }],
  ['cloth', 25, 'ตั้งจุดพักคนงาน', { bandage: 4, food: 3 }],
  ['rope', 30, 'ขึงแนวเขตก่อสร้าง', { food: 4, serum1: 2 }],
  ['material-1vlgwr6', 25, 'กางเต็นท์คนงาน', { food: 5, bandage: 6, serum1: 3 }],
  ['material-15odsgr', 25, 'ตั้งแนวกันชน', { enhanceStone: 3, food: 6 }],
  ['material-tuvg2i', 150, 'เสริมแนวกำแพง', { medkit: 4, serum2: 2, food: 6 }],
  ['material-1f13xyg', 60, 'ติดตั้งประตูป้องกัน', { enhanceStone: 5, medkit: 5, food: 8 }],
  ['material-dusq6c', 450, 'วางระบบไฟเมือง', { rareEnhanceStone: 2, serum2: 3, food: 8 }],
  ['material-zom9sa', 120, 'ติดตั้งอุปกรณ์รักษาเมือง', { rareEnhanceStone: 3, enhanceStone: 5, medkit: 6, food: 10 }],
  [
    'material-1m3ephy',
    8,
    'ระบบเมืองสมบูรณ์',
    { reinforcedCrowbar: 1, rareEnhanceStone: 5, medkit: 8, serum2: 3, food: 12 },
  ],
];

export const CITY_LEVELS: readonly CityLevel[] = ROWS.map(([material, required, title, rewards], i) => ({
  level: i + 1,
  material,
  required,
  title,
  rewards: Object.entries(rewards),
}));

/** No level gives gold. */
export const CITY_GOLD_REWARDS: readonly number[] = CITY_LEVELS.map(() => 0);
