/*
 * Draws the members tab and connects its buttons to group commands. The frame depends on whether
 * the player leads: a leader also gets the invitation form and the list of applications. The
 * member cards are drawn next, and only then are their locations updated, since each location line
 * is written empty. Transferring the lead, removing a member and leaving go through a
 * confirmation, while applications and invitations are sent directly. After that, what the player
 * sees changes with the next drawing from a new visit.
 */
import type { ActionOf } from '../../../../shared/types/commands.ts';
import { GROUP_RULES } from '../../../../shared/people/group-progression.ts';
import { amount } from '../../../language/numbers.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { GroupApplication, GroupMember } from '../../../../shared/types/social.ts';
import { updateGroupLocations } from '../live-location-refresh.ts';
import { write } from '../../../kit/drawing/write.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, hold, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { type GroupTab, type GroupVisit } from './group-view.ts';

/**
 * The limit is kept in milliseconds and shown in minutes, so 600,000 would read as 10.
 */
const INVITE = markup`
  <form class="group-invite card"><h3>ชวนเพื่อนร่วมทาง</h3>
    <label class="field">ชื่อผู้เล่น<input name="name" data-group-input="invite" maxlength="22" required autocomplete="off" autocapitalize="none" placeholder="ระบุชื่อให้ตรงกับตัวละคร" /></label>
    <button class="button"></button><p class="muted">คำเชิญมีอายุ ${GROUP_RULES.invitationMs / 60_000} นาที · ผู้เล่นต้องตอบรับเอง</p></form>`;

/**
 * For other members leads is false and the form is left out, which is why render has to check that
 * it exists before binding it.
 */
const frame = (leads: boolean): Markup => markup`
  <div class="group-applications"></div><div class="group-team"></div>${leads && INVITE}
  <button type="button" class="button-quiet" data-leave>ออกจากกลุ่ม</button>`;

export const MEMBERS: GroupTab = {
  label: 'สมาชิก',
  render(body, visit) {
    const { group, self, send, leads, confirm, root } = visit;
    const { members, capacity } = group;
    redraw(body, frame(leads));
    const part = (selector: string): HTMLElement => body.querySelector<HTMLElement>(selector)!;
    // Other members keep the empty place, so they aren't shown that there are no applications.
    if (leads) redrawSteadily(part('.group-applications'), applications(self.groupApplications ?? []));
    redrawSteadily(
      part('.group-team'),
      markup`<h3><span>ทีมของเรา</span> <span class="badge">${members.length}/${capacity}</span> <small class="muted">รวมหัวหน้ากลุ่ม</small></h3>
        ${members.map((member) => card(member, visit))}`,
    );
    // Has to follow the drawing of the cards, because it needs their empty location lines to be in
    // the page.
    updateGroupLocations(root, self, send);

    // Looks in the members of this drawing. An id that isn't among them gives asWritten undefined
    // instead of throwing.
    const nameOf = (id?: string): string => asWritten(members.find((member) => member.id === id)?.name);
    // The command is handed to confirm as a callback, so the press by itself sends nothing. The
    // attribute's value is the member's id, renamed to the field that the command expects.
    press(body, '[data-transfer]', ({ dataset: { transfer: playerId } }) =>
      confirm('โอนตำแหน่งหัวหน้ากลุ่ม?', nameOf(playerId), () => send('group', { action: 'transfer', playerId })),
    );
    press(body, '[data-kick]', ({ dataset: { kick: playerId } }) =>
      confirm('นำสมาชิกออกจากกลุ่ม?', nameOf(playerId), () => send('group', { action: 'kick', playerId })),
    );
    press(body, '[data-leave]', () => confirm('ออกจากกลุ่ม?', farewell(visit), () => send('group', { action: 'leave' })));
    // One handler for approving and rejecting. The request id goes along with the player id, so
    // the command names the application that was on screen and not merely the player.
    press(body, '[data-application]', (button) => {
      const { application, player: playerId, request: requestId } = button.dataset;
      const action = application as ActionOf<'group'>;
      return busy(button, () => send('group', { action, groupId: group.id, playerId, requestId }));
    });
    const form = body.querySelector<HTMLFormElement>('.group-invite');
    if (form) bindInvitation(form, visit);
  },
};

