/*
 * Draws a private conversation with one peer, keeps a letter for each peer, and reports received
 * messages as read. On each redraw, renderFriendConversation looks up the state kept for the root,
 * finds the chosen peer, creates or reuses the section, writes the messages and calls tellReading
 * last. Opening or ending a conversation sets view.peer and then calls rerender, so what is drawn
 * follows from that one field. Letters sit in the kept state and not in the DOM, so they outlive
 * their section.
 */
import { CHAT_RULES } from '../../../../shared/people/chat.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { FriendRecord, PrivateMessage } from '../../../../shared/types/social.ts';
import { write } from '../../../kit/drawing/write.ts';
import { Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { bindLetter, correspondence, type Letter, newLetter, writeTalk } from '../correspondence.ts';

/** Private messages with another player, inside the panel from which they were opened. */

interface Conversations {
  owner: string;
  /** Id of the other player. */
  peer?: string;
  letters: Map<string, Letter>;
  /** Messages that are being reported as read. */
  reading: Set<string>;
}

/**
 * Held weakly by panel element, so the state can be collected together with the element.
 */
const known = new WeakMap<HTMLElement, Conversations>();

function conversationsIn(root: HTMLElement, owner: string): Conversations {
  let view = known.get(root);
  // A different player id replaces the whole state, so one account's letters and open peer do not
  // carry over to another.
  if (view?.owner !== owner) known.set(root, (view = { owner, letters: new Map(), reading: new Set() }));
  return view;
}

const KEPT = `เก็บ ${CHAT_RULES.keptPrivately} ข้อความล่าสุด`;

/**
 * Draws the open conversation below the panel's content. Elements with `data-friend-chat` (a player's id) open one;
 * `rerender` then draws the panel again.
 */
export function renderFriendConversation(
  root: HTMLElement,
  self: SelfState,
  send: Send,
  rerender: () => void,
  peers: readonly FriendRecord[] = self.friends ?? [],
  backLabel = '← รายชื่อเพื่อน',
): void {
  const view = conversationsIn(root, self.id);
  const open = (peer?: string): void => {
    view.peer = peer;
    rerender();
  };
  press(root, '[data-friend-chat]', ({ dataset }) => open(dataset.friendChat));
  press(root, '[data-end-chat]', () => open());

  const peer = peers.find(({ id }) => id === view.peer);
  let section = root.querySelector<HTMLElement>(':scope > .friend-conversation');
  // A section is bound to one peer's letter and labels. It is replaced when the peer changes and
  // otherwise reused, which keeps its input field across redraws.
  if (section && section.dataset.peer !== peer?.id) {
    section.remove();
    section = null;
  }
  root.classList.toggle('friends-chatting', !!peer);
  // A peer who is no longer in the list is forgotten, so the conversation does not reopen by
  // itself if that player returns to the list later.
  if (!peer) return void delete view.peer;
  section ??= openSection(root, view, peer, send, backLabel);
  write(section.querySelector('.friend-presence')!, peer.online ? '● ออนไลน์ · บทสนทนาส่วนตัว' : 'ออฟไลน์ · ฝากข้อความไว้ได้');
  const talk = (self.friendMessages ?? []).filter(({ peerId }) => peerId === peer.id);
  writeTalk(section, talk, self.id, `เริ่มสนทนาส่วนตัว · ${KEPT}`);
  tellReading(view, peer.id, talk, send);
}

function openSection(
  root: HTMLElement,
  view: Conversations,
  { id, name }: FriendRecord,
  send: Send,
  backLabel: string,
): HTMLElement {
  const section = document.createElement('section');
  section.className = 'friend-conversation';
  section.dataset.peer = id;
  section.innerHTML = markup`
    <header><button type="button" class="button-quiet" data-end-chat>${backLabel}</button>
      <h3><span>แชทกับ</span> <span class="player-name">${name}</span></h3><p class="friend-presence muted"></p></header>
    ${correspondence({
      log: `แชทส่วนตัวกับ ${asWritten(name)}`,
      field: `ข้อความถึง ${asWritten(name)}`,
      placeholder: 'พิมพ์ข้อความส่วนตัว…',
      note: `แชทส่วนตัว · ${KEPT} · สูงสุด ${CHAT_RULES.maxLength} ตัวอักษร`,
      mark: new Markup('name="friendMessage"'),
    })}`.text;
  root.append(section);
  let letter = view.letters.get(id);
  if (!letter) view.letters.set(id, (letter = newLetter()));
  bindLetter(section, letter, {
    send: (requestId, text) => send('friendChat', { id: requestId, action: 'send', playerId: id, text }, true),
    // Compares by identity: conversationsIn stores a new object after a change of account, so
    // letters bound earlier stop counting as current.
    current: () => known.get(root) === view,
    failed: 'ส่งไม่สำเร็จ กรุณาลองใหม่',
  });
  return section;
}

function tellReading({ reading }: Conversations, peer: string, talk: readonly PrivateMessage[], send: Send): void {
  const last = talk.at(-1)?.id;
  // Nothing is sent for an empty talk, while a report up to the same message is under way, or when
  // the peer has no unread message.
  if (!last || reading.has(last) || !talk.some(({ sender, read }) => sender.id === peer && !read)) return;
  reading.add(last);
  // The mark is removed after success and failure alike, so a failed report is sent again on a
  // later draw if messages are still unread.
  void send('friendChat', { action: 'read', playerId: peer, throughId: last }, true)
    .catch(() => undefined)
    .finally(() => reading.delete(last));
}
