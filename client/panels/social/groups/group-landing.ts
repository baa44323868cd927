/*
 * Draws the screen that offers a player the group directory, their own applications, their
 * invitations and a form to found a group. The fixed frame goes in first, and two empty places in
 * it are then filled from the player's state. The buttons in both lists carry their action and
 * group id as data attributes, so one handler serves them all. Those answers and the founding form
 * leave as 'group' commands through send.
 */
import {
  GROUP_PASSIVES,
  GROUP_RULES,
  GROUP_XP,
  groupProgression,
} from '../../../../shared/people/group-progression.ts';
import type { ActionOf } from '../../../../shared/types/commands.ts';
import type { Person } from '../../../../shared/types/social.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { redrawSteadily, toTop } from '../../../kit/drawing/focus.ts';
import { amount } from '../../../language/numbers.ts';
import { crest } from './group-crest.ts';
import { groupRules } from './group-overview.ts';
import type { GroupVisit } from './group-view.ts';

/** The panel for players without a group: find, join or found one. */

export const MENU_ICON = '/assets/minimal-menu-pixellab-v1/group.png';

export const GROUP_MOTTO = markup`<p><small class="eyebrow" translate="no">SURVIVOR ALLIANCE</small>
  <span class="muted">ร่วมแรง • เติบโต • อยู่รอด</span></p>`;

/**
 * Built once when the module loads, so it holds nothing that depends on the player. The first
 * capacity belongs to 0 EXP and the last one to the highest threshold. GROUP_XP has one threshold
 * per level, so its length is also the top level.
 */
const FRAME = markup`
  <div class="group-kicker">${GROUP_MOTTO}</div>
  <section class="group-hero">${crest()}<div><small class="muted">สร้างที่ยืนของพวกคุณ</small><h2>รอดไปด้วยกัน</h2>
    <p>ตั้งกลุ่ม ออกล่า และสร้างบัฟถาวรให้ทั้งทีม</p></div></section>
  <section class="card"><small class="eyebrow">กระดานรับสมาชิก</small><h3>หาทีมร่วมทางของคุณ</h3>
    <p class="muted">ค้นหากลุ่มผู้รอดชีวิต แล้วส่งคำขอให้หัวหน้าพิจารณา</p>
    <button type="button" class="button" data-group-directory><img src="${MENU_ICON}" width="24" height="24" alt="" /> ค้นหากลุ่ม ↗</button>
    <div class="group-asked"></div></section>
  <dl class="group-figures"><div><dt>เริ่มต้น</dt><dd>${groupProgression(0).capacity} คน</dd></div><div><dt>เติบโตถึง</dt><dd>Lv.${GROUP_XP.length} / ${groupProgression(GROUP_XP.at(-1)).capacity} คน</dd></div><div><dt>บัฟถาวร</dt><dd>${Object.keys(GROUP_PASSIVES).length} สาย</dd></div></dl>
  <form class="card group-create"><h3>เริ่มเรื่องราวของกลุ่ม</h3>
    <p class="muted">สร้างกลุ่ม ${amount(GROUP_RULES.founding)} ทอง · สมาชิกช่วยกันฟาร์ม EXP · Passive ใช้ทองจากคลังกลุ่ม</p>
    <label class="field">ชื่อกลุ่ม<input name="name" data-group-input="create" maxlength="${GROUP_RULES.nameLength}" required autocomplete="off" placeholder="ชื่อที่พวกคุณจะภูมิใจ" /></label>
    <button class="button">สร้างกลุ่ม · ${amount(GROUP_RULES.founding)} ทอง</button></form>
  <div class="group-invites"></div>
  ${groupRules}`;

export function renderLanding(place: HTMLElement, { self, send }: Pick<GroupVisit, 'self' | 'send'>): void {
  const { groupDirectory = [], invites = [] } = self;
  const opens = redraw(place, FRAME);
  redrawSteadily(place.querySelector<HTMLElement>('.group-asked')!, asked(groupDirectory));
  const invited = place.querySelector<HTMLElement>('.group-invites')!;
  redrawSteadily(invited, invitations(invites));
  // Scrolls only on the drawing that puts the frame in. On later drawings it would pull the player
  // away from what they are reading.
  if (opens && invites.length) invited.scrollIntoView({ block: 'center' });
  press(place, '[data-group-answer]', async (button) => {
    const { groupAnswer, group: groupId } = button.dataset;
    const result = await busy(button, () => send('group', { action: groupAnswer as ActionOf<'group'>, groupId }));
    // Only a successful accept moves the view; after a decline, a cancelled application or a
    // refusal the player stays at the list.
    if (groupAnswer === 'accept' && result?.ok) toTop(place);
  });
  const form = place.querySelector<HTMLFormElement>('.group-create')!;
  // Assigned rather than added as a listener, so drawing again replaces the handler and one submit
  // sends one command. Without preventDefault the browser would submit the form itself and load a
  // page.
  form.onsubmit = (event) => {
    event.preventDefault();
    const { value: name } = form.elements.namedItem('name') as HTMLInputElement;
    void send('group', { action: 'create', name });
  };
}

/**
 * The action travels in the button's data attribute and comes back as plain text, hence the cast
 * in renderLanding. A new action therefore needs only another button here, not another handler.
 */
const answer = (action: ActionOf<'group'>, { id }: Person, label: string, look = 'button-quiet'): Markup =>
  markup`<button type="button" class="${look}" data-group-answer="${action}" data-group="${id}">${label}</button>`;

const rows = (groups: readonly Person[], buttons: (group: Person) => Markup): Markup =>
  markup`<ul class="person-rows">${groups.map((group) => markup`<li><strong class="group-name">${group.name}</strong> ${buttons(group)}</li>`)}</ul>`;

/**
 * For an empty list the comparison gives false, not the number 0, and the place stays blank
 * without a heading.
 */
const asked = (groups: readonly Person[]): Markup =>
  markup`${
    groups.length > 0 &&
    markup`<h4>คำขอของคุณ · ${groups.length}/${GROUP_RULES.applications}</h4>${rows(groups, (group) => answer('cancelApplication', group, 'ยกเลิกคำขอ'))}`
  }`;

const invitations = (groups: readonly Person[]): Markup =>
  markup`${
    groups.length > 0 &&
    markup`<section class="card"><h3>คำเชิญถึงคุณ</h3>${rows(
      groups,
      (group) => markup`${answer('accept', group, 'เข้าร่วม', 'button')}${answer('decline', group, 'ปฏิเสธ')}`,
    )}</section>`
  }`;
