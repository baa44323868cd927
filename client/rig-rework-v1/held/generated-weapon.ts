/*
 * Prepares weapon pictures so that the grip of each lies on the same pivot, which lets a pose
 * rotate them without knowing how they were drawn. Measured weapons stand upright in their
 * pictures and only need scaling, whereas those of the expansion catalogue are also turned. Both
 * then pass the mirroring step for weapons that lean left. Ranged weapons finally get a second
 * picture, seen along the barrel, if the catalogue has one for the direction. An id that neither
 * source knows gives undefined.
 */
import { EXPANSION_WEAPON_ACTIONS } from '../../../shared/combat/expansion-weapon-actions.ts';
import { MEASURED_WEAPONS } from '../../../shared/items/held-things.ts';
import type { MeasuredWeapon } from '../../../shared/items/held-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { WardrobeAssets } from '../body/wardrobe.ts';
import { distance, type Vec2 } from '../../pixels/curve.ts';
import type { ExpansionCatalog, ExpansionWeaponArt } from '../equipment-art.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import type { GeneratedWeapon } from '../native/model.ts';
import { chain, linear, mapped, pinned, rotated } from '../../pixels/affine.ts';
import { blank, drawThrough, type Layer, mirrored, stretch } from '../../pixels/layer.ts';
import { isSolid, meanColumn } from '../../pixels/rows.ts';

/** Separate pictures of weapons, which are rotated about their grip. */

/** The side to which a weapon leans, 1 for right: ahead, or away from the body in front and rear views. */
export function leanOf(id: string, direction: Direction): 1 | -1 {
  const { forward, depth } = FACINGS[direction];
  if (Math.abs(forward) > 0.01) return forward > 0 ? 1 : -1;
  // Two booleans are compared here, as > binds more tightly than ===. With a positive depth, a
  // weapon in the right hand leans right; with a negative one, it leans left. The left hand
  // reverses both.
  return (gripSideOf(id) === 'r') === depth > 0 ? 1 : -1;
}

/** The arm that holds a weapon, named as in `ArmView`. */
export const gripSideOf = (id: string): Side => (id === 'sakuraKatana' ? 'l' : 'r');

type View = 'face' | 'oblique';

/** `/assets/rig-weapons-v26/catalog.json`; `grips` are hands by body and side, each from five directions. */
export interface RigWeaponCatalog {
  items: Readonly<Record<string, Readonly<Record<View, { path: string }>>>>;
  grips: GripArt;
  endOn?: Readonly<Partial<Record<Direction, Readonly<Record<string, EndOnArt>>>>>;
}
/** A ranged weapon seen along its barrel; points are in pixels of the picture. */
export interface EndOnArt {
  path: string;
  grip: Vec2;
  tip: Vec2;
}
export type GripArt = Readonly<Record<string, Readonly<Record<string, { path: string }>>>>;

export const RIG_WEAPONS = '/assets/rig-weapons-v26/catalog.json';

const PIVOT: Vec2 = [96, 112];
const RANGED = new Set(['pistol', 'rifle', 'crossbow']);
export const isRanged = (family: string): boolean => RANGED.has(family);

export async function loadGeneratedWeapon(
  assets: WardrobeAssets,
  id: string,
  direction: Direction,
): Promise<GeneratedWeapon<Layer> | undefined> {
  const weapon = await sideOn(assets, id, direction);
  if (!weapon || !isRanged(weapon.family)) return weapon;
  const art = own((await assets.json<RigWeaponCatalog>(RIG_WEAPONS)).endOn?.[direction] ?? {}, id);
  if (!art) return weapon;
  // The linear part is the identity, so the picture is only shifted. The tip must go through the
  // same map, or it would no longer match the image.
  const map = pinned(art.grip, PIVOT, linear(1, 0, 0, 1));
  const image = drawThrough(blank(), await assets.sheet(art.path), map);
  return { ...weapon, endOn: { image, tip: mapped(map, art.tip) } };
}

async function sideOn(
  assets: WardrobeAssets,
  id: string,
  direction: Direction,
): Promise<GeneratedWeapon<Layer> | undefined> {
  const known = own(MEASURED_WEAPONS, id);
  // Measured weapons take precedence over the expansion catalogue. Each of them needs an entry
  // with both views in the rig catalogue, as the lookup below doesn't check for one.
  if (known) {
    const { items } = await assets.json<RigWeaponCatalog>(RIG_WEAPONS);
    const view: View = Math.abs(FACINGS[direction].forward) > 0.4 ? 'oblique' : 'face';
    return edgeAhead(upright(id, known, view, await assets.sheet(items[id]![view].path)), direction);
  }
  const { weapons } = await assets.json<ExpansionCatalog>(EXPANSION_CATALOG);
  const art = own(weapons, id);
  return art && edgeAhead(pointed(id, art, direction, await assets.sheet(art.path)), direction);
}

