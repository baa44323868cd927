/*
 * Builds the table of counters for the Bang Phlat shelter, one for each service key. A render lets
 * the dialogue go first, then either opens another panel or draws a common frame and hands its
 * offers area to the service's own function. Those functions draw into that area before binding
 * its buttons, since the bindings look up drawn elements. Requests sent here through `ask` or
 * `tellRefusal` report a refusal in the status line that the frame adds. The clinic also remembers
 * typed quantities and the item picked for sale between renders.
 */
import { MOST_AT_ONCE } from '../../../shared/economy/amount.ts';
import { amount } from '../../language/numbers.ts';
import { FOOD_BUFF, FOOD_MENU, type Meal, MEAL_MS } from '../../../shared/body/food-menu.ts';
import { TOWN } from '../../../shared/body/town.ts';
import { expansionServiceProfile } from '../../../shared/crafting/expansion-services.ts';
import type { CounterProfile } from '../../../shared/crafting/counter-profile.ts';
import {
  WORKSHOP_STONES,
  WORKSHOP_WARD,
  workshopSupplierAllowance,
} from '../../../shared/crafting/workshop-supplier.ts';
import { BANGPHLAT_NPCS, type HubNpc } from '../../../shared/districts/expansion-bangphlat-layout.ts';
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import { npcSalePrice } from '../../../shared/economy/npc-sale-price.ts';
import { bulkItems } from '../../../shared/items/bulk-inventory.ts';
import { SHOP_STOCK } from '../../../shared/items/customization.ts';
import { FINEST_TARGETS } from '../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { CommandResult, ServiceAction } from '../../../shared/types/commands.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import { reasonOf } from '../../core/toast.ts';
import { autoCraftWith } from '../economy/workshop/auto-craft.ts';
import { EXPANSION_CITY_NPC_ART } from '../../scenes/districts/expansion-city-npc-art.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { CHOOSE_AGAIN, keptChoice } from '../common/items/kept-choice.ts';
import { craftServiceSignature } from '../economy/workshop/craft-service-refresh.ts';
import { renderWorkshop } from '../economy/workshop/crafting-ui.ts';
import { renderRepairShop } from '../economy/workshop/enhancer-ui.ts';
import {
  bindQuantityDrafts,
  quantityField,
  type QuantityDrafts,
  readQuantity,
} from '../common/items/quantity-input.ts';
import { disposeNpcDialogue } from '../common/talk/medic-dialogue.ts';
import {
  allowanceOf,
  benchPage,
  bindRequests,
  buyGoods,
  conversationMemory,
  type Counter,
  counterPage,
  type Customer,
  type Desk,
  OFFERS,
} from '../common/counter.ts';
import { renderMerchantCounter } from './shops/merchant-counter.ts';
import type { CounterTable } from './service-panel.ts';
import { BANGPHLAT_DIALOGUE, renderBangphlatDialogue } from './bangphlat-dialogue.ts';
import { renderSalvage } from './salvage-ui.ts';

/** Counters of the shelter in Bang Phlat: each keeper talks first and then serves. */

/** Draws a keeper's offers into the frame. */
type Offer = (offers: HTMLElement, desk: Desk, keeper: HubNpc, profile: CounterProfile) => void;

/**
 * What sets one service apart from the others; `hubCounter` supplies the dialogue, frame, purse
 * and leave button around it.
 */
interface Service {
  /**
   * Without it, `frame` uses the last line of the keeper's dialogue, and failing that a general
   * greeting.
   */
  welcome?: string;
  /** Uses the frame of workbenches. */
  bench?: true;
  /**
   * Runs after the frame is in place, so the status line can already be found from the desk's
   * root.
   */
  offer: Offer;
  signature?: Counter['signature'];
}

/**
 * The keys do double duty: with the prefix they name the counters, and `keeperOf` compares them
 * with an NPC's `service`. The offers named here are function declarations further down, which are
 * hoisted and so can be used already.
 */
