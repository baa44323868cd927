/*
 * Moves one set of elements between two arrangements as the window changes. Mounting first splits
 * the row into pages and folds its secondary tabs, then notes where each movable part stands, and
 * only then builds the floating containers. `arrange` runs once at the end and again whenever
 * either media query flips. Over the game it gathers everything in one overlay and takes the
 * secondary tabs out of their fold; otherwise it returns the parts to their places and folds the
 * tabs again. Elements are moved, not copied, so their listeners stay attached.
 */
import { markup } from '../../kit/drawing/markup.ts';
import { mountDesktopMenu } from './desktop-menu.ts';
import { mountMoreMenu } from './game-menu.ts';
import { closeTouchMenu } from './touch-tools.ts';

/** Arranges the top of the page: one bar over the game, or on small screens a button that unfolds the menu. */

const TOUCH_OR_NARROW = '(pointer: coarse), (max-width: 760px)';
const GAME_LAYOUT = '(orientation: landscape), (pointer: coarse), (max-width: 760px)';

/** The order in which the open row shows its tabs; all others follow as they were. */
const ORDER = ['character', 'town', 'stats', 'bag', 'pets', 'journal', 'map'];

const LINES = `<svg viewBox="0 0 24 24" width="22" height="22" aria-hidden="true"><path d="M4 6.5h16M4 12h16M4 17.5h16"
  stroke="currentColor" stroke-width="2.4" stroke-linecap="round"/></svg>`;

/**
 * A tab without `data-panel` is known as 'pets' by the mere presence of its other attribute, even
 * an empty one. The rest give '', which is not in `ORDER`.
 */
const tabName = ({ dataset }: HTMLElement): string =>
  dataset.panel ?? (dataset.petCollectionOpen === undefined ? '' : 'pets');

/** Remembers where an element stands in the page, and can put it back there. */
function homeOf(element: Element): () => void {
  // The empty comment stays behind when the element leaves, so the place is kept even if the
  // neighbours move too.
  const marker = document.createComment('');
  element.before(marker);
  return () => marker.after(element);
}

export function mountDesktopGameMenu(shell: HTMLElement, nav: HTMLElement, topbar: HTMLElement): void {
  // Has to come first: it wraps the row in the element that `menu` looks up below, and it notes
  // the known tabs while the secondary ones still stand in the row.
  const turnPages = mountDesktopMenu(nav);
  // The first query implies the second. A mouse-driven landscape window 1600 pixels wide matches
  // only the second; an upright one of 900 by 1200 matches neither.
  const [small, overGame] = [matchMedia(TOUCH_OR_NARROW), matchMedia(GAME_LAYOUT)];
  const more = mountMoreMenu(nav);
  const moreMenu = more.querySelector('.ui-more-menu')!;
  // Kept as a fixed list, because the fold is empty while its tabs stand in the row.
  const secondary = [...moreMenu.children];
  const notebook = nav.querySelector<HTMLElement>('[data-panel="character"]');
  if (notebook) {
    notebook.title = notebook.getAttribute('aria-label') ?? 'สมุดบันทึกผู้รอดชีวิต';
    notebook.textContent = 'สมุดบันทึก';
  }

  const presence = [...document.querySelectorAll('#connection-dot, #connection-text, #player-count')];
  const menu = nav.closest('.desktop-menu-pages') ?? nav;
  const home = [topbar, ...presence, menu].map(homeOf);

  const launcher = document.createElement('div');
  launcher.className = 'desktop-game-launcher';
  launcher.setAttribute('aria-label', 'เมนูเกม');
  const identity = document.createElement('div');
  identity.className = 'game-floating-identity';
  identity.innerHTML =
    markup`<a class="wordmark" href="/" translate="no">VESPERUN</a><div class="game-floating-presence"></div>`.text;
  const hud = document.createElement('div');
  hud.className = 'game-top-hud';
  shell.append(hud, identity, launcher);

  const toggle = document.createElement('button');
  toggle.type = 'button';
  toggle.className = 'landscape-menu-toggle icon-button';
  toggle.innerHTML = LINES;
  toggle.setAttribute('aria-label', 'เปิดเมนูเกม');
  nav.id = 'landscape-game-navigation';
  toggle.setAttribute('aria-controls', nav.id);
  topbar.append(toggle);

  function open(shown: boolean): void {
    hud.classList.toggle('touch-landscape-menu-open', shown);
    toggle.setAttribute('aria-expanded', String(shown));
  }

  function arrange(): void {
    open(false);
    hud.classList.toggle('touch-landscape-hud', small.matches);
    shell.classList.toggle('desktop-game-ui', overGame.matches);
    if (overGame.matches) {
      closeTouchMenu(shell);
      hud.append(identity, launcher, topbar);
      identity.querySelector('.game-floating-presence')!.append(...presence);
      launcher.append(menu);
      // Puts them beside the fold, as children of the row, so that the sort below includes them.
      more.before(...secondary);
      const rank = (tab: Element): number => {
        const place = ORDER.indexOf(tabName(tab as HTMLElement));
        return place < 0 ? ORDER.length : place;
      };
      // The sort is stable: 'town' ranks 1 and 'bag' 3, while unlisted tabs share rank 7 and keep
      // their order. The fold itself also ranks 7 and stays last.
      nav.append(...[...nav.children].sort((a, b) => rank(a) - rank(b)));
    } else {
      for (const putBack of home) putBack();
      shell.append(identity, launcher);
      moreMenu.append(...secondary);
    }
    // Comes last, since the widths must be measured with the tabs in their final place.
    turnPages();
  }

  toggle.addEventListener('click', () => open(!hud.classList.contains('touch-landscape-menu-open')));
  nav.addEventListener('click', ({ target }) => {
    if (small.matches && (target as Element).closest('button, a')) open(false);
  });
  document.addEventListener('pointerdown', ({ target }) => {
    // The toggle is left out, as closing here would make the click that follows open the menu
    // again.
    if (!launcher.contains(target as Node) && !toggle.contains(target as Node)) open(false);
  });
  hud.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !hud.classList.contains('touch-landscape-menu-open')) return;
    event.stopPropagation();
    open(false);
    toggle.focus();
  });
  for (const query of [small, overGame]) query.addEventListener('change', arrange);
  arrange();
}
