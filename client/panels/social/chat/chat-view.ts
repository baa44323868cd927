/*
 * Builds the chat window's markup inside a given element and returns its parts together with
 * functions that bring them up to date from the chat state. The state is only read here; events
 * are bound by the caller. Most updates first compare a signature of the values they depend on
 * with the last one stored under a name, and stop if nothing differs. The frame must be written
 * before the parts are looked up, and the emoji button must exist before the composer is first
 * drawn.
 */
import { CHAT_RULES } from '../../../../shared/people/chat.ts';
import { write, writeAttribute } from '../../../kit/drawing/write.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { hold } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { translate } from '../../../language/i18n.ts';
import { CHANNELS, placeholder, scopeLine } from './chat-channels.ts';
import { CHANNEL_MENU } from './chat-menu.ts';
import { mayPost } from './chat-sending.ts';
import { type ChatState, unreadIn } from './chat-state.ts';

/** Draws the chat window. Each part is written only when it has changed. */

const MOST_COUNTED = 99;
const { maxLength } = CHAT_RULES;

const FRAME = markup`
  <button type="button" class="chat-toggle" aria-controls="chat-body">
    <span aria-hidden="true">◉</span><svg class="sign" aria-hidden="true"><use href="#sign-talk" /></svg> <b>แชทผู้รอดชีวิต</b> <kbd translate="no">Enter</kbd>
    <span class="count" data-unread="all" hidden></span><i class="chat-sign" aria-hidden="true"></i></button>
  <button type="button" class="chat-resize" aria-label="ปรับขนาดแชท" title="ลากมุมนี้เพื่อปรับขนาด · ใช้ปุ่มลูกศรได้">⤢</button>
  <div id="chat-body" class="chat-body">
    ${CHANNEL_MENU}
    <div class="chat-head"><p id="chat-scope" class="chat-scope"></p>
      <button type="button" class="chat-friends"><span>แชทเพื่อน</span> <span class="count" data-unread="friends" hidden></span></button></div>
    <div class="chat-history"><div id="chat-log" class="chat-log" role="log" aria-live="polite" aria-relevant="additions" tabindex="0"></div>
      <button type="button" class="chat-latest" aria-label="เลื่อนไปข้อความล่าสุด" title="ข้อความล่าสุด" hidden>↓</button></div>
    <div class="chat-composer">
      <button type="button" class="chat-channel" aria-haspopup="menu" aria-expanded="false"><i aria-hidden="true"></i>
        <span><small>ช่องสนทนา</small><b></b></span><span class="count" data-unread="channels" hidden></span><i aria-hidden="true">⌄</i></button>
      <form><label class="visually-hidden" for="chat-input"></label>
        <input id="chat-input" maxlength="${maxLength}" autocomplete="off" enterkeyhint="send" aria-describedby="chat-scope chat-status" />
        <button class="button chat-send"></button>
        <button type="button" class="button-quiet chat-buy" data-i18n-sense="ปุ่ม" hidden>ประกาศรับซื้อ</button></form>
    </div>
    <footer class="chat-foot"><span id="chat-status" role="status"></span><span class="chat-count" translate="no"></span></footer>
  </div>`;

/**
 * Replaces whatever the element contained, so elements found or listeners bound inside it earlier
 * are lost. The selectors are asserted to match: a class renamed in the frame alone gives null
 * here and fails only when that part is used.
 */
