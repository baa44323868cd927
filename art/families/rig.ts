/*
 * Draws the sheets for figures made of separate layers: bodies, hair, wearables and weapons. Each
 * body in BODIES is one part, and all weapons together are one more. Drawing a body writes its own
 * sheet, the hair of its gender and the whole wardrobe fitted to it, and returns its plan. bind
 * then gathers those plans and splits items and weapon art into two catalogues by the same test,
 * expansionItem, so that a weapon and its art land on the same side.
 */
import type { ActiveEquipment, ExpansionCatalog, RigItem } from '../../client/rig-rework-v1/equipment-art.ts';
import type { BodyPlans } from '../../client/rig-rework-v1/cells.ts';
import { wearSheet as sheetPath } from '../../client/rig-rework-v1/cells.ts';
import { expansionItem } from '../../client/rig-rework-v1/expansion-items.ts';
import { FASHIONS, SLOT_NAMES } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { RIG_HAIR_STYLES } from '../../shared/town/rig-appearance.ts';
import { family } from '../kit/output.ts';
import type { HairStyle } from '../people/look.ts';
import { BODIES } from '../people/player.ts';
import { bodyPlan, bodySheet, hairSheet, partsOf, wearSheet } from '../people/rig-pieces.ts';
import { SLOTS, WARDROBE } from '../people/rig-wardrobe.ts';
import { WEAPONS, weaponArt, weaponSheet } from '../people/rig-weapons.ts';

const ROOT = 'rig-rework-v1';
const SKINS = Object.keys(BODIES);

const weapons = (expansion: boolean) =>
  Object.fromEntries(
    Object.keys(WEAPONS)
      .filter((id) => expansionItem(id) === expansion)
      .map((id) => [id, weaponArt(id)]),
  );

function itemOf(id: string): RigItem {
  // FASHIONS is keyed without the prefix: 'fashion:x' is looked up as 'x'. Without a fashion, slot
  // and name come from ITEMS, which must then have the id.
  const fashion = id.startsWith('fashion:') ? FASHIONS[id.slice('fashion:'.length)] : undefined;
  const wear = WARDROBE[id];
  // Spreading undefined or false adds no key, so an id without a WARDROBE row simply has no parts.
  return {
    id,
    slot: fashion?.slot ?? ITEMS[id]!.kind,
    name: fashion?.name ?? ITEMS[id]!.name,
    ...(wear && { parts: partsOf(wear) }),
    ...(wear?.hat && { hat: true }),
    ...(fashion && { cosmetic: true, sprite: fashion.sprite }),
  };
}

export default family({
  parts: [...SKINS, 'weapons'],
  draw(part, out) {
    if (part === 'weapons') {
      for (const id of Object.keys(WEAPONS)) out.picture(`${ROOT}/weapons/${id}.png`, weaponSheet(id));
      return undefined;
    }
    out.picture(`${ROOT}/body/${part}.png`, bodySheet(part));
    const gender = BODIES[part]!.gender as 'male' | 'female';
    for (const [style] of RIG_HAIR_STYLES[gender])
      out.picture(`${ROOT}/hair/${part}/${style}.png`, hairSheet(part, style as HairStyle));
    for (const [id, wear] of Object.entries(WARDROBE))
      out.picture(`${ROOT}/${sheetPath(part, id)}`, wearSheet(part, wear));
    return bodyPlan(part);
  },
  bind(parts, out) {
    out.json(`${ROOT}/bodies.json`, Object.fromEntries(SKINS.map((skin) => [skin, parts[skin]])) as BodyPlans);
    const items = [...Object.keys(WARDROBE), ...Object.keys(WEAPONS)].map(itemOf);
    out.json(`${ROOT}/active-equipment.json`, {
      items: items.filter(({ id }) => !expansionItem(id)),
      slots: Object.fromEntries(SLOTS.map((slot) => [slot, SLOT_NAMES[slot]!])),
      weapons: weapons(false),
    } satisfies ActiveEquipment);
    // Each item that passes expansionItem needs a row in ITEMS under its full id, as level and
    // cooldown are read from there. Without a minLevel the level is 11.
    out.json('expansion-equipment-rework-v2/catalog.json', {
      complete: true,
      items: items
        .filter(({ id }) => expansionItem(id))
        .map((item) => ({
          ...item,
          level: ITEMS[item.id]!.minLevel ?? 11,
          attackCooldown: ITEMS[item.id]!.attackCooldown,
        })),
      weapons: weapons(true),
    } satisfies ExpansionCatalog);
  },
});
