import { PORTABLE_MEAL } from '../body/food-menu.ts';
import { FOOD_HUNGER_DESCRIPTION } from '../body/hunger-guide.ts';
import { HORSE_PILL } from '../body/pharmacy.ts';
import type { ItemDefinition } from '../types/item.ts';

/** Food and medicine, with prices before the economy's factor. What is brewed is known by these rows, too. */
export const CONSUMABLES: Readonly<Record<string, ItemDefinition>> = {
  serum1: {
    name: 'เซรุ่มเกรด I',
    kind: 'consume',
    infection: 15,
    weight: 100,
    price: 35,
    icon: 'serum',
  },
  serum2: {
    name: 'เซรุ่มเกรด II',
    kind: 'consume',
    infection: 40,
    weight: 100,
    price: 75,
    icon: 'serum',
  },
  food: {
    name: 'ข้าวกะเพรากระป๋อง',
    kind: 'consume',
    hunger: PORTABLE_MEAL.hunger,
    weight: 400,
    price: 18,
    icon: 'food',
    description: FOOD_HUNGER_DESCRIPTION,
  },
  bandage: {
    name: 'ผ้าพันแผล',
    kind: 'consume',
    heal: 35,
    weight: 50,
    price: 15,
    icon: 'medkit',
  },
  horsePill: {
    name: 'ยาม้า',
    kind: 'consume',
    weight: 20,
    price: HORSE_PILL.price,
    icon: 'horsePill',
  },
};
