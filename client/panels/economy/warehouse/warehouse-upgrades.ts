import { amount } from '../../../language/numbers.ts';
import { itemName } from '../../../../shared/items/item-name.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import {
  type EarnedPrice,
  WAREHOUSE,
  type WarehouseTier,
  warehouseTiers,
  warehouseUpgradeMaterials,
} from '../../../../shared/economy/warehouse.ts';
import { formatWeight } from '../../../../shared/items/inventory.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { WarehouseView } from '../../../../shared/types/snapshot.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';

/** Enlarging the warehouse by ten kilograms at a time, for gold and materials or for diamonds. */

const HUB = 'bangphlat-haven';
const STEEP_FROM = 150_000;

const { earnedMax, maxWeight, stepWeight } = WAREHOUSE;

/** Items that can pay for it, from bag and warehouse. Locked items count too. */
function held(type: string, { inventory, equipment }: SelfState, { items }: WarehouseView): number {
  const worn = new Set(Object.values(equipment));
  return [...inventory, ...items].filter((unit) => unit.type === type && !worn.has(unit.id) && !unit.questOwner).length;
}

export function upgradeSection(self: SelfState, view: WarehouseView, canPay: boolean): Markup {
  const { next } = view;
  const hub = view.townId === HUB;
  return markup`
    <h3>${next ? `ขยายเป็น ${formatWeight(next.toWeight)}` : `ขยายเต็ม ${formatWeight(maxWeight)} แล้ว`}</h3>
    <p class="muted">เพิ่มครั้งละ ${formatWeight(stepWeight)} · เล่นสะสมได้ถึง ${formatWeight(earnedMax)}<br />ใช้เพชรได้ถึง ${formatWeight(maxWeight)} · ${
      hub ? 'วัสดุเฉพาะโซน Lv.11–20 · ค่าเพชรเพิ่มทุกขั้น' : `หลัง ${formatWeight(STEEP_FROM)} ราคาเพิ่มสูงมาก`
    }</p>
    ${next && markup`<div class="upgrade-ways">${earnedWay(self, view, next)}${diamondWay(self, next, canPay)}</div>`}
    ${priceList(view)}`;
}

function earnedWay(self: SelfState, view: WarehouseView, { toWeight, earned }: WarehouseTier): Markup {
  if (!earned)
    return markup`<section class="card"><h4>เล่นสะสม</h4><p>ถึงเพดานการเล่น ${formatWeight(earnedMax)} แล้ว</p></section>`;
  const gold = spendableGold(self) + view.coins;
  const materials = Object.entries(warehouseUpgradeMaterials(earned)).map(([type, needed]) => {
    const count = held(type, self, view);
    return { enough: count >= needed, text: `${itemName(type)} ${amount(count)}/${amount(needed)} ชิ้น` };
  });
  const needs = [
    { enough: self.level >= earned.level, text: `เลเวล ${self.level}/${earned.level}` },
    { enough: gold >= earned.coins, text: `เงินเกม ${amount(earned.coins)} · มี ${amount(gold)} (รวมทองในคลัง)` },
    ...materials,
  ];
  return markup`
    <section class="card"><h4>เล่นสะสม</h4>
      <ul class="materials">${needs.map(({ enough, text }) => markup`<li class="${enough ? 'enough' : 'missing'}">${text}</li>`)}</ul>
      <p class="muted">ใช้วัสดุจากสัมภาระและคลัง · หักทองในคลังก่อนทองติดตัว</p>
      <button type="button" class="button" data-key="upgrade-coins" data-once="gold" data-upgrade="coins" data-to="${toWeight}"${flag(
        'data-allowed',
        needs.every(({ enough }) => enough),
      )}>ขยายด้วยเงินเกม</button>
    </section>`;
}