const SERVICES: Readonly<Record<string, Service>> = {
  equipmentShop: {
    welcome: 'เลือกดูแบบอุปกรณ์ แล้วนำวัสดุขึ้นไปให้ช่างภัทรที่ชั้น 3 คราฟได้เลย',
    offer: sellGoods,
  },
  ammoShop: { welcome: 'กระสุนใหม่คราฟได้ที่ชั้น 3 เก็บวัสดุให้พอก่อนออกจากเมืองนะ', offer: sellGoods },
  foodShop: { welcome: 'เสบียงพร้อมแล้ว พกอาหารและน้ำให้พอก่อนออกเดินทาง', offer: sellFood },
  crafting: {
    bench: true,
    welcome: 'วัสดุในตัวและคลังเมืองบางพลัดใช้ร่วมกันได้ คลังประเวศต้องกลับไปถอนเอง',
    // The desk's `game` is needed only to build the automatic crafting handed to the workshop.
    offer: (offers, { customer, perform, game }, _, profile) =>
      renderWorkshop(offers, customer, perform, autoCraftWith(game), profile),
    signature: craftServiceSignature,
  },
  enhancement: {
    bench: true,
    welcome: `ศิลารับเฉพาะอุปกรณ์ Lv.11–20 สูงสุด +${FINEST_TARGETS[1]}; ตั้งแต่เป้าหมาย +${FINEST_TARGETS[0]} ใช้หินและกันแตกขั้นสูง คราฟที่ภัทร ชั้น 3`,
    offer: enhance,
    signature: craftServiceSignature,
  },
  salvage: {
    bench: true,
    welcome: 'ตรวจของก่อนย่อย ของที่เลือกจะถูกใช้ไปและคืนเป็นวัสดุ',
    // Passes the keeper's own name and picture, so the salvage page shows whoever stands at this
    // counter.
    offer: (offers, desk, { id, name }) => renderSalvage(offers, desk, { name, portrait: portraitOf(id) }),
  },
  clinic: { welcome: 'เตรียมยาและเซรุ่มไว้ การรักษาได้ความชำนาญตาม HP ที่ฟื้นจริง', offer: heal },
  inn: { welcome: 'พักให้ครบเวลาเพื่อฟื้นพลัง การพักไม่ลดการติดเชื้อ', offer: lodge },
  reception: { offer: savePoint },
  generator: {
    offer: (offers) => void redraw(offers, markup`<p>เครื่องปั่นไฟจ่ายไฟให้ลิฟต์และชั้นพักฟื้น</p>`),
  },
};

/** Services with a panel of their own. */
const ELSEWHERE: Readonly<Record<string, string>> = { warehouse: 'warehouse', bank: 'warehouse', market: 'market' };

/**
 * Put before each service key: `inn` becomes `bangphlat-inn`.
 */
const SERVICE = 'bangphlat-';

/**
 * Runs while the module loads, so `SERVICES`, `ELSEWHERE` and `SERVICE` must stand above it; as
 * constants they cannot be read before their own lines have run.
 */
export const HUB_COUNTERS: CounterTable = Object.fromEntries(
  [...Object.keys(SERVICES), ...Object.keys(ELSEWHERE)].map((key) => [SERVICE + key, hubCounter(key)]),
);

/**
 * Looks up the service once and closes over it. Keys found only in `ELSEWHERE` have no service,
 * and their counter gets neither a signature nor a frame.
 */
