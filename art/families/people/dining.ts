/*
 * Draws players at a meal, together with the stool and table they use. For each body, `drawDiner`
 * puts the frames of the meal on one sheet and adds hair patches made from the same moments. When
 * the bodies are done, `bind` draws the furniture and joins everything in one catalog.
 */
import { MEAL, type EatingCatalog } from '../../../client/characters/seated/restaurant-catalog.ts';
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { blit, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { dinerFrame, FURNITURE } from '../../people/doings/dining.ts';
import { hairPatches } from '../../people/heads/hair-patches.ts';
import { BODIES } from '../../people/player.ts';

/** Players eating at the restaurant's tables. Their equipment is part of `worn-gear`. */

const FOLDER = 'kaprao-picnic-v2';

type Skin = EatingCatalog['skins']['male'];

function sheetOf(cells: readonly Raster[]): Raster {
  const { columns, side } = MEAL;
  // The number of cells must be a multiple of `columns`, as the height is a plain division and an
  // incomplete last row would make it fractional.
  const sheet = raster(columns * side, (cells.length / columns) * side);
  cells.forEach((cell, i) => blit(sheet, cell, (i % columns) * side, Math.floor(i / columns) * side));
  return sheet;
}

function drawDiner(skin: string, out: Output): Skin {
  const moments = Array.from({ length: MEAL.frames }, (_, i) => i);
  const { path, sha256 } = out.picture(
    `${FOLDER}/${skin}/clip-base.png`,
    sheetOf(moments.map((i) => dinerFrame(skin, i))),
  );
  const body = BODIES[skin]!;
  // The callback draws the same moments again with only the look exchanged, so the patches line up
  // with the frames of the base sheet.
  const hair = hairPatches(
    body.look,
    (look) => moments.map((i) => dinerFrame(skin, i, { ...body, look })),
    MEAL.columns,
    `${FOLDER}/${skin}/hair`,
    out,
  );
  return { clips: { base: { sheet: path, sha256 } }, hair };
}

function furniture(out: Output, piece: keyof typeof FURNITURE): EatingCatalog['furniture']['table'] {
  const { path, sha256 } = out.picture(`${FOLDER}/${piece}.png`, FURNITURE[piece]());
  return { sheet: path, sha256 };
}

export default family<Skin>({
  parts: Object.keys(BODIES),
  draw: drawDiner,
  bind(skins, out) {
    // Skins are made under the ids of `BODIES` but stored under the gender, so the genders must
    // differ.
    out.json(`${FOLDER}/catalog.json`, {
      provider: `${ART_PROVIDER}+Aseprite`,
      source: SOURCE,
      reviewed: true,
      frameCount: MEAL.frames,
      durationMs: MEAL.durationMs,
      furniture: { stool: furniture(out, 'stool'), table: furniture(out, 'table') },
      skins: Object.fromEntries(Object.entries(BODIES).map(([skin, { gender }]) => [gender, skins[skin]!])),
    } satisfies Record<keyof EatingCatalog | 'source', unknown>);
  },
});
