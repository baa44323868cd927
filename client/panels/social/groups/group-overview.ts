/*
 * Shows how the group stands: its treasury and EXP, the passives in use and the road through the
 * levels. It also builds the explanation of the rules and the level road as pieces of markup that
 * other modules can import. The tab keeps the explanation outside the part that follows the
 * group's state. Only leaders see the privacy card, whose button sends the opposite of the current
 * setting.
 */
import { amount, percent } from '../../../language/numbers.ts';
import {
  GROUP_PASSIVES,
  GROUP_RULES,
  GROUP_XP,
  groupProgression,
  type PassiveId,
  passiveRank,
} from '../../../../shared/people/group-progression.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { type GroupTab, type GroupView } from './group-view.ts';

/**
 * Object.entries types its keys as plain strings; the cast restores the ids that passiveRank
 * needs. Both the count in figures and the list in power use this array.
 */
const PASSIVES = Object.entries(GROUP_PASSIVES) as [PassiveId, (typeof GROUP_PASSIVES)[PassiveId]][];

/** The rules' examples: a zombie and a field boss of this level. */
const LEVEL = 10;
/**
 * Derived from the rule itself, so the text stays right when the worth changes: a worth of 50
 * would give 10 × 50 = 500 EXP.
 */
const BOSS = LEVEL * GROUP_RULES.bossWorth;
/**
 * Shown both as a percentage and as EXP: 60% of a 500 EXP boss is 300. The percentage isn't
 * rounded, so choose a share that multiplies cleanly; 0.57 * 100 gives 56.99999999999999.
 */
const SHARE = 0.6;

/** An explanation of how groups gain levels. */
export const groupRules = markup`
  <details class="group-rules card" data-key="rules"><summary>วิธีเก็บ EXP และใช้บัฟกลุ่ม</summary>
    <h4>1. ฆ่าซอมบี้เพื่อเพิ่มเลเวลกลุ่ม</h4>
    <p>ซอมบี้ Lv.${LEVEL} ให้ ${LEVEL} EXP กลุ่ม บอสสนาม Lv.${LEVEL} ให้ ${amount(BOSS)} EXP (เลเวล × ${GROUP_RULES.bossWorth}) กลุ่มได้ตามสัดส่วนดาเมจที่สมาชิกทำขณะอยู่ในกลุ่ม เช่น ทำ ${SHARE * 100}% ของบอส ${amount(BOSS)} EXP ได้ ${amount(BOSS * SHARE)} EXP รุมหลายคนไม่ทำให้รางวัลต่อตัวเพิ่มขึ้น</p>
    <h4>2. EXP กลุ่มแยกจาก EXP ตัวละคร</h4>
    <p>EXP กลุ่มไม่หักจาก EXP ของคุณ ตีผู้เล่น ผู้เล่นที่ติดเชื้อ หรือหุ่นฝึกไม่ได้ EXP มอนสเตอร์ที่ผู้ดูแลเสกและดาเมจระหว่าง God Mode ไม่นับ กลุ่มที่ตั้งก่อนมีระบบนี้เริ่มที่ Lv.1</p>
    <h4>3. บัฟกลุ่ม (Passive) ทำงานอย่างไร</h4>
    <p>Passive ทำงานตลอดเวลาที่เป็นสมาชิก แม้เล่นคนเดียวหรืออยู่ไกลกัน และสิ้นสุดเมื่อออกจากกลุ่ม สายดาเมจใช้กับซอมบี้และบอสสนามเท่านั้น สาย HP เพิ่ม HP สูงสุดโดยไม่เติมเลือดให้ทันที</p>
  </details>`;

/**
 * The rules stand beside the changing place, not in it, so new figures don't redraw them.
 */
const FRAME = markup`<div class="group-now"></div>${groupRules}`;

export const OVERVIEW: GroupTab = {
  label: 'ภาพรวม',
  render(body, { group, leads, send }) {
    redraw(body, FRAME);
    redrawSteadily(
      body.querySelector<HTMLElement>('.group-now')!,
      markup`${leads && privacy(group)}${figures(group)}${power(group)}
        <section class="card"><h3>เส้นทางของกลุ่ม</h3>${progressRoad(group)}</section>`,
    );
    // Uses the setting of this drawing. A group without the field counts as visible, so its first
    // press sends hidden: true.
    press(body, '[data-privacy]', (button) =>
      busy(button, () => send('group', { action: 'privacy', hidden: !group.detailsHidden })),
    );
  },
};

