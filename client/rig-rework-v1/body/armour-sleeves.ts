import { hasSleeves } from '../../../shared/items/worn-things.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { nearArmPart } from '../native/arm-view.ts';
import { alphaOf, blueOf, colorOf, copyOf, greenOf, type Layer, redOf, repaint } from '../../pixels/layer.ts';
import { eachPart, sumOf } from '../../pixels/tones.ts';
import { type ArmKey, type GeneratedAnatomy, ofArms, type RegisteredBody, type Segments } from './anatomy.ts';

/** The art of torso armour has no sleeves. They are made of its cloth, in the shape of the bare arms. */

/** This armour has separate plates for the arms. */
const PLATED = 'sakuraArmor';

export function armourSleeves(
  id: string,
  art: Layer,
  base: RegisteredBody,
  anatomy: GeneratedAnatomy,
  direction: Direction,
  wearsBracers: boolean,
): Record<ArmKey, Segments> {
  if (id === PLATED) return base.armParts;
  const { profile, diagonal } = FACINGS[direction];
  const near = nearArmPart(direction);
  const cloth = materialOf(art);
  return ofArms((key) => {
    const shade = (profile || diagonal) && key !== near ? 0.9 : 1;
    const sleeve = (bare: Layer): Layer => (hasSleeves(id) ? inCloth(bare, cloth, shade) : bare);
    const [upper, fore] = anatomy.armParts[key];
    const [, bracer, hand] = base.armParts[key];
    return [sleeve(upper), wearsBracers ? bracer : sleeve(fore), hand];
  });
}

const NO_CLOTH = colorOf(50, 55, 60);

/** The most frequent colour of an area low on the armour's side. */
function materialOf({ width, height, pixels }: Layer): number {
  const [left, top] = [Math.floor(0.12 * width), Math.floor(0.62 * height)];
  const [right, end] = [left + Math.max(1, Math.floor(0.17 * width)), top + Math.max(1, Math.floor(0.16 * height))];
  const tones = new Map<number, number[]>();
  for (let y = top; y < end; y++)
    for (let x = left; x < right; x++) {
      const color = pixels[y * width + x]!;
      if (alphaOf(color) < 128 || sumOf(color) < 60) continue;
      const tone = color & 0xf0f0f0;
      tones.set(tone, [...(tones.get(tone) ?? []), color]);
    }
  let fullest: number[] = [];
  for (const colors of tones.values()) if (colors.length > fullest.length) fullest = colors;
  if (!fullest.length) return NO_CLOTH;
  const mean = (of: (color: number) => number): number =>
    fullest.reduce((sum, color) => sum + of(color), 0) / fullest.length;
  return colorOf(mean(redOf), mean(greenOf), mean(blueOf));
}

/** Darker pixels are lines and creases, not skin. */
const LINE = 150;
/** Brightness of skin that is neither in the light nor in shadow. */
const MIDDLE_TONE = 199 + 140 + 98;

/** Covers an arm with cloth, which takes over its light and shadow. */
const inCloth = (bare: Layer, cloth: number, shade: number): Layer =>
  repaint(copyOf(bare), (color) => {
    if (sumOf(color) < LINE) return color;
    const light = (shade * sumOf(color)) / MIDDLE_TONE;
    return eachPart(cloth, (part) => Math.min(255, part * light));
  });
