import { own } from '../kit/own.ts';
import type { MapBuilding } from '../types/world.ts';

/** The theme of a story room; all rooms have the same layout. */
export interface QuestRoomDesign {
  id: string;
  description: string;
  floor: string;
  wall: string;
  accent: string;
  material: 'wood' | 'tile';
  /** Furniture for the four places of the room. */
  items: readonly [string, string, string, string];
}

type Row = [string, string, string, string, string, 'wood' | 'tile', ...QuestRoomDesign['items']];

const ROWS: readonly Row[] = [
  ['courier', 'ไม้เก่าและโต๊ะคัดจดหมาย', '#625448', '#374842', '#c4a367', 'wood', 'mail', 'shelf', 'bench', 'map'],
  ['seamstress', 'ห้องตัดเย็บผ้า', '#64574d', '#51494c', '#c78f89', 'wood', 'sewing', 'cloth', 'bench', 'cloth'],
  ['orderly', 'ทะเบียนผู้ป่วย', '#777f73', '#536d67', '#bdd3bd', 'tile', 'register', 'files', 'bench', 'medical'],
  ['survivor', 'ที่พักผู้รอดชีวิต', '#5e6557', '#46574c', '#b1ad77', 'tile', 'kitchen', 'supplies', 'bed', 'bed'],
  ['scout', 'ฐานสำรวจริมคลอง', '#596451', '#364f48', '#9bb797', 'wood', 'map', 'gear', 'bench', 'plants'],
  ['quartermaster', 'คลังเสบียง', '#655b4c', '#4d5548', '#c9b180', 'tile', 'supplies', 'supplies', 'crates', 'crates'],
  ['archivist', 'ทะเบียนสถานี', '#625e54', '#465b58', '#bdc2a2', 'tile', 'register', 'files', 'bench', 'files'],
  ['apprentice', 'ที่พักลูกศิษย์', '#6b5142', '#454b42', '#ba8068', 'wood', 'swords', 'shelf', 'bed', 'training'],
  ['lantern', 'กระท่อมริมท่า', '#5b5141', '#334c4b', '#e2b46d', 'wood', 'lantern', 'gear', 'bench', 'plants'],
  ['factory-ruji', 'ห้องทะเบียนขนส่ง', '#776854', '#43534b', '#cfb576', 'wood', 'register', 'files', 'bench', 'crates'],
  ['factory-praemai', 'ห้องเย็บผ้าและจุดพัก', '#6a6454', '#4d5d57', '#c99783', 'wood', 'sewing', 'cloth', 'bed', 'plants'],
  ['factory-namfon', 'ห้องซ่อมวิทยุ', '#727969', '#3f585b', '#b8bb80', 'tile', 'radio', 'shelf', 'gear', 'workbench'],
  ['factory-kamin', 'ห้องแผนที่อพยพ', '#6b6554', '#3c5350', '#bbbf8b', 'wood', 'map', 'files', 'bench', 'plants'],
  [
    'factory-rasa',
    'ห้องปฐมพยาบาลโรงงาน',
    '#839082',
    '#52716d',
    '#d4c79e',
    'tile',
    'medical',
    'supplies',
    'bed',
    'triage',
  ],
];

export const QUEST_ROOM_DESIGNS: Readonly<Record<string, QuestRoomDesign>> = Object.fromEntries(
  ROWS.map(([id, description, floor, wall, accent, material, ...items]) => [
    id,
    { id, description, floor, wall, accent, material, items },
  ]),
);

/** The theme of a room map, or of the NPC who lives there. */
export const questRoomDesign = (id: string): QuestRoomDesign | undefined =>
  own(QUEST_ROOM_DESIGNS, id.replace(/^dojo-/, '').replace(/-room$/, ''));

/** Rooms are designed on 14 tiles and scaled to 9. */
const scaled = (length: number): number => (length * 9) / 14;

/** Two pieces stand at the far walls, two beside the door; the way to the NPC stays free. */
const PLACES = [
  [2, 2, 3.2, 1.6],
  [9.5, 1.5, 2.7, 1.5],
  [1.5, 8, 2.5, 3],
  [10, 8, 2.4, 2.7],
] as const;

const LOW = 16.5;
const TALL = 54;
const USUAL = 31.5;

/** Height of the drawn piece in pixels. */
const HEIGHTS: Readonly<Record<string, number>> = {
  bed: LOW,
  bench: LOW,
  training: LOW,
  files: TALL,
  shelf: TALL,
  cloth: TALL,
};

/** The furniture, both as obstacles and for the room's painter. */
export function questRoomFurniture(id: string): MapBuilding[] {
  const kinds = questRoomDesign(id)?.items ?? [];
  return kinds.map((kind, i) => {
    const [x, y, w, h] = PLACES[i]!.map(scaled) as [number, number, number, number];
    const height = HEIGHTS[kind] ?? USUAL;
    return { id: `${id}-furniture-${i}`, style: 'quest-room', label: '', kind, x, y, w, h, height };
  });
}