function bindInvitation(form: HTMLFormElement, { group, send }: GroupVisit): void {
  const button = form.querySelector('button')!;
  // With 10 members and a capacity of 10 the button is held and says why. Comparing with >= also
  // covers a group that has more members than its capacity.
  const full = group.members.length >= group.capacity;
  hold(button, full);
  write(button, full ? 'กลุ่มเต็ม · ฟาร์ม EXP เพื่อเพิ่มช่อง' : 'ส่งคำเชิญ');
  form.onsubmit = (event) => {
    event.preventDefault();
    const field = form.elements.namedItem('name') as HTMLInputElement;
    const { value: name } = field;
    void send('group', { action: 'invite', name }).then((result) => {
      // The answer may arrive after the player has started on the next name, so the field is
      // emptied only if it still holds the name that was sent. After a refusal the name stays,
      // ready to be corrected.
      if (result?.ok && field.value === name) form.reset();
    });
  };
}

/**
 * The last member is checked first: a leader who is alone would otherwise read that the lead
 * passes to someone else, while leaving in fact dissolves the group.
 */
function farewell({ group: { members }, leads }: GroupVisit): string {
  if (members.length === 1) return 'สมาชิกคนสุดท้ายออกจะยุบกลุ่ม · EXP, Passive และทองในคลังจะหาย';
  return leads ? 'ตำแหน่งหัวหน้าจะโอนให้สมาชิกคนถัดไป · บัฟกลุ่มของคุณจะสิ้นสุด' : 'บัฟกลุ่มของคุณจะสิ้นสุด · ทองบริจาคถอนคืนไม่ได้';
}

/**
 * The count in the heading and the text for an empty list come from the same array, so a leader
 * without applications sees 0 and a sentence instead of a blank card.
 */
const applications = (waiting: readonly GroupApplication[]): Markup => markup`
  <section class="card"><h3>คำขอสมัครเข้ากลุ่ม (${waiting.length})</h3>
    ${
      waiting.length
        ? markup`<ul class="person-rows">${waiting.map(({ playerId, name, requestId }) => {
            const answer = (action: ActionOf<'group'>, look: string, label: string): Markup =>
              markup`<button type="button" class="${look}" data-application="${action}" data-player="${playerId}" data-request="${requestId}">${label}</button>`;
            return markup`<li><strong class="player-name">${name}</strong>
              ${answer('approveApplication', 'button', 'รับเข้ากลุ่ม')}${answer('rejectApplication', 'button-quiet', 'ปฏิเสธ')}</li>`;
          })}</ul>`
        : markup`<p class="muted">ยังไม่มีคำขอสมัคร</p>`
    }</section>`;

/** The location is written with the card and then updated in place. */
function card({ id, name, online, xp, donated, location }: GroupMember, { group, self, leads }: GroupVisit): Markup {
  // A location counts only while the member is online. Someone offline gets neither the location
  // line nor the button for walking there, even if a location is still in the data.
  const here = online && location;
  // The player's own card has no buttons at all, so leaders can't pick themselves for a transfer
  // or removal; their way out is the leave button below the cards.
  const other = id !== self.id;
  // Spreading the name splits it by code points, so an avatar letter outside the basic plane, such
  // as an emoji, isn't cut in half as name[0] would do.
  return markup`
    <article class="group-member card">
      <span class="group-avatar" aria-hidden="true">${[...name][0]}</span>
      <div class="group-member-info"><strong class="player-name">${name}</strong>${id === group.leader && markup` <span class="badge">หัวหน้า</span>`}
        <small>${online ? '● ออนไลน์' : '○ ออฟไลน์'} · ช่วยฟาร์ม ${amount(xp)} EXP</small>
        <small>บริจาค ${amount(donated)} ทอง</small></div>
      ${here && markup`<small class="muted"></small>`}
      ${
        other &&
        markup`<div class="dialog-actions">
          ${here && markup`<button type="button" class="button-quiet" data-group-walk>เดินไปหา</button>`}
          <button type="button" class="button-quiet" data-friend-chat="${id}">คุยกัน</button>
          ${
            leads &&
            markup`<button type="button" class="button-quiet" data-transfer="${id}">โอนหัวหน้า</button>
              <button type="button" class="button-quiet" data-kick="${id}">นำออก</button>`
          }</div>`
      }
    </article>`;
}
