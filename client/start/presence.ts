import { startPageWorker } from './page-worker.ts';

export interface PresenceLease {
  start(): void;
  pause(): void;
  dispose(): void;
}

export interface PresenceEvents {
  /** The page is being left, possibly to return later. */
  onLeave?(): void;
  onResume?(): void;
  onExpired?(): void;
  /** The server answers again. */
  onBack?(): void;
}

export interface PresenceOptions extends PresenceEvents {
  page?: EventTarget & { fetch: typeof fetch };
  sendBeacon?: ((url: string) => boolean) | undefined;
  startWorker?: (() => PresenceWorker) | undefined;
}

type PresenceWorker = Pick<Worker, 'postMessage' | 'terminate' | 'onmessage'>;

const NO_LEASE: PresenceLease = { start() {}, pause() {}, dispose() {} };

/**
 * Keeps the player in the game while the window is hidden, by means of a worker, and tells the server at once when the
 * page is left.
 */
export function browserPresence(
  clientId: string,
  {
    onLeave = () => {},
    onResume = () => {},
    onExpired = () => {},
    onBack = () => {},
    page = typeof window === 'undefined' ? undefined : window,
    sendBeacon = typeof navigator === 'undefined' ? undefined : navigator.sendBeacon?.bind(navigator),
    startWorker = typeof Worker === 'undefined' ? undefined : () => startPageWorker('/presence-worker.js'),
  }: PresenceOptions = {},
): PresenceLease {
  if (!clientId || !page) return NO_LEASE;
  let worker: PresenceWorker | undefined;
  let disposed = false;

  const lease: PresenceLease = {
    start() {
      if (disposed || worker || !startWorker) return;
      try {
        const started = startWorker();
        started.onmessage = ({ data }) => {
          if (data === 'expired') onExpired();
          if (data === 'back') onBack();
        };
        started.postMessage(clientId);
        worker = started;
      } catch {
        // Without the worker the feed still works; the next snapshot starts it again.
      }
    },
    pause() {
      worker?.terminate();
      worker = undefined;
    },
    dispose() {
      disposed = true;
      lease.pause();
      page.removeEventListener('pagehide', leave);
      page.removeEventListener('pageshow', resume);
    },
  };

  const leave = (): void => {
    lease.pause();
    const url = `/api/presence/leave?client=${encodeURIComponent(clientId)}`;
    try {
      if (!sendBeacon?.(url)) page.fetch(url, { method: 'POST', keepalive: true }).catch(() => {});
    } catch {
      // If this fails, the lease expires by itself.
    }
    onLeave();
  };
  const resume = (event: Event): void => {
    if ((event as PageTransitionEvent).persisted && !disposed) onResume();
  };
  page.addEventListener('pagehide', leave);
  page.addEventListener('pageshow', resume);
  return lease;
}
