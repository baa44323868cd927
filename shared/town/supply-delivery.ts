import { MOST_DAILY_GOLD } from '../progress/login-rewards.ts';
import type { Point } from '../types/world.ts';

/** The driver who brings the daily supplies. */
export const SUPPLY_DELIVERY = Object.freeze({
  id: 'supply-delivery',
  mapId: 'shelter',
  x: 23.3,
  y: 5.5,
  label: 'พี่ภพ · หน่วยส่งเสบียง',
  skinId: 'supply-delivery-v1',
});

/** The driver's parked truck: position and size of its picture, and the ground that it blocks. */
export const SUPPLY_TRUCK: Readonly<
  Point & { width: number; bounds: Readonly<Record<'left' | 'right' | 'top' | 'bottom', number>>; depth: number }
> = Object.freeze({
  x: 22.5,
  y: 4.5,
  width: 225,
  bounds: Object.freeze({ left: 20.55, right: 22.75, top: 1.1, bottom: 4.7 }),
  depth: 24.55,
});

/** One text for each page of the conversation. */
export const SUPPLY_STORY: readonly string[] = Object.freeze([
  `“พี่ชื่อภพ ขับรถส่งเสบียงมาตั้งแต่ถนนยังติดไฟแดง เดี๋ยวนี้ไม่มีไฟแดงแล้ว แต่พี่ก็ยังชะลอทุกแยก เผื่อมีใครโบกขอความช่วยเหลือ ทุกวันที่น้องเข้ามาในเมือง พี่มีกล่องเสบียงประจำวันให้หนึ่งกล่อง อยู่ต่ออีกหน่อยก็มีของเพิ่มให้ตามเวลาที่ออนไลน์ ใครอยู่ช่วยกันครบสามชั่วโมง รับไปเลย ${MOST_DAILY_GOLD} ทอง ไม่ต้องเซ็นชื่อ ไม่ต้องเข้าแถว ขอแค่อย่างเดียว กินข้าวให้ตรงเวลา แล้วพรุ่งนี้กลับมาให้พี่เห็นหน้าอีก”`,
]);
