/*
 * Draws the counter where broken pieces are repaired and whole ones enhanced, and sends both
 * requests through `perform`. The choices live in the module's `chosen`, so they survive
 * redrawing. The functions that build the markup also settle these choices: `enhancement` fixes
 * the item before `attempt` fixes its ward, and `repairCard` stores the spare. The handlers change
 * `chosen` and draw again, or read what the last drawing left in the buttons' data attributes. The
 * enhance button is drawn without text, so each drawing must be followed by `updateCraftStatus`.
 */
import { amount } from '../../../language/numbers.ts';
import { itemName } from '../../../../shared/items/item-name.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import {
  craftMaterials,
  enhancementGoldAvailable,
  isRefusal,
  planEnhancement,
  planRepair,
} from '../../../../shared/crafting/craft-check.ts';
import { WORKSHOP_WARD } from '../../../../shared/crafting/workshop-supplier.ts';
import { CASH_WARD } from '../../../../shared/economy/cash-shop.ts';
import {
  CITY_ENHANCE_RATES,
  cityEnhancementWard,
  inNewCraftCity,
  isCityEquipment,
} from '../../../../shared/items/cosmic-progression.ts';
import { fragmentDrop, needed } from '../../../../shared/items/item-descriptions.ts';
import {
  ENHANCE_RATES,
  ENHANCE_STACK_LIMIT,
  ENHANCEMENT_SHARE,
  enhancementChance,
  enhancementFailureBonus,
  enhancementFailureStack,
  enhancementLevel,
  enhancementRecipe,
  type EnhancementStep,
  isGradedEquipment,
  itemRarity,
  RARITIES,
  stoneRange,
} from '../../../../shared/items/item-progression.ts';
import { isWorn } from '../../../../shared/items/parting.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { agreed } from '../../../kit/pressing/question.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { type Customer, onceIfDear, type Perform } from '../../common/counter.ts';
import { updateCraftStatus } from './craft-status.ts';
import { CHOOSE_AGAIN, keptChoice } from '../../common/items/kept-choice.ts';
import { itemColor, itemDescription, itemTitle } from '../../common/items/item-ui.ts';

/** The counter for repairing and enhancing equipment. */

interface Choices {
  /**
   * The revision of the interaction in which the choices were made.
   */
  visit?: number;
  item?: ItemUnit;
  /** The chosen protection. After it is used, another of its kind is chosen automatically. */
  ward?: ItemUnit;
  /** The spare item to use up for each broken one. */
  spares: Map<string, ItemUnit>;
}

/** The player's choices, shared by all such counters. */
const chosen: Choices = { spares: new Map() };

/**
 * A new visit starts with the last chosen item or the first one. If the item breaks during a visit, nothing is chosen.
 */
function beginVisit(customer: Customer): void {
  // Every render comes through here, but within one revision it returns at once, so updates don't
  // disturb the choices. In a new visit, an item that can no longer be found among the enhanceable
  // ones is forgotten, which lets `enhancement` fall back to the first one.
  const visit = customer.interaction?.revision;
  if (chosen.visit === visit) return;
  chosen.visit = visit;
  chosen.spares.clear();
  if (chosen.item && !keptChoice(enhanceable(customer), chosen.item)) chosen.item = undefined;
}

/**
 * Asked before an attempt without protection when the player had chosen a ward that doesn't apply
 * now.
 */
const UNPROTECTED = 'เครื่องรางที่เลือกไว้หมดแล้วหรือใช้กับครั้งนี้ไม่ได้ · พลาดแล้วของพัง ต้องซ่อมก่อนใช้';

/**
 * A share as a percentage with at most two decimals: 1/3 becomes 3333 and then 33.33.
 */
const percent = (share: number): number => Math.round(share * 10_000) / 100;

const definitionOf = ({ type }: ItemUnit) => own(ITEMS, type);
const isSpare = (customer: Customer, unit: ItemUnit): boolean => !unit.broken && !isWorn(customer, unit);
/**
 * The tables hold one rate per level, so their length is the highest level.
 */
const topLevel = (city: boolean): number => (city ? CITY_ENHANCE_RATES : ENHANCE_RATES).length;

