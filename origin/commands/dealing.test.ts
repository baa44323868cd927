import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { MARKET_RULES } from '../../shared/economy/player-market.ts';
import { TRADE_RULES } from '../../shared/economy/trade.ts';
import type { CommandType } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { OpenMarket } from '../../shared/types/market.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import { bulkItems } from '../../shared/items/bulk-inventory.ts';
import { RULES } from '../../shared/items/rules.ts';
import { wound } from '../simulation/fighting/wounds.ts';
import { carry, mintMany, roomForGold } from '../simulation/goods/bag.ts';
import type { Game, Player } from '../simulation/game.ts';
import { pilesOf, take } from '../simulation/goods/piles.ts';
import { keep } from '../simulation/goods/storage.ts';
import { placeOf } from '../simulation/places.ts';
import { marketOf, marketView } from '../simulation/goods/market.ts';
import { dealOf, tradeViews } from '../simulation/goods/trades.ts';
import { warp } from '../simulation/moving/travel.ts';
import { dice, startTrial, type Trial } from '../trial.ts';

const MARKET = { mapId: 'shelter', x: 25, y: 17.9 };
const HALL = { mapId: 'headquarters-inside', x: 7, y: 9 };
const FRIEND = { ...HALL, x: 8 };

function meet({ game, pass }: Trial, ...players: Player[]): void {
  players.forEach((player, i) => warp(game, player, i ? FRIEND : HALL));
  pass(100);
}

function visitMarket({ game }: Trial, player: Player): void {
  warp(game, player, MARKET);
  player.self.interaction = { id: MARKET_RULES.npcId, kind: 'service', revision: 1 };
}

const shown = (game: Game, player: Player): OpenMarket => {
  const view = marketView(game, player);
  if (!view.available) throw new Error('The market is closed');
  return view;
};

test('a sale moves the unit to the buyer, and what is left after the tax to a seller who is away', () => {
  const trial = startTrial();
  const { game, player: seller, join, ask, pass } = trial;
  const buyer = join('สมชาย');
  const [bat] = mintMany(game, ['nailedBat']) as [ItemUnit];
  carry(seller.self, [{ ...bat, locked: true, color: '#112233' }]);
  Object.assign(buyer.self, { coins: 1000, diamonds: 15 });
  const price = { price: 999, diamondPrice: 15, currency: 'mixed' };

  expect(ask('market', { action: 'list', itemId: bat.id, itemIds: [bat.id], quantity: 1, ...price }).ok).toBe(false);
  for (const one of [seller, buyer]) visitMarket(trial, one);
  expect(ask('market', { action: 'list', itemId: bat.id, itemIds: [bat.id], quantity: 1, ...price }).ok).toBe(true);
  game.players.delete(seller.id);
  const listingId = shown(game, buyer).listings[0]!.id;
  const cheap = ask('market', { action: 'buy', listingId, ...price, price: 1 }, buyer);
  expect(cheap.error).toContain('ราคาเปลี่ยนไป');

  const command = { id: 'lost-answer', action: 'buy', listingId, ...price } as const;
  expect(ask('market', command, buyer).ok).toBe(true);
  // The answer got lost, and the page asks again after the server has forgotten its usual answers.
  buyer.answers = [];
  expect(ask('market', command, buyer)).toMatchObject({ ok: true, duplicate: true });

  expect(buyer.self).toMatchObject({ coins: 1, diamonds: 0 });
  expect(buyer.self.inventory.at(-1)).toEqual({ ...bat, color: '#112233' });
  expect(marketOf(game).stalls[seller.id]).toMatchObject({ balance: 900, diamondTaxRemainder: 5000 });
  expect(seller.self.salesTaxRemainder).toBe(9000);
  expect(seller.warehouse).toMatchObject({ diamonds: 14, revision: 1 });
  expect(shown(game, buyer).lastTrades!.nailedBat).toMatchObject(price);
  pass(100);
});

