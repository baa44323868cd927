import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../facing.ts';
import { armLayout, armPartOf } from '../native/arm-view.ts';
import {
  alphaOf,
  blank,
  blueOf,
  type Box,
  bounds,
  clearBox,
  colorOf,
  copyOf,
  FRAME,
  greenOf,
  lay,
  type Layer,
  redOf,
  repaint,
  rowsOf,
  stretch,
} from '../pixels/layer.ts';
import { type ArmKey, ARMS, type GeneratedAnatomy, genderOf, type RegisteredBody, type Segments } from './anatomy.ts';
import { paintFieldVest, vestArmhole } from './field-vest-fit.ts';
import type { Choices } from './generated-outfit.ts';
import { stacked } from './rows.ts';
import { viewOf, WARDROBE, type WardrobeAssets, wardrobeArt, type WardrobeCatalog } from './wardrobe.ts';

const VEST = '/assets/rig-vest-v28/catalog.json';
/** Under these the arms are bare; the samurai's arms wear plates of their own. */
const SLEEVELESS = new Set(['vest', 'restoredArmor']);
const PLATED = 'sakuraArmor';

const sumOf = (color: number): number => redOf(color) + greenOf(color) + blueOf(color);

/** Skin that shows above and beside clothes. */
function isSkin(color: number): boolean {
  const [red, green, blue] = [redOf(color), greenOf(color), blueOf(color)];
  return alphaOf(color) > 128 && red > 120 && red > 1.17 * green && green > 1.12 * blue;
}

/** Dresses the trunk in armour that was drawn for it, and the arms in its cloth. Head and neck stay the body's own. */
export async function generatedTorso(
  base: RegisteredBody,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
  anatomy: GeneratedAnatomy = base,
  choices: Choices = {},
): Promise<RegisteredBody> {
  const isVest = id === 'vest';
  const catalog = await assets.json<Pick<WardrobeCatalog, 'armor'>>(isVest ? VEST : WARDROBE);
  const views = catalog.armor[id];
  if (!views) return base;
  const view = viewOf(direction);
  const drawn = await wardrobeArt(assets, { path: views[view].path });
  const art = isVest ? cropped(drawn) : openCollar(drawn);
  const { profile } = FACINGS[direction];
  const west = direction.includes('west');
  const armView = armLayout(direction);
  const nearArm = armPartOf(armView, armView.near);

  const body = skinBacking(base.body, anatomy.body);
  const [x, y, width, height] = armourBox(anatomy.body, genderOf(skinId) === 'female', profile);
  if (isVest) {
    lay(body, rowsOf(anatomy.body, 0, 100));
    const shoulderX = anatomy.armBindings[nearArm].S[0];
    paintFieldVest(body, art, { x, y, width, height, hole: vestArmhole(art, view), shoulderX, mirror: west });
    const inside = stacked(base.body, ...ARMS.map((key) => rowsOf(anatomy.armParts[key][0], 58, 75)));
    lay(body, inside, 0, 0, 'keep');
  } else {
    /** From the side armour is drawn as it is seen from the left. */
    stretch(body, art, [0, 0, art.width, art.height], [x, y, width, height], { flip: west !== profile });
  }
  const head = anatomy.body.rigHeadLayer;
  if (head) lay(body, head);
  else stretch(body, anatomy.body, [65, 0, 62, 49], [65, 0, 62, 49]);

  const cloth = materialOf(art);
  const armParts = Object.fromEntries(
    ARMS.map((key) => [key, sleevesOf(base, anatomy, id, choices, direction, key, key === nearArm, cloth)]),
  ) as Record<ArmKey, Segments>;
  return {
    ...base,
    body,
    armParts,
    arms: { la: stacked(...armParts.la), ra: stacked(...armParts.ra) },
    torsoSelection: { id, newArt: true },
  };
}

function cropped(image: Layer): Layer {
  const box = bounds(image, undefined, 127);
  return box ? stretch(blank(box[2], box[3]), image, box, [0, 0, box[2], box[3]]) : image;
}

/** The shadow that is drawn inside a collar gives way to the neck that is really there. */
function openCollar(image: Layer): Layer {
  const { width, height } = image;
  const [left, right] = [Math.floor(0.22 * width), 0.78 * width];
  return repaint(copyOf(image), (color, x, y) =>
    y < 0.22 * height && x >= left && x < right && sumOf(color) < 100 ? 0 : color,
  );
}

/** The bare body above the waistband of whatever is worn below. */
function skinBacking(worn: Layer, bare: Layer): Layer {
  const backing = clearBox(copyOf(worn), [0, 0, FRAME, 100]);
  for (let i = 0; i < 104 * FRAME; i++) if (isSkin(bare.pixels[i]!)) backing.pixels[i] = bare.pixels[i]!;
  return backing;
}

const ARMOUR_HEIGHT = 49;

function armourBox(bare: Layer, female: boolean, profile: boolean): Box {
  const [left, , wide] = bounds(bare, [55, 62, 83, 39], 128) ?? [73, 0, 46];
  const width = Math.min(profile ? 31 : 46, wide);
  return [left + (wide - width) / 2, female ? 54 : 52, width, ARMOUR_HEIGHT];
}

const NO_CLOTH = colorOf(50, 55, 60);

/** The tone that fills most of a patch low on the armour's side. */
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

function sleevesOf(
  base: RegisteredBody,
  anatomy: GeneratedAnatomy,
  id: string,
  choices: Choices,
  direction: Direction,
  key: ArmKey,
  near: boolean,
  cloth: number,
): Segments {
  const { profile, diagonal } = FACINGS[direction];
  const shade = !near && (profile || diagonal) ? 0.9 : 1;
  const worn = base.armParts[key];
  if (id === PLATED) return worn;
  const sleeve = (bare: Layer): Layer => (SLEEVELESS.has(id) ? bare : inCloth(bare, cloth, shade));
  const [upper, fore] = anatomy.armParts[key];
  return [sleeve(upper), choices.arms ? worn[1] : sleeve(fore), worn[2]];
}

/** How bright bare skin is where the light neither falls on it nor misses it. */
const MIDDLE_TONE = 450;

/** The cloth takes the light that falls on the arm; lines and creases stay as they are. */
const inCloth = (bare: Layer, cloth: number, shade: number): Layer =>
  repaint(copyOf(bare), (color) => {
    if (sumOf(color) < 150) return color;
    const light = (shade * sumOf(color)) / MIDDLE_TONE;
    const lit = (part: number): number => Math.min(255, Math.round(part * light));
    return colorOf(lit(redOf(cloth)), lit(greenOf(cloth)), lit(blueOf(cloth)));
  });
