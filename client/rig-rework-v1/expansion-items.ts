import { OUTER_WEAPONS } from '../../shared/items/held-things.ts';

/** Matches pieces of equipment sets, with the set's name as group. */
export const SET_PIECE = /^gear-(freight|campus|airport|civic)-/;

const SINGLE = new Set([...Object.keys(OUTER_WEAPONS), 'gear-civicShield', 'gear-riverCharm', 'gear-metroManual']);

/** Whether an item belongs to the equipment of the outer districts, told by its id alone. */
export const expansionItem = (id: string | undefined = ''): boolean => SET_PIECE.test(id) || SINGLE.has(id);
