/*
 * Draws one picture for each named floor, house or prop, files it under scenery-v1, and then
 * writes the collected records to a single manifest.
 */
import type { FrameRecord } from '../../../client/renderer/art-formats.ts';
import { family } from '../../kit/output.ts';
import { filed } from '../../kit/record.ts';
import { ASPHALT, CLINIC_TILE, PAVEMENT } from '../../places/ground.ts';
import { FALLEN_HOUSES } from '../../places/fallen.ts';
import { HOUSES } from '../../places/houses.ts';
import { PROPS } from '../../places/props.ts';

const FLOORS = { asphalt: ASPHALT, pavement: PAVEMENT, 'clinic.clinic-tile': CLINIC_TILE };
const HOUSE_KEYS = ['shelter', 'hospital', 'ruin', 'market.stall'];
const PROP_KEYS = [
  'crate',
  'car',
  'counter',
  'table',
  'drop.corpse',
  'drop.discard',
  'drop.zombie',
  'workshop.lantern',
];

/** Pictures that any map may need, and their manifest for maps without a package. */
export default family<FrameRecord>({
  parts: [...Object.keys(FLOORS), ...HOUSE_KEYS, ...PROP_KEYS],
  draw(key, out) {
    const path = `scenery-v1/${key.replaceAll('.', '-')}.png`;
    const floor = FLOORS[key as keyof typeof FLOORS];
    if (floor) return filed(out, path, floor(), { projection: 'square' });
    // The first table that holds the key wins, so a fallen house takes the place of an ordinary
    // one with the same key. A key that none of the three tables holds fails here, because there
    // is nothing to call.
    return filed(out, path, (FALLEN_HOUSES[key] ?? HOUSES[key] ?? PROPS[key])!().finish().picture);
  },
  bind: (images, out) => void out.json('manifest.json', { images }),
});
