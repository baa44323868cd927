/*
 * Runs a dialog that shows the player's active pets, the number owned and a card for every pet.
 * mountPetCollection creates the dialog on first opening and hands out open, update and isOpen;
 * later openings reuse it, so the chosen tab survives closing. Each update builds the whole markup
 * from the current state, merges it into the body and binds the cards through the same code as the
 * shop. A closed dialog isn't updated, which makes opening responsible for a fresh drawing.
 */
import { ONIU_PRODUCT } from '../../../shared/companions/oniu-offer.ts';
import type { PetDefinition } from '../../../shared/companions/pet-definition.ts';
import {
  PET_CATALOG,
  PET_CREDIT,
  PET_ROLES,
  petOwned,
  petProgress,
  selectedPets,
  PET_FILTER_LEVEL,
} from '../../../shared/companions/pets.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import type { Widgets } from '../../core/widgets.ts';
import { closeBesides, makeDialog } from '../../kit/dialog.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { amount } from '../../language/numbers.ts';
import { bindPetCards, callButton, slotOf } from './pet-cards.ts';
import {
  bossesDone,
  collectorCadenceSummary,
  costOf,
  ownPetAbility,
  petPicture,
  PETS,
  tracedKinds,
  TRACES,
} from './pet-facts.ts';
import { filterPlace } from './pet-filters.ts';

/** The window with the player's own pets, which opens anywhere. */

type View = 'all' | 'owned';

const FRAME = markup`
  <header class="offers-head"><div><small class="eyebrow">เพื่อนร่วมทาง</small>
    <h2 id="pet-collection-title">สัตว์เลี้ยงของคุณ</h2></div>
    <button type="button" class="icon-button" data-close aria-label="ปิดสัตว์เลี้ยง">×</button></header>
  <div class="pet-collection"></div>`;

export function mountPetCollection(game: Game): Widgets['petCollection'] {
  let window: PetWindow | undefined;

  // Does nothing before the first state arrives. The dialog must be shown before update runs,
  // because update returns early while it is closed and the window would keep old or no content.
  function open(): void {
    if (!game.state) return;
    game.openPanel('world');
    game.standStill();
    window ??= petWindow(game);
    if (!window.dialog.open) window.dialog.showModal();
    window.update();
  }

  // Listening on the document lets any element with this attribute open the window, including
  // those drawn later, without binding each one. The closest call also covers clicks on an icon or
  // text inside such an element.
  document.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('[data-pet-collection-open]')) open();
  });
  // Before the first opening there is no window, so update does nothing and isOpen answers false.
  return { update: () => window?.update(), open, isOpen: () => !!window?.dialog.open };
}

interface PetWindow {
  dialog: HTMLDialogElement;
  update(): void;
}

function petWindow(game: Game): PetWindow {
  const dialog = makeDialog('pet-collection-dialog', '#pet-collection-title', FRAME);
  const body = dialog.querySelector<HTMLElement>('.pet-collection')!;
  // Lives as long as the window and is changed only by the tabs, so updates from new states keep
  // the player's tab.
  let view: View = 'all';

  function update(): void {
    const self = game.state?.self;
    if (!self || !dialog.open) return;
    // Read before the markup changes, as a redraw may replace the focused button. The pet's id
    // then gives revise a selector for the same button in the new markup; with the focus elsewhere
    // nothing is passed.
    const focused = (document.activeElement as HTMLElement | null)?.dataset.call;
    revise(body, collectionMarkup(self, view), { instead: focused ? [`[data-call="${focused}"]`] : undefined });
    bindPetCards(body, game);
  }

  closeBesides(dialog);
  press(dialog, '[data-close]', () => dialog.close());
  // The tabs send no command; they set the view and redraw at once from the state already at hand.
  press(body, '[data-view]', ({ dataset }) => {
    view = dataset.view as View;
    update();
  });
  return { dialog, update };
}

/**
 * Cards for all pets are drawn in either view. The view is only recorded in data-shown and each
 * card's ownership in data-owned, so hiding the others is left to whatever reads these attributes.
 */