function hubCounter(key: string): Counter {
  const service = own(SERVICES, key);
  return {
    ...(service?.signature && { signature: service.signature }),
    leave: disposeNpcDialogue,
    render: function renderExpansionService(desk) {
      const { root, game, keeper, again, leave } = desk;
      // While the dialogue takes this render, nothing of the counter may be drawn over it.
      if (renderBangphlatDialogue(desk, again)) return;
      // Such keepers have nothing to serve, so the counter closes once the talk is over.
      if (keeper.dialogueOnly) return leave();
      // Warehouse and bank both open the warehouse panel. The interaction is kept, as the player
      // is still dealing with this keeper.
      if (!service) return game.openPanel(ELSEWHERE[key]!, { keepInteraction: true });
      const npc = keeperOf(keeper, key);
      // The separator matters: `frame` splits the title at it to set the name apart from the role.
      const title = keeper.npc ? `${npc.name} · ${npc.role}` : keeper.label;
      // Later entries win: the service's profile may replace `key` and `recipeIds`, but never the
      // keeper's name or the title.
      const profile = { key, recipeIds: [], ...expansionServiceProfile(keeper.service), keeperName: npc.name, title };
      // Must come before the lines below, which look up the wallet, the leave button and the
      // offers area inside it.
      redraw(root, frame(keeper, npc, title, service));
      redraw(root.querySelector<HTMLElement>('.wallet')!, purse(desk.customer));
      press(root, '#leave-counter', leave);
      service.offer(root.querySelector<HTMLElement>('#service-offers')!, desk, npc, profile);
    },
  };
}

/**
 * Finds the person to show in three steps: by skin, or by id where there is no skin; then the
 * first NPC with this service; then a fixed NPC. The last one must exist in the layout, as callers
 * read its fields without a check.
 */
function keeperOf({ id, skinId }: WorldObject, key: string): HubNpc {
  const known =
    BANGPHLAT_NPCS.find((npc) => npc.id === (skinId ?? id)) ?? BANGPHLAT_NPCS.find((npc) => npc.service === key);
  return known ?? BANGPHLAT_NPCS.find((npc) => npc.id === 'npc-bangphlat-nida')!;
}

/**
 * The hash in the address changes with the picture, so a browser does not keep showing an old
 * cached one. An id without an entry in the art table throws here.
 */
function portraitOf(id: string): string {
  const { path, sha256 } = EXPANSION_CITY_NPC_ART[id]!;
  return `${path}?sha256=${sha256}`;
}

const purse = (customer: Customer): Markup => markup`ทองที่ใช้ได้ <b>${amount(spendableGold(customer))}</b> เหรียญ`;

function frame(object: WorldObject, { id, name, floor }: HubNpc, title: string, { welcome, bench }: Service): Markup {
  const face = markup`<img src="${portraitOf(id)}" width="192" height="192" alt="${name}" />`;
  const place = markup`<small class="eyebrow">ศูนย์พักพิงบางพลัด · ชั้น ${object.floor ?? floor}</small>`;
  // `A · B · C` gives `A` as the heading and `B` and `C` as smaller pieces, each in its own span.
  // A title without the separator leaves `work` empty, and the small part is dropped.
  const [first, ...work] = title.split(' · ');
  const pieces = markup`${first!}${
    work.length > 0 &&
    markup`<span class="visually-hidden"> · </span>
    <small>${work.map((piece, i) => markup`${!!i && ' · '}<span class="hub-piece">${piece}</span>`)}</small>`
  }`;
  // The dialogue is looked up by the object's own id, not by that of the NPC chosen to represent
  // it.
  const words = welcome ?? own(BANGPHLAT_DIALOGUE, object.id)?.at(-1) ?? 'ยินดีต้อนรับ';
  const status = markup`<p class="error-line" role="status" data-status></p>`;
  // Both layouts end with the status line; without it `tellRefusal` would have nowhere to write.
  return bench
    ? markup`${benchPage(face, markup`${place}<h2>${pieces}</h2>`, words)}${status}`
    : counterPage(
        place,
        pieces,
        markup`<section class="keeper">${face}<div class="bubble"><p>${words}</p></div></section>`,
        markup`${OFFERS}${status}`,
      );
}

/** Sends a request and also shows a refusal in the counter. */
async function ask(
  button: HTMLElement,
  desk: Desk,
  request: () => Promise<CommandResult | undefined>,
  failed = '',
): Promise<void> {
  // `busy` wraps the request around the pressed button, and the message is written only after the
  // answer is in.
  tellRefusal(desk, await busy(button, request), failed);
}

function tellRefusal({ root }: Desk, result: CommandResult | undefined, failed: string): void {
  // Looked up after the answer, because the counter may have been redrawn or closed during the
  // wait.
  const status = root.querySelector('[data-status]');
  // Only an explicit refusal is shown, with `failed` as the fallback when no reason can be read. A
  // success or a missing result clears the line, so an older refusal does not linger.
  if (status) status.textContent = result?.ok === false ? reasonOf(result) || failed : '';
}

