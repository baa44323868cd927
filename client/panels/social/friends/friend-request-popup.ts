/*
 * Shows a card for one friend request at a time, sends the answer, and moves on to the next
 * request. update brings in the player's state, and draw derives the card from requests, current,
 * pending and seen. Answering goes through the server and shows the next unseen request on
 * success, whereas dismissing marks the whole waiting list as seen. Both paths end in draw, so the
 * card and the mark on the page follow the same state.
 */
import type { ActionOf, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { Person } from '../../../../shared/types/social.ts';
import { reasonOf } from '../../../core/toast.ts';
import { write } from '../../../kit/drawing/write.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { betweenPresses } from '../../../kit/pressing/aim.ts';
import { hold } from '../../../kit/pressing/press.ts';

/** Shows friend requests above the game, one at a time, unless something else is open. */

const CARD = markup`
  <button type="button" class="icon-button" data-dismiss aria-label="ปิดคำขอเป็นเพื่อน">×</button>
  <h3>คำขอเป็นเพื่อน</h3>
  <p><b class="player-name"></b> <span>ต้องการเพิ่มคุณเป็นเพื่อน</span></p>
  <p class="muted">เมื่อรับเป็นเพื่อน จะเห็นสถานะออนไลน์และตำแหน่งกัน</p>
  <div class="dialog-actions"><button type="button" class="button" data-answer="accept">รับเป็นเพื่อน</button>
    <button type="button" class="button-quiet" data-answer="decline">ปฏิเสธ</button></div>
  <p class="error-line" role="status"></p>`;

/**
 * Compared with event.code, which names the physical key, so the walking keys match under a Thai
 * keyboard layout too.
 */
const WALKS_ON = new Set(['KeyW', 'KeyA', 'KeyS', 'KeyD', 'Escape']);
const WRITES = 'input, textarea, select, [contenteditable]';

interface Popup {
  update(self: SelfState): void;
}

export function mountFriendRequestPopup({
  send,
  root = document.querySelector<HTMLElement>('#game-shell')!,
}: {
  send: Send;
  root?: HTMLElement;
}): Popup {
  const card = document.createElement('section');
  card.className = 'friend-popup';
  card.hidden = true;
  card.setAttribute('role', 'dialog');
  card.setAttribute('aria-label', 'คำขอเป็นเพื่อน');
  card.innerHTML = CARD.text;
  root.append(card);
  const status = card.querySelector('[role="status"]')!;
  const answers = card.querySelectorAll<HTMLButtonElement>('[data-answer]');

  let owner = '';
  let requests: readonly Person[] = [];
  let current: Person | undefined;
  let pending = false;
  /** Requests that were shown. A withdrawn request is removed, so that a new one is shown again. */
  let seen = new Set<string>();

  // Forgets the card's request together with its pending state and error line, so that none of
  // them leaks into the next request.
  function rest(): void {
    current = undefined;
    pending = false;
    write(status, '');
  }

  function draw(): void {
    // A request that was withdrawn or answered elsewhere leaves the card first; the next line can
    // then pick the first unseen one in the same pass.
    if (current && !requests.some(({ id }) => id === current!.id)) rest();
    current ??= requests.find(({ id }) => !seen.has(id));
    if (current) {
      seen.add(current.id);
      write(card.querySelector('.player-name')!, current.name);
    }
    card.hidden = !current;
    for (const button of answers) {
      button.value = current?.id ?? '';
      hold(button, pending);
    }
    // Comes after hidden is set, because makeRoom measures offsetHeight, which is 0 for a hidden
    // card.
    betweenPresses(makeRoom);
  }

  /** Marks the page, so that panels leave room for the card. */
  function makeRoom(): void {
    root.classList.toggle('friend-asks', !!current);
    if (current) root.style.setProperty('--request-height', `${card.offsetHeight}px`);
  }

  function dismiss(): void {
    // With requests A and B waiting, closing the card of A also marks B, so B does not pop up
    // right afterwards.
    for (const { id } of requests) seen.add(id);
    rest();
    draw();
  }

  async function answer(action: ActionOf<'friend'>): Promise<void> {
    if (!current || pending) return;
    // Remembers whom the answer is for, because update may change the account or the request while
    // the server is replying.
    const asked = { owner, id: current.id };
    pending = true;
    draw();
    const result = await send('friend', { action, playerId: asked.id });
    // A late reply must not touch another request's card. The pending flag needs no reset here,
    // since rest cleared it when the request changed.
    if (owner !== asked.owner || current?.id !== asked.id) return;
    pending = false;
    if (result?.ok) {
      // Removes the request locally without waiting for the next state. Its id stays in seen, so
      // an older state that still lists it does not show it again.
      requests = requests.filter(({ id }) => id !== asked.id);
      rest();
    } else write(status, reasonOf(result) || 'ส่งไม่สำเร็จ กรุณาลองใหม่');
    draw();
  }

  card.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    if (button?.dataset.answer) void answer(button.dataset.answer as ActionOf<'friend'>);
    else if (button) dismiss();
  });
  // Only close the card; the press or key still reaches the game.
  document.addEventListener(
    'pointerdown',
    ({ button, target }) => {
      if (!card.hidden && button === 0 && !card.contains(target as Node)) dismiss();
    },
    true,
  );
  document.addEventListener('keydown', (event) => {
    // Keys that were already handled, or that belong to an input method's composition, leave the
    // card open, as does typing in a field.
    if (card.hidden || event.defaultPrevented || event.isComposing || !WALKS_ON.has(event.code)) return;
    if (!(event.target as Element).closest(WRITES)) dismiss();
  });

  return {
    update({ id, friendRequests = [] }) {
      if (id !== owner) {
        owner = id;
        seen = new Set();
        rest();
      } else if (friendRequests === requests) return;
      // The same array means nothing has changed. After an accepted answer, requests is a filtered
      // copy, so the next state is processed again.
      requests = friendRequests;
      for (const one of seen) if (!requests.some((request) => request.id === one)) seen.delete(one);
      draw();
    },
  };
}
