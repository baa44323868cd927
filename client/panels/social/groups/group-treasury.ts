/*
 * Draws two tabs of the group panel, one for raising shared buffs and one for giving gold, and
 * turns their buttons into `group` commands. Both are drawn from the visit they receive, and this
 * module stores nothing between drawings. A press or submit first goes to `confirm`, and only the
 * callback handed over there calls `send`, so the first click spends nothing. Ranks and prices
 * come from shared tables, in which `GROUP_COSTS[r]` is the price of going from rank r to r + 1.
 */
import { figure, percent } from '../../../language/numbers.ts';
import {
  GROUP_COSTS,
  GROUP_PASSIVES,
  passiveRank,
  type PassiveId,
} from '../../../../shared/people/group-progression.ts';
import { GROUP_STORAGE } from '../../../../shared/people/group-storage.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { TreasuryMovement } from '../../../../shared/types/social.ts';
import { write } from '../../../kit/drawing/write.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { getLocale } from '../../../language/i18n.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { type GroupTab, type GroupVisit } from './group-view.ts';

/** The group's gold and what it can be spent on. */

const IDS = Object.keys(GROUP_PASSIVES) as PassiveId[];
/**
 * There is one price per step, so the number of prices is also the highest rank, and
 * `GROUP_COSTS[rank]` exists only below it.
 */
const HIGHEST = GROUP_COSTS.length;

export const PASSIVES: GroupTab = {
  label: 'Passive',
  render(body, visit) {
    const { group, send, confirm } = visit;
    redrawSteadily(
      body,
      markup`<h3><span>ลงทุนเพื่อทั้งทีม</span> <span class="badge">คลัง ${figure(group.treasury)} ทอง</span></h3>
        <p class="muted">กลุ่ม Lv.${group.level} อัปได้ถึงขั้น ${group.level} · ค่าบัฟแสดงผลรวมของขั้นนั้น ไม่มีการบวกซ้ำ</p>
        ${IDS.map((id) => passiveCard(id, visit))}
        <p class="muted">บัฟอยู่กับกลุ่มและทำงานแม้เล่นคนเดียว · ออกจากกลุ่มแล้วบัฟสิ้นสุด · ไม่เพิ่ม EXP ทอง หรือโอกาสดรอป</p>`,
    );
    // The rank is read from the group this render received, so the dialog quotes the same numbers
    // as the card. At rank 2 it offers rank 3, shows 2 × step → 3 × step and asks for
    // `GROUP_COSTS[2]`. That price exists because `passiveCard` draws no button at the highest
    // rank. The command carries the rank as `expectedRank`, so a request made from an older view
    // can be told apart.
    press(body, '[data-passive]', ({ dataset }) => {
      const id = dataset.passive as PassiveId;
      const { name, step } = GROUP_PASSIVES[id];
      const rank = passiveRank(group, id);
      confirm(
        `อัป ${name} เป็นขั้น ${rank + 1}`,
        `${percent(rank * step)} → ${percent((rank + 1) * step)} · ใช้ ${figure(GROUP_COSTS[rank]!)} ทองจากคลัง`,
        () => send('group', { action: 'upgrade', passive: id, expectedRank: rank }),
      );
    });
  },
};

/**
 * Pips with an index below the rank are lit, so rank 2 lights pips 0 and 1. The button of
 * `nextStep` carries the id that the press handler in `PASSIVES` reads back.
 */
export function passiveCard(id: PassiveId, { group, leads }: GroupVisit): Markup {
  const { icon, name, description, step } = GROUP_PASSIVES[id];
  const rank = passiveRank(group, id);
  return markup`
    <article class="card group-passive${rank > 0 && ' active'}">
      <header><i aria-hidden="true">${icon}</i><b>${name}</b> <span class="badge">ขั้น ${rank} / ${HIGHEST}</span> <strong>${percent(rank * step)}</strong></header>
      <p class="muted">${description}</p>
      <div class="pips" role="img" aria-label="ขั้น ${rank} จาก ${HIGHEST}">${GROUP_COSTS.map(
        (_, i) => markup`<i class="${i < rank && 'on'}"></i>`,
      )}</div>
      ${rank >= HIGHEST ? markup`<p>พัฒนาครบแล้ว</p>` : nextStep(id, rank, step, group, leads)}
    </article>`;
}

/**
 * Needs a `rank` below `HIGHEST`, as the price is looked up without a check. Each of three
 * conditions disables the button, but the label names just the first that applies: group level,
 * then leadership, then gold. A player who doesn't lead therefore isn't told that the gold is
 * short.
 */
