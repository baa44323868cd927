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
      all.forEach(fit);
    });
  pending.add(name);
}

function fit(name: HTMLElement): void {
  if (!name.isConnected || !name.clientWidth) return;
  const { style } = name;
  style.removeProperty('font-size');
  style.whiteSpace = 'nowrap';
  style.overflow = 'hidden';
  style.textOverflow = 'clip';
  const { clientWidth, scrollWidth } = name;
  if (scrollWidth <= clientWidth) return;
  const size = parseFloat(getComputedStyle(name).fontSize);
  style.setProperty('font-size', `${((size * clientWidth) / scrollWidth) * SPARE}px`, 'important');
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
