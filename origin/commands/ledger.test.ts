import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { WORKSHOP_STONES, WORKSHOP_WARD } from '../../shared/crafting/workshop-supplier.ts';
import { CASH_WARD } from '../../shared/economy/cash-shop.ts';
import { npcSalePrice } from '../../shared/economy/npc-sale-price.ts';
import { WAREHOUSE, warehouseUpgrade } from '../../shared/economy/warehouse.ts';
import { ECONOMY, FASHIONS, RECIPES, SHOP_STOCK } from '../../shared/items/customization.ts';
import { enhancementRecipe } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { CommandType } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import { carry, mint, mintMany } from '../simulation/goods/bag.ts';
import type { Game, Player } from '../simulation/game.ts';
import { pilesOf } from '../simulation/goods/piles.ts';
import { warp } from '../simulation/moving/travel.ts';
import { dice, startTrial } from '../trial.ts';

const COMMANDS = 100_000;

/** Everything that all players own, wherever it lies. */
interface Holdings {
  lists: readonly (readonly ItemUnit[])[];
  gold: number;
  diamonds: number;
}

function count(game: Game, players: readonly Player[]): Holdings {
  const piles = pilesOf(game);
  const purses = players.flatMap(({ self, warehouse }) => [self, warehouse]);
  return {
    lists: [
      ...players.flatMap(({ self, warehouse }) => [self.inventory, warehouse.items]),
      ...piles.map(({ items }) => items),
    ],
    gold: [...purses, ...piles].reduce((sum, { coins }) => sum + (coins ?? 0), 0),
    diamonds: purses.reduce((sum, { diamonds }) => sum + (diamonds ?? 0), 0),
  };
}

interface Change {
  lost: ItemUnit[];
  won: ItemUnit[];
  gold: number;
  diamonds: number;
}

function compare(before: Holdings, after: Holdings): Change {
  const [earlier, later] = [new Set(before.lists), new Set(after.lists)];
  const units = ({ lists }: Holdings): Map<string, ItemUnit> => {
    const moved = lists.filter((list) => !earlier.has(list) || !later.has(list)).flat();
    const byId = new Map(moved.map((unit) => [unit.id, unit]));
    if (byId.size !== moved.length) throw new Error('A unit is there twice');
    return byId;
  };
  const [old, now] = [units(before), units(after)];
  return {
    lost: [...old.values()].filter(({ id }) => !now.has(id)),
    won: [...now.values()].filter(({ id }) => !old.has(id)),
    gold: after.gold - before.gold,
    diamonds: after.diamonds - before.diamonds,
  };
}

const tally = (units: readonly ItemUnit[]): Record<string, number> => {
  const counts: Record<string, number> = {};
  for (const { type } of units) counts[type] = (counts[type] ?? 0) + 1;
  return counts;
};
const worth = (units: readonly ItemUnit[]): number =>
  units.reduce((sum, unit) => sum + npcSalePrice(ITEMS[unit.type], unit), 0);

type Fields = Record<string, any>;

/** What each command may create or destroy, by the game's tables alone. */
const RULES: Record<string, (fields: Fields, change: Change, units: Map<string, ItemUnit>, capacity?: number) => void> =
  {
    dye: (_, { lost, won, gold }) => expect([lost, won, gold]).toEqual([[], [], -ECONOMY.dye]),
    buy: ({ item, quantity = 1 }, { lost, won, gold }) => {
      expect([lost, tally(won), gold]).toEqual([[], { [item]: quantity }, -ITEMS[item]!.price! * quantity]);
    },
    sell: ({ itemIds }, { lost, won, gold }) => {
      expect([won, lost.map(({ id }) => id).sort()]).toEqual([[], [...itemIds].sort()]);
      expect(gold).toBeGreaterThanOrEqual(Math.floor(worth(lost) * 0.9));
      expect(gold).toBeLessThanOrEqual(worth(lost));
    },
    fashion: ({ item }, { lost, won, gold }) => expect([lost, won, gold]).toEqual([[], [], -FASHIONS[item]!.price]),
    craft: ({ recipe }, { lost, won, gold }) => {
      const { materials, fee, output, outputCount = 1 } = RECIPES[recipe]!;
      expect([tally(lost), gold]).toEqual([materials, 0 - fee]);
      if (won.length) expect(tally(won)).toEqual({ [output]: outputCount });
    },
    enhance: ({ itemId, protectionId }, { lost, won, gold }, units) => {
      const item = units.get(itemId)!;
      const { materials, fee } = enhancementRecipe(item, ITEMS[item.type])!;
      expect([won, gold]).toEqual([[], 0 - fee]);
      expect(tally(lost)).toEqual({ ...materials, ...(protectionId && { enhanceWard: 1 }) });
    },
    repair: ({ materialId }, { lost, won, gold }) =>
      expect([lost[0]!.id, lost.length, won, gold]).toEqual([materialId, 1, [], 0]),
    salvage: ({ itemIds }, { lost, won, gold }) => {
      expect([lost.length, gold]).toEqual([itemIds.length, 0]);
      expect(won.length).toBeGreaterThanOrEqual(lost.length);
      expect(won.length).toBeLessThanOrEqual(2 * lost.length);
      expect(worth(won)).toBeLessThanOrEqual(Math.max(worth(lost), 0));
    },
    buyEnhanceStone: (_, { won, gold }) =>
      expect([won.length, gold]).toEqual([1, -WORKSHOP_STONES.buyEnhanceStone.gold]),
    buyWard: ({ target }, { won, gold, diamonds }) =>
      expect([won.length, gold, diamonds]).toEqual([
        1,
        ...(target === 'workshop-supplier' ? [-WORKSHOP_WARD.gold, 0] : [0, -CASH_WARD.diamonds]),
      ]),
    takeaway: (_, { lost, won }) => expect([tally(lost), tally(won)]).toEqual([{ scrap: 1 }, { food: 1 }]),
    exchangeGold: (_, { gold, diamonds }) => expect([gold, diamonds]).toEqual([100, -10]),
    upgrade: ({ currency }, { lost, won, gold, diamonds }, _, capacity) => {
      const { earned, diamonds: price } = warehouseUpgrade(capacity!)!;
      const paid = currency === 'diamonds' ? [{}, 0, -price] : [{ scrap: earned!.scrap }, -earned!.coins, 0];
      expect([tally(lost), gold === 0 ? 0 : gold, diamonds === 0 ? 0 : diamonds, won]).toEqual([...paid, []]);
    },
  };
