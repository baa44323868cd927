/*
 * Turns the state snapshot and the journal's view choices into markup for radio rescues. The entry
 * point draws the running round if there is one and a list of missions otherwise, followed by the
 * rewards that wait to be claimed. Nothing here sends a request or changes state: buttons carry an
 * action name and data, and selects carry a field name. The start, work and hand-over buttons are
 * enabled by the request builders of radio-requests.ts, so a button is disabled when no request
 * can be built for it. Times are counted against the snapshot's own time.
 */
import { HAND_OVER_RANGE, radioTierReward } from '../../../../shared/careers/radio-rescue.ts';
import { SURVIVOR_ROLES } from '../../../../shared/careers/survivor-roles.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { SurvivorRoleId } from '../../../../shared/types/careers.ts';
import type {
  RadioContribution,
  RadioMember,
  RadioReward,
  RadioRun,
  RadioTask,
} from '../../../../shared/types/radio.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Position } from '../../../../shared/types/world.ts';
import { MAPS } from '../../../../shared/world/world.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { figure } from '../../../language/numbers.ts';
import {
  button,
  clock,
  countdown,
  listOf,
  nativeIcon,
  navButton,
  note,
  progressBar,
  remaining,
} from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';
import {
  type Mission,
  missionsOf,
  radioHandoffRequest,
  radioStartRequest,
  radioTaskItem,
  radioTaskItems,
  radioViewOf,
  radioWorkRequest,
  type Tier,
  tierOf,
} from './radio-requests.ts';
import { survivorArt } from '../skills/survivor-art.ts';

/** Radio rescues in stages: what is on offer, the round that the player takes part in, and what waits to be claimed. */

const PATTERNS: Readonly<Record<string, string>> = {
  collect: 'ค้นของ',
  repair: 'ซ่อม',
  medicine: 'รักษา',
  supply: 'ส่งเสบียง',
  signal: 'สัญญาณ',
  patrol: 'ลาดตระเวน',
  delivery: 'ขนส่ง',
  escort: 'คุ้มกัน',
  defend: 'ตั้งรับ',
  disrupt: 'ตัดกำลัง',
};

/**
 * Number of log entries that the current round shows.
 */
const LOGGED = 5;
/**
 * Stands in for a role's name when its id is missing from the role table.
 */
const IN_USE = 'อาชีพที่ใช้อยู่';

/**
 * Accepts any value, so ids straight from a snapshot can be passed; one without an entry gives the
 * general label instead of failing.
 */
const roleName = (id: unknown): string => own(SURVIVOR_ROLES, id)?.name ?? IN_USE;

/**
 * The operator is || so that an empty selection falls through as well as a missing one. The
 * newer-looking order matters: survivorRoles is asked before survivorRole, and a player with
 * neither counts as a hunter.
 */
const roleInUse = ({ survivorRoles, survivorRole }: SelfState): string =>
  survivorRoles?.selected || survivorRole?.selected || 'hunter';

/** A button that leads to a place; without a channel the first one is meant. */
const wayTo = (place: Partial<Position> | null | undefined): Markup =>
  navButton(place && { ...place, channel: place.channel || 1 }, 'ดูตำแหน่ง');

/**
 * Chooses between the two main views. The parts joined with && rely on markup leaving out false
 * and undefined.
 */
export function radioMissionMarkup(state: StateSnapshot, view: JournalView): Markup {
  // A player without a rescue record gets an empty object here, which leads to the mission list
  // and an empty rewards card.
  const { run, pendingRewards, lastResult } = state.self.radioRescue ?? {};
  // The last result can be something other than an object, and null also passes the typeof test,
  // hence the optional access after it.
  const last = typeof lastResult === 'object' ? (lastResult?.practice as Practice) : undefined;
  // The last round's role experience appears only with no round running and no reward waiting.
  // While rewards wait, their card draws its own practice figures, and a second card would show
  // role experience twice.
  return markup`
    ${run ? activeRun(state, view, run) : catalogue(state, view)}
    ${!run && !pendingRewards?.count && receivedRadioPracticeMarkup(last, 'รอบล่าสุด · EXP อาชีพที่ได้รับแล้ว')}
    ${rewardsCard(state.self)}`;
}

