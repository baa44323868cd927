export interface ScrollPosition {
  node: Element;
  /** Identifies a box if it was written anew. */
  marks: string;
  top: number;
  left: number;
}

const marksOf = (box: Element): string =>
  Array.from(box.attributes)
    .filter(({ name }) => name === 'id' || name.startsWith('data-'))
    .map(({ name, value }) => `[${name}="${CSS.escape(value)}"]`)
    .join('');

/**
 * Saves the scroll positions in a region and around it, since a list that is shorter for a moment loses its position.
 */
export function captureScroll(root: Element): ScrollPosition[] {
  const around: Element[] = [];
  for (let node = root.parentElement; node; node = node.parentElement) around.push(node);
  return [root, ...root.querySelectorAll('*'), ...around]
    .filter((box) => box.firstElementChild && (box.scrollTop || box.scrollLeft))
    .map((node) => ({ node, marks: marksOf(node), top: node.scrollTop, left: node.scrollLeft }));
}

/**
 * Call it before drawing; the returned function puts a control back to where it was on the screen, for whoever presses
 * it again without looking. Its `card` gets a margin in place of what has gone above it.
 */
export function keepInPlace(root: Element, control: string, card: string): () => void {
  const topOf = (): number | undefined => root.querySelector(control)?.getBoundingClientRect().top;
  const before = topOf();
  return () => {
    const holder = root.querySelector(control)?.closest<HTMLElement>(card);
    if (!holder || before === undefined) return;
    holder.style.marginTop = '';
    const moved = before - topOf()!;
    if (moved > 0) holder.style.marginTop = `${moved}px`;
    else if (moved < 0) holder.closest('.drawer')?.scrollBy(0, -moved);
  };
}

export function restoreScroll(saved: readonly ScrollPosition[]): void {
  for (const { node, marks, top, left } of saved) {
    const box = node.isConnected ? node : marks && document.querySelector(marks);
    if (!box) continue;
    box.scrollTop = top;
    box.scrollLeft = left;
  }
}
