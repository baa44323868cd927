/*
 * Draws the gear of one set for a body and a view, and packs the pieces into a single row of
 * pictures. `setSheet` takes the pieces from `piecesOf`, copies them from left to right and notes
 * the bounds of each under its name. `asView` then joins those bounds to the path of the saved
 * sheet, so it comes after `setSheet`.
 */
import type { ExpansionPiece, ExpansionView } from '../../../client/rig-rework-v1/equipment-art.ts';
import { PIECE_PLACES, type SetPiece } from '../../../client/rig-rework-v1/equipment/set-pieces.ts';
import { blit, raster, type Raster } from '../../kit/raster.ts';
import type { HelmetKind } from '../look.ts';
import type { Gender } from './rig-body.ts';
import type { RigView } from './rig-cells.ts';
import { bag, boot, forearm, glove, hips, onBody, shin, thigh, upperArm, within } from './rig-gear.ts';
import { helmet } from './rig-helmets.ts';
import { GEAR_SETS, WARDROBE } from './rig-wardrobe.ts';

/** The gear sets of the outer districts, cut into their pieces. */

function piecesOf(set: string, gender: Gender, view: RigView): Record<SetPiece, Raster> {
  const wear = (slot: string) => WARDROBE[`gear-${set}-${slot}`]!;
  const [main, trim, dark] = GEAR_SETS[set]!;
  const { armor, arms, hands, pants, feet } = Object.fromEntries(
    ['armor', 'arms', 'hands', 'pants', 'feet'].map((slot) => [slot, wear(slot)]),
  ) as Record<'armor' | 'arms' | 'hands' | 'pants' | 'feet', ReturnType<typeof wear>>;
  const shoe = boot(view, feet);
  const both = (side: 'l' | 'r') =>
    ({
      [`${side}u`]: within(upperArm(view, side, armor), PIECE_PLACES[`${side}u`]),
      [`${side}f`]: within(forearm(view, side, arms), PIECE_PLACES[`${side}f`]),
      [`${side}h`]: within(glove(view, side, hands), PIECE_PLACES[`${side}h`]),
      [`${side}t`]: within(thigh(view, side, pants), PIECE_PLACES[`${side}t`]),
      [`${side}s`]: within(shin(view, side, pants), PIECE_PLACES[`${side}s`]),
      [`${side}p`]: shoe,
    }) as Record<SetPiece, Raster>;
  // `Object.entries` keeps this order, so it is also the order on the sheet. The helmet takes only
  // its kind from the wardrobe; its colours come from `GEAR_SETS`. `straps` passes on the bag's
  // `trunk` without its `back`.
  return {
    ...both('l'),
    ...both('r'),
    helmet: helmet(wear('head').hat![0] as HelmetKind, view, main, trim),
    torso: onBody(gender, view, [10, 35], armor),
    pelvis: hips(gender, view, pants, dark),
    belt: onBody(gender, view, [9, 15], wear('belt')),
    bag: bag(view, wear('bag')),
    straps: onBody(gender, view, [10, 35], { trunk: wear('bag').trunk }),
  };
}

/** On people who face the viewer, the right side is on the left of the picture. */
const named = (name: string, view: RigView): string =>
  view.startsWith('south') && /^[lr].$/.test(name) ? (name[0] === 'l' ? 'r' : 'l') + name[1] : name;

type Bounds = ExpansionPiece['bounds'];

/** A sheet with all pieces side by side, and the position of each. */
export function setSheet(
  set: string,
  gender: Gender,
  view: RigView,
): { sheet: Raster; places: Record<string, Bounds> } {
  const pieces = Object.entries(piecesOf(set, gender, view));
  // One empty column follows each piece: widths 10 and 12 give a sheet 24 wide, with pieces at 0
  // to 10 and 11 to 23.
  const sheet = raster(
    pieces.reduce((sum, [, { width }]) => sum + width + 1, 0),
    Math.max(...pieces.map(([, { height }]) => height)),
  );
  const places: Record<string, Bounds> = {};
  let left = 0;
  for (const [name, picture] of pieces) {
    blit(sheet, picture, left, 0);
    // Only the name is swapped, not the pixels: in a south view `lu` is entered as `ru`. Right and
    // bottom lie just outside the piece.
    places[named(name, view)] = [left, 0, left + picture.width, picture.height];
    left += picture.width + 1;
  }
  return { sheet, places };
}

export const asView = (path: string, places: Record<string, Bounds>, reflected: boolean): ExpansionView =>
  Object.fromEntries(
    Object.entries(places).map(([name, bounds]) => [name, { path, bounds, ...(reflected && { reflected }) }]),
  );
