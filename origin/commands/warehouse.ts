import { playerProgression } from '../../shared/body/town.ts';
import { isAmount } from '../../shared/economy/amount.ts';
import { storageCapacity } from '../../shared/economy/skill-xp.ts';
import {
  WAREHOUSE,
  warehouseTownFor,
  warehouseUpgrade,
  warehouseUpgradeMaterials,
  type WarehouseRecord,
} from '../../shared/economy/warehouse.ts';
import { craftMaterials } from '../../shared/crafting/craft-check.ts';
import { itemWeight } from '../../shared/items/inventory.ts';
import { mayStore } from '../../shared/items/parting.ts';
import { own } from '../../shared/kit/own.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { ActionOf, Fields } from '../../shared/types/commands.ts';
import { goldTooHeavy, hasRoom, pay, receive, remove, roomForGold, unitOf, weightOf } from '../simulation/goods/bag.ts';
import {
  BAG_FULL,
  HELD,
  NO_DIAMONDS,
  NO_GOLD,
  refuse,
  type Game,
  type Handler,
  type Handlers,
  type Player,
} from '../simulation/game.ts';
import { atKeeper, holderOf, keep, noteChange, warehouseOf } from '../simulation/goods/storage.ts';
import { nameOf } from '../simulation/tell.ts';

const STALE = 'ข้อมูลคลังเปลี่ยนแล้ว กรุณาลองใหม่';
const GONE = 'ไม่พบไอเทมที่เลือก';
const FULL = 'คลังเต็มหรือรับน้ำหนักไม่ไหว';
const AMOUNT = 'ระบุจำนวนให้ถูกต้อง';

interface Visit {
  game: Game;
  player: Player;
  store: WarehouseRecord;
  fields: Fields<'warehouse'>;
}

type Transfer = (visit: Visit) => ReturnType<Handler>;

/** The player's warehouse. A page that shows an outdated state of it is told to look again. */
export const warehouse = {
  warehouse: (game, player, fields) => {
    const transfer = own(TRANSFERS, fields.action);
    if (!transfer || !atKeeper(player.self)) return refuse('พูดคุยกับเจ้าหน้าที่คลังก่อน');
    const store = warehouseOf(player);
    if (fields.revision !== store.revision) return refuse(STALE);
    return transfer({ game, player, store, fields });
  },
} satisfies Partial<Handlers>;

const TRANSFERS: Readonly<Record<ActionOf<'warehouse'>, Transfer>> = {
  deposit: (visit) => {
    const { self } = visit.player;
    const units = chosen(visit.fields.itemIds, (id) => unitOf(self, id));
    if (!units || !units.every((unit) => mayStore(self, unit))) return refuse(GONE);
    return fitting(visit, units).length === units.length ? store(visit, units) : refuse(FULL);
  },

  depositAll: (visit) => {
    const units = fitting(
      visit,
      visit.player.self.inventory.filter((unit) => mayStore(visit.player.self, unit)),
    );
    return units.length ? store(visit, units) : refuse(FULL);
  },

  withdraw: ({ game, player, store, fields }) => {
    const units = chosen(fields.itemIds, (id) => store.items.find((unit) => unit.id === id));
    if (!units) return refuse(GONE);
    if (!hasRoom(player.self, units)) return refuse(BAG_FULL);
    const gone = new Set(units);
    keep(
      store,
      store.items.filter((unit) => !gone.has(unit)),
    );
    receive(player.self, units);
    noteChange(store, 'withdraw', game.clock(), { itemIds: units.map(({ id }) => id) });
  },

  depositGold: (visit) => moveMoney(visit, 'coins', visit.player.self, visit.store),
  withdrawGold: (visit) => moveMoney(visit, 'coins', visit.store, visit.player.self, roomForGold(visit.player.self)),
  depositDiamonds: (visit) => moveMoney(visit, 'diamonds', visit.player.self, visit.store),
  withdrawDiamonds: (visit) => moveMoney(visit, 'diamonds', visit.store, visit.player.self),

  upgrade: ({ game, player, store, fields }) => {
    const { self } = player;
    const fromWeight = store.capacity ?? WAREHOUSE.initialWeight;
    const tier = warehouseUpgrade(fromWeight, warehouseTownFor(self.mapId));
    if (!tier) return refuse('คลังขยายเต็มที่แล้ว');
    const { earned, diamonds, toWeight } = tier;
    if (fields.currency === 'diamonds') {
      if (self.paymentHold || self.diamonds < diamonds) return refuse(NO_DIAMONDS);
      self.diamonds -= diamonds;
    } else {
      if (!earned) return refuse('ขั้นนี้ขยายด้วยเพชรเท่านั้น');
      if (playerProgression(self).level < earned.level) return refuse(`ต้องมีเลเวล ${earned.level}`);
      const spent = findMaterials(player, warehouseUpgradeMaterials(earned));
      if (typeof spent === 'string') return refuse(`วัสดุไม่ครบ: ${nameOf(spent)}`);
      // Pays with stored gold first, then with carried gold.
      const stored = Math.min(store.coins, earned.coins);
      if (!pay(self, earned.coins - stored)) return refuse(NO_GOLD);
      store.coins -= stored;
      const ids = new Set(spent.map(({ id }) => id));
      remove(self, ids);
      keep(
        store,
        store.items.filter(({ id }) => !ids.has(id)),
      );
    }
    store.capacity = toWeight;
    const cost = fields.currency === 'diamonds' ? { diamonds } : earned;
    noteChange(store, 'upgrade', game.clock(), { fromWeight, toWeight, cost });
  },
};

