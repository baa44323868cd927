import { own } from '../kit/own.ts';
import { ITEMS } from './rules.ts';

/** What players call a kind of item; one that the catalogue doesn't know keeps its key. */
export const itemName = (type: string): string => own(ITEMS, type)?.name ?? type;
