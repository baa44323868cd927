import { amount } from '../../language/numbers.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { CommandResult, Fields, ServiceAction } from '../../../shared/types/commands.ts';
import type { Rations, SelfState } from '../../../shared/types/self.ts';
import type { WarehouseView } from '../../../shared/types/snapshot.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { type Markup, markup } from '../../kit/markup.ts';
import { busy, press } from '../../kit/press.ts';
import { redraw } from '../../kit/redraw.ts';

/** Whoever stands at a counter: the player, with what the town keeps for them. */
export type Customer = SelfState & { warehouse?: WarehouseView };

/** Asks the keeper for something. What is refused has been said aloud already. */
export type Perform = (action: ServiceAction, fields?: Fields<'service'>) => Promise<CommandResult | undefined>;

/** One look at a counter: who stands before it and behind it. */
export interface Desk {
  root: HTMLElement;
  game: Game;
  customer: Customer;
  keeper: WorldObject;
  perform: Perform;
  /** Draws the counter anew, for what only the page has changed. */
  again(): void;
  /** Ends the conversation. */
  leave(): void;
}

/** Somebody who serves: a row in the table of counters in `client/features.ts`. */
export interface Counter extends Omit<Panel, 'render' | 'refresh'> {
  /** Called at each change; what stands there already is left alone. */
  render(desk: Desk): void;
}

/** What is served there: "inn", "shop", "training" … */
export const tradeOf = ({ kind, service = '' }: WorldObject): string => (kind === 'training' ? kind : service);

export const purse = ({ coins = 0 }: SelfState): Markup => markup`เงินติดตัว <b>${amount(coins)} ฿</b>`;

/** Goes into every frame: what the player has to spend, where the offers lie, and the way out. */
export const PURSE = markup`<p class="wallet"></p>`;
export const OFFERS = markup`<div id="service-offers"></div>`;
export const EXIT = markup`<button type="button" id="leave-counter" class="button-quiet">จบการพูดคุย →</button>`;

/** Who serves, and beside them what they have. Whoever shows their face has a column of their own where there is room. */
export const counterPage = (place: Markup, title: string | Markup, keeper?: Markup, side = OFFERS): Markup => markup`
  <div class="counter${!keeper && ' plain'}">
    <div class="counter-keeper">
      <header class="panel-head"><div>${place}<h2>${title}</h2>${PURSE}</div></header>
      ${keeper}${EXIT}
    </div>
    <div class="counter-side">${side}</div>
  </div>`;

/** A workbench needs the whole width: whoever works there looks over its edge, and is read when the work is seen. */
export const benchPage = (face: Markup, title: Markup, words: string): Markup => markup`
  <header class="panel-head">${face}<div>${title}${PURSE}</div></header>
  ${OFFERS}<p class="muted">${words}</p>${EXIT}`;

/** Draws the frame of a counter, whose offers are drawn apart: the answer is the place for them. */
export function counterFrame({ root, customer, leave }: Desk, frame: Markup): HTMLElement {
  redraw(root, frame);
  redraw(root.querySelector<HTMLElement>('.wallet')!, purse(customer));
  press(root, '#leave-counter', leave);
  return root.querySelector<HTMLElement>('#service-offers')!;
}

/** A counter in the plain frame, which needs to say only what it offers. */
export const plainCounter = (offer: (offers: HTMLElement, desk: Desk) => void, keeper?: Markup): Counter => ({
  render(desk) {
    const place = markup`<small class="eyebrow" translate="no">SAFE ZONE / ${tradeOf(desk.keeper).toUpperCase()}</small>`;
    offer(counterFrame(desk, counterPage(place, desk.keeper.label, keeper)), desk);
  },
});

/** A quota as the server counts it for this player, or as its rule does from their record. */
export const allowanceOf = <Ration extends keyof Rations>(
  customer: Partial<Rations> & Customer,
  ration: Ration,
  rule: (customer: Customer, now: number) => Rations[Ration],
): Rations[Ration] => {
  const told: Partial<Rations>[Ration] = customer[ration];
  return told ?? rule(customer, customer.serverTime ?? Date.now());
};

/** Says what was bought: the money that goes is easily missed. */
export async function buyAloud(
  { toast }: Pick<Game, 'toast'>,
  buying: Promise<CommandResult | undefined>,
  name: string,
  quantity = 1,
): Promise<CommandResult | undefined> {
  const reply = await buying;
  if (reply?.ok) toast(`ซื้อ ${name} ×${quantity} แล้ว`, 'good');
  return reply;
}

/** Buttons that only name what is asked of the keeper, and what is bought with it. */
export function bindRequests(offers: HTMLElement, { game, perform }: Desk): void {
  press(offers, '[data-action]', (button) => {
    const { goods, count } = button.dataset;
    const action = button.dataset.action as ServiceAction;
    void busy(button, () => (goods ? buyAloud(game, perform(action), goods, Number(count ?? 1)) : perform(action)));
  });
  press(offers, '[data-menu]', (button) => busy(button, () => perform('meal', { menu: button.dataset.menu })));
  press(offers, '[data-buy]', (button) => {
    const item = button.dataset.buy!;
    void busy(button, () => buyAloud(game, perform('buy', { item }), ITEMS[item]!.name));
  });
}

/** What a counter remembers of one conversation; talking to its keeper again starts afresh. */
export function conversationMemory<Memory>(fresh: () => Memory): (root: HTMLElement, customer: SelfState) => Memory {
  const memories = new WeakMap<HTMLElement, { revision: number | undefined; memory: Memory }>();
  return (root, { interaction }) => {
    const revision = interaction?.revision;
    let known = memories.get(root);
    if (!known || known.revision !== revision) memories.set(root, (known = { revision, memory: fresh() }));
    return known.memory;
  };
}
