/*
 * Cuts helmet and chest pixels out of the samurai's standing frame and lays them on the picture of
 * another body. One offset moves everything; it comes from comparing the top 18 rows of that body
 * with the samurai's head box. The loadout and the masks of the pieces decide which pixels
 * survive. The picture is changed in place, and stays as it is when the body is empty.
 */
import { alphaOf, bounds, clearBox, colorOf, copyOf, lay, type Layer, repaint } from '../../pixels/layer.ts';
import { wearsPiece, type SakuraLoadout } from './sakura-loadout.ts';
import { nearest } from '../wearables/pixels.ts';
import type { SamuraiArt, SamuraiMoment } from '../sakura/samurai-art.ts';
import { columnsOf, isBareSkin, isMetal, without } from '../sakura/samurai-pixels.ts';

/** Copies helmet and chest from the samurai in one piece, for sets that are worn loosely or for battle. */

const BACK_PLATE = colorOf(0x23, 0x27, 0x2b);
const CHEST_END = 98;

export async function paintShell(
  art: SamuraiArt,
  picture: Layer,
  loadout: SakuraLoadout,
  standing: SamuraiMoment,
  body: Layer,
): Promise<void> {
  const box = bounds(body);
  if (!box) return;
  const [, top] = box;
  const columns = Array.from({ length: 18 }, (_, y) => columnsOf(body, top + y)).flat();
  const [left, right] = [Math.min(...columns), Math.max(...columns)];
  const { headBox, torsoCenter, cut } = standing.geometry;
  const [hx, hy, width, height] = headBox;
  const chin = hy + height;
  // Head columns 50 to 70 have their middle at 60; a head box from 48 with width 20 has it at 58,
  // so everything moves 2 to the right.
  const [dx, dy] = [nearest((left + right) / 2 - (hx + width / 2)), top - hy];

  const { samuraiLoose, samuraiBattle } = loadout.appearance;
  const helmeted = wearsPiece(loadout, 'sakuraHead');
  const armoured = Boolean(samuraiLoose) && wearsPiece(loadout, 'sakuraArmor');
  const bannered = wearsPiece(loadout, 'sakuraBag');
  const [source, helmet, bag, hands, arms] = await Promise.all([
    art.source(standing),
    ...['sakuraHead', 'sakuraBag', 'sakuraHands', 'sakuraArms'].map((id) => art.piece(standing, id, 'atlasMask')),
  ]);
  // Copied first, because `lay` paints into its first argument and the mask of the hands would
  // change.
  const limbs = lay(copyOf(hands!), arms!);
  const covers = (mask: Layer | undefined, x: number, y: number): boolean =>
    alphaOf(mask!.pixels[y * mask!.width + x]!) > 0;

  const shell = repaint(copyOf(source), (color, x, y) => {
    if (helmeted && y < chin && x >= hx - 8 && x <= hx + width + 8) {
      // Beside the head, pixels outside the helmet's mask count as the banner's pole, even where
      // the bag's mask misses them.
      const isPole = covers(bag, x, y) || ((x < hx - 5 || x > hx + width + 5) && !covers(helmet, x, y));
      return isPole && !bannered ? 0 : color;
    }
    const isChest = y >= chin && y <= CHEST_END && Math.abs(x - torsoCenter) <= 22;
    if (!armoured || samuraiBattle || !isChest) return 0;
    return (y < 75 && isMetal(color)) || (isBareSkin(color) && covers(limbs, x, y)) ? 0 : color;
  });

  if (armoured) fillPlate(picture, torsoCenter - 15 + dx, chin + dy, 30, Math.max(0, 92 - chin));
  // The player's own head goes before the helmet is laid on, or hair would stick out around it.
  // The box leaves 5 columns on either side.
  if (helmeted) {
    const from = Math.max(0, top - 12);
    clearBox(picture, [left - 5, from, right - left + 11, chin + dy - from]);
  }
  lay(picture, without(shell, cut), dx, dy);
}

/** Covers the shirt behind the plates. */
function fillPlate(picture: Layer, left: number, top: number, width: number, height: number): void {
  for (let y = top; y < top + height; y++)
    for (let x = Math.round(left); x < left + width; x++) picture.pixels[y * picture.width + x] = BACK_PLATE;
}
