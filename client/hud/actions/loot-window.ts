import { makeDialog } from '../../kit/dialog.ts';
import { itemName } from '../../../shared/items/item-name.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import type { Service } from '../../core/services.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/markup.ts';
import { hold, press } from '../../kit/press.ts';
import { redraw } from '../../kit/redraw.ts';
import { getLocale } from '../../language/i18n.ts';
import { write } from '../../kit/write.ts';

/** What lies in an opened box. The player's record says that one is open; the window follows it. */

type LootView = NonNullable<SelfState['lootWindow']>;

const TITLE = 'ของในกล่อง';

const FRAME = markup`
  <header><div><small class="eyebrow">เปิดกล่อง · แตะไอเทมเพื่อรับ</small><h2></h2></div>
    <button type="button" class="icon-button" data-close aria-label="ปิดกล่อง">×</button></header>
  <div class="loot-modes"><button type="button" class="button" data-mode="all" autofocus>เก็บทั้งหมด</button>
    <button type="button" class="button-quiet" data-mode="gold">เก็บเฉพาะทอง</button></div>
  <div class="loot-items"></div>
  <p class="error-line" role="status"></p>`;

function lootButton(unit: ItemUnit, busy: boolean): Markup {
  const { id, type, enhancement, amount } = unit;
  const gold = type === 'cash';
  return markup`
    <button type="button" data-item="${id}"${flag('disabled', busy)}>
      ${gold ? markup`<span class="loot-gold" aria-hidden="true">◆</span>` : itemIcon(unit)}
      <strong>${gold ? 'ทอง' : itemName(type)}</strong>
      <small>${gold ? `${Number(amount ?? 0).toLocaleString(getLocale())} ทอง` : enhancement ? `+${enhancement}` : 'รับ 1 ชิ้น'}</small>
    </button>`;
}

export function mountLootWindow(game: Pick<Game, 'state' | 'send'>): Service {
  const dialog = makeDialog('loot-window', TITLE, FRAME);
  const title = dialog.querySelector('h2')!;
  const items = dialog.querySelector<HTMLElement>('.loot-items')!;
  const status = dialog.querySelector('[role="status"]')!;
  const modes = [...dialog.querySelectorAll<HTMLButtonElement>('[data-mode]')];
  let busy = false;
  /** The box that the player has just closed, until the server has heard of it. */
  let leaving: string | undefined;

  const view = (): LootView | null | undefined => game.state?.self.lootWindow;

  function update(): void {
    const loot = view();
    if (!loot) {
      if (dialog.open) dialog.close();
      return;
    }
    if (loot.id === leaving) return;
    if (!dialog.open) {
      write(status, '');
      dialog.showModal();
    }
    draw(loot);
  }

  function draw({ label, items: units }: LootView): void {
    write(title, label || TITLE);
    for (const button of modes)
      hold(button, busy || (button.dataset.mode === 'gold' && !units.some(({ type }) => type === 'cash')));
    redraw(items, markup`${units.map((unit) => lootButton(unit, busy))}`);
  }

  async function take(choice: { mode: string } | { itemId: string }): Promise<void> {
    const loot = view();
    if (busy || !loot) return;
    busy = true;
    draw(loot);
    try {
      const reply = await game.send('lootTake', { target: loot.id, ...choice });
      write(status, reply?.ok ? '' : reply?.error || 'รับไอเทมไม่สำเร็จ');
    } finally {
      busy = false;
      update();
    }
  }

  async function leave(): Promise<void> {
    leaving = view()?.id;
    dialog.close();
    try {
      await game.send('closeInteraction', {}, true);
    } finally {
      leaving = undefined;
      update();
    }
  }

  press(dialog, '[data-mode]', ({ dataset }) => take({ mode: dataset.mode! }));
  press(dialog, '[data-item]', ({ dataset }) => take({ itemId: dataset.item! }));
  press(dialog, '[data-close]', leave);
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    void leave();
  });
  dialog.addEventListener('click', (event) => {
    if (event.target !== dialog) return;
    const { left, right, top, bottom } = dialog.getBoundingClientRect();
    const { clientX: x, clientY: y } = event;
    if (x < left || x > right || y < top || y > bottom) void leave();
  });

  return { update };
}
