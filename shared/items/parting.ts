import { BATTERIES, type BatteriesInUse, drivesVehicle } from '../companions/vehicles.ts';
import { npcSalePrice } from '../economy/npc-sale-price.ts';
import { tradableItem } from '../economy/trade.ts';
import { own } from '../kit/own.ts';
import type { Equipment, ItemUnit } from '../types/item.ts';
import { FISH_CATALOG } from './fishing.ts';
import { ITEMS } from './rules.ts';

/** Rules for what may leave a player's bag, and how. Pages offer and the server allows by the same rules. */

export interface Owner {
  equipment?: Equipment | null;
  vehicle?: BatteriesInUse | null;
}

type Rule = (owner: Owner, unit: ItemUnit) => boolean;

/** The doctor's supplies can always be thrown away, as the crate at the hospital gives new ones. */
export const SUPPLIES = 'supplies';

export const isWorn: Rule = ({ equipment }, { id }) => Object.values(equipment ?? {}).includes(id);

/** Worn, or a battery in use. */
const isInUse: Rule = (owner, unit) => isWorn(owner, unit) || drivesVehicle(owner, unit);

const isErrand = ({ type, questOwner }: ItemUnit): boolean => !!questOwner || own(ITEMS, type)?.kind === 'quest';

/** Whether the player may put the unit into their own warehouse. */
export const mayStore: Rule = (owner, unit) => !unit.locked && !isInUse(owner, unit) && !isErrand(unit);

/** Whether the unit may go under the scooter's seat, which has no room for batteries. */
export const mayStow: Rule = (owner, unit) => !isWorn(owner, unit) && !own(BATTERIES, unit.type);

/** Whether the unit may be traded. Locked ones may, as the player chooses each unit and confirms. */
export const mayTrade: Rule = (owner, unit) => !isInUse(owner, unit) && tradableItem(unit, owner.equipment, ITEMS);

/** Whether the unit may go to another player without a confirmation. */
export const mayGive: Rule = (owner, unit) => !unit.locked && mayTrade(owner, unit);

export const mayDestroy: Rule = (owner, unit) =>
  mayStore(owner, unit) && !(unit.bound || unit.boundTo || unit.soulbound);

/** Whether the player may sell the unit to the town's shops. */
export const maySell: Rule = (owner, unit) =>
  mayDestroy(owner, unit) && mayTrade(owner, unit) && npcSalePrice(own(ITEMS, unit.type), unit) > 0;

export const mayDrop: Rule = (owner, unit) =>
  mayDestroy(owner, unit) || (unit.type === SUPPLIES && !unit.locked && !isInUse(owner, unit));

/** Whether the unit may be used up as the cost of a skill or a task. */
export const maySpend: Rule = (owner, unit) => !unit.locked && !unit.broken && !isInUse(owner, unit);

/** Whether the unit may be given to another player who needs it on the spot. */
export const mayHandOver: Rule = (owner, unit) => maySpend(owner, unit) && mayTrade(owner, unit);

/** Whether the fishing keeper buys the unit; he also takes fish that are bound to their catcher. */
export const maySellFish = ({ id }: { id: string }, { type, locked, boundTo }: ItemUnit): boolean =>
  !!own(FISH_CATALOG, type) && !locked && (!boundTo || boundTo === id);
