/*
 * Draws the pet cards of the shop and handles calling, resting and adopting. The cards are built
 * from the player's state: an owned pet gets its level and a call button, any other its price and,
 * where it can be bought here, adopt buttons. After the markup is in the page, bindPetCards fills
 * in the filters and connects the buttons, which carry the pet, slot and payment way in data
 * attributes. The pet collection window reuses callButton, slotOf and bindPetCards, so their
 * attributes serve both places.
 */
import { amount } from '../../language/numbers.ts';
import { ONIU_PRODUCT } from '../../../shared/companions/oniu-offer.ts';
import type { PetDefinition } from '../../../shared/companions/pet-definition.ts';
import {
  PET_CATALOG,
  PET_ROLES,
  PET_XP,
  petOwned,
  petProgress,
  selectedPets,
} from '../../../shared/companions/pets.ts';
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { type Counter, type Perform, plainCounter } from '../common/counter.ts';
import {
  bossesDone,
  collectorCadenceSummary,
  costOf,
  petAbility,
  petPicture,
  PETS,
  singleCost,
  traceIcon,
  tracedKinds,
  TRACES,
} from './pet-facts.ts';
import { drawFilters, filterPlace } from './pet-filters.ts';

/** The pet shop: abilities, prices, and pets that the player owns already. */

export const PET_SHOP: Counter = {
  ...plainCounter((offers, { game, customer, perform }) => {
    // The cards have to be in the region before binding, because both the filters and the buttons
    // are looked up there.
    revise(offers, petCards(customer));
    bindPetCards(offers, game, perform);
  }),
  // Besides the raw fields this includes the result of selectedPets, so a change in which pets
  // count as active shows even where the fields alone wouldn't tell. State that a card starts to
  // use must be added.
  signature: ({ self }) =>
    signatureOf([
      ...[self.interaction?.revision, self.pets, self.pet, self.petSupport, self.petRecords, self.petFilters],
      ...[self.petTraces, self.petBossKills, self.level, self.coins, self.activityGold, self.diamonds],
      ...[self.paymentHold, self.premiumUntil, self.combatXpOffset, selectedPets(self)],
    ]),
};

export const petCards = (self: SelfState, { ownedOnly = false } = {}): Markup => markup`
  <div class="pet-cards">${PETS.filter(([id]) => !ownedOnly || petOwned(self, id)).map(([id, pet]) => card(self, id, pet))}</div>
  <p class="muted">เรียกสัตว์พร้อมกันได้ 2 ตัวตามลำดับ · ตัวที่สามแทนช่อง 1 และตัวเดิมพัก · เปลี่ยนทีมในเขตปลอดภัย · สัตว์ทั่วไปสูงสุด Lv.${PET_XP.length}; ซอมบี้ Premium มี Lv.1 เท่านั้น</p>
  <p class="muted">${collectorCadenceSummary()}</p>
  <p class="muted">ร่องรอยแยกตามผู้เล่นและชนิดสัตว์ สะสมอัตโนมัติ ไม่กินช่องกระเป๋า · เมื่อครบเงื่อนไขรับเลี้ยงจากพี่แก้วได้ทันที · ตัวเพชรเริ่ม Lv.1 เหมือนกัน</p>`;

const card = (self: SelfState, id: string, pet: PetDefinition): Markup => markup`
  <article class="card pet-card">
    <header>${petPicture(id, 64, pet.name)}<div><h3>${pet.name}</h3><small>${PET_ROLES[pet.role]}</small></div></header>
    <p>${petAbility(pet)}</p>
    ${petOwned(self, id) ? atHome(self, id, pet) : toAdopt(self, id, pet)}
  </article>`;

const atHome = (self: SelfState, id: string, pet: PetDefinition): Markup => markup`
  <p class="pet-level">${levelOf(self, id, pet)}</p>
  ${callButton(self, id)}
  ${pet.role === 'collector' && filterPlace(id, 'shop')}`;

/**
 * Pets with one level return before their progress is read. Such a pet needs a collectRange unless
 * its role is carryBuff, since the first range is read without a check. For the others the maximum
 * is 10 if the definition names none, and partial XP is cut off, so 12.9 shows as 12.
 */
function levelOf(self: SelfState, id: string, { oneLevel, role, collectRange, maxLevel = 10 }: PetDefinition): string {
  if (oneLevel) return `Lv.1 · เลเวลเดียว · ${role === 'carryBuff' ? 'ไม่มี EXP' : `เก็บของระยะ ${collectRange![0]} ช่อง`}`;
  const { level, xp, nextXp, capped } = petProgress(self, id);
  if (level >= maxLevel) return `Lv.${level} · เลเวลสูงสุด`;
  return `Lv.${level} · EXP ${amount(Math.trunc(xp))} / ${amount(nextXp)}${capped ? ' · รอเจ้าของเลเวลสูงขึ้น' : ''}`;
}

// Calling pets

/** The slot of an active pet. */
export function slotOf(self: SelfState, id: string): '1' | '2' | undefined {
  // selectedPets decides who is active; being named in self.pet alone isn't enough. A selected pet
  // that isn't self.pet is taken to be in slot 2.
  if (!selectedPets(self).includes(id)) return undefined;
  return self.pet === id ? '1' : '2';
}

const callLabel = (id: string, out: boolean): string => {
  if (!out) return 'เรียกออกเดินทาง';
  return PET_CATALOG[id]?.premiumOnly ? 'เก็บซอมบี้กลับ' : 'ให้พัก';
};

/**
 * The data-out value records what the button showed when it was drawn. The call handler uses it
 * both to choose between calling and resting and to notice a redraw.
 */
