import { TOWN } from '../../../../shared/body/town.ts';
import { materialDropChances } from '../../../../shared/crafting/crafting.ts';
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../../../../shared/districts/expansion-11-20.ts';
import {
  EXPANSION_MATERIAL_DEFINITIONS,
  EXPANSION_NEW_DROP_TABLE,
} from '../../../../shared/districts/expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../../../shared/districts/expansion-release.ts';
import { BOSSES, bossDropTable } from '../../../../shared/enemies/bosses.ts';
import { LEGACY_RARE_ROUTES, LEGACY_RARE_YIELD_MULTIPLIER } from '../../../../shared/enemies/expansion-legacy-rares.ts';
import { ZOMBIES } from '../../../../shared/enemies/zombies.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { SpawnSlot } from '../../../../shared/types/world.ts';
import { MAPS, LIVE_SPAWNS } from '../../../../shared/world/world.ts';

/** Where a material comes from, in one line. */

export const mapLabel = (mapId: string): string => own(MAPS, mapId)?.label ?? mapId;

/** A probability as text; small ones get two more digits. */
export const chanceText = (chance: number): string => `${Number((chance * 100).toFixed(chance < 0.001 ? 4 : 2))}%`;

interface HuntRoute extends SpawnSlot {
  chances: Record<string, number>;
}

let routes: HuntRoute[] | undefined;

/** One row per map, level and kind of enemy, with the drops of one kill. */
function huntRoutes(): HuntRoute[] {
  if (routes) return routes;
  const first = new Map<string, SpawnSlot>();
  for (const slot of LIVE_SPAWNS) {
    const key = `${slot.mapId} ${slot.level} ${slot.kind}`;
    if (!first.has(key)) first.set(key, slot);
  }
  return (routes = [...first.values()].map((slot) => ({
    ...slot,
    chances: materialDropChances(slot.mapId, slot.level, slot.kind),
  })));
}

/** Items whose description tells their source already. */
const SELF_EXPLAINED = new Set([
  'enhanceFragment',
  'rareEnhanceFragment',
  'enhanceStone',
  'rareEnhanceStone',
  'enhanceWard',
]);

const SOURCES = new Map([...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].map((enemy) => [enemy.id, enemy]));

export function materialSource(type: string, maxLevel: number = TOWN.maxLevel): string {
  const definition = own(ITEMS, type);
  return (
    outerSource(type) ??
    (SELF_EXPLAINED.has(type) ? definition?.description : undefined) ??
    rareRoutes(type) ??
    bossSource(type, definition?.bossId) ??
    bestHunt(type, maxLevel) ??
    'ร้านค้าชุมชน / ดรอปผู้ติดเชื้อตามพื้นที่'
  );
}

function outerSource(type: string): string | undefined {
  const source = SOURCES.get(own(EXPANSION_MATERIAL_DEFINITIONS, type)?.source ?? '');
  if (!source) return undefined;
  const drop = own(EXPANSION_NEW_DROP_TABLE, source.id)?.find(({ itemId }) => itemId === type);
  const sure = drop?.guaranteedAfterCreditedKills;
  return [
    `${source.name} Lv.${source.level}`,
    mapLabel(source.mapId),
    `${chanceText(drop?.chance ?? 0)} ต่อครั้ง`,
    ...(sure ? [`รับประกันครั้งที่ ${sure} เมื่อยังไม่ได้ชิ้นนี้ (นับครั้งที่ได้สิทธิ์ดรอป)`] : []),
    'ซื้อไม่ได้',
  ].join(' · ');
}

function rareRoutes(type: string): string | undefined {
  if (!EXPANSION_RUNTIME_ENABLED) return undefined;
  const texts = Object.entries(LEGACY_RARE_ROUTES).flatMap(([kind, rares]) =>
    rares
      .filter(({ itemId }) => itemId === type)
      .map(({ chanceAtLeastOne, maxCount }) => {
        const { name, level, mapId } = ZOMBIES[kind]!;
        const chance = `โอกาสอย่างน้อย 1 ชิ้น ${chanceText(chanceAtLeastOne)} · ผลผลิตเฉลี่ย ${LEGACY_RARE_YIELD_MULTIPLIER} เท่าของแหล่งเดิม`;
        return `${mapLabel(mapId!)} · ${name} Lv.${level} · ${chance}${maxCount > 1 ? ` (อาจได้ ${maxCount} ชิ้น)` : ''}`;
      }),
  );
  return texts.length ? texts.join(' / ') : undefined;
}

function bossSource(type: string, bossId?: string): string | undefined {
  const boss = own(BOSSES, bossId);
  if (!boss) return undefined;
  const chance = bossDropTable(boss.id).find((row) => row.type === type)?.chance ?? 0;
  return `${boss.name} Lv.${boss.level} · ${mapLabel(boss.mapId)} · ${chanceText(chance)} ต่อครั้ง · ซื้อไม่ได้`;
}

function bestHunt(type: string, maxLevel: number): string | undefined {
  let best: HuntRoute | undefined;
  for (const route of huntRoutes())
    if (route.level <= maxLevel && (route.chances[type] ?? 0) > (best?.chances[type] ?? 0)) best = route;
  if (!best) return undefined;
  const { mapId, kind, level, chances } = best;
  const chance = chanceText(chances[type]!);
  return `${mapLabel(mapId)} · ${ZOMBIES[kind]!.name} Lv.${level} · โอกาสได้อย่างน้อย 1 ชิ้น ${chance}/ตัว (ไม่รวมโบนัส)`;
}
