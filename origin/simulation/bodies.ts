import { energyWalkingMultiplier } from '../../shared/body/energy-drinks.ts';
import { walkingFatigueCost } from '../../shared/body/fatigue.ts';
import { horsePillEffect } from '../../shared/body/pharmacy.ts';
import { SITTING_REST } from '../../shared/body/sitting-rest.ts';
import { sprintFatigueMultiplier } from '../../shared/body/sprint-rules.ts';
import { awardWalkingDodge } from '../../shared/dungeon/dodge-mastery.ts';
import { RULES } from '../../shared/items/rules.ts';
import { fortuneView } from '../../shared/town/fortune.ts';
import type { Buff } from '../../shared/types/self.ts';
import { walkingEase } from './careers/career.ts';
import { spend } from './careers/effects.ts';
import { die } from './fighting/death.ts';
import { effect, gearStat } from './figures.ts';
import { awake, type Game, type Player } from './game.ts';
import { arrive } from './moving/arrival.ts';
import { groupBonus } from './social/groups.ts';
import { happen } from './tell.ts';

/** Fatigue that a minute of standing still takes off. */
const REST_PER_MINUTE = 6;
const MINUTE = 60_000;

/** What time does to players: effects end, wounds heal, fatigue passes. */
export function liveBodies(game: Game, ms: number): void {
  for (const player of game.players.values()) if (player.protectedUntil <= game.time) arrive(player, game.time);
  for (const player of awake(game)) {
    const { self } = player;
    for (const buff of self.buffs) if (buff.interval && !self.dead) suffer(game, player, buff);
    if (self.buffs.some(({ until = 0 }) => until <= game.time)) {
      self.buffs = self.buffs.filter(({ until = 0 }) => until > game.time);
    }
    self.horsePillEffect = horsePillEffect(self, game.time);
    self.fortune = { ...fortuneView(player, game.time) };
    if (self.dead) continue;
    const sitting = self.resting?.phase === 'sitting';
    heal(
      player,
      (effect(self, 'regen') * ms) / 1000 +
        (sitting ? (SITTING_REST.hpPerMinute * (1 + groupBonus(player, 'medic')) * ms) / MINUTE : 0),
    );
    const pace =
      (sitting ? SITTING_REST.fatiguePerMinute : REST_PER_MINUTE) * (1 + gearStat(self, 'fatigueRecoveryPercent'));
    if (game.time - player.exertedAt >= RULES.fatigueRecoveryDelayMs)
      self.fatigue = Math.max(0, self.fatigue - (pace * ms) / MINUTE);
  }
}

export function heal({ self }: Player, hp: number): number {
  const healed = Math.max(0, Math.min(hp, self.maxHp - self.hp));
  self.hp += healed;
  return healed;
}

/** Applies bleeding and poison at their intervals. Armour doesn't protect from them. */
function suffer(game: Game, player: Player, buff: Buff): void {
  const { self } = player;
  const { interval = 0, damage = 0, remaining = 0, until = 0 } = buff;
  if (remaining <= 0 || until - game.time > (remaining - 1) * interval) return;
  buff.remaining = remaining - 1;
  const eased = spend(player, 'cleanseDotImmunity', game.time)?.amount ?? 0;
  const taken = Math.min(self.hp, damage * (1 - eased));
  self.hp -= taken;
  happen(game, 'hit', self, {
    source: 'enemy',
    target: player.id,
    targetKind: 'player',
    damage: taken,
    skill: String(buff.kind),
  });
  if (!self.hp) die(game, player);
}

/** Fatigue and endurance experience for walking this many tiles. */
export function tire(player: Player, tiles: number, ms: number, now: number): void {
  const { self } = player;
  if (!(tiles > 0)) return;
  player.exertedAt = now;
  const cost = walkingFatigueCost(tiles, self.skills.fitness, gearStat(self, 'fatigueDrainPercent'));
  self.fatigue = Math.min(
    100,
    self.fatigue + cost * walkingEase(player) * sprintFatigueMultiplier(self) * energyWalkingMultiplier(self, now),
  );
  const appetite = tiles * RULES.hungerWalkPerTile * (1 - groupBonus(player, 'supplies'));
  self.hunger = Math.max(0, self.hunger - appetite);
  awardWalkingDodge(self, tiles, ms / 1000, false, self.movement.speed, undefined, now);
}