function nextStep(
  id: PassiveId,
  rank: number,
  step: number,
  { level, treasury }: GroupVisit['group'],
  leads: boolean,
): Markup {
  const cost = GROUP_COSTS[rank]!;
  // A rank can't pass the group's level: at level 3, rank 2 may still rise to 3, while rank 3
  // waits for level 4.
  const locked = rank >= level;
  const short = treasury < cost;
  const label = locked
    ? `ปลดล็อกเมื่อกลุ่ม Lv.${rank + 1}`
    : !leads
      ? 'หัวหน้ากลุ่มเป็นผู้อัป'
      : short
        ? 'ทองในคลังไม่พอ'
        : `อัปเป็นขั้น ${rank + 1}`;
  return markup`<p><span>ขั้นถัดไป ${percent(rank * step)} → ${percent((rank + 1) * step)}</span> <b>${figure(cost)} ทอง</b></p>
    <button type="button" class="button" data-passive="${id}"${flag('disabled', locked || !leads || short)}>${label}</button>`;
}

/**
 * Holds no changing values. `render` fills the parts afterwards and finds them by these class
 * names.
 */
const TREASURY_FRAME = markup`
  <section class="card group-vault"></section>
  <form class="card group-donate"><h3>ร่วมสมทบทุน</h3><p class="muted"></p>
    <label class="field">จำนวนทอง<input type="number" inputmode="numeric" name="amount" data-group-input="donate" min="1" step="1" required placeholder="จำนวนที่ต้องการบริจาค" /></label>
    <button class="button">ตรวจสอบยอดบริจาค →</button>
    <p class="muted">ถอนคืนไม่ได้ · หัวหน้าใช้ได้เฉพาะอัป Passive และขยายคลังไอเท็ม · ไม่มีการถอนเข้ากระเป๋า</p></form>
  <section class="card"><h3>ความเคลื่อนไหวล่าสุด</h3><div class="group-history"></div></section>`;

export const TREASURY: GroupTab = {
  label: 'คลังทอง',
  render(body, { group, self, send, confirm }) {
    const { coins = 0, paymentHold } = self;
    const { history = [], treasury } = group;
    redraw(body, TREASURY_FRAME);
    redraw(
      body.querySelector<HTMLElement>('.group-vault')!,
      markup`<small class="eyebrow">คลังทองส่วนกลาง</small><p><b>${figure(treasury)} ทอง</b></p><p class="muted">ลงทุนวันนี้ เพื่อพลังของสมาชิกทุกคน</p>`,
    );
    redraw(
      body.querySelector<HTMLElement>('.group-history')!,
      history.length
        ? markup`<ul>${history.map(line)}</ul>`
        : markup`<p class="muted">ยังไม่มีรายการ · เริ่มร่วมสร้างกลุ่มไปด้วยกัน</p>`,
    );
    const form = body.querySelector<HTMLFormElement>('.group-donate')!;
    const field = form.elements.namedItem('amount') as HTMLInputElement;
    // Takes the first paragraph in the form, so one added above it would receive this text
    // instead.
    write(form.querySelector('p')!, `ทองปกติที่คุณมี ${figure(coins)} · ใช้ทองบริจาคไม่ได้`);
    // The browser checks `min`, `max` and `step` before it fires the submit event, so the handler
    // gets a whole number from 1 up to the coins known at the last render.
    field.max = String(coins);
    hold(form.querySelector('button')!, coins < 1 || !!paymentHold);
    // Set as a property so that a later render replaces the handler. With added listeners, one
    // submit would ask several times.
    form.onsubmit = (event) => {
      event.preventDefault();
      const amount = Number(field.value);
      confirm(`บริจาค ${figure(amount)} ทอง?`, 'ทองบริจาคถอนคืนไม่ได้ และจะอยู่กับกลุ่มแม้คุณออกจากกลุ่ม', async () => {
        const result = await send('group', { action: 'donate', amount });
        // The field is emptied only on success, so a refused amount stays there to be corrected.
        if (result?.ok) form.reset();
        return result;
      });
    };
  },
};

function line(movement: TreasuryMovement): Markup {
  // The zone is fixed, so all members read the same time for an entry, while the format follows
  // the chosen language.
  const at = new Date(movement.at).toLocaleString(getLocale(), {
    timeZone: 'Asia/Bangkok',
    dateStyle: 'short',
    timeStyle: 'short',
  });
  return markup`<li><strong>${movement.name}</strong> <span>${deed(movement)}</span> <small class="muted" translate="no">${at}</small></li>`;
}

/**
 * Rules out the known types one by one: what is neither a donation, a storage extension nor an
 * upgrade is read as a level gain, with `rank` as the new level. A new type needs its own line
 * before that one. A passive that isn't in the table gives an empty name and no error.
 */
function deed({ type, amount = 0, passive, rank = 0 }: TreasuryMovement): string {
  if (type === 'donate') return `บริจาค ${figure(amount)} ทอง`;
  if (type === 'storage') return `ขยายคลังไอเท็ม +${GROUP_STORAGE.earnedStep} ช่อง · ${figure(amount)} ทอง`;
  if (type !== 'upgrade') return `กลุ่มขึ้น Lv.${rank}`;
  const { name = '' } = own(GROUP_PASSIVES, passive) ?? {};
  return `อัป ${name} ขั้น ${rank} · ${figure(amount)} ทอง`;
}
