/*
 * Keeps the look of wearable pieces as compact rows by slot and turns them into lookup tables by
 * item id. Rows of the first table also carry an icon, a tint and a text for artists; those of the
 * second end after the colours. Both are flattened once at load: COMMON_THINGS takes the first,
 * and WORN_THINGS adds the second to it. The types of the cuts are read from the same rows. As the
 * slot is no longer part of the key after flattening, an id must be unique across slots, or the
 * later row replaces the earlier.
 */
import { entriesOf } from '../kit/entries.ts';
import { own } from '../kit/own.ts';
import type { EquipmentKind } from '../types/item.ts';

/**
 * What each thing is to the figure that wears it, one row a piece. Art draws the cut in these colours, and the page fits it
 * to the body by its cut: a new piece in a known cut needs nothing else. The build names whatever is worn and has no row.
 */

type Row = readonly [
  /** The part of the body that the piece covers; with `arms` it has sleeves. */
  part: string,
  cut: string,
  /** Colours from cloth to trim, as many as the cut needs; none for masks with fixed colours. */
  colours: readonly string[],
];
/**
 * Starts with the three entries of Row, so part, cut and colours have the same positions in both
 * tables. Code below reads the rows by position: the icon is at index 3, the tint at 4 and the
 * description at 5. An entry put in between would shift them, so the destructuring and the indexed
 * types would have to change with it.
 */
type FullRow = readonly [
  ...Row,
  icon: readonly [shape: string, main: string, second: string],
  /** Colour for items that have none of their own. */
  tint: string,
  /** For the artists: the look, and what must stay as it is. */
  description: string,
];

