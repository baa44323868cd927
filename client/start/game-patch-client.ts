import { type ActionResults, askWorker, WORKER_SCRIPT } from './ask-worker.ts';
import { isReady, takeFirstCheck } from './first-check.ts';
import type { PatchProgress } from './patch-engine.ts';
import type { PageCheck } from './patch-worker.ts';
import { words } from './gate-words.ts';
import { tellOfRenewal } from './renewal.ts';
import { startBox } from './start-box.ts';
import { startTrouble } from './start-trouble.ts';
import { activated } from './worker-activation.ts';

/** Replaced by the build with the style sheet's digest. */
declare const FILE_DIGEST: string;

const supported = (): boolean => 'serviceWorker' in navigator && isSecureContext;

let registration: Promise<ServiceWorker> | undefined;

/** The active code-patch worker. All callers share one registration; a failed one is forgotten. */
export function patchWorker(): Promise<ServiceWorker> {
  registration ??= register().catch((error: unknown) => {
    registration = undefined;
    throw error;
  });
  return registration;
}

async function register(): Promise<ServiceWorker> {
  if (!supported()) throw new Error('ระบบ Patch ต้องใช้ HTTPS หรือ localhost');
  const script = new URL(WORKER_SCRIPT, location.href).href;
  const known = await navigator.serviceWorker.getRegistration('/');
  // Registering an active worker again can take seconds, as the browser checks for updates first.
  const settled = known?.active?.scriptURL === script && !known.installing && !known.waiting;
  const found = settled
    ? known
    : await navigator.serviceWorker.register(script, { scope: '/', updateViaCache: 'none' });
  const coming = found.installing ?? found.waiting;
  if (coming) await activated(coming);
  // Safari goes on calling a new worker `activating` on the page that it has reloaded. Whoever is active answers.
  return found.active!;
}

/** Sends a task to the worker and relays its progress. */
export async function patchAction<Action extends keyof ActionResults>(
  action: Action,
  onProgress?: (progress: PatchProgress) => void,
): Promise<ActionResults[Action]> {
  return askWorker(await patchWorker(), action, onProgress);
}

/** Uses the early check only if the page is up to date; otherwise the newest worker must prepare the update. */
async function check(): Promise<PageCheck> {
  const first = await takeFirstCheck();
  return first && isReady(first) ? first : patchAction('check');
}

/**
 * Resolves when the page runs the newest verified code. If it doesn't, the code is downloaded and the page reloaded.
 */
export async function mountGamePatchNotice(): Promise<void> {
  document.documentElement.dataset.gamePatchGate = '1';
  document.querySelector('[data-game-update-bootstrap]')?.remove();
  if (!supported()) return;

  const sheet = `/game-patch.css?v=${FILE_DIGEST}`;
  const { box, status, retry } = startBox('game-patch-gate game-update-bootstrap', sheet);
  const bar = document.createElement('progress');
  bar.max = 100;
  retry.before(bar);
  document.documentElement.append(box);
  let leaving = false;
  // A new worker doesn't know what the old one was asked, so start again.
  const beginAnew = (): void => {
    leaving = true;
    location.reload();
  };
  const workers = navigator.serviceWorker;
  if (workers.controller) workers.addEventListener('controllerchange', beginAnew);
  while (true) {
    status.textContent = words('กำลังตรวจอัปเดต…');
    retry.hidden = true;
    bar.hidden = false;
    bar.removeAttribute('value');
    try {
      const found = await check();
      if (!isReady(found)) {
        status.textContent = words('กำลังเตรียมเกม…');
        if (found.changed || found.missing)
          await patchAction('apply', ({ completed, total }) => {
            bar.value = (completed / total) * 100;
            status.textContent = `${words('กำลังเตรียมเกม')} ${Math.round(bar.value)}%`;
          });
        status.textContent = words('พร้อมแล้ว กำลังเข้าเกม…');
        // If only files were missing, the page goes on: Safari can lose them again at once, and would reload for ever.
        if (found.changed || !found.current) {
          location.reload();
          await new Promise(() => {});
        }
      }
      document.documentElement.dataset.gameRevision = found.revision;
      tellOfRenewal(sheet);
      break;
    } catch (error) {
      // Some browsers fail what is under way when a page reloads.
      if (leaving) return new Promise(() => {});
      status.textContent = words(startTrouble(error) ?? 'เตรียมเกมไม่สำเร็จ ตรวจการเชื่อมต่อแล้วลองอีกครั้ง');
      bar.hidden = true;
      retry.hidden = false;
      await new Promise((resolve) => retry.addEventListener('click', resolve, { once: true }));
    }
  }
  workers.removeEventListener('controllerchange', beginAnew);
  box.remove();
}
