import { SURVIVOR_ROLE_RULES, type EffectOn, type ResolvedRoleSkill } from '../../../shared/careers/survivor-builds.ts';
import { inFightRing, PLAIN_BLOWS_ONLY } from '../../../shared/districts/canal77.ts';
import { salvageTable } from '../../../shared/crafting/salvage.ts';
import { maySpend } from '../../../shared/items/parting.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { isSafePosition } from '../../../shared/world/world.ts';
import type { Player } from '../game.ts';
import { nameOf } from '../tell.ts';
import { careerOf } from './career.ts';
import { mechanicOf } from './effects.ts';

/** How far skills reach, in tiles; all others affect the player alone. */
// prettier-ignore
export const RANGES: Readonly<Record<EffectOn<'enemy' | 'ally' | 'ground'>, number>> = {
  interrupt: 2.2, mark: 8, cleave: 2.2, guardbreak: 2.2, execute: 2.2, feint: 4,
  heal: SURVIVOR_ROLE_RULES.allyRange, stabilize: 2.5, cleanse: 2.5, triage: 4, evac: 4, fieldrepair: 2.5, fieldkit: 2.5,
  recoveryzone: 4, decoy: 5, trap: 4, barricade: 2.5, pulse: 3, supplyzone: 4,
  dash: 3.5, route: 4, smoke: 5, resourcecache: 2.5, distribution: 2.5, team: 3,
};

/** Items that may be left in a cache for others. */
export const CACHE_TYPES: readonly string[] = ['food', 'bandage', 'serum1', 'serum2'];

const MOST_CACHED = 3;

export const cacheLimit = ({ mechanic }: ResolvedRoleSkill): number =>
  mechanicOf(mechanic, 'cacheLogistics')?.itemLimit ?? MOST_CACHED;

export const isCommon = (type: unknown): boolean => {
  const definition = own(ITEMS, type);
  return !!definition && (definition.rarity ?? 'Common') === 'Common';
};

const commons = new WeakMap<readonly ItemUnit[], string[]>();

/** Common materials that taking apart gear from the bag could give. */
export function commonParts({ inventory }: Player['self']): string[] {
  const known = commons.get(inventory);
  if (known) return known;
  const types = new Set(inventory.map(({ type }) => type));
  const parts = [...types].flatMap((type) => salvageTable({ type })?.base.map(([part]) => part) ?? []);
  const found = [...new Set(parts)].filter(isCommon);
  commons.set(inventory, found);
  return found;
}

/** Number of worn pieces of the role's own set. */
export const setPieces = ({ self }: Player, role: string): number =>
  (self.sets as { id: string; count: number }[] | undefined)?.find(({ id }) => id === role)?.count ?? 0;

/** Units of a type that a skill may use up. */
export const spareUnits = ({ self }: Player, type: string): ItemUnit[] =>
  self.inventory.filter((unit) => unit.type === type && maySpend(self, unit));

/** Why the skill can't be used now, whatever its target. */
export function whyNotNow(player: Player, { cost }: ResolvedRoleSkill): string | undefined {
  const { self } = player;
  if (self.dead || self.resting || self.training || self.restaurantMeal || self.vehicle?.active) return 'ตอนนี้ใช้สกิลไม่ได้';
  if (inFightRing(self)) return PLAIN_BLOWS_ONLY;
  if (isSafePosition(self)) return 'ใช้สกิลได้ในพื้นที่ต่อสู้';
  if (careerOf(player).focus < cost.focus) return 'สมาธิไม่พอ';
  if (self.fatigue + cost.fatigue > 100) return 'เหนื่อยเกินไป พักก่อน';
  if (cost.itemType && spareUnits(player, cost.itemType).length < cost.itemCount!)
    return `ขาดของ · ${nameOf(cost.itemType)}`;
  return undefined;
}