/** Pieces drawn both on live figures and on sprites. */
// prettier-ignore
const EVERYWHERE = {
  armor: {
    vest:          ['torso',           'fieldVest',     ['olive', 'khaki', 'moss'],            ['vest', 'khaki', 'olive'], '#73835b', 'Sleeveless green padded vest closed at the front; the undershirt sleeves, both arms and the neck stay unchanged.'],
    jacket:        ['torso-arms',      'jacket',        ['slate', 'coal', 'silver'],           ['coat', 'denim', 'steel'], '#414853', 'Dark blue-grey zipped jacket with full sleeves and a low collar; hands, neck and hair stay uncovered.'],
    hunterJacket:  ['torso-arms',      'huntingJacket', ['olive', 'umber', 'khaki'],           ['coat', 'umber', 'steel'], '#565947', 'Olive-brown hunting jacket with leather shoulder patches and full sleeves; no hood, no fur and no weapon.'],
    darkHood:      ['torso-arms',      'hood',          ['asphalt', 'coal', 'bone'],           ['hood', 'coal', 'slate'],  '#303537', 'Near-black hooded top with full sleeves and the hood resting on the back; face and hair stay fully visible.'],
    tapedRaincoat: ['torso-arms-coat', 'raincoat',      ['ochre', 'amber', 'silver', 'umber'], ['coat', 'lemon', 'steel'], '#ad9450', 'Mustard raincoat to mid-thigh with silver tape over its tears and full sleeves; the hood stays down.'],
    restoredArmor: ['torso',           'chestPlate',    ['coal', 'iron', 'steel'],             ['vest', 'slate', 'steel'], '#4b5961', 'Repaired blue-grey chest plate over a dark carrier with two side straps; the sleeves of the undershirt and the arms stay bare of plates.'],
  },
  head: {
    cap:           ['head',       'cap',          ['olive', 'moss'],   ['cap', 'moss', 'olive'],      '#73835b', 'Faded green cap with a short curved brim facing forward; the hair below it and the whole face stay visible.'],
    filterMask:    ['face-cover', 'filterMask',   [],                  ['mask', 'steel', 'coral'],    '#839285', 'Grey-green fabric mask with a flat centre filter over nose and mouth; eyes and ears stay visible.'],
    bloodMask:     ['face-cover', 'surgicalMask', [],                  ['mask', 'sky', 'brick'],      '#adb8ad', 'Pale clinic mask with one old dark stain over nose and mouth; eyes, ears and hair stay visible.'],
    dustGoggles:   ['eyes',       'goggles',      [],                  ['goggles', 'umber', 'amber'], '#737b72', 'Round grey dust goggles with smoked lenses over both eyes; hair, nose and mouth stay unchanged.'],
    weldingMask:   ['face-cover', 'weldingHood',  ['asphalt', 'moss'], ['welding', 'slate', 'jade'],  '#505954', 'Dark welding mask with one narrow green window, lowered over the whole face; hair stays visible above it.'],
    oldRespirator: ['face-cover', 'respirator',   [],                  ['mask', 'olive', 'coal'],     '#6b7363', 'Old rubber half respirator with one round filter on each cheek; eyes and hair stay unchanged.'],
  },
  feet: {
    boots:          ['feet', 'boots',    ['wood', 'ochre'],   ['boots', 'umber', 'coal'],  '#986b45', 'Sturdy light-brown leather boots laced above the ankle; the trousers stay outside the shafts.'],
    rubbleBoots:    ['feet', 'boots',    ['umber', 'khaki'],  ['boots', 'slate', 'rust'],  '#635344', 'Heavy brown ankle boots with scuffed toe caps and thick soles; trouser legs fall over them.'],
    rubberSneakers: ['feet', 'sneakers', ['steel', 'silver'], ['shoes', 'coral', 'paper'], '#68716c', 'Low grey rubber-soled sneakers with taped toes; ankles stay visible and no logo is shown.'],
  },
  bag: {
    backpack:       ['back', 'pack', ['sand', 'umber', 'khaki'],   ['pack', 'olive', 'khaki'],    '#aa9770', 'Plain sand-coloured school backpack with one front pocket worn on both shoulders; no charm and no patch.'],
    explorerPack2:  ['back', 'sack', ['olive', 'umber'],           ['pack', 'jade', 'amber'],     '#6d7952', 'Tall olive explorer pack with a rolled mat on top and two side pockets; the head stays clear of it.'],
    patchedPack:    ['back', 'pack', ['khaki', 'umber', 'umber'],  ['pack', 'denim', 'coral'],    '#786a51', 'Small tan rucksack with two mismatched patches, worn high on both shoulders; the chest shows only its straps.'],
    medicalBag:     ['back', 'case', ['bone', 'coral', 'plaster'], ['satchel', 'paper', 'coral'], '#b6ad8b', 'Boxy cream medic bag worn on the back with a rolled bandage under the flap; no cross and no lettering.'],
    silentBag:      ['back', 'pack', ['asphalt', 'coal', 'coal'],  ['satchel', 'navy', 'slate'],  '#414c48', 'Flat dark padded backpack with bound straps and no metal parts; it sits close between the shoulders.'],
    batteryHarness: ['back', 'tank', ['moss', 'coal'],             ['battery', 'slate', 'amber'], '#5e6b58', 'Two dull green battery boxes on a strapped back frame with one coiled cable; no light and no spark.'],
  },
  charm: {
    oldShopKeys: ['hip',   'keys',   ['amber', 'steel'],          ['keys', 'ochre', 'steel'],   '#a18d55', 'Ring of old brass shop keys on a short chain at the right hip; no tag and no pouch.'],
    panicAmulet: ['chest', 'amulet', ['amber', 'violet', 'coal'], ['charm', 'violet', 'amber'], '#b09653', 'Small dull brass amulet on a dark cord at the middle of the chest; no glow, and the shirt stays unchanged.'],
    sacredCord:  ['wrist', 'cord',   ['bone'],                    ['charm', 'paper', 'amber'],  '#dbd0b2', 'Several turns of undyed sacred cotton cord knotted round the left wrist; no beads and no amulet.'],
  },
  belt: {
    toolBelt: ['waist', 'toolBelt', ['wood', 'silver'], ['pouchBelt', 'wood', 'umber'], '#926a43', 'Tan leather tool belt with two pouches and a short screwdriver; the shirt hem stays over the trousers.'],
  },
  tool: {
    sterileCase:    ['hip', 'instrumentCase', ['silver', 'jade'], ['case', 'silver', 'jade'],  '#959d96', 'Flat grey metal instrument case clipped to the left hip; closed, with nothing sticking out.'],
    sampleKit:      ['hip', 'vials',          ['teal', 'coral'],  ['vials', 'leaf', 'coral'],  '#647a72', 'Compact teal sample case with three capped tubes in its lid loops at the left hip; nothing glows.'],
    wrappedCrowbar: ['hip', 'bar',            ['steel', 'sand'],  ['crowbar', 'iron', 'sand'], '#646a6b', 'Short steel bar wrapped in cloth, hung upright from the left hip; it is never held and both hands stay empty.'],
  },
  book: {
    medicalManual: ['hip', 'manual', ['moss', 'paper'], ['book', 'jade', 'paper'], '#5e746c', 'Thick pocket manual with a worn green cover, strapped shut at the right hip; no readable title.'],
    shortcutMap:   ['hip', 'map',    ['bone', 'coral'], ['map', 'bone', 'coral'],  '#998b62', 'Folded yellowed street map tucked into a clear sleeve at the left hip; no legible writing.'],
  },
  accessory: {
    weaponSling: ['torso', 'sling',  ['khaki', 'umber'],  ['sling', 'umber', 'amber'], '#786d4e', 'Single webbing sling across the chest from right shoulder to left hip; empty, with the shirt visible around it.'],
    noiseLure:   ['hip',   'rattle', ['orange', 'slate'], ['horn', 'amber', 'slate'],  '#6a735c', 'Tin rattle and a small speaker wired together at the left hip; silent, without light or smoke.'],
    trapRemote:  ['hip',   'remote', ['iron', 'coral'],   ['remote', 'coal', 'coral'], '#636a64', 'Small grey hand remote with a stub antenna clipped to the right hip; it is never held.'],
    filterFlask: ['hip',   'flask',  ['jade', 'bone'],    ['flask', 'teal', 'coal'],   '#67796e', 'Green-grey water flask with a screwed-on filter cap hanging from the right hip; closed and dry.'],
  },
  arms: {
    nailBracers: ['forearms', 'bracers', ['umber', 'silver'], ['bracers', 'umber', 'silver'], '#705745', 'Brown leather bracers with short blunt nails on both forearms; the hands stay bare.'],
    herbalWrap:  ['forearms', 'wrap',    ['khaki', 'leaf'],   ['bracers', 'leaf', 'bone'],    '#9b9c71', 'Olive cloth strips with tucked dry leaves wound round both forearms; fingers and elbows stay free.'],
  },
  hands: {
    scavengerGloves: ['hands', 'workGloves', ['khaki', 'umber'], ['gloves', 'khaki', 'rust'],  '#6d6354', 'Fingerless grey-brown work gloves with stitched palms on both hands; skin tone shows at the fingertips.'],
    doubleGloves:    ['hands', 'thinGloves', ['jade', 'teal'],   ['gloves', 'sky', 'paper'],   '#b4c6ad', 'Two layers of thin pale green gloves with a rolled cuff on both hands; no wrist strap.'],
    insulatedGloves: ['hands', 'gauntlets',  ['rust', 'orange'], ['gloves', 'orange', 'coal'], '#a46b42', 'Thick orange-brown insulated gauntlets reaching half the forearm on both arms; no metal studs.'],
  },
  pants: {
    patchedTrousers:    ['legs', 'patchedTrousers',  ['asphalt', 'denim', 'khaki'],      ['trousers', 'denim', 'coral'],  '#4b5050', 'Worn charcoal trousers with uneven cloth patches on both knees; shoes and shirt stay unchanged.'],
    rubberWorkTrousers: ['legs', 'workTrousers',     ['umber', 'wood'],                  ['trousers', 'slate', 'lemon'],  '#725746', 'Brown work trousers with dull rubber panels over shins and knees; no boots are drawn in.'],
    fieldArmorTrousers: ['legs', 'platedTrousers',   ['slate', 'iron', 'steel', 'coal'], ['trousers', 'olive', 'steel'],  '#48545b', 'Blue-grey field trousers with strapped thigh and knee plates; the torso stays free of armour.'],
    scavengerTrousers:  ['legs', 'cargoTrousers',    ['olive', 'sand', 'moss'],          ['trousers', 'khaki', 'rust'],   '#69705a', 'Loose olive trousers with two bulging cargo pockets and a rope tie; no tools hang from them.'],
    hunterTrousers:     ['legs', 'ridingTrousers',   ['coal', 'umber'],                  ['trousers', 'umber', 'silver'], '#4c4d48', 'Close dark trousers with leather inner legs and tight cuffs; no knife and no holster.'],
    medicTrousers:      ['legs', 'clinicTrousers',   ['plaster', 'paper'],               ['trousers', 'paper', 'coral'],  '#b4b4a1', 'Pale clinic trousers with a taped side seam and a faint stain; no cross and no lettering.'],
    engineerTrousers:   ['legs', 'mechanicTrousers', ['denim', 'navy'],                  ['trousers', 'orange', 'coal'],  '#414b55', 'Slate work trousers with a folded ruler pocket and reinforced seat; the belt stays bare.'],
    runnerTrousers:     ['legs', 'runningTrousers',  ['coal', 'silver'],                 ['trousers', 'coal', 'violet'],  '#30363a', 'Slim black running trousers with one thin grey stripe; the ankles remain visible.'],
    resistantTrousers:  ['legs', 'sealedTrousers',   ['moss', 'khaki', 'silver'],        ['trousers', 'teal', 'leaf'],    '#64705a', 'Thick grey-green protective trousers sealed with tape at the ankles; hands and face stay bare.'],
  },
} as const satisfies Partial<Record<EquipmentKind, Record<string, FullRow>>>;

