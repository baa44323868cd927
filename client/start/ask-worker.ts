/*
 * Sends one action to a service worker over a message channel of its own, so that replies to
 * different calls can't mix. Progress messages go to the callback; a result, an error or the time
 * limit settles the promise and closes the port.
 */
import type { PatchProgress, PatchStatus } from './patch-engine.ts';
import type { PageCheck } from './patch-worker.ts';

/** Replaced by the build with the worker's digest. */
declare const FILE_DIGEST: string;

/** The script of this release's code-patch worker. */
export const WORKER_SCRIPT = `/game-patch-worker.js?v=${FILE_DIGEST}`;

/**
 * 30 minutes for applying a patch; the other actions get 4.
 */
const APPLY_MS = 1_800_000;
const ACTION_MS = 240_000;

export interface ActionResults {
  status: PatchStatus;
  check: PageCheck;
  pause: PatchStatus;
  apply: PatchStatus;
}

type Reply =
  | { type: 'progress'; value: PatchProgress }
  | { type: 'result'; value: never }
  | { type: 'error'; error: string; name: string };

/** Sends a task to the code-patch worker and relays its progress. */
export function askWorker<Action extends keyof ActionResults>(
  worker: ServiceWorker,
  action: Action,
  onProgress: (progress: PatchProgress) => void = () => {},
): Promise<ActionResults[Action]> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve, reject) => {
    const end = (): void => {
      clearTimeout(timer);
      port1.close();
    };
    const fail = (error: unknown): void => {
      end();
      reject(error);
    };
    // Limits the whole task, as progress doesn't restart it. Running out ends the waiting here but
    // sends the worker nothing.
    const timer = setTimeout(
      () => fail(new Error('Patch operation timeout')),
      action === 'apply' ? APPLY_MS : ACTION_MS,
    );
    port1.onmessage = ({ data }: MessageEvent<Reply>) => {
      if (data.type === 'progress') return onProgress(data.value);
      // The name is copied onto the new error, so callers can still tell kinds of errors apart.
      if (data.type === 'error') return fail(Object.assign(new Error(data.error), { name: data.name }));
      end();
      resolve(data.value);
    };
    try {
      worker.postMessage({ action }, [port2]);
    } catch (error) {
      fail(error);
    }
  });
}
