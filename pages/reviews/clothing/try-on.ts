/*
 * Holds the state of a fitting and turns it into the visuals that a character is drawn with. The
 * functions change the given object in place. `worn` is what shows now, while `chosen` remembers
 * the ordinary clothes, so they return after an outfit that hides them. Putting on an ordinary
 * item removes the set's piece from that slot and toggling a piece removes the ordinary item, and
 * `visualsOf` finally merges both.
 */
import { SAKURA_FIT_TEMPLATES } from '../../../client/characters/sakura/sakura-fit-templates.ts';
import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import { CLOTHING_PRESETS } from './sakura-clothing-review-catalog.ts';

/** The clothes being tried on, one per slot. */

export type Gear = Record<string, string>;

export type Outfit = 'weapon-only' | 'sakura' | 'ordinary' | 'ordinary-helmet' | 'mixed';

/** The entry for a combination chosen by hand. */
export const CUSTOM = 'custom';

export interface TryOn {
  outfit: Outfit;
  preset: string;
  pieces: Set<string>;
  worn: Gear;
  /** The last chosen ordinary clothes. */
  chosen: Gear;
  /** Used if nothing else was chosen. */
  armor: string;
}

export const PIECES = Object.keys(SAKURA_FIT_TEMPLATES);
/**
 * The piece must be in SAKURA_ITEMS, otherwise reading its kind throws.
 */
export const slotOf = (piece: string): string => SAKURA_ITEMS[piece]!.kind;
const pieceFor = (slot: string): string => PIECES.find((piece) => slotOf(piece) === slot) ?? '';
const HELMET = pieceFor('head');

const ORDINARY: Gear = {
  head: 'cap',
  armor: 'tapedRaincoat',
  pants: 'hunterTrousers',
  feet: 'boots',
  bag: 'backpack',
  hands: 'scavengerGloves',
  arms: 'nailBracers',
  belt: 'toolBelt',
  tool: 'sterileCase',
  accessory: 'weaponSling',
  charm: 'panicAmulet',
  book: 'medicalManual',
};

/**
 * `worn` and `chosen` are separate copies, because `wearOrdinary` writes to both and ORDINARY must
 * stay intact for the next start.
 */
export const startTryingOn = (): TryOn => ({
  outfit: 'ordinary',
  preset: CUSTOM,
  pieces: new Set(),
  worn: { ...ORDINARY },
  chosen: { ...ORDINARY },
  armor: ORDINARY.armor!,
});

/** Slots with ordinary clothes in the mixed outfit; the set's pieces fill the others. */
const MIXED = ['armor', 'pants', 'feet'];

export function wearOutfit(look: TryOn, outfit: Outfit): void {
  const { chosen } = look;
  // Takes out only the head slot, which the helmet needs.
  const { head: _, ...bareheaded } = chosen;
  const below = Object.fromEntries(Object.entries(chosen).filter(([slot]) => MIXED.includes(slot)));
  // Every `worn` here is a new object, so a later `togglePiece` can delete from it without losing
  // the item in `chosen`.
  const outfits: Record<Outfit, [worn: Gear, pieces: string[]]> = {
    'weapon-only': [{}, []],
    sakura: [{}, PIECES],
    ordinary: [{ ...chosen }, []],
    'ordinary-helmet': [bareheaded, [HELMET]],
    mixed: [below, PIECES.filter((piece) => !MIXED.includes(slotOf(piece)))],
  };
  const [worn, pieces] = outfits[outfit];
  Object.assign(look, { outfit, worn, pieces: new Set(pieces) });
}

export function wearPreset(look: TryOn, preset: string): void {
  const gear = CLOTHING_PRESETS[preset]?.gear;
  // An unknown name, CUSTOM included, only marks the look as custom and leaves the clothes alone.
  look.preset = gear ? preset : CUSTOM;
  if (!gear) return;
  look.chosen = { ...gear };
  // The helmet stays on if it was combined with ordinary clothes; the other outfits give way to
  // plain ordinary ones, as they would hide some or all of the preset.
  wearOutfit(look, look.outfit === 'ordinary-helmet' ? 'ordinary-helmet' : 'ordinary');
}

/** An empty name removes the item. */
export function wearOrdinary(look: TryOn, slot: string, item: string): void {
  for (const gear of [look.worn, look.chosen]) {
    if (item) gear[slot] = item;
    else delete gear[slot];
  }
  if (slot === 'armor') look.armor = item;
  // The helmet and a head item share a slot, so this outfit ends when that slot is changed by
  // hand.
  if (slot === 'head' && look.outfit === 'ordinary-helmet') look.outfit = 'ordinary';
  look.pieces.delete(pieceFor(slot));
  look.preset = CUSTOM;
}

export function togglePiece(look: TryOn, piece: string): void {
  delete look.worn[slotOf(piece)];
  if (!look.pieces.delete(piece)) look.pieces.add(piece);
}

export function visualsOf({ worn, pieces }: TryOn, weapon: string): EquipmentVisuals {
  // Pieces are spread last and win if a slot is also in `worn`.
  const gear = { ...worn, ...Object.fromEntries([...pieces].map((piece) => [slotOf(piece), piece])) };
  if (weapon) gear.weapon = weapon;
  return Object.fromEntries(Object.entries(gear).map(([slot, id]) => [slot, { type: id, artId: id }]));
}
