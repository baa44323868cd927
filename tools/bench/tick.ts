import { createGame } from '../../origin/simulation/game.ts';
import { enter, newcomer } from '../../origin/simulation/town/newcomer.ts';
import { tick } from '../../origin/simulation/tick.ts';
import { Views } from '../../origin/simulation/view.ts';
import { deltaOf } from '../../origin/stream/delta.ts';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import { MAPS, SPAWNS, nearestOpen } from '../../shared/world/world.ts';
import type { Bench } from '../bench.ts';
import { timeOf } from './kit/clock.ts';

const TICK_MS = 100;
const WILD = [...new Set(SPAWNS.map(({ mapId }) => mapId))];

export default {
  what: 'one tick of the server: forty players in fights on every map with enemies, each told what changed',
  unit: `× ${TICK_MS} ms`,
  budget: 0.1,
  measure() {
    let now = 0;
    const game = createGame({ city: {}, players: {} }, () => now);
    const players = Array.from({ length: 40 }, (_, i) => {
      const player = newcomer('', `player${i}`, DEFAULT_LOOK, now);
      const map = MAPS[WILD[i % WILD.length]!]!;
      const { x, y } = nearestOpen({ mapId: map.id, x: map.width / 2, y: map.height / 2 })!;
      player.auto.enabled = true;
      // Makes them survive the whole measurement.
      const buffs = [{ stat: 'hp', amount: 200, until: Number.MAX_SAFE_INTEGER }];
      Object.assign(player.self, { introPending: false, mapId: map.id, x, y, buffs });
      enter(game, player);
      return player;
    });
    const views = new Views(game);
    let told = players.map((player) => views.of(player));
    const time = timeOf(() => {
      now += TICK_MS;
      for (const { self } of players) Object.assign(self, { hp: self.maxHp, infection: 0 });
      tick(game, now);
      views.refresh();
      told = players.map((player, i) => {
        const state = views.of(player);
        JSON.stringify(deltaOf(told[i] as never, state as never));
        return state;
      });
    });
    return time / TICK_MS;
  },
} satisfies Bench;
