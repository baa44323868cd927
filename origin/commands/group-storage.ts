import { craftMaterials } from '../../shared/crafting/craft-check.ts';
import { mayGive } from '../../shared/items/parting.ts';
import { own } from '../../shared/kit/own.ts';
import { groupProgression } from '../../shared/people/group-progression.ts';
import { GROUP_STORAGE, groupStorageSlots, groupStorageUpgrade } from '../../shared/people/group-storage.ts';
import type { ActionOf, CommandResult } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { hasRoom, receive, remove, unitOf } from '../simulation/goods/bag.ts';
import { BAG_FULL, NO_DIAMONDS, refuse, type Handler, type Player } from '../simulation/game.ts';
import { slotsOf, stock } from '../simulation/social/group-store.ts';
import { type Group, groupOf, record } from '../simulation/social/groups.ts';
import { holderOf, keep, noteChange, warehouseOf } from '../simulation/goods/storage.ts';
import { payDiamonds } from './shops.ts';
import { chosen } from './warehouse.ts';

const { earnedStep, maxBatch, paidBonusMax, paidPrice } = GROUP_STORAGE;

const GONE = 'ของที่เลือกเปลี่ยนไป กรุณาเลือกใหม่';
const NOT_LEADER = 'หัวหน้ากลุ่มเป็นผู้ขยาย';

type Move = (player: Player, group: Group, ids: unknown, now: number) => CommandResult | undefined;

/** Nobody pays for an expansion by an old price. Things are known by their ids, whatever friends move meanwhile. */
const UPGRADES: ReadonlySet<unknown> = new Set<ActionOf<'groupStorage'>>(['upgradeEarned', 'upgradePaid']);

/** The store that all members of a group put things into and take them from. */
export const groupStorage: Handler<'groupStorage'> = (game, player, { action, groupId, revision, itemIds }) => {
  const group = groupOf(game, player.id);
  if (!group || group.id !== groupId) return refuse('คุณไม่ได้อยู่ในกลุ่มนี้แล้ว');
  if (UPGRADES.has(action) && revision !== group.store.revision) return refuse('คลังกลุ่มเปลี่ยนไปแล้ว กรุณาดูข้อมูลล่าสุด');
  const move = own(MOVES, action);
  return move ? move(player, group, itemIds, game.clock()) : refuse('คลังกลุ่มไม่มีรายการแบบนี้');
};

const MOVES: Readonly<Record<ActionOf<'groupStorage'>, Move>> = {
  deposit: ({ self }, group, ids) => {
    const units = chosen(ids, (id) => unitOf(self, id), maxBatch);
    if (!units?.every((unit) => mayGive(self, unit))) return refuse(GONE);
    const items = [...group.store.items, ...units];
    if (groupStorageSlots(items) > slotsOf(group)) return refuse('คลังกลุ่มเต็ม');
    remove(
      self,
      units.map(({ id }) => id),
    );
    stock(group, items);
    return undefined;
  },

  withdraw: ({ self }, group, ids) => {
    const { items } = group.store;
    const units = chosen(ids, (id) => items.find((unit) => unit.id === id), maxBatch);
    if (!units) return refuse(GONE);
    if (!hasRoom(self, units)) return refuse(BAG_FULL);
    stock(
      group,
      items.filter((unit) => !units.includes(unit)),
    );
    receive(self, units);
    return undefined;
  },

  upgradeEarned: (player, group, _ids, now) => {
    const { earnedBonus, items } = group.store;
    const step = groupStorageUpgrade(earnedBonus, groupProgression(group.xp).level);
    if (group.leader !== player.id) return refuse(NOT_LEADER);
    if (!step?.available) return refuse('กลุ่มต้องเลเวลสูงกว่านี้ก่อน');
    if (group.treasury < step.coins) return refuse('ทองในคลังไม่พอ');
    const scrap = [...craftMaterials(holderOf(player)), ...items]
      .filter(({ type }) => type === 'scrap')
      .slice(0, step.scrap);
    if (scrap.length < step.scrap) return refuse('เศษวัสดุไม่พอ');
    group.treasury -= step.coins;
    group.store.earnedBonus += earnedStep;
    stock(group, spend(player, items, scrap, now));
    record(group, { name: player.self.name, type: 'storage', amount: step.coins, at: now });
    return undefined;
  },

  upgradePaid: (player, group) => {
    const { store } = group;
    if (group.leader !== player.id) return refuse(NOT_LEADER);
    if (store.paidBonus >= paidBonusMax) return refuse('ซื้อช่องเสริมครบแล้ว');
    if (!payDiamonds(player.self, paidPrice)) return refuse(NO_DIAMONDS);
    store.paidBonus += 1;
    stock(group, store.items);
    return undefined;
  },
};

/** Removes units from the bag and the warehouse, and returns what is left in the group's store. */
function spend(player: Player, stored: readonly ItemUnit[], units: readonly ItemUnit[], now: number): ItemUnit[] {
  const gone = new Set(units.map(({ id }) => id));
  const warehouse = warehouseOf(player);
  remove(player.self, gone);
  if (warehouse.items.some(({ id }) => gone.has(id))) {
    keep(
      warehouse,
      warehouse.items.filter(({ id }) => !gone.has(id)),
    );
    noteChange(warehouse, 'groupStorage', now, { itemIds: [...gone] });
  }
  return stored.filter(({ id }) => !gone.has(id));
}
