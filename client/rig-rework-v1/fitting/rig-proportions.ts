import { SIDES } from '../../renderer/facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import type { SkinId } from '../policy.ts';
import { blank, type Box, clearBox, copyOf, FRAME, type Layer, stretch } from '../../pixels/layer.ts';

const SHORTER = 0.86;
const SOLE: Box = [0, 175, FRAME, 17];
const BOOT = 19 / 26;

const shortened = (part: Layer, from: number, height: number, to: number): Layer =>
  stretch(blank(), part, [0, from, FRAME, height], [0, to, FRAME, height * SHORTER]);

/** Makes the boot of a leg lower, as needed under armour. */
export function lowerBoot(leg: Layer): Layer {
  const [x, y, width, height] = SOLE;
  return stretch(clearBox(copyOf(leg), SOLE), leg, SOLE, [x, y, width, height * BOOT]);
}

/** Armour reaches far down, so the trunk below it is shorter, and the legs begin higher. */
export function balanceArmourRig(kit: RigPartKit, skin: SkinId, { helmet = true } = {}): RigPartKit {
  kit.torso = shortened(kit.torso, 47, 56, 47);
  kit.pelvis = shortened(kit.pelvis, 90, 53, 84);
  if (helmet) kit.head = stretch(blank(), kit.head, [0, 9, FRAME, 50], [4.8, 13, 182.4, 46]);
  if (skin === 'female-01' && kit.rigidLowerLegs)
    for (const side of SIDES) kit[`${side}lower`] = lowerBoot(kit[`${side}lower`]!);
  kit.balancedProportions = true;
  return kit;
}