/** Drawn on the live figure; elsewhere an ordinary piece stands in. Fashion, purses and the samurai's set have icons apart. */
// prettier-ignore
const ON_LIVE_FIGURES = {
  armor: {
    sakuraArmor:        ['torso',      'lacquered', ['navy', 'rose', 'amber', 'plum']],
    'fashion:bomber':   ['torso-arms', 'bomber',    ['denim', 'steel', 'silver']],
  },
  head: {
    sakuraHead:         ['head', 'kabuto', ['navy', 'amber']],
    'fashion:fieldCap': ['head', 'cap',    ['moss', 'olive']],
  },
  feet: {
    sakuraFeet:            ['feet', 'sabatons',  ['navy', 'rose']],
    'fashion:cityBoots':   ['feet', 'cityBoots', ['umber', 'coal']],
  },
  bag: {
    sakuraBag:           ['back', 'banner', ['navy', 'rose']],
    goldPouch5:          ['back', 'quiver', ['amber', 'umber']],
    goldPouch10:         ['back', 'sack',   ['amber', 'umber']],
    'fashion:canvasBag': ['back', 'pack',   ['olive', 'khaki', 'khaki']],
  },
  charm: {
    sakuraCharm:       ['hip',   'tassel', ['rose']],
    'gear-riverCharm': ['chest', 'amulet', ['teal', 'teal', 'bone']],
  },
  belt: {
    sakuraBelt: ['waist', 'sash', ['rose', 'amber']],
  },
  tool: {
    sakuraTool:         ['hip',  'careKit', ['rose']],
    'gear-civicShield': ['back', 'shield',  ['violet', 'silver']],
  },
  book: {
    sakuraBook:         ['hip', 'scroll', ['rose']],
    'gear-metroManual': ['hip', 'manual', ['violet']],
  },
  accessory: {
    sakuraAccessory: ['torso', 'badge', ['rose']],
  },
  arms: {
    sakuraArms: ['forearms', 'splints', ['rose']],
  },
  hands: {
    sakuraHands: ['hands', 'plateGloves', ['rose']],
  },
  pants: {
    sakuraPants: ['legs', 'wideTrousers', ['plum']],
  },
} as const satisfies Partial<Record<EquipmentKind, Record<string, Row>>>;

