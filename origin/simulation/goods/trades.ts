import { storageCapacity } from '../../../shared/economy/skill-xp.ts';
import { mayTrade } from '../../../shared/items/parting.ts';
import { salesTaxBps, TRADE_RULES, tradeTax, TRADING_HALL } from '../../../shared/economy/trade.ts';
import { WAREHOUSE } from '../../../shared/economy/warehouse.ts';
import { inventoryWeight } from '../../../shared/items/inventory.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { TradeRecord, TradeSession } from '../../../shared/types/trade.ts';
import { distance, sameMap } from '../../../shared/world/world.ts';
import { remove, weightOf } from './bag.ts';
import { newId, type Game, type Player } from '../game.ts';
import { handOver, listOf } from './market.ts';
import { inSight } from '../moving/steps.ts';
import { holderOf, keep, noteChange, warehouseOf } from './storage.ts';
import { tell } from '../tell.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** One player's offer. The things stay in the bag and the warehouse until both have confirmed. */
export interface Side {
  id: string;
  items: readonly ItemUnit[];
  coins: number;
  locked: boolean;
  confirmed: boolean;
  /** The tax rate that the offers were shown with. */
  taxBps: number;
}

/** A trade between two players. */
export interface Deal {
  id: string;
  revision: number;
  phase: TradeSession['phase'];
  /** Whoever invited comes first. */
  sides: [Side, Side];
  expiresAt: number;
  reviewUntil?: number;
  messages: readonly { name: string; text: string }[];
}

const REMEMBERED = 20;

const dealsOf = (game: Game): Deal[] => (game.city.deals ??= []);
const recordsOf = ({ city }: Game): Record<string, readonly TradeRecord[]> => (city.tradeHistory ??= {});

export const dealOf = (game: Game, { id }: Player): Deal | undefined =>
  dealsOf(game).find(({ sides }) => sides.some((side) => side.id === id));

/** The player's own side, then the other one. */
export const sidesFor = ({ sides: [one, other] }: Deal, { id }: Player): [mine: Side, theirs: Side] =>
  one.id === id ? [one, other] : [other, one];

/** Whether two players can trade: alive, in the hall, close together and with no wall between. */
export function together({ self: a }: Player, { self: b }: Player): boolean {
  const there = a.mapId === TRADING_HALL && sameMap(a, b) && !a.dead && !b.dead;
  return there && distance(a, b) <= TRADE_RULES.range && inSight(a.mapId, a, b);
}

export function invite(game: Game, inviter: Player, guest: Player): void {
  const now = game.clock();
  const side = ({ id, self }: Player): Side => ({
    id,
    items: listOf<ItemUnit>([]),
    coins: 0,
    locked: false,
    confirmed: false,
    taxBps: salesTaxBps(self, now),
  });
  dealsOf(game).push({
    id: newId(game),
    revision: 1,
    phase: 'invited',
    sides: [side(inviter), side(guest)],
    expiresAt: now + TRADE_RULES.inviteTimeout,
    messages: [],
  });
}

/** Ends a trade and tells both why; a player whose page is away reads it later. */
export function close(game: Game, deal: Deal, words: string): void {
  game.city.deals = dealsOf(game).filter((other) => other !== deal);
  for (const { id } of deal.sides) {
    const player = game.everybody[id];
    if (player) tell(game, player, words);
  }
}

/** Undoes locks and confirmations after an offer has changed. */
export function reopen(deal: Deal): void {
  deal.revision += 1;
  unlock(deal, deal.sides);
}

export function unlock(deal: Deal, sides: readonly Side[]): void {
  for (const side of sides) side.locked = false;
  for (const side of deal.sides) side.confirmed = false;
  deal.phase = 'editing';
  delete deal.reviewUntil;
}

interface Party {
  side: Side;
  player: Player;
}

function partiesOf(game: Game, { sides }: Deal): [Party, Party] | undefined {
  const [one, other] = sides.map((side) => ({ side, player: game.players.get(side.id) }));
  return one?.player && other?.player ? ([one, other] as [Party, Party]) : undefined;
}

/** Ends or updates trades when players walk away, use up what they offered, or lose their membership. */
export function liveTrades(game: Game): void {
  for (const deal of dealsOf(game)) {
    const parties = partiesOf(game, deal);
    if (!deal.id.startsWith(game.run)) close(game, deal, 'เซิร์ฟเวอร์เปิดใหม่ การเทรดจบโดยไม่มีอะไรย้าย');
    else if (deal.expiresAt <= game.time) close(game, deal, 'หมดเวลาเทรดแล้ว ไม่มีอะไรย้าย');
    else if (!parties || !together(parties[0].player, parties[1].player))
      close(game, deal, 'ยกเลิกเทรดแล้ว เพราะคู่เทรดไม่ได้อยู่ด้วยกัน');
    else refresh(game, deal, parties);
  }
}