// Available missions

function catalogue(state: StateSnapshot, view: JournalView): Markup {
  // The list is built afresh on each call, and the chosen mission is taken from this same list
  // because the buttons below find the pressed one by identity.
  const missions = missionsOf(radioViewOf(state));
  // The player's choice comes first, then the first mission that is available, then simply the
  // first. A stored id that is no longer offered therefore falls back without being cleared, and
  // an empty list leaves the choice undefined, which omits the card.
  const chosen =
    missions.find(({ id }) => id === view.missionId) ?? missions.find(({ available }) => available) ?? missions[0];
  return markup`
    <header class="su-page-head">${survivorArt('systems', 'radio')}
      <div><h3>รับงานวิทยุกู้ภัย</h3><p>เลือกจุดนัดพบและงานที่เหมาะกับทีม</p></div></header>
    <details id="su-radio-catalog"><summary>เลือกภารกิจ · ${missions.length} งาน</summary>
      <div class="su-missions">${missions.map((mission) => missionButton(state.self, mission, mission === chosen))}</div></details>
    ${chosen && missionCard(state, view, chosen)}`;
}

/**
 * A pattern without a label is shown by its id, so new patterns stay visible. For example, repair
 * and defend give ซ่อม → ตั้งรับ, and a mission without patterns gives an empty text.
 */
const patternNames = (patterns: readonly string[] = []): string =>
  patterns.map((pattern) => own(PATTERNS, pattern) ?? pattern).join(' → ');

/**
 * The mission id travels in the button's data. The badge compares the mission's roles with the
 * selected role; without a selection the comparison uses an empty id.
 */
const missionButton = ({ survivorRoles }: SelfState, mission: Mission, pressed: boolean): Markup =>
  button(
    'chooseRadioMission',
    markup`<strong>${mission.name}</strong>
      <small>${own(MAPS, mission.mapId)?.label ?? mission.mapId} · ต่อสู้ Lv.${mission.minLevel}</small>
      <small>${patternNames(mission.patterns)}</small>
      ${
        mission.relevantRoles?.includes(survivorRoles?.selected ?? '') &&
        markup`<span class="badge su-fit">เหมาะกับอาชีพคุณ</span>`
      }`,
    { pressed, data: { mission: mission.id }, className: 'su-mission' },
  );

/**
 * Draws the details of one mission with its difficulty choice. The line under the name gives the
 * tier's reason first, then the mission's, and says that the work is ready when neither has one.
 */
function missionCard(state: StateSnapshot, view: JournalView, mission: Mission): Markup {
  // The assertion holds because the caller took the mission from this same view; don't call this
  // with a mission from elsewhere while the view may be absent.
  const radio = radioViewOf(state)!;
  // The tier in use comes from tierOf and not directly from view.radioTier, so the selected
  // option, the reward and the button's data below all agree.
  const { tiers, tier, row } = tierOf(radio, mission, view.radioTier);
  // Time left until the player may start again; the line is drawn only when it is above zero.
  const wait = remaining(radio.readyAt, state.time);
  return markup`
    <article class="su-chosen card">
      <h3>${mission.name}</h3>
      <p>${row?.reason || mission.reason || 'พร้อมรับงาน'}</p>
      ${wait > 0 && markup`<p><b>เริ่มได้อีก ${clock(wait)}</b></p>`}
      ${wayTo(placeOf(state, mission))}
      <label class="field">ความยาก<select data-up-field="radioTier">${tiers.map(
        ({ id, name, minLevel }) =>
          markup`<option value="${id}"${flag('selected', id === tier?.id)}>${name} · ต่อสู้ Lv.${minLevel}</option>`,
      )}</select></label>
      ${radioRewardMarkup(state, tier)}
      ${missionPracticeMarkup(state, mission)}
      <div class="su-actions">
        ${button('startRadioMission', 'เริ่มงานนี้', {
          primary: true,
          disabled: !radioStartRequest(state, view, mission.id),
          data: { mission: mission.id, tier: tier?.id ?? 'scout' },
        })}
        ${button('joinRadio', 'ร่วมทีมใกล้ตัว', { disabled: !(radio.available && radio.joinable) })}</div>
    </article>`;
}

