import { quickConsumableSlot } from '../../shared/body/quick-consumables.ts';
import { playerProgression } from '../../shared/body/town.ts';
import { confirmedBulkItems } from '../../shared/items/bulk-inventory.ts';
import { ECONOMY, isColor, SLOT_NAMES } from '../../shared/items/customization.ts';
import { consolidateInventory, inventoryStacks } from '../../shared/items/inventory.ts';
import { isWorn, mayDrop } from '../../shared/items/parting.ts';
import { ITEMS, RULES } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { Command } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { carry, pay, remove, replace, showClothes, unitOf, wear } from '../simulation/goods/bag.ts';
import { consumeSoon } from '../simulation/goods/consumables.ts';
import { HELD, NO_GOLD, refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { whyLeft } from '../simulation/garage/cargo.ts';
import { closeLoot, drop, lootView, mayTake, pileHere, take } from '../simulation/goods/piles.ts';
import { sound } from '../simulation/tell.ts';
import { isBeside } from '../simulation/moving/steps.ts';

const GONE = 'สัมภาระเปลี่ยนไป กรุณาเลือกใหม่';
const DEAD = 'ตอนนี้ทำไม่ได้';

/** What a player does with the things they carry. */
export const bag = {
  equip: withUnit((game, player, unit) => {
    const { self } = player;
    const definition = own(ITEMS, unit.type);
    const slot = definition?.kind;
    if (!slot || !own(SLOT_NAMES, slot)) return refuse('สวมไอเทมนี้ไม่ได้');
    const worn = isWorn(self, unit);
    if (!worn && unit.broken) return refuse('อุปกรณ์พัง ต้องซ่อมก่อนสวม');
    if (!worn && playerProgression(self).level < (definition.minLevel ?? 1))
      return refuse(`ต้องมีเลเวล ${definition.minLevel}`);
    wear(player, { ...self.equipment, [slot]: worn ? null : unit.id });
    sound(game, player, 'equip');
    player.shots = 0;
  }),

  use: withUnit((game, player, unit) => consumeSoon(game, player, unit)),

  quickMedicine: withUnit((_game, { self }, { type }) => {
    const slot = quickConsumableSlot(type);
    if (!slot) return refuse('ตั้งไอเทมนี้เป็นของใช้ด่วนไม่ได้');
    self.quickMedicineTypes = { ...self.quickMedicineTypes, [slot]: type };
  }),

  /** Locks or unlocks a whole slot, since players see a stack as one thing. */
  itemLock: withUnit((_game, { self }, { id }, { locked }) => {
    const slot = inventoryStacks(self.inventory).find(({ memberIds }) => memberIds.includes(id))!;
    const members = new Set(slot.memberIds);
    const turned = ({ locked: _, ...unit }: ItemUnit): ItemUnit => (locked === true ? { ...unit, locked } : unit);
    carry(
      self,
      self.inventory.map((unit) => (members.has(unit.id) ? turned(unit) : unit)),
    );
  }),

  dye: withUnit((_game, { self }, unit, { color }) => {
    const kind = own(ITEMS, unit.type)?.kind;
    if (!kind || !own(SLOT_NAMES, kind)) return refuse('ย้อมสีได้เฉพาะอุปกรณ์');
    if (!isColor(color)) return refuse('สีไม่ถูกต้อง');
    if (!pay(self, ECONOMY.dye)) return refuse(NO_GOLD);
    replace(self, { ...unit, color });
    showClothes(self);
  }),

  /** Dropped things lie on the ground for anybody to take; the doctor's supplies vanish. */
  drop: (game, player, { all, itemId, itemIds }) => {
    const { self } = player;
    if (self.dead) return refuse(DEAD);
    if (self.paymentHold) return refuse(HELD);
    const unit = unitOf(self, itemId);
    const units = all === true ? confirmedBulkItems(self, itemIds) : unit && [unit];
    if (!units) return refuse(GONE);
    if (units.some((each) => isWorn(self, each))) return refuse('ถอดอุปกรณ์ก่อนทิ้ง');
    if (units.some(({ locked }) => locked)) return refuse('ปลดล็อกไอเทมก่อนทิ้ง');
    if (!units.every((each) => mayDrop(self, each))) return refuse('ไอเทมผูกมัดและของภารกิจทิ้งไม่ได้');
    const items = units.filter(({ type }) => own(ITEMS, type)?.kind !== 'quest');
    remove(
      self,
      units.map(({ id }) => id),
    );
    const life = RULES.discardLife;
    drop(game, self, { kind: 'discard', label: 'ของที่ทิ้ง', owner: null, items, locked: 0, life });
  },

  inventoryConsolidate: (_game, { self }) => carry(self, consolidateInventory(self.inventory)),

  lootTake: (game, player, { target, itemId, mode }) => {
    const { self } = player;
    const pile = pileHere(game, player, target);
    if (!pile || self.lootWindow?.id !== pile.id) return refuse('ของกองนี้ไม่อยู่แล้ว');
    if (self.dead || !isBeside(self, pile)) return refuse('เดินเข้าใกล้กว่านี้ก่อน');
    if (!mayTake(pile, player, game.clock())) return refuse('ของกองนี้ยังเป็นสิทธิ์ของผู้เล่นอื่น');
    const everything = mode === 'all';
    const wanted = everything ? pile.items : pile.items.filter(({ id }) => id === itemId);
    const gold = everything || mode === 'gold' || itemId === GOLD;
    const isThere = wanted.length > 0 || (gold && pile.coins > 0);
    const found = isThere && take(game, player, pile, wanted, gold);
    // The answer shows what is left, as the next tap is meant for that.
    if (pile.items.length || pile.coins) self.lootWindow = lootView(pile);
    else closeLoot(self);
    if (!found) return refuse(isThere ? whyLeft(player, wanted) : 'ของชิ้นนี้ไม่อยู่แล้ว');
  },
} satisfies Partial<Handlers>;

const GOLD = 'gold';

type OfUnit = 'equip' | 'use' | 'quickMedicine' | 'itemLock' | 'dye';

type UnitHandler<Type extends OfUnit> = (
  game: Game,
  player: Player,
  unit: ItemUnit,
  fields: Command<Type>,
) => ReturnType<Handler>;

/** A command about one unit in the bag of somebody who is alive. */
function withUnit<Type extends OfUnit>(handle: UnitHandler<Type>): Handler<Type> {
  return (game, player, command) => {
    if (player.self.dead) return refuse(DEAD);
    const unit = unitOf(player.self, command.itemId);
    return unit ? handle(game, player, unit, command) : refuse(GONE);
  };
}
