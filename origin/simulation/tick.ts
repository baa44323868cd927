/*
 * Advances the simulation by one step: `tick` sets the game's time and then runs each system once,
 * in a fixed order. The systems work on the same `Game`, so a later one sees what earlier ones
 * changed in the same tick, and moving an entry changes what it finds. The last one drops crafts
 * and events that have grown old.
 */
import { countPlayTime } from '../administration/play-time.ts';
import { liveActivities } from './town/activities.ts';
import { liveFighters } from './fighting/auto.ts';
import { liveBodies } from './bodies.ts';
import { liveCampaign } from './town/campaign.ts';
import { liveCanal } from './town/canal.ts';
import { liveCareers } from './careers/live.ts';
import { finishConsuming } from './goods/consumables.ts';
import { wakeTheDead } from './fighting/death.ts';
import { liveDungeons } from './dungeon/live.ts';
import { liveEnemies } from './fighting/enemies.ts';
import { refigureEverybody } from './figures.ts';
import { liveReloads } from './fighting/fight.ts';
import { liveNewcomers } from './moving/escort.ts';
import { liveFishing } from './town/fishing.ts';
import type { Game } from './game.ts';
import { liveVehicles } from './garage/garage.ts';
import { liveGuards } from './fighting/guards.ts';
import { liveLifts } from './moving/lift.ts';
import { closeMarketNotices } from './goods/market.ts';
import { clearPiles, showLoot } from './goods/piles.ts';
import { livePets } from './pets/companions.ts';
import { gather } from './places.ts';
import { liveSociety } from './social/live.ts';
import { liveTaxis } from './moving/taxi.ts';
import { liveTownspeople } from './town/townspeople.ts';
import { liveTrades } from './goods/trades.ts';
import { walkEverybody } from './moving/walking.ts';

/** Everything that runs in a tick, in this order; each gets the milliseconds since the last one. */
const SYSTEMS: readonly ((game: Game, ms: number) => void)[] = [
  gather,
  liveSociety,
  liveNewcomers,
  walkEverybody,
  liveTaxis,
  liveFighters,
  liveReloads,
  liveActivities,
  liveFishing,
  finishConsuming,
  liveCareers,
  liveCanal,
  liveLifts,
  liveCampaign,
  liveDungeons,
  liveGuards,
  liveEnemies,
  livePets,
  liveBodies,
  wakeTheDead,
  liveVehicles,
  refigureEverybody,
  liveTownspeople,
  clearPiles,
  showLoot,
  liveTrades,
  closeMarketNotices,
  countPlayTime,
  forgetEvents,
];

/** How long events are kept; pages show those of the last second. */
const EVENT_MS = 1200;

export function tick(game: Game, now: number): void {
  // The difference has to be taken before the time is overwritten, or it would be zero. All
  // systems then read the same new `game.time`.
  const ms = now - game.time;
  game.time = now;
  for (const live of SYSTEMS) live(game, ms);
}

const CRAFT_MS = 20_000;

function forgetEvents(game: Game): void {
  // Drops just the first craft in a tick. If several expire together, the others follow one by one
  // in the next ticks.
  if (game.crafts.some(({ at }) => game.time - at > CRAFT_MS)) game.crafts = game.crafts.slice(1);
  if (game.events.some(({ at }) => game.time - at > EVENT_MS)) {
    // Runs only if something has expired, so in other ticks the list stays the same array. An
    // event of exactly 1200 ms is still kept.
    game.events = game.events.filter(({ at }) => game.time - at <= EVENT_MS);
  }
}
