import type { Direction } from '../../renderer/directions.ts';
import { clamp } from '../../pixels/curve.ts';
import { FACINGS } from '../../renderer/facing.ts';
import type { NativeRig } from '../native/model.ts';
import { blank, type Box, FRAME, type Layer, lay, mirrored, stretch } from '../../pixels/layer.ts';
import { BODY_COLUMNS, middleOf, redrawRows, solidBox } from '../../pixels/rows.ts';
import { expansionItem } from '../expansion-items.ts';
import { genderOf } from './anatomy.ts';
import { shoeOrBag, type WardrobeAssets } from './wardrobe.ts';

/** Puts a bag on a body's back, with its straps over the chest where that is visible. */

const POUCH = 'goldPouch5';
/** Banners that stand above a bag. */
const BANNERS: Readonly<Record<string, string>> = { sakuraBag: 'sakuraBanner' };
const BANNER_TOP = 4;

export async function registerGeneratedBag(
  rig: NativeRig<Layer>,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<boolean> {
  const image = await shoeOrBag(assets, 'bags', id, direction, skinId);
  if (!image) return false;
  const { rear, profile, diagonal } = FACINGS[direction];
  const west = direction.includes('west');
  const turned = (picture: Layer): Layer => (west ? mirrored(picture) : picture);

  const width = id === POUCH ? 22 : profile ? 17 : diagonal ? 27 : 31;
  const height = id === POUCH ? 28 : genderOf(skinId) === 'female' ? 38 : 41;
  const back = backEdge(rig.parts.body, west);
  const centre = rear ? (diagonal ? 93 : 96) : profile ? back + 3 - width / 2 : diagonal ? back + 3 : 96;
  const place: Box = [centre - width / 2, id === POUCH ? 76 : 65, width, height];
  /** Pieces of equipment sets are drawn as they are worn. The side views of other bags must be mirrored. */
  const flip = !expansionItem(id) && (profile || diagonal);
  const hung = stretch(blank(), image, [0, 0, image.width, image.height], place, { flip });
  const banner = BANNERS[id] && (await shoeOrBag(assets, 'bags', BANNERS[id], direction, skinId));
  /** The banner's pole is beside the head. */
  if (banner) lay(hung, banner, direction === 'north' ? 114 : profile ? Math.round(centre) - 22 : 50, BANNER_TOP);
  const pack = turned(hung);
  rig.bagRear = rear ? undefined : pack;
  rig.bagOverlay = rear ? pack : undefined;
  rig.expansionBag = false;
  rig.expansionBagFront = undefined;
  if (!rear) {
    const panel = await shoeOrBag(assets, 'bags', id, 'south', skinId);
    rig.expansionBagFront = turned(strapsFrom(panel!, profile, diagonal));
  }
  rig.generatedBagSelection = { id, newArt: true, view: direction };
  return true;
}

/** The mean column of the back's edge, mirrored for bodies that look west. */
function backEdge(body: Layer, west: boolean): number {
  const edges: number[] = [];
  for (let y = 70; y < 90; y++) {
    const row = solidBox(body, y, y + 1, BODY_COLUMNS);
    if (row) edges.push(west ? 193 - row[0] - row[2] : row[0]);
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
    /** Curved around the shoulder. */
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

/** Items at the hips were placed on a broader figure. Scales them to the hips of this body. */
export function registerGeneratedAttachments(rig: NativeRig<Layer>, oldPelvis: Layer): void {
  const { attachments } = rig;
  const from = solidBox(oldPelvis, 100, 112);
  const to = solidBox(rig.parts.body, 100, 112);
  if (!attachments || !from || !to) return;
  const mount = solidBox(attachments, 99, 135);
  const room = mount ? (to[2] + 8) / mount[2] : 1;
  const scale = clamp(Math.min(to[2] / from[2], room), 0.65, 0.95);
  const left = middleOf(to) - middleOf(from) * scale;
  const narrower = redrawRows(attachments, 0, FRAME, () => [left, scale]);
  rig.attachments = lay(blank(), narrower, 0, -1);
}
