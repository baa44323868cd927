/*
 * Steps that tests share on top of a Trial: they move a player, walk up to something and talk to
 * it, or empty a place of enemies, by calling the simulation directly or by asking commands as a
 * player would.
 */
import { expect } from 'vitest';
import { placeOf } from './simulation/places.ts';
import { warp } from './simulation/moving/travel.ts';
import { wound } from './simulation/fighting/wounds.ts';
import type { Trial } from './trial.ts';

/** What the players of a trial do in several districts. */

const MINUTE = 60_000;

export function put({ game, player }: Trial, mapId: string, x: number, y: number, who = player): void {
  warp(game, who, { mapId, x, y });
  who.self.warpProtected = false;
}

/**
 * Asks once, then lets up to a minute of game time pass until the interaction has opened. The id
 * is the message if it never does.
 */
export function meet(trial: Trial, id: string, who = trial.player): void {
  trial.ask('interact', { target: id }, who);
  expect(
    trial.pass(MINUTE, () => who.self.interaction?.id === id),
    id,
  ).toBe(true);
}

/** Kills all enemies of the place. */
export function clear({ game, player }: Trial): void {
  const place = placeOf(game, player.self);
  // Loops over a copy, so that the list may change while enemies fall.
  for (const enemy of [...place.enemies]) if (enemy.body.hp > 0) wound(game, place, enemy, 1e6, player);
}
