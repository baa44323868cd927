import { distance, type Vec2 } from '../../pixels/curve.ts';
import { BARREL } from '../equipment/expansion-motion.ts';
import { expansionWeapon, type RigWeaponProp } from '../equipment/expansion-weapon.ts';
import { expansionItem } from '../expansion-items.ts';
import { loadGeneratedWeapon } from '../held/generated-weapon.ts';
import { pinned, rotated } from '../../pixels/affine.ts';
import { alphaOf, blank, drawThrough, type Layer } from '../../pixels/layer.ts';
import type { SakuraMaterial } from './samurai-armour.ts';
import type { RigSource } from './worn-art.ts';

/** The weapon in a hand, as `kitPose` moves it. */

const HAND: Vec2 = [117, 111];
const PISTOL = 'restoredPistol';
/** Offset from a pistol's grip to its muzzle. */
const MUZZLE: Vec2 = [14.5, -13.05];

const ACROSS = Math.PI / 2;
/** The angles that swings expect of a weapon at rest. All others stand upright in the hand. */
const LIES: Readonly<Record<string, number>> = {
  crowbar: ACROSS,
  reinforcedCrowbar: ACROSS,
  sakuraKatana: -ACROSS,
  khomFaek: -ACROSS,
  nailedBat: Math.PI,
  [PISTOL]: -BARREL,
};

/** Not `isDrawn` for bodies with separate weapon art, which only need to know how it is held. */
export async function loadWeapon(
  id: string | undefined,
  source: RigSource,
  material: SakuraMaterial,
  isDrawn: boolean,
): Promise<RigWeaponProp> {
  if (id && expansionItem(id)) return expansionWeapon(id, source, isDrawn);
  if (!id || !isDrawn) return { prop: blank(), grip: HAND };
  const whole = id === 'sakuraKatana' ? await material.katana() : await wholeWeapon(id, source);
  return { prop: drawThrough(blank(), whole.image, pinned(whole.grip, HAND, rotated(LIES[id] ?? 0))), grip: HAND };
}

/** The weapon's own picture, as the art of worn items shows it pointing at the viewer, and thus too short. */
async function wholeWeapon(id: string, source: RigSource): Promise<{ image: Layer; grip: Vec2 }> {
  const weapon = await loadGeneratedWeapon(source, id, 'south');
  if (!weapon) throw new Error(`missing weapon ${id}`);
  return { image: weapon.image, grip: weapon.pivot };
}

/** The pixel farthest from the grip. */
function weaponTip({ width, pixels }: Layer, grip: Vec2): Vec2 | undefined {
  let [farthest, tip]: [number, Vec2 | undefined] = [0, undefined];
  pixels.forEach((color, i) => {
    if (!alphaOf(color)) return;
    const at: Vec2 = [i % width, Math.floor(i / width)];
    const far = distance(at, grip);
    if (far > farthest) [farthest, tip] = [far, at];
  });
  return tip;
}

export const tipOf = (id: string | undefined, { prop, grip }: RigWeaponProp): Vec2 | undefined =>
  id === PISTOL ? [grip[0] + MUZZLE[0], grip[1] + MUZZLE[1]] : weaponTip(prop, grip);
