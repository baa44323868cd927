/** Rows of tabs that may be longer than the screen is wide. */
const ROWS = '.tabs, .ranking-boards, .level-buttons, .su-directory';
const CHOSEN = '[aria-selected="true"], [aria-pressed="true"], .active';
/** How much of its neighbour is seen beside the chosen tab, so that the row is known to go on. */
const PEEK = 40;

const rowsIn = (region: Element): HTMLElement[] => Array.from(region.querySelectorAll<HTMLElement>(ROWS));

/** Moves a row no further than its chosen tab needs. */
export function showChosen(row: HTMLElement): void {
  const chosen = row.querySelector(CHOSEN);
  if (!chosen || row.scrollWidth <= row.clientWidth) return;
  const [frame, tab] = [row.getBoundingClientRect(), chosen.getBoundingClientRect()];
  row.scrollLeft += Math.min(0, tab.left - PEEK - frame.left) + Math.max(0, tab.right + PEEK - frame.right);
}

/** For a region that is about to be written anew: the answer moves its rows to where the player had them. */
export function keepRows(region: Element): () => void {
  const moved = rowsIn(region).map(({ scrollLeft }) => scrollLeft);
  return () => {
    const rows = rowsIn(region);
    if (!rows.length) return;
    // Tabs have their width once they are translated, which happens right after this.
    queueMicrotask(() =>
      rows.forEach((row, i) => {
        if (moved[i]) row.scrollLeft = moved[i];
        showChosen(row);
      }),
    );
  };
}

export const rowOf = (tab: Element): HTMLElement | null => tab.closest<HTMLElement>(ROWS);
