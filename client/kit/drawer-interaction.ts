import { asShown } from './as-shown.ts';
import { hold } from './press.ts';

/** What the player is doing in a region that is about to be written anew: focus, typed numbers, open folds, scroll. */

interface FocusedControl {
  element: HTMLElement;
  path: number[];
  type: string | undefined;
  identity: string;
  value: string | undefined;
  markup: string | undefined;
  start: number | undefined;
  end: number | undefined;
}

interface NumericEntry {
  field: HTMLInputElement;
  path: number[];
  type: string;
  identity: string;
  value: string;
}

export interface DrawerInteraction {
  focus: FocusedControl | undefined;
  /** A button, link or fold with the focus, and its place among those that do the same. */
  reached: { deed: string; place: number; byKey: boolean } | undefined;
  numbers: NumericEntry[];
  /** Open or closed, by what a fold is about and whose it is; some stand there more than once. */
  folds: Map<string, { fold: HTMLDetailsElement; open: boolean }[]>;
  scroll: number;
  frameScroll: number | undefined;
}

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const isField = (element: Element): element is Field => element.matches('input, textarea, select');
const isWritable = (element: Element): element is HTMLElement =>
  element.hasAttribute('contenteditable') && element.getAttribute('contenteditable') !== 'false';
const isNumeric = (element: Element): element is HTMLInputElement =>
  element.matches('input[type="number"], input[inputmode="numeric"]');

/**
 * An amount belongs to its thing. A new drawing still speaks Thai where the old one has been translated: labels are
 * compared as they are shown.
 */
const identityOf = (element: Element): string =>
  element.getAttribute('data-quantity-key') ??
  JSON.stringify(['id', 'name', 'data-group', 'aria-label'].map((name) => asShown(element.getAttribute(name) ?? '')));

const NAMELESS = JSON.stringify(['', '', '', '']);

const PRESSABLE = 'button, summary, a[href], [tabindex]';

/**
 * What a press on it does: the focus must not pass to another row's button, which the next press would mean.
 * Figures don't count, since prices and limits change under one's fingers.
 */
function deedOf(element: Element): string {
  if (element.matches('details > summary')) return foldOf(element.parentElement as HTMLDetailsElement);
  // Marks without a value come and go with what is allowed.
  const data = Array.from(element.attributes).filter(({ name, value }) => name.startsWith('data-') && value);
  const words = data.length ? '' : asShown(element.textContent?.trim() ?? '');
  const deed = data.map(({ name, value }) => [name, Number.isNaN(Number(value)) ? value : '']);
  return JSON.stringify([element.tagName, identityOf(element), words, deed]);
}

/** What a fold is about and whose it is: figures don't count, since its summary may hold a price or a number. */
function foldOf(fold: HTMLDetailsElement): string {
  const about = fold.querySelector('summary');
  const owner = fold.parentElement?.closest('article, li, section')?.querySelector('h3, h4, strong');
  const named = fold.dataset.fold;
  const words = [named ?? about?.textContent, about?.getAttribute('aria-label'), owner?.textContent];
  return JSON.stringify([identityOf(fold), ...words.map((text) => asShown(text?.trim() ?? '').replace(/\d+/g, ''))]);
}

function foldsIn(root: Element): Map<string, HTMLDetailsElement[]> {
  const folds = new Map<string, HTMLDetailsElement[]>();
  for (const fold of root.querySelectorAll('details')) {
    const key = foldOf(fold);
    folds.set(key, [...(folds.get(key) ?? []), fold]);
  }
  return folds;
}

const sameDeed = (root: Element, deed: string): HTMLElement[] =>
  Array.from(root.querySelectorAll<HTMLElement>(PRESSABLE)).filter((element) => deedOf(element) === deed);

function pathTo(root: Element, element: Element): number[] | undefined {
  const path: number[] = [];
  for (let at = element; at !== root;) {
    const parent: Element | null = at.parentElement;
    if (!parent) return undefined;
    path.unshift(Array.prototype.indexOf.call(parent.children, at));
    at = parent;
  }
  return path;
}

const elementAt = (root: Element, path: readonly number[]): Element | undefined =>
  path.reduce<Element | undefined>((at, index) => at?.children[index], root);

/** The same field in a new drawing: where it stood, or wherever its thing has gone. */
function fieldLike<Known extends Pick<FocusedControl, 'path' | 'type' | 'identity'>>(
  root: Element,
  { path, type, identity }: Known,
): HTMLElement | undefined {
  const isIt = (element: Element): element is HTMLElement =>
    (isField(element) ? element.type : isWritable(element) ? undefined : '') === type &&
    identityOf(element) === identity;
  const there = elementAt(root, path);
  if (there && isIt(there)) return there;
  if (identity === NAMELESS) return undefined;
  const alike = Array.from(root.querySelectorAll('input, textarea, select, [contenteditable]')).filter(isIt);
  return alike.length === 1 ? alike[0] : undefined;
}

/** The focus is on nothing in there: on the page, or on the window around it. */
export const isAdrift = (root: Element): boolean => document.activeElement?.contains(root) ?? true;

const WINDOW = '.drawer, dialog, [role="dialog"]';

/** What had the focus is gone. Whoever plays by keyboard stays in the window, and the next key presses nothing. */
function stayBy(root: Element): void {
  const window = root.closest<HTMLElement>(WINDOW);
  if (!window || !isAdrift(root)) return;
  window.tabIndex = -1;
  window.focus({ preventScroll: true });
}

