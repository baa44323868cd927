import { type Box, rect } from '../districts/footprint.ts';
import type { MapBuilding, MapRecord } from '../types/world.ts';
import { assign } from '../kit/assign.ts';

/** The first two beds are older than these. Their order must stay, as saved sleepers refer to it. */
const MORE_BEDS: readonly Box[] = [
  [13, 2, 2, 2],
  [1.2, 6.5, 2, 2],
  [8.2, 6.5, 2, 2],
  [13, 6.5, 2, 2],
  [1.2, 11, 2, 2],
  [13, 11, 2, 2],
];

const bed = (box: Box): MapBuilding => ({ ...rect(box), style: 'furniture', sprite: 'bed', label: '' });

const piece = (innSprite: string, displayWidth: number, ...box: Box): MapBuilding => ({
  ...rect(box),
  style: 'inn-furniture',
  label: '',
  innSprite,
  displayWidth,
});

/** Turns the guest room into a hall with eight beds. */
export function installInn(maps: Record<string, MapRecord>): void {
  const inn = maps['inn-inside']!;
  inn.buildings.push(
    ...MORE_BEDS.map(bed),
    piece('desk', 168, 5, 1.1, 2, 1.4),
    piece('lounge', 196, 8, 11.8, 2.8, 2.2),
    piece('plant', 78, 16.7, 1, 0.7, 0.7),
    piece('plant', 78, 0.5, 14.4, 0.7, 0.7),
  );
  assign(inn, {
    width: 18,
    height: 16,
    innRenovation: true,
    exitAt: [16, 14.5],
    description: `บ้านพักไม้สักแสงอรุณ · ${inn.buildings.filter(({ sprite }) => sprite === 'bed').length} เตียง / มุมพักผ่อน / เคาน์เตอร์ต้อนรับ`,
    // The room is a single picture, so its colours must not be tinted.
    palette: { road: '#00000000', ground: '#00000000', ambient: '#e8b76805' },
  } satisfies Partial<MapRecord>);
}
