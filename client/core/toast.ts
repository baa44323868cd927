export const CONNECTION_LOST = 'การเชื่อมต่อขาดหาย กำลังลองใหม่';

const SHOWN_FOR = 4_800;
const AT_ONCE = 3;

/** Kept as an element: its words may be English by now. */
let lament: Element | undefined;

/** A short message over the world; at most three at once, and the lost connection is mourned only once. */
export function toast(message: string, kind = 'info'): void {
  const host = document.querySelector('#toasts');
  if (!host || !message) return;
  if (message === CONNECTION_LOST && lament?.isConnected) return;
  const element = document.createElement('div');
  element.className = `toast ${kind}`;
  element.textContent = message;
  host.append(element);
  if (message === CONNECTION_LOST) lament = element;
  while (host.children.length > AT_ONCE) host.firstElementChild!.remove();
  setTimeout(() => element.remove(), SHOWN_FOR);
}
