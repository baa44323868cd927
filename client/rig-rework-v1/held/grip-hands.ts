import type { Direction } from '../../renderer/directions.ts';
import { type ArmKey, ARMS, genderOf } from '../body/anatomy.ts';
import { viewOf, type WardrobeAssets } from '../body/wardrobe.ts';
import { beyondWrist } from '../native/arm-pose.ts';
import type { NativeRig } from '../native/model.ts';
import { alphaOf, blank, FRAME, type Layer, repaint, rowsOf, stretch, withAlpha } from '../../pixels/layer.ts';
import { sumOf } from '../../pixels/tones.ts';
import { type GripArt, RIG_WEAPONS } from './generated-weapon.ts';

/** Hands that close around a grip, and fists. Each is placed on the wrist of its arm. */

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
    /** Seen from the front, the arm on the left of the picture is the character's right one. */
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
    arm.holdingHand = gloves ? gloved(picture, arm.layers[2], arm.H[1]) : picture;
  };
  await Promise.all(ARMS.map(hold));
}

/** From this many rows below the wrist on, a glove has no cuff. */
const PALM = 4;

const byLight = (colors: Uint32Array): number[] => [...colors].sort((a, b) => sumOf(a) - sumOf(b));

/** Colours a closed hand like the glove of the open one, by matching their tones in order of brightness. */
function gloved(hand: Layer, open: Layer, wrist: number): Layer {
  const glove = byLight(rowsOf(open, Math.round(wrist) + PALM, FRAME).pixels.filter((color) => alphaOf(color) > 127));
  const skin = byLight(hand.pixels.filter((color) => alphaOf(color) > 0));
  if (!glove.length) return hand;
  const toneOf = (color: number): number => {
    const middle = (skin.indexOf(color) + skin.lastIndexOf(color)) / 2 / skin.length;
    return glove[Math.floor(middle * glove.length)]!;
  };
  const tones = new Map([...new Set(skin)].map((color) => [color, toneOf(color)]));
  return repaint(hand, (color) => withAlpha(tones.get(color)!, alphaOf(color)));
}
