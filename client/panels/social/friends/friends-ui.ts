/*
 * Draws the friends panel: a form for adding friends, received and sent requests, the list of
 * friends, and the open conversation. renderFriends fills a fixed frame part by part from the
 * player's state, then binds the buttons, and finally hands over to the conversation and the
 * locations. Buttons carry their action and player id in data attributes, which one shared handler
 * reads and sends. FRIENDS connects this to the panel system, with a full render and a lighter
 * live update for locations.
 */
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { ActionOf, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { FriendRecord, Person } from '../../../../shared/types/social.ts';
import { updateFriendLocations } from '../live-location-refresh.ts';
import type { Panel } from '../../../core/panels.ts';
import { write } from '../../../kit/drawing/write.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { renderFriendConversation } from './friend-chat-ui.ts';

/** The list of friends with their locations and messages. */

const MOST = 100;

/** Parts are drawn separately, so that a half-typed name and open folds are kept. */
const FRAME = markup`
  <div class="friends-panel">
    <header><small class="eyebrow" translate="no">YOUR SURVIVOR CIRCLE</small>
      <h2>เพื่อน & บทสนทนา</h2>
      <p class="muted">มีเพื่อนอยู่ข้าง ๆ คุยกันได้ทุกที่</p>
      <p class="friends-count badge"></p></header>
    <form class="friends-add"><label class="field">เพิ่มเพื่อนด้วยชื่อในเกม
      <input name="name" maxlength="22" required autocomplete="off" autocapitalize="none" placeholder="ชื่อเพื่อนของคุณ…" /></label>
      <button class="button">เพิ่มเพื่อน ＋</button></form>
    <details class="friends-requests card"><summary><b>คำขอเป็นเพื่อน</b> <span class="badge"></span></summary><div></div></details>
    <section><h3 class="friends-head"><span>เพื่อนของคุณ</span> <span class="count"></span></h3>
      <div class="friends-list"></div></section>
    <p class="muted">เฉพาะเพื่อนและคนในกลุ่มที่เห็นสถานะและตำแหน่ง</p>
  </div>`;

export function renderFriends(root: HTMLElement, self: SelfState, send: Send): void {
  const { friends = [], friendRequests = [], friendSent = [], friendMessages = [] } = self;
  // True when the frame was newly put in place; on later draws the existing parts are filled
  // again.
  const fresh = redraw(root, FRAME);
  const part = <T extends HTMLElement = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const fold = part<HTMLDetailsElement>('.friends-requests');
  const form = part<HTMLFormElement>('.friends-add');
  // Set on the first draw alone, so that a fold the player has closed or opened is not forced back
  // by later states.
  if (fresh) fold.open = friendRequests.length > 0;

  // Counts unread messages by conversation and leaves out the player's own. Two unread messages
  // from a friend and one sent to them give 2, and a friend without any has no entry, so the card
  // shows no number.
  const unread = new Map<string, number>();
  for (const { peerId, sender, read } of friendMessages)
    if (!read && sender.id !== self.id) unread.set(peerId, (unread.get(peerId) ?? 0) + 1);
  const online = friends.filter((friend) => friend.online).length;
  write(part('.friends-count'), `${online} ออนไลน์ · ${friends.length}/${MOST} เพื่อน`);
  write(fold.querySelector('.badge')!, `${friendRequests.length} รับเข้า · ${friendSent.length} ส่งแล้ว`);
  redrawSteadily(fold.querySelector<HTMLElement>('div')!, requests(friendRequests, friendSent));
  write(part('.friends-head .count'), String(friends.length));
  redrawSteadily(
    part('.friends-list'),
    friends.length
      ? markup`${friends.map((friend) => card(friend, unread.get(friend.id)))}`
      : markup`<p class="muted">วงเพื่อนยังว่างอยู่<br />เพิ่มเพื่อน แล้วเริ่มคุยกันได้เลย</p>`,
  );

  // Assigning onsubmit replaces the handler of the previous draw. With addEventListener, each
  // redraw would add another one and a single submit would send several requests.
  form.onsubmit = (event) => {
    event.preventDefault();
    void add(form, send);
  };
  // Serves accept, decline, cancel and remove alike; data-friend holds the action and data-player
  // the id, both written by the button helper below.
  const answer = (button: HTMLElement): unknown => {
    const { friend, player: playerId } = button.dataset;
    return busy(button, () => send('friend', { action: friend as ActionOf<'friend'>, playerId }));
  };
  press(root, '[data-friend]', answer);
  // Opening or closing a conversation redraws from the same self, so it does not wait for a new
  // state from the server.
  renderFriendConversation(root, self, send, () => renderFriends(root, self, send));
  // Must follow the drawing of the list, because card leaves its location element empty and new
  // cards have to exist by then.
  updateFriendLocations(root, self, send);
}

/**
 * Sends the name as typed, with the form's button busy until the reply arrives.
 */
async function add(form: HTMLFormElement, send: Send): Promise<void> {
  const field = form.elements.namedItem('name') as HTMLInputElement;
  const name = field.value;
  const result = await busy(form.querySelector('button')!, () => send('friend', { action: 'add', name }));
  // The field is cleared if it still holds the name that was sent. After a failure, or when
  // another name was typed meanwhile, the text stays.
  if (result?.ok && field.value === name) form.reset();
}

/**
 * Builds a button that the data-friend handler in renderFriends understands, so a new action needs
 * no handler of its own.
 */
const button = (action: ActionOf<'friend'>, { id }: Person, label: string, look = 'button-quiet'): Markup =>
  markup`<button type="button" class="${look}" data-friend="${action}" data-player="${id}">${label}</button>`;

const row = (person: Person, buttons: Markup): Markup =>
  markup`<li><strong class="friend-name">${person.name}</strong> ${buttons}</li>`;

/**
 * Both lists keep their heading when empty and show a line of text instead of an empty list.
 * Received requests can be accepted or declined, sent ones cancelled.
 */
const requests = (received: readonly Person[], sent: readonly Person[]): Markup => markup`
  <h4>คำขอที่ได้รับ</h4>
  ${
    received.length
      ? markup`<ul>${received.map((from) =>
          row(from, markup`${button('accept', from, 'รับเพื่อน', 'button')}${button('decline', from, 'ปฏิเสธ')}`),
        )}</ul>`
      : markup`<p class="muted">ยังไม่มีคำขอใหม่</p>`
  }
  <h4>คำขอที่ส่งแล้ว</h4>
  ${
    sent.length
      ? markup`<ul>${sent.map((to) => row(to, button('cancel', to, 'ยกเลิก')))}</ul>`
      : markup`<p class="muted">ไม่มีคำขอค้าง</p>`
  }`;

/** The location is written with the card and then updated in place. */
function card(friend: FriendRecord, unread: number | undefined): Markup {
  const { id, name, online, location } = friend;
  // An offline friend gets neither the location line nor the walk button, even if the record still
  // holds a location.
  const here = online && location;
  // Spreading the name splits it by code points, so an emoji at the start is not cut in half as
  // name[0] would do. An empty name gives "?".
  return markup`
    <article class="friend-card card">
      <span class="friend-avatar" aria-hidden="true">${[...name][0] ?? '?'}</span>
      <div><strong class="friend-name">${name}</strong>
        <small class="${online ? 'online' : 'muted'}">${online ? 'ออนไลน์' : 'ออฟไลน์ · ฝากข้อความไว้ได้'}</small>
        ${here && markup`<small class="friend-location muted"></small>`}</div>
      <div class="friend-tools">
        ${here && markup`<button type="button" class="button-quiet" data-friend-walk title="เดินไปยังตำแหน่งตอนกดปุ่ม">เดินไปหา</button>`}
        <button type="button" class="button" data-friend-chat="${id}"><span>คุยกัน</span>${!!unread && markup` <span class="count">${unread}</span>`}</button>
        <details class="friend-more"><summary aria-label="จัดการเพื่อน ${asWritten(name)}">⋯</summary>${button('remove', friend, 'ลบเพื่อน')}</details>
      </div>
    </article>`;
}

export const FRIENDS: Panel = {
  remembered: true,
  casual: true,
  // Needs a loaded state: the non-null assertion is not checked at run time, and reading self
  // without a state would throw.
  render: (root, { state, send }) => renderFriends(root, state!.self, send),
  live: (root, { state, send }) => updateFriendLocations(root, state!.self, send),
};
