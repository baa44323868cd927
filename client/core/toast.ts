import type { CommandResult } from '../../shared/types/commands.ts';
import type { MessageKind } from '../../shared/types/self.ts';
import { asShown } from '../kit/as-shown.ts';

export const CONNECTION_LOST = 'การเชื่อมต่อขาดหาย กำลังลองใหม่';
const UNANSWERED = 'ไม่ได้รับคำตอบ ดูก่อนกดอีกครั้งว่าสำเร็จหรือยัง';

/** Why a command failed, for a window that stays: whoever waited there for another try would pay again. */
export const reasonOf = (result?: CommandResult): string | undefined =>
  result?.error === CONNECTION_LOST ? UNANSWERED : result?.error;

const SHOWN_FOR = 4_800;
/** Milliseconds before the next message replaces this one on screens with room for one only. */
const READ_IN = 1_600;
const AT_ONCE = 3;

let lament: Element | undefined;
let waiting: Element[] = [];
let latestAt = -Infinity;

/** Shows a short message over the world: at most three at a time, and only one about a lost connection. */
export function toast(message: string, kind: MessageKind = 'info'): void {
  const host = document.querySelector('#toasts');
  if (!host || !message) return;
  if (message === CONNECTION_LOST && (lament?.isConnected || waiting.includes(lament!))) return;
  const element = document.createElement('div');
  element.className = `toast ${kind}`;
  // Translated here, as its size is measured right away.
  element.dataset.i18nSkip = '';
  element.textContent = asShown(message);
  if (message === CONNECTION_LOST) lament = element;
  waiting = [...waiting, element].slice(-AT_ONCE);
  if (waiting.length === 1) showNext(host);
}

function showNext(host: Element): void {
  const [element] = waiting;
  if (!element) return;
  host.append(element);
  const isCut = (): boolean => host.scrollHeight > host.clientHeight + 1;
  const isFull = (): boolean => host.children.length > 1 && isCut();
  const unread = latestAt + READ_IN - performance.now();
  if (isFull() && unread > 0) {
    element.remove();
    setTimeout(showNext, unread, host);
    return;
  }
  while (host.children.length > AT_ONCE || isFull()) host.firstElementChild!.remove();
  element.classList.toggle('long', isCut());
  latestAt = performance.now();
  waiting.shift();
  setTimeout(() => element.remove(), SHOWN_FOR);
  showNext(host);
}
