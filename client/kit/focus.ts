import { isByKey } from './aim.ts';
import type { Markup } from './markup.ts';
import { revise } from './redraw.ts';

/** People who play by keyboard stay on the control that they were on, or come to the one that they want next. */

const FIRST = ['.button:enabled', 'button:enabled'];
const MARGIN = 16;

const ELSEWHERE = 'input, textarea, select, [contenteditable], dialog';

/** The player is here, not writing in the chat or busy in a dialog. */
export const isAtHand = (region: HTMLElement): boolean =>
  region.contains(document.activeElement) || !document.activeElement?.closest(ELSEWHERE);

/** Whoever plays by keyboard goes on in the window that has just opened, and presses nothing in it by accident. */
export function enterWindow(window: HTMLElement): void {
  if (!isByKey() || !isAtHand(window) || window.contains(document.activeElement)) return;
  window.tabIndex = -1;
  window.focus({ preventScroll: true });
}

export function focusFirst(region: HTMLElement): void {
  const first = FIRST.map((selector) => region.querySelector<HTMLElement>(selector)).find(Boolean);
  first?.focus({ preventScroll: true });
}

/** Like `revise`, and whoever has the focus goes on here: on `instead` or the first button when its place is gone. */
export const redrawSteadily = (region: HTMLElement, content: Markup, ...instead: string[]): boolean =>
  revise(region, content, { instead: [...instead, ...FIRST] });

/** Up to the first line of what was just drawn, whichever element around it scrolls. */
export function toTop(element: HTMLElement): void {
  for (let at: HTMLElement | null = element; at && at !== document.body; at = at.parentElement) at.scrollTop = 0;
}

/** Back up to what was drawn above the part of the drawer that is in sight. */
export function intoSight(element: HTMLElement): void {
  const frame = element.closest('.drawer');
  if (!frame) return;
  const above = frame.getBoundingClientRect().top - element.getBoundingClientRect().top;
  if (above > 0) frame.scrollTop -= above + frame.clientTop + MARGIN;
}
