import type { Direction } from '../../renderer/directions.ts';
import { type ArmKey, ARMS, genderOf } from '../body/anatomy.ts';
import { viewOf, type WardrobeAssets } from '../body/wardrobe.ts';
import { beyondWrist } from '../native/arm-pose.ts';
import type { NativeRig } from '../native/model.ts';
import {
  alphaOf,
  blank,
  blueOf,
  colorOf,
  greenOf,
  type Layer,
  redOf,
  repaint,
  stretch,
  withAlpha,
} from '../../pixels/layer.ts';
import { sumOf } from '../../pixels/tones.ts';
import { type GripArt, RIG_WEAPONS } from './generated-weapon.ts';

/** Hands that close round a grip, and fists. Each is set on the wrist of its arm. */

export const PUNCH = '/assets/rig-punch-v30/catalog.json';
const SIZES = {
  grip: { female: [9, 11], male: [10, 11] },
  fist: { female: [8, 10], male: [9, 10] },
} as const;

export async function registerGeneratedGripHands(
  rig: NativeRig<Layer>,
  assets: WardrobeAssets,
  skinId: string,
  direction: Direction,
  gloves = false,
  punch = false,
): Promise<void> {
  const { grips } = await assets.json<{ grips: GripArt }>(punch ? PUNCH : RIG_WEAPONS);
  const gender = genderOf(skinId);
  const west = direction.includes('west');
  const [width, height] = SIZES[punch ? 'fist' : 'grip'][gender];
  const hold = async (key: ArmKey): Promise<void> => {
    const arm = rig.armModels[key];
    /** The arm on the left of who faces the viewer is their right one. */
    const hand = (key === 'la') === west ? 'l' : 'r';
    const art = await assets.sheet(grips[`${gender}-${hand}`]![viewOf(direction)]!.path);
    const [x, y] = beyondWrist(arm);
    const picture = stretch(
      blank(),
      art,
      [0, 0, art.width, art.height],
      [x - width / 2, y - 0.45 * height, width, height],
      { flip: west },
    );
    if (punch) repaint(picture, (color) => (alphaOf(color) < 128 ? 0 : withAlpha(color, 255)));
    arm.holdingHand = gloves ? gloved(picture, arm.layers[2]) : picture;
  };
  await Promise.all(ARMS.map(hold));
}

const TINT = 0.75;

/** Takes the glove's colour from the open hand; lines and shadows stay dark. */
function gloved(hand: Layer, open: Layer): Layer {
  const glove = open.pixels.filter((color) => alphaOf(color) > 0 && sumOf(color) > 150);
  if (!glove.length) return hand;
  const mean = (of: (color: number) => number): number =>
    glove.reduce((sum, color) => sum + of(color), 0) / glove.length;
  const tone = [mean(redOf), mean(greenOf), mean(blueOf)] as const;
  return repaint(hand, (color) => {
    if (sumOf(color) < 140) return color;
    const mixed = (part: number, i: 0 | 1 | 2): number => Math.round(part + (tone[i] - part) * TINT);
    return colorOf(mixed(redOf(color), 0), mixed(greenOf(color), 1), mixed(blueOf(color), 2), alphaOf(color));
  });
}
