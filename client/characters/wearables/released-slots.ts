import { entriesOf } from '../../../shared/kit/entries.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { PANTS_ART_IDS } from './pants-visuals.ts';

/** The items that are drawn on every frame, each in the one slot it was drawn for. */
const BY_SLOT: Partial<Record<EquipmentKind, readonly string[]>> = {
  armor: ['vest', 'jacket', 'hunterJacket', 'darkHood', 'tapedRaincoat', 'restoredArmor'],
  head: ['cap', 'filterMask', 'bloodMask', 'dustGoggles', 'weldingMask', 'oldRespirator'],
  feet: ['boots', 'rubbleBoots', 'rubberSneakers'],
  bag: ['backpack', 'explorerPack2', 'patchedPack', 'medicalBag', 'silentBag', 'batteryHarness'],
  weapon: [
    'crowbar',
    'reinforcedCrowbar',
    'khomFaek',
    'restoredPistol',
    'restoredBaton',
    'kitchenKnife',
    'surgicalKnife',
    'nailedBat',
  ],
  charm: ['oldShopKeys', 'panicAmulet', 'sacredCord'],
  belt: ['toolBelt'],
  tool: ['sterileCase', 'sampleKit', 'wrappedCrowbar'],
  book: ['medicalManual', 'shortcutMap'],
  accessory: ['weaponSling', 'noiseLure', 'trapRemote', 'filterFlask'],
  arms: ['nailBracers', 'herbalWrap'],
  hands: ['scavengerGloves', 'doubleGloves', 'insulatedGloves'],
  pants: [...PANTS_ART_IDS],
};

export const RELEASED_SLOTS: Readonly<Record<string, EquipmentKind>> = Object.freeze(
  Object.fromEntries(entriesOf(BY_SLOT).flatMap(([slot, ids]) => ids.map((id) => [id, slot]))),
);

/** All trousers are drawn on these. */
export const CARGO_PANTS = 'appearance-pants-cargo';
