import { amend } from './amend.ts';
import { captureDrawerInteraction, restoreDrawerInteraction } from './drawer-interaction.ts';
import type { Markup } from './markup.ts';
import { keepRows } from './rows.ts';
import { lastWritten, remember } from './write.ts';

/**
 * Writes a region when its markup differs from what was written there last, and keeps focus, caret, typed numbers,
 * open folds and scroll. Answers whether it wrote, so that controls are bound only to what is new.
 */
export function redraw(region: HTMLElement, markup: Markup): boolean {
  return draw(region, markup, () => (region.innerHTML = markup.text));
}

/** Like `redraw`, for a region with figures that tick: what is the same in both drawings is not touched. */
export function revise(region: HTMLElement, markup: Markup): boolean {
  return draw(region, markup, (before) => amend(region, before, markup.text));
}

function draw(region: HTMLElement, { text }: Markup, write: (before: string) => void): boolean {
  const before = region.childNodes.length ? lastWritten(region, 'markup') : '';
  if (before === text && region.childNodes.length) return false;
  const kept = region.childNodes.length ? captureDrawerInteraction(region) : undefined;
  const putRowsBack = keepRows(region);
  write(before ?? '');
  remember(region, 'markup', text);
  restoreDrawerInteraction(region, kept);
  putRowsBack();
  return true;
}
