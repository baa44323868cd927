import { FOOD_BUFF, FOOD_MENU, FREE_MEAL, type Meal, MEAL_MS } from '../../../shared/body/food-menu.ts';
import { FOOD_HUNGER_DESCRIPTION, RESTAURANT_HUNGER_DESCRIPTION } from '../../../shared/body/hunger-guide.ts';
import { TOWN } from '../../../shared/body/town.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { disposeNpcDialogue, medicVoice, renderNpcDialogue } from '../common/talk/medic-dialogue.ts';
import { bindRequests, type Counter, plainCounter } from '../common/counter.ts';

/** The restaurant: a greeting first, then the menu. */

const COOKING = Array.from({ length: 40 }, (_, i) => `/assets/mali-cooking-v1/motion/${i}.png`);

const MALI = {
  name: 'ป้ามาลี',
  subtitle: 'แม่ครัวประจำเมือง',
  location: 'ร้านอาหารริมทาง · ประเวศ',
  header: 'ครัวป้ามาลี',
  detailLabel: 'ดูเมนูอาหาร →',
  nextLabel: 'ดูเมนูอาหาร →',
  className: 'restaurant-vn',
  portrait: '/assets/mali-cooking-v1/source.png',
  frames: COOKING,
  lines: ['รอแป๊บจ้ะ ป้ากำลังผัดกะเพราอยู่ เลือกเมนูได้เลย'],
};

const STALL = markup`
  <section class="keeper">
    <img class="whole" src="/assets/kaprao-picnic-v1/stall.png" alt="ครัวป้ามาลี" />
    <div class="bubble"><small class="eyebrow">กะเพราร้อนจากกระทะ</small>
      <p><b>กินให้อิ่ม<br />ก่อนออกลุย</b></p>
      <small>ป้ากำลังผัดกะเพราอยู่จ้ะ</small></div>
  </section>`;

const MENU = plainCounter((offers, desk) => {
  redraw(offers, menu);
  bindRequests(offers, desk);
}, STALL);

export const RESTAURANT: Counter = {
  render(desk) {
    const { root, customer, game, again } = desk;
    const talks = renderNpcDialogue(
      root,
      customer,
      { id: 'restaurant', status: 'available' },
      undefined,
      again,
      (cue) => medicVoice(game.widgets.audio?.mixer, typeof cue === 'object' ? undefined : cue),
      MALI,
    );
    if (!talks) MENU.render(desk);
  },
  leave: disposeNpcDialogue,
};

const percent = (share: number): number => Math.round(share * 100);

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const buffHours = FOOD_BUFF.mealDuration / HOUR;

const menu = markup`
  <p id="meal-status" role="status"></p>
  <article class="card meal meal-free">
    <small class="eyebrow">✦ จานฟรีประจำชั่วโมง</small><small>${FREE_MEAL.duration / MINUTE} นาที</small>
    <h4>${FREE_MEAL.name}</h4>
    <p class="muted">ข้าวร้อน ๆ จากป้า · บัพดีซ้อนได้สูงสุด ${FOOD_BUFF.maxBeneficial} บัพ</p>
    <dl class="figures">
      <div><dt>อิ่ม</dt><dd>+${FREE_MEAL.hunger}</dd></div>
      <div><dt>ฟื้น HP</dt><dd>+${FREE_MEAL.regenPerSecond * 60}/นาที</dd></div>
    </dl>
    <p id="free-meal-status" class="muted">รับได้ทุก ${FREE_MEAL.cooldown / HOUR} ชั่วโมง</p>
    <button type="button" class="button" data-action="freeMeal" data-service-action="freeMeal" data-enter>เดินไปกินจานฟรี · ${MEAL_MS / 1000} วินาที →</button>
  </article>
  <header class="offers-head"><h3>เมนูจากครัว</h3><small class="muted">บัพอาหาร ${buffHours} ชั่วโมง</small></header>
  <div class="offer-cards">
  ${Object.entries(FOOD_MENU).map(mealCard)}
  <article class="card meal">
    <h4>ข้าวห่อพกพา</h4>
    <p class="muted">${FOOD_HUNGER_DESCRIPTION}</p>
    <button type="button" class="button-quiet" data-action="takeaway">แลก · เศษวัสดุ ${TOWN.takeawayScrap} ชิ้น</button>
  </article></div>
  <p class="muted">${RESTAURANT_HUNGER_DESCRIPTION}</p>`;

function mealCard([id, { name, price, hunger, heal, stat, amount }]: [string, Meal], i: number): Markup {
  const forBody = stat === 'hp';
  return markup`
    <article class="card meal">
      <small class="eyebrow"><span>0${i + 1} /</span> <span>${forBody ? 'บำรุงร่างกาย' : 'เพิ่มพลังโจมตี'}</span></small><small>${buffHours} ชั่วโมง</small>
      <h4>${name}</h4>
      <dl class="figures">
        <div><dt>อิ่ม</dt><dd>+${hunger}</dd></div>
        <div><dt>HP</dt><dd>+${heal}</dd></div>
        <div><dt>${forBody ? 'HP สูงสุด' : 'โจมตี'}</dt><dd>+${percent(amount)}%</dd></div>
      </dl>
      <button type="button" class="button" data-menu="${id}" data-service-action="meal">ไปกินที่โต๊ะ · ${MEAL_MS / 1000} วินาที <b>${price} ฿</b> →</button>
    </article>`;
}
