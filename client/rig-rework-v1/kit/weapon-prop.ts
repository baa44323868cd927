import { distance, type Vec2 } from '../curve.ts';
import { expansionWeapon, type RigWeaponProp } from '../equipment/expansion-weapon.ts';
import { expansionItem } from '../expansion-items.ts';
import { chain, linear, pinned, rotated } from '../pixels/affine.ts';
import { alphaOf, blank, clearBox, drawThrough, type Layer, stretch } from '../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import { isCrowbar } from '../posing/weapon-swing.ts';
import type { SakuraMaterial } from './samurai-art.ts';
import { type RigSource, together, type WornArt } from './worn-art.ts';

/** The thing in somebody's hand, as the page's own posing swings it. */

const HAND: Vec2 = [117, 111];
const PISTOL = 'restoredPistol';
const PISTOL_SIZE = 1.45;
/** From a pistol's grip to its muzzle. */
const MUZZLE: Vec2 = [14.5, -13.05];

/** In the hand weapons are drawn larger than they hang: along their length, and across it. */
const SIZES: Readonly<Record<string, readonly [along: number, across: number]>> = {
  khomFaek: [0.9, 1.05],
  crowbar: [0.92, 1.18],
  reinforcedCrowbar: [0.92, 0.92],
};
const USUAL_SIZE = [1, 1.25] as const;
const ACROSS = Math.PI + 0.12;

export async function loadWeapon(
  id: string | undefined,
  skin: SkinId,
  source: RigSource,
  art: WornArt,
  material: SakuraMaterial,
): Promise<RigWeaponProp> {
  if (!id) return { prop: blank(), fingers: blank(), grip: HAND };
  if (expansionItem(id)) return expansionWeapon(id, source);
  if (id === 'sakuraKatana') {
    const { image, grip } = await material.katana();
    return {
      prop: drawThrough(blank(), image, pinned(grip, HAND, rotated(-Math.PI / 2))),
      fingers: blank(),
      grip: HAND,
    };
  }
  const part = await art.part(id, id === PISTOL ? 'east' : 'south', id);
  if (!part?.grip) throw new Error(`missing weapon ${id}`);
  const layers = await art.loadLayers(part.layers);
  const prop = together(layers.filter(({ role }) => role === 'weapon'));
  if (id === PISTOL) return pistol(prop, together(layers.filter(({ role }) => role === 'fingers')), part.grip, skin);
  const [along, across] = SIZES[id] ?? USUAL_SIZE;
  const tip = weaponTip(prop, part.grip) ?? part.grip;
  const axis = Math.atan2(tip[1] - part.grip[1], tip[0] - part.grip[0]);
  /** Crowbars are carried in both hands, across the belly. */
  const [grip, way] = isCrowbar(id) ? [HAND, ACROSS] : [part.grip, axis];
  const sized = chain(rotated(way), linear(along, 0, 0, across), rotated(-axis));
  return { prop: drawThrough(blank(), prop, pinned(part.grip, grip, sized)), fingers: blank(), grip };
}

function pistol(prop: Layer, drawnFingers: Layer, [x, y]: Vec2, skin: SkinId): RigWeaponProp {
  const grip: Vec2 = skin === 'female-01' ? [112, 86] : [111, 87];
  const box = [x - 8, y - 7, 16, 16] as const;
  clearBox(prop, [grip[0] - 7, grip[1] - 4, 9, 16]);
  return {
    prop: drawThrough(blank(), prop, pinned(grip, grip, linear(PISTOL_SIZE, 0, 0, PISTOL_SIZE))),
    fingers: stretch(blank(), drawnFingers, box, box),
    grip,
  };
}

/** The pixel farthest from the grip. */
export function weaponTip({ width, pixels }: Layer, grip: Vec2): Vec2 | undefined {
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
