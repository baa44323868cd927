import { captureDrawerInteraction, restoreDrawerInteraction } from './drawer-interaction.ts';
import type { Markup } from './markup.ts';
import { keepRows } from './rows.ts';

/** What was last written into each region. The page may have changed it since (translated it, say), so that alone is compared. */
const written = new WeakMap<Element, string>();

/**
 * Writes a region when its markup differs from what was written there last, and keeps focus, caret, typed numbers,
 * open folds and scroll. Answers whether it wrote, so that controls are bound only to what is new.
 */
export function redraw(region: HTMLElement, markup: Markup): boolean {
  if (written.get(region) === markup.text && region.childNodes.length) return false;
  const kept = region.childNodes.length ? captureDrawerInteraction(region) : undefined;
  const putRowsBack = keepRows(region);
  region.innerHTML = markup.text;
  written.set(region, markup.text);
  restoreDrawerInteraction(region, kept);
  putRowsBack();
  return true;
}

/** For a region that others write too: the next `redraw` writes in any case. */
export const forget = (region: Element): void => void written.delete(region);
