import { own } from '../../../shared/kit/own.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import { GROUND_SHEETS } from './ground-sheets.gen.ts';
import { EAST } from './east.ts';
import { INDOORS } from './indoors.ts';
import type { GroundSheet } from './sheet.ts';
import type { GroundTable } from './table.ts';
import { WEST } from './west.ts';

/** The details of a map's ground, and the key of their picture. */
export interface GroundLook {
  key: string;
  sheet: GroundSheet;
  table: GroundTable;
}

const PREFIX = 'ground.';
const SHEETS: Readonly<Record<string, GroundSheet>> = GROUND_SHEETS;

/** Every district and every hall has a sheet of its own. */
export function groundLook(mapId: string): GroundLook | undefined {
  const table = own(WEST, mapId) ?? own(EAST, mapId) ?? own(INDOORS, mapId);
  const sheet = own(SHEETS, mapId);
  return table && sheet && { key: PREFIX + mapId, sheet, table };
}

/** The sheet's own picture, by its key. */
export const groundFrame = (key: string): FrameRecord | undefined =>
  key.startsWith(PREFIX) ? own(SHEETS, key.slice(PREFIX.length))?.sheet : undefined;
