/*
 * Draws the group panel and connects it to the panel system through `GROUP`. `renderGroup` lays
 * down a frame and fills it with the landing page or, for members, with a header, tab buttons and
 * one open tab. The open tab's name is kept in `root.dataset.groupTab`, so a press stores the new
 * name and draws everything again. The tabs share one interface and receive the same visit, which
 * carries the group, the sender and the confirmation dialog.
 */
import { amount } from '../../../language/numbers.ts';
import { twoDigits } from '../../../../shared/kit/numbers.ts';
import { GROUP_XP, groupProgression } from '../../../../shared/people/group-progression.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { groupPanelSignature } from '../../../core/drawer-refresh.ts';
import { updateGroupLocations } from '../live-location-refresh.ts';
import type { Panel } from '../../../core/panels.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { renderFriendConversation } from '../friends/friend-chat-ui.ts';
import { renderGroupChat } from './group-chat-ui.ts';
import { confirmAction } from './group-confirm.ts';
import { crest } from './group-crest.ts';
import { mountGroupDirectory } from './group-directory-ui.ts';
import { keepFolds } from './group-folds.ts';
import { GROUP_MOTTO, renderLanding } from './group-landing.ts';
import { MEMBERS } from './group-members.ts';
import { OVERVIEW } from './group-overview.ts';
import { PROFILE } from './group-profile-ui.ts';
import { invalidateGroupStorage, STORAGE } from './group-storage-ui.ts';
import { PASSIVES, TREASURY } from './group-treasury.ts';
import { type GroupTab, type GroupView, groupViewOf, type GroupVisit } from './group-view.ts';

/** The group panel, for members and for players without a group. */

const CHAT: GroupTab = {
  label: 'แชทรวมกลุ่ม',
  // `renderGroupChat` is given the whole panel and not `body`, so the marked section is put in
  // place before the call.
  render(body, { root, self, send }) {
    redraw(body, markup`<section class="card" data-group-chat></section>`);
    renderGroupChat(root, self, send);
  },
};

/**
 * The order here is the order of the buttons. Each key also serves as the button's
 * `data-group-tab`, as the name stored on the root and as the body's `data-tab`. The names
 * `overview` and `storage` are also written out in the code below and must change together with
 * their keys.
 */
const TABS: Readonly<Record<string, GroupTab>> = {
  overview: OVERVIEW,
  members: MEMBERS,
  chat: CHAT,
  passives: PASSIVES,
  treasury: TREASURY,
  storage: STORAGE,
  banner: PROFILE,
};

/** Confirmations are above everything else and stay when the rest is drawn again. */
const FRAME = markup`
  <div class="group-panel"><div class="group-confirm"></div><div class="group-content"></div></div>`;

/**
 * Built once when the module loads, so it can hold nothing about the player or the group.
 * `showTab` marks the pressed button later.
 */
const MEMBER_FRAME = markup`
  <div class="group-kicker">${GROUP_MOTTO}<button type="button" class="button-quiet" data-group-directory>ค้นหากลุ่ม ↗</button></div>
  <header class="group-head"></header>
  <div class="tabs" role="group" aria-label="หน้ากลุ่ม">${Object.entries(TABS).map(
    ([id, { label }]) => markup`<button type="button" data-group-tab="${id}">${label}</button>`,
  )}</div>
  <div class="group-place"></div>`;

/**
 * The order counts: `FRAME` must be in place before the content is looked up, and `MEMBER_FRAME`
 * before the header and the tab are drawn. The handlers keep this call's `self`, so `again` shows
 * the same state, only with another tab or conversation.
 */
export function renderGroup(root: HTMLElement, self: SelfState, send: Send): void {
  const again = (): void => renderGroup(root, self, send);
  redraw(root, FRAME);
  const content = root.querySelector<HTMLElement>('.group-content')!;
  if (self.group) {
    const group = groupViewOf(self.group);
    const confirm: GroupVisit['confirm'] = (title, detail, commit) => confirmAction(root, title, detail, commit);
    redraw(content, MEMBER_FRAME);
    redraw(content.querySelector<HTMLElement>('.group-head')!, header(group));
    showTab(content, { root, self, send, group, leads: group.leader === self.id, confirm });
  } else renderLanding(content, { self, send });
  keepFolds(content);
  // `button` is needed, as the panel has a `data-group-tab` too.
  press(root, 'button[data-group-tab]', ({ dataset }) => {
    const tab = dataset.groupTab!;
    // Storage data is dropped on arrival from another tab, while pressing the open storage tab
    // again keeps it. The comparison has to come before the next line, which would make both names
    // equal.
    if (tab === 'storage' && root.dataset.groupTab !== tab) invalidateGroupStorage(root);
    root.dataset.groupTab = tab;
    again();
  });
  mountGroupDirectory(root, self, send);
  // Players can't chat with themselves, so they are left out. Without a group the list is empty,
  // but the call is still made.
  const others = self.group?.members.filter(({ id }) => id !== self.id);
  renderFriendConversation(root, self, send, again, others ?? [], '← รายชื่อสมาชิก');
}

