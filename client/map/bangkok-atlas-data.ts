/*
 * Holds the fixed data of the Bangkok atlas: its size, the regions that get a pin, and the labels
 * of other districts. Positions are fractions of the painting and become pixels in `atlasPoint`,
 * so the same numbers serve both sizes the expansion switch chooses between. The regions are built
 * once at load time by joining the layout's positions with the subtitle and icon that `describe`
 * finds. Positions measured on the first atlas have to pass through `expandAtlasPoint` before they
 * can be mixed with the others.
 */
import { MAPS } from '../../shared/world/world.ts';
import type { DistrictId } from '../../shared/districts/catalogue/areas.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { EXPANSION_MAP_NAMES } from '../../shared/districts/expansion-route-layout.ts';
import { own } from '../../shared/kit/own.ts';
import type { Point } from '../../shared/types/world.ts';
import { type AtlasArea, USER_ATLAS_LAYOUT } from '../../shared/world/user-atlas-layout.ts';

/** Positions of the areas on the painted city, as fractions of its width and height. */

export interface AtlasRegion extends Point {
  title: string;
  subtitle: string;
  icon: string;
}

const scale = EXPANSION_RUNTIME_ENABLED ? 2 : 1;

export const ATLAS_SIZE = Object.freeze({ width: 3600 * scale, height: 2400 * scale });

/** The area of the first atlas within the current one. */
export const ORIGINAL_ATLAS_RECT = Object.freeze({
  x: 120 * scale,
  y: 495 * scale,
  width: 3375 * scale,
  height: 1884 * scale,
});

/** Converts a position of the first atlas to the current one. */
export function expandAtlasPoint<Place extends Point>(place: Place): Place {
  // The factor `scale` cancels out: x 0.36 becomes (120 + 0.36 × 3375) / 3600 ≈ 0.371 and y 0.36
  // becomes (495 + 0.36 × 1884) / 2400 ≈ 0.489 at either size.
  const { x, y, width, height } = ORIGINAL_ATLAS_RECT;
  return { ...place, x: (x + place.x * width) / ATLAS_SIZE.width, y: (y + place.y * height) / ATLAS_SIZE.height };
}

type FirstArea = Exclude<AtlasArea, DistrictId | 'bangkoknoi'>;

/**
 * The key type makes a new area of the layout a compile error until it gets an entry here, unless
 * it is a `DistrictId` or `bangkoknoi`.
 */
const FIRST_AREAS: Readonly<Record<FirstArea, readonly [subtitle: string, icon: string]>> = {
  flowerGarden: ['บ้านสวน · ฝั่งใต้คลอง', '✿'],
  canal77: ['ประเวศ · โกดัง 77', '⌂'],
  shelter: ['จุดเริ่มต้น', '⌂'],
  street: ['ถนนร้าง', '▦'],
  hospital: ['ประเวศ', '✚'],
  market: [`ตลาดริมคลอง · Lv.${MAPS.market!.levelRange!.join('–')}`, '▤'],
  quarantine: ['เขตกักกัน', '◈'],
  suanluang: ['ชุมชนริมคลอง', '⌂'],
  onnut: ['ตลาดเก่า', '▤'],
  phrakhanong: ['สถานีขนส่ง', '▦'],
  khlongtoei: ['ย่านโกดัง', '▥'],
  port: ['คลังสินค้า', '⚓'],
};

function describe(id: string): readonly [subtitle: string, icon: string] | undefined {
  if (EXPANSION_RUNTIME_ENABLED && own(EXPANSION_MAP_NAMES, id))
    return ['เส้นทางฝั่งธนฯ Lv.11–20', id === 'nonthaburi' ? '▥' : '▦'];
  return own(FIRST_AREAS, id);
}

export const BANGKOK_REGIONS: Readonly<Record<string, AtlasRegion>> = Object.fromEntries(
  Object.entries(USER_ATLAS_LAYOUT).flatMap(([id, pin]) => {
    // An area without a description yields two undefined values and is left out, so expansion
    // districts get no region while the expansion is off.
    const [subtitle, icon] = describe(id) ?? [];
    return subtitle && icon ? [[id, { ...pin, subtitle, icon }]] : [];
  }),
);

export interface DistrictLabel extends Point {
  name: string;
  id?: string;
}

/**
 * These are fractions of the first atlas, unlike `FUTURE_DISTRICTS`, and are converted in
 * `CONTEXT_LABELS`.
 */
const NEIGHBOURS: readonly DistrictLabel[] = [
  { x: 0.36, y: 0.36, name: 'พระนคร' },
  { x: 0.44, y: 0.22, name: 'จตุจักร' },
  { x: 0.58, y: 0.2, name: 'ลาดพร้าว' },
  { x: 0.72, y: 0.18, name: 'บางกะปิ' },
  { x: 0.93, y: 0.085, name: 'ลาดกระบัง' },
  { x: 0.675, y: 0.84, name: 'บางนา' },
];

export const FUTURE_DISTRICTS: readonly DistrictLabel[] = [
  { id: 'rangsit', x: 0.57, y: 0.07, name: 'รังสิต' },
  { id: 'pathumthani', x: 0.29, y: 0.07, name: 'ปทุมธานี' },
  { id: 'nonthaburi', x: 0.27, y: 0.22, name: 'นนทบุรี' },
  { id: 'donmueang', x: 0.56, y: 0.2, name: 'ดอนเมือง' },
  { id: 'bangkhen', x: 0.66, y: 0.29, name: 'บางเขน' },
  { id: 'talingchan', x: 0.11, y: 0.39, name: 'ตลิ่งชัน' },
  { id: 'bangkoknoi', x: 0.18, y: 0.53, name: 'บางกอกน้อย' },
  { id: 'thonburi', x: 0.19, y: 0.7, name: 'ธนบุรี' },
  { id: 'bangkhae', x: 0.09, y: 0.79, name: 'บางแค' },
  { id: 'bangkhunthian', x: 0.22, y: 0.93, name: 'บางขุนเทียน' },
];

/** Names of surrounding districts that can't be visited yet. */
export const CONTEXT_LABELS: readonly DistrictLabel[] = EXPANSION_RUNTIME_ENABLED
  ? []
  : [...NEIGHBOURS.map(expandAtlasPoint), ...FUTURE_DISTRICTS];

/** A region's position in pixels of the map. */
export const atlasPoint = (id: string): Point => ({
  x: BANGKOK_REGIONS[id]!.x * ATLAS_SIZE.width,
  y: BANGKOK_REGIONS[id]!.y * ATLAS_SIZE.height,
});

/**
 * A range of 8 to 10 gives "8–10", while 5 to 5 gives just "5".
 */
export const levelLabel = ([low, high]: readonly [number, number]): string =>
  low === high ? String(low) : `${low}–${high}`;
