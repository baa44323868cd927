import { itemName } from '../../../shared/items/item-name.ts';
import {
  planSalvage,
  SALVAGE_LIMIT,
  salvageEligible,
  type SalvagePool,
  salvageTable,
} from '../../../shared/crafting/salvage.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { closeWith, openDialog } from '../../kit/dialog.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { itemTitle } from '../common/items/item-ui.ts';
import { conversationMemory, type Desk } from '../common/counter.ts';

/** Takes equipment apart for materials. */

export interface SalvageKeeper {
  name: string;
  portrait: string;
}

const PIM: SalvageKeeper = { name: 'ช่างพิม', portrait: '/assets/salvage-mechanic-v1/source.png' };

/** Ids of the selected items, in order of selection. */
const selectionOf = conversationMemory(() => new Set<string>());

export const salvageServiceSignature = ({ self }: StateSnapshot): string =>
  signatureOf([self.interaction?.revision, self.inventory, self.equipment, self.paymentHold]);

export function renderSalvage(place: HTMLElement, { root, customer, perform }: Desk, keeper = PIM): void {
  const selection = selectionOf(root, customer);
  const worn = Object.values(customer.equipment);
  const gear = customer.inventory.filter((unit) => salvageTable(unit) && !worn.includes(unit.id));
  const eligible = gear.filter((unit) => salvageEligible(customer, unit));
  const bound = gear.filter((unit) => !eligible.includes(unit));
  for (const id of selection) if (!eligible.some((unit) => unit.id === id)) selection.delete(id);

  redraw(place, counter(keeper, eligible, bound));
  const find = <T extends HTMLElement>(selector: string): T => place.querySelector<T>(selector)!;
  const boxes = place.querySelectorAll<HTMLInputElement>('[data-unit]');

  /** Updates everything around the list, which stays as it is with its scroll position and focus. */
  function follow(): void {
    const count = selection.size;
    const full = count >= SALVAGE_LIMIT;
    find('[data-selected]').textContent = `เลือก ${count} / ${SALVAGE_LIMIT} ชิ้น`;
    hold(find<HTMLButtonElement>('[data-clear]'), !count);
    const submit = find<HTMLButtonElement>('[data-submit]');
    submit.textContent = `ย่อยของที่เลือก ${count} ชิ้น →`;
    hold(submit, !count || !!customer.paymentHold || 'error' in planSalvage(customer, [...selection]));
    for (const box of boxes) {
      box.checked = selection.has(box.dataset.unit!);
      box.disabled = full && !box.checked;
    }
  }

  function clear(): void {
    selection.clear();
    if (place.isConnected) follow();
  }

  for (const box of boxes)
    box.onchange = () => {
      if (box.checked) selection.add(box.dataset.unit!);
      else selection.delete(box.dataset.unit!);
      follow();
    };
  press(place, '[data-clear]', clear);
  press(place, '[data-submit]', () => {
    const plan = planSalvage(customer, [...selection]);
    if ('error' in plan) return;
    const dialog = openDialog('salvage-question', 'ยืนยันย่อยอุปกรณ์', question(plan.items));
    const { element, close } = dialog;
    closeWith(place, dialog);
    press(element, '[data-confirm]', async (button) => {
      const itemIds = plan.items.map(({ id }) => id);
      const result = await busy(button, () => perform('salvage', { itemIds }));
      if (result?.ok) clear();
      close();
    });
  });
  follow();
}

const counter = (
  { name, portrait }: SalvageKeeper,
  eligible: readonly ItemUnit[],
  bound: readonly ItemUnit[],
): Markup => markup`
  <div class="counter">
  <div class="counter-keeper"><header class="keeper">
    <img src="${portrait}" width="192" height="192" alt="${name} · เครื่องย่อยอุปกรณ์" />
    <div><small class="eyebrow" translate="no">WORKSHOP / SALVAGE</small>
      <h3>${name} · ย่อยอุปกรณ์</h3>
      <p>ย่อยแล้วสุ่มคืนวัสดุ 1 ชิ้นจากสูตรคราฟของอุปกรณ์นั้น และมีโอกาสได้ชิ้นส่วนหายากเพิ่มอีก 1 ชิ้น</p></div>
  </header></div>
  <div class="counter-side">
  <div class="salvage-bar"><b data-selected role="status"></b>
    <button type="button" class="button-quiet" data-clear>ล้างที่เลือก</button></div>
  ${!eligible.length && markup`<p class="muted">ไม่มีอุปกรณ์ที่ย่อยได้ในกระเป๋า</p>`}
  <ul class="salvage-list">
    ${eligible.map(
      (unit) => markup`
        <li><label class="salvage-row"><input type="checkbox" data-unit="${unit.id}" />${itemIcon(unit)}
          <span><strong>${lock(unit)}<span>${itemTitle(unit)}</span></strong><small>${returns(unit)}</small></span></label></li>`,
    )}
    ${bound.map(
      (unit) => markup`
        <li><label class="salvage-row barred"><input type="checkbox" disabled />${itemIcon(unit)}
          <span><strong>${itemTitle(unit)}</strong><small>ของผูกมัดย่อยไม่ได้</small></span></label></li>`,
    )}
  </ul>
  <div class="in-reach"><button type="button" class="button" data-submit="salvage"></button></div>
  <p class="muted">ของที่สวมอยู่และของผูกมัดเลือกไม่ได้ · อุปกรณ์ที่ไม่มีสูตรใช้วัสดุพื้นฐานแทน</p>
  </div></div>`;

/** The machine takes locked pieces, too, so they are marked. */
const lock = ({ locked }: ItemUnit): Markup | false =>
  !!locked && markup`<span role="img" aria-label="ล็อกไว้">🔒</span> `;

/** The materials that an item may give. */
function returns(unit: ItemUnit): Markup {
  const { base, rare, epic, rareChance, epicChance } = salvageTable(unit)!;
  const names = (pool: SalvagePool): Markup[] =>
    pool.map(([type], i) => markup`${!!i && ' / '}<span>${itemName(type)}</span>`);
  return markup`ได้แน่ 1 ชิ้น: ${names(base)}${
    !!rare.length && markup` · <span>ลุ้นชิ้นส่วน Rare ${rareChance}%:</span> ${names(rare)}`
  }${!!epic.length && markup` · <span>ลุ้นชิ้นส่วน Epic ${epicChance}%:</span> ${names(epic)}`}`;
}

const question = (items: readonly ItemUnit[]): Markup => markup`
  <h2>ยืนยันย่อย ${items.length} ชิ้น?</h2>
  <p>อุปกรณ์ต่อไปนี้จะหายถาวร</p>
  <ul class="salvage-victims">${items.map((unit) => markup`<li>${lock(unit)}<span>${itemTitle(unit)}</span></li>`)}</ul>
  <p class="muted">ได้วัสดุพื้นฐานแน่ ${items.length} ชิ้น (สุ่มจากสูตรของแต่ละชิ้น) และมีโอกาสได้ชิ้นส่วน Rare / Epic เพิ่มตามอัตราที่แสดงในรายการ · ผลจริงจะแจ้งหลังย่อย</p>
  <footer class="dialog-foot">
    <button type="button" class="button-quiet" data-close>กลับไปเลือก</button>
    <button type="button" class="button" data-confirm autofocus>ยืนยันย่อย</button>
  </footer>`;