/**
 * Finds where the mission is taken, for the button that shows the way.
 */
function placeOf(state: StateSnapshot, { boardId, board }: Mission): Partial<Position> | null | undefined {
  // Like missionCard, this needs the radio view to exist.
  const { stations, station } = radioViewOf(state)!;
  const found = listOf(stations).find(({ id }) => id === boardId) as Position | undefined;
  // A listed station with the mission's board id wins, because it brings its own channel. A bare
  // board gets the player's channel, and without a board the view's general station is used.
  return found ?? (board ? { ...board, channel: state.self.channel } : station);
}

/**
 * One cell of the reward row; the third text tells when or how that part is paid.
 */
const rewardBox = (caption: string, value: string, more: string): Markup =>
  markup`<div class="card"><small>${caption}</small><strong>${value}</strong><small class="muted">${more}</small></div>`;

/** The rewards of a mission, and when each part is paid. */
export function radioRewardMarkup({ self }: StateSnapshot, tier?: string | Tier, paid?: RadioReward | null): Markup {
  // Callers pass either a tier object or a bare id, the latter when the round's tier isn't in the
  // view's list.
  const id = typeof tier === 'string' ? tier : tier?.id;
  // What the round itself records has priority, then the shared table, and last the reward on the
  // tier object. A bare id that the table lacks thus ends without a reward unless the round
  // supplies one.
  const reward = paid ?? radioTierReward(id) ?? (typeof tier === 'object' ? tier.reward : undefined);
  if (!reward) return note('รอข้อมูลรางวัลของระดับภารกิจ');
  // Base combat experience may come as combatXp or xp. Since ?? is used, a combatXp of 0 is shown
  // as 0 and doesn't fall back to xp.
  const { coins, combatXp, xp, roleXp, items } = reward;
  return markup`
    <div class="su-rewards" role="group" aria-label="รางวัลภารกิจ">
      ${rewardBox('EXP ต่อสู้ · พื้นฐาน', `+${figure(combatXp ?? xp)}`, 'รับเมื่อกดรับในเขตปลอดภัย')}
      ${rewardBox('EXP อาชีพ · โบนัสจบงาน', `สูงสุด +${figure(roleXp)}`, `${roleName(roleInUse(self))} · ได้อัตโนมัติเมื่อจบงานผ่านเกณฑ์`)}
      ${rewardBox('ทอง / ของใช้', `${figure(coins)} ทอง`, `${figure(listOf(items).length)} ชิ้น · รับในเขตปลอดภัย`)}
    </div>
    ${note('งานระหว่างทางให้ EXP อาชีพเพิ่มตามสิ่งที่ทำจริง · โบนัสจบงานเข้าอาชีพที่ใช้อยู่ตอนสำเร็จ และเพิ่มได้ถึงเพดานความชำนาญ')}
    <details id="su-radio-xp"><summary>EXP ต่อสู้กับ EXP อาชีพต่างกันอย่างไร?</summary>
      <p>EXP ต่อสู้เป็นรางวัลพื้นฐานของงาน กดรับในเขตปลอดภัยและคูณโบนัสตามปกติ ส่วนการสู้ระหว่างทางยังได้ EXP จากดาเมจเหมือนเดิม · EXP อาชีพเพิ่มความชำนาญของอาชีพที่ใช้อยู่ และได้ทันทีเมื่องานที่ทำเกิดผลจริง</p></details>`;
}