export function collectionMarkup(self: SelfState, view: View = 'all'): Markup {
  const owned = PETS.filter(([id]) => petOwned(self, id)).length;
  const out = selectedPets(self);
  // An id in the player's state fills the place only if the pet is also selected; otherwise the
  // place reads as empty, in line with slotOf.
  const slot = (id: string | null | undefined, number: number): Markup => markup`
    <div class="card pet-slot"><small>ตัวที่ ${number}</small>
      ${id && out.includes(id) ? markup`${petPicture(id, 48)}<strong>${PET_CATALOG[id]!.name}</strong>` : markup`<strong class="muted">ว่าง</strong>`}</div>`;
  const tab = (name: View, label: string): Markup =>
    markup`<button type="button" data-view="${name}" aria-pressed="${String(name === view)}">${label}</button>`;
  return markup`
    <section class="pet-summary"><p><b>${owned}</b> <small>/ ${PETS.length} ตัว</small></p>
      <p>เพื่อนร่วมทางของคุณ<br /><span class="muted">เรียกพร้อมกันได้ 2 ตัว · เรียกตัวที่สามจะแทนช่อง 1 และตัวเดิมจะพัก · เปลี่ยนทีมในเขตปลอดภัย</span></p></section>
    <div class="pet-slots">${slot(self.pet, 1)}${slot(self.petSupport, 2)}</div>
    <header class="offers-head"><h3>เลือกเพื่อนร่วมทาง</h3>
      <div class="tabs" role="group" aria-label="กรองสัตว์เลี้ยง">${tab('owned', 'มีแล้ว')}${tab('all', 'ทั้งหมด')}</div></header>
    <div class="pet-cards" data-shown="${view}">${PETS.map(([id, pet]) => card(self, id, pet))}</div>
    <p class="muted">${collectorCadenceSummary()}</p>
    <p class="muted">${`สัตว์ที่ออกเดินทางได้ EXP ${PET_CREDIT.xpShare * 100}% ของดาเมจเจ้าของเมื่อร่วมต่อสู้ตามเงื่อนไข · ซอมบี้ Premium มี Lv.1 เท่านั้นและไม่สะสม EXP · ตัวที่พักไม่ได้ EXP · ตายไม่เสียสัตว์หรือร่องรอย`}</p>`;
}

/**
 * The status prefers the slot over ownership, and ownership over the ways to get the pet: an owned
 * pet in slot 2 shows the slot, a resting one only that it is owned.
 */
function card(self: SelfState, id: string, pet: PetDefinition): Markup {
  const owned = petOwned(self, id);
  const slot = slotOf(self, id);
  const status = (slot && `● ช่อง ${slot}`) || (owned && 'มีแล้ว') || (pet.premiumOnly ? 'เฉพาะ Premium' : 'ยังไม่มี');
  // Gold is collected unless the filter says false outright, so a pet without saved settings reads
  // as collecting.
  const gold = self.petFilters?.[id]?.collectGold === false ? 'ไม่เก็บทอง' : 'เก็บทอง';
  // Only owned collectors get filter settings. The details element is still drawn for the others,
  // but hidden and without a filter place.
  const sorts = owned && pet.role === 'collector';
  return markup`
    <article class="card pet-card" data-owned="${String(owned)}">
      <header>${petPicture(id, 96, pet.name)}<span class="badge" data-status>${status}</span></header>
      <small class="eyebrow">${PET_ROLES[pet.role]}</small>
      <h4>${pet.name}</h4>
      <p>${ownPetAbility(pet)}</p>
      ${owned ? markup`${progress(self, id, pet)}${callButton(self, id)}` : markup`<p class="muted">${wayTo(pet)}</p>`}
      <details data-key="filter-${id}"${flag('hidden', !sorts)}><summary>⚙ ตั้งค่าการเก็บ <small>${gold}</small></summary>${sorts && filterPlace(id, 'collection')}</details>
      <details><summary>รายละเอียดและวิธีรับเลี้ยง</summary>${details(self, id, pet)}</details>
    </article>`;
}

/**
 * The text cuts partial XP while the bar uses the exact value. With no nextXp the bar is full and
 * nothing is divided; 45 of 180 XP gives a width of 25%.
 */