/** All other commands only move things. */
const nothing = (_: Fields, { lost, won, gold, diamonds }: Change): void => {
  if (lost.length || won.length || gold || diamonds) throw new Error('Something came or went');
};

const GARBAGE = [undefined, null, '', '__proto__', 'constructor', -1, 0.5, NaN, 1e308, [], {}, ['__proto__'], true];

/** Commands that make sense at each counter. */
const DEALINGS = {
  shop: 'buy sell fashion',
  pharmacy: 'buy sell',
  workshop: 'craft',
  enhancer: 'enhance repair',
  'salvage-mechanic': 'salvage',
  'workshop-supplier': 'buyEnhanceStone buyWard',
  'duke-merchant': 'buyWard exchangeGold',
  restaurant: 'takeaway',
  warehouse: 'deposit withdraw depositAll depositGold withdrawGold depositDiamonds withdrawDiamonds upgrade',
};
const SERVICES = Object.values(DEALINGS).slice(0, -1).join(' ').split(' ');

test(`over ${COMMANDS.toLocaleString('en')} random commands no unit and no gold comes or goes but by the rules`, () => {
  const luck = dice(7);
  const { game, player, join, ask, pass } = startTrial(dice(8));
  const players = [player, join('เพื่อน')];
  const pick = <T>(list: readonly T[]): T => list[Math.floor(luck() * list.length)]!;
  const recipes = Object.keys(RECIPES).filter((id) => !RECIPES[id]!.shop);
  const gear = ['crowbar', 'vest', 'boots', 'nailedBat', 'cap'];

  const materials = new Set(recipes.flatMap((id) => Object.keys(RECIPES[id]!.materials)));
  const stock = [...materials].flatMap((type) => Array<string>(12).fill(type));
  const stores = (): object => ({
    items: Object.freeze(mintMany(game, [...stock, ...Array<string>(300).fill('scrap')])),
    coins: 1_000_000,
    diamonds: 5000,
    capacity: 10_000 * (1 + Math.floor(luck() * 30)),
  });
  const bag = (): ItemUnit[] => [
    ...mintMany(game, [...gear, 'crowbar', 'scrap', 'scrap', 'bandage', 'food', 'enhanceWard']),
    { ...mint(game, 'crowbar'), broken: true },
  ];

  const atWarehouse = ({ self, warehouse }: Player, action: string): Fields => {
    const from = action === 'withdraw' ? warehouse.items : self.inventory;
    const itemIds = Array.from({ length: 1 + Math.floor(luck() * 3) }, () => pick(from)?.id);
    return {
      action,
      revision: warehouse.revision,
      itemIds,
      amount: Math.floor(luck() * 3000),
      currency: pick(['coins', 'diamonds']),
    };
  };
  const atCounter = ({ self, warehouse }: Player, action: string, target: string): Fields => {
    const item = pick(self.inventory);
    const stored = luck() < 0.3;
    const broken = self.inventory.find((unit) => unit.broken);
    const known: Record<string, Fields> = {
      craft: { recipe: pick(recipes) },
      enhance: {
        itemId: item?.id,
        expectedLevel: item?.enhancement ?? 0,
        protectionId: luck() < 0.5 ? self.inventory.find(({ type }) => type === 'enhanceWard')?.id : null,
      },
      repair: {
        itemId: broken?.id,
        materialId: self.inventory.find(({ type, id }) => type === broken?.type && id !== broken?.id)?.id,
      },
      salvage: { itemIds: [item?.id] },
      buy: { item: pick(pick(Object.values(SHOP_STOCK))), quantity: 1 + Math.floor(luck() * 5) },
      sell: {
        itemIds: [pick(stored ? warehouse.items : self.inventory)?.id],
        source: stored ? 'warehouse' : 'bag',
        warehouseRevision: warehouse.revision,
      },
      fashion: { item: pick(Object.keys(FASHIONS)) },
    };
    return { ...known[action], action, target };
  };
  const atBag = ({ self }: Player, type: string): Fields => {
    const pile = pick(pilesOf(game).filter(({ mapId }) => mapId === self.mapId));
    const unworn = self.inventory.filter(({ id, locked }) => !locked && !Object.values(self.equipment).includes(id));
    return (
      {
        lootOpen: { target: pile?.id },
        lootTake: { target: self.lootWindow?.id, mode: pick(['all', 'gold']) },
        drop:
          luck() < 0.5
            ? { itemId: pick(self.inventory)?.id }
            : { all: true, itemIds: unworn.slice(-3).map(({ id }) => id) },
      }[type] ?? { itemId: pick(self.inventory)?.id, locked: luck() < 0.3, color: '#123456' }
    );
  };
  /** Half of the commands fit the player's counter; some of the others are sent to the wrong one. */
  const choose = (one: Player, here: keyof typeof DEALINGS): [type: string, fields: Fields] => {
    const chance = luck();
    if (chance < 0.5 && here === 'warehouse') return ['warehouse', atWarehouse(one, pick(DEALINGS[here].split(' ')))];
    if (chance < 0.55)
      return ['service', atCounter(one, pick(chance < 0.5 ? DEALINGS[here].split(' ') : SERVICES), here)];
    const type = pick('equip use itemLock dye drop quickMedicine inventoryConsolidate lootOpen lootTake'.split(' '));
    return [type, atBag(one, type)];
  };

  const done: Record<string, number> = {};
  let before = count(game, players);
  let here: keyof typeof DEALINGS = 'shop';
  for (const { self } of players) self.skills.combat = LEVEL_XP[9]!;
  for (let i = 0; i < COMMANDS; i += 1) {
    const one = players[Math.floor(i / 25) % players.length]!;
    if (i % 25 === 0) {
      // A new counter and new bags, so that every kind of command finds something to do.
      here = pick(Object.keys(DEALINGS) as (keyof typeof DEALINGS)[]);
      const { mapId, x, y } = OBJECTS.find(({ id }) => id === here)!;
      warp(game, one, { mapId, x, y: y + 0.9 });
      carry(one.self, bag());
      Object.assign(one.self, { equipment: {}, coins: 4000, diamonds: 500, hp: 1, hunger: 50, craftReadyAt: 0 });
      one.self.interaction = { id: here, kind: 'service', revision: i + 1 };
      if (i % 2000 < 50) {
        Object.assign(one.warehouse, stores());
        game.city.piles = [];
      }
      pass(100);
      before = count(game, players);
    }
    const [type, fields] = choose(one, here);
    if (luck() < 0.05) fields[pick(Object.keys(fields)) ?? 'itemId'] = pick(GARBAGE);
    const units = new Map(one.self.inventory.map((unit) => [unit.id, unit]));
    const { capacity } = one.warehouse;
    const result = ask(type as CommandType, fields, one);
    const after = count(game, players);
    const change = compare(before, after);
    const deed = type === 'service' || type === 'warehouse' ? fields.action : type;
    const rule = (result.ok && RULES[deed]) || nothing;
    try {
      if (result.error === 'ทำรายการไม่สำเร็จ กรุณาลองอีกครั้ง') throw new Error('It broke down');
      rule(fields, change, units, capacity);
    } catch (cause) {
      throw new Error(`${deed} ${JSON.stringify(fields)} ${JSON.stringify(result)}`, { cause });
    }
    if (result.ok) done[deed] = (done[deed] ?? 0) + 1;
    before = after;
  }
  // Each kind of command succeeded at least once: refusals alone would prove nothing.
  for (const deed of ['equip', 'drop', 'lootTake', 'deposit', 'withdraw', 'withdrawGold', ...Object.keys(RULES)])
    expect(done[deed] ?? 0, deed).toBeGreaterThan(5);
  expect(WAREHOUSE.maxUnits).toBeGreaterThan(players[0]!.warehouse.items.length);
}, 600_000);
