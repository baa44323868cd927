/*
 * Offers the ordinary items that can be worn in each slot and builds ready-made outfits from them.
 * The outfits start from one base of five slots and replace or add others. Those for crafting sets
 * are derived from the crafting table, but take only pieces that the list of choices names for the
 * same slot. Display names come from the shared tables first, with a small local table behind
 * them.
 */
import { PANTS_ART_IDS } from '../../../client/characters/wearables/pants-visuals.ts';
import { CRAFT_ITEMS, SETS } from '../../../shared/crafting/crafting.ts';
import { EQUIPMENT_ITEMS } from '../../../shared/items/customization.ts';
import { own } from '../../../shared/kit/own.ts';

/** Ordinary clothes to combine with the Sakura set: only those with art for both bodies and all sides. */

type Gear = Readonly<Record<string, string>>;

const ids = (list: string): readonly string[] => list.split(' ');

export const CLOTHING_CHOICES: Readonly<Record<string, readonly string[]>> = {
  armor: ids('jacket hunterJacket tapedRaincoat darkHood restoredArmor vest'),
  pants: [...PANTS_ART_IDS],
  feet: ids('boots rubbleBoots rubberSneakers'),
  hands: ids('scavengerGloves doubleGloves insulatedGloves'),
  arms: ids('nailBracers herbalWrap'),
  head: ids('cap filterMask bloodMask dustGoggles weldingMask oldRespirator'),
  bag: ids('backpack explorerPack2 patchedPack medicalBag silentBag batteryHarness'),
  belt: ids('toolBelt'),
  tool: ids('sterileCase wrappedCrowbar sampleKit'),
  accessory: ids('weaponSling noiseLure trapRemote filterFlask'),
  charm: ids('panicAmulet oldShopKeys sacredCord'),
  book: ids('medicalManual shortcutMap'),
};

/**
 * Object.fromEntries keeps the last entry of a key, so set pieces listed after these replace them,
 * and slots that the set lacks stay as they are here.
 */
const BASE: Gear = { head: 'cap', armor: 'jacket', pants: 'patchedTrousers', feet: 'boots', bag: 'backpack' };

/** The basic clothes with the available pieces of a set. */
const gearOf = (set: string): Gear =>
  Object.fromEntries([
    ...Object.entries(BASE),
    ...Object.entries(CRAFT_ITEMS)
      .filter(([id, { setId, kind }]) => setId === set && own(CLOTHING_CHOICES, kind)?.includes(id))
      .map(([id, { kind }]) => [kind, id]),
  ]);

/**
 * The two handmade outfits are spread in last, so a crafting set with the id `work` or `field`
 * would be replaced by them.
 */
export const CLOTHING_PRESETS: Readonly<Record<string, { name: string; gear: Gear }>> = {
  basic: { name: 'ชุดพื้นฐาน', gear: BASE },
  ...Object.fromEntries(
    Object.entries(SETS)
      .filter(([id]) => id !== 'sakura')
      .map(([id, { name }]) => [id, { name, gear: gearOf(id) }]),
  ),
  work: {
    name: 'ชุดทำงาน',
    gear: {
      ...BASE,
      pants: 'rubberWorkTrousers',
      hands: 'insulatedGloves',
      head: 'weldingMask',
      armor: 'restoredArmor',
    },
  },
  field: {
    name: 'ชุดเกราะสนาม',
    gear: { ...BASE, armor: 'vest', pants: 'fieldArmorTrousers', arms: 'nailBracers', hands: 'scavengerGloves' },
  },
};

const NAMES: Gear = { vest: 'เสื้อเกราะ', filterMask: 'หน้ากากกรอง', explorerPack2: 'เป้นักสำรวจ' };

/**
 * An id found in no table is returned unchanged, so there is text to show for it.
 */
export const clothingName = (id: string): string =>
  own(CRAFT_ITEMS, id)?.name ?? own(EQUIPMENT_ITEMS, id)?.name ?? own(NAMES, id) ?? id;