/**
 * An intersection, so a slot offers the pieces of both tables: the belt has toolBelt and
 * sakuraBelt. With a union, only ids found in both tables could be used as keys, and the rows
 * would be lost to the types below.
 */
type Things = typeof EVERYWHERE & typeof ON_LIVE_FIGURES;
/**
 * Gives the union of all rows in a table of slots. The mapped type first collects the rows within
 * each slot, and the index at the end joins the slots. Doing it in one step would fail: `keyof` on
 * a union of slots yields only the ids that they share, and cap and vest, for example, are in
 * different slots.
 */
type RowsOf<Table> = { [Slot in keyof Table]: Table[Slot][keyof Table[Slot]] }[keyof Table];
/**
 * Keeps the literal values of the rows, because the table is declared `as const` and only checked
 * by `satisfies`. A type annotation on the table would widen its cuts to plain strings, and the
 * types derived from it would accept any name.
 */
type CommonRow = RowsOf<typeof EVERYWHERE>;
/**
 * Rows of three and of six entries together. Only the first three positions exist in both, so code
 * that handles this type may read the part, cut and colours but not the icon, tint or description.
 */
type AnyRow = CommonRow | RowsOf<typeof ON_LIVE_FIGURES>;

/**
 * Reads the second entry of the rows. The open tail of the pattern lets both long and short rows
 * match, and the union is tested as a whole, so Name becomes the union of their cuts. For the
 * belt, CutOf gives 'toolBelt' or 'sash', while CommonCutOf gives only 'toolBelt', since the sash
 * stands in the table for live figures. The shape of an icon, such as 'pouchBelt', is a separate
 * name and never gets in here.
 */
