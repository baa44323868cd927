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

export function restoreScroll(saved: readonly ScrollPosition[]): void {
  for (const { node, marks, top, left } of saved) {
    const box = node.isConnected ? node : marks && document.querySelector(marks);
    if (!box) continue;
    box.scrollTop = top;
    box.scrollLeft = left;
  }
}
