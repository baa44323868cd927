/*
 * Dresses the figure from the front, turns the result to the requested direction and adds what
 * depends on that direction. dressSouth does the costly first half, which is shared between
 * requests that differ just in direction. `turned` makes a kit from it, and buildParts then
 * completes this kit in place: trinkets, face coverage, expansion pieces, limbs, proportions. The
 * order matters, because later steps read fields that earlier ones have set. Items that can't be
 * drawn end the build with an error, which makeKit answers by trying the items one by one.
 */
import { entriesOf, keysOf } from '../../../shared/kit/entries.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import type { Direction } from '../../renderer/directions.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import type { BagRig } from '../body/bag-rig.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { ActiveEquipment, Choices } from '../equipment-art.ts';
import { dressExpansionRig } from '../equipment/expansion-garments.ts';
import type { RigWeaponProp } from '../equipment/expansion-weapon.ts';
import { expansionFaceCoverage } from '../equipment/face-coverage.ts';
import { expansionItem } from '../expansion-items.ts';
import { colourRigBody } from '../appearance.ts';
import { prepareFemaleLowerLeg } from '../fitting/female-lower-leg.ts';
import { balanceArmourRig } from '../fitting/rig-proportions.ts';
import { blank, type Layer } from '../../pixels/layer.ts';
import { withoutLine } from '../../pixels/outline.ts';
import type { Dyes, SkinId } from '../policy.ts';
import { prepareFacingKit } from './facing-kit.ts';
import { repairFrontRegistration } from './front-repair.ts';
import type { RigPartKit } from './part-kit.ts';
import { type RegisteredRig, registeredOutfit, registeredRig, wearsSamuraiCloth } from './registered-outfit.ts';
import type { SakuraMaterial } from './samurai-armour.ts';
import { dressSouth, type SouthOutfit } from './south-outfit.ts';
import { hangTrinkets } from './trinkets.ts';
import { type RigSource, WornArt } from './worn-art.ts';

/** Makes the parts of a look as it is seen from one side. */

export interface KitRequest {
  skinId: SkinId;
  /** Slot → item. */
  choices: Choices;
  /**
   * buildParts doesn't read these; they reach dyedArt with the whole request. Looks that differ in
   * dyes therefore share one front view.
   */
  dyes?: Dyes;
  direction: Direction;
  appearance?: Appearance;
  /** For the editor: keeps the parts so that they can be moved by hand. */
  tuning?: boolean;
  /** For reviews: allows art that isn't finished. */
  artPreview?: boolean;
}

export interface KitAssets extends RigSource {
  /**
   * The key must name everything on which the result depends, or two different looks would get the
   * same build.
   */
  sharedBuild<T>(key: string, build: () => Promise<T>): Promise<T>;
  readonly material: SakuraMaterial;
}

/** The sprites' bare bodies, by gender. */
export interface PlayerBaseCatalog {
  skins: Record<string, { height: number; idle: Record<Direction, { path: string }> }>;
}

export interface BuiltParts {
  kit: RigPartKit;
  /** The dressed figure and the bare body, both from this side. */
  figure: Layer;
  /**
   * Shows where the limbs are, as clothes can hide them; nativePieces and the face coverage work
   * from it.
   */
  hint: Layer;
  /** The figure from the front, wearing only trousers. In every direction, arms are cut from the front view. */
  inTrousers: Layer;
  /** The limbs for posing; only used while the generated body is switched off. */
  registered?: RegisteredRig;
  bag: BagRig;
  weapon: RigWeaponProp;
  guard?: Vec2;
  /**
   * The height that the catalogue of bare bodies gives for this gender, passed on to nativePieces.
   */
  sourceHeight: number;
}

export const BASES = '/assets/player-bases-v1/catalog.json';

