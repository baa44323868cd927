import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import type { CommandResult, CommandType, Fields } from '../shared/types/commands.ts';
import { carryOut } from './commands/index.ts';
import { createGame, type Game, type Player } from './simulation/game.ts';
import { arrive } from './simulation/moving/arrival.ts';
import { jump } from './simulation/standstill.ts';
import { enter, newcomer } from './simulation/town/newcomer.ts';
import { tick } from './simulation/tick.ts';

/** Noon in Bangkok on 7 October 2026, when it is day in the city. */
export const NOON = Date.UTC(2026, 9, 7, 5);

const TICK_MS = 100;

/** A city without pages for tests, which control its time and its random numbers. */
export interface Trial {
  game: Game;
  player: Player;
  join(name: string): Player;
  ask<Type extends CommandType>(type: Type, fields?: Fields<Type> & { id?: string }, who?: Player): CommandResult;
  /** Lets time pass, at most until a condition holds; says whether it did. */
  pass(ms: number, until?: () => boolean): boolean;
  /** Sets the clock of the city's machine. */
  setClock(ms: number): void;
}

export function startTrial(random: () => number = dice(1)): Trial {
  let now = NOON;
  let asked = 0;
  const players: Record<string, Player> = {};
  const game = createGame({ city: {}, players }, () => now, random);

  const join = (name: string): Player => {
    const player = newcomer(name, name, DEFAULT_LOOK, now);
    player.self.introPending = false;
    players[player.id] = player;
    enter(game, player);
    arrive(player, now);
    return player;
  };
  const player = join('มะลิ');

  return {
    game,
    player,
    join,
    ask: (type, fields, who = player) => {
      const envelope = { id: `${(asked += 1)}`, mapId: who.self.mapId, outdoorChannel: 1, type, returnState: false };
      return carryOut(game, who, { ...envelope, ...fields });
    },
    pass: (ms, until = () => false) => {
      for (let left = ms; left > 0; left -= TICK_MS) {
        if (until()) return true;
        tick(game, (now += TICK_MS));
      }
      return until();
    },
    setClock: (ms) => {
      now += ms;
      jump(game, ms);
    },
  };
}

/** Random numbers that are the same in every run. */
export function dice(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