/** Mirrors weapons that lean to the left, so that edges and hooks point there. Guns are turned when they are aimed. */
function edgeAhead(weapon: GeneratedWeapon<Layer>, direction: Direction): GeneratedWeapon<Layer> {
  const { id, family, image, tip, supportPoint } = weapon;
  if (isRanged(family) || leanOf(id, direction) > 0) return weapon;
  // Reflects a point about the pivot's column, as is done with the image: x = 80 becomes 112. The
  // grip lies on that column and so stays in place.
  const seen = ([x, y]: Vec2): Vec2 => [2 * PIVOT[0] - x, y];
  return {
    ...weapon,
    image: mirrored(image, PIVOT[0]),
    tip: seen(tip),
    supportPoint: supportPoint && seen(supportPoint),
  };
}

function upright(
  id: string,
  { length, gripRow, family, twoHand }: MeasuredWeapon,
  view: View,
  art: Layer,
): GeneratedWeapon<Layer> {
  const { width, height } = art;
  const isPistol = family === 'pistol';
  // A pistol lies on its side in its picture, so its length is measured along the width. Other
  // weapons stand with the tip at the top: a length of 80 and a height of 400 give a scale of 0.2.
  const scale = length / (isPistol ? width : height);
  const grip = gripRow * height;
  const near = 0.025 * height;
  // Averages a band of rows around the grip, as a single row could be empty or uneven. With a
  // height of 400 and the grip at row 300, the band reaches from 290 to 310. Without solid pixels,
  // the middle of the picture is used.
  const gripColumn = meanColumn(art, Math.ceil(grip - near), Math.floor(grip + near) + 1, isSolid) ?? width / 2;
  const tipColumn = meanColumn(art, 0, Math.ceil(0.04 * height), isSolid) ?? width / 2;
  // Chosen so that the scaled grip lands on the pivot. With a scale of 0.2, a grip at column 50
  // and row 300 gives left = 96 - 10 = 86 and top = 112 - 60 = 52.
  const [left, top] = [PIVOT[0] - gripColumn * scale, PIVOT[1] - grip * scale];
  return {
    id,
    image: stretch(blank(), art, [0, 0, width, height], [left, top, width * scale, height * scale]),
    pivot: PIVOT,
    tip: isPistol ? [left + width * scale, top + (height * scale) / 5] : [left + tipColumn * scale, top],
    family,
    twoHand,
    view,
    newArt: true,
    expansion: false,
    contact: 0.22,
  };
}

/** The middle of a barrel's end. The catalogue's tip is level with the grip, but barrels are above it. */
function muzzleOf({ width, height, pixels }: Layer, [x, level]: Vec2): Vec2 {
  // The column just inside the tip, as the one at the tip itself may already be empty.
  const column = Math.round(x) - 1;
  const rows = Array.from({ length: height }, (_, y) => y).filter((y) => isSolid(pixels[y * width + column]!));
  // Only the first and last solid rows count, so gaps between them don't matter. The added 1
  // includes the full height of the last row: rows 100 to 103 give 102.
  return rows.length ? [x, (rows[0]! + rows.at(-1)! + 1) / 2] : [x, level];
}

const POLES = new Set(['spear', 'pole', 'glaive']);
const BOTH_HANDS = new Set(['heavy', 'heavyBlade', 'rifle', 'crossbow', ...POLES]);
/**
 * These need both hands by their id, whatever their family is.
 */
const BOTH_HANDS_ON = new Set(['weapon-terminalCompact', 'weapon-civicServicePistol']);

/** Rotates and scales a weapon of the outer districts, as their pictures have any orientation. */
function pointed(id: string, art: ExpansionWeaponArt, direction: Direction, image: Layer): GeneratedWeapon<Layer> {
  const { grip, tip, worldLength, motionFamily: family, support } = art;
  // Guns end up pointing right, and all other weapons up. If the tip is straight to the right of
  // the grip, a gun isn't turned, and a blade is turned by -90°.
  const turn = (isRanged(family) ? 0 : -Math.PI / 2) - Math.atan2(tip[1] - grip[1], tip[0] - grip[0]);
  // Grip and tip must be different points, as their distance is the divisor.
  const scale = worldLength / distance(grip, tip);
  const map = pinned(grip, PIVOT, chain(rotated(turn), linear(scale, 0, 0, scale)));
  const drawn = drawThrough(blank(), image, map);
  return {
    id,
    image: drawn,
    pivot: PIVOT,
    tip: isRanged(family) ? muzzleOf(drawn, mapped(map, tip)) : mapped(map, tip),
    family,
    twoHand: BOTH_HANDS.has(family) || BOTH_HANDS_ON.has(id),
    view: direction,
    newArt: true,
    expansion: true,
    supportPoint: support ? mapped(map, support) : POLES.has(family) ? [PIVOT[0], PIVOT[1] + 18] : undefined,
    contact: own(EXPANSION_WEAPON_ACTIONS, id)?.contact ?? 0.5,
  };
}
