import { SAKURA_ITEMS } from '../dungeon/samurai-dungeon.ts';
import { SLOT_NAMES } from '../items/customization.ts';
import { entriesOf } from '../kit/entries.ts';
import { own } from '../kit/own.ts';
import type { Avatar, EquipmentVisual } from '../types/appearance.ts';
import type { Equipment, EquipmentKind, ItemDefinition, ItemUnit } from '../types/item.ts';

type PoseFamily = 'unarmed' | 'heavy' | 'crowbar' | 'knife' | 'pistol';

export interface ItemVisual {
  /** Pose in which the item is held; `unarmed` for worn items. */
  family: PoseFamily;
  /** The region of the body that the art covers. */
  part: string;
  color: string;
  /** Brief for the artists: the look, the holding hand, and what must not change. */
  description: string;
}

type Row = [type: string, part: string, color: string, description: string];

/** Poses of the older weapons. */
const HELD: Readonly<Record<string, PoseFamily>> = {
  khomFaek: 'heavy',
  crowbar: 'crowbar',
  reinforcedCrowbar: 'crowbar',
  nailedBat: 'heavy',
  restoredBaton: 'crowbar',
  kitchenKnife: 'knife',
  surgicalKnife: 'knife',
  restoredPistol: 'pistol',
};

// prettier-ignore
const VISUALS: Row[] = [
  ['patchedTrousers',    'legs',            '#4b5050', 'Worn charcoal trousers with uneven cloth patches on both knees; shoes and shirt stay unchanged.'],
  ['rubberWorkTrousers', 'legs',            '#725746', 'Brown work trousers with dull rubber panels over shins and knees; no boots are drawn in.'],
  ['fieldArmorTrousers', 'legs',            '#48545b', 'Blue-grey field trousers with strapped thigh and knee plates; the torso stays free of armour.'],
  ['scavengerTrousers',  'legs',            '#69705a', 'Loose olive trousers with two bulging cargo pockets and a rope tie; no tools hang from them.'],
  ['hunterTrousers',     'legs',            '#4c4d48', 'Close dark trousers with leather inner legs and tight cuffs; no knife and no holster.'],
  ['medicTrousers',      'legs',            '#b4b4a1', 'Pale clinic trousers with a taped side seam and a faint stain; no cross and no lettering.'],
  ['engineerTrousers',   'legs',            '#414b55', 'Slate work trousers with a folded ruler pocket and reinforced seat; the belt stays bare.'],
  ['runnerTrousers',     'legs',            '#30363a', 'Slim black running trousers with one thin grey stripe; the ankles remain visible.'],
  ['resistantTrousers',  'legs',            '#64705a', 'Thick grey-green protective trousers sealed with tape at the ankles; hands and face stay bare.'],
  ['khomFaek',           'weapon',          '#604226', 'Short dark hardwood club with a cord-wrapped grip, held low in the right hand; no nails, no hook and no metal head.'],
  ['scavengerGloves',    'hands',           '#6d6354', 'Fingerless grey-brown work gloves with stitched palms on both hands; skin tone shows at the fingertips.'],
  ['patchedPack',        'back',            '#786a51', 'Small tan rucksack with two mismatched patches, worn high on both shoulders; the chest shows only its straps.'],
  ['wrappedCrowbar',     'hip',             '#646a6b', 'Short steel bar wrapped in cloth, hung upright from the left hip; it is never held and both hands stay empty.'],
  ['dustGoggles',        'eyes',            '#737b72', 'Round grey dust goggles with smoked lenses over both eyes; hair, nose and mouth stay unchanged.'],
  ['oldShopKeys',        'hip',             '#a18d55', 'Ring of old brass shop keys on a short chain at the right hip; no tag and no pouch.'],
  ['nailBracers',        'forearms',        '#705745', 'Brown leather bracers with short blunt nails on both forearms; the hands stay bare.'],
  ['rubbleBoots',        'feet',            '#635344', 'Heavy brown ankle boots with scuffed toe caps and thick soles; trouser legs fall over them.'],
  ['weaponSling',        'torso',           '#786d4e', 'Single webbing sling across the chest from right shoulder to left hip; empty, with the shirt visible around it.'],
  ['bloodMask',          'face-cover',      '#adb8ad', 'Pale clinic mask with one old dark stain over nose and mouth; eyes, ears and hair stay visible.'],
  ['medicalBag',         'back',            '#b6ad8b', 'Boxy cream medic bag worn on the back with a rolled bandage under the flap; no cross and no lettering.'],
  ['herbalWrap',         'forearms',        '#9b9c71', 'Olive cloth strips with tucked dry leaves wound round both forearms; fingers and elbows stay free.'],
  ['sterileCase',        'hip',             '#959d96', 'Flat grey metal instrument case clipped to the left hip; closed, with nothing sticking out.'],
  ['doubleGloves',       'hands',           '#b4c6ad', 'Two layers of thin pale green gloves with a rolled cuff on both hands; no wrist strap.'],
  ['medicalManual',      'hip',             '#5e746c', 'Thick pocket manual with a worn green cover, strapped shut at the right hip; no readable title.'],
  ['toolBelt',           'waist',           '#926a43', 'Tan leather tool belt with two pouches and a short screwdriver; the shirt hem stays over the trousers.'],
  ['insulatedGloves',    'hands',           '#a46b42', 'Thick orange-brown insulated gauntlets reaching half the forearm on both arms; no metal studs.'],
  ['weldingMask',        'face-cover',      '#505954', 'Dark welding mask with one narrow green window, lowered over the whole face; hair stays visible above it.'],
  ['batteryHarness',     'back',            '#5e6b58', 'Two dull green battery boxes on a strapped back frame with one coiled cable; no light and no spark.'],
  ['trapRemote',         'hip',             '#636a64', 'Small grey hand remote with a stub antenna clipped to the right hip; it is never held.'],
  ['rubberSneakers',     'feet',            '#68716c', 'Low grey rubber-soled sneakers with taped toes; ankles stay visible and no logo is shown.'],
  ['silentBag',          'back',            '#414c48', 'Flat dark padded backpack with bound straps and no metal parts; it sits close between the shoulders.'],
  ['shortcutMap',        'hip',             '#998b62', 'Folded yellowed street map tucked into a clear sleeve at the left hip; no legible writing.'],
  ['noiseLure',          'hip',             '#6a735c', 'Tin rattle and a small speaker wired together at the left hip; silent, without light or smoke.'],
  ['oldRespirator',      'face-cover',      '#6b7363', 'Old rubber half respirator with one round filter on each cheek; eyes and hair stay unchanged.'],
  ['filterFlask',        'hip',             '#67796e', 'Green-grey water flask with a screwed-on filter cap hanging from the right hip; closed and dry.'],
  ['sacredCord',         'wrist',           '#dbd0b2', 'Several turns of undyed sacred cotton cord knotted round the left wrist; no beads and no amulet.'],
  ['sampleKit',          'hip',             '#647a72', 'Compact teal sample case with three capped tubes in its lid loops at the left hip; nothing glows.'],
  ['explorerPack2',      'back',            '#6d7952', 'Tall olive explorer pack with a rolled mat on top and two side pockets; the head stays clear of it.'],
  ['filterMask',         'face-cover',      '#839285', 'Grey-green fabric mask with a flat centre filter over nose and mouth; eyes and ears stay visible.'],
  ['panicAmulet',        'chest',           '#b09653', 'Small dull brass amulet on a dark cord at the middle of the chest; no glow, and the shirt stays unchanged.'],
  ['backpack',           'back',            '#aa9770', 'Plain sand-coloured school backpack with one front pocket worn on both shoulders; no charm and no patch.'],
  ['cap',                'head',            '#73835b', 'Faded green cap with a short curved brim facing forward; the hair below it and the whole face stay visible.'],
  ['boots',              'feet',            '#986b45', 'Sturdy light-brown leather boots laced above the ankle; the trousers stay outside the shafts.'],
  ['vest',               'torso',           '#73835b', 'Sleeveless green padded vest closed at the front; the undershirt sleeves, both arms and the neck stay unchanged.'],
  ['jacket',             'torso-arms',      '#414853', 'Dark blue-grey zipped jacket with full sleeves and a low collar; hands, neck and hair stay uncovered.'],
  ['hunterJacket',       'torso-arms',      '#565947', 'Olive-brown hunting jacket with leather shoulder patches and full sleeves; no hood, no fur and no weapon.'],
  ['darkHood',           'torso-arms',      '#303537', 'Near-black hooded top with full sleeves and the hood resting on the back; face and hair stay fully visible.'],
  ['tapedRaincoat',      'torso-arms-coat', '#ad9450', 'Mustard raincoat to mid-thigh with silver tape over its tears and full sleeves; the hood stays down.'],
  ['restoredArmor',      'torso',           '#4b5961', 'Repaired blue-grey chest plate over a dark carrier with two side straps; the sleeves of the undershirt and the arms stay bare of plates.'],
  ['crowbar',            'weapon',          '#818990', 'Plain steel crowbar with one curved claw, held by its straight end in the right hand; no blade and no second hook.'],
  ['reinforcedCrowbar',  'weapon',          '#414853', 'Dark crowbar with a bolted steel sleeve behind the claw, held in the right hand; never an axe blade.'],
  ['nailedBat',          'weapon',          '#876649', 'Brown wooden bat with a few short nails near its thick end, held in the right hand; no hook, no chain and no axe blade.'],
  ['restoredBaton',      'weapon',          '#383d42', 'Straight black police baton with a taped grip and a small side handle, held in the right hand; no hook and no blade.'],
  ['kitchenKnife',       'weapon',          '#969f9f', 'Broad kitchen knife with a dark wooden grip, held point forward in the right hand; short blade, no guard.'],
  ['surgicalKnife',      'weapon',          '#aab7b9', 'Slender bright surgical knife with a ridged steel handle, held low in the right hand; no saw edge and no guard.'],
  ['restoredPistol',     'weapon',          '#454b50', 'Compact dark repaired pistol aimed level from the right hand with the left hand steadying it; no silencer, no scope and no muzzle flash.'],
];