export function chatView(root: HTMLElement) {
  root.innerHTML = FRAME.text;
  const part = <T extends HTMLElement = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const parts = {
    toggle: part('.chat-toggle'),
    handle: part('.chat-resize'),
    body: part('.chat-body'),
    menu: part('.chat-menu'),
    friends: part('.chat-friends'),
    log: part('.chat-log'),
    latest: part('.chat-latest'),
    trigger: part('.chat-channel'),
    form: part<HTMLFormElement>('form'),
    input: part<HTMLInputElement>('#chat-input'),
    buy: part<HTMLButtonElement>('.chat-buy'),
  };
  const sendButton = part<HTMLButtonElement>('.chat-send');
  const status = part('#chat-status');

  const signatures = new Map<string, string>();
  // Stores the new signature before returning true, so the caller has to write then; a second call
  // with the same values returns false. A name that was never stored or has been forgotten counts
  // as changed.
  const changed = (name: string, ...values: unknown[]): boolean => {
    const now = signatureOf(values);
    if (signatures.get(name) === now) return false;
    signatures.set(name, now);
    return true;
  };

  /** Writes the channel's name and recipients; returns whether they changed. */
  function writeChrome(chat: ChatState): boolean {
    const { channel, group, recipient } = chat;
    // Names are compared as well as the group's id, so a renamed group is redrawn. The language
    // isn't among the values, which is why a language change has to forget this signature first.
    if (!changed('chrome', channel, group?.id, group?.name, recipient?.name)) return false;
    const { label, icon } = CHANNELS[channel];
    redraw(part('.chat-scope'), scopeLine(channel, chat));
    writeAttribute(parts.input, 'placeholder', placeholder(channel, chat));
    write(part('form label'), `ข้อความช่อง ${label}`);
    // The log isn't translated automatically, and neither is its label.
    parts.log.setAttribute('aria-label', translate(`ข้อความช่อง ${label}`));
    write(part('.chat-channel > i'), icon);
    write(part('.chat-channel b'), label);
    writeAttribute(parts.trigger, 'aria-label', `ช่องสนทนา · ${label}`);
    return true;
  }

  function writeBadges(chat: ChatState): void {
    const friends = chat.self?.friendChatUnread ?? 0;
    const { server, group, sales, whisper } = chat.channels;
    const channels = unreadIn(chat);
    // Each key must match a data-unread attribute in the markup, since the loop below finds the
    // badge by it. The sums nest: 3 unread messages in the channels and 2 from friends give
    // channels 3, friends 2 and all 5.
    const counts = {
      server: server.unread,
      group: group.unread,
      sales: sales.unread,
      whisper: whisper.unread,
      channels,
      friends,
      all: channels + friends,
    };
    if (!changed('badges', counts)) return;
    for (const [name, count] of Object.entries(counts)) {
      const badge = part(`[data-unread="${name}"]`);
      badge.hidden = !count;
      // A count of 99 is shown as it is, 100 becomes 99+, and 0 hides the badge.
      badge.textContent = count > MOST_COUNTED ? `${MOST_COUNTED}+` : String(count);
    }
  }

  /** Updates the message field and its button. */
  function writeComposer(chat: ChatState): void {
    const { channel, channels, online, pending, group, recipient, error, notice } = chat;
    const { text } = channels[channel].draft;
    const { input, form, buy } = parts;
    // Stands before the check and writes only a differing text. While the player types, draft and
    // field are equal and the caret stays where it is; after a channel change or a sent message
    // the field takes over the draft's text.
    if (input.value !== text) input.value = text;
    // The values must cover everything read below, including what mayPost() looks at. One left out
    // would leave the button or the status line outdated until another changes.
    if (!changed('composer', online, pending, channel, !!recipient, group?.id, text, error, notice)) return;
    const sales = channel === 'sales';
    const system = channel === 'system';
    // A whisper without a recipient or a group channel without a group has nobody to write to, so
    // the field is disabled.
    const alone = (channel === 'whisper' && !recipient) || (channel === 'group' && !group);
    input.disabled = sales || system || alone;
    // A disabled field loses the focus: what is being typed would be taken for the game's keys.
    input.readOnly = !online;
    // The emoji button isn't spelled out in the frame but attached later, so it is looked up at
    // the time of writing.
    input.hidden = part('.emoji-toggle').hidden = sales;
    form.hidden = part('.chat-foot').hidden = system;
    buy.hidden = !sales;
    hold(buy, !online);
    // In the sales channel this button announces an offer and needs no text. mayPost() is false
    // for that channel and would hold the button for good.
    hold(sendButton, sales ? !online || pending : !mayPost(chat));
    write(sendButton, pending ? '…' : sales ? 'ประกาศขาย' : 'ส่ง');
    // Both the length here and the field's maxlength count UTF-16 units, so an emoji made of two
    // units counts as 2 in each.
    write(part('.chat-count'), `${text.length}/${maxLength}`);
    // A lost connection hides an error, an error hides a notice, and the key hint appears when
    // there is none of them. The error style below therefore needs the connection too.
    write(status, !online ? 'กำลังเชื่อมต่อใหม่…' : error || notice || 'Enter ส่ง · Esc ย่อ');
    status.classList.toggle('error-line', online && !!error);
  }

  // Has no signature check and sets everything at each call. The resize handle disappears with the
  // body, because a folded window has no size to drag.
  function writeToggle(open: boolean): void {
    const { toggle, body, handle } = parts;
    body.hidden = handle.hidden = !open;
    write(part('.chat-sign'), open ? '−' : '＋');
    writeAttribute(toggle, 'aria-label', open ? 'แชทผู้รอดชีวิต · ย่อแชท' : 'แชทผู้รอดชีวิต · เปิดแชท');
    writeAttribute(toggle, 'title', open ? 'ย่อแชท · Esc' : 'เปิดแชท · Enter');
    toggle.setAttribute('aria-expanded', String(open));
    root.classList.toggle('expanded', open);
  }

  return {
    ...parts,
    changed,
    // Makes the next changed() with this name return true, even for equal values.
    forget: (name: string) => signatures.delete(name),
    writeChrome,
    writeBadges,
    writeComposer,
    writeToggle,
  };
}
