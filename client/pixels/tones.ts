import { alphaOf, blueOf, colorOf, copyOf, greenOf, type Layer, redOf, repaint } from './layer.ts';

/** What a pixel shows, told by its colour, and other colours in its place. */

/** How bright a colour is, up to 765. */
export const sumOf = (color: number): number => redOf(color) + greenOf(color) + blueOf(color);

type ColorTest = (color: number) => boolean;

/** Solid, brighter than `dark`, and by so much redder than green and greener than blue. */
const skin =
  (dark: readonly [red: number, green: number, blue: number], overGreen: number, overBlue: number, alpha = 128) =>
  (color: number): boolean => {
    const [r, g, b] = [redOf(color), greenOf(color), blueOf(color)];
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

/** A colour with each of its parts changed alike. */
export const eachPart = (color: number, change: (part: number) => number, alpha = alphaOf(color)): number =>
  colorOf(
    Math.round(change(redOf(color))),
    Math.round(change(greenOf(color))),
    Math.round(change(blueOf(color))),
    alpha,
  );

/** The colour that `#rrggbb` names. */
export function colourNamed(hex: string): number {
  const rgb = parseInt(hex.slice(1), 16);
  return colorOf(rgb >> 16, (rgb >> 8) & 255, rgb & 255);
}

/** A dye as it looks in a light of 1, in shadow below it, and above it the whiter the more it shines. */
export function dyed(dye: number, light: number, shine: number, alpha: number): number {
  const white = Math.min(0.45, (light - 1) * shine);
  return eachPart(dye, (part) => (light <= 1 ? part * light : part + (255 - part) * white), alpha);
}

/** Lines and folds; nobody looks at how they are coloured. */
const LINE = 60;
/** Black cloth shows its folds too. */
const DARKEST = 34;

/** How bright the tone is that fills most of a picture. */
function mainBrightness({ pixels }: Layer): number {
  const counts = new Map<number, number>();
  for (const color of pixels)
    if (alphaOf(color) >= 128 && sumOf(color) >= LINE) counts.set(color, (counts.get(color) ?? 0) + 1);
  const [most] = [...counts].reduce((first, other) => (other[1] > first[1] ? other : first), [0, 0]);
  return sumOf(most);
}

/** A thing in one colour, which its main tone takes on; all others keep their place between light and shadow. */
export function inDye(thing: Layer, hex: string): Layer {
  const main = mainBrightness(thing);
  const dye = eachPart(colourNamed(hex), (part) => Math.max(DARKEST, part));
  return repaint(copyOf(thing), (color) =>
    sumOf(color) < LINE ? color : dyed(dye, sumOf(color) / main, 0.5, alphaOf(color)),
  );
}
