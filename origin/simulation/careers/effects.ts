import type { MechanicParams, SpecializationMechanic } from '../../../shared/careers/survivor-builds.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { careerOf } from './career.ts';
import type { RunningEffect } from './record.ts';

/** Whether the enemy is no boss of any kind. */
export const ordinary = ({ body }: Enemy): boolean => !body.bossId && !body.dungeonBoss && !body.miniBoss;

/** The numbers of a specialization's mechanic, if the player has chosen it. */
export const mechanicOf = <Id extends keyof MechanicParams>(
  mechanic: Readonly<SpecializationMechanic> | null | undefined,
  id: Id,
): MechanicParams[Id] | undefined => (mechanic?.id === id ? (mechanic.params as MechanicParams[Id]) : undefined);

/** Starts an effect on a player; it replaces a running one of the same name. */
export function grant(player: Player, effect: RunningEffect): void {
  const career = careerOf(player);
  career.effects = [...career.effects.filter(({ name }) => name !== effect.name), effect];
}

export const running = (player: Player, name: string, now: number): RunningEffect | undefined =>
  careerOf(player).effects.find((effect) => effect.name === name && effect.until > now);

/** Uses up one charge of an effect, if there is one. */
export function spend(player: Player, name: string, now: number): RunningEffect | undefined {
  const effect = running(player, name, now);
  if (!effect) return undefined;
  const career = careerOf(player);
  career.effects = career.effects.filter((other) => other !== effect);
  if ((effect.charges ?? 1) > 1) career.effects.push({ ...effect, charges: effect.charges! - 1 });
  return effect;
}

/** Takes up to `wanted` from an effect that holds a limited amount; returns what it had. */
export function draw(player: Player, name: string, wanted: number, now: number): number {
  const effect = running(player, name, now);
  const drawn = Math.min(wanted, effect?.remaining ?? 0);
  if (!effect || drawn <= 0) return 0;
  const career = careerOf(player);
  career.effects = career.effects.filter((other) => other !== effect);
  if (effect.remaining! > drawn) career.effects.push({ ...effect, remaining: effect.remaining! - drawn });
  return drawn;
}

/**
 * Temporary weaknesses of an enemy: it takes more damage, has less armour against one blow, or is slower. With `alert`
 * it resists another interruption.
 */
export type Weakness = 'mark' | 'exposed' | 'open' | 'slow' | 'alert';

export function weaken({ body }: Enemy, type: Weakness, until: number, amount = 0): void {
  body.roleEffects = [...(body.roleEffects ?? []).filter((effect) => effect.type !== type), { type, until, amount }];
}

export function weakness({ body }: Enemy, type: Weakness, now: number): number | undefined {
  const effect = body.roleEffects?.find((other) => other.type === type && other.until > now);
  return effect?.amount;
}

/** Factor for the damage that the enemy takes from every blow. */
export const exposure = (enemy: Enemy, now: number): number =>
  1 + (weakness(enemy, 'mark', now) ?? 0) + (weakness(enemy, 'exposed', now) ?? 0);

/** The share of armour that this blow ignores; the weakness is used up by it. */
export function armorOpening(enemy: Enemy, now: number): number {
  const opening = weakness(enemy, 'open', now) ?? 0;
  if (opening) enemy.body.roleEffects = enemy.body.roleEffects!.filter(({ type }) => type !== 'open');
  return opening;
}

export const enemyPace = (enemy: Enemy, now: number): number => 1 - (weakness(enemy, 'slow', now) ?? 0);

/** Whether an enemy's wind-up can still be interrupted. Bosses can't be. */
export const canBeStopped = (enemy: Enemy, now: number): boolean => {
  const { action, bossId, dungeonBoss } = enemy.body;
  const windingUp = !!action && !action.resolved && (action.strikeAt ?? 0) > now;
  return windingUp && !bossId && !dungeonBoss && weakness(enemy, 'alert', now) === undefined;
};

/** Interrupts an enemy for a moment. For a while afterwards it resists. */
export function stop(enemy: Enemy, now: number, ms: number, resistanceMs: number): void {
  const { body } = enemy;
  const until = now + ms;
  body.action = { type: 'stagger', at: now, until, resolved: true };
  body.tacticalStaggerUntil = until;
  body.walking = false;
  enemy.strikesAt = Math.max(enemy.strikesAt, until);
  weaken(enemy, 'alert', now + resistanceMs);
}

/** Bonuses of the player's next blow from skills used just before; power as a share of 1. */
export function nextBlow(game: Game, player: Player): { power: number; critical: boolean } {
  const now = game.clock();
  const prepared = ['precision', 'dodgePrecisionHit', 'feintCounter'].flatMap((name) => spend(player, name, now) ?? []);
  return {
    power: prepared.reduce((sum, { amount = 0 }) => sum + amount, 0),
    critical: prepared.some(({ name }) => name === 'precision'),
  };
}