export const ITEM_VISUALS: Readonly<Record<string, ItemVisual>> = Object.fromEntries(
  VISUALS.map(([type, part, color, description]) => [
    type,
    { family: HELD[type] ?? 'unarmed', part, color, description },
  ]),
);

const PLAIN_TINT = '#73835b';

type Catalog = Readonly<Record<string, ItemDefinition>>;

/** The fields of a player that decide what they visibly wear. */
export interface Wearer {
  equipment?: Equipment | null;
  inventory?: ItemUnit[] | null;
  avatar?: Avatar | null;
  wardrobe?: unknown[] | null;
}

/** What to draw in each slot: the fashion piece over the worn gear, except over Sakura pieces. */
export function resolveEquipmentVisuals(
  { equipment, inventory, avatar, wardrobe }: Wearer,
  catalog: Catalog,
  fashions: Readonly<Record<string, { slot: EquipmentKind }>> = {},
): Partial<Record<EquipmentKind, EquipmentVisual>> {
  const visuals: Partial<Record<EquipmentKind, EquipmentVisual>> = {};

  for (const [slot, unitId] of entriesOf(equipment ?? {})) {
    const unit = inventory?.find(({ id }) => id === unitId);
    const definition = own(catalog, unit?.type);
    if (!unit || definition?.kind !== slot) continue;
    const { type } = unit;
    visuals[slot] = {
      itemId: unit.id,
      type,
      artId: type,
      color: unit.color || definition.color || own(ITEM_VISUALS, type)?.color || PLAIN_TINT,
      pose: slot === 'weapon' ? weaponPose(type, catalog) : undefined,
      cosmetic: false,
    };
  }

  for (const [slot, choice] of Object.entries(avatar ?? {})) {
    const worn = own(visuals, slot);
    const { type, color } = (choice ?? {}) as { type?: string; color?: string };
    const fits = type && own(fashions, type)?.slot === slot && wardrobe?.includes(type);
    if (!fits || own(SAKURA_ITEMS, worn?.type)) continue;
    visuals[slot] = {
      type,
      artId: `avatar-${type}`,
      color: color || PLAIN_TINT,
      pose: slot === 'weapon' ? (worn?.pose ?? 'unarmed') : undefined,
      cosmetic: true,
    };
  }
  return visuals;
}