export function renderRepairShop(
  el: HTMLElement,
  customer: Customer,
  perform: Perform,
  profile?: CounterProfile,
): void {
  beginVisit(customer);

  // Redraws the whole counter from the customer of this render and from `chosen`.
  function draw(): void {
    // Where the focus goes if its button is gone: after enhancing to the same button, as players often try again.
    const next = document.activeElement?.matches('[data-enhance]') ? '[data-enhance]' : '[name="enhanced-unit"]';
    redrawSteadily(
      el,
      markup`${repairs(customer, profile)}<section class="enhancer">${enhancement(customer)}</section>
        <p class="muted">ตีบวกสูงสุด +${topLevel(!!profile)} · พลาดแล้วของพังหากไม่ใช้เครื่องรางคุ้มครอง · ซ่อมสำเร็จแน่นอนด้วยของชนิดเดียวกันต่ำกว่า 1 ขั้น (+0 ใช้ +0) ของซ่อมถูกใช้ไป 1 ชิ้น</p>`,
      next,
    );
    tellStatus();
  }
  const tellStatus = (): void => updateCraftStatus(el, customer, customer.serverTime ?? 0);

  // Assigned as a property, so a later render replaces the handler and its outdated customer
  // instead of adding a second one. One handler serves all the selects. The empty value finds no
  // unit: for the ward that means going without, while for the item and the spares the old choice
  // stays.
  el.onchange = ({ target }) => {
    const { name, value, dataset } = target as HTMLSelectElement;
    const unit = customer.inventory.find(({ id }) => id === value);
    if (dataset.broken && unit) chosen.spares.set(dataset.broken, unit);
    if (name === 'enhanced-unit' && unit) chosen.item = unit;
    if (name === 'enhancing-ward') chosen.ward = unit;
    draw();
  };
  // The spare is read from the select beside the button, which shows the automatic choice as well
  // as the player's own. `planRepair` checks the pair first, and a refused one is not sent.
  press(el, '[data-repair]', (button) => {
    const itemId = button.dataset.repair!;
    const materialId = el.querySelector<HTMLSelectElement>(`[data-broken="${CSS.escape(itemId)}"]`)!.value;
    if (!isRefusal(planRepair(customer, itemId, materialId)))
      void busy(button, () => perform('repair', { itemId, materialId }));
  });
  press(el, '[data-enhance]', async (button) => {
    const { enhance: itemId, level, safe } = button.dataset;
    // `safe` is what the button was drawn with: 'chance', 'ward' or neither. Only 'ward' sends the
    // ward's id; a certain success keeps the ward for later.
    const ward = safe === 'ward' && chosen.ward?.id;
    // A ward is still remembered here although the attempt would be unprotected, so the player
    // must agree first. Refusing changes nothing. Agreeing forgets the ward, so further attempts
    // don't ask again. Someone who chose to go without has no ward in `chosen` and isn't asked.
    if (!safe && chosen.ward) {
      if (!(await agreed(el, 'ตีบวกต่อโดยไม่ใช้เครื่องราง?', UNPROTECTED))) return;
      chosen.ward = undefined;
    }
    // Sends the level for which the button was drawn, not one read at the time of the click, so
    // the request matches the label that the player saw.
    await busy(button, () => perform('enhance', { itemId, expectedLevel: Number(level), protectionId: ward || null }));
    tellStatus();
  });
  draw();
}

function repairs(customer: Customer, profile?: CounterProfile): Markup {
  // With a profile only broken city equipment is listed, without one only the rest.
  const broken = customer.inventory.filter((unit) => unit.broken && isCityEquipment(definitionOf(unit)) === !!profile);
  return markup`
    ${profile?.keeperName && markup`<h3>${profile.keeperName} · ซ่อมและตีบวก</h3>`}
    <div class="broken-units">${broken.map((unit) => repairCard(customer, unit))}</div>`;
}

/**
 * A grade's position here is its rank in `worth`, so the order of the keys in `RARITIES` decides
 * which spare counts as the cheapest.
 */
const GRADES = Object.keys(RARITIES);

/** The grade that the player sees, as a number; locked pieces come after all others. */
const worth = (unit: ItemUnit): number =>
  GRADES.indexOf(itemRarity(unit, definitionOf(unit))) + (unit.locked ? GRADES.length : 0);

