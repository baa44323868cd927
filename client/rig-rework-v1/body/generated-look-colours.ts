import type { Appearance } from '../../../shared/types/appearance.ts';
import { alphaOf, blueOf, copyOf, FRAME, greenOf, type Layer, redOf } from '../../pixels/layer.ts';
import { colourNamed, dyed } from '../../pixels/tones.ts';
import { type GeneratedAnatomy, ofLegs } from './anatomy.ts';
import { validHairColour } from './hair-catalog.ts';
import { legSegmentsOf } from './legs.ts';

/** Gives the undershirt and shorts of a body the colours that a player has chosen, and keeps the shading. */

type Region = 'shirt' | 'pants';

/** The original colour of a garment, and its brightness where it is lit. */
const AUTHORED: Record<Region, { colour: string; brightness: number }> = {
  shirt: { colour: '#e3d8ba', brightness: 216 },
  pants: { colour: '#414853', brightness: 65 },
};

const OUTLINE = 14;

/** The garment to which a pixel of the body belongs, according to its colour and row. */
export function baseClothingRegion(
  r: number,
  g: number,
  b: number,
  y: number,
  leg = false,
  head = false,
): Region | undefined {
  const brightness = (r + g + b) / 3;
  if (head || brightness <= OUTLINE) return undefined;
  if (r > 1.13 * g && g > 1.09 * b && r - g > 20 && r - b > 60) return undefined;
  if (leg) return y >= 115 && y <= 150 ? 'pants' : undefined;
  if (y >= 49 && y <= 103 && (y < 100 || brightness > 115)) return 'shirt';
  return y >= 100 && y <= 123 ? 'pants' : undefined;
}

type Dyes = Partial<Record<Region, number>>;

function dyesOf(look: Appearance): Dyes {
  const dyes: Dyes = {};
  for (const region of ['shirt', 'pants'] as const) {
    const chosen = look[region];
    if (validHairColour(chosen) && chosen.toLowerCase() !== AUTHORED[region].colour) dyes[region] = colourNamed(chosen);
  }
  return dyes;
}

/** Pixels brighter than the original cloth are mixed with white; darker ones scale the colour. */
function coloured(image: Layer, dyes: Dyes, leg: boolean): Layer {
  const { pixels, rigHeadLayer } = image;
  const copy = copyOf(image);
  for (let y = 49; y <= 150; y++)
    for (let i = y * FRAME; i < (y + 1) * FRAME; i++) {
      const color = pixels[i]!;
      if (!alphaOf(color)) continue;
      const r = redOf(color);
      const g = greenOf(color);
      const b = blueOf(color);
      const region = baseClothingRegion(r, g, b, y, leg, Boolean(rigHeadLayer?.pixels[i]));
      const dye = region && dyes[region];
      if (dye === undefined) continue;
      copy.pixels[i] = dyed(dye, (r + g + b) / 3 / AUTHORED[region!].brightness, 0.3, alphaOf(color));
    }
  return copy;
}

export function colourGeneratedLook(base: GeneratedAnatomy, look: Appearance): GeneratedAnatomy {
  const dyes = dyesOf(look);
  const legParts = ofLegs((key) => coloured(base.legParts[key], dyes, true));
  return {
    ...base,
    body: coloured(base.body, dyes, false),
    legParts,
    legSegments: ofLegs((key) => legSegmentsOf(legParts[key], base.legSegments[key][2].rigAnkleX)),
  };
}
