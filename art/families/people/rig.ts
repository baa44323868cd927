/*
 * Builds two equipment catalogues for the rig, one of ordinary things and one of expansion items,
 * and draws the pictures for the second. A part per skin draws the equipment sets on that body,
 * and the part `things` draws extras and weapons. `bind` needs all these results, because the
 * expansion catalogue lists skins below sets, the other way round from how they were drawn.
 * `expansionItem` divides `THINGS`, so an id goes into one item list or the other, never both.
 */
import type {
  ActiveEquipment,
  ExpansionCatalog,
  ExpansionPiece,
  ExpansionView,
  ExpansionWeaponArt,
  RigItem,
} from '../../../client/rig-rework-v1/equipment-art.ts';
import { expansionItem } from '../../../client/rig-rework-v1/expansion-items.ts';
import { HELD_THINGS } from '../../../shared/items/held-things.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { EQUIPMENT, FASHIONS, SETS, SLOT_NAMES } from '../../tables.ts';
import { family, type Output } from '../../kit/output.ts';
import { BODIES } from '../../people/player.ts';
import type { Gender } from '../../people/rig/rig-body.ts';
import { VIEWS } from '../../people/rig/rig-cells.ts';
import { EXTRAS } from '../../people/rig/rig-gear.ts';
import { asView, setSheet } from '../../people/rig/rig-sets.ts';
import { GEAR_SETS, SLOTS, WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { weaponArt, weaponPicture } from '../../people/rig/rig-weapons.ts';

/** What the live character rig can wear and hold, and the outer districts' equipment in pieces. */

const EXPANSION = 'expansion-equipment-rework-v2';
const SKINS = Object.keys(BODIES);
const THINGS = [...Object.keys(WARDROBE), ...Object.keys(HELD_THINGS)];

/**
 * For `fashion:x` the fashion table is searched for `x`. Anything not found there is looked up in
 * `EQUIPMENT`, which must then hold the full id.
 */
function itemOf(id: string): RigItem {
  const fashion = id.startsWith('fashion:') ? FASHIONS[id.slice('fashion:'.length)] : undefined;
  if (fashion) return { id, slot: fashion.slot, name: fashion.name, cosmetic: true, sprite: fashion.sprite };
  const { kind, name } = EQUIPMENT[id]!;
  return { id, slot: kind as EquipmentKind, name };
}

/**
 * A missing minimum level counts as 11, but a level of 0 would stay 0, since `??` replaces only
 * null and undefined.
 */
const outerItem = (id: string): ExpansionCatalog['items'][number] => ({
  ...itemOf(id),
  level: EQUIPMENT[id]!.minLevel ?? 11,
  attackCooldown: EQUIPMENT[id]!.attackCooldown,
});

type Views = Record<string, Record<string, ExpansionView>>;

/** Draws the equipment sets for one body; views to the west are mirrored. */
function drawSets(skin: string, out: Output): Views {
  const gender = BODIES[skin]!.gender as Gender;
  const viewsOf = (set: string): Record<string, ExpansionView> =>
    Object.fromEntries(
      VIEWS.flatMap((view) => {
        const { sheet, places } = setSheet(set, gender, view);
        const { path } = out.picture(`${EXPANSION}/sets/${set}/${gender}/${view}.png`, sheet);
        const east = [view, asView(path, places, false)] as const;
        // `north-east` also yields `north-west`, which uses the same picture with the last
        // argument of `asView` set to true. A view without `east` in its name yields a single
        // entry.
        return view.includes('east') ? [east, [view.replace('east', 'west'), asView(path, places, true)]] : [east];
      }),
    );
  return Object.fromEntries(Object.keys(GEAR_SETS).map((set) => [set, viewsOf(set)]));
}

const drawExtras = (out: Output): Record<string, ExpansionPiece> =>
  Object.fromEntries(
    Object.entries(EXTRAS).map(([id, draw]) => {
      const picture = draw();
      const { path } = out.picture(`${EXPANSION}/extras/${id}.png`, picture);
      // The bounds span the whole picture, as extras are stored uncropped.
      return [id, { path, bounds: [0, 0, picture.width, picture.height] }];
    }),
  );

/**
 * `weaponArt` takes the path of the stored picture, so each picture is written before its entry is
 * made.
 */
const drawWeapons = (out: Output): Record<string, ExpansionWeaponArt> =>
  Object.fromEntries(
    Object.keys(HELD_THINGS)
      .filter(expansionItem)
      .map((id) => [id, weaponArt(id, out.picture(`${EXPANSION}/props/${id}.png`, weaponPicture(id)).path)]),
  );

/** Whole outfits that can be tried on. */
const PRESETS = Object.fromEntries(
  Object.entries(SETS).flatMap(([id, { name }]) => {
    // Expansion items are left out, and a set with nothing left is dropped instead of being
    // offered empty.
    const items = THINGS.filter((item) => EQUIPMENT[item]?.setId === id && !expansionItem(item));
    return items.length ? [[id, { name, items }]] : [];
  }),
);

/**
 * A skin part fills `sets`, and `things` fills the other two. The fields are optional for that
 * reason, and `bind` relies on this division when it asserts that they are present.
 */
interface Drawn {
  sets?: Views;
  extras?: ExpansionCatalog['extras'];
  weapons?: ExpansionCatalog['weapons'];
}

export default family<Drawn>({
  parts: [...SKINS, 'things'],
  draw: (part, out) =>
    part === 'things' ? { extras: drawExtras(out), weapons: drawWeapons(out) } : { sets: drawSets(part, out) },
  // Taking `things` out leaves `bodies` keyed by skin, which the lookup by `SKINS` below depends
  // on.
  bind({ things, ...bodies }, out) {
    out.json('rig-rework-v1/active-equipment.json', {
      items: THINGS.filter((id) => !expansionItem(id)).map(itemOf),
      slots: Object.fromEntries(SLOTS.map((slot) => [slot, SLOT_NAMES[slot]!])),
      sets: PRESETS,
    } satisfies ActiveEquipment);
    out.json(`${EXPANSION}/catalog.json`, {
      complete: true,
      items: THINGS.filter(expansionItem).map(outerItem),
      sets: Object.fromEntries(
        Object.keys(GEAR_SETS).map((set) => [
          set,
          Object.fromEntries(SKINS.map((skin) => [skin, bodies[skin]!.sets![set]!])),
        ]),
      ),
      extras: things!.extras!,
      weapons: things!.weapons!,
    } satisfies ExpansionCatalog);
  },
});