/**
 * Also works for data without an id or roles: the details element then gets the suffix current,
 * and the text says that every role can help.
 */
export function missionPracticeMarkup({ self }: StateSnapshot, { id, relevantRoles, roleHints }: Mission): Markup {
  // Roles missing from the table are dropped first, so roleName doesn't fill the list with its
  // general label.
  const roles = listOf(relevantRoles).filter((role) => own(SURVIVOR_ROLES, role));
  return markup`
    <div class="su-duties"><small class="eyebrow">หน้าที่ที่เหมาะกับงานนี้</small>
      <strong>${roles.map(roleName).join(' · ') || 'ทุกอาชีพร่วมทำงานได้'}</strong>
      ${roles.includes(roleInUse(self)) && markup`<span class="badge su-fit">เข้ากับอาชีพคุณ</span>`}
      <details id="su-radio-tips-${id || 'current'}"><summary>วิธีช่วยทีมและฝึกอาชีพ</summary>
        ${listOf(roleHints).map((hint) => markup`<p>${hint}</p>`)}
        <p>ทำงานจนเสร็จหรือช่วยต่อสู้จริงเพื่อรับเครดิต · เปลี่ยนอาชีพในเขตปลอดภัยก่อนเริ่มงาน</p></details></div>`;
}

// The current mission

function activeRun(state: StateSnapshot, view: JournalView, run: RadioRun): Markup {
  // The snapshot's time is passed on to each countdown, so that all of them on this page count
  // from the same moment.
  const { time } = state;
  // The view may lack the tier of a running round; the header and the reward then work with the id
  // from the round.
  const tier = (listOf(radioViewOf(state)?.tiers) as readonly Tier[]).find(({ id }) => id === run.tier);
  const runId = run.id || 'current';
  // Tasks that are neither active nor completed stay hidden, while completed ones remain as a
  // record. The stage index starts at 0, so an index of 2 is shown as stage 3.
  const tasks = listOf(run.tasks).filter(({ active, completed }) => active || completed);
  return markup`
    <header class="su-page-head">${survivorArt('systems', 'radio')}
      <div><h3>${run.name}</h3>
        <p><span>ขั้น ${(run.stageIndex ?? 0) + 1} / ${run.stageCount}</span> · <span>${tier?.name ?? run.tier}</span></p></div></header>
    ${stageCard(run, time)}
    <details id="su-radio-reward-${runId}"><summary>รางวัลและ EXP ของงานรอบนี้</summary>
      ${radioRewardMarkup(state, tier ?? run.tier, run.reward)}</details>
    ${receivedRadioPracticeMarkup(run.practice, 'EXP อาชีพจากงานรอบนี้')}
    ${run.cargo && cargoCard(state, view, run)}
    <div class="su-cards">${tasks.map((task) => taskCard(state, view, task))}</div>
    ${run.work && markup`<p class="su-working" role="status">กำลังทำงาน · เหลือ ${countdown(run.work.until, time)}</p>`}
    ${teamCard(run)}
    <details id="su-radio-log-${run.id || run.missionId || 'current'}"><summary>บันทึกเหตุการณ์ล่าสุด</summary>${logLines(run)}</details>
    ${button('leaveRadio', 'ออกจากงาน')}`;
}

/**
 * Draws the stage that the team is in, with its progress and, if there is one, whatever the team
 * protects.
 */
