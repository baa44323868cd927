import { cutOf } from '../../../shared/items/worn-things.ts';
import { entriesOf } from '../../../shared/kit/entries.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { FACINGS, isEastward, isWestward, SIDES } from '../../renderer/facing.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import type { Direction } from '../../renderer/directions.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import { colourRigBody } from '../appearance.ts';
import { clamp } from '../../pixels/curve.ts';
import { restoreBareFeet } from '../fitting/wearable-underlays.ts';
import {
  alphaOf,
  blank,
  bounds,
  type Box,
  copyOf,
  FRAME,
  largestGroup,
  lay,
  type Layer,
  mirrored,
  repaint,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import { removeBakedHands } from './baked-hands.ts';
import { registerBoots } from './boots.ts';
import { fitted, redPack } from './fit.ts';
import { profileLegTemplate } from './leg-template.ts';
import { legAxis, type RigPartKit } from './part-kit.ts';
import { armourView, dressedFrame, type SakuraMaterial } from './samurai-armour.ts';
import { newSamuraiParts } from './samurai-facing.ts';
import { narrowed, redrawRows } from '../../pixels/rows.ts';
import { sumOf } from '../../pixels/tones.ts';
import { isTrinket } from './trinkets.ts';
import { clad, piledUp, type RigSource, together, wear, type WornArt, type WornLayer } from './worn-art.ts';
import type { Choices } from '../equipment-art.ts';

/**
 * Turns a figure that faces the viewer to another direction. Arms and hands are kept, everything else is cut out of the
 * art for that direction.
 */

export interface FacingOptions {
  skin: SkinId;
  direction: Direction;
  /** What is worn, by slot. */
  selected: Choices;
  source: RigSource;
  art: WornArt;
  material: SakuraMaterial;
  appearance: Appearance | undefined;
  /** Whether the figure is drawn part by part. Otherwise only sleeves, trousers and attached items are used. */
  posesParts: boolean;
  /** The bare body from that direction, in its original colours. */
  hint: Layer;
}

const ATTACHED = ['belt', 'tool', 'accessory', 'charm', 'book'] as const;
/** Slots whose items are fitted to the figure's hips. */
const ON_HIPS = ['pants', ...ATTACHED] as const;
const NOT_ON_THE_BODY = new Set(['weapon', 'bag', 'tool', 'accessory', 'charm', 'book']);

type Garment = WornLayer & { slot: EquipmentKind; onHead: boolean };

export async function prepareFacingKit(front: RigPartKit, options: FacingOptions): Promise<RigPartKit> {
  const { skin, direction, selected, source, posesParts } = options;
  const kit: RigPartKit = {
    ...front,
    sourceDirection: direction,
    straightAnkles: skin === 'female-01',
    headShift: isWestward(direction) ? 2 : -2,
  };
  if (posesParts || wearsSamurai(selected) || ON_HIPS.some((slot) => selected[slot])) await cutFigure(kit, options);
  await hangBag(kit, options);
  kit.directionalAttachments = await attachmentsOf(options);

  const plates = ['sakuraArmor', 'sakuraHead', 'sakuraArms', 'sakuraFeet', 'sakuraPants', 'sakuraBelt'];
  if (plates.some((id) => Object.values(selected).includes(id)))
    await newSamuraiParts(kit, { skin, direction, selected, image: (path) => source.sheet(path) });
  if (selected.bag === 'sakuraBag') kit.directionalBag = await samuraiPack(options);
  if (posesParts) kit.head = lay(blank(), kit.head, kit.headShift);
  return kit;
}

/** Dresses the figure drawn for this direction, and cuts it into parts. */
async function cutFigure(kit: RigPartKit, options: FacingOptions): Promise<void> {
  const { skin, direction, selected, source, material, hint, appearance, posesParts } = options;
  if (posesParts || wearsSamurai(selected)) await material.prepare(skin, direction);
  const garments = await garmentsOf(options);
  await breathe();
  const body = colourRigBody(hint, appearance);
  const reference = wear(copyOf(body), garments);
  if (selected.pants && !selected.feet) restoreBareFeet(reference, body);
  kit.nativeReference = reference;

  const { torsoCenter: centre, headBox } = await dressedFrame(source, skin, direction);
  const armour = await samuraiArmour(options, centre);
  const bare = uncovered(hint, body, reference);
  cutHips(kit, options, { centre, armour, bare });
  cutLegs(kit, options);
  if (!posesParts) return;
  kit.nativeHeadMask = together(garments.filter(({ slot }) => slot === 'head'));
  const hats = garments.filter(({ onHead }) => onHead);
  cutTrunk(kit, options, { centre, headBox, head: wear(copyOf(body), hats), armour, bare });
  await putOnShoes(kit, options, centre, garments, armour);
}

/** The layers of everything worn on the body, the lowest first. */
async function garmentsOf(options: FacingOptions): Promise<Garment[]> {
  const { skin, direction, selected, art, material, posesParts } = options;
  /** Gloves and bracers come with the arms, which are kept. On the trunk they would look like a third hand. */
  const onArms = (slot: EquipmentKind, id: string): boolean =>
    posesParts && (slot === 'hands' || slot === 'arms') && !id.startsWith('sakura');
  const worn = entriesOf(selected).filter(([slot, id]) => !NOT_ON_THE_BODY.has(slot) && !onArms(slot, id));
  const layers = await Promise.all(
    worn.map(async ([slot, id]): Promise<Garment[]> => {
      if (id.startsWith('sakura')) {
        const image = material.piece(id, skin, direction);
        return image ? [{ path: '', image, z: slot === 'head' ? 30 : 10, slot, onHead: slot === 'head' }] : [];
      }
      const part = await art.part(id, slot, direction);
      const [drawn, cloth] = await Promise.all([
        art.loadLayers(part?.layers ?? []),
        slot === 'pants' ? art.cloth(id, direction) : undefined,
      ]);
      return drawn.map((layer) => ({
        ...layer,
        image:
          cutOf(id) === 'weldingHood' ? lowered(layer.image, options) : cloth ? clad(layer.image, cloth) : layer.image,
        slot,
        onHead: slot === 'head' || slot === 'armor',
      }));
    }),
  );
  return piledUp(layers.flat()) as Garment[];
}

/** Corrects the art of the welding mask: profiles are painted mirrored, and its strap reaches beyond the head. */
function lowered(mask: Layer, { direction, hint }: FacingOptions): Layer {
  const { profile, forward, rear } = FACINGS[direction];
  const box = bounds(mask);
  if (!box) return mask;
  const middle = Math.round(box[0] + box[2] / 2);
  const worn = profile ? mirrored(mask, middle) : mask;
  const onHead = lay(copyOf(worn), hint, 0, 0, 'keep');
  const face: Box = forward > 0 ? [middle, 0, FRAME - middle, FRAME] : [0, 0, middle, FRAME];
  return rear ? onHead : stretch(onHead, worn, face, face);
}

/** The area in which hands hang in front of the armour. */
const handRows = (centre: number): Box => [Math.round(centre - 18), 60, 36, 40];

const wearsSamurai = (selected: FacingOptions['selected']): boolean =>
  Object.values(selected).some((id) => id.startsWith('sakura'));

/** The whole armour, without the hands that are part of its picture. */
async function samuraiArmour(
  { skin, direction, selected, source, material }: FacingOptions,
  centre: number,
): Promise<Layer | undefined> {
  if (!wearsSamurai(selected)) return undefined;
  const view = await armourView(source, skin, direction);
  const hands = material.piece('sakuraHands', skin, direction);
  if (!hands) return view;
  const isFree = (i: number): boolean => alphaOf(view.pixels[i]!) > 0 && !alphaOf(hands.pixels[i]!);
  const donor = placesIn([Math.round(centre - 10), 53, 21, 15]).find(isFree);
  if (donor !== undefined)
    for (const i of placesIn(handRows(centre))) if (alphaOf(hands.pixels[i]!)) view.pixels[i] = view.pixels[donor]!;
  return view;
}

function placesIn([left, top, width, height]: Box): number[] {
  const places: number[] = [];
  for (let y = top; y < top + height; y++)
    for (let x = Math.max(0, left); x < Math.min(FRAME, left + width); x++) places.push(y * FRAME + x);
  return places;
}

/** The trunk alone: what was covered by gloves gets the colour of the cloth a little further out. */
function withoutGloves({ skin, direction, material }: FacingOptions, reference: Layer, centre: number): Layer {
  const trunk = copyOf(reference);
  const hands = material.piece('sakuraHands', skin, direction);
  if (!hands) return trunk;
  for (const i of placesIn(handRows(centre))) {
    if (!alphaOf(reference.pixels[i]!) || !alphaOf(hands.pixels[i]!)) continue;
    const x = i % FRAME;
    const beside = i - x + clamp(x + (x < centre ? -5 : 5), 0, FRAME - 1);
    if (alphaOf(reference.pixels[beside]!) && !alphaOf(hands.pixels[beside]!))
      trunk.pixels[i] = reference.pixels[beside]!;
  }
  return trunk;
}

/** The parts of the bare body that aren't covered by clothes. */
const uncovered = (hint: Layer, body: Layer, worn: Layer): Layer =>
  repaint(copyOf(hint), (color, x, y) => {
    const i = y * FRAME + x;
    return worn.pixels[i] === body.pixels[i] ? color : 0;
  });

interface HipCuts {
  /** The column of the body's middle. */
  centre: number;
  /** The whole armour, and the uncovered parts of the body. */
  armour: Layer | undefined;
  bare: Layer;
}

interface TrunkCuts extends HipCuts {
  headBox: Box;
  /** The head with what is worn on it. */
  head: Layer;
}

/** Replaces a part by a box of another picture. If the box is empty, the part stays as seen from the front. */
const cut = (kit: RigPartKit, name: 'head' | 'torso' | 'pelvis', from: Layer, box: Box, place: Box): void => {
  kit[name] = fitted(from, box, place) ?? kit[name];
};

function cutTrunk(kit: RigPartKit, options: FacingOptions, { centre, headBox, head, armour, bare }: TrunkCuts): void {
  const { direction, selected } = options;
  const [headLeft, , headWidth] = headBox;
  const at = (dx: number): number => Math.round(centre + dx);

  if (armour && selected.head === 'sakuraHead')
    cut(kit, 'head', largestGroup(armour, [headLeft - 7, 5, headWidth + 14, 50]), [0, 0, FRAME, 55], [74, 9, 45, 50]);
  else kit.head = rowsOf(head, 0, 49);

  const torso = withoutGloves(options, kit.nativeReference!, centre);
  removeBakedHands(torso, [Math.max(0, at(-20)), 66, 40, 34], bare);
  if (armour && selected.armor === 'sakuraArmor') cut(kit, 'torso', armour, [at(-18), 49, 36, 50], [73, 47, 47, 52]);
  else if (FACINGS[direction].profile)
    cut(kit, 'torso', torso, [at(direction === 'east' ? -2 : -14), 49, 16, 50], [89, 48, 23, 51]);
  else cut(kit, 'torso', torso, [at(-14), 49, 28, 50], [80, 48, 32, 51]);
  if (selected.armor !== 'sakuraArmor') kit.torso = closed(kit.torso, SHOULDERS, 99);
}

/** The first row in which a trunk has its full width, and the row in which two legs begin. */
const SHOULDERS = 60;
const CROTCH = 124;
/** Darker pixels are lines beside an arm, not cloth. */
const LINE = 90;

/** Fills the holes that hands and sleeves in front of a trunk have left in it. */
function closed(part: Layer, from: number, to: number): Layer {
  const box = bounds(part, [0, from, FRAME, to - from]);
  if (!box) return part;
  const [left, , width] = box;
  const whole = copyOf(part);
  const colorAt = (x: number, y: number): number => whole.pixels[y * FRAME + x]!;
  for (let y = from; y < to; y++)
    for (let x = left; x < left + width; x++) {
      if (alphaOf(colorAt(x, y))) continue;
      const row = Array.from({ length: width }, (_, i) => left + i);
      const cloth = row.filter((column) => sumOf(part.pixels[y * FRAME + column]!) > LINE);
      const beside = cloth.toSorted((a, b) => Math.abs(a - x) - Math.abs(b - x))[0];
      whole.pixels[y * FRAME + x] = beside === undefined ? colorAt(x, y - 1) : colorAt(beside, y);
    }
  return whole;
}

function cutHips(
  kit: RigPartKit,
  { direction, selected, posesParts }: FacingOptions,
  { centre, armour, bare }: HipCuts,
): void {
  const { profile } = FACINGS[direction];
  const at = (dx: number): number => Math.round(centre + dx);
  const hips = copyOf(kit.nativeReference!);
  removeBakedHands(hips, [Math.max(0, at(-24)), 99, 48, 29], bare);
  const place: Box =
    selected.armor === 'sakuraArmor' ? [71, 99, 51, 36] : profile ? [88, 99, 22, 38] : [80, 99, 33, 38];
  if (armour && selected.pants === 'sakuraPants') cut(kit, 'pelvis', armour, [at(-27), 99, 54, 38], place);
  else if (profile) cut(kit, 'pelvis', hips, [at(direction === 'east' ? -5 : -13), 99, 18, 38], place);
  else cut(kit, 'pelvis', hips, posesParts ? [at(-14), 99, 28, 38] : [at(-20), 99, 40, 38], place);
  if (posesParts && selected.pants !== 'sakuraPants') kit.pelvis = closed(kit.pelvis, 99, CROTCH);
}

/** Width of the samurai's trousers, compared with a leg. */
const LOOSE = 1.6;

/** In profile, one leg hides the other, so both are made from the same one. Other views keep those of the front. */
function cutLegs(kit: RigPartKit, { direction, selected, hint }: FacingOptions): void {
  if (!FACINGS[direction].profile) return;
  const template = profileLegTemplate(kit.nativeReference!, hint, 'both');
  const wide = selected.pants === 'sakuraPants' ? LOOSE : 1;
  const leg = redrawRows(template, 0, FRAME, () => narrowed(96, wide));
  for (const side of SIDES) {
    const shift = legAxis(side) - 96;
    kit[`${side}t`] = lay(blank(), rowsOf(leg, 136, 157), shift);
    kit[`${side}s`] = lay(blank(), rowsOf(leg, 153, 175), shift);
  }
}

async function putOnShoes(
  kit: RigPartKit,
  { skin, direction, selected, source, material }: FacingOptions,
  centre: number,
  garments: readonly Garment[],
  armour: Layer | undefined,
): Promise<void> {
  const sneakers = cutOf(selected.feet) === 'sneakers' ? garments.filter(({ slot }) => slot === 'feet') : [];
  const footwear = { female: skin === 'female-01', shoeOnly: sneakers.length > 0, barefoot: !selected.feet };
  const register = (shoes: Layer, middle: number): void => registerBoots(kit, shoes, direction, middle, footwear);
  if (sneakers.length) register(together(sneakers), centre);
  else if (selected.feet !== 'sakuraFeet') register(kit.nativeReference!, centre);
  else if (FACINGS[direction].diagonal) {
    /** Only the armour's profile shows the shape of its boots. */
    const side = isEastward(direction) ? 'east' : 'west';
    const { torsoCenter } = await dressedFrame(source, skin, side);
    register(await armourView(source, skin, side), torsoCenter);
  } else register(material.piece('sakuraFeet', skin, direction) ?? armour!, centre);
}

/** Half from behind, the end of a strap is visible above the shoulder. The bag is fitted without it. */
const BELOW_STRAPS: Box = [0, 56, FRAME, FRAME - 56];

async function hangBag(kit: RigPartKit, { direction, selected, art, posesParts }: FacingOptions): Promise<void> {
  const { bag } = selected;
  const wornFrom = async (side: Direction): Promise<Layer | undefined> => {
    const part = bag && (await art.part(bag, 'bag', side));
    return part ? together(await art.loadLayers(part.layers)) : undefined;
  };
  const worn = await wornFrom(direction);
  if (!worn) return;
  kit.nativeBag = bag === 'sakuraBag' ? redPack(worn) : worn;
  const { diagonal, rear, forward } = FACINGS[direction];
  /** Half from the front, the art shows only the edge of a bag, so its side view is used. */
  const side = forward > 0 ? 'east' : 'west';
  const seen = posesParts && diagonal && !rear ? await wornFrom(side) : kit.nativeBag;
  /** In side views, the straps reach around to the chest. Only what is behind the back belongs to the bag. */
  const fromTheSide = FACINGS[direction].profile || seen !== kit.nativeBag;
  kit.directionalBag = fromTheSide
    ? fitted(seen!, [forward > 0 ? 0 : 104, 0, 88, FRAME], [forward > 0 ? 85 : 95, 53, 17, 49])
    : fitted(kit.nativeBag, BELOW_STRAPS, [79, 53, 34, 49]);
}

async function samuraiPack({ direction, source }: FacingOptions): Promise<Layer | undefined> {
  const { profile, diagonal } = FACINGS[direction];
  const width = profile ? 24 : diagonal ? 30 : 34;
  const pack = await source.sheet('samurai-pack-v4/complete-pack.png');
  return fitted(pack, [0, 0, 64, 64], [96 - width / 2, 52, width, 46]);
}

/** Items around the belt, neck and wrists. Those that hang freely are placed by `hangTrinkets`. */
async function attachmentsOf({ direction, selected, art }: FacingOptions): Promise<Layer> {
  const all = blank();
  for (const slot of ATTACHED) {
    /** The belt itself is part of the hips. Unless seen from the front, the items on it would cover the hands. */
    if (slot === 'belt' && FACINGS[direction].depth <= 0) continue;
    const id = selected[slot];
    const part = id && id !== 'sakuraBelt' && (await art.part(id, slot, direction));
    if (part && !(part.loose && isTrinket(slot))) lay(all, together(await art.loadLayers(part.layers)));
  }
  return all;
}
