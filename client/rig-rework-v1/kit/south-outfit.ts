/*
 * Loads the art of all chosen items and sorts it by use: clothes on the body form the figure,
 * which is split into parts and given samurai plates, while bag, attachments and weapon stay
 * apart. `layersOf` decides what an item contributes. Items without art don't stop the build, but
 * end up as messages in `missing`.
 */
import { entriesOf } from '../../../shared/kit/entries.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { makeBagRig, type BagRig } from '../body/bag-rig.ts';
import { own } from '../../../shared/kit/own.ts';
import { SAKURA_FIT_TEMPLATES } from '../../characters/sakura/sakura-fit-templates.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { RigWeaponProp } from '../equipment/expansion-weapon.ts';
import { expansionItem } from '../expansion-items.ts';
import { restoreBareFeet } from '../fitting/wearable-underlays.ts';
import { blank, type Box, copyOf, type Layer, stretch } from '../../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import { split, type PartName } from './part-kit.ts';
import { dressedFrame, type SakuraMaterial } from './samurai-armour.ts';
import { dressSamuraiRig, SAMURAI_CLOTH_IDS } from './samurai-clothes.ts';
import { isTrinket } from './trinkets.ts';
import { loadWeapon } from './weapon-prop.ts';
import { clad, piledUp, type RigSource, together, wear, type WornArt, type WornLayer } from './worn-art.ts';
import type { Choices } from '../equipment-art.ts';

/** Dresses a body that faces the viewer. The kits for all eight directions are based on this figure. */

export interface SouthOptions {
  skin: SkinId;
  /** Slot → item, in the order in which people dress. */
  choices: Choices;
  source: RigSource;
  art: WornArt;
  material: SakuraMaterial;
  /** The bare body in its own colours. */
  body: Layer;
  /** Leaves out headgear and shoes, which have separate art and are fitted later. */
  fitsHeadAndFeet: boolean;
}

export interface SouthOutfit {
  figure: Layer;
  /** The body wearing only trousers, to tell their pixels from those of an arm beside them. */
  inTrousers: Layer;
  parts: Record<PartName, Layer>;
  headMask: Layer;
  footLayers: WornLayer[];
  attachments: Layer;
  bag: BagRig;
  weapon: RigWeaponProp;
  /** The direction in which a katana points at rest. */
  guard?: Vec2;
  /** Messages about items without art. */
  missing: string[];
}

/**
 * Slots kept out of the figure, so that their items aren't split up with the body.
 */
const ATTACHED = new Set(['belt', 'tool', 'accessory', 'charm', 'book']);

const POUCH: { from: Box; to: Box } = { from: [15, 10, 40, 47], to: [77, 55, 38, 44] };

export async function dressSouth(options: SouthOptions): Promise<SouthOutfit> {
  const { skin, choices, source, art, material, body, fitsHeadAndFeet } = options;
  const missing: string[] = [];
  const slots = entriesOf(choices).filter(([slot]) => slot !== 'weapon');
  // `layers` keeps the order of `slots` whichever load ends first, so the index pairs them below.
  // `missing` is shared by all calls and filled as they finish.
  const layers = await Promise.all(slots.map(([slot, id]) => layersOf(slot, id, options, missing)));
  const worn: Partial<Record<EquipmentKind, (typeof layers)[number]>> = Object.fromEntries(
    slots.map(([slot], i) => [slot, layers[i]!]),
  );
  const isOnBody = (slot: EquipmentKind): boolean => slot !== 'bag' && !ATTACHED.has(slot);

  // Sorting by `z` is stable, so layers of equal height stay in the order of dressing. The body is
  // copied because `wear` draws on what it is given, and the bare one is needed again below.
  const figure = wear(copyOf(body), piledUp(slots.flatMap(([slot]) => (isOnBody(slot) ? worn[slot]! : []))));
  // Looks at the choice rather than the layers: with `fitsHeadAndFeet`, chosen shoes have no
  // layers here, yet still prevent this step.
  if (choices.pants && !choices.feet) restoreBareFeet(figure, body);
  const clothes = Object.fromEntries(
    entriesOf(choices).filter(([slot]) => !fitsHeadAndFeet || (slot !== 'feet' && slot !== 'head')),
  );
  // The standing samurai's geometry is requested only for this weapon; otherwise `guard` is
  // absent.
  const katana = choices.weapon === 'sakuraKatana';
  return {
    figure,
    inTrousers: wear(copyOf(body), worn.pants ?? []),
    parts: await dressSamuraiRig(split(figure), clothes, (path) => source.sheet(path), skin),
    headMask: together(worn.head ?? []),
    footLayers: worn.feet ?? [],
    attachments: together(slots.flatMap(([slot]) => (ATTACHED.has(slot) ? worn[slot]! : []))),
    bag: makeBagRig(worn.bag ?? []),
    weapon: await loadWeapon(choices.weapon, source, material, !fitsHeadAndFeet),
    ...(katana && { guard: (await dressedFrame(source, skin, 'south')).forward }),
    missing: missing.map((id) => `${art.items.get(id)?.name ?? id} — ยังไม่มีเลเยอร์ Rig ในเกม`),
  };
}

/**
 * An empty list alone isn't an error: the early returns skip an item silently, and only one
 * without art is also added to `missing`.
 */
async function layersOf(
  slot: EquipmentKind,
  id: string,
  { skin, source, art, material, fitsHeadAndFeet }: SouthOptions,
  missing: string[],
): Promise<WornLayer[]> {
  if (fitsHeadAndFeet && (slot === 'feet' || slot === 'head')) return [];
  // Comes before the art is looked up, so these items are neither loaded nor reported as missing.
  if (expansionItem(id) || SAMURAI_CLOTH_IDS.has(id)) return [];
  if (id === 'goldPouch5' || id === 'goldPouch10') {
    const pouch = await source.sheet(`/assets/gold-pouches-v1/${id}/south.png`);
    return [{ path: '', z: 10, image: stretch(blank(), pouch, POUCH.from, POUCH.to) }];
  }
  const part = await art.part(id, slot, 'south');
  if (!part) {
    missing.push(id);
    return [];
  }
  // Loose items in these slots are left to `hangTrinkets`. In other slots they go on as usual.
  if (part.loose && isTrinket(slot)) return [];
  const samurai = Boolean(own(SAKURA_FIT_TEMPLATES, id));
  // `prepare` is awaited here for its effect alone, as `fitted` below can't wait. Cloth is
  // requested only for trousers without a samurai template, so a layer is never both fitted and
  // clad.
  const [layers, cloth] = await Promise.all([
    art.loadLayers(part.layers),
    slot === 'pants' && !samurai ? art.cloth(id, 'south') : undefined,
    samurai ? material.prepare(skin, 'south') : undefined,
  ]);
  return layers.map((layer) => {
    let { image } = layer;
    if (samurai) image = material.fitted(image, id, skin, 'south');
    if (cloth) image = clad(image, cloth);
    return { ...layer, image };
  });
}