function repairCard(customer: Customer, unit: ItemUnit): Markup {
  // A broken +3 needs a +2. Both +1 and +0 need a +0, as the result can't go below zero.
  const required = Math.max(0, enhancementLevel(unit) - 1);
  // The level must match exactly; a higher spare isn't accepted either. Worn and broken pieces
  // drop out through `isSpare`, and so does the broken unit itself.
  const spares = customer.inventory.filter(
    (other) => other.type === unit.type && isSpare(customer, other) && enhancementLevel(other) === required,
  );
  // The lowest grade comes first, so the automatic choice costs the player least. `filter` made a
  // new array, so the inventory keeps its order.
  spares.sort((a, b) => worth(a) - worth(b));
  const before = chosen.spares.get(unit.id);
  // Only a player's own choice uses up a locked piece, or one that was repaired during this visit.
  const offered = spares.filter(({ id, locked }) => (!locked && !chosen.spares.has(id)) || id === before?.id);
  // Without an earlier choice the cheapest offered spare is taken. If nothing is offered but
  // spares exist, for instance only locked ones, the select shows a placeholder and the button
  // stays disabled until the player picks one.
  const given = before ? keptChoice(offered, before) : offered[0];
  // Automatic choices are stored too, so they hold across redraws. The key also marks this piece
  // as one that was broken during the visit: once repaired, it isn't offered automatically as a
  // spare for another.
  if (given) chosen.spares.set(unit.id, given);
  return markup`
    <article class="card repair">
      ${itemIcon(unit)}
      <div><strong style="color: ${itemColor(unit)}">${itemTitle(unit)}</strong>
        <p class="muted">ใช้ ${itemName(unit.type)} +${required} จำนวน 1 ชิ้น</p></div>
      ${
        spares.length
          ? markup`<select data-broken="${unit.id}" aria-label="ของที่ใช้ซ่อม">
              ${!given && markup`<option value="" selected disabled>ของที่ใช้ซ่อม</option>`}${spares.map((spare) => option(spare, given?.id, (spare.locked ? '🔒 · ' : '') + itemTitle(spare)))}</select>
            <button type="button" class="button" data-repair="${unit.id}"${flag('disabled', !given)}>ซ่อม · ใช้ของ 1 ชิ้น</button>`
          : markup`<p class="muted">ยังไม่มีของซ่อมที่ตรงเงื่อนไข</p>`
      }
    </article>`;
}

/**
 * Without a `choice`, no option is marked as selected.
 */
const option = (unit: ItemUnit, choice?: string, label = itemTitle(unit)): Markup =>
  markup`<option value="${unit.id}"${flag('selected', unit.id === choice)}>${label}</option>`;

/** Items that can be enhanced at this counter. */
const enhanceable = ({ mapId, inventory }: Customer): ItemUnit[] =>
  inventory.filter((unit) => {
    const definition = definitionOf(unit);
    // The map decides what is accepted: city equipment in the new craft city, other graded
    // equipment elsewhere.
    return !unit.broken && isGradedEquipment(definition) && isCityEquipment(definition) === inNewCraftCity(mapId);
  });

function enhancement(customer: Customer): Markup {
  const city = inNewCraftCity(customer.mapId);
  const units = enhanceable(customer);
  // The first item is a default only when nothing was ever chosen. A chosen item that is gone
  // leaves `item` undefined, so the player must choose again.
  const item = chosen.item ? keptChoice(units, chosen.item) : units[0];
  // Keeps the lost choice on purpose. If it were cleared, the next drawing would take the first
  // item, and a player who clicks again would enhance a different piece.
  chosen.item = item ?? chosen.item;
  if (!units.length)
    return markup`<h3>ตีบวกอุปกรณ์</h3><p class="muted">${
      city
        ? `ช่างศิลารับอุปกรณ์ Lv.11–20 ตีบวกได้ถึง +${topLevel(city)}`
        : `คราฟหรือหาอุปกรณ์ก่อน แล้วนำมาให้ช่างตีบวกได้ถึง +${topLevel(city)}`
    }</p>`;
  // Undefined if no item is chosen or the item has no further step. In the second case `enhanced`
  // shows the note on the highest level in place of the chance and the button.
  const step = item && enhancementRecipe(item, definitionOf(item));
  return markup`
    <h3>เพิ่มพลังอุปกรณ์</h3>
    <label class="field">เลือกอุปกรณ์
      <select name="enhanced-unit">${!item && CHOOSE_AGAIN}${units.map((unit) =>
        option(unit, item?.id, itemTitle(unit) + (isWorn(customer, unit) ? ' · สวมอยู่' : '')),
      )}</select></label>
    ${item && enhanced(customer, item, step, city)}
    <details class="enhance-help"><summary>วิธีตีบวกและความเสี่ยง</summary>
      <ul>${helpLines(city, step).map((line) => markup`<li>${line}</li>`)}</ul></details>
    <details class="enhance-rates"><summary>โอกาสพื้นฐานแต่ละระดับ (ก่อนโบนัสสแต็ก)</summary>
      <ol>${(city ? CITY_ENHANCE_RATES : ENHANCE_RATES).map(
        (rate, i) => markup`<li><span>+${i + 1}</span> <b>${percent(rate)}%</b></li>`,
      )}</ol></details>`;
}

