/*
 * Defines the townspeople who walk a fixed round and can be talked to, and puts them into the
 * world's object list. `installCitizens` adds or refreshes them by id, and `removeCitizensWearing`
 * takes out those whose skin is used elsewhere. Removal has to come after installation, since
 * installing again would bring a removed citizen back. Both change the given array in place.
 */
import type { Point, WorldObject } from '../types/world.ts';
import { assign } from '../kit/assign.ts';

export interface CitizenTopic {
  id: string;
  /** The question that the player can choose. */
  label: string;
  reply: string;
}

/**
 * `x` and `y` are the starting position, which for both citizens is also the first corner of
 * `route`.
 */
export interface TownCitizen extends Point {
  id: string;
  skinId: string;
  label: string;
  age: number;
  gender: 'male' | 'female';
  role: string;
  mapId: string;
  speed: number;
  /** Corners of the citizen's round. */
  route: readonly Point[];
  greeting: string;
  topics: readonly CitizenTopic[];
}

/**
 * The first corner is not repeated at the end of the list.
 */
const loop = (...corners: [number, number][]): Point[] => corners.map(([x, y]) => ({ x, y }));

export const TOWN_CITIZENS: readonly TownCitizen[] = [
  {
    id: 'citizen-43',
    skinId: 'npc-43',
    label: 'ลุงเพิ่ม',
    age: 68,
    gender: 'male',
    role: 'ชาวเมืองอาวุโส',
    mapId: 'shelter',
    x: 8.5,
    y: 7.5,
    speed: 0.65,
    route: loop([8.5, 7.5], [10.5, 7.5], [10.5, 10.5], [8.5, 10.5]),
    greeting: 'อ้าว มาพอดีเลยหลาน ลุงกำลังเดินย่อยข้าวอยู่ เดินเป็นเพื่อนกันสักรอบไหม',
    topics: [
      {
        id: 'life',
        label: 'วันนี้ลุงเป็นอย่างไรบ้าง?',
        reply: 'ขายังไหวอยู่ ลุงเดินรอบลานทุกเช้า นับเพื่อนบ้านไปด้วย วันไหนเจอครบทุกหน้า วันนั้นเมืองเราชนะ วันนี้ครบแล้ว ลุงเลยเดินช้าได้หน่อย',
      },
      {
        id: 'memory',
        label: 'เล่าเรื่องประเวศเมื่อก่อนให้ฟังหน่อย',
        reply: 'เมื่อก่อนมีแต่ทุ่งกับคลอง ตกเย็นเรือก๋วยเตี๋ยวสั่นกระดิ่งผ่านหน้าบ้าน เดี๋ยวนี้คลองเงียบไปแล้ว แต่ท้องลุงยังร้องตรงเวลากระดิ่งทุกวัน',
      },
      {
        id: 'advice',
        label: 'ก่อนออกนอกเมืองควรเตรียมอะไร?',
        reply:
          'แวะลานออกกำลังกาย ตั้งจุดเซฟกับครูฝึกไว้ก่อน แล้วพกข้าวกับผ้าพันแผลไปให้พอ ของหายยังหาใหม่ได้ แต่หลานมีคนเดียว จำทางกลับบ้านให้แม่นนะ',
      },
    ],
  },
  {
    id: 'citizen-13',
    skinId: 'npc-13',
    label: 'น้องกันต์',
    age: 16,
    gender: 'male',
    role: 'วัยรุ่นในชุมชน',
    mapId: 'shelter',
    x: 11.5,
    y: 8.5,
    speed: 1.05,
    route: loop([11.5, 8.5], [14.5, 8.5], [14.5, 11.5], [11.5, 11.5]),
    greeting: 'พี่ อย่าเพิ่งขยับนะ ผมวาดถึงจมูกแล้ว! …ล้อเล่นครับ ขยับได้ มีอะไรหรือเปล่า',
    topics: [
      {
        id: 'hobby',
        label: 'ชอบทำอะไรเวลาว่าง?',
        reply: 'วาดรูปครับ กระดาษหายากเลยวาดหลังใบเบิกของแทน จ่าภูมิบ่นทุกที แต่รูปที่ผมวาดแก แกเอาไปแปะข้างตู้เซฟนะ ผมเห็นกับตา',
      },
      {
        id: 'today',
        label: 'วันนี้ไปเจออะไรมาบ้าง?',
        reply: 'ไปแอบฝึกกับครูวิทย์ที่ลานมาครับ วิดพื้นได้สิบสองที ทีที่สิบสามลงไปแล้วไม่ขึ้น ครูบอกว่าท่านั้นเขาเรียกว่านอน พรุ่งนี้เอาใหม่',
      },
      {
        id: 'hope',
        label: 'ถ้าเมืองสงบแล้วอยากทำอะไร?',
        reply: 'อยากตื่นสาย วิ่งตามรถเมล์ แล้วโดนครูดุหน้าเสาธงอีกสักครั้งครับ เมื่อก่อนเบื่อจะแย่ ตอนนี้คิดถึงแม้แต่เสียงออดเข้าเรียน',
      },
    ],
  },
];

/**
 * Takes any value, so an id from outside needs no check before the call; one that matches nobody
 * gives `undefined`.
 */
export const citizenDefinition = (id: unknown): TownCitizen | undefined =>
  TOWN_CITIZENS.find((citizen) => citizen.id === id);

/** Adds the walking citizens; the server moves them. */
export function installCitizens(objects: WorldObject[]): void {
  // Speed, route and conversation are not copied to the world object; they stay in the definition,
  // to be found by id.
  for (const { id, skinId, mapId, x, y, label, age, role } of TOWN_CITIZENS) {
    // Looking for the id first makes a second call update the same object instead of adding a
    // twin.
    let citizen = objects.find((object) => object.id === id);
    if (!citizen) {
      citizen = { id, skinId, mapId, x, y, label, kind: 'citizen', npc: true, action: 'พูดคุย' };
      objects.push(citizen);
    }
    // An id that already belongs to a different skin is an error, raised before that object's
    // fields are overwritten. Citizens earlier in the list have been installed by then.
    if (citizen.skinId !== skinId) throw new Error(`Existing NPC identity changed: ${id}`);
    // Runs for new and existing objects alike. A new one gets its age, role and `roaming` here,
    // and an existing one goes back to its starting position.
    assign(citizen, { mapId, x, y, label, age, role, roaming: true });
  }
}

/** Removes walking citizens whose face was given to an NPC with a post of their own. */
export function removeCitizensWearing(objects: WorldObject[], skins: readonly (string | undefined)[]): void {
  // Goes backwards because `splice` moves the later objects down; going forwards would skip the
  // one after each removal.
  for (let i = objects.length - 1; i >= 0; i--) {
    const { kind, skinId } = objects[i]!;
    // The check of `kind` protects the NPC who now wears the skin. An `undefined` in `skins`
    // matches only a citizen without a skin.
    if (kind === 'citizen' && skins.includes(skinId)) objects.splice(i, 1);
  }
}
