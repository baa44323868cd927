/*
 * Lays set pieces from the catalogue over the parts of a figure's kit, and returns that same kit,
 * changed in place. For each slot with a set item, the view for skin and direction is looked up,
 * and its pieces are scaled into the frame and merged with the bare part or put in its stead.
 * Shield, trinkets and weapon data are then stored on the kit. Dressing a kit twice therefore
 * builds on the first result.
 */
import { entriesOf } from '../../../shared/kit/entries.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { Choices, ExpansionCatalog, ExpansionPiece, ExpansionView } from '../equipment-art.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import { expansionItem, SET_PIECE } from '../expansion-items.ts';
import { FACINGS, isEastward, isWestward, type Side } from '../../renderer/facing.ts';
import { boxOf, legAxis, type PartName, type RigPartKit } from '../kit/part-kit.ts';
import { trinketPlace } from '../kit/trinkets.ts';
import type { RigSource } from '../kit/worn-art.ts';
import { alphaOf, blank, copyOf, lay, type Layer, stretch } from '../../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import { isRangedFamily } from './expansion-motion.ts';
import { HER_TORSO, PIECE_PLACES, SET_PIECES, type SetPiece } from './set-pieces.ts';

/** Puts the equipment sets of the outer districts on a figure. Each piece has its place on the part that it covers. */

const BOOT = { top: 155, height: 31 } as const;

/** Pieces that cover what is already worn. All others replace it. */
const LIES_OVER: ReadonlySet<SetPiece> = new Set<SetPiece>(['helmet', 'belt', 'lu', 'ru', 'lf', 'rf']);
const NARROW_FROM_THE_SIDE: ReadonlySet<SetPiece> = new Set<SetPiece>(['torso', 'pelvis', 'belt', 'bag', 'straps']);

const partOf = (piece: Exclude<SetPiece, 'bag' | 'straps'>): PartName =>
  piece === 'helmet' ? 'head' : piece === 'belt' ? 'pelvis' : piece;

export async function dressExpansionRig(
  kit: RigPartKit,
  choices: Choices,
  source: RigSource,
  skin: SkinId,
  direction: Direction,
  { allowDraft = false } = {},
): Promise<RigPartKit> {
  const worn = Object.values(choices).filter(expansionItem);
  if (!worn.length) return kit;
  const catalog = await source.json<ExpansionCatalog>(EXPANSION_CATALOG);
  if (catalog.complete !== true && !allowDraft) throw new Error('Expansion garments incomplete');

  const layers: Record<string, Layer> = {};
  // The order of SET_PIECES counts: pants replace the pelvis before the belt is laid over it. The
  // other way round, the belt would be lost.
  for (const [slot, names] of entriesOf(SET_PIECES)) {
    // Single items such as a shield match no set name, so their slot is passed over here;
    // hangExtras finds them by id.
    const set = SET_PIECE.exec(choices[slot] ?? '')?.[1];
    if (!set) continue;
    const view = catalog.sets[set]?.[skin]?.[direction];
    if (!view) throw new Error(`Missing native clothing view ${set}/${skin}/${direction}`);
    for (const name of names) {
      const piece = view[sourceName(name, view, direction)];
      if (!piece) throw new Error(`Missing native part ${name}`);
      const layer = place(name, piece, await source.sheet(piece.path), skin, direction);
      // Bag and straps belong to no body part, so they get fields of their own and stay out of
      // `layers`.
      if (name === 'bag') kit.directionalBag = layer;
      else if (name === 'straps') kit.expansionBagStraps = layer;
      else {
        layers[name] = layer;
        cover(kit, name, layer, direction);
      }
    }
  }
  kit.expansionLayers = layers;
  await hangExtras(kit, choices, catalog, source, direction);
  const weapon = catalog.weapons[choices.weapon ?? ''];
  kit.expansionWeaponMetadata = weapon;
  kit.expansionRanged = Boolean(weapon && isRangedFamily(weapon.motionFamily));
  // One of the two sleeve slots is enough to turn on the patches of drawExpansionElbow.
  kit.expansionJointCovers = expansionItem(choices.armor) || expansionItem(choices.arms);
  return kit;
}

const isLimb = (piece: string): boolean => /^[lr][ufhtsp]$/.test(piece);

/** The art names limbs by the character's own side, which is the opposite one in the picture of a front view. */
function sourceName(name: SetPiece, view: ExpansionView, direction: Direction): string {
  if (!isLimb(name)) return name;
  // Sides are swapped if exactly one of two things holds: the view is a southern one, or some
  // piece in it is reflected. In a plain south view `lu` is read from `ru`, while a single
  // reflected piece makes the whole view keep its names.
  const turned = direction.startsWith('south') !== Object.values(view).some(({ reflected }) => reflected);
  return turned ? (name[0] === 'l' ? 'r' : 'l') + name[1] : name;
}

