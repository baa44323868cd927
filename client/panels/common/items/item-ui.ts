import { itemName } from '../../../../shared/items/item-name.ts';
import { quickConsumableSlot } from '../../../../shared/body/quick-consumables.ts';
import { weaponTiming } from '../../../../shared/combat/weapon-balance.ts';
import {
  BATTERIES,
  batteryCapacityMs,
  batteryRange,
  cyclesLeft,
  PREMIUM_CAR,
  SCOOTER,
  batteryPercent,
} from '../../../../shared/companions/vehicles.ts';
import { effectText, playerWeaponCatalog } from '../../../../shared/crafting/crafting.ts';
import { mayDrop, SUPPLIES } from '../../../../shared/items/parting.ts';
import { COLORS, ECONOMY, SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { formatWeight, isStackable, itemWeight } from '../../../../shared/items/inventory.ts';
import { enhancementLevel, itemDefinition, itemRarity, RARITIES } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { InventoryStack, ItemDefinition, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { quickMedicineType } from '../../../hud/actions/quick-medicine.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';

/** Names, colours and descriptions of items for all panels. */

type Held = Partial<ItemUnit> & { type: string };
/**
 * One unit or a whole stack. Without a `quantity` it counts as one piece, and without `memberIds`
 * its own `id` is the only one.
 */
type Item = ItemUnit & Partial<Pick<InventoryStack, 'quantity' | 'memberIds'>>;

/** Stands in for a thing that came with a later release than this page. */
const unknownItem = (type: string): ItemDefinition => ({
  name: type,
  kind: 'quest',
  description: 'ของใหม่ · โหลดเกมใหม่เพื่อดูรายละเอียด',
});

const gradeOf = (item: Held) => RARITIES[itemRarity(item, own(ITEMS, item.type))];

export const itemColor = (item: Held): string => gradeOf(item).color;

/**
 * Joins only the parts that apply, so a crowbar with enhancement 3 and rarity Epic reads as its
 * name, then ` +3`, then ` · ` and the grade's name. The grade is named only if the item itself
 * carries a rarity; a plain item gets just its name, although `gradeOf` still gives it a colour.
 */
export function itemTitle(item: Held): string {
  const level = enhancementLevel(item);
  return [
    itemName(item.type),
    level > 0 && ` +${level}`,
    item.rarity && ` · ${gradeOf(item).name}`,
    item.broken && ' · พัง',
  ]
    .filter(Boolean)
    .join('');
}

/** Percentage of a zombie's damage that a weapon blocks. */
export function guardPercent({ type, broken }: Held): number {
  // The timing table holds a fraction, so 0.06 becomes 6. A broken weapon blocks nothing.
  return broken ? 0 : Math.round(weaponTiming(type).guardPercent * 100);
}

export function itemDescription(item: Held, player?: SelfState): string {
  // With a player, weapons are read from a catalogue adjusted to that player, so the same item can
  // show other figures than it does without one.
  const definition =
    itemDefinition(item, player ? playerWeaponCatalog(player, ITEMS) : ITEMS) ?? unknownItem(item.type);
  const { description, kind, weaponAttunement } = definition;
  // An enhanced or graded item drops the general description when it has effect text, so that the
  // figures of this very unit stand alone. Without effect text the description stays, or the card
  // would say nothing.
  const itsOwn = enhancementLevel(item) > 0 || item.rarity;
  const effects = effectText(definition);
  const parts = [effects, effects && itsOwn ? undefined : description].filter(Boolean);
  if (weaponAttunement) parts.push(`ถนัดคาตานะ Lv.${weaponAttunement.effectiveLevel}`);
  // This is `false` for other kinds and 0 for a broken weapon, and both leave the line out.
  const guard = kind === 'weapon' && guardPercent(item);
  if (guard) parts.push(`ลดแรงปะทะจากซอมบี้ ${guard}%`);
  return parts.join(' · ');
}

interface CardOptions {
  /** How many items are dropped if the player drops all of this type, which is only offered for what stacks. */
  dropTypeCount?: number;
  showCraftUses?: boolean;
}

/**
 * A stack with all its actions. The buttons only have `data-` attributes; the panel that shows the card must handle
 * them.
 */
export function inventoryCard(
  item: Item,
  player: SelfState,
  { dropTypeCount = 0, showCraftUses = false }: CardOptions = {},
): Markup {
  const { id, type, quantity = 1 } = item;
  const definition = own(ITEMS, type) ?? unknownItem(type);
  // Compares unit ids and not types: a second crowbar in the bag does not count as worn because
  // another one is in the hand.
  const worn = Object.values(player.equipment).includes(id);
  const droppable = mayDrop(player, item);
  // A payment hold leaves the drop buttons visible but disabled. An item that `mayDrop` refuses
  // gets no drop button at all.
  const held = flag('disabled', player.paymentHold);
  const weight = itemWeight(item);
  const usesShown = showCraftUses && (definition.kind === 'material' || definition.kind === 'consume');
  // The lock button carries the state to ask for in `data-lock-next` and the present one in
  // `aria-pressed`, so a locked item has `false` and `true`. Weight is given for the whole stack
  // and, above one piece, also for each: five bandages of 0.05 kg show 0.25 and 0.05. It is hidden
  // for types outside the item table, whose weight the page can't look up there.
  return markup`
    <article class="item-card${worn && ' equipped'}" style="--item-color: ${itemColor(item)}">
      ${itemIcon(item)}
      <div class="item-words">
        <small class="item-grade">${gradeOf(item).name}${!!definition.minLevel && ` · Lv.${definition.minLevel}`}</small>
        <h4>${itemTitle(item)}</h4>
        ${isStackable(item) && markup`<b class="count" role="img" aria-label="จำนวน ${quantity} ชิ้น">×${quantity}</b>`}
      </div>
      <div class="item-actions">
        ${kindActions(item, definition, player, worn)}
        ${
          droppable &&
          markup`<button type="button" class="button-quiet" data-drop-item="${id}"${held}
            title="${type === SUPPLIES ? 'ลบจากกระเป๋า กลับไปเก็บใหม่ได้' : 'วางบนพื้น ทุกคนเก็บได้'}">ทิ้ง 1 ชิ้น</button>`
        }
      </div>
      <p>${itemDescription(item, player)}</p>
      ${own(BATTERIES, type) && battery(item, player)}
      <p class="muted"${flag('hidden', !own(ITEMS, type))}>น้ำหนัก ${formatWeight(weight * quantity)}${quantity > 1 && ` · ชิ้นละ ${formatWeight(weight)}`}</p>
      <div class="item-slot-actions">
        <button type="button" class="button-quiet" data-item-lock="${id}" data-lock-next="${String(!item.locked)}"
          aria-pressed="${String(!!item.locked)}">${item.locked ? '🔒 ปลดล็อกทั้งช่อง' : '🔓 ล็อกทั้งช่อง'}</button>
        ${
          droppable &&
          type !== SUPPLIES &&
          isStackable(item) &&
          dropTypeCount > 0 &&
          markup`<button type="button" class="button-quiet" data-drop-type="${type}"${held}>ลบทั้งช่อง</button>`
        }
      </div>
      ${
        usesShown &&
        markup`<details data-craft-uses="${type}"><summary>วัสดุชิ้นนี้คราฟอะไรได้บ้าง</summary>
          <div data-craft-uses-body></div></details>`
      }
    </article>`;
}

/**
 * The first matching case wins: gear for a slot, then the fishing rod by its type, then
 * consumables. Other kinds get no button here. Dyeing is offered only for gear whose definition
 * has a `sprite`.
 */
function kindActions(item: Item, definition: ItemDefinition, player: SelfState, worn: boolean): Markup {
  const { id, type } = item;
  if (own(SLOT_NAMES, definition.kind))
    return markup`${equipButton(item, definition, player, worn)}${definition.sprite && dye(item, definition)}`;
  if (type === 'fishingRod')
    return markup`<button type="button" class="button" data-use-rod="${id}"${flag('disabled', player.paymentHold)}>ใช้เบ็ดตกปลา</button>`;
  if (definition.kind !== 'consume') return NOTHING;
  return markup`<button type="button" class="button" data-use-item="${id}">ใช้ 1 ชิ้น</button>
    ${quickUse(type, player)}`;
}

function equipButton(
  { id, broken }: Item,
  { minLevel = 1 }: ItemDefinition,
  { level }: SelfState,
  worn: boolean,
): Markup {
  // A definition without `minLevel` counts as level 1.
  const tooEarly = level < minLevel;
  const label = worn ? 'ถอด' : tooEarly ? `ต้องมี Lv.${minLevel}` : 'สวมใส่';
  // Worn gear can be taken off even if it is broken or above the player's level; both conditions
  // block only putting it on. A broken piece that is not too early keeps the usual label on its
  // disabled button.
  return markup`<button type="button" class="button" data-equip="${id}"${flag('disabled', !worn && (broken || tooEarly))}>${label}</button>`;
}

/**
 * The picker starts at the unit's own dye, then the catalogue colour, then olive, because a colour
 * input needs a value to show.
 */
const dye = ({ id, color }: Item, definition: ItemDefinition): Markup => markup`
  <label class="item-dye">ย้อม ${ECONOMY.dye} ฿
    <input type="color" data-dye="${id}" value="${color ?? definition.color ?? COLORS.olive}" aria-label="ย้อม ${ECONOMY.dye} ฿ · สี${definition.name}" /></label>`;

/** The button that assigns an item to the HUD's quick-use button. */
function quickUse(type: string, player: SelfState): Markup | undefined {
  const slot = quickConsumableSlot(type);
  // Consumables that belong to no quick slot get no button.
  if (!slot) return undefined;
  const chosen = quickMedicineType(player, slot) === type;
  return markup`<button type="button" class="button-quiet" data-quick-medicine="${type}" aria-pressed="${String(chosen)}">${chosen ? '✓ ตั้งค่าใช้ด่วนแล้ว' : 'ตั้งค่าใช้ด่วน'}</button>`;
}

function battery(item: Item, { vehicle }: SelfState): Markup {
  // A vehicle names one battery by id, which may be any member of a stack, so all member ids are
  // compared and not just that of the stack.
  const ids = [item.id, ...(item.memberIds ?? [])];
  const installed = (id?: string | null): boolean => !!id && ids.includes(id);
  const place =
    (installed(vehicle?.batteryId) && '✓ ติดตั้งใน Scooter อยู่') ||
    (installed(vehicle?.premiumBatteryId) && '✓ ติดตั้งในรถ Premium อยู่') ||
    'ยังไม่ได้ติดตั้งในรถ';
  // The charge as a share of full capacity; a battery without `chargeMs` counts as empty. Half a
  // charge on a range of 100 tiles gives a reach of 50, and fractions of a tile are rounded down.
  const charge = (item.chargeMs ?? 0) / batteryCapacityMs(item.type);
  const reach = (vehicleId: string): number => Math.floor(charge * batteryRange(item, vehicleId));
  return markup`
    <div class="item-battery">
      <p>${place}</p>
      <p>ประจุ ${batteryPercent(item)}% · Scooter วิ่งได้อีกประมาณ ${reach(SCOOTER.id)} ช่อง / Premium ${reach(PREMIUM_CAR.id)} ช่อง</p>
      <p>ชาร์จได้อีก ${cyclesLeft(item)} รอบ · ใส่/ถอดที่เมนูรถ → เปิดดูรถคันนั้น</p>
    </div>`;
}

/** Folds that are filled already. */
const filled = new WeakSet<Element>();
/**
 * Folds whose recipes are on the way. Closing and reopening one during the load must not start a
 * second load.
 */
const loading = new WeakSet<Element>();

/** Fills the list of a material's recipes when it is first unfolded. */
export function bindMaterialCraftUses(root: HTMLElement): void {
  // Assigning `ontoggle` replaces an earlier handler, so binding the same fold again does not make
  // it run twice.
  for (const fold of root.querySelectorAll<HTMLDetailsElement>('[data-craft-uses]'))
    fold.ontoggle = () => void fillCraftUses(fold);
}

async function fillCraftUses(fold: HTMLDetailsElement): Promise<void> {
  // The event also comes when a fold closes, hence the check of `open`.
  if (!fold.open || filled.has(fold) || loading.has(fold)) return;
  const body = fold.querySelector('[data-craft-uses-body]')!;
  loading.add(fold);
  body.textContent = 'กำลังโหลดสูตรคราฟ…';
  try {
    const { materialCraftMarkup } = await import('./material-craft-uses.ts');
    // The card may have been redrawn during the import. A fold that has left the page is not
    // filled, but one that was merely closed is.
    if (!fold.isConnected) return;
    body.innerHTML = materialCraftMarkup(fold.dataset.craftUses!).text;
    // Marked only after success, so a failed load is tried again at the next opening.
    filled.add(fold);
  } catch {
    if (fold.isConnected) body.textContent = 'โหลดสูตรไม่สำเร็จ ปิดแล้วเปิดอีกครั้งเพื่อลองใหม่';
  } finally {
    // Runs after success, failure and the early return alike; otherwise the fold would count as
    // loading and refuse every later attempt.
    loading.delete(fold);
  }
}
