import { nameOf } from './same.ts';
import { forget } from './write.ts';

/** Nothing in here is loaded or run. */
const inert = typeof document === 'undefined' ? undefined : document.implementation.createHTMLDocument();

/**
 * Takes a region from one markup to the next and touches only what differs between the two. Whatever else stands there
 * lives on: scroll, focus, selection, typed words, open folds, and what others have put into their places. The markups
 * are compared, not the page, which may speak another language by now.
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
  // Whoever has written here meanwhile is written over.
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

/** Which of the old nodes from `at` on becomes the wanted one; none of those that are passed over may be wanted later. */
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

/** Where the wanted one stands further down, if it is sure to be that one: it comes up with all that is its own. */
const strayed = (names: readonly string[], at: number, wanted: readonly string[], i: number): number =>
  isWords(wanted[i]!) || wanted.includes(wanted[i]!, i + 1) ? -1 : names.indexOf(wanted[i]!, at);

/** Words and comments have no name of their own, only the browser's. */
const isWords = (name: string): boolean => name.startsWith('#');

/**
 * Only what is built alike becomes the other. A button that comes into use or goes out of it is another one, since
 * whoever holds the old one frees only that. Fields stay, with what was typed into them.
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
  // Words that the player has typed stay.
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
    // Once a control has been used, it listens to its properties alone.
    if (name === 'value' && untouched) shown.value = value ?? '';
    if (name === 'checked') (shown as HTMLInputElement).checked = value !== null;
    if (name === 'selected') (shown as HTMLOptionElement).selected = value !== null;
  }
}
