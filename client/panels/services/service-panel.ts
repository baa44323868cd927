/*
 * Draws the drawer panel for whichever keeper the player is talking to. A draw finds the keeper
 * from the current interaction, picks a counter by the keeper's id or trade, and hands it a desk
 * that holds the element, the game and the customer's data. The panel remembers which counter
 * stands in which element, so a change of counter first ends the old one and empties the element.
 * A keeper without an entry in the table gets a default stall that sells the stock of its trade.
 */
import { amount } from '../../language/numbers.ts';
import { SHOP_STOCK } from '../../../shared/items/customization.ts';
import { itemText } from '../../../shared/items/item-text.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { drawerPanelSignature } from '../../core/drawer-refresh.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { guarded, tell } from '../../core/widgets.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { release } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { forget } from '../../kit/drawing/write.ts';
import { updateCraftStatus } from '../economy/workshop/craft-status.ts';
import { bindRequests, type Counter, type Desk, plainCounter, tradeOf } from '../common/counter.ts';
import { updateServiceStatus } from './service-status.ts';

/** Counters by their keeper's id or by kind of service. */
export type CounterTable = Readonly<Record<string, Counter>>;

/**
 * Gives undefined when there is no interaction or its object isn't on the player's map, so callers
 * must allow for a missing keeper.
 */
const keeperOf = ({ mapId, interaction }: SelfState): WorldObject | undefined =>
  objectsOn(mapId).find(({ id }) => id === interaction?.id);

/** The panel of all counters. It shows the one whose keeper the player talks to. */
export function servicePanel(counters: CounterTable): Panel {
  /** The counter last drawn in each element. */
  const served = new WeakMap<HTMLElement, Counter>();

  // An entry under the keeper's own id wins over one for its trade, so a single keeper can differ
  // from others of the same kind.
  const counterOf = (keeper: WorldObject): Counter =>
    own(counters, keeper.id) ?? own(counters, tradeOf(keeper)) ?? STALL;

  function leave(root: HTMLElement): void {
    const counter = served.get(root);
    // The entry goes before the hook runs, so leaving the same element twice calls the counter's
    // hook just once.
    served.delete(root);
    // An open dialog would block the page even after its counter is gone.
    for (const question of root.querySelectorAll('dialog')) question.close();
    if (counter?.leave) guarded('counter', () => counter.leave!(root));
  }

  function render(root: HTMLElement, game: Game): void {
    const keeper = keeperOf(game.state!.self);
    if (!keeper) return;
    const counter = counterOf(keeper);
    // A redraw of the same counter keeps the element's contents. Counters are compared by
    // identity, so a counter must not be created anew for each draw.
    if (served.get(root) !== counter) {
      // Leaving comes first, while the old contents are still in the element for the dialog search
      // and the counter's own hook to find.
      leave(root);
      release(root);
      forget(root);
      root.replaceChildren();
      // Recorded before the counter draws, so a call of `again` finds the same counter and doesn't
      // clear the element.
      served.set(root, counter);
    }
    counter.render(visit(root, game, keeper, () => render(root, game)));
  }

  return {
    talk: { with: [] },
    casual: true,
    render,
    leave,
    signature(state) {
      const keeper = keeperOf(state.self);
      // The drawer's general signature stands in when there is no keeper, or when the counter has
      // no signature or returns none.
      return (keeper && counterOf(keeper).signature?.(state)) ?? drawerPanelSignature('service', state);
    },
    live(root, game) {
      const state = game.state!;
      tell(game, 'autoCraft', (crafting) => crafting.resume());
      updateServiceStatus(root, state);
      updateCraftStatus(root, state.self, state.time);
      served.get(root)?.live?.(root, game);
    },
  };
}

const visit = (root: HTMLElement, game: Game, keeper: WorldObject, again: () => void): Desk => ({
  root,
  game,
  customer: { ...game.state!.self, warehouse: game.state!.warehouse },
  keeper,
  // `fields` is spread last, so a field called `target` or `action` would replace the one set
  // here.
  perform: (action, fields) => game.send('service', { target: keeper.id, action, ...fields }),
  again,
  leave: () => game.openPanel('world'),
});

/** The default counter, which sells what `SHOP_STOCK` lists for its kind of service. */
const STALL = plainCounter((offers, desk) => {
  // A trade without stock gives an empty list, which draws the notice instead of goods.
  const stock: readonly string[] = own(SHOP_STOCK, tradeOf(desk.keeper)) ?? [];
  redraw(
    offers,
    markup`<h3>เวชภัณฑ์สำหรับการเดินทาง</h3>${
      stock.length ? stock.map(goods) : markup`<p>ตรงนี้ไม่มีของขาย · หาซื้อได้ที่ร้านยาในเมืองประเวศ</p>`
    }`,
  );
  bindRequests(offers, desk);
});

function goods(type: string): Markup {
  const { name, price = 0 } = ITEMS[type]!;
  return markup`
    <article class="goods">${itemIcon(type)}
      <div><strong>${name}</strong><p class="muted">${itemText(type)}</p></div>
      <button type="button" class="button" data-buy="${type}">ซื้อ<br />${amount(price)} ฿</button></article>`;
}
