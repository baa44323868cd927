/*
 * Draws the mission tab of the journal, and in full the variant with a single radio. The entry
 * function hands over to the staged missions where they apply; otherwise it shows a card for the
 * station, with either the way in or the current run, followed by the waiting rewards. The
 * functions here only turn the snapshot into markup. Buttons name an action in their attributes,
 * and their disabled state follows from the same snapshot.
 */
import { RULES } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { RadioObjective, RadioRescueView, RadioRun } from '../../../../shared/types/radio.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { distance, sameMap } from '../../../../shared/world/world.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import {
  button,
  clock,
  countdown,
  empty,
  itemName,
  listOf,
  mapName,
  meter,
  nativeIcon,
  navButton,
  note,
  number,
  remaining,
  title,
} from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';
import { STATION } from '../skills/survivor-ability.ts';
import { radioMissionMarkup } from './survivor-radio-ui.ts';

/** The mission with a single radio: find its parts, repair it, then defend it. */

const PHASES: Readonly<Record<string, string>> = {
  salvage: 'ค้นหาอะไหล่',
  repair: 'ซ่อมจุดวิทยุ',
  defend: 'ป้องกันสัญญาณ',
};

/**
 * Texts for the status of the last round, used only when the server gave neither a reason nor a
 * message.
 */
const RESULTS: Readonly<Record<string, string>> = {
  complete: 'กู้วิทยุสำเร็จ',
  failed: 'กิจกรรมไม่สำเร็จ',
  left: 'ออกจากกิจกรรม',
};

/** The mission tab: missions in stages where the server has them. */
export function radioMarkup(state: StateSnapshot, view: JournalView): Markup {
  const radio = state.self.radioRescue;
  if (!radio) return empty('กำลังรับข้อมูลวิทยุกู้ภัยจากเซิร์ฟเวอร์');
  // A run without a stage belongs to the single radio and is shown there even if missions are
  // listed. Without a run, the list alone decides.
  const staged = listOf(radio.missions).length > 0 && (!radio.run || radio.run.stage);
  return staged ? radioMissionMarkup(state, view) : stationMarkup(state, radio);
}

/**
 * Shows the way in or the run, never both. The rewards stand below in either case, since they may
 * be left from earlier rounds.
 */
function stationMarkup(state: StateSnapshot, radio: RadioRescueView): Markup {
  const { station, reason, run } = radio;
  return markup`
    ${title('กู้จุดวิทยุ', 'ค้นอะไหล่ ซ่อม และคุ้มกัน · เล่นคนเดียวหรือร่วมกับผู้รอดชีวิตใกล้ตัว')}
    <article class="card">
      <header class="su-page-head">${nativeIcon('medkit')}
        <div><small class="eyebrow">จุดนัดพบ</small><h4>${mapName(station?.mapId)}</h4>
          <p>${reason || 'ไปยังจุดวิทยุเพื่อเริ่มหรือร่วมกิจกรรม'}</p></div></header>
      ${navButton(station, 'ดูจุดวิทยุบนแผนที่')}
      ${run ? runMarkup(state, radio, run) : entrance(state, radio)}
    </article>
    ${pendingMarkup(state.self, radio)}`;
}

/**
 * At most one of the two buttons can be pressed: starting needs an available mission with no team
 * to join, joining needs one that has a team.
 */
function entrance({ time }: StateSnapshot, { readyAt, available, joinable }: RadioRescueView): Markup {
  // The wait only changes the label. Whether the button works depends on the availability told by
  // the server, not on this clock.
  const wait = remaining(readyAt, time);
  return markup`
    <div class="su-actions">
      ${button('startRadio', wait ? `เริ่มได้อีก ${clock(wait)}` : 'เริ่มกู้วิทยุ', { primary: true, disabled: !available || !!joinable })}
      ${button('joinRadio', 'เข้าร่วมทีมใกล้ตัว', { disabled: !(available && joinable) })}</div>
    ${note('จบรอบแล้วกลับมาทำใหม่ได้ · เข้าร่วมระหว่างรอบได้เมื่อทีมยังมีที่ว่าง')}`;
}

/**
 * A phase without an entry in the table gets a general heading and no objectives, so a new phase
 * still shows its time and meters.
 */
