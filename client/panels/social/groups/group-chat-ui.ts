/*
 * Draws the group's chat into its tab and keeps one letter for each panel as long as player and
 * group stay the same. The state is kept by panel, so the letter survives when the tab's element
 * is drawn anew; the messages are written on each call.
 */
import { CHAT_RULES } from '../../../../shared/people/chat.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { Markup } from '../../../kit/drawing/markup.ts';
import { bindLetter, correspondence, type Letter, newLetter, writeTalk } from '../correspondence.ts';

/** The group's chat, a tab of its panel. */

interface GroupTalk {
  owner: string;
  group: string;
  letter: Letter;
}

const known = new WeakMap<HTMLElement, GroupTalk>();

const WORDS = {
  log: 'แชทรวมกลุ่ม',
  field: 'ข้อความแชทรวมกลุ่ม',
  placeholder: 'ข้อความถึงทุกคนในกลุ่ม…',
  note: `เฉพาะสมาชิกกลุ่ม · เก็บ ${CHAT_RULES.keptPrivately} ข้อความล่าสุด · สูงสุด ${CHAT_RULES.maxLength} ตัวอักษร`,
  mark: new Markup('data-group-input="chat"'),
  formClass: 'group-chat-form',
};

/** Draws the chat into the element with `data-group-chat`. */
export function renderGroupChat(panel: HTMLElement, self: SelfState, send: Send): void {
  const place = panel.querySelector<HTMLElement>('[data-group-chat]');
  if (!place || !self.group) return;
  const { id: group, chat = [] } = self.group;
  let talk = known.get(panel);
  // Another account or another group gets a new letter, and clearing the place makes the next step
  // build and bind the form again.
  if (talk?.owner !== self.id || talk.group !== group) {
    known.set(panel, (talk = { owner: self.id, group, letter: newLetter() }));
    place.replaceChildren();
  }
  // Builds the form just when the place is empty, so redraws leave the field in use alone.
  if (!place.childElementCount) {
    // A constant for the closure below: current compares the talk bound here with the one now kept
    // for the panel.
    const mine = talk;
    place.innerHTML = correspondence(WORDS).text;
    bindLetter(place, talk.letter, {
      send: (id, text) => send('group', { id, action: 'chat', text }, true),
      current: () => known.get(panel) === mine,
      failed: 'ส่งไม่สำเร็จ',
    });
  }
  writeTalk(place, chat, self.id, 'เริ่มคุยกับสมาชิกทุกคนในกลุ่ม');
}