type CutIn<Table> = RowsOf<Table> extends readonly [string, infer Name, ...unknown[]] ? Name : never;

/** All cuts for a slot. */
export type CutOf<Slot extends keyof Things> = CutIn<Pick<Things, Slot>>;
/**
 * Follows the tables by itself: a row with a new cut name widens this union, and removing the last
 * row of a cut takes its name out again.
 */
export type Cut = CutOf<keyof Things>;
/** Cuts for a slot that are also drawn on sprites. */
export type CommonCutOf<Slot extends keyof Things> = CutIn<Pick<typeof EVERYWHERE, Slot>>;

/**
 * A row with named fields instead of positions. The item id is not among them, as it is the key in
 * the lookup tables; code that passes a thing on must pass the id along if it is needed later.
 */
export interface WornThing {
  /**
   * Where the piece is equipped, which need not tell where it is seen: 'gear-civicShield' belongs
   * to the slot tool but covers the back.
   */
  slot: EquipmentKind;
  /**
   * Several slots may share a part: tools, books and accessories can all hang at the hip. The type
   * is a plain string, so the compiler does not catch a misspelled part, and hasSleeves depends on
   * how it begins.
   */
  part: string;
  /**
   * Pieces may share a cut and differ in colours: backpack, patchedPack, silentBag and
   * 'fashion:canvasBag' all use 'pack'.
   */
  cut: Cut;
  /**
   * Names of colours, whose order matters: cap has olive before moss and 'fashion:fieldCap' has
   * moss before olive, both in the cut 'cap'. The list may be empty, as for filterMask, so the
   * first entry can't be taken for granted.
   */
  colours: AnyRow[2];
}

/**
 * WORN_THINGS holds the very same objects under the wider type, because spreading copies only the
 * references. A change to one of them would therefore show in both tables. Look a piece up in
 * COMMON_THINGS when the fields below are needed; pieces for live figures alone have no entry
 * there.
 */
export interface CommonThing extends WornThing {
  /**
   * Has its own colours, apart from those of the worn piece: dustGoggles has no colours for its
   * cut, yet its icon is umber and amber. Changing one does not change the other.
   */
  icon: CommonRow[3];
  /**
   * A hex value such as '#73835b', unlike `colours` and the icon, which hold colour names.
   */
  tint: string;
  /**
   * Not the text that players read about an item, which comes from the entries in ITEMS.
   */
  description: string;
}

/** Pieces drawn both on live figures and on sprites. */
export const COMMON_THINGS: Readonly<Record<string, CommonThing>> = Object.fromEntries(
  entriesOf(EVERYWHERE).flatMap(([slot, rows]) =>
    Object.entries<CommonRow>(rows).map(([id, [part, cut, colours, icon, tint, description]]) => [
      id,
      { slot, part, cut, colours, icon, tint, description },
    ]),
  ),
);

/** All that is worn, but for the sets of the outer districts, which are drawn as a whole. */
export const WORN_THINGS: Readonly<Record<string, WornThing>> = {
  ...COMMON_THINGS,
  ...Object.fromEntries(
    entriesOf(ON_LIVE_FIGURES).flatMap(([slot, rows]) =>
      Object.entries<AnyRow>(rows).map(([id, [part, cut, colours]]) => [id, { slot, part, cut, colours }]),
    ),
  ),
};

/**
 * An id without a row gives undefined instead of an error, so callers must handle that case. Both
 * tables are covered: 'backpack' gives 'pack', and 'goldPouch10' gives 'sack', the same cut as
 * explorerPack2.
 */
export const cutOf = (id: string | undefined): Cut | undefined => own(WORN_THINGS, id)?.cut;

/**
 * Tests the beginning of the part, so that 'torso-arms' and the longer 'torso-arms-coat' both
 * count: jacket and tapedRaincoat have sleeves, while vest with plain 'torso' has none. Searching
 * for "arms" anywhere would be wrong, as it would also match the 'forearms' of nailBracers. For an
 * id without a row the optional chain ends early and the fallback makes the answer false, so the
 * result is a boolean in either case.
 */
export const hasSleeves = (id: string | undefined): boolean =>
  own(WORN_THINGS, id)?.part.startsWith('torso-arms') ?? false;
