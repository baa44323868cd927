import { MOST_SALVAGED } from '../../../shared/careers/survivor-practice.ts';
import type { CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { mayHandOver } from '../../../shared/items/parting.ts';
import { distance, isSafePosition } from '../../../shared/world/world.ts';
import { hasRoom, receive, remove, unitOf } from '../../simulation/goods/bag.ts';
import { careerOf } from '../../simulation/careers/career.ts';
import { mechanicOf } from '../../simulation/careers/effects.ts';
import { practise } from '../../simulation/careers/practice.ts';
import { CACHE_TYPES, cacheLimit, isCommon } from '../../simulation/careers/readiness.ts';
import type { RoleDevice } from '../../simulation/careers/record.ts';
import { BAG_FULL, refuse, type Game, type Player } from '../../simulation/game.ts';
import { placeOf } from '../../simulation/places.ts';
import { tellPickup } from '../../simulation/tell.ts';
import { takeApart } from '../workshop.ts';
import type { SkillUse } from './skills.ts';

const GONE = 'สัมภาระเปลี่ยนไป กรุณาเลือกใหม่';

function chosenIds({ itemIds }: Fields<'survivorRole'>, limit: number): string[] | string {
  if (!Array.isArray(itemIds) || !itemIds.length) return `เลือกของที่ต้องการใช้ในตั้งค่าสกิล 1–${limit} ชิ้น`;
  return itemIds.length > limit ? `เลือกของได้ไม่เกิน ${limit} ชิ้น` : [...new Set(itemIds.map(String))];
}

/** Takes gear apart on the spot, as the mechanic in town does. Scouts choose which common material they get. */
export function dismantle({ game, player, fields, skill }: SkillUse): string | undefined {
  const ids = chosenIds(fields, MOST_SALVAGED);
  if (typeof ids === 'string') return ids;
  const { materialType } = fields;
  const choice = skill.mechanic?.id === 'salvageChoiceCommon' && isCommon(materialType) ? materialType : undefined;
  const refused = takeApart(game, player, ids, choice);
  if (refused) return refused.error;
  practise(game, player, { kind: 'salvage', amount: ids.length });
  practise(game, player, { kind: 'work' });
  return undefined;
}

/** The units that a player wants to leave in a cache, or why they can't. */
export function chosenSupplies({ player, fields, skill }: SkillUse): ItemUnit[] | string {
  const { self } = player;
  const ids = chosenIds(fields, cacheLimit(skill));
  if (typeof ids === 'string') return ids;
  const units = ids.map((id) => unitOf(self, id));
  const fits = (unit?: ItemUnit): unit is ItemUnit =>
    !!unit && CACHE_TYPES.includes(unit.type) && mayHandOver(self, unit);
  return units.every(fits) ? units : GONE;
}

/** Units in a cache belong to the player until somebody takes them: none is lost if the cache is destroyed. */
export function leaveInCache(player: Player, cache: RoleDevice, units: readonly ItemUnit[]): void {
  const ids = units.map(({ id }) => id);
  remove(player.self, ids);
  careerOf(player).supplies.push(...units);
  cache.items = ids;
}

export function recoverSupplies(game: Game, player: Player): Partial<CommandResult> | void {
  const career = careerOf(player);
  if (!career.supplies.length) return refuse('ไม่มีของฝากรอรับคืน');
  if (!isSafePosition(player.self)) return refuse('กลับเขตปลอดภัยเพื่อรับคืน');
  if (!hasRoom(player.self, career.supplies)) return refuse(BAG_FULL);
  receive(player.self, career.supplies);
  tellPickup(game, player, career.supplies);
  career.supplies = [];
}

/** Takes help from a device, such as a cache or a medical post. */
export function useDevice(game: Game, player: Player, id: unknown): Partial<CommandResult> | void {
  const device = placeOf(game, player.self).devices?.find((other) => other.id === id && other.until > game.time);
  if (!device || player.self.dead) return refuse('จุดนี้หมดเวลาแล้ว');
  // As at a counter, a step beyond its edge will do.
  if (distance(player.self, device) > device.radius + 1) return refuse('เดินเข้าใกล้กว่านี้ก่อน');
  if (device.type === 'resourcecache') return takeFromCache(game, player, device);
  return device.type === 'distribution' ? eat(game, player, device) : refuse('ใช้จุดนี้ไม่ได้');
}

function takeFromCache(game: Game, player: Player, cache: RoleDevice): Partial<CommandResult> | void {
  const owner = game.everybody[cache.owner];
  const career = owner && careerOf(owner);
  const units = career?.supplies.filter(({ id }) => cache.items?.includes(id)) ?? [];
  if (!units.length) return refuse('ของในจุดนี้หมดแล้ว');
  if (!hasRoom(player.self, units)) return refuse(BAG_FULL);
  career!.supplies = career!.supplies.filter((unit) => !units.includes(unit));
  receive(player.self, units);
  tellPickup(game, player, units);
}

const MEAL = { hunger: 10, fatigue: 5 };

function eat(game: Game, player: Player, device: RoleDevice): Partial<CommandResult> | void {
  const { self } = player;
  if (device.owner === player.id) return refuse('เสบียงจุดนี้แบ่งให้เพื่อน');
  if (device.done.includes(player.id)) return refuse('รับเสบียงจากจุดนี้แล้ว');
  if (device.left <= 0) return refuse('เสบียงหมดแล้ว');
  const shared = mechanicOf(device.mechanic, 'distributionAllyNutrition');
  const meal = Math.min(shared?.hungerPerClaim ?? MEAL.hunger, device.left);
  device.left -= meal;
  device.done.push(player.id);
  self.hunger = Math.min(100, self.hunger + meal);
  self.fatigue = Math.max(0, self.fatigue - (shared?.allyFatigueRecovery ?? MEAL.fatigue));
  const host = game.players.get(device.owner)?.self;
  if (host && shared) host.fatigue = Math.max(0, host.fatigue - shared.ownerFatigueRecovery);
}