function stageCard({ stage, endsAt, asset }: RadioRun, time: number): Markup {
  // A running round must carry a stage, since destructuring a missing one throws. The stage's own
  // deadline is preferred; without it the countdown runs to the end of the round.
  const { name, pattern, instructions, goal, progress, deadlineAt } = stage!;
  return markup`
    <article class="su-stage card">
      <header><h4>${name || (own(PATTERNS, pattern) ?? pattern)}</h4><b>${countdown(deadlineAt ?? endsAt, time)}</b></header>
      <p>${instructions}</p>
      ${progressBar('ความคืบหน้าขั้นภารกิจ', progress, goal)}<b>${figure(progress)} / ${figure(goal)}</b>
      ${asset && assetLine(asset)}
    </article>`;
}

/**
 * Describes the protected asset and offers a button to its position.
 */
function assetLine(asset: NonNullable<RadioRun['asset']>): Markup {
  const { name, hp, maxHp, shield, stamina } = asset;
  // Shield and stamina treat zero differently. A shield of 0 is falsy and disappears, but a
  // stamina of 0 is a finite number and stays visible, because it gives a text. Missing values of
  // either kind are removed by the filter below.
  const more = [
    `HP ${figure(hp)} / ${figure(maxHp)}`,
    shield && `เสบียงรับแรง ${figure(shield)} HP`,
    Number.isFinite(stamina) && `แรงเดิน ${figure(stamina)}`,
  ];
  return markup`<p><span>สิ่งที่คุ้มกัน: ${name}</span> · <span>${more.filter(Boolean).join(' · ')}</span></p>${wayTo(asset)}`;
}

/**
 * Shown as the holder when the cargo's owner isn't among the round's members.
 */
const GONE = 'สมาชิกที่ออกจากจุด';

/**
 * Names of players are marked so that a browser's page translation leaves them alone.
 */
const nameTag = (name: string): Markup => markup`<strong translate="no">${name}</strong>`;

/**
 * Shows who holds the cargo and for how long. The holder also gets the choice of a receiver; the
 * others get a note instead.
 */
function cargoCard(state: StateSnapshot, { radioCarrierId }: JournalView, { cargo, members }: RadioRun): Markup {
  // Call this only for a round with cargo, as activeRun does.
  const { owner, expiresAt } = cargo!;
  const holder = listOf(members).find(({ id }) => id === owner);
  // A member is offered when a hand-over request can be built for that id. The button uses the
  // same test, so a chosen member who stops passing it leaves the list and disables the button in
  // the same drawing.
  const recipients = listOf(members).filter(({ id }) => radioHandoffRequest(state, id));
  return markup`
    <article class="card"><h4>รหัส / สัมภาระภารกิจ</h4>
      <p><span>ผู้ถือ: </span>${holder ? nameTag(holder.name) : GONE} · <span>เหลือ ${countdown(expiresAt, state.time)}</span></p>
      ${
        owner === state.self.id
          ? markup`
            <label class="field">ส่งต่อให้สมาชิกใกล้ตัว<select data-up-field="radioCarrierId"><option value="">เลือกผู้รับ</option>
              ${recipients.map(
                ({ id, name }) =>
                  markup`<option value="${id}" translate="no"${flag('selected', id === radioCarrierId)}>${name}</option>`,
              )}</select></label>
            ${button('radioHandoff', 'ส่งต่อรหัส / สัมภาระ', { disabled: !radioHandoffRequest(state, radioCarrierId) })}
            ${note(`รหัสเดียวมีผู้ถือคนเดียว · ต้องอยู่ใกล้ไม่เกิน ${HAND_OVER_RANGE} ช่องและมีทางถึงกัน`)}`
          : note('ผู้ถือต้องนำรหัสผ่านจุดส่งของ สมาชิกใกล้ตัวรับส่งต่อกันได้')
      }
    </article>`;
}

/**
 * The order of the tests decides the message: a maxed role is reported even on a completed task,
 * and a completed task even when its credit is used up. The amount is promised only when none of
 * these apply.
 */