/** The pose of a weapon; undefined for district melee weapons and the katana, whose own art has it. */
export function weaponPose(itemType: string, catalog: Catalog): string | undefined {
  const definition = own(catalog, itemType);
  if (definition?.kind !== 'weapon') return 'unarmed';
  return own(ITEM_VISUALS, itemType)?.family ?? (definition.ammoType ? 'pistol' : undefined);
}

export interface ItemArtPlan extends ItemVisual {
  id: string;
  name: string;
  slot: string;
  minLevel: number;
  actions: string[];
  ammoType?: string;
  attackCooldown: number;
  attackRange: number;
  source?: ItemDefinition['source'];
}

/** The items of a catalogue that need art, one row each. */
export const itemVisualPlan = (catalog: Catalog, { allSlots = false } = {}): ItemArtPlan[] =>
  Object.entries(catalog)
    .filter(([, { kind }]) => (allSlots ? Object.hasOwn(SLOT_NAMES, kind) : kind === 'armor' || kind === 'weapon'))
    .map(([id, definition]) => artPlan(id, definition));

function artPlan(id: string, definition: ItemDefinition): ItemArtPlan {
  const visual = own(ITEM_VISUALS, id);
  if (!visual) throw new Error(`Missing item art plan: ${id}`);
  const { name, kind, minLevel = 1, color = visual.color, ammoType, source } = definition;
  const { attackCooldown = 1000, attackRange = 1.65 } = definition;
  const actions = ['walk', ...(kind === 'weapon' ? ['attack', ...(ammoType ? ['reload'] : [])] : [])];
  return { ...visual, id, name, slot: kind, minLevel, color, actions, ammoType, attackCooldown, attackRange, source };
}
