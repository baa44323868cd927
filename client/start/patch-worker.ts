import { GONE, GamePatchEngine, type PatchCheck, type Revision } from './patch-engine.ts';
import { PAGE_REVISION } from './page-worker.ts';
import { GamePatchOperations } from './patch-operations.ts';

/** The result of a check for a page, including the page's own state. */
export interface PageCheck extends PatchCheck {
  /** Whether the page runs the active revision. */
  current: boolean;
  /** The page's revision, for workers that it starts. */
  revision: string | undefined;
}

/** The part of the worker's global scope that is used here. */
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

/** A window or one of its workers. */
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

/** Files that are always loaded from the network, so that a page never starts with an old gate. */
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
/** Addresses with a digest, whose content never changes and may come from the browser's cache. */
const NAMED_BY_DIGEST = /\/chunks\/|[?&](v=[\da-f]{12}|sha256=)/;
const GAME_PAGES = new Set(['/', '/play', '/index.html']);
/** Pages with a gate, which ensures that document and code fit together before any script runs. */
const GATED_PAGE = /^\/play(\.html|\/)?$/;

/**
 * Serves each page from one verified revision until it is reloaded, so that files of different revisions never mix.
 * Pages without a gate use the network.
 */
export function runPatchWorker(scope: WorkerScope, key: string): void {
  const { origin } = scope.location;
  const pins = new Map<string, Revision | undefined>();
  let disabled = false;
  /** The check for the newest page, begun while its document is still on its way. */
  let begun: { pageId: string; check: Promise<PatchCheck> } | undefined;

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
    // On the first installation the page is at the gate already.
    const unknown = engine.active ? await pagesWithoutRecord() : [];
    await scope.clients.claim();
    // Don't wait for this: the browser delays the reload until this worker is active.
    for (const page of unknown) page.navigate(page.url).catch(() => {});
  }

  /** Game pages without a stored revision, which must be reloaded. All others keep their revision. */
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

  /**
   * Checks for updates and for the page's own revision, which may differ after an update in another window or a hard
   * reload.
   */
  async function checkFor(pageId: string): Promise<PageCheck> {
    const early = begun?.pageId === pageId ? begun.check : undefined;
    if (early) begun = undefined;
    const found = await (early?.catch(() => operations.check()) ?? operations.check());
    await scope.clients.claim();
    const revision = (await bound(pageId))?.channel.manifest.sha256;
    return { ...found, revision, current: revision === engine.active?.channel.manifest.sha256 };
  }

  async function openPage({ request, resultingClientId }: RequestEvent): Promise<Response> {
    await ready;
    const gated = GATED_PAGE.test(new URL(request.url).pathname);
    const bound = disabled ? undefined : bind(resultingClientId, gated ? engine.active : undefined);
    // Don't use a cached document, which could be older than the code. Not every browser allows changing the request.
    const reply = scope.fetch(request.url, { headers: request.headers, redirect: 'manual', cache: 'no-cache' });
    if (gated && resultingClientId && !disabled) beginCheck(resultingClientId);
    await Promise.all([bound, reply]);
    return reply;
  }

  function beginCheck(pageId: string): void {
    begun = { pageId, check: operations.check() };
    // The page asks for it, and again if it has failed.
    begun.check.catch(() => {});
  }

  /** Revalidates cached files, as browsers may otherwise use them for days. */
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

  /** A missing file means that the release was replaced: tells its pages to reload. */
  async function tellOfRenewal(revision: Revision): Promise<void> {
    await operations.check();
    const { sha256 } = revision.channel.manifest;
    if (engine.candidate?.channel.manifest.sha256 === sha256) return;
    for (const page of await windows()) {
      if ((await bound(page.id))?.channel.manifest.sha256 === sha256) page.postMessage({ type: 'renewed' });
    }
  }

  /** A worker's revision is part of its address, as not every browser tells which page started it. */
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
      // If the record can't be read, the page uses the active revision.
    }
    await bind(id, revision);
    return revision;
  }

  /** Stores the revisions of all open pages and workers before an update, as this worker may end. */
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
