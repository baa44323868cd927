import { isColor } from '../../../shared/items/customization.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import {
  alphaOf,
  blank,
  blueOf,
  bounds,
  copyOf,
  greenOf,
  lay,
  type Layer,
  redOf,
  repaint,
} from '../../pixels/layer.ts';
import { rgbaOf } from '../picture-layers.ts';
import { dyeRegion, REGIONS, type Region } from '../body-regions.ts';
import { GEAR_BRIGHTNESS, tint } from '../tint.ts';
import type { Chosen } from './rest-selections.ts';
import type { SeatedPart } from './seated-catalog.ts';

/** Puts a seated body and its clothes together, pixel by pixel. */

/** Trousers that belong to a player's look. Their art has another base colour and brightness than gear. */
const CARGO = { id: 'appearance-pants-cargo', color: '#414853', brightness: 65 };

export interface WornLayer {
  part: Pick<Chosen<SeatedPart>, 'id' | 'slot' | 'z' | 'color' | 'baseColor'>;
  image: Layer;
  /** Masks of what to clear before the part is drawn. */
  erases: readonly Layer[];
  /** What of it is drawn in front of everything else. */
  motion?: Layer;
}

const isOther = (color: string | undefined, base: string | undefined): color is string =>
  isColor(color) && base !== undefined && color.toLowerCase() !== base.toLowerCase();

function dyed(image: Layer, { id, color, baseColor }: WornLayer['part']): Layer {
  const cargo = id === CARGO.id;
  if (!isOther(color, cargo ? CARGO.color : baseColor)) return image;
  const copy = copyOf(image);
  tint(rgbaOf(copy), color, cargo ? CARGO.brightness : GEAR_BRIGHTNESS);
  return copy;
}

/**
 * The forearms and the far hand, which are in front of a jacket or a bag. `body` must have the colours of the art, as a
 * shirt in other colours could be taken for skin.
 */
export function foregroundArms(body: Layer, shirt: Layer): Layer {
  const [left, top, width, height] = bounds(shirt) ?? [0, 0, 0, 0];
  const [right, bottom] = [left + width - 1, top + height - 1];
  const elbows = top + 0.55 * (bottom - top);
  return repaint(copyOf(body), (color, x, y) => {
    const [r, g, b] = [redOf(color), greenOf(color), blueOf(color)];
    const isSkin = alphaOf(color) && r > 1.1 * g && g > 1.06 * b && r > 70;
    const near = x < (left + right) / 2 + 10 && y <= bottom + 12;
    const far = x >= right - 3 && y <= bottom + 3;
    return isSkin && y >= elbows && (near || far) ? color : 0;
  });
}

export function colourBody(
  body: Layer,
  masks: Partial<Record<Region, Layer>>,
  appearance: Appearance | undefined,
): Layer {
  const coloured = copyOf(body);
  for (const region of REGIONS) {
    const mask = masks[region];
    if (mask) dyeRegion(rgbaOf(coloured), rgbaOf(mask), region, appearance?.[region]);
  }
  return coloured;
}

/** `worn` is in drawing order; `arms` are the body's arms to draw over a jacket or bag. */
export function composeSeated(body: Layer, arms: Layer | undefined, worn: readonly WornLayer[]): Layer {
  const frame = blank();
  const layOn = ({ part, image, erases }: WornLayer): void => {
    for (const mask of erases) lay(frame, mask, 0, 0, 'erase');
    const layer = dyed(image, part);
    // Coats were drawn for standing people, so they are cut to the seated body's outline.
    lay(frame, part.slot === 'armor' ? lay(copyOf(layer), body, 0, 0, 'keep') : layer);
  };
  worn.filter(({ part }) => part.z < 0).forEach(layOn);
  lay(frame, body);
  worn.filter(({ part }) => part.z >= 0).forEach(layOn);

  const hidesArms = worn.some(({ part }) => part.slot === 'armor' || part.slot === 'bag');
  if (hidesArms && arms && !worn.some(({ part }) => part.id === 'sakuraArmor')) lay(frame, arms);
  for (const { part, image, motion } of worn)
    if (motion || part.slot === 'arms' || part.slot === 'hands') lay(frame, dyed(motion ?? image, part));
  return frame;
}
