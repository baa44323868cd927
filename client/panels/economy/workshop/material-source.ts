/*
 * Works out, as text, where one material can be found. A source that belongs to the material
 * alone, such as its own description, an expansion enemy or a boss, settles the answer. Otherwise
 * the nearest hunt, the rare routes and the shops each may add a line. The hunt search rests on
 * two caches: a list of hunts sorted by effort for each seeker object, and the drop chances for
 * each combination of map, level and kind.
 */
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../../../../shared/districts/expansion-11-20.ts';
import {
  EXPANSION_MATERIAL_DEFINITIONS,
  EXPANSION_NEW_DROP_TABLE,
} from '../../../../shared/districts/expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../../../shared/districts/expansion-release.ts';
import { encounterDrops } from '../../../../shared/encyclopedia/drops.ts';
import { BOSSES, bossDropTable } from '../../../../shared/enemies/bosses.ts';
import { LEGACY_RARE_ROUTES, LEGACY_RARE_YIELD_MULTIPLIER } from '../../../../shared/enemies/expansion-legacy-rares.ts';
import { ZOMBIES } from '../../../../shared/enemies/zombies.ts';
import { SHOP_STOCK } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { SpawnSlot } from '../../../../shared/types/world.ts';
import { findPortalRoute, INTERIORS, LIVE_SPAWNS, MAPS } from '../../../../shared/world/world.ts';

/** Where a material comes from, a line for each source. */

export const mapLabel = (mapId: string): string => own(MAPS, mapId)?.label ?? mapId;

/** A probability as text; small ones get two more digits. */
export const chanceText = (chance: number): string => `${Number((chance * 100).toFixed(chance < 0.001 ? 4 : 2))}%`;

/** Items whose description tells their source already. */
const SELF_EXPLAINED = new Set([
  'enhanceFragment',
  'rareEnhanceFragment',
  'enhanceStone',
  'rareEnhanceStone',
  'enhanceWard',
]);

/**
 * Zombies and bosses share one lookup by id, so their ids must differ; for an equal id the boss,
 * which comes later, would replace the zombie.
 */
const SOURCES = new Map([...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].map((enemy) => [enemy.id, enemy]));

/** Whoever looks for materials: where they are, and how strong. */
export type Seeker = Pick<SelfState, 'mapId' | 'level'>;

export function materialSource(type: string, seeker: Seeker): string {
  const { description = '', bossId } = own(ITEMS, type) ?? {};
  // The order sets priority: an expansion enemy is preferred to a boss, and bossSource isn't asked
  // when outerSource has an answer.
  const only = SELF_EXPLAINED.has(type) ? description : (outerSource(type) ?? bossSource(type, bossId));
  const found = only ? [only] : [nearestHunt(type, seeker), rareRoutes(type), shopSource(type)];
  // Sources that found nothing drop out before joining. If none is left, the item's description is
  // the last resort, and that is an empty string for an unknown item.
  return found.filter(Boolean).join('\n') || description;
}

function outerSource(type: string): string | undefined {
  // A material whose definition leads to no expansion enemy gives undefined, which sends
  // materialSource on to bossSource.
  const source = SOURCES.get(own(EXPANSION_MATERIAL_DEFINITIONS, type)?.source ?? '');
  if (!source) return undefined;
  const drop = own(EXPANSION_NEW_DROP_TABLE, source.id)?.find(({ itemId }) => itemId === type);
  const sure = drop?.guaranteedAfterCreditedKills;
  // Small chances keep more digits: 0.00012345 reads 0.0123%, where two digits would leave 0.01%.
  // The guarantee is left out when the drop has none.
  return [
    `${source.name} Lv.${source.level}`,
    mapLabel(source.mapId),
    `${chanceText(drop?.chance ?? 0)} ต่อครั้ง`,
    ...(sure ? [`รับประกันครั้งที่ ${sure} เมื่อยังไม่ได้ชิ้นนี้ (นับครั้งที่ได้สิทธิ์ดรอป)`] : []),
    'ซื้อไม่ได้',
  ].join(' · ');
}

/**
 * Several routes are joined with a slash rather than a line break, because materialSource uses
 * line breaks to separate kinds of source.
 */
