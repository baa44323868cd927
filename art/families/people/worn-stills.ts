/*
 * Draws trousers, old equipment and a respirator on standing mannequins, one still for each skin
 * and direction. As it goes, draw notes where the head is and keeps the respirator layers, because
 * their common picture needs all skins. Then bind lays those layers out in a grid, with skins as
 * rows and directions as columns, and writes the catalogues for the respirator and the old
 * equipment.
 */
import type { Dot } from '../../../client/characters/wearables/catalog.ts';
import { LEGACY_WORN_IDS } from '../../../client/characters/wearables/legacy-worn-art.ts';
import { PANTS_ART_IDS } from '../../../client/characters/wearables/pants-visuals.ts';
import type { Box } from '../../../client/renderer/art-formats.ts';
import { family, type Filed } from '../../kit/output.ts';
import { blit, bounds, crop, enlarge, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { BODIES } from '../../people/player.ts';
import { STAND } from '../../people/pose.ts';
import { WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { DIRECTIONS } from '../../people/skeleton.ts';
import { skullLayer } from '../../people/worn/visor.ts';
import { weathered } from '../../people/worn/weathered.ts';
import { CARGO, cargoLayer, clothOf } from '../../people/worn/worn-cuts.ts';
import { gearLayer, mannequin } from '../../people/worn/worn-gear.ts';

/** Trousers, masks and old equipment on standing people, from which the game takes their look in all other frames. */

const SKINS = Object.keys(BODIES);
/**
 * Side of a cell in the respirator grid, in pixels before doubling.
 */
const HALF = 96;

interface Drawn {
  /** Middle and top of the head, by direction. */
  heads: Dot[];
  /**
   * In the order of DIRECTIONS, like heads, since bind finds both by column.
   */
  masks: Raster[];
  worn: Record<string, Record<string, Filed>>;
}

/**
 * Looks at the alpha bytes alone, which are at 3, 7, 11 and so on.
 */
const isEmpty = ({ data }: Raster): boolean => !data.some((value, i) => i % 4 === 3 && value > 0);

export default family<Drawn>({
  parts: SKINS,
  draw(skin, out) {
    const drawn: Drawn = { heads: [], masks: [], worn: {} };
    for (const direction of DIRECTIONS) {
      const body = mannequin(skin, STAND, direction);
      const { left, top, right } = bounds(skullLayer(body));
      // In doubled pixels. A head from 40 up to but not including 56 covers 80 to 111 once
      // doubled, and the middle of that is 40 + 56 - 0.5 = 95.5.
      drawn.heads.push([left + right - 0.5, top * 2]);
      drawn.masks.push(gearLayer(WARDROBE.oldRespirator!, body));
      // Drawn once for a direction, as clothOf needs it for each pair of trousers.
      const cargo = cargoLayer(gearLayer(CARGO, body), direction, true);
      const still = (id: string): Raster => {
        const layer = gearLayer(WARDROBE[id]!, body);
        return PANTS_ART_IDS.has(id) ? clothOf(layer, cargo) : layer;
      };
      // Not cropped, so the trousers keep their place in the cell.
      for (const id of PANTS_ART_IDS)
        out.picture(`player-pants-v1/${skin}/${id}/${direction}.png`, enlarge(still(id), 2));
      const worn: Record<string, Filed> = {};
      for (const id of LEGACY_WORN_IDS) {
        const plain = still(id);
        // A thing that cannot be seen from this direction gets neither a picture nor an entry, so
        // the catalogue can have gaps. It also keeps bounds from being asked about an empty layer.
        if (isEmpty(plain)) continue;
        // The text passed along differs by thing and direction.
        const close = enlarge(weathered(crop(plain, bounds(plain)), `${id} ${direction}`), 2);
        worn[id] = out.picture(`legacy-worn-art-v1/${skin}/${direction}/${id}.png`, close);
      }
      // The key names both skin and direction, so merging the skins in bind overwrites nothing.
      drawn.worn[`${skin}/${direction}`] = worn;
    }
    return drawn;
  },
  bind(parts, out) {
    const angles = raster(HALF * DIRECTIONS.length, HALF * SKINS.length);
    const table = <Value>(make: (row: number, column: number) => Value): Record<string, Record<string, Value>> =>
      Object.fromEntries(
        SKINS.map((skin, row) => [skin, Object.fromEntries(DIRECTIONS.map((way, i) => [way, make(row, i)]))]),
      );
    // The third direction of the second skin lands at (192, 96), the same corner that the parts
    // table states.
    SKINS.forEach((skin, row) => parts[skin]!.masks.forEach((mask, i) => blit(angles, mask, i * HALF, row * HALF)));
    out.picture('respirator-angles-v2/angles.png', angles);
    out.json('respirator-angles-v2/catalog.json', {
      source: SOURCE,
      scope: 'respirator-authored-face-angles',
      version: 2,
      parts: table((row, column): Box => [column * HALF, row * HALF, HALF, HALF]),
      reference: table((row, column) => {
        const [cx, top] = parts[SKINS[row]!]!.heads[column]!;
        return { cx, top };
      }),
    });
    const frames = Object.assign({}, ...SKINS.map((skin) => parts[skin]!.worn)) as Drawn['worn'];
    out.json('legacy-worn-art-v1/catalog.json', {
      source: SOURCE,
      scope: 'legacy-worn-art',
      productionApproved: true,
      frames: Object.fromEntries(Object.entries(frames).map(([side, worn]) => [side, { parts: worn }])),
    });
  },
});
