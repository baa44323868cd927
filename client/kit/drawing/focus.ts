import { isByKey } from '../pressing/aim.ts';
import type { Markup } from './markup.ts';
import { revise } from './redraw.ts';

/** Keeps the focus in a sensible place for people who use the keyboard. */

const FIRST = ['.button:enabled', 'button:enabled'];
const MARGIN = 16;

const ELSEWHERE = 'input, textarea, select, [contenteditable], dialog';

/** Whether the player isn't busy elsewhere, such as in the chat or a dialog. */
export const isAtHand = (region: HTMLElement): boolean =>
  region.contains(document.activeElement) || !document.activeElement?.closest(ELSEWHERE);

/** Moves the focus into a window that has just opened, but onto none of its buttons. */
export function enterWindow(window: HTMLElement): void {
  if (!isByKey() || !isAtHand(window) || window.contains(document.activeElement)) return;
  window.tabIndex = -1;
  window.focus({ preventScroll: true });
}

export function focusFirst(region: HTMLElement): void {
  const first = FIRST.map((selector) => region.querySelector<HTMLElement>(selector)).find(Boolean);
  first?.focus({ preventScroll: true });
}

/** Like `revise`, but if the focused control is gone, `instead` or the first button gets the focus. */
export const redrawSteadily = (region: HTMLElement, content: Markup, ...instead: string[]): boolean =>
  revise(region, content, { instead: [...instead, ...FIRST] });

/** Scrolls to the top of what was just drawn, whichever element scrolls. */
export function toTop(element: HTMLElement): void {
  for (let at: HTMLElement | null = element; at && at !== document.body; at = at.parentElement) at.scrollTop = 0;
}

/** Scrolls up if the element was drawn above the visible part of the drawer. */
export function intoSight(element: HTMLElement): void {
  const frame = element.closest('.drawer');
  if (!frame) return;
  const above = frame.getBoundingClientRect().top - element.getBoundingClientRect().top;
  if (above > 0) frame.scrollTop -= above + frame.clientTop + MARGIN;
}