export function taskPracticeMarkup({ practice, completed }: RadioTask): Markup {
  if (!practice) return NOTHING;
  const { maxed, credited, xp, role } = practice;
  if (maxed) return note('ความชำนาญอาชีพถึงเพดานแล้ว · ยังช่วยงานทีมได้');
  if (completed) return note('งานเสร็จแล้ว · ดู EXP ที่ได้รับจริงด้านบน');
  if (credited) return note('จุดนี้ให้เครดิตฝึกครบแล้ว');
  return note(`เมื่อทำสำเร็จ สูงสุด +${figure(xp)} EXP อาชีพ · ${roleName(role)}`);
}

/**
 * Completed tasks keep their card but lose the work button.
 */
function taskCard(state: StateSnapshot, view: JournalView, task: RadioTask): Markup {
  const { id, name, kind, progress, goal, completed, reason, durationMs = 0, requiredItem } = task;
  // Any work in the round makes this true, not just work on this task, so all open tasks show the
  // busy label together. The assertions hold because activeRun is the caller and has a round.
  const busy = !!state.self.radioRescue!.run!.work;
  return markup`
    <article class="su-task card${completed && ' done'}">
      <h4>${name}${completed && ' · สำเร็จแล้ว'}</h4>
      <p><span>${own(PATTERNS, kind) ?? 'งานภารกิจ'}</span> · <b>${figure(progress)} / ${figure(goal)}</b></p>
      ${taskPracticeMarkup(task)}
      ${wayTo(task)}
      ${requiredItem && itemField(state, view, task)}
      ${reason && note(reason)}
      ${durationMs > 0 && note(`ทำงาน ${figure(durationMs / 1000)} วินาที`)}
      ${
        !completed &&
        button('radioWork', busy ? 'กำลังทำงาน…' : 'เริ่มงาน', {
          primary: true,
          disabled: !radioWorkRequest(state, view, id),
          data: { objective: id },
        })
      }
    </article>`;
}

/**
 * Lets the player choose which unit of the required item to use up. The field name contains the
 * task's id, which keeps the choices of several tasks apart.
 */
function itemField(state: StateSnapshot, view: JournalView, task: RadioTask): Markup {
  // The caller has checked that the task requires an item.
  const { type, count } = task.requiredItem!;
  const name = own(ITEMS, type)?.name ?? '';
  // The option is marked by comparing objects, so radioTaskItem has to return one of the very
  // units that radioTaskItems lists, not a copy.
  const chosen = radioTaskItem(state, view, task);
  return markup`
    <p class="su-needs">${nativeIcon(type)}<strong>${name}</strong> ×${count}</p>
    <label class="field"><select data-radio-item="${task.id}" data-up-field="radio-${task.id}" aria-label="เลือกของที่จะใช้"><option value="">เลือกของที่จะใช้</option>
      ${radioTaskItems(state, task).map(
        (unit, i) =>
          markup`<option value="${unit.id}"${flag('selected', unit === chosen)}>${name} · ชิ้น ${i + 1}</option>`,
      )}</select></label>
    ${note('ใช้ของเมื่อทำงานเสร็จ · เดินออกหรือถูกโจมตีก่อนเสร็จจะยกเลิกโดยไม่ใช้ของ')}`;
}

function deeds({ damage, heal, interrupt, work }: RadioContribution): string {
  return `ดาเมจ ${figure(damage)} · รักษา ${figure(heal)} · ขัดท่า ${figure(interrupt)} · งาน ${figure(work)}`;
}

/**
 * The figures are read from contribution when the member has one, otherwise from the member
 * itself.
 */
const memberLine = (member: RadioMember): Markup =>
  markup`<p class="su-radio-member">${nameTag(member.name)} <span>${deeds(member.contribution ?? member)}</span></p>`;

/**
 * Whether the player qualifies is taken from rewardEligible and isn't worked out from the credit
 * figures, which are only shown as an explanation.
 */
