import type { PatchProgress, PatchStatus } from './patch-engine.ts';
import type { PageCheck } from './patch-worker.ts';
import { words } from './gate-words.ts';
import { tellOfRenewal } from './renewal.ts';
import { startBox } from './start-box.ts';
import { storageTrouble } from './storage-trouble.ts';
import { activated } from './worker-activation.ts';

declare const RELEASE: string;

const APPLY_MS = 1_800_000;
const ACTION_MS = 240_000;

interface ActionResults {
  status: PatchStatus;
  check: PageCheck;
  pause: PatchStatus;
  apply: PatchStatus;
}

type Reply =
  | { type: 'progress'; value: PatchProgress }
  | { type: 'result'; value: never }
  | { type: 'error'; error: string; name: string };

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
  const script = new URL(`/game-patch-worker.js?v=${RELEASE}`, location.href).href;
  const known = await navigator.serviceWorker.getRegistration('/');
  // Registering anew what is there already can wait for seconds behind the browser's own look for updates.
  const settled = known?.active?.scriptURL === script && !known.installing && !known.waiting;
  const found = settled
    ? known
    : await navigator.serviceWorker.register(script, { scope: '/', updateViaCache: 'none' });
  const newest = found.installing ?? found.waiting ?? found.active;
  if (newest) await activated(newest);
  return found.active!;
}

/** Has the worker do one thing, and relays its progress. */
export async function patchAction<Action extends keyof ActionResults>(
  action: Action,
  onProgress: (progress: PatchProgress) => void = () => {},
): Promise<ActionResults[Action]> {
  const worker = await patchWorker();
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
    const timer = setTimeout(
      () => fail(new Error('Patch operation timeout')),
      action === 'apply' ? APPLY_MS : ACTION_MS,
    );
    port1.onmessage = ({ data }: MessageEvent<Reply>) => {
      if (data.type === 'progress') return onProgress(data.value);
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

/** Completes once the page runs the newest verified code; prepares it and loads the page anew where it doesn't. */
export async function mountGamePatchNotice(): Promise<void> {
  document.documentElement.dataset.gamePatchGate = '1';
  document.querySelector('[data-game-update-bootstrap]')?.remove();
  if (!supported()) return;

  const { box, status, retry } = startBox('game-patch-gate game-update-bootstrap', '/game-patch.css');
  const bar = document.createElement('progress');
  bar.max = 100;
  retry.before(bar);
  document.documentElement.append(box);
  while (true) {
    status.textContent = words('กำลังตรวจอัปเดต…');
    retry.hidden = true;
    bar.hidden = false;
    bar.removeAttribute('value');
    try {
      const { changed, missing, current, revision } = await patchAction('check');
      if (!changed && !missing && current) {
        document.documentElement.dataset.gameRevision = revision;
        tellOfRenewal();
        break;
      }
      status.textContent = words('กำลังเตรียมเกม…');
      if (changed || missing)
        await patchAction('apply', ({ completed, total }) => {
          bar.value = (completed / total) * 100;
          status.textContent = `${words('กำลังเตรียมเกม')} ${Math.round(bar.value)}%`;
        });
      status.textContent = words('พร้อมแล้ว กำลังเข้าเกม…');
      location.reload();
      await new Promise(() => {});
    } catch (error) {
      status.textContent = words(storageTrouble(error) ?? 'เตรียมเกมไม่สำเร็จ ตรวจการเชื่อมต่อแล้วลองอีกครั้ง');
      bar.hidden = true;
      retry.hidden = false;
      await new Promise((resolve) => retry.addEventListener('click', resolve, { once: true }));
    }
  }
  box.remove();
}