test('after seven days goods and reserved money wait for their owners', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  const [vest, scrap] = mintMany(game, ['vest', 'scrap']) as [ItemUnit, ItemUnit];
  carry(player.self, [vest, scrap]);
  Object.assign(player.self, { coins: 500, diamonds: 9 });
  visitMarket(trial, player);
  const price = { price: 100, diamondPrice: 3, currency: 'mixed' };
  ask('market', { action: 'list', itemId: vest.id, itemIds: [vest.id], quantity: 1, ...price });
  ask('market', { action: 'postBuyOrder', itemType: 'scrap', quantity: 3, ...price });
  expect(player.self).toMatchObject({ coins: 200, diamonds: 0 });

  for (const list of ['listings', 'buyOrders'] as const)
    marketOf(game)[list] = marketOf(game)[list].map((row) => ({ ...row, expiresAt: game.time + 50 })) as never;
  pass(100);
  const { returns, listings, buyOrders, balance, diamondBalance } = shown(game, player);
  expect([listings, buyOrders, balance, diamondBalance]).toEqual([[], [], 300, 9]);
  expect(ask('market', { action: 'claim', listingId: returns![0]!.id }).ok).toBe(true);
  expect(ask('market', { action: 'collect', amount: 301, currency: 'coins' }).ok).toBe(false);
  player.self.coins += roomForGold(player.self) - 120;
  expect(ask('market', { action: 'collect', amount: 300, currency: 'coins' }).error).toContain('120');
  player.self.coins = 200;
  expect(ask('market', { action: 'collect', amount: 300, currency: 'coins' }).ok).toBe(true);
  expect(ask('market', { action: 'collect', amount: 9, currency: 'diamonds' }).ok).toBe(true);
  expect(player.self).toMatchObject({ coins: 500, diamonds: 0, inventory: [scrap, vest] });
  expect(player.warehouse.diamonds).toBe(9);
});

test('a buy order takes nothing broken, and no battery that was charged before', () => {
  const trial = startTrial();
  const { game, player: seller, join, ask } = trial;
  const buyer = join('สมชาย');
  const [bat, battery] = mintMany(game, ['nailedBat', 'scooterBatteryRare']) as [ItemUnit, ItemUnit];
  const worn = [
    { ...bat, broken: true },
    { ...battery, cyclesLeft: 2, chargeMs: 1000 },
  ];
  Object.assign(buyer.self, { coins: 200 });
  for (const one of [seller, buyer]) visitMarket(trial, one);
  const price = { price: 100, diamondPrice: 0, currency: 'mixed' };
  for (const { type: itemType } of worn)
    expect(ask('market', { action: 'postBuyOrder', itemType, quantity: 1, ...price }, buyer).ok).toBe(true);
  const sells = (units: readonly ItemUnit[]): boolean[] => {
    carry(seller.self, units);
    const orders = shown(game, seller).buyOrders!;
    return units.map(
      ({ id: itemId }, i) => ask('market', { action: 'fillBuyOrder', orderId: orders[i]!.id, itemId, ...price }).ok,
    );
  };
  expect(sells(worn)).toEqual([false, false]);
  expect(sells([bat, battery])).toEqual([true, true]);
});

test('what expired while the server was closed waits for its owner at once, unless only the clock was wrong', () => {
  const trial = startTrial();
  const { game, player, ask, pass, setClock } = trial;
  const [vest] = mintMany(game, ['vest']) as [ItemUnit];
  carry(player.self, [vest]);
  player.self.coins = 300;
  visitMarket(trial, player);
  const price = { price: 100, diamondPrice: 0, currency: 'mixed' };
  ask('market', { action: 'list', itemId: vest.id, itemIds: [vest.id], quantity: 1, ...price });
  ask('market', { action: 'postBuyOrder', itemType: 'scrap', quantity: 3, ...price });
  const seen = () => {
    pass(100);
    const { returns, listings, buyOrders, balance } = shown(game, player);
    return [listings.length, buyOrders!.length, returns!.length, balance];
  };
  const { listingLifetimeMs } = MARKET_RULES;
  setClock(listingLifetimeMs);
  expect(seen()).toEqual([0, 0, 1, 300]);
  setClock(-listingLifetimeMs);
  expect(seen()).toEqual([1, 3, 0, 0]);
  setClock(listingLifetimeMs);
  pass(100);
  expect(ask('market', { action: 'claim', listingId: shown(game, player).returns![0]!.id }).ok).toBe(true);
  expect(seen()).toEqual([0, 0, 0, 300]);
  expect(player.self.inventory).toEqual([vest]);
});

