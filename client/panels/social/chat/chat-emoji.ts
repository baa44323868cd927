/*
 * Adds an emoji button and its picker to a message form. Opening draws the choices and starts
 * listening for presses outside the form; closing ends that, and choosing an emoji inserts it and
 * closes too.
 */
import { markup } from '../../../kit/drawing/markup.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';

/** The emoji picker of all message fields. It inserts at the cursor. */

// prettier-ignore
export const CHAT_EMOJI: readonly string[] = Object.freeze([
  '😀', '😂', '😍', '🥺', '😎', '😭', '😡', '👍', '👎', '👏', '🙏', '💪', '❤️', '💔', '🔥', '✨',
  '🎉', '✅', '❌', '👀', '💀', '🧟', '🧠', '🩹', '💊', '🔫', '🪓', '🎣', '🍗', '💰', '💎', '🏆',
]);

export interface EmojiPicker {
  close(): void;
}

const BUTTON = markup`<button type="button" class="emoji-toggle" aria-expanded="false" aria-label="เลือก Emoji" title="เลือก Emoji">☺</button>`;

const PICKER = markup`<div class="emoji-picker" role="group" aria-label="Emoji สำหรับแชท" hidden></div>`;

const CHOICES = markup`${CHAT_EMOJI.map(
  (emoji) => markup`<button type="button" data-emoji="${emoji}" aria-label="ใส่ ${emoji}">${emoji}</button>`,
)}`;

/**
 * The button must land right after the input and the picker last in the form, since both are then
 * found by position.
 */
export function attachChatEmoji(form: HTMLFormElement, input: HTMLInputElement): EmojiPicker {
  input.insertAdjacentHTML('afterend', BUTTON.text);
  form.insertAdjacentHTML('beforeend', PICKER.text);
  const toggle = input.nextElementSibling as HTMLButtonElement;
  const picker = form.lastElementChild as HTMLElement;

  const outside = ({ target }: Event): void => {
    if (!form.contains(target as Node)) set(false);
  };

  function set(open: boolean): void {
    if (open) redraw(picker, CHOICES);
    picker.hidden = !open;
    toggle.setAttribute('aria-expanded', String(open));
    // Listens in the capture phase, so a handler that stops the event further down can't keep the
    // picker open.
    if (open) document.addEventListener('pointerdown', outside, true);
    else document.removeEventListener('pointerdown', outside, true);
  }

  function insert(emoji: string): void {
    const start = input.selectionStart ?? input.value.length;
    const end = input.selectionEnd ?? start;
    // Lengths count UTF-16 units, and '😀' takes 2: with a limit of 10 and 9 units typed, 11 is too
    // long and nothing is inserted. Selected text is replaced, so it doesn't count. The input
    // needs a maxlength.
    if (input.value.length - (end - start) + emoji.length <= input.maxLength) {
      input.setRangeText(emoji, start, end, 'end');
      // setRangeText fires no event of its own, so listeners are told here.
      input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
    set(false);
    input.focus();
  }

  toggle.addEventListener('click', () => set(!!picker.hidden));
  picker.addEventListener('click', ({ target }) => {
    const { emoji } = (target as HTMLElement).dataset;
    if (emoji) insert(emoji);
  });
  form.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || picker.hidden) return;
    event.preventDefault();
    // Escape closes only the picker, not whatever surrounds the form.
    event.stopPropagation();
    set(false);
    toggle.focus();
  });
  return { close: () => set(false) };
}
