/*
 * Draws what can be worn or held as sheets of cells, one cell for each moment of the players'
 * clips. The work for a skin is split into one part for its bodies and several shares of the
 * things, each returning a fragment of a DressedBody. In bind the fragments of a skin are merged
 * again, handed to writeRuntime, and listed by gender in a catalogue. Throughout, position i in
 * moments, facings, mannequins and cells has to mean the same moment.
 */
import {
  STANDING,
  standingRow,
  WORN_DIRECTIONS,
  type WornCatalog,
  type WornClip,
  type WornSheet,
  wornMoments,
} from '../../../client/characters/worn-cells.ts';
import { CARGO_PANTS, RELEASED_SLOTS } from '../../../client/characters/wearables/released-slots.ts';
import { HELD_THINGS } from '../../../shared/items/held-things.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { GARMENTS } from '../../tables.ts';
import { digestOf, family, type Filed, type Output } from '../../kit/output.ts';
import { png } from '../../kit/png.ts';
import { crop, type Raster } from '../../kit/raster.ts';
import { POUCHES } from '../../icons/pouches.ts';
import { BODIES, playerFrame } from '../../people/player.ts';
import type { Wear } from '../../people/rig/rig-pieces.ts';
import { SLOTS, WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { CARGO, DYED, cargoLayer, clothMask, gapAbove } from '../../people/worn/worn-cuts.ts';
import { skullLayer, visorLayer } from '../../people/worn/visor.ts';
import {
  type Mannequin,
  POSES,
  fingersLayer,
  gearLayer,
  gearSheet,
  handIn,
  mannequins,
  weaponLayer,
} from '../../people/worn/worn-gear.ts';
import { AFOOT, type DressedBody, writeRuntime } from '../../people/worn/worn-runtime.ts';

/** Everything that can be worn or held, as layers for the sprites of players. */

const WORN: Record<string, Wear> = { ...WARDROBE, [CARGO_PANTS]: CARGO };
/** Without pouches, which are drawn separately behind or in front of the body. */
const THINGS = [...Object.keys(WORN), ...Object.keys(HELD_THINGS)].filter((id) => !POUCHES[id]);
/** Number of parts per body; each part poses the body once and draws its share of the things. */
const SHARES = 4;
const SKINS = Object.keys(BODIES);

/**
 * Anything without an entry in GARMENTS counts as a weapon, which covers the held things.
 */
const slotOf = (id: string): EquipmentKind => (id === CARGO_PANTS ? 'pants' : (GARMENTS[id] ?? 'weapon'));
const moments = wornMoments();
/**
 * The facing of each moment, looked up once so that the layers below can find it by index.
 */
const facings = moments.map(({ clip, facing }) => POSES[clip].facings[facing]!);

/**
 * A part fills in only some of the fields; bind puts them together.
 */
type Drawn = Partial<Omit<DressedBody, 'skin'>>;

function file(out: Output, skin: string, name: string, cells: readonly Raster[]): WornSheet {
  const { picture, box } = gearSheet(cells);
  // File names get a dash for the first colon, so a:b is saved as a-b.
  const sheet = out.picture(`worn-gear-v1/${BODIES[skin]!.gender}/${name.replace(':', '-')}.png`, picture);
  const [, , width, height] = box;
  // Cuts the first STANDING cells off the top row into a picture of their own. This relies on the
  // standing moments coming first in the sheet.
  const standing = crop(picture, { left: 0, top: 0, right: STANDING * width, bottom: height });
  // The path from standingRow starts with /assets/, while out.picture takes paths without it, so
  // that many characters are cut off.
  out.picture(standingRow(sheet.path).slice('/assets/'.length), standing);
  return { ...sheet, box };
}

/** Masks and pictures that the catalogue of whole outfits needs for some things. */
function cutsOf(id: string, cells: readonly Raster[], bodies: readonly Mannequin[]): Record<string, Raster[]> {
  const tone = DYED[id];
  // A cut that does not apply spreads undefined or false, which adds no key, so most plain things
  // end up with an empty record.
  return {
    ...(tone && { dye: cells.map((cell) => clothMask(cell, tone)) }),
    ...(slotOf(id) === 'feet' && { gap: cells.map((cell, i) => gapAbove(cell, bodies[i]!)) }),
    ...(id === 'weldingMask' && { picture: bodies.map((body, i) => visorLayer(body, facings[i]!)) }),
  };
}

function drawShare(skin: string, share: number, out: Output): Drawn {
  const bodies = mannequins(skin);
  const sheets: DressedBody['sheets'] = {};
  const cuts: DressedBody['cuts'] = {};
  // Deals the things out in turn: with four shares, things 1, 5 and 9 go to share 1. Each thing
  // falls into exactly one share, so no two shares write the same sheet.
  for (const id of THINGS.filter((_, i) => i % SHARES === share)) {
    const wear = WORN[id];
    // A thing without an entry in WORN is held, not worn, and is drawn as a weapon.
    const drawn = bodies.map((body) => (wear ? gearLayer(wear, body) : weaponLayer(id, body)));
    const cells =
      id === CARGO_PANTS ? drawn.map((cell, i) => cargoLayer(cell, facings[i]!, moments[i]!.clip === 'stand')) : drawn;
    sheets[id] = file(out, skin, id, cells);
    // Other things get a sheet but no cuts. The cargo trousers are named separately, so they get
    // theirs even without a released slot.
    if (id !== CARGO_PANTS && !Object.hasOwn(RELEASED_SLOTS, id)) continue;
    const cut = Object.entries(cutsOf(id, cells, bodies));
    if (cut.length)
      cuts[id] = Object.fromEntries(cut.map(([name, parts]) => [name, file(out, skin, `${id}-${name}`, parts)]));
  }
  // Hands, fingers and heads depend on the body and not on the things, so share 0 alone draws
  // them, once for a skin.
  if (share > 0) return { sheets, cuts };
  return {
    sheets,
    cuts,
    hands: bodies.map(handIn),
    fingers: file(out, skin, 'fingers', bodies.map(fingersLayer)),
    heads: file(out, skin, 'heads', bodies.map(skullLayer)),
  };
}

/** Clips that are already among the players' base sprites. */
const KNOWN: Partial<Record<WornClip, string>> = { stand: 'idle', walk: 'walk', attack: 'attack' };

function drawBodies(skin: string, out: Output): Drawn {
  const bodies: Record<string, Filed> = {};
  for (const { clip, facing, frame } of moments) {
    // The cast widens AFOOT, as includes would otherwise refuse clips outside its narrower type.
    if (!(AFOOT as readonly WornClip[]).includes(clip)) continue;
    const direction = WORN_DIRECTIONS[facing]!;
    const picture = playerFrame(BODIES[skin]!.look, POSES[clip].pose(frame), direction);
    const known = KNOWN[clip];
    // For a known clip no file is written: the record points to the base sprite, with a digest of
    // the picture drawn here. The two agree only while that sprite is encoded from the same
    // pixels.
    bodies[`${clip}/${direction}/${frame}`] = known
      ? { path: `/assets/player-bases-v1/${skin}/${known}/${direction}/${frame}.png`, sha256: digestOf(png(picture)) }
      : out.picture(`avatar-runtime-v1/${skin}/${clip}/${direction}/${frame}.png`, picture);
  }
  return { bodies };
}

export default family<Drawn>({
  parts: SKINS.flatMap((skin) => [`${skin} bodies`, ...Array.from({ length: SHARES }, (_, i) => `${skin} ${i}`)]),
  draw(part, out) {
    // Part names are split at the space, so a skin's key must not contain one.
    const [skin, share] = part.split(' ') as [string, string];
    return share === 'bodies' ? drawBodies(skin, out) : drawShare(skin, Number(share), out);
  },
  bind(parts, out) {
    const dressed = SKINS.map((skin) => {
      // Parts are found by the start of their name, so no skin's key may be the beginning of
      // another's.
      const drawn = Object.entries(parts).filter(([part]) => part.startsWith(skin));
      const sheets = Object.assign({}, ...drawn.map(([, said]) => said.sheets)) as DressedBody['sheets'];
      const cuts = Object.assign({}, ...drawn.map(([, said]) => said.cuts)) as DressedBody['cuts'];
      // Object.assign replaces whole fields, and the sheets of the last share would hide those of
      // the others. The merged sheets and cuts therefore come last.
      return Object.assign({ skin }, ...drawn.map(([, said]) => said), { sheets, cuts }) as DressedBody;
    });
    writeRuntime(dressed, out);
    const sheetsOf = (id: string): Record<string, WornSheet> =>
      Object.fromEntries(dressed.map(({ skin, sheets }) => [BODIES[skin]!.gender, sheets[id]!]));
    // The cargo trousers are left out here, though writeRuntime above still receives their sheets.
    out.json('worn-gear-v1/catalog.json', {
      order: SLOTS,
      items: Object.fromEntries(
        THINGS.filter((id) => id !== CARGO_PANTS).map((id) => [
          id,
          { slot: slotOf(id), sheets: sheetsOf(id) as WornCatalog['items'][string]['sheets'] },
        ]),
      ),
    } satisfies WornCatalog);
  },
});
