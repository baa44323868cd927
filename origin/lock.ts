import { createHash } from 'node:crypto';
import { mkdirSync, realpathSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { basename, dirname, join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

/** Another server has opened this state file. */
export class AlreadyOpen extends Error {
  /** Address of the other server, if it told one. */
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
  /** Tells other starters where this game answers; they wait until then. */
  announce(url: string | typeof SOON): void;
  release(): void;
}

/** Announced instead of an address while the game is still being prepared. */
export const SOON = 'soon';

/** First port of the range, which lies below those that systems use for outgoing connections. */
const FIRST_PORT = 12_000;
const PORTS = 20_000;
/** How many ports are tried: another program may already use one. */
const DOORS = 3;
const TRIES = 4;
const TRY_AGAIN_MS = 50;
const PATIENCE_MS = 5000;

/**
 * Sees to it that only one server opens a state file, by holding ports whose numbers follow from the file's path: the
 * system frees them when the program ends, however it ends. They are taken in order, so that of two servers that start
 * at once one always wins.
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

/** Takes one port, unless another program has it. */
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

/** The address that the holder of this state announces; undefined if it closes, or is another program. */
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
