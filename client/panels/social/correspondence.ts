import type { CommandResult } from '../../../shared/types/commands.ts';
import { CHAT_RULES } from '../../../shared/people/chat.ts';
import type { ChatMessage } from '../../../shared/types/snapshot.ts';
import { write } from '../../kit/drawing/write.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { translate } from '../../language/i18n.ts';
import { attachChatEmoji } from './chat/chat-emoji.ts';
import { deliver, type Draft, edit } from './deliver.ts';
import { followReading, type Reading } from './reading.ts';

/** A conversation inside a panel: messages, and a text field whose draft is kept until it has been sent. */

/** A draft to one recipient. It is kept when its field is drawn again. */
export interface Letter extends Draft {
  pending: boolean;
  error: string;
  /** Updates the current text field. */
  show(): void;
}

export const newLetter = (): Letter => ({ text: '', pending: false, error: '', show() {} });

interface Words {
  log: string;
  field: string;
  placeholder: string;
  note: string;
  /** The attribute by which others find the field. */
  mark: Markup;
  formClass?: string;
}

/** The messages aren't translated automatically, so their label is translated here. */
export const correspondence = ({ log, field, placeholder, note, mark, formClass = '' }: Words): Markup => markup`
  <div class="chat-log talk-log" role="log" aria-label="${translate(log)}" tabindex="0"></div>
  <form class="talk-form ${formClass}"><input ${mark} maxlength="${CHAT_RULES.maxLength}" autocomplete="off" enterkeyhint="send"
    placeholder="${placeholder}" aria-label="${field}" /><button class="button"></button></form>
  <p class="talk-status error-line" role="status"></p>
  <p class="muted">${note}</p>`;

interface Post {
  send(id: string, text: string): Promise<CommandResult | undefined>;
  /** Whether player and recipient are still the same. */
  current(): boolean;
  failed: string;
}

export function bindLetter(section: HTMLElement, letter: Letter, { send, current, failed }: Post): void {
  const form = section.querySelector('form')!;
  const input = form.querySelector('input')!;
  const button = form.querySelector('button')!;
  const emoji = attachChatEmoji(form, input);
  letter.show = () => {
    if (input.value !== letter.text) input.value = letter.text;
    hold(button, letter.pending);
    write(button, letter.pending ? 'กำลังส่ง…' : 'ส่ง');
    write(section.querySelector('.talk-status')!, letter.error);
  };
  letter.show();
  input.addEventListener('input', () => edit(letter, input.value));
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    const { text } = letter;
    if (letter.pending || !text.trim()) return;
    emoji.close();
    const id = (letter.requestId ??= crypto.randomUUID());
    letter.pending = true;
    letter.show();
    // A phone's keyboard stays open for the next message.
    input.focus({ preventScroll: true });
    const result = await deliver({ send: () => send(id, text), current }).catch(() => undefined);
    letter.pending = false;
    letter.error = result?.ok ? '' : result?.error || failed;
    if (result?.ok && letter.text === text) edit(letter, '');
    letter.show();
  });
}

const readings = new WeakMap<HTMLElement, Reading>();

function readingOf(log: HTMLElement): Reading {
  let reading = readings.get(log);
  if (!reading) readings.set(log, (reading = followReading(log)));
  return reading;
}

/** Writes the messages and scrolls down, unless the player has scrolled up to read. */
export function writeTalk(section: HTMLElement, messages: readonly ChatMessage[], selfId: string, empty: string): void {
  const log = section.querySelector<HTMLElement>('.talk-log')!;
  const reading = readingOf(log);
  const lines = messages.map(({ id, sender, text }) => {
    const mine = sender.id === selfId;
    return markup`<p class="chat-message${mine && ' own'}" data-message="${id}"><b class="chat-person">${mine ? translate('คุณ') : sender.name}</b> ${text}</p>`;
  });
  const stay = reading.isAtEnd() ? undefined : keepLine(log);
  if (!redraw(log, lines.length ? markup`${lines}` : markup`<p class="muted">${translate(empty)}</p>`)) return;
  if (stay && messages.at(-1)?.sender.id !== selfId) stay();
  else reading.toEnd();
}

/** The oldest messages go when new ones come; the returned function puts the line that is being read back in place. */
function keepLine(log: HTMLElement): () => void {
  const top = (line?: Element | null): number => line?.getBoundingClientRect().top ?? 0;
  const edge = top(log);
  const read = [...log.querySelectorAll<HTMLElement>('[data-message]')].find((line) => top(line) >= edge);
  const before = top(read);
  return () => {
    const again = read && log.querySelector(`[data-message="${CSS.escape(read.dataset.message!)}"]`);
    if (again) log.scrollTop += top(again) - before;
  };
}
