/*
 * Turns the parts that buildParts made into a rig that can be posed. A figure comes first:
 * dressedBody dresses the separately drawn body garment by garment, or, while `generated` is off,
 * cutFigure takes the single picture. nativePieces then divides that figure into movable pieces,
 * helped by the bare body and by limbs that are already known. Bags, shield and belt items are
 * hung on the rig afterwards, since those steps write into it. With the generated body, the weapon
 * loads while the body is being dressed, and the gripping hands are registered last.
 */
import { hasSleeves } from '../../../shared/items/worn-things.ts';
import { RIG_HAIR_STYLES, validRigHair } from '../../../shared/town/rig-appearance.ts';
import type { Direction } from '../../renderer/directions.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import { genderOf, type RegisteredBody } from '../body/anatomy.ts';
import { registerGeneratedAttachments, registerGeneratedBag } from '../body/generated-bag.ts';
import { generatedBody } from '../body/generated-body.ts';
import { fitGeneratedExpansionBody } from '../body/generated-expansion-body.ts';
import { generatedFeet } from '../body/generated-feet.ts';
import { generatedHeadgear } from '../body/generated-headgear.ts';
import { colourGeneratedLook } from '../body/generated-look-colours.ts';
import { generatedOutfit } from '../body/generated-outfit.ts';
import { generatedPants, registerGeneratedBelt } from '../body/generated-pants.ts';
import { generatedTorso } from '../body/generated-torso.ts';
import { expansionItem } from '../expansion-items.ts';
import { rigProjection } from '../../renderer/facing.ts';
import { loadGeneratedWeapon } from '../held/generated-weapon.ts';
import { registerGeneratedGripHands } from '../held/grip-hands.ts';
import { dyedArt } from '../body/dyed-art.ts';
import { registerSleeveShoulders } from '../fitting/sleeve-registration.ts';
import { registerNativeHead } from '../fitting/wearable-underlays.ts';
import type { WardrobeAssets } from '../body/wardrobe.ts';
import type { NativeRig } from '../native/model.ts';
import { nativePieces, type RegisteredParts } from '../native/native-pieces.ts';
import { blank, copyOf, lay, type Layer } from '../../pixels/layer.ts';
import type { BuiltParts, KitAssets, KitRequest } from './part-kit-build.ts';

/** Makes a figure that can be posed out of the parts of a look. */

export async function buildNativeRig(
  request: KitRequest,
  parts: BuiltParts,
  assets: KitAssets,
  generated: boolean,
): Promise<NativeRig<Layer>> {
  const { skinId, choices, direction } = request;
  const { kit, hint, sourceHeight } = parts;
  // Garments, headgear, bag and weapon are read through `gear`, while the body itself and the
  // gripping hands are read from `assets` directly.
  const gear = await dyedArt(request, assets);
  const [{ figure, registered }, weapon] = await Promise.all([
    generated ? dressedBody(request, parts, assets, gear) : cutFigure(request, parts),
    generated && choices.weapon ? loadGeneratedWeapon(gear, choices.weapon, direction) : undefined,
  ]);
  // `registered` is undefined for a plain picture, whose limbs must then be found with the help of
  // `hint`. The foot layers are passed just when something is worn on the feet.
  const rig = nativePieces(
    figure,
    hint,
    direction,
    sourceHeight,
    registered,
    true,
    choices.head === 'sakuraHead' ? kit.head : kit.nativeHeadMask,
    choices.feet ? { l: kit.lp, r: kit.rp } : undefined,
  );
  await breathe();
  hangThings(rig, request, parts);
  if (generated) {
    registerGeneratedAttachments(rig, kit.pelvis);
    // `lay` draws into its first argument, and `rig.attachments` can still be the kit's own layer.
    // Without the copy, the trinkets would be painted into the kit, which buildKit also returns.
    if (kit.trinkets) rig.attachments = lay(copyOf(rig.attachments ?? blank()), kit.trinkets);
    if (choices.bag) await registerGeneratedBag(rig, gear, choices.bag, skinId, direction);
    rig.generatedWeapon = weapon;
    // Runs for empty hands and for a weapon that has loaded. If a weapon was chosen but gave no
    // drawing, the step is skipped.
    if (!choices.weapon || rig.generatedWeapon)
      await registerGeneratedGripHands(rig, assets, skinId, direction, Boolean(choices.hands), !choices.weapon);
  }
  return rig;
}

interface Figure {
  figure: Layer;
  registered?: RegisteredParts;
}

