/*
 * Drives the launcher's button, message and progress bar from the program's events. Each event
 * goes first to applyVersion, which records whether play is allowed and whether the game is
 * closed, and then to a switch that shows progress or ends the attempt. A click sets `busy`, and
 * it stays set until an outcome event or a rejected request clears it. The first status is
 * requested at the end, once the listener is in place.
 */
import type { LauncherBridge } from './bridge.ts';

interface LauncherEvent {
  type?: string;
  status?: string;
  canPlay?: boolean;
  message?: string;
  bytes?: number;
  totalBytes?: number;
}

/** The program adds it to the page. The window opens without it, and then loads the page again. */
const { vesperunPC } = globalThis as { vesperunPC?: LauncherBridge };

const button = document.querySelector<HTMLButtonElement>('#play')!;
const label = button.querySelector('span')!;
const message = document.querySelector('#message')!;
const progress = document.querySelector('progress')!;

const READY = 'พร้อมเข้าเมือง';
const PREPARING = 'กำลังเตรียมเกม…';
const FAILED = 'เชื่อมต่อหรืออัปเดตไม่สำเร็จ กดเพื่อลองอีกครั้ง';
const UPDATING = 'กำลังเตรียมอัปเดต…';

const MESSAGES: ReadonlyMap<string | undefined, string> = new Map([
  ['checking', 'กำลังตรวจอัปเดต…'],
  ['current', READY],
  ['offline', READY],
  ['unavailable', READY],
  ['unconfigured', READY],
  ['available', UPDATING],
  ['required', UPDATING],
  ['maintenance', 'เซิร์ฟเวอร์กำลังปิดปรับปรุง กรุณากลับมาใหม่'],
]);

let busy = false;
let canPlay = false;
let closed = false;

function say(text: string, failed = false): void {
  message.textContent = text;
  message.classList.toggle('failed', failed);
}

function applyVersion({ type, status, canPlay: allowed }: LauncherEvent): void {
  // Progress events without a status say nothing about the version, so the flags and the button
  // stay as they are.
  if (type !== 'version' && !status) return;
  // A missing field counts as not allowed.
  canPlay = allowed === true;
  closed = status === 'maintenance';
  button.disabled = busy || !canPlay || status === 'available' || status === 'required';
  if (status === 'unavailable' && !canPlay) say('เชื่อมต่อไม่สำเร็จ กดเพื่อลองอีกครั้ง', true);
  else say(MESSAGES.get(status) ?? PREPARING, closed);
}

function offerRetry(reason: string): void {
  busy = false;
  // Unlike offerPlay, this ignores `canPlay`, so that a click can send the request again.
  button.disabled = false;
  progress.hidden = true;
  label.textContent = 'ลองอีกครั้ง';
  // While the game is closed, this is what players are told, whatever error came of it.
  say(closed ? MESSAGES.get('maintenance')! : reason, true);
}

function offerPlay(): void {
  busy = false;
  button.disabled = !canPlay;
  progress.hidden = true;
  say(READY);
}

vesperunPC?.onStatus((event: LauncherEvent) => {
  applyVersion(event);
  switch (event.type) {
    case 'launch-progress':
      say(event.message ?? '');
      break;
    case 'update-progress': {
      // 30 of 120 bytes give 25; the cap keeps a count above the total from showing more than
      // 100%.
      const share = Math.min(100, (event.bytes! / event.totalBytes!) * 100);
      progress.hidden = false;
      progress.value = share;
      say(`กำลังอัปเดต… ${Math.round(share)}%`);
      break;
    }
    case 'launch-ready':
      offerPlay();
      break;
    case 'game-closed':
      label.textContent = 'เริ่มเล่น';
      offerPlay();
      break;
    case 'launch-error':
    case 'connection-error':
      offerRetry(FAILED);
  }
});

button.addEventListener('click', async () => {
  if (busy) return;
  busy = true;
  button.disabled = true;
  label.textContent = 'กำลังเข้าเมือง…';
  say(PREPARING);
  try {
    // An answer here doesn't end the attempt: the button stays disabled until an event reports the
    // outcome.
    await vesperunPC?.action('play');
  } catch {
    offerRetry(FAILED);
  }
});

vesperunPC?.action('status').then(
  (status) => applyVersion((status as { versionState: LauncherEvent }).versionState),
  () => offerRetry('เริ่มโปรแกรมไม่สำเร็จ กดเพื่อลองอีกครั้ง'),
);