function runMarkup({ self, time }: StateSnapshot, radio: RadioRescueView, run: RadioRun): Markup {
  const { phase, endsAt, progress = {}, members, rewardEligible } = run;
  return markup`
    <header class="su-stage"><strong>${own(PHASES, phase) ?? 'กำลังดำเนินงาน'}</strong> <b>เหลือ ${countdown(endsAt, time)}</b></header>
    ${meter('อะไหล่', progress.parts, progress.partsGoal)}
    ${meter('ซ่อมวิทยุ', progress.repair, progress.repairGoal)}
    ${meter('ศัตรูที่ป้องกันได้', progress.kills, progress.killsGoal)}
    <p>${listOf(members).map(({ name }) => markup`<span class="badge" translate="no">${name}</span> `)}</p>
    ${objectivesOf(radio, phase).map((objective) => objectiveLine(self, run, objective))}
    ${phase === 'defend' && note('คุ้มกันในเขตจุดวิทยุ · ทำดาเมจ รักษา และขัดท่าศัตรูเพื่อช่วยทีม')}
    ${deedsMarkup(run.contribution)}
    ${note(rewardEligible ? 'มีผลงานถึงเกณฑ์รับรางวัลแล้ว' : 'ร่วมทำงานหรือช่วยต่อสู้เพื่อผ่านเกณฑ์รับรางวัล')}
    ${button('leaveRadio', 'ออกจากกิจกรรม')}`;
}

/**
 * Without a contribution the rows are still listed. The object's keys serve as the labels, and
 * their order is the order on the page.
 */
function deedsMarkup({ damage, heal, interrupt, work }: NonNullable<RadioRun['contribution']> = {}): Markup {
  const rows = { ดาเมจ: damage, รักษา: heal, ขัดท่า: interrupt, งานภารกิจ: work };
  return markup`
    <section><h4>ผลงานของคุณ</h4><dl class="su-rows">${Object.entries(rows).map(
      ([label, value]) => markup`<div><dt>${label}</dt><dd>${number(value)}</dd></div>`,
    )}</dl></section>`;
}

/**
 * While parts are searched for, these are the listed objectives except the station. For the repair
 * it is the station alone, made into an objective with the fixed id that the work button passes
 * on. Other phases have none.
 */
function objectivesOf({ station, objectives }: RadioRescueView, phase?: string): readonly Partial<RadioObjective>[] {
  if (phase === 'repair') return [{ ...station, id: STATION, name: 'ซ่อมจุดวิทยุ', icon: 'scrap' }];
  return phase === 'salvage' ? listOf(objectives).filter(({ id }) => id !== STATION) : [];
}

/**
 * The button needs the character alive and near, no work under way, and something left to find.
 */
function objectiveLine(self: SelfState, { phase, work }: RadioRun, objective: Partial<RadioObjective>): Markup {
  const { id, name, mapId, icon = 'scrap', remaining: left } = objective;
  // The map is compared first, since coordinates on different maps say nothing about nearness.
  const near = sameMap(objective, self) && distance(objective as RadioObjective, self) <= RULES.interactionRange;
  const label = phase === 'repair' ? 'เริ่มซ่อม' : 'ค้นอะไหล่';
  return markup`
    <div class="su-find">${nativeIcon(icon)}<strong>${name}</strong>
      <span>${mapName(mapId)}${left === 0 && ' · ค้นครบแล้ว'}</span>
      ${navButton(objective, 'ดูตำแหน่ง')}
      ${button('radioWork', work ? 'กำลังทำงาน…' : label, {
        disabled: !near || !!work || left === 0 || !!self.dead,
        data: { objective: id },
      })}</div>`;
}

/** Items come as objects or as pairs of type and count. */
type Waiting = { type?: string; count?: number; quantity?: number } | [type: string, count: number];

function itemLine(item: Waiting): Markup {
  // Both forms end up as a pair: ['scrap', 3] shows ×3, and an object with quantity 2 and no count
  // shows ×2. If no number is given, one is assumed, while a count of zero stays zero.
  const [type, count] = Array.isArray(item) ? item : [item.type, item.count ?? item.quantity];
  return markup`<p class="su-needs">${nativeIcon(type)}<span>${itemName(type)}</span> ×${number(count ?? 1)}</p>`;
}

function pendingMarkup({ paymentHold }: SelfState, { pendingRewards, lastResult }: RadioRescueView): Markup {
  // Covers a missing record of rewards, which then shows as zero rounds with the claim disabled.
  const { coins, combatXp, xp, count = 0, items } = pendingRewards ?? {};
  return markup`
    <article class="card"><h4>รางวัลที่รอรับ</h4>
      <p>${number(coins)} ทอง · ${number(combatXp ?? xp)} XP · ${number(count)} รอบ</p>
      ${listOf(items as Waiting[]).map(itemLine)}
      ${button('claimRadio', 'รับรางวัลในพื้นที่ปลอดภัย', { primary: true, disabled: !(count > 0) || !!paymentHold })}
      ${lastResult && markup`<p>รอบล่าสุด: ${resultText(lastResult)}</p>`}</article>`;
}

/**
 * A plain string is shown as it is. Otherwise the first text that isn't empty wins: reason, then
 * message, then the table's text for the status, and at last a general one.
 */
function resultText(result: NonNullable<RadioRescueView['lastResult']>): string {
  if (typeof result === 'string') return result;
  return result.reason || result.message || (own(RESULTS, result.status) ?? 'จบกิจกรรมแล้ว');
}
