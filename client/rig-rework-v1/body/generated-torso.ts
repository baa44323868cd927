/*
 * Puts a drawn piece of armour on a body that may already wear other clothes. `base` is that
 * dressed body, while `anatomy` supplies the bare trunk for measurements, skin and head. The trunk
 * is prepared first, then the armour is painted, and the head goes on last so that it covers the
 * collar. Field vests take their own path with an armhole, other armour is stretched into a box,
 * and both end with sleeves made from the same picture.
 */
import { cutOf } from '../../../shared/items/worn-things.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { nearArmPart } from '../native/arm-view.ts';
import {
  blank,
  type Box,
  bounds,
  clearBox,
  copyOf,
  FRAME,
  lay,
  type Layer,
  repaint,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { lasting } from '../../pixels/frames.ts';
import { BODY_COLUMNS, solidBox, stacked } from '../../pixels/rows.ts';
import { isBodySkin, sumOf } from '../../pixels/tones.ts';
import { ARMS, type GeneratedAnatomy, genderOf, ofArms, type RegisteredBody } from './anatomy.ts';
import { armourSleeves } from './armour-sleeves.ts';
import { type Armhole, paintFieldVest, vestArmhole } from './field-vest-fit.ts';
import { behindHem } from './generated-pants.ts';
import { garment, viewOf, type WardrobeAssets, type WardrobeView } from './wardrobe.ts';
import type { Choices } from '../equipment-art.ts';

/** Puts armour on the trunk, and its cloth on the arms. The body keeps its own head and neck. */
export async function generatedTorso(
  base: RegisteredBody,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
  anatomy: GeneratedAnatomy = base,
  choices: Choices = {},
): Promise<RegisteredBody> {
  const isVest = cutOf(id) === 'fieldVest';
  const drawn = await garment(assets, 'armor', id, direction);
  if (!drawn) return base;
  const { art, hole } = isVest ? vestOf(drawn, viewOf(direction)) : { art: openCollar(drawn) };
  const { profile } = FACINGS[direction];
  const west = direction.includes('west');

  const body = skinBacking(base.body, anatomy.body);
  const [x, y, width, height] = armourBox(anatomy.body, genderOf(skinId) === 'female', profile);
  if (isVest) {
    lay(body, rowsOf(anatomy.body, 0, 100));
    const shoulderX = anatomy.armBindings[nearArmPart(direction)].S[0];
    paintFieldVest(body, art, { x, y, width, height, hole, shoulderX, mirror: west });
    const inside = stacked(base.body, ...ARMS.map((key) => rowsOf(anatomy.armParts[key][0], 58, 75)));
    lay(body, inside, 0, 0, 'keep');
  } else {
    /** Profiles of armour are drawn looking west, all other views looking east. */
    stretch(body, art, [0, 0, art.width, art.height], [x, y, width, height], { flip: west !== profile });
  }
  // A head stored with the body is laid on whole. Otherwise columns 65 to 126 of the bare body's
  // top 49 rows are copied back over the armour.
  const head = anatomy.body.rigHeadLayer;
  if (head) lay(body, head);
  else stretch(body, anatomy.body, [65, 0, 62, 49], [65, 0, 62, 49]);

  const armParts = armourSleeves(id, art, base, anatomy, direction, Boolean(choices.arms));
  return {
    ...base,
    body,
    armParts,
    arms: ofArms((key) => stacked(...armParts[key])),
    torsoSelection: { id, newArt: true },
  };
}

interface Vest {
  art: Layer;
  hole?: Armhole;
}

/** Vests by picture, as searching for the opening takes as long as all other steps of dressing. */
const vests = new WeakMap<Layer, Vest>();

/**
 * The cache is keyed by the layer object, so it helps only while the same picture is passed in
 * again. The opening is searched for in the cropped art, so `hole` belongs to `art` and not to the
 * original image.
 */
function vestOf(image: Layer, view: WardrobeView): Vest {
  let vest = vests.get(image);
  if (!vest) {
    const box = bounds(image, undefined, 127);
    const art = box ? stretch(blank(box[2], box[3]), image, box, [0, 0, box[2], box[3]]) : image;
    vest = lasting({ art, hole: vestArmhole(art, view) });
    vests.set(image, vest);
  }
  return vest;
}

/** Removes the shadow inside a collar, where the body's own neck is visible. */
function openCollar(image: Layer): Layer {
  const { width, height } = image;
  // In a picture of 100 by 50, this covers columns 22 to 77 of rows 0 to 10. Dark pixels elsewhere
  // stay.
  const [left, right] = [Math.floor(0.22 * width), 0.78 * width];
  return repaint(copyOf(image), (color, x, y) =>
    y < 0.22 * height && x >= left && x < right && sumOf(color) < 100 ? 0 : color,
  );
}

const HEM = 96;

/** The body with bare skin above the waistband of whatever is worn below. */
function skinBacking(worn: Layer, bare: Layer): Layer {
  // Above row 100 nothing of the worn body remains. Rows 100 to 103 are shared: bare skin wins,
  // then what is worn, and the dark backing fills only empty pixels.
  const backing = clearBox(copyOf(worn), [0, 0, FRAME, 100]);
  const dark = behindHem(bare, HEM);
  for (let i = 0; i < 104 * FRAME; i++)
    if (isBodySkin(bare.pixels[i]!)) backing.pixels[i] = bare.pixels[i]!;
    else backing.pixels[i] ||= dark.pixels[i]!;
  return backing;
}

const ARMOUR_HEIGHT = 49;

/**
 * Centres the armour on the trunk and limits its width. A trunk of 52 columns from 70 gives a
 * width of 46 from 73; in profile the limit is 31. A narrower trunk sets the width itself, and the
 * fixed box serves a trunk without solid pixels.
 */
function armourBox(bare: Layer, female: boolean, profile: boolean): Box {
  const [left, , wide] = solidBox(bare, 62, 101, BODY_COLUMNS) ?? [73, 0, 46];
  const width = Math.min(profile ? 31 : 46, wide);
  return [left + (wide - width) / 2, female ? 54 : 52, width, ARMOUR_HEIGHT];
}