function rareRoutes(type: string): string | undefined {
  if (!EXPANSION_RUNTIME_ENABLED) return undefined;
  const texts = Object.entries(LEGACY_RARE_ROUTES).flatMap(([kind, rares]) =>
    rares
      .filter(({ itemId }) => itemId === type)
      .map(({ chanceAtLeastOne, maxCount }) => {
        // Each kind named in the rare routes must exist in ZOMBIES and have a map of its own.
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

/** All enemies of one kind and level on one map. */
interface Hunt extends SpawnSlot {
  /** Gates on the way there; far more for enemies that are too strong. */
  effort: number;
}

/**
 * Keyed by the seeker object itself, so a new snapshot gets a new list, while an object changed in
 * place would keep its old one. Entries vanish together with their seeker.
 */
const huntsOf = new WeakMap<Seeker, readonly Hunt[]>();

function huntsFor(seeker: Seeker): readonly Hunt[] {
  const known = huntsOf.get(seeker);
  if (known) return known;
  const { mapId: from, level: able } = seeker;
  const gates = new Map(LIVE_SPAWNS.map(({ mapId }) => [mapId, findPortalRoute(from, mapId).length]));
  // Each level above the seeker's costs as much as 100 gates. For a level 5 seeker, a level 7
  // enemy two gates away costs 2 + 200 = 202, and a level 4 one there costs just 2.
  const hunts = LIVE_SPAWNS.map((slot): [string, Hunt] => [
    groundOf(slot),
    { ...slot, effort: gates.get(slot.mapId)! + 100 * Math.max(0, slot.level - able) },
  ]);
  // Slots with the same map, level and kind collapse into one hunt. The ascending order is what
  // lets nearestHunt stop at the first hunt that drops the material.
  const sorted = [...new Map(hunts).values()].sort((a, b) => a.effort - b.effort);
  huntsOf.set(seeker, sorted);
  return sorted;
}

/**
 * Both the removal of duplicates and the chance cache use this key, so it must hold everything
 * that encounterDrops is given.
 */
const groundOf = ({ mapId, level, kind }: SpawnSlot): string => `${mapId} ${level} ${kind}`;

/** Chances of at least one unit from a kill, worked out when somebody asks. */
const chances = new Map<string, ReadonlyMap<string, number>>();

function chanceOf(type: string, hunt: Hunt): number {
  const ground = groundOf(hunt);
  // The first question about a ground stores the chances of all its drops, so asking about other
  // materials there costs only a lookup.
  if (!chances.has(ground)) {
    const drops = encounterDrops(hunt.mapId, hunt.kind, hunt.level);
    chances.set(ground, new Map(drops.map((drop) => [drop.type, drop.chance])));
  }
  return chances.get(ground)!.get(type) ?? 0;
}

/** The best of the nearest enemies that drop it. Those with a line of their own are left to that. */
function nearestHunt(type: string, seeker: Seeker): string | undefined {
  const hunts = huntsFor(seeker);
  const nearest = hunts.find((hunt) => chanceOf(type, hunt));
  // Hunts tied on effort compete by chance: at equal effort, 0.2 beats 0.05. The filter makes a
  // new array, so sorting it leaves the cached list in order. When nothing drops the material, no
  // effort matches and best is undefined.
  const [best] = hunts
    .filter(({ effort }) => effort === nearest?.effort)
    .sort((a, b) => chanceOf(type, b) - chanceOf(type, a));
  if (!best || own(LEGACY_RARE_ROUTES, best.kind)?.some(({ itemId }) => itemId === type)) return undefined;
  const chance = chanceText(chanceOf(type, best));
  return `${mapLabel(best.mapId)} · ${ZOMBIES[best.kind]!.name} Lv.${best.level} · โอกาสได้อย่างน้อย 1 ชิ้น ${chance}/ตัว (ไม่รวมโบนัส)`;
}

/** Shops that sell materials. The workshop has a button for each of its own. */
const SHOPS = ['shop', 'pharmacy'] as const;

/**
 * The first shop in SHOPS that stocks the item wins, so an item sold in both is credited to the
 * first.
 */
function shopSource(type: string): string | undefined {
  const shop = SHOPS.find((id) => SHOP_STOCK[id].includes(type));
  return shop && `ซื้อได้ที่${INTERIORS[shop]!.label}`;
}
