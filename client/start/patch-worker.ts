import { GONE, GamePatchEngine, type PatchCheck, type Revision } from './patch-engine.ts';
import { PAGE_REVISION } from './page-worker.ts';
import { GamePatchOperations } from './patch-operations.ts';

/** What a page learns from a check, about itself too. */
export interface PageCheck extends PatchCheck {
  /** The page already runs the active revision. */
  current: boolean;
  /** The revision that the page runs, for the workers that it starts. */
  revision: string | undefined;
}

/** What the worker uses of its platform; the page's type library doesn't describe it. */
export interface WorkerScope {
  location: { origin: string };
  caches: CacheStorage;
  fetch: typeof fetch;
  clients: {
    claim(): Promise<void>;
    get(id: string): Promise<PageClient | undefined>;
    matchAll(options: { type: 'all'; includeUncontrolled: true }): Promise<readonly PageClient[]>;
    matchAll(options: { type: 'window'; includeUncontrolled: true }): Promise<readonly WindowClient[]>;
  };
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', listener: (event: LastingEvent) => void): void;
  addEventListener(type: 'message', listener: (event: ActionEvent) => void): void;
  addEventListener(type: 'fetch', listener: (event: RequestEvent) => void): void;
}

/** A window, or a worker that one started. */
interface PageClient {
  id: string;
  url: string;
  type: string;
}

interface WindowClient extends PageClient {
  postMessage(message: unknown): void;
  navigate(url: string): Promise<unknown>;
}

interface LastingEvent {
  waitUntil(work: Promise<unknown>): void;
}

interface ActionEvent extends LastingEvent {
  data: { action?: string } | null;
  ports: readonly MessagePort[];
  source: { id?: string } | null;
}

interface RequestEvent extends LastingEvent {
  request: Request;
  clientId: string;
  resultingClientId: string;
  respondWith(reply: Promise<Response>): void;
}

/** Always from the network, so that a page never starts through an old gate. */
const STARTUP_PATHS = new Set([
  '/app.js',
  '/game-entry.js',
  '/game-start-gate.js',
  '/game-patch-client.js',
  '/game-patch-page.js',
  '/game-update-bootstrap.js',
  '/game-patch.css',
  '/game-update-bootstrap.css',
]);
const SERVER_PATHS = /^\/(api|game|__vsp_patch__)\//;
/** What lies under such an address never changes, so that the browser's own copy is as good as the server's. */
const NAMED_BY_DIGEST = /\/chunks\/|[?&](v=[\da-f]{12}|sha256=)/;
const GAME_PAGES = new Set(['/', '/play', '/index.html']);
/** The pages that pass the gate, which brings document and code together before the first script runs. */
const GATED_PAGE = /^\/play(\.html|\/)?$/;

/**
 * Serves the game from one verified revision of the code. A page keeps the revision that it started with until it
 * loads anew, so it never mixes the files of two; a page without a gate takes its files from where its document
 * comes from.
 */
