import { hold } from '../pressing/press.ts';
import { identityOf } from './same.ts';

/**
 * Saves and restores what the player is doing in a region that is drawn again: focus, typed numbers, open folds and
 * scroll.
 */

interface FocusedControl {
  element: HTMLElement;
  path: number[];
  identity: string;
  value: string | undefined;
  markup: string | undefined;
  start: number | undefined;
  end: number | undefined;
}

interface NumericEntry {
  field: HTMLInputElement;
  path: number[];
  identity: string;
  value: string;
}

export interface DrawerInteraction {
  focus: FocusedControl | undefined;
  /** The focused button, link or fold, and its index among equal ones. */
  reached: { identity: string; place: number; byKey: boolean } | undefined;
  numbers: NumericEntry[];
  /** All folds by identity; several may share one. */
  folds: Map<string, { fold: HTMLDetailsElement; open: boolean }[]>;
  scroll: number;
  frameScroll: number | undefined;
}

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const isField = (element: Element): element is Field => element.matches('input, textarea, select');
const WRITABLE = 'input, textarea, select, [contenteditable]';
const isWritable = (element: Element): element is HTMLElement =>
  element.hasAttribute('contenteditable') && element.getAttribute('contenteditable') !== 'false';
const isNumeric = (element: Element): element is HTMLInputElement =>
  element.matches('input[type="number"], input[inputmode="numeric"]');

const PRESSABLE = 'button, summary, a[href], [tabindex]';

function foldsIn(root: Element): Map<string, HTMLDetailsElement[]> {
  const folds = new Map<string, HTMLDetailsElement[]>();
  for (const fold of root.querySelectorAll('details')) {
    const key = identityOf(fold);
    folds.set(key, [...(folds.get(key) ?? []), fold]);
  }
  return folds;
}

/** Elements with the same identity, so that the focus never moves to another row's button. */
const alikeIn = (root: Element, identity: string): HTMLElement[] =>
  Array.from(root.querySelectorAll<HTMLElement>(PRESSABLE)).filter((element) => identityOf(element) === identity);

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

/** Finds the same field after drawing: at its old place, or wherever its row is now. */
function fieldLike(
  root: Element,
  { path, identity }: Pick<FocusedControl, 'path' | 'identity'>,
): HTMLElement | undefined {
  const isIt = (element: Element): element is HTMLElement =>
    element.matches(WRITABLE) && identityOf(element) === identity;
  const there = elementAt(root, path);
  if (there && isIt(there)) return there;
  const alike = Array.from(root.querySelectorAll(WRITABLE)).filter(isIt);
  return alike.length === 1 ? alike[0] : undefined;
}

/** Whether the focus is outside the region: on the page, or on the window around it. */
export const isAdrift = (root: Element): boolean => document.activeElement?.contains(root) ?? true;

const WINDOW = '.drawer, dialog, [role="dialog"]';

/**
 * The focused element is gone: focuses the window, so that keyboard users stay in it and the next key presses nothing.
 */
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
  const identity = identityOf(element);
  const place = alikeIn(root, identity).indexOf(element as HTMLElement);
  return { identity, place, byKey: element.matches(':focus-visible') };
}

/**
 * Call it before opening a dialog over the region; the returned function gives the focus back to the control that had
 * it, or to its successor, if the keyboard was used.
 */
export function keepPlace(root: HTMLElement): () => void {
  const reached = reachedControl(root);
  return () => {
    if (!reached?.byKey || !isAdrift(root)) return;
    const alike = alikeIn(root, reached.identity);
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
    // If the number of equal folds has changed, they can't be matched.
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
  // Don't take the focus from something that got it on purpose.
  if ((focus || reached?.byKey || (reached && instead)) && isAdrift(root)) {
    const same = reached && alikeIn(root, reached.identity)[reached.place];
    reach(same ?? instead?.map((selector) => root.querySelector<HTMLElement>(selector)).find(Boolean));
    stayBy(root);
  }
  root.scrollTop = saved.scroll;
  if (saved.frameScroll !== undefined && root.parentElement) root.parentElement.scrollTop = saved.frameScroll;
}

/** Focuses an element, even a disabled one, or keyboard users would have to start at the top of the page. */
function reach(element: HTMLElement | null | undefined): void {
  const off = element instanceof HTMLButtonElement && element.disabled;
  if (off) element.disabled = false;
  element?.focus({ preventScroll: true });
  if (off) hold(element, true);
}

function restoreFocus(root: HTMLElement, saved: FocusedControl): void {
  const stands = saved.element.isConnected;
  // Moving an element in the page can take its focus.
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

/** Whether a field can have this value; options may be gone. */
const takes = (field: Field, value: string): boolean =>
  !(field instanceof HTMLSelectElement) || Array.from(field.options).some((option) => option.value === value);
