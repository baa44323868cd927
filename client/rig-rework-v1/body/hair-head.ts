import type { Appearance } from '../../../shared/types/appearance.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import type { Direction } from '../../renderer/directions.ts';
import { AtRest } from '../kit/at-rest.ts';
import {
  alphaOf,
  blank,
  blueOf,
  clearBox,
  copyOf,
  FRAME,
  greenOf,
  lay,
  type Layer,
  redOf,
  repaint,
  stretch,
  withAlpha,
} from '../../pixels/layer.ts';
import { BODY_COLUMNS, meanColumn } from '../../pixels/rows.ts';
import { colourNamed, dyed, isBodySkin } from '../../pixels/tones.ts';
import type { Gender } from './anatomy.ts';
import { NATURAL_HAIR, validHairColour, validRigHair } from './hair-catalog.ts';

/** Hairstyles: whole heads with faces, whose hair is drawn in a blue that is replaced by the chosen colour. */

interface HairArt {
  path: string;
  /** The point that is aligned with the body's neck. */
  neck: readonly [x: number, y: number];
  size: readonly [width: number, height: number];
}

/** `/assets/rig-hair-v1/catalog.json`; western directions use the mirrored heads of eastern ones. */
export interface RigHairCatalog {
  heads: Record<Gender, Record<string, Record<string, HairArt>>>;
}

export interface HairAssets {
  json<T>(path: string): Promise<T>;
  sheet(path: string): Promise<Layer>;
}

/** The blue value that becomes exactly the chosen colour. Darker and lighter ones become its shades. */
const KEY_BLUE = 166;

/** Dyes the hair of a head and leaves the rest unchanged. */
export function recolourHairPixels(layer: Layer, colour: string): Layer {
  const dye = colourNamed(colour);
  return repaint(layer, (color) => {
    const red = redOf(color);
    const green = greenOf(color);
    const blue = blueOf(color);
    if (blue <= 35 || blue <= 1.35 * red || green <= 1.05 * red || blue <= 1.02 * green) return color;
    return dyed(dye, blue / KEY_BLUE, 1, alphaOf(color));
  });
}

/** From this row on, the trunk's own neck is visible. */
const NECK_ROW = { male: 57, female: 59 } as const;
const TALLEST = 38;
const WIDEST = 48;
const MOST_HEADS = 64;

export const RIG_HAIR = '/assets/rig-hair-v1/catalog.json';

const heads = new Map<string, AtRest<Layer>>();

async function hairHead(
  body: Layer,
  assets: HairAssets,
  gender: Gender,
  direction: Direction,
  style: string,
  colour: string,
): Promise<Layer> {
  const key = [gender, direction, style, colour].join('/');
  const known = heads.get(key);
  if (known) return known.whole;
  const west = direction.includes('west');
  const view = direction.replace('west', 'east');
  const { heads: art } = await assets.json<RigHairCatalog>(RIG_HAIR);
  const { path, neck, size } = art[gender][view]![style]!;
  const image = recolourHairPixels(copyOf(await assets.sheet(path)), colour);
  const target = meanColumn(body, 56, 59, isBodySkin, BODY_COLUMNS) ?? 96;
  const scale = Math.min(TALLEST / neck[1], WIDEST / size[0]);
  const neckX = west ? image.width - neck[0] : neck[0];
  const row = NECK_ROW[gender];
  const head = stretch(
    blank(),
    image,
    [0, 0, image.width, image.height],
    [target - neckX * scale, row - neck[1] * scale, image.width * scale, image.height * scale],
    { flip: west },
  );
  repaint(head, (color) => (alphaOf(color) < 128 ? 0 : withAlpha(color, 255)));
  clearBox(head, [0, row, FRAME, FRAME]);
  head.rigNeckX = target;
  heads.set(key, new AtRest(head));
  trimOldest(heads, MOST_HEADS);
  return head;
}

const isRemnant = (color: number): boolean =>
  color !== 0 && redOf(color) < 85 && greenOf(color) < 85 && blueOf(color) < 85;

/** Gives a body the chosen head and hair. Without a choice it stays unchanged. */
export async function applyRigHair(
  body: Layer,
  assets: HairAssets,
  gender: Gender,
  direction: Direction,
  { rigHairId, hairColor }: Appearance,
): Promise<{ id: string; colour: string } | undefined> {
  if (!validRigHair(gender, rigHairId)) return undefined;
  const id = rigHairId!;
  const colour = validHairColour(hairColor) ? hairColor.toLowerCase() : NATURAL_HAIR[gender];
  const head = await hairHead(body, assets, gender, direction, id, colour);

  const before = copyOf(body);
  const at = (x: number, y: number): number => before.pixels[y * FRAME + x]!;
  clearBox(body, [0, 0, FRAME, 56]);
  const neck: (readonly [x: number, skin: number])[] = [];
  for (let x = BODY_COLUMNS[0]; x <= BODY_COLUMNS[1]; x++) {
    const skin = [at(x, 58), at(x, 59)].find(isBodySkin);
    if (skin) neck.push([x, skin]);
  }
  if (neck.length) {
    const [first, last] = [neck[0]![0], neck.at(-1)![0]];
    for (let y = 56; y <= 58; y++)
      for (let x = first - 5; x <= last + 5; x++)
        if ((x < first || x > last) && isRemnant(at(x, y))) body.pixels[y * FRAME + x] = 0;
  }
  /** The trunk's own neck fills the gap between head and shoulders. */
  for (const [x, skin] of neck) for (let y = 54; y <= 58; y++) body.pixels[y * FRAME + x] = withAlpha(skin, 255);
  lay(body, head);
  body.rigHeadLayer = head;
  return { id, colour };
}