/** Each tab gets a new element, which is kept until another tab opens. */
function showTab(content: HTMLElement, visit: GroupVisit): void {
  // The stored name is missing until the first press, and a name that isn't in `TABS` is not used
  // either. Both cases open the overview.
  const wanted = visit.root.dataset.groupTab;
  const name = own(TABS, wanted) ? wanted! : 'overview';
  for (const button of content.querySelectorAll<HTMLElement>('.tabs [data-group-tab]'))
    button.setAttribute('aria-pressed', String(button.dataset.groupTab === name));
  const area = content.querySelector('.group-place')!;
  // Only a direct child counts, so a `data-tab` deeper inside a tab can't be mistaken for the
  // body. When the body is found, the tab draws into the same element again. Otherwise
  // `replaceChildren` removes the previous tab's body, so there is one body at a time.
  let body = area.querySelector<HTMLElement>(`:scope > [data-tab="${name}"]`);
  if (!body) {
    body = document.createElement('div');
    body.className = 'group-body';
    body.dataset.tab = name;
    area.replaceChildren(body);
  }
  TABS[name]!.render(body, visit);
}

function header(group: GroupView): Markup {
  const { name, banner, members, capacity, level, max } = group;
  const online = members.filter((member) => member.online).length;
  return markup`
    <div class="group-identity">${crest(banner)}<div><small class="muted">กลุ่มผู้รอดชีวิต</small><h2>${name}</h2>
      <p><span>${online} ออนไลน์ · ${members.length}/${capacity} สมาชิก</span></p></div>
      <p class="group-level"><small translate="no">LEVEL</small><b>${twoDigits(level)}</b>
        <small>${max ? 'MAX LEVEL' : `สูงสุด Lv.${GROUP_XP.length}`}</small></p></div>
    ${progress(group)}`;
}

/**
 * Below the highest level the bar measures experience within the level: 30 of 120 gives a width of
 * 25%. At the highest level there is no next goal, so the total is used for both numbers and the
 * bar is full.
 */
function progress({ max, total, level, progressXp, nextXp, remaining, capacity }: GroupView): Markup {
  const [value, most] = max ? [total, total] : [progressXp, nextXp];
  const [label, reading, note] = max
    ? [
        'พัฒนากลุ่มถึงเลเวลสูงสุดแล้ว',
        `${amount(total)} EXP`,
        `${groupProgression(total).capacity} สมาชิก · Passive อัปได้ถึงขั้น ${GROUP_XP.length}`,
      ]
    : [
        `เส้นทางสู่ Lv.${level + 1}`,
        `${amount(progressXp)} / ${amount(nextXp)} EXP`,
        `อีก ${amount(remaining)} EXP · เลเวลถัดไปรับสมาชิกได้ ${capacity + 1} คน`,
      ];
  return markup`<div class="group-progress"><p><b>${label}</b> <span>${reading}</span></p>
    <div class="bar" role="progressbar" aria-label="EXP กลุ่ม" aria-valuemin="0" aria-valuemax="${most}" aria-valuenow="${value}"><span style="width: ${(value / most) * 100}%"></span></div>
    <p class="muted">${note}</p></div>`;
}

export const GROUP: Panel = {
  remembered: true,
  sheet: 'group-drawer',
  render: (root, { state, send }) => renderGroup(root, state!.self, send),
  // Diamonds matter because they pay for more storage.
  signature: (state) => signatureOf([groupPanelSignature(state), state.self.diamonds]),
  // Writes into the member cards already drawn and doesn't go through `renderGroup`, so the rest
  // of the open tab isn't touched.
  live: (root, { state, send }) => updateGroupLocations(root, state!.self, send),
};
