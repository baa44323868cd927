/*
 * Binds a name field so that each edit cuts the text to the longest allowed length, renews the
 * counter and shows or clears the complaint. The caller gets `update` to run the same steps after
 * setting the value itself.
 */
import { complain } from '../kit/complain.ts';
import {
  normalizedPlayerName,
  PLAYER_NAME_MAX_LENGTH,
  playerNameHelp,
  playerNameLength,
} from '../../shared/people/name-change.ts';

/** Applies the rules for names to a field and shows the number of letters below it. */
export function bindPlayerNameInput(input: HTMLInputElement): { update(): void; counter: HTMLElement } {
  const counter = document.createElement('small');
  counter.className = 'service-note';
  counter.id = `${input.form?.id || 'player-name'}-length`;
  counter.setAttribute('aria-live', 'polite');
  input.after(counter);
  input.setAttribute('aria-describedby', `${input.getAttribute('aria-describedby') ?? ''} ${counter.id}`.trim());
  // `maxLength` counts UTF-16 units, of which some letters need two.
  input.maxLength = 2 * PLAYER_NAME_MAX_LENGTH;
  let composing = false;

  function update(): void {
    if (playerNameLength(input.value) > PLAYER_NAME_MAX_LENGTH) {
      // Setting the value moves the caret, so its place is kept and put back, at most at the new
      // end. Cutting by code points never splits a surrogate pair.
      const caret = input.selectionStart ?? 0;
      input.value = Array.from(input.value.normalize('NFC')).slice(0, PLAYER_NAME_MAX_LENGTH).join('');
      const place = Math.min(caret, input.value.length);
      input.setSelectionRange(place, place);
    }
    counter.textContent = `${playerNameLength(input.value)} / ${PLAYER_NAME_MAX_LENGTH} ตัวอักษร`;
    // An empty field gets no complaint.
    complain(input, input.value && !normalizedPlayerName(input.value) ? playerNameHelp(input.value) : undefined);
  }

  input.addEventListener('compositionstart', () => (composing = true));
  input.addEventListener('compositionend', () => {
    composing = false;
    update();
  });
  // Rewriting the value amid a composition would disturb the input method, so `compositionend`
  // catches up.
  input.addEventListener('input', () => composing || update());
  update();
  return { update, counter };
}
