/*
 * Fills gaps in the browser's functions, wraps `fetch`, and then waits for the game to start. The
 * wrapper sends JSON files under this origin's `/assets/` through `fetchCatalogue`, and passes
 * other requests on unchanged. Errors, unhandled rejections and the timer of `expectStart` all
 * lead to `showStartFailure`, which does nothing once the root element is marked as started or the
 * loading screen is hidden.
 */
import { words } from './gate-words.ts';

/**
 * Runs before any module. It shows an error if the game doesn't start, limits the time for requests of picture
 * catalogues, and adds functions that older browsers lack.
 */
const REPLY_MS = 15_000;
const START_MS = 25_000;

// Older browsers lack both functions, though the types say otherwise.
const platform = crypto as { randomUUID?: () => string; getRandomValues?: Crypto['getRandomValues'] };
// Browsers also withhold `randomUUID` from pages without a secure context, but `getRandomValues`
// works there.
if (!platform.randomUUID && platform.getRandomValues) {
  platform.randomUUID = () => {
    const bytes = crypto.getRandomValues(new Uint8Array(16));
    // Sets the version digit of a random UUID to 4: a byte `ab` becomes `4b`.
    bytes[6] = (bytes[6]! & 15) | 64;
    // Sets the top two bits to the standard's variant: `ff` becomes `bf`.
    bytes[8] = (bytes[8]! & 63) | 128;
    const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
    return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
  };
}
const signals = AbortSignal as { timeout?: (ms: number) => AbortSignal };
signals.timeout ??= (ms) => {
  const handle = new AbortController();
  setTimeout(() => handle.abort(new DOMException('signal timed out', 'TimeoutError')), ms);
  return handle.signal;
};
const addresses = URL as { canParse?: (text: string) => boolean };
addresses.canParse ??= (text) => {
  try {
    return Boolean(new URL(text));
  } catch {
    return false;
  }
};

/**
 * Kept before the replacement, which would otherwise call itself.
 */
const fetchAnything = window.fetch;
window.fetch = (input, init) => {
  const path = cataloguePath(input);
  return path ? fetchCatalogue(path, input, init) : fetchAnything.call(window, input, init);
};

/**
 * Returns the path if the request is for a catalogue. An address that can't be parsed gives
 * `undefined`, so the browser's own `fetch` reports it.
 */
function cataloguePath(input: RequestInfo | URL): string | undefined {
  try {
    const { origin, pathname } = new URL(input instanceof Request ? input.url : input, location.href);
    const bounded = origin === location.origin && pathname.startsWith('/assets/') && pathname.endsWith('.json');
    return bounded ? pathname : undefined;
  } catch {
    return undefined;
  }
}

async function fetchCatalogue(path: string, input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const handle = new AbortController();
  // The request gets the signal of `handle`, which replaces the caller's, so the caller's abort
  // has to be passed on by `follow`.
  const caller = init?.signal ?? (input instanceof Request ? input.signal : undefined);
  const follow = (): void => handle.abort(caller!.reason);
  const release = (): void => caller?.removeEventListener('abort', follow);
  // A signal that is already aborted sends no further event.
  if (caller?.aborted) follow();
  caller?.addEventListener('abort', follow);

  let reply: Response;
  try {
    reply = await within(
      // A cached catalogue of an earlier release wouldn't fit this one's pictures.
      fetchAnything.call(window, input, { cache: 'no-cache', ...init, signal: handle.signal }),
      `โหลดรายการภาพหมดเวลา: ${path}`,
      (failure) => handle.abort(failure),
    );
  } catch (error) {
    release();
    throw error;
  }
  // After a good reply the caller can still abort the reading of the body, so the listener stays
  // until `json` is done.
  if (!reply.ok) release();
  // Bound before `reply.json` is replaced, so that the new function reaches the browser's own.
  const readJson = reply.json.bind(reply);
  reply.json = async () => {
    const failed = `อ่านรายการภาพไม่สำเร็จ: ${path}`;
    try {
      // Reading gets a time limit of its own, apart from the one for the reply.
      return await within(readJson(), failed, (failure) => handle.abort(failure));
    } catch (cause) {
      throw new Error(failed, { cause });
    } finally {
      release();
    }
  };
  return reply;
}

/**
 * Settles like `work`, or rejects with `message` after `REPLY_MS`. It only stops waiting; `giveUp`
 * has to end the work itself.
 */
function within<T>(work: Promise<T>, message: string, giveUp: (failure: Error) => void): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      const failure = new Error(message);
      // Rejects before aborting, so that the caller gets this message and not the abort's error.
      reject(failure);
      giveUp(failure);
    }, REPLY_MS);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

function showStartFailure(): void {
  const screen = document.getElementById('loading');
  const started = document.documentElement.hasAttribute('data-game-boot-started');
  if (started || !screen || screen.classList.contains('hidden')) return;
  screen.dataset.error = '';
  const headline = screen.querySelector('p');
  if (headline) headline.textContent = words('เริ่มเกมไม่สำเร็จ');
  const detail = screen.querySelector('.loading-detail');
  if (detail) {
    detail.textContent = words('ไฟล์เกมโหลดไม่ครบ หรือเบราว์เซอร์ไม่รองรับ · ลองโหลดใหม่ หรือเปิดด้วย Safari / Chrome รุ่นล่าสุด');
  }
  const card = screen.querySelector('.loading-card');
  // Several failures can follow one another, but one button is enough.
  if (!card || card.querySelector('[data-startup-retry]')) return;
  const retry = document.createElement('button');
  retry.type = 'button';
  retry.className = 'service-primary';
  retry.dataset.startupRetry = '';
  retry.textContent = words('โหลดเกมใหม่');
  retry.addEventListener('click', () => location.reload());
  card.append(retry);
}

/** Shows an error if the game hasn't started after a while, except during the gate's download. */
function expectStart(): void {
  setTimeout(() => {
    // The gate's box is checked every 25 seconds. If it goes away at 30, the game has until 50 to
    // start.
    if (document.querySelector('.game-patch-gate')) expectStart();
    else showStartFailure();
  }, START_MS);
}

// Later errors of a running game arrive here too, and are ignored because of the start mark.
addEventListener('error', showStartFailure);
// Where a file can't be fetched, its error doesn't bubble. The game starts without any but its module.
addEventListener(
  'error',
  ({ target }) => target instanceof HTMLScriptElement && target.type === 'module' && showStartFailure(),
  true,
);
addEventListener('unhandledrejection', showStartFailure);
expectStart();