function enhanced(customer: Customer, item: ItemUnit, step: EnhancementStep | undefined, city: boolean): Markup {
  return markup`
    <article class="card enhanced" style="--item-color: ${itemColor(item)}">
      <div><header>${itemIcon(item)}
        <div><span class="badge">+${enhancementLevel(item)}</span> <small>${RARITIES[itemRarity(item, definitionOf(item))].name}</small>
          <h4>${itemTitle(item)}</h4><p>${itemDescription(item, customer)}</p></div></header>
        ${step ? prospect(customer, item, step) : markup`<p>ตีบวกสูงสุด +${topLevel(city)} แล้ว</p>`}</div>
      ${step && attempt(customer, item, step)}
    </article>`;
}

const chanceOf = (item: ItemUnit): number => enhancementChance(item, definitionOf(item)) ?? 0;

/** The result of the next level, and its chance. */
function prospect(customer: Customer, item: ItemUnit, { target, chance: base, fee }: EnhancementStep): Markup {
  // This chance includes the bonus from earlier failures, while `base` doesn't. With 0.36 and 0.3
  // the line reads 30% + 6%; `percent` also rounds away what floating-point subtraction leaves
  // over.
  const chance = chanceOf(item);
  // Describes a copy with the raised level; the item itself stays unchanged.
  return markup`
    <p class="enhanced-next"><strong>หลังตีบวกสำเร็จ +${target}</strong><br />${itemDescription({ ...item, enhancement: target }, customer)}</p>
    <div class="enhance-chance"><strong>${percent(chance)}%</strong>
      <p>โอกาสสำเร็จในการตีครั้งนี้<br />ค่าตีบวก ${amount(fee)} ฿<br />
        <small>สแต็กพลาด ${enhancementFailureStack(item)}/${ENHANCE_STACK_LIMIT} ครั้ง · พื้นฐาน ${percent(base)}% + โบนัส ${percent(chance - base)}%</small></p></div>`;
}

/** What a failure does, by what keeps the piece whole. */
const RISKS = {
  chance: 'สำเร็จแน่นอน · ครั้งนี้ไม่ใช้เครื่องราง',
  ward: 'ใช้เครื่องราง 1 ใบ · พลาดแล้วของไม่พัง',
  none: 'ไม่ใช้เครื่องราง · พลาดแล้วของพัง ต้องซ่อมก่อนใช้',
};

/** The costs, and the button for trying. */
function attempt(customer: Customer, item: ItemUnit, { target, materials, fee }: EnhancementStep): Markup {
  const level = enhancementLevel(item);
  const wardType = cityEnhancementWard(item, definitionOf(item));
  // Only the kind of ward that fits this item is offered, so changing the item can make the chosen
  // ward unusable.
  const wards = customer.inventory.filter((unit) => unit.type === wardType && isSpare(customer, unit));
  const ward = chosen.ward && keptChoice(wards, chosen.ward);
  // A ward that doesn't fit now stays remembered, though it isn't selected or sent. The click
  // handler needs it to notice that the player counted on protection, and it applies again once a
  // fitting item is chosen.
  chosen.ward = ward ?? chosen.ward;
  // What can't fail uses up no ward; the choice stays for the next step.
  const safe = chanceOf(item) >= 1 ? 'chance' : ward && 'ward';

  // Checks the same attempt that the button would send. The plan decides whether the button is
  // eligible and which reason stands below it.
  const plan = planEnhancement(customer, item.id, level, safe === 'ward' ? ward?.id : null);
  // Each unit counts as one piece, so the amount held is the number of units of that type.
  const usable = craftMaterials(customer);
  const available = enhancementGoldAvailable(customer);
  // Goes into `data-work`, from which `updateCraftStatus` writes it onto the button when the
  // worker is free. While he is busy, the button shows that instead.
  const label = `ตีบวกเป็น +${target} · โอกาส ${percent(chanceOf(item))}%`;
  return markup`
    <div>
      <ul class="materials">
        ${Object.entries(materials).map(([type, needed]) => {
          const held = usable.filter((unit) => unit.type === type).length;
          return markup`<li class="${held >= needed ? 'enough' : 'missing'}">${itemIcon(type, 'item-image-small')}
            <span style="color: ${itemColor({ type })}">${itemName(type)}</span> <b>${held}/${needed}</b></li>`;
        })}
        <li class="${available >= fee ? 'enough' : 'missing'}"><span>เงิน (ติดตัว+คลัง)</span> <b>${amount(available)}/${amount(fee)} ฿</b></li>
      </ul>
      <label class="field">ของป้องกันแตก
        <select name="enhancing-ward"><option value="">ไม่ใช้ · พลาดแล้วของพัง</option>${wards.map((unit) =>
          option(unit, ward?.id, `${itemName(unit.type)} · ใช้ 1 ชิ้น`),
        )}</select></label>
      <p class="${safe ? 'safe' : 'risk'}">${RISKS[safe ?? 'none']}</p>
      <button type="button" class="button" data-enhance="${item.id}" data-level="${level}" data-safe="${safe}"
        data-work="${label}"${onceIfDear(fee)}${isRefusal(plan) ? NOTHING : markup` data-eligible`}></button>
      <p class="reason" role="status">${isRefusal(plan) ? plan.error : 'พร้อมตีบวก'}</p>
    </div>`;
}

