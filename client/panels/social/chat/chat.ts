import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Person } from '../../../../shared/types/social.ts';
import { isOwn } from '../../../kit/pressing/aim.ts';
import { readPreference, writePreference } from '../../../kit/local-preferences.ts';
import type { Widgets } from '../../../core/widgets.ts';
import { announceBuy } from './buy-dialog.ts';
import { announceSale, type ChatActions, chatPerson, saleDetail } from './chat-actions.ts';
import { type ChannelId, emptyLine, isChannel } from './chat-channels.ts';
import { attachChatEmoji } from './chat-emoji.ts';
import { chatLog } from './chat-log.ts';
import { channelMenu } from './chat-menu.ts';
import { mayPost, post, type } from './chat-sending.ts';
import { bindResize, fitSize, isSize, NARROW, roomAround, type Size } from './chat-size.ts';
import { follow, newChat, type News } from './chat-state.ts';
import { chatView } from './chat-view.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** The chat window with five channels, each with its own draft. */

export interface ChatOptions {
  send: Send;
  /** Called when the player starts writing, to stop the character. */
  onFocus?(): void;
  onFriends?(): void;
  /** Called for new offers and requests in the sales channel. */
  notify?(text: string): void;
  /** Whether it is folded when the city is entered, even if the player left it open. */
  beginsFolded?(state: StateSnapshot): boolean;
}

const KEYBOARD = 100;
/** Below this height a phone's keyboard leaves room for little more than the field. */
const LOW = 260;
/** Keys that are handled here and must not reach the game. */
const OWN_KEYS = /^(Enter| |Escape|Arrow.*|Home|End)$/;