/** The units with these ids; undefined if one is missing or named twice. */
export function chosen(
  ids: unknown,
  find: (id: unknown) => ItemUnit | undefined,
  most: number = WAREHOUSE.maxBatch,
): ItemUnit[] | undefined {
  if (!Array.isArray(ids) || !ids.length || ids.length > most) return undefined;
  const units = ids.map(find).filter((unit) => unit !== undefined);
  return new Set(units).size === ids.length ? units : undefined;
}

/** The units that still fit into the warehouse. */
function fitting({ game, player, store }: Visit, units: readonly ItemUnit[]): ItemUnit[] {
  let left = storageCapacity(holderOf(player), game.clock()) - weightOf(store.items);
  let places = WAREHOUSE.maxUnits - store.items.length;
  return units.filter((unit) => {
    const grams = itemWeight(unit);
    if (grams > left || places <= 0) return false;
    left -= grams;
    places -= 1;
    return true;
  });
}

function store({ game, player, store: into }: Visit, units: readonly ItemUnit[]): void {
  const itemIds = units.map(({ id }) => id);
  remove(player.self, itemIds);
  keep(into, [...into.items, ...units]);
  noteChange(into, 'deposit', game.clock(), { itemIds });
}

type Purse = { coins?: number; diamonds?: number };

function moveMoney(
  { game, player, store, fields }: Visit,
  kind: keyof Purse,
  from: Purse,
  to: Purse,
  room = Infinity,
): ReturnType<Handler> {
  const { amount } = fields;
  const [has, had] = [from[kind] ?? 0, to[kind] ?? 0];
  if (!isAmount(amount) || amount < 1 || !isAmount(had + amount)) return refuse(AMOUNT);
  if (amount > has) return refuse(kind === 'coins' ? NO_GOLD : NO_DIAMONDS);
  if (kind === 'diamonds' && player.self.paymentHold) return refuse(HELD);
  if (amount > room) return refuse(goldTooHeavy(room));
  from[kind] = has - amount;
  to[kind] = had + amount;
  noteChange(store, String(fields.action), game.clock(), { amount });
}

/** The units that pay for an extension, or the type of which there are too few. */
function findMaterials(player: Player, materials: Readonly<Record<string, number>>): ItemUnit[] | string {
  const usable = craftMaterials(holderOf(player)).filter(({ questOwner }) => !questOwner);
  const spent: ItemUnit[] = [];
  for (const [type, count] of Object.entries(materials)) {
    const units = usable.filter((unit) => unit.type === type).slice(0, count);
    if (units.length < count) return type;
    spent.push(...units);
  }
  return spent;
}