export function runPatchWorker(scope: WorkerScope, key: string): void {
  const { origin } = scope.location;
  const pins = new Map<string, Revision | undefined>();
  let disabled = false;

  const engine = new GamePatchEngine({
    origin,
    key,
    caches: scope.caches,
    fetch: scope.fetch,
    report: (progress) => operations.report(progress),
  });
  const operations = new GamePatchOperations(engine, pinOpenPages);
  const ready = engine.init().then(
    () => {},
    () => {
      disabled = true;
    },
  );

  scope.addEventListener('install', (event) => event.waitUntil(scope.skipWaiting()));
  scope.addEventListener('activate', (event) => event.waitUntil(takeOver()));
  scope.addEventListener('message', (event) => {
    if (event.data?.action === 'takeOver') return void scope.skipWaiting();
    const port = event.ports[0];
    const pageId = event.source?.id;
    if (port && pageId) event.waitUntil(answer(event.data?.action, pageId, port));
  });
  scope.addEventListener('fetch', (event) => {
    const { request } = event;
    const { origin: asked, pathname } = new URL(request.url);
    if (asked !== origin || request.method !== 'GET' || SERVER_PATHS.test(pathname)) return;
    if (STARTUP_PATHS.has(pathname)) event.respondWith(scope.fetch(request, { cache: 'no-store' }));
    else if (request.mode === 'navigate') event.respondWith(openPage(event));
    else event.respondWith(serve(event));
  });

  async function takeOver(): Promise<void> {
    await ready;
    // On a first install the page is already at the gate.
    const unknown = engine.active ? await pagesWithoutRecord() : [];
    await scope.clients.claim();
    // Never awaited: the browser holds the reload back until this worker is active.
    for (const page of unknown) page.navigate(page.url).catch(() => {});
  }

  /** Game pages of a client that kept no records re-enter through the gate; all others play on with their revision. */
  async function pagesWithoutRecord(): Promise<WindowClient[]> {
    const found: WindowClient[] = [];
    for (const page of await windows()) {
      if (!GAME_PAGES.has(new URL(page.url).pathname)) continue;
      if (!(await engine.readMeta(`binding/${page.id}`).catch(() => undefined))) found.push(page);
    }
    return found;
  }

  async function answer(action: string | undefined, pageId: string, port: MessagePort): Promise<void> {
    try {
      await ready;
      port.postMessage({ type: 'result', value: await perform(action, pageId, port) });
    } catch (error) {
      const { name, message } = error instanceof Error ? error : new Error(String(error));
      port.postMessage({ type: 'error', error: message, name });
    }
  }

  async function perform(action: string | undefined, pageId: string, port: MessagePort): Promise<unknown> {
    if (disabled) throw new Error('Patch cache unavailable');
    switch (action) {
      case 'status':
        return engine.status();
      case 'check':
        return checkFor(pageId);
      case 'pause':
        engine.pause();
        return engine.status();
      case 'apply':
        return operations.apply((value) => port.postMessage({ type: 'progress', value }));
      default:
        throw new Error('Unknown patch action');
    }
  }

  /** Another window may have changed the revision since this page was loaded, and a hard reload goes past the worker. */
  async function checkFor(pageId: string): Promise<PageCheck> {
    const found = await operations.check();
    await scope.clients.claim();
    const revision = (await bound(pageId))?.channel.manifest.sha256;
    return { ...found, revision, current: revision === engine.active?.channel.manifest.sha256 };
  }

  async function openPage({ request, resultingClientId }: RequestEvent): Promise<Response> {
    await ready;
    const gated = GATED_PAGE.test(new URL(request.url).pathname);
    if (!disabled) await bind(resultingClientId, gated ? engine.active : undefined);
    // A page that comes by a link must not be older than its code. Not every browser lets a navigation be altered.
    return scope.fetch(request.url, { headers: request.headers, redirect: 'manual', cache: 'no-cache' });
  }

  /** Where a server says nothing about keeping files, browsers keep them for days: they ask whether theirs still holds. */
  function fromNetwork(request: Request): Promise<Response> {
    return scope.fetch(request, NAMED_BY_DIGEST.test(request.url) ? undefined : { cache: 'no-cache' });
  }

  async function serve(event: RequestEvent): Promise<Response> {
    const { request, clientId } = event;
    await ready;
    if (disabled) return fromNetwork(request);
    const revision = request.destination === 'worker' ? await namedBy(request.url) : await bound(clientId);
    const reply = await engine.serve(request, revision);
    if (revision && reply?.headers.has(GONE)) event.waitUntil(tellOfRenewal(revision).catch(() => {}));
    return reply ?? fromNetwork(request);
  }

  /** A file that the origin no longer has belongs to an earlier release: its pages need the newest one to go on. */
  async function tellOfRenewal(revision: Revision): Promise<void> {
    await operations.check();
    const { sha256 } = revision.channel.manifest;
    if (engine.candidate?.channel.manifest.sha256 === sha256) return;
    for (const page of await windows()) {
      if ((await bound(page.id))?.channel.manifest.sha256 === sha256) page.postMessage({ type: 'renewed' });
    }
  }

  /** A worker is a client of its own, and not every browser tells whose: its address names its page's revision. */
  const namedBy = (worker: string): Promise<Revision | undefined> =>
    engine.revision(new URL(worker).searchParams.get(PAGE_REVISION) ?? undefined);

  async function bind(id: string, revision: Revision | undefined, durable = false): Promise<void> {
    if (!id) return;
    pins.set(id, revision);
    const record = JSON.stringify({ hash: revision?.channel.manifest.sha256 ?? null });
    const written = engine.writeMeta(`binding/${id}`, record);
    await (durable ? written : written.catch(() => {}));
  }

  async function bound(id: string): Promise<Revision | undefined> {
    if (pins.has(id)) return pins.get(id);
    let revision = engine.active;
    if (!id) return revision;
    try {
      const record = (await engine.readMeta(`binding/${id}`)) as { hash: string | null } | undefined;
      const client = record ? undefined : await scope.clients.get(id);
      if (record) revision = await engine.revision(record.hash ?? undefined);
      else if (client?.type === 'worker') revision = await namedBy(client.url);
    } catch {
      // An unreadable pin leaves the page with the active revision.
    }
    await bind(id, revision);
    return revision;
  }

  /** Before a switch, the revision of every open page and of its workers is on record, so that it outlives this worker. */
  async function pinOpenPages(): Promise<void> {
    const clients = await scope.clients.matchAll({ type: 'all', includeUncontrolled: true });
    for (const { id } of clients.filter(isOwn)) await bind(id, await bound(id), true);
  }

  async function windows(): Promise<readonly WindowClient[]> {
    return (await scope.clients.matchAll({ type: 'window', includeUncontrolled: true })).filter(isOwn);
  }

  function isOwn({ url }: PageClient): boolean {
    return new URL(url).origin === origin;
  }
}