function place(name: SetPiece, piece: ExpansionPiece, art: Layer, skin: SkinId, direction: Direction): Layer {
  const box = boxOf(piece.bounds);
  if (name === 'lp' || name === 'rp') return boot(name[0] as Side, piece, art, direction);
  let target = name === 'torso' && skin === 'female-01' ? HER_TORSO : PIECE_PLACES[name];
  // Narrowed pieces are centred on column 96, whatever their usual left edge. A torso 49 wide
  // becomes 36.75 wide and starts at 77.625.
  if (FACINGS[direction].profile && NARROW_FROM_THE_SIDE.has(name)) {
    const width = target[2] * 0.75;
    target = [96 - width / 2, target[1], width, target[3]];
  }
  return stretch(blank(), art, box, target, { flip: piece.reflected });
}

/** Boots keep their shape. Their ankle is aligned with the leg's axis, and the toe points in the direction of view. */
function boot(
  side: Side,
  { bounds: edges, reflected = false }: ExpansionPiece,
  art: Layer,
  direction: Direction,
): Layer {
  const box = boxOf(edges);
  const [left, top, width, height] = box;
  const columns = (from: number, to: number): number[] => {
    const found: number[] = [];
    for (let y = from; y < Math.min(to, top + height); y++)
      for (let x = left; x < left + width; x++) if (alphaOf(art.pixels[y * art.width + x]!) > 128) found.push(x);
    return found;
  };
  // The median column of the boot's top rows is the ankle's axis. Columns are gathered row by row,
  // so they must be sorted first; a box 31 high gives five rows.
  const shaft = columns(top, top + Math.max(3, Math.floor(0.18 * height))).sort((a, b) => a - b);
  if (!shaft.length) return blank();
  const axis = shaft[Math.floor(shaft.length / 2)]!;
  const sole = columns(top + height - 6, top + height);
  // Positive if the sole lies to the right of the ankle in the art, negative if to the left.
  const toe = sole.length ? sole.reduce((sum, x) => sum + x, 0) / sole.length - axis : 0;

  const [east, west] = [isEastward(direction), isWestward(direction)];
  // Seen from a side, a boot is mirrored only if its toe points the wrong way. A toe within half a
  // pixel of the axis tells nothing, so the catalogue's flag decides, as it does in the other
  // views.
  const flip = (east || west) && Math.abs(toe) > 0.5 ? (east ? toe < 0 : toe > 0) : reflected;
  const scale = BOOT.height / height;
  // Distance from the drawn left edge to the axis. Mirroring swaps the edges: with left 10, width
  // 40 and axis 25 it is 15, or 25 when flipped.
  const before = flip ? left + width - axis : axis - left;
  return stretch(blank(), art, box, [legAxis(side) - before * scale, BOOT.top, width * scale, BOOT.height], { flip });
}

function cover(kit: RigPartKit, name: Exclude<SetPiece, 'bag' | 'straps'>, layer: Layer, direction: Direction): void {
  const part = partOf(name);
  const bare = kit[part];
  // The copy keeps `bare` as it was, since the face is restored from it below.
  kit[part] = lay(LIES_OVER.has(name) ? copyOf(bare) : blank(), layer);
  if (name !== 'helmet' || direction.startsWith('north')) return;
  /** Helmets never hide the face. */
  kit.expansionFaceCoverage?.forEach((isFace, i) => {
    if (isFace && bare.pixels[i]) kit[part].pixels[i] = bare.pixels[i]!;
  });
}

/** A shield on the arm, a charm and a book at the belt. */
async function hangExtras(
  kit: RigPartKit,
  choices: Choices,
  { extras }: ExpansionCatalog,
  source: RigSource,
  direction: Direction,
): Promise<void> {
  for (const [slot, id] of entriesOf(choices)) {
    const extra = extras[id];
    if (!extra) continue;
    const [image, box] = [await source.sheet(extra.path), boxOf(extra.bounds)];
    // The shield's place depends on the pose, so it is kept apart for drawExpansionShield, while
    // trinkets share one layer.
    if (slot === 'tool') kit.expansionShield = { image, bounds: box };
    const place = trinketPlace(slot, direction);
    if (slot !== 'tool' && place) stretch((kit.trinkets ??= blank()), image, box, place);
  }
}
