import { createHash } from 'node:crypto';
import { mkdirSync, realpathSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { basename, dirname, join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

/** Another server has that state. */
export class AlreadyOpen extends Error {
  /** Where it answers, if it says so. */
  readonly url: string | undefined;

  constructor(port: number, url?: string) {
    super(
      url
        ? `The game already runs here: ${url}/play`
        : `The game is already being started here. If it isn't, end the program that holds port ${port}.`,
    );
    this.url = url;
  }
}

export interface Lock {
  /** Tells whoever comes next where the game answers; until then they wait. */
  announce(url: string | typeof SOON): void;
  release(): void;
}

/** Said in place of an address by whoever only prepares the game. */
export const SOON = 'soon';

/** Below what systems hand out to outgoing connections. */
const FIRST_PORT = 12_000;
const PORTS = 20_000;
/** If another program sits on one, the next ones still serve. */
const DOORS = 3;
const TRIES = 4;
const TRY_AGAIN_MS = 50;
const PATIENCE_MS = 5000;

/**
 * Sees to it that one server alone has a state file. It holds ports whose numbers follow from the file's path, as
 * those are free again the moment their program is gone, however it ended. They are taken in order, so that of two
 * who come at once one always wins.
 */
export async function lockState(path: string): Promise<Lock> {
  mkdirSync(dirname(path), { recursive: true });
  const place = join(realpathSync.native(dirname(path)), basename(path));
  const name = createHash('sha256').update(place).digest('hex');
  const first = FIRST_PORT + (parseInt(name.slice(0, 8), 16) % PORTS);

  let announce = (_: string): void => {};
  const announced = new Promise<string>((resolve) => (announce = resolve));
  const held: Server[] = [];
  const release = (): void => {
    for (const door of held) {
      door.close();
      door.closeAllConnections();
    }
  };
  try {
    for (let port = first; port < first + DOORS; port += 1) {
      const door = await take(port, name, announced);
      if (door) held.push(door);
    }
    if (!held.length) throw new Error(`Ports ${first} to ${first + DOORS - 1} are taken; the game needs one of them.`);
  } catch (error) {
    release();
    throw error;
  }
  return { announce, release };
}

/** Opens one door, unless it is another program's. */
async function take(port: number, name: string, announced: Promise<string>): Promise<Server | undefined> {
  for (let left = TRIES; left > 0; left -= 1) {
    const door = createServer(async ({ url }, reply) => {
      reply.setHeader('Connection', 'close');
      if (url === `/${name}`) reply.end(await announced);
      else reply.writeHead(404).end();
    });
    const free = await new Promise<boolean>((resolve) => {
      door.once('error', () => resolve(false));
      door.listen(port, '127.0.0.1', () => resolve(true));
    });
    if (free) return door;
    const said = await holderOf(port, name);
    if (said) throw new AlreadyOpen(port, said === SOON ? undefined : said);
    await pause(TRY_AGAIN_MS);
  }
  return undefined;
}

/** What the holder of this state says of its address; nothing if it is another program's, or closes just now. */
async function holderOf(port: number, name: string): Promise<string | undefined> {
  try {
    const reply = await fetch(`http://127.0.0.1:${port}/${name}`, { signal: AbortSignal.timeout(PATIENCE_MS) });
    const said = await reply.text();
    return reply.ok && (said === SOON || /^http:\/\/127\.0\.0\.1:\d+$/.test(said)) ? said : undefined;
  } catch (error) {
    if ((error as Error).name === 'TimeoutError') throw new AlreadyOpen(port);
    return undefined;
  }
}