function teamCard({ members, rewardEligible, eligibility }: RadioRun): Markup {
  return markup`
    <article class="card"><h4>ผลงานทีม</h4>${listOf(members).map(memberLine)}
      <p>${rewardEligible ? 'คุณมีผลงานถึงเกณฑ์รับรางวัลแล้ว' : 'ช่วยงานหรือต่อสู้ให้ถึงเกณฑ์รับรางวัล'}</p>
      ${
        eligibility &&
        note(
          `เครดิต ${figure(eligibility.score)} / ${figure(eligibility.minimumScore)} · ร่วมทำงาน ${figure(eligibility.actions)} / ${figure(eligibility.minimumActions)} ครั้ง · ต้องยังร่วมภารกิจและมีผลงานล่าสุด`,
        )
      }</article>`;
}

function logLines({ log }: RadioRun): Markup {
  // Takes the end of the log and turns it round: with 7 entries, the seventh comes first and the
  // third last. The slice is a copy, so reversing it leaves the snapshot's log in order.
  const lines = listOf(log).slice(-LOGGED).reverse();
  return lines.length ? markup`${lines.map(({ text }) => markup`<p>${text}</p>`)}` : markup`<p>ยังไม่มีเหตุการณ์</p>`;
}

// Rewards

type Practice = NonNullable<RadioRun['practice']> | null | undefined;

/** Role experience is added at once; this only shows how much it was. */
export function receivedRadioPracticeMarkup(practice: Practice, heading = 'EXP อาชีพที่ได้รับแล้ว'): Markup {
  // Missing or null practice is treated like practice without any experience.
  const { byRole = {}, taskXp = 0, completionXp = 0 } = practice ?? {};
  // Drops unknown roles, whose art and name couldn't be looked up, and roles that gained nothing.
  const roles = Object.entries(byRole).filter(([id, xp]) => own(SURVIVOR_ROLES, id) && Number(xp) > 0);
  // One of the three parts is enough to draw the card, so task or completion experience appears
  // even without a role to list it under.
  if (!roles.length && !taskXp && !completionXp) return NOTHING;
  return markup`
    <section class="su-received card"><h4>${heading}</h4>
      ${roles.map(
        ([id, xp]) =>
          markup`<p>${survivorArt('roles', id as SurvivorRoleId)}<span>${roleName(id)}</span> <b>+${figure(xp)}</b></p>`,
      )}
      ${note(`จากงาน +${figure(taskXp)} · โบนัสสำเร็จ +${figure(completionXp)} EXP อาชีพ · ได้แล้ว ไม่ต้องกดรับซ้ำ`)}</section>`;
}

/**
 * Drawn even when nothing waits, with zeros and a disabled button.
 */
function rewardsCard({ radioRescue, paymentHold }: SelfState): Markup {
  // The count is the number of finished rounds waiting, and the claim needs it above zero with no
  // payment hold on the player. An item without its own count is shown as one piece.
  const { coins, combatXp, xp, count = 0, items, practice } = radioRescue?.pendingRewards ?? {};
  return markup`
    <article class="su-pending card"><h4>รางวัลรอรับในเขตปลอดภัย</h4>
      <p>${figure(coins)} ทอง · ${figure(combatXp ?? xp)} EXP ต่อสู้พื้นฐาน · ${figure(count)} รอบ</p>
      ${receivedRadioPracticeMarkup(practice as Practice)}
      ${listOf(items).map(
        (item) =>
          markup`<p class="su-needs">${nativeIcon(item.type)}<span>${own(ITEMS, item.type)?.name}</span> ×${figure(item.count ?? 1)}</p>`,
      )}
      ${button('claimRadio', 'รับทอง ของ และ EXP ต่อสู้', { primary: true, disabled: !(count > 0) || !!paymentHold })}
      ${note('EXP อาชีพจากงานและโบนัสสำเร็จได้รับแล้วระหว่างเล่น · การรับรางวัลนี้ไม่เพิ่ม EXP อาชีพซ้ำ')}
    </article>`;
}
