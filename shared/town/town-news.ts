import { distance } from '../kit/distance.ts';
import type { MapRecord, Point, WorldObject } from '../types/world.ts';
import { removeCitizensWearing } from './citizens.ts';
import { BARBER } from './barber.ts';

/** The reporters' van: its picture, and the ground that it blocks. */
export const NEWS_VAN = Object.freeze({
  width: 310,
  /** The point of the picture that is placed at (x, y), and the picture's width in pixels. */
  pivot: Object.freeze([65, 107] as const),
  sourceSize: 128,
  x: 10.5,
  y: 4.8,
  depth: 12.45,
  collision: Object.freeze({ x: 8.0, y: 1.1, w: 2.8, h: 3.9 }),
});

export const LATEST_TOWN_NEWS = Object.freeze({
  id: 'sakura-dungeon-20261002',
  date: '2 ตุลาคม 2569',
  title: 'เสียงดาบหลังเที่ยงคืน · ปริศนาสำนักคุ้งซากุระแห่งคลองเตย',
  image: '/assets/sakura-dojo-pixel-v4/building.png',
  promoBackground: '/assets/sakura-dojo-promo-v1/background.png',
  imageAlt: 'สำนักดาบไทย–ญี่ปุ่นเก่าริมคุ้งคลองเตย ทางเข้าดันเจี้ยนเงาซากุระ',
});

const REPORTER_NAME = 'พี่ต้น คนข่าว อ่านข่าวรับไอเทมฟรี';

/** Between the headquarters and the inn, where all players pass. */
const REPORTER_SPOT: Point = { x: 8.6, y: 6.15 };

/** Adds the news van and the reporter to the town, clear of walls and doors. */
export function installTownReporter(maps: Record<string, MapRecord>, objects: WorldObject[]): void {
  const town = maps.shelter!;
  const coach = objects.find(({ id }) => id === 'training');
  if (!coach) throw new Error('News reporter requires original trainer');

  const doors = objects.filter(({ kind, mapId }) => kind === 'portal' && mapId === town.id);
  const clear = (spot: Point): boolean =>
    !town.buildings.some(
      ({ x, y, w, h }) => spot.x >= x - 0.2 && spot.x <= x + w + 0.2 && spot.y >= y - 0.2 && spot.y <= y + h + 0.2,
    ) && !doors.some((door) => distance(door, spot) < 1.6);
  const besideCoach = [-1.8, 1.8, -3].map((step) => ({ x: coach.x + step, y: REPORTER_SPOT.y }));
  const { x, y } = [REPORTER_SPOT, ...besideCoach].find(clear) ?? REPORTER_SPOT;

  const { collision, depth } = NEWS_VAN;
  town.buildings.push({ ...collision, style: 'news-van', label: '', collision: { ...collision }, depth });
  removeCitizensWearing(objects, [BARBER.skinId]);
  objects.push({
    id: 'town-news',
    mapId: town.id,
    x,
    y,
    label: REPORTER_NAME,
    name: REPORTER_NAME,
    kind: 'town-news',
    npc: true,
    skinId: 'town-reporter-v1',
    facing: 0,
    action: 'อ่านข่าวรับไอเทมฟรี / ส่งคลิป ContentCreator',
  });
}