function diamondWay(
  { diamonds = 0, paymentHold }: SelfState,
  { toWeight, diamonds: price }: WarehouseTier,
  canPay: boolean,
): Markup {
  const short = price - diamonds;
  const label =
    short > 0 ? `เพชรไม่พอ · ต้องใช้ ${amount(price)}` : `ขยายเป็น ${formatWeight(toWeight)} · จ่าย ${amount(price)} เพชร`;
  return markup`
    <section class="card"><h4>ใช้เพชรอย่างเดียว</h4>
      <p class="muted">ไม่ใช้วัสดุหรือเงินเกม · ไม่จำกัดเลเวล</p>
      <ul><li>เพชรคงเหลือ ${amount(diamonds)}</li><li>ราคาขั้น ${formatWeight(toWeight)} ${amount(price)} เพชร</li>
        <li>${short > 0 ? `เพชรไม่พอ · ขาด ${amount(short)} เพชร` : `หลังซื้อเหลือ ${amount(-short)} เพชร`}</li></ul>
      ${toWeight > STEEP_FROM && markup`<p class="risk">${`ขั้นราคาสูงหลัง ${formatWeight(STEEP_FROM)}`}</p>`}
      <button type="button" class="button" data-key="upgrade-diamonds" data-once="diamonds" data-upgrade="diamonds" data-to="${toWeight}" data-label="${label}"${flag('data-allowed', short <= 0 && !paymentHold)}></button>
      ${canPay && markup`<button type="button" class="link" data-payments>ดูช่องทางเติมเพชร</button>`}
    </section>`;
}

const sumOf = (tiers: readonly WarehouseTier[]): number => tiers.reduce((sum, { diamonds }) => sum + diamonds, 0);

function earnedText(earned?: EarnedPrice): string {
  if (!earned) return 'เพชรเท่านั้น';
  const materials = Object.entries(warehouseUpgradeMaterials(earned)).map(
    ([type, count]) => `${itemName(type)} ${amount(count)} ชิ้น`,
  );
  return [`${amount(earned.coins)} เงินเกม`, ...materials, `Lv.${earned.level}`].join(' · ');
}

function priceList({ townId, capacity = 0, baseCapacity = 0 }: WarehouseView): Markup {
  const tiers = warehouseTiers(townId);
  const total = amount(sumOf(tiers));
  const left = amount(sumOf(tiers.filter(({ toWeight }) => toWeight > capacity)));
  return markup`
    <details><summary>ดูราคาและเงื่อนไขทุกขั้น</summary>
      <p class="muted">10 เพชร = 10 บาท · ซื้อครบจาก ${WAREHOUSE.initialWeight / 1000} → ${formatWeight(maxWeight)} รวม ${total} เพชร (${total} บาท)<br />จากความจุปัจจุบันถึง ${formatWeight(maxWeight)} ใช้อีก ${left} เพชร<br />ราคาด้านล่างเป็นรายขั้น · เลือกเงินเกมพร้อมวัสดุ หรือเพชรอย่างเดียว</p>
      <ul class="tiers">${tiers.map(
        ({ toWeight, earned, diamonds }) => markup`
          <li class="${toWeight <= baseCapacity && 'reached'}"><strong>${formatWeight(toWeight)}</strong>
            <span>${earnedText(earned)}</span> <b>${amount(diamonds)} เพชร</b></li>`,
      )}</ul>
    </details>`;
}

/** The last purchase with diamonds, as a receipt. */
export function diamondReceipt({ diamonds }: SelfState, { history = [] }: WarehouseView): Markup | undefined {
  const paid = history.find(({ action, cost }) => action === 'upgrade' && cost?.diamonds);
  if (!paid) return undefined;
  const { fromWeight = 0, toWeight = 0, cost } = paid;
  return markup`<p class="receipt" role="status">รายการเพชรล่าสุด: ${formatWeight(fromWeight)} → ${formatWeight(toWeight)} · หัก ${amount(cost!.diamonds)} เพชร<br />เพชรคงเหลือปัจจุบัน ${amount(diamonds)} เพชร</p>`;
}