test('a trade needs both to lock, look again and confirm the very same offers', () => {
  const trial = startTrial();
  const { game, player: one, join, ask, pass } = trial;
  const other = join('สมชาย');
  const [bat, cap] = mintMany(game, ['nailedBat', 'cap']) as [ItemUnit, ItemUnit];
  carry(one.self, [bat, cap]);
  other.warehouse.coins = 1000;
  const step = (who: Player, type: string, fields = {}): string | undefined => {
    const deal = dealOf(game, who);
    return ask(type as CommandType, { tradeId: deal?.id, revision: deal?.revision, ...fields }, who).error;
  };

  meet(trial, one, other);
  expect(step(one, 'tradeInvite', { target: other.id })).toBeUndefined();
  expect(step(one, 'tradeAccept')).toBeDefined();
  expect(step(other, 'tradeAccept')).toBeUndefined();
  expect(step(one, 'tradeLock')).toBe('ยังไม่มีใครเสนอของหรือทอง');
  step(one, 'tradeOffer', { itemIds: [bat.id], coins: 0 });
  const seen = dealOf(game, one)!.revision;
  step(other, 'tradeOffer', { itemIds: [], coins: 1000 });
  expect(step(one, 'tradeLock', { revision: seen })).toContain('ข้อเสนอเปลี่ยนไป');
  for (const who of [one, other]) expect(step(who, 'tradeLock')).toBeUndefined();
  expect(step(one, 'tradeConfirm')).toContain('ให้ครบเวลา');

  // Wearing the bat for a moment takes it off the table, which also undoes both locks.
  one.self.equipment = { weapon: bat.id };
  pass(TRADE_RULES.reviewDelay);
  one.self.equipment = {};
  expect(tradeViews(game, one).trade).toMatchObject({
    phase: 'editing',
    participants: [{ items: [], locked: false }, {}],
  });
  step(one, 'tradeOffer', { itemIds: [bat.id], coins: 0 });
  for (const who of [one, other]) step(who, 'tradeLock');
  pass(TRADE_RULES.reviewDelay);
  for (const who of [one, other]) expect(step(who, 'tradeConfirm')).toBeUndefined();
  expect([one.self.inventory, one.warehouse.coins]).toEqual([[cap], 900]);
  expect([other.warehouse.items, other.warehouse.coins]).toEqual([[bat], 0]);
  const { trade, tradeHistory } = tradeViews(game, other);
  expect(trade).toBeUndefined();
  expect(tradeHistory).toMatchObject([{ players: [{ received: 900, tax: 100 }, {}] }]);

  pass(TRADE_RULES.inviteCooldown);
  step(one, 'tradeInvite', { target: other.id });
  warp(game, one, MARKET);
  pass(100);
  expect(dealOf(game, other)).toBeUndefined();

  meet(trial, one, other);
  pass(TRADE_RULES.inviteCooldown);
  expect(step(one, 'tradeInvite', { target: other.id })).toBeUndefined();
  game.players.delete(other.id);
  pass(100);
  expect(other.self.messages.at(-1)!.text, 'also for whoever loads the page anew').toContain('ไม่ได้อยู่ด้วยกัน');
});

type Fields = Record<string, any>;

