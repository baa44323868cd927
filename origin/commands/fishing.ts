import { MOST_AT_ONCE } from '../../shared/economy/amount.ts';
import { FISH_CATALOG, FISHING_ITEMS, FISHING_KEEPER, FISHING_SPOTS } from '../../shared/items/fishing.ts';
import { maySellFish } from '../../shared/items/parting.ts';
import { own } from '../../shared/kit/own.ts';
import type { WorldObject } from '../../shared/types/world.ts';
import type { ActionOf, CommandResult } from '../../shared/types/commands.ts';
import { hasRoomFor, mint, pay, receive, remove, roomForGold } from '../simulation/goods/bag.ts';
import { packUp, sitDownToFish } from '../simulation/town/fishing.ts';
import {
  BAG_FULL,
  HELD,
  NO_GOLD,
  refuse,
  type Game,
  type Handler,
  type Handlers,
  type Player,
} from '../simulation/game.ts';
import { rankDeed } from '../simulation/social/rankings.ts';
import { tell, tellPickup } from '../simulation/tell.ts';
import { isBeside } from '../simulation/moving/steps.ts';

const isAt = ({ self }: Player, place: Readonly<WorldObject>): boolean =>
  self.interaction?.id === place.id && self.mapId === place.mapId && isBeside(self, place);

function fish(game: Game, player: Player, useBait: boolean): CommandResult | undefined {
  const spot = FISHING_SPOTS.find((place) => isAt(player, place));
  return spot ? sitDownToFish(game, player, useBait, spot) : refuse('เดินไปที่จุดตกปลาก่อน');
}

/** The fishing keeper's shop, and fishing itself. */
const ACTIONS: Readonly<Record<ActionOf<'fishing'>, Handler<'fishing'>>> = {
  buy: (game, player, { itemType, quantity: count = 0 }) => {
    const { self } = player;
    const type = String(itemType);
    const isRod = type === 'fishingRod';
    if (!isAt(player, FISHING_KEEPER)) return refuse('เดินมาคุยกับลุงชื่นก่อน');
    if (!isRod && type !== 'fishingBait') return refuse('ร้านนี้ไม่ขายของชิ้นนี้');
    if (self.paymentHold) return refuse(HELD);
    if (!Number.isInteger(count) || count < 1 || count > (isRod ? 1 : MOST_AT_ONCE)) return refuse('จำนวนไม่ถูกต้อง');
    if (isRod && self.inventory.some((unit) => unit.type === type)) return refuse('มีเบ็ดแล้ว');
    const units = Array.from({ length: count }, () => mint(game, type));
    const price = FISHING_ITEMS[type]!.price! * count;
    if (!hasRoomFor(self, units, price)) return refuse(BAG_FULL);
    if (!pay(self, price)) return refuse(NO_GOLD);
    receive(self, units);
    tellPickup(game, player, units);
  },

  sell: (game, player) => {
    const { self } = player;
    if (!isAt(player, FISHING_KEEPER)) return refuse('เดินมาคุยกับลุงชื่นก่อน');
    if (self.paymentHold) return refuse(HELD);
    const fish = self.inventory.filter((unit) => maySellFish(self, unit));
    const worth = fish.reduce((sum, { type }) => sum + FISH_CATALOG[type]!.price, 0);
    if (!fish.length) return refuse('ไม่มีปลาให้ขาย');
    if (roomForGold(self) < worth) return refuse('แบกทองเพิ่มไม่ไหว');
    remove(
      self,
      fish.map(({ id }) => id),
    );
    self.coins += worth;
    rankDeed(game, player, 'gold', worth);
    tell(game, player, `ขายปลา ${fish.length} ตัว ได้ ${worth} เหรียญ`, 'good');
  },

  /** Using the rod from the bag fishes without bait. */
  use: (game, player) => fish(game, player, false),

  cast: (game, player, { useBait }) => fish(game, player, useBait === true),

  cancel: (_game, player) => packUp(player),
};

export const fishing = {
  fishing: (game, player, command) => {
    const act = own(ACTIONS, command.action);
    return act ? act(game, player, command) : refuse('ไม่รู้จักคำสั่งนี้');
  },
} satisfies Partial<Handlers>;