export function editingNumericInput(root: Element): boolean {
  const focused = document.activeElement;
  return !!focused && root.contains(focused) && isNumeric(focused);
}

export function captureDrawerInteraction(root: HTMLElement): DrawerInteraction {
  const numbers: NumericEntry[] = [];
  for (const field of root.querySelectorAll('input'))
    if (isNumeric(field) && field.value !== field.defaultValue)
      numbers.push({
        field,
        path: pathTo(root, field)!,
        type: field.type,
        identity: identityOf(field),
        value: field.value,
      });
  return {
    focus: focusedControl(root),
    reached: reachedControl(root),
    numbers,
    folds: new Map(
      Array.from(foldsIn(root), ([key, folds]) => [key, folds.map((fold) => ({ fold, open: fold.open }))]),
    ),
    scroll: root.scrollTop,
    frameScroll: root.parentElement?.scrollTop,
  };
}

function focusedControl(root: HTMLElement): FocusedControl | undefined {
  const element = document.activeElement;
  if (!element || element === root || !root.contains(element)) return undefined;
  if (!isField(element) && !isWritable(element)) return undefined;
  const [start, end] = selectionOf(element);
  return {
    element: element as HTMLElement,
    path: pathTo(root, element)!,
    type: isField(element) ? element.type : undefined,
    identity: identityOf(element),
    value: isField(element) ? element.value : undefined,
    markup: isField(element) ? undefined : element.innerHTML,
    start,
    end,
  };
}

function reachedControl(root: HTMLElement): DrawerInteraction['reached'] {
  const element = document.activeElement;
  if (!element || element === root || !root.contains(element)) return undefined;
  if (!element.matches(PRESSABLE)) return undefined;
  const deed = deedOf(element);
  const place = sameDeed(root, deed).indexOf(element as HTMLElement);
  return { deed, place, byKey: element.matches(':focus-visible') };
}

/**
 * For a question that lies over a region: the answer gives the focus back to whoever had asked with the keyboard, or to
 * what took its place meanwhile.
 */
export function keepPlace(root: HTMLElement): () => void {
  const reached = reachedControl(root);
  return () => {
    if (!reached?.byKey || !isAdrift(root)) return;
    const alike = sameDeed(root, reached.deed);
    reach(alike[reached.place] ?? alike.at(-1));
  };
}

function selectionOf(element: Element): [number?, number?] {
  if (!('selectionStart' in element)) return [];
  const field = element as HTMLInputElement;
  return [field.selectionStart ?? undefined, field.selectionEnd ?? undefined];
}

export function restoreDrawerInteraction(
  root: HTMLElement,
  saved: DrawerInteraction | undefined,
  { instead, remembers }: { instead?: readonly string[]; remembers?: boolean } = {},
): void {
  if (!saved) return;
  for (const [key, folds] of foldsIn(root)) {
    const before = saved.folds.get(key);
    // Where one of several equals has gone, nobody can tell which.
    if (before?.length !== folds.length) continue;
    folds.forEach((fold, i) => {
      if (fold !== before[i]!.fold) fold.open = before[i]!.open;
    });
  }
  for (const entry of saved.numbers) {
    if (entry.field.isConnected || remembers) continue;
    const field = fieldLike(root, entry);
    if (field && isNumeric(field) && !field.disabled) field.value = entry.value;
  }
  const { focus, reached } = saved;
  if (focus) restoreFocus(root, remembers ? { ...focus, value: undefined } : focus);
  // Whoever has given the focus to something new meant it.
  if ((focus || reached?.byKey || (reached && instead)) && isAdrift(root)) {
    const same = reached && sameDeed(root, reached.deed)[reached.place];
    reach(same ?? instead?.map((selector) => root.querySelector<HTMLElement>(selector)).find(Boolean));
    stayBy(root);
  }
  root.scrollTop = saved.scroll;
  if (saved.frameScroll !== undefined && root.parentElement) root.parentElement.scrollTop = saved.frameScroll;
}

/** What has been switched off meanwhile keeps the focus too, or the player would have to come back from the page's top. */
function reach(element: HTMLElement | null | undefined): void {
  const off = element instanceof HTMLButtonElement && element.disabled;
  if (off) element.disabled = false;
  element?.focus({ preventScroll: true });
  if (off) hold(element, true);
}

function restoreFocus(root: HTMLElement, saved: FocusedControl): void {
  const stands = saved.element.isConnected;
  // It may have lost the focus on its way to another row.
  if (stands && !isAdrift(root)) return;
  const element = stands ? saved.element : fieldLike(root, saved);
  const field = element && isField(element) ? element : undefined;
  if (!element || field?.disabled) return;
  if (!stands) {
    if (field && saved.value !== undefined && takes(field, saved.value)) field.value = saved.value;
    if (!field && saved.markup !== undefined) element.innerHTML = saved.markup;
  }
  element.focus({ preventScroll: true });
  if (saved.start === undefined || saved.end === undefined) return;
  try {
    (element as HTMLInputElement).setSelectionRange(saved.start, saved.end);
  } catch {
    // Number fields have a value but no selection.
  }
}

/** What was chosen may be no choice any more. */
const takes = (field: Field, value: string): boolean =>
  !(field instanceof HTMLSelectElement) || Array.from(field.options).some((option) => option.value === value);
