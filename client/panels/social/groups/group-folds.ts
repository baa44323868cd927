/** Keeps folds of the group's panel open or closed, even when their tab is drawn again. */

const left = new WeakMap<HTMLElement, Map<string, boolean>>();

export function keepFolds(root: HTMLElement): void {
  let states = left.get(root);
  if (!states) left.set(root, (states = new Map()));
  for (const fold of root.querySelectorAll<HTMLDetailsElement>('details[data-key]')) {
    const name = fold.dataset.key!;
    if (fold.ontoggle) continue;
    fold.open = !!states.get(name);
    // Removing a fold also fires "toggle"; ignore that.
    fold.ontoggle = () => fold.isConnected && states.set(name, fold.open);
  }
}