function sellGoods(offers: HTMLElement, desk: Desk, _: HubNpc, profile: CounterProfile): void {
  renderMerchantCounter(offers, desk, { profile });
}

function sellFood(offers: HTMLElement, desk: Desk, { id }: HubNpc, profile: CounterProfile): void {
  // The kitchen is handed to the merchant counter as an extra section. The times are stored in
  // milliseconds: dividing by 1000 gives seconds and by 3,600,000 gives hours.
  const special = markup`
    <section class="hub-kitchen">
      <header class="restaurant-head">
        <img src="${portraitOf(id)}" width="192" height="192" alt="แม่อ้อย · ครัวบางพลัด" />
        <div><small class="eyebrow">ครัวแม่อ้อย / อาหารปรุงสด</small>
          <h3>กินให้อิ่ม พร้อมออกลุย</h3>
          <small>กินที่โต๊ะ ${MEAL_MS / 1000} วินาที · บัฟ ${FOOD_BUFF.mealDuration / 3_600_000} ชั่วโมง · คูลดาวน์ร่วมประเวศ</small></div>
      </header>
      ${Object.entries(FOOD_MENU).map(([menu, meal]) => dish(menu, meal, desk.customer))}
    </section>`;
  renderMerchantCounter(offers, desk, { profile, special });
  // Bound after the merchant counter has drawn, as the dish buttons do not exist before that.
  press(offers, '[data-dish]', (button) =>
    ask(button, desk, () => desk.perform('meal', { menu: button.dataset.dish })),
  );
}

/** A dish. `service-status` disables its button during a meal and while the next one is being made. */
function dish(menu: string, { name, price, hunger, heal, stat, amount }: Meal, customer: Customer): Markup {
  // The menu is shared, so the cook's name inside a dish's title is swapped for the one in this
  // kitchen.
  const title = name.replace('ป้ามาลี', 'แม่อ้อย');
  const forBody = stat === 'hp';
  // A barred dish is drawn disabled and without `data-service-action`; only a dish the player can
  // order carries that mark.
  const barred = customer.paymentHold || spendableGold(customer) < price;
  return markup`
    <article class="card meal">
      <img src="/assets/bangphlat-services-v1/${menu}.png" width="96" height="96" alt="${title}" />
      <small class="eyebrow">${forBody ? 'ฟื้นร่างกาย' : 'เพิ่มพลังโจมตี'}</small>
      <h4>${title}</h4>
      <p>อิ่ม +${hunger} · HP +${heal}</p>
      <p class="muted">${forBody ? 'HP สูงสุด' : 'โจมตี'} +${Math.round(amount * 100)}% · ${FOOD_BUFF.mealDuration / 3_600_000} ชั่วโมง</p>
      <button type="button" class="button" data-dish="${menu}"${
        barred ? flag('disabled', true) : markup` data-service-action="meal"`
      }>สั่งอาหาร · ${price} ทอง →</button>
    </article>`;
}

function enhance(offers: HTMLElement, desk: Desk, _: HubNpc, profile: CounterProfile): void {
  const { customer, perform } = desk;
  // Two separate areas, so the supplies and the repair bench are each drawn and bound within their
  // own element and neither replaces the other.
  redraw(offers, markup`<section data-supplies></section><div data-bench></div>`);
  const place = (part: string): HTMLElement => offers.querySelector<HTMLElement>(`[data-${part}]`)!;
  redraw(place('supplies'), supplies(customer));
  // Bound to the supplies alone; the bench gets `perform` and handles its own buttons.
  bindRequests(place('supplies'), desk);
  renderRepairShop(place('bench'), customer, perform, profile);
}