export function callButton(self: SelfState, id: string): Markup {
  const slot = slotOf(self, id);
  return markup`<button type="button" class="${slot ? 'button-quiet' : 'button'}" data-call="${id}" data-slot="${slot ?? 'auto'}" data-out="${String(!!slot)}">${callLabel(id, !!slot)}</button>`;
}

/**
 * Resting sends null with the pet's slot, so the slot says who is to leave; calling sends the id
 * with the slot auto. A failed or absent answer leaves the card as it was.
 */
async function call(region: HTMLElement, game: Game, button: HTMLElement): Promise<void> {
  const { call: id = '', slot, out } = button.dataset;
  const rest = out === 'true';
  const result = await busy(button, () => game.send('pet', { pet: rest ? null : id, slot }));
  if (!result?.ok) return;
  // Without a state in the answer the cards are up to date only after the next snapshot.
  const now = region.querySelector<HTMLElement>(`[data-call="${id}"]`);
  // If the button is gone or its state already differs from the pressed one, the cards were
  // redrawn with newer data, and flipping them again would show the opposite. Only a button that
  // is still stale is switched by hand.
  if (now?.dataset.out !== out) return;
  now!.dataset.out = String(!rest);
  now!.textContent = callLabel(id, !rest);
  // Only cards of the collection window have a status badge, so in the shop nothing is found and
  // this step is skipped. The slot number isn't known yet and appears with the next redraw.
  const status = now!.closest('.pet-card')?.querySelector('[data-status]');
  if (status) status.textContent = rest ? 'มีแล้ว' : '● ออกเดินทาง';
}

// Adopting pets

function toAdopt(self: SelfState, id: string, pet: PetDefinition): Markup {
  const { traces, traceChance, bosses, paymentOnly, premiumOnly } = pet;
  // The first match wins: payment pack, then premium, then the regular cost. The pack's amount is
  // in hundredths of a baht, so 5000 reads as 50.
  const price =
    (paymentOnly && `แพ็กเติมเงิน ${ONIU_PRODUCT.amount / 100} บาท · ซื้อครั้งเดียวต่อ ID`) ||
    (premiumOnly && 'เฉพาะ Premium · ไม่ต้องซื้อแยก') ||
    `${costOf(pet)} · รับเลี้ยงถาวร`;
  return markup`
    <p class="pet-price">${price}</p>
    ${
      !!traces &&
      markup`<p class="pet-traces">${traceIcon(id)} ร่องรอย ${self.petTraces?.[id] ?? 0}/${traces}</p>
        <p class="muted">${
          traceChance
            ? `โอกาสคงที่ ${traceChance * 100}% ได้ 1 ร่องรอยจากกีกี้ · สูงสุด ${traces}`
            : markup`${tracedKinds(pet)}<span>${` · ธรรมดา ${TRACES.chance} ได้ 1 ร่องรอย · บอสที่ชนิดตรงกันให้ ${TRACES.ofBosses}`}</span>`
        }</p>`
    }
    ${bosses && markup`<p class="muted">ภารกิจบอส: ${bossesDone(pet, self.petBossKills)}</p>`}
    ${!paymentOnly && !premiumOnly && adoptButtons(self, id, pet)}`;
}

/**
 * A pet definition without adoptionOptions is itself passed as a price, so these names must match
 * its fields.
 */
interface Price {
  diamonds?: number;
  gold: number;
  traces: number;
}

function adoptButtons(self: SelfState, id: string, pet: PetDefinition): Markup {
  // A price with diamonds is checked against diamonds alone and its gold is ignored; otherwise
  // spendable gold counts. Traces are required either way. With 40 diamonds, a price of 50 is
  // locked whatever gold the player has.
  const lacks = ({ diamonds = 0, gold, traces }: Price): boolean =>
    !!self.paymentHold ||
    (diamonds ? diamonds > (self.diamonds ?? 0) : gold > spendableGold(self)) ||
    (self.petTraces?.[id] ?? 0) < traces;
  const button = (label: string, shut: boolean, payment = ''): Markup =>
    markup`<button type="button" class="button" data-adopt="${id}" data-payment="${payment}"${flag('disabled', shut)}>${label}</button>`;

  if (!pet.adoptionOptions) {
    // A boss with no recorded kills, or zero, counts as unbeaten and keeps the single adopt button
    // shut.
    const unbeaten = pet.bosses?.some((boss) => !self.petBossKills?.[boss]);
    return button(`รับเลี้ยง · ${singleCost(pet)}`, lacks(pet) || !!unbeaten);
  }
  // Each way to pay becomes its own button, and its key in the options is what the adopt command
  // sends as payment. Every button is locked by its own price, so one way can be open while
  // another is shut.
  return markup`<div class="pet-ways">${Object.entries(pet.adoptionOptions).map(([payment, price]) => {
    const { diamonds, gold, traces } = price;
    return button(diamonds ? `${diamonds} เพชร` : `${amount(gold)} ทอง + ${traces} ร่องรอย`, lacks(price), payment);
  })}</div>`;
}

/** Binds the cards' buttons; adopting works only in the shop. */
export function bindPetCards(region: HTMLElement, game: Game, perform?: Perform): void {
  // Callers run this after each drawing, when the new filter places are still to be filled.
  drawFilters(region, game);
  press(region, '[data-call]', (button) => call(region, game, button));
  press(region, '[data-adopt]', (button) => {
    const { adopt: pet, payment } = button.dataset;
    // Without perform, as in the collection window, a press on an adopt button would do nothing.
    // The payment field is left out of the command when the button names no way to pay.
    void busy(button, async () => perform?.('adopt', { pet, ...(payment && { payment }) }));
  });
}
