import type { Direction } from '../../renderer/directions.ts';
import { clamp } from '../curve.ts';
import type { ExpansionCatalog } from '../equipment-art.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import { FACINGS } from '../facing.ts';
import type { NativeRig } from '../native/model.ts';
import { blank, type Box, FRAME, type Layer, lay, mirrored, stretch } from '../pixels/layer.ts';
import { genderOf } from './anatomy.ts';
import { isSolid, redrawRows } from './rows.ts';
import {
  viewOf,
  WARDROBE,
  type WardrobeArt,
  type WardrobeAssets,
  wardrobeArt,
  type WardrobeCatalog,
} from './wardrobe.ts';

/** Hangs a bag on a body: on the back, with its straps over the chest where the chest is seen. */

const SET_BAG = /^gear-(freight|campus|airport|civic)-bag$/;
const POUCH = 'goldPouch5';

async function artOf(
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<WardrobeArt | undefined> {
  const views = (await assets.json<WardrobeCatalog>(WARDROBE)).bags[id];
  if (views) return views[viewOf(direction)];
  const set = SET_BAG.exec(id)?.[1];
  if (!set) return undefined;
  const { sets } = await assets.json<ExpansionCatalog>(EXPANSION_CATALOG);
  return sets[set]![skinId]![viewOf(direction)]!.bag;
}

export async function registerGeneratedBag(
  rig: NativeRig<Layer>,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<boolean> {
  const art = await artOf(assets, id, skinId, direction);
  if (!art) return false;
  const { rear, profile, diagonal } = FACINGS[direction];
  const west = direction.includes('west');
  const turned = (picture: Layer): Layer => (west ? mirrored(picture) : picture);

  const image = await wardrobeArt(assets, art);
  const width = id === POUCH ? 22 : profile ? 17 : diagonal ? 27 : 31;
  const height = id === POUCH ? 28 : genderOf(skinId) === 'female' ? 38 : 41;
  const back = backEdge(rig.parts.body, west);
  const centre = rear ? (diagonal ? 93 : 96) : profile ? back + 3 - width / 2 : diagonal ? back + 3 : 96;
  const place: Box = [centre - width / 2, id === POUCH ? 76 : 65, width, height];
  const pack = turned(stretch(blank(), image, [0, 0, image.width, image.height], place, { flip: profile || diagonal }));
  rig.bagRear = rear ? undefined : pack;
  rig.bagOverlay = rear ? pack : undefined;
  rig.expansionBag = false;
  rig.expansionBagFront = undefined;
  if (!rear) {
    const panel = await wardrobeArt(assets, (await artOf(assets, id, skinId, 'south'))!);
    rig.expansionBagFront = turned(strapsFrom(panel, profile, diagonal));
  }
  rig.generatedBagSelection = { id, newArt: true, view: direction };
  return true;
}

/** The mean column of the back, as if the body looked east. */
function backEdge({ pixels }: Layer, west: boolean): number {
  const edges: number[] = [];
  for (let y = 70; y < 90; y++) {
    const row = pixels.subarray(y * FRAME + 55, y * FRAME + 138);
    const at = west ? row.findLastIndex(isSolid) : row.findIndex(isSolid);
    if (at >= 0) edges.push(west ? 192 - (55 + at) : 55 + at);
  }
  return edges.length ? edges.reduce((sum, x) => sum + x, 0) / edges.length : 82;
}

const STRAP_TOP = 59;
const STRAP_ROWS = 34;

/** Straps are cut from the side of the bag that lies on the back. */
function strapsFrom(panel: Layer, profile: boolean, diagonal: boolean): Layer {
  const { width: w, height: h } = panel;
  const straps = blank();
  if (profile) {
    /** Round the shoulder. */
    for (let r = 0; r < STRAP_ROWS; r++) {
      const t = r / (STRAP_ROWS - 1);
      const from: Box = [0.23 * w, (0.17 + 0.68 * t) * h, 0.12 * w, Math.max(1, 0.02 * h)];
      stretch(straps, panel, from, [96 + 6 * Math.sin(t * Math.PI), STRAP_TOP + r, 3, 1]);
    }
    return straps;
  }
  const strap = (from: number, x: number): void =>
    void stretch(straps, panel, [from * w, 0.17 * h, 0.12 * w, 0.68 * h], [x, STRAP_TOP, 4, STRAP_ROWS]);
  strap(0.23, 83);
  if (!diagonal) strap(0.67, 105);
  return straps;
}

/** Hip things of a broader figure move in to these hips. */
export function registerGeneratedAttachments(rig: NativeRig<Layer>, oldPelvis: Layer): void {
  const { attachments } = rig;
  if (!attachments) return;
  const [from, to, mount] = [
    spanOf(oldPelvis, 100, 112),
    spanOf(rig.parts.body, 100, 112),
    spanOf(attachments, 99, 135),
  ];
  if (!from || !to) return;
  const room = mount ? (to.width + 8) / mount.width : 1;
  const scale = clamp(Math.min(to.width / from.width, room), 0.65, 0.95);
  const left = to.middle - from.middle * scale;
  rig.attachments = lay(
    blank(),
    redrawRows(attachments, 0, FRAME, () => [left, scale]),
    0,
    -1,
  );
}

function spanOf({ pixels }: Layer, top: number, end: number): { middle: number; width: number } | undefined {
  let [left, right] = [FRAME, -1];
  for (let i = top * FRAME; i < end * FRAME; i++)
    if (isSolid(pixels[i]!)) {
      left = Math.min(left, i % FRAME);
      right = Math.max(right, i % FRAME);
    }
  return right < 0 ? undefined : { middle: (left + right) / 2, width: right - left + 1 };
}
