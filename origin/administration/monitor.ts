import { cpus, freemem, loadavg, totalmem } from 'node:os';
import type { Game } from '../simulation/game.ts';

/** Load of the server and its machine at one moment; a value that could not be measured is missing. */
export interface MonitorSample {
  at: number;
  online: number;
  ping?: number;
  cpu?: number;
  ram: number;
  load1: number;
}

const EVERY_MS = 60_000;
const KEPT = 24 * 60;

export const samplesOf = ({ city }: Game): readonly MonitorSample[] => (city.samples ??= []);

/** Takes a sample every minute; call the returned function to stop. */
export function monitor(game: Game, url: string): () => void {
  let before = processorTime();

  async function look(): Promise<void> {
    const now = processorTime();
    const all = now.all - before.all;
    const cpu = all > 0 ? (100 * (now.busy - before.busy)) / all : undefined;
    before = now;
    const ping = await ownPing(url);
    const ram = 100 * (1 - freemem() / totalmem());
    const sample = { at: game.clock(), online: game.players.size, ping, cpu, ram, load1: loadavg()[0]! };
    game.city.samples = [...samplesOf(game), sample].slice(-KEPT);
  }

  void look();
  const timer = setInterval(() => void look(), EVERY_MS);
  return () => clearInterval(timer);
}

function processorTime(): { busy: number; all: number } {
  const times = cpus().map(({ times: each }) => each);
  const all = times.flatMap((each) => Object.values(each)).reduce((sum, ms) => sum + ms, 0);
  return { all, busy: all - times.reduce((sum, { idle }) => sum + idle, 0) };
}

/** How long a request to this server takes on this machine: the player's network is not part of it. */
async function ownPing(url: string): Promise<number | undefined> {
  const start = performance.now();
  try {
    await (await fetch(`${url}/api/ping`)).json();
    return performance.now() - start;
  } catch {
    return undefined;
  }
}