function supplies(customer: Customer): Markup {
  // The ward has a single remaining count, while each of the two stones has its own under the name
  // of its action.
  const { remaining, stoneRemaining } = allowanceOf(customer, 'workshopSupplierAllowance', workshopSupplierAllowance);
  // The action's name goes into `data-action`, from which `bindRequests` works, so the card needs
  // no handler of its own. With none left today, or with 400 gold against a price of 500, the
  // button is disabled.
  const card = (
    action: ServiceAction,
    { item, gold: price }: { item: string; gold: number },
    left: number,
  ): Markup => markup`
    <article class="card offer">${itemIcon(item)}
      <h4>${ITEMS[item]!.name}</h4>
      <p class="muted">ซื้อได้อีก ${left} ชิ้นวันนี้ · โควต้าร่วมเมืองเดิม</p>
      <button type="button" class="button" data-action="${action}" data-once="gold"${flag('disabled', !left || spendableGold(customer) < price)}>ซื้อ 1 · ${amount(price)} ทอง</button>
    </article>`;
  const { buyEnhanceStone, buyRareEnhanceStone } = WORKSHOP_STONES;
  return markup`
    <h3>หินและเครื่องราง · รีเซ็ตเที่ยงคืนไทย</h3>
    <div class="offer-cards">
      ${card('buyEnhanceStone', buyEnhanceStone, stoneRemaining.buyEnhanceStone)}
      ${card('buyRareEnhanceStone', buyRareEnhanceStone, stoneRemaining.buyRareEnhanceStone)}
      ${card('buyWard', WORKSHOP_WARD, remaining)}</div>
    <p class="muted">หินตีบวกขั้นสูงและกันแตกขั้นสูงคราฟที่ช่างภัทร ชั้น 3 เท่านั้น · ใช้ตั้งแต่เป้าหมาย +${FINEST_TARGETS[0]} ของอุปกรณ์ Lv.11–20</p>`;
}

/**
 * What the clinic has to remember across redraws, which would otherwise wipe the typed quantities
 * and the selection.
 */
interface Consultation {
  drafts: QuantityDrafts;
  /** The item to sell, or the last one sold. */
  chosen?: ItemUnit;
}

/**
 * The factory gives every new consultation its own map, so drafts are not shared between them.
 */
const consultationOf = conversationMemory((): Consultation => ({ drafts: new Map() }));

/**
 * Draws the medicines for sale above a form for selling one carried item. The selection lives in
 * the consultation rather than in the page, so the sell button always acts on the remembered unit.
 */
function heal(offers: HTMLElement, desk: Desk, _: HubNpc, { stock = [] }: CounterProfile): void {
  const { root, customer, perform } = desk;
  const consultation = consultationOf(root, customer);
  const { drafts } = consultation;
  // Only types in the pharmacy's stock list are bought here. If nothing is left, a sentence
  // replaces both the list and the sell button.
  const wanted = bulkItems(customer, true).filter(({ type }) => SHOP_STOCK.pharmacy.includes(type));
  // The first item is preselected only when nothing was chosen before. If the remembered item can
  // no longer be matched, nothing is selected, the list asks for a new choice and selling is
  // disabled, so a quick second press cannot sell a different item.
  const chosen = consultation.chosen ? keptChoice(wanted, consultation.chosen) : wanted[0];
  // Keeps the lost item on record. Clearing it would make the next render look like a first visit
  // and preselect the first item after all.
  consultation.chosen = chosen ?? consultation.chosen;
  redraw(
    offers,
    markup`<div class="offer-cards">${stock.map((type) => medicine(type, customer, drafts))}</div>
      <section class="card hub-sale"><h3>ขายของในตัว</h3>
        <p class="muted">ทองสุทธิเข้าตัวผู้เล่น · หักภาษีตามสิทธิ์ปัจจุบัน</p>
        ${
          wanted.length
            ? markup`<label class="field">เลือกของ 1 ชิ้น<select data-unit>${!chosen && CHOOSE_AGAIN}${wanted.map(
                (unit) =>
                  markup`<option value="${unit.id}"${flag('selected', unit === chosen)}>${ITEMS[unit.type]!.name}${
                    unit.rarity && ` · ${unit.rarity}`
                  }${unit.enhancement && ` +${unit.enhancement}`} · ${amount(npcSalePrice(ITEMS[unit.type], unit))} ทองก่อนภาษี</option>`,
              )}</select></label>
              <button type="button" class="button-quiet" data-sell${flag('disabled', !chosen)}>ขายของที่เลือก 1 ชิ้น</button>`
            : markup`<p>ไม่มีของที่ร้านรับซื้อซึ่งถอดและปลดล็อกแล้ว</p>`
        }</section>`,
  );
  bindQuantityDrafts(offers, drafts);
  const choice = offers.querySelector<HTMLSelectElement>('[data-unit]');
  // The list is missing when there is nothing to sell.
  if (choice)
    choice.onchange = () => {
      // Updates the memory without a redraw, so the sell button, disabled while no item was
      // chosen, has to be freed by hand on the next line.
      consultation.chosen = wanted.find(({ id }) => id === choice.value);
      hold(offers.querySelector<HTMLButtonElement>('[data-sell]')!, false);
    };
  press(offers, '[data-medicine]', async (button) => {
    const item = button.dataset.medicine!;
    // The field is found through the pressed button's own card, as each medicine has one. A
    // quantity that reads as nothing or zero sends no request.
    const quantity = readQuantity(button.closest('article')!.querySelector('input')!, MOST_AT_ONCE);
    if (quantity) tellRefusal(desk, await buyGoods(button, desk, item, quantity), 'ซื้อไม่สำเร็จ');
  });
  // The unit is read at the moment of the press, so it follows the latest selection. It is present
  // by then: the button is disabled until an item is chosen.
  press(offers, '[data-sell]', (button) =>
    ask(button, desk, () => perform('sell', { source: 'bag', itemId: consultation.chosen!.id }), 'ขายไม่สำเร็จ'),
  );
}

