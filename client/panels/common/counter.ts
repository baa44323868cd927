import { amount } from '../../language/numbers.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { CommandResult, Fields, ServiceAction } from '../../../shared/types/commands.ts';
import type { Rations, SelfState } from '../../../shared/types/self.ts';
import type { WarehouseView } from '../../../shared/types/snapshot.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { isDouble } from '../../kit/pressing/aim.ts';
import { inTurn } from '../../kit/pressing/in-turn.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';

/** The player at a counter, with their warehouse. */
export type Customer = SelfState & { warehouse?: WarehouseView };

/** Sends a request to the keeper. Refusals are shown to the player already. */
export type Perform = (action: ServiceAction, fields?: Fields<'service'>) => Promise<CommandResult | undefined>;

/** What a counter needs to be drawn. */
export interface Desk {
  root: HTMLElement;
  game: Game;
  customer: Customer;
  keeper: WorldObject;
  perform: Perform;
  /** Draws the counter again after a change that only the page knows. */
  again(): void;
  /** Ends the conversation. */
  leave(): void;
}

/** A counter, which is a row of `COUNTERS` in `client/features.ts`. */
export interface Counter extends Omit<Panel, 'render' | 'refresh'> {
  /** Called after each change of the signature. Use `redraw`, which keeps what is unchanged. */
  render(desk: Desk): void;
}

/** The kind of service: "inn", "shop", "training" … */
export const tradeOf = ({ kind, service = '' }: WorldObject): string => (kind === 'training' ? kind : service);

export const purse = ({ coins = 0 }: SelfState): Markup => markup`เงินติดตัว <b>${amount(coins)} ฿</b>`;

/** Parts of every counter's frame: the player's money, the place for offers, and the exit button. */
export const PURSE = markup`<p class="wallet"></p>`;
export const OFFERS = markup`<div id="service-offers"></div>`;
export const EXIT = markup`<button type="button" id="leave-counter" class="button-quiet">จบการพูดคุย →</button>`;

/** The usual frame: the keeper, who gets a column of their own where there is room, and the offers beside them. */
export const counterPage = (place: Markup, title: string | Markup, keeper?: Markup, side = OFFERS): Markup => markup`
  <div class="counter${!keeper && ' plain'}">
    <div class="counter-keeper">
      <header class="panel-head"><div>${place}<h2>${title}</h2>${PURSE}</div></header>
      ${keeper}${EXIT}
    </div>
    <div class="counter-side">${side}</div>
  </div>`;

/**
 * The frame of workbenches, which need the full width: a small picture of the keeper, and their words below the offers.
 */
export const benchPage = (face: Markup, title: Markup, words: string): Markup => markup`
  <header class="panel-head">${face}<div>${title}${PURSE}</div></header>
  ${OFFERS}<p class="muted">${words}</p>${EXIT}`;

/** Draws the frame and returns the element for the offers, which are drawn separately. */
export function counterFrame({ root, customer, leave }: Desk, frame: Markup): HTMLElement {
  redraw(root, frame);
  redraw(root.querySelector<HTMLElement>('.wallet')!, purse(customer));
  press(root, '#leave-counter', leave);
  return root.querySelector<HTMLElement>('#service-offers')!;
}

/** A counter with the usual frame, for which only the offers have to be drawn. */
export const plainCounter = (offer: (offers: HTMLElement, desk: Desk) => void, keeper?: Markup): Counter => ({
  render(desk) {
    const place = markup`<small class="eyebrow" translate="no">SAFE ZONE / ${tradeOf(desk.keeper).toUpperCase()}</small>`;
    offer(counterFrame(desk, counterPage(place, desk.keeper.label, keeper)), desk);
  },
});

/** The player's remaining daily purchases: from the server, or calculated if it sends none. */
export const allowanceOf = <Ration extends keyof Rations>(
  customer: Partial<Rations> & Customer,
  ration: Ration,
  rule: (customer: Customer, now: number) => Rations[Ration],
): Rations[Ration] => {
  const told: Partial<Rations>[Ration] = customer[ration];
  return told ?? rule(customer, customer.serverTime ?? Date.now());
};

/** Shows a message after a purchase, as the change in money is easily missed. */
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

type Purchase = () => Promise<CommandResult | undefined>;

/**
 * Gold from which on a double press buys once, and nothing more is taken until the keeper has answered. Of cheaper
 * things players want one with each press.
 */
const DEAR = 200;

/** The mark of buttons that take so much gold by other ways than `purchase`. */
export const onceIfDear = (gold: number): Markup | false => gold >= DEAR && markup` data-once="gold"`;

const pieceByPiece = inTurn<CommandResult>();

/** Buys what a button offers for `gold`. */
export async function purchase(button: HTMLElement, gold: number, buy: Purchase): Promise<CommandResult | undefined> {
  if (gold >= DEAR) return isDouble() ? undefined : busy(button, buy);
  button.classList.add('at-work');
  const reply = await pieceByPiece(buy);
  button.classList.remove('at-work');
  return reply;
}

/** Buys from a counter's stock. */
export function buyGoods(
  button: HTMLElement,
  { game, perform }: Pick<Desk, 'game' | 'perform'>,
  item: string,
  quantity = 1,
): Promise<CommandResult | undefined> {
  const { name, price = 0 } = ITEMS[item]!;
  return purchase(button, price * quantity, () => buyAloud(game, perform('buy', { item, quantity }), name, quantity));
}

/** Binds buttons that need nothing but their `data-` attributes. */
export function bindRequests(offers: HTMLElement, desk: Desk): void {
  const { game, perform } = desk;
  press(offers, '[data-action]', (button) => {
    const { goods, count } = button.dataset;
    const action = button.dataset.action as ServiceAction;
    void busy(button, () => (goods ? buyAloud(game, perform(action), goods, Number(count ?? 1)) : perform(action)));
  });
  press(offers, '[data-menu]', (button) => busy(button, () => perform('meal', { menu: button.dataset.menu })));
  press(offers, '[data-buy]', (button) => buyGoods(button, desk, button.dataset.buy!));
}

/** State of a counter that lasts for one conversation with its keeper. */
export function conversationMemory<Memory>(fresh: () => Memory): (root: HTMLElement, customer: SelfState) => Memory {
  const memories = new WeakMap<HTMLElement, { revision: number | undefined; memory: Memory }>();
  return (root, { interaction }) => {
    const revision = interaction?.revision;
    let known = memories.get(root);
    if (!known || known.revision !== revision) memories.set(root, (known = { revision, memory: fresh() }));
    return known.memory;
  };
}
