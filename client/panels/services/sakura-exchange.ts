import { SAKURA_EXCHANGE, sakuraExchangeItem } from '../../../shared/dungeon/sakura-exchange.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { flag, markup } from '../../kit/drawing/markup.ts';
import { rememberUnanswered } from '../../kit/loading/unanswered.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';

const { gearPerWard, wardDailyLimit } = SAKURA_EXCHANGE;

export interface ExchangeOptions {
  /** Ids of the selected items. */
  selected: Set<string>;
  busy: boolean;
  exchange: (offer: 'ward' | 'key', itemIds: string[]) => Promise<CommandResult | undefined>;
}

/** A heart for which no answer came may be gone already, so whoever presses again offers no other. */
const attempt = rememberUnanswered();
let heart = '';

const labelOf = ({ type, rarity = 'Common', enhancement = 0, broken }: ItemUnit): string =>
  [ITEMS[type]?.name ?? type, rarity, `+${enhancement}`, broken && 'พัง'].filter(Boolean).join(' · ');

/** Exchanges items from the dungeon for protections and keys. */
export function renderSakuraExchange(
  place: HTMLElement,
  player: SelfState,
  { selected, busy, exchange }: ExchangeOptions,
): void {
  const offered = (kind: string): ItemUnit[] =>
    player.inventory.filter((unit) => sakuraExchangeItem(player, unit, kind));
  const [pieces, hearts] = [offered('ward'), offered('key')];
  for (const id of selected) if (!pieces.some((unit) => unit.id === id)) selected.delete(id);
  const remaining = player.dungeon?.exchange.remaining ?? 0;

  redraw(
    place,
    markup`
      <details class="sakura-exchange"><summary>แลกของดันกับครูเคน</summary>
        <p>ชุดซากุระ ${gearPerWard} ชิ้น → ใบกันแตกปกติ 1 ใบ · วันนี้เหลือ ${remaining}/${wardDailyLimit} ใบ · รีเซ็ตเที่ยงคืนไทย</p>
        <p class="muted">เลือกชิ้นที่จะใช้เอง ของที่เลือกจะถูกใช้หมด สีและระดับตีบวกไม่มีผลต่อจำนวนใบ · ของสวมใส่หรือล็อกไม่แสดง</p>
        ${pieces.map(
          (unit) =>
            markup`<label class="sakura-piece"><input type="checkbox" data-piece="${unit.id}"${flag('disabled', busy)} /> ${labelOf(unit)}</label>`,
        )}
        ${!pieces.length && markup`<p>ไม่มีชุดซากุระที่แลกได้ในกระเป๋า</p>`}
        <p role="status" data-preview></p>
        <button type="button" class="button" data-exchange="ward">ใช้ชุดที่เลือก ${gearPerWard} ชิ้น แลกใบกันแตก 1 ใบ</button>
        <p>หัวใจอาคุมะ 1 ชิ้น → กุญแจซากุระ 1 ดอก · ไม่จำกัดต่อวัน · มีหัวใจ ${hearts.length} ชิ้น</p>
        <button type="button" class="button" data-exchange="key"${flag('disabled', busy || !hearts.length)}>ใช้หัวใจ 1 ชิ้น แลกกุญแจ 1 ดอก</button>
      </details>`,
  );

  const ward = place.querySelector<HTMLButtonElement>('[data-exchange="ward"]')!;
  const boxes = place.querySelectorAll<HTMLInputElement>('[data-piece]');
  function follow(): void {
    const chosen = pieces.filter(({ id }) => selected.has(id));
    redraw(
      place.querySelector<HTMLElement>('[data-preview]')!,
      markup`เลือก ${chosen.length}/${gearPerWard} ชิ้น: ${chosen.map((unit, i) => markup`${!!i && ' / '}<span>${labelOf(unit)}</span>`)}`,
    );
    hold(ward, busy || !remaining || chosen.length !== gearPerWard);
    for (const box of boxes) box.checked = selected.has(box.dataset.piece!);
  }
  for (const box of boxes)
    box.onchange = () => {
      if (box.checked) selected.add(box.dataset.piece!);
      else selected.delete(box.dataset.piece!);
      follow();
    };
  press(place, '[data-exchange="ward"]', () => exchange('ward', [...selected]));
  press(place, '[data-exchange="key"]', async () => {
    const { again, lost } = attempt(player.id);
    if (!again) heart = hearts[0]!.id;
    const result = await exchange('key', [heart]);
    if (result?.unanswered) lost();
  });
  follow();
}
