import { countPlayTime } from '../administration/play-time.ts';
import { liveActivities } from './activities.ts';
import { liveFighters } from './auto.ts';
import { liveBodies } from './bodies.ts';
import { liveCampaign } from './campaign.ts';
import { liveCanal } from './canal.ts';
import { liveCareers } from './careers/live.ts';
import { finishConsuming } from './consumables.ts';
import { wakeTheDead } from './death.ts';
import { liveDungeons } from './dungeon/live.ts';
import { liveEnemies } from './enemies.ts';
import { refigureEverybody } from './figures.ts';
import { liveReloads } from './fight.ts';
import { liveNewcomers } from './escort.ts';
import { liveFishing } from './fishing.ts';
import type { Game } from './game.ts';
import { liveVehicles } from './garage/garage.ts';
import { liveGuards } from './guards.ts';
import { liveLifts } from './lift.ts';
import { closeMarketNotices } from './market.ts';
import { clearPiles, showLoot } from './piles.ts';
import { livePets } from './pets/companions.ts';
import { gather } from './places.ts';
import { liveSociety } from './social/live.ts';
import { liveTaxis } from './taxi.ts';
import { liveTownspeople } from './townspeople.ts';
import { liveTrades } from './trades.ts';
import { walkEverybody } from './walking.ts';

/** What lives in the city, in the order in which it moves; each gets the milliseconds gone by. */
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

/** Pages draw and sound what is younger than a second. */
const EVENT_MS = 1200;

export function tick(game: Game, now: number): void {
  const ms = now - game.time;
  game.time = now;
  for (const live of SYSTEMS) live(game, ms);
}

const CRAFT_MS = 20_000;

function forgetEvents(game: Game): void {
  if (game.crafts.some(({ at }) => game.time - at > CRAFT_MS)) game.crafts = game.crafts.slice(1);
  if (game.events.some(({ at }) => game.time - at > EVENT_MS)) {
    game.events = game.events.filter(({ at }) => game.time - at <= EVENT_MS);
  }
}
