import type { SpecializationMechanic } from '../../../shared/careers/survivor-builds.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { careerOf } from './career.ts';
import type { RunningEffect } from './record.ts';

/** The numbers of a specialization's mechanic, for those who have chosen it. */
export const mechanicOf = (
  mechanic: Readonly<SpecializationMechanic> | null | undefined,
  id: string,
): Record<string, number> | undefined =>
  mechanic?.id === id ? (mechanic.params as Record<string, number>) : undefined;

/** Puts an effect on somebody; a newer one of its name takes its place. */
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

/** Draws so much from an effect that holds a limited amount, and gives what it had. */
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
 * What can be wrong with an enemy: easier to hurt, its armour open to one blow, slower, or on its guard against a
 * second interruption.
 */
export type Weakness = 'mark' | 'exposed' | 'open' | 'slow' | 'alert';

export function weaken({ body }: Enemy, type: Weakness, until: number, amount = 0): void {
  body.roleEffects = [...(body.roleEffects ?? []).filter((effect) => effect.type !== type), { type, until, amount }];
}

export function weakness({ body }: Enemy, type: Weakness, now: number): number | undefined {
  const effect = body.roleEffects?.find((other) => other.type === type && other.until > now);
  return effect?.amount;
}

/** How much more an enemy suffers from every blow. */
export const exposure = (enemy: Enemy, now: number): number =>
  1 + (weakness(enemy, 'mark', now) ?? 0) + (weakness(enemy, 'exposed', now) ?? 0);

/** The part of an enemy's armour that this blow passes; it closes behind it. */
export function armorOpening(enemy: Enemy, now: number): number {
  const opening = weakness(enemy, 'open', now) ?? 0;
  if (opening) enemy.body.roleEffects = enemy.body.roleEffects!.filter(({ type }) => type !== 'open');
  return opening;
}

export const enemyPace = (enemy: Enemy, now: number): number => 1 - (weakness(enemy, 'slow', now) ?? 0);

/** A wind-up that can still be stopped. Bosses go through with theirs. */
export const canBeStopped = (enemy: Enemy, now: number): boolean => {
  const { action, bossId, dungeonBoss } = enemy.body;
  const windingUp = !!action && !action.resolved && (action.strikeAt ?? 0) > now;
  return windingUp && !bossId && !dungeonBoss && weakness(enemy, 'alert', now) === undefined;
};

/** Stops an enemy in its tracks for a moment. For a while it can't be caught like this again. */
export function stop(enemy: Enemy, now: number, ms: number, resistanceMs: number): void {
  const { body } = enemy;
  const until = now + ms;
  body.action = { type: 'stagger', at: now, until, resolved: true };
  body.tacticalStaggerUntil = until;
  body.walking = false;
  enemy.strikesAt = Math.max(enemy.strikesAt, until);
  weaken(enemy, 'alert', now + resistanceMs);
}

/** What the next blow of a player gains by what they did just before, as a share of one. */
export function nextBlow(game: Game, player: Player): { power: number; critical: boolean } {
  const now = game.clock();
  const prepared = ['precision', 'dodgePrecisionHit', 'feintCounter'].flatMap((name) => spend(player, name, now) ?? []);
  return {
    power: prepared.reduce((sum, { amount = 0 }) => sum + amount, 0),
    critical: prepared.some(({ name }) => name === 'precision'),
  };
}
