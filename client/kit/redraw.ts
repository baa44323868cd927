import { amend } from './amend.ts';
import { captureDrawerInteraction, restoreDrawerInteraction } from './drawer-interaction.ts';
import type { Markup } from './markup.ts';
import { keepRows } from './rows.ts';
import { captureScroll, restoreScroll } from './scroll.ts';
import { lastWritten, remember } from './write.ts';

export interface Revision {
  /** Puts back what lives longer than the markup around it, before focus and scroll look for their places. */
  settle?(): void;
  /**
   * Who gets the focus when its control is gone, the best first. Whoever names them keeps the focus of a mouse too;
   * elsewhere Space belongs to the fight again after a click.
   */
  instead?: readonly string[];
  /** What was typed and chosen here is in the markup already, or was refused. */
  remembers?: boolean;
}

/**
 * Writes a region when its markup differs from what was written there last, and keeps focus, caret, typed numbers,
 * open folds and scroll. Answers whether it wrote, so that controls are bound only to what is new.
 */
export function redraw(region: HTMLElement, markup: Markup): boolean {
  return draw(region, markup, () => (region.innerHTML = markup.text));
}

/** Like `redraw`, for a region with figures that tick: what is the same in both drawings is not touched. */
export function revise(region: HTMLElement, markup: Markup, revision?: Revision): boolean {
  return draw(region, markup, (before) => amend(region, before, markup.text), revision);
}

const drawn = new WeakSet<HTMLElement>();

function draw(
  region: HTMLElement,
  { text }: Markup,
  write: (before: string) => void,
  { settle, instead, remembers }: Revision = {},
): boolean {
  const before = region.childNodes.length ? lastWritten(region, 'markup') : '';
  if (before === text && region.childNodes.length) return false;
  const kept = region.childNodes.length ? captureDrawerInteraction(region) : undefined;
  // Asking for places lays out the whole page, and nobody has read on in what stands there for the first time.
  const scroll = drawn.has(region) ? captureScroll(region) : [];
  drawn.add(region);
  const putRowsBack = keepRows(region);
  write(before ?? '');
  remember(region, 'markup', text);
  settle?.();
  restoreDrawerInteraction(region, kept, { instead, remembers });
  restoreScroll(scroll);
  putRowsBack();
  return true;
}
