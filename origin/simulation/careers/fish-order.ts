import {
  FISH_ORDERS,
  SURVIVOR_PROGRESS_RULES,
  survivorDay,
  type FishOrder,
} from '../../../shared/careers/survivor-progress.ts';
import { salesTaxBps, tradeTax } from '../../../shared/economy/trade.ts';
import { FISH_CATALOG, type FishGroup } from '../../../shared/items/fishing.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Game, Player } from '../game.ts';
import { careerOf } from './career.ts';

export interface OpenOrder {
  order: FishOrder;
  /** Orders that the player may still deliver today. */
  remaining: number;
  /** The fish that would be sold, least valuable first. */
  fish: ItemUnit[];
  held: Partial<Record<FishGroup, number>>;
  deliverable: boolean;
  /** The price before tax; while fish are missing, the least that it can be. */
  gross: number;
  net: number;
  /** Fraction of a coin that the tax carries over to the next sale. */
  remainder: number;
}

const { fishOrderDailyLimit, fishOrderBonusGold } = SURVIVOR_PROGRESS_RULES;

export function deliveredToday(game: Game, player: Player): number {
  const { day, delivered } = careerOf(player).fishOrders;
  return day === survivorDay(game.time) ? delivered : 0;
}

/** The keeper's current order, and what the player's fish would bring. It changes every day. */
export function fishOrder(game: Game, player: Player): OpenOrder {
  const { self } = player;
  const delivered = deliveredToday(game, player);
  const order = FISH_ORDERS[(survivorDay(game.time) + delivered) % FISH_ORDERS.length]!;
  const worth = ({ type }: ItemUnit): number => own(FISH_CATALOG, type)?.price ?? 0;
  const caught = (group: FishGroup): ItemUnit[] =>
    self.inventory
      .filter(({ type, locked }) => !locked && own(FISH_CATALOG, type)?.group === group)
      .sort((a, b) => worth(a) - worth(b));
  const fish = order.requirements.flatMap(({ group, count }) => caught(group).slice(0, count));
  const wanted = order.requirements.reduce((sum, { count }) => sum + count, 0);
  const missing = order.requirements.map(({ group, count }) => {
    const prices = Object.values(FISH_CATALOG).flatMap((row) => (row.group === group ? row.price : []));
    return Math.max(0, count - caught(group).length) * Math.min(...prices);
  });
  const gross = [...fish.map(worth), ...missing].reduce((sum, price) => sum + price, fishOrderBonusGold);
  const { net, remainder } = tradeTax(gross, salesTaxBps(self, game.time), self.salesTaxRemainder);
  const remaining = Math.max(0, fishOrderDailyLimit - delivered);
  return {
    order,
    remaining,
    fish,
    held: Object.fromEntries(order.requirements.map(({ group }) => [group, caught(group).length])),
    deliverable: fish.length === wanted && remaining > 0,
    gross,
    net,
    remainder,
  };
}