/**
 * aria-pressed needs the word true or false. A bare false is used in these templates to leave
 * something out, so the value is turned into text first, and undefined becomes 'false'.
 */
const privacy = ({ detailsHidden: hidden }: GroupView): Markup => markup`
  <section class="card group-privacy"><div><h3>รายละเอียดในตารางอันดับ</h3>
      <p class="muted">${hidden ? 'ผู้เล่นอื่นเห็นเฉพาะชื่อกลุ่มและสัญลักษณ์' : 'ผู้เล่นอื่นกดดูเลเวลกลุ่มและรายชื่อสมาชิกได้'}</p></div>
    <button type="button" class="button-quiet" data-privacy aria-pressed="${String(!!hidden)}">${
      hidden ? 'เปิดให้ดูรายละเอียด' : 'ปิดไม่ให้ดูรายละเอียด'
    }</button></section>`;

function figures(group: GroupView): Markup {
  // Counts passives, not ranks: ranks of 3, 0 and 1 make 2 in use.
  const active = PASSIVES.filter(([id]) => passiveRank(group, id) > 0).length;
  return markup`
    <dl class="group-figures">
      <div><dt>คลังกลุ่ม</dt><dd><b>${amount(group.treasury)}</b> <span>ทอง</span></dd></div>
      <div><dt>EXP สะสม</dt><dd><b>${amount(group.total)}</b></dd></div>
      <div><dt>Passive ที่เปิดใช้</dt><dd><b>${active}</b> / ${PASSIVES.length}</dd></div>
    </dl>`;
}

/**
 * The effect shown is rank times step, so rank 3 with a step of 0.02 passes 0.06 to percent.
 * Passives at rank 0 stay in the list, marked as not yet upgraded.
 */
const power = (group: GroupView): Markup => markup`
  <section class="card"><h3>พลังของพวกเรา</h3><p class="muted">ติดตัวสมาชิกตลอดเวลา</p>
    <ul class="group-power">${PASSIVES.map(([id, { icon, name, step }]) => {
      const rank = passiveRank(group, id);
      return markup`<li><i aria-hidden="true">${icon}</i><span><b>${name}</b>
        <small class="muted">${rank ? `ใช้งานอยู่ · ขั้น ${rank}` : 'ยังไม่ได้อัป'}</small></span><b>${percent(rank * step)}</b></li>`;
    })}</ul>
    <button type="button" class="button-quiet" data-group-tab="passives">ดูและอัป Passive →</button></section>`;

/**
 * Index i stands for level i + 1. Each bar shows the way from this level's threshold to the next:
 * with thresholds 100 and 300, a total of 150 fills (150 - 100) / 200 = 25%. The clamp keeps later
 * levels at 0 and passed ones at 100%. The last level has no next threshold, so it gets no bar and
 * the division is never made. The current level keeps its number, while those already passed show
 * a tick.
 */
export const progressRoad = ({ level, total }: GroupView): Markup => markup`
  <ol class="group-road" aria-label="เส้นทางเลเวลกลุ่ม">${GROUP_XP.map((threshold, i) => {
    const reached = level >= i + 1;
    const current = level === i + 1;
    const next = GROUP_XP[i + 1];
    const filled = next === undefined ? 0 : Math.min(1, Math.max(0, (total - threshold) / (next - threshold)));
    return markup`<li class="${reached && 'reached'}"${current && markup` aria-current="step"`}>
      <i aria-hidden="true">${reached && !current ? '✓' : i + 1}</i>
      ${next !== undefined && markup`<span class="bar"><span style="width: ${filled * 100}%"></span></span>`}
      <b>Lv.${i + 1}</b>${current && markup` <span class="badge">ปัจจุบัน</span>`}
      <small>${groupProgression(threshold).capacity} สมาชิก</small> <small class="muted">${amount(threshold)} EXP</small></li>`;
  })}</ol>`;
