import type { ExpansionArea } from './catalogue/areas.ts';
import type { ArtBuilding } from './footprint.ts';

/** The riverside community at the end of the road, reached over the hub's roof. It isn't in the district catalogue. */
export const BANGKOKNOI_AREA = Object.freeze<ExpansionArea>({
  id: 'bangkoknoi',
  name: 'ชุมชนบางพลัด',
  levels: [20, 20],
  size: [64, 52],
  population: 22,
  theme: 'โรงพยาบาลเก่า ตึกแถว และสถานีรถไฟริมแม่น้ำ',
});

const building = (x: number, y: number, w: number, h: number, artKey: string, label: string): ArtBuilding => ({
  x,
  y,
  w,
  h,
  artKey,
  label,
  collision: { x, y, w, h },
});

export const BANGKOKNOI_BUILDINGS = Object.freeze<readonly ArtBuilding[]>([
  {
    ...building(7, 6, 8, 6, 'bangkoknoi-haven-rear', 'บันไดหนีไฟศูนย์พักพิง'),
    // Leaves the foot of the fire escape free, as its portal is there.
    collision: { x: 7, y: 6, w: 8, h: 4 },
  },
  building(22, 5, 10, 8, 'bangkoknoi-hospital', 'อาคารโรงพยาบาลเก่า'),
  building(42, 7, 8, 7, 'bangkoknoi-hospital', 'อาคารพักฟื้นร้าง'),
  building(7, 22, 7, 5, 'bangkoknoi-shophouses', 'ตึกแถวชุมชนเก่า'),
  building(23, 23, 7, 5, 'bangkoknoi-shophouses', 'ร้านค้าปิดตาย'),
  building(41, 23, 9, 6, 'bangkoknoi-station', 'สถานีรถไฟเก่า'),
  building(7, 39, 7, 5, 'bangkoknoi-shophouses', 'บ้านริมทาง'),
  building(29, 39, 7, 5, 'bangkoknoi-shophouses', 'ตึกแถวริมแม่น้ำ'),
]);
