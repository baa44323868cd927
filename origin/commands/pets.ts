/*
 * Lets a player choose which pets are out, set what a pet collects, and adopt new ones at the
 * shop. The two slots on the player, 'pet' and 'petSupport', say who is out, while 'pets' lists
 * who is owned. Both ways in call `initPets` before they read these fields. Calling and sending
 * back need a safe place; a filter can be set anywhere.
 */
import { PET_CATALOG, petOwned, initPets, selectedPets } from '../../shared/companions/pets.ts';
import type { PetPrice } from '../../shared/companions/pet-definition.ts';
import { RARITIES } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { PetFilterSettings } from '../../shared/types/self.ts';
import { isSafePosition } from '../../shared/world/world.ts';
import type { Fields } from '../../shared/types/commands.ts';
import { pay } from '../simulation/goods/bag.ts';
import { HELD, NO_DIAMONDS, NO_GOLD, refuse, type Handlers, type Self } from '../simulation/game.ts';
import { tell } from '../simulation/tell.ts';
import type { Service } from './service.ts';
import { payDiamonds } from './shops.ts';

const CATEGORIES = ['all', 'material', 'consumable', 'equipment', 'gold'];
const GRADES = ['all', ...Object.keys(RARITIES)];
/**
 * A longer list is refused as a whole rather than cut short.
 */
const MOST_TYPES = 1000;

type Slot = 'pet' | 'petSupport';

/** The slot for a pet that is called: with both taken, it replaces the first pet. */
const freeSlot = ({ pet, petSupport }: Self): Slot => (pet && !petSupport ? 'petSupport' : 'pet');

export const pets = {
  pet: (game, { self }, { action, pet: id, slot, ...settings }) => {
    // Notes which pet is meant before `initPets` can move it to the other slot. Sending back then
    // looks for that pet, not for the slot number that was sent.
    const called = (slot !== '2' && self.pet) || self.petSupport;
    initPets(self);
    if (action === 'filter') {
      const filter = readFilter(settings);
      if (!own(PET_CATALOG, id) || !filter) return refuse('การตั้งค่าไม่ถูกต้อง');
      self.petFilters = { ...self.petFilters, [id!]: filter };
      return;
    }
    if (!isSafePosition(self)) return refuse('เปลี่ยนทีมสัตว์เลี้ยงได้ในเขตปลอดภัย');
    if (!id) {
      // The Premium zombie may just have moved up to the first slot.
      self[self.pet === called ? 'pet' : 'petSupport'] = null;
      return;
    }
    if (!own(PET_CATALOG, id) || !petOwned(self, id!, game.clock())) return refuse('ยังไม่มีสัตว์เลี้ยงตัวนี้');
    // A slot whose pet may no longer be out is emptied first, so that `freeSlot` sees it as free
    // and a pet that may stay is not replaced needlessly.
    const out = selectedPets(self, game.clock());
    for (const place of ['pet', 'petSupport'] as const) if (!out.includes(self[place] ?? '')) self[place] = null;
    // A pet that is already out stays where it is, so it can't fill both slots.
    if (!out.includes(id!)) self[freeSlot(self)] = id!;
  },
} satisfies Partial<Handlers>;

/**
 * Turns what the page sent into complete settings, or undefined if a value is unknown. Left-out
 * fields get defaults: gold is collected unless it is exactly false, and the mode is 'include'
 * unless 'exclude' was sent. Duplicate types are dropped; an empty list stays an empty list, while
 * a missing one becomes null.
 */
function readFilter(sent: Fields<'pet'>): PetFilterSettings | undefined {
  const { category = 'all', grade = 'all', collectGold, itemTypes, itemFilterEnabled, itemFilterMode } = sent;
  const isList = !!itemTypes && itemTypes.length <= MOST_TYPES;
  if (!CATEGORIES.includes(category) || !GRADES.includes(grade)) return undefined;
  if (itemTypes && !(isList && itemTypes.every((type) => own(ITEMS, type)))) return undefined;
  return {
    category,
    grade,
    collectGold: collectGold !== false,
    itemTypes: isList ? [...new Set(itemTypes)] : null,
    itemFilterEnabled: itemFilterEnabled === true,
    itemFilterMode: itemFilterMode === 'exclude' ? 'exclude' : 'include',
  };
}

/**
 * Payment is the last step that can refuse, so whoever lacks traces or a boss keeps their money.
 * The pet and the used traces are written after it.
 */
const adopt: Service = (game, player, { pet: id, payment }) => {
  const { self } = player;
  initPets(self);
  const pet = own(PET_CATALOG, id);
  if (!pet || pet.premiumOnly || pet.paymentOnly) return refuse('รับเลี้ยงตัวนี้ที่ร้านไม่ได้');
  if (self.pets!.includes(id!)) return refuse('มีสัตว์เลี้ยงตัวนี้แล้ว');
  if (self.paymentHold) return refuse(HELD);
  // A pet with several prices needs a payment that names one of them. Any other pet carries its
  // single price on its own catalogue entry.
  const price: Partial<PetPrice> | undefined = pet.adoptionOptions ? own(pet.adoptionOptions, payment) : pet;
  if (!price) return refuse('เลือกวิธีจ่ายก่อน');
  const { diamonds = 0, gold = 0, traces = 0 } = price;
  const found = own(self.petTraces!, id) ?? 0;
  if (found < traces) return refuse('ร่องรอยยังไม่ครบ');
  if (pet.bosses?.some((boss) => !own(self.petBossKills!, boss))) return refuse('ยังปราบบอสไม่ครบทุกตัว');
  // A price with diamonds is paid in diamonds alone; gold is charged when there are none in it.
  if (diamonds ? !payDiamonds(self, diamonds) : !pay(self, gold)) return refuse(diamonds ? NO_DIAMONDS : NO_GOLD);
  self.pets = [...self.pets!, id!];
  // Takes off the price and keeps the rest: 160 traces found at a price of 150 leave 10.
  self.petTraces = { ...self.petTraces, [id!]: found - traces };
  initPets(self);
  tell(game, player, `รับเลี้ยง ${pet.name} แล้ว`, 'good');
};

export const petShop = { adopt };
