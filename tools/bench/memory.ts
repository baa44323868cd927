import { readFileSync } from 'node:fs';
import { gearOf } from '../../client/renderer/bench/gear.ts';
import type { City } from '../../origin/city.ts';
import { enter, newcomer } from '../../origin/simulation/town/newcomer.ts';
import { warp } from '../../origin/simulation/moving/travel.ts';
import { DEFAULT_LOOK } from '../../shared/items/customization.ts';
import { nearestOpen } from '../../shared/world/world.ts';
import type { Bench } from '../bench.ts';
import { inCity, type Visit } from './kit/city.ts';

/** Megabytes that the page's process uses at phone size, pictures included. */
export interface PageMemory {
  town: number;
  crowd: number;
  districts: number;
}

const PHONE = [390, 844] as const;
const PATIENCE_MS = 120_000;
/** Time for the player's figure to be made from all sides, also on a busy machine. */
const SETTLE_MS = 20_000;
const COLLECTED_MS = 1000;
const LOOK_AROUND_MS = 3000;
const CROWD = 40;
const DISTRICTS = ['suanluang', 'onnut', 'phrakhanong', 'khlongtoei', 'street', 'port', 'shelter'];

let memory: Promise<PageMemory> | undefined;

/** Several rows use the result of one run. */
export const pageMemory = (): Promise<PageMemory> => (memory ??= inCity(PHONE, measure));

async function measure({ url, browser, visitor, city, playerId }: Visit): Promise<PageMemory> {
  const { game } = city;
  const page = await visitor.newPage();
  await page.goto(`${url}/play`);
  await page.locator('#connection-dot.online').waitFor({ timeout: PATIENCE_MS });
  await page.locator('#loading').waitFor({ state: 'hidden', timeout: PATIENCE_MS });
  const player = game.players.get(playerId)!;
  Object.assign(player.self, { introPending: false, introEscort: false, introQuestLock: false });
  /** A dead player would wake up in town, and the other districts would not be measured. */
  player.immortal = true;
  const devtools = await browser.newBrowserCDPSession();
  const own = await visitor.newCDPSession(page);
  const now = async (): Promise<number> => {
    await page.waitForTimeout(SETTLE_MS);
    /** Collects garbage first: what is still waiting for it differs by a hundred megabytes from run to run. */
    await own.send('HeapProfiler.collectGarbage');
    await page.waitForTimeout(COLLECTED_MS);
    const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
    return Math.max(...processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => ownMegabytes(id)));
  };

  const town = await now();
  for (const mapId of DISTRICTS) {
    warp(game, player, { mapId, x: 20, y: 20 });
    const cover = page.locator('[data-map-loading]');
    await cover.waitFor({ state: 'attached', timeout: PATIENCE_MS });
    await cover.waitFor({ state: 'detached', timeout: PATIENCE_MS });
    await page.waitForTimeout(LOOK_AROUND_MS);
  }
  const districts = await now();
  const leave = fillTown(city);
  const crowd = (await now()) / districts;
  leave();
  return { town, districts, crowd };
}

/** Brings players in gear to the player's side; the returned function removes them. */
function fillTown(city: City): () => void {
  const { game } = city;
  const people = Array.from({ length: CROWD }, (_, i) => {
    const person = newcomer('', `player${i}`, { ...DEFAULT_LOOK, gender: i % 2 ? 'female' : 'male' }, game.clock());
    const { x, y } = nearestOpen({ mapId: 'shelter', x: 16 + (i % 8), y: 16 + Math.floor(i / 8) })!;
    Object.assign(person.self, { introPending: false, mapId: 'shelter', x, y }, gearOf(i));
    return person;
  });
  const stay = (): void => people.forEach((person) => city.renew(`page of ${person.id}`, person));
  stay();
  for (const person of people) enter(game, person);
  const staying = setInterval(stay, 1000);
  return () => clearInterval(staying);
}

/** Memory that the process shares with no other, in megabytes. */
function ownMegabytes(id: number): number {
  const rows = readFileSync(`/proc/${id}/smaps_rollup`, 'utf8').matchAll(/^Private_(?:Clean|Dirty):\s+(\d+) kB$/gm);
  return [...rows].reduce((sum, [, size]) => sum + Number(size), 0) / 1024;
}

export default {
  what: 'the page’s own memory in town, at phone size',
  unit: 'MB',
  budget: 250,
  measure: async () => (await pageMemory()).town,
} satisfies Bench;