function progress(self: SelfState, id: string, { oneLevel, maxLevel = 10 }: PetDefinition): Markup {
  const { level, xp, nextXp } = petProgress(self, id);
  const top = oneLevel || level >= maxLevel;
  return markup`
    <p class="pet-level"><b>Lv.${level}</b> <span>${top ? 'เลเวลสูงสุด' : `EXP ${amount(Math.trunc(xp))} / ${amount(nextXp)}`}</span></p>
    <div class="bar"><span style="width: ${nextXp ? (xp / nextXp) * 100 : 100}%"></span></div>`;
}

/** Price in baht of the pack that contains this pet. */
const PACK = ONIU_PRODUCT.amount / 100;

/**
 * Checks paymentOnly before premiumOnly, the same precedence as the price text in details, so a
 * pet with both flags is described the same way in both.
 */
function wayTo({ paymentOnly, premiumOnly }: PetDefinition): string {
  if (paymentOnly) return `รับจากแพ็กเติมเงิน ${PACK} บาท ครั้งเดียวต่อ ID`;
  return premiumOnly ? 'เปิดใช้ Premium เพื่อเรียกคู่หูตัวนี้' : 'ยังไม่มี · รับเลี้ยงที่ร้านพี่แก้ว';
}

/**
 * Growth text depends first on oneLevel and only then on the role. Weight is divided by 1000 for
 * kilograms and the speed bonus is a fraction: 5000 and 0.1 read as 5 kg and 10%. The defaults of
 * 0 keep the sums valid for pets without these fields.
 */
function details(self: SelfState, id: string, pet: PetDefinition): Markup {
  const { oneLevel, role, maxLevel = 10, paymentOnly, premiumOnly, traces, traceChance, bosses } = pet;
  const { carryWeight = 0, ownerSpeedPercent = 0, collectRange } = pet;
  const growth =
    (!oneLevel && `ความสามารถแสดงช่วง Lv.1–${maxLevel} · เลเวลไม่เกินเจ้าของ`) ||
    (role === 'carryBuff'
      ? `มี Lv.1 เท่านั้น · ไม่มี EXP · เพิ่มน้ำหนัก ${carryWeight / 1000} กก. และเดินเร็วขึ้น ${ownerSpeedPercent * 100}%`
      : `มี Lv.1 เท่านั้น · เก็บของระยะ ${collectRange?.[0]} ช่อง ไม่มี EXP · ตั้งตัวกรองประเภท/เกรดและการเก็บทองได้`);
  const price =
    (paymentOnly && `รับจากแพ็กเติมเงิน ${PACK} บาท + ${ONIU_PRODUCT.diamonds} เพชร ครั้งเดียวต่อ ID`) ||
    (premiumOnly && 'สิทธิ์พิเศษระหว่าง Premium ใช้งาน · ใช้หนึ่งในสองช่อง ไม่มีค่าใช้จ่ายเพิ่ม') ||
    `ราคา ${costOf(pet)} · รับเลี้ยงถาวร`;
  return markup`
    <p>${growth}</p><p>${price}</p>
    ${
      !!traces &&
      markup`<p>ร่องรอย ${self.petTraces?.[id] ?? 0} / ${traces} · จาก ${tracedKinds(pet)}</p>
        <p class="muted">${
          traceChance
            ? `กีกี้: โอกาสคงที่ ${traceChance * 100}% ได้ 1 ร่องรอย · สูงสุด ${traces}`
            : `ซอมบี้ธรรมดา ${TRACES.chance} ได้ 1 ร่องรอย · บอสชนิดตรงกันให้ ${TRACES.ofBosses}`
        }</p>`
    }
    ${bosses && markup`<p>ปราบ ${bossesDone(pet, self.petBossKills)}</p>`}
    ${role === 'collector' && markup`<p class="muted">เดินไปเก็บเฉพาะรางวัลศัตรูของเจ้าของ ไม่เก็บศพหรือของทิ้ง หยุดเมื่อกระเป๋าหรือน้ำหนักเต็ม สัตว์ทั่วไป Lv.${PET_FILTER_LEVEL} ขึ้นไปและซอมบี้ Premium ตั้งตัวกรองประเภท/เกรดได้ทุกพื้นที่</p>`}`;
}
