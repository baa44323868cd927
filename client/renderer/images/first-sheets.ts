import { readPreference, writePreference } from '../../kit/local-preferences.ts';
import { startEarly } from '../../start/page-worker.ts';
import type { Box } from '../art-formats.ts';
import type { SheetsAhead } from './sheet-worker.ts';

/** A start usually needs the pictures of the last one, so a worker cuts them while the page still loads the game. */

const FIRST_SHEETS = 'first-sheets';
let asked: Map<string, Box[]> | undefined = new Map();

export function noteFrame(address: string, box: Box): void {
  const boxes = asked?.get(address);
  if (boxes) boxes.push(box);
  else asked?.set(address, [box]);
}

/** Called when the city is seen: what is asked for later isn't part of the start. */
export function rememberFirstSheets(): void {
  if (asked) writePreference(FIRST_SHEETS, [...asked]);
  asked = undefined;
}

export const beginFirstSheets = (): void =>
  startEarly('/sheet-worker.js', readPreference<SheetsAhead>(FIRST_SHEETS, []));
