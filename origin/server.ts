import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Entrance } from './access.ts';
import { Accounts } from './accounts/accounts.ts';
import { monitor } from './administration/monitor.ts';
import { postponeRestart, restartIsDue } from './administration/restart.ts';
import { City } from './city.ts';
import { cityClock } from './clock.ts';
import { sendJson, type Exchange } from './http/exchange.ts';
import { routeFinder } from './http/find-route.ts';
import { Refusal } from './http/refusal.ts';
import { serveFiles } from './http/static-files.ts';
import { lockState } from './lock.ts';
import type { PaymentMethod } from './payments/orders.ts';
import { routes } from './routes.ts';
import { clockIsProved } from './simulation/game.ts';
import { Store } from './store.ts';

export interface OriginOptions {
  /** The folder of the built site. */
  site: string;
  /** The file that keeps accounts and characters. */
  state: string;
  /** The port to listen on; 0 takes any free one. */
  port?: number;
  /** Accounts that may use the tools of an administrator, by username. */
  admins?: readonly string[];
  /** Who may enter the city; everybody if not given. */
  entrance?: Entrance;
  /** Whether all players open the road out of the port together, by repairing the crane. */
  sharedRoad?: boolean;
  /** The payment method that the diamond shop shows; no real money moves. */
  payments?: PaymentMethod;
  /** Closes the server and opens it anew. Without it administrators can't schedule a restart. */
  restart?: () => void;
}

export interface Origin {
  url: string;
  city: City;
  save(): Promise<void>;
  close(): Promise<void>;
}

const SAVE_MS = 2000;
/** While nobody plays, the file is saved only to record when the city last ran. */
const IDLE_SAVE_MS = 300_000;
const KEPT_OPEN_MS = 30_000;
const RESTART_CHECK_MS = 250;
const NOT_FOUND = 'ไม่พบหน้านี้';
const FOREIGN = 'คำขอนี้มาจากเว็บไซต์อื่น';
const FAILED = 'เซิร์ฟเวอร์ขัดข้อง กรุณาลองอีกครั้ง';

/** Starts the game's server: the site's files, accounts and the city. Only one server may use a state file. */
export async function startOrigin(options: OriginOptions): Promise<Origin> {
  const lock = await lockState(options.state);
  try {
    const origin = await open(options);
    lock.announce(origin.url);
    return { ...origin, close: () => origin.close().finally(lock.release) };
  } catch (error) {
    lock.release();
    throw error;
  }
}

async function open({
  site,
  state,
  port = 0,
  admins = [],
  entrance = { access: 'open', whitelist: [] },
  sharedRoad = false,
  payments = 'qr',
  restart,
}: OriginOptions): Promise<Origin> {
  const store = new Store(state);
  const clock = cityClock();
  const city = new City(store.state, clock.now, () => {
    const ms = clock.correct();
    if (ms) accounts.jump(ms);
    return ms;
  });
  city.game.sharedRoad = sharedRoad;
  const accounts = new Accounts(store.state, ({ players }) => city.disconnect(players), clock.now);
  // Sessions don't run out while the server is closed.
  if (store.state.time) accounts.jump(city.game.time - store.state.time);
  const find = routeFinder(routes({ store, accounts, city, admins, entrance, payments, restarts: !!restart }));
  const serveFile = serveFiles(site);

  async function answer(request: IncomingMessage, reply: ServerResponse): Promise<void> {
    const address = `http://localhost${request.url}`;
    if (!URL.canParse(address)) throw new Refusal(404, NOT_FOUND);
    const url = new URL(address);
    const { pathname } = url;
    const found = find(`${request.method} ${pathname}`);
    const exchange = { request, reply, url, parts: found?.parts ?? [] };
    if (!found) {
      if (!pathname.startsWith('/api/') && ((await serveFile(exchange)) || (await showWayBack(exchange)))) return;
      throw new Refusal(404, NOT_FOUND);
    }
    if (request.method !== 'GET') refuseForeign(request);
    const value = await found.route(exchange);
    if (value !== undefined) sendJson(exchange, value);
  }

  /** A mistyped address gets a page with a way back; missing scripts and pictures get a short refusal. */
  async function showWayBack(exchange: Exchange): Promise<boolean> {
    if (!exchange.request.headers.accept?.includes('text/html')) return false;
    return serveFile({ ...exchange, url: new URL('/not-found', exchange.url) }, 404);
  }

  const server = createServer((request, reply) => {
    answer(request, reply).catch((error: unknown) => {
      // Whoever broke off in the middle of an upload hears no answer.
      if (error === request.errored) return;
      const known = error instanceof Refusal;
      if (!known) console.error(`${request.method} ${request.url} failed:`, error);
      if (reply.headersSent) return reply.destroy();
      const { status, message, code } = known ? error : new Refusal(500, FAILED);
      // Reads and drops the rest of the request, as browsers read the answer only after sending everything.
      request.resume();
      sendJson({ reply }, { ok: false, error: message, code }, status);
    });
  });

  // Pages ask every few seconds: a connection closed just as the next request leaves would lose it.
  server.keepAliveTimeout = KEPT_OPEN_MS;
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  city.start();
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const save = (): Promise<void> => {
    const { players, time } = city.game;
    if (players.size || Math.abs(time - (store.state.time ?? 0)) > IDLE_SAVE_MS) store.state.time = time;
    return store.save();
  };
  const saving = setInterval(() => {
    if (clockIsProved(city.game)) accounts.expire();
    void save().catch(reportSave);
  }, SAVE_MS);
  const saveNow = (): Promise<void> => {
    store.state.time = city.game.time;
    return store.save();
  };
  let isLeaving = false;
  /** Restarts when it is time, and the city saved: what can't be saved would be lost. */
  const leave = async (): Promise<void> => {
    if (!restart || isLeaving || !restartIsDue(city.game)) return;
    isLeaving = true;
    try {
      await saveNow();
      restart();
    } catch (error) {
      reportSave(error);
      postponeRestart(city.game);
      isLeaving = false;
    }
  };
  const restarting = setInterval(() => void leave(), RESTART_CHECK_MS);
  const stopMonitor = monitor(city.game, url);

  return {
    url,
    city,
    save: saveNow,
    async close() {
      for (const timer of [saving, restarting]) clearInterval(timer);
      stopMonitor();
      city.stop();
      server.close();
      server.closeAllConnections();
      store.state.time = city.game.time;
      await store.close();
    },
  };
}

/** Refuses requests from other sites, which could act in the player's name. */
function refuseForeign({ headers }: IncomingMessage): void {
  if (headers.origin && !headers.origin.endsWith(`//${headers.host}`)) throw new Refusal(403, FOREIGN);
}

const reportSave = (error: unknown): void => console.error('The state could not be saved:', error);
