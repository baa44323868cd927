import { amend } from '../../../kit/amend.ts';
import type { Markup } from '../../../kit/markup.ts';
import { keepRows } from '../../../kit/rows.ts';

/** Writing the journal without the player noticing: they stay on their control and their line, with their folds open. */

const FIELDS = ['upField', 'roleField', 'slot', 'equipmentSlot'] as const;

/** What tells a control from its neighbours, also after it was written anew. */
function namesOf({ dataset }: HTMLElement): DOMStringMap {
  if (!FIELDS.some((name) => dataset[name] !== undefined) || dataset.upAction) return { ...dataset };
  const { upField, roleField, slot, equipmentSlot } = dataset;
  return upField ? { upField } : { roleField, slot, equipmentSlot };
}

interface Kept {
  element: HTMLElement;
  names: DOMStringMap;
  /** The fold whose heading had the focus. */
  fold?: string;
  caret?: [number | null, number | null];
  listTop: number;
}

function keepFocus(region: HTMLElement): Kept | undefined {
  const element = document.activeElement as HTMLElement | null;
  if (!element || element === region || !region.contains(element)) return undefined;
  const text = element instanceof HTMLInputElement && /^(text|search)$/.test(element.type);
  return {
    element,
    names: namesOf(element),
    fold: element.matches('summary') ? element.parentElement!.id : undefined,
    caret: text ? [element.selectionStart, element.selectionEnd] : undefined,
    listTop: element.scrollTop,
  };
}

function successorOf(region: HTMLElement, { element, names, fold }: Kept): HTMLElement | undefined | null {
  if (fold) return region.querySelector<HTMLElement>(`#${CSS.escape(fold)} > summary`);
  if (element.isConnected) return element;
  const known = Object.entries(names).filter(([, value]) => value !== undefined);
  if (!known.length) return undefined;
  return Array.from(region.querySelectorAll<HTMLElement>('button, input, select')).find(({ dataset }) =>
    known.every(([name, value]) => dataset[name] === value),
  );
}

function restoreFocus(region: HTMLElement, kept: Kept): void {
  const element = successorOf(region, kept);
  if (!element) return;
  element.focus({ preventScroll: true });
  element.scrollTop = kept.listTop;
  if (kept.caret && element instanceof HTMLInputElement) element.setSelectionRange(...kept.caret);
}

const contentOf = (region: HTMLElement): HTMLElement | null => region.querySelector('[data-up-content]');

/** Folds that the journal itself remembers are drawn as they were. */
const openFolds = (region: HTMLElement): string[] =>
  Array.from(region.querySelectorAll('details[open][id]:not([data-collection-section])'), ({ id }) => id);

export interface Region {
  /** Writes the markup if it differs from what was written last. */
  write(content: Markup): void;
  /** The next writing happens in any case. */
  forget(): void;
  readonly written: boolean;
}

/** `settle` puts back what lives longer than the markup around it, before focus and scroll look for their places. */
export function createRegion(region: HTMLElement, settle: () => void): Region {
  // The page may have been translated since: only the text written last can be compared.
  let last = '';
  return {
    get written() {
      return last !== '';
    },
    forget: () => void (last = ''),
    write({ text }) {
      if (text === last) return;
      const kept = keepFocus(region);
      const folds = openFolds(region);
      const top = contentOf(region)?.scrollTop ?? 0;
      const putRowsBack = keepRows(region);
      amend(region, last, text);
      last = text;
      settle();
      for (const id of folds) region.querySelector(`#${CSS.escape(id)}`)?.setAttribute('open', '');
      if (kept) restoreFocus(region, kept);
      const content = contentOf(region);
      if (content) content.scrollTop = top;
      putRowsBack();
    },
  };
}
