/*
 * Installs the expansion by passing one set of tables through a fixed series of builders, each of
 * which works on it in place. The series decides the order of the entries, so a new step can shift
 * the indices of those after it.
 */
import { CITY_TAXI, taxiWorldObject } from '../town/motorbike-taxi.ts';
import { EXPANSION_RUNTIME_ENABLED } from './expansion-release.ts';
import { buildCity } from './world/city.ts';
import { buildCommunity, spawnCommunity } from './world/community.ts';
import { buildDistricts, linkDistricts, spawnDistricts } from './world/districts.ts';
import { postPortNpcs, reworkPort } from './world/port.ts';
import type { WorldTables } from './world/tables.ts';

export { bangphlatFloorId } from './world/city.ts';
export { expansionPositionBlocked } from './world/ground.ts';
export type { WorldTables } from './world/tables.ts';

/** Adds the Lv.11–20 world to the registry. The order of maps, objects and slots must not change: saves refer to it. */
export function installExpansionWorld(tables: WorldTables, enabled = EXPANSION_RUNTIME_ENABLED): boolean {
  if (!enabled) return false;
  // The presence of this map marks a finished installation. The check comes before the first
  // change, so a second call throws without touching the tables.
  if (tables.maps.latkrabang) throw new Error('Expansion world already installed');
  reworkPort(tables);
  buildDistricts(tables);
  tables.objects.push(taxiWorldObject(CITY_TAXI));
  linkDistricts(tables);
  postPortNpcs(tables);
  buildCity(tables);
  buildCommunity(tables);
  // District slots go in before the community's, which keeps them at 138 to 329 and the
  // community's at 330 to 373.
  spawnDistricts(tables);
  spawnCommunity(tables);
  return true;
}
