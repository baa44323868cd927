import {
  EATING_CLIPS,
  ITEM_IDS,
  MEAL,
  type EatingCatalog,
  type EatingClip,
  type EatingPart,
  type EatingSheet,
} from '../../../client/characters/seated/restaurant-catalog.ts';
import { CARGO_PANTS } from '../../../client/characters/wearables/released-slots.ts';
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { blit, enlarge, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { atTable, dinerFrame } from '../../people/doings/dining.ts';
import { hairPatches } from '../../people/heads/hair-patches.ts';
import { TRUNK } from '../../people/skeleton.ts';
import { BODIES } from '../../people/player.ts';
import type { Wear } from '../../people/rig/rig-pieces.ts';
import { SLOTS, WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { SEATED_CARGO } from '../../people/doings/seated.ts';
import { gearLayer, placeOf, type Mannequin } from '../../people/worn/worn-gear.ts';

/** Players who eat at the restaurant's tables. */

const FOLDER = 'kaprao-picnic-v2';

const GEAR: Readonly<Record<string, Wear>> = {
  ...WARDROBE,
  [CARGO_PANTS]: SEATED_CARGO,
  /** Bluer than elsewhere: beside the neck, grey cloth would be taken for hair. */
  jacket: {
    trunk: [
      (height, side, front) => {
        if (height < 0 || (front > 0.2 && height > 0.78 && Math.abs(side) < (height - 0.78) * 0.7)) return undefined;
        return front > 0.3 && Math.abs(side) < 0.05 ? of.silver : of.denim;
      },
    ],
    arm: [[0, 0.97, 'denim']],
    bulk: 0.7,
  },
};

type Skin = EatingCatalog['skins']['male'];

function sheetOf(cells: readonly Raster[]): Raster {
  const { columns, side } = MEAL;
  const sheet = raster(columns * side, (cells.length / columns) * side);
  cells.forEach((cell, i) => blit(sheet, cell, (i % columns) * side, Math.floor(i / columns) * side));
  return sheet;
}

function drawDiner(skin: string, out: Output): Skin {
  const moments = Array.from({ length: MEAL.frames }, (_, i) => i);
  const diners = moments.map((i) => atTable(skin, i));
  const worn = (id: string): Raster[] => diners.map((diner) => enlarge(gearLayer(GEAR[id]!, diner), 2));
  const file = (name: string, cells: readonly Raster[]): EatingSheet => {
    const { path, sha256 } = out.picture(`${FOLDER}/${skin}/${name}.png`, sheetOf(cells));
    return { sheet: path, sha256 };
  };
  const bare = moments.map((i) => dinerFrame(skin, i));
  const anchors = diners.map(anchorsOf);
  const clips = EATING_CLIPS.map((clip) => {
    const cells = clip === 'base' ? bare : worn(clip).map((garment, i) => over(bare[i]!, garment));
    return [clip, { ...file(`clip-${clip}`, cells), anchors } satisfies EatingClip];
  });
  const parts = ITEM_IDS.map((id) => {
    const slot = ITEMS[id]?.kind ?? 'pants';
    return [id, { ...file(id, worn(id)), slot, z: SLOTS.indexOf(slot) } satisfies EatingPart];
  });
  const body = BODIES[skin]!;
  const hair = hairPatches(
    body.look,
    (look) => moments.map((i) => dinerFrame(skin, i, { ...body, look })),
    MEAL.columns,
    `${FOLDER}/${skin}/hair`,
    out,
  );
  return { clips: Object.fromEntries(clips), parts: Object.fromEntries(parts), hair };
}

function over(below: Raster, above: Raster): Raster {
  const both = raster(below.width, below.height);
  blit(both, below, 0, 0);
  blit(both, above, 0, 0);
  return both;
}

function anchorsOf(diner: Mannequin): EatingClip['anchors'][number] {
  const { bones, s } = diner;
  return { head: placeOf(diner, bones.spine((TRUNK + 12) * s)), torso: placeOf(diner, bones.spine(15 * s)) };
}

export default family<Skin>({
  parts: Object.keys(BODIES),
  draw: drawDiner,
  bind(skins, out) {
    out.json(`${FOLDER}/catalog.json`, {
      provider: `${ART_PROVIDER}+Aseprite`,
      source: SOURCE,
      reviewed: true,
      frameCount: MEAL.frames,
      durationMs: MEAL.durationMs,
      skins: Object.fromEntries(Object.entries(BODIES).map(([skin, { gender }]) => [gender, skins[skin]!])),
    } satisfies Record<keyof EatingCatalog | 'source', unknown>);
  },
});
