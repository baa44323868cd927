import { amend } from './amend.ts';
import { captureDrawerInteraction, restoreDrawerInteraction } from './drawer-interaction.ts';
import type { Markup } from './markup.ts';
import { keepRows } from './rows.ts';
import { captureScroll, restoreScroll } from './scroll.ts';
import { lastWritten, remember } from './write.ts';

export interface Revision {
  /** Puts elements back that outlive the markup, before focus and scroll are restored. */
  settle?(): void;
  /**
   * Selectors of elements that get the focus if the focused control is gone, in order of preference. With these, mouse
   * users keep the focus too; otherwise Space is a game key again after a click.
   */
  instead?: readonly string[];
  /** The markup contains the player's input already, so it isn't restored. */
  remembers?: boolean;
}

/**
 * Writes a region if its markup has changed, and keeps focus, cursor, typed numbers, open folds and scroll. Returns
 * whether it wrote, so that callers bind only new controls.
 */
export function redraw(region: HTMLElement, markup: Markup): boolean {
  return draw(region, markup, () => (region.innerHTML = markup.text));
}

/** Like `redraw`, but changes only the differences, for regions whose numbers change often. */
export function revise(region: HTMLElement, markup: Markup, revision?: Revision): boolean {
  const write = (before: string): void => {
    if (before) amend(region, before, markup.text);
    else region.innerHTML = markup.text;
  };
  return draw(region, markup, write, revision);
}

const drawn = new WeakSet<HTMLElement>();

function draw(
  region: HTMLElement,
  { text }: Markup,
  write: (before: string) => void,
  { settle, instead, remembers }: Revision = {},
): boolean {
  const before = region.childNodes.length ? lastWritten(region, 'markup') : '';
  if (before === text) return false;
  const kept = region.childNodes.length ? captureDrawerInteraction(region) : undefined;
  // Reading scroll positions is slow, and a region drawn for the first time has none.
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
