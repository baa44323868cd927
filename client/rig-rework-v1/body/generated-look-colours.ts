import type { Appearance } from '../../../shared/types/appearance.ts';
import { alphaOf, blueOf, colorOf, copyOf, FRAME, greenOf, type Layer, redOf, rowsOf } from '../pixels/layer.ts';
import { trimOldest } from '../policy.ts';
import type { GeneratedAnatomy, LegKey, Segments } from './anatomy.ts';

/** Gives the undershirt and the shorts of a body the colours that somebody chose, shading and all. */

type Region = 'shirt' | 'pants';

/** The tone in which a region is drawn, and how bright it is where the light falls on it. */
const AUTHORED: Record<Region, { colour: string; brightness: number }> = {
  shirt: { colour: '#e3d8ba', brightness: 216 },
  pants: { colour: '#414853', brightness: 65 },
};

const OUTLINE = 14;

/** What a pixel of the drawn body belongs to, told by its colour and its row. */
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

type Targets = Partial<Record<Region, readonly [r: number, g: number, b: number]>>;

function targetsOf(look: Appearance): Targets {
  const targets: Targets = {};
  for (const region of ['shirt', 'pants'] as const) {
    const chosen = look[region];
    if (typeof chosen !== 'string' || !/^#[0-9a-f]{6}$/i.test(chosen)) continue;
    if (chosen.toLowerCase() === AUTHORED[region].colour) continue;
    const rgb = parseInt(chosen.slice(1), 16);
    targets[region] = [rgb >> 16, (rgb >> 8) & 255, rgb & 255];
  }
  return targets;
}

/** Brighter than the drawn cloth leans to white; darker scales the colour. */
function coloured(image: Layer, targets: Targets, leg: boolean): Layer {
  const { pixels, rigHeadLayer } = image;
  const copy = copyOf(image);
  for (let y = 49; y <= 150; y++)
    for (let i = y * FRAME; i < (y + 1) * FRAME; i++) {
      const color = pixels[i]!;
      if (!alphaOf(color)) continue;
      const [r, g, b] = [redOf(color), greenOf(color), blueOf(color)];
      const region = baseClothingRegion(r, g, b, y, leg, Boolean(rigHeadLayer?.pixels[i]));
      const target = region && targets[region];
      if (!target) continue;
      const shade = (r + g + b) / 3 / AUTHORED[region].brightness;
      const light = Math.min(0.45, (shade - 1) * 0.3);
      const tone = (part: number): number => Math.round(shade <= 1 ? part * shade : part * (1 - light) + 255 * light);
      copy.pixels[i] = colorOf(tone(target[0]), tone(target[1]), tone(target[2]), alphaOf(color));
    }
  return copy;
}

/** Cuts a leg at its joints. */
export function legSegmentsOf(leg: Layer, rigAnkleX: number | undefined): Segments {
  const segments: Segments = [rowsOf(leg, 115, 153), rowsOf(leg, 145, 178), rowsOf(leg, 173, 192)];
  segments[2].rigAnkleX = rigAnkleX;
  return segments;
}

const MOST_LOOKS = 8;
const looks = new WeakMap<GeneratedAnatomy, Map<string, GeneratedAnatomy>>();

export function colourGeneratedLook(base: GeneratedAnatomy, look: Appearance): GeneratedAnatomy {
  const known = looks.get(base) ?? new Map<string, GeneratedAnatomy>();
  looks.set(base, known);
  const key = JSON.stringify([look.shirt, look.pants]);
  const before = known.get(key);
  if (before) return before;
  const targets = targetsOf(look);
  const leg = (name: LegKey): Layer => coloured(base.legParts[name], targets, true);
  const legParts = { ll: leg('ll'), rl: leg('rl') };
  const segments = (name: LegKey): Segments => legSegmentsOf(legParts[name], base.legSegments[name][2].rigAnkleX);
  const body: GeneratedAnatomy = {
    ...base,
    body: coloured(base.body, targets, false),
    legParts,
    legSegments: { ll: segments('ll'), rl: segments('rl') },
  };
  known.set(key, body);
  trimOldest(known, MOST_LOOKS);
  return body;
}
