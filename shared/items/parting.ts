import { BATTERIES, type BatteriesInUse, drivesVehicle } from '../companions/vehicles.ts';
import { npcSalePrice } from '../economy/npc-sale-price.ts';
import { tradableItem } from '../economy/trade.ts';
import { own } from '../kit/own.ts';
import type { Equipment, ItemUnit } from '../types/item.ts';
import { FISH_CATALOG } from './fishing.ts';
import { ITEMS } from './rules.ts';

/** What may leave its owner's bag, and on which way: pages offer it and the server allows it by these rules alone. */

export interface Owner {
  equipment?: Equipment | null;
  vehicle?: BatteriesInUse | null;
}

type Rule = (owner: Owner, unit: ItemUnit) => boolean;

/** The doctor's supplies can always be thrown away: her crates hold more. */
export const SUPPLIES = 'supplies';

export const isWorn: Rule = ({ equipment }, { id }) => Object.values(equipment ?? {}).includes(id);

/** Worn, or what a vehicle runs on. */
const isInUse: Rule = (owner, unit) => isWorn(owner, unit) || drivesVehicle(owner, unit);

const isErrand = ({ type, questOwner }: ItemUnit): boolean => !!questOwner || own(ITEMS, type)?.kind === 'quest';

/** Into the own warehouse, where it stays its owner's. */
export const mayStore: Rule = (owner, unit) => !unit.locked && !isInUse(owner, unit) && !isErrand(unit);

/** Under the scooter's seat, where no battery fits. */
export const mayStow: Rule = (owner, unit) => !isWorn(owner, unit) && !own(BATTERIES, unit.type);

/** To somebody else, chosen by hand and agreed upon: a lock is no obstacle to that. */
export const mayTrade: Rule = (owner, unit) => !isInUse(owner, unit) && tradableItem(unit, owner.equipment, ITEMS);

/** To others without more ado. */
export const mayGive: Rule = (owner, unit) => !unit.locked && mayTrade(owner, unit);

export const mayDestroy: Rule = (owner, unit) =>
  mayStore(owner, unit) && !(unit.bound || unit.boundTo || unit.soulbound);

/** To the shops of the town. */
export const maySell: Rule = (owner, unit) =>
  mayDestroy(owner, unit) && mayTrade(owner, unit) && npcSalePrice(own(ITEMS, unit.type), unit) > 0;

export const mayDrop: Rule = (owner, unit) =>
  mayDestroy(owner, unit) || (unit.type === SUPPLIES && !unit.locked && !isInUse(owner, unit));

/** As what a skill or a task costs. */
export const maySpend: Rule = (owner, unit) => !unit.locked && !unit.broken && !isInUse(owner, unit);

/** To those who need it on the spot. */
export const mayHandOver: Rule = (owner, unit) => maySpend(owner, unit) && mayTrade(owner, unit);

/** To the keeper of the pond, who also takes fish that nobody else may have of their catcher. */
export const maySellFish = ({ id }: { id: string }, { type, locked, boundTo }: ItemUnit): boolean =>
  !!own(FISH_CATALOG, type) && !locked && (!boundTo || boundTo === id);
