/*
 * Draws each wearable and weapon on the mannequins of each body, and catalogues the sheets by
 * gender. A part is a body and a share number; share 1 takes the things at 1, 5, 9 and so on, so
 * the four shares of a body cover the list once. draw returns its sheets by id, and bind searches
 * the parts for them.
 */
import type { WornCatalog, WornSheet } from '../../client/characters/worn-cells.ts';
import { FASHIONS } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { family } from '../kit/output.ts';
import { BODIES } from '../people/player.ts';
import { SLOTS, WARDROBE } from '../people/rig-wardrobe.ts';
import { WEAPONS } from '../people/rig-weapons.ts';
import { gearSheet, mannequins } from '../people/worn-gear.ts';

/** All that can be worn or held, over the sprites of players. */

const THINGS = [...Object.keys(WARDROBE), ...Object.keys(WEAPONS)];
/** Each body is posed once for a share of the things. */
const SHARES = 4;

const slotOf = (id: string): string => FASHIONS[id.replace('fashion:', '')]?.slot ?? ITEMS[id]!.kind;

export default family<Record<string, WornSheet>>({
  parts: Object.keys(BODIES).flatMap((skin) => Array.from({ length: SHARES }, (_, i) => `${skin} ${i}`)),
  draw(part, out) {
    // The split relies on body names without spaces.
    const [skin, share] = part.split(' ') as [string, string];
    const bodies = mannequins(skin);
    const things = THINGS.filter((_, i) => i % SHARES === Number(share));
    return Object.fromEntries(
      things.map((id) => {
        // The colon of a fashion is replaced in the file name only; the catalogue keeps the id as
        // it is.
        const { picture, box } = gearSheet(id, WARDROBE[id], bodies);
        return [
          id,
          { ...out.picture(`worn-gear-v1/${BODIES[skin]!.gender}/${id.replace(':', '-')}.png`, picture), box },
        ];
      }),
    );
  },
  bind(parts, out) {
    // Takes the first part whose body has the wanted gender and whose share held the thing. There
    // must be one for both genders, or the build stops here.
    const drawnOn = (wanted: string, id: string): WornSheet =>
      Object.entries(parts).find(([part, sheets]) => BODIES[part.split(' ')[0]!]!.gender === wanted && sheets[id])![1][
        id
      ]!;
    out.json('worn-gear-v1/catalog.json', {
      order: SLOTS,
      items: Object.fromEntries(
        THINGS.map((id) => [
          id,
          { slot: slotOf(id), sheets: { male: drawnOn('male', id), female: drawnOn('female', id) } },
        ]),
      ),
    } satisfies WornCatalog);
  },
});
