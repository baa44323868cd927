/*
 * Shortens a row of tabs by folding part of it into a `details` element, and paints icons on the
 * tabs from a fetched catalog. The fold is returned to the caller and stays inside the row, so
 * tabs can later be moved in and out of it. Painting searches the whole tree below the row and so
 * reaches folded tabs too, but the fold gets its own icon only if it already exists by then.
 */
import { own } from '../../../shared/kit/own.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { ART_PROVIDER } from '../../renderer/art-formats.ts';

/** The menu's icons, and the fold for tabs that don't fit into the top bar. */

const CATALOG = '/assets/minimal-menu-pixellab-v2/catalog.json';
/** The journal is drawn with the career's own pictures. */
const JOURNAL = '/assets/survivor-skills-v2/journal.png';
/**
 * A tab without `data-panel` is looked up as '' and therefore goes into the fold.
 */
const PRIMARY = new Set(['town', 'bag', 'character', 'stats', 'map']);

interface IconCatalog {
  provider: string;
  visualReview: unknown;
  icons: Record<string, { path: string }>;
}

/** Moves the secondary tabs into a fold at the end of the row. */
export function mountMoreMenu(nav: HTMLElement): HTMLDetailsElement {
  const tab = (panel: string): Element | null => nav.querySelector(`[data-panel="${panel}"]`);
  const career = tab('stats');
  // Puts the 'stats' tab directly before the map; if either is missing, the order stays as it is.
  if (career) tab('map')?.before(career);
  const more = document.createElement('details');
  more.className = 'ui-more';
  more.innerHTML = markup`<summary aria-label="เมนูเพิ่มเติม">เพิ่มเติม</summary><div class="ui-more-menu"></div>`.text;
  // Listed before the fold joins the row, otherwise the fold would be among the tabs to be put
  // inside itself.
  const secondary = [...nav.children].filter((child) => !PRIMARY.has((child as HTMLElement).dataset.panel ?? ''));
  more.querySelector('.ui-more-menu')!.append(...secondary);
  nav.append(more);

  more.addEventListener('click', ({ target }) => {
    // The summary is neither a button nor a link, so its own opening and closing is not disturbed.
    if ((target as Element).closest('button, a')) more.open = false;
  });
  document.addEventListener('pointerdown', ({ target }) => {
    if (!more.contains(target as Node)) more.open = false;
  });
  more.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !more.open) return;
    event.stopPropagation();
    more.open = false;
    more.querySelector('summary')!.focus();
  });
  return more;
}

function iconKey({ dataset, classList }: HTMLElement): string | undefined {
  if (dataset.panel) return dataset.panel;
  if (dataset.petCollectionOpen !== undefined) return 'pets';
  return classList.contains('wiki-nav') ? 'wiki' : undefined;
}

/** Adds the icons. The menu works without them too. */
export async function paintMenuIcons(nav: HTMLElement): Promise<void> {
  // Each failed check throws before the first picture is placed, so the caller must handle the
  // rejection and the row is left without icons.
  const reply = await fetch(CATALOG);
  if (!reply.ok) throw new Error('Menu icons unavailable');
  const { provider, visualReview, icons } = (await reply.json()) as IconCatalog;
  if (provider !== ART_PROVIDER || !visualReview) throw new Error('Menu icons need review');
  const put = (tab: HTMLElement, path: string | undefined): void => {
    if (!path) return;
    const picture = new Image();
    picture.className = 'ui-pixel-icon';
    picture.alt = '';
    picture.setAttribute('aria-hidden', 'true');
    picture.src = path;
    tab.prepend(picture);
  };
  for (const tab of nav.querySelectorAll<HTMLElement>('button, a')) {
    // Where only icons are shown, the name becomes the tooltip.
    tab.title ||= tab.firstChild?.textContent?.trim() ?? '';
    // The title is taken from the first child before `put` prepends the picture, which would then
    // be the first child and has no text.
    const key = iconKey(tab);
    put(tab, key === 'character' ? JOURNAL : own(icons, key)?.path);
  }
  const summary = nav.querySelector<HTMLElement>('.ui-more > summary');
  if (summary) put(summary, own(icons, 'more')?.path);
}
