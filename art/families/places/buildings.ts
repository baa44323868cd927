/*
 * Draws the houses named in the catalogues and files each picture with its skyline in the folder
 * of its catalogue. Afterwards bind groups the records by catalogue again.
 */
import type { FrameRecord } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { filed } from '../../kit/record.ts';
import { FALLEN_HOUSES } from '../../places/fallen.ts';
import { HOUSES } from '../../places/houses.ts';
import { skyline } from '../../places/quarters/quarter.ts';

/** Names of the houses in each catalogue. */
const CATALOGUES: Record<string, readonly string[]> = {
  'buildings-v3': [
    'abandoned-apartment',
    'canal-house',
    'clinic-annex',
    'community-shop',
    'dock-warehouse',
    'food-house',
    'market-hall',
    'quarantine-post',
    'repair-workshop',
    'transit-depot',
  ],
  'town-buildings-service-v1': [
    'town-inn',
    'town-pet',
    'town-shop',
    'town-pharmacy',
    'town-workshop',
    'town-storage',
    'town-food',
    'town-market',
  ],
  'repair-shop-v1': ['repair-shop-renovated'],
  'restaurant-stall-v1': ['fried-rice-stall'],
};

/**
 * From house to catalogue, the reverse of the table above. A name listed twice would keep the last
 * catalogue only.
 */
const folder = Object.fromEntries(
  Object.entries(CATALOGUES).flatMap(([catalogue, names]) => names.map((name) => [`building.${name}`, catalogue])),
);

export default family<FrameRecord>({
  parts: Object.keys(folder),
  draw(key, out) {
    // A fallen version takes precedence over the ordinary house. A name found in neither table
    // fails here.
    const { picture } = (FALLEN_HOUSES[key] ?? HOUSES[key])!().finish();
    // The file name drops both prefixes, so building.town-inn becomes
    // town-buildings-service-v1/inn.png.
    const path = `${folder[key]}/${key.replace(/^building\.(town-)?/, '')}.png`;
    return filed(out, path, picture, { skyline: skyline(picture) });
  },
  bind(records, out: Output) {
    for (const [catalogue, names] of Object.entries(CATALOGUES)) {
      // The catalogue keeps the full key, town- included, though the file name lacks it.
      const images = Object.fromEntries(names.map((name) => [`building.${name}`, records[`building.${name}`]]));
      out.json(`${catalogue}/catalog.json`, { reviewed: true, images });
    }
  },
});
