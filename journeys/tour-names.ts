/** Thai texts of nodes and attributes from before they were translated. */
export type Originals = WeakMap<Node, Record<string, string>>;

/**
 * Runs in the page: finds controls whose accessible name lacks the visible words, in either language. Players who use
 * voice control say what they read.
 */
export function misnamed(): string[] {
  const { thaiOf } = window as unknown as { thaiOf: Originals };
  const spoken = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, '');
  const seen = (element: Element): boolean =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !element.closest('kbd, .shortcut-hint, .count, .visually-hidden, option');
  const wordsOn = (control: HTMLElement): Node[] => {
    const field = control.matches('input, select, textarea');
    const words = field ? (control as HTMLInputElement).labels?.[0] : control;
    if (!words) return [];
    const walker = document.createTreeWalker(words, NodeFilter.SHOW_TEXT);
    const found: Node[] = [];
    while (walker.nextNode()) if (seen(walker.currentNode.parentElement!)) found.push(walker.currentNode);
    // Numbers alone are counters, and a card's description beside a field isn't the field's name.
    return found.filter((node) => /\p{L}/u.test(node.nodeValue!) && !(field && node.parentElement!.closest('.muted')));
  };

  const controls = 'a, button, summary, input, select, textarea, [role="button"], [role="tab"], [role^="menuitem"]';
  return [...document.querySelectorAll<HTMLElement>(controls)].flatMap((control) => {
    if (!control.ariaLabel || !seen(control)) return [];
    const words = wordsOn(control);
    const languages = [
      [control.ariaLabel, words.map((node) => node.nodeValue!)],
      [
        thaiOf.get(control)?.['aria-label'] ?? control.ariaLabel,
        words.map((node) => thaiOf.get(node)?.text ?? node.nodeValue!),
      ],
    ] as const;
    const wrong = languages.find(([name, texts]) => texts.some((text) => !spoken(name).includes(spoken(text))));
    if (!wrong) return [];
    const own = control.id || control.className || Object.keys(control.dataset).join();
    return [`"${wrong[1].join(' ').replace(/\s+/g, ' ').trim()}" is called "${wrong[0]}" | ${own}`];
  });
}