/** Removes things that can't be given any more, and applies today's tax. Both must lock a changed deal again. */
function refresh(game: Game, deal: Deal, parties: readonly Party[]): void {
  let changed = false;
  for (const { side, player } of parties) {
    const { self } = player;
    const items = listOf(side.items.filter((unit) => self.inventory.includes(unit) && mayTrade(self, unit)));
    const coins = Math.min(side.coins, warehouseOf(player).coins);
    const taxBps = salesTaxBps(player.self, game.clock());
    if (items.length === side.items.length && coins === side.coins && taxBps === side.taxBps) continue;
    assign(side, { items, coins, taxBps });
    changed = true;
  }
  if (changed && deal.phase !== 'invited') reopen(deal);
}

const taxed = ({ side, player }: Party, other: Side) =>
  tradeTax(other.coins, side.taxBps, player.self.salesTaxRemainder);

/** Why the offers can't be exchanged, if so. */
function obstacle(game: Game, parties: readonly [Party, Party]): string | undefined {
  const [one, other] = parties;
  if (parties.every(({ side }) => !side.items.length && !side.coins)) return 'ยังไม่มีใครเสนอของหรือทอง';
  for (const [{ player }, { side }] of [
    [one, other],
    [other, one],
  ] as const) {
    const { items } = warehouseOf(player);
    const room = storageCapacity(holderOf(player), game.clock()) - weightOf(items);
    if (inventoryWeight(side.items) > room || items.length + side.items.length > WAREHOUSE.maxUnits)
      return `คลังของ ${asWritten(player.self.name)} ไม่พอรับของ`;
  }
  return undefined;
}

/** The current state of a trade, and why it can't be completed; undefined if a player has left. */
export function examine(game: Game, deal: Deal): { parties: [Party, Party]; error?: string } | undefined {
  const parties = partiesOf(game, deal);
  if (!parties) return undefined;
  refresh(game, deal, parties);
  return { parties, error: obstacle(game, parties) };
}

/** Exchanges what both have confirmed. Everything is calculated first, so that nothing can fail halfway. */
export function exchange(game: Game, deal: Deal, parties: readonly [Party, Party]): void {
  const now = game.clock();
  const [one, other] = parties;
  const moves = [
    { ...one, from: other.side },
    { ...other, from: one.side },
  ].map(({ side, player, from }) => {
    const store = warehouseOf(player);
    const { net, fee, remainder } = taxed({ side, player }, from);
    const items = [...store.items, ...from.items.map(handOver)];
    return { side, player, from, store, net, fee, remainder, items, coins: store.coins - side.coins + net };
  });
  for (const { side, player, from, store, net, remainder, items, coins } of moves) {
    remove(
      player.self,
      side.items.map(({ id }) => id),
    );
    keep(store, items);
    store.coins = coins;
    player.self.salesTaxRemainder = remainder;
    noteChange(store, 'trade', now, { itemIds: from.items.map(({ id }) => id), amount: net });
  }
  const record: TradeRecord = {
    id: deal.id,
    at: now,
    players: moves.map(({ side, player, net, fee }) => ({
      id: player.id,
      name: player.self.name,
      paid: side.coins,
      received: net,
      tax: fee,
      gave: side.items,
    })),
  };
  const records = recordsOf(game);
  for (const { id } of deal.sides) records[id] = listOf([record, ...(records[id] ?? [])].slice(0, REMEMBERED));
  close(game, deal, 'เทรดสำเร็จ ของและทองเข้าคลังแล้ว');
}

const NO_RECORDS = listOf<TradeRecord>([]);

/** The trade as the player's page sees it. */
export function tradeViews(game: Game, player: Player): { trade?: TradeSession; tradeHistory: readonly TradeRecord[] } {
  const tradeHistory = recordsOf(game)[player.id] ?? NO_RECORDS;
  const deal = dealOf(game, player);
  const parties = deal && partiesOf(game, deal);
  if (!parties) return { tradeHistory };
  const { sides, ...rest } = deal;
  const [one, other] = parties;
  const participant = (party: Party, theirs: Side): TradeSession['participants'][number] => {
    const { net, fee } = taxed(party, theirs);
    return { ...party.side, name: party.player.self.name, receiving: { net, fee } };
  };
  return {
    tradeHistory,
    trade: {
      ...rest,
      inviter: sides[0].id,
      participants: [participant(one, other.side), participant(other, one.side)],
      validationError: obstacle(game, parties),
    },
  };
}
