/*
 * Gathers the 100 materials of the districts into one list: 80 from ordinary enemies, 10 regional
 * ones and 10 from bosses. Materials taken from an enemy record get that enemy's district and id;
 * regional rows have a district but no source yet.
 */
import type { EnemyMaterial } from '../../types/enemies.ts';
import type { DistrictId } from './areas.ts';
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from './enemies.ts';
import type { Grade } from '../../types/item.ts';

export interface ExpansionMaterial extends EnemyMaterial {
  mapId: DistrictId;
  /** The enemy that drops it; the drop table sets it for regional materials. */
  source?: string;
}

/**
 * The first four districts have two Uncommon materials each, the last two a single Epic one. Each
 * id needs an entry among the regional sources, or its definition fails while loading.
 */
const REGIONAL_MATERIALS: readonly (readonly [id: string, DistrictId, name: string, Grade])[] = [
  ['mat-region-1', 'latkrabang', 'หมุดตู้สินค้า', 'Uncommon'],
  ['mat-region-2', 'latkrabang', 'เศษพื้นถนนยกระดับ', 'Uncommon'],
  ['mat-region-3', 'bangkhen', 'ผ้าใบสนามกีฬา', 'Uncommon'],
  ['mat-region-4', 'bangkhen', 'แผงวงจรห้องแล็บ', 'Uncommon'],
  ['mat-region-5', 'donmueang', 'แผ่นป้ายทางวิ่ง', 'Uncommon'],
  ['mat-region-6', 'donmueang', 'สายไฟโรงเก็บบิน', 'Uncommon'],
  ['mat-region-7', 'rangsit', 'คานป้ายห้าง', 'Uncommon'],
  ['mat-region-8', 'rangsit', 'แผ่นไม้สะพานคลอง', 'Uncommon'],
  ['mat-region-9', 'pathumthani', 'เหล็กคันน้ำ', 'Epic'],
  ['mat-region-10', 'nonthaburi', 'แผ่นรางสถานี', 'Epic'],
];

/**
 * `source` holds the prefixed enemy id, such as 'zombie-freightDriver'. The order carries over to
 * the definitions and to each enemy's drop rows.
 */
export const EXPANSION_MATERIALS = Object.freeze<readonly ExpansionMaterial[]>([
  ...EXPANSION_ZOMBIES.flatMap(({ id, mapId, materials }) =>
    materials.map((material) => ({ ...material, mapId, source: id })),
  ),
  ...REGIONAL_MATERIALS.map(([id, mapId, name, rarity]) => ({ id, name, rarity, mapId })),
  ...EXPANSION_BOSSES.map(({ id, mapId, material }) => ({ ...material, mapId, source: id })),
]);
