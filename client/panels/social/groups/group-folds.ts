/** Folds of the group's panel that stay as the player left them, also when their tab comes back. */

const left = new WeakMap<HTMLElement, Map<string, boolean>>();

export function keepFolds(root: HTMLElement): void {
  let states = left.get(root);
  if (!states) left.set(root, (states = new Map()));
  for (const fold of root.querySelectorAll<HTMLDetailsElement>('details[data-key]')) {
    const name = fold.dataset.key!;
    if (fold.ontoggle) continue;
    fold.open = !!states.get(name);
    // A fold that goes with its tab closes nothing.
    fold.ontoggle = () => fold.isConnected && states.set(name, fold.open);
  }
}
