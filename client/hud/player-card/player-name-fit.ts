/** Shrinks long player names until they fit their box. */

const SPARE = 0.98;
const PRUNE_FROM = 32;

const watched = new WeakSet<HTMLElement>();
/** Weak references, so that removed cards can be freed. */
let names: WeakRef<HTMLElement>[] = [];
const pending = new Set<HTMLElement>();

function queue(name: HTMLElement): void {
  if (!pending.size)
    requestAnimationFrame(() => {
      const all = [...pending];
      pending.clear();
      fit(all);
    });
  pending.add(name);
}

/** Shows all at their full size, measures all, then shrinks those that are too long: the page is laid out once. */
function fit(all: readonly HTMLElement[]): void {
  const shown = all.filter((name) => name.isConnected && name.clientWidth);
  for (const { style } of shown) {
    style.removeProperty('font-size');
    style.whiteSpace = 'nowrap';
    style.overflow = 'hidden';
    style.textOverflow = 'clip';
  }
  const sizes = shown.map((name) => {
    const { clientWidth, scrollWidth } = name;
    if (scrollWidth <= clientWidth) return undefined;
    return ((parseFloat(getComputedStyle(name).fontSize) * clientWidth) / scrollWidth) * SPARE;
  });
  shown.forEach(({ style }, i) => {
    // At the sides alone, as Thai marks reach beyond the line. Not every browser measures a text that is cut so.
    style.overflow = 'clip visible';
    if (sizes[i]) style.setProperty('font-size', `${sizes[i]}px`, 'important');
  });
}

/** Those still in the page; the others are forgotten. */
function present(): HTMLElement[] {
  const here = names.flatMap((ref) => ref.deref() ?? []).filter(({ isConnected }) => isConnected);
  names = here.map((name) => new WeakRef(name));
  return here;
}

export function watchPlayerName(name: HTMLElement | null | undefined): void {
  if (!name || watched.has(name)) return;
  watched.add(name);
  const again = (): void => queue(name);
  new ResizeObserver(again).observe(name);
  new MutationObserver(again).observe(name, {
    childList: true,
    characterData: true,
    subtree: true,
    attributes: true,
    attributeFilter: ['class'],
  });
  void document.fonts?.ready.then(again);
  names.push(new WeakRef(name));
  if (names.length > PRUNE_FROM) present();
  again();
}

if (typeof document !== 'undefined') document.fonts?.addEventListener('loadingdone', () => present().forEach(queue));
