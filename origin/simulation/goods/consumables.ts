import { ENERGY_DRINKS, energyWalkingMultiplier } from '../../../shared/body/energy-drinks.ts';
import { addBeneficialBuff, foodBuff, PORTABLE_MEAL } from '../../../shared/body/food-menu.ts';
import { applyMasteryPotion } from '../../../shared/body/mastery-potion.ts';
import { medicalProgression } from '../../../shared/body/medical.ts';
import { HORSE_PILL, horsePillEffect } from '../../../shared/body/pharmacy.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { ITEMS, RULES } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import { fortuneValue } from '../../../shared/town/fortune.ts';
import type { ActorAction } from '../../../shared/types/actors.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { ItemDefinition, ItemUnit } from '../../../shared/types/item.ts';
import { remove, unitOf } from './bag.ts';
import { heal } from '../bodies.ts';
import { gearStat } from '../figures.ts';
import { awake, refuse, type Game, type Player } from '../game.ts';
import { groupBonus } from '../social/groups.ts';
import { tell } from '../tell.ts';

/** Whoever takes one thing after another presses a little before the first one has ended. */
const EARLY_MS = 500;

/** Takes a thing as the player asks, at the latest a moment later. */
export function consumeSoon(game: Game, player: Player, unit: ItemUnit): CommandResult | undefined {
  const { pendingConsumable: pending, inventory } = player.self;
  const isNear = pending && pending.until <= game.clock() + EARLY_MS && !player.consumesNext;
  // A page on a slow line names the one that is being taken, and means another of its kind.
  const another = (): ItemUnit | undefined => inventory.find(({ id, type }) => type === unit.type && id !== unit.id);
  const next = isNear && (unit.id === pending.itemId ? another() : unit);
  if (!next || own(ITEMS, unit.type)?.kind !== 'consume') return consume(game, player, unit);
  player.consumesNext = next.id;
  return undefined;
}

export function consume(game: Game, player: Player, unit: ItemUnit): CommandResult | undefined {
  const { self } = player;
  const definition = own(ITEMS, unit.type);
  if (definition?.kind !== 'consume') return refuse('ไอเทมนี้ใช้ไม่ได้');
  if (self.pendingConsumable) return refuse('กำลังใช้ไอเทมอยู่');
  const useless = uselessNow(game, player, unit.type, definition);
  if (useless) return refuse(useless);
  const at = game.clock();
  const until = at + RULES.consumingMs;
  player.consumesNext = undefined;
  self.pendingConsumable = { itemId: unit.id, until };
  self.action = { ...motionOf(definition), at, until };
  return undefined;
}

function motionOf({ heal: dressing, infection }: ItemDefinition): Pick<ActorAction, 'type' | 'label' | 'sound'> {
  if (dressing) return { type: 'heal', label: 'กำลังฮีล' };
  return infection ? { type: 'heal', label: 'กำลังฉีดเซรุ่ม', sound: 'serum' } : { type: 'eat', label: 'กำลังกิน' };
}

/** Why nothing that a thing does would help now. A meal always does: it gives a bonus, too. */
function uselessNow(
  game: Game,
  { self }: Player,
  type: string,
  { heal: hp, infection, fatigue, hunger }: ItemDefinition,
): string | undefined {
  if (type === HORSE_PILL.item && horsePillEffect(self, game.clock())) return 'ยาม้ายังออกฤทธิ์อยู่';
  const { reduction = 0 } = own(ENERGY_DRINKS, type) ?? {};
  if (reduction && 1 - energyWalkingMultiplier(self, game.clock()) >= reduction) return 'ชูกำลังยังออกฤทธิ์อยู่';
  if (hunger) return undefined;
  const effects: [does: number | undefined, needed: boolean, refusal: string][] = [
    [hp, self.hp < self.maxHp, 'HP เต็มแล้ว'],
    [infection, self.infection > 0, 'ไม่มีเชื้อในร่างกาย'],
    [fatigue, self.fatigue > 0, 'ยังไม่เหนื่อย'],
  ];
  const present = effects.filter(([does]) => does);
  return present.some(([, needed]) => needed) ? undefined : present[0]?.[2];
}

export function finishConsuming(game: Game): void {
  for (const player of awake(game)) {
    const pending = player.self.pendingConsumable;
    if (!pending || pending.until > game.time) continue;
    player.self.pendingConsumable = null;
    const unit = unitOf(player.self, pending.itemId);
    if (!unit) continue;
    remove(player.self, [unit.id]);
    takeEffect(game, player, unit.type);
    const next = unitOf(player.self, player.consumesNext);
    if (next) consume(game, player, next);
  }
}

function takeEffect(game: Game, player: Player, type: string): void {
  const { self } = player;
  const now = game.time;
  const { heal: hp = 0, infection = 0, hunger = 0, fatigue = 0 } = ITEMS[type]!;
  // What was taken against an infection alone has no wound to tell of.
  if (hp && !(infection && self.hp >= self.maxHp)) dress(game, player, hp);
  self.infection = Math.max(0, self.infection - infection * (1 + gearStat(self, 'serumEffectPercent')));
  self.fatigue = Math.max(0, self.fatigue - fatigue);
  if (hunger) {
    self.hunger = Math.min(100, self.hunger + hunger);
    addBeneficialBuff(self, foodBuff(PORTABLE_MEAL, now, true), now);
  }
  const drink = own(ENERGY_DRINKS, type);
  if (drink?.reduction && drink.duration) {
    const { name, reduction: amount, duration } = drink;
    addBeneficialBuff(self, { source: 'energy', name, stat: 'fatigue', amount, duration, until: now + duration }, now);
  }
  if (type === HORSE_PILL.item) swallowPill(game, player);
  if (type === 'masteryPotionBasic') applyMasteryPotion(self, now);
}

/** Heals with a bandage, more for skilled medics. Health that was really restored gives role experience. */
function dress(game: Game, player: Player, base: number): void {
  const { self } = player;
  const low = self.hp < self.maxHp * RULES.lowHealth ? gearStat(self, 'criticalHealPercent') : 0;
  const skill = medicalProgression(self.skills.medical).healPercent;
  const luck = fortuneValue(player, 'itemHealPercent', game.time);
  const healed = heal(
    player,
    Math.round(base * (1 + skill + gearStat(self, 'healPercent') + groupBonus(player, 'medic') + low + luck)),
  );
  // Wounds dressed in a bed or on a seat teach nothing: they would have healed there by themselves.
  const atRest = !!self.resting && self.resting.phase !== 'walking';
  if (!atRest) awardSkillXp(self, 'medical', healed * (1 + gearStat(self, 'medicalXpPercent')), game.time);
  const text = `HP +${Math.round(healed)}`;
  tell(game, player, text, 'good', { pickups: [text], recovery: true });
}

function swallowPill(game: Game, { self }: Player): void {
  const stat = game.random() < 0.5 ? 'speed' : 'attack';
  const { durationMs: duration } = HORSE_PILL;
  const effect = { source: 'horsePill', name: ITEMS.horsePill!.name, stat, amount: HORSE_PILL[stat], duration };
  addBeneficialBuff(self, { ...effect, until: game.time + duration }, game.time);
}