function medicine(type: string, customer: Customer, drafts: QuantityDrafts): Markup {
  // An item without a price counts as free, and one without a minimum level is open from level 1.
  // The type must exist in `ITEMS`.
  const { name, description, price = 0, minLevel = 1 } = ITEMS[type]!;
  // Judged by the price of a single piece; the quantity typed below plays no part in disabling the
  // button.
  const barred = customer.level < minLevel || spendableGold(customer) < price;
  return markup`
    <article class="card offer">${itemIcon(type)}
      <h4>${name}</h4><small class="badge">Lv.${minLevel}</small>
      <p class="muted">${description}</p>
      ${quantityField(type, MOST_AT_ONCE, drafts.get(type), 'จำนวน', `จำนวน ${name}`)}
      <button type="button" class="button" data-medicine="${type}"${flag('disabled', barred)}>ซื้อ · ${amount(price)} ทอง/ชิ้น</button>
    </article>`;
}

function lodge(offers: HTMLElement, desk: Desk): void {
  // Splits the milliseconds: 90,000 gives 1 minute, and the 30,000 left over gives 30 seconds.
  const minutes = Math.floor(TOWN.restDuration / 60_000);
  const seconds = (TOWN.restDuration % 60_000) / 1000;
  redraw(
    offers,
    markup`<h3>ที่พักชั้น 4</h3>
      <p>พักฟรี ${minutes} นาที ${seconds} วินาที ฟื้น HP เต็มและหายเหนื่อยเมื่อครบเวลา · ไม่ลดเชื้อ</p>
      <button type="button" class="button" data-action="rest"${flag('disabled', desk.customer.resting)}>เข้าพัก · ฟรี</button>
      <p id="rest-status" role="status"></p>`,
  );
  // Gives the button its effect through its `data-action`, so this has to follow the drawing.
  bindRequests(offers, desk);
}

function savePoint(offers: HTMLElement, desk: Desk): void {
  redraw(
    offers,
    markup`<p>ตั้งจุดเซฟที่โถงเมืองบางพลัด ตายแล้วกลับมาที่โถงนี้</p>
      <button type="button" class="button" data-action="save">ตั้งจุดเซฟเมืองบางพลัด</button>`,
  );
  // As at the inn, the button carries only the action's name, and the binding turns a press into
  // the request.
  bindRequests(offers, desk);
}
