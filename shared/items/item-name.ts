import { own } from '../kit/own.ts';
import { ITEMS } from './rules.ts';

/** The name of an item type; its key if the catalogue doesn't know it. */
export const itemName = (type: string): string => own(ITEMS, type)?.name ?? type;
