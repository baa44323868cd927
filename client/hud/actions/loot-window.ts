import { makeDialog } from '../../kit/dialog.ts';
import { itemName } from '../../../shared/items/item-name.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { connected } from '../../core/commands.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { CONNECTION_LOST } from '../../core/toast.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { getLocale } from '../../language/i18n.ts';
import { write } from '../../kit/drawing/write.ts';

/** The contents of an opened box. The window opens and closes with the box in the player's record. */

type LootView = NonNullable<SelfState['lootWindow']>;

const TITLE = 'ของในกล่อง';
/** The gold's name among the things; of that some may stay. */
const GOLD = 'gold';

const FRAME = markup`
  <header><div><small class="eyebrow">เปิดกล่อง · แตะไอเทมเพื่อรับ</small><h2></h2></div>
    <button type="button" class="icon-button" data-close aria-label="ปิดกล่อง">×</button></header>
  <div class="loot-modes"><button type="button" class="button" data-mode="all" autofocus>เก็บทั้งหมด</button>
    <button type="button" class="button-quiet" data-mode="gold">เก็บเฉพาะทอง</button></div>
  <div class="loot-items"></div>
  <p class="error-line" role="status"></p>`;

/**
 * All buttons share one `data-key`: the next item moves to the place of the one taken, and a quick second tap there is
 * meant for it.
 */
function lootButton(unit: ItemUnit, shut: boolean): Markup {
  const { id, type, enhancement, amount } = unit;
  const gold = type === 'cash';
  return markup`
    <button type="button" data-key="take" data-item="${id}"${flag('disabled', shut)}>
      ${gold ? markup`<span class="loot-gold" aria-hidden="true">◆</span>` : itemIcon(unit)}
      <strong>${gold ? 'ทอง' : itemName(type)}</strong>
      <small>${gold ? `${Number(amount ?? 0).toLocaleString(getLocale())} ทอง` : enhancement ? `+${enhancement}` : 'รับ 1 ชิ้น'}</small>
    </button>`;
}

type Host = Pick<Game, 'state' | 'send' | 'connected'>;

/** Builds the window with the first box. */
export function mountLootWindow(game: Host): Widget {
  let update: (() => void) | undefined;
  return {
    update({ self }) {
      if (self.lootWindow) update ??= lootWindow(game);
      update?.();
    },
  };
}

function lootWindow(game: Host): () => void {
  const dialog = makeDialog('loot-window', TITLE, FRAME);
  const title = dialog.querySelector('h2')!;
  const items = dialog.querySelector<HTMLElement>('.loot-items')!;
  const status = dialog.querySelector('[role="status"]')!;
  const modes = [...dialog.querySelectorAll<HTMLButtonElement>('[data-mode]')];
  /** Items that were tapped and are being taken, so they are hidden here. */
  const wanted = new Set<string>();
  /** In the bag already. A state from a moment before may still show it here, just where the next tap goes. */
  const taken = new Set<string>();
  let taking: Promise<void> = Promise.resolve();
  /** A box that the player has closed but the server still reports as open. */
  let leaving: string | undefined;

  const view = (): LootView | null | undefined => game.state?.self.lootWindow;

  /** Others take from the same box. */
  const isThere = (name: string): boolean => name === 'all' || !!view()?.items.some(({ id }) => id === name);

  function update(): void {
    const loot = view();
    if (!loot) {
      if (dialog.open) dialog.close();
      return;
    }
    if (loot.id === leaving) return;
    if (dialog.open) return draw(loot);
    write(status, '');
    taken.clear();
    items.style.minHeight = '';
    dialog.showModal();
    draw(loot);
    // Keep the height, so that the next item moves to where the last one was.
    items.style.minHeight = `min(${items.offsetHeight}px, 48dvh)`;
  }

  function draw({ label, items: units }: LootView): void {
    write(title, label || TITLE);
    for (const button of modes)
      hold(button, wanted.size > 0 || (button.dataset.mode === 'gold' && !units.some(({ type }) => type === 'cash')));
    const left = units.filter(({ id }) => !wanted.has(id) && !taken.has(id));
    revise(items, markup`${left.map((unit) => lootButton(unit, wanted.has('all')))}`);
  }

  function take(name: string, choice: { mode: string } | { itemId: string }): void {
    const target = view()?.id;
    if (!target || wanted.has(name)) return;
    wanted.add(name);
    update();
    const ask = (): Promise<void> => receive(name, { target, ...choice });
    taking = taking.then(ask, ask);
  }

  /** The server hands out one thing at a time. Once it has refused, it isn't asked for the rest. */
  async function receive(name: string, choice: { target: string; itemId?: string }): Promise<void> {
    try {
      await connected(game);
      if (!wanted.has(name) || !isThere(name) || view()?.id !== choice.target) return;
      const reply = await game.send('lootTake', choice);
      write(status, reply?.ok ? '' : reply?.error || 'รับไอเทมไม่สำเร็จ');
      if (reply?.ok && 'itemId' in choice && name !== GOLD) taken.add(name);
      // An answer that was lost says nothing about the other things, nor does one that somebody else has taken.
      if (!reply?.ok && reply?.error !== CONNECTION_LOST && isThere(name)) wanted.clear();
    } finally {
      wanted.delete(name);
      update();
    }
  }

  async function leave(): Promise<void> {
    leaving = view()?.id;
    dialog.close();
    try {
      await taking;
      await game.send('closeInteraction', {}, true);
    } finally {
      leaving = undefined;
      update();
    }
  }

  press(dialog, '[data-mode]', ({ dataset }) => take(dataset.mode!, { mode: dataset.mode! }));
  press(dialog, '[data-item]', ({ dataset }) => take(dataset.item!, { itemId: dataset.item! }));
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

  return update;
}
