/** Rows of tabs that scroll sideways if they are too long. */
const ROWS = '.tabs, .ranking-boards, .level-buttons, .su-directory';
const CHOSEN = '[aria-selected="true"], [aria-pressed="true"], .active';
/** Pixels of the neighbouring tab to show, as a hint that the row goes on. */
const PEEK = 40;

const rowsIn = (region: Element): HTMLElement[] => Array.from(region.querySelectorAll<HTMLElement>(ROWS));

/** Scrolls a row just far enough to show its chosen tab. */
export function showChosen(row: HTMLElement): void {
  const chosen = row.querySelector(CHOSEN);
  if (!chosen || row.scrollWidth <= row.clientWidth) return;
  const [frame, tab] = [row.getBoundingClientRect(), chosen.getBoundingClientRect()];
  row.scrollLeft += Math.min(0, tab.left - PEEK - frame.left) + Math.max(0, tab.right + PEEK - frame.right);
}

/** Call it before writing a region; the returned function restores the scroll positions of its rows. */
export function keepRows(region: Element): () => void {
  const moved = rowsIn(region).map(({ scrollLeft }) => scrollLeft);
  return () => {
    const rows = rowsIn(region);
    if (!rows.length) return;
    // Wait for the translation, which changes the tabs' widths.
    queueMicrotask(() =>
      rows.forEach((row, i) => {
        if (moved[i]) row.scrollLeft = moved[i];
        showChosen(row);
      }),
    );
  };
}

export const rowOf = (tab: Element): HTMLElement | null => tab.closest<HTMLElement>(ROWS);
