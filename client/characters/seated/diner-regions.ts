/*
 * Splits one painted frame into a layer per region. A pixel stays in a layer if it isn't fully
 * transparent, lies in the region's rectangle and passes its colour test; the others become 0.
 * Regions are tested independently of each other, so the order of `REGIONS` doesn't affect what a
 * mask contains.
 */
import { alphaOf, blueOf, copyOf, greenOf, type Layer, redOf, repaint } from '../../pixels/layer.ts';
import { type Region, REGIONS } from '../body-regions.ts';

/**
 * Finds hair, clothes and skin of a diner by position and colour. The diner is painted together with table and plate,
 * and the meal must keep its colours.
 */

type Gender = 'male' | 'female';
type Place = readonly [left: number, top: number, right: number, bottom: number];

/**
 * Edges are inclusive. Hair and shirt share rows 53 to 68, where only the colour tells them apart.
 */
const PLACES: Readonly<Record<Region, Place>> = {
  hairColor: [105, 13, 159, 68],
  shirt: [105, 53, 166, 125],
  pants: [81, 108, 157, 179],
  skin: [84, 13, 166, 179],
};

const isBright = (r: number, g: number, b: number): boolean => r > 1.11 * g && g > 1.08 * b && r > 145;

const LOOKS: Readonly<Record<Region, (r: number, g: number, b: number, gender: Gender) => boolean>> = {
  // A dark grey such as 100, 95, 90 is hair for a woman but not for a man, whose limits for green
  // and blue are lower.
  hairColor: (r, g, b, gender) => (gender === 'female' ? r < 115 && g < 105 && b < 105 : r < 130 && g < 85 && b < 65),
  shirt: (r, g, b) => r >= 185 && g >= 180 && b >= 145 && r >= g && g >= b,
  pants: (r, g, b) => r >= 24 && r <= 110 && Math.abs(r - g) <= 14 && Math.abs(g - b) <= 20,
  skin: isBright,
};

const lies = ([left, top, right, bottom]: Place, x: number, y: number): boolean =>
  x >= left && x <= right && y >= top && y <= bottom;

export const eatingAppearanceRegion = (
  gender: Gender,
  region: Region,
  x: number,
  y: number,
  r: number,
  g: number,
  b: number,
  a: number,
): boolean => a > 0 && lies(PLACES[region], x, y) && LOOKS[region](r, g, b, gender);

/** Masks of a diner's regions to recolour. */
export const dinerRegions = (frame: Layer, gender: Gender): Partial<Record<Region, Layer>> =>
  Object.fromEntries(
    REGIONS.map((region) => [
      region,
      kept(frame, (x, y, r, g, b, a) => eatingAppearanceRegion(gender, region, x, y, r, g, b, a)),
    ]),
  );

type Test = (x: number, y: number, r: number, g: number, b: number, a: number) => boolean;

/**
 * Works on a copy, since the same frame is read again for the next region.
 */
const kept = (frame: Layer, test: Test): Layer =>
  repaint(copyOf(frame), (color, x, y) =>
    test(x, y, redOf(color), greenOf(color), blueOf(color), alphaOf(color)) ? color : 0,
  );
