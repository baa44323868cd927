/*
 * Swaps parts of a kit for samurai plates seen from one direction. Most plates are cells of one
 * sheet for each body and view, while the torso has its own picture. Each part becomes a new
 * layer, so nothing drawn on it before remains, and the kit is finally marked as having such
 * parts.
 */
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS, isWestward } from '../../renderer/facing.ts';
import { blank, type Box, bounds, FRAME, type Layer, stretch } from '../../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import type { PartName, RigPartKit } from './part-kit.ts';
import type { Choices } from '../equipment-art.ts';

/** The samurai's plates for all directions other than south. */

const CELL = [64, 96] as const;
const COLUMNS = 3;
const PELVIS = 2;
const UPPER_ARM = 3;
const FOREARM = 4;

/**
 * Cells are counted along the rows: index 4 is column 1 of row 1, so its cell starts at [64, 96].
 * A cell without drawn pixels gives undefined, on which `replace` throws.
 */
function cellOf(sheet: Layer, index: number): Box | undefined {
  const [width, height] = CELL;
  return bounds(sheet, [(index % COLUMNS) * width, Math.floor(index / COLUMNS) * height, width, height]);
}

export interface FacingClothes {
  skin: SkinId;
  direction: Direction;
  selected: Choices;
  image(path: string): Promise<Layer>;
}

/** Western directions use the mirrored plates of eastern ones. */
export async function newSamuraiParts(
  kit: RigPartKit,
  { skin, direction, selected, image }: FacingClothes,
): Promise<void> {
  const female = skin === 'female-01';
  const { profile, rear } = FACINGS[direction];
  const source = direction.replace('west', 'east');
  const view = `${female ? 'female' : 'male'}-${source}.png`;
  // Mirrors the pictures only; the places below are the same for east and west.
  const flip = isWestward(direction);
  const armour = selected.armor === 'sakuraArmor';
  const sheet = await image(`samurai-facing-parts-v2/${view}`);

  const replace = (part: PartName, art: Layer, box: Box | undefined, name: string | number, place: Box): void => {
    if (!box) throw new Error(`Empty generated samurai part ${source}/${name}`);
    kit[part] = stretch(blank(), art, box, place, { flip });
  };
  const fromSheet = (part: PartName, cell: number, place: Box): void =>
    replace(part, sheet, cellOf(sheet, cell), cell, place);

  if (armour) {
    const torso = await image(`samurai-torso-v3/${view}`);
    // Half the width is taken from 96 to centre the torso: a male profile, 42 wide, runs from 75
    // to 117.
    const width = female ? (profile ? 38 : 47) : profile ? 42 : 51;
    replace('torso', torso, bounds(torso, [0, 0, FRAME, FRAME]), 'torso', [96 - width / 2, 47, width, 54]);
    fromSheet('lu', UPPER_ARM, [66, 49, 22, 39]);
    fromSheet('ru', UPPER_ARM, [105, 49, 22, 39]);
  }
  if (selected.pants === 'sakuraPants' || selected.belt === 'sakuraBelt') {
    // The female rear view is tested first; a male rear view that isn't a profile gets 54, as the
    // front does.
    const width = female && rear ? 50 : profile ? 46 : 54;
    fromSheet('pelvis', PELVIS, [96 - width / 2, 98, width, female ? 36 : 40]);
  }
  if (armour || selected.arms === 'sakuraArms') {
    fromSheet('lf', FOREARM, [68, 77, 14, 37]);
    fromSheet('rf', FOREARM, [111, 77, 14, 37]);
  }
  kit.authoredFacingParts = true;
}