/** The separately drawn body with everything that is worn. */
async function dressedBody(
  { skinId, choices, direction, appearance = {} }: KitRequest,
  { kit, inTrousers }: BuiltParts,
  assets: KitAssets,
  gear: WardrobeAssets,
): Promise<Figure> {
  const gender = genderOf(skinId);
  // A missing hair style, or one that isn't valid for this gender, is replaced by the first of the
  // gender's list, so generatedBody gets a usable id.
  const rigHairId = validRigHair(gender, appearance.rigHairId) ? appearance.rigHairId : RIG_HAIR_STYLES[gender][0]![0];
  const anatomy = await generatedBody(assets, skinId, direction, { ...appearance, rigHairId });
  // Head and feet are taken out here because they have their own steps near the end, after
  // trousers and armour.
  const { head, feet, ...clothes } = choices;
  await breathe();
  // `anatomy` is kept beside the coloured look, as generatedTorso and the helmet step still need
  // it.
  const coloured = colourGeneratedLook(anatomy, appearance);
  await breathe();
  let body: RegisteredBody = generatedOutfit(coloured, kit, clothes, inTrousers);
  await breathe();
  // The helmet is held back while the other pieces are fitted. Without expansion layers, `helmet`
  // is undefined and `pieces` is empty.
  const { helmet, ...pieces } = kit.expansionLayers ?? {};
  body = fitGeneratedExpansionBody(body, { expansionLayers: pieces }, direction);
  // From here on, each step takes the body that the one before returned, so changing their order
  // changes what lies on top.
  if (choices.pants) body = await generatedPants(body, gear, choices.pants, skinId, direction);
  if (choices.armor) body = await generatedTorso(body, gear, choices.armor, skinId, direction, anatomy, choices);
  if (helmet) {
    /** Armour includes a bare head, so helmets are put on after it. */
    const bare = { ...body.body, rigHeadLayer: anatomy.body.rigHeadLayer };
    body = fitGeneratedExpansionBody({ ...body, body: bare }, { expansionLayers: { helmet } }, direction);
  }
  if (head) body = await generatedHeadgear(body, gear, head, skinId, direction);
  if (choices.belt) body = registerGeneratedBelt(body, kit, direction);
  if (feet) body = await generatedFeet(body, gear, feet, skinId, direction);
  await breathe();
  return { figure: body.body, registered: body };
}

/** One picture of body and clothes, with the limbs that are already known. */
function cutFigure({ choices, direction }: KitRequest, { kit, hint, figure, registered }: BuiltParts): Figure {
  // Limbs that registeredRig has tracked are used as they are. Otherwise just a picture is
  // returned, with the samurai helmet and the sleeves' shoulders registered on it first.
  if (registered) return { figure: registered.reference, registered };
  const whole = choices.head === 'sakuraHead' ? registerNativeHead(figure, kit.head) : figure;
  return { figure: registerSleeveShoulders(whole, hint, hasSleeves(choices.armor), direction) };
}

/** Adds the bag, the shield and whatever hangs from the belt, as seen from this direction. */
function hangThings(rig: NativeRig<Layer>, { choices, direction }: KitRequest, { kit, bag }: BuiltParts): void {
  const front = direction === 'south';
  rig.attachments = kit.directionalAttachments;
  rig.expansionShield = kit.expansionShield;
  rig.expansionBagFront = kit.expansionBagStraps;
  rig.expansionBag = expansionItem(choices.bag);
  // This is a first choice for every look. The branches below replace it for ordinary and samurai
  // bags; without a bag, or with one from the expansion, it stays.
  rig.bagRear = kit.directionalBag ?? (front ? bag.rear : kit.nativeBag);
  if (!choices.bag || rig.expansionBag) return;
  // offTheBack returns both keys, one of them undefined, so that the assignment also clears the
  // `bagRear` set above when the pack belongs in front.
  if (choices.bag === 'sakuraBag') Object.assign(rig, offTheBack(rig.bagRear, direction));
  else {
    // From the front, a bag has a part behind the body and one before it. From other directions
    // the whole bag is an overlay, so nothing may remain behind.
    rig.bagRear = front ? bag.rear : undefined;
    rig.bagOverlay = front ? bag.front : kit.nativeBag;
  }
}

/** The samurai's pack stands off the back: behind figures that face the viewer, and in front of all others. */
function offTheBack(pack: Layer | undefined, direction: Direction): Pick<NativeRig<Layer>, 'bagRear' | 'bagOverlay'> {
  const { co, si } = rigProjection(direction);
  // With `si` 1 and `co` 0, the pack moves 14 columns to the left and becomes the overlay. With
  // `si` 0 and `co` 1, it moves up 3 rows and stays behind the body.
  const moved = pack && lay(blank(), pack, Math.round(-14 * si), Math.round(-3 * co));
  return co > 0.1 ? { bagRear: moved, bagOverlay: undefined } : { bagRear: undefined, bagOverlay: moved };
}
