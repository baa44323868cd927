import { nameOf } from './same.ts';
import { forget } from './write.ts';

/** Markup is parsed in this separate document, where nothing is loaded or run. */
const inert = typeof document === 'undefined' ? undefined : document.implementation.createHTMLDocument();

/**
 * Changes a region from one markup to the next by touching only the differences. Everything else is kept: scroll,
 * focus, selection, typed text, open folds and elements added by others. It compares the two markups, not the page,
 * whose texts may have been translated since.
 */
export function amend(region: Element, before: string, after: string): void {
  amendChildren(region, parsed(region, before), parsed(region, after));
}

function parsed(region: Element, markup: string): Element {
  const copy = inert!.importNode(region, false);
  copy.innerHTML = markup;
  return copy;
}

function amendChildren(place: Element, before: Element, after: Element): void {
  const [shown, drawn, wanted] = [place, before, after].map(({ childNodes }) => Array.from(childNodes)) as [
    ChildNode[],
    ChildNode[],
    ChildNode[],
  ];
  forget(place);
  // If other code has changed the structure here, write it anew.
  if (!isAsDrawn(shown, drawn)) return place.replaceChildren(...wanted.map(fresh));
  const names = drawn.map(buildOf);
  const wantedNames = wanted.map(buildOf);
  let at = 0;
  wanted.forEach((node, i) => {
    let found = successor(names, at, wantedNames, i);
    if (found < 0) {
      const moved = strayed(names, at, wantedNames, i);
      if (moved < 0) return place.insertBefore(fresh(node), shown[at] ?? null);
      place.insertBefore(shown[moved]!, shown[at]!);
      for (const nodes of [shown, drawn, names] as unknown[][]) nodes.splice(at, 0, ...nodes.splice(moved, 1));
      found = at;
    }
    for (const gone of shown.slice(at, found)) gone.remove();
    amendNode(shown[found]!, drawn[found]!, node);
    at = found + 1;
  });
  for (const gone of shown.slice(at)) gone.remove();
}

const fresh = (node: Node): Node => document.importNode(node, true);

const isAsDrawn = (shown: readonly Node[], drawn: readonly Node[]): boolean =>
  shown.length === drawn.length && shown.every(({ nodeName }, i) => nodeName === drawn[i]!.nodeName);

/**
 * The index of the old node that can become the wanted one, or -1. Skipped nodes are removed, so none may be needed
 * later.
 */
function successor(names: readonly string[], at: number, wanted: readonly string[], i: number): number {
  const name = wanted[i]!;
  if (name === names[at]) return at;
  if (isWords(name)) return -1;
  for (let old = at; old < names.length; old += 1) {
    if (names[old] === name) return old;
    if (!isWords(names[old]!) && wanted.includes(names[old]!, i + 1)) return -1;
  }
  return -1;
}

/** The index of the wanted node further down, if it is unique: then it is moved up with its state. */
const strayed = (names: readonly string[], at: number, wanted: readonly string[], i: number): number =>
  isWords(wanted[i]!) || wanted.includes(wanted[i]!, i + 1) ? -1 : names.indexOf(wanted[i]!, at);

/** Text nodes and comments, whose names begin with "#". */
const isWords = (name: string): boolean => name.startsWith('#');

/**
 * Elements with equal results may be turned into each other. A button that becomes enabled or disabled is replaced, as
 * code that holds the old one would change the wrong state. Fields are kept with their text.
 */
function buildOf(element: Node): string {
  if (!(element instanceof Element)) return element.nodeName;
  const isButton = element.tagName === 'BUTTON';
  const places = element
    .getAttributeNames()
    .filter((name) => name.startsWith('data-') || (name === 'disabled' && isButton));
  return [element.tagName, element.classList[0], ...places, nameOf(element)].join(' ');
}

function amendNode(shown: Node, before: Node, after: Node): void {
  if (before.isEqualNode(after)) return;
  if (!(shown instanceof Element)) return void (shown.nodeValue = after.nodeValue);
  const [was, is] = [before, after] as [Element, Element];
  amendAttributes(shown, was, is);
  if (haveSameChildren(was, is)) return;
  // Keep text that the player has typed.
  if (!(shown instanceof HTMLTextAreaElement) || shown.value === shown.defaultValue) amendChildren(shown, was, is);
}

function haveSameChildren(one: Element, other: Element): boolean {
  const [ours, theirs] = [one.childNodes, other.childNodes];
  return ours.length === theirs.length && Array.from(ours).every((node, i) => node.isEqualNode(theirs[i]!));
}

function amendAttributes(shown: Element, before: Element, after: Element): void {
  for (const name of new Set([...before.getAttributeNames(), ...after.getAttributeNames()])) {
    const value = after.getAttribute(name);
    if (value === before.getAttribute(name)) continue;
    forget(shown);
    const untouched = shown instanceof HTMLInputElement && shown.value === shown.defaultValue;
    if (value === null) shown.removeAttribute(name);
    else shown.setAttribute(name, value);
    // After a control has been used, its attributes no longer change it, only its properties do.
    if (name === 'value' && untouched) shown.value = value ?? '';
    if (name === 'checked') (shown as HTMLInputElement).checked = value !== null;
    if (name === 'selected') (shown as HTMLOptionElement).selected = value !== null;
  }
}
