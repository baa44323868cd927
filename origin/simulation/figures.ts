import { fatigueHpMultiplier } from '../../shared/body/fatigue.ts';
import { fitnessProgression } from '../../shared/body/fitness.ts';
import { toughnessProgression } from '../../shared/body/toughness.ts';
import { combatDamagePercent, playerProgression } from '../../shared/body/town.ts';
import { weaponTiming } from '../../shared/combat/weapon-balance.ts';
import { TACTICAL_COMBAT } from '../../shared/combat/weapon-tactics.ts';
import { equipmentEffects, playerWeaponCatalog, type WornSet } from '../../shared/crafting/crafting.ts';
import { ECONOMY, wornUnit } from '../../shared/items/customization.ts';
import { goldWeight } from '../../shared/items/inventory.ts';
import { itemDefinition } from '../../shared/items/item-progression.ts';
import { ITEMS, RULES } from '../../shared/items/rules.ts';
import { fortuneValue } from '../../shared/town/fortune.ts';
import { type Figures, GEAR_BONUSES, type GearBonuses } from '../../shared/types/figures.ts';
import type { Equipment, ItemDefinition, ItemUnit } from '../../shared/types/item.ts';
import { weightOf } from './goods/bag.ts';
import { roleStat } from './careers/career.ts';
import type { Game, Player, Self } from './game.ts';
import { petFigures } from './pets/help.ts';
import { groupBonus } from './social/groups.ts';
import { assign } from '../../shared/kit/assign.ts';

/** Health and damage of a player without gear and training. */
const BARE = { hp: 100, damage: 5 };
const NO_BONUSES = Object.freeze({});

interface Gear {
  equipment: Equipment;
  wielder: string;
  totals: Record<string, number>;
  bonuses: GearBonuses;
  sets: WornSet[];
  weapon: ItemDefinition | undefined;
}

/** Totals of worn gear by bag: bags are replaced, never changed, so a total holds as long as its bag. */
const reckoned = new WeakMap<readonly ItemUnit[], Gear>();

export function gearOf(self: Self): Gear {
  const { inventory, equipment, mapId, level } = self;
  const known = reckoned.get(inventory);
  const wielder = `${level} ${mapId}`;
  if (known?.equipment === equipment && known.wielder === wielder) return known;
  const { totals, sets } = equipmentEffects(self, ITEMS);
  const held = wornUnit(self, 'weapon');
  const weapon = held?.broken ? undefined : itemDefinition(held, playerWeaponCatalog(self, ITEMS));
  const bonuses = Object.fromEntries(GEAR_BONUSES.map((stat) => [stat, totals[stat] ?? 0])) as GearBonuses;
  const gear = { equipment, wielder, totals, bonuses, sets: Object.freeze(sets) as WornSet[], weapon };
  reckoned.set(inventory, gear);
  return gear;
}

/** What worn gear and its sets add to one stat. */
export const gearStat = (self: Self, stat: string): number => gearOf(self).totals[stat] ?? 0;

/** Debuffs of boss skills, and the stat that each lowers. */
const HARM: Readonly<Record<string, string>> = { slow: 'speed', weaken: 'attack' };

/** Sum of all running effects on one stat. */
export const effect = ({ buffs }: Self, stat: string): number =>
  buffs.reduce((sum, { kind, stat: on = HARM[kind as string], amount = 0 }) => (on === stat ? sum + amount : sum), 0);

/** Recalculates what follows from the rest of a player's record: level, strength, health, speed and weight. */
export function refigure(player: Player, now: number): void {
  const { self } = player;
  assign(self, playerProgression(self));
  const { totals, bonuses, sets, weapon } = gearOf(self);
  const total = (stat: string): number => totals[stat] ?? 0;
  const toughness = toughnessProgression(self.skills.toughness);
  const fitness = fitnessProgression(self.skills.fitness);
  const starving = self.hunger <= 0;
  const vigour = starving ? RULES.starvationMultiplier : 1;
  const pets = petFigures(player, now);
  const { minCooldownMs } = weaponTiming(weapon && wornUnit(self, 'weapon')?.type);

  const figures: Omit<Figures, keyof GearBonuses> = {
    sets,
    starving,
    capacity: ECONOMY.baseCapacity + total('capacity'),
    weight: weightOf(self.inventory) + goldWeight(self.coins, total('goldWeightReduction')),
    maxWeight: ECONOMY.baseWeight + total('carryWeight') + roleStat(player, 'carryWeight') + pets.weight,
    damage:
      Math.round(
        (BARE.damage + total('damage')) *
          (1 + combatDamagePercent(self) + effect(self, 'attack') + roleStat(player, 'damagePercent')) *
          vigour *
          10,
      ) / 10,
    defense: total('defense') * (1 + pets.defense),
    attackCooldown: Math.max(
      minCooldownMs,
      Math.round((weapon?.attackCooldown ?? RULES.attackCooldown) * (1 + total('attackCooldownPercent'))),
    ),
    attackRange: weapon?.attackRange ?? RULES.attackRange,
    ammoType: weapon?.ammoType,
    speedMultiplier:
      Math.max(
        0.2,
        1 +
          total('speedPercent') +
          effect(self, 'speed') +
          roleStat(player, 'speedPercent') +
          fortuneValue(player, 'onFootSpeedPercent', now) +
          pets.speed,
      ) *
      vigour *
      ((player.bout?.lightUntil ?? 0) > now ? TACTICAL_COMBAT.lightSpeed : 1),
    aggroMultiplier: 1 + total('aggroRangePercent') + roleStat(player, 'aggroPercent'),
    toughnessDamageReduction: toughness.damageReduction,
    toughnessHp: toughness.hp,
    roleCritChance: roleStat(player, 'critChance'),
    groupBuffs: player.groupBonuses ?? NO_BONUSES,
  };
  assign(self, bonuses, figures);
  const share =
    1 +
    fitness.hpPercent +
    effect(self, 'hp') +
    fortuneValue(player, 'maxHpPercent', now) +
    groupBonus(player, 'vitality');
  const health = (BARE.hp + total('hp') + toughness.hp) * share * vigour * fatigueHpMultiplier(self.fatigue);
  limitHealth(player, Math.max(1, Math.round(health)));
}

/** Health above a lowered maximum is kept aside and comes back when the maximum rises. */
function limitHealth(player: Player, maxHp: number): void {
  const { self } = player;
  const risen = maxHp - self.maxHp;
  self.maxHp = maxHp;
  if (self.hp > maxHp) {
    player.heldHealth += self.hp - maxHp;
    self.hp = maxHp;
  } else if (risen > 0 && !self.dead) {
    const back = Math.min(player.heldHealth, risen, maxHp - self.hp);
    player.heldHealth -= back;
    self.hp += back;
  }
}

export function refigureEverybody({ players, time }: Game): void {
  for (const player of players.values()) refigure(player, time);
}