function helpLines(city: boolean, step?: EnhancementStep): string[] {
  // Shares, limits and prices come from the shared constants, but the rules around them are plain
  // prose. Whoever changes a rule, such as when a ward is used up, must change these sentences
  // too.
  const always = [
    `ตีบวกแล้วสีเกรด เลเวล และน้ำหนักเท่าเดิม · ค่าที่ตีบวกได้เพิ่มขั้นละ ${ENHANCEMENT_SHARE * 100}% ของค่าพื้นฐาน · กระเป๋าเพิ่มขั้นละ 1 ช่อง · สูงสุด +${topLevel(city)}`,
    'ใช้ทองและวัสดุจากกระเป๋าและคลัง · ตีบวกไม่ทำให้ของผูกมัด',
  ];
  // The other lines need a target, since the bonus for a failure depends on it. Without a chosen
  // item, or at the highest level, only the general ones remain.
  if (!step) return always;
  const bonus = percent(enhancementFailureBonus(step.target));
  return [
    ...always,
    city
      ? `${stoneRange('enhanceStone')} ใช้หินขั้นต้น · ${stoneRange('rareEnhanceStone')} ใช้หินขั้นกลาง กันแตกด้วยเครื่องรางธรรมดา · ${stoneRange('advancedEnhanceStone')} ใช้หินขั้นสูง กันแตกด้วยเครื่องรางขั้นสูงเท่านั้น · คราฟทั้งสองอย่างได้ที่ช่างภัทร ชั้น 3`
      : `${stoneRange('enhanceStone')} ใช้หินขั้นต้น (เศษหินจากซอมบี้ Lv.${fragmentDrop('enhanceFragment').levels}) · ${stoneRange('rareEnhanceStone')} ใช้หินขั้นกลาง (เศษหินจากซอมบี้ Lv.${fragmentDrop('rareEnhanceFragment').levels}) · คราฟหิน หรือแลกหินขั้นต้น ${needed('exchangeEnhanceStone', 'enhanceStone')} ชิ้นเป็นหินขั้นกลาง ได้ที่โรงคราฟในเมือง`,
    'ใช้เครื่องราง: พลาดแล้วของไม่พัง ระดับไม่ลด และยังสวมอยู่ · เครื่องรางหมดไป 1 ใบทุกครั้งที่โอกาสไม่ถึง 100% ไม่ว่าสำเร็จหรือพลาด และไม่เพิ่มโอกาสสำเร็จ',
    'ไม่ใช้เครื่องราง: พลาดแล้วของพัง ใช้ไม่ได้จนกว่าจะซ่อม แต่ระดับตีบวกยังอยู่',
    `พลาดแต่ละครั้งเพิ่มสแต็ก 1 ชั้น สูงสุด ${ENHANCE_STACK_LIMIT} ชั้น · ชั้นละ +${bonus}% สำหรับเป้าหมายนี้ รวมไม่เกิน 100% · สำเร็จแล้วเริ่มนับใหม่ · หินและทองใช้ไปทุกครั้ง`,
    `เครื่องรางธรรมดาซื้อได้ที่พ่อค้าเพชร ใบละ ${CASH_WARD.diamonds} เพชร วันละ ${CASH_WARD.dailyLimit} ใบ หรือที่ช่างนนท์ ใบละ ${amount(WORKSHOP_WARD.gold)} ทอง วันละ ${WORKSHOP_WARD.dailyLimit} ใบ`,
  ];
}
