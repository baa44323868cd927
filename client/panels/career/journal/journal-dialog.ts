/*
 * Creates a modal layer whose hidden class is also the record of whether it is open. Escape and a
 * click beside the panel call the given close function rather than hide, so the owner takes part
 * in closing. While the layer is open, Tab wraps around at both ends; show remembers the focused
 * element, and hide returns the focus to it.
 */
import { linkStyles } from '../../../kit/loading/link-styles.ts';
import { JOURNAL_NAME } from './journal-frame.ts';

/** The journal's window above the game. It keeps the keyboard focus inside and gives it back when closed. */
export interface JournalDialog {
  readonly element: HTMLElement;
  readonly isOpen: boolean;
  show(): void;
  hide(): void;
  /** After a change of character the focus isn't given back. */
  forgetOpener(): void;
}

/** Style sheets of the journal, each with the mark that tells whether it is loaded. */
const SHEETS = {
  '/survivor-upgrade.css': 'survivorUpgradeStyle',
  '/survivor-collection.css': 'survivorCollectionStyle',
};

export function linkSheets(): void {
  for (const [address, mark] of Object.entries(SHEETS)) linkStyles(address, mark);
}

const FOCUSABLE = 'button:enabled, input:enabled, select:enabled, summary';

export function createJournalDialog(root: HTMLElement, close: () => void): JournalDialog {
  const layer = document.createElement('div');
  layer.className = 'survivor-layer survivor-upgrade-layer hidden';
  const element = document.createElement('section');
  element.className = 'survivor-panel panel';
  element.tabIndex = -1;
  element.setAttribute('role', 'dialog');
  element.setAttribute('aria-modal', 'true');
  element.setAttribute('aria-label', JOURNAL_NAME);
  layer.append(element);
  root.append(layer);
  let opener: HTMLElement | null = null;
  const isOpen = (): boolean => !layer.classList.contains('hidden');

  function turnAround(event: KeyboardEvent): void {
    // Collected at each press, because the content can change between presses. Controls without a
    // box on the page are left out, as they can't take the focus.
    const controls = Array.from(element.querySelectorAll<HTMLElement>(FOCUSABLE)).filter(
      (control) => control.getClientRects().length > 0,
    );
    const [first, last] = [controls[0], controls.at(-1)];
    const focused = document.activeElement;
    // Tab on the last control leads to the first, and Shift+Tab on the first, or on the panel
    // itself, to the last. Elsewhere the browser moves the focus.
    const leaves = event.shiftKey ? focused === first || focused === element : focused === last;
    const next = event.shiftKey ? last : first;
    if (!leaves || !next) return;
    event.preventDefault();
    next.focus();
  }

  layer.addEventListener('click', ({ target }) => {
    if (target === layer) close();
  });
  document.addEventListener('keydown', (event) => {
    // Keys belong to dialogs above the journal first.
    if (!isOpen() || document.querySelector('dialog[open]')) return;
    if (event.key === 'Tab') turnAround(event);
    if (event.key !== 'Escape') return;
    event.preventDefault();
    close();
  });

  return {
    element,
    get isOpen() {
      return isOpen();
    },
    show() {
      // A second show while open must not record a control of the journal as the opener.
      if (!isOpen()) opener = document.activeElement as HTMLElement | null;
      layer.classList.remove('hidden');
    },
    hide() {
      if (!isOpen()) return;
      layer.classList.add('hidden');
      // The opener may have left the page meanwhile; then the focus isn't moved.
      if (opener?.isConnected) opener.focus({ preventScroll: true });
    },
    forgetOpener: () => void (opener = null),
  };
}