test('however two players trade, buy and store at once, nothing is lost and nothing made', () => {
  const luck = dice(21);
  const trial = startTrial(dice(22));
  const { game, join, ask, pass } = trial;
  const players = [trial.player, join('สมชาย')];
  const pick = <T>(list: readonly T[]): T => list[Math.floor(luck() * list.length)]!;
  const upTo = (most: number): number => Math.floor(luck() * (most + 1));

  for (const { self, warehouse } of players) {
    carry(self, mintMany(game, ['nailedBat', 'vest', 'cap', 'scrap', 'scrap', 'scrap', 'scrap', 'bandage', 'bandage']));
    Object.assign(self, { coins: 3000, diamonds: 300 });
    Object.assign(warehouse, { coins: 3000, diamonds: 300, capacity: 100_000 });
  }

  const stalls = () => Object.values(marketOf(game).stalls);
  const sum = (rows: readonly (number | undefined)[]): number => rows.reduce<number>((all, row) => all + (row ?? 0), 0);
  const units = (): string[] =>
    [
      ...players.flatMap(({ self, warehouse }) => [...self.inventory, ...warehouse.items]),
      ...marketOf(game).listings.map(({ item }) => item),
      ...stalls().flatMap(({ returns }) => returns.map(({ item }) => item)),
    ]
      .map(({ id, type }) => `${id} ${type}`)
      .sort();
  /** All gold times 10,000: the tax is reckoned in fractions of a coin, and the rest is carried to the next sale. */
  const gold = (): number =>
    sum(players.flatMap(({ self, warehouse }) => [self.coins, warehouse.coins])) * 10_000 +
    sum([...stalls().map(({ balance }) => balance), ...marketOf(game).buyOrders.map(({ price }) => price)]) * 10_000 -
    sum(players.map(({ self }) => self.salesTaxRemainder));
  const diamonds = (): number =>
    sum(players.flatMap(({ self, warehouse }) => [self.diamonds, warehouse.diamonds])) * 10_000 +
    sum([
      ...stalls().map((stall) => stall.diamondBalance),
      ...marketOf(game).buyOrders.map((order) => order.diamondPrice),
    ]) *
      10_000 -
    sum(stalls().map(({ diamondTaxRemainder }) => diamondTaxRemainder));
  const taxed = { gold: 0, diamonds: 0 };
  const count = () => [
    units(),
    gold() + taxed.gold * TRADE_RULES.taxBps,
    diamonds() + taxed.diamonds * TRADE_RULES.taxBps,
  ];

  const atMarket = ({ id, self }: Player): Fields => {
    const { listings, buyOrders } = marketOf(game);
    const { returns = [], balance = 0, diamondBalance = 0 } = marketOf(game).stalls[id] ?? {};
    const alike = self.inventory.filter(({ type }) => type === pick(['scrap', 'scrap', 'bandage', 'nailedBat']));
    const itemIds = alike.slice(0, 1 + upTo(2)).map((unit) => unit.id);
    const price = { price: upTo(300), diamondPrice: upTo(20), currency: 'mixed' };
    const [listing, order] = [pick(listings), pick(buyOrders)];
    return pick<Fields>([
      { action: 'list', itemId: itemIds[0], itemIds, quantity: itemIds.length, ...price },
      { action: 'buy', ...listing, listingId: listing?.id },
      { action: 'buy', ...listing, listingId: listing?.id },
      { action: 'cancel', listingId: listing?.id },
      { action: 'postBuyOrder', itemType: pick(['scrap', 'vest', 'bandage']), quantity: 1 + upTo(3), ...price },
      { action: 'cancelBuyOrder', orderId: order?.id },
      {
        action: 'fillBuyOrder',
        ...order,
        orderId: order?.id,
        itemId: self.inventory.find(({ type }) => type === order?.itemType)?.id,
      },
      { action: 'claim', listingId: pick(returns)?.id },
      { action: 'collect', amount: upTo(balance) || diamondBalance, currency: pick(['coins', 'diamonds']) },
    ]);
  };
  const atWarehouse = ({ self, warehouse }: Player): Fields => ({
    revision: warehouse.revision,
    ...pick<Fields>([
      { action: 'depositAll' },
      { action: 'withdraw', itemIds: [pick(warehouse.items)?.id, pick(warehouse.items)?.id] },
      { action: pick(['depositGold', 'withdrawGold']), amount: upTo(500) },
      { action: pick(['depositDiamonds', 'withdrawDiamonds']), amount: upTo(50) },
      { action: 'deposit', itemIds: [pick(self.inventory)?.id] },
    ]),
  });
  const inTrade = (one: Player): [type: string, fields: Fields] => {
    const deal = dealOf(game, one);
    const fields = { tradeId: deal?.id, revision: deal?.revision, target: players.find((other) => other !== one)!.id };
    const itemIds = one.self.inventory.filter(() => luck() < 0.3).map(({ id }) => id);
    const phases = {
      invited: ['tradeAccept'],
      editing: ['tradeOffer', 'tradeLock', 'tradeLock', 'tradeUnlock'],
      review: ['tradeConfirm'],
    };
    const type = luck() < 0.97 ? pick(deal ? phases[deal.phase] : ['tradeInvite']) : 'tradeCancel';
    return [type, { ...fields, itemIds, coins: upTo(one.warehouse.coins) }];
  };

  const before = count();
  const done: Record<string, number> = {};
  const asked: [Fields, Player][] = [];
  for (let i = 0; i < 15_000; i += 1) {
    if (i % 200 === 0) {
      if (luck() < 0.5) meet(trial, ...players);
      else for (const one of players) visitMarket(trial, one);
    }
    const one = pick(players);
    const home = one.self.mapId === MARKET.mapId;
    one.self.interaction = { id: home ? MARKET_RULES.npcId : 'warehouse', kind: 'service', revision: 1 };
    const chance = luck();
    const [type, fields] = home
      ? (['market', atMarket(one)] as const)
      : chance < 0.2
        ? (['warehouse', atWarehouse(one)] as const)
        : inTrade(one);
    if (luck() < 0.03) fields[pick(Object.keys(fields))] = pick([undefined, null, -1, 0.5, '__proto__', [], {}]);
    const id = `deal-${i}`;
    const deal = dealOf(game, one);
    const result = ask(type as CommandType, { ...fields, id }, one);
    expect(result.error, `${type} ${JSON.stringify(fields)}`).not.toBe('ทำรายการไม่สำเร็จ กรุณาลองอีกครั้ง');
    if (result.ok) {
      const deed = type === 'market' ? fields.action : type;
      const traded = type === 'tradeConfirm' && !dealOf(game, one);
      done[traded ? 'traded' : deed] = (done[traded ? 'traded' : deed] ?? 0) + 1;
      if (deed === 'buy' || deed === 'fillBuyOrder') {
        taxed.gold += fields.price;
        taxed.diamonds += fields.diamondPrice;
      }
      if (traded) taxed.gold += sum(deal!.sides.map(({ coins }) => coins));
      if (type === 'market') asked.push([{ ...fields, id }, one]);
    }
    // Some commands are sent again, days pass, and now and then the server restarts from its file.
    if (luck() < 0.05 && asked.length) ask('market', ...pick(asked.slice(-50)));
    if (luck() < 0.1) pass(pick([100, 1000, TRADE_RULES.reviewDelay]));
    if (luck() < 0.005) game.city = JSON.parse(JSON.stringify(game.city));
    if (luck() < 0.002) {
      const { listings, buyOrders } = marketOf(game);
      marketOf(game).listings = listings.map((row) => ({ ...row, expiresAt: game.time }));
      marketOf(game).buyOrders = buyOrders.map((row) => ({ ...row, expiresAt: game.time }));
    }
    if (i % 10 === 0 || result.ok) expect(count(), `${type} ${JSON.stringify(fields)}`).toEqual(before);
  }
  const deeds = 'list buy cancel postBuyOrder cancelBuyOrder fillBuyOrder claim collect traded tradeCancel warehouse';
  for (const deed of deeds.split(' ')) expect(done[deed] ?? 0, deed).toBeGreaterThan(20);
}, 120_000);