export function mountChat(
  root: HTMLElement,
  { send, onFocus = () => {}, onFriends = () => {}, notify = () => {}, beginsFolded = () => false }: ChatOptions,
): Widgets['chat'] {
  const stored = readPreference('chat-channel');
  const storedSize = readPreference('chat-size');
  const chat = newChat(isChannel(stored) ? stored : 'server');
  let opened = readPreference('chat-open', !matchMedia(NARROW).matches) === true;
  let suppressed = false;
  let size = isSize(storedSize) ? storedSize : undefined;
  let sizing = 0;

  root.hidden = true;
  const view = chatView(root);
  const { toggle, handle, latest, trigger, form, input } = view;
  const actions = (): ChatActions => ({ send, self: chat.self!, onWhisper });
  const emoji = attachChatEmoji(form, input);
  const menu = channelMenu(view.menu, trigger, { onOpen: emoji.close, onChoose: writeIn });
  const log = chatLog(view.log, {
    onPerson: (person) => chatPerson(person, actions()),
    onSale: (message) => void saleDetail(message, actions()),
    onEnd: seeLatest,
  });

  const isShown = (): boolean => opened && !suppressed && !!chat.self;
  const isRead = (channel: ChannelId): boolean => isShown() && channel === chat.channel && log.isAtEnd();
  const markShell = (): void => void document.querySelector('#game-shell')?.classList.toggle('chat-open', isShown());

  function render(): void {
    const { channel, group, self } = chat;
    if (view.writeChrome(chat)) menu.mark(channel);
    const { history } = chat.channels[channel];
    if (view.changed('log', self?.id, channel, history.length, history.at(-1)?.id, !group)) {
      log.show(channel, history, self?.id, emptyLine(channel, chat));
      if (log.isAtEnd() && isShown()) readLatest();
      else latest.hidden = !history.length || log.isAtEnd();
    }
    view.writeBadges(chat);
    view.writeComposer(chat);
  }

  function readLatest(): void {
    log.toEnd();
    seeLatest();
  }

  function seeLatest(): void {
    latest.hidden = true;
    if (!isShown()) return;
    chat.channels[chat.channel].unread = 0;
    view.writeBadges(chat);
  }

  function choose(channel: ChannelId): void {
    menu.close();
    emoji.close();
    assign(chat, { channel, error: '' });
    writePreference('chat-channel', channel);
    render();
    readLatest();
  }

  /** Whoever chooses a channel writes there next. A phone's keyboard covers much and comes only when asked for. */
  function writeIn(channel: ChannelId): void {
    choose(channel);
    const asks = input.disabled || matchMedia('(pointer: coarse)').matches;
    (asks ? trigger : input).focus({ preventScroll: true });
  }

  /** Folds or unfolds the window. The state is stored only if the player did it. */
  function setOpen(open: boolean, { remember = true, writing = false } = {}): void {
    if (!open) {
      emoji.close();
      menu.close();
      leave();
    }
    opened = open;
    if (remember) writePreference('chat-open', open);
    view.writeToggle(open);
    markShell();
    // Before there is a player nothing is shown that could be measured.
    if (!open || !isShown()) return;
    restoreSize();
    readLatest();
    if (writing && chat.online) input.focus({ preventScroll: true });
  }

  function leave(): void {
    const focused = document.activeElement as HTMLElement | null;
    if (focused && root.contains(focused)) focused.blur();
  }

  /**
   * Resizes the window within the limits of the page; the styles keep it clear of what stands beside it. The wanted size
   * is kept for when there is more room.
   */
  function resize(wanted: Size): Size {
    const fitted = fitSize(wanted, roomAround(root));
    root.style.setProperty('--chat-width', `${fitted.width}px`);
    root.style.setProperty('--chat-height', `${fitted.height}px`);
    root.classList.add('sized');
    return fitted;
  }

  /** Restores the stored size with the next frame. Hidden windows can't be measured, so they wait until they are shown. */
  function restoreSize(): void {
    if (!size) return;
    cancelAnimationFrame(sizing);
    sizing = requestAnimationFrame(() => size && opened && !root.hidden && resize(size));
  }

  function hide(on: boolean): void {
    if (root.hidden === on) return;
    root.hidden = on;
    restoreSize();
    markShell();
  }

  function onWhisper({ id, name }: Person): void {
    if (id !== chat.recipient?.id) delete chat.channels.whisper.draft.requestId;
    chat.recipient = { id, name };
    choose('whisper');
    setOpen(true, { writing: true });
  }

  async function submit(): Promise<void> {
    const { channel, online } = chat;
    if (channel === 'sales' && online) return announceSale(actions());
    if (!mayPost(chat)) return;
    emoji.close();
    const sending = post(chat, send, () => view.writeComposer(chat));
    input.focus({ preventScroll: true });
    if ((await sending) && chat.channel === channel) readLatest();
  }

  function onKey(event: KeyboardEvent): void {
    // Escape leaves the focus on the folded window's button, and the player goes on playing.
    if (!opened) return;
    // Whoever has clicked on something here and plays on attacks; the game knows who presses buttons by key.
    if (event.key === ' ' && event.target !== input && !menu.isOpen()) return;
    if (event.isComposing || event.keyCode === 229) {
      if (event.key === 'Enter') event.preventDefault();
      return event.stopPropagation();
    }
    if (event.target === input || OWN_KEYS.test(event.key)) event.stopPropagation();
    if (event.key !== 'Escape') return;
    event.preventDefault();
    if (menu.isOpen()) {
      menu.close();
      trigger.focus();
    } else {
      setOpen(false);
      toggle.focus();
    }
  }

  /** Adapts to a change of the window or of a phone's keyboard. */
  function fitPage(): void {
    menu.place();
    const { height = innerHeight, offsetTop = 0 } = visualViewport ?? {};
    const inset = Math.max(0, innerHeight - height - offsetTop);
    root.style.setProperty('--keyboard', `${inset}px`);
    root.classList.toggle('chat-keyboard', inset > KEYBOARD);
    root.classList.toggle('chat-low', height < LOW);
    restoreSize();
  }

  // Clicks by scripts don't store the state; opening by keyboard also focuses the text field.
  toggle.addEventListener('click', (event) =>
    setOpen(!opened, { remember: isOwn(event), writing: isOwn(event) && !event.detail }),
  );
  bindResize(
    handle,
    () => root.getBoundingClientRect(),
    (wanted) => {
      size = resize(wanted);
      writePreference('chat-size', size);
    },
  );
  view.friends.addEventListener('click', () => {
    // The next Escape is meant for the panel.
    leave();
    onFriends();
  });
  latest.addEventListener('click', readLatest);
  input.addEventListener('focus', onFocus);
  input.addEventListener('input', () => {
    type(chat, input.value);
    view.writeComposer(chat);
  });
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void submit();
  });
  view.buy.addEventListener('click', () => chat.online && announceBuy({ send }));
  root.addEventListener('keydown', onKey);
  addEventListener('resize', fitPage);
  visualViewport?.addEventListener('resize', fitPage);
  visualViewport?.addEventListener('scroll', fitPage);
  document.addEventListener('vsp-language-change', () => {
    view.forget('chrome');
    render();
    log.translate();
  });
  // Nothing is measured yet: it is put up before the city is first drawn.
  setOpen(opened, { remember: false });

  return {
    update(state) {
      if (!chat.self && beginsFolded(state)) setOpen(false, { remember: false });
      const news = follow(chat, state);
      for (const { channel, fresh } of news) if (!isRead(channel)) chat.channels[channel].unread += fresh.length;
      const sales = news.find(({ channel }) => channel === 'sales');
      if (sales && !suppressed) notify(headline(sales));
      hide(suppressed);
      render();
    },
    connection(ok) {
      chat.online = ok;
      view.writeComposer(chat);
    },
    suppress(on) {
      if (suppressed === on) return;
      suppressed = on;
      if (on) {
        menu.close();
        leave();
      }
      hide(on || !chat.self);
    },
    focus() {
      if (!chat.self || !chat.online || suppressed) return;
      // Notices and offers have no field to write in.
      if (chat.channel === 'system' || chat.channel === 'sales') choose('server');
      setOpen(true, { writing: true });
    },
    close() {
      if (!opened) return false;
      setOpen(false);
      return true;
    },
  };
}

/** A single notification for several new offers, showing the last one. */
function headline({ fresh }: News): string {
  const { sender, sale, text } = fresh.at(-1)!;
  const last =
    sale?.intent === 'buy'
      ? `ซื้อ/ขาย · ${asWritten(sender.name)} ประกาศรับซื้อ: ${text}`
      : `ซื้อ/ขาย · ${asWritten(sender.name)} ประกาศขาย: ${text}`;
  return fresh.length > 1 ? `${last} · มี ${fresh.length} ประกาศใหม่` : last;
}
