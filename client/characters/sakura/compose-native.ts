/*
 * Stacks one picture in a fixed order: cleaned and recoloured body, worn pieces by depth, the
 * undress step, and at last the blade from the armed source frame. All steps after the body change
 * the same layer in place, so moving one changes what covers what. Body and pieces are cut from
 * the frame's atlas where it has one and otherwise come from separate pictures.
 */
import { alphaOf, blank, lay, type Layer, stretch } from '../../pixels/layer.ts';
import { recolorPixels } from '../appearance-colors.ts';
import { rgbaOf } from '../picture-layers.ts';
import { samuraiUnderbody } from './samurai-underbody.ts';
import type { SakuraPartLayer } from './native-catalog.ts';
import type { SakuraBattleOutfit } from './sakura-battle-outfit.ts';
import type { SakuraUndress } from './sakura-undress.ts';
import type { KatanaLoadout, SamuraiArt, SamuraiMoment } from './samurai-art.ts';
import { clearFlecks, eachPlace, empty, groupsOf, isPaper } from './samurai-pixels.ts';

/** Composes one frame of a samurai in the player's colours, with the worn pieces of the set. */

const FLECK = 20;

export interface Tailors {
  battle: SakuraBattleOutfit;
  /** Undefined only on the page for reviewing the pieces. */
  undress: SakuraUndress | undefined;
}

/**
 * Layers of all pieces are mixed when sorted, so each carries the id of its piece for the battle
 * outfit.
 */
interface WornLayer extends SakuraPartLayer {
  id: string;
}

export async function composeNative(
  art: SamuraiArt,
  { battle, undress }: Tailors,
  { selected, appearance }: KatanaLoadout,
  moment: SamuraiMoment,
): Promise<Layer> {
  const { frame, geometry, direction, key } = moment;
  const armoured = selected.some(({ id }) => id === 'sakuraArmor');
  const body = await samuraiUnderbody(art, await takenBody(art, moment), moment);
  clearPaper(body);
  if (direction === 'north-east' && !armoured) clearFlecks(body, FLECK);
  const image = blank();
  // Done before any piece is laid, so this recolouring reaches the body alone.
  recolorPixels(rgbaOf(body), body.width, body.height, appearance);
  lay(image, body);

  const inBattle = Boolean(appearance.samuraiBattle);
  if (inBattle) await battle.prepare();
  // Every selected id must have a part in this frame, or this throws. Copying into a new list
  // keeps the sort from reordering the catalogue; layers of equal depth stay in the order of
  // selection.
  const layers: WornLayer[] = selected.flatMap(({ id }) => frame.parts[id]!.layers.map((layer) => ({ ...layer, id })));
  for (const layer of layers.sort((a, b) => a.z - b.z)) {
    const { piece, mask } = await picturesOf(art, moment, layer);
    // The mask first clears what the piece replaces, since body pixels would otherwise show
    // wherever the piece is transparent.
    lay(image, mask, 0, 0, 'erase');
    lay(image, inBattle && layer.atlasImage ? battle.layer(piece, layer.id) : piece);
  }

  const source = await art.source(moment);
  // Copies transparent pixels too, which wipes battle pieces that reach into the cut. The last
  // pass skips such pixels and couldn't do this.
  if (inBattle) eachPlace(geometry.cut, (i) => (image.pixels[i] = source.pixels[i]!));
  undress?.apply(image, { selected }, key);
  // The blade and the fingers on it are drawn over everything that is worn.
  eachPlace(geometry.cut, (i) => {
    // Transparent source pixels are skipped so that they don't punch holes into the worn pieces.
    if (alphaOf(source.pixels[i]!)) image.pixels[i] = source.pixels[i]!;
  });
  return image;
}

async function takenBody(art: SamuraiArt, moment: SamuraiMoment): Promise<Layer> {
  const { atlas } = moment.frame;
  if (!atlas) return art.bareBody(moment);
  // Keeps the size of the area and moves it to the top left corner: [300, 100, 96, 128] lands on
  // [0, 0, 96, 128].
  const [, , width, height] = atlas.body;
  return stretch(blank(), await art.atlas(moment), atlas.body, [0, 0, width, height]);
}

async function picturesOf(
  art: SamuraiArt,
  moment: SamuraiMoment,
  { x = 0, y = 0, atlasImage, atlasMask, path, mask }: WornLayer,
): Promise<{ piece: Layer; mask: Layer }> {
  if (moment.frame.atlas && atlasImage && atlasMask) {
    const atlas = await art.atlas(moment);
    const cut = (box: typeof atlasImage): Layer => stretch(blank(), atlas, box, [x, y, box[2], box[3]]);
    return { piece: cut(atlasImage), mask: cut(atlasMask) };
  }
  const { fileHashes } = art.catalog;
  const files = [path, mask].map(async (file = '') => lay(blank(), await art.picture(file, fileHashes[file]), x, y));
  const [piece, covered] = await Promise.all(files);
  return { piece: piece!, mask: covered! };
}

/** Removes the white background, which reaches the picture's edge; white inside the figure stays. */
function clearPaper(body: Layer): void {
  // Pixels are numbered row by row, so in a picture 10 wide and 5 high the bottom row starts at 40
  // and the right column has remainder 9. One pixel on an edge is enough to empty its whole group.
  const { width, height } = body;
  for (const group of groupsOf(body, { corners: false, counts: isPaper }))
    if (group.some((i) => i < width || i >= width * (height - 1) || i % width === 0 || i % width === width - 1))
      empty(body, group);
}