test('a larger warehouse is not paid with what somebody waits for', () => {
  const { game, player, ask } = startTrial();
  const { self, warehouse } = player;
  warp(game, player, HALL);
  Object.assign(self, { coins: 200, interaction: { id: 'warehouse', kind: 'service', revision: 1 } });
  self.skills.combat = LEVEL_XP[1]!;
  const [errand, ...scrap] = mintMany(game, Array<string>(11).fill('scrap')) as [ItemUnit, ...ItemUnit[]];
  const grow = (): boolean =>
    ask('warehouse', { revision: warehouse.revision, action: 'upgrade', currency: 'coins' }).ok;
  carry(self, [{ ...errand, questOwner: 'medic' }, ...scrap.slice(1)]);
  expect(grow()).toBe(false);
  carry(self, [{ ...errand, questOwner: 'medic' }, ...scrap]);
  expect(grow()).toBe(true);
  expect(self.inventory.map(({ id }) => id)).toEqual([errand.id]);
});

test('what is won with Premium sells for more, also for a friend without it, and out of their warehouse', () => {
  const earned = [0, Infinity].map((premiumUntil) => {
    const trial = startTrial();
    const { game, player: hunter, join, ask, pass } = trial;
    const friend = join('สมชาย');
    const { self, warehouse } = friend;
    warehouse.capacity = 1e6;
    hunter.self.premiumUntil = Math.min(premiumUntil, Number.MAX_SAFE_INTEGER);
    for (const who of [hunter, friend]) warp(game, who, { mapId: 'street', x: 15, y: 9 });
    const place = placeOf(game, hunter.self);
    for (const foe of place.enemies.slice(0, 20)) wound(game, place, foe, 1e6, hunter);
    pass(RULES.lootLock);
    for (const pile of [...pilesOf(game)]) {
      Object.assign(self, { x: pile.x, y: pile.y, inventory: [], hp: self.maxHp });
      take(game, friend, pile, pile.items, false);
      keep(warehouse, [...warehouse.items, ...self.inventory]);
    }
    warp(
      game,
      friend,
      OBJECTS.find(({ id }) => id === 'shop')!,
    );
    const itemIds = bulkItems({ inventory: warehouse.items }, true).map(({ id }) => id);
    const sale = {
      target: 'shop',
      action: 'sell',
      source: 'warehouse',
      warehouseRevision: warehouse.revision,
      itemIds,
    } as const;
    expect(ask('service', sale, friend).error).toBeUndefined();
    return [itemIds.length, warehouse.coins] as const;
  });
  const [[units, usual], [same, more]] = earned as [readonly [number, number], readonly [number, number]];
  expect(same).toBe(units);
  expect(more / usual).toBeGreaterThan(1.05);
  expect(more / usual).toBeLessThanOrEqual(1.1);
});
