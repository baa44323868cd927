import { alphaOf, blueOf, colorOf, copyOf, greenOf, type Layer, redOf, repaint } from './layer.ts';

/** Recognising parts by colour, and changing colours. */

/** Brightness of a colour, up to 765. */
export const sumOf = (color: number): number => redOf(color) + greenOf(color) + blueOf(color);

type ColorTest = (color: number) => boolean;

/** Opaque, brighter than `dark`, and with red above green above blue by that factor. */
const skin =
  (dark: readonly [red: number, green: number, blue: number], overGreen: number, overBlue: number, alpha = 128) =>
  (color: number): boolean => {
    const r = redOf(color);
    const g = greenOf(color);
    const b = blueOf(color);
    const isBright = alphaOf(color) > alpha && r > dark[0] && g > dark[1] && b > dark[2];
    return isBright && r > overGreen * g && g > overBlue * b;
  };

/** Skin where a bare head meets a bare trunk. */
export const isBareNeck: ColorTest = skin([100, 0, 0], 1.15, 1.05);
/** Skin between hair and collar. */
export const isBodySkin: ColorTest = skin([120, 75, 45], 1.17, 1.12);
/** Skin under a hat, in full light. */
export const isFace: ColorTest = skin([190, 0, 0], 1.2, 1.1);
/** Skin between the straps of a helmet, which may be as warm. */
export const isHelmetFace: ColorTest = skin([150, 90, 55], 1.15, 1.05, 127);

const isWarm = skin([190, 100, 70], 1.25, 1.1, 0);
/** Skin of the figure from which clothes are taken; yellow cloth is none. */
export const isWearerSkin: ColorTest = (color) => isWarm(color) && greenOf(color) < 1.65 * blueOf(color);

/** Applies a function to red, green and blue. */
export const eachPart = (color: number, change: (part: number) => number, alpha = alphaOf(color)): number =>
  colorOf(
    Math.round(change(redOf(color))),
    Math.round(change(greenOf(color))),
    Math.round(change(blueOf(color))),
    alpha,
  );

/** Parses `#rrggbb`. */
export function colourNamed(hex: string): number {
  const rgb = parseInt(hex.slice(1), 16);
  return colorOf(rgb >> 16, (rgb >> 8) & 255, rgb & 255);
}

/** A dye in light or shadow: 1 is unchanged, less is darker, more is whiter depending on `shine`. */
export function dyed(dye: number, light: number, shine: number, alpha: number): number {
  const white = Math.min(0.45, (light - 1) * shine);
  return eachPart(dye, (part) => (light <= 1 ? part * light : part + (255 - part) * white), alpha);
}

/** Darker pixels are lines and folds, which don't count as the main colour. */
const LINE = 60;
/** Minimum brightness, so that folds are visible in black cloth. */
const DARKEST = 34;

/** Brightness of the most frequent tone. */
function mainBrightness({ pixels }: Layer): number {
  const counts = new Map<number, number>();
  for (const color of pixels)
    if (alphaOf(color) >= 128 && sumOf(color) >= LINE) counts.set(color, (counts.get(color) ?? 0) + 1);
  const [most] = [...counts].reduce((first, other) => (other[1] > first[1] ? other : first), [0, 0]);
  return sumOf(most);
}

/** Dyes a picture: its main tone gets the colour, and others stay lighter or darker. */
export function inDye(thing: Layer, hex: string): Layer {
  const main = mainBrightness(thing);
  const dye = eachPart(colourNamed(hex), (part) => Math.max(DARKEST, part));
  return repaint(copyOf(thing), (color) =>
    sumOf(color) < LINE ? color : dyed(dye, sumOf(color) / main, 0.5, alphaOf(color)),
  );
}