export async function buildParts(
  { skinId: skin, choices, direction, appearance, tuning = false, artPreview = false }: KitRequest,
  { items: list, slots }: Pick<ActiveEquipment, 'items' | 'slots'>,
  assets: KitAssets,
  generated: boolean,
): Promise<BuiltParts> {
  const items = new Map(list.map((item) => [item.id, item]));
  // Neither of these needs the other, so they load together.
  const [art, bases] = await Promise.all([WornArt.open(assets, skin, items), assets.json<PlayerBaseCatalog>(BASES)]);
  const { idle, height } = bases.skins[skin === 'female-01' ? 'female' : 'male']!;
  const bare = async (from: Direction): Promise<Layer> => withoutLine(await assets.sheet(idle[from].path));
  // The front view is needed in every direction, because the clothes are put on it before the
  // figure is turned.
  const [front, hint] = await Promise.all([bare('south'), bare(direction)]);
  /** Head and feet are fitted to the body later, except in the editor, where they are parts that can be moved. */
  const fitted = generated && !tuning;
  // Goes through the catalogue's slots instead of the choices, so that the same look gives the
  // same key below, whatever the order in which it was chosen. Empty slots and slots that the
  // catalogue doesn't know drop out.
  const worn: Choices = Object.fromEntries(
    keysOf(slots).flatMap((slot) => (choices[slot] ? [[slot, choices[slot]]] : [])),
  );
  // Direction is left out of the key on purpose: north and east can use the same front view.
  // Anything new that dressSouth depends on has to be added to the key.
  const south = await assets.sharedBuild(JSON.stringify([skin, worn, appearance, artPreview, fitted]), () =>
    dressSouth({
      skin,
      choices: worn,
      source: assets,
      art,
      material: assets.material,
      body: colourRigBody(front, appearance),
      fitsHeadAndFeet: fitted,
    }),
  );
  if (south.missing.length) throw new Error(south.missing.join('; '));

  // Expansion items are left to dressExpansionRig. Fitted shoes and headgear are missing here too,
  // but remain in `worn`.
  const clothes = Object.fromEntries(
    entriesOf(worn).filter(([slot, id]) => !expansionItem(id) && !(fitted && (slot === 'feet' || slot === 'head'))),
  );
  const posesParts = !generated || tuning || artPreview;
  const kit = await turned(south, { skin, direction, clothes, assets, art, appearance, hint, posesParts });
  await breathe();
  const figure = kit.nativeReference ?? south.figure;
  // Samurai clothes are assembled from the kit's parts here, before the expansion pieces are
  // added, so that `baseline` stays free of these.
  const baseline = !generated && wearsSamuraiCloth(worn) ? registeredOutfit(kit, direction).reference : figure;
  kit.trinkets = await hangTrinkets(clothes, direction, art, assets);
  kit.expansionFaceCoverage = expansionFaceCoverage(hint, kit.headShift);
  await dressExpansionRig(kit, worn, assets, skin, direction, { allowDraft: artPreview });
  // Must follow dressExpansionRig, as the limbs are built with the kit's expansion layers, and
  // precede the two adjustments below, which change the kit in place.
  const registered = generated ? undefined : registeredRig(kit, worn, direction, baseline, hint, height);
  if (skin === 'female-01' && !expansionItem(worn.feet)) prepareFemaleLowerLeg(kit);
  if (worn.armor === 'sakuraArmor') balanceArmourRig(kit, skin, { helmet: worn.head === 'sakuraHead' });
  // Asks `worn`, not `clothes`: fitted shoes are absent from `clothes` and would otherwise count
  // as bare feet. Hands count as covered if either gloves or arm pieces are worn.
  kit.bareFeet = !worn.feet;
  kit.bareHands = !worn.hands && !worn.arms;
  const { directionalBag } = kit;
  // `south` may be shared with other directions, so a bag for this direction goes into a new
  // object instead of being written into `south.bag`. Without straps, its front is a blank layer.
  return {
    kit,
    figure,
    hint,
    inTrousers: south.inTrousers,
    registered,
    bag: directionalBag ? { ...south.bag, rear: directionalBag, front: kit.expansionBagStraps ?? blank() } : south.bag,
    weapon: south.weapon,
    guard: south.guard,
    sourceHeight: height,
  };
}

interface Turn {
  skin: SkinId;
  direction: Direction;
  clothes: Choices;
  assets: KitAssets;
  art: WornArt;
  appearance: Appearance | undefined;
  hint: Layer;
  posesParts: boolean;
}

function turned(south: SouthOutfit, { clothes: selected, assets: source, ...turn }: Turn): Promise<RigPartKit> {
  const { material } = source;
  // A new object keeps fields that are set on the kit out of the shared `south.parts`. The layers
  // in it are still the shared ones, so they must be copied before anything is drawn on them.
  const front: RigPartKit = {
    ...south.parts,
    nativeHeadMask: south.headMask,
    directionalAttachments: south.attachments,
  };
  // The front view needs no turning and is just repaired, for which it also gets the whole figure
  // and the foot layers.
  return turn.direction === 'south'
    ? repairFrontRegistration(front, {
        ...turn,
        selected,
        source,
        full: south.figure,
        material,
        footLayers: south.footLayers,
      })
    : prepareFacingKit(front, { ...turn, selected, source, material });
}
