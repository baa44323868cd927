import { amount } from '../../../language/numbers.ts';
import { thaiDate } from '../../../../shared/economy/thai-day.ts';
import type { Person } from '../../../../shared/types/social.ts';
import type { ChatMessage } from '../../../../shared/types/snapshot.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { translate } from '../../../language/i18n.ts';
import { unitWord } from '../../common/items/money.ts';
import { followReading, type Reading } from '../reading.ts';

/**
 * The messages of the shown channel. New ones are appended and old ones never rewritten, or screen readers would repeat
 * them.
 */

interface LogOptions {
  onPerson(person: Person): void;
  onSale(message: ChatMessage): void;
  /** The reader has come to the end without being taken there. */
  onEnd(): void;
}

export interface ChatLog extends Reading {
  /** Adds and removes messages. Only the system's own are translated. */
  show(channel: string, history: readonly ChatMessage[], selfId: string | undefined, empty: string): void;
  translate(): void;
}

export function chatLog(log: HTMLElement, { onPerson, onSale, onEnd }: LogOptions): ChatLog {
  const rows = new Map<string, HTMLElement>();
  const messages = new WeakMap<Element, ChatMessage>();
  let shown = '';
  let ownId: string | undefined;
  // Safari lets the text slip under its reader when lines above it go.
  const staysInPlace = CSS.supports('overflow-anchor', 'auto');
  const reading = followReading(log, onEnd);

  log.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    const message = messages.get(button?.closest('.chat-message') ?? log);
    if (!button || !message) return;
    const { sender, recipient } = message;
    if (button.matches('.chat-sale')) onSale(message);
    else onPerson(recipient && sender.id === ownId ? recipient : sender);
  });

  function clear(): void {
    rows.clear();
    log.replaceChildren();
    reading.toEnd();
  }

  function add(message: ChatMessage, system: boolean): void {
    const row = document.createElement('p');
    row.className = message.sender.id === ownId ? 'chat-message own' : 'chat-message';
    row.innerHTML = line(message, system).text;
    messages.set(row, message);
    rows.set(message.id, row);
    log.append(row);
  }

  return {
    show(channel, history, selfId, empty) {
      if (channel !== shown || selfId !== ownId || !history.length || !rows.size) clear();
      ownId = selfId;
      shown = channel;
      if (!history.length) log.innerHTML = markup`<p class="muted">${inOwnWords(empty)}</p>`.text;
      const kept = new Set(history.map(({ id }) => id));
      const below = staysInPlace || reading.isAtEnd() ? 0 : log.scrollHeight - log.scrollTop;
      for (const [id, row] of rows)
        if (!kept.has(id)) {
          row.remove();
          rows.delete(id);
        }
      if (below) log.scrollTop = log.scrollHeight - below;
      for (const message of history) if (!rows.has(message.id)) add(message, channel === 'system');
    },
    ...reading,
    translate() {
      for (const text of log.querySelectorAll<HTMLElement>('[data-thai]'))
        text.textContent = translate(text.dataset.thai!);
    },
  };
}

/** The log isn't translated automatically, as players write in it, so mark the system's texts. */
const inOwnWords = (thai: string): Markup => markup`<span data-thai="${thai}">${translate(thai)}</span>`;

function line({ at, sender, recipient, text, sale }: ChatMessage, system: boolean): Markup {
  // The browser's own formats take longer than all the rest of a line.
  const clock = thaiDate(at).toISOString().slice(11, 16);
  const words = sale
    ? markup`<button type="button" class="chat-sale">${inOwnWords(text)} · ${priceOf(sale)}</button>`
    : system
      ? inOwnWords(text)
      : markup`<span>${text}</span>`;
  return markup`<time datetime="${new Date(at).toISOString()}">${clock}</time>
    <button type="button" class="chat-person">${sender.name}${recipient && ` → ${recipient.name}`}: </button>${words}`;
}

function priceOf({ price, currency, intent, quantity }: NonNullable<ChatMessage['sale']>): string {
  const asked = `${amount(price)} ${translate(unitWord(currency))}`;
  return intent === 'buy' ? `${asked}${translate('/ชิ้น')} ×${quantity}` : asked;
}
